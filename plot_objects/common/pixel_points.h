// Projected points as Transform methods hand them to the renderers. A point at x = noPixel has no place on the screen:
// polylines and meshes are interrupted there.
#pragma once

#include <algorithm>
#include <span>

#include "include/internal/painters_records.h"
#include "include/render_records.h"
#include "object_model/redraw.h"
#include "platform/core/saturate.h"

namespace qv::plot {

using PixelPoints = std::span<const Real_point3>;

inline bool isBreak(const Real_point3& p) { return p.x == noPixel; }

inline PixelPoints pixelPoints(const TransformedData* data, int count) {
    return data && data->first
               ? PixelPoints(static_cast<const Real_point3*>(data->first), static_cast<size_t>(std::max(count, 0)))
               : PixelPoints();
}

// Calls draw(first, run) for each run of connected points; `first` is the place of the run among all points.
template <class Draw>
void forEachRun(PixelPoints points, Draw&& draw) {
    for (auto start = points.begin(); (start = std::find_if_not(start, points.end(), isBreak)) != points.end();) {
        const auto end = std::find_if(start, points.end(), isBreak);
        draw(static_cast<size_t>(start - points.begin()), PixelPoints(start, end));
        start = end;
    }
}

// For the window's 16-bit pixels. The lowest values stay free, so that wide lines do not leave the range.
inline int16_t clampToInt16(double value) {
    constexpr int16_t lowest = -31768;
    return std::max(saturate<int16_t>(value, lowest), lowest);
}

inline TriVertex vertexAt(const Real_point3& p) { return {p.x, p.y, p.z}; }

}  // namespace qv::plot
