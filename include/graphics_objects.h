// Graphics objects as other libraries of the host see them: class ids, exported fields, the tree.
#pragma once

#include "include/export.h"
#include "include/property_values.h"
#include "platform/core/core.h"
#include "platform/window/window_types.h"

struct GObject_tag;
class QBInterface;
namespace vzob {
class VZOInterfacePtr;
}

// Class ids; -1 until the class is registered. Ids ascend in this order, and range checks rely on it.
extern QV_EXPORT int HObject_class, GObject_class, FIGURE_object, UIMENU_object, UICONTROL_object, UITABLE_object,
    AXES_object, GROUP_object, TEXT_object, LINE_object, PATCH_object, SURFACE_object, RECTANGLE_object, LIGHT_object,
    IMAGE_object, TRANSFORM_object, UICONTEXTMENU_object, UICONTAINER_object, UIJAVACONTAINER_object, UIPANEL_object,
    UIFLOWCONTAINER_object, UIGRIDCONTAINER_object, UITOOLBAR_object, UIPUSHTOOL_object, UITOGGLETOOL_object,
    UISPLITTOOL_object, UITOGGLESPLITTOOL_object, ROOT_object, UIVZOBADAPTER_object, Bean_class;

QV_EXPORT int hoGetClass(const GObject_tag*);
QV_EXPORT void hoSetClass(GObject_tag*, int classId);
QV_EXPORT double hoGetHandle(const GObject_tag*);
QV_EXPORT QBInterface* ggo_qbi(const GObject_tag*);
QV_EXPORT bool ggo_selected(const GObject_tag*);
QV_EXPORT bool ggo_clipping(const GObject_tag*);
QV_EXPORT bool ggo_visible(const GObject_tag*);
QV_EXPORT int ggo_HandleVisibility(const GObject_tag*);
QV_EXPORT void sgo_HandleVisibility(GObject_tag*, int);  // by name: listeners run
QV_EXPORT bool ggo_interruptible(const GObject_tag*);
QV_EXPORT void sgo_TrueColor(GObject_tag*, int);
QV_EXPORT void sgo_Transparent(GObject_tag*, int);
QV_EXPORT bool ggo_Serializable(const GObject_tag*);
QV_EXPORT const zkrect* ggo_bounds(const GObject_tag*);
QV_EXPORT void sgo_bounds(GObject_tag*, const zkrect*);
QV_EXPORT int ggo_xliminclude(const GObject_tag*);
QV_EXPORT int ggo_yliminclude(const GObject_tag*);
QV_EXPORT int ggo_zliminclude(const GObject_tag*);
QV_EXPORT int ggo_climinclude(const GObject_tag*);
QV_EXPORT int ggo_aliminclude(const GObject_tag*);
QV_EXPORT bool ggo_includeRenderer(const GObject_tag*);
QV_EXPORT int ggo_BusyAction(const GObject_tag*);
QV_EXPORT void sgo_DestroyCallback(GObject_tag*, void (*)(GObject_tag*));  // warns when it replaces another

QV_EXPORT GObject_tag* ggo_parent(const GObject_tag*);    // null without one
QV_EXPORT QBInterface* ggo_children(const GObject_tag*);  // head of the child list; the first child is its next sibling
QV_EXPORT GObject_tag* get_parent_axes(const GObject_tag*);    // nearest axes above the object, not the object itself
QV_EXPORT GObject_tag* get_parent_figure(const GObject_tag*);  // returns a figure itself
// Calls the function for every descendant, parents before their children.
QV_EXPORT void to_all_in_family_tree(GObject_tag*, void (*)(GObject_tag*, void*, void*), void*, void*);
QV_EXPORT bool goToEachNodeInTree(double handle, bool (*)(double, void*), void*);  // stops at the first true
QV_EXPORT bool goToEachUserDataInTree(double handle, bool (*)(const dqArray_tag*, void*), void*);
QV_EXPORT bool IsClassGraphicalComponent(int classId);  // true for the classes that can lie in an axes
QV_EXPORT vzob::VZOInterfacePtr tmpGOGetSceneViewer(const GObject_tag*);
QV_EXPORT void tmpGOSetSceneViewer(GObject_tag*, const vzob::VZOInterfacePtr&);
QV_EXPORT bool isSceneViewerContainer(const vzob::VZOInterfacePtr&);

// Drawing.
QV_EXPORT void GO_InvalObject(GObject_tag*);
QV_EXPORT int GO_RenderObject(GObject_tag* figure);
enum RenderCheck { CHECK_SILENTLY = 0, CHECK_AND_WARN = 1 };  // whether inconsistent data cause a warning
QV_EXPORT bool GO_OkToRender(GObject_tag*, int check);
QV_EXPORT void GO_TransformObject(GObject_tag*);

// Runs an internal function and then a callback, at once. Returns 1 on success. Takes ownership of the argument and the
// event data.
QV_EXPORT int goCallInternalCallback(GObject_tag*, QCallback*, const char* name, void (*function)(GObject_tag*, void*),
                                     void* argument, void (*freeArgument)(GObject_tag*, void*), dqArray_tag* eventData);
