// Polygons whose colour changes evenly along their sides, and between them along each row of pixels.
#pragma once

#include <algorithm>
#include <cstdint>
#include <vector>

#include "platform/core/saturate.h"
#include "platform/window/drawing/polygon_scan.h"

inline uint32_t rowColor(const std::vector<uint32_t>& rows, double row) {
    return rows[std::clamp(qv::saturate<int>(row), 0, int(rows.size()) - 1)];
}

// Calls span(row, first pixel, end, value at the first pixel, value step) for the polygon's pixels within the clip. The
// points are in 1/scale pixel.
template <class Span>
void shadePolygon(const Polygon2& polygon, const double* values, int scale, const zkrect& clip, Span span) {
    const auto valueOn = [&](const ScanEdge& edge, int row) {
        const int a = edge.index, b = a + 1 < polygon.count ? a + 1 : 0;
        const double ya = polygon.points[a].y, yb = polygon.points[b].y;
        return values[a] + (values[b] - values[a]) * ((row * scale - ya) / (yb - ya));
    };
    scanPolygon(polygon.points, polygon.count, scale, clip.top, clip.bottom,
                [&](int row, const ScanEdge& left, const ScanEdge& right) {
                    const int from = std::max(left.x, clip.left), to = std::min(right.x, clip.right);
                    if (from >= to) return;
                    const double start = valueOn(left, row), x0 = left.exactX(), x1 = right.exactX();
                    const double step = x1 > x0 ? (valueOn(right, row) - start) / (x1 - x0) : 0;
                    span(row, from, to, start + (from - x0) * step, step);
                });
}
