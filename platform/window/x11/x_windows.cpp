// The records of the windows on the display: finding them, and their position hints for the window manager.
#include <X11/Shell.h>
#include <X11/StringDefs.h>

#include <algorithm>
#include <memory>

#include "platform/window/display_link.h"
#include "platform/window/window_state.h"
#include "platform/window/x11/motif_peer.h"

std::vector<ZjrXWindow*>& xWindowList() {
    static auto& records = *new std::vector<ZjrXWindow*>;
    return records;
}

bool isXWindow(const ZjrXWindow* record) {
    return std::find(xWindowList().begin(), xWindowList().end(), record) != xWindowList().end();
}

MotifPeer* motifPeerOf(const WinRec* window) {
    return window && window->system ? dynamic_cast<MotifPeer*>(window->system->peer.get()) : nullptr;
}

ZjrXWindow* wsd_to_x_window(WinSysData* system) {
    auto* peer = system ? dynamic_cast<MotifPeer*>(system->peer.get()) : nullptr;
    return peer ? &peer->record : nullptr;
}

ZjrXWindow* shell_to_x_window(Widget shell) {
    for (ZjrXWindow* record : xWindowList())
        if (record->shell == shell) return record;
    return nullptr;
}

ZjrXWindow* recordAround(Widget widget) {
    while (widget && !XtIsShell(widget)) widget = XtParent(widget);
    return widget ? shell_to_x_window(widget) : nullptr;
}

std::vector<Window> ZJR_WindowsIn(Widget widget) {
    Window root = 0, parent = 0, *children = nullptr;
    unsigned count = 0;
    if (!XQueryTree(XtDisplay(widget), XtWindow(widget), &root, &parent, &children, &count)) return {};
    const std::unique_ptr<Window, int (*)(void*)> owned(children, XFree);
    return {children, children + count};
}

ZjrXWindow* ZJR_RecToXWindow(WinRec* window) {
    return isLiveWindow(window) ? wsd_to_x_window(window->system) : nullptr;
}
const std::vector<ZjrXWindow*>& get_x_windows() { return xWindowList(); }

bool ever_mapped(WinRec* window) {
    const ZjrXWindow* record = ZJR_RecToXWindow(window);
    return record && record->everMapped;
}

void ZJR_GetWorkWindowOffset(ZjrXWindow* record, int* dx, int* dy) {
    *dx = *dy = 0;
    if (!record || !displayOpened()) return;
    const zkrect& inner = record->window->geometry.inner;
    *dy = heightOfBars(*record, std::clamp(inner.right - inner.left, 1, 32767));
}

void ZJR_Set_WM_Offsets(Widget shell, const zkrect* place, int, int resizeStyle, bool outer) {
    if (!shell || !place) return;
    XtVaSetValues(shell, XmNwinGravity, outer ? NorthWestGravity : StaticGravity, XmNx, place->left, XmNy, place->top,
                  nullptr);
    // The toolkit skips the move if the coordinates are unchanged, but with another gravity they mean another position.
    if (XtIsRealized(shell)) XMoveWindow(XtDisplay(shell), XtWindow(shell), place->left, place->top);
    if (resizeStyle) return;
    Dimension width = 1, height = 1;
    XtVaGetValues(shell, XmNwidth, &width, XmNheight, &height, nullptr);
    XtVaSetValues(shell, XmNminWidth, width, XmNmaxWidth, width, XmNminHeight, height, XmNmaxHeight, height, nullptr);
}

void ZJR_ManageGeometry(WinRec* window) {
    if (MotifPeer* peer = motifPeerOf(window); peer && displayOpened()) peer->layOut();
}
void ZJR_QueueConfigureWindow(WinRec* window) {
    if (MotifPeer* peer = motifPeerOf(window)) peer->queueLayout();
}
