#include "render/zbuffer/triangle_clipper.h"

#include <algorithm>
#include <cmath>

#include "include/internal/render_services.h"
#include "render/zbuffer/pixel_format.h"

namespace qv::zbuffer {
namespace {

constexpr int nearestDepth = 5;  // what lies nearer is cut away

struct Plane {
    double TriVertex::*coordinate;
    double bound;
    double cut;   // where the new vertices lie
    bool lowest;  // what is below the bound is outside, else what is above it

    bool holds(const TriVertex& v) const { return lowest ? !(bound > v.*coordinate) : v.*coordinate <= bound; }
};

// Faces that share an edge walk it in opposite directions. The cut is computed from the same end for both: rounded
// differently, it would leave a hole between them.
CutPoint cutEdge(const TriVertex (&corners)[3], int from, int to, const Plane& plane) {
    const bool rises = corners[from].*plane.coordinate < corners[to].*plane.coordinate;
    const TriVertex &low = corners[rises ? from : to], &high = corners[rises ? to : from];
    // On the right a corner may count as inside and yet lie beyond the cut. Unlimited, the new vertex would then lie
    // outside the edge, far away when it is steep.
    const double t =
        std::max(0.0, (plane.cut - low.*plane.coordinate) / (high.*plane.coordinate - low.*plane.coordinate));
    CutPoint point = {{low.x + (high.x - low.x) * t, low.y + (high.y - low.y) * t, low.z + (high.z - low.z) * t},
                      from,
                      to,
                      rises ? t : 1 - t};
    point.at.*plane.coordinate = plane.cut;
    return point;
}

TriangleCut cutTriangle(const TriVertex (&corners)[3], uint8_t inside, const Plane& plane) {
    switch (inside) {
        case 1:
        case 6:  // the third vertex is alone on its side
            return {cutEdge(corners, 1, 2, plane), cutEdge(corners, 2, 0, plane)};
        case 2:
        case 5:
            return {cutEdge(corners, 0, 1, plane), cutEdge(corners, 1, 2, plane)};
        default:
            return {cutEdge(corners, 0, 1, plane), cutEdge(corners, 2, 0, plane)};
    }
}

bool samePlace(const TriVertex& a, const TriVertex& b) { return a.x == b.x && a.y == b.y; }

}  // namespace

uint8_t TriangleClip(const zkrect& area, const TriVertex& a, const TriVertex& b, const TriVertex& c, TriangleCut& cut) {
    if (samePlace(a, b) || samePlace(a, c) || samePlace(b, c)) return 0;
    if (liesInside(area, a) && liesInside(area, b) && liesInside(area, c)) return 7;
    if (area.left >= area.right || !isFinite(a) || !isFinite(b) || !isFinite(c)) return 0;
    const Plane planes[] = {
        {&TriVertex::z, nearestDepth, nearestDepth, true},
        {&TriVertex::x, double(area.left), double(area.left), true},
        {&TriVertex::x, double(area.right), area.right - 0.5, false},
        {&TriVertex::y, double(area.top), double(area.top), true},
        {&TriVertex::y, double(area.bottom), double(area.bottom), false},
    };
    for (const Plane& plane : planes) {
        const uint8_t inside = plane.holds(a) << 2 | plane.holds(b) << 1 | plane.holds(c);
        if (inside == 7) continue;
        if (inside == 0) return 0;

        TriVertex corners[3] = {a, b, c};
        if (plane.coordinate == &TriVertex::z && get_drawing_projection() == 1) {
            for (TriVertex& corner : corners) {
                corner.x *= corner.z;
                corner.y *= corner.z;
            }
        }
        cut = cutTriangle(corners, inside, plane);
        return inside;
    }
    return 7;
}

std::span<const TrianglePiece> piecesOfCut(uint8_t inside) {
    static constexpr TrianglePiece pieces[] = {
        {{3, 4, 2}}, {{3, 1, 4}}, {{0, 3, 4}},  // one vertex inside: the third, the second, the first
        {{3, 1, 2}}, {{3, 2, 4}},               // two inside: all but the first
        {{3, 0, 2}}, {{3, 2, 4}},               // all but the second
        {{3, 0, 1}}, {{3, 0, 4}},               // all but the third
    };
    constexpr struct {
        uint8_t first, count;
    } byInside[8] = {{0, 0}, {0, 1}, {1, 1}, {3, 2}, {2, 1}, {5, 2}, {7, 2}, {0, 0}};
    return std::span(pieces).subspan(byInside[inside].first, byInside[inside].count);
}

}  // namespace qv::zbuffer
