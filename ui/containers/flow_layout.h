// The flow layout: children in one row or column, sharing its length equally as far as their limits allow.
#pragma once

#include <cmath>
#include <span>
#include <vector>

#include "platform/window/window_types.h"

namespace qv {

enum class FlowDirection { automatic, autoReverse, leftToRight, topDown, rightToLeft, bottomUp };

struct SizeLimits {  // pixels; what is not finite is no limit
    double min = 2, max = INFINITY;
};
struct FlowLimits {
    SizeLimits width, height;
};

// One rectangle for each child, from the top left corner of the area. The first child lies where the flow ends.
std::vector<zkrect> flowLayout(int width, int height, FlowDirection, double margin, std::span<const FlowLimits>);

}  // namespace qv
