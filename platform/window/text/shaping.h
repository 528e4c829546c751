// Scripts whose letters change their place or form with their neighbours: written from right to left, joined, or
// marked.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "platform/window/text/glyphs.h"

// A text with such a character is laid out as a whole. All others are laid out letter by letter, which is faster.
bool needsShaping(char32_t);

// Marks that only tell how their neighbours are written, such as a joiner or an optional hyphen. They need no glyph.
bool isInvisible(char32_t);

// The letter that a character with a number of its own stands for, such as the sign of the unit Å; others stand for
// themselves.
char32_t sameLetter(char32_t);

// With one character for each letter and its accents wherever Unicode has one. Few fonts can place accents, and a text
// looks the same in both spellings.
std::u32string withComposedLetters(std::u32string_view);

// Adds the text's glyphs to the run, from left to right and not yet rotated, and its clusters.
void shapeText(GlyphRun&, std::u32string_view);

// A part of a line of text that is written in one direction
struct DirectedPart {
    size_t start, end;
    bool isRightToLeft;
};
// All parts of a line, in the order in which they are drawn from left to right
std::vector<DirectedPart> directedParts(std::u32string_view line);

// The characters in the order in which they are drawn from left to right, composed, in the forms that join them, and
// without those that are invisible: for toolkits that draw one letter after the other
std::string inVisualOrder(std::string_view utf8);
