/*
 * Hit-tests a curve, starting with the cheap rejections: missing data, then bounds widened by the
 * tolerance, then the clip rectangle. Only after these are the points transformed to window pixels
 * and walked once, testing each shown point and the segment that leads to it. Of the hits, the one
 * nearest to the middle of the tested area is kept. Its depth goes to setHitDepth just before true
 * is returned, so a miss leaves the recorded depth alone.
 */
#include "platform/geometry/curve.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <vector>

#include "platform/core/saturate.h"

namespace gui_objects {

CurveDescriptor::~CurveDescriptor() = default;

namespace {

constexpr double noPlace = -32768;

// Shared edges count as meeting, which a rectangle of one pixel needs because its sides coincide.
bool meet(const Rectangle2i& a, const Rectangle2i& b) {
    return a.left <= b.right && b.left <= a.right && a.top <= b.bottom && b.top <= a.bottom;
}

Rectangle2i common(const Rectangle2i& a, const Rectangle2i& b) {
    Rectangle2i both;
    both.left = std::max(a.left, b.left);
    both.top = std::max(a.top, b.top);
    both.right = std::min(a.right, b.right);
    both.bottom = std::min(a.bottom, b.bottom);
    return both;
}

bool hasPlace(const Real_point3& p) { return p.x != noPlace && std::isfinite(p.x) && std::isfinite(p.y); }

Spoint2 pixel(const Real_point3& p) { return {qv::saturate<int16_t>(p.x), qv::saturate<int16_t>(p.y)}; }

// From (0, 0) to (10, 10), an area with x 2 to 4 and y 6 to 8 leaves 0.2 to 0.4 for x, but y needs
// 0.6 to 0.8. From then exceeds to, so the segment misses.
bool crosses(const Real_point3& a, const Real_point3& b, const Rectangle2i& area) {
    // The part of the segment, from 0 to 1, that lies between each pair of sides.
    double from = 0, to = 1;
    auto clip = [&](double start, double end, double low, double high) {
        double change = end - start;
        // Avoids dividing by zero, and also handles a single point passed as both ends.
        if (change == 0) return start >= low && start <= high;
        double enter = (low - start) / change, leave = (high - start) / change;
        from = std::max(from, std::min(enter, leave));
        to = std::min(to, std::max(enter, leave));
        return from <= to;
    };
    return clip(a.x, b.x, area.left, area.right) && clip(a.y, b.y, area.top, area.bottom);
}

struct Nearest {
    double distance, depth;
};

// The distance and depth of the segment's point that is nearest to (x, y).
Nearest nearestPlace(const Real_point3& a, const Real_point3& b, double x, double y) {
    double dx = b.x - a.x, dy = b.y - a.y, squared = dx * dx + dy * dy;
    double part = squared > 0 ? std::clamp(((x - a.x) * dx + (y - a.y) * dy) / squared, 0.0, 1.0) : 0;
    return {std::hypot(a.x + part * dx - x, a.y + part * dy - y), a.z + part * (b.z - a.z)};
}

}  // namespace

bool isCurveInRectangle(CurveDescriptor& curve, const Rectangle2i& rectangle) {
    int count = curve.getPointCount();
    if (!curve.hasXData() || !curve.hasYData() || count < 1) return false;
    const int reach = curve.getTolerance();
    Rectangle2i near = curve.getBounds();
    near.left -= reach, near.top -= reach, near.right += reach, near.bottom += reach;
    if (!meet(rectangle, near)) return false;
    Rectangle2i area = rectangle;
    if (curve.isClipped()) {
        Rectangle2i clip = curve.getClipRect();
        if (!meet(rectangle, clip)) return false;
        // What the clip rectangle hides cannot be hit.
        area = common(rectangle, clip);
    }
    std::vector<Real_point3> points(count);
    curve.transformPoints(points.data(), count);

    // Taken from the rectangle as given, so a larger one that clipping cuts down to one pixel is
    // still tested as a rectangle.
    const bool isClick = rectangle.left == rectangle.right && rectangle.top == rectangle.bottom;
    const double x = (static_cast<double>(area.left) + area.right) / 2,
                 y = (static_cast<double>(area.top) + area.bottom) / 2;
    const bool hasLine = !curve.hasNoLine(), hasMarkers = !curve.hasNoMarkers();
    const Spoint2 click = pixel({x, y, 0});

    Nearest best{std::numeric_limits<double>::infinity(), 0};
    auto keep = [&](const Nearest& hit) {
        // On equal distances the earlier hit stays, and a NaN distance never replaces one.
        if (hit.distance < best.distance) best = hit;
    };
    for (int i = 0; i < count; ++i) {
        const Real_point3& point = points[i];
        if (!hasPlace(point)) continue;
        bool isHit =
            isClick ? hasMarkers && curve.isInMarkerTerritory(pixel(point), click) : crosses(point, point, area);
        if (isHit) keep(nearestPlace(point, point, x, y));
        // A point without a place breaks the line on both of its sides.
        if (!hasLine || i == 0 || !hasPlace(points[i - 1])) continue;
        Nearest place = nearestPlace(points[i - 1], point, x, y);
        if (isClick ? place.distance <= reach : crosses(points[i - 1], point, area)) keep(place);
    }
    if (!std::isfinite(best.distance)) return false;
    curve.setHitDepth(best.depth);
    return true;
}

}  // namespace gui_objects
