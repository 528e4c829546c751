// What the painter's renderer does for plot objects beside the functions of painters_records.h.
#pragma once

#include "include/internal/painters_records.h"

// Like clipAndPaintPolygon, with vertices given exactly in place of those of the polygon: they may lie beyond the 16
// bits of a pixel coordinate. Null: the polygon has its own.
void clipAndPaintFarPolygon(PaintersPolygon*, const Real_point3* vertices, const zkrect* clip, GObject_tag* object);

// Markers are drawn whole, also where they reach over the plot box. This clips the window to the area in which the
// object is being drawn.
void clipForMarkers(WinRec*, GObject_tag* object);
