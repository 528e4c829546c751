/*
 * Answers questions about the screen, its monitors, its visuals and the pointer, and finds the
 * window at a point or in front. Each answer comes from the display when there is one, and
 * otherwise from virtualScreen and the stored pointerState. Nothing about the display is kept
 * here, so a change shows at the next call. Points are converted between screen and window by the
 * inner rectangle of the window, and coordinate keeps the results within 16 bits.
 */
#include "platform/window/screens.h"

#include <algorithm>
#include <cstdlib>

#include "platform/window/display_link.h"
#include "platform/window/drawing/rectangles.h"
#include "platform/window/events/queue.h"
#include "platform/window/monitors.h"
#include "platform/window/window_list.h"
#include "platform/window/window_proxies.h"
#include "platform/window/window_state.h"
#include "platform/window/windows.h"

namespace {

// The screen that is reported when there is no display.
const DisplayScreen virtualScreen = {
    1280, 1024, 24, 96, {{1, "0x1 (TrueColor, depth 24, RGB mask 0xff0000 0xff00 0x00ff)"}}};

const DisplayScreen& screen() {
    // Asked anew on each call, so the answers change over when a display is connected or lost.
    const DisplayScreen* real = displayScreen();
    return real ? *real : virtualScreen;
}

// Clamps instead of wrapping: 40000 becomes 32767, where a plain cast would give -25536 and put
// the point on the other side.
int16_t coordinate(int value) { return static_cast<int16_t>(std::clamp(value, -32768, 32767)); }

}  // namespace

int ws_ScreenWidth() { return screen().width; }
int ws_ScreenHeight() { return screen().height; }
const zkrect* ws_GetScreenRect() {
    static zkrect rect;
    // Filled again on every call. The caller gets a pointer to this one rectangle, so a later call
    // may change what it points to.
    rect = {0, 0, screen().height, screen().width};
    return &rect;
}
double ws_DefaultScreenPixelsPerInch() { return screen().pixelsPerInch; }
int wm_GetScreenDepth(WinRec*) { return screen().depth; }
bool wm_GetWindowsShowing(WinRec*) { return displayConnected(); }

std::vector<zkrect> monitorRects() {
    std::vector<zkrect> monitors = displayMonitors();
    // Callers such as monitorInFront rely on a list that is never empty.
    if (monitors.empty()) monitors.push_back(*ws_GetScreenRect());
    return monitors;
}
int wm_GetNumberOfMonitors(WinRec*) { return static_cast<int>(monitorRects().size()); }
void wm_GetMonitorScreenRect(WinRec*, int i, zkrect* rect) {
    const std::vector<zkrect> monitors = monitorRects();
    *rect = i >= 0 && i < static_cast<int>(monitors.size()) ? monitors[i] : *ws_GetScreenRect();
}

void ws_FindPointer(Point* point) {
    const auto pointer = displayPointer();
    *point = pointer ? Point{coordinate(pointer->y), coordinate(pointer->x)}
                     : Point{coordinate(pointerState().y), coordinate(pointerState().x)};
}

void ws_WarpPointer(const Point* point) {
    // Stored even when there is a display, so that the position is also right for code that reads
    // pointerState before an event reports the move.
    pointerState().x = point->h;
    pointerState().y = point->v;
    warpDisplayPointer(point->h, point->v);
}

namespace {

template <class Test>
WinRec* topWindowWhere(Test passes) {
    std::vector<WinRec*> found;
    for (WinRec* window : openWindows())
        if (window->appearance.shown && passes(*window)) found.push_back(window);
    // The order of the figures matters only when several windows pass, so the proxy is not asked
    // about fewer.
    auto* proxy = found.size() > 1 ? gui_objects::WindowProxyRegistry::Find(WINOBJ_FIGURE) : nullptr;
    WinRec* top = proxy ? proxy->topWinRecFromVector(found) : nullptr;
    // Without an answer from the proxy, the last match in the order of openWindows is taken. Null
    // comes back when no window passes.
    return top || found.empty() ? top : found.back();
}

}  // namespace

WinRec* topWindowAt(const Point& at) {
    return topWindowWhere([&](const WinRec& window) { return guiPointInRect(&at, &window.geometry.inner); });
}

zkrect monitorInFront() {
    const std::vector<zkrect> monitors = monitorRects();
    const WinRec* window = topWindowWhere([](const WinRec&) { return true; });
    if (!window) return monitors.front();
    const auto shownPart = [&](const zkrect& monitor) {
        zkrect part;
        guiSectRect(&monitor, &window->geometry.inner, &part);
        // The area is computed in 64 bits so that it cannot overflow. For a window from 800 to
        // 1400 and 500 high, monitors that meet at 1000 get 200 * 500 = 100000 and 400 * 500 =
        // 200000, and the second wins.
        return int64_t{part.right - part.left} * (part.bottom - part.top);
    };
    return *std::ranges::max_element(monitors, {}, shownPart);  // the first of equals
}

WinRec* ws_FindWindow() {
    const auto pointer = displayPointer();
    // With a display its answer is final, even if it is null. The search by rectangles serves only
    // the case without one.
    return pointer ? pointer->window : topWindowAt({coordinate(pointerState().y), coordinate(pointerState().x)});
}

void ws_LocalToGlobal(WinRec* window, Point* point) {
    if (!window) return;
    // Adds the corner of the inner rectangle: local 10 in a window whose left edge is at 200
    // becomes 210. ws_GlobalToLocal reverses this unless a result was clamped.
    point->h = coordinate(point->h + window->geometry.inner.left);
    point->v = coordinate(point->v + window->geometry.inner.top);
}
void ws_GlobalToLocal(WinRec* window, Point* point) {
    if (!window) return;
    point->h = coordinate(point->h - window->geometry.inner.left);
    point->v = coordinate(point->v - window->geometry.inner.top);
}

bool ws_QueryXExtension(WinRec*, const char* name) { return name && displayHasExtension(name); }
int ws_GetDisplayVisualNumber(WinRec*) { return screen().visuals.front().first; }

const int* ws_GetAvailableVisuals(WinRec*, int* n) {
    // Lives on between calls because the caller borrows its data. The next call refills it, which
    // may invalidate the earlier pointer.
    static auto& ids = *new std::vector<int>;
    ids.clear();
    for (const auto& visual : screen().visuals) ids.push_back(visual.first);
    *n = static_cast<int>(ids.size());
    return ids.data();
}

const char* ws_VisualDescription(WinRec*, int id) {
    for (const auto& visual : screen().visuals)
        if (visual.first == id) return visual.second.c_str();
    return "";
}

int ws_VisualStringToInt(WinRec*, const char* text) {
    if (!text) return -1;
    char* end = nullptr;
    // Base 0 accepts hexadecimal and decimal: "0x21 (TrueColor" is read up to the blank and gives
    // 33. Text without a leading number leaves end at text, which yields -1.
    const long id = std::strtol(text, &end, 0);
    const auto& visuals = screen().visuals;
    return end != text &&
                   std::any_of(visuals.begin(), visuals.end(), [&](const auto& visual) { return visual.first == id; })
               ? static_cast<int>(id)
               : -1;
}

bool ws_GetSystemControlColor(double* r, double* g, double* b) {
    *r = *g = *b = 0.9412;
    return true;
}
bool ws_GetSystemControlFGColor(double* r, double* g, double* b) {
    *r = *g = *b = 0;
    return true;
}
void ws_ShowCommandWindow() {}
