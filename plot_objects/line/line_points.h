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

// Points and indices are the two blocks. Their count is the one of the drawing: a listener may give the line new data
// before the points are drawn.
struct LinePoints : TransformedData {
    int count;
    static plot::PixelPoints of(const TransformedData* data) {
        return plot::pixelPoints(data, data ? static_cast<const LinePoints*>(data)->count : 0);
    }
};

}  // namespace qv::line

// Of a line that somebody streams samples into: its blocks are kept from draw to draw.
struct LinePointCache {
    qv::line::PointBuffers buffers;
    int dataCapacity = 0;  // values that the blocks of XData and YData have room for; 0: unknown
    int firstIndex = 0;    // of the first data point to draw, while new samples are drawn
};
