// The extent of an object's data, which its axes reads for automatic limits.
// Dimensions: 0 x, 1 y, 2 z, 3 colour, 4 alpha.
#pragma once

#include "object_model/graphics_object.h"

namespace qv::plot {

// Lowest and highest finite value; the lowest lies above the highest when there is none.
void updateLimits(GObject_tag*, int dimension, const double* values, int count);
void updateLimits(GObject_tag*, int dimension, dqArray_tag* values);  // numeric
void clearLimits(GObject_tag*, int dimension);                        // 0 to 0: without data

// After a change of the z limits: whether the object lies in the plane z = 0, or has no place in depth at all.
void updatePlanarity(GObject_tag*);

}  // namespace qv::plot
