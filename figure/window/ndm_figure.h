// The display manager of figures: it gives every figure its window, and makes it anew when a change asks for that.
// Reactions to single properties are in properties/handlers.cpp.
#pragma once

#include "figure/properties/position.h"
#include "figure/window/native_record.h"
#include "include/figures.h"

void attachFigureWindow(QBInterface* figure);       // a figure came under the root
WinRec* figureRecreateWindow(GObject_tag* figure);  // null when the figure was deleted meanwhile

// The last steps of a figure, in this order
void destroyFigureWindow(GObject_tag* figure);
void destroyFigureNativeRecord(GObject_tag* figure);

void applyFigureWindowRect(GObject_tag* figure, FigureRect, const zkrect& screenPixels);  // moves the window
void buildFigureCustomPointer(GObject_tag* figure);  // once for each change of its shape

void figureUpdateListener(double);  // works off what figures have put aside for the next commit
