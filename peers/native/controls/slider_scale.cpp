#include "peers/native/controls/slider_scale.h"

#include <algorithm>
#include <cmath>

#include "platform/core/saturate.h"

namespace qv::native {
namespace {

constexpr double largestInteger = 2147483647.0;
constexpr double largestPage = 1e6;  // a thumb that fills its trough whatever the size
// Without it 0.3 in steps of 0.01 would lie just below its thirtieth step, and the next click would give 0.3099999995.
constexpr double roundingSlack = 1e-4;

}  // namespace

SliderScale::SliderScale(double min, double max, Real_point step) : min_(min), max_(max) {
    const double pageStep = std::min(step.y, largestPage);
    const double lineStep =
        std::max(step.x, (1 + pageStep) / (largestInteger - 2));  // keeps the increment at 1 or more
    const double linesInPage = pageStep / lineStep;
    lines_ = 1 / lineStep;
    increment_ = std::max(saturate<int>(largestInteger / (lines_ + linesInPage + 1)), 1);
    page_ = std::max(saturate<int>(linesInPage * increment_), 1);
    lastPosition_ = saturate<int>(lines_ * increment_);
}

int SliderScale::positionOf(double value) const {
    // Halves, because the range between two finite ends may be infinite.
    const double lines = (value / 2 - min_ / 2) / ((max_ / 2 - min_ / 2) / lines_);
    return std::clamp(saturate<int>(lines * increment_ + roundingSlack), 0, lastPosition_);
}

double SliderScale::valueAt(int position) const {
    if (position >= lastPosition_) return max_;
    double value = (max_ - min_) / lines_ * position / increment_ + min_;
    if (!std::isfinite(value)) value = std::lerp(min_, max_, double(position) / lastPosition_);
    return std::max(min_, std::min(value, max_));
}

}  // namespace qv::native
