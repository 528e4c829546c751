// A painter's polygon as a list of corners, so that clipping and triangulating keep all its arrays aligned.
#pragma once

#include <vector>

#include "include/internal/painters_records.h"
#include "platform/window/drawing/clip_corners.h"

namespace qv::painters {

// What belongs to one vertex, and to the edge from it to the next. The initial values apply where an
// array is missing.
struct Corner {
    PixelPlace at = {};
    double depth = 0;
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
// Corners at exact places. The texture coordinates, two for each, may be null.
std::vector<Corner> cornersAt(const PaintersPolygon&, const Real_point3* places, const std::vector<double>* texture);
std::vector<double> textureOf(const std::vector<Corner>&);

// Cuts a polygon into pieces in which colours change evenly over the screen, although it passes close by the camera.
std::vector<std::vector<Corner>> piecesOf(std::vector<Corner>, const zkrect& clip);

// Replaces the polygon's arrays with new ones filled from the corners. An old array is freed unless it is also that of
// `original`, a copy of the polygon and its records.
void setCorners(PaintersPolygon& polygon, const PaintersPolygon& original, const std::vector<Corner>& corners);

// A copy of a polygon and its records. It shares the original's arrays until setCorners replaces them, and frees the
// replacements when it is destroyed.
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
