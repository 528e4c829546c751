// Cuts off what lies so far outside the window that a float has no room for parts of a pixel. Faces that pass close by
// the camera reach there.
#pragma once

#include <array>
#include <span>
#include <vector>

#include "include/render_records.h"

namespace qv::opengl {

// A corner of a triangle or an end of a line
struct Corner {
    TriVertex at;
    std::array<float, 3> color;
    std::array<float, 6> light;
    float alpha;
};

bool areDrawable(std::span<const Corner>);  // as they are
std::vector<Corner> clippedPolygon(std::vector<Corner>);
bool clipLine(Corner& from, Corner& to);  // returns false if nothing is left

template <size_t count>
std::array<float, count> between(const std::array<float, count>& a, const std::array<float, count>& b, double t) {
    std::array<float, count> mixed;
    for (size_t i = 0; i < count; ++i) mixed[i] = a[i] + (b[i] - a[i]) * static_cast<float>(t);
    return mixed;
}

}  // namespace qv::opengl
