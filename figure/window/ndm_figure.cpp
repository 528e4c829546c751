// Creates the window of a figure that becomes a child of the root, recreates it, and destroys it with the figure. Hooks
// and listeners run user code at almost every step, which may delete the figure or recreate its window.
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
#include "include/listeners.h"
#include "include/property_access.h"
#include "object_model/class_tests.h"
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
    methods->resizeWithRects = [](WinRec* window, const zkrect* inner, const zkrect* outer, const zkrect* drawable,
                                  bool sizeChanged) {
        win_get_ResizeProxy(window)->windowResizedWithRects(inner, outer, drawable, sizeChanged);
    };
    methods->figureMoved = [](WinRec* window, const zkrect* inner, const zkrect* outer, const zkrect* drawable) {
        win_get_ResizeProxy(window)->windowMoved(inner, outer, drawable);
    };
    methods->getPositionMode = [](WinRec* window) {
        const GObject_tag* figure = win_to_figure(window);
        return figureData(figure) ? get_figure_ActivePositionProperty(figure) : int(ACTIVE_POSITION);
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
    wm_AllocateFixedColors(record.window, colors, record.figureColor ? 3 : 2, win_get_ColortablePtr(record.window));
}
void releaseColors(FigureNativeRecord& record) {
    Color_tag* const colors[] = {record.black.get(), record.white.get(), record.figureColor.get(),
                                 record.extraFixedColor.get()};
    wm_DeallocateFixedColors(record.window, colors, std::size(colors), win_get_ColortablePtr(record.window));
    record.extraFixedColor.reset();
}

// The window reports only later changes, so its first rectangles are read here. The active one of Position and
// OuterPosition keeps the value that it was given.
void takeOverPlace(GObject_tag* figure, WinRec* window) {
    FigureData& data = figureDataOf(figure);
    wm_GetWindowRect(window, get_figure_LastWindowRect(figure));
    wm_GetWindowOuterRect(window, get_figure_LastOuterRect(figure));
    wm_GetDrawableRect(window, &data.drawableRect);
    const ObjectRef ref(figure);
    sgo_bounds(figure, &data.drawableRect);  // listeners are notified of them
    if (!ref) return;
    const FigurePositionSetGuard reported(figure, false);
    const FigurePositionLock activeOneStays(figure);
    const FigureRect other =
        get_figure_ActivePositionProperty(figure) == ACTIVE_OUTER_POSITION ? FigureRect::inner : FigureRect::outer;
    const zkrect place = *(other == FigureRect::outer ? get_figure_LastOuterRect : get_figure_LastWindowRect)(figure);
    setFigurePositionFromPixels(figure, gf_ContainerRect(figure), &place, other);
}

// Fills an empty window record. The figure may be deleted meanwhile.
void createFigureWindow(GObject_tag* figure, WinRec* window) {
    const ObjectRef ref(figure);
    FigureNativeRecord& record = *figureNativeRecord(figure);
    sf_window(figure, window);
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

// Undoes createFigureWindow, and keeps the empty window record.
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

// The figure may be deleted meanwhile.
void replaceNativeWindow(GObject_tag* figure, WinRec* window) {
    const ObjectRef ref(figure);
    const zkrect place = *gf_PixelPositionFast(figure);

    dropLayout(window);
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

void makeCurrentAgain(GObject_tag* figure) {
    if (figure->visible)
        makeFigureCurrentAndShow(get_root_object(), figure);
    else
        setRootCurrentFigureHandle(get_root_object(), figure);
}

// The figure is being deleted; its children still exist.
void onFigureDestroyed(QBInterface* interface, void*, void*, bool) {
    auto* figure = static_cast<GObject_tag*>(interface->getObject());
    FigureNativeRecord* record = figureNativeRecord(figure);
    if (!record || !record->window) return;
    destroyFigureRenderEngine(figure);
    set_current_Window(record->window);
    wm_HideWindow(record->window);
    dropLayout(record->window);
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
    sf_ContrastColor(figure, gf_WhiteColor(figure));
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
            if (isFigureObject(object)) attachFigureWindow(child);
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
    sf_window(figure, nullptr);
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
    const bool wasVisible = figure->visible;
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
        if (wasCurrent && wasCurrent.get() != ref.get()) makeCurrentAgain(wasCurrent.get());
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
    // The window will report the new size, which must not run the resize callbacks again.
    if (record.resizeFcns > 0 || record.resizeEvents > 0)
        record.positionChangedDuringResize =
            !guiAreRectsSameSize(&place, (isOuter ? get_figure_LastOuterRect : get_figure_LastWindowRect)(figure));
    qv::FigureResizeProxy& proxy = *win_get_ResizeProxy(window);
    isOuter ? proxy.setOuterRect(place) : proxy.setWindowRect(place);

    // The window reports this only when events are handled; the other rectangle and the axes have to be right before.
    // It is computed from the decorations known so far. A frame's report corrects it, and a get waits for that report.
    const FigureRect other = isOuter ? FigureRect::inner : FigureRect::outer;
    zkrect follows;
    (isOuter ? wm_GetWindowRect : wm_GetWindowOuterRect)(window, &follows);
    storeFigureRect(figure, other, follows);
    // Windows have a largest size. One that is new, or had that size already, does not report that it was limited.
    zkrect given;
    (isOuter ? wm_GetWindowOuterRect : wm_GetWindowRect)(window, &given);
    if (given != place) storeFigureRect(figure, which, given);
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
