// The root: handle 0, parent of every figure, the global settings, the current figure and the commit of updates.
#pragma once

#include <vector>

#include "include/export.h"
#include "object_model/graphics_object.h"
#include "platform/window/window.h"

struct UpdateListener_tag;

QV_EXPORT GObject_tag* get_root_object();  // null before creation and after destruction
QV_EXPORT QBInterface* get_root_object_qbi();
QV_EXPORT WinRec_tag* get_root_window(GObject_tag* root);
QV_EXPORT const char* get_root_Language(GObject_tag* root);
QV_EXPORT void set_root_Language(GObject_tag* root, const char*);
QV_EXPORT bool getRootShowFigureWindows();
QV_EXPORT bool get_root_CallbackObjectIsActive();
QV_EXPORT QBInterface* get_root_CurrentFigureHiddenHandle_qbi();
QV_EXPORT dqArray_tag* get_root_CurrentFigureHiddenHandle_array();
QV_EXPORT int set_root_CurrentFigure(GObject_tag* root, GObject_tag* figure);
QV_EXPORT void commitAllDatabaseUpdates();

GObject_tag* createRootObject();
void refuseSecondRoot();  // raises once there has been a root
void markRootUpdatePending();
void commitUpdatesBeforeDrawing();  // the same without drawing: a window is about to do that
void addRootUpdateListener(UpdateListener_tag*);
GObject_tag* getCurrentFigureOrCreate(GObject_tag* root);  // may be null: callers raise an error
GObject_tag* currentFigureForCommand();                    // the same, or an error
void setRootCurrentFigureHandle(GObject_tag*, GObject_tag* figure);
int makeFigureCurrentAndShow(GObject_tag* root, GObject_tag* figure);  // 1: the figure was deleted meanwhile
std::vector<qv::ObjectRef> allFigures();                               // topmost first
GObject_tag* findFirstFigureChild(GObject_tag*);
GObject_tag* findFirstVisibleFigureChild(GObject_tag*);
GObject_tag* figureUnderPointerOr(GObject_tag*);
const zkrect* getRootScreenRect(GObject_tag* root);
Set_tag* getRootFontCacheSet();
bool rootHidesUndocumented();  // the two settings that listings and child scans ask for
bool rootShowsHiddenHandles();
