// The display manager of figures: it gives every figure its window, and recreates it when a change requires that.
// Reactions to single properties are in properties/handlers.cpp.
#pragma once

#include "figure/properties/position.h"
#include "figure/window/native_record.h"
#include "include/figures.h"

void attachFigureWindow(QBInterface* figure);       // when it becomes a child of the root
WinRec* figureRecreateWindow(GObject_tag* figure);  // null when the figure was deleted meanwhile

// Called in this order when a figure is destroyed
void destroyFigureWindow(GObject_tag* figure);
void destroyFigureNativeRecord(GObject_tag* figure);

void applyFigureWindowRect(GObject_tag* figure, FigureRect, const zkrect& screenPixels);  // moves the window
void buildFigureCustomPointer(GObject_tag* figure);  // once for each change of its shape

void figureUpdateListener(double);  // does the work that figures have deferred until the commit
