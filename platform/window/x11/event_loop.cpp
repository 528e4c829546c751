// The event loop: one pass commits what is pending, collects from the display, delivers to hooks and handlers, and
// commits again. Everything delivered runs inside ws_RunHandler.
#include <algorithm>
#include <atomic>
#include <chrono>
#include <cmath>
#include <exception>
#include <utility>

#include "platform/core/contexts.h"
#include "platform/core/errors.h"
#include "platform/core/pass_memory.h"
#include "platform/core/script/interpreter.h"
#include "platform/core/utilities.h"
#include "platform/window/display_link.h"
#include "platform/window/events/queue.h"
#include "platform/window/window_list.h"
#include "platform/window/window_proxies.h"
#include "platform/window/window_state.h"
#include "platform/window/windows.h"
#include "platform/window/x11/key_codes.h"

namespace {

std::exception_ptr keptError;
std::atomic<bool> pressAwaited;

// Without a graphics library, the marked windows are repainted directly.
void commitAll() {
    if (auto* proxy = gui_objects::WindowProxyRegistry::Find(WINOBJ_FIGURE)) {
        proxy->commitAllDatabaseUpdates();
        proxy->completeAllUiUpdates();
    } else {
        const std::vector<WinRec*> windows = openWindows();
        for (WinRec* window : windows) wm_CommitUpdates(window);
    }
    for (WinRec* window : openWindows()) wm_Flush(window);
}

// A widget that has changed is blank until it is asked to draw, and a script may work on for long before the next pass.
void drawWidgets() {
    collectDisplayExposes();
    throwKeptError();
}

using InputHook = void (*WindowMethods::*)(WinRec*, UI_EventRecord*);
InputHook inputHook(int type) {
    switch (type) {
        case UIEV_BUTTON_DOWN:
            return &WindowMethods::buttonDown;
        case UIEV_BUTTON_UP:
            return &WindowMethods::buttonUp;
        case UIEV_MOTION:
            return &WindowMethods::buttonMotion;
        case UIEV_SCROLL:
            return &WindowMethods::scrollWheel;
        case UIEV_KEY_DOWN:
            return &WindowMethods::keyDown;
        case UIEV_KEY_UP:
            return &WindowMethods::keyUp;
        default:
            return nullptr;
    }
}

// Sends the accelerator for a character typed with Control, after its key event. Control turns a letter into a control
// code, so the letter is taken from the key code.
void sendAccelerator(const UI_EventRecord& key) {
    const auto isPrintable = [](unsigned long character) { return character >= ' ' && character <= '~'; };
    const UI_EventRecord::Details& typed = key.details();
    const unsigned long character = isPrintable(typed.keyChar) ? typed.keyChar : keySymbolOf(typed.keyCode);
    if (!(typed.modifiers & MOD_CONTROL) || !isPrintable(character)) return;
    // Menus with widgets handle their own accelerators, but the toolkit does not pass them every key.
    if (const WinSysData* system = key.getWinRec()->system; system && system->peer) {
        const uint64_t before = newestEntry();
        system->peer->offerKeyToMenus(key);
        deliverNewerThan(before);  // in this pass, as for a typed key
    }
    UI_EventRecord accelerator(key.getWinRec());
    accelerator.initializeAccelerator(static_cast<int>(character));
    dispatchEvent(accelerator);
}

// The frame around the window stays as it is.
void moveByUser(WinRec* window, const zkrect& inner) {
    const zkrect& before = window->geometry.inner;
    const zkrect& outer = window->geometry.outer;
    windowMoved(window, inner,
                {inner.top + outer.top - before.top, inner.left + outer.left - before.left,
                 inner.bottom + outer.bottom - before.bottom, inner.right + outer.right - before.right});
}

enum class Presses { delivered, leftInQueue };

int pump(int limit, int milliseconds, Presses presses = Presses::delivered) {
    const bool awaitsPress = presses == Presses::leftInQueue;
    setPressAwaited(awaitsPress);
    // Geometry changes made by the program are reported before drawing; otherwise the windows would be drawn twice.
    const bool placed = reportGeometry();
    throwKeptError();
    commitAll();
    const bool collected = collectDisplayEvents(queueIsEmpty() ? milliseconds : 0);
    confirmTypingOnLostDisplay();
    throwKeptError();
    const bool moved = reportGeometry();
    throwKeptError();
    // What handlers queue is left for the next pass, so a pass always ends.
    const uint64_t last = newestEntry();
    int delivered = 0;
    while (delivered != limit && !(awaitsPress && pressComesNext()) && deliverNext(last)) {
        setPressAwaited(awaitsPress);  // a callback may have handled events for something else
        ++delivered;
        if (!geometryComesNext())  // only the last of consecutive changes is reported
            reportGeometry();
        throwKeptError();
    }
    if (collected || moved || delivered > 0) commitAll();
    drawWidgets();
    return delivered + (placed || moved);
}

bool allShownWindowsAreMapped() {
    for (WinRec* window : openWindows())
        if (window->appearance.shown && !window->system->peer->isMapped()) return false;
    return true;
}

}  // namespace

void dispatchEvent(UI_EventRecord& event) {
    WinRec* window = event.getWinRec();
    if (!isLiveWindow(window) || wm_IsBeingDestroyed(window)) return;
    WindowUse use(window);
    const WindowMethods& methods = methodsOf(window);
    if (const InputHook hook = inputHook(event.getType())) {
        if (!deliverKeyToWidget(event)) {
            if (KeysForText::keep(event)) return;
            if (methods.*hook) (methods.*hook)(window, &event);
        }
        if (event.getType() == UIEV_KEY_DOWN && isLiveWindow(window)) sendAccelerator(event);
        return;
    }
    switch (event.getType()) {
        case UIEV_GEOMETRY:
            moveByUser(window, event.details().rect);
            break;
        case UIEV_CLOSE:
            requestClose(window);
            break;
        case UIEV_ACTIVATE:
            if (methods.activated) methods.activated(window);
            break;
        case UIEV_DEACTIVATE:
            if (methods.deactivated) methods.deactivated(window);
            break;
        case UIEV_ACCELERATOR:
            if (methods.accelerator) methods.accelerator(window, event.details().keyChar);
            break;
    }
}

void ws_RunHandler(const std::function<void()>& handler) {
    try {
        dqCallFrame frame;
        const PassMemory forgotten(PassMemory::off);
        handler();
    } catch (...) {
        if (keptError) return;  // keep the first error: it is the cause
        try {
            dqThrowHostError();
        } catch (...) {
            keptError = std::current_exception();
        }
    }
}

bool isPressAwaited() { return pressAwaited; }
void setPressAwaited(bool on) { pressAwaited = on; }

void throwKeptError() {
    if (keptError) std::rethrow_exception(std::exchange(keptError, nullptr));
    inThrowIfQuitting();
}

void ws_ProcessPendingEvents(int, int limit) { pump(limit, 0); }

void ws_ProcessPendingEventsWaitForWindows(int, int limit) {
    using clock = std::chrono::steady_clock;
    const auto end = clock::now() + std::chrono::seconds(2);
    pump(limit, 0);
    while (displayOpened() && !allShownWindowsAreMapped() && clock::now() < end && !utIsInterruptPending())
        pump(limit, 20);
}

void ws_ProcessExposeEvents() {
    commitAll();
    drawWidgets();
}

bool ws_ProcessOneEventBlocking(double seconds) {
    return pump(1, 0) != 0 || pump(1, static_cast<int>(std::ceil(std::clamp(seconds, 0.0, 0.1) * 1000))) != 0;
}
bool processOneEventButPresses() {
    return pump(1, 0, Presses::leftInQueue) != 0 || pump(1, 100, Presses::leftInQueue) != 0;
}
