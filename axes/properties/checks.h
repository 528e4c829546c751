// What axes properties accept, with the errors for what they do not. New values belong to the caller.
#pragma once

#include "axes/axes_data.h"
#include "object_model/properties/record.h"

Real_point* View_array_to_value(dqArray_tag*);  // azimuth, elevation
double* transformOf(dqArray_tag*);              // sixteen numbers of a 4-by-4 matrix
ColorList* matrix_to_ColorList(dqArray_tag*);   // from rows of red, green and blue
LineStyleList* LineStyleOrder_array_to_value(
    dqArray_tag*);                            // null when an entry names neither a line style nor a marker
Real_point* aspectRatioPairOf(dqArray_tag*);  // null when refused; NaN stands for automatic
Real_point3* aspectRatioOf(dqArray_tag*, PropertyRecord*);

PropertyRecord::SetCheck CameraUpVector_set_check_fcn;
PropertyRecord::GetConvert CameraUpVector_get_convert_fcn;

// Manual keeps the present value, so that one has to be up to date.
PropertyRecord::SetCheck AutomaticMode_set_check_fcn;

// For older names of properties, which end in an s more than the present ones: defaults are those of the present name.
PropertyRecord::SetCheck RenamedProperty_set_check_fcn;
PropertyRecord::GetConvert RenamedProperty_get_convert_fcn;
