// Draws painter's polygons through the window layer: the face, its edges, then the markers of its vertices.
#include <algorithm>

#include "include/internal/axes_services.h"
#include "include/internal/figure_services.h"
#include "include/internal/painters_records.h"
#include "include/internal/render_services.h"
#include "include/internal/ui_containers.h"
#include "object_model/graphics_object.h"
#include "platform/window/drawing/clip_kept.h"
#include "render/painters/polygon_corners.h"

namespace {

using namespace qv::painters;

// The outline only points at the polygon's own vertices, so they must stay in place until the call
// returns. A kind without a case here paints nothing.
void paintFace(WinRec* window, const PaintersPolygon& polygon, const PaintersFace& face) {
    const Polygon2 outline = {polygon.vertices, polygon.count};
    switch (face.kind) {
        case FACE_FLAT:
            wm_SetFGColorPtr(window, face.color);
            wm_PaintPoly(window, &outline);
            break;
        case FACE_INTERPOLATED:
            wm_FillInterpPoly(window, &outline, face.values, face.table);
            break;
        // The warp takes three vertices, so a textured polygon with more corners has to come
        // through paintTextured first.
        case FACE_TEXTURE:
            wm_WarpTriangle(window, &outline, face.table, face.textureRows, face.textureColumns,
                            face.textureCoordinates, face.texture);
            break;
    }
}

// Edge number from starts at the vertex of that number, and the last edge closes the outline: with
// 4 vertices, edge 3 runs from vertex 3 back to vertex 0.
void paintEdge(WinRec* window, const PaintersPolygon& polygon, const PaintersEdges& edges, int from) {
    int to = from + 1 < polygon.count ? from + 1 : 0;
    if (edges.kind == EDGE_COLORS) {
        // A null colour leaves out this edge alone. The colour is that of the starting vertex, so
        // it must be read before the swap below can exchange the two indices.
        if (!edges.colors[from]) return;
        wm_SetFGColorPtr(window, edges.colors[from]);
    }
    if (edges.lineType != LINE_SOLID) {
        // The dashes have fixed places in the window. So the pattern runs on from edge to edge, and two faces draw the
        // same dashes on the edge between them.
        const Spoint2 a = polygon.vertices[from], b = polygon.vertices[to];
        // Dashes are measured along the axis on which the edge is longer, from its smaller
        // coordinate. From (10, 5) to (4, 7) the distances are 6 and 2, so the edge is not steep;
        // the ends are swapped and the dashes start at x = 4. A face that lists the edge the other
        // way round gets the same start.
        const bool isSteep = std::abs(b.y - a.y) > std::abs(b.x - a.x);
        if (isSteep ? b.y < a.y : b.x < a.x) std::swap(from, to);
        const Spoint2 start = polygon.vertices[from];
        wm_SetDashStart(window, isSteep ? start.y : start.x);
    }
    // Both the ends and the values below use the indices after the swap, so each value stays with
    // its vertex.
    Spoint2 ends[] = {polygon.vertices[from], polygon.vertices[to]};
    const Polygon2 line = {ends, 2};
    if (edges.kind == EDGE_INTERPOLATED) {
        const double values[] = {edges.values[from], edges.values[to]};
        wm_DrawInterpPoly(window, &line, values, edges.table);
    } else {
        wm_PolyLine(window, &line);
    }
}

void paintEdges(WinRec* window, const PaintersPolygon& polygon, const PaintersEdges& edges) {
    wm_SetLineWidth(window, edges.lineWidth);
    wm_SetLineType(window, edges.lineType);
    if (edges.kind == EDGE_ONE_COLOR) wm_SetFGColorPtr(window, edges.color);
    // Flags for single edges rule this shortcut out, since a hidden edge would interrupt the line.
    if (edges.kind == EDGE_ONE_COLOR && !edges.visible) {
        // One line all around, so that dashes run on through the corners.
        std::vector<Spoint2> outline(polygon.vertices, polygon.vertices + polygon.count);
        // The first vertex is repeated to close the line: 3 vertices give 4 points. There must be
        // at least one vertex, which paintClippedPolygon checks.
        outline.push_back(outline.front());
        const Polygon2 line = {outline.data(), static_cast<int>(outline.size())};
        wm_PolyLine(window, &line);
        return;
    }
    for (int edge = 0; edge < polygon.count; ++edge)
        if (!edges.visible || edges.visible[edge]) paintEdge(window, polygon, edges, edge);
}

using SetColor = void(WinRec*, const Color_tag*);
using SetColorIndex = void(WinRec*, double);

// One colour for all markers comes before a colour for each vertex, and that before colour-table
// values. Without any of them the setter receives null. The two setters must belong together, both
// for the fill or both for the frame.
void setMarkerColor(WinRec* window, const PaintersMarkerColors* colors, int vertex, SetColor* set,
                    SetColorIndex* setIndex) {
    if (colors && !colors->color && !colors->colors && colors->values) return setIndex(window, colors->values[vertex]);
    set(window, !colors ? nullptr : colors->color ? colors->color : colors->colors ? colors->colors[vertex] : nullptr);
}

void paintMarkers(WinRec* window, const PaintersPolygon& polygon, const PaintersMarkers& markers, GObject_tag* object) {
    wm_SetLineJoin(window, JOIN_MITER);
    wm_SetLineMarker(window, markers.style);
    wm_SetMarkerSize(window, markers.size);
    wm_SetLineWidth(window, markers.lineWidth);

    // Without parent axes there is no limit, and the markers are held back by the clip region
    // alone.
    GObject_tag* axes = markers.insideAxesOnly ? get_parent_axes(object) : nullptr;
    const zkrect* limit = axes ? get_axis_smallbounds(axes) : nullptr;
    // Stands before clipForMarkers, which replaces the window's clip region, and stays in scope
    // until the last marker is drawn.
    const ClipKept clip(window);
    clipForMarkers(window, object);
    for (int i = 0; i < polygon.count; ++i) {
        const Spoint2 at = polygon.vertices[i];
        if (polygon.markerFlags && !polygon.markerFlags[i]) continue;
        // A vertex exactly on the border still gets its marker. The test looks at the centre only,
        // so a marker near the border may reach across it.
        if (limit && (at.x < limit->left || at.x > limit->right || at.y < limit->top || at.y > limit->bottom)) continue;
        setMarkerColor(window, markers.fill, i, wm_SetLineMarkerFillColor, wm_SetLineMarkerFillColorIndex);
        setMarkerColor(window, markers.frame, i, wm_SetLineMarkerFrameColor, wm_SetLineMarkerFrameColorIndex);
        wm_DrawMarker(window, at.x, at.y);
    }
    // Otherwise the colours of the last vertex would stay set in the window.
    wm_SetLineMarkerFillColor(window, nullptr);
    wm_SetLineMarkerFrameColor(window, nullptr);
    wm_SetLineJoin(window, JOIN_ROUND);  // lines and edges do not set their own join
}

// The window layer warps triangles only: a larger polygon is drawn as a fan, whose inner edges stay hidden.
void paintTextured(const PaintersPolygon& polygon, const std::vector<double>& coordinates, GObject_tag* object) {
    const std::vector<Corner> corners = cornersOf(polygon);
    const int last = polygon.count - 1;
    // Five corners give the triangles 0-1-2, 0-2-3 and 0-3-4. With fewer than three corners
    // nothing is painted, not even edges or markers.
    for (int m = 2; m <= last; ++m) {
        std::vector<Corner> three = {corners[0], corners[m - 1], corners[m]};
        // A corner's flag belongs to the edge that starts there. In triangle 0-2-3 of five
        // corners, the edges 0-2 and 3-0 are both inner ones, and only 2-3 can show.
        if (m > 2) three[0].edgeVisible = 0;
        if (m < last) three[2].edgeVisible = 0;

        PolygonCopy triangle(polygon);
        setCorners(triangle.polygon, polygon, three);
        double* uv = triangle.polygon.face->textureCoordinates;
        // Corner m has its pair at elements 2m and 2m + 1. The returned pointer moves on by two,
        // so the three pairs end up side by side in the order of the triangle's corners.
        for (const int corner : {0, m - 1, m}) uv = std::copy_n(&coordinates[2 * corner], 2, uv);
        paintClippedPolygon(&triangle.polygon, object);
    }
}

// Paints a face whose colours change, and which may pass close by the camera.
void paintFaceInPieces(const PaintersPolygon& polygon, const Real_point3* vertices, const zkrect& clip,
                       const std::vector<double>* texture, GObject_tag* object) {
    // The pieces carry the face alone. Their outlines include cuts inside the polygon, which must
    // not show as edges; the caller draws the real edges and markers afterwards.
    PaintersPolygon face = polygon;
    face.edges = nullptr;
    face.markers = nullptr;
    for (const std::vector<Corner>& corners : piecesOf(cornersAt(face, vertices, texture), clip)) {
        PolygonCopy piece(face);
        setCorners(piece.polygon, face, corners);
        if (texture)
            paintTextured(piece.polygon, textureOf(corners), object);
        else
            paintClippedPolygon(&piece.polygon, object);
    }
}

}  // namespace

// Takes the first region that applies: the container clip of the parent axes, the object's bounds
// if its redraw was requested, or else the invalid region of the figure.
void clipForMarkers(WinRec* window, GObject_tag* object) {
    ClipRegion shown;
    GObject_tag* axes = get_parent_axes(object);
    if (zkrect container; axes && getContainerClip(axes, &container))
        shown.add(container);
    else if (object->redrawRequested)
        shown.add(object->bounds);
    else
        return void(wm_SetClipRegion(window, gf_InvalidRegion(get_parent_figure(object))));
    wm_SetClipRegion(window, &shown);
}

// The order matters, as later parts cover earlier ones. A part whose pointer is null is left out.
void paintClippedPolygon(PaintersPolygon* polygon, GObject_tag* object) {
    WinRec* window = gf_window(get_parent_figure(object));
    if (!window || polygon->count < 1) return;
    if (polygon->face) paintFace(window, *polygon, *polygon->face);
    if (polygon->edges) paintEdges(window, *polygon, *polygon->edges);
    if (polygon->markers) paintMarkers(window, *polygon, *polygon->markers, object);
}

void clipAndPaintPolygon(PaintersPolygon* polygon, const Real_point3* vertices, const zkrect* clip,
                         GObject_tag* object) {
    const bool textured = polygon->face && polygon->face->kind == FACE_TEXTURE;
    std::vector<double> coordinates;
    // Six numbers are two for each corner of a triangle. They are copied into a vector because
    // clipping may change the number of corners: a triangle with one corner cut off has four and
    // needs eight numbers.
    if (textured) coordinates.assign(polygon->face->textureCoordinates, polygon->face->textureCoordinates + 6);

    PolygonCopy clipped(*polygon);
    // A face in one colour, or none, looks the same however it is divided, so it needs no pieces.
    const bool isEven = !polygon->face || polygon->face->kind == FACE_FLAT;
    if (vertices && !isEven && get_drawing_projection() == PROJECTION_PERSPECTIVE) {
        paintFaceInPieces(*polygon, vertices, *clip, textured ? &coordinates : nullptr, object);
        // The face is already painted, so the clipped copy now brings only the edges and markers,
        // which must come after it.
        clipped.polygon.face = nullptr;
    }
    clipPolygonToRect(&clipped.polygon, polygon, vertices, clip, textured ? &coordinates : nullptr);
    // A textured polygon whose face is already painted also goes this way. One that still has its
    // face is drawn only if there are two coordinates for each corner; the limit to 0 keeps a
    // negative count from turning into a huge unsigned one.
    if (!textured || !clipped.polygon.face)
        paintClippedPolygon(&clipped.polygon, object);
    else if (coordinates.size() >= 2 * static_cast<size_t>(std::max(clipped.polygon.count, 0)))
        paintTextured(clipped.polygon, coordinates, object);
}
