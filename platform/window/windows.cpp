// Life cycle and appearance of windows. See window_geometry.cpp for their position and window_updates.cpp for
// repainting.
#include "platform/window/windows.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "platform/window/drawing/drawing.h"
#include "platform/window/events/queue.h"
#include "platform/window/modality.h"
#include "platform/window/screens.h"
#include "platform/window/window_list.h"
#include "platform/window/window_state.h"

namespace {

// Creates and destroys the window-system side of a record, keeps the list of open windows and
// passes appearance changes to the peer. create_figure_window builds the buffer, enters the window
// in the list and then finds it a peer; wm_DestroyWindow undoes this but leaves the record, which
// can be given a window again. Most setters store the value in the record first and then tell the
// peer if there is one, so they also work without a window. The list is ordered by raising, and
// showing, hiding, restyling or destroying a window can lead to updateModality.
constexpr zkrect firstPlace = {100, 100, 520, 660};

std::vector<WinRec*>& windowList() {
    // Allocated on first use and never freed, so the list can still be used while static objects
    // are being destroyed at exit.
    static auto& windows = *new std::vector<WinRec*>;
    return windows;
}

struct {
    void (*created)(WinRec*) = nullptr;
    void (*destroying)(WinRec*) = nullptr;
} frameHooks;

void moveToTop(WinRec* window) {
    auto& windows = windowList();
    // Erasing first keeps a window in the list only once: raising A in A, B, C gives B, C, A.
    std::erase(windows, window);
    windows.push_back(window);
}

WindowPeer* peerOf(const WinRec* window) { return window && window->system ? window->system->peer.get() : nullptr; }

}  // namespace

const std::vector<WinRec*>& openWindows() { return windowList(); }

WinSysData* create_root_window_wsd() {
    if (!wm_GetWindowsShowing(nullptr)) return nullptr;
    // Not stored anywhere here: the caller owns the result. It has a buffer of one pixel and no
    // peer.
    return new WinSysData{PixelTarget(1, 1, wm_PixelWidthPerIn(nullptr)), nullptr};
}

WinSysData* create_figure_window(WinRec* window) {
    if (!window) return nullptr;
    if (window->system) wm_DestroyWindow(window);
    const zkrect place = firstPlace;
    const int width = place.right - place.left, height = place.bottom - place.top;
    // All four rectangles start equal, so there is no difference to report yet. The size is 660 -
    // 100 = 560 wide and 520 - 100 = 420 high.
    window->geometry = {place, place, place, place, window->geometry.silent};
    // wm_DestroyWindow leaves beingDestroyed set, so here it means that the record had a window
    // before. It must be read before the next line resets it; if it stayed set, the new window
    // could not be repainted or destroyed.
    const bool isMadeAnew = window->updates.beingDestroyed;  // a recreated window stays native
    window->updates = {};
    window->appearance.shown = false;
    window->system = new WinSysData{PixelTarget(width, height, wm_PixelWidthPerIn(nullptr)), nullptr};
    PixelTarget& buffer = window->system->buffer;
    std::fill_n(buffer.row(0), size_t(buffer.stride()) * height, window->drawing.background);
    if (!window->context) window->context = new GraphicsContextObject;
    windowList().push_back(window);
    window->updates.exposePending = true;
    if (frameHooks.created && !isMadeAnew) frameHooks.created(window);
    // A peer supplied by the created hook is kept. Otherwise Motif is tried, and the memory peer
    // is used when that gives none.
    if (!window->system->peer) window->system->peer = makeMotifPeer(window);
    if (!window->system->peer) window->system->peer = makeMemoryPeer(place);
    return window->system;
}

void wm_DestroyWindow(WinRec* window) {
    if (!window || !window->system || window->updates.beingDestroyed) return;
    WindowUse use(window);
    // Set before the hook, so that a nested call returns at once. The hook still finds the buffer,
    // the peer and the context in place.
    window->updates.beingDestroyed = true;
    if (frameHooks.destroying) frameHooks.destroying(window);
    if (window->context) window->context->releaseEngineWindow();
    delete window->context;
    window->context = nullptr;
    // From here on a walk over the open windows no longer reaches this one.
    std::erase(windowList(), window);
    forgetEventsOf(window);
    window->appearance.shown = false;
    WinSysData* system = window->system;
    system->peer.reset();  // toolkit callbacks may still ask for the window's data
    window->system = nullptr;
    delete system;
    // Comes last, when the modal window has already left the list and is no longer shown.
    if (window->appearance.style == modalWindowStyle) updateModality();
}

void wm_SetFrameHooks(void (*created)(WinRec*), void (*destroying)(WinRec*)) { frameHooks = {created, destroying}; }

void wm_ShowWindow(WinRec* window) {
    WindowPeer* peer = peerOf(window);
    if (!peer) return;
    moveToTop(window);
    // The flag is set before the peer is called, because present skips a window that is not marked
    // as shown.
    const bool wasHidden = !std::exchange(window->appearance.shown, true);
    if (wasHidden) peer->show(true);
    peer->raise();
    if (wasHidden) updateModality();
}

void raisePressedWindow(WinRec* window) {
    WindowPeer* peer = peerOf(window);
    if (!peer || !window->appearance.shown) return;
    moveToTop(window);
    peer->raiseClicked();
}

void wm_HideWindow(WinRec* window) {
    WindowPeer* peer = peerOf(window);
    if (!peer || !window->appearance.shown) return;
    // Cleared before the peer and the hook are called, so a hook that hides the window again
    // returns at once.
    window->appearance.shown = false;
    peer->show(false);
    if (const auto hidden = methodsOf(window).hideWindow) hidden(window);
    updateModality();
}

void dropLayout(WinRec* window) {
    if (WindowPeer* peer = peerOf(window)) peer->dropLayout();
}

bool wm_IsWindowShowing(WinRec* window) { return window && window->appearance.shown; }
bool wm_IsBeingDestroyed(WinRec* window) { return window && window->updates.beingDestroyed; }
void wm_SetWindowValid(WinRec* window, bool valid) {
    if (window) window->updates.valid = valid;
}
bool wm_IsWindowValid(WinRec* window) { return window && window->updates.valid; }

void wm_SetWindowTitle(WinRec* window, const char* title) {
    if (!window) return;
    window->appearance.title = title ? title : "";
    // The peer gets a pointer into the stored title, which holds only until the title is next
    // changed.
    if (WindowPeer* peer = peerOf(window)) peer->setTitle(window->appearance.title.c_str());
}

void wm_SetWindowStyle(WinRec* window, int style) {
    if (!window) return;
    window->appearance.style = style;
    if (WindowPeer* peer = peerOf(window)) peer->setStyle(style);
    // Needed for each change of style, since either the old or the new one may be modal.
    updateModality();
}

void wm_SetWindowResize(WinRec* window, int on) {
    if (!window) return;
    window->appearance.resizable = on != 0;
    if (WindowPeer* peer = peerOf(window)) peer->setResizable(on != 0);
}

void wm_SetWindowDockable(WinRec*, bool) {}
void wm_SetWindowBackingStore(WinRec*, int) {}
// Ignored: with close requests switched off, the user could never close the window. requestClose only keeps the hook
// from running recursively.
void wm_SetFigureCloseRequestEnabled(WinRec*, int) {}
void wm_SetFixedMenuBar(WinRec*, int) {}

void wm_SetFigureBackgroundColor(WinRec* window, Color_tag* color) {
    wm_SetBGColorPtr(window, color);
    // Reads the colour from the record, so it has to follow wm_SetBGColorPtr.
    if (WindowPeer* peer = peerOf(window)) peer->setBackground(window->drawing.background);
}

void wm_SetVisual(WinRec* window, int visual) {
    if (window) window->appearance.visual = visual;
}
int wm_GetVisualType(WinRec*) { return 2; }
bool wm_IsWindowTrueColor(WinRec*) { return true; }
void* wm_GetPeerWindow(WinRec* window) { return peerOf(window); }
bool wm_GetPrintingFlag(WinRec* window) { return window && !window->pushedTargets.empty(); }
int wm_GetZPolyMin(WinRec*) { return 1000; }

GObject_tag* wm_GetCurrentEdit(WinRec* window) { return window ? window->appearance.currentEdit : nullptr; }
void wm_SetCurrentEdit(WinRec* window, GObject_tag* text) {
    if (window) window->appearance.currentEdit = text;
}

void wm_ChangeCursor(WinRec* window, int pointer) {
    if (!window) return;
    window->appearance.pointer = pointer;
    if (WindowPeer* peer = peerOf(window)) peer->setCursor(pointer);
}

void wm_CreateCustomCursor(WinRec* window, const double* data, int cols, int rows, int x, int y) {
    // Rejected input leaves the earlier cursor as it was.
    if (!window || !data || cols <= 0 || rows <= 0 || cols > 256 || rows > 256) return;
    CustomCursor cursor = {cols, rows, std::clamp(x, 0, cols - 1), std::clamp(y, 0, rows - 1),
                           std::vector<uint8_t>(size_t(cols) * rows)};
    for (int row = 0; row < rows; ++row)
        for (int col = 0; col < cols; ++col) {
            // The input runs down the columns, the cells along the rows. With 2 rows and 3
            // columns, row 0, column 2 is read from index 2 * 2 + 0 = 4 and stored at 0 * 3 + 2 =
            // 2.
            const double cell = data[size_t(col) * rows + row];
            // NaN equals neither 1 nor 2 and so becomes 0, as does every other value.
            cursor.cells[size_t(row) * cols + col] = cell == 1 ? 1 : cell == 2 ? 2 : 0;
        }
    window->appearance.cursor = std::move(cursor);
    // If another pointer is in use, the new cursor waits in the record until wm_ChangeCursor
    // selects it.
    if (WindowPeer* peer = peerOf(window); peer && window->appearance.pointer == POINTER_CUSTOM)
        peer->setCursor(POINTER_CUSTOM);
}

void no_dynamics(WinRec*) {}

// True means that the hook ran, not that the window is gone. A null or destroyed window gets no
// hook and is not touched further.
bool requestClose(WinRec* window) {
    const auto hook = isLiveWindow(window) ? methodsOf(window).closeWindow : nullptr;
    if (!hook || window->appearance.closing) return false;
    // The hook may destroy the window, yet closing refers to a flag in its record. Being declared
    // after use, closing is destroyed first, while the record is still held.
    WindowUse use(window);
    struct Closing {
        bool& flag;
        ~Closing() { flag = false; }
    } closing{window->appearance.closing};
    closing.flag = true;
    hook(window);
    return true;
}
