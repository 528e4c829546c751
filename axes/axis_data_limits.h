// The limits of an axes that follow from its children, and from the limits that the user gave.
#pragma once

#include "axes/axis_render_data.h"

// Fills the data limits of the axes and the render limits.
void computeAxisDataLimits(AxisRenderData&);
