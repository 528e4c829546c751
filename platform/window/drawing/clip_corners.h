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
        std::vector<Corner> kept;
        kept.reserve(corners.size() + 1);
        const Corner* previous = &corners.back();
        auto next = corners.begin();
        if (!closed) {
            previous = &*next++;
            kept.push_back(*previous);  // the start of an open line stays, wherever it is
        }
        for (; next != corners.end(); previous = &*next++) {
            if (side.holds(previous->at) != side.holds(next->at)) kept.push_back(crossing(*previous, *next, side));
            if (side.holds(next->at)) kept.push_back(*next);
        }
        corners = std::move(kept);
    }
    return corners;
}
