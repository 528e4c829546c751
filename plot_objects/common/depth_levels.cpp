#include "plot_objects/common/depth_levels.h"

#include "axes/axis_render_data.h"

namespace qv::plot {

DepthLevels::DepthLevels(const AxisRenderData& data, bool reachesBehindCamera, double farthestCut)
    : isUsed_(axesDataOf(data.axes).projection == PROJECTION_PERSPECTIVE &&
              (reachesBehindCamera || axes::isCameraNear(data))),
      last_(indexOf(farthestCut)) {}

}  // namespace qv::plot
