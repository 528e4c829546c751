/*
 * Turns source text into rows of placed pieces by recursive descent. layOut starts Parser::rows,
 * whose sequence reads up to a given end and passes scripts, groups and commands to methods that
 * call sequence or argument again; the results collect in a RowWriter. The methods share one
 * reading position, place_, so a reader that tries something and fails must have it set back, by
 * itself or by its caller. A Style handed on by value limits a change to its group, while one
 * handed on by reference lets a command change what follows. BadMarkup, thrown at any depth, ends
 * the parse, and layOut then sets the whole text plain.
 */
#include "platform/printing/tex_markup.h"

#include <algorithm>
#include <charconv>

#include "platform/printing/tex_parser.h"

namespace tex {
namespace {

constexpr Look italicLook = {.angle = 1}, uprightLook = {.angle = 0};

bool isDigit(char c) { return c >= '0' && c <= '9'; }
// The range compares UTF-8 bytes, which sort like code points, so it covers the small Greek
// letters. Capital Greek letters fall outside and stay upright.
bool isSlantedInFormulas(std::string_view character) {
    return (character.size() == 1 && isLetter(character[0])) || (character >= "α" && character <= "ω") ||
           character == "ϑ" || character == "ϕ" || character == "ϖ" || character == "ϱ" || character == "ı" ||
           character == "ȷ";
}

std::optional<Color_tag> colorNamed(std::string_view name) {
    constexpr struct {
        std::string_view name, shortName;
        double r, g, b;
    } colors[] = {{"black", "k", 0, 0, 0},   {"white", "w", 1, 1, 1},  {"red", "r", 1, 0, 0},
                  {"green", "g", 0, 1, 0},   {"blue", "b", 0, 0, 1},   {"cyan", "c", 0, 1, 1},
                  {"magenta", "m", 1, 0, 1}, {"yellow", "y", 1, 1, 0}, {"gray", "", 0.5, 0.5, 0.5},
                  {"orange", "", 1, 0.5, 0}};
    // The test for an empty name is needed because gray and orange have an empty short name:
    // \color{} would otherwise give gray.
    for (const auto& c : colors)
        if (!name.empty() && (c.name == name || c.shortName == name))
            return Color_tag{c.r, c.g, c.b, 0, 0, packedColor(c.r, c.g, c.b)};
    return std::nullopt;
}

// Reads exactly three numbers from 0 to 1, separated by blanks or commas, as in "0.2, 0.4 1".
// Anything left over after the third makes the colour invalid.
std::optional<Color_tag> colorOfNumbers(std::string_view text) {
    double rgb[3];
    const char *at = text.data(), *const end = at + text.size();
    const auto skipBlanks = [&] {
        while (at != end && (*at == ' ' || *at == ',')) ++at;
    };
    for (double& value : rgb) {
        skipBlanks();
        const auto [next, error] = std::from_chars(at, end, value);
        // Written as a negated range so that it refuses NaN too, which from_chars can read.
        if (error != std::errc() || !(value >= 0 && value <= 1)) return std::nullopt;
        at = next;
    }
    skipBlanks();
    return at == end ? std::optional(Color_tag{rgb[0], rgb[1], rgb[2], 0, 0, packedColor(rgb[0], rgb[1], rgb[2])})
                     : std::nullopt;
}

// The row as wide as its ink, so that nothing is drawn outside of it.
void includeInk(Row& row) {
    // Moves the pieces right until the leftmost ink is at 0. inkStart itself is not reset, so this
    // must run only once for a row.
    if (row.inkStart < 0)
        for (Piece& piece : row.pieces) piece.x -= row.inkStart;
    // With a width of 30 and ink from -2 to 33, the pieces move by 2 and the width becomes 33 + 2
    // = 35.
    row.width = std::max(row.width, row.inkEnd) - std::min(row.inkStart, 0.0);
}

}  // namespace

// ---- Reading the source ----

std::string_view Parser::takeCharacter() {
    // Takes one byte unconditionally, so the caller must make sure that the source is not at its
    // end. The UTF-8 continuation bytes after it (binary 10xxxxxx) are added, so that a character
    // is never split.
    const size_t start = place_++;
    while (!isAtEnd() && (static_cast<unsigned char>(source_[place_]) & 0xc0) == 0x80) ++place_;
    return source_.substr(start, place_ - start);
}

// The end character is consumed but not returned. If it is missing, the whole text is invalid, not
// just this word.
std::string_view Parser::takeUntil(char end) {
    const std::string_view taken = takeWhile([end](char c) { return c != end; });
    if (!take(end)) throw BadMarkup();
    return taken;
}

// Matches whole words only: \right is not found in \rightarrow, because a letter follows it.
bool Parser::comesWord(std::string_view name) const {
    const std::string_view rest = source_.substr(std::min(place_, source_.size()));
    return rest.size() > name.size() && rest[0] == '\\' && rest.substr(1, name.size()) == name &&
           (rest.size() == name.size() + 1 || !isLetter(rest[name.size() + 1]));
}

// Leaves a blank after the word in place; callers that want it gone take it themselves.
bool Parser::takeWord(std::string_view name) {
    if (!comesWord(name)) return false;
    place_ += 1 + name.size();
    return true;
}

// Characters at which a run of text stops so that sequence can look at them. & and ] end something
// only in a cell or an index; elsewhere sequence writes them like other characters.
bool Parser::isMark(char c) const {
    return c == '{' || c == '}' || c == '\\' || c == '^' || c == '_' || c == '\n' || c == '&' || c == ']' ||
           (isFull_ && c == '$');
}

// ---- Text ----

std::vector<Row> Parser::rows(const dqFont& font) {
    std::vector<Row> lines;
    const Style style{font};
    // Must be set before reading, as the size commands are factors of it.
    textSize_ = font.getSize();
    RowWriter out(ruler_, style, &lines);
    sequence(out, style, End::ofText);
    // The last line has no newline behind it, so it is closed here. The ink is included
    // afterwards, when every row is complete.
    out.breakLine();
    std::ranges::for_each(lines, includeInk);
    return lines;
}

// Only looks and consumes nothing: whoever started the sequence takes the end mark.
bool Parser::ends(End end) const {
    switch (end) {
        case End::ofText:
            // Only the end of the source ends the text as a whole.
            return false;
        case End::ofGroup:
            return peek() == '}';
        case End::ofIndex:
            return peek() == ']';
        case End::ofBrackets:
            return comesWord("right") || comesWord("middle");
        case End::ofCell:
            return peek() == '&' || comesWord("end") || source_.substr(place_, 2) == "\\\\";
    }
    return false;
}

// Stops in front of what ends it.
void Parser::sequence(RowWriter& out, Style style, End end) {
    const Level level(*this);
    const bool wasFormula = style.isFormula;
    std::optional<Style> text;  // around the formula that is being read
    while (!isAtEnd()) {
        // An end counts only in the mode in which the sequence began. In "{$a}" the brace comes
        // while the formula is open, so it does not close the group and is refused further down.
        if (style.isFormula == wasFormula && ends(end)) return;
        if (!isMark(peek())) {
            if (style.isFormula)
                write(out, takeCharacter(), style);
            else
                writeText(out, takeWhile([this](char c) { return !isMark(c); }), style);
        } else if (take('{')) {
            if (style.isFormula && place_ + 1 < source_.size() && source_[place_ + 1] == '}' &&
                kindOf(source_.substr(place_, 1)) != Kind::ordinary)
                out.text(takeCharacter(), style);  // braces take the space from around a sign, as in 3{,}14
            else if (peek() == '}')
                out.append({}, style);  // scripts that follow belong to nothing, as in T^a{}_b or {}^{14}C
            else
                sequence(out, style, End::ofGroup);
            // Each of the three branches stops in front of the closing brace.
            take('}');
        } else if (take('}')) {
            // A brace that closes a group has already been caught by ends, so this one has no
            // partner.
            throw BadMarkup();
        } else if (take('^')) {
            script(out, style, true);
        } else if (take('_')) {
            script(out, style, false);
        } else if (take('\\')) {
            // Handed on by reference: \bf changes the rest of this sequence. The sequence has its
            // own copy of the style, so the change ends with the group.
            command(out, style);
        } else if (take('\n')) {
            out.breakLine();
        } else if (isFull_ && take('$')) {
            // A sequence that began inside a formula, such as a group in it, can neither close
            // that formula nor open another.
            if (wasFormula) throw BadMarkup();
            const bool isDisplayed = take('$');
            // Goes back to the style from before the formula, so that changes made inside it end
            // with it. text is always set here, because the formula was opened by this same
            // sequence.
            if (style.isFormula)
                style = *text;
            else
                style = (text = style)->formula(isDisplayed);
        } else {
            write(out, takeCharacter(), style);
        }
    }
    // Reached only at the end of the source: a group, index, bracket or cell is still open, or a
    // formula lacks its closing dollar sign.
    if (end != End::ofText || style.isFormula != wasFormula) throw BadMarkup();
}

// The next character, command or group, on a row of its own
Row Parser::argument(const Style& style) {
    const Level level(*this);
    RowWriter out(ruler_, style);
    if (style.isMeasuredByInk) skipBlanks();
    if (isAtEnd()) throw BadMarkup();
    if (take('{')) {
        sequence(out, style, End::ofGroup);
        take('}');
    } else if (take('\\')) {
        // A copy, so that a style command used as an argument does not affect what follows the
        // argument.
        Style own = style;
        // Reads just the command and what it takes itself: x^\alpha b raises only the alpha.
        command(out, own);
    } else if (isMark(peek()) && peek() != ']') {
        // The remaining marks cannot stand as an argument, so "x^^2" or a script right before a
        // closing brace is invalid. A ] is let through as an ordinary character.
        throw BadMarkup();
    } else {
        write(out, takeCharacter(), style);
    }
    return out.finish();
}

void Parser::writeText(RowWriter& out, std::string_view text, const Style& style) {
    if (!isFull_) return out.text(text, style);
    // The order matters: if "--" came before "---", three hyphens would become a short dash and a
    // hyphen.
    constexpr std::string_view typed[][2] = {{"---", "—"}, {"--", "–"}, {"``", "“"}, {"''", "”"}, {"~", " "}};
    std::string set(text);
    for (const auto& [from, to] : typed)
        for (size_t at = 0; (at = set.find(from, at)) != set.npos; at += to.size()) set.replace(at, from.size(), to);
    out.text(set, style);
}

// Formulas have slanted letters and no blanks.
void Parser::write(RowWriter& out, std::string_view character, const Style& style) {
    // Comes before the test for formulas, so an alphabet applies in text as well. It covers ASCII
    // letters and digits; other characters go on below.
    if (style.alphabet && character.size() == 1 && (isLetter(character[0]) || isDigit(character[0])))
        return out.text(inAlphabet(*style.alphabet, character[0]), style);
    if (!style.isFormula) return out.text(character, style);
    if (character == " " || character == "~") {
        if (style.keepsBlanks) out.text(" ", style);
        return;
    }
    if (character == "'") return out.prime(style);
    // Looked up before the hyphen and asterisk are exchanged, so it goes by the character as it
    // was typed.
    const Kind kind = kindOf(character);
    if (kind == Kind::largeOperator) return largeOperator(character, out, style);
    if (character == "-") character = "−";
    if (character == "*") character = "∗";
    out.text(character, style.isSlanted && isSlantedInFormulas(character) ? style.withLook(italicLook) : style, kind);
}

// Primes are raised already: f^\prime is f'.
bool Parser::takePrimes(RowWriter& out, const Style& style) {
    // Nothing is written until the whole script has proved to be primes, so the position can be
    // set back and the script read the usual way, as for ^{\prime a}.
    const size_t start = place_;
    const bool isGroup = take('{');
    int primes = 0;
    // Without braces only one \prime belongs to the script; a group may hold several.
    for (; takeWord("prime") && (isGroup || primes == 0); ++primes) take(' ');
    if (primes == 0 || (isGroup && !take('}'))) return place_ = start, false;
    for (; primes > 0; --primes) out.prime(style);
    return true;
}

void Parser::script(RowWriter& out, const Style& style, bool isRaised) {
    if (isRaised && style.isFormula && takePrimes(out, style)) return;
    // The argument is laid out in the script's style, but placed in the style of the surrounding
    // text.
    out.script(argument(style.script()), isRaised, style);
}

// ---- Words ----

void Parser::command(RowWriter& out, Style& style) {
    // A backslash at the very end of the source names nothing and makes the text invalid.
    if (isAtEnd()) throw BadMarkup();
    if (!isLetter(peek())) return character(out, style);
    const size_t start = place_;
    const std::string_view name = takeWhile(isLetter);
    const size_t end = place_;
    // Tried in a fixed order, and the first that knows the name wins: style changes, functions,
    // structures, spaces, signs. What none of them knows is shown as written.
    if (changeStyle(name, style)) return;
    // changeStyle may have read part of a colour before giving up, and that part has to be read
    // again as text.
    place_ = end;
    if (function(name, out, style) || structure(name, out, style)) return;
    // Likewise for \textcolor with an unknown colour.
    place_ = end;
    if (const Space* space = named(spaces(), name)) {
        take(' ');
        out.space(space->width, style);
    } else if (const Sign* sign = signNamed(name)) {
        // The blank that ends a word is dropped in formulas. In text it is text: "\alpha = 5".
        if (style.isFormula) take(' ');
        write(out, sign->character, style);
    } else if (name == "newline") {
        take(' ');
        out.breakLine();
    } else {
        // Starts one earlier to include the backslash, which was consumed before start was noted.
        asWritten(source_.substr(start - 1, name.size() + 1), out, style);
    }
}

// A backslash in front of anything but a letter
void Parser::character(RowWriter& out, const Style& style) {
    const std::string_view name = takeCharacter();
    if (isFull_ && name == "\\") {
        take(' ');
        return out.breakLine();
    }
    if (isFull_ && !style.isFormula) {
        const size_t start = place_;
        const bool isGroup = take('{');
        // Letters with a mark, as in \'e or \'{e}.
        const std::string marked = isAtEnd() ? "" : withMark(name, takeCharacter());
        if (!marked.empty() && (!isGroup || take('}'))) return out.text(marked, style);
        // No such letter exists, or the group holds more than one character. The name is then
        // looked up below, and what follows it is read normally.
        place_ = start;
    }
    if (const Space* space = named(spaces(), name))
        out.space(space->width, style);
    else if (const Sign* sign = signNamed(name))
        out.text(sign->character, style, style.isFormula ? kindOf(sign->character) : Kind::ordinary);
    else
        asWritten(source_.substr(place_ - name.size() - 1, name.size() + 1), out, style);
}

void Parser::asWritten(std::string_view word, RowWriter& out, const Style& style) {
    // Only the first unknown word is kept, for the warning; later ones are still shown.
    if (unknownWord_.empty()) unknownWord_ = word;
    out.text(word, style);
    // write would drop this blank in a formula, so it is written here to keep the word apart from
    // what follows.
    if (style.isFormula && take(' ')) out.text(" ", style);
    // The braces are shown too, but the markup between them still works.
    while (take('{')) {
        out.text("{", style);
        sequence(out, style, End::ofGroup);
        take('}');
        out.text("}", style);
    }
}

bool Parser::changeStyle(std::string_view name, Style& style) {
    if (const Font* font = named(fontChanges(), name)) {
        style = style.withLook(font->look);
    } else if (const Size* size = named(sizes(), name)) {
        // A factor of the text's size, not of the current one, so size commands replace each other
        // and do not multiply.
        style.font.setSize(textSize_ * size->factor);
    } else if (name == "displaystyle" || name == "textstyle") {
        style.isDisplayed = name == "displaystyle";
    } else if (name != "color" || !takeColor(style)) {
        return false;
    }
    // The blank that ends a word is not text. After \color{red} the word was ended by a brace, so
    // a blank there is kept.
    if (name != "color") take(' ');
    return true;
}

// Returns false for an unknown colour and leaves the style alone, but not the position, which
// command sets back. A missing ] or } throws instead.
bool Parser::takeColor(Style& style) {
    const bool isNumbers = take('[');
    if ((isNumbers && takeUntil(']') != "rgb") || !take('{')) return false;
    const std::string_view value = takeUntil('}');
    const std::optional<Color_tag> color = isNumbers ? colorOfNumbers(value) : colorNamed(value);
    if (color) style.color = color;
    return color.has_value();
}

bool Parser::function(std::string_view name, RowWriter& out, const Style& style) {
    const Function* function = named(functions(), name);
    if (!function || (!style.isFormula && signNamed(name))) return false;  // \deg is a sign in text
    // An empty entry means that the function is written like its name.
    const std::string_view text = function->text.empty() ? name : function->text;
    if (!style.isFormula) return out.text(text, style), true;
    out.text(text, style.withLook(uprightLook), function->kind);
    out.placeScripts(function->limits == Limits::displayed && style.isDisplayed);
    return true;
}

// Arguments are laid out in their own style on a row of their own, then appended in the
// surrounding style, so changes made for them do not reach the text behind. False sends the word
// on to the tables of spaces and signs in command.
bool Parser::structure(std::string_view name, RowWriter& out, const Style& style) {
    if (const Structure set = structureNamed(name)) {
        (this->*set)(name, out, style);
    } else if (const Accent* mark = named(accents(), name)) {
        accent(*mark, out, style);
    } else if (const Font* font = named(formulaFonts(), name)) {
        Style letters = style.withLook(font->look);
        letters.keepsBlanks = name == "mathrm";
        skipBlanks();
        out.append(argument(letters), style);
    } else if (const Font* font = named(textFonts(), name)) {
        Style text = style.withLook(font->look);
        // Inside a formula this returns to text for the argument, so that its blanks are kept and
        // its letters are not slanted as variables.
        text.isFormula = false;
        skipBlanks();
        out.append(argument(text), style);
    } else if (name == "textcolor") {
        Style colored = style;
        if (!takeColor(colored)) return false;
        skipBlanks();
        out.append(argument(colored), style);
    } else if (name == "begin") {
        return table(out, style);
    } else if (const std::string marked = !isFull_ || peek() != '{' || place_ + 2 >= source_.size()
                                              ? ""
                                              : withMark(name, source_.substr(place_ + 1, 1));
               !marked.empty() && source_[place_ + 2] == '}') {
        // Passes the opening brace, the letter of one byte and the closing brace.
        place_ += 3;
        out.text(marked, style);
    } else {
        return false;
    }
    return true;
}

// ---- Texts without markup ----

namespace {

// One row for each line, empty ones included: "a\n" gives two rows and an empty text gives one.
std::vector<Row> plainRows(WinRec* window, const dqFont& font, std::string_view text) {
    const Ruler ruler(window);
    const Style style{font};
    std::vector<Row> rows;
    for (size_t start = 0; start <= text.size();) {
        // For the last line find returns npos, which min cuts to the size. start then passes the
        // size and ends the loop.
        const size_t end = std::min(text.find('\n', start), text.size());
        rows.push_back(ruler.rowOf(std::string(text.substr(start, end - start)), style));
        start = end + 1;
    }
    return rows;
}

}  // namespace

Layout layOut(WinRec* window, const dqFont& font, std::string_view text, Markup markup) {
    if (markup == Markup::none) return {plainRows(window, font, text), ""};
    try {
        Parser parser(window, text, markup);
        Layout layout{parser.rows(font), ""};
        // An unknown word is only reported, and the laid-out rows are kept.
        if (const std::string& word = parser.unknownWord(); !word.empty())
            layout.problem = "Unknown word \"" + word + "\" in TeX string \"" + std::string(text) + "\"";
        return layout;
    } catch (const BadMarkup&) {
        // Rows finished before the error are dropped, so a text is never half markup and half
        // plain.
        return {plainRows(window, font, text), "Unable to interpret TeX string \"" + std::string(text) + "\""};
    }
}

}  // namespace tex
