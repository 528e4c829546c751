// Which colour, line style and marker a line gets: those of its line spec, else the next ones of the axes'
// ColorOrder and LineStyleOrder.
#pragma once

#include <optional>
#include <vector>

#include "object_model/values/owned_values.h"

namespace qv::commands {

struct LineSpec {
    ColorPtr color;                   // null: not given
    int lineStyle = -1, marker = -1;  // -1: not given
};
std::optional<LineSpec> lineSpecOf(dqArray_tag*);  // of a text or an RGB triple; nothing if it is not one
LineSpec requireLineSpec(dqArray_tag*);            // raises an error for a bad one; null gives an empty line spec

struct LineLook {
    Color_tag* color;
    int lineStyle, marker;
    bool isColorFromOrder = false, isStyleFromOrder = false;  // the style includes the marker
};

// Each command starts a new cycle.
class StyleCycle {
public:
    explicit StyleCycle(GObject_tag* axes);  // copies the orders: user code may change them while lines are made
    LineLook next(const LineSpec&);          // the colour belongs to the cycle or to the line spec

    // Indices into the two orders, counted from 0. resumeAt wraps them around.
    int colorIndex() const { return static_cast<int>(color_); }
    int styleIndex() const { return static_cast<int>(style_); }
    void resumeAt(int colorIndex, int styleIndex);

private:
    std::vector<ColorPtr> colors_;
    std::vector<LineLook> styles_;
    size_t color_ = 0, style_ = 0;
};

}  // namespace qv::commands
