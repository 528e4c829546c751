// Functions of controls that figures call. Those that take a figure also apply to the controls in its containers.
#pragma once

#include "include/graphics_objects.h"
#include "include/native_controls.h"

// The window pixels that a control or table covers. Returns false for one outside a window.
bool getUicontrolDrawnPixelRect(GObject_tag*, zkrect*);
void refreshControlColors(GObject_tag* figure);  // after a change of the palette

// The widgets of native controls. The figure may be null.
void restoreControlsAfterModal(GObject_tag* figure);  // applies Enable again after a modal window has closed
void moveControls(GObject_tag* figure);               // after the window was resized
void changeControlCursors(GObject_tag* figure, int pointer);
void moveControlFocus(_WidgetRec* from, bool following);  // to a sibling that follows or precedes it in Children
