// Splits a face into triangles by ear clipping, in pixel x and y. The face may be concave and may touch itself.
#pragma once

#include <array>
#include <span>
#include <vector>

#include "include/value_types.h"

namespace qv::patch {

// Keeps its memory from one face to the next.
class FaceTriangulation {
public:
    using Triangle = std::array<int32_t, 3>;

    // The corners and the triangles are indices into the points. The result is valid until the next call. Where the
    // face crosses itself so that no ear is left, the rest of it gets no triangles.
    std::span<const Triangle> split(std::span<const int32_t> corners, const Real_point3* points);

private:
    static constexpr int nobody = -1;
    struct Corner {
        double x, y;
        int32_t vertex;
        int previous, next;  // in the ring; nobody once the corner is cut off
        int blocker;         // the corner that last prevented the ear which begins here
    };
    class Ear;

    void makeRing(std::span<const int32_t> corners, const Real_point3* points);
    bool cutNextEar(double orientation);
    bool isBlocked(int first, const Ear&);
    void emit(int first);
    void remove(int corner);

    std::vector<Corner> ring_;
    int head_ = 0, size_ = 0;
    std::vector<Triangle> triangles_;
};

}  // namespace qv::patch
