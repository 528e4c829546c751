// Input on the display, translated into the layer's events and queued. This includes input that controls forward to
// their figure.
#include <X11/StringDefs.h>
#include <X11/Xutil.h>
#include <Xm/CascadeB.h>
#include <Xm/DrawingA.h>
#include <Xm/List.h>
#include <Xm/PushB.h>
#include <Xm/ScrollBar.h>
#include <Xm/Text.h>
#include <Xm/TextF.h>
#include <Xm/ToggleB.h>
#include <Xm/XmIm.h>

#include <algorithm>
#include <cstdlib>
#include <ranges>
#include <unordered_map>

#include "platform/window/display_link.h"
#include "platform/window/events/queue.h"
#include "platform/window/window_state.h"
#include "platform/window/x11/key_codes.h"
#include "platform/window/x11/motif_peer.h"

// Makes Motif forget which widget had its focus. It is exported, but in no installed header.
extern "C" void _XmClearFocusPath(Widget);

namespace {

constexpr EventMask inputMask = KeyPressMask | KeyReleaseMask | ButtonPressMask | ButtonReleaseMask | PointerMotionMask;
constexpr int wheelLines = 3;

int modifiersOf(unsigned state) {
    const struct {
        unsigned mask;
        int modifier;
    } pairs[] = {{ControlMask, MOD_CONTROL}, {ShiftMask, MOD_SHIFT},   {Mod1Mask, MOD_ALT},
                 {LockMask, MOD_CAPS_LOCK},  {Mod2Mask, MOD_NUM_LOCK}, {Mod3Mask, MOD_SCROLL_LOCK}};
    int modifiers = 0;
    for (const auto& pair : pairs)
        if (state & pair.mask) modifiers |= pair.modifier;
    return modifiers;
}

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

void queueNative(UI_EventRecord& record, const XEvent& event, Time time) {
    record.setNativeEvent(event);
    record.setTime(static_cast<long>(time));
    queueEvent(record);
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

// Characters need an input context; without one only those of Latin-1 arrive.
XIC inputContext(const ZjrXWindow* record) {
    static XIM method = nullptr;
    static Display* display = nullptr;
    if (display != XtDisplay(record->work)) {
        display = XtDisplay(record->work);
        method = XOpenIM(display, nullptr, nullptr, nullptr);
    }
    static XIC context = nullptr;
    static Window client = 0;
    if (method && client != XtWindow(record->shell)) {
        if (context) XDestroyIC(context);
        client = XtWindow(record->shell);
        context = XCreateIC(method, XNInputStyle, XIMPreeditNothing | XIMStatusNothing, XNClientWindow, client,
                            XNFocusWindow, XtWindow(record->work), nullptr);
        if (context) XSetICFocus(context);
    }
    return context;
}

// The input context holds a dead key until its letter arrives, so it must exist before the first key.
void onFocusIn(Widget, XtPointer data, XEvent* event, Boolean*) {
    if (event->type == FocusIn) inputContext(static_cast<const ZjrXWindow*>(data));
}

std::string charactersOf(const ZjrXWindow* record, XEvent& event, KeySym* symbol) {
    char text[64] = "";
    int length = 0;
    if (event.type == KeyPress)
        if (XIC context = inputContext(record)) {
            Status status = 0;
            length = Xutf8LookupString(context, &event.xkey, text, sizeof text - 1, symbol, &status);
            if (status == XBufferOverflow) length = 0;
            return std::string(text, length);
        }
    length = XLookupString(&event.xkey, text, sizeof text - 1, symbol, nullptr);
    if (length == 1 && static_cast<uint8_t>(text[0]) >= 0x80)
        return {static_cast<char>(0xC0 | static_cast<uint8_t>(text[0]) >> 6),
                static_cast<char>(0x80 | (text[0] & 0x3F))};
    return std::string(text, length);
}

// The queued event names the window of the widget that it is for, wherever the pointer was.
void queueKey(const ZjrXWindow* record, XEvent event, Widget target, const std::string& text, KeySym symbol) {
    event.xkey.window = XtWindow(target);
    const KeySym plain = XLookupKeysym(&event.xkey, 0);  // the key's unshifted symbol
    const int code = keyCodeOf(plain) >= 0 ? keyCodeOf(plain) : keyCodeOf(symbol),
              modifiers = modifiersOf(event.xkey.state);
    // Figures assemble a two-byte character from two events. They cannot represent a longer one.
    const size_t events = text.size() == 2 ? 2 : 1;
    for (size_t i = 0; i < events; ++i) {
        const int character = text.size() > 2 || text.empty() ? 0 : static_cast<uint8_t>(text[i]);
        UI_EventRecord key(record->window);
        if (event.type == KeyPress)
            key.initializeKeyDown(code, character, modifiers);
        else
            key.initializeKeyUp(code, character, modifiers);
        queueNative(key, event, event.xkey.time);
    }
}

void queueKey(const ZjrXWindow* record, XEvent event, Widget target) {
    KeySym symbol = NoSymbol;
    const std::string text = charactersOf(record, event, &symbol);
    queueKey(record, event, target, text, symbol);
}

void translate(const ZjrXWindow* record, XEvent& event, int x, int y) {
    switch (event.type) {
        case KeyPress:
        case KeyRelease:
            queueKey(record, event, record->work);
            break;
        case ButtonPress:
        case ButtonRelease:
            queueButton(record->window, event, x, y);
            break;
        case MotionNotify: {
            UI_EventRecord motion(record->window);
            motion.initializeButtonMotion(heldButton(event.xmotion.state), x, y, modifiersOf(event.xmotion.state));
            queueNative(motion, event, event.xmotion.time);
            break;
        }
    }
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

// The toolkit diverts the accelerators of menus from the widget that has the keyboard. The event names that one, too.
void queueAccelerator(const ZjrXWindow* record, XEvent event) {
    const Widget focused = XtGetKeyboardFocusWidget(record->shell);
    if (focused == record->editBox) return;  // no callback is told of the keys for a text that is edited in place
    event.xkey.subwindow = XtWindow(focused);
    queueKey(record, event, record->top);
}

bool isOfferingKey = false;  // a key that the figure has had is being sent to the menus

void onInput(Widget widget, XtPointer data, XEvent* event, Boolean* goOn) {
    if (isOfferingKey) return;
    const auto* record = static_cast<ZjrXWindow*>(data);
    // Keys are accepted whichever window they name: they go to the focus widget wherever the pointer is.
    const bool isKey = event->type == KeyPress || event->type == KeyRelease;
    if (!isKey && event->xany.window != XtWindow(widget)) return;
    if (isKey && widget == record->top) return queueAccelerator(record, *event);
    if (event->type == ButtonPress && event->xbutton.button == Button1) {
        ZJR_GiveKeyboardTo(record->work);
        *goOn = False;  // the drawing area would pass the keyboard on to its first control
    }
    translate(record, *event, event->xbutton.x, event->xbutton.y);
}

// Forwards a control's event to the figure, with its position relative to the drawing area.
void handOn(Widget widget, XtPointer data, XEvent* event) {
    const auto* record = static_cast<ZjrXWindow*>(data);
    if (!isXWindow(record) || !widget)  // controls outlive their window for a moment while a callback runs
        return;
    Position x = 0, y = 0;
    XtTranslateCoords(record->work, 0, 0, &x, &y);
    translate(record, *event, event->xbutton.x_root - x, event->xbutton.y_root - y);
}

using KeyReceiver = void(Widget, UI_EventRecord&);
std::unordered_map<Widget, KeyReceiver*>& keyReceivers() {
    static auto& receivers = *new std::unordered_map<Widget, KeyReceiver*>;
    return receivers;
}

bool isComposed(const XEvent& event) { return event.type == KeyPress && event.xkey.keycode == 0; }

// A text has an input context of its own, which gives out a composed character only once.
void onInsertion(Widget text, XtPointer, XtPointer data) {
    const auto& change = *static_cast<XmTextVerifyCallbackStruct*>(data);
    const ZjrXWindow* record = recordAround(text);
    if (record && change.event && isComposed(*change.event) && change.text->ptr)
        queueKey(record, *change.event, text, std::string(change.text->ptr, change.text->length), NoSymbol);
}

void onKeyInWidget(Widget widget, XtPointer, XEvent* event, Boolean* goOn) {
    const ZjrXWindow* record = recordAround(widget);
    const bool isLeftToContext =
        record && (XmIsText(widget) ? isComposed(*event) : XFilterEvent(event, XtWindow(record->work)));
    if (record && !isLeftToContext) queueKey(record, *event, widget);
    if (isPressAwaited()) *goOn = False;  // the space bar would press the button that has started the wait
}

void onKeyInHolder(Widget holder, XtPointer, XEvent* event, Boolean*) {
    const ZjrXWindow* record = recordAround(holder);
    if (record && !XFilterEvent(event, XtWindow(record->work))) queueKey(record, *event, record->work);
}

// A widget that is never shown takes the keys for the figure. If the drawing area had the focus, they would go to
// whichever control lies under the pointer.
Widget keyboardHolder(const ZjrXWindow* record) {
    constexpr const char* name = "keyboard";
    if (const Widget known = XtNameToWidget(record->work, name)) return known;
    const Widget holder = XtVaCreateWidget(name, coreWidgetClass, record->work, XtNwidth, 1, XtNheight, 1, nullptr);
    XtAddEventHandler(holder, KeyPressMask | KeyReleaseMask, False, onKeyInHolder, nullptr);
    ZJR_OverrideNavigationTranslations(holder);
    XtRealizeWidget(holder);
    return holder;
}

// Whenever a control comes or goes, Motif asks the server about each window that lies over the widget that it
// remembers.
void rememberTopmostControl(const ZjrXWindow* record) {
    for (const Window window : ZJR_WindowsIn(record->work) | std::views::reverse) {
        const Widget control = XtWindowToWidget(XtDisplay(record->work), window);
        if (control && XmIsTraversable(control) && XmProcessTraversal(control, XmTRAVERSE_CURRENT)) return;
    }
    XmProcessTraversal(record->shell, XmTRAVERSE_CURRENT);  // a tool, perhaps
}

}  // namespace

void ZJR_ReceiveKeys(Widget widget, KeyReceiver* receiver) {
    keyReceivers()[widget] = receiver;
    XtAddEventHandler(widget, KeyPressMask | KeyReleaseMask, False, onKeyInWidget, nullptr);
    if (XmIsText(widget))
        XtAddCallback(widget, XmNmodifyVerifyCallback, onInsertion, nullptr);
    else
        XmImUnregister(widget);  // a list has a context, too, but the figure's will do
    XtAddCallback(
        widget, XmNdestroyCallback, [](Widget gone, XtPointer, XtPointer) { keyReceivers().erase(gone); }, nullptr);
}

bool deliverKeyToWidget(UI_EventRecord& key) {
    const XEvent* native = key.nativeEvent();
    if (!native || (native->type != KeyPress && native->type != KeyRelease) || !displayOpened()) return false;
    Widget widget = XtWindowToWidget(native->xkey.display, native->xkey.window);
    if (const ZjrXWindow* record = recordAround(widget); record && widget == record->top)
        widget = XtWindowToWidget(native->xkey.display, native->xkey.subwindow);
    const auto found = keyReceivers().find(widget);
    if (found == keyReceivers().end()) return false;
    found->second(found->first, key);
    return true;
}

// Motif cannot give the focus to a drawing area that has controls. It still records its last widget as focused and
// would not move the focus back there, so the focus is also set through Xt.
void ZJR_GiveKeyboardTo(Widget widget) {
    ZjrXWindow* record = displayOpened() ? recordAround(widget) : nullptr;
    MotifPeer* peer = record ? motifPeerOf(record->window) : nullptr;
    if (!peer) return;
    if (widget == record->work)
        XtSetKeyboardFocus(record->shell, keyboardHolder(record));
    else if (XmProcessTraversal(widget, XmTRAVERSE_CURRENT))
        XtSetKeyboardFocus(record->shell, widget);
    else
        return;
    peer->figureHasKeyboard = widget == record->work;
}

// Motif would look for another widget to focus, and ask the server about every one.
void ZJR_TakeKeyboardFrom(Widget dying) {
    const ZjrXWindow* record = displayOpened() ? recordAround(dying) : nullptr;
    const MotifPeer* peer = record ? motifPeerOf(record->window) : nullptr;
    const auto isInside = [dying](Widget widget) {
        while (widget && widget != dying) widget = XtParent(widget);
        return widget != nullptr;
    };
    // The toolkit below Motif has a function for this, too, but it can return a widget that is gone.
    if (!peer || !isInside(XmGetFocusWidget(record->shell))) return;
    if (!peer->figureHasKeyboard) ZJR_GiveKeyboardTo(record->work);
    if (const Widget focus = XmGetFocusWidget(record->shell); isInside(focus)) _XmClearFocusPath(focus);
}

// While Motif has no widget to remember, it gives the keyboard to the next control that changes in any way.
void ZJR_KeepKeyboardInFigure(ZjrXWindow* record) {
    const MotifPeer* peer = displayOpened() && record ? motifPeerOf(record->window) : nullptr;
    if (!peer || !peer->figureHasKeyboard) return;
    if (!XmGetFocusWidget(record->shell)) rememberTopmostControl(record);
    XtSetKeyboardFocus(record->shell, keyboardHolder(record));
}

void watchPresses(Display* display) {
    usualDispatcher = XtSetEventDispatcher(display, ButtonPress, dispatchPress);
    usualReleaseDispatcher = XtSetEventDispatcher(display, ButtonRelease, dispatchRelease);
}

bool isPressed(const ZjrXWindow& record) { return pressedWindow == &record; }

void installInputHandlers(ZjrXWindow* record) {
    XtAddEventHandler(record->work, inputMask, False, onInput, record);
    // Keys go to whatever has the focus inside the shell; with no control there it is the shell itself.
    XtAddEventHandler(record->shell, KeyPressMask | KeyReleaseMask, False, onInput, record);
    // The toolkit diverts the accelerators of menus to the top widget. The key event comes before the menu's action.
    XtInsertEventHandler(record->top, KeyPressMask | KeyReleaseMask, False, onInput, record, XtListHead);
    XtAddEventHandler(record->shell, FocusChangeMask, False, onFocusIn, record);
}

void removeInputHandlers(ZjrXWindow* record) {
    XtRemoveEventHandler(record->work, inputMask, False, onInput, record);
    XtRemoveEventHandler(record->shell, KeyPressMask | KeyReleaseMask, False, onInput, record);
    XtRemoveEventHandler(record->top, KeyPressMask | KeyReleaseMask, False, onInput, record);
    XtRemoveEventHandler(record->shell, FocusChangeMask, False, onFocusIn, record);
    if (lastClick.window == record->window) lastClick = {};
    if (pressedWindow == record) pressedWindow = nullptr;  // the next record may lie at the same address
}

// The menus listen for their accelerators on the top widget. A typed key gets there only while it is grabbed, and Motif
// releases the grab as soon as one of two items that share the key is removed.
void MotifPeer::offerKeyToMenus(const UI_EventRecord& key) {
    if (!displayOpened() || record.deactivated || !XtIsManaged(record.menuBar)) return;
    if (key.nativeEvent() && key.nativeEvent()->xany.window == XtWindow(record.top)) return;
    XSync(XtDisplay(record.top), False);  // Motif ignores a key with the serial number of the one before
    isOfferingKey = true;
    ZJR_SendKeyToWidget(record.top, key);
    isOfferingKey = false;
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
    if (event->type == KeyPress || event->type == KeyRelease || event->type == ButtonPress) handOn(widget, data, event);
}
// Needed because a menu that opened on the press consumes the release.
void ClearButtondownOwner() { pointerState().buttons = 0; }

int ZJR_GetDblTime() {
    constexpr int comfortable = 400;  // the toolkit's own 200 is too short for most hands
    Display* display = ZJR_GetRootDisplayInfo()->getXDisplay();
    return display ? std::max(comfortable, XtGetMultiClickTime(display)) : comfortable;
}
void ZJR_reset_double_click_timer() { lastClick = {}; }

void HandleWMClose(Widget, XtPointer data, XtPointer) {
    const auto* record = static_cast<ZjrXWindow*>(data);
    if (!isXWindow(record)) return;
    if (isBlocked(*record)) return raiseModalWindow();
    confirmTyping();
    if (!isXWindow(record)) return;
    UI_EventRecord close(record->window);
    close.initializeWindowEvent(UIEV_CLOSE);
    queueEvent(close);  // queued, because closing deletes the calling widget
}
