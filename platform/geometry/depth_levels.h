// Cuts what passes close by the camera into pieces.
//
// Colours and textures are interpolated evenly over the screen, and so are the depths right before the camera. Under
// perspective that is nearly right within a piece whose far end is not much farther away than its near end. In one
// piece, a pattern on a floor below the camera could not be recognised. Everything is cut at the same levels, so that
// neighbours keep common corners.
#pragma once

#include <algorithm>
#include <climits>
#include <cstdint>
#include <vector>

#include "platform/geometry/near_plane.h"

namespace gui_objects {

struct DepthLevels {
    // Both call draw for each piece in front of the camera. depthOf(vertex) and between(from, to, depth) are the
    // caller's. Nothing is cut beyond `lastLevel`.
    template <class Vertex, class DepthOf, class Between, class Draw>
    static void cutFace(std::vector<Vertex> rest, DepthOf depthOf, Between between, Draw draw,
                        int lastLevel = INT_MAX) {
        double farthest = 0;
        for (const Vertex& v : rest) farthest = std::max(farthest, depthOf(v));
        for (int level = std::min(indexOf(farthest), lastLevel); level >= 0 && rest.size() > 2; --level) {
            const double depth = all()[level];
            const auto crossing = [&](const Vertex& from, const Vertex& to) { return between(from, to, depth); };
            draw(cornersOnSide(
                rest, true, [&](const Vertex& v) { return depthOf(v) >= depth; }, crossing));
            rest = cornersOnSide(
                rest, true, [&](const Vertex& v) { return depthOf(v) <= depth; }, crossing);
        }
    }
    template <class Vertex, class DepthOf, class Between, class Draw>
    static void cutLine(const Vertex& from, const Vertex& to, DepthOf depthOf, Between between, Draw draw,
                        int lastLevel = INT_MAX) {
        const double start = depthOf(from), end = depthOf(to);
        const int first = std::min(indexOf(start), lastLevel), last = std::min(indexOf(end), lastLevel);
        Vertex previous = from;
        bool isInFront = first >= 0;
        const auto passLevel = [&](int level) {
            const Vertex next = between(from, to, all()[level]);
            if (isInFront) draw(previous, next);
            previous = next;
            isInFront = level > 0 || start < end;
        };
        for (int level = first; level > last; --level) passLevel(level);
        for (int level = first + 1; level <= last; ++level) passLevel(level);
        if (isInFront) draw(previous, to);
    }
    template <class Draw>
    static void cutLine(const Real_point3& from, const Real_point3& to, Draw draw, int lastLevel = INT_MAX) {
        cutLine(
            from, to, [](const Real_point3& p) { return p.z; },
            [](const Real_point3& a, const Real_point3& b, double depth) { return DepthCrossing(a, b, depth).at; },
            draw, lastLevel);
    }

    static double before(double depth) { return all()[std::max(indexOf(depth), 0)]; }  // the level in front of it
    static int indexOf(double depth) {  // of that level; -1 behind the camera
        return static_cast<int>(std::ranges::upper_bound(all(), depth) - all().begin()) - 1;
    }

private:
    static const std::vector<double>& all() {  // the first is the camera's near plane
        static const std::vector<double> levels = [] {
            std::vector<double> made;
            constexpr double step = 1.15;  // depths are then right to about half a percent
            for (double depth = nearestDepth; depth < UINT32_MAX; depth *= step) made.push_back(depth);
            return made;
        }();
        return levels;
    }
};

}  // namespace gui_objects
