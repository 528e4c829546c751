// What the rest of the library asks of user-interface objects.
#pragma once

#include "include/graphics_objects.h"
#include "include/internal/control_services.h"
#include "include/internal/menu_services.h"
#include "include/internal/ui_containers.h"

struct _WidgetRec;  // a toolkit widget

// Native controls, menus and the in-place editor of texts
inline void finishTextEdit(WinRec_tag*) {}
inline void runUiMenuFcnOption(WinRec_tag*, const char* /*option*/) {}

// Peers: the native widgets and the layout of controls, menus and tool bars
inline void set_text_editing(GObject_tag*, int) {}
inline int get_text_editing(GObject_tag*) { return 0; }

// Native controls and menus of a figure, or of none
inline void restoreControlsAfterModal(GObject_tag*) {}  // their Enable, once a modal window has gone
inline void moveControls(GObject_tag*) {}               // to where the new size of the window puts them
inline void changeControlCursors(GObject_tag*, int /*pointer*/) {}
inline void completeControls(GObject_tag*) {}  // their order, and the menu bar
inline void commitPendingEdit() {}             // of the control with typed, unconfirmed text
inline void moveControlFocus(GObject_tag*, _WidgetRec* /*from*/, bool /*following*/) {}
