// Work that figures have deferred until the next commit.
#include "figure/drawing/renderer.h"
#include "figure/figure_events.h"
#include "figure/input/input.h"
#include "figure/window/guards.h"
#include "figure/window/java_frame.h"
#include "figure/window/menu_updates.h"
#include "figure/window/ndm_figure.h"
#include "include/internal/control_services.h"
#include "include/internal/menu_services.h"
#include "include/internal/root_services.h"
#include "include/internal/text_editing.h"

using qv::ObjectRef;

namespace {

// Returns null if the figure or its window is being destroyed.
WinRec* liveWindow(const ObjectRef& figure) {
    // Asked again before each step, because the step before may have closed the figure.
    WinRec* window = gf_window(figure.get());
    return window && !wm_IsBeingDestroyed(window) ? window : nullptr;
}

void reopenTextEdit(FigureNativeRecord& record) {
    // The request is cleared before it is carried out, so it is served once even if reopening
    // leads back here. The text may be gone by now, hence the test for null below.
    const double text = std::exchange(record.pendingEditText, -1);
    auto* object = text == -1 ? nullptr : static_cast<GObject_tag*>(handle2pointer(text));
    if (object) set_text_editing(object, get_text_editing(object));
}

// The change stays pending while the window is hidden, and each pass asks for another one. Once
// the window shows, the deferred menu rebuild is left to updateBars, which comes next.
void followPalette(GObject_tag* figure, FigureNativeRecord& record) {
    if (!record.paletteChangePending) return;
    if (wm_IsWindowShowing(record.window)) {
        record.paletteChangePending = false;
        record.menuRebuildDeferred = true;
        refreshControlColors(figure);
    } else {
        markRootUpdatePending();  // until it is shown
    }
}

void updateBars(GObject_tag* figure) {
    const FigureNativeRecord& record = *figureNativeRecord(figure);
    // Decided before the rebuild, so that nothing the rebuild does to the flag matters. In a Java
    // frame a menu rebuild takes the place of the tool bar update; other windows get both.
    const bool rebuildsAll = record.menuRebuildDeferred && QKV_IsJavaFrame(record.window);
    if (record.menuRebuildDeferred) rebuildFigureMenus(figure, true);
    if (!rebuildsAll) updateToolBarPeers(figure);
}

// The caller has checked that the window is live, so the first step uses the record directly. The
// palette comes before the bars because it may request a menu rebuild. Modal figures skip the
// bars, and the renderer is chosen anew only if an expose is waiting.
void bringUpToDate(const ObjectRef& figure) {
    const FigureResizeSkipGuard quiet(figure.get());
    reopenTextEdit(*figureNativeRecord(figure.get()));
    if (liveWindow(figure)) followPalette(figure.get(), *figureNativeRecord(figure.get()));
    if (liveWindow(figure) && figureDataOf(figure.get()).windowStyle != STYLE_MODAL) updateBars(figure.get());
    if (WinRec* window = liveWindow(figure); window && wm_IsExposePending(window)) updateFigureRenderer(figure.get());
}

}  // namespace

// Withdrawing the request leaves the root's own flag as it is.
void set_figure_UpdateEventPending(GObject_tag* figure, int pending) {
    if (FigureData* data = figureData(figure)) data->updateEventPending = pending != 0;
    if (pending) markRootUpdatePending();
}

void figureUpdateListener(double) {
    static bool isRunning = false;
    if (isRunning) return markRootUpdatePending();  // the nested commit has cleared the flag
    const utInterruptMode deferred(0);
    // The destructor resets the flag even if an exception ends the pass; otherwise later commits
    // would all return early.
    struct Running {
        Running() { isRunning = true; }
        ~Running() { isRunning = false; }
    } const running;

    // The list is fixed for all three loops. Figures created meanwhile are not in it, and those
    // destroyed are skipped by the tests in each loop.
    const std::vector<ObjectRef> figures = allFigures();
    for (const ObjectRef& figure : figures)
        if (liveWindow(figure)) bringUpToDate(figure);

    const CurrentWindowGuard current;
    for (const ObjectRef& figure : figures)
        if (WinRec* window = liveWindow(figure); window && !QKV_IsJavaFrame(window))
            figureWindowResizeCheck(window, false);
    for (const ObjectRef& figure : figures) {
        if (!figure || !get_figure_UpdateEventPending(figure.get())) continue;
        // Cleared before sending, so that a listener can request another event for the next
        // commit. A figure without a live window loses its request without an event.
        set_figure_UpdateEventPending(figure.get(), false);
        if (liveWindow(figure)) sendFigureEvent(figure.interface(), getFigureUpdateEventInfo());
    }
}
