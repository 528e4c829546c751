// The contents of a window record. Private to platform/; other code uses window_records.h and the wm_ functions.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <type_traits>
#include <utility>
#include <vector>

#include "platform/window/drawing/clip_region.h"
#include "platform/window/drawing/colors.h"
#include "platform/window/drawing/draw_target.h"
#include "platform/window/text/fonts.h"
#include "platform/window/window_peer.h"
#include "platform/window/window_records.h"
#include "platform/window/window_types.h"

struct WinSysData {  // exists from create_figure_window to wm_DestroyWindow
    PixelTarget buffer;
    std::unique_ptr<WindowPeer> peer;
};

struct DrawingState {
    uint32_t foreground = 0x000000, background = 0xffffff;
    int mode = DRAW_NORMAL;
    std::optional<Color_tag> behind;  // as given with the mode
    int lineType = LINE_SOLID, lineJoin = JOIN_ROUND;
    int64_t dashStart = 0;
    double lineWidth = 0.5;  // points
    int marker = MARKER_NONE;
    double markerSize = 6;  // points
    std::optional<uint32_t> markerFill, markerFrame;
    int penX = 0, penY = 0;
    std::optional<ClipRegion> clip;   // none: unclipped
    Colortable_tag* table = nullptr;  // borrowed
    uint32_t paintedVersion = 0;      // of the colour table when the window was painted last
};

struct Set_tag;
struct TextState {
    dqFont named;                           // as set; the device font follows it and the target's resolution
    DeviceFont* font = nullptr;             // borrowed from the cache; read it through currentFont
    bool exact = false;                     // this device font, whatever the resolution
    double points = 0, pixelsPerPoint = 0;  // what the device font was made for
    uint32_t cacheVersion = 0;
    Set_tag* cache = nullptr;  // borrowed; null: the layer's own
    int horizontal = H_LEFT, vertical = V_BASELINE;
    int degrees = 0;
};

struct UpdateState {
    bool exposePending = false, committing = false, valid = true, beingDestroyed = false;
    int drawingDepth = 0;                       // StartDrawing calls that wait for their FinishDrawing
    bool mayHoldBack = true, heldBack = false;  // off-screen drawing: presenting waits for the blit
    std::optional<ClipRegion> controlTemplate;
};

struct GeometryState {
    zkrect inner{}, outer{};          // screen pixels, as the layer knows them now
    zkrect toldInner{}, toldOuter{};  // as last set by the owner or reported to it
    bool silent = false;              // no geometry hook runs
};

struct CustomCursor {  // row by row: 0 transparent, 1 black, 2 white
    int width = 0, height = 0, hotX = 0, hotY = 0;
    std::vector<uint8_t> cells;
};

struct AppearanceState {
    std::string title;
    bool shown = false, resizable = true, closing = false;
    int style = 0, pointer = 0, visual = 0;
    CustomCursor cursor;
    GObject_tag* currentEdit = nullptr;
};

struct WinRec_tag {
    int objectClass = 0;
    void* classData = nullptr;
    WinSysData* system = nullptr;
    WindowMethods* methods = nullptr;  // borrowed; null: the layer's own functions
    GraphicsContextObject* context = nullptr;
    void* drawingArea = nullptr;
    std::vector<DrawTarget*> pushedTargets;  // borrowed; the last one is drawn to
    DrawingState drawing;
    TextState text;
    UpdateState updates;
    GeometryState geometry;
    AppearanceState appearance;
    int uses = 0;            // layer calls in progress that still need the record
    bool destroyed = false;  // freed when the last of them returns
};

bool isLiveWindow(const WinRec*);          // false for null and for a record that was destroyed
DrawTarget* currentTarget(const WinRec*);  // the pushed target, else the window's buffer, else null
Paint currentPaint(const WinRec*);         // the foreground in the window's draw mode

// wm_Create fills a table with these, each beside its functions.
void installDrawingMethods(WindowMethods&);
void installTextMethods(WindowMethods&);
void installUpdateMethods(WindowMethods&);

// Calls a window's slot. A null window or an empty slot returns 0.
const WindowMethods& methodsOf(const WinRec*);
template <class Result, class... A>
Result callSlot(Result (*WindowMethods::*slot)(WinRec*, A...), WinRec* window, std::type_identity_t<A>... arguments) {
    if (!window) return Result();
    auto function = methodsOf(window).*slot;
    return function ? function(window, arguments...) : Result();
}
