// Lines, rectangles, ovals and polygons of one colour.
#include <algorithm>
#include <cmath>
#include <iterator>
#include <vector>

#include "platform/core/saturate.h"
#include "platform/window/drawing/drawing.h"
#include "platform/window/drawing/far_points.h"
#include "platform/window/drawing/internals.h"

namespace {

using Points = std::vector<Spoint2>;
// Moves what is out of 16-bit range to the nearest end, 40000 to 32767, where a plain cast would
// wrap to the other side.
Spoint2 pointAt(int x, int y) { return {qv::saturate<int16_t>(x), qv::saturate<int16_t>(y)}; }

// Returns 1 whether or not anything was drawn. A line type that wmi_IsRealLineType refuses draws
// nothing, and so does an empty list.
int drawLines(WinRec* window, const Spoint2* points, int n, bool closed) {
    DrawTarget* target = currentTarget(window);
    if (target && n > 0 && wmi_IsRealLineType(window->drawing.lineType))
        target->polyline(points, n, closed, currentStroke(window), currentPaint(window));
    return 1;
}

// The pen may lie far outside 16 bits; lineTo narrows it when it draws.
int moveTo(WinRec* window, int x, int y) {
    constexpr int farthest = 1 << 28;  // leaves room to add the size of what is drawn here
    window->drawing.penX = std::clamp(x, -farthest, farthest);
    window->drawing.penY = std::clamp(y, -farthest, farthest);
    return 1;
}

// The pen moves even when nothing is drawn, so the next lineTo starts at this end.
int lineTo(WinRec* window, int x, int y) {
    const Spoint2 ends[] = {pointAt(window->drawing.penX, window->drawing.penY), pointAt(x, y)};
    drawLines(window, ends, 2, false);
    return moveTo(window, x, y);
}

int drawPoint(WinRec* window, int x, int y) {
    if (DrawTarget* target = currentTarget(window)) target->disc(pointAt(x, y), 0, currentPaint(window));
    return 1;
}

int polyLine(WinRec* window, const Polygon2* polygon) {
    return drawLines(window, polygon->points, polygon->count, false);
}
int drawPoly(WinRec* window, const Polygon2* polygon) {
    return drawLines(window, polygon->points, polygon->count, true);
}

// Same conditions as drawLines, but the points go on as reals instead of being narrowed by
// pointAt.
int polyLineFromReals(WinRec* window, const Real_point3* points, int n) {
    DrawTarget* target = currentTarget(window);
    if (target && n > 0 && wmi_IsRealLineType(window->drawing.lineType))
        drawPolyline(*target, {points, size_t(n)}, false, currentStroke(window), currentPaint(window));
    return 1;
}

// With values the call goes through the window's method table, so a replaced FillInterpPoly is
// used here too. Without them `table` is ignored.
int paintPoly(WinRec* window, const Polygon2* polygon, const double* values, Colortable_tag* table) {
    if (values) return wm_FillInterpPoly(window, polygon, values, table);
    if (DrawTarget* target = currentTarget(window))
        target->fillPolygon(polygon->points, polygon->count, currentPaint(window));
    return 1;
}

int frameRect(WinRec* window, const zkrect* r) {
    const Spoint2 corners[] = {pointAt(r->left, r->top), pointAt(r->right, r->top), pointAt(r->right, r->bottom),
                               pointAt(r->left, r->bottom)};
    return drawLines(window, corners, 4, true);
}

int paintRect(WinRec* window, const zkrect* r) {
    if (DrawTarget* target = currentTarget(window)) target->fillRect(*r, currentPaint(window));
    return 1;
}

int eraseRect(WinRec* window, const zkrect* r) {
    const uint32_t background = window->drawing.background;
    // Both colours are the background and the mode is fixed, so the window's draw mode has no
    // influence.
    if (DrawTarget* target = currentTarget(window)) target->fillRect(*r, {background, DRAW_NORMAL, background});
    return 1;
}

// The outline's pixels in one corner, as distances from the rectangle's sides, from the top round to the
// side. Column by column while the ellipse is flat, then row by row, so that the outline is thin.
Points cornerPixels(const zkrect& r, int cornerWidth, int cornerHeight) {
    // Half axes of the corner's ellipse. The limit to the rectangle's size keeps opposite corners
    // from overlapping: a corner width of 20 in a rectangle 10 wide gives a = 5.
    const double a = std::clamp<double>(cornerWidth, 0, r.right - r.left) / 2,
                 b = std::clamp<double>(cornerHeight, 0, r.bottom - r.top) / 2;
    // The ellipse's distance from one side, given the distance from the other. For axes of 10 and
    // distance 2, t = 0.8 and the result is 10 * (1 - 0.6) = 4. The min holds back a half that was
    // rounded up: axis 4.5 at distance 0 gives 4, not 5.
    const auto away = [](double axis, double otherAxis, double distance) {
        const double t = otherAxis > 0 ? std::max(0.0, 1 - distance / otherAxis) : 0;
        return std::min(int(axis), int(std::lround(axis * (1 - std::sqrt(1 - t * t)))));
    };
    const double diagonal = std::hypot(a, b);
    // The column where the ellipse slopes by 45 degrees. With a = b = 10 it is 10 - 100 / 14.14,
    // cut to 2, so columns 10 to 3 are taken first.
    const int steep = diagonal > 0 ? int(a - a * a / diagonal) : 0;
    Points pixels;
    for (int x = int(a); x > steep; --x) pixels.push_back(pointAt(x, away(b, a, x)));
    // Goes on below the last column's pixel, so that it is not repeated. With a = b = 10 that
    // pixel is (3, 3), and rows 4 to 10 follow. Without columns it starts at the top.
    for (int y = pixels.empty() ? 0 : pixels.back().y + 1; y <= int(b); ++y)
        pixels.push_back(pointAt(away(a, b, y), y));
    return pixels;
}

// Afterwards the differences between sides fit an int easily. A zkrect is filled in the order top,
// left, bottom, right.
zkrect within16Bits(const zkrect& r) {
    const Spoint2 first = pointAt(r.left, r.top), last = pointAt(r.right, r.bottom);
    return {first.y, first.x, last.y, last.x};
}

// The outline through the rectangle's end pixels. The corners' width and height are those of their ellipse.
Points roundRectOutline(const zkrect& given, int cornerWidth, int cornerHeight) {
    const zkrect r = within16Bits(given);
    // An inverted rectangle gives no points, and drawLines then draws nothing. Equal sides pass,
    // as one column or row of pixels.
    if (r.right < r.left || r.bottom < r.top) return {};
    const Points corner = cornerPixels(r, cornerWidth, cornerHeight);
    Points outline;
    outline.reserve(4 * corner.size());
    const auto forth = [&](auto place) {
        std::transform(corner.begin(), corner.end(), std::back_inserter(outline), place);
    };
    const auto back = [&](auto place) {
        std::transform(corner.rbegin(), corner.rend(), std::back_inserter(outline), place);
    };
    // Clockwise from the top right corner. Every second corner is walked backwards, so that each
    // ends at the side where the next begins; drawLines closes the loop along the top.
    forth([&](Spoint2 p) { return pointAt(r.right - p.x, r.top + p.y); });
    back([&](Spoint2 p) { return pointAt(r.right - p.x, r.bottom - p.y); });
    forth([&](Spoint2 p) { return pointAt(r.left + p.x, r.bottom - p.y); });
    back([&](Spoint2 p) { return pointAt(r.left + p.x, r.top + p.y); });
    return outline;
}

int frameRoundRect(WinRec* window, const zkrect* given, int cornerWidth, int cornerHeight) {
    const Points outline = roundRectOutline(*given, cornerWidth, cornerHeight);
    return drawLines(window, outline.data(), int(outline.size()), true);
}

// Row by row from the outline's left pixel up to its right one, so that fill and frame of a rectangle fit
// together.
int paintRoundRect(WinRec* window, const zkrect* given, int cornerWidth, int cornerHeight) {
    DrawTarget* target = currentTarget(window);
    const zkrect r = within16Bits(*given);
    // Stricter than the frame: equal sides fill nothing.
    if (!target || r.left >= r.right || r.top >= r.bottom) return 1;
    std::vector<int> insets;  // of the rows from the top, as far as the corner reaches
    for (Spoint2 p : cornerPixels(r, cornerWidth, cornerHeight)) {
        insets.resize(std::max<size_t>(insets.size(), p.y + 1));
        // Several columns can share a row; the last one written is the outermost. With a radius of
        // 10, columns 10 to 7 all lie in row 0, whose inset ends up as 7.
        insets[p.y] = p.x;
    }
    Points left, outline;
    for (int y = r.top; y <= r.bottom; ++y) {
        // Distance to the nearer of top and bottom, which mirrors the upper corners: from 0 to 20,
        // row 19 uses the inset of row 1.
        const size_t row = std::min(y - r.top, r.bottom - y);
        const int inset = row < insets.size() ? insets[row] : 0;
        left.push_back(pointAt(r.left + inset, y));
        outline.push_back(pointAt(r.right - inset, y));
    }
    outline.insert(outline.end(), left.rbegin(), left.rend());
    target->fillPolygon(outline.data(), int(outline.size()), currentPaint(window));
    return 1;
}

// In double, because the difference of two far sides can exceed an int. An oval is a round
// rectangle whose corners are as large as itself.
int fullWidth(const zkrect* r) { return qv::saturate<int>(double(r->right) - r->left); }
int fullHeight(const zkrect* r) { return qv::saturate<int>(double(r->bottom) - r->top); }
int frameOval(WinRec* window, const zkrect* r) { return frameRoundRect(window, r, fullWidth(r), fullHeight(r)); }
int paintOval(WinRec* window, const zkrect* r) { return paintRoundRect(window, r, fullWidth(r), fullHeight(r)); }

}  // namespace

// Ovals call the round rectangle functions directly, so replacing those slots alone leaves ovals
// as they are.
void installShapeMethods(WindowMethods& methods) {
    methods.MoveTo = moveTo;
    methods.LineTo = lineTo;
    methods.Point = drawPoint;
    methods.PolyLine = polyLine;
    methods.PolyLineRP3 = polyLineFromReals;
    methods.DrawPoly = drawPoly;
    methods.PaintPoly = paintPoly;
    methods.FrameRect = frameRect;
    methods.PaintRect = paintRect;
    methods.EraseRect = eraseRect;
    methods.FrameOval = frameOval;
    methods.PaintOval = paintOval;
    methods.FrameRoundRect = frameRoundRect;
    methods.PaintRoundRect = paintRoundRect;
}

// The wm_ functions go through the window's method table, so they reach the functions above where
// installShapeMethods has filled it.
int wm_MoveTo(WinRec* window, int x, int y) { return callSlot(&WindowMethods::MoveTo, window, x, y); }
int wm_LineTo(WinRec* window, int x, int y) { return callSlot(&WindowMethods::LineTo, window, x, y); }
int wm_Point(WinRec* window, int x, int y) { return callSlot(&WindowMethods::Point, window, x, y); }
int wm_PolyLine(WinRec* window, const Polygon2* p) { return callSlot(&WindowMethods::PolyLine, window, p); }
int wm_PolyLineRP3(WinRec* window, const Real_point3* p, int n) {
    return callSlot(&WindowMethods::PolyLineRP3, window, p, n);
}
int wm_DrawPoly(WinRec* window, const Polygon2* p) { return callSlot(&WindowMethods::DrawPoly, window, p); }
int wm_PaintPoly(WinRec* window, const Polygon2* p, const double* values, Colortable_tag* table) {
    return callSlot(&WindowMethods::PaintPoly, window, p, values, table);
}
int wm_FrameRect(WinRec* window, const zkrect* r) { return callSlot(&WindowMethods::FrameRect, window, r); }
int wm_PaintRect(WinRec* window, const zkrect* r) { return callSlot(&WindowMethods::PaintRect, window, r); }
int wm_EraseRect(WinRec* window, const zkrect* r) { return callSlot(&WindowMethods::EraseRect, window, r); }
int wm_FrameOval(WinRec* window, const zkrect* r) { return callSlot(&WindowMethods::FrameOval, window, r); }
int wm_PaintOval(WinRec* window, const zkrect* r) { return callSlot(&WindowMethods::PaintOval, window, r); }
int wm_FrameRoundRect(WinRec* window, const zkrect* r, int w, int h) {
    return callSlot(&WindowMethods::FrameRoundRect, window, r, w, h);
}
int wm_PaintRoundRect(WinRec* window, const zkrect* r, int w, int h) {
    return callSlot(&WindowMethods::PaintRoundRect, window, r, w, h);
}
