#include "render/zbuffer/line_clipper.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "include/internal/render_services.h"
#include "render/zbuffer/buffer_slots.h"
#include "render/zbuffer/buffer_values.h"

namespace qv::zbuffer {
namespace {

struct Place {
    double x, y;
};

struct Crossing {
    Place place;
    double t;  // along the line, from 0 to 1
};

bool rangesMeet(double a1, double a2, double b1, double b2) {
    return std::max(a1, a2) >= std::min(b1, b2) && std::max(b1, b2) >= std::min(a1, a2);
}

std::optional<Crossing> SegmentIntersect(Place edgeStart, Place edgeEnd, Place from, Place to) {
    if (!rangesMeet(edgeStart.x, edgeEnd.x, from.x, to.x) || !rangesMeet(edgeStart.y, edgeEnd.y, from.y, to.y))
        return std::nullopt;
    const Place a{edgeEnd.x - edgeStart.x, edgeEnd.y - edgeStart.y};
    const Place b{from.x - to.x, from.y - to.y};
    const Place c{edgeStart.x - from.x, edgeStart.y - from.y};
    const double f = a.y * b.x - a.x * b.y;
    const double alpha = b.y * c.x - b.x * c.y;
    const double beta = a.x * c.y - a.y * c.x;
    const auto within = [f](double value) { return f > 0 ? value >= 0 && value <= f : value >= f && value <= 0; };
    if (!within(alpha) || !within(beta) || f == 0) return std::nullopt;

    const Place place{edgeStart.x + a.x * alpha / f, edgeStart.y + a.y * alpha / f};
    const double t = std::abs(to.x - from.x) > std::abs(to.y - from.y) ? (place.x - from.x) / (to.x - from.x)
                                                                       : (place.y - from.y) / (to.y - from.y);
    return Crossing{place, t};
}

// Half a pixel inside the clip rectangle, so that every point on its sides truncates to a pixel of it.
struct Frame {
    double left, top, right, bottom;

    explicit Frame(const zkrect& area)
        : left(area.left + 0.5), top(area.top + 0.5), right(area.right - 0.5), bottom(area.bottom - 0.5) {}

    bool contains(const TriVertex& p) const { return p.x >= left && p.x <= right && p.y >= top && p.y <= bottom; }

    // The sides in the order in which they are tried. It decides which crossing is the first of two.
    struct Side {
        Place from, to;
        bool beyond;  // the given end lies outside this side
    };
    std::array<Side, 4> sides(const TriVertex& end) const {
        return {{{{left, bottom}, {right, bottom}, end.y > bottom},
                 {{left, top}, {left, bottom}, end.x < left},
                 {{left, top}, {right, top}, end.y < top},
                 {{right, top}, {right, bottom}, end.x > right}}};
    }
};

// Under perspective the products of position and depth are interpolated; the result is not divided by the depth again.
void cutAtNearPlane(TriVertex& a, TriVertex& b) {
    if ((a.z < 0) == (b.z < 0)) return;
    const double t = -a.z / (b.z - a.z);
    const bool perspective = get_drawing_projection() == PROJECTION_PERSPECTIVE;
    const auto weighted = [&](const TriVertex& p) {
        return perspective ? Place{p.x * p.z, p.y * p.z} : Place{p.x, p.y};
    };
    const Place from = weighted(a), to = weighted(b);
    (a.z < 0 ? a : b) = {from.x + (to.x - from.x) * t, from.y + (to.y - from.y) * t, 0};
}

// Moves the outside end onto the frame and returns its parameter along the line, or nothing if no side is crossed.
std::optional<double> LineClipOneEnd(const Frame& frame, const TriVertex& inside, TriVertex& outside) {
    for (const Frame::Side& side : frame.sides(outside)) {
        if (!side.beyond) continue;
        const auto hit = SegmentIntersect(side.from, side.to, {inside.x, inside.y}, {outside.x, outside.y});
        if (!hit) continue;
        outside = {hit->place.x, hit->place.y, inside.z + (outside.z - inside.z) * hit->t};
        return hit->t;
    }
    return std::nullopt;
}

bool clipBothEnds(const Frame& frame, TriVertex& a, TriVertex& b, LineCuts& cuts) {
    Crossing hits[2];
    int count = 0;
    for (const Frame::Side& side : frame.sides(a)) {
        const auto hit = SegmentIntersect(side.from, side.to, {a.x, a.y}, {b.x, b.y});
        if (!hit) continue;
        if (count < 2)
            hits[count++] = *hit;
        else if (std::abs(hit->t - hits[0].t) > std::abs(hits[1].t - hits[0].t))
            hits[1] = *hit;  // the first two lay on the two sides of one corner
    }
    if (count < 2) return false;
    const double start = a.z, rise = b.z - a.z;
    a = {hits[0].place.x, hits[0].place.y, start + rise * hits[0].t};
    b = {hits[1].place.x, hits[1].place.y, start + rise * hits[1].t};
    cuts = {hits[0].t, hits[1].t};
    return true;
}

}  // namespace

bool LineClip(const RenderBuffer& buffer, TriVertex& a, TriVertex& b, LineCuts& cuts) {
    if (!isFinite(a) || !isFinite(b) || (a.z < 0 && b.z < 0)) return false;
    cutAtNearPlane(a, b);

    const zkrect area = drawingArea(buffer);
    if (area.left >= area.right || area.top >= area.bottom) return false;
    const Frame frame(area);
    const bool aInside = frame.contains(a), bInside = frame.contains(b);
    if (aInside && bInside) return true;
    if (std::max(a.x, b.x) < frame.left || std::min(a.x, b.x) > frame.right || std::max(a.y, b.y) < frame.top ||
        std::min(a.y, b.y) > frame.bottom)
        return false;
    if (!aInside && !bInside) return clipBothEnds(frame, a, b, cuts);

    const std::optional<double> t = aInside ? LineClipOneEnd(frame, a, b) : LineClipOneEnd(frame, b, a);
    if (!t) return false;
    if (aInside)
        cuts.b = *t;
    else if (*t >= 0)
        cuts.a = 1 - *t;
    return true;
}

}  // namespace qv::zbuffer
