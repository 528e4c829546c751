// Buttons, wheel and motion of the pointer, translated into the layer's events and queued. This includes what controls
// forward to their figure.
#include <Xm/CascadeB.h>
#include <Xm/DrawingA.h>
#include <Xm/List.h>
#include <Xm/PushB.h>
#include <Xm/ScrollBar.h>
#include <Xm/Text.h>
#include <Xm/TextF.h>
#include <Xm/ToggleB.h>

#include <algorithm>
#include <cstdlib>

#include "platform/window/window_state.h"
#include "platform/window/x11/input_events.h"

namespace {

constexpr EventMask pointerMask = ButtonPressMask | ButtonReleaseMask | PointerMotionMask;
constexpr int wheelLines = 3;

int heldButton(unsigned state) {
    return state & Button1Mask ? 1 : state & Button2Mask ? 2 : state & Button3Mask ? 3 : 0;
}

struct Click {
    WinRec* window;
    unsigned button;
    Time time;
    int x, y;
};
Click lastClick = {};

bool isDoubleClick(WinRec* window, const XButtonEvent& press) {
    const bool twice = lastClick.window == window && lastClick.button == press.button &&
                       press.time - lastClick.time <= Time(ZJR_GetDblTime()) &&
                       std::abs(press.x_root - lastClick.x) <= 4 && std::abs(press.y_root - lastClick.y) <= 4;
    lastClick = twice
                    ? Click{}
                    : Click{window, press.button, press.time, press.x_root, press.y_root};  // a third click starts anew
    return twice;
}

void queueButton(WinRec* window, XEvent& event, int x, int y) {
    const XButtonEvent& button = event.xbutton;
    const int modifiers = modifiersOf(button.state);
    UI_EventRecord record(window);
    if (button.button == 4 || button.button == 5) {
        if (event.type == ButtonRelease) return;
        record.initializeScrollWheel(x, y, modifiers, button.button == 4 ? -1 : 1, wheelLines);
    } else if (button.button > 5) {
        return;
    } else if (event.type == ButtonPress) {
        record.initializeButtonDown(static_cast<int>(button.button), x, y, modifiers, isDoubleClick(window, button));
    } else {
        record.initializeButtonUp(static_cast<int>(button.button), x, y, modifiers);
    }
    queueNative(record, event, button.time);
}

void queuePointer(const ZjrXWindow* record, XEvent& event, int x, int y) {
    if (event.type != MotionNotify) return queueButton(record->window, event, x, y);
    UI_EventRecord motion(record->window);
    motion.initializeButtonMotion(heldButton(event.xmotion.state), x, y, modifiersOf(event.xmotion.state));
    queueNative(motion, event, event.xmotion.time);
}

// The third button is the figure's, which may open a context menu. So is the wheel, where nothing scrolls.
bool isLeftToFigure(Widget widget, const XButtonEvent& press) {
    if (press.button != Button4 && press.button != Button5) return press.button == Button3;
    int lines = XmSINGLE_LINE_EDIT;
    if (XmIsText(widget)) XtVaGetValues(widget, XmNeditMode, &lines, nullptr);
    return lines == XmSINGLE_LINE_EDIT && !XmIsList(widget) && !XmIsScrollBar(widget);
}

bool isForTextWithKeyboard(const XButtonEvent& press) {
    const Widget text = XtWindowToWidget(press.display, press.window);
    return text && (XmIsText(text) || XmIsTextField(text)) && !isLeftToFigure(text, press) &&
           XmGetFocusWidget(text) == text;
}

XtEventDispatchProc usualDispatcher = nullptr, usualReleaseDispatcher = nullptr;
const ZjrXWindow* pressedWindow = nullptr;

// Others act at the press, and go on while they are held down.
bool actsAtRelease(Widget widget) {
    return widget &&
           (XmIsPushButton(widget) || XmIsToggleButton(widget) || XmIsList(widget) || XmIsDrawingArea(widget));
}

// Every press outside the text that is typed into goes through here, whatever widget it is for.
Boolean dispatchPress(XEvent* event) {
    const auto pressed = [&] { return XtWindowToWidget(event->xbutton.display, event->xbutton.window); };
    const uint64_t before = newestEntry();
    if (!isForTextWithKeyboard(event->xbutton)) confirmTyping();
    // The Callback of a menu runs while it opens, ahead of the queue.
    if (const Widget menu = pressed(); menu && XmIsCascadeButton(menu)) deliverNewerThan(before);
    const Widget widget = pressed();
    pressedWindow = actsAtRelease(widget) ? recordAround(widget) : nullptr;
    return usualDispatcher(event);
}

Boolean dispatchRelease(XEvent* event) {
    const Boolean result = usualReleaseDispatcher(event);
    const ZjrXWindow* released = std::exchange(pressedWindow, nullptr);
    if (MotifPeer* peer = isXWindow(released) ? motifPeerOf(released->window) : nullptr) peer->switchWidgets();
    return result;
}

void onPointer(Widget work, XtPointer data, XEvent* event, Boolean* goOn) {
    const auto* record = static_cast<ZjrXWindow*>(data);
    if (event->xany.window != XtWindow(work)) return;
    if (event->type == ButtonPress && event->xbutton.button == Button1) {
        ZJR_GiveKeyboardTo(work);
        *goOn = False;  // the drawing area would pass the keyboard on to its first control
    }
    queuePointer(record, *event, event->xbutton.x, event->xbutton.y);
}

// Forwards a control's event to the figure, with its position relative to the drawing area.
void handOn(Widget widget, XtPointer data, XEvent* event) {
    const auto* record = static_cast<ZjrXWindow*>(data);
    if (!isXWindow(record) || !widget)  // controls outlive their window for a moment while a callback runs
        return;
    Position x = 0, y = 0;
    XtTranslateCoords(record->work, 0, 0, &x, &y);
    queuePointer(record, *event, event->xbutton.x_root - x, event->xbutton.y_root - y);
}

}  // namespace

void queueNative(UI_EventRecord& record, const XEvent& event, Time time) {
    record.setNativeEvent(event);
    record.setTime(static_cast<long>(time));
    queueEvent(record);
}

void watchPresses(Display* display) {
    usualDispatcher = XtSetEventDispatcher(display, ButtonPress, dispatchPress);
    usualReleaseDispatcher = XtSetEventDispatcher(display, ButtonRelease, dispatchRelease);
}

bool isPressed(const ZjrXWindow& record) { return pressedWindow == &record; }

void installPointerHandlers(ZjrXWindow* record) {
    XtAddEventHandler(record->work, pointerMask, False, onPointer, record);
}

void removePointerHandlers(ZjrXWindow* record) {
    XtRemoveEventHandler(record->work, pointerMask, False, onPointer, record);
    if (lastClick.window == record->window) lastClick = {};
    if (pressedWindow == record) pressedWindow = nullptr;  // the next record may lie at the same address
}

void HandleMotion(Widget widget, XtPointer data, XEvent* event, Boolean*) {
    if (event->type == MotionNotify) handOn(widget, data, event);
}
void HandleBRelease(Widget widget, XtPointer data, XEvent* event, Boolean*) {
    if (event->type == ButtonRelease) handOn(widget, data, event);
    ClearButtondownOwner();
}
void HandleB3Propagate(Widget widget, XtPointer data, XEvent* event, Boolean*) {
    if ((event->type == ButtonPress || event->type == ButtonRelease) && isLeftToFigure(widget, event->xbutton))
        handOn(widget, data, event);
}
void HandleInput(Widget widget, XtPointer data, XEvent* event, Boolean*) {
    const auto* record = static_cast<ZjrXWindow*>(data);
    if (event->type == ButtonPress) handOn(widget, data, event);
    if ((event->type == KeyPress || event->type == KeyRelease) && isXWindow(record)) queueFigureKey(record, *event);
}
// Needed because a menu that opened on the press consumes the release.
void ClearButtondownOwner() { pointerState().buttons = 0; }

int ZJR_GetDblTime() {
    constexpr int comfortable = 400;  // the toolkit's own 200 is too short for most hands
    Display* display = ZJR_GetRootDisplayInfo()->getXDisplay();
    return display ? std::max(comfortable, XtGetMultiClickTime(display)) : comfortable;
}
void ZJR_reset_double_click_timer() { lastClick = {}; }
