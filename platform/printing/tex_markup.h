// Markup as rows of pieces, each with its own font and colour.
//
//   { }                   a group: font and colour changes end with it
//   ^x _x                 the next character, command or group, smaller, raised or lowered
//   \\ \{ \} \^ \_        the character itself
//   \bf \it \sl \rm       bold, italic, oblique, plain
//   \color{red}           also \color[rgb]{0.2 0.4 1}
//   \alpha \frac{}{} ...  the words of tex_words.h, and the structures of tex_structures.cpp
//
// Full TeX has formulas between dollar signs too, and in its text \\ is a line break and ~ a blank.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/window/drawing/colors.h"
#include "platform/window/text/fonts.h"

namespace tex {

// Places are pixels from the start of the row's baseline, y down.
struct Piece {
    std::string text;  // empty: a rule
    dqFont font;
    std::optional<Color_tag> color;  // none: the text's colour
    double x = 0, y = 0;             // start of the baseline; of a rule its lower left corner
    double ruleWidth = 0, ruleHeight = 0;
    double stretch = 1;  // of the font, see uiGetStretchedFont
};

struct Row {
    std::vector<Piece> pieces;
    double width = 0, above = 0, below = 0;  // above and below the baseline
    double inkStart = 0, inkEnd = 0;         // slanted letters stick out on both sides

    void place(Row part, double x, double y);  // extends everything but the width
};

enum class Markup { none, small, full };

struct Layout {
    std::vector<Row> rows;
    std::string problem;  // what to warn of; empty if everything was understood
};
// Lines are separated by newlines. Unknown words are laid out as they were written, and so is all of an invalid text,
// such as one whose braces do not match.
Layout layOut(WinRec*, const dqFont&, std::string_view text, Markup);

}  // namespace tex
