// Spaces and scripts follow the rules by which TeX sets formulas; the lengths are those of its fonts, in units that
// make its capitals as high as the capitals of the text's font.
#include "platform/printing/tex_row.h"

#include <algorithm>
#include <cmath>
#include <cwctype>
#include <utility>

namespace tex {

// Measures text and signs in the device's fonts and assembles them into rows of positioned pieces.
// A RowWriter only collects parts at first, because the kind of an operator and the space around
// it depend on what follows. Its finish then settles the operators, puts plain text in drawing
// order, measures each part, adds primes and scripts or limits, and sets the parts side by side.
// Row::place does the nesting: it shifts a part's pieces and widens the extents of the row, but
// leaves the row's width to the caller. Positions grow downwards from the baseline, while above is
// counted upwards.
void Row::place(Row part, double x, double y) {
    for (Piece& piece : part.pieces) {
        piece.x += x;
        piece.y += y;
        pieces.push_back(std::move(piece));
    }
    // A raised part has a negative y: one that reaches 7 above its own baseline, placed at y =
    // -10, reaches 17 above this one.
    above = std::max(above, part.above - y);
    below = std::max(below, part.below + y);
    inkStart = std::min(inkStart, part.inkStart + x);
    inkEnd = std::max(inkEnd, part.inkEnd + x);
}

// With y = -5 and height 1 the row has above 6 and below -5, as the rule lies wholly above the
// baseline. The row's width includes the offset x.
Row ruleOf(const Style& style, double x, double y, double width, double height) {
    return {{{"", style.font, style.color, x, y, width, height}}, x + width, height - y, y, x, x + width};
}

// ---- Style ----

Style Style::scaled(double factor) const {
    Style made = *this;
    made.font.setSize(font.getSize() * factor);
    return made;
}

// The font has already been reduced for the present level, so the factor is a ratio of two sizes:
// 0.7 for the first script, 0.5 / 0.7 for the second, which makes half the text's size, and 1 from
// then on. The level itself keeps counting.
Style Style::script() const {
    constexpr double sizes[] = {1, 0.7, 0.5, 0.5};  // of the text; anything smaller cannot be read
    Style made = scaled(sizes[std::min(scriptLevel + 1, 3)] / sizes[std::min(scriptLevel, 3)]);
    ++made.scriptLevel;
    made.isDisplayed = false;
    return made;
}

Style Style::formula(bool isDisplayed) const {
    Style made = argument(isDisplayed);
    made.isFormula = made.isSlanted = true;
    return made;
}

Style Style::argument(bool isDisplayed) const {
    Style made = *this;
    made.isMeasuredByInk = true;
    made.isDisplayed = isDisplayed;
    return made;
}

// What the look leaves unset stays as it was.
Style Style::withLook(const Look& look) const {
    Style made = *this;
    if (look.weight != unchanged) made.font.setWeight(look.weight);
    if (look.angle != unchanged) {
        made.font.setAngle(look.angle);
        made.isSlanted = made.hasSmallCapitals = false;
    }
    if (look.family) made.font.setName(look.family);
    if (look.alphabet) made.alphabet = look.alphabet;
    // Must follow the angle, which clears this flag: a look with both an angle and small capitals
    // keeps the capitals.
    if (look.hasSmallCapitals) made.hasSmallCapitals = true;
    return made;
}

// Decides whether two texts may become one run. The colours are compared only when both are set.
bool Style::looksLike(const Style& other) const {
    return font.isEqual(other.font) && isFormula == other.isFormula && color.has_value() == other.color.has_value() &&
           (!color || suIsSameColor(&*color, &*other.color));
}

// ---- Ruler ----

const Ruler::Lengths& Ruler::lengthsOf(const Style& style) const {
    DeviceFont* font = &fontOf(style);
    // Measured once for each device font. References into a map stay valid when entries are added,
    // so addScripts can hold the lengths of two fonts at once.
    const auto [place, isNew] = lengths_.try_emplace(font);
    if (isNew) {
        // Font sizes count 64ths of a pixel: 1024 is an em of 16 pixels.
        const double em = font->size / 64.0;
        const InkBox minus = inkOfRun(font, "−");
        // Ink above the baseline has negative coordinates, hence the signs: a minus from -6 to -4
        // puts the axis at 5. A rule is a whole number of pixels and at least one: an em of 10
        // gives 1, an em of 40 gives 3.
        place->second = {em, -inkOfRun(font, "X").top, -(minus.top + minus.bottom) / 2,
                         std::max(1.0, std::round(em / 16))};
    }
    return place->second;
}

// An empty text yields no piece, but still the height of a line unless the style measures by ink;
// finish starts its rows of plain text with that.
Row Ruler::rowOf(std::string text, const Style& style) const {
    DeviceFont& font = fontOf(style);
    const double width = measureRun(&font, text) / 64.0;
    Row row{{}, width, double(font.height), double(font.descent), 0, width};
    if (style.isMeasuredByInk) {
        const InkBox ink = inkOfRun(&font, text);
        // Neither extent goes below zero, so a minus sign, whose ink ends above the baseline, has
        // below 0.
        row.above = std::max(0.0, -ink.top);
        row.below = std::max(0.0, ink.bottom);
        row.inkStart = std::min(0.0, ink.left);
        row.inkEnd = std::max(width, ink.right);
    }
    if (!text.empty()) row.pieces.push_back({std::move(text), style.font, style.color});
    return row;
}

// The font's size provides the width, and a vertical stretch makes up the rest of the height. For
// ink of 10 by 20, a height of 50 alone gives stretch 2.5 at the same size; a width of 20 alone
// doubles the font and halves its height with stretch 0.5.
Row Ruler::signOfSize(const char* sign, const Style& style, double width, double height) const {
    const InkBox own = inkOfRun(&fontOf(style), sign);
    // A sign without ink would cause a division by zero below.
    if (own.right <= own.left || own.bottom <= own.top) return rowOf(sign, style);
    const double wider = width > 0 ? width / (own.right - own.left) : 1,
                 higher = height > 0 ? height / (own.bottom - own.top) : 1;
    Style grown = style.scaled(wider);
    constexpr double steps = 32;  // keeps the number of different fonts small
    // At least one step, since a very flat sign would otherwise round to a stretch of zero.
    const double stretch = std::max(1 / steps, std::round(higher / wider * steps) / steps);
    // Measured anew because the rounded stretch meets the wanted height only roughly; the row
    // reports the real ink.
    const InkBox ink = inkOfRun(uiGetStretchedFont(window_, grown.font, stretch), sign);
    const double inkWidth = ink.right - ink.left;
    return {{{sign, grown.font, style.color, -ink.left, -ink.bottom, 0, 0, stretch}},
            inkWidth,
            ink.bottom - ink.top,
            0,
            0,
            inkWidth};
}

// ---- RowWriter ----

namespace {

// Eighteenths of an em between two kinds. Within scripts only the first number is used.
struct Gap {
    int inScripts, elsewhere;
};

// The row of the table is the left kind and the column the right one, both in the order of Kind.
// An ordinary sign before a relation finds 'T': 5/18 em, or nothing within scripts. The zeros for
// a binary operator before a relation, a closing bracket or punctuation fit settleOperators, which
// has made such an operator ordinary.
Gap gapBetween(Kind left, Kind right) {
    // 0 nothing, 1 a thin space, 2 a medium one, 3 a thick one; t, m and T the same, but not within scripts
    constexpr const char* gaps[] = {
        "01mT000t",  // ordinary
        "110T000t",  // large operator
        "mm00m00m",  // binary operator
        "TT00T00T",  // relation
        "00000000",  // opening
        "01mT000t",  // closing
        "tt0ttttt",  // punctuation
        "t1mTt0tt",  // inner
    };
    switch (gaps[int(left)][int(right)]) {
        case '1':
            return {3, 3};
        case 't':
            return {0, 3};
        case 'm':
            return {0, 4};
        case 'T':
            return {0, 5};
        default:
            return {0, 0};
    }
}

// Some fonts leave much room around a sign, which would add to the space of the formula.
void trimSides(Row& row, const InkBox& ink, double most) {
    // With most = 1, ink from 4 to 12 and a width of 16, the pieces move left by 3 and the width
    // becomes 13 - 3 = 10.
    const double left = std::max(0.0, ink.left - most);
    for (Piece& piece : row.pieces) piece.x -= left;
    row.width = std::min(row.width, ink.right + most) - left;
    row.inkEnd = row.width;
}

}  // namespace

// Only ordinary text joins the run before it; other kinds stay separate so that each gets its own
// spacing. A run that has a script or prime is closed, as further letters would otherwise come
// between it and its script.
void RowWriter::text(std::string_view text, const Style& style, Kind kind) {
    if (text.empty()) return;
    if (style.hasSmallCapitals && !style.isFormula) return smallCapitals(text, style);
    if (!parts_.empty() && kind == Kind::ordinary) {
        Part& last = parts_.back();
        const bool isOpen =
            !last.run.empty() && last.kind == kind && last.primes.empty() && !last.scripts[0] && !last.scripts[1];
        if (isOpen && last.style.looksLike(style)) {
            last.run += text;
            return;
        }
    }
    parts_.push_back({.kind = kind, .run = std::string(text), .style = style});
}

// Characters that have a capital of their own are replaced by it at 0.8 of the size, the others
// keep the full size: "Ab1" becomes a large A, a small B and a large 1. Without the locale the
// text stays as it is.
void RowWriter::smallCapitals(std::string_view text, Style style) {
    static const locale_t unicode = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
    const auto capitalOf = [](char32_t c) { return unicode ? char32_t(towupper_l(wint_t(c), unicode)) : c; };
    // Cleared before text is called again, which would otherwise come back here endlessly.
    style.hasSmallCapitals = false;
    const Style small = style.scaled(0.8);
    for (const char32_t c : decodeUtf8(text)) {
        const char32_t capital = capitalOf(c);
        this->text(encodeUtf8({&capital, 1}), capital == c ? style : small);
    }
}

void RowWriter::append(Row row, const Style& style, Kind kind) {
    parts_.push_back({.kind = kind, .style = style, .row = std::move(row)});
}

void RowWriter::space(double em, const Style& style) {
    parts_.push_back({.isSpace = true, .style = style, .row = {{}, em * ruler_.lengthsOf(style).em}});
}

// Gives the part that a script belongs to. At the start, after a space, or when the last part
// already has a script on that side, this is a new empty part, so a second raised script stands
// beside the first instead of replacing it.
RowWriter::Part& RowWriter::base(const Style& style, bool isRaised) {
    if (parts_.empty() || parts_.back().isSpace || parts_.back().scripts[isRaised]) parts_.push_back({.style = style});
    return parts_.back();
}

void RowWriter::script(Row row, bool isRaised, const Style& style) {
    Part& part = base(style, isRaised);
    // Only the first of the two scripts decides this; once the other side is filled, the flag
    // stays.
    if (!part.scripts[!isRaised]) part.wasRaisedFirst = isRaised;
    part.scripts[isRaised] = std::move(row);
}

// Unlike a script, a prime also joins a part that has scripts, and several primes gather in one
// string.
void RowWriter::prime(const Style& style) {
    if (parts_.empty() || parts_.back().isSpace) parts_.push_back({.style = style});
    parts_.back().primes += "′";
}

void RowWriter::placeScripts(bool aboveAndBelow) {
    if (!parts_.empty()) parts_.back().hasLimits = aboveAndBelow;
}

void RowWriter::breakLine() {
    if (!lines_) return text(" ", style_);
    // finish empties the parts, so the writer can go on with the next line at once.
    lines_->push_back(finish());
}

// An operator without an operand on one side is a sign, as in f(-x), and needs no space.
void RowWriter::settleOperators() {
    // The last part that is not a space, or null at the start and where formula and plain text
    // meet.
    Part* previous = nullptr;
    const auto isOperand = [](const Part* part) {
        return part && (part->kind == Kind::ordinary || part->kind == Kind::closing || part->kind == Kind::inner);
    };
    for (Part& part : parts_) {
        if (part.isSpace) continue;
        if (previous && previous->style.isFormula != part.style.isFormula) previous = nullptr;
        // In "a=-b" the minus follows a relation and becomes ordinary. In "a+-b" only the minus
        // does; the plus keeps its space.
        if (part.kind == Kind::binaryOperator && !isOperand(previous)) part.kind = Kind::ordinary;
        const bool endsOperand =
            part.kind == Kind::relation || part.kind == Kind::closing || part.kind == Kind::punctuation;
        // Looks back to catch an operator whose right side is missing, as in "(a+)". This is why
        // no space can be computed until the whole pass is over.
        if (previous && previous->kind == Kind::binaryOperator && endsOperand) previous->kind = Kind::ordinary;
        previous = &part;
    }
    if (previous && previous->kind == Kind::binaryOperator) previous->kind = Kind::ordinary;
}

Row RowWriter::finish() {
    settleOperators();
    if (!style_.isFormula) putInDrawingOrder();
    Row row = style_.isMeasuredByInk ? Row{} : ruler_.rowOf("", style_);
    const Part* previous = nullptr;
    for (Part& part : parts_) {
        if (part.isSpace) {
            // A space does not become `previous`, so the gap between its two neighbours is added
            // to it.
            row.width += part.row.width;
            continue;
        }
        if (previous && previous->style.isFormula && part.style.isFormula) {
            const Gap gap = gapBetween(previous->kind, part.kind);
            row.width +=
                (part.style.scriptLevel > 0 ? gap.inScripts : gap.elsewhere) * ruler_.lengthsOf(part.style).em / 18;
        }
        // Must come before the width is read, as scripts and primes widen the part.
        endRun(part);
        const double width = part.row.width;
        row.place(std::move(part.row), row.width, 0);
        row.width += width;
        previous = &part;
    }
    parts_.clear();
    return row;
}

void RowWriter::endRun(Part& part) const {
    const bool isText = !part.run.empty();
    if (isText) part.row = ruler_.rowOf(part.run, part.style);
    if (part.hasLimits && (part.scripts[0] || part.scripts[1])) return addLimits(part);
    // Taken before the primes are added, because they move the end.
    const double end = part.row.width;  // a lowered script stands below the primes
    if (!part.primes.empty()) addPrimes(part);
    if (part.scripts[0] || part.scripts[1]) return addScripts(part, end);
    if (!part.style.isFormula) return;
    if (isText) {
        constexpr char32_t firstArrow = 0x2190;  // arrows, operators and other signs follow one another
        const bool isSign =
            part.kind == Kind::binaryOperator || part.kind == Kind::relation || decodeUtf8(part.run)[0] >= firstArrow;
        // Trims operators and relations of any code, such as × below the arrows, and ordinary
        // signs from the arrows on, such as ∞.
        if (isSign)
            trimSides(part.row, inkOfRun(&ruler_.fontOf(part.style), part.run), 0.06 * ruler_.lengthsOf(part.style).em);
    }
    // The top of a slanted letter would touch an upright neighbour.
    part.row.width = std::max(part.row.width, part.row.inkEnd);
}

// Starts after the ink if that reaches beyond the width, so that a slanted letter doesn't run into
// the prime.
void RowWriter::addPrimes(Part& part) const {
    const double start = std::max(part.row.width, part.row.inkEnd);
    Row primes = ruler_.rowOf(part.primes, part.style);
    const double end = start + primes.width;
    part.row.place(std::move(primes), start, 0);
    part.row.width = end;
}

void RowWriter::addScripts(Part& part, double lowerStart) const {
    const auto& [lowered, raised] = part.scripts;
    const Style& style = part.style;
    double up, down, gap = 0;
    if (style.isFormula) {
        const Ruler::Lengths &own = ruler_.lengthsOf(style), &small = ruler_.lengthsOf(style.script());
        // A unit is sized so that 0.683 of it is the height of a capital. With capitals of 6.83
        // pixels it is 10, and a letter's raised script goes up by at least 4.13 in a displayed
        // formula and 3.63 elsewhere.
        const double unit = own.capHeight / 0.683, smallUnit = small.capHeight / 0.683, xHeight = 0.431 * unit;
        // True for any text; a row that was appended, such as a bracketed part, has an empty run,
        // and its scripts follow its real height and depth.
        const bool isLetter = !part.run.empty();
        up = std::max(unit * (style.isDisplayed ? 0.413 : 0.363), isLetter ? 0 : part.row.above - 0.386 * smallUnit);
        down = std::max(unit * (raised ? 0.247 : 0.15), isLetter ? 0 : part.row.below + 0.05 * smallUnit);
        if (raised) up = std::max(up, raised->below + xHeight / 4);
        if (lowered) down = std::max(down, lowered->above - xHeight * 0.8);
        // Keeps three rules' thickness between the scripts: with up 5, nothing below the raised
        // one, a rule of 1 and a lowered one 9 high, down is at least 9 - 5 + 3 = 7.
        if (raised && lowered) down = std::max(down, lowered->above - (up - raised->below) + 3 * own.rule);
        gap = 0.05 * unit;
    } else {
        // In plain text the script written second moves further out: for a height of 20, up is 10
        // or 12 and down is 4 or 6.
        const double height = ruler_.fontOf(style).height;
        up = height / 2 * (lowered && !part.wasRaisedFirst ? 1.2 : 1);
        down = height / 5 * (raised && part.wasRaisedFirst ? 1.5 : 1);
    }
    if (part.isRightToLeft) {
        // Both scripts end where the base begins, so the wider one determines how far the base
        // moves right.
        const double room = std::max(raised ? raised->width : 0, lowered ? lowered->width : 0);
        Row row;
        row.width = room + part.row.width;
        row.place(std::move(part.row), room, 0);
        if (raised) row.place(*raised, room - raised->width, -up);
        if (lowered) row.place(*lowered, room - lowered->width, down);
        part.row = std::move(row);
        return;
    }
    const double start = part.row.width;
    // Only the raised script moves by the overhang of a slanted base; the lowered one starts at
    // lowerStart.
    double lean = part.row.inkEnd - start;
    // Rows of plain text are not necessarily measured by ink, so their inkEnd may hide the
    // overhang.
    if (!style.isFormula && style.font.getAngle() != 0 && !part.run.empty())
        lean = inkOfRun(&ruler_.fontOf(style), part.run).right - start;
    if (raised) {
        const double at = start + std::max(0.0, lean);
        // The scripts share the same stretch of the row, so the width is a maximum and not a sum.
        part.row.width = std::max(part.row.width, at + raised->width + gap);
        part.row.place(*raised, at, -up);
    }
    if (lowered) {
        part.row.width = std::max(part.row.width, lowerStart + lowered->width + gap);
        part.row.place(*lowered, lowerStart, down);
    }
}

// Centres the limits and the base in the widest of them. With a unit of 10, an upper limit without
// descent has its baseline 2 above the base, and one reaching 3 below has it 4.11 above. A lower
// limit's baseline is at least 6 below the base, or 8.67 if it is 7 high.
void RowWriter::addLimits(Part& part) const {
    const auto& [under, over] = part.scripts;
    const double unit = ruler_.lengthsOf(part.style).capHeight / 0.683;
    Row base = std::move(part.row);
    const double above = base.above, below = base.below,
                 width = std::max({base.width, over ? over->width : 0, under ? under->width : 0});
    const auto centred = [&](const Row& row) { return (width - row.width) / 2; };
    Row row;
    row.width = width;
    const double baseX = centred(base);
    row.place(std::move(base), baseX, 0);
    if (over)
        row.place(*over, centred(*over), -(above + std::max(0.111 * unit, 0.2 * unit - over->below) + over->below));
    if (under) row.place(*under, centred(*under), below + std::max(0.167 * unit + under->above, 0.6 * unit));
    part.row = std::move(row);
}

}  // namespace tex
