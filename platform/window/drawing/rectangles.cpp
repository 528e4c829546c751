// Rectangles, marker outlines and hit tests.
#include "platform/window/drawing/rectangles.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "platform/core/saturate.h"
#include "platform/window/drawing/marker_shapes.h"
#include "platform/window/windows.h"

// zkrect holds its sides in the order top, left, bottom, right, unlike the arguments.
void guiSetRect(zkrect* r, int left, int top, int right, int bottom) { *r = {top, left, bottom, right}; }

bool guiSectRect(const zkrect* a, const zkrect* b, zkrect* result) {
    const zkrect common = {std::max(a->top, b->top), std::max(a->left, b->left), std::min(a->bottom, b->bottom),
                           std::min(a->right, b->right)};
    // For the answer, a side of length 0 counts as one pixel: a rectangle with left and right 5
    // meets 0 to 10, although the result is then empty. 64 bits keep the + 1 from overflowing.
    const auto meet = [](int64_t from1, int64_t to1, int64_t from2, int64_t to2) {
        return std::max(from1, from2) < std::min(to1 == from1 ? to1 + 1 : to1, to2 == from2 ? to2 + 1 : to2);
    };
    const bool answer = meet(a->left, a->right, b->left, b->right) && meet(a->top, a->bottom, b->top, b->bottom);
    if (result) *result = common.left < common.right && common.top < common.bottom ? common : zkrect{};
    return answer;
}

// All four sides are worked out before the result is written, so it may be one of the inputs, as
// in PixelTarget::applyClip.
void guiUnionRect(const zkrect* a, const zkrect* b, zkrect* result) {
    *result = {std::min(a->top, b->top), std::min(a->left, b->left), std::max(a->bottom, b->bottom),
               std::max(a->right, b->right)};
}

bool guiPointInRect(const Point* p, const zkrect* r) {
    return r->left <= p->h && p->h < r->right && r->top <= p->v && p->v < r->bottom;
}

void guiOffsetRect(zkrect* r, int dh, int dv) { *r = {r->top + dv, r->left + dh, r->bottom + dv, r->right + dh}; }

bool guiAreRectsSameSize(const zkrect* a, const zkrect* b) {
    return a->right - a->left == b->right - b->left && a->bottom - a->top == b->bottom - b->top;
}

void geoGetMarkerPoly(int marker, int half, Spoint2 centre, Polygon2* polygon) {
    polygon->count = 0;
    const auto add = [&](double dx, double dy) {
        polygon->points[polygon->count++] = {qv::saturate<int16_t>(centre.x + std::round(dx)),
                                             qv::saturate<int16_t>(centre.y + std::round(dy))};
    };
    if (marker < 0 || marker >= int(std::size(markerShapes))) return;
    const MarkerShape& shape = markerShapes[marker];
    // Corners at 0, 0 add no point.
    for (auto [x, y] : shape.corners)
        if (x || y) add(double(x) * half, double(y) * half);
    // Outer points and notches take turns, beginning at the top: 5 tips give 10 points, 36 degrees
    // apart.
    for (int i = 0; i < 2 * shape.tips; ++i) {
        const double angle = i * std::numbers::pi / shape.tips, radius = i % 2 ? half * shape.notch : half;
        add(radius * std::sin(angle), -radius * std::cos(angle));
    }
    if (!polygon->count) return;
    // Repeats the first point behind the counted ones, so the array needs room for count + 1.
    polygon->points[polygon->count] = polygon->points[0];
}

bool geoIsPtInMarkerTerritory(WinRec* window, Spoint2 a, int marker, int size, int lineWidth, Spoint2 b) {
    if (marker == MARKER_NONE) return false;
    // Size 8 and line width 2 at one pixel per point reach 10 / 2 + 1 = 6 pixels each way, in a
    // square around the marker.
    const int reach = qv::saturate<int>((double(size) + lineWidth) * wm_PixelsPerPoint(window) / 2 + 1);
    return std::abs(a.x - b.x) <= reach && std::abs(a.y - b.y) <= reach;
}

bool geoPtInPolygon(Spoint2 p, double tolerance, const Polygon2* polygon) {
    // Most polygons are far away, and to measure the distance of each edge takes long.
    const auto isAllOf = [&](auto isBeyond) {
        return std::all_of(polygon->points, polygon->points + polygon->count, isBeyond);
    };
    // Leaves early when the polygon lies wholly beyond the tolerance on one side. One without
    // points ends here too, as all_of is then true.
    if (isAllOf([&](Spoint2 q) { return q.x < p.x - tolerance; }) ||
        isAllOf([&](Spoint2 q) { return q.x > p.x + tolerance; }) ||
        isAllOf([&](Spoint2 q) { return q.y < p.y - tolerance; }) ||
        isAllOf([&](Spoint2 q) { return q.y > p.y + tolerance; }))
        return false;
    bool inside = false;
    for (int i = 0; i < polygon->count; ++i) {
        const Spoint2 a = polygon->points[i], b = polygon->points[i + 1 < polygon->count ? i + 1 : 0];
        const double dx = b.x - a.x, dy = b.y - a.y, px = p.x - a.x, py = p.y - a.y, square = dx * dx + dy * dy;
        // Counts the sides crossed by a ray to the right; an odd number means inside. The first
        // test also rules out a dy of 0 before the division.
        if ((a.y > p.y) != (b.y > p.y) && px < dx * py / dy) inside = !inside;
        // The nearest point of the side, as a fraction of its length. From (0,0) to (10,0) with p
        // at (12,0), 1.2 becomes 1 and the distance is 2. A side of length 0 uses its start.
        const double along = square > 0 ? std::clamp((px * dx + py * dy) / square, 0.0, 1.0) : 0;
        if (std::hypot(px - along * dx, py - along * dy) <= tolerance) return true;
    }
    return inside;
}
