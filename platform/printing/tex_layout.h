// Lines of text that may carry markup: measured, and laid out as pieces that the caller draws. See tex_markup.h for the
// markup.
//
// The first family of functions serves the small markup. The second serves full TeX, on a "DVI": the source of the
// text, which is only ever handed back to this library.
//
// Rotation is in degrees, counterclockwise on the screen. `reported` is a flag of the caller's. It is set after a
// warning about the text, so that the warning is not repeated with every redraw.
#pragma once

#include "platform/core/string_list.h"
#include "platform/window/text/fonts.h"

struct StringPackage_tag {  // one piece; a package is a linked list of them
    char* string;           // UTF-8; null: a rule
    int32_t x, y;           // window pixels: start of the baseline, of a rule its lower left corner; rotation applied
    dqFont* font;
    Color_tag* color;  // null: the text's colour
    StringPackage_tag* next;
    int32_t ruleWidth, ruleHeight;
    double depth;    // the anchor's
    double stretch;  // of the font, see uiGetStretchedFont
};
void destroyStringPackage(StringPackage_tag*);  // of either family; null ignored

// Relative to the anchor, without a margin. All zero for no text, like the corners below.
void GetLatexTextExtent(WinRec*, const NStrings*, bool markup, dqFont*, TextHorzAlign, TextVertAlign, bool* reported,
                        double rotation, zkrect*);
// Lower left, lower right, upper right, upper left, relative to the anchor.
void GetLatexTextRotatedBoundingRectangle(WinRec*, const NStrings*, bool markup, dqFont*, TextHorzAlign, TextVertAlign,
                                          bool* reported, double rotation, double margin, double xs[4], double ys[4]);
// Returns 1, or 0 and a null package for no text. Pieces are drawn from their left end and baseline, with the rotation
// of the text.
int CreateLatexStringPackageForDrawing(const NStrings*, bool markup, WinRec*, dqFont*, TextHorzAlign, TextVertAlign,
                                       bool* reported, double rotation, Real_point3 anchor, StringPackage_tag** out);

// From a cell array of strings; a new uint8 column. Warns of markup that cannot be read and is shown as it was written.
dqArray_tag* FullTex_GetDVI(const dqArray_tag* lines, bool warn);
void FullTex_GetTextExtent(const void* dvi, int length, WinRec*, dqFont*, TextHorzAlign, TextVertAlign, bool* reported,
                           double rotation, zkrect*);
void FullTex_GetTextRotatedBoundingRectangle(const void* dvi, int length, WinRec*, dqFont*, TextHorzAlign,
                                             TextVertAlign, bool* reported, double rotation, double margin,
                                             double xs[4], double ys[4]);
int FullTex_CreateStringPackageForDrawing(const void* dvi, int length, WinRec*, dqFont*, TextHorzAlign, TextVertAlign,
                                          bool* reported, double rotation, Real_point3 anchor, StringPackage_tag** out);

// Draws a package of either family into the window, whose foreground is the text's colour. The callbacks can draw it
// elsewhere; they are called with the piece's font and colour selected in the window. Null callbacks default to
// wm_DrawString and wm_PaintPoly.
using TexStringFn = void (*)(WinRec*, GObject_tag* text, void* context, const char* string, const Real_point3* position,
                             double rotation);
using TexRuleFn = void (*)(WinRec*, GObject_tag* text, void* context, const Polygon2* fourCorners);
void FullTex_DrawDVIStringPak(WinRec*, GObject_tag* text, void* context, StringPackage_tag*, double rotation,
                              TexStringFn, TexRuleFn);
