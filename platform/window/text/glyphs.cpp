/*
 * Turns UTF-8 text into placed glyphs, and those into widths, ink boxes and coverage masks. Text
 * is decoded character by character, lookUp finds the face, glyph and advance of each, layOutRun
 * places them along the baseline, and runMask renders and merges them. Text with a character that
 * needs shaping leaves this path for layOutShaped as a whole. The DeviceFont holds the shared
 * state: caches, and a list of faces that only grows here, because placed glyphs refer to a face
 * by its index. Positions are in 1/64 pixel with y downwards, while FreeType's outlines have y
 * upwards.
 */
#include "platform/window/text/glyphs.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_ADVANCES_H
#include FT_BBOX_H
#include FT_OUTLINE_H

#include <algorithm>
#include <cmath>
#include <numbers>

#include "platform/window/text/font_files.h"
#include "platform/window/text/shaping.h"

namespace {

// Lies beyond the font's list of faces, which is how renderGlyph and measureInk recognise it.
constexpr uint16_t boxFace = 0xffff;  // a character that no font has: a hollow box
constexpr size_t mostMasks = 4096;    // free angles would fill memory otherwise

// Next character of UTF-8 text; a byte that is not part of valid UTF-8 counts as Latin-1.
char32_t nextCharacter(std::string_view text, size_t& at) {
    // Gives 0 past the end, so a sequence cut off there fails the test for continuation bytes and
    // nothing is read beyond the text.
    const auto byte = [&](size_t i) { return i < text.size() ? static_cast<uint8_t>(text[i]) : 0u; };
    const uint32_t first = byte(at);
    const int more = first >= 0xF0 && first < 0xF5 ? 3 : first >= 0xE0 ? 2 : first >= 0xC2 ? 1 : 0;
    // Bytes from 0xF5 up got a count of 2 above and so need their own test. Each way out moves at
    // forward by at least one, which the callers' loops rely on.
    if (first < 0x80 || more == 0 || first >= 0xF5) return ++at, first;
    // The mask keeps the payload bits of the first byte. For E2 82 AC, more is 2 and the value
    // grows from 0x2 to 0x82 to 0x20AC.
    uint32_t value = first & (0x3F >> more);
    for (int i = 1; i <= more; ++i) {
        if ((byte(at + i) & 0xC0) != 0x80) return ++at, first;
        value = value << 6 | (byte(at + i) & 0x3F);
    }
    constexpr uint32_t smallest[] = {0, 0x80, 0x800, 0x10000};
    // Rejects overlong forms, surrogates and values past the last code point. Only the first byte
    // is consumed then; the others are read again on their own.
    if (value < smallest[more] || value > 0x10FFFF || (value >= 0xD800 && value < 0xE000)) return ++at, first;
    at += more + 1;
    return value;
}

void appendUtf8(std::string& text, char32_t c) {
    if (c < 0x80) {
        text += static_cast<char>(c);
        return;
    }
    // For U+00E9 more is 1, and the bytes become 0xC0 | 3 and 0x80 | 0x29, that is C3 A9.
    const int more = c < 0x800 ? 1 : c < 0x10000 ? 2 : 3;
    constexpr uint8_t marks[] = {0, 0xC0, 0xE0, 0xF0};
    text += static_cast<char>(marks[more] | c >> (6 * more));
    for (int i = more - 1; i >= 0; --i) text += static_cast<char>(0x80 | (c >> (6 * i) & 0x3F));
}

uint32_t glyphIndex(FontFace* face, char32_t character) {
    // Index 0 is the glyph for a missing character. A symbol font without an entry for 0x61 is
    // asked again for 0xF061.
    const uint32_t index = FT_Get_Char_Index(face->face, character);
    // Symbol fonts keep their characters in a private area.
    return index == 0 && character < 0x100 ? FT_Get_Char_Index(face->face, 0xF000 + character) : index;
}

// Unhinted, so that a width scales linearly from the screen to a page.
int32_t advanceOf(FontFace* face, uint32_t index, int32_t size) {
    FT_Fixed advance = 0;
    if (FT_Get_Advance(atSize(face, size), index, FT_LOAD_NO_HINTING, &advance) != 0) return 0;
    // From 16.16 to 1/64 pixel, rounded: 5.5 pixels arrive as 360448 and become 352.
    return static_cast<int32_t>((advance + 512) >> 10);
}

DeviceFont::Character findCharacter(DeviceFont* font, char32_t character) {
    if (font->faces.empty()) return {boxFace, 0, missingLetterWidth(font->size), true};
    if (isInvisible(character)) {
        // Keeps the glyph of a space without its width, so the character holds a place in the run
        // but moves nothing.
        DeviceFont::Character blank = findCharacter(font, ' ');
        blank.advance = 0;
        return blank;
    }
    // Control characters, tabs and line ends among them, are shown as spaces.
    if (character < 0x20 || character == 0x7F) character = ' ';
    uint32_t index = glyphIndex(font->faces[0], character);
    // The font's own face gets a second chance with the equivalent letter before another font is
    // brought in.
    if (index == 0) index = glyphIndex(font->faces[0], sameLetter(character));
    if (index != 0) return {0, index, advanceOf(font->faces[0], index, font->size), true};
    FontFace* standIn = findFaceWith(character, font->weight, font->angle);
    if (!standIn) return {boxFace, 0, missingLetterWidth(font->size), true};
    // The faces that stood in for earlier characters are not asked, or the same text would look different after them.
    const auto known = std::ranges::find(font->faces, standIn);
    // Taken before push_back, which may invalidate the iterator. For a new face it equals the
    // present size, which is the index that the face is about to get.
    const auto face = static_cast<uint16_t>(known - font->faces.begin());
    if (known == font->faces.end()) font->faces.push_back(standIn);
    index = glyphIndex(standIn, character);
    return {face, index, advanceOf(standIn, index, font->size), true};
}

inline const DeviceFont::Character& lookUp(DeviceFont* font, char32_t character) {
    DeviceFont::Character& entry = character < 128 ? font->ascii[character] : font->others[character];
    // Each result of findCharacter is marked as known, even the box, so a character that no font
    // has is searched for once per device font.
    if (!entry.known) entry = findCharacter(font, character);
    return entry;
}

void measureLines(DeviceFont* font) {
    const double em = font->size / 64.0;
    if (font->faces.empty()) {
        font->height = std::max(1, static_cast<int>(std::lround(em * 0.8)));
        font->descent = static_cast<int>(std::lround(em * 0.2));
        font->capHeight = std::max(1, static_cast<int>(std::lround(em * 0.7)));
        return;
    }
    const FT_Face face = atSize(font->faces[0], font->size);
    // Font units to pixels. With 1000 units per em at 12 pixels, an ascender of 729 gives 8.75 and
    // so a height of 9. A face without scalable units gets 0, and the height falls back to 1.
    const double scale = face->units_per_EM ? em / face->units_per_EM : 0;
    // Rounded up to whole pixels, because text is clipped to these lines.
    font->height = std::max(1, static_cast<int>(std::ceil(face->ascender * scale)));
    font->descent = std::max(0, static_cast<int>(std::ceil(-face->descender * scale)));
    // Stands if the X below cannot be loaded.
    font->capHeight = font->height;
    if (FT_Load_Glyph(face, glyphIndex(font->faces[0], 'X'), FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP) == 0)
        font->capHeight = std::max(1, static_cast<int>(std::lround(face->glyph->metrics.horiBearingY / 64.0)));
}

FT_Matrix rotation(int degrees) {
    // FreeType's y axis points up, so positive degrees turn counterclockwise. At 90 the matrix is
    // 0, -1, 1, 0, which takes a point on the baseline straight up.
    const double angle = degrees * std::numbers::pi / 180;
    const auto fixed = [](double value) { return static_cast<FT_Fixed>(std::lround(value * 0x10000)); };
    return {fixed(std::cos(angle)), fixed(-std::sin(angle)), fixed(std::sin(angle)), fixed(std::cos(angle))};
}

void addBox(FT_Outline& outline, int32_t size) {
    // Two loops of opposite sense; the winding rule leaves the inner one empty.
    const LetterFrame f(size);
    const FT_Pos inner = f.left + f.thickness, innerEnd = f.right - f.thickness;
    const FT_Vector points[8] = {{f.left, 0},
                                 {f.left, f.top},
                                 {f.right, f.top},
                                 {f.right, 0},
                                 {inner, f.thickness},
                                 {innerEnd, f.thickness},
                                 {innerEnd, f.top - f.thickness},
                                 {inner, f.top - f.thickness}};
    // The outline must have been made with room for 8 points and 2 contours, as in renderBox.
    std::copy(points, points + 8, outline.points);
    std::fill(outline.tags, outline.tags + 8, char(FT_CURVE_TAG_ON));
    // A contour is given by the index of its last point.
    outline.contours[0] = 3;
    outline.contours[1] = 7;
}

// How a glyph is to be drawn. The fields are part of the key in glyphMask, so a new one needs bits
// there too, or different looks would share a mask.
struct GlyphLook {
    int degrees;
    int xPhase, yPhase;  // quarter pixels
    Shades shades;

    // Hinting moves outlines to whole pixels, which a quarter turn keeps and any other angle would not.
    bool isHinted() const { return degrees % 90 == 0; }
    // Black and white text at other angles is rendered in grey first and then cut at the threshold
    // from leastInk.
    bool isMonochrome() const { return shades == Shades::blackAndWhite && isHinted(); }
};

// The coverage threshold for black and white, chosen so that the black pixels add up to the glyph's total coverage.
// With a fixed threshold, small letters would lose the strokes that are thinner than a pixel.
int leastInk(const TextMask& mask) {
    int pixels[256] = {};
    int64_t ink = 0;
    for (const uint8_t part : mask.coverage) {
        ++pixels[part];
        ink += part;
    }
    int least = 255;
    // Lowers the threshold until enough pixels are black. Coverages 255, 200, 100 and 90 add up to
    // 645, worth 2 pixels; one is full already, so the threshold stops at 200. It does not go
    // below 1, which keeps empty pixels white.
    for (int64_t left = ink / 255 - pixels[255]; left > 0 && least > 1; left -= pixels[least]) --least;
    return least;
}

// Changes the outline in place. The turn comes before the shift, because the phases are measured
// along the axes of the target and not along the baseline.
TextMask renderOutline(FT_Library library, FT_Outline& outline, const GlyphLook& look) {
    if (look.degrees != 0) {
        const FT_Matrix turn = rotation(look.degrees);
        FT_Outline_Transform(&outline, &turn);
    }
    FT_Outline_Translate(&outline, look.xPhase * 16, -look.yPhase * 16);
    FT_BBox box;
    FT_Outline_Get_CBox(&outline, &box);
    TextMask mask;
    // Shifting right rounds down for negative values too, and adding 63 first rounds up, so the
    // box covers every pixel touched. With yMax 500 and yMin -70, top is -8 and the height is 10.
    mask.left = static_cast<int>(box.xMin >> 6);
    mask.top = -static_cast<int>((box.yMax + 63) >> 6);
    mask.width = static_cast<int>((box.xMax + 63) >> 6) - mask.left;
    mask.height = -static_cast<int>(box.yMin >> 6) - mask.top;
    if (mask.width <= 0 || mask.height <= 0 || outline.n_points == 0) return {};
    mask.coverage.resize(size_t(mask.width) * mask.height);
    // Moves the lower left corner of the box to the origin, where FreeType expects the bitmap to
    // begin.
    FT_Outline_Translate(&outline, -FT_Pos(mask.left) * 64, FT_Pos(mask.top + mask.height) * 64);
    FT_Bitmap bitmap{};
    bitmap.rows = mask.height;
    bitmap.width = mask.width;
    // A positive pitch puts the top row first. A whole byte per column is more than packed bits
    // need, which leaves the room to expand them in place.
    bitmap.pitch = mask.width;
    bitmap.buffer = mask.coverage.data();
    bitmap.num_grays = 256;
    bitmap.pixel_mode = look.isMonochrome() ? FT_PIXEL_MODE_MONO : FT_PIXEL_MODE_GRAY;
    FT_Outline_Get_Bitmap(library, &outline, &bitmap);
    // Going backwards is safe for the bits: byte x holds columns 8x and up, and those have been
    // read by the time it is overwritten.
    if (look.isMonochrome()) {
        // Expand the bits at the start of each row to bytes in place, from the last one backwards.
        for (uint8_t* row = bitmap.buffer; row != bitmap.buffer + mask.coverage.size(); row += mask.width)
            for (int x = mask.width - 1; x >= 0; --x) row[x] = row[x / 8] << x % 8 & 0x80 ? 255 : 0;
    } else if (look.shades == Shades::blackAndWhite) {
        const int black = leastInk(mask);
        for (uint8_t& part : mask.coverage) part = part >= black ? 255 : 0;
    }
    // A small dot can miss the centres of all pixels, and 0.5 would read as 05.
    if (look.shades == Shades::blackAndWhite && std::ranges::max(mask.coverage) == 0)
        mask.coverage[size_t(mask.height / 2) * mask.width + mask.width / 2] = 255;
    return mask;
}

TextMask renderBox(int32_t size, const GlyphLook& look) {
    const FT_Library library = freetype();
    FT_Outline outline;
    if (!library || FT_Outline_New(library, 8, 2, &outline) != 0) return {};
    addBox(outline, size);
    TextMask mask = renderOutline(library, outline, look);
    // Unlike the outlines from loadOutline, this one belongs to the caller and must be released.
    FT_Outline_Done(library, &outline);
    return mask;
}

void stretchUpwards(FT_Outline& outline, double stretch) {
    // Only y is scaled, so the baseline and the widths stay.
    const FT_Matrix taller = {0x10000, 0, 0, static_cast<FT_Fixed>(std::lround(stretch * 0x10000))};
    FT_Outline_Transform(&outline, &taller);
}

// The outline belongs to the face, until its next glyph is loaded. Null if there is none.
FT_Outline* loadOutline(FontFace* source, uint32_t index, int32_t size, FT_Int32 hinting) {
    // Device fonts of different sizes share a face, so the size has to be set again before each
    // load.
    const FT_Face face = atSize(source, size);
    if (FT_Load_Glyph(face, index, hinting | FT_LOAD_NO_BITMAP) != 0 || face->glyph->format != FT_GLYPH_FORMAT_OUTLINE)
        return nullptr;
    FT_Outline& outline = face->glyph->outline;
    // Thickens by 1/24 of the size, which is half a pixel at 12 pixels.
    if (source->embolden) FT_Outline_Embolden(&outline, size / 24);
    if (source->slant) {
        // Moves each point right by about 0.21 of its height: one 10 pixels up goes 2.1 pixels to
        // the right, and the baseline stays.
        const FT_Matrix lean = {0x10000, 0x0366A, 0, 0x10000};
        FT_Outline_Transform(&outline, &lean);
    }
    return &outline;
}

// Without greys, stems must lie on whole columns too, or small digits break up. That hinting also moves and stretches a
// glyph, so it is centred on the grey glyph, and made smaller until it stays within that glyph's columns and the height
// of the line.
FT_Outline* loadMonochromeOutline(const DeviceFont& font, const PlacedGlyph& glyph, const FT_Outline& grey, int phase) {
    FT_BBox place, box;
    // Has to be read before the loop, since grey lies in the glyph slot that the next load
    // overwrites.
    FT_Outline_Get_CBox(&grey, &place);
    const FT_Pos left = (place.xMin + phase) >> 6, right = (place.xMax + phase + 63) >> 6;
    const FT_Pos top = std::max<FT_Pos>(font.height, (place.yMax + 63) >> 6);
    const auto rounded = [](FT_Pos value) { return (value + 32) >> 6; };
    constexpr int mostAttempts = 8, step = 16;  // of the size, in 1/64 pixel
    // Between these sizes digits gain no row, only ink that closes their gaps: a 3 would read as an 8.
    constexpr int32_t fiveRows = 7 * 64, moreRows = 8 * 64 + 32;
    // A size of 8 pixels is loaded as 7, one of 6 stays at 6, and from 8.5 pixels up the true size
    // is used.
    int32_t size = font.size < moreRows ? std::min(font.size, fiveRows) : font.size;
    for (int attempt = 1;; ++attempt, size = std::max(64, size - step)) {
        FT_Outline* outline =
            loadOutline(font.faces[glyph.face], glyph.index, size, FT_LOAD_TARGET_MONO | FT_LOAD_FORCE_AUTOHINT);
        if (!outline) return nullptr;
        FT_Outline_Get_CBox(outline, &box);
        // The whole-pixel shifts that keep both edges inside the grey glyph's columns. With
        // columns 0 to 6 and hinted ink from 1 to 6, they run from -1 to 0. If least exceeds most,
        // the glyph is too wide, and a quarter pixel less is tried.
        const FT_Pos least = left - rounded(box.xMin), most = right - rounded(box.xMax);
        if ((least > most || rounded(box.yMax) > top) && attempt < mostAttempts) continue;
        const FT_Pos centred = rounded((place.xMin + place.xMax - box.xMin - box.xMax) / 2 + phase);
        // Not std::clamp, which requires least <= most; after the last attempt that may not hold,
        // and then the right edge wins. Whole pixels keep the hinted stems on their columns.
        FT_Outline_Translate(outline, std::min(std::max(centred, least), most) * 64, 0);
        return outline;
    }
}

TextMask renderGlyph(DeviceFont* font, const PlacedGlyph& glyph, GlyphLook look) {
    // Also takes the characters that no font has, through boxFace.
    if (glyph.face >= font->faces.size()) return renderBox(font->size, look);
    const bool isStretched = font->stretch != 1;  // which would pull hinted edges off their pixels
    FT_Outline* outline = loadOutline(font->faces[glyph.face], glyph.index, font->size,
                                      look.isHinted() && !isStretched ? FT_LOAD_TARGET_LIGHT : FT_LOAD_NO_HINTING);
    if (outline && isStretched) {
        stretchUpwards(*outline, font->stretch);
    } else if (outline && look.isMonochrome()) {
        // The outline is not turned yet, so the phase must be given along its own baseline. At 90
        // degrees text runs towards smaller y, and a yPhase of 1 becomes a shift of -16.
        const int phases[] = {look.xPhase, -look.yPhase, -look.xPhase, look.yPhase};  // along the baseline
        outline = loadMonochromeOutline(*font, glyph, *outline, phases[look.degrees / 90] * 16);
        // The phase is already part of the centring; renderOutline would otherwise apply it again
        // and push the stems off their columns.
        look.xPhase = look.yPhase = 0;
    }
    return outline ? renderOutline(freetype(), *outline, look) : TextMask{};
}

const TextMask& glyphMask(DeviceFont* font, const PlacedGlyph& glyph, const GlyphLook& look) {
    // The phases take bits 0 to 3, the shades bit 4 and the degrees bits 5 to 13, which holds as
    // long as degrees are within 0 to 359. Size and stretch are not in the key, so masks already
    // made do not follow a change of either.
    const uint64_t key = uint64_t(glyph.index) << 32 | uint64_t(glyph.face) << 16 | uint64_t(look.degrees) << 5 |
                         (look.shades == Shades::all) << 4 | look.xPhase << 2 | look.yPhase;
    const auto found = font->masks.find(key);
    if (found != font->masks.end()) return found->second;
    // Drops all masks at once, so a reference returned earlier is no longer valid after another
    // call.
    if (font->masks.size() >= mostMasks) font->masks.clear();
    return font->masks[key] = renderGlyph(font, glyph, look);
}

}  // namespace

DeviceFont* makeDeviceFont(const std::string& family, int weight, int angle, int32_t size) {
    auto* font = new DeviceFont;
    font->family = family;
    font->weight = weight;
    font->angle = angle;
    // From 1 to 2000 pixels.
    font->size = std::clamp(size, 64, 64 * 2000);
    // Without a face the list stays empty, and measureLines and findCharacter work with estimates
    // and boxes. It has to be filled before the lines are measured.
    if (FontFace* face = findFontFace(family, weight, angle)) font->faces.push_back(face);
    measureLines(font);
    return font;
}

int32_t missingLetterWidth(int32_t size) { return static_cast<int32_t>(size * 0.6); }
uint16_t faceWith(DeviceFont* font, char32_t character) { return lookUp(font, character).face; }
bool hasGlyph(const DeviceFont* font, uint16_t face, char32_t character) {
    return face < font->faces.size() && glyphIndex(font->faces[face], character) != 0;
}

namespace {

InkBox measureInk(DeviceFont* font, const PlacedGlyph& glyph, Hinting hinting) {
    const LetterFrame frame(font->size);
    // The frame of the hollow box, used if the glyph has no face.
    FT_BBox box = {frame.left, 0, frame.right, frame.top};
    if (glyph.face < font->faces.size()) {
        const auto outlineWith = [&](FT_Int32 flags) {
            return loadOutline(font->faces[glyph.face], glyph.index, font->size, flags);
        };
        box = {};
        // Measured before the hinted version is loaded, because both use the same glyph slot.
        // Without an outline the box stays empty, and inkOfRun skips it.
        if (FT_Outline* outline = outlineWith(FT_LOAD_NO_HINTING)) FT_Outline_Get_BBox(outline, &box);
        FT_Outline* hinted = hinting == Hinting::any ? outlineWith(FT_LOAD_TARGET_LIGHT) : nullptr;
        if (FT_BBox onScreen; hinted && FT_Outline_Get_BBox(hinted, &onScreen) == 0) {
            // Light hinting can move the top and bottom, so the box is widened to hold both
            // versions; the sides come from the unhinted one.
            box.yMin = std::min(box.yMin, onScreen.yMin);
            box.yMax = std::max(box.yMax, onScreen.yMax);
        }
    }
    // Turns y downwards: a yMax of 448 becomes a top of -7.
    return {box.xMin / 64.0, -box.yMax * font->stretch / 64, box.xMax / 64.0, -box.yMin * font->stretch / 64};
}

constexpr char32_t firstToShape = 0x300;  // spares most texts the search in needsShaping

GlyphRun shapeRun(DeviceFont* font, std::string_view text, int degrees) {
    constexpr size_t longest = 1 << 16;  // one shaped line; its width stays within 32 bits
    GlyphRun run;
    run.font = font;
    run.degrees = degrees;
    const std::u32string characters = withComposedLetters(decodeUtf8(text)).substr(0, longest);
    run.text = encodeUtf8(characters);
    // Composing may have removed whatever needed shaping. The plain layout then gets the composed
    // text, which no longer sends it back here.
    if (std::ranges::none_of(characters, needsShaping)) return layOutRun(font, run.text, degrees);
    shapeText(run, characters);
    if (degrees == 0) return run;
    const double angle = degrees * std::numbers::pi / 180, cosine = std::cos(angle), sine = std::sin(angle);
    for (PlacedGlyph& glyph : run.glyphs) {
        // Both are copied first, as dy still needs the old dx. At 90 degrees a glyph at 640, 0
        // goes to 0, -640, which is upwards.
        const double x = glyph.dx, y = glyph.dy;
        glyph.dx = static_cast<int32_t>(std::lround(x * cosine + y * sine));
        glyph.dy = static_cast<int32_t>(std::lround(y * cosine - x * sine));
    }
    return run;
}

// Every redraw measures and draws the same texts, and to shape one takes ten times as long as to draw it.
GlyphRun layOutShaped(DeviceFont* font, std::string_view text, int degrees) {
    constexpr size_t mostRuns = 4096, longestKept = 256;  // bytes of text; all runs of a long line would fill memory
    if (text.size() > longestKept) return shapeRun(font, text, degrees);
    const std::pair key(degrees, std::string(text));
    const auto found = font->shapedRuns.find(key);
    // Returned as a copy, so emptying the cache later does no harm to runs already handed out.
    if (found != font->shapedRuns.end()) return found->second;
    if (font->shapedRuns.size() >= mostRuns) font->shapedRuns.clear();
    return font->shapedRuns[key] = shapeRun(font, text, degrees);
}

}  // namespace

int32_t measureRun(DeviceFont* font, std::string_view text) {
    int64_t advance = 0;
    for (size_t at = 0; at < text.size();) {
        const char32_t character = nextCharacter(text, at);
        // The sum so far is dropped and the whole text is shaped, since shaping works on
        // neighbouring characters together.
        if (character >= firstToShape && needsShaping(character)) return layOutShaped(font, text, 0).advance;
        advance += lookUp(font, character).advance;
    }
    // The sum is 64 bits wide, so a very long text ends at this limit instead of wrapping round.
    return static_cast<int32_t>(std::min<int64_t>(advance, INT32_MAX / 2));
}

InkBox inkOfRun(DeviceFont* font, std::string_view text, Hinting hinting) {
    InkBox all;
    for (const PlacedGlyph& glyph : layOutRun(font, text, 0).glyphs) {
        // The index takes the low 32 bits, the face the next 16 and the hinting the rest. The
        // stored box is relative to the glyph's origin and is moved into place below.
        const uint64_t key = uint64_t(hinting) << 48 | uint64_t(glyph.face) << 32 | glyph.index;
        const auto [place, isNew] = font->inks.try_emplace(key);
        if (isNew) place->second = measureInk(font, glyph, hinting);
        const InkBox& ink = place->second;
        // A space has no ink, and joining its empty box would stretch the result to its position.
        if (ink.right <= ink.left) continue;
        const double x = glyph.dx / 64.0, y = glyph.dy / 64.0;
        const InkBox own = {x + ink.left, y + ink.top, x + ink.right, y + ink.bottom};
        all = all.right <= all.left ? own
                                    : InkBox{std::min(all.left, own.left), std::min(all.top, own.top),
                                             std::max(all.right, own.right), std::max(all.bottom, own.bottom)};
    }
    return all;
}

int accentsAbove(DeviceFont* font, std::string_view line) {
    // Plain ASCII lines count as having nothing above the line, which spares them the layout and
    // the ink measuring.
    if (std::ranges::all_of(line, [](char c) { return static_cast<unsigned char>(c) < 0x80; })) return 0;
    // Ink reaching 11.3 pixels up in a line of height 9 gives 12 - 9 = 3 extra rows.
    return std::max(0, static_cast<int>(std::ceil(-inkOfRun(font, line, Hinting::any).top)) - font->height);
}

GlyphRun layOutRun(DeviceFont* font, std::string_view text, int degrees) {
    GlyphRun run;
    run.font = font;
    // Brings any angle into 0 to 359, so -90 becomes 270. The mask key and the quarter-turn tests
    // depend on that range.
    run.degrees = ((degrees % 360) + 360) % 360;
    const double angle = run.degrees * std::numbers::pi / 180, cosine = std::cos(angle), sine = std::sin(angle);
    run.glyphs.reserve(text.size());
    // Stops adding glyphs long before the 32-bit advance could overflow.
    for (size_t at = 0; at < text.size() && run.advance < INT32_MAX / 4;) {
        const char32_t character = nextCharacter(text, at);
        if (character >= firstToShape && needsShaping(character)) return layOutShaped(font, text, run.degrees);
        const DeviceFont::Character& found = lookUp(font, character);
        // Each position is computed from the whole advance, so rounding errors do not add up along
        // a turned line.
        run.glyphs.push_back({found.face, found.index, static_cast<int32_t>(std::lround(run.advance * cosine)),
                              static_cast<int32_t>(std::lround(-run.advance * sine))});
        run.advance += found.advance;
        appendUtf8(run.text, character);
    }
    return run;
}

std::u32string decodeUtf8(std::string_view text) {
    std::u32string characters;
    for (size_t at = 0; at < text.size();) characters += nextCharacter(text, at);
    return characters;
}

std::string encodeUtf8(std::u32string_view characters) {
    std::string text;
    for (const char32_t character : characters) appendUtf8(text, character);
    return text;
}

std::string validUtf8(std::string_view text) {
    std::string valid;
    // Valid text comes out unchanged, while a stray byte E9 is read as Latin-1 and written as C3
    // A9.
    for (size_t at = 0; at < text.size();) appendUtf8(valid, nextCharacter(text, at));
    return valid;
}

TextMask runMask(const GlyphRun& run, Shades shades) {
    // Quarter pixels along the baseline keep the spacing even; across it, level text stays on whole rows.
    const bool alongX = run.degrees % 180 == 0, alongY = run.degrees % 180 == 90;
    const auto split = [](int32_t offset, bool fine) {
        // Fine: an offset of 100 gives 6 quarters, pixel 1 with phase 2. Coarse: it rounds to
        // pixel 2 with phase 0. Negative offsets work as well: -10 gives -1 quarter, which is
        // pixel -1 with phase 3.
        const int32_t quarters = fine ? (offset + 8) >> 4 : ((offset + 32) >> 6) * 4;
        return std::pair(quarters >> 2, quarters & 3);
    };
    TextMask whole;
    int right = 0, bottom = 0;
    // The cache may be emptied while glyphs are added, so each mask is looked up twice instead of being kept.
    const auto forEachGlyph = [&](auto&& use) {
        for (const PlacedGlyph& glyph : run.glyphs) {
            const auto [x, xPhase] = split(glyph.dx, !alongY);
            const auto [y, yPhase] = split(glyph.dy, !alongX);
            const TextMask& mask = glyphMask(run.font, glyph, {run.degrees, xPhase, yPhase, shades});
            if (!mask.coverage.empty()) use(x + mask.left, y + mask.top, mask);
        }
    };
    // The first pass only finds the bounds. A width of 0 marks that no mask has been seen yet, so
    // the width must be updated with each one.
    forEachGlyph([&](int left, int top, const TextMask& mask) {
        const bool first = whole.width == 0;
        whole.left = first ? left : std::min(whole.left, left);
        whole.top = first ? top : std::min(whole.top, top);
        right = first ? left + mask.width : std::max(right, left + mask.width);
        bottom = first ? top + mask.height : std::max(bottom, top + mask.height);
        whole.width = right - whole.left;
    });
    whole.height = bottom - whole.top;
    // Nothing to draw, or more than 2^28 pixels, gives an empty mask.
    if (whole.width <= 0 || int64_t(whole.width) * whole.height > (int64_t(1) << 28)) return {};
    whole.coverage.resize(size_t(whole.width) * whole.height);
    // Masks rendered anew in this pass come out the same, so they fit the bounds of the first.
    forEachGlyph([&](int left, int top, const TextMask& mask) {
        for (int row = 0; row < mask.height; ++row) {
            const uint8_t* from = &mask.coverage[size_t(row) * mask.width];
            uint8_t* to = &whole.coverage[size_t(top - whole.top + row) * whole.width + (left - whole.left)];
            // The larger value is kept where glyphs overlap; a sum could exceed 255 and wrap.
            for (int column = 0; column < mask.width; ++column) to[column] = std::max(to[column], from[column]);
        }
    });
    return whole;
}
