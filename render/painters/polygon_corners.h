// A painter's polygon corner by corner: clipping and triangulating move corners, and every array follows.
#pragma once

#include <vector>

#include "include/internal/painters_records.h"

namespace qv::painters {

// What belongs to one vertex, and to the edge from it to the next. The initial values stand for missing
// arrays.
struct Corner {
    Spoint2 at = {};
    uint8_t hasMarker = 1;
    double fillValue = 0;
    double u = 0, v = 0;
    uint8_t edgeVisible = 1;
    Color_tag* edgeColor = nullptr;
    double edgeValue = 0;
    Color_tag *markerFrameColor = nullptr, *markerFillColor = nullptr;
    double markerFrameValue = noPixel, markerFillValue = noPixel;
};

std::vector<Corner> cornersOf(const PaintersPolygon& polygon);

// Gives the polygon new arrays, in place of those that it has and wherever a corner needs one. An old array
// is freed when it differs from that of `original`, a copy of the polygon and its records.
void setCorners(PaintersPolygon& polygon, const PaintersPolygon& original, const std::vector<Corner>& corners);

// A polygon with records of its own, which share the arrays of another until setCorners replaces them. What
// it got from there goes with it.
class PolygonCopy {
public:
    explicit PolygonCopy(const PaintersPolygon& original);
    ~PolygonCopy() { freeClippedPolygon(&polygon, &original_); }
    PolygonCopy(const PolygonCopy&) = delete;

    PaintersPolygon polygon;

private:
    const PaintersPolygon& original_;
    PaintersFace face_;
    PaintersEdges edges_;
    PaintersMarkers markers_;
    PaintersMarkerColors frame_, fill_;
};

}  // namespace qv::painters
