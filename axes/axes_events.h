// The events that axes send through the object dictionary. An error of a listener goes on to whoever caused the event.
#pragma once

#include "object_model/graphics_object.h"

QBEventInfo* getAxisInvalidEventInfo();  // the axes has to be computed anew: once, until it was
QBEventInfo* getAxisLabelEventInfo();    // a text became one of its labels, or is one no longer
QBClass* getAxisLabelEventDataClass();

enum AxisLabelAction { LABEL_ADDED = 0, LABEL_REMOVED = 1 };
void fire_axis_label_event(GObject_tag* axes, GObject_tag* text, int label, AxisLabelAction);  // text: null for none
