// The pixels of a one-pixel line: one per step along its longer direction, the other coordinate rounded.
// Halves are rounded towards the left or upper end. So a line covers the same pixels in both directions and
// however it is clipped, and mirrored shapes look mirrored.
#pragma once

#include <algorithm>
#include <cstdint>
#include <cstdlib>

#include "platform/window/drawing/pixel_canvas.h"
#include "platform/window/drawing/polygon_scan.h"

struct LineSteps {
    int x0, y0;
    int length;           // steps from the first point to the last
    int across;           // how far the other coordinate goes meanwhile, without its sign
    int direction, side;  // signs of the change along the longer and the other coordinate
    bool steep;           // the longer coordinate is y

    LineSteps(Spoint2 a, Spoint2 b) : x0(a.x), y0(a.y) {
        const int dx = b.x - a.x, dy = b.y - a.y;
        steep = std::abs(dy) > std::abs(dx);
        const int along = steep ? dy : dx, aside = steep ? dx : dy;
        length = std::abs(along);
        across = std::abs(aside);
        direction = along < 0 ? -1 : 1;
        side = aside < 0 ? -1 : 1;
    }

    Spoint2 pixel(int step) const {
        const int along = step * direction;
        const int aside = length ? side * int((2 * int64_t(step) * across + half()) / (2 * length)) : 0;
        return steep ? Spoint2{int16_t(x0 + aside), int16_t(y0 + along)}
                     : Spoint2{int16_t(x0 + along), int16_t(y0 + aside)};
    }

    // Narrows the steps [first, end) to those whose pixels lie in the rectangle.
    void clip(const zkrect& r, int& first, int& end) const {
        const int start = steep ? y0 : x0, low = steep ? r.top : r.left, high = steep ? r.bottom : r.right;
        first = std::max(first, direction > 0 ? low - start : start - high + 1);
        end = std::min(end, direction > 0 ? high - start : start - low + 1);
        int64_t from = (steep ? r.left : r.top) - (steep ? x0 : y0),
                to = (steep ? r.right : r.bottom) - (steep ? x0 : y0);
        if (side < 0) std::swap(from, to), from = 1 - from, to = 1 - to;
        if (from > across || to <= 0) end = first;
        if (across == 0 || first >= end) return;
        const auto stepTo = [&](int64_t aside) { return ceilDivide(2 * length * aside - half(), 2 * across); };
        end = int(std::clamp<int64_t>(stepTo(to), first, end));
        first = int(std::clamp<int64_t>(stepTo(from), first, end));
    }

    // Draws the steps [first, end), all of which lie in the canvas.
    template <class Operation>
    void draw(const Canvas& canvas, int first, int end, Operation operation) const {
        if (first >= end) return;
        const int unit = 2 * length, step = 2 * across;
        int aside = 0, error = half();
        if (first > 0) {
            const int64_t place = int64_t(first) * step + error;
            aside = int(place / unit);
            error = int(place % unit);
        }
        const int x = x0 + (steep ? side * aside : direction * first),
                  y = y0 + (steep ? direction * first : side * aside);
        if (across == 0 && !steep) {
            const int count = end - first;
            return drawSpan(canvas.at(direction > 0 ? x : x - count + 1, y), count, operation);
        }
        const int64_t major = direction * (steep ? canvas.stride : 1), minor = side * (steep ? 1 : canvas.stride);
        uint32_t* pixel = canvas.at(x, y);
        error -= unit;
        for (int i = first; i < end; ++i) {
            operation(*pixel);
            error += step;
            const int64_t over = ~int64_t(error >> 31);  // all ones when the next pixel is one further aside
            error -= unit & int(over);
            pixel += major + (minor & over);
        }
    }

private:
    int half() const { return length - (direction > 0); }  // half a pixel, in 1 / (2 * length)
};
