// A window record that draws into a small buffer, one pixel per point, and shows it as text.
#pragma once

#include <string>
#include <vector>

#include "platform/window/window.h"

constexpr uint32_t white = 0xffffff, black = 0x000000, red = 0xff0000, blue = 0x0000ff;

// Splits 0xRRGGBB into fractions of 255, so red gives 1, 0, 0. The top channel is not masked, so
// rgb must fit in 24 bits.
inline Color_tag colorOf(uint32_t rgb) {
    return {(rgb >> 16) / 255.0, (rgb >> 8 & 255) / 255.0, (rgb & 255) / 255.0, 0, -1, rgb};
}

// The window draws through a pointer to the buffer member, so the object must stay where it is. A
// copy would also destroy the same window twice. The destructor body runs before the members go,
// so the buffer outlives the window.
struct SmallPicture {
    PixelTarget buffer;
    WinRec* window = wr_Create();

    SmallPicture(int width, int height) : buffer(width, height, 72) {
        wm_PushTarget(window, &buffer);
        wm_SetLineWidth(window, 1);
        clear();
    }
    ~SmallPicture() { wr_Destroy(window); }
    SmallPicture(const SmallPicture&) = delete;
    SmallPicture& operator=(const SmallPicture&) = delete;

    void foreground(uint32_t rgb) const {
        const Color_tag color = colorOf(rgb);
        wm_SetFGColorPtr(window, &color);
    }
    void mode(int drawMode, uint32_t behind) const {
        const Color_tag color = colorOf(behind);
        wm_SetDrawMode(window, drawMode, &color);
    }
    void clear() const {
        const zkrect all = buffer.bounds();
        wm_EraseRect(window, &all);
    }
    std::vector<uint32_t> pixels() const {
        std::vector<uint32_t> all;
        // Top row first, so the pixel at x,y is at index y * width + x.
        for (int y = 0; y < buffer.height(); ++y) all.insert(all.end(), buffer.row(y), buffer.row(y) + buffer.width());
        return all;
    }

    // White as ".", black as "#", red as "r", blue as "b", anything else as "?".
    std::string text() const {
        // Every row ends in a newline and one more comes first: a white picture two wide and one
        // high gives "\n..\n".
        std::string result = "\n";
        for (int y = 0; y < buffer.height(); ++y, result += '\n')
            for (int x = 0; x < buffer.width(); ++x) {
                const uint32_t pixel = buffer.row(y)[x];
                result += pixel == white ? '.' : pixel == black ? '#' : pixel == red ? 'r' : pixel == blue ? 'b' : '?';
            }
        return result;
    }
};

// The wm_ functions with their arguments written out
using PolygonFunction = int (*)(WinRec*, const Polygon2*);
using RectFunction = int (*)(WinRec*, const zkrect*);
inline int paint(WinRec* window, const Polygon2* polygon) { return wm_PaintPoly(window, polygon); }
inline void draw(WinRec* window, PolygonFunction function, std::vector<Spoint2> points) {
    // Only points into the vector, so the polygon is valid just for the duration of this call.
    const Polygon2 polygon = {points.data(), int(points.size())};
    function(window, &polygon);
}
inline void draw(WinRec* window, RectFunction function, int left, int top, int right, int bottom) {
    // The parameters run left, top, right, bottom, but zkrect stores top first: 1, 2, 5, 6 becomes
    // {2, 1, 6, 5}.
    const zkrect r = {top, left, bottom, right};
    function(window, &r);
}
inline void drawLine(WinRec* window, int x0, int y0, int x1, int y1) {
    wm_MoveTo(window, x0, y0);
    wm_LineTo(window, x1, y1);
}
inline void drawMarker(WinRec* window, int kind, double size, int x, int y) {
    // Black and red show up in text() as "#" and "r", which tells the frame from the fill.
    const Color_tag frame = colorOf(black), fill = colorOf(red);
    wm_SetLineMarker(window, kind);
    wm_SetMarkerSize(window, size);
    wm_SetLineMarkerFrameColor(window, &frame);
    wm_SetLineMarkerFillColor(window, &fill);
    wm_DrawMarker(window, x, y);
}
