// Repainting. An expose request only marks the window; the commit that follows runs the owner's hooks and presents what
// they drew. Presenting waits until the outermost drawing has finished.
#include "platform/window/display_link.h"
#include "platform/window/drawing/drawing.h"
#include "platform/window/hidden_windows.h"
#include "platform/window/window_list.h"
#include "platform/window/window_state.h"
#include "platform/window/windows.h"

namespace {

// Turns repaint requests into runs of the owner's expose hooks and sends the changed part of a
// window's buffer to its peer. A request only sets a mark; a commit checks it, and a Repaint
// object puts the expose hook between StartDrawing and FinishDrawing. Those two go through the
// window's method table, while wm_Flush works on the record directly. The expose mark, the drawing
// depth and the hold in UpdateState tie these steps together. present takes the damage out of the
// buffer before it calls the peer, and drops it if the window is hidden.
void present(WinRec* window) {
    if (!window->system || !window->system->peer) return;
    PixelTarget& buffer = window->system->buffer;
    const zkrect damage = buffer.damage();
    buffer.clearDamage();
    if (damage.right > damage.left && damage.bottom > damage.top && window->appearance.shown)
        window->system->peer->present(damage);
}

bool isHeldBack(const WinRec* window) { return window->updates.drawingDepth > 0 || window->updates.heldBack; }

int startDrawing(WinRec* window) {
    ++window->updates.drawingDepth;
    return 1;
}

// Start, start, finish leaves a depth of 1 and presents nothing; the second finish reaches 0 and
// presents. A finish without a start leaves the depth at 0 and does nothing.
int finishDrawing(WinRec* window) {
    int& depth = window->updates.drawingDepth;
    if (depth > 0 && --depth == 0) present(window);
    return 1;
}

int enableOffscreen(WinRec* window, bool allowed) {
    window->updates.mayHoldBack = allowed;
    // Otherwise an earlier hold would outlast the permission and wm_Flush would go on presenting
    // nothing.
    if (!allowed) window->updates.heldBack = false;
    return 1;
}

int setOffscreen(WinRec* window, bool on) {
    // A refused request still returns 1. Switching the hold off presents nothing by itself.
    window->updates.heldBack = on && window->updates.mayHoldBack;
    return 1;
}

int blitOffscreen(WinRec* window) {
    if (window->updates.drawingDepth == 0)  // else the end of the drawing presents it
        present(window);
    return 1;
}

int prepareEngine(WinRec* window) {
    if (const auto hook = methodsOf(window).prepareRenderEngine) hook(window);
    return 1;
}

int setControlTemplate(WinRec* window, ClipRegion* region) {
    // The region is copied, so the caller keeps its own; null clears the stored one.
    window->updates.controlTemplate = region ? std::optional(*region) : std::nullopt;
    return 1;
}

// One run of the expose hook. The destructor resets the clip and the expose mark and presents, however the hook ends.
class Repaint {
public:
    // use_ keeps the record allocated until the destructor is done, even if a hook destroys the
    // window. The committing mark turns away a commit or wm_ExposeFcn called from inside a hook.
    explicit Repaint(WinRec* window) : use_(window), window_(window) { window_->updates.committing = true; }
    ~Repaint() {
        window_->updates.committing = false;
        // When preExpose refused, the expose mark stays set, so the next commit tries again.
        if (!started_ || use_.destroyed()) return;
        wm_FinishDrawing(window_);
        wm_SetClipRegion(window_, nullptr);
        // Requests made meanwhile were satisfied by this draw. Containers make one on every draw, and keeping them
        // would repaint for ever.
        window_->updates.exposePending = false;
    }
    bool preExpose() {
        wm_SetClipRegion(window_, nullptr);  // the buffer is retained, so a repaint is never partial
        const auto hook = methodsOf(window_).preExpose;
        // The hook may destroy the window or take its target away, so these tests come after it. A
        // missing hook counts as consent.
        return (!hook || hook(window_)) && !use_.destroyed() && currentTarget(window_) &&
               !window_->updates.beingDestroyed;
    }
    void expose() {
        // Set before the hook runs, so that the destructor makes the FinishDrawing that matches
        // the call below.
        started_ = true;
        wm_StartDrawing(window_);
        if (const auto hook = methodsOf(window_).expose) hook(window_);
    }

private:
    WindowUse use_;
    WinRec* window_;
    bool started_ = false;
};

}  // namespace

void installUpdateMethods(WindowMethods& methods) {
    methods.StartDrawing = startDrawing;
    methods.FinishDrawing = finishDrawing;
    methods.EnableOffscreenDrawing = enableOffscreen;
    methods.SetOffscreenDrawing = setOffscreen;
    methods.BlitOffscreenBuffer = blitOffscreen;
    methods.PrepareRenderEngine = prepareEngine;
    methods.SetControlTemplateRegion = setControlTemplate;
}

int wm_StartDrawing(WinRec* window) { return callSlot(&WindowMethods::StartDrawing, window); }
int wm_FinishDrawing(WinRec* window) { return callSlot(&WindowMethods::FinishDrawing, window); }
int wm_EnableOffscreenDrawing(WinRec* window, bool on) {
    return callSlot(&WindowMethods::EnableOffscreenDrawing, window, on);
}
int wm_SetOffscreenDrawing(WinRec* window, bool on) {
    return callSlot(&WindowMethods::SetOffscreenDrawing, window, on);
}
int wm_BlitOffscreenBuffer(WinRec* window) { return callSlot(&WindowMethods::BlitOffscreenBuffer, window); }
int wm_PrepareRenderEngine(WinRec* window) { return callSlot(&WindowMethods::PrepareRenderEngine, window); }
int wm_SetControlTemplateRegion(WinRec* window, ClipRegion* region) {
    return callSlot(&WindowMethods::SetControlTemplateRegion, window, region);
}

void wm_CauseExpose(WinRec* window) { wm_SetExposePending(window, 1); }
bool wm_IsExposePending(WinRec* window) { return window && window->updates.exposePending; }
void wm_SetExposePending(WinRec* window, int pending) {
    if (window) window->updates.exposePending = pending != 0;
}

void wm_CommitUpdates(WinRec* window) {
    // A hidden window keeps its mark for a commit after it is shown. With a pushed target the
    // drawing goes ahead even while the window is hidden.
    if (isLiveWindow(window) && (window->appearance.shown || wm_GetPrintingFlag(window)))
        wm_CommitUpdatesEvenIfHidden(window);
}

void wm_CommitUpdatesEvenIfHidden(WinRec* window) {
    if (!isLiveWindow(window) || !currentTarget(window)) return;
    const UpdateState& updates = window->updates;
    // A pushed target is drawn into without a mark.
    if (!updates.exposePending && !wm_GetPrintingFlag(window)) return;
    if (!updates.valid || updates.beingDestroyed || updates.committing) return;
    Repaint repaint(window);
    if (repaint.preExpose()) repaint.expose();
}

void wm_ExposeFcn(WinRec* window) {
    if (!isLiveWindow(window) || !currentTarget(window) || window->updates.committing || window->updates.beingDestroyed)
        return;
    // Request a full repaint: without the mark only the xor objects would be drawn, which would erase them.
    window->updates.exposePending = true;
    // The temporary lives to the end of this statement, so its destructor finishes the drawing
    // after the hook has returned. preExpose is not asked here.
    Repaint(window).expose();
}

void wm_Flush(WinRec* window) {
    // While presenting is held back the damage stays in the buffer and is left for a later
    // present.
    if (isLiveWindow(window) && !isHeldBack(window)) present(window);
}

void ws_FlushDriverQueue() {
    // This walks the live list, so nothing called from the loop may open, raise or destroy a
    // window.
    for (WinRec* window : openWindows()) wm_Flush(window);
    flushDisplay();
}

void wm_PushTarget(WinRec* window, DrawTarget* target) {
    if (!window || !target) return;
    window->pushedTargets.push_back(target);
    target->setClip(window->drawing.clip ? &*window->drawing.clip : nullptr);
}

void wm_PopTarget(WinRec* window) {
    if (!window || window->pushedTargets.empty()) return;
    window->pushedTargets.pop_back();
    // The clip may have changed while the popped target was in place, so the one drawn to from now
    // on gets the current clip again.
    if (DrawTarget* target = currentTarget(window))
        target->setClip(window->drawing.clip ? &*window->drawing.clip : nullptr);
}

uint32_t wm_ReadPixel(WinRec* window, int x, int y) {
    // Reads the window's own buffer even while a target is pushed. A result of 0 can also be a
    // black pixel.
    if (!window || !window->system) return 0;
    const PixelTarget& buffer = window->system->buffer;
    return x >= 0 && y >= 0 && x < buffer.width() && y < buffer.height() ? buffer.row(y)[x] : 0;
}
