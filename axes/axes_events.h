// The events that axes send through the object dictionary. An error in a listener propagates to the caller.
#pragma once

#include "object_model/graphics_object.h"

QBEventInfo* getAxisInvalidEventInfo();  // sent when the render data turn from valid to invalid
QBEventInfo* getAxisLabelEventInfo();    // sent when a text becomes a label or stops being one
QBClass* getAxisLabelEventDataClass();

enum AxisLabelAction { LABEL_ADDED = 0, LABEL_REMOVED = 1 };
void fire_axis_label_event(GObject_tag* axes, GObject_tag* text, int label, AxisLabelAction);  // text: null for none
