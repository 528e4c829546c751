// Updates Position and the layout of the axes after a change of the window, and runs the resize callbacks.
#include "bridges/dictionary_bridge.h"
#include "figure/figure_events.h"
#include "figure/input/input.h"
#include "figure/properties/position.h"
#include "figure/window/guards.h"
#include "include/internal/axes_services.h"
#include "include/internal/text_editing.h"
#include "include/property_access.h"
#include "object_model/listeners/callbacks.h"
#include "object_model/redraw.h"
#include "platform/window/drawing/rectangles.h"

using qv::ObjectRef;

namespace {

enum class Changes { none, place, size };  // of the inner or the outer rectangle
Changes changesOf(const zkrect& now, const zkrect& before) {
    if (now == before) return Changes::none;
    // Unequal rectangles of the same size differ in place alone. With edges in the order top,
    // left, bottom, right, {10, 10, 110, 210} after {20, 10, 120, 210} is a change of place, and
    // after {10, 10, 120, 210} one of size.
    return guiAreRectsSameSize(&now, &before) ? Changes::place : Changes::size;
}

// ActivePositionProperty does not change, and no request is sent back to the window.
void takeOver(const ObjectRef& figure, const zkrect& rect, FigureRect which) {
    const FigurePositionSetGuard reported(figure.get(), false);
    const FigurePositionLock activeOneStays(figure.get());
    setFigurePositionFromPixels(figure.get(), gf_ContainerRect(figure.get()), &rect, which);
}

void fireResizeEvent(const ObjectRef& figure, QBEventInfo* info) {
    // The reference is tested first, because the callbacks run before may have deleted the figure,
    // and its record must not be read then. An event that arrives while another is being sent is
    // dropped, not queued.
    if (!figure || figureNativeRecord(figure.get())->resizeEvents > 0) return;
    const FigureResizeEventGuard firing(figure.get());
    sendFigureEvent(figure.interface(), info);
}

}  // namespace

// Sends the resize event, runs ResizeFcn and sends the internal event, in that order. Each step
// can run code that deletes the figure, so the reference is tested again before the next one. The
// internal event is sent even if ResizeFcn was held back.
void figureDispatchResize(GObject_tag* object) {
    const ObjectRef figure(object);
    fireResizeEvent(figure, getResizeEventInfo());
    if (!figure) return;
    // A ResizeFcn that resizes its own figure does not run again for that.
    if (figureNativeRecord(object)->resizeFcns == 0 && !get_figure_ResizeFcnHold(object)) {
        const FigureResizeFcnGuard running(object);
        goCallInternalCallback(object, figureDataOf(object).resizeFcn.get(), "ResizeFcn", nullptr, nullptr, nullptr,
                               dqCreateDoubleMatrix(0, 0, 0));
    }
    fireResizeEvent(figure, getResizeEventInternalInfo());
}

// With `apply` false, Position and the layout follow the window, but the last rectangles are not
// stored. A later call with `apply` true therefore still finds the difference, and then moves the
// text editor and runs the callbacks.
void figureWindowResizeCheck(WinRec* window, bool apply) {
    const ObjectRef figure(win_to_figure(window));
    if (!figure) return;
    GObject_tag* object = figure.get();
    const utInterruptMode deferred(0);
    zkrect inner, outer;
    wm_GetWindowRect(window, &inner);
    wm_GetWindowOuterRect(window, &outer);
    zkrect &lastInner = *get_figure_LastWindowRect(object), &lastOuter = *get_figure_LastOuterRect(object);
    // Both results are needed before the assignments below, which overwrite the rectangles
    // compared here through the references.
    const Changes ofInner = changesOf(inner, lastInner), ofOuter = changesOf(outer, lastOuter);
    if (ofInner == Changes::none && ofOuter == Changes::none) return;
    if (apply) {
        // Stored before any callback runs, so that a nested check finds no difference and returns,
        // unless the window has changed again.
        lastInner = inner;
        lastOuter = outer;
    }

    if (ofInner != Changes::none) takeOver(figure, inner, FigureRect::inner);
    if (figure && ofOuter != Changes::none) takeOver(figure, outer, FigureRect::outer);
    if (!figure) return;

    // A hidden figure gets a new layout even if its window has merely moved. For a visible one
    // whose outer rectangle alone changed size, the layout is skipped but the resize callbacks
    // still run.
    const bool hasOnlyMoved = ofInner != Changes::size && object->visible;
    if (!hasOnlyMoved) {
        // The bounds start at zero: an inner rectangle of {50, 20, 350, 420} gives {0, 0, 300,
        // 400}.
        const zkrect bounds = {0, 0, inner.bottom - inner.top, inner.right - inner.left};
        sgo_bounds(object, &bounds);
        if (figure) recomputeAxesBelow(object);
        if (figure) GO_InvalObject(object);  // also what lies beside the objects that change
    }
    if (!apply) return;
    if (!hasOnlyMoved) qv::moveEditorToText(figure.get());
    if (figure && (!hasOnlyMoved || ofOuter == Changes::size)) figureDispatchResize(object);
}

void figureResizeHook(WinRec* window) { figureWindowResizeCheck(window, true); }

void figureWindowStyleChanged(WinRec* window, int style) {
    GObject_tag* figure = win_to_figure(window);
    if (goIsLiveObject(figure)) goSetInt(figure, "WindowStyle", style);
}
