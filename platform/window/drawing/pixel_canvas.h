// What the rasterisers write to: pixels within one clip rectangle, and the two ways to change a pixel. They
// are chosen before a loop starts, never inside it.
#pragma once

#include <algorithm>
#include <cstdint>

#include "platform/window/drawing/draw_target.h"
#include "platform/window/drawing/rectangles.h"
#include "platform/window/window_types.h"

struct Canvas {
    uint32_t* pixels;
    int64_t stride;
    zkrect clip;  // not empty, and entirely inside the buffer

    uint32_t* at(int x, int y) const { return pixels + (y * stride + x); }
};

struct Store {
    uint32_t value;
    void operator()(uint32_t& pixel) const { pixel = value; }
};
struct Toggle {
    uint32_t value;
    void operator()(uint32_t& pixel) const { pixel ^= value; }
};

// Calls draw with the pixel operation for the paint's draw mode.
template <class Draw>
void withOperation(const Paint& paint, Draw draw) {
    if (paint.mode == DRAW_XOR)
        draw(Toggle{(paint.rgb ^ paint.behind) & 0xffffff});
    else
        draw(Store{(paint.mode == DRAW_BACKGROUND ? paint.behind : paint.rgb) & 0xffffff});
}

template <class Operation>
inline void drawSpan(uint32_t* first, int count, Operation operation) {
    for (; count >= 32; count -= 16, first += 16)
        for (int i = 0; i < 16; ++i) operation(first[i]);  // a fixed length becomes vector code
    for (int i = 0; i < count; ++i) operation(first[i]);
}

inline bool hasArea(const zkrect& r) { return r.left < r.right && r.top < r.bottom; }
inline zkrect intersection(const zkrect& a, const zkrect& b) {
    return {std::max(a.top, b.top), std::max(a.left, b.left), std::min(a.bottom, b.bottom), std::min(a.right, b.right)};
}
inline bool contains(const zkrect& outer, const zkrect& inner) {
    return outer.left <= inner.left && outer.top <= inner.top && outer.right >= inner.right &&
           outer.bottom >= inner.bottom;
}
// Makes the box hold a rectangle too. Without an area, either of them holds nothing.
inline void extend(zkrect& box, const zkrect& r) {
    if (!hasArea(r)) return;
    if (hasArea(box))
        guiUnionRect(&box, &r, &box);
    else
        box = r;
}
// The box of what differs from a copy in a part of both. The copy has rows of `stride` pixels.
zkrect findChanges(const PixelTarget&, const zkrect& wanted, const uint32_t* copy, int stride);
// Also brings the copy up to date, whose rows have no gaps.
zkrect copyChanges(const PixelTarget&, const zkrect& wanted, uint32_t* copy);
// The pixels that lines through the points touch.
zkrect pixelBox(const Spoint2* points, int n);

// Rasterisers. Each pixel changes once.
void fillPolygonPixels(const Canvas&, const Spoint2*, int n, const Paint&);
void drawSegmentPixels(const Canvas&, Spoint2 a, Spoint2 b, const Paint&);  // both ends included
void drawPolylinePixels(const Canvas&, const Spoint2*, int n, bool closed, const Stroke&, const Paint&);
