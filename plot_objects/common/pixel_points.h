// The projected points that Transform methods return. A point with x = noPixel could not be projected, and polylines
// and meshes have a gap there.
#pragma once

#include <algorithm>
#include <span>

#include "include/internal/painters_records.h"
#include "include/render_records.h"
#include "object_model/redraw.h"
#include "platform/core/saturate.h"

namespace qv::plot {

using PixelPoints = std::span<const Real_point3>;

constexpr int32_t noDataIndex = -1;  // the data index of a point that clipping inserted

inline bool isBreak(const Real_point3& p) { return p.x == noPixel; }

inline PixelPoints pixelPoints(const TransformedData* data, int count) {
    return data && data->first
               ? PixelPoints(static_cast<const Real_point3*>(data->first), static_cast<size_t>(std::max(count, 0)))
               : PixelPoints();
}

// Calls draw(first, run) for each run of connected points; `first` is the index of the run's first point.
template <class Draw>
void forEachRun(PixelPoints points, Draw&& draw) {
    for (auto start = points.begin(); (start = std::find_if_not(start, points.end(), isBreak)) != points.end();) {
        const auto end = std::find_if(start, points.end(), isBreak);
        draw(static_cast<size_t>(start - points.begin()), PixelPoints(start, end));
        start = end;
    }
}

// Returns the points as the result of a GetSubobjPoly method.
inline DepthSortPolygon* newOutline(PixelPoints points) {
    DepthSortPolygon* outline = newTransformedPoints(static_cast<int>(points.size()));
    for (size_t i = 0; i < points.size(); ++i) {
        outline->x[i] = points[i].x;
        outline->y[i] = points[i].y;
        outline->z[i] = points[i].z;
    }
    return outline;
}

inline TriVertex vertexAt(const Real_point3& p) { return {p.x, p.y, p.z}; }

}  // namespace qv::plot
