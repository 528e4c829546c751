// Keys on the display, translated into the layer's events and queued, and which widget gets them. What a control does
// not use for itself is forwarded to its figure.
#include <X11/StringDefs.h>
#include <X11/Xutil.h>
#include <Xm/Text.h>
#include <Xm/XmIm.h>

#include <ranges>
#include <unordered_map>

#include "platform/window/display_link.h"
#include "platform/window/x11/input_events.h"
#include "platform/window/x11/key_codes.h"

// Makes Motif forget which widget had its focus. It is exported, but in no installed header.
extern "C" void _XmClearFocusPath(Widget);

namespace {

constexpr EventMask keyMask = KeyPressMask | KeyReleaseMask;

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
        key.setTypedText(text);
        queueNative(key, event, event.xkey.time);
    }
}

void queueKey(const ZjrXWindow* record, XEvent event, Widget target) {
    KeySym symbol = NoSymbol;
    const std::string text = charactersOf(record, event, &symbol);
    queueKey(record, event, target, text, symbol);
}

// The toolkit diverts the accelerators of menus from the widget that has the keyboard. The event names that one, too.
void queueAccelerator(const ZjrXWindow* record, XEvent event) {
    const Widget focused = XtGetKeyboardFocusWidget(record->shell);
    if (focused == record->editBox) return;  // no callback is told of the keys for a text that is edited in place
    event.xkey.subwindow = XtWindow(focused);
    queueKey(record, event, record->top);
}

// A menu opens when its key is released, and only if Alt is still held. Most hands release both at once.
void holdAltUntilRelease(XKeyEvent& key) {
    static XKeyEvent pressed;
    if (key.type == KeyPress)
        pressed = key;
    else if (key.keycode == pressed.keycode)
        key.state |= pressed.state & Mod1Mask;
}

bool isOfferingKey = false;  // a key that the figure has had is being sent to the menus

// Accepted whichever window they name: they go to the focus widget wherever the pointer is.
void onKey(Widget widget, XtPointer data, XEvent* event, Boolean*) {
    if (isOfferingKey) return;
    const auto* record = static_cast<ZjrXWindow*>(data);
    if (widget != record->top) return queueKey(record, *event, record->work);
    queueAccelerator(record, *event);
    holdAltUntilRelease(event->xkey);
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

void ZJR_ReceiveKeys(Widget widget, KeyReceiver* receiver) {
    keyReceivers()[widget] = receiver;
    XtAddEventHandler(widget, keyMask, False, onKeyInWidget, nullptr);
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
    record->keyboardGiven = true;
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

void queueFigureKey(const ZjrXWindow* record, const XEvent& event) { queueKey(record, event, record->work); }

void installKeyHandlers(ZjrXWindow* record) {
    XtAddEventHandler(record->work, keyMask, False, onKey, record);
    // Keys go to whatever has the focus inside the shell; with no control there it is the shell itself.
    XtAddEventHandler(record->shell, keyMask, False, onKey, record);
    // The toolkit diverts the accelerators of menus to the top widget. The key event comes before the menu's action.
    XtInsertEventHandler(record->top, keyMask, False, onKey, record, XtListHead);
    XtAddEventHandler(record->shell, FocusChangeMask, False, onFocusIn, record);
}

void removeKeyHandlers(ZjrXWindow* record) {
    for (const Widget widget : {record->work, record->shell, record->top})
        XtRemoveEventHandler(widget, keyMask, False, onKey, record);
    XtRemoveEventHandler(record->shell, FocusChangeMask, False, onFocusIn, record);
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
