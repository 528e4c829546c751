#include "plot_objects/common/depth_levels.h"

#include "axes/axis_render_data.h"

namespace qv::plot {

DepthLevels::DepthLevels(const AxisRenderData& data, bool reachesBehindCamera)
    : isUsed_(axesDataOf(data.axes).projection == PROJECTION_PERSPECTIVE &&
              (reachesBehindCamera || axes::isCameraNear(data))) {}

}  // namespace qv::plot
