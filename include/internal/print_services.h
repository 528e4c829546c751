// What printing asks of other folders, and the function that start-up calls.
#pragma once

#include <array>
#include <functional>

#include "include/graphics_objects.h"
#include "platform/window/drawing/colors.h"

void registerFigurePrintProxies();  // for figures and axes; a second call repeats only what failed

using ColorChange = std::function<Color_tag(const Color_tag&)>;

// The colours that an object chooses itself, not those of its data. Pointers are to its own values: a page changes them
// in place while it is drawn.
struct DrawnColors {
    std::array<Color_tag*, 3> lines = {};  // also of outlines and texts; null: none
    Color_tag* ground = nullptr;           // fills the area behind the lines, or behind the children; null: none
    bool coversGround = false;             // faces or pixels hide what lies behind the object
    ColorChange* markup = nullptr;         // applied to the colours within a text when it is drawn; null: it has none
};

// Each class with such colours defines one of these in its source file. It also serves the classes below it.
class DrawnColorsRegistration {
public:
    using ColorsOf = DrawnColors(GObject_tag*);
    DrawnColorsRegistration(const int* classId, ColorsOf*);
};

// On paper, tick labels may need another colour than the lines of their axes. Null: the same one again.
void setTickLabelColors(GObject_tag* axes, const std::array<Color_tag, 3>*);
