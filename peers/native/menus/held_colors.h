// Colours that are allocated as fixed colours of a figure. They may outlive the figure and its window.
#pragma once

#include <span>
#include <vector>

#include "object_model/object_ref.h"
#include "platform/window/drawing/colors.h"

namespace qv::native {

class HeldColors {
public:
    HeldColors() = default;
    HeldColors(const HeldColors&) = delete;
    ~HeldColors() { release(); }

    // Releases the current colours and allocates copies of these. Nothing is held for a figure without a colour table.
    void hold(GObject_tag* figure, std::span<const Color_tag>);
    void release();

private:
    ObjectRef figure_;
    Colortable_tag* table_ = nullptr;
    std::vector<Color_tag> colors_;
};

}  // namespace qv::native
