// What a window draws with: colours, draw mode, line settings, marker settings and clip.
#include <algorithm>
#include <cmath>

#include "platform/core/saturate.h"
#include "platform/window/drawing/drawing.h"
#include "platform/window/drawing/internals.h"
#include "platform/window/window_state.h"
#include "platform/window/windows.h"

namespace {

std::optional<uint32_t> packedOrNone(const Color_tag* color) {
    return color ? std::optional(packedColor(*color)) : std::nullopt;
}

constexpr double noRow = -32768;
// The colour is looked up now, so a later change of table does not affect it. Rows out of range go
// to the nearest end: with 256 rows, 300 gives row 255 and -5 gives row 0. NaN and noRow give
// none, as does an empty table.
std::optional<uint32_t> rowOrNone(WinRec* window, double row) {
    const std::vector<uint32_t>& rows = packedRows(window->drawing.table);
    if (rows.empty() || std::isnan(row) || row == noRow) return std::nullopt;
    return rows[std::clamp(qv::saturate<int>(row), 0, int(rows.size()) - 1)];
}

// A null `behind` keeps the colour set before; it does not clear it.
int setDrawMode(WinRec* window, int mode, const Color_tag* behind) {
    window->drawing.mode = mode;
    if (behind) window->drawing.behind = *behind;
    return 1;
}
// Restarts the dash pattern, so wm_SetDashStart has to come after this call.
int setLineType(WinRec* window, int type) {
    window->drawing.lineType = type;
    window->drawing.dashStart = 0;
    return 1;
}
// Kept in points; currentStroke converts it to pixels when something is drawn.
int setLineWidth(WinRec* window, double points) {
    window->drawing.lineWidth = points;
    return 1;
}
int setLineJoin(WinRec* window, int join) {
    window->drawing.lineJoin = join;
    return 1;
}

// Counterpart of CreateClipRegion, which uses new. A region may be destroyed as soon as it is set
// as clip, because setClip keeps a copy.
int destroyClip(WinRec*, ClipRegion* region) {
    delete region;
    return 1;
}
int addRect(WinRec*, const zkrect* rectangle, ClipRegion* region) {
    if (rectangle && region) region->add(*rectangle);
    return 1;
}
// The result goes into `b`, while `a` is only read. The intersection works the same way.
int addRegion(WinRec*, const ClipRegion* a, ClipRegion* b) {
    if (a && b) b->add(*a);
    return 1;
}
int intersectRegion(WinRec*, const ClipRegion* a, ClipRegion* b) {
    if (a && b) b->intersect(*a);
    return 1;
}
// `box` must not be null; a null region gives a rectangle of zeros.
int enclosingRect(WinRec*, const ClipRegion* region, zkrect* box) {
    *box = region ? region->box() : zkrect{};
    return 1;
}
int setClip(WinRec* window, const ClipRegion* region) {
    // Copy first: `region` may be the clip that is replaced here.
    std::optional<ClipRegion> next = region ? std::optional(*region) : std::nullopt;
    window->drawing.clip.swap(next);
    // The target is told after the swap, because wm_GetClipRegion reads the clip from the window.
    // A null `region` removes the clip.
    if (DrawTarget* target = currentTarget(window)) target->setClip(wm_GetClipRegion(window));
    return 1;
}

// One axis for the whole program, not one per window.
int currentAxis = 0;

}  // namespace

void installStateMethods(WindowMethods& methods) {
    methods.SetDrawMode = setDrawMode;
    methods.SetLineType = setLineType;
    methods.SetLineWidth = setLineWidth;
    methods.SetLineJoin = setLineJoin;
    methods.CreateClipRegion = [](WinRec*) { return new ClipRegion; };
    methods.DestroyClipRegion = destroyClip;
    methods.UnionRectRegion = addRect;
    methods.UnionRegions = addRegion;
    methods.IntersectRegions = intersectRegion;
    methods.RectEnclosingRegion = enclosingRect;
    // A null rectangle or region counts as no overlap.
    methods.RectInRegion = [](WinRec*, const zkrect* r, const ClipRegion* region) {
        return int(r && region && region->meets(*r));
    };
    methods.SetClipRegion = setClip;
    // Points into the window's state, so it is good only until the clip is replaced. Null means
    // that no clip is set, which is not the same as an empty region.
    methods.GetClipRegion = [](WinRec* window) -> const ClipRegion* {
        return window->drawing.clip ? &*window->drawing.clip : nullptr;
    };
}

// The target pushed last comes before the window's own buffer. Null when the window has neither,
// so callers have to test.
DrawTarget* currentTarget(const WinRec* window) {
    if (!window) return nullptr;
    if (!window->pushedTargets.empty()) return window->pushedTargets.back();
    return window->system ? &window->system->buffer : nullptr;
}

Paint paintOf(const WinRec* window, uint32_t rgb) {
    const DrawingState& state = window->drawing;
    // Without a colour from SetDrawMode the background stands behind.
    return {rgb, state.mode, state.behind ? packedColor(*state.behind) : state.background};
}
Paint currentPaint(const WinRec* window) { return paintOf(window, window->drawing.foreground); }

Stroke currentStroke(WinRec* window) {
    const DrawingState& state = window->drawing;
    // At least one pixel, so a width of 0 still draws a thin line.
    const int width = std::max(1, qv::saturate<int>(state.lineWidth * wm_PixelsPerPoint(window)));
    return {double(width), state.lineType, state.lineJoin, double(state.dashStart)};
}

void wm_SetFGColorPtr(WinRec* window, const Color_tag* color) {
    if (window && color) window->drawing.foreground = packedColor(*color);
}
// Takes the packed colour apart into fractions: 0xff8000 gives 1, 0.502 and 0. No window gives
// black.
Color_tag wm_GetFGColor(WinRec* window) {
    const uint32_t rgb = window ? window->drawing.foreground : 0;
    return {(rgb >> 16 & 255) / 255.0, (rgb >> 8 & 255) / 255.0, (rgb & 255) / 255.0, 0, 0, rgb};
}
void wm_SetBGColorPtr(WinRec* window, const Color_tag* color) {
    if (window && color) window->drawing.background = packedColor(*color);
}
int wm_SetDrawMode(WinRec* window, int mode, const Color_tag* behind) {
    return callSlot(&WindowMethods::SetDrawMode, window, mode, behind);
}
int wm_GetDrawMode(WinRec* window) { return window ? window->drawing.mode : 0; }
// Points into the window; null when no colour has been given to SetDrawMode.
const Color_tag* wm_GetDrawModeColor(WinRec* window) {
    return window && window->drawing.behind ? &*window->drawing.behind : nullptr;
}

int wm_SetLineType(WinRec* window, int type) { return callSlot(&WindowMethods::SetLineType, window, type); }
void wm_SetDashStart(WinRec* window, int64_t pixels) {
    if (window) window->drawing.dashStart = pixels;
}
// Relies on the drawable types lying next to each other from LINE_SOLID to LINE_DASHDOT. Other
// values switch lines off in the functions that test this.
bool wmi_IsRealLineType(int type) { return type >= LINE_SOLID && type <= LINE_DASHDOT; }
int wm_SetLineWidth(WinRec* window, double points) { return callSlot(&WindowMethods::SetLineWidth, window, points); }
int wm_SetLineJoin(WinRec* window, int join) { return callSlot(&WindowMethods::SetLineJoin, window, join); }

void wm_SetLineMarker(WinRec* window, int kind) {
    if (window) window->drawing.marker = kind;
}
void wm_SetMarkerSize(WinRec* window, double points) {
    if (window) window->drawing.markerSize = points;
}
// A null colour clears the setting, unlike wm_SetFGColorPtr, which ignores it.
void wm_SetLineMarkerFillColor(WinRec* window, const Color_tag* color) {
    if (window) window->drawing.markerFill = packedOrNone(color);
}
void wm_SetLineMarkerFrameColor(WinRec* window, const Color_tag* color) {
    if (window) window->drawing.markerFrame = packedOrNone(color);
}
// Looks the row up in the window's present table, so that has to be set first.
void wm_SetLineMarkerFillColorIndex(WinRec* window, double row) {
    if (window) window->drawing.markerFill = rowOrNone(window, row);
}
void wm_SetLineMarkerFrameColorIndex(WinRec* window, double row) {
    if (window) window->drawing.markerFrame = rowOrNone(window, row);
}

void ws_SetCurrentAxis(int axis) { currentAxis = axis; }
int ws_GetCurrentAxis() { return currentAxis; }

// Regions need no window: a null one still makes and changes them, so that clean-up works after the window is
// destroyed.
ClipRegion* wm_CreateClipRegion(WinRec* window) { return methodsOf(window).CreateClipRegion(window); }
int wm_DestroyClipRegion(WinRec* window, ClipRegion* region) {
    return methodsOf(window).DestroyClipRegion(window, region);
}
int wm_UnionRectRegion(WinRec* window, const zkrect* rectangle, ClipRegion* region) {
    return methodsOf(window).UnionRectRegion(window, rectangle, region);
}
int wm_UnionRegions(WinRec* window, const ClipRegion* a, ClipRegion* b) {
    return methodsOf(window).UnionRegions(window, a, b);
}
int wm_IntersectRegions(WinRec* window, const ClipRegion* a, ClipRegion* b) {
    return methodsOf(window).IntersectRegions(window, a, b);
}
int wm_RectEnclosingRegion(WinRec* window, const ClipRegion* region, zkrect* box) {
    return methodsOf(window).RectEnclosingRegion(window, region, box);
}
int wm_RectInRegion(WinRec* window, const zkrect* rectangle, const ClipRegion* region) {
    return methodsOf(window).RectInRegion(window, rectangle, region);
}
// Setting and reading the clip touch the window's state, so unlike the region functions above they
// go through callSlot.
int wm_SetClipRegion(WinRec* window, const ClipRegion* region) {
    return callSlot(&WindowMethods::SetClipRegion, window, region);
}
const ClipRegion* wm_GetClipRegion(WinRec* window) { return callSlot(&WindowMethods::GetClipRegion, window); }
