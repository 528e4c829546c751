// Markup as rows of pieces, each with its own font and colour.
//
//   { }                   a group: font and colour changes end with it
//   ^x _x                 the next character, command or group, smaller, raised or lowered
//   \\ \{ \} \^ \_        the character itself
//   \bf \it \sl \rm       bold, italic, oblique, plain
//   \color{red}           also \color[rgb]{0.2 0.4 1}
//   \alpha \leq ...       one character; the names are in tex_symbols.cpp
//
// Full TeX has formulas between dollar signs too, with fractions, roots and limits.
#pragma once

#include <optional>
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
};

struct Row {
    std::vector<Piece> pieces;
    double width = 0, above = 0, below = 0;  // above and below the baseline

    void place(Row part, double x, double y);  // extends above and below, but not the width
};

enum class Markup { none, small, full };

// Lines are separated by newlines. Returns nullopt for invalid markup.
std::optional<std::vector<Row>> layOut(WinRec*, const dqFont&, std::string_view text, Markup);

const char* symbolNamed(std::string_view name);  // UTF-8; null for none
bool isOperator(std::string_view character);

}  // namespace tex
