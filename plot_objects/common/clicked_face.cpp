#include "plot_objects/common/clicked_face.h"

#include <cmath>

#include "include/property_values.h"
#include "plot_objects/common/plot_class.h"

namespace qv::plot {

void ClickedFace::add(PixelPoints outline) {
    if (isClicked(click_, tolerance_, outline)) add(depthOf(outline));
}

double ClickedFace::depthOf(PixelPoints outline) const {
    // Under perspective, a plane is flat on the screen only in the inverse of its depths.
    const auto level = [this](double depth) { return projection_ == PROJECTION_PERSPECTIVE ? -1 / depth : depth; };
    const auto size = static_cast<double>(outline.size());
    Real_point3 middle = {}, normal = {};
    double nearest = INFINITY, farthest = -INFINITY, length = 0;
    for (size_t i = 0; i < outline.size(); ++i) {
        const Real_point3 &p = outline[i], &next = outline[i + 1 < outline.size() ? i + 1 : 0];
        const double z = level(p.z), nextZ = level(next.z);
        normal.x += (p.y - next.y) * (z + nextZ);
        normal.y += (z - nextZ) * (p.x + next.x);
        normal.z += (p.x - next.x) * (p.y + next.y);
        middle = {middle.x + p.x / size, middle.y + p.y / size, middle.z + z / size};
        nearest = std::min(nearest, z), farthest = std::max(farthest, z);
        length += std::hypot(next.x - p.x, next.y - p.y);
    }
    constexpr double thinnest = 1e-3;  // pixels
    double z = nearest;
    if (std::fabs(normal.z) > thinnest * length)
        z = middle.z - (normal.x * (click_.x - middle.x) + normal.y * (click_.y - middle.y)) / normal.z;
    return level(std::clamp(z, nearest, farthest));
}

}  // namespace qv::plot
