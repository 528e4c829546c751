// The integer rectangle, marker shapes and hit tests. Plain data and free functions.
#pragma once

#include "platform/window/window_types.h"

void guiSetRect(zkrect*, int left, int top, int right, int bottom);  // note the order
// Whether two rectangles overlap. A rectangle without width or height counts as one pixel, because a click is tested as
// {v, h, v, h}. `result` is the plain intersection, all zero when it has no area.
bool guiSectRect(const zkrect* a, const zkrect* b, zkrect* result = nullptr);
void guiUnionRect(const zkrect* a, const zkrect* b, zkrect* result);  // result may be a or b
bool guiPointInRect(const Point*, const zkrect*);                     // left <= h < right, top <= v < bottom
void guiOffsetRect(zkrect*, int dh, int dv);
bool guiAreRectsSameSize(const zkrect*, const zkrect*);

// Outline of the marker kinds 5 to 12, clockwise from the top, into the caller's points (room for 13). The point after
// the last one repeats the first and is not counted. Stars have their tips at even indices.
void geoGetMarkerPoly(int marker, int half, Spoint2 centre, Polygon2*);
// Whether b lies on the marker centred at a. Symmetric in a and b.
bool geoIsPtInMarkerTerritory(WinRec*, Spoint2 a, int marker, int size, int lineWidth, Spoint2 b);
// Inside (even-odd) or within the tolerance of an edge. One or two points are a point or a segment.
bool geoPtInPolygon(Spoint2, double tolerance, const Polygon2*);
