// Clips painter's polygons to a pixel rectangle, one side after the other. Edges that run along the rectangle
// are hidden, and the new vertices carry no marker.
#include <algorithm>
#include <cmath>

#include "platform/core/core.h"
#include "render/painters/polygon_corners.h"

namespace qv::painters {
namespace {

// Calls visit(array, array of the original, corner's field) for each array that the polygon's records use.
// Callers reuse the records, so the pointers that belong to another kind may dangle and must not be read.
template <class Visit>
void forEachArray(PaintersPolygon& p, const PaintersPolygon& original, Visit visit) {
    visit(p.vertices, original.vertices, &Corner::at);
    visit(p.markerFlags, original.markerFlags, &Corner::hasMarker);
    if (p.face && p.face->kind == FACE_INTERPOLATED) visit(p.face->values, original.face->values, &Corner::fillValue);
    if (p.edges) {
        visit(p.edges->visible, original.edges->visible, &Corner::edgeVisible);
        if (p.edges->kind == EDGE_COLORS) visit(p.edges->colors, original.edges->colors, &Corner::edgeColor);
        if (p.edges->kind == EDGE_INTERPOLATED) visit(p.edges->values, original.edges->values, &Corner::edgeValue);
    }
    const auto visitMarkers = [&](PaintersMarkerColors* colors, const PaintersMarkerColors* old,
                                  Color_tag* Corner::*color, double Corner::*value) {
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

struct Side {
    int16_t Spoint2::*across;  // the coordinate that the side limits
    int16_t Spoint2::*along;
    int32_t bound;
    bool isLowerBound;

    bool holds(const Corner& corner) const {
        return isLowerBound ? corner.at.*across >= bound : corner.at.*across <= bound;
    }
};

// Returns the position of `at` between two points, from 0 to 1. Measures along `other` if `coordinate` is constant.
double wayBetween(Spoint2 from, Spoint2 to, Spoint2 at, int16_t Spoint2::*coordinate, int16_t Spoint2::*other) {
    if (from.*coordinate == to.*coordinate) coordinate = other;
    const int length = to.*coordinate - from.*coordinate;
    return length == 0 ? 0 : (at.*coordinate - from.*coordinate) / static_cast<double>(length);
}

Corner crossing(const Corner& from, const Corner& to, const Side& side) {
    const bool enters = side.holds(to);
    Corner c = from;
    c.hasMarker = 0;
    c.edgeVisible = enters && from.edgeVisible;

    const double across = to.at.*side.across - from.at.*side.across, along = to.at.*side.along - from.at.*side.along;
    const double reach = side.bound - from.at.*side.across;
    c.at.*side.across = static_cast<int16_t>(side.bound);  // lies between the two ends
    if (along != 0) c.at.*side.along = static_cast<int16_t>(from.at.*side.along + along / across * reach);
    const double t = along != 0 ? (c.at.*side.along - from.at.*side.along) / along : reach / across;
    c.fillValue = from.fillValue + (to.fillValue - from.fillValue) * t;
    c.edgeValue = from.edgeValue + (to.edgeValue - from.edgeValue) * t;

    const Corner &inside = enters ? to : from, &outside = enters ? from : to;
    c.u = inside.u + wayBetween(inside.at, outside.at, c.at, &Spoint2::x, &Spoint2::y) * (outside.u - inside.u);
    c.v = inside.v + wayBetween(inside.at, outside.at, c.at, &Spoint2::y, &Spoint2::x) * (outside.v - inside.v);
    return c;
}

std::vector<Corner> clippedAt(const Side& side, const std::vector<Corner>& corners, bool closed) {
    std::vector<Corner> kept;
    kept.reserve(corners.size() + 1);
    const Corner* previous = &corners.back();
    auto next = corners.begin();
    if (!closed) {
        previous = &*next++;
        kept.push_back(*previous);  // the start of an open line stays, wherever it is
    }
    for (; next != corners.end(); previous = &*next++) {
        if (side.holds(*previous) != side.holds(*next)) kept.push_back(crossing(*previous, *next, side));
        if (side.holds(*next)) kept.push_back(*next);
    }
    return kept;
}

}  // namespace

std::vector<Corner> cornersOf(const PaintersPolygon& polygon) {
    std::vector<Corner> corners(std::max(polygon.count, 0));
    PaintersPolygon view = polygon;
    forEachArray(view, polygon, [&](auto* array, const auto*, auto field) {
        for (size_t i = 0; array && i < corners.size(); ++i) corners[i].*field = array[i];
    });
    return corners;
}

void setCorners(PaintersPolygon& polygon, const PaintersPolygon& original, const std::vector<Corner>& corners) {
    forEachArray(polygon, original, [&](auto*& array, const auto* originalArray, auto field) {
        using Element = std::remove_reference_t<decltype(*array)>;
        if (!array) {
            // A missing array of flags means that all are set. It is created only when one is clear.
            if constexpr (!std::is_same_v<Element, uint8_t>)
                return;
            else if (std::all_of(corners.begin(), corners.end(), [&](const Corner& c) { return c.*field; }))
                return;
        }
        auto* changed = static_cast<Element*>(utOutOfMemoryCheck(utMalloc((corners.size() + 1) * sizeof(Element))));
        std::transform(corners.begin(), corners.end(), changed, [&](const Corner& c) { return c.*field; });
        if (array != originalArray) utFree(array);
        array = changed;
    });
    polygon.count = static_cast<int32_t>(corners.size());
}

PolygonCopy::PolygonCopy(const PaintersPolygon& original) : polygon(original), original_(original) {
    const auto own = [](auto*& pointer, auto& record) {
        if (!pointer) return;
        record = *pointer;
        pointer = &record;
    };
    own(polygon.face, face_);
    own(polygon.edges, edges_);
    own(polygon.markers, markers_);
    if (polygon.markers) {
        own(markers_.frame, frame_);
        own(markers_.fill, fill_);
    }
}

}  // namespace qv::painters

using namespace qv::painters;

void clipPolygonToRect(PaintersPolygon* polygon, const PaintersPolygon* original, const zkrect* clip,
                       std::vector<double>* textureCoordinates) {
    const Side sides[] = {
        {&Spoint2::x, &Spoint2::y, clip->left, true},
        {&Spoint2::x, &Spoint2::y, clip->right, false},
        {&Spoint2::y, &Spoint2::x, clip->top, true},
        {&Spoint2::y, &Spoint2::x, clip->bottom, false},
    };
    std::vector<Corner> corners = cornersOf(*polygon);
    const auto isInside = [&](const Corner& c) {
        return std::all_of(std::begin(sides), std::end(sides), [&](const Side& side) { return side.holds(c); });
    };
    if (std::all_of(corners.begin(), corners.end(), isInside)) return;

    if (textureCoordinates)
        for (size_t i = 0; i < corners.size() && 2 * i + 1 < textureCoordinates->size(); ++i) {
            corners[i].u = (*textureCoordinates)[2 * i];
            corners[i].v = (*textureCoordinates)[2 * i + 1];
        }
    for (const Side& side : sides)
        if (corners.size() > 1) corners = clippedAt(side, corners, polygon->closed);
    setCorners(*polygon, *original, corners);
    if (textureCoordinates) {
        textureCoordinates->clear();
        for (const Corner& c : corners) textureCoordinates->insert(textureCoordinates->end(), {c.u, c.v});
    }
}

void freeClippedPolygon(PaintersPolygon* polygon, const PaintersPolygon* original) {
    forEachArray(*polygon, *original, [](auto*& array, auto* originalArray, auto) {
        if (array != originalArray) utFree(array);
        array = originalArray;
    });
    polygon->count = original->count;
}
