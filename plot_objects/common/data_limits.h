// The extent of an object's data, which its axes reads for automatic limits.
#pragma once

#include "object_model/graphics_object.h"

namespace qv::plot {

enum LimitDimension { xLimits, yLimits, zLimits, colorLimits, alphaLimits };

// Lowest and highest finite value; the lowest lies above the highest when there is none.
void updateLimits(GObject_tag*, int dimension, const double* values, int count);
void updateLimits(GObject_tag*, int dimension, dqArray_tag* values);  // numeric
void clearLimits(GObject_tag*, int dimension);                        // 0 to 0: without data
void updateColorLimits(GObject_tag*, dqArray_tag* colors);            // 0 to 1 if the object has true colours

// After a change of the z limits: whether the object lies in the plane z = 0, or has no place in depth at all.
void updatePlanarity(GObject_tag*);

}  // namespace qv::plot
