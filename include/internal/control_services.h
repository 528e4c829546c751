// What figures ask of the controls in them. The functions that take a figure also reach the controls in its containers.
#pragma once

#include "include/graphics_objects.h"
#include "include/native_controls.h"

// The window pixels that a control or table covers. Returns false for one outside a window.
bool getUicontrolDrawnPixelRect(GObject_tag*, zkrect*);
void refreshControlColors(GObject_tag* figure);  // after a change of the palette

// The widgets of native controls. The figure may be null.
void restoreControlsAfterModal(GObject_tag* figure);  // their Enable, once a modal window has gone
void moveControls(GObject_tag* figure);               // to where the new size of the window puts them
void changeControlCursors(GObject_tag* figure, int pointer);
void moveControlFocus(_WidgetRec* from, bool following);  // to a sibling that follows or precedes it in Children
