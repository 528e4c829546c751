// Decides what of an object has to be cut at depth levels before it goes into a render buffer.
#pragma once

#include "platform/geometry/depth_levels.h"

struct AxisRenderData;

namespace qv::plot {

class DepthLevels : public gui_objects::DepthLevels {
public:
    // Without perspective nothing is cut; nor is it if the plot box is far away, unless the object itself reaches
    // behind the camera.
    DepthLevels(const AxisRenderData&, bool reachesBehindCamera);

    bool areBetween(double nearest, double farthest) const {
        return isUsed_ && (nearest < gui_objects::nearestDepth || indexOf(nearest) != indexOf(farthest));
    }

private:
    const bool isUsed_;
};

}  // namespace qv::plot
