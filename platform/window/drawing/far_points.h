// Shapes given in doubles. Targets draw in 16-bit pixels; what lies beyond them is clipped away here, since cutting off
// the coordinates of single points would turn the sides.
#pragma once

#include <cmath>
#include <span>

#include "platform/window/drawing/clip_corners.h"
#include "platform/window/drawing/draw_target.h"

// What fits into 16 bits, with room for the width of a line.
constexpr int farthestDrawn = 31768;
constexpr zkrect drawnRange = {-farthestDrawn, -farthestDrawn, farthestDrawn - 1, farthestDrawn - 1};

inline bool isInDrawnRange(const Real_point3& p) {
    return std::abs(p.x) < farthestDrawn && std::abs(p.y) < farthestDrawn;
}
// Truncated, and kept within what can still be multiplied exactly enough. Not a number counts as the lowest.
inline double wholePixel(double v) { return std::isnan(v) ? -1e15 : std::trunc(std::clamp(v, -1e15, 1e15)); }
inline PixelPlace wholePixel(const Real_point3& p) { return {wholePixel(p.x), wholePixel(p.y)}; }

std::vector<Spoint2> drawnPolygon(std::span<const Real_point3>);
std::vector<Spoint2> polygonWithin(const zkrect& clip, std::span<const Real_point3>);
void fillPolygon(DrawTarget&, std::span<const Real_point3>, const Paint&);
void drawPolyline(DrawTarget&, std::span<const Real_point3>, bool closed, const Stroke&, const Paint&);
