// What the rest of the library asks of user-interface objects.
#pragma once

#include "include/graphics_objects.h"
#include "include/internal/control_services.h"
#include "include/internal/menu_services.h"
#include "include/internal/ui_containers.h"

// Native controls, menus and the in-place editor of texts
inline void finishTextEdit(WinRec_tag*) {}
inline void runUiMenuFcnOption(WinRec_tag*, const char* /*option*/) {}

// Peers: the native widgets and the layout of controls, menus and tool bars
inline void set_text_editing(GObject_tag*, int) {}
inline int get_text_editing(GObject_tag*) { return 0; }
