// Text objects: their font, place and layout. Only the functions for editors check the class of their argument.
#pragma once

#include "include/export.h"
#include "platform/window/window_types.h"

class dqFont;
struct Color_tag;
struct DeviceFont;
struct GObject_tag;
struct StringPackage_tag;

QV_EXPORT dqFont* get_text_font(GObject_tag* text);                 // borrowed
QV_EXPORT void text_to_pixel(GObject_tag* text, double anchor[3]);  // window pixels and depth; needs an axes

// The string measured and laid out as its Interpreter says. Offsets are from the anchor, in pixels.
QV_EXPORT void LatexGetTextExtent(GObject_tag* text, zkrect*);
QV_EXPORT void LatexGetTextRotatedBoundingRectangle(GObject_tag* text, double xs[4], double ys[4], int margin);
// The caller frees the package with destroyStringPackage.
QV_EXPORT int PrepareLatexStringForDrawing(GObject_tag* text, Real_point3 anchor, StringPackage_tag** out);

// For editors that edit a text in place. All three raise an error for an object that is not a text.
struct TextEditInfo {  // all zero when a listener deleted the text while it was measured
    WinRec* window;
    char* string;  // the lines joined by newlines; the caller frees it with utFree. The other pointers are borrowed
    DeviceFont* font;
    const Color_tag *foreground, *background;
    int horizontalAlignment, verticalAlignment;
    zkrect bounds;  // of the string, in window pixels
};
QV_EXPORT void GetObjectTextInfo(GObject_tag* text, TextEditInfo*);
// The window pixels that a string would take at the text's anchor, without markup. Writes nothing without a window.
QV_EXPORT void GetObjectTextBounds(GObject_tag* text, const char* string, zkrect*);
QV_EXPORT void UpdateObjectText(GObject_tag* text, const char* string);  // ends the edit; null keeps the String
