// Restores a window's clip region at the end of the scope.
#pragma once

#include <optional>

#include "platform/window/drawing/drawing.h"
#include "platform/window/window_records.h"

class ClipKept {
public:
    explicit ClipKept(WinRec* window) : window_(window), use_(window) {
        if (const ClipRegion* clip = wm_GetClipRegion(window)) old_ = *clip;
    }
    ~ClipKept() { wm_SetClipRegion(window_, region()); }
    ClipKept(const ClipKept&) = delete;
    const ClipRegion* region() const { return old_ ? &*old_ : nullptr; }  // the old one

private:
    WinRec* window_;
    WindowUse use_;  // listeners may delete the figure meanwhile
    std::optional<ClipRegion> old_;
};
