// Drawing into a window: its drawing state, lines, shapes, markers, shaded polygons, images, bitmaps, capture
// and clip regions. A null window does nothing and returns 0; drawing functions return 1.
#pragma once

#include "platform/window/drawing/clip_region.h"
#include "platform/window/drawing/colors.h"
#include "platform/window/window_types.h"

// Drawing state. Setters copy what they keep.
void wm_SetFGColorPtr(WinRec*, const Color_tag*);
void wm_SetBGColorPtr(WinRec*, const Color_tag*);
Color_tag wm_GetFGColor(WinRec*);  // by value; black without a window
// Normal: a pixel takes the foreground. Background: everything is drawn in the colour behind. Xor: the first
// drawing over the colour behind shows the foreground, the second restores it. Pages treat xor as normal.
int wm_SetDrawMode(WinRec*, int mode, const Color_tag* behind);
int wm_GetDrawMode(WinRec*);
const Color_tag* wm_GetDrawModeColor(WinRec*);  // borrowed copy, null if never set
int wm_SetLineType(WinRec*, int);
// Lets the dashes of the following lines go on where others have ended: so many pixels of the pattern lie before their
// first point. Until the line type is set again.
void wm_SetDashStart(WinRec*, int64_t pixels);
bool wmi_IsRealLineType(int);  // draws something: all but "none"
int wm_SetLineWidth(WinRec*, double points);
int wm_SetLineJoin(WinRec*, int);
void wm_SetLineMarker(WinRec*, int kind);
void wm_SetMarkerSize(WinRec*, double points);
void wm_SetLineMarkerFillColor(WinRec*, const Color_tag*);   // null: no fill
void wm_SetLineMarkerFrameColor(WinRec*, const Color_tag*);  // null: no outline
void wm_SetLineMarkerFillColorIndex(WinRec*, double row);    // row of the window's colour table; -32768: none
void wm_SetLineMarkerFrameColorIndex(WinRec*, double row);
void ws_SetCurrentAxis(int);  // a plain counter, kept for targets that group objects
int ws_GetCurrentAxis();

// Lines and shapes
int wm_MoveTo(WinRec*, int x, int y);
int wm_LineTo(WinRec*, int x, int y);  // with line type "none" only the pen moves
int wm_Point(WinRec*, int x, int y);
int wm_PolyLine(WinRec*, const Polygon2*);               // open line through the points
int wm_PolyLineRP3(WinRec*, const Real_point3*, int n);  // same from doubles, truncated; z ignored
int wm_DrawPoly(WinRec*, const Polygon2*);               // closed outline
// Even-odd fill in the foreground; with values as wm_FillInterpPoly.
int wm_PaintPoly(WinRec*, const Polygon2*, const double* values = nullptr, Colortable_tag* = nullptr);
int wm_FrameRect(WinRec*, const zkrect*);
int wm_PaintRect(WinRec*, const zkrect*);
int wm_EraseRect(WinRec*, const zkrect*);  // fills with the background colour, ignoring the draw mode
int wm_FrameOval(WinRec*, const zkrect*);
int wm_PaintOval(WinRec*, const zkrect*);
// The corners' width and height are the full size of their ellipse.
int wm_FrameRoundRect(WinRec*, const zkrect*, int cornerWidth, int cornerHeight);
int wm_PaintRoundRect(WinRec*, const zkrect*, int cornerWidth, int cornerHeight);
int wm_DrawMarker(WinRec*, int x, int y);
int wm_DrawMarkers(WinRec*, const Real_point3*, int n);

// Shaded polygons. One table row (from 0) per vertex, interpolated, truncated, limited to the table.
int wm_FillInterpPoly(WinRec*, const Polygon2*, const double* values, Colortable_tag*);
int wm_DrawInterpPoly(WinRec*, const Polygon2*, const double* values, Colortable_tag*);
// uv: three pairs (column, row) in texels; texel (r, c) is data[r * cols + c], a table row.
int wm_WarpTriangle(WinRec*, const Polygon2*, Colortable_tag*, unsigned rows, unsigned cols, const double* uv,
                    const int32_t* data);

// Images: element (r, c) of M-by-N data is at r + M * c; true colour has three such planes. Indexed doubles
// are table rows from 1, integers from 0; a value off the table is limited to it, NaN and -32768 leave the
// pixel. The destination runs from corner 0 to corner 2, right and bottom exclusive; source is the visible
// part in cells. fx 0 puts the lowest column on the left; fy 0 the lowest row at the bottom, fy 1 at the top.
int wm_WarpImage(WinRec*, const Spoint2 corners[4], int M, int N, const void* data, int type, int fx, int fy,
                 Colortable_tag*, const Real_rect* source);
int wm_WarpImageTrueColor(WinRec*, const Spoint2 corners[4], const Real_rect* source, Colortable_tag*, const void* data,
                          int type, int M, int N, int fx, int fy);
// Writes such an image as 0x00RRGGBB pixels. Stride in pixels; bytesPerPixel must be 4.
void ExtractSubMatrixAndInterpolateIntoPixmap(WinRec*, void* firstPixel, int bytesPerPixel, int stride, int w, int h,
                                              const void* data, int type, int trueColor, int packed, int M, int N,
                                              int fx, int fy, const Real_rect* source, Colortable_tag*);

// Capture: height x width x 3 bytes, column order, planes red, green, blue. Needs no display.
int wm_GetImageTrueColor(WinRec*, const zkrect*, uint8_t* planes);
std::vector<uint32_t> capturePixels(WinRec*, const zkrect&);  // the same as 0x00RRGGBB, row by row
void splitIntoPlanes(const uint32_t* pixels, size_t width, size_t height,
                     uint8_t* planes);  // from the second to the first

// Bitmaps; all honour the clip
int wm_BlitTrue32(WinRec*, const zkrect*, const uint32_t* pixels);  // row by row, rectangle wide
int wm_GetTrueColorPixelInfo(WinRec*, _TrueColorPixelInfo_tag*);
// An index below the colormap's length is a row of it; length + i is fixed colour i of the table.
WinSysBitData* wm_CreateWinSysBitData(WinRec*, const uint32_t* indices, int w, int h, Colortable_tag*);
// Copies the pixels
WinSysBitData* wm_CreateWinSysBitData32(WinRec*, const zkrect* size, const uint32_t* pixels, bool);
int wm_WinSysBitBlit(WinRec*, const zkrect*, WinSysBitData*);  // at the top left corner
int wm_FreeWinSysBitData(WinRec*, WinSysBitData*);             // null ignored

// Polygon masks. The bounds are the inclusive pixel box; mask and values have one entry per pixel of it, row
// by row, 0 until FillInterpPoly sets the covered ones (the mask to 1, the doubles to the interpolated
// value). The caller frees both blocks with utFree. 1 when both were made.
int AllocatePolygonPixmap(const Polygon2*, zkrect* bounds, void** values, uint8_t** mask);
void FillInterpPoly(const Polygon2*, const double* values, const zkrect* bounds, void* valuePlane, uint8_t* mask);

// For palette displays; every window is true colour, so these are small fallbacks.
// Every pixel becomes the nearest row of the table.
void dither_wrapper(WinRec*, int h, int w, const uint32_t* in, uint32_t* out, Colortable_tag*);
// Returns false and gives no colours.
bool fast_quantize(const uint32_t* pixels, int n, Colortable_tag*, Color_tag*** colours, int32_t* count);

// Clip regions. Setting one takes a snapshot: it may be changed or destroyed right after the call.
ClipRegion* wm_CreateClipRegion(WinRec*);                              // empty
int wm_DestroyClipRegion(WinRec*, ClipRegion*);                        // null ignored
int wm_UnionRectRegion(WinRec*, const zkrect*, ClipRegion*);           // adds the rectangle
int wm_UnionRegions(WinRec*, const ClipRegion* a, ClipRegion* b);      // b := a or b
int wm_IntersectRegions(WinRec*, const ClipRegion* a, ClipRegion* b);  // b := a and b
int wm_RectEnclosingRegion(WinRec*, const ClipRegion*, zkrect*);       // all zero when empty
int wm_RectInRegion(WinRec*, const zkrect*, const ClipRegion*);        // 1 when they overlap
int wm_SetClipRegion(WinRec*, const ClipRegion*);  // null: unclipped; an empty region clips everything
const ClipRegion* wm_GetClipRegion(WinRec*);       // borrowed; null when unclipped
