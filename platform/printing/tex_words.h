// The words that follow a backslash, as tables. To add one, add a row; docs/scripts.md lists them (tex_words_test.cpp
// tells how to bring it up to date).
#pragma once

#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace tex {

// What a part of a formula is to its neighbours. The space between two parts depends on both kinds.
enum class Kind { ordinary, largeOperator, binaryOperator, relation, opening, closing, punctuation, inner };

enum class Limits { never, displayed };  // displayed: above and below the word, in displayed formulas

// tex_signs.cpp: words that stand for one character
struct Sign {
    std::string_view name;
    std::string_view character;  // UTF-8
};
struct SignGroup {
    std::string_view title;
    Kind kind;
    std::span<const Sign> signs;
};
std::span<const SignGroup> signGroups();
const Sign* signNamed(std::string_view name);  // null for none
Kind kindOf(std::string_view character);       // in a formula
bool isIntegral(std::string_view character);

// tex_words.cpp
struct Function {
    std::string_view name;
    Limits limits;
    std::string_view text = {};  // if it is not the name
    Kind kind = Kind::largeOperator;
};

struct Space {
    std::string_view name;
    double width;  // em
};

constexpr int unchanged = -1;

// A change of the letters. Weights and angles are those of dqFont.
struct Look {
    int weight = unchanged, angle = unchanged;
    const char* family = nullptr;               // null: unchanged
    const struct Alphabet* alphabet = nullptr;  // letters with code points of their own
    bool hasSmallCapitals = false;              // in place of small letters, until another angle is chosen
};
struct Font {
    std::string_view name;
    Look look;
};

struct Size {
    std::string_view name;
    double factor;  // of the text's font size
};

struct Accent {
    std::string_view name;
    const char* sign;   // empty: a rule
    double height = 0;  // of a sign that is as wide as what it stands on, em; 0: an accent of its own size
    enum Side { above, below } side = above;
    bool isWide() const { return height > 0 || !*sign; }
};

struct Environment {
    std::string_view name;
    const char *opening, *closing;
    std::string_view columns = "c";  // alignment: c, l or r; the last one repeats
    double gap = 1;                  // between columns, em
};

std::span<const Function> functions();
std::span<const Space> spaces();
std::span<const Font> fontChanges();   // to the end of the group
std::span<const Font> formulaFonts();  // for one argument that stays a formula
std::span<const Font> textFonts();     // for one argument that is text
std::span<const Size> sizes();         // to the end of the group
std::span<const Accent> accents();
std::span<const Environment> environments();

template <class Entry>
const Entry* named(std::span<const Entry> table, std::string_view name) {
    for (const Entry& entry : table)
        if (entry.name == name) return &entry;
    return nullptr;
}

// The character that an alphabet has for a letter or digit; the letter itself if it has none.
std::string inAlphabet(const Alphabet&, char letter);
// The letter with the mark that \' \` \^ \" \~ \= \. \c \v \u \H or \r puts on it; empty for no such letter.
std::string withMark(std::string_view mark, std::string_view letter);

// All words, as a table for the documentation
std::string describeWords();

}  // namespace tex
