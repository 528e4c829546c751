// Splits a face into triangles by ear clipping, in x and y. The face may be concave and may touch itself.
#pragma once

#include <array>
#include <span>
#include <vector>

#include "include/value_types.h"
#include "plot_objects/patch/outline_loops.h"
#include "plot_objects/patch/point_grid.h"

namespace qv::patch {

// Keeps its memory from one face to the next.
class FaceTriangulation {
public:
    using Triangle = std::array<int32_t, 3>;

    // Each corner has a number, which the triangles name, and a place. The result is valid until the next call. Where
    // the face crosses itself so that no ear is left, the rest of it gets no triangles.
    std::span<const Triangle> split(std::span<const int32_t> corners, std::span<const Real_point3> places);
    bool isComplete() const { return isComplete_; }  // false: the last face has such a rest

private:
    static constexpr int nobody = -1;
    struct Corner {
        double x, y;
        int32_t vertex;
        int previous = nobody, next = nobody;  // in the ring; nobody once the corner is cut off
        int blocker = nobody;                  // the corner that last prevented the ear which begins here
        int blocked = nobody;  // the last of the ears that this corner prevents, a place in blockedEars_
    };
    struct BlockedEar {
        int first, before;  // before: the next one that the same corner prevents
    };
    class Ear;

    void setOutline(std::span<const int32_t> corners, std::span<const Real_point3> places);
    void cutEars();
    void startRing();
    int nextCandidate(int from) const;
    bool isBlocked(int first, const Ear&);
    int findBlocker(int first, const Ear&) const;
    void reconsider(int ear);
    void reconsiderBlockedBy(int corner);
    void emit(int first);
    void remove(int corner);

    std::vector<int32_t> vertices_;  // of the corners of the face, without repeats in a row
    std::vector<Real_point3> places_;
    OutlineLoops loops_;
    bool isComplete_ = true;
    std::vector<Corner> ring_;
    int head_ = 0, size_ = 0;
    PointGrid grid_;  // the corners of a large face that are not cut off
    bool usesGrid_ = false;
    // An ear is known by its first corner. Those that were refused are left out until one of the corners concerned
    // goes.
    std::vector<uint64_t> candidates_;  // a bit each
    std::vector<BlockedEar> blockedEars_;
    std::vector<Triangle> triangles_;
};

// Lays a face in space into the x and y of its places, whatever side of it the viewer sees.
void layFlat(std::span<Real_point3> places);

}  // namespace qv::patch
