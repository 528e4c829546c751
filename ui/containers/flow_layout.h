// The flow layout: children in one row or column, sharing its length equally as far as their limits allow.
#pragma once

#include <cmath>
#include <span>
#include <vector>

#include "platform/window/window_types.h"

namespace qv {

enum class FlowDirection { automatic, autoReverse, leftToRight, topDown, rightToLeft, bottomUp };

struct SizeLimits {  // in pixels; a value that is not finite means no limit
    double min = 2, max = INFINITY;
};
struct FlowLimits {
    SizeLimits width, height;
};

// Returns one rectangle for each child, relative to the area's top left corner. The first child is last in the flow.
std::vector<zkrect> flowLayout(int width, int height, FlowDirection, double margin, std::span<const FlowLimits>);

}  // namespace qv
