#include "plot_objects/common/depth_levels.h"

#include <algorithm>

#include "axes/axis_render_data.h"

namespace qv::plot {
DepthLevels::DepthLevels(const AxisRenderData& data, bool reachesBehindCamera)
    : isUsed_(axesDataOf(data.axes).projection == PROJECTION_PERSPECTIVE &&
              (reachesBehindCamera || axes::isCameraNear(data))) {}

const std::vector<double>& DepthLevels::all() {
    static const std::vector<double> levels = [] {
        std::vector<double> made;
        constexpr double step = 1.25;  // depths are then right to about one percent
        for (double depth = gui_objects::nearestDepth; depth < UINT32_MAX; depth *= step) made.push_back(depth);
        return made;
    }();
    return levels;
}

int DepthLevels::indexOf(double depth) {
    return static_cast<int>(std::ranges::upper_bound(all(), depth) - all().begin()) - 1;
}

}  // namespace qv::plot
