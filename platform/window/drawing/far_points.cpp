/*
 * Turns shapes given in doubles into the 16-bit points that a DrawTarget takes. A shape whose
 * points all fit is only truncated and drawn in one call. Otherwise a polygon is clipped as an
 * area and stays one closed outline, while a line is cut segment by segment and may reach the
 * target as several open pieces. Both ways cut along the original sides, so what remains visible
 * keeps its direction.
 */
#include "platform/window/drawing/far_points.h"

#include "platform/core/saturate.h"

namespace {

using Points = std::vector<Spoint2>;

Spoint2 truncated(double x, double y) { return {qv::saturate<int16_t>(x), qv::saturate<int16_t>(y)}; }

// The part of a segment within the range of 16 bits.
struct Segment {
    double x0, y0, x1, y1;

    bool clip() {
        const double dx = x1 - x0, dy = y1 - y0;
        double from = 0, to = 1;
        // Narrows the drawn part, from and to being fractions of the segment. From x 0 to 65534
        // the right limit gives to = 32767 / 65534 = 0.5, so the end moves to 32767. A step of 0
        // runs parallel to the limit and is kept or dropped whole.
        const auto limit = [&](double step, double distance) {  // keeps where step * t <= distance
            if (step > 0) to = std::min(to, distance / step);
            if (step < 0) from = std::max(from, distance / step);
            return step != 0 || distance >= 0;
        };
        const bool meets = limit(-dx, x0 - INT16_MIN) && limit(dx, INT16_MAX - x0) && limit(-dy, y0 - INT16_MIN) &&
                           limit(dy, INT16_MAX - y0);
        if (!meets || from > to) return false;
        // The second end is computed from the original start, which the next line may already have
        // moved.
        const Segment whole = *this;
        if (from > 0) x0 = whole.x0 + from * dx, y0 = whole.y0 + from * dy;
        if (to < 1) x1 = whole.x0 + to * dx, y1 = whole.y0 + to * dy;
        return true;
    }
};

// NaN fails these comparisons, so points that pass can be cast to int16_t without leaving its
// range.
bool fits(const Real_point3& p) { return p.x > INT16_MIN && p.x < INT16_MAX && p.y > INT16_MIN && p.y < INT16_MAX; }

Points truncated(std::span<const Real_point3> points) {
    Points whole;
    whole.reserve(points.size());
    for (const Real_point3& p : points) whole.push_back({int16_t(p.x), int16_t(p.y)});
    return whole;
}

}  // namespace

Points drawnPolygon(std::span<const Real_point3> points) {
    return std::ranges::all_of(points, isInDrawnRange) ? truncated(points) : polygonWithin(drawnRange, points);
}

Points polygonWithin(const zkrect& clip, std::span<const Real_point3> points) {
    struct Corner {
        PixelPlace at;
    };
    std::vector<Corner> corners;
    // Corners become whole pixels before clipping, so that the sides run between the same points
    // as when nothing has to be clipped.
    for (const Real_point3& p : points) corners.push_back({wholePixel(p)});
    const auto crossing = [](const Corner& from, const Corner& to, const ClipSide& side) {
        return Corner{side.crossing(from.at, to.at)};
    };
    Points polygon;
    for (const Corner& corner : clippedCorners(std::move(corners), clip, true, crossing))
        polygon.push_back(truncated(corner.at.x, corner.at.y));
    return polygon;
}

void fillPolygon(DrawTarget& target, std::span<const Real_point3> points, const Paint& paint) {
    const Points polygon = drawnPolygon(points);
    if (!polygon.empty()) target.fillPolygon(polygon.data(), int(polygon.size()), paint);
}

void drawPolyline(DrawTarget& target, std::span<const Real_point3> points, bool closed, const Stroke& stroke,
                  const Paint& paint) {
    Points line;
    if (points.empty()) return;
    if (std::ranges::all_of(points, fits)) {
        line = truncated(points);
        return target.polyline(line.data(), int(line.size()), closed, stroke, paint);
    }
    const auto finish = [&] {
        if (!line.empty()) target.polyline(line.data(), int(line.size()), false, stroke, paint);
        line.clear();
    };
    // Infinite ends would make the differences in clip infinite or NaN; limited to 1e15 they still
    // give a usable direction.
    const auto number = [](double v) { return std::clamp(std::isnan(v) ? 0 : v, -1e15, 1e15); };
    // Three points give two segments when open and three when closed, the last one leading back to
    // point 0.
    for (size_t i = 0; i + !closed < points.size(); ++i) {
        const Real_point3 &a = points[i], &b = points[i + 1 < points.size() ? i + 1 : 0];
        Segment part = {number(a.x), number(a.y), number(b.x), number(b.y)};
        const bool startsInside = fits(a), endsInside = fits(b);
        if (!part.clip()) continue;
        // A segment that comes in from outside starts a new piece, and one that leaves ends its
        // piece below. Without this the exit and the next entry would be joined by a line that is
        // not in the shape.
        if (!startsInside || line.empty()) {
            finish();
            line.push_back(truncated(part.x0, part.y0));
        }
        line.push_back(truncated(part.x1, part.y1));
        if (!endsInside) finish();
    }
    finish();
}
