// The extent of an object's data, which its axes reads for automatic limits.
#pragma once

#include "object_model/graphics_object.h"

namespace qv::plot {

enum DataDimension { xDimension, yDimension, zDimension, colorDimension, alphaDimension };

// These store the lowest and highest finite value. If there is none, the low limit is greater than the high one.
void updateLimits(GObject_tag*, int dimension, const double* values, int count);
void updateLimits(GObject_tag*, int dimension, dqArray_tag* values);  // numeric
void clearLimits(GObject_tag*, int dimension);                        // sets both limits to 0
void updateColorLimits(GObject_tag*, dqArray_tag* colors);            // 0 to 1 if the object has true colours

// Call it after a change of the z limits. The object is planar if every z is 0 or none is finite.
void updatePlanarity(GObject_tag*);

}  // namespace qv::plot
