// The uicontainer: a rectangle of a figure that holds axes, controls, tables and further containers. Its record, and
// what its subclasses share with it. The exported geometry is declared in include/ui_objects.h.
#pragma once

#include "object_model/values/owned_values.h"
#include "ui/ui_object.h"

namespace qv {

struct Container : UIObject {
    ColorPtr backgroundColor;  // null: none
    UnitPos position = {{0, 0, 1, 1}, UNITS_NORMALIZED};
    CallbackPtr resizeFcn;
    zkrect pixelRect = {}, innerPixelRect = {};  // as last computed
    int innerRectGuard = 0;                      // above 0 while the inner rectangle is being computed
};
inline Container& containerOf(GObject_tag* object) { return *static_cast<Container*>(object); }

}  // namespace qv
