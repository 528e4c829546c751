// The hit tests of patches and surfaces: how near the viewer a click meets one of their faces.
#pragma once

#include <optional>

#include "plot_objects/common/pixel_points.h"

namespace qv::plot {

class ClickedFace {
public:
    // Clicks beside an outline count up to the tolerance, in pixels. `projection` is an AxesProjection.
    ClickedFace(Spoint2 click, double tolerance, int projection)
        : click_(click), tolerance_(tolerance), projection_(projection) {}

    // The corners may lie anywhere. A face without an area on the screen is met at its nearest corner.
    void add(PixelPoints outline);
    void add(double depth) { depth_ = std::min(depth, depth_.value_or(depth)); }

    std::optional<double> depth() const { return depth_; }  // of the nearest face; none: the click met none

private:
    double depthOf(PixelPoints outline) const;

    const Spoint2 click_;
    const double tolerance_;
    const int projection_;
    std::optional<double> depth_;
};

}  // namespace qv::plot
