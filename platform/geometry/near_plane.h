// The plane right in front of the camera, at which everything is cut under perspective.
//
// Depths are in proportion to the distance from the camera there, and places on the screen were divided by it. So a
// point behind the camera has a negative depth and a mirrored place, and no straight line of the screen leads to it.
#pragma once

#include <vector>

#include "platform/window/drawing/clip_corners.h"

namespace gui_objects {

constexpr double nearestDepth = 5;  // depths are so fine that nothing between this and the camera can be seen

inline bool isBehindCamera(const Real_point3& p) { return p.z < nearestDepth; }

// Where the line between a point nearer than some depth and one farther away reaches that depth; `part` of the way from
// the first point to the second.
struct DepthCrossing {
    Real_point3 at;
    double part;

    DepthCrossing(const Real_point3& from, const Real_point3& to, double depth = nearestDepth) {
        // Computed from the same end in both directions, so that neighbours have the same corner.
        const bool rises = from.z < to.z;
        const Real_point3 &low = rises ? from : to, &high = rises ? to : from;
        const double t = (depth - low.z) / (high.z - low.z);
        const auto across = [&](double a, double b) { return (a * low.z + (b * high.z - a * low.z) * t) / depth; };
        at = {across(low.x, high.x), across(low.y, high.y), depth};
        part = rises ? t : 1 - t;
    }
};

// Returns the part of a closed outline that lies in front of the camera.
inline std::vector<Real_point3> partInFront(const std::vector<Real_point3>& outline) {
    return cornersOnSide(
        outline, true, [](const Real_point3& p) { return !isBehindCamera(p); },
        [](const Real_point3& from, const Real_point3& to) { return DepthCrossing(from, to).at; });
}

}  // namespace gui_objects
