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
std::optional<LineSpec> lineSpecOf(dqArray_tag*);  // nothing for what is no text, or another text

struct LineLook {
    Color_tag* color;
    int lineStyle, marker;
};

// Begins anew with every command.
class StyleCycle {
public:
    explicit StyleCycle(GObject_tag* axes);  // copies the orders: user code may change them while lines are made
    LineLook next(const LineSpec&);          // the colour belongs to the cycle or to the line spec

private:
    std::vector<ColorPtr> colors_;
    std::vector<LineLook> styles_;
    size_t color_ = 0, style_ = 0;
};

}  // namespace qv::commands
