// The checks and setters of those properties of a control that do more than store a value.
#pragma once

#include "object_model/properties/record.h"

// Each returns a new value to store, or raises an error.
Real_point* checkSliderStep(dqArray_tag*);
dqArray_tag* checkUicontrolCData(dqArray_tag*);

PropertyRecord::RawSet uicontrolSetStyle, uicontrolSetString, uicontrolSetSliderStep, uicontrolSetListboxTop,
    uicontrolSetCData;

namespace qv::ui {

constexpr int largestImageSide = 32767;  // the window system counts pixels in 16 bits

// Invalidates the control if its values are no longer valid, so that the next validation removes its peer.
void recheckControl(GObject_tag*);

}  // namespace qv::ui
