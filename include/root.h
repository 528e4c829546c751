// The root object: handle 0, the parent of every figure. Returned pointers are borrowed unless a comment says
// otherwise.
#pragma once

#include "include/export.h"

struct dqArray_tag;
struct GObject_tag;
struct WinRec_tag;
class QBInterface;

QV_EXPORT GObject_tag* get_root_object();  // null before creation and after destruction
QV_EXPORT QBInterface* get_root_object_qbi();
QV_EXPORT WinRec_tag* get_root_window(GObject_tag* root);
QV_EXPORT const char* get_root_Language(GObject_tag* root);
QV_EXPORT void set_root_Language(GObject_tag* root, const char*);
QV_EXPORT bool getRootShowFigureWindows();
QV_EXPORT bool get_root_CallbackObjectIsActive();
QV_EXPORT QBInterface* get_root_CurrentFigureHiddenHandle_qbi();
QV_EXPORT dqArray_tag* get_root_CurrentFigureHiddenHandle_array();  // a new array
QV_EXPORT int set_root_CurrentFigure(GObject_tag* root, GObject_tag* figure);

// Applies pending changes and repaints the figures that need it. Runs user code.
QV_EXPORT void commitAllDatabaseUpdates();
