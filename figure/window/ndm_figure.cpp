// Windows of figures: made when a figure comes under the root, made anew, and taken down with the figure. Hooks and
// listeners run user code at almost every step, which may delete the figure or make its window anew.
#include "figure/window/ndm_figure.h"

#include <utility>

#include "bridges/dictionary_bridge.h"
#include "figure/drawing/drawing.h"
#include "figure/drawing/renderer.h"
#include "figure/figure_events.h"
#include "figure/input/input.h"
#include "figure/properties/handlers.h"
#include "figure/window/child_peers.h"
#include "figure/window/guards.h"
#include "figure/window/java_frame.h"
#include "figure/window/resize_proxy.h"
#include "include/internal/root_services.h"
#include "include/internal/text_editing.h"
#include "include/property_access.h"
#include "object_model/listeners/listener_list.h"
#include "object_model/startup/runtime_hooks.h"
#include "platform/window/drawing/rectangles.h"

using qv::ObjectRef;

namespace {

int windowsBeingRecreated = 0;

WindowMethods* newWindowMethods(const FigureData& figure) {
    WindowMethods* methods = wm_Create();
    methods->preExpose = figurePreExpose;
    methods->expose = figureExpose;
    methods->resize = figureResizeHook;
    methods->resizeWithRects = figureWindowResized;
    methods->figureMoved = [](WinRec* window, const zkrect* inner, const zkrect* outer, const zkrect* drawable) {
        figureWindowResized(window, inner, outer, drawable, false);
    };
    methods->getPositionMode = [](WinRec* window) {
        const FigureData* data = figureData(win_to_figure(window));
        return data ? data->activePositionProperty : 0;
    };
    methods->keyDown = figureKeyDown;
    methods->keyUp = figureKeyUp;
    methods->buttonDown = figureButtonDown;
    methods->buttonUp = figureButtonUp;
    methods->buttonMotion = figureButtonMotion;
    methods->scrollWheel = figureScrollWheel;
    methods->windowStyle = figureWindowStyleChanged;
    methods->closeWindow = figureCloseRequest;
    methods->accelerator = figureAccelerator;
    methods->prepareRenderEngine = prepareRenderEngineHook;
    if (figure.usesQV2) installQV2WindowStubs(methods);
    return methods;
}

void allocateColors(FigureNativeRecord& record) {
    Color_tag* const colors[] = {record.black.get(), record.white.get(), record.figureColor.get()};
    wm_AllocateFixedColors(record.window, colors, record.figureColor ? 3 : 2,
                           figureWindowData(record.window)->colorTable);
}
void releaseColors(FigureNativeRecord& record) {
    Color_tag* const colors[] = {record.black.get(), record.white.get(), record.figureColor.get(),
                                 record.extraFixedColor.get()};
    wm_DeallocateFixedColors(record.window, colors, 4, figureWindowData(record.window)->colorTable);
    record.extraFixedColor.reset();
}

// The window reports only later changes, so the first place is taken over here. What the figure was given stays as it
// is.
void takeOverPlace(GObject_tag* figure, WinRec* window) {
    FigureData& data = figureDataOf(figure);
    wm_GetWindowRect(window, &data.lastWindowRect);
    wm_GetWindowOuterRect(window, &data.lastOuterRect);
    wm_GetDrawableRect(window, &data.drawableRect);
    const ObjectRef ref(figure);
    sgo_bounds(figure, &data.drawableRect);  // listeners are notified of them
    if (!ref) return;
    const FigurePositionSetGuard reported(figure, false);
    const FigurePositionLock activeOneStays(figure);
    const FigureRect other =
        data.activePositionProperty == static_cast<int>(FigureRect::outer) ? FigureRect::inner : FigureRect::outer;
    const zkrect place = other == FigureRect::outer ? data.lastOuterRect : data.lastWindowRect;
    setFigurePositionFromPixels(figure, gf_ContainerRect(figure), &place, other);
}

// Fills a record that has no window. The figure may be gone afterwards.
void createFigureWindow(GObject_tag* figure, WinRec* window) {
    const ObjectRef ref(figure);
    FigureNativeRecord& record = *figureNativeRecord(figure);
    record.window = window;
    record.customPointerBuilt = false;
    auto* data = new FigureWinClsData;
    data->figure = figure;
    data->resizeProxy = std::make_unique<qv::FigureResizeProxy>(window);
    swr_ObjectClass(window, WINOBJ_FIGURE);
    swr_winClsData(window, data);
    swr_Methods(window, newWindowMethods(figureDataOf(figure)));

    record.figureColor.reset(copy_ColorPtr(figureDataOf(figure).color.get()));
    if (record.figureColor) wm_SetBGColorPtr(window, record.figureColor.get());  // first: new pixels have this colour
    create_figure_window(window);
    if (QKV_IsJavaFrame(window)) installJavaEventAccessors(*gwr_Methods(window));
    wm_InstallColortable(window, data->colorTable);
    wm_SetFontCache(window, getRootFontCacheSet());
    allocateColors(record);

    const FigureResizeSkipGuard quiet(figure);
    if (!QKV_IsJavaFrame(window)) goSetInt(figure, "DockControls", 0);
    if (ref) applyFigurePropertiesToWindow(figure);
    if (ref) takeOverPlace(figure, window);
    markRootUpdatePending();  // for its render engine
}

// Takes everything off the record that createFigureWindow gave to it.
void emptyWindow(GObject_tag* figure, WinRec* window) {
    destroyFigureRenderEngine(figure);
    wm_SetWindowValid(window, false);
    wm_DestroyWindow(window);
    auto* data = static_cast<FigureWinClsData*>(gwr_winClsData(window));
    swr_winClsData(window, nullptr);
    wm_DestroyClipRegion(window, data->invalidRegion);
    wm_InstallColortable(window, nullptr);
    delete data;
    WindowMethods* methods = gwr_Methods(window);
    swr_Methods(window, nullptr);
    wm_Destroy(methods);
    swr_DrawingAreaObject(window, nullptr);
}

// The figure may be gone afterwards.
void replaceNativeWindow(GObject_tag* figure, WinRec* window) {
    const ObjectRef ref(figure);
    const zkrect place = *gf_PixelPositionFast(figure);

    for (const ObjectRef& child : qv::childrenOf(figure))
        if (child) unrenderFigureChild(child.interface(), nullptr, nullptr, false);
    if (!ref) return;
    releaseColors(*figureNativeRecord(figure));
    emptyWindow(figure, window);
    createFigureWindow(figure, window);
    if (!ref) return;
    applyFigureWindowRect(figure, FigureRect::inner, place);
    std::vector<ObjectRef> children = qv::childrenOf(figure);
    for (size_t i = children.size(); i-- > 0;)
        if (children[i]) renderFigureChild(children[i].interface(), nullptr, nullptr, false);
}

// The figure is about to go; its children still exist.
void onFigureDestroyed(QBInterface* interface, void*, void*, bool) {
    auto* figure = static_cast<GObject_tag*>(interface->getObject());
    FigureNativeRecord* record = figureNativeRecord(figure);
    if (!record || !record->window) return;
    destroyFigureRenderEngine(figure);
    set_current_Window(record->window);
    wm_HideWindow(record->window);
    for (const ObjectRef& child : qv::childrenOf(figure))
        if (child) unrenderFigureChild(child.interface(), nullptr, nullptr, false);
    setBuiltinMenuBar(figure, false);
    setBuiltinToolBar(figure, false);
    releaseColors(*record);
    figureWindowData(record->window)->figure = nullptr;
}

void makeNativeRecord(GObject_tag* figure) {
    auto& record = *new FigureNativeRecord;
    figureDataOf(figure).native.reset(&record);
    record.black.reset(create_ColorPtrFromRGB(0, 0, 0));
    record.white.reset(create_ColorPtrFromRGB(1, 1, 1));
    record.contrastColor = record.white.get();
    // Listeners of property reads look for it.
    qbdSetAttachment(figure->qbi, &record);
}

void listenToFigure(GObject_tag* figure) {
    FigureNativeRecord& record = *figureNativeRecord(figure);
    record.destroyedListener = qbdNewDestroyedListener(figure->qbi, onFigureDestroyed, nullptr);
    record.childAddedListener = qbdNewChildAddedListener(figure->qbi, renderFigureChild, &record);
    record.childRemovedListener = qbdNewChildRemovedListener(figure->qbi, unrenderFigureChild, &record);
}

void listenOnce() {
    static UpdateListener_tag* listener = nullptr;
    if (listener) return;
    listener = newUpdateListener(figureUpdateListener);
    addRootUpdateListener(listener);
    listenToFigures();
}

}  // namespace

void watchRootForFigures(GObject_tag* root) {
    [[gnu::used]] static QBListener* const listener = qbdNewChildAddedListener(
        root->qbi,
        [](QBInterface* child, void*, void*, bool) {
            auto* object = static_cast<GObject_tag*>(child->getObject());
            if (object && object->classId == FIGURE_object) attachFigureWindow(child);
        },
        nullptr);
}

void attachFigureWindow(QBInterface* interface) {
    listenOnce();
    auto* figure = static_cast<GObject_tag*>(interface->getObject());
    const ObjectRef ref(figure);
    if (!figureNativeRecord(figure)) {
        makeNativeRecord(figure);
        createFigureWindow(figure, wr_Create());
        if (!ref) return;
        listenToFigure(figure);
    }
    for (const ObjectRef& child : qv::childrenOf(figure))
        if (child) renderFigureChild(child.interface(), nullptr, nullptr, false);
}

void destroyFigureWindow(GObject_tag* figure) {
    WinRec* window = gf_window(figure);
    if (!window) return;
    destroyFigureTextEditView(figure);
    emptyWindow(figure, window);
    figureNativeRecord(figure)->window = nullptr;
    wr_Destroy(window);
    if (figureDataOf(figure).windowStyle == STYLE_MODAL) commitAllDatabaseUpdates();  // the other windows react again
}

void destroyFigureNativeRecord(GObject_tag* figure) {
    if (!figureNativeRecord(figure)) return;
    qbdSetAttachment(figure->qbi, nullptr);
    figureDataOf(figure).native.reset();
}

bool isFigureWindowBeingRecreated() { return windowsBeingRecreated > 0; }

WinRec* figureRecreateWindow(GObject_tag* figure) {
    const QpnInstanceRef instance(qpnFigureInstance(figure));
    const utInterruptMode deferred(0);
    struct Recreating {
        Recreating() { ++windowsBeingRecreated; }
        ~Recreating() { --windowsBeingRecreated; }
    } const recreating;

    const ObjectRef ref(figure);
    sendFigureEvent(ref.interface(), getWindowPreChangeEventInfo(ref.interface()));
    WinRec* window = gf_window(ref.get());
    if (!window) return nullptr;
    GObject_tag* root = get_root_object();
    const ObjectRef wasCurrent(findFirstFigureChild(root));
    const bool wasVisible = ggo_visible(figure);
    if (wasVisible) wm_HideWindow(window);
    if (QKV_IsJavaFrame(window)) {
        destroyFigureRenderEngine(figure);
        QKV_SetVisual(window, figureDataOf(figure).xVisual);
        markRootUpdatePending();  // for a new engine
    } else {
        replaceNativeWindow(figure, window);
    }

    if (ref && wasVisible && !set_root_CurrentFigure(root, figure)) {
        ws_ProcessPendingEvents(0);
        if (wasCurrent && wasCurrent.get() != ref.get()) set_root_CurrentFigure(root, wasCurrent.get());
    }
    if (ref) sendFigureEvent(ref.interface(), getWindowPostChangeEventInfo(ref.interface()));
    return gf_window(ref.get());
}

// Place and pointer
void applyFigureWindowRect(GObject_tag* figure, FigureRect which, const zkrect& place) {
    WinRec* window = gf_window(figure);
    if (!window || !goIsLiveObject(figure) || wm_GetPrintingFlag(window)) return;
    set_current_Window(window);
    const bool isOuter = which == FigureRect::outer;
    zkrect now;
    (isOuter ? wm_GetWindowOuterRect : wm_GetWindowRect)(window, &now);
    if (now == place) return;
    FigureNativeRecord& record = *figureNativeRecord(figure);
    // The window will report another size, and that is not to run the callbacks again.
    const FigureData& data = figureDataOf(figure);
    if (record.resizeFcns > 0 || record.resizeEvents > 0)
        record.positionChangedDuringResize =
            !guiAreRectsSameSize(&place, isOuter ? &data.lastOuterRect : &data.lastWindowRect);
    qv::FigureResizeProxy& proxy = *win_get_ResizeProxy(window);
    isOuter ? proxy.setOuterRect(place) : proxy.setWindowRect(place);

    // The window reports this only when events are handled; the other rectangle and the axes have to be right before.
    // It is reckoned with the decorations that are known. A frame's answer corrects it, and a get waits for that.
    const FigureRect other = isOuter ? FigureRect::inner : FigureRect::outer;
    zkrect follows;
    (isOuter ? wm_GetWindowRect : wm_GetWindowOuterRect)(window, &follows);
    storeFigureRect(figure, other, follows);
    if (guiAreRectsSameSize(&now, &place)) return;
    const ObjectRef ref(figure);
    recomputeAxesBelow(figure);
    qv::moveEditorToText(ref.get());
}

void buildFigureCustomPointer(GObject_tag* figure) {
    FigureNativeRecord* record = figureNativeRecord(figure);
    const FigureData* data = figureData(figure);
    if (!record || !record->window || record->customPointerBuilt || data->pointer != POINTER_CUSTOM) return;
    record->customPointerBuilt = true;
    const dqArray_tag* shape = data->pointerShapeCData.get();
    const double* hotSpot = dqReals(data->pointerShapeHotSpot.get());  // row, column, from 1
    const int x = qv::saturate<int>(hotSpot[1] - 1), y = qv::saturate<int>(hotSpot[0] - 1);
    wm_CreateCustomCursor(record->window, dqReals(shape), dqGetN(shape), dqRows(shape), x, y);
}

// Notifications from others
void FigureHandleQVPeerQueue() { markRootUpdatePending(); }
void FigureHandlePaletteChange(GObject_tag* figure) {
    FigureNativeRecord* record = figureNativeRecord(figure);
    if (record && !std::exchange(record->paletteChangePending, true)) markRootUpdatePending();
}
void sf_PendingEditText(double figure, double text) {
    FigureNativeRecord* record = lookupFigureRecord(figure);
    if (!record) return;
    record->pendingEditText = text;
    markRootUpdatePending();
}
