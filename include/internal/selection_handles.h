// The small squares on selected objects, drawn in xor mode over the finished picture. An object keeps its set in its
// record, and rebuilds it whenever it is validated. See figure/drawing/selection_handles.cpp.
#pragma once

#include <vector>

#include "include/graphics_objects.h"
#include "platform/window/window.h"

struct SelectionHandles {
    enum class Mode { none = 0, data = 1, pixel = 2 };  // data: the points are projected through the owner's axes
    static constexpr int defaultHalfSize = 4;

    std::vector<Spoint2> points;              // window pixels; x is noPixel for a point that has no position
    std::vector<double> xData, yData, zData;  // one for each point in data mode, otherwise empty
    int halfSize = defaultHalfSize;           // half a square's side in pixels
    GObject_tag* owner = nullptr;
    Mode mode = Mode::none;
    zkrect bounds = {};  // as last computed
    bool frameOn = false;
    zkrect frame = {};
};

// These return a new set, which freeSelectionHandles releases.
SelectionHandles* newRectangleHandles(GObject_tag* owner, const zkrect&);  // on its corners and edge midpoints
SelectionHandles* newDataPointHandles(GObject_tag* owner, const Real_point3*, int count);  // of an object in an axes
SelectionHandles* newPixelHandles(GObject_tag* owner, const Real_point3*, int count);
void freeSelectionHandles(SelectionHandles*);  // null is ignored

void initSelectionHandles(SelectionHandles*, GObject_tag* owner);
void setSelectionHandleMode(SelectionHandles*, SelectionHandles::Mode);
void setSelectionHandleCapacity(SelectionHandles*, int capacity);  // drops the points beyond it
void addSelectionHandleDataPoint(SelectionHandles*, double x, double y, double z);
void addSelectionHandlePixelPoint(SelectionHandles*, double x, double y);
enum RectHandles { HANDLES_AT_CORNERS = 1, HANDLES_AT_MIDPOINTS = 2 };
void addSelectionHandlesForRect(SelectionHandles*, const zkrect&, int mask);
void setSelectionHandleFrame(SelectionHandles*, const zkrect&);  // and shows it
void showSelectionHandleFrame(SelectionHandles*, bool);

int getSelectionHandleSize(const SelectionHandles*);  // halfSize; the default for null
// In data mode these two need the owner's axes to be up to date: its update pass replaces the sets of its children.
zkrect computeSelectionHandleBounds(SelectionHandles*);
void drawSelectionHandles(SelectionHandles*, WinRec*);
