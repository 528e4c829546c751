// Set-checks and get-conversions of figure properties. Those of colormaps that other folders use are declared in
// include/internal/figure_services.h.
#pragma once

#include "object_model/properties/record.h"

PropertyRecord::SetCheck Colormap_set_check_fcn, CurrentAxes_set_check_fcn, CurrentCharacter_set_check_fcn,
    Template_set_check_fcn, PointerShapeCData_set_check_fcn, PointerShapeHotSpot_set_check_fcn, XDisplay_set_check_fcn,
    XVisual_set_check_fcn, Resize_set_check_fcn;
PropertyRecord::GetConvert CurrentAxes_get_convert_fcn, XVisual_get_convert_fcn;
PropertyRecord::PrintValues printXVisualValues;
dqArray_tag* XVisualSetInfo(GObject_tag*, PropertyRecord*);
