// Cuts an outline apart where it passes a point again, so that each part can be split into triangles by itself. Nothing
// is left of a stretch where the two sides of an area coincide.
#pragma once

#include <span>
#include <vector>

#include "include/value_types.h"

namespace qv::patch {

// Keeps its memory from one outline to the next.
class OutlineLoops {
public:
    using Loop = std::vector<int>;  // corners, as indices into the places

    // In x and y. A hole becomes part of the loop around it, joined by a cut. The result is valid until the next call.
    std::span<const Loop> cut(std::span<const Real_point3> places);

private:
    static constexpr int nobody = -1;
    struct Part {
        Loop corners;
        double area;  // below 0 if it turns the other way; 0 where the outline only goes there and back
        Real_point low, high;
        int container = nobody;  // the smallest part around this one
        bool isHole = false, hasHoles = false;
    };

    bool findRepeatedPoints();
    void findParts();
    void addPart(std::span<const int> corners);
    void findHoles();
    Real_point pointWithin(const Part&) const;
    bool contains(const Part&, Real_point) const;
    Loop withHoles(int part) const;

    std::span<const Real_point3> places_;
    std::vector<int> order_, pointOf_;  // the corners sorted by their places; the number of each corner's place
    std::vector<Part> parts_;
    std::vector<Loop> loops_;
};

}  // namespace qv::patch
