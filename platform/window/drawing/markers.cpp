/*
 * Turns a marker number, a size and a line width into pixels. WindowMarker takes them from the
 * drawing state of a window, converts points to pixels once, and draws each face before its edge,
 * so that the edge stays on top. MarkerDrawing picks a disc, a ring, arms or a polygon by the
 * marker's row in markerShapes. Its mask() runs the same draw() on a small target of its own, so
 * masks and drawn markers agree.
 */
#include "platform/window/drawing/markers.h"

#include <algorithm>
#include <cmath>

#include "platform/core/saturate.h"
#include "platform/window/drawing/drawing.h"
#include "platform/window/drawing/far_points.h"
#include "platform/window/drawing/internals.h"
#include "platform/window/drawing/marker_shapes.h"
#include "platform/window/drawing/pixel_canvas.h"
#include "platform/window/drawing/rectangles.h"
#include "platform/window/windows.h"

namespace {

Spoint2 pointAt(int x, int y) { return {qv::saturate<int16_t>(x), qv::saturate<int16_t>(y)}; }

// The marker of the window's drawing state, computed once for all points.
class WindowMarker {
public:
    explicit WindowMarker(WinRec* window)
        : window_(window),
          target_(currentTarget(window)),
          drawing_(window->drawing.marker, window->drawing.markerSize * wm_PixelsPerPoint(window),
                   window->drawing.lineWidth * wm_PixelsPerPoint(window)) {}

    void draw(int x, int y) const {
        if (!target_) return;
        const DrawingState& state = window_->drawing;
        if (state.markerFill) drawing_.draw(MarkerPart::face, *target_, x, y, paintOf(window_, *state.markerFill));
        if (state.markerFrame) drawing_.draw(MarkerPart::edge, *target_, x, y, paintOf(window_, *state.markerFrame));
    }

private:
    WinRec* window_;
    DrawTarget* target_;
    const MarkerDrawing drawing_;
};

}  // namespace

// A marker outside the table, or a size that is negative or not a number, becomes MARKER_NONE, so
// the other methods index markerShapes unchecked. The divisor is twice the root of 2: with size
// 20, half_ is 10 and a diagonal arm goes about 7 pixels in x and y, which makes it as long as a
// straight one.
MarkerDrawing::MarkerDrawing(int marker, double size, double lineWidth)
    : marker_(marker >= 0 && marker < int(std::size(markerShapes)) && size >= 0 ? marker : int(MARKER_NONE)),
      size_(size),
      half_(qv::saturate<int16_t>(size * 0.5)),
      diagonal_(qv::saturate<int16_t>(size / 2.8284271247461903)),
      stroke_{double(std::max(qv::saturate<int16_t>(lineWidth), int16_t(1))), LINE_SOLID, JOIN_MITER} {}

bool MarkerDrawing::has(MarkerPart part) const {
    const MarkerShape& shape = markerShapes[marker_];
    // An outline is recognised by its first corner, so no row of the table may begin with the
    // corner {0, 0}.
    const bool hasFace = shape.isCircle || shape.tips || shape.corners[0].x || shape.corners[0].y;
    return hasFace || (part == MarkerPart::edge && (shape.isDot || shape.hasPlus || shape.hasCross));
}

int MarkerDrawing::reach() const { return half_ + int(stroke_.width) + 1; }

std::vector<Real_point3> MarkerDrawing::outlineAt(int x, int y) const {
    Spoint2 corners[13];
    Polygon2 polygon = {corners, 0};
    geoGetMarkerPoly(marker_, half_, {0, 0}, &polygon);
    std::vector<Real_point3> points;
    // Moved in wider numbers, because Spoint2 holds 16 bits: a marker at the limit of that range
    // keeps its shape.
    for (int i = 0; i < polygon.count; ++i) points.push_back({double(x + corners[i].x), double(y + corners[i].y), 0});
    return points;
}

void MarkerDrawing::draw(MarkerPart part, DrawTarget& target, int x, int y, const Paint& paint) const {
    if (!has(part)) return;
    const MarkerShape& shape = markerShapes[marker_];
    if (part == MarkerPart::face) {
        if (shape.isCircle) return target.disc(pointAt(x, y), half_ + 0.25, paint);
        return fillPolygon(target, outlineAt(x, y), paint);
    }
    if (shape.isCircle) return target.ring(pointAt(x, y), half_, int(stroke_.width), paint);
    if (shape.isDot) {
        const int radius = qv::saturate<int16_t>(size_ / 6);
        // Size 18 gives the radius 2.5 and size 12 gives 1.5, the least above size 6.
        return target.disc(pointAt(x, y), size_ > 6 ? std::max(radius - 0.5, 1.5) : 0, paint);
    }
    if (shape.hasPlus || shape.hasCross) return drawArms(target, x, y, paint);
    drawPolyline(target, outlineAt(x, y), true, stroke_, paint);
}

// Arms through the centre as one line, so that xor does not toggle the centre back.
void MarkerDrawing::drawArms(DrawTarget& target, int x, int y, const Paint& paint) const {
    const MarkerShape& shape = markerShapes[marker_];
    const int straight = shape.hasPlus ? half_ : 0, diagonal = shape.hasCross ? diagonal_ : 0;
    const struct { int dx, dy; } arms[] = {{straight, 0}, {0, straight}, {diagonal, diagonal}, {diagonal, -diagonal}};
    const auto at = [](int px, int py) { return Real_point3{double(px), double(py), 0}; };
    std::vector<Real_point3> line;
    for (auto [dx, dy] : arms) {
        if (!dx && !dy) continue;
        // Each arm returns to the centre, where the next one sets out. A + with half_ 5 around 0
        // runs (-5, 0), (5, 0), (0, 0), (0, -5), (0, 5), (0, 0).
        line.insert(line.end(), {at(x - dx, y - dy), at(x + dx, y + dy), at(x, y)});
    }
    if (line.empty()) line.push_back(at(x, y));
    drawPolyline(target, line, false, stroke_, paint);
}

MarkerMask MarkerDrawing::mask(MarkerPart part, const zkrect& area) const {
    const zkrect whole = intersection(area, {-reach(), -reach(), reach() + 1, reach() + 1});
    if (!hasArea(whole)) return {};
    // The centre lies at (-left, -top) of the small target: if the area begins at x = -3 and the
    // marker reaches 7 pixels, the centre has x = 3. The paint has the value 1, so pixels can be
    // copied as mask bytes.
    PixelTarget target(whole.right - whole.left, whole.bottom - whole.top, 0);
    draw(part, target, -whole.left, -whole.top, {1, DRAW_NORMAL, 0});
    const zkrect& drawn = target.damage();
    const int width = drawn.right - drawn.left;
    MarkerMask mask = {drawn, std::vector<uint8_t>(size_t(width) * (drawn.bottom - drawn.top))};
    mask.area.top += whole.top, mask.area.bottom += whole.top, mask.area.left += whole.left,
        mask.area.right += whole.left;
    for (int y = drawn.top; y < drawn.bottom; ++y)
        std::copy_n(target.row(y) + drawn.left, width, &mask.bytes[size_t(y - drawn.top) * width]);
    return mask;
}

int wm_DrawMarker(WinRec* window, int x, int y) {
    if (!window) return 0;
    WindowMarker(window).draw(x, y);
    return 1;
}

int wm_DrawMarkers(WinRec* window, const Real_point3* points, int n) {
    if (!window) return 0;
    const WindowMarker marker(window);
    // Clamped first, because converting a double beyond the range of int is undefined.
    for (int i = 0; i < n; ++i) marker.draw(qv::saturate<int16_t>(points[i].x), qv::saturate<int16_t>(points[i].y));
    return 1;
}
