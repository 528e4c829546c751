// Modal loops that consume events: the wait for a key or press, the rubber band and the drag.
#include <algorithm>
#include <cmath>
#include <memory>
#include <tuple>
#include <utility>

#include "platform/core/errors.h"
#include "platform/core/utilities.h"
#include "platform/window/display_link.h"
#include "platform/window/drawing/drawing.h"
#include "platform/window/events/queue.h"
#include "platform/window/screens.h"
#include "platform/window/window_proxies.h"
#include "platform/window/window_state.h"
#include "platform/window/windows.h"

namespace {

std::vector<zkrect>& dragSet() {
    static auto& rects = *new std::vector<zkrect>;
    return rects;
}

// Waiting for a press that can never come would hang the interpreter.
void refusePointlessWait(gui_objects::WindowProxy* proxy, WinRec* window) {
    const char* message = nullptr;
    const bool sensible = proxy->okToWaitForKeyOrButtonPress(&message) &&
                          (!window || proxy->okToKeepWaitingForKeyOrButtonPress(window, &message));
    if (sensible) return;
    proxy->abortWaitForKeyOrButtonPress(window);
    dqErrorMsgIdAndTxt("ZEVRA:window:NothingToWaitFor", "%s", message ? message : "There is no window to wait for.");
}

// The pointer during a modal loop, in steps from where it started.
class Travel {
public:
    Travel(WinRec* window, double xStep, double yStep)
        : window_(window), xStep_(xStep > 0 ? xStep : 1), yStep_(yStep > 0 ? yStep : 1) {
        // Start from the press, even if the pointer has moved since. Without a press, start at the pointer.
        const auto pointer = displayPointer();
        start_ = at_ =
            pointer && pointerState().buttons == 0 ? PointerState{pointer->x, pointer->y, 0} : pointerState();
    }
    // Returns false when the button is up, or when no release can arrive.
    bool follow() {
        const auto mine = [](const UI_EventRecord& event) {
            return event.getType() == UIEV_MOTION || event.getType() == UIEV_BUTTON_UP;
        };
        for (bool settled = false;;) {
            std::optional<UI_EventRecord> event = takeEvent(mine);
            if (event && isLiveWindow(event->getWinRec())) {
                notePointer(*event);
                at_ = pointerState();
                if (event->getType() != UIEV_BUTTON_UP) return true;
                remember_event(&*event);  // the receiver of the press also gets the release
                return false;
            }
            const auto pointer = displayPointer();
            if (!pointer || !isLiveWindow(window_) || utIsInterruptPending()) return false;
            if (!pointer->buttonDown && settled) {
                at_ = {pointer->x, pointer->y, 0};
                return false;
            }
            settled = !pointer->buttonDown;  // the release event may still be in transit: check once more
            collectDisplayEvents(settled ? 0 : 100);
        }
    }
    int x() const { return steps(at_.x - start_.x, xStep_); }
    int y() const { return steps(at_.y - start_.y, yStep_); }
    const PointerState& pointer() const { return at_; }

private:
    static int steps(int distance, double step) {
        return static_cast<int>(std::lround(std::trunc(distance / step) * step));
    }
    WinRec* window_;
    double xStep_, yStep_;
    PointerState start_, at_;
};

// Frames drawn in xor: drawing them again removes them. The window's own drawing state is restored at the end.
class XorFrames {
public:
    explicit XorFrames(WinRec* window) : window_(window), use_(window), saved_(window->drawing) {
        // Toggles the highest bit of each component, which shows on any colour.
        constexpr double half = 128 / 255.0;
        const Color_tag grey = {half, half, half, 0, 0, 0}, black = {0, 0, 0, 0, 0, 0};
        wm_SetClipRegion(window, nullptr);
        wm_SetFGColorPtr(window, &grey);
        wm_SetDrawMode(window, DRAW_XOR, &black);
        wm_SetLineType(window, LINE_SOLID);
        wm_SetLineWidth(window, 0);
        grabDisplayPointer(window, true);
    }
    ~XorFrames() {
        clear();
        grabDisplayPointer(window_, false);
        if (use_.destroyed()) return;
        window_->drawing = saved_;
        wm_SetClipRegion(window_, saved_.clip ? &*saved_.clip : nullptr);
    }
    void show(std::vector<zkrect> frames) {
        clear();
        shown_ = std::move(frames);
        toggle();
    }

private:
    void clear() {
        toggle();
        shown_.clear();
    }
    void toggle() {
        if (shown_.empty() || use_.destroyed()) return;
        for (const zkrect& frame : shown_) wm_FrameRect(window_, &frame);
        wm_Flush(window_);
    }
    WinRec* window_;
    WindowUse use_;
    DrawingState saved_;
    std::vector<zkrect> shown_;
};

// One dimension of the band: the fixed edge stays, the other one follows the pointer.
std::pair<int, int> stretched(int low, int high, int fixed, int travel) {
    const int moving = (fixed == low ? high : low) + travel;
    return std::minmax(fixed, moving);
}

// By the time a loop is notified of the release, the pointer may have moved on.
WinRec* windowOfRelease(const PointerState& release) {
    const auto pointer = displayPointer();
    if (pointer && pointer->x == release.x && pointer->y == release.y) return pointer->window;
    return topWindowAt({static_cast<int16_t>(release.y), static_cast<int16_t>(release.x)});
}

}  // namespace

UI_EventRecord* ws_WaitForKeyOrButtonpress(WinRec* window, bool* hasWindow) {
    static auto& last = *new std::unique_ptr<UI_EventRecord>;
    struct Wait {
        Wait() { setPressAwaited(true); }
        ~Wait() { setPressAwaited(false); }
    } const wait;
    if (hasWindow) *hasWindow = false;
    bool isIdle = false;
    while (!utIsInterruptPending()) {
        if (auto* proxy = gui_objects::WindowProxyRegistry::Find(WINOBJ_FIGURE))
            refusePointlessWait(proxy, isLiveWindow(window) ? window : nullptr);
        collectDisplayEvents(0);
        throwKeptError();
        if (auto press = takeEvent(isPress)) {
            last = std::make_unique<UI_EventRecord>(std::move(*press));
            notePointer(*last);
            if (hasWindow) *hasWindow = last->getWinRec() != nullptr;
            return last.get();
        }
        if (isIdle) refuseLostDisplay();
        isIdle = !processOneEventButPresses();
        if (!isLiveWindow(window)) return nullptr;
    }
    return nullptr;
}

void rubber_band_box(WinRec* window, zkrect* rect, const Point* fixed1, const Point* fixed2, double xStep, double yStep,
                     double aspect) {
    if (!isLiveWindow(window) || !rect) return;
    const Point corner = fixed1 ? *fixed1 : Point{static_cast<int16_t>(rect->top), static_cast<int16_t>(rect->left)};
    // Two different fixed points define an edge, and the size along that edge does not change.
    const bool edge = fixed1 && fixed2 && (fixed1->h != fixed2->h || fixed1->v != fixed2->v);
    const bool movesX = !edge || fixed1->h == fixed2->h, movesY = !edge || fixed1->v == fixed2->v;
    const zkrect first = *rect;
    WindowUse use(window);
    XorFrames frames(window);
    Travel travel(window, xStep, yStep);
    bool following = true;
    while (following && !use.destroyed()) {
        frames.show({*rect});
        following = travel.follow();
        if (movesX) std::tie(rect->left, rect->right) = stretched(first.left, first.right, corner.h, travel.x());
        if (movesY) std::tie(rect->top, rect->bottom) = stretched(first.top, first.bottom, corner.v, travel.y());
        if (aspect > 0) {
            const int height = static_cast<int>(std::lround((rect->right - rect->left) / aspect));
            if (corner.v == rect->bottom)
                rect->top = rect->bottom - height;
            else
                rect->bottom = rect->top + height;
        }
    }
}

void add_rect_to_drag(WinRec*, const zkrect* rect) {
    if (rect) dragSet().push_back(*rect);
}

void drag_rects(WinRec* window, Point* point, double xStep, double yStep, WinRec** releaseWindow) {
    const std::vector<zkrect> rects = std::exchange(dragSet(), {});
    if (releaseWindow) *releaseWindow = nullptr;
    if (!isLiveWindow(window) || !point) return;
    WindowUse use(window);
    const Point start = *point;
    Travel travel(window, xStep, yStep);
    {
        XorFrames frames(window);
        bool following = true;
        while (following && !use.destroyed()) {
            std::vector<zkrect> moved = rects;
            for (zkrect& rect : moved)
                rect = {rect.top + travel.y(), rect.left + travel.x(), rect.bottom + travel.y(),
                        rect.right + travel.x()};
            frames.show(std::move(moved));
            following = travel.follow();
        }
    }
    if (use.destroyed()) return;
    *point = {static_cast<int16_t>(start.v + travel.y()), static_cast<int16_t>(start.h + travel.x())};
    WinRec* under = windowOfRelease(travel.pointer());
    if (releaseWindow) *releaseWindow = under;
    if (under && under != window) {
        ws_LocalToGlobal(window, point);
        ws_GlobalToLocal(under, point);
    }
}
