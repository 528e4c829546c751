/*
 * Lays out marked-up text, with a small set of markup or in full TeX, and compares the resulting
 * pieces with expected positions, looks and warnings. The fixture holds the font, its metrics and
 * a hook that collects warnings in one string shared by the tests. Its helpers turn source text
 * into a chain of pieces anchored at 100, 100 and write that chain out as one short string, so
 * that tables of cases can be compared as text. Extents come from separate calls and must agree
 * with where the pieces land.
 */
#include "platform/printing/tex_layout.h"

#include <gtest/gtest.h>

#include <cmath>
#include <cstring>
#include <memory>
#include <random>
#include <sstream>

#include "platform/core/core.h"
#include "platform/printing/tex_markup.h"
#include "platform/window/drawing/drawing.h"
#include "platform/window/text/glyphs.h"

namespace {

// Stands outside the fixture because the hook's lambda captures nothing and cannot reach a member;
// the constructor empties it before each test.
std::string warnings;
NStrings linesOf(std::initializer_list<const char*> texts) {
    NStrings lines;
    for (const char* text : texts) lines.append(text);
    return lines;
}

using Package = std::unique_ptr<StringPackage_tag, decltype([](StringPackage_tag* p) { destroyStringPackage(p); })>;

// googletest builds a new fixture for each test, so a font size or flag changed in one does not
// reach the next. The order of the members matters: metrics needs font, and the heights need
// metrics.
struct TexLayout : testing::Test {
    dqFont font;
    DeviceFont* metrics = uiGetDeviceFont(nullptr, &font);  // no window: as on the screen
    // The distance between two baselines is height + descent. These values belong to the font size
    // at the start and do not follow a later setSize.
    const int height = metrics->height, descent = metrics->descent, line = height + descent;
    // Goes in and out of the layout calls: the one that warns sets it, and later ones that find it
    // set stay silent. A test that wants another warning puts it back to false.
    bool reported = false;

    TexLayout() {
        warnings.clear();
        dqSetWarningHook([](const char* id, const char* text) { warnings += std::string(id) + ": " + text + "\n"; });
    }
    // Takes the hook out again, so that warnings of later tests do not land in the string above.
    ~TexLayout() override { dqSetWarningHook(nullptr); }

    // measureRun counts in 64ths of a pixel; adding half a pixel before the shift rounds to the
    // nearest, so 95 gives 1 and 96 gives 2.
    int widthOf(const char* text) const { return (measureRun(metrics, text) + 32) >> 6; }
    Package package(const NStrings& lines, TextHorzAlign h = H_LEFT, TextVertAlign v = V_BASELINE,
                    double rotation = 0) {
        StringPackage_tag* pieces = nullptr;
        // The anchor is x 100, y 100, depth 7. As none of them is zero, a position that forgets
        // the anchor shows up.
        CreateLatexStringPackageForDrawing(&lines, true, nullptr, &font, h, v, &reported, rotation, {100, 100, 7},
                                           &pieces);
        return Package(pieces);
    }
    // Full TeX takes two steps: the cell array of lines becomes an intermediate array, whose
    // elements and rows then become the pieces.
    Package fullPackage(const char* text) {
        const NStrings lines = linesOf({text});
        // cell is declared first because dvi is made from it; both are released on return. The
        // pieces are read after that, so they must not depend on either array.
        std::unique_ptr<dqArray_tag, decltype([](dqArray_tag*a) { dqReleaseArray(a); })> cell(lines.toCellArray()),
            dvi(FullTex_GetDVI(cell.get(), true));
        StringPackage_tag* pieces = nullptr;
        FullTex_CreateStringPackageForDrawing(dqElements(dvi.get()), dqRows(dvi.get()), nullptr, &font, H_LEFT,
                                              V_BASELINE, &reported, 0, {100, 100, 7}, &pieces);
        return Package(pieces);
    }

    // Each piece with its look: ^ raised, _ lowered, ' smaller, B bold, I italic, O oblique, the colour; rules as [].
    std::string describe(const Package& package) {
        std::ostringstream text;
        for (const StringPackage_tag* p = package.get(); p; p = p->next) {
            text << (p == package.get() ? "" : " ") << (p->string ? p->string : "[]");
            if (!p->string) continue;
            // y grows downwards. Pieces of a second line have a y greater than 100 as well, so
            // they get the _ of a lowered script.
            if (p->y != 100) text << (p->y < 100 ? "^" : "_");
            if (p->font->getSize() < font.getSize()) text << "'";
            if (p->font->getWeight() == 3) text << "B";
            if (p->font->getAngle()) text << (p->font->getAngle() == 1 ? "I" : "O");
            if (p->color) text << "(" << p->color->red << " " << p->color->green << " " << p->color->blue << ")";
        }
        return text.str();
    }
    std::string pieces(const char* text) { return describe(package(linesOf({text}))); }
};

}  // namespace

TEST_F(TexLayout, AlignsTheWholeBlock) {
    const NStrings lines = linesOf({"Wide line", "x"});
    const int width = widthOf("Wide line"), block = 2 * line;
    // Expected left and top edges relative to the anchor. With V_BASELINE the anchor lies on the
    // first baseline, so the top is -height. With V_CAP it lies at the top of the capitals: for
    // height 12 and capHeight 9 the block starts at -3. In the middle, block is even, so the
    // division gives exactly -line.
    const struct {
        TextHorzAlign h;
        TextVertAlign v;
        int left, top;
    } cases[] = {
        {H_LEFT, V_TOP, 0, 0},
        {H_CENTER, V_CAP, -(width / 2), metrics->capHeight - height},
        {H_RIGHT, V_MIDDLE, -width, -(block + 1) / 2},
        {H_LEFT, V_BASELINE, 0, -height},
        {H_LEFT, V_BOTTOM, 0, -block},
    };
    for (const auto& c : cases) {
        zkrect extent;
        GetLatexTextExtent(nullptr, &lines, false, &font, c.h, c.v, &reported, 0, &extent);
        EXPECT_EQ(extent.left, c.left) << c.h;
        EXPECT_EQ(extent.right, c.left + width) << c.h;
        EXPECT_EQ(extent.top, c.top) << c.v;
        EXPECT_EQ(extent.bottom, c.top + block) << c.v;
    }
    const Package centred = package(lines, H_CENTER);
    // Half the width is rounded down here as in the extent above: a width of 51 gives 75, and -25
    // there.
    EXPECT_EQ(centred->x, 100 - width / 2);
    EXPECT_EQ(centred->next->x, 100 - widthOf("x") / 2) << "each line by itself";
    EXPECT_EQ(centred->next->y - centred->y, line);
    // The third coordinate of the anchor passes through to the pieces unchanged.
    EXPECT_EQ(centred->depth, 7);
}

TEST_F(TexLayout, TheExtentHoldsAccentsAndTheLinesStay) {
    const auto extentOf = [&](std::initializer_list<const char*> texts) {
        const NStrings lines = linesOf(texts);
        zkrect extent;
        GetLatexTextExtent(nullptr, &lines, true, &font, H_LEFT, V_BASELINE, &reported, 0, &extent);
        return extent;
    };
    // Two sizes, as rounding weighs more in small letters. The texts have marks above, below or on
    // both sides, in one code point or, for x, as combining characters.
    for (const int size : {30, 10})
        for (const char* text : {"Über", "Ẫ", "\\bf Ő", "Ậ", "Ṻ", "ț", "x\u0323\u0302", "é"}) {
            // The fixture's metrics were taken at the first size, so plain is fetched anew for
            // this one.
            font.setSize(size);
            const DeviceFont& plain = *uiGetDeviceFont(nullptr, &font);
            const zkrect extent = extentOf({text}), two = extentOf({text, text});
            const Package placed = package(linesOf({text, text}));
            // Draws the first piece with its own font and string, not the source: \bf changes the
            // font, and the markup is gone from the string.
            const TextMask drawn = runMask(layOutRun(uiGetDeviceFont(nullptr, placed->font), placed->string, 0));
            constexpr int emptyRow = 1;  // below round strokes; and above hinted letters, which are higher on pages
            // Rows count downwards from the baseline, so a top above it is negative. With height
            // 12, an accent reaching -14 gives -14, while letters that end at -9 still give the
            // -12 of a plain line.
            const int above = std::min(-plain.height, drawn.top), below = drawn.top + drawn.height;
            EXPECT_LE(extent.top, above) << text << size;
            EXPECT_GE(extent.top, above - emptyRow) << text << size;
            EXPECT_GE(extent.bottom, below - emptyRow) << text << size;
            EXPECT_LE(extent.bottom, std::max(plain.descent + 1, below)) << text << size;
            // The extent grows upwards for an accent, but the first baseline stays on the anchor.
            EXPECT_EQ(placed->y, 100) << text << size;
            EXPECT_EQ(two.top, extent.top) << text << size;
            // A second line adds one plain line distance, even when its own accents reach into the
            // line above.
            EXPECT_EQ(two.bottom - extent.bottom, plain.height + plain.descent) << text << size;
        }
    // The loop leaves size 10 behind; at 30 the accent of Ü clearly rises above the plain height.
    font.setSize(30);
    EXPECT_LT(extentOf({"Ü"}).top, extentOf({"U"}).top);
    EXPECT_EQ(extentOf({"U", "Ü"}).top, extentOf({"U", "U"}).top) << "only the first line needs more room";
}

TEST_F(TexLayout, TurnsAroundTheAnchor) {
    const NStrings lines = linesOf({"abc"});
    const int width = widthOf("abc");
    double xs[4], ys[4];
    GetLatexTextRotatedBoundingRectangle(nullptr, &lines, false, &font, H_LEFT, V_BASELINE, &reported, 90, 2, xs, ys);
    // Bottom left, bottom right, top right, top left of the box widened by 2. A quarter turn to
    // the left takes (x, y) to (y, -x), as y grows downwards: the bottom left (-2, descent + 2)
    // becomes (descent + 2, 2).
    const double cornersX[] = {descent + 2.0, descent + 2.0, -height - 2.0, -height - 2.0},
                 cornersY[] = {2, -width - 2.0, -width - 2.0, 2};
    for (int i = 0; i < 4; ++i) {
        EXPECT_EQ(xs[i], cornersX[i]) << i;
        EXPECT_EQ(ys[i], cornersY[i]) << i;
    }
    const Package turned = package(linesOf({"abc", "d"}), H_LEFT, V_BASELINE, 90);
    EXPECT_EQ(turned->next->x, 100 + line) << "the next line lies to the right";
    EXPECT_EQ(turned->next->y, 100);
}

TEST_F(TexLayout, ReadsMarkup) {
    // describe puts a blank between pieces, so a double blank is that one and a blank of the text:
    // x^2 + y_{10} gives "x", "2", " + y" and "10". A script takes one character, one command or
    // one group. \it inside \bf replaces the bold look until its group ends, and small capitals
    // are capitals in a smaller font.
    const struct {
        const char *source, *pieces;
    } cases[] = {
        {"plain text", "plain text"},
        {"x^2 + y_{10}", "x 2^'  + y 10_'"},
        {"e^{-x^2}", "e -x^' 2^'"},
        {"{\\alpha}x\\leq\\Omega", "αx≤Ω"},
        {"\\alpha = 5", "α = 5"},
        {"\\{\\}\\^\\_\\\\", "{}^_\\"},
        {"a{\\bf b {\\it c}d}e\\sl f\\rm g", "a b B cI dB e fO g"},
        {"\\color{red}a{\\color[rgb]{0 0.5 1}b}c", "a(1 0 0) b(0 0.5 1) c(1 0 0)"},
        {"x^\\alpha_é", "x α^' é_'"},
        {"\\textsc{Été 5}{\\sc Ab\\it b}", "É TÉ'  5 A B' bI"},
        {"", ""},
    };
    for (const auto& c : cases) EXPECT_EQ(pieces(c.source), c.pieces) << c.source;
    EXPECT_EQ(warnings, "");

    // The chain runs x, 1, 22, y, in the order of the source.
    const Package scripts = package(linesOf({"x_1^{22}y"}));
    EXPECT_EQ(scripts->next->x, scripts->next->next->x) << "both scripts at the same place";
    // widthOf measures in the full size. Two small digits are wider than one full 2, but a single
    // small one is not, so this fails if y follows the narrow script.
    EXPECT_GT(scripts->next->next->next->x, scripts->next->x + widthOf("2")) << "behind the wider one";
    EXPECT_EQ(describe(package(linesOf({"\\bfa", "{\\bf a", "b}"}))), "\\bfa a_B b_B")
        << "a group may hold a line's end, but \\bfa is no command";
}

// Pieces stand in the order in which they are drawn from left to right.
TEST_F(TexLayout, OrdersHebrewAcrossItsPieces) {
    // The first case begins in Latin and runs to the right; its Hebrew stretch is turned round as
    // a whole, so the bold word written last comes first. The second begins in Hebrew, so the
    // whole line is turned, yet x keeps its index behind it. A bracket alone in a piece has no
    // letter to give it a direction, so U+200F goes with it.
    const struct {
        const char *source, *pieces;
    } cases[] = {
        {"x^2 אב {\\bf גד}", "x 2^'   גדB אב "},
        {"אב^2 x_1 (ג)", " (ג) x 1_'   אב 2^'"},
        {"אב {\\bf )}", ")\u200FB אב "},
    };
    for (const auto& c : cases) EXPECT_EQ(pieces(c.source), c.pieces) << c.source;
    EXPECT_EQ(describe(fullPackage("אב $1 + x$ גד")), " גד 1 + xI אב ") << "formulas run to the right";
    // The script stays behind its word in the chain although its x is smaller.
    const Package raised = package(linesOf({"אב^2"}));
    EXPECT_LT(raised->next->x, raised->x) << "the script follows the word, on its left";
}

TEST_F(TexLayout, ShowsBadMarkupAsItIsAndWarnsOnce) {
    // 33 nested groups are refused even when all are closed. With 200000 open braces, a parser
    // that went one call deeper for each would run out of stack.
    const std::string deep(33, '{'), deeper = deep + "x" + std::string(33, '}'), endless(200000, '{');
    for (const char* bad : {"{a", "a}", "x^", "x^}", "^^x", "\\", "\\color{red", "\\left(x", "\\begin{matrix}1",
                            deeper.c_str(), endless.c_str()}) {
        reported = false;
        warnings.clear();
        // The text comes back as one plain piece, both times; the second call finds reported set,
        // so the warning below appears once.
        EXPECT_EQ(pieces(bad), bad);
        EXPECT_EQ(pieces(bad), bad);
        EXPECT_EQ(warnings, "ZEVRA:tex: Unable to interpret TeX string \"" + std::string(bad) + "\"\n");
    }
}

TEST_F(TexLayout, ShowsUnknownWordsAsTheyWereWritten) {
    // An unknown word is shown as text and the rest is still interpreted: the 2 after \mus is
    // raised, and \bf works although the braces around it are shown. With two unknown words the
    // warning names the first. Without a word, the text as a whole could not be read.
    const struct {
        const char *source, *pieces, *word;
    } cases[] = {
        {"5 \\mus^2", "5 \\mus 2^'", "\\mus"},
        {"a\\foo{x}{\\bf y} b", "a\\foo{x}{ yB } b", "\\foo"},
        {"\\color{mauve}x\\foo", "\\color{mauve}x\\foo", "\\color"},
        {"\\begin{tikz}", "\\begin{tikz}", "\\begin"},
        {"C:\\2026\\", "C:\\2026\\", nullptr},
    };
    for (const auto& c : cases) {
        reported = false;
        warnings.clear();
        EXPECT_EQ(pieces(c.source), c.pieces);
        EXPECT_EQ(pieces(c.source), c.pieces);
        const std::string text = std::string("TeX string \"") + c.source + "\"\n";
        EXPECT_EQ(warnings, c.word ? "ZEVRA:tex: Unknown word \"" + std::string(c.word) + "\" in " + text
                                   : "ZEVRA:tex: Unable to interpret " + text);
    }
}

TEST_F(TexLayout, SetsFormulasInFullTex) {
    // In formulas letters are italic, while digits and names such as sin are upright. A fraction
    // is a raised numerator, a lowered denominator and then its rule. The prime has no ^, since
    // its glyph is high by itself. A dot after \right draws nothing, and {,} keeps the comma
    // tight, so 3,1 is one piece.
    const struct {
        const char *source, *pieces;
    } cases[] = {
        {"Energy $E = mc^2$", "Energy  EI = mcI 2^'"},
        {"$\\frac{a}{2}$", "a^'I 2_' []"},
        {"$\\mathrm{if} \\left(x\\right.$", "if ( xI"},
        {"$f'(-x) \\le \\sin\\alpha$", "fI ′I ( − xI ) ≤ sin αI"},
        {"$x_{\\rm max}{\\bf A}$ \\'el\\`eve -- a~b", "xI max_' AB  élève – a b"},
        {"$u'v^{\\prime\\prime} 3{,}1 \\mathrm{a\\cdot b}$", "uI ′I vI ′′I 3,1 a · b"},
        {"$a\\text{ if $b$}$", "aI  if  bI"},
        {"a \\\\ b", "a  b_"},
        {"$T^\\mu{}_\\nu$", "TI μ^'I ν_'I"},
    };
    for (const auto& c : cases) EXPECT_EQ(describe(fullPackage(c.source)), c.pieces) << c.source;
    EXPECT_EQ(warnings, "");

    // Without the empty group both scripts would start at the same x, as in ReadsMarkup.
    const Package staggered = fullPackage("$T^\\mu{}_\\nu$");
    EXPECT_GT(staggered->next->next->x, staggered->next->x) << "an empty group is a base of its own";

    // The first failure in this test, so reported is still false and the warning comes through.
    EXPECT_EQ(describe(fullPackage("$x")), "$x") << "still shown";
    EXPECT_EQ(warnings, "ZEVRA:tex: Unable to interpret TeX string \"$x\"\n");
}

// Whatever is written, the ink of a formula lies within its extent.
TEST_F(TexLayout, KeepsRandomFormulasWithinTheirExtent) {
    // Both braces stand here twice, which makes them more frequent and gives more formulas with
    // complete groups.
    constexpr const char* parts[] = {"x",
                                     "f",
                                     "1",
                                     "12",
                                     " ",
                                     "+",
                                     "-",
                                     "=",
                                     ",",
                                     "(",
                                     ")",
                                     "|",
                                     "'",
                                     "^",
                                     "_",
                                     "{",
                                     "}",
                                     "{",
                                     "}",
                                     "$",
                                     "$$",
                                     "&",
                                     "\\\\",
                                     "[",
                                     "]",
                                     "é",
                                     "\n",
                                     "~",
                                     "\\alpha ",
                                     "\\sum",
                                     "\\int",
                                     "\\sin ",
                                     "\\to ",
                                     "\\frac",
                                     "\\dfrac ",
                                     "\\binom",
                                     "\\sqrt",
                                     "\\sqrt[3]",
                                     "\\hat ",
                                     "\\underbrace",
                                     "\\overline",
                                     "\\mathbb ",
                                     "\\text",
                                     "\\limits",
                                     "\\left(",
                                     "\\left\\{",
                                     "\\right]",
                                     "\\right.",
                                     "\\middle|",
                                     "\\begin{cases}",
                                     "\\end{cases}",
                                     "\\begin{pmatrix}",
                                     "\\begin{array}{|c|r}",
                                     "\\end{array}",
                                     "\\end{pmatrix}",
                                     "\\color{red}",
                                     "\\bf ",
                                     "\\Huge ",
                                     "\\foo",
                                     "\\!",
                                     "\\quad",
                                     "{a}",
                                     "{b}{c}",
                                     "_i",
                                     "^2"};
    // The fixed seed and plain remainders give the same formulas in each run and with each
    // standard library; the library's distributions would not.
    std::mt19937 random(7);
    int understood = 0;
    // Two of three texts are enclosed in $, and three of four are read as full TeX, so both ways
    // also meet unsuitable input.
    for (int i = 0; i < 1500; ++i) {
        std::string text = i % 3 ? "$" : "";
        for (int k = 0, n = 1 + int(random() % 9); k < n; ++k) text += parts[random() % std::size(parts)];
        if (i % 3) text += "$";
        const tex::Layout layout = tex::layOut(nullptr, font, text, i % 4 ? tex::Markup::full : tex::Markup::small);
        understood += layout.problem.empty();
        if (text[0] != '$' || i % 4 == 0 || !layout.problem.empty())
            continue;  // letters of texts may leave their lines
        for (const tex::Row& row : layout.rows)
            for (const tex::Piece& piece : row.pieces) {
                // A piece without text is a rule, which rises from its y by ruleHeight and runs
                // ruleWidth to the right. Letters are measured in the stretched font in which they
                // are drawn, as large brackets need.
                const InkBox ink = piece.text.empty()
                                       ? InkBox{0, -piece.ruleHeight, piece.ruleWidth, 0}
                                       : inkOfRun(uiGetStretchedFont(nullptr, piece.font, piece.stretch), piece.text);
                // Leaves room for rounding in sums of fractions, far below a pixel.
                constexpr double slack = 0.01;
                // above is a distance upwards, hence the sign: with above 12.5 the ink may start
                // at -12.51 but no higher.
                EXPECT_GE(piece.y + ink.top, -row.above - slack) << text;
                EXPECT_LE(piece.y + ink.bottom, row.below + slack) << text;
                EXPECT_GE(piece.x + ink.left, -slack) << text;
                EXPECT_LE(piece.x + ink.right, row.width + slack) << text;
            }
    }
    // Keeps the test from passing because nearly nothing was understood; texts that were read but
    // not measured count too.
    EXPECT_GT(understood, 300);
}

TEST_F(TexLayout, HasNoExtentWithoutText) {
    const NStrings none;
    // Filled with other numbers first, so zeros prove that the call wrote all four.
    zkrect extent = {1, 2, 3, 4};
    GetLatexTextExtent(nullptr, &none, true, &font, H_CENTER, V_MIDDLE, &reported, 30, &extent);
    EXPECT_EQ(std::abs(extent.left) + std::abs(extent.top) + std::abs(extent.right) + std::abs(extent.bottom), 0);
    double xs[4], ys[4];
    // The margin of 5 is not put around nothing, or the corners would be off zero.
    FullTex_GetTextRotatedBoundingRectangle(nullptr, 0, nullptr, &font, H_LEFT, V_TOP, &reported, 0, 5, xs, ys);
    EXPECT_EQ(xs[1], 0);
    EXPECT_EQ(ys[2], 0);
    // An impossible pointer shows that the call itself stores null. It stays out of a Package,
    // whose deleter would try to free it.
    StringPackage_tag* pieces = reinterpret_cast<StringPackage_tag*>(1);
    EXPECT_EQ(CreateLatexStringPackageForDrawing(&none, true, nullptr, &font, H_LEFT, V_TOP, &reported, 0, {}, &pieces),
              0);
    EXPECT_EQ(pieces, nullptr);
}
