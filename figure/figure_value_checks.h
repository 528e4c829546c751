// What figure properties accept, and how some of them read.
#pragma once

#include "object_model/property_record.h"

// Rows of red, green and blue from 0 to 1. An array that had to be converted is a new one.
dqArray_tag* checkColormapMatrix(dqArray_tag*);
PropertyRecord::SetCheck Colormap_set_check_fcn, CurrentAxes_set_check_fcn, CurrentCharacter_set_check_fcn,
    Template_set_check_fcn, PointerShapeCData_set_check_fcn, PointerShapeHotSpot_set_check_fcn, XDisplay_set_check_fcn,
    XVisual_set_check_fcn, Resize_set_check_fcn;
PropertyRecord::GetConvert Colormap_get_convert_fcn, CurrentAxes_get_convert_fcn, XVisual_get_convert_fcn;
PropertyRecord::PrintValues printXVisualValues;
dqArray_tag* XVisualSetInfo(GObject_tag*, PropertyRecord*);
