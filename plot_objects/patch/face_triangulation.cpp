#include "plot_objects/patch/face_triangulation.h"

#include <cmath>

namespace qv::patch {
namespace {

constexpr double tolerance = 1e-8;

// Twice the signed area of the triangle.
template <class Point>
double turn(const Point& a, const Point& b, const Point& c) {
    return (b.x - a.x) * (c.y - a.y) - (c.x - a.x) * (b.y - a.y);
}

double orientationOf(std::span<const int32_t> corners, const Real_point3* points) {
    double area = 0;
    for (size_t k = 2; k < corners.size(); ++k)
        if (corners[k] != corners[k - 1] && corners[k] != corners[0])
            area += turn(points[corners[0]], points[corners[k - 1]], points[corners[k]]);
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

private:
    struct Sides {
        double ab, bc, ca;  // positive on the inner side of the edge
    };
    Sides sidesOf(const Corner& p) const {
        return {turn(a_, b_, p) * area, turn(b_, c_, p) * area, turn(c_, a_, p) * area};
    }
    static bool entersFrom(const Sides& at, const Sides& to) {
        const bool ab = to.ab > tolerance, bc = to.bc > tolerance, ca = to.ca > tolerance;
        if (at.bc == 0 && at.ca == 0) return bc && ca;
        if (at.bc == 0 && at.ab == 0) return ab && bc;
        if (at.ab == 0 && at.ca == 0) return ca && ab;
        return (std::abs(at.ab) < tolerance && ab) || (at.bc < tolerance && bc) || (at.ca < tolerance && ca);
    }

    const Corner &a_, &b_, &c_;
};

std::span<const FaceTriangulation::Triangle> FaceTriangulation::split(std::span<const int32_t> corners,
                                                                      const Real_point3* points) {
    triangles_.clear();
    makeRing(corners, points);
    const double orientation = orientationOf(corners, points);
    for (bool hasEars = size_ >= 3; hasEars;) hasEars = cutNextEar(orientation);
    return triangles_;
}

// Leaves out corners that repeat the one before, and closing copies of the first.
void FaceTriangulation::makeRing(std::span<const int32_t> corners, const Real_point3* points) {
    ring_.clear();
    const Real_point3* last = nullptr;
    for (int32_t vertex : corners) {
        const Real_point3& p = points[vertex];
        if (last && p.x == last->x && p.y == last->y && p.z == last->z) continue;
        const int place = static_cast<int>(ring_.size());
        ring_.push_back({p.x, p.y, vertex, place - 1, place + 1, nobody});
        last = &p;
    }
    while (!ring_.empty() && ring_.back().x == ring_.front().x && ring_.back().y == ring_.front().y) ring_.pop_back();
    head_ = 0;
    size_ = static_cast<int>(ring_.size());
    if (ring_.empty()) return;
    ring_.front().previous = size_ - 1;
    ring_.back().next = 0;
}

// Returns false when the face is done.
bool FaceTriangulation::cutNextEar(double orientation) {
    for (int a = head_;;) {
        if (size_ == 3) {
            emit(a);
            return false;
        }
        const int b = ring_[a].next;
        const Ear ear(ring_[a], ring_[b], ring_[ring_[b].next]);
        if (std::abs(ear.area) < tolerance) {
            remove(b);
        } else if (orientation * ear.area > 0 && !isBlocked(a, ear)) {
            emit(a);
            remove(b);
            return true;
        } else if (b == head_) {
            return false;
        } else {
            a = b;
        }
    }
}

// Every pass meets the blocked ears again. Trying the last blocker first keeps large faces from taking cubic time.
bool FaceTriangulation::isBlocked(int first, const Ear& ear) {
    const auto blocks = [&](int p) {
        return ear.isBlockedBy(ring_[p], ring_[ring_[p].next], ring_[ring_[p].previous]);
    };
    const int second = ring_[first].next, third = ring_[second].next;
    int& known = ring_[first].blocker;
    if (known != nobody && ring_[known].next != nobody && known != second && known != third && blocks(known))
        return true;
    for (int p = ring_[third].next; p != first; p = ring_[p].next)
        if (blocks(p)) {
            known = p;
            return true;
        }
    return false;
}

void FaceTriangulation::emit(int first) {
    const Corner &a = ring_[first], &b = ring_[a.next], &c = ring_[b.next];
    triangles_.push_back({a.vertex, b.vertex, c.vertex});
}

void FaceTriangulation::remove(int corner) {
    Corner& gone = ring_[corner];
    ring_[gone.previous].next = gone.next;
    ring_[gone.next].previous = gone.previous;
    if (corner == head_) head_ = gone.next;
    gone.previous = gone.next = nobody;
    --size_;
}

}  // namespace qv::patch
