// The order in which the painter's renderer draws the faces, lines and markers of an axes. A sweep over the
// screen's columns finds the primitives whose outlines overlap, depth tests decide which of a pair is drawn
// first, and a search through these pairs gives the order. Cycles are broken where the search meets them;
// nothing is ever split.
#include <algorithm>
#include <cmath>
#include <limits>
#include <memory>
#include <new>
#include <utility>
#include <vector>

#include "include/internal/painters_records.h"
#include "object_model/object_class.h"
#include "platform/core/core.h"
#include "platform/core/saturate.h"

namespace {

struct Vector3 {
    double x, y, z;
};

Vector3 pointOf(const DepthSortPolygon& polygon, int index) {
    return {polygon.x[index], polygon.y[index], polygon.z[index]};
}

Vector3 operator-(const Vector3& a, const Vector3& b) { return {a.x - b.x, a.y - b.y, a.z - b.z}; }

bool inSamePixel(const Vector3& a, const Vector3& b) {
    return std::trunc(a.x) == std::trunc(b.x) && std::trunc(a.y) == std::trunc(b.y);
}

// ---- Crossing outlines ----

// The results of comparePolygonDepth, for the first polygon against the second.
enum Overlap { inFront = -1, apart = 0, behind = 1, nested = 2 };

struct Edge {
    Vector3 from, to;

    bool endsIn(const Vector3& pixel) const { return inSamePixel(from, pixel) || inSamePixel(to, pixel); }

    double depthAt(const Vector3& pixel) const {
        const Vector3 d = to - from;
        const bool steep = std::trunc(from.x) == std::trunc(to.x);
        const double length = steep ? d.y : d.x;
        if (length == 0) return from.z;
        return from.z + d.z * ((steep ? pixel.y - from.y : pixel.x - from.x) / length);
    }
};

bool haveSameEnds(const Edge& a, const Edge& b) {
    return (inSamePixel(a.from, b.from) && inSamePixel(a.to, b.to)) ||
           (inSamePixel(a.from, b.to) && inSamePixel(a.to, b.from));
}

// Edges that only touch at a shared corner count as apart.
Overlap compareEdgeDepth(const Edge& a, const Edge& b) {
    const Vector3 da = a.to - a.from, db = b.to - b.from, w = b.from - a.from;
    const double denominator = da.y * db.x - da.x * db.y;
    if (denominator == 0) return apart;
    const double t = (w.y * db.x - w.x * db.y) / denominator;
    const double u = (da.x * w.y - w.x * da.y) / denominator;
    if (!(t > 0 && t < 1 && u > 0 && u < 1) || haveSameEnds(a, b)) return apart;

    const Vector3 crossing = {std::trunc(a.from.x + t * da.x), std::trunc(a.from.y + t * da.y), 0};
    if (a.endsIn(crossing) && b.endsIn(crossing)) return apart;
    return a.depthAt(crossing) <= b.depthAt(crossing) ? inFront : behind;
}

int outlineCount(const DepthSortPolygon& polygon) {
    const int last = polygon.count - 1;
    const bool repeatsFirst = last > 0 && polygon.x[0] == polygon.x[last] && polygon.y[0] == polygon.y[last];
    return repeatsFirst ? last : polygon.count;
}

// Whether a triangle lies on the other side of a neighbour's edge than `third`, the neighbour's third corner, and
// touches the edge only at its ends. So do most neighbours in a mesh, and no further test is needed for them.
template <class SideOf>
bool isBeyond(const DepthSortPolygon& triangle, const Edge& edge, SideOf sideOf, double third) {
    bool leavesEdge = false;
    for (int corner = 0; corner < 3; ++corner) {
        const double side = sideOf(triangle, corner);
        if (side == 0 ? !edge.endsIn(pointOf(triangle, corner)) : !(side * third < 0)) return false;
        leavesEdge |= side != 0;
    }
    return leavesEdge;
}

// Tests the fan of triangles around the first corner. Their borders count as inside.
bool contains(const DepthSortPolygon& polygon, const Vector3& point) {
    const Vector3 first = pointOf(polygon, 0), r = point - first;
    for (int m = 2; m < polygon.count; ++m) {
        const Vector3 e = pointOf(polygon, m - 1) - first, f = pointOf(polygon, m) - first;
        const double t = e.x != 0 ? (r.y * e.x - r.x * e.y) / (f.y * e.x - e.y * f.x) : r.x / f.x;
        const double s = e.x != 0 ? (r.x - f.x * t) / e.x : (r.y - f.y * t) / e.y;
        if (t >= 0 && t <= 1 && s >= 0 && s + t <= 1) return true;
    }
    return false;
}

// ---- The polygon's plane ----

void findPlane(DepthSortPolygon& polygon) {
    if (polygon.planeValid) return;
    const Vector3 p = pointOf(polygon, 0);
    const Vector3 e = pointOf(polygon, 1) - p, f = pointOf(polygon, 2) - pointOf(polygon, 1);
    polygon.a = e.y * f.z - e.z * f.y;
    polygon.b = e.z * f.x - f.z * e.x;
    polygon.c = e.x * f.y - e.y * f.x;
    polygon.d = -(polygon.a * p.x + polygon.b * p.y + polygon.c * p.z);
    polygon.planeValid = true;
}

enum class Side { undecided, nearer, farther };

// Returns the side of one polygon's plane on which all points of another lie.
Side sideOfPlane(DepthSortPolygon& plane, const DepthSortPolygon& polygon) {
    if (plane.count <= 2) return Side::undecided;
    findPlane(plane);
    constexpr double onPlane = 0.001;  // the normal is not normalised, so this is not a distance
    bool positive = false, negative = false;
    for (int i = 0; i < polygon.count; ++i) {
        const double s = plane.a * polygon.x[i] + plane.b * polygon.y[i] + plane.c * polygon.z[i] + plane.d;
        if (std::fabs(s) < onPlane) continue;
        (s > 0 ? positive : negative) = true;
    }
    if (positive == negative) return Side::undecided;
    return positive == (plane.c >= 0) ? Side::farther : Side::nearer;
}

// ---- The sweep ----

struct FreePolygon {
    void operator()(DepthSortPolygon* polygon) const { freeDepthSortPolygon(polygon); }
};
using PolygonPtr = std::unique_ptr<DepthSortPolygon, FreePolygon>;

// Faces are painted in whole pixels, so two that are less than a pixel apart may overlap. If their exact coordinates
// were compared, the far one could show through as a thin streak.
void truncateToPixels(DepthSortPolygon& p) {
    if (p.count < 2) return;
    const auto wholePixel = [](double place) { return std::trunc(place); };
    std::transform(p.x, p.x + p.count, p.x, wholePixel);
    std::transform(p.y, p.y + p.count, p.y, wholePixel);
}

void findExtents(DepthSortPolygon& p) {
    if (p.count < 1) {
        p.invalid = true;
        return;
    }
    const auto [minX, maxX] = std::minmax_element(p.x, p.x + p.count);
    const auto [minY, maxY] = std::minmax_element(p.y, p.y + p.count);
    const auto [minZ, maxZ] = std::minmax_element(p.z, p.z + p.count);
    p.minX = *minX, p.maxX = *maxX;
    p.minY = *minY, p.maxY = *maxY;
    p.minZ = *minZ, p.maxZ = *maxZ;
    p.invalid = p.minX == noPixel || p.minY == noPixel || p.minZ == noPixel;
    if (p.count != 2) return;
    // A line is as wide as its pixels: one along the border of a face shares pixels with it.
    p.minX -= 0.5, p.maxX += 0.5;
    p.minY -= 0.5, p.maxY += 0.5;
}

// Finds the entries whose rows overlap those of another. Each entry is stored in the smallest band that contains it.
// The bands are the whole height, its halves, their halves and so on, numbered like a heap.
class RowIndex {
public:
    explicit RowIndex(int entryCount) {
        while (bandCount_ < rows / 2 && bandCount_ < entryCount / 64) bandCount_ *= 2;
        bands_.resize(2 * bandCount_);
    }

    void add(int entry, const DepthSortPolygon& p) {
        int first = smallestBand(p.minY), last = smallestBand(p.maxY);
        while (first != last) first /= 2, last /= 2;
        bands_[first].entries.push_back(entry);
    }

    // Calls visit for the entries after the given one, in their order within each band, until it returns false.
    template <class Visit>
    void visitLater(int entry, const DepthSortPolygon& p, Visit visit) {
        for (int first = smallestBand(p.minY), last = smallestBand(p.maxY); first > 0; first /= 2, last /= 2)
            for (int i = first; i <= last; ++i) {
                Band& band = bands_[i];
                while (band.done < band.entries.size() && band.entries[band.done] <= entry) ++band.done;
                size_t k = band.done;
                while (k < band.entries.size() && visit(band.entries[k])) ++k;
            }
    }

private:
    static constexpr int rows = 2048;  // what lies outside belongs to the first or last band
    int smallestBand(double row) const {
        return bandCount_ + std::clamp(qv::saturate<int>(row), 0, rows - 1) / (rows / bandCount_);
    }

    struct Band {
        std::vector<int> entries;
        size_t done = 0;
    };
    int bandCount_ = 1;  // of the smallest size; a short list is searched faster without them
    std::vector<Band> bands_;
};

class PrimitiveOrder {
public:
    PrimitiveOrder(const DepthSortEntry* entries, int count, const ObjList* objects)
        : entries_(entries),
          count_(count),
          objects_(objects),
          freeCount_(int(std::count_if(entries, entries + count, [this](const auto& e) { return isOrderFree(e); }))),
          outlines_(count),
          rows_(count - freeCount_),
          freeRows_(freeCount_),
          drawnBefore_(count) {}

    std::vector<DepthSortEntry> find() {
        for (int i = 0; i < count_; ++i) {
            if (fetched_ == i) fetchNext();
            if (outlines_[i]) compareWithLater(i, *outlines_[i]);
            outlines_[i].reset();  // nothing before i is looked at again
        }
        return search();
    }

private:
    bool isOrderFree(const DepthSortEntry& entry) const { return objects_[entry.objectIndex].isOrderFree; }

    void fetchNext() {
        const int i = fetched_++;
        const ObjList& owner = objects_[entries_[i].objectIndex];
        PolygonPtr outline(GO_GetSubobjPoly(owner.object, entries_[i].subobject, owner.transformedData));
        if (!outline) return;
        truncateToPixels(*outline);
        findExtents(*outline);
        if (outline->invalid) return;
        fetchedColumn_ = outline->maxX;
        (owner.isOrderFree ? freeRows_ : rows_).add(i, *outline);
        outlines_[i] = std::move(outline);
    }

    // Entries come sorted by their largest column, so the first one a whole column to the left of i ends the walk.
    void compareWithLater(int i, DepthSortPolygon& a) {
        while (fetched_ < count_ && a.minX < fetchedColumn_ + 1) fetchNext();
        std::vector<int>& before = drawnBefore_[i];
        const auto known = static_cast<std::ptrdiff_t>(before.size());
        const auto compare = [&](int j) {
            DepthSortPolygon& b = *outlines_[j];
            if (a.count == 1 && b.count == 1) {
                if (a.x[0] == b.x[0] && a.y[0] == b.y[0]) drawFirst(a.z[0] > b.z[0] ? i : j, a.z[0] > b.z[0] ? j : i);
                return b.x[0] >= a.x[0];
            }
            if (a.count > 1 && a.minX < b.maxX && b.minY < a.maxY && a.minY < b.maxY) orderPair(i, a, j, b);
            return a.minX < b.maxX + 1;
        };
        rows_.visitLater(i, a, compare);
        if (freeCount_ > 0 && !isOrderFree(entries_[i])) freeRows_.visitLater(i, a, compare);
        std::sort(before.begin() + known, before.end());  // the order of the edges decides where a cycle is broken
    }

    void orderPair(int i, DepthSortPolygon& a, int j, DepthSortPolygon& b) {
        const int order = comparePolygonDepth(&a, &b);
        if (order == inFront) return drawFirst(j, i);
        if (order == behind) return drawFirst(i, j);
        if (order == apart) return;
        if (const Side side = sideOfPlane(a, b); side != Side::undecided)
            return side == Side::farther ? drawFirst(j, i) : drawFirst(i, j);
        if (const Side side = sideOfPlane(b, a); side != Side::undecided)
            return side == Side::farther ? drawFirst(i, j) : drawFirst(j, i);
    }

    void drawFirst(int first, int then) {
        drawnBefore_[then].push_back(first);
        if (utHandlePendingInterrupt()) throw Tavrin::System::InterruptException();
    }

    // Depth first, with an explicit stack, because a chain may include every face.
    std::vector<DepthSortEntry> search() {
        std::vector<DepthSortEntry> order;
        order.reserve(count_);
        std::vector<bool> visited(count_);
        std::vector<int> path;
        for (int start = 0; start < count_; ++start) {
            if (visited[start]) continue;
            visited[start] = true;
            path.push_back(start);
            while (!path.empty()) {
                const int node = path.back();
                if (drawnBefore_[node].empty()) {
                    order.push_back(entries_[node]);
                    path.pop_back();
                    continue;
                }
                const int next = drawnBefore_[node].back();
                drawnBefore_[node].pop_back();
                if (visited[next]) continue;  // also when it is on the path: here a cycle is broken
                visited[next] = true;
                path.push_back(next);
            }
        }
        return order;
    }

    const DepthSortEntry* entries_;
    int count_;
    const ObjList* objects_;
    int freeCount_;                     // entries of the object whose ObjList::isOrderFree is set
    std::vector<PolygonPtr> outlines_;  // null unless the entry is fetched, valid and not yet passed
    int fetched_ = 0;
    double fetchedColumn_ = std::numeric_limits<double>::infinity();  // maxX of the outline fetched last
    RowIndex rows_, freeRows_;
    std::vector<std::vector<int>> drawnBefore_;  // for each entry, those to draw before it
};

}  // namespace

DepthSortPolygon* newTransformedPoints(int count) {
    PolygonPtr polygon(static_cast<DepthSortPolygon*>(utOutOfMemoryCheck(utCalloc(1, sizeof(DepthSortPolygon)))));
    if (count > 0) {
        polygon->count = count;
        polygon->x = static_cast<double*>(utOutOfMemoryCheck(utCalloc(3 * static_cast<size_t>(count), sizeof(double))));
        polygon->y = polygon->x + count;
        polygon->z = polygon->y + count;
    }
    return polygon.release();
}

void freeDepthSortPolygon(DepthSortPolygon* polygon) {
    if (!polygon) return;
    utFree(polygon->x);
    utFree(polygon);
}

int comparePolygonDepth(const DepthSortPolygon* a, const DepthSortPolygon* b) {
    const int countA = outlineCount(*a), countB = outlineCount(*b);
    const bool areTriangles = a->count == 3 && b->count == 3;
    for (int i = 0, previous = countA - 1; i < countA; previous = i++) {
        const Edge edge = {pointOf(*a, previous), pointOf(*a, i)};
        // Most edges of b stay on one side of this edge's line, so the full test is left to those that cross the line.
        const double dx = edge.to.x - edge.from.x, dy = edge.to.y - edge.from.y;
        const auto sideOf = [&](const DepthSortPolygon& polygon, int corner) {
            return dx * (polygon.y[corner] - edge.from.y) - dy * (polygon.x[corner] - edge.from.x);
        };
        double previousSide = sideOf(*b, countB - 1);
        for (int j = 0, previousB = countB - 1; j < countB; previousB = j++) {
            const double side = sideOf(*b, j);
            if (std::exchange(previousSide, side) * side >= 0) continue;
            if (const Overlap order = compareEdgeDepth(edge, {pointOf(*b, previousB), pointOf(*b, j)}); order != apart)
                return order;
        }
        if (areTriangles && isBeyond(*b, edge, sideOf, sideOf(*a, 3 - previous - i))) return apart;
    }
    return polygonInsidePolygon(a, b) || polygonInsidePolygon(b, a) ? nested : apart;
}

bool polygonInsidePolygon(const DepthSortPolygon* a, const DepthSortPolygon* b) {
    const auto isCornerOfB = [&](const Vector3& point) {
        for (int i = 0; i < b->count; ++i)
            if (inSamePixel(point, pointOf(*b, i))) return true;
        return false;
    };
    int loose = 0;
    while (loose < a->count && isCornerOfB(pointOf(*a, loose))) ++loose;
    if (loose == a->count) return true;
    // A line that enters through a corner crosses no edge, whichever of its ends lies inside.
    return contains(*b, pointOf(*a, loose)) || (a->count == 2 && contains(*b, pointOf(*a, 1)));
}

void sortPaintersPrimitives(DepthSortEntry* entries, int count, ObjList* objects) {
    if (count <= 0) return;
    try {
        const std::vector<DepthSortEntry> order = PrimitiveOrder(entries, count, objects).find();
        std::copy(order.begin(), order.end(), entries);
    } catch (const std::bad_alloc&) {
        dqErrorMsgIdAndTxt("ZEVRA:qv:clip:PainterOutOfMemory", "Out of Memory in Painter's rendering - try ZBuffer");
    }
}
