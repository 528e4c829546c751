// Parts of formulas that have parts of their own: fractions, roots, brackets that grow, accents and tables. The lengths
// are those of tex_row.cpp.
#include <algorithm>
#include <cmath>

#include "platform/printing/tex_parser.h"

namespace tex {
namespace {

// Lays out the composite parts of a formula. structureNamed turns a word into a Parser method; the
// methods read their arguments in the order of the markup, measure the rows they get, place these
// in a new row and append it to the writer. A positive y lies below the baseline, so raised parts
// get a negative one. Placing a part does not advance the width, hence placeNext, or a width set
// by hand. centred and bracket serve several structures and balance a row around the axis, the
// height at which fraction rules also lie.
Row wide(double width) { return {{}, width, 0, 0, 0, width}; }

void placeNext(Row& row, Row part) {
    // Read before the move, after which the part's fields can't be relied on.
    const double width = part.width;
    row.place(std::move(part), row.width, 0);
    row.width += width;
}

// The length that the factors in this file multiply. It follows the capitals of the style: a
// capital is 0.683 of a unit high.
double unitOf(const Ruler& ruler, const Style& style) { return ruler.lengthsOf(style).capHeight / 0.683; }

}  // namespace

// All entries share one signature, so the caller can invoke whichever it gets. Methods that serve
// several words, such as fraction and limits, are passed the name and tell the cases apart by it.
Parser::Structure Parser::structureNamed(std::string_view name) {
    static constexpr struct {
        std::string_view name;
        Structure set;
    } structures[] = {
        {"frac", &Parser::fraction},  {"dfrac", &Parser::fraction},
        {"tfrac", &Parser::fraction}, {"binom", &Parser::fraction},
        {"sqrt", &Parser::root},      {"left", &Parser::brackets},
        {"limits", &Parser::limits},  {"nolimits", &Parser::limits},
        {"pmod", &Parser::modulus},   {"operatorname", &Parser::operatorName},
    };
    for (const auto& known : structures)
        if (known.name == name) return known.set;
    return nullptr;
}

// Moves the middle of a row to the height around which formulas are centred.
Row Parser::centred(Row row, const Style& style) const {
    Row made = wide(row.width);
    // With 10 above, 2 below and the axis at 3, the middle is at 4 and the row moves down by 1. It
    // then has 9 above and 3 below, whose middle is the axis.
    const double down = (row.above - row.below) / 2 - ruler_.lengthsOf(style).axis;
    made.place(std::move(row), 0, down);
    return made;
}

void Parser::largeOperator(std::string_view sign, RowWriter& out, const Style& style) {
    const bool isSum = !isIntegral(sign);
    const double height = unitOf(ruler_, style) * (isSum ? style.isDisplayed ? 1.4 : 1 : style.isDisplayed ? 2.2 : 1.3);
    const std::string character(sign);
    const InkBox own = inkOfRun(&ruler_.fontOf(style), character);
    // The lower bound of 1 keeps the division defined for a sign without ink.
    const double growth = height / std::max(1.0, own.bottom - own.top);
    // A tall integral keeps thin strokes, a sum its proportions.
    const double width = (own.right - own.left) * (isSum ? growth : std::sqrt(growth));
    Row row = centred(ruler_.signOfSize(character.c_str(), style, width, height), style);
    if (!isSum) {  // its upper end leans to the right, clear of the upper limit, and the lower limit follows the stem
        row.inkEnd = width + unitOf(ruler_, style) * 0.06;
        // Scripts set beside the integral start at this width, not at inkEnd. For a width of 8 and
        // a height of 20 it is 8 - min(2, 1.4) = 6.6.
        row.width = width - std::min(width * 0.25, height * 0.07);
    }
    out.append(std::move(row), style, Kind::largeOperator);
    // Only a default: a following \limits or \nolimits makes the same call with its own choice.
    out.placeScripts(isSum && style.isDisplayed);
}

void Parser::limits(std::string_view name, RowWriter& out, const Style&) { out.placeScripts(name == "limits"); }

void Parser::operatorName(std::string_view, RowWriter& out, const Style& style) {
    // The argument is read as upright text, not as a formula, but the result is appended in the
    // surrounding style, as an operator like the named functions.
    Style text = style.withLook({.angle = 0});
    text.isFormula = false;
    out.append(argument(text), style, Kind::largeOperator);
}

void Parser::modulus(std::string_view, RowWriter& out, const Style& style) {
    out.space(0.44, style);
    out.text("(mod ", style);
    out.append(argument(style), style);
    out.text(")", style);
}

// ---- Fractions ----

void Parser::fraction(std::string_view name, RowWriter& out, const Style& style) {
    // dfrac and tfrac force their form, while frac and binom follow the surrounding style.
    const bool isDisplayed = name == "dfrac" || (style.isDisplayed && name != "tfrac"), hasRule = name != "binom";
    const Style own = style.argument(isDisplayed), part = isDisplayed ? own.argument() : own.script();
    Row over = argument(part), under = argument(part);

    const Ruler::Lengths& lengths = ruler_.lengthsOf(own);
    const double unit = unitOf(ruler_, own), rule = hasRule ? lengths.rule : 0;
    const double clearance = hasRule ? lengths.rule * (isDisplayed ? 3 : 2) : unit * (isDisplayed ? 0.28 : 0.14);
    // Each part has a least distance from the baseline and moves further out only if it would come
    // closer to the rule than the clearance. With the axis at 3, a rule of 1, a clearance of 3 and
    // 2 below the numerator's baseline, that baseline rises by at least 3 + 0.5 + 3 + 2 = 8.5. A
    // binomial has a rule of 0, so its clearance counts from the axis.
    const double up = std::max(unit * (isDisplayed ? 0.677 : 0.394), lengths.axis + rule / 2 + clearance + over.below),
                 down =
                     std::max(unit * (isDisplayed ? 0.686 : 0.345), under.above - lengths.axis + rule / 2 + clearance);
    const double margin = unit * 0.1, width = std::max(over.width, under.width) + (hasRule ? margin : 0);
    Row row = wide(width);
    // Computed while both rows still have their widths, as they are moved from next.
    const double overX = (width - over.width) / 2, underX = (width - under.width) / 2;
    row.place(std::move(over), overX, -up);
    row.place(std::move(under), underX, down);
    if (hasRule) {
        // The y of ruleOf is the lower edge. With the axis at 3 and a rule of 1 it is -2.5, so the
        // rule reaches up to -3.5 and is centred on the axis.
        row.place(ruleOf(own, 0, rule / 2 - lengths.axis, width, rule), 0, 0);
        const Row aside = wide(unit * 0.15);
        Row set = aside;
        placeNext(set, std::move(row));
        placeNext(set, aside);
        return out.append(std::move(set), style);
    }
    // Brackets are symmetrical about the axis, so the side that extends further decides. With 12
    // above, 5 below and the axis at 3, the distances are 9 and 8, and the reach is 9.
    const double reach = std::max(row.above - lengths.axis, row.below + lengths.axis);
    Row set = bracket("(", reach, own);
    placeNext(set, std::move(row));
    placeNext(set, bracket(")", reach, own));
    out.append(std::move(set), style);
}

// ---- Roots ----

void Parser::root(std::string_view, RowWriter& out, const Style& style) {
    Row index;
    if (take('[')) {
        // The index is read first, as it precedes the argument in the markup, and is set two
        // script steps smaller.
        const Style small = style.argument().script().script();
        RowWriter writer(ruler_, small);
        sequence(writer, small, End::ofIndex);
        take(']');
        index = writer.finish();
    }
    const Style own = style.argument(style.isDisplayed);
    Row under = argument(own);
    const double unit = unitOf(ruler_, own), rule = ruler_.lengthsOf(own).rule;
    const double held = under.above + under.below, height = std::max(unit, held + rule + unit * 0.12);
    // Contents 7 above and 2 below, with a unit of 10 and a rule of 0.5, give a height of 10.7, a
    // gap of 1.2 and a top of 8.7, so the sign ends level with the contents, 2 below the baseline.
    // When the least height of one unit applies instead, the spare height is shared equally above
    // and below the contents.
    const double gap = (height - rule - held + unit * 0.12) / 2, top = under.above + gap + rule;

    constexpr const char* sign = "√";
    const InkBox normal = inkOfRun(&ruler_.fontOf(own), sign);
    const double growth = height / std::max(1.0, normal.bottom - normal.top);
    // The width grows far more slowly than the height, so that the sign of a tall root stays
    // narrow: 8 times the height gives about 1.9 times the width.
    Row hook = ruler_.signOfSize(sign, own, (normal.right - normal.left) * std::pow(growth, 0.3), height);
    const double hookWidth = hook.width;

    // The index stands on the hook and reaches into it.
    Row row;
    // The index may overlap 45% of the hook, and only what exceeds that pushes the hook to the
    // right. With a hook 10 wide, an index of 6 moves it by 1.5 and starts at 0; an index of 3
    // leaves it at 0 and starts at 1.5.
    row.width = std::max(0.0, index.width - hookWidth * 0.45);
    const double hookX = row.width;
    if (!index.pieces.empty()) {
        const double indexX = hookX + hookWidth * 0.45 - index.width;
        // The baseline of the index is 60% of the sign's height above the sign's foot.
        row.place(std::move(index), indexX, height - top - height * 0.6);
    }
    row.place(std::move(hook), hookX, height - top);
    const double start = hookX + hookWidth, width = under.width + unit * 0.06;
    // The rule begins on the upper end of the hook, and both have the same top.
    row.place(ruleOf(own, start - rule, rule - top, width + rule, rule), 0, 0);
    row.place(std::move(under), start, 0);
    row.width = start + width;
    out.append(std::move(row), style);
}

// ---- Brackets ----

// The bracket itself, after \left, \middle or \right; empty for a dot, which means none
std::string Parser::delimiter() {
    // A plain character stands for itself, apart from the dot and the angle signs. After a
    // backslash comes a word or a single character, as in \{, which must be a known sign. Markup
    // that ends here is an error.
    skipBlanks();
    if (isAtEnd()) throw BadMarkup();
    if (!take('\\')) {
        const std::string_view character = takeCharacter();
        return character == "." ? "" : character == "<" ? "⟨" : character == ">" ? "⟩" : std::string(character);
    }
    const std::string_view name = isLetter(peek()) ? takeWhile(isLetter) : isAtEnd() ? "" : takeCharacter();
    const Sign* sign = signNamed(name);
    if (!sign) throw BadMarkup();
    return std::string(sign->character);
}

namespace {

// Brackets that are drawn with rules when they grow, as their serifs would grow too
constexpr struct {
    std::string_view sign;
    // isLeft tells on which side the upright line stands. The other two say which horizontal lines
    // join it: a ceiling has only the top one, a floor only the bottom one.
    bool isLeft, hasTop, hasBottom;
} angular[] = {{"[", true, true, true},   {"]", false, true, true}, {"⌈", true, true, false},
               {"⌉", false, true, false}, {"⌊", true, false, true}, {"⌋", false, false, true}};

}  // namespace

// Reaches as far from the axis, above and below
Row Parser::bracket(const std::string& sign, double reach, const Style& style) const {
    // An absent bracket still takes a little space, so the contents don't touch their neighbours.
    if (sign.empty()) return wide(unitOf(ruler_, style) * 0.12);
    Row normal = ruler_.rowOf(sign, style);
    const InkBox ink = inkOfRun(&ruler_.fontOf(style), sign);
    const double height = 2 * reach, ownHeight = ink.bottom - ink.top;
    // The ordinary character does for up to 10% more than its own height: if its ink is 10 high, a
    // height of 11 keeps it and 12 does not. Returning for a sign without ink also keeps the
    // division below from dividing by zero.
    if (height <= ownHeight * 1.1 || ownHeight <= 0) return normal;

    const double aside = unitOf(ruler_, style) * 0.12, width = ink.right - ink.left;
    Row row = wide(aside);
    const auto known = std::ranges::find(angular, sign, [](const auto& one) { return one.sign; });
    if (known == std::end(angular)) {
        const double growth = height / ownHeight;
        placeNext(row, centred(ruler_.signOfSize(sign.c_str(), style, width * std::pow(growth, 0.25), height), style));
    } else {
        // The foot of the bracket, measured down from the baseline. With a reach of 12 and the
        // axis at 3 it is 9 below, and the top, 24 higher, is 15 above: both are 12 from the axis.
        const double rule = ruler_.lengthsOf(style).rule, bottom = reach - ruler_.lengthsOf(style).axis;
        Row lines = wide(width);
        lines.place(ruleOf(style, 0, 0, rule, height), known->isLeft ? 0 : width - rule, bottom);
        // One rule lower than the top, because y is the lower edge; so the line ends flush with
        // the upright one.
        if (known->hasTop) lines.place(ruleOf(style, 0, 0, width, rule), 0, bottom - height + rule);
        if (known->hasBottom) lines.place(ruleOf(style, 0, 0, width, rule), 0, bottom);
        placeNext(row, std::move(lines));
    }
    row.width += aside;
    return row;
}

void Parser::brackets(std::string_view, RowWriter& out, const Style& style) {
    const double axis = ruler_.lengthsOf(style).axis;
    // There is always one more sign than there are rows: sign i stands before row i, and the last
    // one closes. For \left( a \middle| b \right) these are three signs and two rows.
    std::vector<std::string> signs = {delimiter()};
    std::vector<Row> rows;
    double reach = 0;
    for (bool isOpen = true; isOpen;) {
        RowWriter inner(ruler_, style.argument(style.isDisplayed));
        sequence(inner, style.argument(style.isDisplayed), End::ofBrackets);
        rows.push_back(inner.finish());
        // All brackets of the group get the same reach, so none can be drawn until the last part
        // has been read.
        reach = std::max({reach, rows.back().above - axis, rows.back().below + axis});
        isOpen = takeWord("middle");
        if (!isOpen) takeWord("right");
        signs.push_back(delimiter());
    }
    Row all = bracket(signs[0], reach, style.argument());
    for (size_t i = 0; i < rows.size(); ++i) {
        placeNext(all, std::move(rows[i]));
        placeNext(all, bracket(signs[i + 1], reach, style.argument()));
    }
    out.append(std::move(all), style, Kind::inner);
}

// ---- Accents ----

void Parser::accent(const Accent& accent, RowWriter& out, const Style& style) {
    const Style own = style.argument(style.isDisplayed);
    Row base = argument(own);
    const double unit = unitOf(ruler_, own), rule = ruler_.lengthsOf(own).rule;
    const bool isWide = accent.isWide(), isBelow = accent.side == Accent::below;
    const double baseWidth = base.inkEnd - base.inkStart;

    Row mark;
    if (!*accent.sign) {
        mark = ruleOf(own, 0, 0, baseWidth, rule);
    } else {
        const InkBox ink = inkOfRun(&ruler_.fontOf(own), accent.sign);
        const double width = ink.right - ink.left, height = ink.bottom - ink.top, widest = unit * 0.5;
        // A wide accent spans the ink of its base but is at least half a unit wide. Another keeps
        // its size unless it is wider than half a unit; then it shrinks in proportion. With a unit
        // of 10, a sign of 8 by 4 becomes 5 by 2.5.
        mark = isWide           ? ruler_.signOfSize(accent.sign, own, std::max(baseWidth, widest), accent.height * unit)
               : width > widest ? ruler_.signOfSize(accent.sign, own, widest, height * widest / width)
                                : ruler_.signOfSize(accent.sign, own, width, height);
    }
    // The top of a slanted letter is further to the right than its middle.
    const bool isOneLetter = base.pieces.size() == 1 && base.pieces[0].font.getAngle() != 0 && !isWide;
    const double middle = (base.inkStart + base.inkEnd) / 2 + (isOneLetter ? base.above * 0.1 : 0);
    const double gap = std::max(unit * (isWide ? 0.1 : 0.07), rule);
    // Above, the mark stands on the gap. Below, its own height is added, so that its top and not
    // its baseline is one gap under the base.
    const double y = isBelow ? base.below + gap + mark.above : -base.above - gap;

    // The row keeps the width of the base, so a wider mark overhangs and does not push the
    // neighbours apart.
    Row row = wide(base.width);
    row.place(std::move(base), 0, 0);
    const double start = middle - mark.width / 2;
    row.place(std::move(mark), start, y);
    out.append(std::move(row), style);
    // A script on a brace is its label and belongs above or below it, not beside it.
    if (accent.name == "overbrace" || accent.name == "underbrace") out.placeScripts(true);
}

// ---- Tables ----

bool Parser::table(RowWriter& out, const Style& style) {
    // False means there is no table of a known name here, and nothing has been appended. A table
    // that has begun but does not end with its own name throws instead.
    if (!take('{')) return false;
    const std::string name(takeUntil('}'));
    const Environment* kind = named(environments(), name);
    if (!kind) return false;
    const std::string_view format = name == "array" && take('{') ? takeUntil('}') : kind->columns;
    std::vector<char> columns;
    std::vector<size_t> lines;  // the columns that have one in front of them
    // A line is stored as the number of columns before it, and other characters are skipped:
    // "l|cr" gives the columns l, c and r and a line at 1.
    for (const char c : format) {
        if (c == '|') lines.push_back(columns.size());
        if (c == 'l' || c == 'c' || c == 'r') columns.push_back(c);
    }
    if (columns.empty()) columns.push_back('c');
    const Style own = name == "smallmatrix" ? style.argument().script() : style.argument(name == "aligned");
    std::vector<std::vector<Row>> rows(1);
    std::vector<double> widths;
    for (;;) {
        RowWriter cell(ruler_, own);
        skipBlanks();
        sequence(cell, own, End::ofCell);
        rows.back().push_back(cell.finish());
        const size_t column = rows.back().size() - 1;
        // Rows may differ in length. The first cell to reach a new column adds its width, and
        // later ones can only widen it.
        if (column == widths.size()) widths.push_back(0);
        widths[column] = std::max(widths[column], rows.back()[column].width);
        if (take('&')) continue;
        if (takeWord("end")) break;
        // Neither & nor \end followed, so the cell ended at a row break. This relies on
        // End::ofCell stopping at nothing else.
        place_ += 2;  // \\.
        rows.emplace_back();
    }
    if (!take('{') || takeUntil('}') != name) throw BadMarkup();
    // A row break after the last row leaves a row with one empty cell, which is no row of the
    // table. A table with a single row keeps it even if it is empty.
    if (rows.size() > 1 && rows.back().size() == 1 && rows.back()[0].pieces.empty()) rows.pop_back();

    const double unit = unitOf(ruler_, own), gap = unit * kind->gap;
    const double first = !lines.empty() && lines[0] == 0 ? gap / 2 : 0;  // where the first column starts
    Row set;
    double baseline = 0, below = 0;
    for (size_t i = 0; i < rows.size(); ++i) {
        double above = unit * 0.84, x = first;
        for (const Row& cell : rows[i]) above = std::max(above, cell.above + unit * 0.15);
        // Here below still belongs to the previous row, so this has to come before it is reset.
        // With a unit of 10, two low rows are 3.6 + 8.4 = 12 apart; a cell that rises 10 makes it
        // 3.6 + 11.5 = 15.1.
        if (i > 0) baseline += below + above;
        below = unit * 0.36;
        for (size_t k = 0; k < rows[i].size(); ++k) {
            Row& cell = rows[i][k];
            below = std::max(below, cell.below + unit * 0.15);
            // Columns beyond the format repeat its last letter: with "rl", the third is aligned
            // left as well.
            const char side = columns[std::min(k, columns.size() - 1)];
            const double free = widths[k] - cell.width, start = x + (side == 'l' ? 0 : side == 'r' ? free : free / 2);
            set.place(std::move(cell), start, baseline);
            x += widths[k] + gap;
        }
        set.width = std::max(set.width, x - gap);
    }
    // Taken after all cells are placed, so that the lines span every row.
    const double top = -set.above, height = set.above + set.below, rule = ruler_.lengthsOf(own).rule;
    for (const size_t column : lines) {
        // Lines stand in the middle of the gap. With columns 10 and 20 wide and a gap of 10, a
        // line at 1 is at -5 + 10 + 10 = 15, halfway between 10 and 20. A format can name more
        // columns than the rows have, hence the bound on k.
        double x = first - gap / 2;
        for (size_t k = 0; k < std::min(column, widths.size()); ++k) x += widths[k] + gap;
        set.place(ruleOf(own, x, 0, rule, height), 0, top + height);
        set.width = std::max(set.width, x + rule);
    }
    // Before the reach is measured, as centring changes how far the set extends above and below.
    set = centred(std::move(set), own);
    const double axis = ruler_.lengthsOf(own).axis, reach = std::max(set.above - axis, set.below + axis);
    const bool hasBrackets = *kind->opening || *kind->closing;
    // With only one bracket, as in cases, the other side gets the blank that bracket returns for
    // an empty sign.
    Row all = hasBrackets ? bracket(kind->opening, reach, style.argument()) : Row{};
    const Row aside = wide(hasBrackets || name == "array" ? unit * 0.1 : 0);
    placeNext(all, aside);
    placeNext(all, std::move(set));
    placeNext(all, aside);
    if (hasBrackets) placeNext(all, bracket(kind->closing, reach, style.argument()));
    out.append(std::move(all), style, Kind::inner);
    return true;
}

}  // namespace tex
