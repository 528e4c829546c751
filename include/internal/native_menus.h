// Functions of the Motif menus that figures call. Without a display nothing happens.
#pragma once

#include "include/menus.h"

struct WinRec_tag;
struct ZjrXWindow;

// Shows and hides the widgets of the menus below a figure or menu, and a figure's menu bar with them.
void update_menu_children(GObject_tag* parent);
void completeMenus(GObject_tag* figure);  // the same, then creates the default menus if they are on
void set_menu_sensitive(GObject_tag* menu, bool on);
void restoreMenusAfterModal(GObject_tag* figure);
void changeMenuBarCursor(GObject_tag* figure, int pointer);

// File, Window and Help
void setDefaultFigureMenuBar(WinRec_tag*, bool on);  // completeMenus creates them later
void createDefaultFigureMenuBar(ZjrXWindow*);
