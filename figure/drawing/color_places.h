// The plain colours of objects are fixed colours in their figure's colour table, as long as their axes has a peer.
#pragma once

#include "object_model/graphics_object.h"

void watchAxesFixedColors(GObject_tag* axes);
void releaseAxesFixedColors(GObject_tag* axes);
