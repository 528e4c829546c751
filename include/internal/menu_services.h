// Functions of menus and tool bars that figures call.
#pragma once

#include "include/internal/hook.h"
#include "include/menus.h"
#include "platform/window/window_types.h"

bool menuHasPeer(GObject_tag* menu);  // true if a peer handles the menu's accelerator itself
void createMenuPeers(GObject_tag* figure);
void uicontextmenuShowAt(GObject_tag* contextMenu, int x, int y);  // screen pixels
void updateToolBarPeers(GObject_tag* figure);

// File, Window and Help of a native figure, which are made later. For a Java frame this does nothing.
inline constinit qv::Hook<void(WinRec*, bool on)> setDefaultFigureMenuBar;
// The same menus of a Java frame on a display. For other windows these do nothing.
inline constinit qv::Hook<void(GObject_tag* figure)> updateDefaultFrameMenus;  // depending on MenuBar and WindowStyle
// Returns false if no item has the accelerator.
inline constinit qv::Hook<bool(GObject_tag* figure, int character)> runDefaultFrameAccelerator;

// Runs a command of uimenufcn in a window; prints the list of them for an unknown, empty or null option.
inline constinit qv::Hook<void(WinRec*, const char* option)> runUiMenuFcnOption;
