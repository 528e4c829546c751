// Plain colours of objects have places of their own in their figure's colour table, as long as their axes has a peer.
#pragma once

#include "object_model/graphics_object.h"

void watchAxesFixedColors(GObject_tag* axes);
void releaseAxesFixedColors(GObject_tag* axes);
