// Places laid-out rows around an anchor.
#include "platform/printing/tex_layout.h"

#include <algorithm>
#include <cmath>
#include <memory>
#include <numbers>
#include <utility>

#include "platform/core/arrays/arrays.h"
#include "platform/core/saturate.h"
#include "platform/core/utilities.h"
#include "platform/printing/tex_markup.h"
#include "platform/window/drawing/drawing.h"
#include "platform/window/text/glyphs.h"

namespace {

using tex::Markup;
using tex::Row;

struct Offset {
    double x, y;  // y down
};
// Halves go up, towards positive infinity: 2.5 becomes 3 and -2.5 becomes -2. Unlike std::round,
// this gives the same result whichever side of the anchor a value lies on, so shapes keep their
// size when moved by whole pixels.
int rounded(double value) { return qv::saturate<int>(std::floor(value + 0.5)); }

// Turns offsets from the anchor counterclockwise as seen on the screen, although y points down: at
// 90 degrees the offset (1, 0) becomes (0, -1), one pixel up.
class Turn {
public:
    explicit Turn(double degrees) {
        constexpr double quarterCosines[] = {1, 0, -1, 0};  // exact, so that upright boxes lie on whole pixels
        const double quarters = degrees / 90;
        // The limit keeps the cast to int64_t in range. It also sends infinity to the other
        // branch, since infinity equals its own floor.
        if (quarters == std::floor(quarters) && std::abs(quarters) < 1e9) {
            // Masking with 3 also brings negative turns into 0 to 3: -90 degrees is -1 quarter,
            // which becomes 3, with cosine 0 and sine -1.
            const auto quarter = static_cast<int>(static_cast<int64_t>(quarters) & 3);
            cosine_ = quarterCosines[quarter];
            // A sine is the cosine of one quarter less, and adding 3 is the same as subtracting 1
            // modulo 4 without a negative index.
            sine_ = quarterCosines[(quarter + 3) & 3];
        } else {
            cosine_ = std::cos(degrees * std::numbers::pi / 180);
            sine_ = std::sin(degrees * std::numbers::pi / 180);
        }
    }
    Offset operator()(double x, double y) const { return {x * cosine_ + y * sine_, y * cosine_ - x * sine_}; }

private:
    double cosine_, sine_;
};

struct Placement {
    TextHorzAlign horizontal;
    TextVertAlign vertical;
    double rotation;
};

// The accents of capitals lie above the line in most fonts, and some letters reach below it. Plain ones do neither.
struct Overhang {
    double above = 0, below = 0;

    // Finds how far the ink of a row's non-ASCII pieces passes its above and below. Both start at
    // 0 and only grow, so ink that stays inside never shrinks the box.
    Overhang(WinRec* window, const Row& row) {
        for (const tex::Piece& piece : row.pieces) {
            // Rules are skipped here as well, since all_of holds for an empty text.
            if (std::ranges::all_of(piece.text, [](char c) { return static_cast<unsigned char>(c) < 0x80; })) continue;
            const InkBox ink =
                inkOfRun(uiGetStretchedFont(window, piece.font, piece.stretch), piece.text, Hinting::any);
            // Ink is measured from the piece's own baseline, so the piece's shift in the row is
            // added. Ink 14 above the baseline of a piece raised by 2, in a row reaching 13 above,
            // gives 14 + 2 - 13 = 3.
            above = std::max(above, std::ceil(-ink.top - piece.y - row.above));
            below = std::max(below, std::ceil(ink.bottom + piece.y - row.below));
        }
    }
};

// A stack of rows. Coordinates are kept unrotated, and rotated on output.
class Block {
public:
    // The order matters: the rows are rounded and summed first, because topFor needs the final
    // height and Overhang compares ink with the rounded rows.
    Block(WinRec* window, std::vector<Row> rows, double capHeight, const Placement& placement)
        : rows_(std::move(rows)), placement_(placement), turn_(placement.rotation) {
        for (Row& row : rows_) {  // whole pixels, as for texts without markup
            row.width = std::floor(row.width + 0.5);
            row.above = std::ceil(row.above);
            row.below = std::ceil(row.below);
            width_ = std::max(width_, row.width);
            height_ += row.above + row.below;
        }
        // topFor, front and back need at least one row. Without rows, width, height and top stay
        // zero.
        if (rows_.empty()) return;
        top_ = topFor(capHeight);
        // Only the outer edges of the stack count: the top of the first row and the bottom of the
        // last. Ink between rows leaves the box as it is.
        inkAbove_ = Overhang(window, rows_.front()).above;
        inkBelow_ = Overhang(window, rows_.back()).below;
    }

    bool isEmpty() const { return rows_.empty(); }

    // The margin is added before the turn, so it runs along the sides of the text and not of the
    // screen. The ink overhang widens the box here but does not move the rows.
    void corners(double margin, double xs[4], double ys[4]) const {
        const double left = startOf(width_) - margin, right = startOf(width_) + width_ + margin,
                     top = top_ - inkAbove_ - margin, bottom = top_ + height_ + inkBelow_ + margin;
        const Offset level[4] = {{left, bottom}, {right, bottom}, {right, top}, {left, top}};
        for (int i = 0; i < 4; ++i) {
            // No text gives four zero corners even when a margin was asked for.
            const Offset corner = isEmpty() ? Offset{0, 0} : turn_(level[i].x, level[i].y);
            xs[i] = corner.x;
            ys[i] = corner.y;
        }
    }

    // The smallest upright rectangle around the turned corners. At oblique angles it is larger
    // than the text's own box.
    zkrect extent() const {
        double xs[4], ys[4];
        corners(0, xs, ys);
        const auto [left, right] = std::minmax_element(xs, xs + 4);
        const auto [top, bottom] = std::minmax_element(ys, ys + 4);
        return {rounded(*top), rounded(*left), rounded(*bottom), rounded(*right)};
    }

    // The caller owns the list and frees it with destroyStringPackage; strings, fonts and colours
    // are allocated for each piece. The anchor is cut to whole pixels before the offset is added,
    // so 10.2 and 10.7 place a piece alike.
    StringPackage_tag* package(const Real_point3& anchor) const {
        StringPackage_tag* first = nullptr;
        // Points to the link that the next piece goes into, so the first piece needs no special
        // case. Each new piece has a null next, which keeps the list terminated.
        StringPackage_tag** end = &first;
        // Moves down by each row's above, then its below. With a top of 0 and two rows of 12 above
        // and 4 below, the baselines are at 12 and 28.
        double baseline = top_;
        for (const Row& row : rows_) {
            baseline += row.above;
            for (const tex::Piece& piece : row.pieces) {
                // Each row is aligned by its own width, while corners uses that of the widest row.
                // Row and piece offsets are added first and then turned together about the anchor.
                const Offset start = turn_(startOf(row.width) + piece.x, baseline + piece.y);
                *end = new StringPackage_tag{piece.text.empty() ? nullptr : utStrdup(piece.text.c_str()),
                                             rounded(std::trunc(anchor.x) + start.x),
                                             rounded(std::trunc(anchor.y) + start.y),
                                             new dqFont(piece.font),
                                             piece.color ? copy_ColorPtr(&*piece.color) : nullptr,
                                             nullptr,
                                             rounded(piece.ruleWidth),
                                             rounded(piece.ruleHeight),
                                             anchor.z,
                                             piece.stretch};
                end = &(*end)->next;
            }
            baseline += row.below;
        }
        return first;
    }

private:
    // Left edge of something of the given width, relative to the anchor. Centred starts are whole
    // pixels for odd widths too: widths 4 and 5 both start at -2.
    double startOf(double width) const {
        switch (placement_.horizontal) {
            case H_CENTER:
                return std::floor(0.5 - width / 2);
            case H_RIGHT:
                return -width;
            default:
                return 0;
        }
    }
    // Top of the stack relative to the anchor; needs a row. V_CAP puts the first baseline
    // capHeight below the anchor, so that the tops of capitals meet it, and V_BASELINE puts that
    // baseline on the anchor. V_MIDDLE gives whole pixels: heights 15 and 16 both start at -8.
    double topFor(double capHeight) const {
        switch (placement_.vertical) {
            case V_CAP:
                return capHeight - rows_[0].above;
            case V_MIDDLE:
                return -std::trunc((height_ + 1) / 2);
            case V_BASELINE:
                return -rows_[0].above;
            case V_BOTTOM:
                return -height_;
            default:
                return 0;
        }
    }

    std::vector<Row> rows_;
    const Placement placement_;
    const Turn turn_;
    double width_ = 0, height_ = 0, top_ = 0;
    double inkAbove_ = 0, inkBelow_ = 0;  // beyond the height, which places the rows
};

std::string joined(const NStrings& lines) {
    std::string text;
    for (int i = 0; i < lines.getCount(); ++i) {
        if (i > 0) text += '\n';
        text += lines.getStringAt(i);
    }
    return text;
}

// The text goes in as an argument, not as the format, because it quotes the user's string, which
// may contain percent signs.
void warn(const std::string& problem) { dqWarningMsgIdAndTxt("ZEVRA:tex", "%s", problem.c_str()); }

double capHeight(WinRec* window, dqFont* font) { return uiGetDeviceFont(window, font)->capHeight; }

Block blockOf(WinRec* window, const NStrings* lines, bool markup, dqFont* font, bool* reported,
              const Placement& placement) {
    // An empty list has to be caught here: joined would make it an empty string, which is laid out
    // as one empty row and so would count as text.
    if (!lines || lines->getCount() == 0 || !font) return {window, {}, 0, placement};
    tex::Layout layout = tex::layOut(window, *font, joined(*lines), markup ? Markup::small : Markup::none);
    // The problem is tested first, so the caller's flag is set only when there is something to
    // report. Without a flag the warning comes on every call.
    if (!layout.problem.empty() && (!reported || !std::exchange(*reported, true))) warn(layout.problem);
    return {window, std::move(layout.rows), capHeight(window, font), placement};
}

// Lays out the source again for each call and ignores any problem found. FullTex_GetDVI is where
// full TeX is warned about.
Block blockOf(WinRec* window, const void* dvi, int length, dqFont* font, const Placement& placement) {
    if (!dvi || length <= 0 || !font) return {window, {}, 0, placement};
    const std::string_view text(static_cast<const char*>(dvi), static_cast<size_t>(length));
    return {window, tex::layOut(window, *font, text, Markup::full).rows, capHeight(window, font), placement};
}

int packageOf(const Block& block, const Real_point3& anchor, StringPackage_tag** out) {
    *out = block.package(anchor);
    // Decided by rows, not pieces: an empty line is still a row.
    return !block.isEmpty();
}

}  // namespace

// This and the next two functions lay the text out anew on each call, so extent, corners and
// package agree only if they are given the same font, alignment and rotation.
void GetLatexTextExtent(WinRec* window, const NStrings* lines, bool markup, dqFont* font, TextHorzAlign h,
                        TextVertAlign v, bool* reported, double rotation, zkrect* extent) {
    *extent = blockOf(window, lines, markup, font, reported, {h, v, rotation}).extent();
}
void GetLatexTextRotatedBoundingRectangle(WinRec* window, const NStrings* lines, bool markup, dqFont* font,
                                          TextHorzAlign h, TextVertAlign v, bool* reported, double rotation,
                                          double margin, double xs[4], double ys[4]) {
    blockOf(window, lines, markup, font, reported, {h, v, rotation}).corners(margin, xs, ys);
}
int CreateLatexStringPackageForDrawing(const NStrings* lines, bool markup, WinRec* window, dqFont* font,
                                       TextHorzAlign h, TextVertAlign v, bool* reported, double rotation,
                                       Real_point3 anchor, StringPackage_tag** out) {
    return packageOf(blockOf(window, lines, markup, font, reported, {h, v, rotation}), anchor, out);
}

dqArray_tag* FullTex_GetDVI(const dqArray_tag* lines, bool warns) {
    const std::string text = joined(NStrings(lines));
    // This layout is made only for its problem and then dropped, so a null window and a default
    // font are enough.
    if (warns)
        if (const std::string problem = tex::layOut(nullptr, dqFont(), text, Markup::full).problem; !problem.empty())
            warn(problem);
    // Holds the bytes of the source, without a terminating null. An empty text gives length 0,
    // which blockOf later treats as no text.
    dqArray_tag* dvi = dqCreateNumericMatrix(static_cast<int>(text.size()), 1, dqUINT8, 0);
    if (!text.empty()) std::copy(text.begin(), text.end(), static_cast<char*>(dqEditElements(dvi)));
    return dvi;
}
void FullTex_GetTextExtent(const void* dvi, int length, WinRec* window, dqFont* font, TextHorzAlign h, TextVertAlign v,
                           bool*, double rotation, zkrect* extent) {
    *extent = blockOf(window, dvi, length, font, {h, v, rotation}).extent();
}
void FullTex_GetTextRotatedBoundingRectangle(const void* dvi, int length, WinRec* window, dqFont* font, TextHorzAlign h,
                                             TextVertAlign v, bool*, double rotation, double margin, double xs[4],
                                             double ys[4]) {
    blockOf(window, dvi, length, font, {h, v, rotation}).corners(margin, xs, ys);
}
int FullTex_CreateStringPackageForDrawing(const void* dvi, int length, WinRec* window, dqFont* font, TextHorzAlign h,
                                          TextVertAlign v, bool*, double rotation, Real_point3 anchor,
                                          StringPackage_tag** out) {
    return packageOf(blockOf(window, dvi, length, font, {h, v, rotation}), anchor, out);
}

void destroyStringPackage(StringPackage_tag* package) {
    // The unique_ptr frees the node at the end of each round, after its next has been read and its
    // members released.
    while (package) {
        const std::unique_ptr<StringPackage_tag> piece(package);
        package = piece->next;
        utFree(piece->string);
        delete piece->font;
        destroy_ColorPtr(piece->color);
    }
}

// The pieces' positions already include the rotation. Here it only turns the corners of rules and
// is passed on to drawString.
void FullTex_DrawDVIStringPak(WinRec* window, GObject_tag* text, void* context, StringPackage_tag* package,
                              double rotation, TexStringFn drawString, TexRuleFn drawRule) {
    // Read before any piece changes the foreground: pieces without a colour use it, and it is put
    // back at the end.
    const Color_tag own = wm_GetFGColor(window);
    const Turn turn(rotation);
    const auto corner = [&](const StringPackage_tag& rule, int x, int y) {
        const Offset at = turn(x, y);
        // Offsets are rounded from the rule's lower left corner, so rules of equal size and angle
        // keep the same shape wherever they stand.
        return Spoint2{qv::saturate<int16_t>(rule.x + std::round(at.x)),
                       qv::saturate<int16_t>(rule.y + std::round(at.y))};
    };
    for (const StringPackage_tag* piece = package; piece; piece = piece->next) {
        wm_SetFGColorPtr(window, piece->color ? piece->color : &own);
        if (piece->string) {
            if (piece->stretch == 1)
                wm_SetWindowFont(window, piece->font);
            else
                wm_SetUnadjWindowFont(window, uiGetStretchedFont(window, *piece->font, piece->stretch));
            const Real_point3 start = {double(piece->x), double(piece->y), piece->depth};
            if (drawString) {
                drawString(window, text, context, piece->string, &start, rotation);
            } else {
                wm_MoveTo(window, piece->x, piece->y);
                wm_DrawString(window, piece->string);
            }
        } else {
            // At an oblique angle a rule of one pixel would lose some of its pixels, as its corners are rounded.
            const int thinnest = std::fmod(rotation, 90) == 0 ? 0 : 2;
            // A rule of 40 by 1 is drawn as 40 by 2 at 30 degrees, but stays 40 by 1 at 0 or 90.
            const int w = std::max(piece->ruleWidth, thinnest), h = std::max(piece->ruleHeight, thinnest);
            // Goes round from the lower left; the height is negative because y points down.
            // Unrotated, a rule of 40 by 1 at (10, 20) has the corners (10, 20), (50, 20), (50,
            // 19) and (10, 19).
            Spoint2 corners[] = {corner(*piece, 0, 0), corner(*piece, w, 0), corner(*piece, w, -h),
                                 corner(*piece, 0, -h)};
            const Polygon2 rule = {corners, 4};
            if (drawRule)
                drawRule(window, text, context, &rule);
            else
                wm_PaintPoly(window, &rule);
        }
    }
    wm_SetFGColorPtr(window, &own);
    if (package) wm_SetWindowFont(window, package->font);  // the last piece may have had a stretched one
}
