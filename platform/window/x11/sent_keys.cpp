// Synthetic input for widgets.
#include <X11/XKBlib.h>
#include <Xm/ScrollBar.h>

#include "platform/window/display_link.h"
#include "platform/window/events/events.h"
#include "platform/window/x11/key_codes.h"
#include "platform/window/x11/toolkit.h"

// Runs the function before it returns, but inside the dispatch of a made-up message, so that the
// toolkit is handling an event meanwhile. Without a display or shell the function is not run at
// all.
void ZJR_RunAsEvent(const std::function<void()>& function) {
    if (!displayOpened()) return;
    const Widget shell = ZJR_GetRootDisplayInfo()->appShell();
    if (!shell) return;  // lost just now
    XEvent message = {};
    message.xclient.type = ClientMessage;
    message.xclient.display = XtDisplay(shell);
    message.xclient.window = XtWindow(shell);
    struct Call {
        const std::function<void()>* waiting;  // null once it runs, because it may call ZJR_RunAsEvent again
        std::exception_ptr error;              // must not pass through the toolkit
    } call = {&function, nullptr};
    // While a nested call dispatches its own message, the handler of the outer call is still
    // installed and is called again. It then finds `waiting` null and does nothing.
    static constexpr XtEventHandler runOnce = [](Widget, XtPointer data, XEvent*, Boolean*) {
        auto& own = *static_cast<Call*>(data);
        try {
            if (own.waiting) (*std::exchange(own.waiting, nullptr))();
        } catch (...) {
            own.error = std::current_exception();
        }
    };
    // No event mask selects client messages, hence NoEventMask with True for the nonmaskable ones.
    XtAddEventHandler(shell, NoEventMask, True, runOnce, &call);
    XtDispatchEvent(&message);
    XtRemoveEventHandler(shell, NoEventMask, True, runOnce, &call);
    // Thrown only after the handler is gone, because its data lies in this stack frame.
    if (call.error) std::rethrow_exception(call.error);
}

// Ends a drag in the widget and everything below it, by calling the scroll bar's own action with a
// made-up release of the first button.
void ZJR_ReleaseScrollBars(Widget widget) {
    if (XmIsScrollBar(widget) && XtIsRealized(widget)) {
        XEvent release = {};
        release.xbutton.type = ButtonRelease;
        release.xbutton.display = XtDisplay(widget);
        release.xbutton.window = XtWindow(widget);
        release.xbutton.button = Button1;
        XtCallActionProc(widget, "Release", &release, nullptr, 0);
    }
    if (!XtIsComposite(widget)) return;
    WidgetList children = nullptr;
    Cardinal count = 0;
    XtVaGetValues(widget, XmNchildren, &children, XmNnumChildren, &count, nullptr);
    // Goes through a copy, as the list belongs to the widget and may change when a release runs
    // callbacks.
    for (const Widget child : std::vector(children, children + count)) ZJR_ReleaseScrollBars(child);
}

void ZJR_SendKeyToWidget(Widget widget, const UI_EventRecord& key) {
    if (!widget || !displayOpened() || !XtIsRealized(widget)) return;
    const UI_EventRecord::Details& given = key.details();
    const bool isPrintable = given.keyChar >= ' ' && given.keyChar < 0x7f;
    // Printable ASCII characters have the same numbers as their key symbols; other keys are looked
    // up by key code.
    const KeySym symbol = isPrintable ? given.keyChar : keySymbolOf(given.keyCode);
    Display* display = XtDisplay(widget);

    XEvent event = {};
    event.xkey.display = display;
    event.xkey.window = XtWindow(widget);
    event.xkey.root = DefaultRootWindow(display);
    event.xkey.same_screen = True;
    event.xkey.keycode = XKeysymToKeycode(display, symbol);
    if (event.xkey.keycode == 0) return;  // this keyboard has no such key
    // For 'A', the key yields 'a' without Shift, which differs from the symbol, so Shift is added
    // even if the record lacks it.
    const bool needsShift = XkbKeycodeToKeysym(display, event.xkey.keycode, 0, 0) != symbol;
    if (needsShift || given.modifiers & MOD_SHIFT) event.xkey.state |= ShiftMask;
    if (given.modifiers & MOD_CONTROL) event.xkey.state |= ControlMask;
    if (given.modifiers & MOD_ALT) event.xkey.state |= Mod1Mask;

    // The press may destroy the widget, so it is looked up again for the release.
    for (const int type : {KeyPress, KeyRelease}) {
        event.type = type;
        event.xkey.serial = LastKnownRequestProcessed(display);
        event.xkey.time = XtLastTimestampProcessed(display);
        // Goes straight to this widget, whichever one has the keyboard.
        if (Widget target = XtWindowToWidget(display, event.xkey.window))
            ZJR_RunAsEvent([&] { XtDispatchEventToWidget(target, &event); });
    }
}
