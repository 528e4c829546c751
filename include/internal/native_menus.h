// What figures ask of the Motif menus in their windows. Without a display nothing happens.
#pragma once

#include "include/menus.h"

struct WinRec_tag;
struct ZjrXWindow;

// Shows and hides the widgets of the menus below a figure or menu, and a figure's menu bar with them.
void update_menu_children(GObject_tag* parent);
void completeMenus(GObject_tag* figure);  // the same, and then the default menus if the window wants them
void set_menu_sensitive(GObject_tag* menu, bool on);
void restoreMenusAfterModal(GObject_tag* figure);
void changeMenuBarCursor(GObject_tag* figure, int pointer);

// File, Window and Help
void setDefaultFigureMenuBar(WinRec_tag*, bool on);  // they come when the window's updates are completed
void createDefaultFigureMenuBar(ZjrXWindow*);
