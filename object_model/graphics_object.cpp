// The functions on the fields of one graphics object. Navigation between parents and children is in object_tree.cpp.
#include "object_model/graphics_object.h"

#include <algorithm>
#include <cstring>

#include "bridges/dictionary_bridge.h"
#include "bridges/dictionary_values.h"
#include "include/internal/axes_services.h"
#include "include/internal/figure_services.h"
#include "include/internal/root_services.h"
#include "include/property_access.h"
#include "object_model/listeners/callbacks.h"
#include "object_model/object_class.h"
#include "object_model/properties/defaults.h"
#include "object_model/properties/engine.h"

namespace {

void storeLimitInclude(GObject_tag* object, int dimension, int on) {
    uint8_t& include = object->limitIncludes[dimension];
    if (include == on) return;
    include = static_cast<uint8_t>(on);
    axis_child_data_changed(object);
}

void clearArray(dqArray_tag*& field) { dqReleaseArray(std::exchange(field, nullptr)); }

}  // namespace

dqArray_tag* qv::emptyStruct() {
    static dqArray_tag* const empty = [] {
        dqArray_tag* made = dqMakeStruct(1, 1, 0, nullptr);
        dqSetArrayScope(made, 0);
        return made;
    }();
    return empty;
}

// Class, handle, dictionary
int hoGetClass(const GObject_tag* o) { return o->classId; }
void hoSetClass(GObject_tag* o, int classId) { o->classId = classId; }
double hoGetHandle(const GObject_tag* o) { return o->handle; }
void hoSetHandle(GObject_tag* o, double handle) { o->handle = handle; }
QBInterface* ggo_qbi(const GObject_tag* o) { return o->qbi; }
void sgo_qbi(GObject_tag* o, QBInterface* i) {
    if (i) i->getExternalReference();
    if (QBInterface* old = std::exchange(o->qbi, i)) old->releaseExternalReference();
}

// Drawing and interaction
bool ggo_selected(const GObject_tag* o) { return o->selected; }
void goSetSelected(GObject_tag* o, int on) { goSetInt(o, "Selected", on); }
bool ggo_clipping(const GObject_tag* o) { return o->clipping; }
bool ggo_visible(const GObject_tag* o) { return o->visible; }
int ggo_HandleVisibility(const GObject_tag* o) { return o->handleVisibility; }
void sgo_HandleVisibility(GObject_tag* o, int visibility) { goSetInt(o, "HandleVisibility", visibility); }
bool ggo_interruptible(const GObject_tag* o) { return o->interruptible; }
void sgo_TrueColor(GObject_tag* o, int on) { o->trueColor = on; }
void sgo_Transparent(GObject_tag* o, int on) { o->transparent = on; }
bool ggo_Serializable(const GObject_tag* o) { return o->serializable; }
bool ggo_includeRenderer(const GObject_tag* o) { return o->includeRenderer; }
int ggo_BusyAction(const GObject_tag* o) { return o->busyAction; }

// Bounds and limits
const zkrect* ggo_bounds(const GObject_tag* o) { return &o->bounds; }
void sgo_bounds(GObject_tag* o, const zkrect* bounds) {
    const zkrect reachable = withinReach(*bounds);
    o->bounds = reachable;
    o->invalidated = false;
    goSetPixelBounds(o, &reachable);
}
void goSetPixelBounds(GObject_tag* o, const zkrect* bounds) {
    if (o->pixelBounds == *bounds) return;
    o->pixelBounds = *bounds;
    if (!o->qbi) return;
    static QBPropInfo* const property = qbdGetGObjectClass()->getProperty("PixelBounds");
    zkrect reported = *bounds;  // a listener may delete the object
    qbiSendPropertyPostSetEvent(o->qbi, property, &reported, 1);
}
void goSetLimitsBlock(GObject_tag* o, const double* ten) {
    if (ten)
        std::copy_n(ten, 10, o->dataLimits.values);
    else
        o->dataLimits = {};
}
int ggo_xliminclude(const GObject_tag* o) { return o->limitIncludes[0]; }
int ggo_yliminclude(const GObject_tag* o) { return o->limitIncludes[1]; }
int ggo_zliminclude(const GObject_tag* o) { return o->limitIncludes[2]; }
int ggo_climinclude(const GObject_tag* o) { return o->limitIncludes[3]; }
int ggo_aliminclude(const GObject_tag* o) { return o->limitIncludes[4]; }
void sgo_xliminclude(GObject_tag* o, int on) { storeLimitInclude(o, 0, on); }
void sgo_yliminclude(GObject_tag* o, int on) { storeLimitInclude(o, 1, on); }
void sgo_zliminclude(GObject_tag* o, int on) { storeLimitInclude(o, 2, on); }
void sgo_climinclude(GObject_tag* o, int on) { storeLimitInclude(o, 3, on); }
void sgo_aliminclude(GObject_tag* o, int on) { storeLimitInclude(o, 4, on); }

// Callbacks
void sgo_DestroyCallback(GObject_tag* o, void (*callback)(GObject_tag*)) {
    if (o->destroyCallback && callback)
        dqWarningMsgIdAndTxt("ZEVRA:qv:g_object:DestroyCallbackStomped",
                             "Someone else's GObject DestroyCallback just got stomped");
    o->destroyCallback = callback;
}
void sgo_WriteCallback(GObject_tag* o, void (*callback)(GObject_tag*, const char*, FILE*)) {
    if (o->writeCallback && callback)
        dqWarningMsgIdAndTxt("ZEVRA:qv:g_object:WriteCallbackStomped",
                             "Someone else's GObject WriteCallback just got stomped");
    o->writeCallback = callback;
}

// Data of the user and of the class
dqArray_tag* ggo_ApplicationData(const GObject_tag* o) {
    return o->applicationData ? o->applicationData : qv::emptyStruct();
}
dqArray_tag* ggo_Behavior(const GObject_tag* o) { return o->behavior ? o->behavior : qv::emptyStruct(); }
void goFreeAppliedFlags(GObject_tag* o) { utFree(std::exchange(o->appliedFlags, nullptr)); }
double ggo_UIContextMenu(const GObject_tag* o) { return o->uiContextMenu == 0 ? -1 : o->uiContextMenu; }

// Normals
void goClearFaceNormals(GObject_tag* o) { clearArray(o->faceNormals); }
void goClearVertexNormals(GObject_tag* o) { clearArray(o->vertexNormals); }
dqArray_tag* goGetVertexNormals(GObject_tag* o) {
    if (!o->vertexNormals && get_parent_axes(o)) GO_ComputeNormals(o);
    return o->vertexNormals;
}

// In the class object system
vzob::VZOInterfacePtr goGetVZOWrapper(const GObject_tag* o) { return o->vzoWrapper; }
void goSetVZOWrapper(GObject_tag* o, const vzob::VZOInterfacePtr& wrapper) { o->vzoWrapper = wrapper; }
vzob::VZOInterfacePtr goGetSceneViewerPtr(const GObject_tag* o) { return o->sceneViewer; }
void goSetSceneViewerPtr(GObject_tag* o, const vzob::VZOInterfacePtr& viewer) { o->sceneViewer = viewer; }
vzob::VZOInterfacePtr tmpGOGetSceneViewer(const GObject_tag* o) { return o->sceneViewer; }
void tmpGOSetSceneViewer(GObject_tag* o, const vzob::VZOInterfacePtr& viewer) { o->sceneViewer = viewer; }

// States
bool goIsLiveObject(GObject_tag* o) { return o && handle2pointer(o->handle) == o && qbdIsObjectAlive(o->qbi); }

bool goIsHandleVisible(GObject_tag* o) {
    int visibility = o->handleVisibility;
    bool visible = visibility == HANDLE_VISIBLE ||
                   (visibility == HANDLE_VISIBLE_IN_CALLBACK && goCallbackDepth() > 0) || rootShowsHiddenHandles();
    return visible && !isFORGEFigure(o);
}

bool goUsesQV2(GObject_tag* o) {
    QBPropInfo* property = o && o->qbi ? o->qbi->getProperty("UseQV2") : nullptr;
    if (!property) return false;
    const qv::ValueForm form(property->getDataType(o->qbi));
    const PropertyValue uses = goGetQBDProp(o->qbi, property, form, qv::Asker::library);
    return form.kind == qv::StorageKind::real ? uses.d == 1 : uses.asInt() == 1;
}

bool goParentAxesContentsVisible(GObject_tag* o) {
    GObject_tag* axes = get_parent_axes(o);
    return !axes || get_axis_contentsvisible(axes);
}

void goReleaseInternalValue(PropertyValue value, PropertyRecord* record, GObject_tag* o) {
    qv::releasePointerValue(record, o, value, qv::Asker::user);
}
