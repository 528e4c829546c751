/*
 * Cuts the outline of a face into triangles by taking off one ear after another: three corners in
 * a row whose triangle the rest of the outline does not enter. split tidies the outline, lets
 * loops_ divide it, and gives one loop at a time to cutEars, which works on ring_, a linked list
 * of the corners left. A refused ear drops out of candidates_ until remove changes its corners or
 * those around its blocker. split works in x and y and does not call layFlat.
 */
#include "plot_objects/patch/face_triangulation.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <utility>

namespace qv::patch {
namespace {

constexpr double tolerance = 1e-8;

// Twice the signed area of the triangle.
template <class Point>
double turn(const Point& a, const Point& b, const Point& c) {
    return (b.x - a.x) * (c.y - a.y) - (c.x - a.x) * (b.y - a.y);
}

template <class Point>
double orientationOf(const std::vector<Point>& p) {
    // Adds up a fan from the first corner; where the outline is concave, the surplus cancels. The
    // clockwise square (0,0), (0,1), (1,1), (1,0) gives -1 - 1 = -2 and so -1. An area of 0 counts
    // as 1.
    double area = 0;
    for (size_t k = 2; k < p.size(); ++k) area += turn(p[0], p[k - 1], p[k]);
    return area < 0 ? -1 : 1;
}

}  // namespace

// The triangle of three corners in a row.
class FaceTriangulation::Ear {
public:
    Ear(const Corner& a, const Corner& b, const Corner& c) : area(turn(a, b, c)), a_(a), b_(b), c_(c) {}

    const double area;

    // A corner on the rim of the triangle blocks it only if the outline goes on from there into the triangle.
    bool isBlockedBy(const Corner& p, const Corner& next, const Corner& previous) const {
        const Sides at = sidesOf(p);
        if (!(at.ab >= -tolerance && at.bc >= -tolerance && at.ca >= -tolerance)) return false;
        if (at.ab > tolerance && at.bc > tolerance && at.ca > tolerance) return true;
        return entersFrom(at, sidesOf(next)) || entersFrom(at, sidesOf(previous));
    }

    // Contains every corner that can block: the tolerance reaches beyond the triangle, and far if that is thin.
    std::array<PointGrid::Place, 3> reach() const {
        // Moves the corners away from the centre until each edge lies where sidesOf gives -2 *
        // tolerance, twice as far out as isBlockedBy looks. An area of 1 gives a growth of 2e-8,
        // an area of 1e-4 already 2. cutEars sorts out areas below the tolerance first, so this
        // never divides by 0.
        const double growth = 2 * tolerance / (area * area);
        const auto grown = [&](const Corner& p, const Corner& q, const Corner& r) {
            return PointGrid::Place{p.x + growth * (2 * p.x - q.x - r.x), p.y + growth * (2 * p.y - q.y - r.y)};
        };
        return {grown(a_, b_, c_), grown(b_, c_, a_), grown(c_, a_, b_)};
    }

private:
    struct Sides {
        double ab, bc, ca;  // positive on the inner side of the edge
    };
    Sides sidesOf(const Corner& p) const {
        // The factor area makes the inner side positive whichever way the outline turns.
        return {turn(a_, b_, p) * area, turn(b_, c_, p) * area, turn(c_, a_, p) * area};
    }
    static bool entersFrom(const Sides& at, const Sides& to) {
        const bool ab = to.ab > tolerance, bc = to.bc > tolerance, ca = to.ca > tolerance;
        // A corner at the same place as c has exactly 0 for both edges that meet there, and the
        // outline enters only between them. Elsewhere on the rim, the inner side of the near edge
        // is enough.
        if (at.bc == 0 && at.ca == 0) return bc && ca;
        if (at.bc == 0 && at.ab == 0) return ab && bc;
        if (at.ab == 0 && at.ca == 0) return ca && ab;
        return (std::abs(at.ab) < tolerance && ab) || (at.bc < tolerance && bc) || (at.ca < tolerance && ca);
    }

    const Corner &a_, &b_, &c_;
};

std::span<const FaceTriangulation::Triangle> FaceTriangulation::split(std::span<const int32_t> corners,
                                                                      std::span<const Real_point3> places) {
    triangles_.clear();
    isComplete_ = true;
    setOutline(corners, places);
    for (const OutlineLoops::Loop& loop : loops_.cut(places_)) {
        ring_.clear();
        for (const int k : loop) ring_.push_back({places_[k].x, places_[k].y, vertices_[k]});
        cutEars();
    }
    return triangles_;
}

void FaceTriangulation::cutEars() {
    startRing();
    if (size_ < 3) return;
    const double orientation = orientationOf(ring_);
    int a = head_;
    while (size_ > 3) {
        a = nextCandidate(a);
        if (a == nobody) {
            isComplete_ = false;
            return;
        }
        const int b = ring_[a].next;
        const Ear ear(ring_[a], ring_[b], ring_[ring_[b].next]);
        // A corner on a straight stretch or at the tip of a spike goes without a triangle. This
        // must come before isBlocked, because reach divides by the squared area.
        if (std::abs(ear.area) < tolerance) {
            remove(b);
        } else if (orientation * ear.area > 0 && !isBlocked(a, ear)) {
            emit(a);
            remove(b);
            // nextCandidate does not wrap around. head_ is the lowest index left, so starting
            // there also finds the ears that remove has just brought back.
            a = head_;
        } else {
            candidates_[a / 64] &= ~(uint64_t{1} << a % 64);
        }
    }
    emit(a);
}

// Leaves out corners that repeat the one before, and closing copies of the first.
void FaceTriangulation::setOutline(std::span<const int32_t> corners, std::span<const Real_point3> places) {
    vertices_.clear();
    places_.clear();
    for (size_t k = 0; k < corners.size(); ++k) {
        const Real_point3& p = places[k];
        if (!places_.empty() && p.x == places_.back().x && p.y == places_.back().y && p.z == places_.back().z) continue;
        vertices_.push_back(corners[k]);
        places_.push_back(p);
    }
    // If all corners share x and y, this empties places_ and no triangles result. The surplus at
    // the end of vertices_ is never read, because the loops index places_.
    while (!places_.empty() && places_.back().x == places_.front().x && places_.back().y == places_.front().y)
        places_.pop_back();
}

void FaceTriangulation::startRing() {
    head_ = 0;
    size_ = static_cast<int>(ring_.size());
    for (int k = 0; k < size_; ++k) {
        ring_[k].previous = k > 0 ? k - 1 : size_ - 1;
        ring_[k].next = k + 1 < size_ ? k + 1 : 0;
    }

    candidates_.assign(size_ / 64 + 1, ~uint64_t{0});
    // Without bits beyond the last corner, nextCandidate needs no check of its own. 130 corners
    // give three words, the last with 2 bits; 64 corners give a second word of 0.
    candidates_.back() = (uint64_t{1} << size_ % 64) - 1;
    blockedEars_.clear();
    constexpr int large = 128;  // below that, looking at all corners is faster
    usesGrid_ = size_ >= large;
    if (usesGrid_) grid_.fill(std::span<const Corner>(ring_));
}

int FaceTriangulation::nextCandidate(int from) const {
    size_t word = from / 64;
    uint64_t bits = candidates_[word] & ~uint64_t{0} << from % 64;
    while (!bits) {
        if (++word == candidates_.size()) return nobody;
        bits = candidates_[word];
    }
    return static_cast<int>(word * 64) + std::countr_zero(bits);
}

bool FaceTriangulation::isBlocked(int first, const Ear& ear) {
    const int blocker = findBlocker(first, ear);
    if (blocker == nobody) return false;
    ring_[first].blocker = blocker;
    // The ears that a corner prevents form a list through before, newest first. An ear may also
    // remain in the list of a former blocker, which costs only another test.
    blockedEars_.push_back({first, ring_[blocker].blocked});
    ring_[blocker].blocked = static_cast<int>(blockedEars_.size()) - 1;
    return true;
}

int FaceTriangulation::findBlocker(int first, const Ear& ear) const {
    const int second = ring_[first].next, third = ring_[second].next;
    const auto blocks = [&](int p) {
        return ear.isBlockedBy(ring_[p], ring_[ring_[p].next], ring_[ring_[p].previous]);
    };
    const auto isAnotherAndBlocks = [&](int p) { return p != first && p != second && p != third && blocks(p); };

    const int known = ring_[first].blocker;
    // The last blocker may have been cut off since, or have become a corner of this ear.
    if (known != nobody && ring_[known].next != nobody && isAnotherAndBlocks(known)) return known;
    if (usesGrid_) return grid_.find(ear.reach(), isAnotherAndBlocks);
    for (int p = ring_[third].next; p != first; p = ring_[p].next)
        if (blocks(p)) return p;
    return nobody;
}

void FaceTriangulation::reconsider(int ear) { candidates_[ear / 64] |= uint64_t{1} << ear % 64; }

void FaceTriangulation::reconsiderBlockedBy(int corner) {
    // The list is taken off the corner, and ears that are refused again get new entries. An ear
    // whose first corner is gone must stay out, since cutEars would follow its next to nobody.
    for (int i = std::exchange(ring_[corner].blocked, nobody); i != nobody; i = blockedEars_[i].before)
        if (ring_[blockedEars_[i].first].next != nobody) reconsider(blockedEars_[i].first);
}

void FaceTriangulation::emit(int first) {
    const Corner &a = ring_[first], &b = ring_[a.next], &c = ring_[b.next];
    triangles_.push_back({a.vertex, b.vertex, c.vertex});
}

void FaceTriangulation::remove(int corner) {
    Corner& gone = ring_[corner];
    const int previous = gone.previous, next = gone.next;
    if (usesGrid_) grid_.remove(corner, gone);
    ring_[previous].next = next;
    ring_[next].previous = previous;
    if (corner == head_) head_ = next;
    gone.previous = gone.next = nobody;
    --size_;

    candidates_[corner / 64] &= ~(uint64_t{1} << corner % 64);
    // Two ears now have a different corner. If 5 goes from 3, 4, 5, 6, 7, the ear at 3 becomes 3,
    // 4, 6 and the one at 4 becomes 4, 6, 7.
    reconsider(previous);
    reconsider(ring_[previous].previous);
    // Whether a corner blocks an ear can depend on where the outline goes from there.
    for (int changed : {corner, previous, next}) reconsiderBlockedBy(changed);
}

void layFlat(std::span<Real_point3> places) {
    using Coordinate = double Real_point3::*;
    Coordinate axes[] = {&Real_point3::x, &Real_point3::y, &Real_point3::z};
    constexpr double size = 1000;  // far above the tolerance, whatever the units are
    // Stretching each axis by itself changes angles, but not which corners lie inside a triangle.
    // With x from 2 to 6, a 3 becomes 250. There must be at least one place, because minmax needs
    // an element.
    for (const Coordinate axis : axes) {
        const auto [low, high] = std::ranges::minmax(places, {}, axis);
        const double start = low.*axis, length = high.*axis - start;
        for (Real_point3& p : places) p.*axis = length > 0 ? (p.*axis - start) / length * size : 0;
    }
    const auto areaWithout = [&](Coordinate axis) {
        const Coordinate u = axis == axes[0] ? axes[1] : axes[0], v = axis == axes[2] ? axes[1] : axes[2];
        double area = 0;
        for (size_t k = 0, last = places.size() - 1; k < places.size(); last = k++)
            area += places[last].*u * places[k].*v - places[k].*u * places[last].*v;
        return std::abs(area);
    };
    // Gives up the axis along which the face shows its largest area, so a face in the plane of y
    // and z keeps those two. The swap may mirror the face; cutEars copes, as it takes the
    // orientation from the ring.
    const Coordinate seenAlong = std::ranges::max(axes, {}, areaWithout);
    for (Real_point3& p : places) {
        if (seenAlong == &Real_point3::x) std::swap(p.x, p.z);
        if (seenAlong == &Real_point3::y) std::swap(p.y, p.z);
    }
}

}  // namespace qv::patch
