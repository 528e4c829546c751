// The Motif widgets of menus. An entry of the menu bar is a cascade button, a menu with children owns a pulldown, and
// any other item is a toggle button, so that Checked can show. Every function does nothing for a menu without widgets,
// unless it makes them.
#pragma once

#include "include/menus.h"

struct WinRec_tag;
struct ZjrXWindow;

void freeMenuWsd(MenuWsd*);            // and destroys its widgets
bool takesMenuWsd(GObject_tag* menu);  // it has a native display manager

// menu_widgets.cpp. The widgets are unmanaged until update_menu_children runs.
void create_menu_widgets(GObject_tag* menu, GObject_tag* parent);
void remove_menu_widgets(GObject_tag* menu);  // a parent that loses its last child becomes a plain item
void hideMenusBelow(const MenuWsd&);
// Makes the widgets anew if the menu has become a submenu or a plain item. `leaving` does not count as its child.
void rebuild_menu(GObject_tag* menu, GObject_tag* leaving = nullptr);

// menu_setters.cpp
void set_menu_label(GObject_tag* menu, const char* label);
void set_menu_accelerator(GObject_tag* menu, char key);
void set_menu_checked(GObject_tag* menu, bool on);
void set_menu_separator(GObject_tag* menu, bool on);
void set_menu_shown(GObject_tag* menu, bool shown);
void set_menu_colors(GObject_tag* menu);
bool hasWorkingAccelerator(GObject_tag* menu);  // one that the toolkit handles

void set_menu_sensitive(GObject_tag* menu, bool on);

// menu_bar.cpp
// Shows and hides the widgets of the menus below a figure or menu, and a figure's menu bar with them.
void update_menu_children(GObject_tag* parent);
void completeMenus(GObject_tag* figure);  // the same, then creates the default menus if they are on
void restoreMenusAfterModal(GObject_tag* figure);
void changeMenuBarCursor(GObject_tag* figure, int pointer);
void hide_figure_menubar(WinRec_tag*);

void createDefaultFigureMenuBar(ZjrXWindow*);  // default_menu_bar.cpp: File, Window and Help

// context_popup.cpp. Returns when the popup has gone; x and y are screen pixels.
void show_context_menu(GObject_tag* contextMenu, int x, int y);
