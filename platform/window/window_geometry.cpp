// Position and size of windows. A setter changes the buffer at once; the hooks are notified of every change, also of
// one that a setter made, from the event loop.
#include <algorithm>
#include <utility>

#include "platform/window/drawing/rectangles.h"
#include "platform/window/events/events.h"
#include "platform/window/screens.h"
#include "platform/window/window_list.h"
#include "platform/window/window_proxies.h"
#include "platform/window/window_state.h"
#include "platform/window/windows.h"

namespace {

constexpr int largest = 32767;               // the window system's coordinates have 16 bits
constexpr int32_t mostPixels = 8192 * 8192;  // more than any screen; stops a wrong unit from filling memory

// Limits the corner and the size separately. The size is taken from the wanted edges, not from the
// clamped corner, so a window far outside keeps its size: left 40000 and right 40100 become left
// 32767 and width 100.
zkrect usable(const zkrect& wanted) {
    const auto coordinate = [](int32_t value) { return std::clamp(value, -largest, largest); };
    // The difference of two 32-bit edges can overflow 32 bits, hence the 64-bit subtraction. An
    // empty or inverted rectangle gets an extent of 1, which also keeps the division by the width
    // below valid.
    const auto extent = [](int32_t from, int32_t to) {
        return static_cast<int32_t>(std::clamp<int64_t>(int64_t(to) - from, 1, largest));
    };
    const int top = coordinate(wanted.top), left = coordinate(wanted.left);
    const int width = extent(wanted.left, wanted.right);
    // The width has priority and the height gives way: at width 32767 at most 2048 rows remain.
    return {top, left, top + std::min(extent(wanted.top, wanted.bottom), mostPixels / width), left + width};
}

// Moves each edge by the difference between two other rectangles: from the inner area to the frame and back.
zkrect adjusted(const zkrect& rect, const zkrect& from, const zkrect& to) {
    // If the inner area starts at 120 and the frame at 100, a frame moved to top 300 gives an
    // inner top of 300 + 120 - 100 = 320.
    return {rect.top + to.top - from.top, rect.left + to.left - from.left, rect.bottom + to.bottom - from.bottom,
            rect.right + to.right - from.right};
}

void resizeBuffer(WinRec* window) {
    PixelTarget& buffer = window->system->buffer;
    const zkrect& inner = window->geometry.inner;
    const int width = inner.right - inner.left, height = inner.bottom - inner.top;
    // A mere move ends here, so the pixels stay and no expose is caused.
    if (width == buffer.width() && height == buffer.height()) return;
    buffer.resize(width, height, window->drawing.background);
    wm_CauseExpose(window);
    // Shrinking loses pixels, even if the old size returns before any hook is notified.
    if (auto* proxy = gui_objects::WindowProxyRegistry::Find(window->objectClass)) proxy->invalWindow(window);
}

// The caller names one rectangle, and the other follows from the present distance between inner
// area and frame. Both are computed before either is stored, since each calculation needs the old
// pair.
void setPlace(WinRec* window, const zkrect* wanted, bool outer) {
    if (!window || !wanted || !window->system || !window->system->peer) return;
    GeometryState& geometry = window->geometry;
    const zkrect place = usable(*wanted);
    // A derived inner area is limited again, because a frame can be smaller than its own borders:
    // an outer height of 10 with 20 pixels of border would give -10, and becomes 1. The buffer
    // takes its size from this rectangle.
    const zkrect other = outer ? usable(adjusted(place, geometry.outer, geometry.inner))
                               : adjusted(place, geometry.inner, geometry.outer);
    geometry.inner = outer ? other : place;
    geometry.outer = outer ? place : other;
    // While silent, the setter's result counts as already told. Otherwise reportGeometry would
    // find the difference as soon as silence ends.
    if (geometry.silent) {
        geometry.toldInner = geometry.inner;
        geometry.toldOuter = geometry.outer;
    }
    resizeBuffer(window);
    window->system->peer->setRect(place, outer);
}

// Figures are laid out from the window's size, so a pushed target's size is reported in its place.
void giveRect(const WinRec* window, const zkrect& place, zkrect* result) {
    *result = place;
    // The position stays that of the window and only the size is replaced: with left 10 and a
    // target 800 wide, right becomes 810.
    if (window->pushedTargets.empty()) return;
    const zkrect size = window->pushedTargets.back()->bounds();
    result->right = place.left + size.right - size.left;
    result->bottom = place.top + size.bottom - size.top;
}

double screenPixelsPerPoint = 0;  // 0: not set, the screen's own

}  // namespace

void wm_GetWindowRect(WinRec* window, zkrect* rect) {
    if (!window || !rect) return;
    if (window->objectClass == WINOBJ_ROOT)
        *rect = *ws_GetScreenRect();
    else
        giveRect(window, window->geometry.inner, rect);
}

void wm_GetWindowOuterRect(WinRec* window, zkrect* rect) {
    if (!window || !rect) return;
    if (window->objectClass == WINOBJ_ROOT)
        *rect = *ws_GetScreenRect();
    else
        giveRect(window, window->geometry.outer, rect);
}

void wm_SetWindowRect(WinRec* window, const zkrect* rect) { setPlace(window, rect, false); }
void wm_SetWindowOuterRect(WinRec* window, const zkrect* rect) { setPlace(window, rect, true); }

void wm_GetDrawableRect(WinRec* window, zkrect* rect) {
    if (!window || !rect) return;
    const auto hook = methodsOf(window).getDrawableRect;
    if (hook && window->pushedTargets.empty()) return hook(window, rect);
    const DrawTarget* target = currentTarget(window);
    *rect = target ? target->bounds() : zkrect{};
}

bool wm_SkipResize(WinRec* window, bool skip) {
    if (!window) return false;
    // The earlier setting is returned so that nested callers can restore it. A change that arrives
    // through windowMoved during silence stays pending and is reported afterwards, unless a silent
    // setter marks it as told first.
    return std::exchange(window->geometry.silent, skip);
}

void wm_ResizeFcn(WinRec* window) {
    if (const auto hook = window ? methodsOf(window).resize : nullptr) {
        WindowUse use(window);
        hook(window);
    }
}

double wm_PixelsPerPoint(WinRec* window) {
    if (window && !window->pushedTargets.empty()) return window->pushedTargets.back()->pixelsPerInch() / 72;
    // The screen is asked on first need and the answer is kept; at 96 pixels per inch it is 96 /
    // 72, about 1.33.
    if (screenPixelsPerPoint == 0) screenPixelsPerPoint = ws_DefaultScreenPixelsPerInch() / 72;
    return screenPixelsPerPoint;
}
double wm_PixelWidthPerIn(WinRec* window) { return 72 * wm_PixelsPerPoint(window); }
double wm_PixelHeightPerIn(WinRec* window) { return 72 * wm_PixelsPerPoint(window); }

void ws_SetScreenPixelsPerPoint(double pixels) {
    // Written as a negation so that NaN is refused too; a refused value leaves the old setting in
    // place.
    if (!(pixels > 0) || pixels > 1000) return;
    screenPixelsPerPoint = pixels;
    for (WinRec* window : openWindows()) window->system->buffer.setPixelsPerInch(72 * pixels);
}

// Records what has already happened, so the peer is not called back. The told rectangles stay
// untouched, and it is their difference from the new ones that reportGeometry looks for.
void windowMoved(WinRec* window, const zkrect& inner, const zkrect& outer) {
    if (!isLiveWindow(window) || !window->system) return;
    window->geometry.inner = usable(inner);
    window->geometry.outer = usable(outer);
    resizeBuffer(window);
}

bool reportGeometry() {
    bool reported = false;
    // Hooks can open and destroy windows, so the loop runs over its own list and checks each
    // record again before reading it.
    const std::vector<WinRec*> windows = openWindows();
    for (WinRec* window : windows) {
        if (!isLiveWindow(window) || !window->system || window->geometry.silent) continue;
        GeometryState& geometry = window->geometry;
        // Changes are compared with the last report, not counted: several moves between two passes
        // give one report, and a move that was undone gives none.
        if (geometry.inner == geometry.toldInner && geometry.outer == geometry.toldOuter) continue;
        const bool resized = !guiAreRectsSameSize(&geometry.inner, &geometry.toldInner);
        // Marked as told before the hook runs, so a change that the hook itself makes shows up as
        // a new difference in the next pass. The size comparison above must come first, as it
        // needs the old values. The hook gets local copies, which stay fixed while the geometry
        // changes.
        const zkrect inner = geometry.toldInner = geometry.inner, outer = geometry.toldOuter = geometry.outer;
        zkrect drawable;
        wm_GetDrawableRect(window, &drawable);
        const WindowMethods& methods = methodsOf(window);
        reported = true;
        ws_RunHandler([&] {
            WindowUse use(window);
            if (resized && methods.resizeWithRects)
                methods.resizeWithRects(window, &inner, &outer, &drawable, true);
            else if (!resized && methods.figureMoved)
                methods.figureMoved(window, &inner, &outer, &drawable);
        });
    }
    return reported;
}
