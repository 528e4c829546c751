// Computes the limits of an axes from the data of its children and from its manual limits.
#pragma once

#include "axes/axis_render_data.h"

// Fills the data limits of the axes and the render limits.
void computeAxisDataLimits(AxisRenderData&);
