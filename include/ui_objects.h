// Containers and the system's colours for controls. No function here raises an error.
#pragma once

#include "include/graphics_objects.h"
#include "include/value_types.h"

// Window pixels, y downwards; null for what is not a container. The rectangle is computed by every call and kept in
// the container until the next one. The inner one leaves out a panel's border and title.
QV_EXPORT const zkrect* getUiContainerPixelPosition(GObject_tag* container);
QV_EXPORT const zkrect* getUiContainerInnerPixelPosition(GObject_tag* container);
QV_EXPORT const zevraRect* getUiContainerPosition(GObject_tag* container);  // in its Units; borrowed
QV_EXPORT int getUiContainerUnits(GObject_tag* container);

// Return new colours, which the caller frees with destroy_ColorPtr.
QV_EXPORT Color_tag* DefaultUIControlFGColor();
QV_EXPORT Color_tag* DefaultUIControlBGColor();
