#include "platform/printing/tex_markup.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <utility>

#include "platform/window/text/glyphs.h"

namespace tex {

void Row::place(Row part, double x, double y) {
    for (Piece& piece : part.pieces) {
        piece.x += x;
        piece.y += y;
        pieces.push_back(std::move(piece));
    }
    above = std::max(above, part.above - y);
    below = std::max(below, part.below + y);
}

namespace {

struct BadMarkup {};

constexpr int deepestNesting = 32;
enum Angle { upright = 0, italic = 1, oblique = 2 };
enum Weight { normal = 1, bold = 3 };

struct Style {
    dqFont font;
    std::optional<Color_tag> color = {};
    bool isFormula = false, isScript = false;

    Style scaled(double factor) const {
        Style made = *this;
        made.font.setSize(font.getSize() * factor);
        return made;
    }
    Style script() const {
        Style made = scaled(0.7);
        made.isScript = true;
        return made;
    }
    Style withLook(int weight, int angle) const {
        Style made = *this;
        made.font.setWeight(weight);
        made.font.setAngle(angle);
        return made;
    }
    bool looksLike(const Style& other) const {
        return font.isEqual(other.font) && color.has_value() == other.color.has_value() &&
               (!color || suIsSameColor(&*color, &*other.color));
    }
};

// Measures at the window's resolution without changing the window's font.
class Ruler {
public:
    explicit Ruler(WinRec* window) : window_(window) {}

    DeviceFont& fontOf(const Style& style) const { return *uiGetDeviceFont(window_, const_cast<dqFont*>(&style.font)); }
    double capHeight(const Style& style) const { return fontOf(style).capHeight; }
    double ruleHeight(const Style& style) const { return std::max(1.0, std::round(fontOf(style).size / 64.0 / 16)); }
    Row rowOf(std::string text, const Style& style) const {
        DeviceFont& font = fontOf(style);
        const double width = measureRun(&font, text) / 64.0;
        Row row{{}, width, double(font.height), double(font.descent)};
        if (!text.empty()) row.pieces.push_back({std::move(text), style.font, style.color});
        return row;
    }
    TextMask inkOf(const char* text, const Style& style) const { return runMask(layOutRun(&fontOf(style), text, 0)); }

private:
    WinRec* window_;
};

// Builds a row. Consecutive texts of the same style become one piece.
class RowWriter {
public:
    // Complete rows go to `lines`. Without `lines`, as for a script, a line break becomes a blank.
    RowWriter(const Ruler& ruler, const Style& style, std::vector<Row>* lines = nullptr)
        : ruler_(ruler), style_(style), lines_(lines), row_(ruler.rowOf("", style)) {}

    void text(std::string_view text, const Style& style) {
        if (!run_.empty() && !style.looksLike(runStyle_)) endRun();
        if (run_.empty()) runStyle_ = style;
        run_ += text;
        scripts_.reset();
        hasOperand_ = true;
    }
    // A binary operator has space on both sides; a sign in front of a number has none.
    void operatorSign(std::string_view sign, const Style& style) {
        const double space = hasOperand_ && !style.isScript ? ruler_.fontOf(style).size / 64.0 / 5 : 0;
        endRun();
        row_.width += space;
        text(sign, style);
        endRun();
        row_.width += space;
        hasOperand_ = false;
    }
    void append(Row part) {
        endRun();
        scripts_.reset();
        hasOperand_ = true;
        const double width = part.width;
        row_.place(std::move(part), row_.width, 0);
        row_.width += width;
    }
    // A raised and a lowered script that follow one another start at the same place, a little further apart.
    void script(Row part, bool isRaised, double y) {
        endRun();
        if (!scripts_ || scripts_->has[isRaised])
            scripts_ = Scripts{row_.width};
        else
            y *= isRaised ? 1.2 : 1.5;
        scripts_->has[isRaised] = true;
        const double end = scripts_->start + part.width;
        row_.place(std::move(part), scripts_->start, y);
        row_.width = std::max(row_.width, end);
    }
    void breakLine() {
        if (!lines_) return text(" ", style_);
        lines_->push_back(finish());
        row_ = ruler_.rowOf("", style_);
    }
    Row finish() {
        endRun();
        scripts_.reset();
        return std::move(row_);
    }

private:
    struct Scripts {
        double start;
        bool has[2] = {};
    };

    void endRun() {
        if (run_.empty()) return;
        Row part = ruler_.rowOf(std::exchange(run_, {}), runStyle_);
        const double width = part.width;
        row_.place(std::move(part), row_.width, 0);
        row_.width += width;
    }

    const Ruler& ruler_;
    const Style style_;
    std::vector<Row>* lines_;
    Row row_;
    std::string run_;
    Style runStyle_;
    bool hasOperand_ = false;  // the row ends with an operand
    std::optional<Scripts> scripts_;
};

bool isLetter(char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z'); }

std::optional<Color_tag> colorNamed(std::string_view name) {
    constexpr struct {
        std::string_view name;
        double r, g, b;
    } colors[] = {{"black", 0, 0, 0}, {"white", 1, 1, 1}, {"red", 1, 0, 0},     {"green", 0, 1, 0},
                  {"blue", 0, 0, 1},  {"cyan", 0, 1, 1},  {"magenta", 1, 0, 1}, {"yellow", 1, 1, 0}};
    for (const auto& c : colors)
        if (c.name == name) return Color_tag{c.r, c.g, c.b, 0, 0, packedColor(c.r, c.g, c.b)};
    return std::nullopt;
}

std::optional<Color_tag> colorOfNumbers(std::string_view text) {
    double rgb[3];
    const char *at = text.data(), *const end = at + text.size();
    const auto skipBlanks = [&] {
        while (at != end && (*at == ' ' || *at == ',')) ++at;
    };
    for (double& value : rgb) {
        skipBlanks();
        const auto [next, error] = std::from_chars(at, end, value);
        if (error != std::errc() || !(value >= 0 && value <= 1)) return std::nullopt;
        at = next;
    }
    skipBlanks();
    return at == end ? std::optional(Color_tag{rgb[0], rgb[1], rgb[2], 0, 0, packedColor(rgb[0], rgb[1], rgb[2])})
                     : std::nullopt;
}

class Parser {
public:
    Parser(WinRec* window, std::string_view source, Markup markup)
        : ruler_(window), source_(source), isFull_(markup == Markup::full) {}

    std::vector<Row> rows(const dqFont& font) {
        std::vector<Row> lines;
        const Style style{font};
        RowWriter out(ruler_, style, &lines);
        sequence(out, style, End::ofText);
        out.breakLine();
        return lines;
    }

private:
    enum class End { ofText, ofGroup };
    class Level {
    public:
        explicit Level(int& depth) : depth_(depth) {
            if (++depth_ > deepestNesting) {
                --depth_;
                throw BadMarkup();
            }
        }
        ~Level() { --depth_; }
        Level(const Level&) = delete;

    private:
        int& depth_;
    };

    // Reading the source
    bool isAtEnd() const { return place_ >= source_.size(); }
    char peek() const { return isAtEnd() ? '\0' : source_[place_]; }
    bool take(char c) { return peek() == c && !isAtEnd() ? ++place_, true : false; }
    std::string_view takeWhile(auto belongs) {
        const size_t start = place_;
        while (!isAtEnd() && belongs(source_[place_])) ++place_;
        return source_.substr(start, place_ - start);
    }
    std::string_view takeCharacter() {
        const size_t start = place_++;
        while (!isAtEnd() && (static_cast<unsigned char>(source_[place_]) & 0xc0) == 0x80) ++place_;
        return source_.substr(start, place_ - start);
    }
    std::string_view takeUntil(char end) {
        const std::string_view taken = takeWhile([end](char c) { return c != end; });
        if (!take(end)) throw BadMarkup();
        return taken;
    }
    bool isMark(char c) const {
        return c == '{' || c == '}' || c == '\\' || c == '^' || c == '_' || c == '\n' || (isFull_ && c == '$');
    }

    void sequence(RowWriter&, Style, End);
    Row argument(const Style&);
    void write(RowWriter&, std::string_view character, const Style&);
    void script(RowWriter&, const Style&, bool isRaised);
    void command(RowWriter&, Style&);
    bool changeLook(std::string_view name, Style&);
    bool formulaCommand(std::string_view name, RowWriter&, const Style&);
    Row fraction(const Style&);
    Row root(const Style&);
    Row withLimits(const char* symbol, const Style&);

    const Ruler ruler_;
    const std::string_view source_;
    const bool isFull_;
    size_t place_ = 0;
    int depth_ = -1;  // nesting of groups; the text itself is level 0
};

void Parser::sequence(RowWriter& out, Style style, End end) {
    const Level level(depth_);
    const bool wasFormula = style.isFormula;
    while (!isAtEnd()) {
        if (!isMark(peek())) {
            if (style.isFormula)
                write(out, takeCharacter(), style);
            else
                out.text(takeWhile([this](char c) { return !isMark(c); }), style);
        } else if (take('}')) {
            if (end != End::ofGroup || style.isFormula != wasFormula) throw BadMarkup();
            return;
        } else if (take('{')) {
            sequence(out, style, End::ofGroup);
        } else if (take('^')) {
            script(out, style, true);
        } else if (take('_')) {
            script(out, style, false);
        } else if (take('\\')) {
            command(out, style);
        } else if (take('\n')) {
            out.breakLine();
        } else if (take('$')) {
            take('$');  // $$ is laid out like $
            style.isFormula = !style.isFormula;
        }
    }
    if (end == End::ofGroup || style.isFormula != wasFormula) throw BadMarkup();
}

// The next character, command or group, on a row of its own
Row Parser::argument(const Style& style) {
    const Level level(depth_);
    RowWriter out(ruler_, style);
    if (style.isFormula) takeWhile([](char c) { return c == ' '; });
    if (isAtEnd()) throw BadMarkup();
    if (take('{')) {
        sequence(out, style, End::ofGroup);
    } else if (take('\\')) {
        Style own = style;
        command(out, own);
    } else if (isMark(peek())) {
        throw BadMarkup();
    } else {
        write(out, takeCharacter(), style);
    }
    return out.finish();
}

// Formulas have slanted letters and no blanks.
void Parser::write(RowWriter& out, std::string_view character, const Style& style) {
    if (!style.isFormula) return out.text(character, style);
    if (character == " ") return;
    if (character == "-") character = "\u2212";
    if (isOperator(character))
        out.operatorSign(character, style);
    else if (isLetter(character[0]))
        out.text(character, style.withLook(style.font.getWeight(), italic));
    else
        out.text(character, style);
}

void Parser::script(RowWriter& out, const Style& style, bool isRaised) {
    const double height = ruler_.fontOf(style).height;
    out.script(argument(style.script()), isRaised, isRaised ? -height / 2 : height / 5);
}

void Parser::command(RowWriter& out, Style& style) {
    if (isAtEnd()) throw BadMarkup();
    if (!isLetter(peek())) {
        const std::string_view character = takeCharacter();
        const std::string_view escaped = isFull_ ? "\\{}^_$%&#,; " : "\\{}^_";
        if (character.size() != 1 || escaped.find(character[0]) == escaped.npos) throw BadMarkup();
        const bool isSpace = character == "," || character == ";";  // in formulas
        return out.text(isSpace ? " " : character, style);
    }
    const std::string_view name = takeWhile(isLetter);
    const char* symbol = symbolNamed(name);
    // The blank that ends the name of a command is dropped. After a symbol it is text: "\alpha = 5".
    if (!symbol || style.isFormula) take(' ');
    if (changeLook(name, style) || (isFull_ && formulaCommand(name, out, style))) return;
    if (!symbol) throw BadMarkup();
    write(out, symbol, style);
}

bool Parser::changeLook(std::string_view name, Style& style) {
    constexpr struct {
        std::string_view name;
        int weight, angle;
    } looks[] = {{"bf", bold, upright}, {"it", normal, italic}, {"sl", normal, oblique}, {"rm", normal, upright}};
    for (const auto& look : looks)
        if (look.name == name) return style = style.withLook(look.weight, look.angle), true;
    if (name != "color") return false;
    const bool isNumbers = take('[');
    if (isNumbers && takeUntil(']') != "rgb") throw BadMarkup();
    if (!take('{')) throw BadMarkup();
    const std::string_view value = takeUntil('}');
    style.color = isNumbers ? colorOfNumbers(value) : colorNamed(value);
    if (!style.color) throw BadMarkup();
    return true;
}

// ---- Formulas ----

bool Parser::formulaCommand(std::string_view name, RowWriter& out, const Style& style) {
    if (name == "frac") return out.append(fraction(style)), true;
    if (name == "sqrt") return out.append(root(style)), true;
    if (name == "sum" || name == "prod" || name == "int") return out.append(withLimits(symbolNamed(name), style)), true;
    if (name == "left" || name == "right") return take('.'), true;  // the bracket itself follows; a dot means none
    if (name != "mathrm") return false;
    Style plain = style.withLook(style.font.getWeight(), upright);
    plain.isFormula = false;
    return out.append(argument(plain)), true;
}

Piece ruleOf(const Style& style, double x, double y, double width, double height) {
    return {"", style.font, style.color, x, y, width, height};
}

Row Parser::fraction(const Style& style) {
    const Style small = style.script();
    Row over = argument(small), under = argument(small);
    // The fraction's rule: how thick it is, and its lower edge
    const double thickness = ruler_.ruleHeight(style), bar = -std::round(ruler_.capHeight(style) * 0.4);
    Row row{{}, std::max(over.width, under.width) + 2, 0, 0};
    const double width = row.width, overX = (width - over.width) / 2, underX = (width - under.width) / 2;
    const double overY = bar - thickness - over.below, underY = bar + under.above;
    row.place(std::move(over), overX, overY);
    row.place(std::move(under), underX, underY);
    row.pieces.push_back(ruleOf(style, 0, bar, width, thickness));
    return row;
}

// The root sign is scaled to the height of its argument, and its bar starts where the sign ends.
Row Parser::root(const Style& style) {
    constexpr const char* sign = "√";
    Row under = argument(style);
    const double thickness = ruler_.ruleHeight(style), over = under.above + 2 * thickness,
                 wanted = over + under.below * 0.5;
    const Style large = style.scaled(wanted / std::max(1, ruler_.inkOf(sign, style).height));
    const TextMask ink = ruler_.inkOf(sign, large);
    const double top = -over, start = ink.left + ink.width, width = under.width;
    Row row = ruler_.rowOf(sign, large);
    row.above = row.below = 0;
    for (Piece& piece : row.pieces) piece.y = top - ink.top;
    row.place(std::move(under), start + 1, 0);
    row.pieces.push_back(ruleOf(style, start - 1, top + thickness, width + 3, thickness));
    row.above = over;
    row.width = start + width + 3;
    return row;
}

Row Parser::withLimits(const char* symbol, const Style& style) {
    const Style large = style.scaled(1.4), small = style.script();
    Row sign = ruler_.rowOf(symbol, large), over, under;
    for (bool isOver; (isOver = take('^')) || take('_');) {
        (isOver ? over : under) = argument(small);
        if (style.isFormula) takeWhile([](char c) { return c == ' '; });
    }
    const TextMask ink = ruler_.inkOf(symbol, large);
    const double width = std::max({sign.width, over.width, under.width});
    const double signX = (width - sign.width) / 2, overX = (width - over.width) / 2, underX = (width - under.width) / 2;
    const double overY = ink.top - 1 - over.below, underY = ink.top + ink.height + under.above;
    Row row{{}, width, 0, 0};
    row.place(std::move(sign), signX, 0);
    if (!over.pieces.empty()) row.place(std::move(over), overX, overY);
    if (!under.pieces.empty()) row.place(std::move(under), underX, underY);
    return row;
}

std::vector<Row> plainRows(WinRec* window, const dqFont& font, std::string_view text) {
    const Ruler ruler(window);
    const Style style{font};
    std::vector<Row> rows;
    for (size_t start = 0; start <= text.size();) {
        const size_t end = std::min(text.find('\n', start), text.size());
        rows.push_back(ruler.rowOf(std::string(text.substr(start, end - start)), style));
        start = end + 1;
    }
    return rows;
}

}  // namespace

std::optional<std::vector<Row>> layOut(WinRec* window, const dqFont& font, std::string_view text, Markup markup) {
    if (markup == Markup::none) return plainRows(window, font, text);
    try {
        return Parser(window, text, markup).rows(font);
    } catch (const BadMarkup&) {
        return std::nullopt;
    }
}

}  // namespace tex
