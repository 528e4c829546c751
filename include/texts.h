// Text objects: their font, place and layout. No function checks the class of its argument.
#pragma once

#include "include/export.h"
#include "platform/window/window_types.h"

class dqFont;
struct GObject_tag;
struct StringPackage_tag;

QV_EXPORT dqFont* get_text_font(GObject_tag* text);                 // borrowed
QV_EXPORT void text_to_pixel(GObject_tag* text, double anchor[3]);  // window pixels and depth; needs an axes

// The string measured and laid out as its Interpreter says. Offsets are from the anchor, in pixels.
QV_EXPORT void LatexGetTextExtent(GObject_tag* text, zkrect*);
QV_EXPORT void LatexGetTextRotatedBoundingRectangle(GObject_tag* text, double xs[4], double ys[4], int margin);
// The caller frees the package with destroyStringPackage.
QV_EXPORT int PrepareLatexStringForDrawing(GObject_tag* text, Real_point3 anchor, StringPackage_tag** out);
