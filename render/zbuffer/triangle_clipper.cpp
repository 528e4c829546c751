#include "render/zbuffer/triangle_clipper.h"

#include <array>
#include <cmath>

#include "include/internal/render_services.h"
#include "platform/geometry/near_plane.h"
#include "render/zbuffer/buffer_values.h"

namespace qv::zbuffer {
namespace {

enum class Outside { below, above };  // the bound
using Corners = std::array<TriVertex, 3>;

struct Plane {
    double TriVertex::*coordinate;
    double bound;
    Outside outside;

    uint8_t insideMask(const Corners& t) const { return holds(t[0]) << 2 | holds(t[1]) << 1 | holds(t[2]); }
    bool holds(const TriVertex& v) const {
        return outside == Outside::below ? !(bound > v.*coordinate) : v.*coordinate <= bound;
    }
};

// Faces that share an edge walk it in opposite directions. The cut is computed from the same end for both: rounded
// differently, it would leave a hole between them.
CutPoint cutEdge(const Corners& corners, int from, int to, const Plane& plane) {
    const bool rises = corners[from].*plane.coordinate < corners[to].*plane.coordinate;
    const TriVertex &low = corners[rises ? from : to], &high = corners[rises ? to : from];
    const double t = (plane.bound - low.*plane.coordinate) / (high.*plane.coordinate - low.*plane.coordinate);
    CutPoint point = {{low.x + (high.x - low.x) * t, low.y + (high.y - low.y) * t, low.z + (high.z - low.z) * t},
                      from,
                      to,
                      rises ? t : 1 - t};
    point.at.*plane.coordinate = plane.bound;
    return point;
}

// The new vertices lie on the two edges of the corner that is alone on its side of the plane.
TriangleCut cutTriangle(const Corners& corners, uint8_t inside, const Plane& plane) {
    switch (inside) {
        case thirdInside:
        case firstInside | secondInside:
            return {cutEdge(corners, 1, 2, plane), cutEdge(corners, 2, 0, plane)};
        case secondInside:
        case firstInside | thirdInside:
            return {cutEdge(corners, 0, 1, plane), cutEdge(corners, 1, 2, plane)};
        default:
            return {cutEdge(corners, 0, 1, plane), cutEdge(corners, 2, 0, plane)};
    }
}

bool isCut(uint8_t inside) { return inside != noneInside && inside != allInside; }

uint8_t clipAtSide(const Corners& corners, const Plane& plane, TriangleCut& cut) {
    const uint8_t inside = plane.insideMask(corners);
    if (isCut(inside)) cut = cutTriangle(corners, inside, plane);
    return inside;
}

uint8_t TriangleClipX(const Corners& corners, double bound, Outside outside, TriangleCut& cut) {
    return clipAtSide(corners, {&TriVertex::x, bound, outside}, cut);
}

uint8_t TriangleClipY(const Corners& corners, double bound, Outside outside, TriangleCut& cut) {
    return clipAtSide(corners, {&TriVertex::y, bound, outside}, cut);
}

// Under perspective the products of position and depth are interpolated; the result is not divided by the depth again.
uint8_t TriangleClipDepth(Corners corners, double bound, Outside outside, TriangleCut& cut) {
    const Plane plane{&TriVertex::z, bound, outside};
    const uint8_t inside = plane.insideMask(corners);
    if (!isCut(inside)) return inside;
    if (get_drawing_projection() == PROJECTION_PERSPECTIVE)
        for (TriVertex& corner : corners) corner = {corner.x * corner.z, corner.y * corner.z, corner.z};
    cut = cutTriangle(corners, inside, plane);
    return inside;
}

bool samePlace(const TriVertex& a, const TriVertex& b) { return a.x == b.x && a.y == b.y; }

}  // namespace

uint8_t TriangleClip(const zkrect& area, const TriVertex& a, const TriVertex& b, const TriVertex& c, TriangleCut& cut) {
    if (samePlace(a, b) || samePlace(a, c) || samePlace(b, c)) return noneInside;
    if (liesInside(area, a) && liesInside(area, b) && liesInside(area, c)) return allInside;
    if (area.left >= area.right || !isFinite(a) || !isFinite(b) || !isFinite(c)) return noneInside;
    const Corners corners = {a, b, c};
    uint8_t inside = TriangleClipDepth(corners, gui_objects::nearestDepth, Outside::below, cut);
    if (inside == allInside) inside = TriangleClipX(corners, area.left, Outside::below, cut);
    if (inside == allInside) inside = TriangleClipX(corners, area.right, Outside::above, cut);
    if (inside == allInside) inside = TriangleClipY(corners, area.top, Outside::below, cut);
    if (inside == allInside) inside = TriangleClipY(corners, area.bottom, Outside::above, cut);
    return inside;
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
