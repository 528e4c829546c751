// Functions of controls that figures call.
#pragma once

#include "include/graphics_objects.h"

// The window pixels that a control or table covers. Returns false for one outside a window.
bool getUicontrolDrawnPixelRect(GObject_tag*, zkrect*);
void refreshControlColors(GObject_tag* figure);  // after a change of the palette, also for those in its containers
