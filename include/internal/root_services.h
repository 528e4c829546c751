// Functions of the root that lower folders call: global settings, the current figure and the commit of updates.
#pragma once

#include <vector>

#include "include/graphics_objects.h"
#include "include/root.h"
#include "platform/window/window.h"

namespace qv {
class ObjectRef;
}

GObject_tag* createRootObject();
void refuseSecondRoot();  // raises an error if a root was ever created
void markRootUpdatePending();
void commitUpdatesBeforeDrawing();  // commits updates without drawing, for a window about to draw
GObject_tag* getCurrentFigureOrCreate(GObject_tag* root);  // may be null: callers raise an error
GObject_tag* currentFigureForCommand();                    // the same, but raises that error itself
void setRootCurrentFigureHandle(GObject_tag*, GObject_tag* figure);
int makeFigureCurrentAndShow(GObject_tag* root, GObject_tag* figure);  // returns 1 if user code deleted the figure
std::vector<qv::ObjectRef> allFigures();                               // topmost first
GObject_tag* findFirstFigureChild(GObject_tag*);
GObject_tag* findFirstVisibleFigureChild(GObject_tag*);
GObject_tag* figureUnderPointerOr(GObject_tag*);
const zkrect* getRootScreenRect(GObject_tag* root);
Set_tag* getRootFontCacheSet();
bool rootHidesUndocumented();  // HideUndocumented
bool rootShowsHiddenHandles();
