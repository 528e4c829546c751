// waitforbuttonpress: stops until the user presses a key (1) or a mouse button (0) in a figure.
#include "figure/input/input.h"
#include "figure/window/native_record.h"
#include "include/internal/root_services.h"
#include "object_model/gateways/gateways.h"
#include "object_model/startup/library_startup.h"
#include "platform/java/frames.h"
#include "platform/window/window_proxies.h"

using qv::ObjectRef;

namespace {

enum class Press { none = -1, button = 0, key = 1 };

// Restores the arrow after an error, since a script that set its own pointer for the wait no longer can.
class PointerReset {
public:
    explicit PointerReset(GObject_tag* figure) : figure_(figure) {}
    ~PointerReset() {
        GObject_tag* figure = figure_.get();
        WinRec* window = gf_window(figure);
        if (std::uncaught_exceptions() == exceptions_ || !window) return;
        if (std::exchange(figureDataOf(figure).pointer, int(POINTER_ARROW)) != POINTER_ARROW) {
            sf_CrosshairPoint(figure, {-1, -1});
            wm_ChangeCursor(window, POINTER_ARROW);
        }
        wm_CauseExpose(window);
    }
    PointerReset(const PointerReset&) = delete;

private:
    ObjectRef figure_;
    int exceptions_ = std::uncaught_exceptions();
};

// Returns null if nothing was pressed, or if the press's figure no longer exists.
UI_EventRecord* nextPress(WinRec* window, ObjectRef& figure) {
    bool namesWindow = false;
    UI_EventRecord* event;
    {
        const utInterruptMode deferred(0);
        event = ws_WaitForKeyOrButtonpress(window, &namesWindow);
    }
    if (utIsInterruptPending()) {
        utSetInterruptPending(0);
        dqErrorMsgIdAndTxt("ZEVRA:waitforbuttonpress:Interrupted", "Interrupted");
    }
    if (!event) return nullptr;
    figure = ObjectRef(namesWindow && event->getWinRec() ? win_to_figure(event->getWinRec())
                                                         : findFirstVisibleFigureChild(get_root_object()));
    return figure && gf_window(figure.get()) ? event : nullptr;
}

Press takePress(GObject_tag* figure, UI_EventRecord* event) {
    switch (wm_get_event_type(gf_window(figure), event)) {
        case UIEV_KEY_DOWN:  // half a character is not a key yet
            return figureRecordKeyPress(figure, event) == KeyCharacter::complete ? Press::key : Press::none;
        case UIEV_BUTTON_DOWN: {
            UI_EventRecord forWindow = *event;  // put back for a native window, so that its callbacks run too
            const bool isPutBack = !QKV_IsJavaFrame(gf_window(figure));
            pressInFigure(figure, event);
            if (isPutBack) remember_event(&forWindow);
            return Press::button;
        }
        default:
            return Press::none;
    }
}

Press waitIn(const ObjectRef& current) {
    if (set_root_CurrentFigure(get_root_object(), current.get())) return Press::none;
    ws_ProcessPendingEvents(0);
    QKV_ReleaseKeys();
    if (!current) return Press::none;
    WinRec* window = gf_window(current.get());
    set_current_Window(window);

    const PointerReset reset(current.get());
    const FigureCounterRaised<&FigureData::keyForwardingBlocks> keysStay(current.get());
    ObjectRef pressed;
    Press press = Press::none;
    {
        const FigureCounterRaised<&FigureData::inputWaits> waiting(current.get());
        if (figureDataOf(current.get()).doubleBuffer) wm_CauseExpose(window);
        if (UI_EventRecord* event = nextPress(window, pressed)) press = takePress(pressed.get(), event);
    }
    if (press != Press::none && pressed) set_root_CurrentFigure(get_root_object(), pressed.get());
    return press;
}

// When the user has closed the last figure there is nothing to wait for; a new one would be a surprise.
void refuseToWaitWithoutFigure() {
    auto* proxy = gui_objects::WindowProxyRegistry::Find(WINOBJ_FIGURE);
    const char* message = nullptr;
    if (proxy && !proxy->okToKeepWaitingForKeyOrButtonPress(nullptr, &message))
        dqErrorMsgIdAndTxt("ZEVRA:Figure:Waitforbuttonpress", "%s", message);
}

void qvWaitforbuttonpress(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag**) {
    if (svIsEngineEvalMode())
        dqErrorMsgIdAndTxt("ZEVRA:Figure:Waitforbuttonpress",
                           "Waitforbuttonpress not available when using ZEVRA as Engine");
    qv::checkArgumentCounts({.maxInputs = 0}, nlhs, nrhs);
    Press press = waitIn(ObjectRef(currentFigureForCommand()));
    while (press == Press::none) {
        refuseToWaitWithoutFigure();
        press = waitIn(ObjectRef(currentFigureForCommand()));
    }
    if (nlhs > 0) plhs[0] = dqMakeDouble(static_cast<int>(press));
}
const qv::GatewaySlot slot("waitforbuttonpress", qvWaitforbuttonpress);

}  // namespace
