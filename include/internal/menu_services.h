// Functions of menus and tool bars that figures call.
#pragma once

#include "include/menus.h"
#include "platform/window/window_types.h"

bool menuHasPeer(GObject_tag* menu);  // true if a peer handles the menu's accelerator itself
void createMenuPeers(GObject_tag* figure);
void uicontextmenuShowAt(GObject_tag* contextMenu, int x, int y);  // screen pixels
void updateToolBarPeers(GObject_tag* figure);

// File, Window and Help of a Java frame on a display. For other windows these do nothing.
void updateDefaultFrameMenus(GObject_tag* figure);                    // depending on MenuBar and WindowStyle
bool runDefaultFrameAccelerator(GObject_tag* figure, int character);  // false if no item has it
void runFrameMenuCommand(WinRec*, const char* option);                // a known option of uimenufcn

// Runs a command of uimenufcn in a window; prints the list of them for an unknown, empty or null option.
void runUiMenuFcnOption(WinRec*, const char* option);
