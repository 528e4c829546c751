// Decides what of an object has to be cut at depth levels before it goes into a render buffer.
#pragma once

#include <concepts>

#include "platform/geometry/depth_levels.h"

struct AxisRenderData;

namespace qv::plot {

class DepthCuts : public gui_objects::DepthLevels {
public:
    // Without perspective nothing is cut. What has one colour is cut only before `evenFrom`, from where on the buffer
    // interpolates depths rightly; so is the rest if the plot box is far away and the object ends before the camera.
    DepthCuts(const AxisRenderData&, bool reachesBehindCamera, double evenFrom, bool changes);

    bool areBetween(std::same_as<double> auto... depths) const {
        if (!isUsed_) return false;
        const auto [nearest, farthest] = std::minmax({depths...});
        if (nearest >= farthestCut_) return false;
        return nearest < gui_objects::nearestDepth ||
               std::min(indexOf(nearest), last_) != std::min(indexOf(farthest), last_);
    }
    int last() const { return last_; }

private:
    const bool isUsed_;
    const double farthestCut_;
    const int last_;
};

}  // namespace qv::plot
