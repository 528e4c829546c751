// Markers at data points, with the sizes of the software renderer's ones.
#include <algorithm>
#include <cmath>
#include <utility>
#include <vector>

#include "platform/core/saturate.h"
#include "platform/window/drawing/drawing.h"
#include "platform/window/drawing/internals.h"
#include "platform/window/drawing/rectangles.h"
#include "platform/window/windows.h"

namespace {

// A marker's size, pen and colours, computed once for all points.
class Marker {
public:
    explicit Marker(WinRec* window) : window_(window), target_(currentTarget(window)), state_(window->drawing) {
        const double perPoint = wm_PixelsPerPoint(window);
        size_ = state_.markerSize * perPoint;
        half_ = qv::saturate<int16_t>(size_ * 0.5);
        diagonal_ = qv::saturate<int16_t>(size_ / 2.8284271247461903);
        const int width = qv::saturate<int>(state_.lineWidth * perPoint);
        stroke_ = {double(std::max(width, 1)), LINE_SOLID, JOIN_MITER};
    }

    void draw(int x, int y) const {
        if (!target_ || half_ < 0) return;
        switch (state_.marker) {
            case MARKER_PLUS:
                return drawStar(x, y, half_, 0);
            case MARKER_STAR:
                return drawStar(x, y, half_, diagonal_);
            case MARKER_CROSS:
                return drawStar(x, y, 0, diagonal_);
            case MARKER_POINT:
                return drawDot(x, y);
            case MARKER_CIRCLE:
                return drawCircle(x, y);
            default:
                if (state_.marker >= MARKER_SQUARE && state_.marker <= MARKER_HEXAGRAM) drawPolygon(x, y);
        }
    }

private:
    static Spoint2 pointAt(int x, int y) { return {qv::saturate<int16_t>(x), qv::saturate<int16_t>(y)}; }

    // Arms through the centre as one line, so that xor does not toggle the centre back.
    void drawStar(int x, int y, int straight, int diagonal) const {
        if (!state_.markerFrame) return;
        const struct {
            int dx, dy;
        } arms[] = {{straight, 0}, {0, straight}, {diagonal, diagonal}, {diagonal, -diagonal}};
        std::vector<Spoint2> line;
        for (auto [dx, dy] : arms) {
            if (!dx && !dy) continue;
            line.insert(line.end(), {pointAt(x - dx, y - dy), pointAt(x + dx, y + dy), pointAt(x, y)});
        }
        if (line.empty()) line.push_back(pointAt(x, y));
        target_->polyline(line.data(), int(line.size()), false, stroke_, paintOf(window_, *state_.markerFrame));
    }

    void drawDot(int x, int y) const {
        if (!state_.markerFrame) return;
        const int radius = qv::saturate<int16_t>(size_ / 6);
        fillDisc(x, y, size_ > 6 ? std::max(radius - 0.5, 1.5) : 0, *state_.markerFrame);
    }

    void drawCircle(int x, int y) const {
        if (state_.markerFill) fillDisc(x, y, half_ + 0.25, *state_.markerFill);  // stays within the outline
        if (!state_.markerFrame) return;
        if (const int width = qv::saturate<int16_t>(stroke_.width); width > 1)
            return target_->ring(pointAt(x, y), half_, width, paintOf(window_, *state_.markerFrame));
        const zkrect box = {y - half_, x - half_, y + half_, x + half_};
        DrawingState& state = window_->drawing;
        const uint32_t foreground = std::exchange(state.foreground, *state_.markerFrame);
        const int type = std::exchange(state.lineType, int(LINE_SOLID));
        wm_FrameOval(window_, &box);
        state.foreground = foreground;
        state.lineType = type;
    }

    // Symmetric about the pixel, unlike the fill of a rectangle.
    void fillDisc(int x, int y, double radius, uint32_t rgb) const {
        std::vector<Spoint2> left, outline;
        const int rows = int(radius);
        for (int dy = -rows; dy <= rows + 1; ++dy) {
            const int half = int(std::sqrt(std::max(0.0, radius * radius - dy * dy)));
            left.push_back(pointAt(x - half, y + dy));
            outline.push_back(pointAt(x + half + 1, y + dy));
        }
        outline.insert(outline.end(), left.rbegin(), left.rend());
        target_->fillPolygon(outline.data(), int(outline.size()), paintOf(window_, rgb));
    }

    void drawPolygon(int x, int y) const {
        Spoint2 points[13];
        Polygon2 outline = {points, 0};
        geoGetMarkerPoly(state_.marker, half_, pointAt(x, y), &outline);
        if (state_.markerFill) target_->fillPolygon(points, outline.count, paintOf(window_, *state_.markerFill));
        if (state_.markerFrame)
            target_->polyline(points, outline.count, true, stroke_, paintOf(window_, *state_.markerFrame));
    }

    WinRec* window_;
    DrawTarget* target_;
    const DrawingState& state_;
    double size_;
    int half_, diagonal_;
    Stroke stroke_;
};

}  // namespace

int wm_DrawMarker(WinRec* window, int x, int y) {
    if (!window) return 0;
    Marker(window).draw(x, y);
    return 1;
}

int wm_DrawMarkers(WinRec* window, const Real_point3* points, int n) {
    if (!window) return 0;
    const Marker marker(window);
    for (int i = 0; i < n; ++i) marker.draw(qv::saturate<int16_t>(points[i].x), qv::saturate<int16_t>(points[i].y));
    return 1;
}
