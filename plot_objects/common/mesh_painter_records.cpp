/*
 * Turns the faces of a surface or patch into polygon records for the painters. The constructor
 * settles once per object what does not change between faces: clip, pen reach and marker colours.
 * For each face, paint then runs fill and outline and hands the record on. That record points into
 * members of the painter and arrays of the face, so both must stay unchanged until the painting
 * call returns, and the next face overwrites the members.
 */
#include "plot_objects/common/mesh_painter_records.h"

#include <algorithm>

#include "include/internal/axes_services.h"
#include "include/internal/figure_services.h"
#include "include/internal/render_services.h"
#include "platform/geometry/near_plane.h"
#include "platform/window/drawing/far_points.h"
#include "platform/window/drawing/window_colors.h"
#include "plot_objects/common/fixed_colors.h"

namespace qv::plot {

MeshPainter::MeshPainter(GObject_tag* object)
    : object_(object),
      mesh_(*meshDataOf(object)),
      window_(gf_window(get_parent_figure(object))),
      table_(figure_get_ColortablePtr(get_parent_figure(object))),
      clip_(object->clipping ? *get_axis_smallbounds(get_parent_axes(object)) : get_parent_figure(object)->bounds) {
    // Widens the clip by the pen, so that a side made by cutting along reach_ lies outside the
    // visible part. With edges of 2 points at 1.5 pixels per point the pen is 4, and a clip of 0
    // to 100 becomes -4 to 104.
    const int pen = saturate<int16_t>(mesh_.lineWidth * wm_PixelsPerPoint(window_)) + 1;
    reach_ = {clip_.top - pen, clip_.left - pen, clip_.bottom + pen, clip_.right + pen};
    if (mesh_.marker == MARKER_NONE) return;
    markers_ = {.size = mesh_.markerSize,
                .lineWidth = mesh_.lineWidth,
                .insideAxesOnly = object->clipping,
                .style = mesh_.marker};
    frame_.color = const_cast<Color_tag*>(get_marker_edge_colour(object, &frameIsFlat_));
    inside_.color = const_cast<Color_tag*>(get_marker_face_colour(object, &insideIsFlat_));
    // Colours of points come from the colormap, so with an empty one no markers are drawn, even if
    // the other part has a fixed colour.
    const bool needsColormap = frameIsFlat_ || insideIsFlat_;
    hasMarkers_ = (frame_.color || inside_.color || needsColormap) &&
                  !(needsColormap && get_ColortablePtr_colormap_length(table_) < 1);
    if (frame_.color || frameIsFlat_) markers_.frame = &frame_;
    if (inside_.color || insideIsFlat_) markers_.fill = &inside_;
}

void MeshPainter::setRow(Color_tag& color, double row) const {
    wm_ColormapIndex2ColorPtr(window_, saturate<int>(row), &color);
    set_gotten(&color, true);
}

// ---- Faces ----

bool MeshPainter::fill(const PaintedFace& face) {
    if (!face.isFilled) return false;
    face_ = {};
    if (Color_tag* color = colorIn(mesh_.faceColor.get())) {
        face_.color = color;
        return true;
    }
    const auto isNone = [](double row) { return row == noPixel; };
    switch (modeOf(mesh_.faceColor)) {
        case COLOR_FLAT: {
            // The face's own row comes first, then that of its first corner. With neither, noPixel
            // leaves the face unfilled.
            const double row = face.flatRow.value_or(face.rows ? face.rows[0] : noPixel);
            if (isNone(row)) return false;
            setRow(faceColor_, row);
            face_.color = &faceColor_;
            return true;
        }
        case COLOR_INTERP:
            // One corner without a colour leaves nothing to interpolate towards, so the whole face
            // stays unfilled.
            if (!face.rows || std::any_of(face.rows, face.rows + face.corners.size(), isNone)) return false;
            face_.kind = FACE_INTERPOLATED;
            face_.values = face.rows;
            face_.table = table_;
            return true;
        case COLOR_TEXTURE:
            if (!face.texture || get_ColortablePtr_colormap_length(table_) < 1) return false;
            // The copy replaces the whole record, so kind and table have to be set after it.
            face_ = *face.texture;
            face_.kind = FACE_TEXTURE;
            face_.table = table_;
            return true;
        default:
            return false;
    }
}

// ---- Edges ----

// Returns true if some edge is hidden. An interpolated edge is hidden unless both its ends have a colour.
bool MeshPainter::hideEdges(const PaintedFace& face) {
    const size_t n = face.corners.size();
    visibleEdges_.assign(n, 1);
    if (face.visibleEdges) visibleEdges_.assign(face.visibleEdges, face.visibleEdges + n);
    // Edge k runs from corner k to the next one, so a corner without a colour hides edges k and k
    // - 1. In a face of four corners, corner 0 hides edges 0 and 3.
    if (modeOf(mesh_.edgeColor) == COLOR_INTERP)
        for (size_t k = 0; k < n; ++k)
            if (face.rows[k] == noPixel) visibleEdges_[k] = visibleEdges_[k ? k - 1 : n - 1] = 0;
    return std::find(visibleEdges_.begin(), visibleEdges_.end(), 0) != visibleEdges_.end();
}

bool MeshPainter::outline(const PaintedFace& face) {
    const int mode = modeOf(mesh_.edgeColor);
    Color_tag* color = colorIn(mesh_.edgeColor.get());
    if (mesh_.lineStyle == LINE_NONE || (!color && (mode == COLOR_NONE || !face.rows))) return false;
    edges_ = {.lineWidth = mesh_.lineWidth, .lineType = mesh_.lineStyle};
    // Without this array the outline is drawn in one piece, with dashes that run through the corners.
    const bool isInPieces = face.hasNeighbours && mesh_.lineStyle != LINE_SOLID;
    // hideEdges has to stand first, because it fills visibleEdges_, which is needed even if
    // isInPieces alone is true.
    if (hideEdges(face) || isInPieces) edges_.visible = visibleEdges_.data();
    if (color) {
        edges_.color = color;
    } else if (mode == COLOR_INTERP) {
        edges_.kind = EDGE_INTERPOLATED;
        edges_.values = face.rows;
        edges_.table = table_;
    } else {
        const size_t n = face.corners.size();
        edgeColors_.resize(n);
        // An edge that is hidden or whose first corner has no colour keeps a null pointer.
        edgeColorPointers_.assign(n, nullptr);
        for (size_t k = 0; k < n; ++k) {
            if (!visibleEdges_[k] || face.rows[k] == noPixel) continue;
            setRow(edgeColors_[k], face.rows[k]);
            edgeColorPointers_[k] = &edgeColors_[k];
        }
        edges_.kind = EDGE_COLORS;
        edges_.colors = edgeColorPointers_.data();
    }
    return true;
}

void MeshPainter::paint(const PaintedFace& face) {
    PaintersPolygon polygon = {.count = static_cast<int32_t>(face.corners.size()), .markerFlags = face.markedCorners};
    const bool isPerspective = get_drawing_projection() == PROJECTION_PERSPECTIVE;
    const auto isDrawable = [isPerspective](const Real_point3& p) {
        return isInDrawnRange(p) && !(isPerspective && gui_objects::isBehindCamera(p));
    };
    // The casts to int16_t need each corner to be in the drawn range. One corner that is not, or
    // that lies behind the camera, sends the whole face to the clipping call below, which works on
    // the unrounded points.
    if (std::ranges::all_of(face.corners, isDrawable)) {
        corners_.clear();
        for (const Real_point3& p : face.corners) corners_.push_back({int16_t(p.x), int16_t(p.y)});
        polygon.vertices = corners_.data();
    }
    if (fill(face)) polygon.face = &face_;
    if (outline(face)) polygon.edges = &edges_;
    if (hasMarkers_) polygon.markers = &markers_;
    frame_.values = frameIsFlat_ ? face.rows : nullptr;
    inside_.values = insideIsFlat_ ? face.rows : nullptr;

    // Faces that fit into the window's pixels are left to its clip region: a cut moves a side by up to a pixel, and
    // with it the colours and texels.
    if (polygon.vertices)
        paintClippedPolygon(&polygon, object_);
    else
        clipAndPaintPolygon(&polygon, face.corners.data(), &reach_, object_);
}

}  // namespace qv::plot
