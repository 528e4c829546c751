// Functions, fonts, spaces, accents and the like. The signs are in tex_signs.cpp.
#include "platform/printing/tex_words.h"

#include <cctype>

namespace tex {

// Letters with code points of their own, which follow one another. Unicode placed some of them elsewhere, earlier.
struct Alphabet {
    // A letter is found by adding its distance from A, a or 0 to the first code point. inAlphabet
    // tests only digits for 0, so every alphabet needs both capitals and small letters.
    char32_t capitals, smallLetters, digits;  // the first of each; 0: none
    // Unused places are filled with zeros. A letter listed here takes precedence over the computed
    // code point.
    struct Exception {
        char letter;
        char32_t character;
    } exceptions[12];
};

namespace {

// Since 0 is a real angle, a Look marks what it leaves alone with unchanged, which is -1, and not
// with 0.
enum Weight { normal = 1, bold = 3 };
enum Angle { upright = 0, italic = 1, oblique = 2 };

// A third value replaces the name as the printed text, as in "lim sup" with its space. bmod also
// has a kind of its own, as it stands between two operands.
constexpr Function functionTable[] = {
    {"sin", Limits::never},
    {"cos", Limits::never},
    {"tan", Limits::never},
    {"cot", Limits::never},
    {"sec", Limits::never},
    {"csc", Limits::never},
    {"arcsin", Limits::never},
    {"arccos", Limits::never},
    {"arctan", Limits::never},
    {"sinh", Limits::never},
    {"cosh", Limits::never},
    {"tanh", Limits::never},
    {"coth", Limits::never},
    {"log", Limits::never},
    {"ln", Limits::never},
    {"lg", Limits::never},
    {"exp", Limits::never},
    {"arg", Limits::never},
    {"deg", Limits::never},
    {"dim", Limits::never},
    {"ker", Limits::never},
    {"hom", Limits::never},
    {"gcd", Limits::displayed},
    {"det", Limits::displayed},
    {"Pr", Limits::displayed},
    {"max", Limits::displayed},
    {"min", Limits::displayed},
    {"sup", Limits::displayed},
    {"inf", Limits::displayed},
    {"lim", Limits::displayed},
    {"limsup", Limits::displayed, "lim sup"},
    {"liminf", Limits::displayed, "lim inf"},
    {"bmod", Limits::never, "mod", Kind::binaryOperator},
    {"mod", Limits::never},
};

// The point in 18. matters: 3 / 18 in whole numbers would be 0. Negative widths draw the next part
// closer, and the last two words add no space.
constexpr Space spaceTable[] = {
    {",", 3 / 18.},
    {"thinspace", 3 / 18.},
    {":", 4 / 18.},
    {">", 4 / 18.},
    {"medspace", 4 / 18.},
    {";", 5 / 18.},
    {"thickspace", 5 / 18.},
    {"!", -3 / 18.},
    {"negthinspace", -3 / 18.},
    {" ", 1 / 3.},
    {"enspace", 0.5},
    {"quad", 1},
    {"qquad", 2},
    {"/", 0},
    {"-", 0},
};

// B is the second capital and gets 0x1D539. C would get 0x1D53A, but Unicode has it at 0x2102, so
// it is an exception.
constexpr Alphabet doubleStruck = {
    0x1D538,
    0x1D552,
    0x1D7D8,
    {{'C', 0x2102}, {'H', 0x210D}, {'N', 0x2115}, {'P', 0x2119}, {'Q', 0x211A}, {'R', 0x211D}, {'Z', 0x2124}}};
// There are no digits in this alphabet, so inAlphabet returns them as they are.
constexpr Alphabet script = {0x1D49C,
                             0x1D4B6,
                             0,
                             {{'B', 0x212C},
                              {'E', 0x2130},
                              {'F', 0x2131},
                              {'H', 0x210B},
                              {'I', 0x2110},
                              {'L', 0x2112},
                              {'M', 0x2133},
                              {'R', 0x211B},
                              {'e', 0x212F},
                              {'g', 0x210A},
                              {'o', 0x2134}}};
constexpr Alphabet fraktur = {
    0x1D504, 0x1D51E, 0, {{'C', 0x212D}, {'H', 0x210C}, {'I', 0x2111}, {'R', 0x211C}, {'Z', 0x2128}}};

constexpr const char *sans = "Helvetica", *typewriter = "Courier";

// What a row leaves out stays as it was. After \it, \bf gives upright bold because it sets both
// values, while \bfseries sets only the weight and keeps the italics.
constexpr Font fontChangeTable[] = {
    {"bf", {bold, upright}},
    {"it", {normal, italic}},
    {"sl", {normal, oblique}},
    {"rm", {normal, upright}},
    {"bfseries", {bold}},
    {"itshape", {.angle = italic}},
    {"em", {.angle = italic}},
    {"mit", {.angle = italic}},
    {"rmfamily", {normal, upright}},
    {"normalfont", {normal, upright}},
    {"sf", {normal, upright, sans}},
    {"sffamily", {normal, upright, sans}},
    {"tt", {normal, upright, typewriter}},
    {"ttfamily", {normal, upright, typewriter}},
    {"sc", {.weight = normal, .angle = upright, .hasSmallCapitals = true}},
    {"scshape", {.angle = upright, .hasSmallCapitals = true}},
    {"cal", {.alphabet = &script}},
};
// Values without a name are weight, angle and family, in this order; unchanged fills the place of
// a weight that is to stay.
constexpr Font formulaFontTable[] = {
    {"mathrm", {.angle = upright}},
    {"mathbf", {bold, upright}},
    {"mathit", {.angle = italic}},
    {"mathsf", {unchanged, upright, sans}},
    {"mathtt", {unchanged, upright, typewriter}},
    {"mathcal", {.alphabet = &script}},
    {"mathscr", {.alphabet = &script}},
    {"mathbb", {.alphabet = &doubleStruck}},
    {"mathfrak", {.alphabet = &fraktur}},
    {"boldsymbol", {bold}},
    {"bm", {bold}},
    {"pmb", {bold}},
};
// An empty look keeps the current letters; such a word only makes its argument text.
constexpr Font textFontTable[] = {
    {"text", {}},
    {"textrm", {.angle = upright}},
    {"textnormal", {normal, upright}},
    {"textbf", {bold}},
    {"textit", {.angle = italic}},
    {"textsl", {.angle = oblique}},
    {"emph", {.angle = italic}},
    {"textsf", {.family = sans}},
    {"texttt", {.family = typewriter}},
    {"textsc", {.angle = upright, .hasSmallCapitals = true}},
    {"mbox", {}},
    {"hbox", {}},
};

// From normalsize upwards each size is 1.2 times the one before: 1.2, 1.44, 1.728 and so on,
// rounded.
constexpr Size sizeTable[] = {{"tiny", 0.5},     {"scriptsize", 0.7}, {"footnotesize", 0.8}, {"small", 0.9},
                              {"normalsize", 1}, {"large", 1.2},      {"Large", 1.44},       {"LARGE", 1.728},
                              {"huge", 2.074},   {"Huge", 2.488}};

// A height above 0 or an empty sign makes an accent as wide as its base. So vec and overrightarrow
// share one arrow, but only the second is stretched. The empty sign of overline and underline is
// drawn as a rule.
constexpr Accent accentTable[] = {
    {"hat", "ˆ"},
    {"check", "ˇ"},
    {"tilde", "˜"},
    {"acute", "´"},
    {"grave", "`"},
    {"dot", "˙"},
    {"ddot", "¨"},
    {"dddot", "⋯"},
    {"breve", "˘"},
    {"bar", "¯"},
    {"vec", "→"},
    {"mathring", "˚"},
    {"widehat", "∧", 0.18},
    {"widetilde", "∼", 0.14},
    {"overline", ""},
    {"underline", "", 0, Accent::below},
    {"overbrace", "⏞", 0.23},
    {"underbrace", "⏟", 0.23, Accent::below},
    {"overrightarrow", "→", 0.26},
    {"overleftarrow", "←", 0.26},
};

// Opening and closing are independent, so cases has a brace on the left only. aligned sets its
// first column right and the second left with no gap, so that the two sides of a relation meet.
constexpr Environment environmentTable[] = {
    {"matrix", "", ""},
    {"pmatrix", "(", ")"},
    {"bmatrix", "[", "]"},
    {"Bmatrix", "{", "}"},
    {"vmatrix", "|", "|"},
    {"Vmatrix", "‖", "‖"},
    {"smallmatrix", "", "", "c", 0.4},
    {"array", "", ""},
    {"cases", "{", "", "l"},
    {"aligned", "", "", "rl", 0},
};

// Letters that exist with a mark, each above its marked form
constexpr struct {
    // letters and marked run in parallel, and withMark relies on each marked letter taking two
    // bytes in UTF-8. A new letter needs its partner at the same position and a code point from
    // 0x80 to 0x7FF.
    std::string_view marks, letters, marked;
} markedLetters[] = {
    {"'", "AEIOUYCLNRSZaeiouyclnrsz", "ÁÉÍÓÚÝĆĹŃŔŚŹáéíóúýćĺńŕśź"},
    {"`", "AEIOUaeiou", "ÀÈÌÒÙàèìòù"},
    {"^", "AEIOUCGHJSWYaeioucghjswy", "ÂÊÎÔÛĈĜĤĴŜŴŶâêîôûĉĝĥĵŝŵŷ"},
    {"\"", "AEIOUYaeiouy", "ÄËÏÖÜŸäëïöüÿ"},
    {"~", "ANOIUanoiu", "ÃÑÕĨŨãñõĩũ"},
    {"=", "AEIOUaeiou", "ĀĒĪŌŪāēīōū"},
    {".", "CEGIZcegz", "ĊĖĠİŻċėġż"},
    {"c", "CSTGKLNRcstgklnr", "ÇŞŢĢĶĻŅŖçşţģķļņŗ"},
    {"v", "CDENRSTZcdenrstz", "ČĎĚŇŘŠŤŽčďěňřšťž"},
    {"u", "AEGIOUaegiou", "ĂĔĞĬŎŬăĕğĭŏŭ"},
    {"H", "OUou", "ŐŰőű"},
    {"r", "AUau", "ÅŮåů"},
};

// Has no form for one byte, so c must be at least 0x80, as all code points in the alphabets are.
// 0x211D, for example, takes three bytes: E2 84 9D.
std::string utf8(char32_t c) {
    if (c < 0x800) return {char(0xC0 | c >> 6), char(0x80 | (c & 0x3F))};
    if (c < 0x10000) return {char(0xE0 | c >> 12), char(0x80 | (c >> 6 & 0x3F)), char(0x80 | (c & 0x3F))};
    return {char(0xF0 | c >> 18), char(0x80 | (c >> 12 & 0x3F)), char(0x80 | (c >> 6 & 0x3F)), char(0x80 | (c & 0x3F))};
}

}  // namespace

// These spans refer to constant tables that exist for the whole run, so callers may keep them and
// pointers to their entries.
std::span<const Function> functions() { return functionTable; }
std::span<const Space> spaces() { return spaceTable; }
std::span<const Font> fontChanges() { return fontChangeTable; }
std::span<const Font> formulaFonts() { return formulaFontTable; }
std::span<const Font> textFonts() { return textFontTable; }
std::span<const Size> sizes() { return sizeTable; }
std::span<const Accent> accents() { return accentTable; }
std::span<const Environment> environments() { return environmentTable; }

std::string inAlphabet(const Alphabet& alphabet, char letter) {
    // Exceptions come first, because the computation below would give these letters a code point
    // that Unicode leaves unassigned.
    for (const Alphabet::Exception& other : alphabet.exceptions)
        if (other.letter == letter) return utf8(other.character);
    if (letter >= 'A' && letter <= 'Z') return utf8(alphabet.capitals + (letter - 'A'));
    if (letter >= 'a' && letter <= 'z') return utf8(alphabet.smallLetters + (letter - 'a'));
    if (letter >= '0' && letter <= '9' && alphabet.digits) return utf8(alphabet.digits + (letter - '0'));
    // Anything else, such as punctuation or a digit the alphabet lacks, comes back unchanged.
    return {letter};
}

std::string withMark(std::string_view mark, std::string_view letter) {
    for (const auto& row : markedLetters) {
        // The test of the size also keeps out an empty letter, which find would report at position
        // 0.
        const size_t place = letter.size() == 1 && row.marks == mark ? row.letters.find(letter) : row.letters.npos;
        // For the acute accent and E, the place is 1, so bytes 2 and 3 are taken, which are É.
        if (place != row.letters.npos) return std::string(row.marked.substr(2 * place, 2));  // two bytes each
    }
    return {};
}

// Builds a Markdown table with one row per group, straight from the tables that the lookups use,
// so a new entry appears without a change here. Only the signs are shown with their character.
std::string describeWords() {
    std::string text = "| | words |\n|---|---|\n";
    // The rows have different types but all have a name, so one generic function serves every
    // table, and describe decides how an entry is written.
    const auto addRow = [&](std::string_view title, const auto& table, auto&& describe) {
        text += "| " + std::string(title) + " |";
        for (const auto& row : table) text += " " + describe(row);
        text += " |\n";
    };
    // A bar would end the cell, even in code.
    const auto word = [](const auto& row) {
        std::string name(row.name);
        return "`\\" + (name == "|" ? "\\|" : name) + "`";
    };
    for (const SignGroup& group : signGroups())
        addRow(group.title, group.signs, [&](const Sign& sign) {
            // The character stands outside the code marks, and a bar would end the cell here too.
            const std::string character(sign.character);
            return word(sign) + " " + (character == "|" ? "\\|" : character);
        });
    addRow("Functions", functionTable, word);
    addRow("Accents", accentTable, word);
    addRow("Fonts, to the end of the group", fontChangeTable, word);
    addRow("Fonts, for the next group", formulaFontTable, word);
    addRow("Text in a formula", textFontTable, word);
    addRow("Sizes, to the end of the group", sizeTable, word);
    addRow("Spaces", spaceTable, word);
    // These names are written without a backslash, since they stand between the braces of \begin
    // and \end.
    addRow("Tables, between `\\begin{...}` and `\\end{...}`", environmentTable,
           [](const Environment& row) { return "`" + std::string(row.name) + "`"; });
    return text;
}

}  // namespace tex
