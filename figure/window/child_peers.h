// The contents of a figure's window besides its drawing: the built-in menu bar and tool bar, and the peers of
// user-interface objects.
#pragma once

#include "figure/window/native_record.h"

// The built-in bars are objects made from "FigureMenuBar.fig" and "FigureToolBar.fig" on the path: builtin_bars.cpp
void setBuiltinMenuBar(GObject_tag* figure, bool show);
void setBuiltinToolBar(GObject_tag* figure, bool show);
bool figureWantsToolBar(GObject_tag* figure);
void updateBuiltinToolBar(GObject_tag* figure);

// Peers of an object and of all below it, parents first
void addChildSubtreePeers(QBInterface* child);
void removeChildSubtreePeers(QBInterface* child);
// The same as a figure's child listeners; data is not read
void renderFigureChild(QBInterface* child, void* data, void*, bool);
void unrenderFigureChild(QBInterface* child, void* data, void*, bool);
