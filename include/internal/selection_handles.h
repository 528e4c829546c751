// The small squares on selected objects. They are not built yet: nobody gets any.
#pragma once

#include "include/graphics_objects.h"
#include "platform/window/window.h"

struct SelectionHandles;

// On the corners and edge midpoints of a rectangle in window pixels. Null for none.
inline SelectionHandles* newRectangleHandles(GObject_tag* /*owner*/, const zkrect&) { return nullptr; }
// At places in the data of an object that lies in an axes.
inline SelectionHandles* newDataPointHandles(GObject_tag* /*owner*/, const Real_point3*, int /*count*/) {
    return nullptr;
}
// At places in the window.
inline SelectionHandles* newPixelHandles(GObject_tag* /*owner*/, const Real_point3*, int /*count*/) { return nullptr; }
inline int getSelectionHandleSize(const SelectionHandles*) { return 4; }  // half a square's side in pixels
inline zkrect computeSelectionHandleBounds(SelectionHandles*) { return {}; }
inline void drawSelectionHandles(SelectionHandles*, WinRec*) {}
inline void freeSelectionHandles(SelectionHandles*) {}  // null ignored
