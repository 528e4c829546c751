// Which of two primitives lies in front of the other, for the painters' depth sort. Places on the screen are compared
// exactly, not in whole pixels: rounding would put some faces of a solid before their neighbours and others behind
// them.
#include <algorithm>
#include <cmath>
#include <limits>
#include <optional>
#include <vector>

#include "include/internal/painters_records.h"
#include "include/property_values.h"
#include "platform/core/core.h"

namespace {

// Pixels. Faces that overlap by no more only touch each other.
constexpr double rounding = 1e-6;

// The results of comparePolygonDepth
enum Overlap { inFront = -1, apart = 0, behind = 1, level = 2 };
Overlap opposite(Overlap order) { return order == inFront ? behind : order == behind ? inFront : order; }

struct Edge {
    double x, y, z, dx, dy, dz;
    Edge(const DepthSortPolygon& p, int from, int to)
        : x(p.x[from]), y(p.y[from]), z(p.z[from]), dx(p.x[to] - x), dy(p.y[to] - y), dz(p.z[to] - z) {}
    double length() const { return std::fabs(dx) + std::fabs(dy); }
    double sideOf(double px, double py) const { return dx * (py - y) - dy * (px - x); }  // distance times length
};

// Calls visit for each edge until it returns true. Returns whether it did.
template <class Visit>
bool anyEdge(const DepthSortPolygon& p, Visit visit) {
    if (p.count == 2) return visit(Edge(p, 0, 1));
    for (int i = 0, from = p.count - 1; i < p.count; from = i++)
        if (visit(Edge(p, from, i))) return true;
    return false;
}

bool isFace(const DepthSortPolygon& p) { return p.turn != 0; }

bool hasMark(const DepthSortPolygon& p) { return p.mark.right > p.mark.left; }

// How far from its outline a polygon has pixels. A line along the border of a face shares pixels with it. Tiny faces
// that are seen from their edge reach less far, or each would meet all others of a surface that covers a few pixels.
double reach(const DepthSortPolygon& p) {
    constexpr double halfPixel = 0.5;
    if (isFace(p)) return 0;
    if (p.count < 3) return std::max(p.width / 2, halfPixel);
    double length = 0;
    for (int i = 1; i < p.count; ++i) length = std::max(length, Edge(p, 0, i).length());
    return std::min(length, halfPixel);
}

// ---- The shape of one polygon ----

// Under perspective, depth is in proportion to the distance, and a plane is flat on the screen only in its inverse.
void invertDepths(DepthSortPolygon& p) {
    constexpr double scale = 1e17;  // gives about the precision of other depths
    for (int i = 0; i < p.count; ++i) p.z[i] = -scale / std::max(p.z[i], 1.0);
}

void removeRepeatedCorners(DepthSortPolygon& p) {
    int kept = 0;
    for (int i = 0; i < p.count; ++i) {
        const int previous = kept ? kept - 1 : p.count - 1;
        if (p.x[i] == p.x[previous] && p.y[i] == p.y[previous] && p.z[i] == p.z[previous] && i != previous) continue;
        p.x[kept] = p.x[i], p.y[kept] = p.y[i], p.z[kept++] = p.z[i];
    }
    p.count = kept;
}

void findPlane(DepthSortPolygon& p) {
    double nx = 0, ny = 0, nz = 0, size = 0;
    for (int i = 1; i + 1 < p.count; ++i) {
        const Edge e(p, 0, i), f(p, 0, i + 1);
        nx += e.dy * f.dz - e.dz * f.dy, ny += e.dz * f.dx - f.dz * e.dx, nz += e.dx * f.dy - e.dy * f.dx;
        size = std::max({size, e.length(), f.length()});
    }
    constexpr double thinnest = 1e-5;  // pixels, or of its length if that is less than a pixel
    if (!(std::fabs(nz) > thinnest * size * std::min(size, 1.0))) return;
    p.turn = nz > 0 ? 1 : -1;
    p.a = -nx / nz, p.b = -ny / nz;
    for (int i = 0; i < p.count; ++i) p.d += (p.z[i] - p.a * p.x[i] - p.b * p.y[i]) / p.count;
}

// A star drawn in one stroke turns the same way at each corner, but goes round more than once.
bool isConvex(const DepthSortPolygon& p) {
    int reversals = 0;
    for (int i = 0; i < p.count && p.count > 3; ++i) {
        const int next = (i + 1) % p.count, afterNext = (i + 2) % p.count;
        const Edge e(p, i, next), f(p, next, afterNext);
        if (p.turn * e.sideOf(p.x[afterNext], p.y[afterNext]) < -rounding * e.length()) return false;
        reversals += (e.dx > 0) != (f.dx > 0);
    }
    return reversals <= 2;
}

// ---- Points in a polygon ----

double planeAt(const DepthSortPolygon& p, double x, double y) { return p.a * x + p.b * y + p.d; }

// The change in depth from one pixel to the next.
double slope(const DepthSortPolygon& p) {
    if (isFace(p)) return std::fabs(p.a) + std::fabs(p.b);
    return (p.maxZ - p.minZ) / std::max(p.maxX - p.minX, p.maxY - p.minY);
}
// The difference in depth that rounding may cause.
double tolerance(const DepthSortPolygon& p) { return 1 + rounding * slope(p); }

bool contains(const DepthSortPolygon& face, double x, double y, double margin) {
    if (face.isConvex)
        return !anyEdge(face, [&](const Edge& e) { return face.turn * e.sideOf(x, y) < -margin * e.length(); });
    bool isInside = false;
    anyEdge(face, [&](const Edge& e) {
        if ((e.y > y) != (e.y + e.dy > y) && x < e.x + e.dx * (y - e.y) / e.dy) isInside = !isInside;
        return false;
    });
    return isInside;
}

// Returns the point of a polygon's outline that is nearest to a place on the screen, if that is within the margin.
std::optional<Real_point3> nearestPoint(const DepthSortPolygon& p, double x, double y, double margin) {
    std::optional<Real_point3> found;
    double least = margin * margin;
    anyEdge(p, [&](const Edge& e) {
        if (std::fabs(e.sideOf(x, y)) > margin * e.length()) return false;
        const double square = e.dx * e.dx + e.dy * e.dy, along = (x - e.x) * e.dx + (y - e.y) * e.dy;
        const double t = square > 0 ? std::clamp(along / square, 0.0, 1.0) : 0;
        const Real_point3 nearest = {e.x + t * e.dx, e.y + t * e.dy, e.z + t * e.dz};
        const double distance = (nearest.x - x) * (nearest.x - x) + (nearest.y - y) * (nearest.y - y);
        if (distance <= least) least = distance, found = nearest;
        return false;
    });
    return found;
}

// The depth of a face's plane, or of the nearest point of a line
double depthAt(const DepthSortPolygon& p, double x, double y) {
    return isFace(p) ? planeAt(p, x, y) : nearestPoint(p, x, y, std::numeric_limits<double>::infinity())->z;
}

// ---- Two polygons ----

// Whether the whole of a polygon lies beyond an edge, which goes round a face in the given way.
bool isBeyond(const DepthSortPolygon& p, const Edge& edge, int turn, double margin) {
    const double length = edge.length(), limit = -margin * length;
    int i = 0;
    while (i < p.count && turn * edge.sideOf(p.x[i], p.y[i]) <= limit) ++i;
    return i == p.count && length > rounding;
}

// Whether a line, or an edge of a convex face, has the whole of another polygon on its far side.
bool separates(const DepthSortPolygon& a, const DepthSortPolygon& other, double margin) {
    if (a.count == 2) return isBeyond(other, Edge(a, 0, 1), 1, margin) || isBeyond(other, Edge(a, 0, 1), -1, margin);
    return a.isConvex && anyEdge(a, [&](const Edge& e) { return isBeyond(other, e, a.turn, margin); });
}
bool areApart(const DepthSortPolygon& a, const DepthSortPolygon& b, double margin) {
    return separates(a, b, margin) || separates(b, a, margin);
}

// Returns where a face lies if all of it is on one side of the other's plane.
std::optional<Overlap> sideOfPlane(const DepthSortPolygon& face, const DepthSortPolygon& plane) {
    const double same = tolerance(plane);
    bool isNearer = false, isFarther = false;
    for (int i = 0; i < face.count; ++i) {
        const double difference = face.z[i] - planeAt(plane, face.x[i], face.y[i]);
        if (difference < -same) isNearer = true;
        if (difference > same) isFarther = true;
    }
    if (isNearer && isFarther) return std::nullopt;
    return isNearer ? inFront : isFarther ? behind : level;
}

// The difference in depth where two polygons meet on the screen.
class Difference {
public:
    // Over their common part, at the corners of that part, until as many are found as are wanted
    void addCommonPart(const DepthSortPolygon& a, const DepthSortPolygon& b, int wanted = all) {
        const auto pointOf = [](const DepthSortPolygon& p, double x, double y) -> std::optional<Real_point3> {
            if (!isFace(p)) return nearestPoint(p, x, y, rounding);
            return contains(p, x, y, rounding) ? std::optional(Real_point3{x, y, planeAt(p, x, y)}) : std::nullopt;
        };
        addCorners(a, b, 1, pointOf, wanted);
        addCorners(b, a, -1, pointOf, wanted);
        if (count_ >= wanted) return;
        anyEdge(a, [&](const Edge& e) {
            anyEdge(b, [&](const Edge& f) {
                addCrossing(e, f);
                return false;
            });
            return count_ >= wanted;
        });
    }
    // Along their borders, where they are no farther apart than the margin
    void addBorders(const DepthSortPolygon& a, const DepthSortPolygon& b, double margin) {
        const auto pointOf = [&](auto& p, double x, double y) { return nearestPoint(p, x, y, margin); };
        addCorners(a, b, 1, pointOf);
        addCorners(b, a, -1, pointOf);
    }

    bool isEmpty() const { return count_ == 0; }
    bool isWithin(double same) const { return largest_ <= same; }
    double size() const { return std::max(right_ - left_, bottom_ - top_); }
    Overlap order() const { return sum_ < 0 ? inFront : behind; }

private:
    void add(double x, double y, double difference) {
        ++count_;
        sum_ += difference;
        largest_ = std::max(largest_, std::fabs(difference));
        left_ = std::min(left_, x), right_ = std::max(right_, x);
        top_ = std::min(top_, y), bottom_ = std::max(bottom_, y);
    }
    // In a few rounds over the whole outline, so that the first ones found are spread over it.
    template <class PointOf>
    void addCorners(const DepthSortPolygon& p, const DepthSortPolygon& other, int factor, PointOf pointOf,
                    int wanted = all) {
        constexpr int cornersOfARound = 20;
        const int rounds = 1 + p.count / cornersOfARound;
        for (int round = 0; round < rounds; ++round)
            for (int i = round; i < p.count && count_ < wanted; i += rounds)
                if (const auto at = pointOf(other, p.x[i], p.y[i])) add(at->x, at->y, factor * (p.z[i] - at->z));
    }
    void addCrossing(const Edge& e, const Edge& f) {
        const double s0 = e.sideOf(f.x, f.y), s1 = e.sideOf(f.x + f.dx, f.y + f.dy);
        if (!areAcross(s0, s1, e)) return;
        const double t0 = f.sideOf(e.x, e.y), t1 = f.sideOf(e.x + e.dx, e.y + e.dy);
        if (!areAcross(t0, t1, f)) return;
        const double s = s0 / (s0 - s1), t = t0 / (t0 - t1);
        add(e.x + t * e.dx, e.y + t * e.dy, e.z + t * e.dz - f.z - s * f.dz);
    }
    // Whether two points lie clearly on different sides. Where edges run along each other, a crossing would be
    // anywhere.
    static bool areAcross(double side, double otherSide, const Edge& edge) {
        const double same = rounding * edge.length();
        return std::min(side, otherSide) < -same && std::max(side, otherSide) > same;
    }

    static constexpr int all = std::numeric_limits<int>::max();
    static constexpr double far = std::numeric_limits<double>::infinity();
    int count_ = 0;
    double sum_ = 0, largest_ = 0, left_ = far, right_ = -far, top_ = far, bottom_ = -far;
};

Overlap compareFaces(const DepthSortPolygon& a, const DepthSortPolygon& b) {
    if (areApart(a, b, -rounding)) return apart;
    std::optional<Overlap> order = sideOfPlane(a, b);
    if (!order)
        if (const auto other = sideOfPlane(b, a)) order = opposite(*other);
    if (order && a.isConvex && b.isConvex) return *order;
    constexpr int enough = 100;  // corners to tell which of two curves lies mostly in front
    Difference difference;
    difference.addCommonPart(a, b, order ? 1 : enough);
    return difference.isEmpty() ? apart : order ? *order : difference.order();
}

using Corners = std::vector<Real_point3>;

// Leaves the part of a face where `side`, which changes evenly, is positive.
template <class Side>
void cut(Corners& corners, Side side) {
    Corners kept;
    kept.reserve(corners.size() + 2);
    for (size_t i = 0, from = corners.size() - 1; i < corners.size(); from = i++) {
        const Real_point3 &p = corners[from], &q = corners[i];
        const double before = side(p), after = side(q);
        if ((before > 0) != (after > 0)) {
            const double t = before / (before - after);
            kept.push_back({p.x + t * (q.x - p.x), p.y + t * (q.y - p.y), p.z + t * (q.z - p.z)});
        }
        if (after > 0) kept.push_back(q);
    }
    corners = std::move(kept);
}

double area(const Corners& corners) {
    double twice = 0;
    for (size_t i = 0, from = corners.size() - 1; i < corners.size(); from = i++)
        twice += corners[from].x * corners[i].y - corners[i].x * corners[from].y;
    return std::fabs(twice) / 2;
}

// Where faces pass through each other, one part of what they share looks wrong in either order.
double areaAtStake(const DepthSortPolygon& face, const DepthSortPolygon& convex) {
    Corners common(face.count);
    for (int i = 0; i < face.count; ++i)
        common[i] = {face.x[i], face.y[i], face.z[i] - planeAt(convex, face.x[i], face.y[i])};
    anyEdge(convex, [&](const Edge& e) {
        cut(common, [&](const Real_point3& p) { return convex.turn * e.sideOf(p.x, p.y); });
        return common.empty();
    });
    const double whole = area(common);
    cut(common, [](const Real_point3& p) { return p.z; });
    return std::fabs(whole - 2 * area(common));
}

// Whether two lines have one end in common and no other point, like most neighbours in a polyline.
bool meetAtEnds(const DepthSortPolygon& a, const DepthSortPolygon& b) {
    if (a.count != 2 || b.count != 2) return false;
    const auto isCommon = [&](int i, int j) { return a.x[i] == b.x[j] && a.y[i] == b.y[j] && a.z[i] == b.z[j]; };
    if (!isCommon(0, 1) && !isCommon(1, 0) && !isCommon(0, 0) && !isCommon(1, 1)) return false;
    const Edge e(a, 0, 1), f(b, 0, 1);
    return std::fabs(e.dx * f.dy - e.dy * f.dx) > rounding * std::max(e.length(), f.length());
}

// Compares a line with another one or with a face.
Overlap compareLine(const DepthSortPolygon& a, const DepthSortPolygon& b) {
    if (meetAtEnds(a, b)) return apart;
    const double margin = reach(a) + reach(b), same = std::max(tolerance(a), tolerance(b));
    if (areApart(a, b, margin)) return apart;
    constexpr double touch = 1.5;  // pixels; what only touches a corner needs no order
    Difference difference;
    difference.addCommonPart(a, b);
    if (!difference.isEmpty()) {
        if (!difference.isWithin(same)) return difference.order();
        return difference.size() < touch ? apart : level;
    }
    // Only the width of the line overlaps.
    if (isFace(b) ? sideOfPlane(a, b) == level : isFace(a) && sideOfPlane(b, a) == level) return level;
    difference.addBorders(a, b, margin);
    return difference.isEmpty() || difference.isWithin(same + margin * (slope(a) + slope(b))) ? apart
                                                                                              : difference.order();
}

bool overlap(const MarkBox& a, const MarkBox& b) {
    return a.left < b.right && b.left < a.right && a.top < b.bottom && b.top < a.bottom;
}
Overlap compareLevels(double a, double b, double same) {
    return std::fabs(a - b) <= same ? level : a < b ? inFront : behind;
}

// A marker or label faces the viewer, so that parts of it may be behind what it stands on. It is compared with a face
// at its own place, also where that is beside the face, and counts as behind only if all of it is.
Overlap compareMark(const DepthSortPolygon& a, const DepthSortPolygon& b) {
    const MarkBox& m = a.mark;
    if (!overlap(m, {b.minX, b.minY, b.maxX, b.maxY})) return apart;
    const double depth = a.z[0], same = tolerance(b);
    if (b.count > 1) {
        double x[] = {m.left, m.right, m.right, m.left}, y[] = {m.top, m.top, m.bottom, m.bottom};
        double z[] = {depth, depth, depth, depth};
        DepthSortPolygon box = {};
        box.count = 4, box.x = x, box.y = y, box.z = z, box.d = depth;
        box.turn = 1, box.isConvex = true;
        if (!areApart(box, b, 0)) {
            const Overlap order = compareLevels(depth, depthAt(b, a.x[0], a.y[0]), same);
            if (order != behind || !isFace(b) || contains(b, a.x[0], a.y[0], rounding)) return order;
            Difference difference;
            difference.addCommonPart(box, b);
            return difference.isEmpty() ? apart : difference.order();
        }
    }
    return hasMark(b) && overlap(m, b.mark) ? compareLevels(depth, b.z[0], same) : apart;
}

}  // namespace

// The points follow the record in the same block.
DepthSortPolygon* newTransformedPoints(int count) {
    const size_t points = 3 * static_cast<size_t>(std::max(count, 0));
    auto* polygon = static_cast<DepthSortPolygon*>(
        utOutOfMemoryCheck(utCalloc(1, sizeof(DepthSortPolygon) + points * sizeof(double))));
    polygon->count = std::max(count, 0);
    polygon->x = reinterpret_cast<double*>(polygon + 1);
    polygon->y = polygon->x + polygon->count;
    polygon->z = polygon->y + polygon->count;
    return polygon;
}

void freeDepthSortPolygon(DepthSortPolygon* polygon) { utFree(polygon); }

void findPolygonShape(DepthSortPolygon& p, int projection) {
    const auto isMissing = [](const double* values, int count) {
        return std::find(values, values + count, noPixel) != values + count;
    };
    removeRepeatedCorners(p);
    p.invalid =
        (p.count < 2 && !hasMark(p)) || isMissing(p.x, p.count) || isMissing(p.y, p.count) || isMissing(p.z, p.count);
    if (p.invalid) return;
    if (projection == PROJECTION_PERSPECTIVE) invertDepths(p);
    const auto [minX, maxX] = std::minmax_element(p.x, p.x + p.count);
    const auto [minY, maxY] = std::minmax_element(p.y, p.y + p.count);
    const auto [minZ, maxZ] = std::minmax_element(p.z, p.z + p.count);
    p.minX = *minX, p.maxX = *maxX;
    p.minY = *minY, p.maxY = *maxY;
    p.minZ = *minZ, p.maxZ = *maxZ;
    findPlane(p);
    p.isConvex = isFace(p) && isConvex(p);
    p.minX -= reach(p), p.maxX += reach(p), p.minY -= reach(p), p.maxY += reach(p);
    if (!hasMark(p)) return;
    p.minX = std::min(p.minX, p.mark.left), p.maxX = std::max(p.maxX, p.mark.right);
    p.minY = std::min(p.minY, p.mark.top), p.maxY = std::max(p.maxY, p.mark.bottom);
}

int comparePolygonDepth(const DepthSortPolygon* a, const DepthSortPolygon* b) {
    Overlap order = a->count < 2 || b->count < 2 ? apart
                    : isFace(*a) && isFace(*b)   ? compareFaces(*a, *b)
                                                 : compareLine(*a, *b);
    if (order == apart && hasMark(*a)) order = compareMark(*a, *b);
    if (order == apart && hasMark(*b)) order = opposite(compareMark(*b, *a));
    return order;
}

double pixelsAtStake(const DepthSortPolygon& a, const DepthSortPolygon& b) {
    if (a.count < 2 || b.count < 2) return 0;  // a marker or label that shows too much does the least harm
    if (a.width > 0 && b.width > 0) return a.width * b.width;
    const double width = std::min(a.maxX, b.maxX) - std::max(a.minX, b.minX);
    const double height = std::min(a.maxY, b.maxY) - std::max(a.minY, b.minY);
    if (!isFace(a) || !isFace(b)) return std::max(width, height) * std::max({a.width, b.width, 1.0});
    constexpr std::ptrdiff_t manyCorners = 1000;  // of one, times those of the other
    if (std::ptrdiff_t{a.count} * b.count < manyCorners) {
        if (b.isConvex) return areaAtStake(a, b);
        if (a.isConvex) return areaAtStake(b, a);
    }
    return width * height;
}
