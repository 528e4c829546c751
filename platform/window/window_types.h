// The small types that everything in the window layer shares. Plain data; no window-system headers.
#pragma once

#include <cstdint>

struct WinRec_tag;
using WinRec = WinRec_tag;
struct WindowMethods;
struct WinSysData;     // a window's buffer and peer
struct WinSysBitData;  // a bitmap kept for blitting
struct WSCData;        // an icon's pixels
struct Bump_tag;       // text as a bitmap
struct Color_tag;
struct Colortable_tag;
class ClipRegion;
class UI_EventRecord;
class GraphicsContextObject;
class DrawTarget;

struct GObject_tag;  // the graphics library's; here only pointers
struct RenderEngine_tag;
struct dqArray_tag;

union _XEvent;  // declared here to keep X's headers and their macros out

// Window pixels, origin top left, y down. Fills cover left <= x < right and top <= y < bottom; frames and
// lines go through their end pixels, so a frame reaches one pixel further right and down than the fill.
struct zkrect {
    int32_t top, left, bottom, right;
    bool operator==(const zkrect&) const = default;
};
using Rect = zkrect;

// Two point types that must never be mixed: the first for pointer and event positions and fixed corners, the
// second for everything that is drawn.
struct Point {
    int16_t v, h;
};
struct Spoint2 {
    int16_t x, y;
    bool operator==(const Spoint2&) const = default;
};

struct Real_point3 {
    double x, y, z;
    bool operator==(const Real_point3&) const = default;
};
struct Real_rect {  // the visible part of an image, in cells
    double left, top, right, bottom;
};
struct Polygon2 {  // borrowed points
    Spoint2* points;
    int count;
};

enum WindowObjectClass { WINOBJ_ROOT = 2, WINOBJ_FIGURE = 3 };
enum DrawMode { DRAW_NORMAL = 0, DRAW_BACKGROUND = 1, DRAW_XOR = 2 };
enum LineType { LINE_SOLID = 0, LINE_DASH = 1, LINE_DOT = 2, LINE_DASHDOT = 3, LINE_NONE = 4 };
enum LineJoin { JOIN_MITER = 0, JOIN_ROUND = 1 };
enum TextHorzAlign { H_LEFT = 0, H_CENTER = 1, H_RIGHT = 2 };
enum TextVertAlign { V_TOP = 0, V_CAP = 1, V_MIDDLE = 2, V_BASELINE = 3, V_BOTTOM = 4 };
enum ImageDataType { IMG_DOUBLE = 0, IMG_UINT16 = 1, IMG_UINT8 = 2, IMG_LOGICAL = 3 };

enum MarkerKind {
    MARKER_PLUS = 0,
    MARKER_CIRCLE = 1,
    MARKER_STAR = 2,
    MARKER_POINT = 3,
    MARKER_CROSS = 4,
    MARKER_SQUARE = 5,
    MARKER_DIAMOND = 6,
    MARKER_DOWN = 7,
    MARKER_UP = 8,
    MARKER_RIGHT = 9,
    MARKER_LEFT = 10,
    MARKER_PENTAGRAM = 11,
    MARKER_HEXAGRAM = 12,
    MARKER_NONE = 13
};

struct _TrueColorPixelInfo_tag {  // always 255, 255, 255 and 16, 8, 0
    double redMax, greenMax, blueMax;
    int32_t redShift, greenShift, blueShift;
};
