// Drawing of figures into their windows, and what lies under a point.
#pragma once

#include <vector>

#include "include/figures.h"
#include "include/internal/figure_services.h"
#include "object_model/object_ref.h"
#include "object_model/redraw.h"

// Methods of the class: drawing.cpp
TransformedData* figureTransform(GObject_tag* figure, int, DepthSortEntry*);  // null: only its children have any
void figureScreenChanged(GObject_tag* figure);
int figureRenderPainters(GObject_tag* figure, int, TransformedData*, void* renderBuffer);
int figureRenderZBuffer(GObject_tag* figure, TransformedData*, RenderBuffer*);
int figurePreValidate(GObject_tag* figure, int okToRender);
void figureValidateChildren(GObject_tag* figure);

// Hooks of the window: expose.cpp
bool figurePreExpose(WinRec*);
void figureExpose(WinRec*);

// Makes the drawing functions of a window do nothing, for figures that host code draws.
void installQV2WindowStubs(WindowMethods*);
void clearIdleWindow(WinRec*);  // fills such a window with its background colour

// The crosshair that reaches through the whole window while Pointer is "fullcrosshair": input/crosshair_pointer.cpp
void figureUpdatePointer(GObject_tag* figure, const Point*);  // null: erases it; the next such call draws it again

// The topmost object at a window point, or null: input/hit_test.cpp. With a list every axes there is added to it.
GObject_tag* hitTestObject(Point, GObject_tag*, std::vector<qv::ObjectRef>* axesList = nullptr);

// Steps that figures share with containers
void transformChildrenIfVisible(GObject_tag*);
void validateContainerChildren(GObject_tag*);
void transformTreeDiscard(GObject_tag*);  // applies what is pending, without drawing
