// The pixel points of a line, as its Transform method makes them.
#pragma once

#include "axes/mapping/pixel_polyline.h"
#include "plot_objects/common/pixel_points.h"

namespace qv::line {

struct PointBuffers : PolylineBuffers {
    int capacity = 0;
    PointBuffers() = default;
    ~PointBuffers() {
        dqFreeEx(points);
        dqFreeEx(indices);
    }
    PointBuffers(const PointBuffers&) = delete;
};

// The first block holds the points, the second their data indices. The record has its own count because a listener may
// give the line new data before the points are drawn.
struct LinePoints : TransformedData {
    int count;
    double width;        // of the line, in pixels
    double markerReach;  // pixels by which a marker reaches to each side of its point; 0 without markers
    static plot::PixelPoints of(const TransformedData* data) {
        return plot::pixelPoints(data, data ? static_cast<const LinePoints*>(data)->count : 0);
    }
};

}  // namespace qv::line

// Keeps the blocks from one drawing to the next, for a line that is updated with SetAndDrawXYDataFast.
struct LinePointCache {
    qv::line::PointBuffers buffers;
    int dataCapacity = 0;  // values that the blocks of XData and YData have room for; 0: unknown
    int firstIndex = 0;    // of the first data point to draw, while new samples are drawn
};
