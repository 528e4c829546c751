// The colours of a window: its table, and the slots of fixed colours in it.
#pragma once

#include "platform/window/window_types.h"

int wm_InstallColortable(WinRec*, Colortable_tag*);  // gives the window its table (borrowed)
// Causes a repaint if the table's colormap changed since it was last painted with it: requests an expose, or, from
// inside an expose, makes the window's clip region the whole window.
void wm_InstallWindowColormap(WinRec*, Colortable_tag*);
void wm_InstallWindowDithermap(WinRec*, Colortable_tag*, bool);  // no effect on true colour
// Marks each colour as allocated, sets its pixel and gives it a table slot.
void wm_AllocateFixedColors(WinRec*, Color_tag* const*, int n, Colortable_tag*);
// The reverse; the table may be null
void wm_DeallocateFixedColors(WinRec*, Color_tag* const*, int n, Colortable_tag*);
void wm_ColormapIndex2ColorPtr(WinRec*, int row, Color_tag* out);  // row limited to the window's colormap
