// Where a figure is on the screen and on the paper. Pixel rectangles are relative to the container: the screen.
#pragma once

#include "figure/figure_data.h"
#include "include/figures.h"

// Each result is valid until the same function is called again.
const zkrect* figurePaperRectPixels(GObject_tag* figure);  // (0, 0, w, h)
// With flush, a pending resize is applied first; null if that deleted the figure.
const zkrect* figurePixelPosition(GObject_tag* figure, bool flush);

WinRec* figureOrRootWindow(GObject_tag* figure);  // to measure with, also while the figure has no window
void figureSetCurrentPointFromPixel(GObject_tag* figure, Point windowPoint);
// These take over rectangles that the window reports, without moving it.
void figureWindowResized(WinRec*, const zkrect* window, const zkrect* outer, const zkrect* drawable, bool sizeChanged);
enum class FigureRect { inner = ACTIVE_POSITION, outer = ACTIVE_OUTER_POSITION };
void storeFigureRect(GObject_tag* figure, FigureRect, const zkrect& pixels);  // without events
void setFigurePositionFromPixels(GObject_tag* figure, const zkrect* reference, const zkrect* pixels, FigureRect);
void keepNewFigureOnMonitors(GObject_tag*);  // unless its Position was set; runs listeners
void recomputeAxesBelow(GObject_tag*);       // they are laid out again at their next draw
