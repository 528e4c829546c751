// Menus, context menus and the menus of split tools, as their peers see them. No function checks the class of its
// argument. Returned texts are borrowed. The functions that end in "Activated" run callbacks, whose errors are reported
// and not raised.
#pragma once

#include "include/export.h"

struct GObject_tag;
struct MenuWsd;

QV_EXPORT const char* get_menu_label(GObject_tag* menu);       // as shown, without its marks; null for none
QV_EXPORT const char* get_real_menu_label(GObject_tag* menu);  // as set
QV_EXPORT int get_menu_mnemonic(GObject_tag* menu);            // a signed character; a blank for none
QV_EXPORT GObject_tag* get_next_menu(GObject_tag* menu);       // in display order; null after the last

// The user has chosen the menu. Returns 0 for a disabled one, else 1.
QV_EXPORT int goMenuActivated(GObject_tag* menu);
// Stores Visible, and notifies neither listeners nor the peer.
QV_EXPORT void goContextMenuActivated(GObject_tag* contextMenu, int visible);
QV_EXPORT void goSplittoolMenuActivated(GObject_tag* tool);
QV_EXPORT void goTogglesplittoolMenuActivated(GObject_tag* tool);

// The Motif widgets of a menu; null while it has none. The menu's display manager owns the record, and frees the one
// that is replaced.
QV_EXPORT MenuWsd* get_menu_wsd(GObject_tag* menu);
QV_EXPORT void set_menu_wsd(GObject_tag* menu, MenuWsd*);
