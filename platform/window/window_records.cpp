// Window records and method tables: making, freeing and reading them.
#include "platform/window/window_records.h"

#include <unordered_set>

#include "platform/core/exceptions.h"
#include "platform/window/events/queue.h"
#include "platform/window/window_state.h"
#include "platform/window/windows.h"

namespace {

// Holds the address of each record from wr_Create until wr_Destroy, so that a pointer can be
// checked without being dereferenced.
std::unordered_set<const WinRec*>& liveWindows() {
    // Never destroyed: windows may outlive static objects.
    static auto* windows = new std::unordered_set<const WinRec*>;
    return *windows;
}

WinRec* currentWindow = nullptr;

// The variable exists only for its initializer, which installs the hooks during static
// initialization; the comma expression gives it a value.
[[maybe_unused]] const bool hooksInstalled = (utSetWindowStateHooks(get_current_Window, set_current_Window), true);

}  // namespace

WinRec* wr_Create() {
    WinRec* window = new WinRec;
    liveWindows().insert(window);
    return window;
}

// The window is closed while its record still counts as live; only then do its events and its
// entry go. A second call for the same record ends at the first check.
void wr_Destroy(WinRec* window) {
    if (!isLiveWindow(window)) return;
    wm_DestroyWindow(window);  // a window must not outlive its record
    forgetEventsOf(window);
    liveWindows().erase(window);
    if (currentWindow == window) currentWindow = nullptr;
    window->destroyed = true;
    // With uses left, the record stays allocated and the last WindowUse deletes it. If two are
    // nested and the window is destroyed in the inner one, the count falls from 2 to 1 there, and
    // the outer one frees the record.
    if (window->uses == 0) delete window;
}

WindowUse::WindowUse(WinRec* window) : window_(window) {
    if (window_) ++window_->uses;
}
WindowUse::~WindowUse() {
    if (window_ && --window_->uses == 0 && window_->destroyed) delete window_;
}
bool WindowUse::destroyed() const { return window_ && window_->destroyed; }

bool isLiveWindow(const WinRec* window) { return window && liveWindows().contains(window); }

int gwr_ObjectClass(WinRec* window) { return window ? window->objectClass : 0; }
void* gwr_winClsData(WinRec* window) { return window ? window->classData : nullptr; }
WinSysData* gwr_winSysData(WinRec* window) { return window ? window->system : nullptr; }
WindowMethods* gwr_Methods(WinRec* window) { return window ? window->methods : nullptr; }
GraphicsContextObject* gwr_GraphicsContextObject(WinRec* window) { return window ? window->context : nullptr; }

void swr_ObjectClass(WinRec* window, int value) {
    if (window) window->objectClass = value;
}
void swr_winClsData(WinRec* window, void* value) {
    if (window) window->classData = value;
}
void swr_winSysData(WinRec* window, WinSysData* value) {
    if (window) window->system = value;
}
void swr_Methods(WinRec* window, WindowMethods* value) {
    if (window) window->methods = value;
}
void swr_GraphicsContextObject(WinRec* window, GraphicsContextObject* value) {
    if (window) window->context = value;
}
void swr_DrawingAreaObject(WinRec* window, void* value) {
    if (window) window->drawingArea = value;
}

void set_current_Window(WinRec* window) {
    // A record that is no longer live is stored as null, so get_current_Window needs no check of
    // its own.
    if (window != currentWindow) currentWindow = isLiveWindow(window) ? window : nullptr;  // the current one is alive
}
WinRec* get_current_Window() { return currentWindow; }

WindowMethods* wm_Create() {
    // The braces set every slot to null, which is what marks a hook or an event accessor as
    // absent.
    auto* methods = new WindowMethods{};
    // These slots get a function that does nothing and returns 1, the usual result of a drawing
    // slot, so a call through them is harmless.
    for (auto slot :
         {&WindowMethods::PaintArc, &WindowMethods::FrameArc, &WindowMethods::RenderPoly, &WindowMethods::PaintDot,
          &WindowMethods::TilbTib, &WindowMethods::SetLineCap, &WindowMethods::CreateCopyOfOffScreenPixMap,
          &WindowMethods::CopyPixMapToOffScreenPixMap, &WindowMethods::BlitOffScreenBufferNoClip,
          &WindowMethods::DestroyPixMap, &WindowMethods::MakeOffScreenBufferCurrent})
        methods->*slot = [](WinRec*) { return 1; };
    installDrawingMethods(*methods);
    installTextMethods(*methods);
    installUpdateMethods(*methods);
    return methods;
}

void wm_Destroy(WindowMethods* methods) { delete methods; }

const WindowMethods& methodsOf(const WinRec* window) {
    // Built once and shared by all windows without a table of their own. A window's own table
    // replaces it as a whole, not slot by slot, so such a table should start from wm_Create rather
    // than be filled only in part.
    static const WindowMethods* const own = wm_Create();
    return window && window->methods ? *window->methods : *own;
}

GraphicsContextObject::~GraphicsContextObject() = default;
void GraphicsContextObject::releaseEngineWindow() {}
bool GraphicsContextObject::needsControlTemplate() { return false; }
void GraphicsContextObject::setRenderEngine(RenderEngine_tag*) {}
void GraphicsContextObject::engineInstalled(RenderEngine_tag*) {}
void GraphicsContextObject::setSoftwareDrawing(int) {}
