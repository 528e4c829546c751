// Allocates a colour of an object among the fixed colours of its figure, or frees it. Both functions do nothing for a
// null colour, outside a figure with a colour table, and when there is nothing to change.
#pragma once

#include "object_model/graphics_object.h"

void allocateFixedColor(GObject_tag*, Color_tag*);
void deallocateFixedColor(GObject_tag*, Color_tag*);
