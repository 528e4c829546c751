// What figures ask of their menus and tool bars.
#pragma once

#include "include/menus.h"

bool menuHasPeer(GObject_tag* menu);  // one that answers the menu's accelerator itself
void createMenuPeers(GObject_tag* figure);
void uicontextmenuShowAt(GObject_tag* contextMenu, int x, int y);  // screen pixels
void updateToolBarPeers(GObject_tag* figure);
