// The clip region of a window as it was, at the end of the scope.
#pragma once

#include <optional>

#include "platform/window/drawing.h"

namespace qv::plot {

class ClipKept {
public:
    explicit ClipKept(WinRec* window) : window_(window) {
        if (const ClipRegion* clip = wm_GetClipRegion(window)) old_ = *clip;
    }
    ~ClipKept() { wm_SetClipRegion(window_, old_ ? &*old_ : nullptr); }
    ClipKept(const ClipKept&) = delete;

private:
    WinRec* window_;
    std::optional<ClipRegion> old_;
};

}  // namespace qv::plot
