// Clips a polygon to a rectangle, one side after the other. The corners may lie anywhere; what else they carry is the
// caller's, who supplies the crossings.
#pragma once

#include <algorithm>
#include <vector>

#include "platform/window/window_types.h"

struct PixelPlace {  // whole pixels, without the limits of 16 bits
    double x, y;
    bool operator==(const PixelPlace&) const = default;
};

struct ClipSide {
    double PixelPlace::*across;  // the coordinate that the side limits
    double PixelPlace::*along;
    double bound;
    bool isLowerBound;

    bool holds(const PixelPlace& p) const { return isLowerBound ? p.*across >= bound : p.*across <= bound; }
    // Where the line between two places meets the side, truncated.
    PixelPlace crossing(const PixelPlace& from, const PixelPlace& to) const {
        PixelPlace p = from;
        p.*across = bound;
        p.*along =
            std::trunc(from.*along + (to.*along - from.*along) / (to.*across - from.*across) * (bound - from.*across));
        return p;
    }
};

// Keeps the corners on one side, where holds(corner) is true. crossing(from, to) returns a new one where the outline
// passes to the other side.
template <class Corner, class Holds, class Crossing>
std::vector<Corner> cornersOnSide(const std::vector<Corner>& corners, bool closed, Holds holds, Crossing crossing) {
    std::vector<Corner> kept;
    if (corners.empty()) return kept;
    kept.reserve(corners.size() + 1);
    const Corner* previous = &corners.back();
    auto next = corners.begin();
    if (!closed) {
        previous = &*next++;
        kept.push_back(*previous);  // the start of an open line stays, wherever it is
    }
    for (; next != corners.end(); previous = &*next++) {
        if (holds(*previous) != holds(*next)) kept.push_back(crossing(*previous, *next));
        if (holds(*next)) kept.push_back(*next);
    }
    return kept;
}

// Keeps left <= x <= right and top <= y <= bottom. Corners have a member `at`; crossing(from, to, side) returns a new
// one.
template <class Corner, class Crossing>
std::vector<Corner> clippedCorners(std::vector<Corner> corners, const zkrect& clip, bool closed, Crossing crossing) {
    const ClipSide sides[] = {
        {&PixelPlace::x, &PixelPlace::y, double(clip.left), true},
        {&PixelPlace::x, &PixelPlace::y, double(clip.right), false},
        {&PixelPlace::y, &PixelPlace::x, double(clip.top), true},
        {&PixelPlace::y, &PixelPlace::x, double(clip.bottom), false},
    };
    for (const ClipSide& side : sides) {
        if (corners.size() < 2) break;
        corners = cornersOnSide(
            corners, closed, [&side](const Corner& c) { return side.holds(c.at); },
            [&](const Corner& from, const Corner& to) { return crossing(from, to, side); });
    }
    return corners;
}
