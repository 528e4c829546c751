// FriBidi tells the direction of each part of a text, HarfBuzz chooses and places the glyphs of a part.
#include "platform/window/text/shaping.h"

#include <fribidi/fribidi.h>
#include <harfbuzz/hb-ft.h>

#include <algorithm>
#include <functional>
#include <map>
#include <memory>
#include <numeric>
#include <span>

#include "platform/window/text/font_files.h"

namespace {

// Characters in one direction and script, from one face
struct Part {
    // Positions of characters in the decoded text, not of bytes; `end` is one past the last.
    size_t start, end;
    FriBidiLevel level;  // odd: from right to left
    uint16_t face;
    // HB_SCRIPT_COMMON as long as the part has only characters without a script of their own, such
    // as digits and spaces
    hb_script_t script;
};

// Returns one HarfBuzz font per face, set to the given size. All sizes share it, so the result is
// good only until the next call for the same face.
hb_font_t* fontFor(FontFace* face, int32_t size) {
    static auto& fonts = *new std::map<FontFace*, hb_font_t*>;
    hb_font_t*& font = fonts[face];
    const FT_Face sized = atSize(face, size);
    if (!font) {
        font = hb_ft_font_create_referenced(sized);
        hb_ft_font_set_load_flags(font, FT_LOAD_NO_HINTING);  // widths are those of letters that are not shaped
    }
    // The FreeType face may have had another size since the last call. Without this, HarfBuzz
    // would go on measuring with the scale it read before.
    hb_ft_font_changed(font);
    return font;
}

// One level for each character, even from left to right and odd from right to left. Three Latin
// letters, a space and three Hebrew ones give 0 0 0 0 1 1 1.
std::vector<FriBidiLevel> levelsOf(std::u32string_view text) {
    const auto length = static_cast<FriBidiStrIndex>(text.size());
    const std::vector<FriBidiChar> characters(text.begin(), text.end());
    std::vector<FriBidiCharType> types(text.size());
    std::vector<FriBidiBracketType> brackets(text.size());
    std::vector<FriBidiLevel> levels(text.size());
    fribidi_get_bidi_types(characters.data(), length, types.data());
    fribidi_get_bracket_types(characters.data(), length, types.data(), brackets.data());
    FriBidiParType base = FRIBIDI_PAR_ON;  // the direction of the first letter
    // Zero means failure. The text is then treated as running from left to right throughout.
    if (fribidi_get_par_embedding_levels_ex(types.data(), brackets.data(), length, &base, levels.data()) == 0)
        std::ranges::fill(levels, FriBidiLevel(0));
    return levels;
}

// Format characters such as joiners count as marks here, so that they stay with the letter before
// them.
bool isMark(char32_t character) {
    const auto category = hb_unicode_general_category(hb_unicode_funcs_get_default(), character);
    return category == HB_UNICODE_GENERAL_CATEGORY_NON_SPACING_MARK ||
           category == HB_UNICODE_GENERAL_CATEGORY_ENCLOSING_MARK ||
           category == HB_UNICODE_GENERAL_CATEGORY_SPACING_MARK || category == HB_UNICODE_GENERAL_CATEGORY_FORMAT;
}

// A mark can only be placed on a letter of the same face, so a letter and its marks share the first face that has all.
std::vector<uint16_t> facesOf(DeviceFont* font, std::u32string_view text) {
    std::vector<uint16_t> faces;
    while (faces.size() < text.size()) {
        // The search starts behind the first character, so each round takes at least one, even if
        // the text begins with a mark.
        const auto start = text.begin() + faces.size(), end = std::find_if_not(start + 1, text.end(), isMark);
        const auto hasAll = [&](uint16_t face) {
            return std::all_of(start, end, [&](char32_t c) { return isInvisible(c) || hasGlyph(font, face, c); });
        };
        std::vector<uint16_t> own;
        std::transform(start, end, std::back_inserter(own), [&](char32_t c) { return faceWith(font, c); });
        // Candidates are the faces that the characters would get by themselves. If the letter is
        // in face 0 and its mark only in face 2, both get 2, provided that it has the letter too.
        // If no candidate has all, each character keeps its own face and the group falls into
        // several parts.
        const auto shared = std::ranges::find_if(own, hasAll);
        if (shared != own.end()) std::ranges::fill(own, *shared);
        faces.insert(faces.end(), own.begin(), own.end());
    }
    return faces;
}

// From the highest level down, each sequence at that level or above is turned around.
void putInDrawingOrder(auto& parts, auto levelOf) {
    // The largest element of an empty range is undefined, hence the test. std::invoke accepts a
    // member pointer as well as a function.
    const FriBidiLevel highest = parts.empty() ? 0 : std::invoke(levelOf, std::ranges::max(parts, {}, levelOf));
    // For parts A, B, C with levels 0, 1, 2, level 2 turns C alone and level 1 turns B C into C B,
    // so A C B is drawn. Level 0 is never turned.
    for (FriBidiLevel level = highest; level > 0; --level)
        for (auto at = parts.begin(); at != parts.end();) {
            const auto isInside = [&](const auto& part) { return std::invoke(levelOf, part) >= level; };
            at = std::find_if(at, parts.end(), isInside);
            const auto end = std::find_if_not(at, parts.end(), isInside);
            std::reverse(at, end);
            at = end;
        }
}

std::vector<Part> partsOf(DeviceFont* font, std::u32string_view text) {
    const std::vector<FriBidiLevel> levels = levelsOf(text);
    const std::vector<uint16_t> faces = facesOf(font, text);
    std::vector<Part> parts;
    for (size_t i = 0; i < text.size(); ++i) {
        const hb_script_t script = hb_unicode_script(hb_unicode_funcs_get_default(), text[i]);
        const bool hasScript = script != HB_SCRIPT_COMMON && script != HB_SCRIPT_INHERITED;
        Part* last = parts.empty() ? nullptr : &parts.back();
        // A part grows while level and face stay the same and the script does not conflict. In
        // "(abc, где" the bracket starts a common part that turns Latin at "a"; the comma and
        // space join it, and "г" opens a Cyrillic one.
        if (last && last->level == levels[i] && last->face == faces[i] &&
            (!hasScript || last->script == script || last->script == HB_SCRIPT_COMMON)) {
            last->end = i + 1;
            if (hasScript) last->script = script;
        } else {
            parts.push_back({i, i + 1, levels[i], faces[i], hasScript ? script : HB_SCRIPT_COMMON});
        }
    }
    // Only now, because the loop above joins characters that are neighbours in the text, not on
    // the line.
    putInDrawingOrder(parts, &Part::level);
    return parts;
}

// Length in UTF-8. shapeText adds these up to find characters in the run's text.
int bytesOf(char32_t c) { return c < 0x80 ? 1 : c < 0x800 ? 2 : c < 0x10000 ? 3 : 4; }

struct CharacterRange {
    char32_t first, last;
};
bool isWithin(std::span<const CharacterRange> ranges, char32_t c) {
    return std::ranges::any_of(ranges, [c](const auto& range) { return c >= range.first && c <= range.last; });
}

// Marks with a lower number stand nearer to their letter. Letters have 0.
int orderOfMark(char32_t c) { return hb_unicode_combining_class(hb_unicode_funcs_get_default(), c); }

// A letter and its marks, also those that are a part of it already: another one may belong between them.
std::u32string takenApart(std::u32string_view letterAndMarks) {
    std::u32string parts(letterAndMarks);
    // A lone character that needs no shaping has no marks to sort, so it stays whole.
    if (parts.size() == 1 && !needsShaping(parts[0])) return parts;
    // The position stays after a split, so the first half is taken apart again: U+1EA4 becomes Â
    // and an acute, then A, a circumflex and an acute. A second half of 0 means that the character
    // was only another code for the first.
    for (size_t i = 0; i < parts.size();) {
        hb_codepoint_t first, second;
        if (hb_unicode_decompose(hb_unicode_funcs_get_default(), parts[i], &first, &second)) {
            parts[i] = first;
            if (second != 0) parts.insert(i + 1, 1, second);
        } else {
            ++i;
        }
    }
    // Stable, because marks with the same number stack in the order in which they were written.
    std::ranges::stable_sort(parts, {}, orderOfMark);
    return parts;
}

struct BufferRelease {
    void operator()(hb_buffer_t* buffer) const { hb_buffer_destroy(buffer); }
};

}  // namespace

bool needsShaping(char32_t c) {
    constexpr CharacterRange ranges[] = {
        {0x300, 0x36F},   {0x483, 0x489},   {0x590, 0x109F},  // marks; Hebrew up to Myanmar
        {0x1100, 0x11FF}, {0x1780, 0x18AF}, {0x1AB0, 0x1AFF}, {0x1DC0, 0x1DFF}, {0x200C, 0x200F}, {0x202A, 0x202E},
        {0x2066, 0x2069}, {0x20D0, 0x20FF}, {0x3099, 0x309A}, {0xFB1D, 0xFDFF}, {0xFE20, 0xFE2F}, {0xFE70, 0xFEFC}};
    return isWithin(ranges, c);
}

bool isInvisible(char32_t c) {
    constexpr CharacterRange ranges[] = {
        {0xAD, 0xAD},     {0x34F, 0x34F},   {0x61C, 0x61C},     {0x115F, 0x1160},   {0x17B4, 0x17B5},  {0x180B, 0x180F},
        {0x200B, 0x200F}, {0x202A, 0x202E}, {0x2060, 0x206F},   {0x3164, 0x3164},   {0xFE00, 0xFE0F},  {0xFEFF, 0xFEFF},
        {0xFFA0, 0xFFA0}, {0xFFF0, 0xFFF8}, {0x1BCA0, 0x1BCA3}, {0x1D173, 0x1D17A}, {0xE0000, 0xE0FFF}};
    // The first comparison spares ordinary letters the search. It needs the lowest range to stay
    // in front.
    return c >= ranges[0].first && isWithin(ranges, c);
}

// A decomposition without a second half marks such a character: U+212B gives U+00C5. For é the
// second half is an accent, so é itself is returned.
char32_t sameLetter(char32_t c) {
    hb_codepoint_t letter, accent;
    return hb_unicode_decompose(hb_unicode_funcs_get_default(), c, &letter, &accent) && accent == 0 ? letter : c;
}

// Takes each letter with its marks apart, sorts the marks, and joins them to the letter one by one
// as far as Unicode has a character for the result.
std::u32string withComposedLetters(std::u32string_view text) {
    std::u32string composed;
    size_t letter = 0;  // the last one that is not a mark
    for (size_t start = 0, end = 0; start < text.size(); start = end) {
        // Marks with the number 0 end the group as letters do, since they must not be sorted past
        // anything.
        for (end = start + 1; end < text.size() && orderOfMark(text[end]) != 0;) ++end;
        for (const char32_t part : takenApart(text.substr(start, end - start))) {
            // A part can join the letter only if nothing stands between, or if the last mark left
            // standing has a lower number. From "a", a circumflex and a dot below, sorting puts
            // the dot first: U+1EA1, then U+1EAD. At the very start both conditions are false, so
            // the empty string is not read.
            const bool isNext = composed.size() == letter + 1 ||
                                (composed.size() > letter && orderOfMark(composed.back()) < orderOfMark(part));
            hb_codepoint_t both;
            if (isNext && hb_unicode_compose(hb_unicode_funcs_get_default(), composed[letter], part, &both)) {
                composed[letter] = both;
                continue;
            }
            composed += part;
            // Letters can join as well, such as the Korean U+1100 and U+1161 to U+AC00. If they
            // don't, the new one receives the marks that follow.
            if (orderOfMark(part) == 0) letter = composed.size() - 1;
        }
    }
    return composed;
}

// Appends behind whatever the run already holds, starting at its advance. The run's text must be
// the UTF-8 form of the same characters, as the clusters point into it.
void shapeText(GlyphRun& run, std::u32string_view text) {
    // One entry more than characters, so that the end of the last one can be looked up too: "aé"
    // gives 0, 1, 3.
    std::vector<int> bytes(text.size() + 1);  // where each character starts in the run's text
    std::transform_inclusive_scan(text.begin(), text.end(), bytes.begin() + 1, std::plus(), bytesOf);

    const std::unique_ptr<hb_buffer_t, BufferRelease> buffer(hb_buffer_create());
    // The parts come in drawing order, so the advance can simply grow from left to right.
    for (const Part& part : partsOf(run.font, text)) {
        const bool isReversed = part.level % 2 != 0;
        if (part.face >= run.font->faces.size()) {  // no font has these
            for (size_t i = part.start; i < part.end; ++i) {
                // From right to left the last character comes first: a part from 4 to 7 yields 6,
                // 5, 4.
                const size_t at = isReversed ? part.end - 1 - (i - part.start) : i;
                run.glyphs.push_back({part.face, 0, run.advance, 0});
                run.clusters.push_back({bytes[at], bytes[at + 1] - bytes[at], 1});
                run.advance += missingLetterWidth(run.font->size);
            }
            continue;
        }
        // Removes the glyphs of the part before, together with its direction and script, which are
        // set anew below.
        hb_buffer_clear_contents(buffer.get());
        // The whole text is given, because letters also join across the parts.
        hb_buffer_add_utf32(buffer.get(), reinterpret_cast<const uint32_t*>(text.data()), int(text.size()),
                            unsigned(part.start), int(part.end - part.start));
        hb_buffer_set_direction(buffer.get(), isReversed ? HB_DIRECTION_RTL : HB_DIRECTION_LTR);
        if (part.script != HB_SCRIPT_COMMON) hb_buffer_set_script(buffer.get(), part.script);
        // Fills in only what is still unset: the language, and the script of a part that has only
        // common characters. The direction found by FriBidi stays.
        hb_buffer_guess_segment_properties(buffer.get());
        hb_shape(fontFor(run.font->faces[part.face], run.font->size), buffer.get(), nullptr, 0);

        unsigned count = 0;
        const hb_glyph_info_t* glyphs = hb_buffer_get_glyph_infos(buffer.get(), &count);
        const hb_glyph_position_t* places = hb_buffer_get_glyph_positions(buffer.get(), nullptr);
        // Glyphs of a part from right to left come with falling cluster values, so the end of a
        // cluster can't be read from the next glyph.
        std::vector<unsigned> starts(count);  // of the clusters, in the order of the text
        std::transform(glyphs, glyphs + count, starts.begin(), [](const hb_glyph_info_t& one) { return one.cluster; });
        std::ranges::sort(starts);
        for (unsigned i = 0; i < count; ++i) {
            // After shaping, `codepoint` holds the glyph's index in the face. HarfBuzz measures y
            // upwards, the run downwards.
            run.glyphs.push_back(
                {part.face, glyphs[i].codepoint, run.advance + places[i].x_offset, -places[i].y_offset});
            run.advance += places[i].x_advance;
            // Several glyphs for the same characters, such as a letter and its mark, count as one
            // cluster.
            if (i > 0 && glyphs[i].cluster == glyphs[i - 1].cluster) {
                ++run.clusters.back().glyphs;
                continue;
            }
            // The cluster ends where the next one in the text starts.
            const auto next = std::ranges::upper_bound(starts, glyphs[i].cluster);
            // In a part from 3 to 7 with clusters at 3 and 5, the first covers characters 3 and 4,
            // the second 5 and 6. So a ligature keeps all its characters.
            const size_t end = next == starts.end() ? part.end : *next;
            const int start = bytes[glyphs[i].cluster];
            run.clusters.push_back({start, bytes[end] - start, 1});
        }
    }
}

// Splits by level alone; faces and scripts play no role here.
std::vector<DirectedPart> directedParts(std::u32string_view line) {
    const std::vector<FriBidiLevel> levels = levelsOf(line);
    std::vector<DirectedPart> parts;
    for (size_t start = 0, end = 0; start < line.size(); start = end) {
        while (end < line.size() && levels[end] == levels[start]) ++end;
        parts.push_back({start, end, levels[start] % 2 != 0});
    }
    // The level is looked up by the part's start, which moves along with the part when the order
    // changes.
    putInDrawingOrder(parts, [&](const DirectedPart& part) { return levels[part.start]; });
    return parts;
}

std::string inVisualOrder(std::string_view utf8) {
    const std::u32string text = withComposedLetters(decodeUtf8(utf8));
    // Nothing here changes form or place, so composing was enough.
    if (std::ranges::none_of(text, [](char32_t c) { return needsShaping(c) || isInvisible(c); }))
        return encodeUtf8(text);
    const std::vector<FriBidiChar> characters(text.begin(), text.end());
    // FriBidi ends its result with a zero, which needs one more place and is removed again below.
    std::vector<FriBidiChar> visual(text.size() + 1);
    FriBidiParType base = FRIBIDI_PAR_ON;
    // On failure the text stays composed but in reading order.
    if (!fribidi_log2vis(characters.data(), FriBidiStrIndex(text.size()), &base, visual.data(), nullptr, nullptr,
                         nullptr))
        return encodeUtf8(text);
    visual.pop_back();
    std::erase_if(visual, isInvisible);  // among them those in place of letters that joined another
    return encodeUtf8(std::u32string(visual.begin(), visual.end()));
}
