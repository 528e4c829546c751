// Creation and destruction of the root, its window (the screen) and the fonts that all windows share. Its properties
// are in root_properties.cpp.
#include "include/internal/root_services.h"

#include <utility>

#include "bridges/dictionary_bridge.h"
#include "include/internal/figure_services.h"
#include "object_model/object_ref.h"
#include "object_model/root/root_data.h"
#include "object_model/startup/class_catalogue.h"

namespace {

GObject_tag* theRoot = nullptr;
bool hasBeenCreated = false;

Set_tag*& fontCache() {
    static Set_tag* set = nullptr;
    return set;
}

dqArray_tag* getRootCallbackObject() { return rootData() ? rootData()->callbackObject : nullptr; }
void setRootCallbackObject(dqArray_tag* object) {
    if (!rootData()) return;
    dqReleaseArray(std::exchange(rootData()->callbackObject, dqCreateSharedCopyNotOnArrayList(object)));
}

void destroyRoot(GObject_tag*) { theRoot = nullptr; }

void takeHandleZero(GObject_tag* root) {
    if (!assign_figure_handle(root, 0))
        dqErrorMsgIdAndTxt("ZEVRA:Root:HandleAssignment", "Root handle assignment failed");
    destroy_handle(root->handle);
    hoSetHandle(root, 0);
}

const qv::ClassDescriptor rootClass = {
    .name = "root",
    .id = &ROOT_object,
    .rows = rootRows,
    .privateRecord = qv::privateRecordOf<RootData>(),
    .methods = {.destroy = destroyRoot,
                .objectInRect = [](GObject_tag*, const zkrect*) { return false; },
                .screenChanged = rootScreenChanged,
                .render = [](GObject_tag*, int, TransformedData*, void*) { return 0; }},
    .description = "root object",
};
const qv::ClassRegistration registration(rootClass);

}  // namespace

RootData::RootData() : screen{0, 0, ws_ScreenHeight(), ws_ScreenWidth()}, updateListeners(newUpdateListenerList()) {
    window = wr_Create();
    swr_winClsData(window, &owner);
    swr_ObjectClass(window, WINOBJ_ROOT);
    swr_Methods(window, wm_Create());
    if (WinSysData* system = create_root_window_wsd()) swr_winSysData(window, system);
    wm_SetFontCache(window, getRootFontCacheSet());
    set_current_Window(window);
    screenDepth = wm_GetScreenDepth(window);
}

RootData::~RootData() {
    dqReleaseArray(callbackObject);
    dqReleaseArray(monitorPositions);
    freeListenerList(updateListeners);
    WindowMethods* methods = gwr_Methods(window);
    if (gwr_winSysData(window)) wm_DestroyWindow(window);
    wr_Destroy(window);
    wm_Destroy(methods);
}

RootData* rootData() { return theRoot ? static_cast<RootData*>(theRoot->privateData) : nullptr; }

void refuseSecondRoot() {
    if (hasBeenCreated) dqErrorMsgIdAndTxt("ZEVRA:qv:root:Kestrane", "There can BE only ONE root object");
}

GObject_tag* createRootObject() {
    refuseSecondRoot();
    qv::registerGraphicsClasses();
    GObject_tag* root = goCreateObject(ROOT_object);
    rootDataOf(root).owner = root;
    takeHandleZero(root);
    theRoot = root;
    hasBeenCreated = true;
    watchRootForFigures(root);
    QCallbackRegisterGetCallbackObjectFcn(getRootCallbackObject);
    QCallbackRegisterSetCallbackObjectFcn(setRootCallbackObject);
    return root;
}

GObject_tag* get_root_object() { return theRoot; }
QBInterface* get_root_object_qbi() { return theRoot ? theRoot->qbi : nullptr; }
WinRec* get_root_window(GObject_tag* root) { return root && root->privateData ? rootDataOf(root).window : nullptr; }
const zkrect* getRootScreenRect(GObject_tag* root) { return &rootDataOf(root).screen; }

bool getRootShowFigureWindows() {
    return rootData() && gwr_winSysData(rootData()->window) && wm_GetWindowsShowing(rootData()->window);
}
bool get_root_CallbackObjectIsActive() { return rootData() && !dqHoldsNothing(rootData()->callbackObject); }
bool rootHidesUndocumented() { return !rootData() || rootData()->hideUndocumented; }
bool rootShowsHiddenHandles() { return rootData() && rootData()->showHiddenHandles; }

Set_tag* getRootFontCacheSet() {
    if (!fontCache()) fontCache() = utCreateSet();
    return fontCache();
}

void rootScreenChanged(GObject_tag* root) {
    RootData& data = rootDataOf(root);
    Set_tag* old = std::exchange(fontCache(), utCreateSet());
    ws_SetScreenPixelsPerPoint(data.screenPixelsPerInch / 72);
    wm_SetFontCache(data.window, fontCache());
    if (old) {
        uiDestroyDeviceFontCache(old);
        utDestroySet(old);
    }
    for (const qv::ObjectRef& child : qv::childrenOf(root)) goNotifyScreenChanged(child.get());
}
