/*
 * Limits corners to a range of x and y around the window and to depths from 0. Each limit is one
 * Side, which tests a corner and computes where an edge crosses it; polygons and lines pass
 * through the sides in turn.
 */
#include "render/opengl/clipping.h"

#include <algorithm>
#include <cmath>

#include "platform/window/drawing/clip_corners.h"

namespace qv::opengl {
namespace {

// A float has 24 significant bits, so just below 131072 its steps are 1/128 pixel.
constexpr double farthest = 1 << 17;  // pixels

struct Side {
    double TriVertex::*coordinate;
    int sign;
    double limit = farthest;

    bool holds(const Corner& c) const { return sign * (c.at.*coordinate) <= limit; }
    Corner crossing(const Corner& a, const Corner& b) const {
        // The divisor is not zero, because one corner holds and the other does not.
        const double bound = sign * limit, t = (bound - a.at.*coordinate) / (b.at.*coordinate - a.at.*coordinate);
        const auto way = [t](double from, double to) { return from + (to - from) * t; };
        Corner c = {{way(a.at.x, b.at.x), way(a.at.y, b.at.y), way(a.at.z, b.at.z)},
                    between(a.color, b.color, t),
                    between(a.light, b.light, t),
                    static_cast<float>(way(a.alpha, b.alpha))};
        // Set exactly, as rounding could leave the corner just beyond the limit.
        c.at.*coordinate = bound;
        return c;
    }
};
constexpr Side sides[] = {
    {&TriVertex::x, -1}, {&TriVertex::x, 1}, {&TriVertex::y, -1}, {&TriVertex::y, 1}, {&TriVertex::z, -1, 0}};

}  // namespace

// A NaN coordinate fails these comparisons.
bool areDrawable(std::span<const Corner> corners) {
    return std::ranges::all_of(corners, [](const Corner& c) {
        return std::abs(c.at.x) <= farthest && std::abs(c.at.y) <= farthest && c.at.z >= 0;
    });
}

std::vector<Corner> clippedPolygon(std::vector<Corner> corners) {
    for (const Side& side : sides)
        corners = cornersOnSide(
            corners, true, [&](const Corner& c) { return side.holds(c); },
            [&](const Corner& a, const Corner& b) { return side.crossing(a, b); });
    return corners;
}

// Moves the ends in place, possibly even when it returns false.
bool clipLine(Corner& from, Corner& to) {
    for (const Side& side : sides) {
        const bool holdsFrom = side.holds(from), holdsTo = side.holds(to);
        if (!holdsFrom && !holdsTo) return false;
        if (holdsFrom != holdsTo) (holdsFrom ? to : from) = side.crossing(from, to);
    }
    return true;
}

}  // namespace qv::opengl
