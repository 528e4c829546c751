// Gives one colour of an object a place among the fixed colours of its figure, or takes it away. Both do nothing for a
// null colour, outside a figure with a colour table, and when there is nothing to change.
#pragma once

#include "object_model/graphics_object.h"

void allocateFixedColor(GObject_tag*, Color_tag*);
void deallocateFixedColor(GObject_tag*, Color_tag*);
