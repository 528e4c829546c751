// Clips painter's polygons at the camera and to a pixel rectangle, one side after the other. Edges that run along a
// side are hidden, and the new vertices carry no marker.
#include <algorithm>
#include <cmath>

#include "include/internal/render_services.h"
#include "platform/core/core.h"
#include "platform/core/saturate.h"
#include "platform/geometry/depth_levels.h"
#include "platform/window/drawing/far_points.h"
#include "render/painters/polygon_corners.h"

namespace qv::painters {
namespace {

// Calls visit(array, array of the original, corner's field) for each array that the polygon's records use.
// Callers reuse the records, so the pointers that belong to another kind may dangle and must not be read.
template <class Visit>
void forEachArray(PaintersPolygon& p, const PaintersPolygon& original, Visit visit) {
    visit(p.markerFlags, original.markerFlags, &Corner::hasMarker);
    // The records of the original are read without a check, so it must have a face, edges and
    // markers wherever the polygon has them.
    if (p.face && p.face->kind == FACE_INTERPOLATED) visit(p.face->values, original.face->values, &Corner::fillValue);
    if (p.edges) {
        visit(p.edges->visible, original.edges->visible, &Corner::edgeVisible);
        if (p.edges->kind == EDGE_COLORS) visit(p.edges->colors, original.edges->colors, &Corner::edgeColor);
        if (p.edges->kind == EDGE_INTERPOLATED) visit(p.edges->values, original.edges->values, &Corner::edgeValue);
    }
    const auto visitMarkers = [&](PaintersMarkerColors* colors, const PaintersMarkerColors* old,
                                  Color_tag* Corner::*color, double Corner::*value) {
        // A single colour for all markers leaves no array to visit. Otherwise the polygon's own
        // record decides between colours and values; if both are missing, visit gets a null array
        // and has to cope with it.
        if (!colors || colors->color) return;
        if (colors->colors)
            visit(colors->colors, old->colors, color);
        else
            visit(colors->values, old->values, value);
    };
    if (p.markers) {
        const PaintersMarkers& old = *original.markers;
        visitMarkers(p.markers->frame, old.frame, &Corner::markerFrameColor, &Corner::markerFrameValue);
        visitMarkers(p.markers->fill, old.fill, &Corner::markerFillColor, &Corner::markerFillValue);
    }
}

// A new corner on the edge between two others, `t` of the way.
Corner cornerBetween(const Corner& from, const Corner& to, double t, const PixelPlace& at, bool isEntry) {
    // What cannot be blended, such as edge and marker colours, is taken from the corner where the
    // edge starts. The depth is copied as well, not interpolated, so a caller that needs it must
    // set it.
    Corner c = from;
    c.hasMarker = 0;
    // On the way in, the rest of the original edge follows the new corner and keeps its
    // visibility. On the way out, what follows runs along the clipping side and is hidden.
    c.edgeVisible = isEntry && from.edgeVisible;
    c.at = at;
    // With values 10 and 20 and t = 0.25, the new corner gets 12.5.
    for (const auto value : {&Corner::fillValue, &Corner::edgeValue, &Corner::u, &Corner::v})
        c.*value = from.*value + (to.*value - from.*value) * t;
    return c;
}

// The share of the way is measured across the side: from 10 to 30 with the bound at 15 it is 5 /
// 20 = 0.25. The two corners must lie on different sides of the bound, or the divisor could be
// zero. The edge enters if its end is on the side that is kept.
Corner crossing(const Corner& from, const Corner& to, const ClipSide& side) {
    const double start = from.at.*side.across, end = to.at.*side.across;
    return cornerBetween(from, to, (side.bound - start) / (end - start), side.crossing(from.at, to.at),
                         side.holds(to.at));
}

Corner cornerAtDepth(const Corner& from, const Corner& to, double depth) {
    const auto placeOf = [](const Corner& c) { return Real_point3{c.at.x, c.at.y, c.depth}; };
    const gui_objects::DepthCrossing crossing(placeOf(from), placeOf(to), depth);
    // Going away from the camera counts as entering, which suits a cut that keeps the farther
    // part.
    const bool isEntry = from.depth < to.depth;
    Corner c = cornerBetween(from, to, crossing.part, {crossing.at.x, crossing.at.y}, isEntry);
    // Replaces the depth copied from the first corner, so that a later cut by depth starts from
    // the right value.
    c.depth = depth;
    return c;
}

std::vector<Corner> cutAtCamera(const std::vector<Corner>& corners, bool closed) {
    constexpr double nearest = gui_objects::nearestDepth;
    return cornersOnSide(
        corners, closed, [](const Corner& c) { return c.depth >= nearest; },
        [](const Corner& from, const Corner& to) { return cornerAtDepth(from, to, nearest); });
}

std::vector<Corner> clippedToPixels(std::vector<Corner> corners, const zkrect& clip, bool closed) {
    // Rounding comes before clipping, so the crossings are computed from edges between whole
    // pixels.
    for (Corner& c : corners) c.at = {wholePixel(c.at.x), wholePixel(c.at.y)};
    return clippedCorners(std::move(corners), clip, closed, crossing);
}

// The same for corners that can lie far away. Colours change evenly along each row of pixels, so cuts along the rows
// keep them. These come first, and leave the others a piece that is no higher than the rectangle.
std::vector<Corner> clippedFarCorners(std::vector<Corner> corners, const zkrect& clip, bool closed) {
    // The sides are left open as far as the integers go, so this pass cuts at the top and bottom
    // alone.
    const zkrect rows = {clip.top, INT32_MIN, clip.bottom, INT32_MAX};
    return clippedToPixels(clippedToPixels(std::move(corners), rows, closed), clip, closed);
}

// Gives the polygon a new array for so many corners.
template <class Element>
Element* replace(Element*& array, const Element* originalArray, size_t count) {
    // The spare element keeps the size above zero when clipping leaves no corner at all.
    auto* changed = static_cast<Element*>(utOutOfMemoryCheck(utMalloc((count + 1) * sizeof(Element))));
    // An array shared with the original is not ours to free. One from an earlier replacement is,
    // so a polygon can be given new corners repeatedly without a leak.
    if (array != originalArray) utFree(array);
    return array = changed;
}

}  // namespace

std::vector<Corner> cornersOf(const PaintersPolygon& polygon) {
    // A negative count is treated as an empty polygon.
    std::vector<Corner> corners(std::max(polygon.count, 0));
    for (size_t i = 0; i < corners.size(); ++i)
        if (polygon.vertices) corners[i].at = {double(polygon.vertices[i].x), double(polygon.vertices[i].y)};
    // The visitor needs a polygon it may change. This shallow copy still points to the same
    // records and arrays, which are just read here.
    PaintersPolygon view = polygon;
    forEachArray(view, polygon, [&](auto* array, const auto*, auto field) {
        for (size_t i = 0; array && i < corners.size(); ++i) corners[i].*field = array[i];
    });
    return corners;
}

std::vector<Corner> cornersAt(const PaintersPolygon& polygon, const Real_point3* places,
                              const std::vector<double>* texture) {
    std::vector<Corner> corners = cornersOf(polygon);
    for (size_t i = 0; i < corners.size(); ++i) {
        if (places) {
            corners[i].at = {places[i].x, places[i].y};
            corners[i].depth = places[i].z;
        }
        // Corners without a full pair keep 0, 0. With three corners and four numbers, the last
        // corner would need index 5 and is passed over.
        if (texture && 2 * i + 1 < texture->size()) {
            corners[i].u = (*texture)[2 * i];
            corners[i].v = (*texture)[2 * i + 1];
        }
    }
    return corners;
}

std::vector<double> textureOf(const std::vector<Corner>& corners) {
    std::vector<double> coordinates;
    for (const Corner& c : corners) coordinates.insert(coordinates.end(), {c.u, c.v});
    return coordinates;
}

std::vector<std::vector<Corner>> piecesOf(std::vector<Corner> corners, const zkrect& clip) {
    std::vector<std::vector<Corner>> pieces;
    gui_objects::DepthLevels::cutFace(
        std::move(corners), [](const Corner& c) { return c.depth; }, cornerAtDepth,
        [&](std::vector<Corner> piece) {
            piece = clippedFarCorners(std::move(piece), clip, true);
            // Fewer than three corners enclose no area.
            if (piece.size() > 2) pieces.push_back(std::move(piece));
        });
    return pieces;
}

void setCorners(PaintersPolygon& polygon, const PaintersPolygon& original, const std::vector<Corner>& corners) {
    std::ranges::transform(corners, replace(polygon.vertices, original.vertices, corners.size()), [](const Corner& c) {
        // Places beyond 16 bits are held at the limit, so 40000 becomes 32767.
        return Spoint2{saturate<int16_t>(c.at.x), saturate<int16_t>(c.at.y)};
    });
    forEachArray(polygon, original, [&](auto*& array, const auto* originalArray, auto field) {
        using Element = std::remove_reference_t<decltype(*array)>;
        // Missing colours and values stay missing, since the corners hold nothing but defaults for
        // them.
        if (!array) {
            // A missing array of flags means that all are set. It is created only when one is clear.
            if constexpr (!std::is_same_v<Element, uint8_t>)
                return;
            else if (std::all_of(corners.begin(), corners.end(), [&](const Corner& c) { return c.*field; }))
                return;
        }
        std::ranges::transform(corners, replace(array, originalArray, corners.size()),
                               [&](const Corner& c) { return c.*field; });
    });
    polygon.count = static_cast<int32_t>(corners.size());
}

// Arrays are replaced through pointers inside the records, so the copy needs records of its own;
// otherwise the original's would change too. The original is kept by reference and must outlive
// the copy.
PolygonCopy::PolygonCopy(const PaintersPolygon& original) : polygon(original), original_(original) {
    const auto own = [](auto*& pointer, auto& record) {
        if (!pointer) return;
        record = *pointer;
        pointer = &record;
    };
    own(polygon.face, face_);
    own(polygon.edges, edges_);
    own(polygon.markers, markers_);
    // The marker record has to be copied first, because its frame and fill pointers are then
    // redirected within the copy.
    if (polygon.markers) {
        own(markers_.frame, frame_);
        own(markers_.fill, fill_);
    }
}

}  // namespace qv::painters

using namespace qv::painters;

void clipPolygonToRect(PaintersPolygon* polygon, const PaintersPolygon* original, const Real_point3* vertices,
                       const zkrect* clip, std::vector<double>* textureCoordinates) {
    std::vector<Corner> corners = cornersAt(*polygon, vertices, textureCoordinates);
    const auto isInside = [&](const Corner& c) {
        return c.at.x >= clip->left && c.at.x <= clip->right && c.at.y >= clip->top && c.at.y <= clip->bottom;
    };
    // A polygon wholly inside, borders included, keeps sharing the original's arrays. Exact places
    // skip this shortcut, as they still have to be written into the vertices.
    if (!vertices && std::ranges::all_of(corners, isInside)) return;

    // This must come before the clipping to pixels, whose new corners have no depth of their own.
    if (vertices && get_drawing_projection() == PROJECTION_PERSPECTIVE) corners = cutAtCamera(corners, polygon->closed);
    corners = vertices ? clippedFarCorners(std::move(corners), *clip, polygon->closed)
                       : clippedToPixels(std::move(corners), *clip, polygon->closed);
    setCorners(*polygon, *original, corners);
    if (textureCoordinates) *textureCoordinates = textureOf(corners);
}

// Puts back the original's pointers and count, so a second call finds nothing to free. The kinds
// in the records must be the same as when the arrays were replaced, or the wrong arrays would be
// visited. Flags created where the original had none are freed and become null again.
void freeClippedPolygon(PaintersPolygon* polygon, const PaintersPolygon* original) {
    if (polygon->vertices != original->vertices) utFree(polygon->vertices);
    polygon->vertices = original->vertices;
    forEachArray(*polygon, *original, [](auto*& array, auto* originalArray, auto) {
        if (array != originalArray) utFree(array);
        array = originalArray;
    });
    polygon->count = original->count;
}
