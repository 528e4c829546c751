#include "plot_objects/common/depth_cuts.h"

#include <cmath>

#include "axes/axis_render_data.h"

namespace qv::plot {

DepthCuts::DepthCuts(const AxisRenderData& data, bool reachesBehindCamera, double evenFrom, bool changes)
    : isUsed_(axesDataOf(data.axes).projection == PROJECTION_PERSPECTIVE),
      farthestCut_(changes && (reachesBehindCamera || axes::isCameraNear(data)) ? INFINITY : evenFrom),
      last_(indexOf(farthestCut_)) {}

}  // namespace qv::plot
