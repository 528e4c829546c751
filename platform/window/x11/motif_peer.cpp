#include "platform/window/x11/motif_peer.h"

#include <X11/Shell.h>
#include <X11/StringDefs.h>
#include <X11/Xatom.h>
#include <X11/Xutil.h>
#include <Xm/DrawingA.h>
#include <Xm/Protocols.h>
#include <Xm/RowColumnP.h>

#include <algorithm>
#include <chrono>
#include <cstring>
#include <memory>
#include <utility>

#include "platform/core/utilities.h"
#include "platform/window/display_link.h"
#include "platform/window/drawing/internals.h"
#include "platform/window/drawing/pixel_canvas.h"
#include "platform/window/events/queue.h"
#include "platform/window/text/glyphs.h"
#include "platform/window/window_list.h"
#include "platform/window/window_state.h"
#include "platform/window/windows.h"
#include "platform/window/x11/managed_window.h"

namespace {

constexpr int tooltipDelay = 500;  // milliseconds
constexpr const char *windowState = "_NET_WM_STATE", *stayAbove = "_NET_WM_STATE_ABOVE";
constexpr long patience = 500;  // milliseconds that a window manager may take to carry out a request

long now() {
    using namespace std::chrono;
    return static_cast<long>(duration_cast<milliseconds>(steady_clock::now().time_since_epoch()).count());
}

MotifPeer* peerOf(const ZjrXWindow* record) { return record ? motifPeerOf(record->window) : nullptr; }

int widthOf(const zkrect& rect) { return std::clamp(rect.right - rect.left, 1, 32767); }
int heightOf(const zkrect& rect) { return std::clamp(rect.bottom - rect.top, 1, 32767); }

// Old window managers know no request to activate a window. Those that let the keyboard follow the pointer would leave
// a new figure without it.
void focusUnderOldManager(Widget shell) {
    Display* display = XtDisplay(shell);
    int count = 0;
    const std::unique_ptr<Atom, int (*)(void*)> names(XListProperties(display, DefaultRootWindow(display), &count),
                                                      XFree);
    const Atom modern = XInternAtom(display, "_NET_SUPPORTING_WM_CHECK", False);
    if (std::find(names.get(), names.get() + count, modern) != names.get() + count) return;
    XWindowAttributes root;
    const bool anyManager = XGetWindowAttributes(display, DefaultRootWindow(display), &root) &&
                            root.all_event_masks & SubstructureRedirectMask;
    if (anyManager) focusShell(shell);
}

bool hasKeyboard(Widget shell) {
    Window focus = 0;
    int revert = 0;
    XGetInputFocus(XtDisplay(shell), &focus, &revert);
    return focus == XtWindow(shell);
}

// The windows that have had the keyboard; the last one is at the end.
std::vector<const ZjrXWindow*>& keyboardHistory() {
    static auto& windows = *new std::vector<const ZjrXWindow*>;
    return windows;
}

// Modern window managers do this themselves when a window goes.
void returnKeyboardUnderOldManager() {
    const auto& history = keyboardHistory();
    const auto last = std::find_if(history.rbegin(), history.rend(), [](const ZjrXWindow* one) { return one->shown; });
    if (last != history.rend()) focusUnderOldManager((*last)->shell);
}

// A menu that is used by keyboard takes the keyboard for itself. A manager that has heard of nothing since then would
// give it to a new window as of an earlier time, which the server ignores.
void tellTimeOfLastInput() {
    if (keyboardHistory().empty()) return;
    const Widget shell = keyboardHistory().back()->shell;
    const unsigned long time = XtLastTimestampProcessed(XtDisplay(shell));
    XChangeProperty(XtDisplay(shell), XtWindow(shell), XInternAtom(XtDisplay(shell), "_NET_WM_USER_TIME", False),
                    XA_CARDINAL, 32, PropModeReplace, reinterpret_cast<const unsigned char*>(&time), 1);
}

void onStructure(Widget shell, XtPointer data, XEvent* event, Boolean*) {
    auto* record = static_cast<ZjrXWindow*>(data);
    if (event->type == MapNotify) {
        record->everMapped = record->shown;  // it may be hidden again by now
        if (record->shown) focusUnderOldManager(shell);
    }
    if (event->type == MapNotify || event->type == ConfigureNotify || event->type == ReparentNotify)
        if (MotifPeer* peer = peerOf(record)) peer->placeChanged();
}

void onFocus(Widget, XtPointer data, XEvent* event, Boolean*) {
    const auto* record = static_cast<ZjrXWindow*>(data);
    if (event->xfocus.mode == NotifyGrab || event->xfocus.mode == NotifyUngrab || event->xfocus.detail == NotifyPointer)
        return;
    if (event->type == FocusIn && isBlocked(*record)) {
        raiseModalWindow();
    } else if (event->type == FocusIn) {
        std::erase(keyboardHistory(), record);
        keyboardHistory().push_back(record);
    }
    UI_EventRecord focus(record->window);
    focus.initializeWindowEvent(event->type == FocusIn ? UIEV_ACTIVATE : UIEV_DEACTIVATE);
    queueEvent(focus);
}

// All that wait are answered at once, because each answer waits for the server.
void onExpose(Widget work, XtPointer data, XEvent* event, Boolean*) {
    MotifPeer* peer = peerOf(static_cast<ZjrXWindow*>(data));
    const auto rectOf = [](const XExposeEvent& exposed) {
        return zkrect{exposed.y, exposed.x, exposed.y + exposed.height, exposed.x + exposed.width};
    };
    zkrect all = rectOf(event->xexpose);
    unsigned long newest = event->xexpose.serial;
    for (XEvent next; XCheckTypedWindowEvent(XtDisplay(work), XtWindow(work), Expose, &next);) {
        const zkrect more = rectOf(next.xexpose);
        guiUnionRect(&all, &more, &all);
        newest = next.xexpose.serial;
    }
    if (peer) peer->presentLost(all, newest);
}

// A request to the window manager, of the kind that desktops agree on.
void askManager(Widget shell, const char* request, std::initializer_list<long> details) {
    Display* display = XtDisplay(shell);
    XEvent message = {};
    message.xclient.type = ClientMessage;
    message.xclient.window = XtWindow(shell);
    message.xclient.message_type = XInternAtom(display, request, False);
    message.xclient.format = 32;
    std::ranges::copy(details, message.xclient.data.l);
    XSendEvent(display, DefaultRootWindow(display), False, SubstructureNotifyMask | SubstructureRedirectMask, &message);
}

// Some window managers place a new window themselves unless the user has chosen its place.
void claimPlace(Widget shell) {
    XSizeHints hints = {};
    long supplied = 0;
    if (!XGetWMNormalHints(XtDisplay(shell), XtWindow(shell), &hints, &supplied)) return;
    hints.flags |= USPosition;
    XSetWMNormalHints(XtDisplay(shell), XtWindow(shell), &hints);
}

}  // namespace

bool isBlocked(const ZjrXWindow& record) { return record.deactivated || ModalDialogScope::anyIsInFront(); }

void focusShell(Widget shell) {
    XWindowAttributes attributes;
    if (XGetWindowAttributes(XtDisplay(shell), XtWindow(shell), &attributes) && attributes.map_state == IsViewable)
        XSetInputFocus(XtDisplay(shell), XtWindow(shell), RevertToPointerRoot, CurrentTime);
}

void raiseShell(Widget shell) {
    constexpr long asFromUser = 2;  // managers may refuse programs
    XMapRaised(XtDisplay(shell), XtWindow(shell));
    askManager(shell, "_NET_ACTIVE_WINDOW",
               {asFromUser, static_cast<long>(XtLastTimestampProcessed(XtDisplay(shell))), 0});
    focusUnderOldManager(shell);
}

void appearAbove(Widget shell, bool on) {
    const Atom above = XInternAtom(XtDisplay(shell), stayAbove, False);
    XChangeProperty(XtDisplay(shell), XtWindow(shell), XInternAtom(XtDisplay(shell), windowState, False), XA_ATOM, 32,
                    PropModeReplace, reinterpret_cast<const unsigned char*>(&above), on);
}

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

MotifPeer::MotifPeer(WinRec* window, zjrDisplayInformation* display)
    : image_(display->getXDisplay(), display->getVisual(), ZJR_GetDisplayDepth(display)) {
    record.window = window;
    record.display = display;
    record.colorTable = window->drawing.table;
    record.figureWindow = window->objectClass == WINOBJ_FIGURE;
    record.colormap = DefaultColormap(display->getXDisplay(), DefaultScreen(display->getXDisplay()));
    const zkrect& place = window->geometry.inner;
    record.shell =
        XtVaAppCreateShell("figure", "Zevra", topLevelShellWidgetClass, display->getXDisplay(), XmNmappedWhenManaged,
                           False, XmNdeleteResponse, XmDO_NOTHING, XmNallowShellResize, False, XmNinput, True, XmNx,
                           place.left, XmNy, place.top, XmNwidth, widthOf(place), XmNheight, heightOf(place), nullptr);
    XtVaSetValues(record.shell, XmNtoolTipEnable, True, XmNtoolTipPostDelay, tooltipDelay, XmNwmTimeout, patience,
                  nullptr);
    ZJR_SetDefaultFonts(record.shell);
    record.top = XtVaCreateManagedWidget("top", xmDrawingAreaWidgetClass, record.shell, XmNresizePolicy, XmRESIZE_NONE,
                                         XmNmarginWidth, 0, XmNmarginHeight, 0, XmNwidth, widthOf(place), XmNheight,
                                         heightOf(place), nullptr);
    XtAddCallback(record.top, XmNresizeCallback, onResize, this);
    record.menuBar = createBar(record, BarKind::menus);
    record.work = XtVaCreateManagedWidget("work", xmDrawingAreaWidgetClass, record.top, XmNresizePolicy, XmRESIZE_NONE,
                                          XmNmarginWidth, 0, XmNmarginHeight, 0, XmNwidth, widthOf(place), XmNheight,
                                          heightOf(place), nullptr);
    record.figureArea = record.popupParent = record.work;
    XtAddEventHandler(record.shell, StructureNotifyMask, False, onStructure, &record);
    XtAddEventHandler(record.shell, FocusChangeMask, False, onFocus, &record);
    XtAddEventHandler(record.work, ExposureMask, False, onExpose, &record);
    installKeyHandlers(&record);
    installPointerHandlers(&record);
    XmAddWMProtocolCallback(record.shell, XInternAtom(display->getXDisplay(), "WM_DELETE_WINDOW", False), HandleWMClose,
                            &record);

    XtRealizeWidget(record.shell);
    record.realized = true;
    // Task bars show the second name. The toolkit would leave that of its own class there.
    XClassHint names = {const_cast<char*>("figure"), const_cast<char*>("Zevra")};
    XSetClassHint(display->getXDisplay(), XtWindow(record.shell), &names);
    XSetWindowAttributes attributes{};
    attributes.background_pixmap = None;  // the server paints nothing: what was presented stays until the next present
    attributes.bit_gravity = NorthWestGravity;
    XChangeWindowAttributes(display->getXDisplay(), XtWindow(record.work), CWBackPixmap | CWBitGravity, &attributes);
    keepPixelsOfControls(record.work);
    xWindowList().push_back(&record);

    const AppearanceState& appearance = window->appearance;
    if (!appearance.title.empty()) setTitle(appearance.title.c_str());
    record.windowStyle = appearance.style;
    record.resizeStyle = appearance.resizable;
    if (appearance.pointer != 0) setCursor(appearance.pointer);
}

MotifPeer::~MotifPeer() {
    record.beingDestroyed = true;
    record.shown = false;
    std::erase(xWindowList(), &record);
    std::erase(keyboardHistory(), &record);
    utFree(record.title);
    utFree(record.savedFileName);
    for (Color_tag* color : record.menuColors) destroy_ColorPtr(color);
    if (!displayOpened()) return;  // the widgets were lost with the connection
    removeKeyHandlers(&record);
    removePointerHandlers(&record);
    XtRemoveCallback(record.top, XmNresizeCallback, onResize, this);
    XtRemoveEventHandler(record.shell, StructureNotifyMask, False, onStructure, &record);
    XtRemoveEventHandler(record.shell, FocusChangeMask, False, onFocus, &record);
    XtRemoveEventHandler(record.work, ExposureMask, False, onExpose, &record);
    XmRemoveWMProtocolCallback(record.shell, XInternAtom(XtDisplay(record.shell), "WM_DELETE_WINDOW", False),
                               HandleWMClose, &record);
    if (record.customCursor) XFreeCursor(XtDisplay(record.shell), record.customCursor);
    if (RC_IsArmed(record.menuBar)) {  // the toolkit would keep the grabs of an open menu, and read the freed menu bar
        XtUngrabKeyboard(record.menuBar, CurrentTime);
        XtUngrabPointer(record.menuBar, CurrentTime);
    }
    XtDestroyWidget(record.shell);
}

void MotifPeer::show(bool on) {
    if (!displayOpened()) return;
    record.shown = on;
    sent_ = {};  // the server has lost the picture, and reports no expose if another program has mapped the window
    sentBounds_ = {};
    if (on) {
        // Create the bars before mapping, so that the window does not jump right after it appears.
        if (auto* proxy = record.nativeChildrenChanged ? widgetProxy(record.window) : nullptr)
            proxy->completeAllWindowUiUpdates(record.window);
        // Hiding it has taken away its frame, and where that leaves the window depends on the window manager.
        frameSeen_ ? setRect(zkrect(record.window->geometry.inner), false) : layOut();
        appearAbove(record.shell, isAbove_ = record.windowStyle == modalWindowStyle);
        claimPlace(record.shell);
        tellTimeOfLastInput();
        XtMapWidget(record.shell);
        XtVaSetValues(record.shell, XmNwaitForWm, True, nullptr);
    } else {
        // A manager that is just letting go of the window may never answer, and the toolkit would wait for seconds.
        XtVaSetValues(record.shell, XmNwaitForWm, False, nullptr);
        const bool leavesKeyboard = record.windowStyle == modalWindowStyle && hasKeyboard(record.shell);
        XWithdrawWindow(XtDisplay(record.shell), XtWindow(record.shell), DefaultScreen(XtDisplay(record.shell)));
        if (leavesKeyboard) returnKeyboardUnderOldManager();
    }
    if (!on) record.everMapped = false;
}

void MotifPeer::raise() {
    if (displayOpened()) raiseShell(record.shell);
}

void MotifPeer::setRect(const zkrect& place, bool outer) {
    if (!displayOpened()) return;
    const zkrect& inner = record.window->geometry.inner;
    int dx = 0, dy = 0;
    ZJR_GetWorkWindowOffset(&record, &dx, &dy);
    record.outerPosition = outer;
    requested_ = inner;
    requestTime_ = now();
    placeIsStale_ = true;
    applySizeHints();  // before the size, which they might exclude
    // Static gravity: the position is the shell's own. With the other one it is the frame's.
    const int gravity = outer ? NorthWestGravity : StaticGravity, x = outer ? place.left : inner.left - dx,
              y = outer ? place.top : inner.top - dy, width = widthOf(inner) + dx, height = heightOf(inner) + dy;
    // In one request, since a manager that keeps windows on the screen would stop a low place for the former size.
    XtVaSetValues(record.shell, XmNwinGravity, gravity, XmNx, x, XmNy, y, XmNwidth, width, XmNheight, height, nullptr);
    // The toolkit leaves out what it believes to be so already, though an earlier request may still be changing it, and
    // with another gravity the same numbers mean another place.
    XMoveResizeWindow(XtDisplay(record.shell), XtWindow(record.shell), x, y, width, height);
    barsHeight_ = arrangeBars(record);
}

void MotifPeer::onResize(Widget, XtPointer data, XtPointer) {
    auto& peer = *static_cast<MotifPeer*>(data);
    peer.barsHeight_ = arrangeBars(peer.record);
}

void MotifPeer::applySizeHints() {
    const zkrect& inner = record.window->geometry.inner;
    int dx = 0, dy = 0;
    ZJR_GetWorkWindowOffset(&record, &dx, &dy);
    const bool fixed = !record.resizeStyle;
    const int none = XtUnspecifiedShellInt;
    XtVaSetValues(record.shell, XmNminWidth, fixed ? widthOf(inner) + dx : none, XmNminHeight,
                  fixed ? heightOf(inner) + dy : none, XmNmaxWidth, fixed ? widthOf(inner) + dx : none, XmNmaxHeight,
                  fixed ? heightOf(inner) + dy : none, nullptr);
}

void MotifPeer::setTitle(const char* given) {
    utFree(record.title);
    record.title = utStrdup(given);
    if (!displayOpened()) return;
    const std::string valid = validUtf8(given);  // window managers cut a title at the first invalid byte
    const char* title = valid.c_str();
    const Atom utf8 = XInternAtom(XtDisplay(record.shell), "UTF8_STRING", False);
    XtVaSetValues(record.shell, XmNtitle, title, XmNtitleEncoding, utf8, XmNiconName, title, XmNiconNameEncoding, utf8,
                  nullptr);
    for (const char* property : {"_NET_WM_NAME", "_NET_WM_ICON_NAME"})
        XChangeProperty(XtDisplay(record.shell), XtWindow(record.shell),
                        XInternAtom(XtDisplay(record.shell), property, False), utf8, 8, PropModeReplace,
                        reinterpret_cast<const unsigned char*>(title), static_cast<int>(valid.size()));
}

void MotifPeer::setStyle(int style) {
    record.windowStyle = style;
    chooseLayer();
}

// A window manager keeps a modal window above those that it blocks, but it must not cover what blocks it itself.
void MotifPeer::chooseLayer() {
    const bool above = record.windowStyle == modalWindowStyle && !isBlocked(record);
    if (!displayOpened() || !record.shown || std::exchange(isAbove_, above) == above) return;
    const Atom layer = XInternAtom(XtDisplay(record.shell), stayAbove, False);
    askManager(record.shell, windowState, {above, static_cast<long>(layer), 0, 1});
}

void MotifPeer::setHeldOff(bool off) {
    if (!displayOpened()) return;
    record.deactivated = off;
    chooseLayer();
    switchWidgets();
}

// A button that was pressed before the modal window came still works when it is released. The press may itself have
// opened the window, by confirming what was typed before.
void MotifPeer::switchWidgets() {
    const bool off = record.deactivated && (widgetsAreOff_ || !isPressed(record));
    if (!displayOpened() || std::exchange(widgetsAreOff_, off) == off) return;
    TurnWindowActive(record.top, !off);
    auto* proxy = off ? nullptr : gui_objects::WindowProxyRegistry::Find(record.window->objectClass);
    if (proxy) ws_RunHandler([&] { proxy->restoreWindow(record.window); });
}

void MotifPeer::takeKeyboard() {
    raise();
    if (displayOpened()) focusShell(record.shell);
}

void MotifPeer::setResizable(bool on) {
    record.resizeStyle = on;
    if (displayOpened()) applySizeHints();
}

void MotifPeer::setCursor(int pointer) {
    if (!displayOpened()) return;
    const Cursor before = record.customCursor;
    const Cursor cursor = cursorOf(&record, pointer);
    ZJR_ChangeCursor(cursor, XtDisplay(record.work), XtWindow(record.work));
    if (auto* proxy = widgetProxy(record.window)) proxy->setAllCursors(record.window, pointer);
    if (before && before != record.customCursor) XFreeCursor(XtDisplay(record.work), before);
}

// Much is drawn again as it was, and over a network each picture takes its time.
void MotifPeer::present(const zkrect& damage) {
    if (displayOpened() && record.shown && record.window->system) send(changesIn(damage));
}

void MotifPeer::presentLost(const zkrect& part, unsigned long request) {
    if (!displayOpened() || !record.shown || !record.window->system) return;
    if (request < presented_.request && contains(presented_.part, part)) return;
    send(part);
}

zkrect MotifPeer::changesIn(const zkrect& part) const {
    const PixelTarget& buffer = record.window->system->buffer;
    if (sentBounds_ != buffer.bounds()) return part;
    const ScreenImage::Copied copied = image_.copied();
    return copied.pixels ? findChanges(buffer, part, copied.pixels, copied.stride)
                         : findChanges(buffer, part, sent_.data(), buffer.width());
}

void MotifPeer::send(const zkrect& wanted) {
    const PixelTarget& buffer = record.window->system->buffer;
    const bool isNewSize = std::exchange(sentBounds_, buffer.bounds()) != buffer.bounds();
    const zkrect part = isNewSize ? buffer.bounds() : intersection(wanted, buffer.bounds());
    if (!hasArea(part)) return;
    presented_ = {part, NextRequest(XtDisplay(record.work))};
    image_.put(XtWindow(record.work), buffer.row(0), buffer.stride(), part);
    if (image_.copied().pixels) return;
    sent_.resize(size_t(buffer.width()) * buffer.height());
    copyChanges(buffer, part, sent_.data());
}

void MotifPeer::getRects(zkrect* inner, zkrect* outer) {
    *inner = record.window->geometry.inner;
    *outer = record.window->geometry.outer;
    if (!displayOpened() || !record.everMapped) return;  // a hidden window has no frame, but will have it again
    Display* display = XtDisplay(record.shell);
    int x = 0, y = 0;
    Window child;
    if (!XTranslateCoordinates(display, XtWindow(record.work), DefaultRootWindow(display), 0, 0, &x, &y, &child))
        return;
    Dimension width = 1, height = 1;
    XtVaGetValues(record.work, XmNwidth, &width, XmNheight, &height, nullptr);
    *inner = {y, x, y + height, x + width};
    *outer = frameAround(display, XtWindow(record.shell), *inner);
}

// Some managers refuse a request without a word. The toolkit then believes in the size that it has asked for.
void MotifPeer::takeRealSize() {
    XWindowAttributes real;
    if (XGetWindowAttributes(XtDisplay(record.shell), XtWindow(record.shell), &real))
        XtResizeWidget(record.shell, real.width, real.height, 0);
}

void MotifPeer::refreshPlace() {
    if (std::exchange(layoutQueued_, false)) layOut();
    if (!placeIsStale_) return;
    zkrect inner, outer;
    getRects(&inner, &outer);
    // Until the window manager has carried out the request, the old geometry that it reports must not undo it.
    const bool waiting =
        requestTime_ != 0 && now() - requestTime_ < patience && !guiAreRectsSameSize(&inner, &requested_);
    if (waiting) return;
    if (requestTime_ != 0 && !guiAreRectsSameSize(&inner, &requested_)) {
        takeRealSize();
        getRects(&inner, &outer);
    }
    requestTime_ = 0;
    placeIsStale_ = false;
    const zkrect before = record.window->geometry.inner, wanted = record.window->geometry.outer;
    windowMoved(record.window, inner, outer);
    // The frame's thickness is known only now; so far the window was placed as if it had no frame.
    const bool frameIsNew = !frameSeen_ && !guiAreRectsSameSize(&inner, &outer);
    frameSeen_ |= frameIsNew;
    const auto keptRectangle = methodsOf(record.window).getPositionMode;
    if (frameIsNew && guiAreRectsSameSize(&before, &inner) && keptRectangle && keptRectangle(record.window) == 1)
        wm_SetWindowOuterRect(record.window, &wanted);
    inner = record.window->geometry.inner;
    if (auto* proxy = widgetProxy(record.window))
        ws_RunHandler([&] { proxy->windowResized(record.window, widthOf(inner), heightOf(inner), &inner); });
}

void MotifPeer::layOut() {
    layoutQueued_ = false;
    const zkrect& inner = record.window->geometry.inner;
    int dx = 0, dy = 0;
    ZJR_GetWorkWindowOffset(&record, &dx, &dy);
    if (dy != barsHeight_) return setRect(inner, false);
    XtVaSetValues(record.shell, XmNwidth, widthOf(inner) + dx, XmNheight, heightOf(inner) + dy, nullptr);
    barsHeight_ = arrangeBars(record);
    if (!record.resizeStyle) applySizeHints();
}

void MotifPeer::finishLayout() {
    if (layoutQueued_ && displayOpened()) layOut();
}

// At each widget that goes, the toolkit would ask the server for all others, to find out which of them may be reached
// by the keyboard.
void MotifPeer::dropLayout() {
    if (displayOpened()) XtUnmanageChild(record.top);
}

zjr::ZJR_WindowProxy* widgetProxy(const WinRec* window) {
    return dynamic_cast<zjr::ZJR_WindowProxy*>(gui_objects::WindowProxyRegistry::Find(window->objectClass));
}

std::unique_ptr<WindowPeer> makeMotifPeer(WinRec* window) {
    if (!displayConnected()) {
        warnOfMissingDisplay();
        return nullptr;
    }
    layControlsOver = captureControls;
    zjrDisplayInformation* display = ZJR_GetRootDisplayInfo();
    if (auto* proxy = widgetProxy(window))
        if (zjrDisplayInformation* asked = ZJR_GetDisplayInfo(proxy->getDisplayString(window).c_str(), 0))
            display = asked;
    return display->appShell() ? std::make_unique<MotifPeer>(window, display) : nullptr;
}

void refreshWindowPlaces() {
    const std::vector<ZjrXWindow*> records = xWindowList();
    for (const ZjrXWindow* record : records)
        if (isXWindow(record))
            if (MotifPeer* peer = peerOf(record)) peer->refreshPlace();
}
