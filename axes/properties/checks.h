// The set-checks and conversions of axes properties, with their errors. The caller owns the returned values.
#pragma once

#include "axes/axes_data.h"
#include "object_model/properties/record.h"

Real_point* View_array_to_value(dqArray_tag*);  // azimuth, elevation
double* transformOf(dqArray_tag*);              // sixteen numbers of a 4-by-4 matrix
ColorList* matrix_to_ColorList(dqArray_tag*);   // from rows of red, green and blue
// Returns null if an entry names neither a line style nor a marker.
LineStyleList* LineStyleOrder_array_to_value(dqArray_tag*);
Real_point* aspectRatioPairOf(dqArray_tag*);  // null when refused; NaN means automatic
Real_point3* aspectRatioOf(dqArray_tag*, PropertyRecord*);

PropertyRecord::SetCheck CameraUpVector_set_check_fcn;
PropertyRecord::GetConvert CameraUpVector_get_convert_fcn;

// Runs the update pass before a Mode turns to manual, which freezes the present value.
PropertyRecord::SetCheck AutomaticMode_set_check_fcn;

// For the obsolete plural names, such as XTickLabels. They share their defaults with the present names.
PropertyRecord::SetCheck RenamedProperty_set_check_fcn;
PropertyRecord::GetConvert RenamedProperty_get_convert_fcn;
