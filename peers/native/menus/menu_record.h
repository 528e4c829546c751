// The record of a menu's widgets, for the sources that work on them. Includes X and Motif.
#pragma once

#include "peers/native/menus/menu_widgets.h"
#include "ui/menus/uimenu.h"

#include "peers/native/menus/menu_toolkit.h"
#include "platform/window/x11/widget_handle.h"

struct MenuWsd {
    WidgetHandle item;
    WidgetHandle separator;  // right before the item; none in the menu bar
    WidgetHandle submenu;    // none without children
    bool submenuAttached = false;
    bool managed = false;
    qv::native::HeldColors colors;
    qv::native::WidgetArguments* pending = nullptr;  // while the item is being made
};

namespace qv::native {

inline bool isShownMenu(GObject_tag* menu) { return menu->visible && !ui::menuOf(menu).requireJavaFigures; }

// menu_activation.cpp. While a menu of a figure runs its Callback, the widgets that called it must not be rebuilt.
// Returns true when the rebuild was deferred until the Callback returns.
bool deferRebuild(GObject_tag* menu);

}  // namespace qv::native

// The widget callbacks of plain items, and of items with a submenu
void menu_value_changed(Widget, GObject_tag* menu, XEvent*);
void menu_cascading(Widget, GObject_tag* menu, XEvent*);
