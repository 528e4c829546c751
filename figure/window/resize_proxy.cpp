/*
 * Sends requests for a new place, size or style to a figure's window, and knows whether an answer
 * is still due. Where the window layer reports changes itself, a request is followed by an echo.
 * Otherwise the window is measured before and after the move, and a queued call reports the
 * difference. The numbers of the last posted and the last applied request show whether such a call
 * is outstanding, and the flush before a position is read relies on that.
 */
#include "figure/window/resize_proxy.h"

#include "figure/window/guards.h"
#include "include/internal/axes_services.h"
#include "platform/java/frames.h"
#include "platform/window/drawing/rectangles.h"
#include "platform/window/events/queue.h"

namespace qv {

bool FigureResizeProxy::reportsGeometryChanges() const {
    if (!QKV_IsJavaFrame(window_)) return true;
    const GObject_tag* figure = win_to_figure(window_);
    return wm_GetWindowsShowing(window_) && figure && figure->visible && !get_figure_ResizeFcnHold(figure);
}

bool FigureResizeProxy::isResizePending() const {
    if (!QKV_IsJavaFrame(window_) || QKV_AreThereWindowsBeingPainted()) return false;
    // One of the three is enough. With request 3 posted and 2 applied, for example, a report is
    // still in the queue.
    return !qkv::Echo::hasEchoReturned(echo_) || postedRequest_ > appliedRequest_ || QKV_getWaitForResize(window_);
}

void FigureResizeProxy::setWindowStyle(int style) {
    wm_SetWindowStyle(window_, style);
    echo_ = qkv::Echo::fireEcho(true);
}

void FigureResizeProxy::setResizable(bool on) {
    wm_SetWindowResize(window_, on);
    echo_ = qkv::Echo::fireEcho(true);
}

FigureResizeProxy::Request FigureResizeProxy::makeRequest(bool sizeChanged) const {
    // The number is just a proposal until request() stores it in postedRequest_. If the window did
    // not change, the next request gets the same number.
    Request made = {{}, {}, sizeChanged, postedRequest_ + 1};
    QKV_GetWindowRect(window_, &made.inner);
    QKV_GetWindowOuterRect(window_, &made.outer);
    return made;
}

void FigureResizeProxy::request(FigureRect which, const zkrect& place) {
    const auto move = which == FigureRect::outer ? wm_SetWindowOuterRect : wm_SetWindowRect;
    if (reportsGeometryChanges()) {
        move(window_, &place);
        echo_ = qkv::Echo::fireEcho(true);
        return;
    }
    const Request before = makeRequest(false);
    const bool wasSkipping = wm_SkipResize(window_, true);  // or the layer would report it as well
    move(window_, &place);
    wm_SkipResize(window_, wasSkipping);
    Request made = makeRequest(false);
    // If reports were already being skipped on entry, this move stays unreported too. An unchanged
    // window needs no report, and leaves nothing pending.
    if (wasSkipping || (made.inner == before.inner && made.outer == before.outer)) return;
    made.sizeChanged = !guiAreRectsSameSize(&made.inner, &before.inner);
    postedRequest_ = made.number;
    queueCall(
        [figure = ObjectRef(win_to_figure(window_)), made] {
            // The proxy is looked up again through the figure instead of capturing `this`, because
            // the window and its proxy may be gone when the call runs.
            if (FigureResizeProxy* proxy = win_get_ResizeProxy(gf_window(figure.get()))) proxy->apply(made);
        },
        nullptr);
}

// The proxy may be destroyed meanwhile.
void FigureResizeProxy::apply(Request request) {
    // Must come before the report, whose callbacks may destroy this proxy or ask whether a resize
    // is pending.
    appliedRequest_ = request.number;
    // The newest request is measured afresh, while an older one reports the rectangles it was
    // posted with. The flag for a changed size is kept in both cases.
    if (request.number == postedRequest_)
        request = makeRequest(request.sizeChanged);  // the user may have moved it since
    const zkrect drawable = {0, 0, request.inner.bottom - request.inner.top, request.inner.right - request.inner.left};
    windowResizedWithRects(&request.inner, &request.outer, &drawable, request.sizeChanged);
}

}  // namespace qv

qv::FigureResizeProxy* win_get_ResizeProxy(WinRec* window) {
    const FigureWinClsData* data = figureWindowData(window);
    return data ? data->resizeProxy.get() : nullptr;
}

bool figureFlushWindowEvents(WinRec* window) {
    const qv::FigureResizeProxy* proxy = win_get_ResizeProxy(window);
    if (!proxy || !proxy->isResizePending()) return false;
    const qv::ObjectRef figure(win_to_figure(window));
    if (!figure) return true;
    // Events are not handled in the middle of drawing, an update of the axes or printing. The
    // resize then stays pending, and the caller reads the position as it is.
    if (figureNativeRecord(figure.get())->exposes > 0 || isAxesUpdateRunning() || wm_GetPrintingFlag(window))
        return false;
    {
        const FigureExposeHoldGuard held(figure.get());
        ws_ProcessPendingEventsWaitForWindows(0);
    }
    // Handling the events may have run callbacks that deleted the figure, so the reference is
    // asked again.
    return !figure;
}
