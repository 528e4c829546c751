// Text on pages: the glyphs that the screen would show, together with the characters that they represent.
#include <cairo-ft.h>

#include <cmath>
#include <map>
#include <numbers>
#include <sstream>

#include "platform/window/drawing/page_target.h"
#include "platform/window/text/font_files.h"
#include "platform/window/text/glyphs.h"

namespace {

// Draws a laid-out run on a cairo page so that its characters survive as text. PageTarget::text
// first queues the run unless the target is direct. A direct target walks clusters and glyphs in
// step, cuts the run wherever the face changes, and hands each piece to cairo with its characters
// and clusters. A piece whose face number is out of range is drawn as frames instead. SVG pages
// also get one transparent text element for the whole run, gathered in svgText_.
constexpr double unitsPerPixel = 64;
constexpr double lean = 0.2126;  // of a face that has no italics, as on the screen

// Cairo opens the file again, because it would change the size of a face that it shared with us.
cairo_font_face_t* cairoFace(const FontFace* face) {
    // The map is never destroyed, so its cairo faces stay valid until the process ends. They are
    // keyed by the address of the FontFace, which therefore has to stay in place.
    static auto& faces = *new std::map<const FontFace*, cairo_font_face_t*>;
    cairo_font_face_t*& known = faces[face];
    if (known) return known;
    FcInit();
    FcPattern* pattern = FcPatternCreate();
    FcPatternAddString(pattern, FC_FILE, reinterpret_cast<const FcChar8*>(face->path.c_str()));
    FcPatternAddInteger(pattern, FC_INDEX, int(face->face->face_index));
    FcPatternAddBool(pattern, FC_EMBOLDEN, face->embolden);
    FcPatternAddBool(pattern, FC_HINTING, FcFalse);
    known = cairo_ft_font_face_create_for_pattern(pattern);
    // Cairo keeps what it needs of the pattern, so our reference can go at once.
    FcPatternDestroy(pattern);
    return known;
}

// Sets a font matrix that first shapes the letter and then turns it: cairo_matrix_multiply applies
// its second argument first. The angle is negated because degrees count counterclockwise while y
// points down.
void useFace(cairo_t* cairo, const FontFace* face, const GlyphRun& run) {
    const double size = run.font->size / unitsPerPixel;
    cairo_matrix_t matrix;
    cairo_matrix_init_rotate(&matrix, -run.degrees * std::numbers::pi / 180);
    // Letters reach up to negative y, so the negative shear moves their tops to the right. At 12
    // pixels a point one em above the baseline moves by about 2.55 pixels. The stretch enters the
    // vertical scale alone and leaves widths as they were laid out.
    const cairo_matrix_t shape = {size, 0, face->slant ? -lean * size : 0, size * run.font->stretch, 0, 0};
    cairo_matrix_multiply(&matrix, &shape, &matrix);
    cairo_set_font_face(cairo, cairoFace(face));
    cairo_set_font_matrix(cairo, &matrix);
}

// The frames that the screen shows for characters that no font has
void drawFrames(cairo_t* cairo, const std::vector<cairo_glyph_t>& places, const GlyphRun& run) {
    const LetterFrame frame(run.font->size);
    const double left = frame.left / unitsPerPixel, width = frame.right / unitsPerPixel - left,
                 height = frame.top / unitsPerPixel, thickness = frame.thickness / unitsPerPixel;
    cairo_save(cairo);
    // Both rectangles of a frame run in the same direction, so only the even-odd rule leaves the
    // inner one empty.
    cairo_set_fill_rule(cairo, CAIRO_FILL_RULE_EVEN_ODD);
    for (const cairo_glyph_t& place : places) {
        cairo_save(cairo);
        cairo_translate(cairo, place.x, place.y);
        cairo_rotate(cairo, -run.degrees * std::numbers::pi / 180);
        cairo_rectangle(cairo, left, -height, width, height);
        cairo_rectangle(cairo, left + thickness, thickness - height, width - 2 * thickness, height - 2 * thickness);
        // This undoes the shift and turn for the next frame but keeps the path, which cairo does
        // not save with the state. One fill then paints all frames.
        cairo_restore(cairo);
    }
    cairo_fill(cairo);
    cairo_restore(cairo);
}

// Without clusters each glyph stands for one character, whose length follows from its first UTF-8
// byte: "aé" gives {0, 1, 1} and {1, 2, 1}. This relies on valid text with as many characters as
// glyphs.
std::vector<GlyphCluster> clustersOf(const GlyphRun& run) {
    if (!run.clusters.empty()) return run.clusters;
    std::vector<GlyphCluster> letters;
    int start = 0;
    for (size_t i = 0; i < run.glyphs.size(); ++i) {
        const unsigned char first = run.text[start];
        const int bytes = first < 0x80 ? 1 : first < 0xe0 ? 2 : first < 0xf0 ? 3 : 4;
        letters.push_back({start, bytes, 1});
        start += bytes;
    }
    return letters;
}

// For element content only, since quotes stay as they are. Control characters become spaces; bytes
// from 0x80 on pass unchanged, which needs the unsigned type.
std::string escapedForXml(std::string_view text) {
    std::string escaped;
    for (unsigned char c : text)
        if (c == '<' || c == '>' || c == '&')
            escaped += "&#" + std::to_string(c) + ";";
        else
            escaped += c < ' ' ? ' ' : char(c);
    // XML allows neither of these two characters. They and their replacement take three bytes each
    // in UTF-8, hence the fixed length.
    for (const char* forbidden : {"\uFFFE", "\uFFFF"})
        for (size_t at = 0; (at = escaped.find(forbidden, at)) != std::string::npos;) escaped.replace(at, 3, "\uFFFD");
    return escaped;
}

}  // namespace

void PageTarget::text(const GlyphRun& run, int x, int y, const Paint& paint) {
    // The closure holds copies of the run and the paint, so the caller's may be gone when it is
    // called. The font is still shared by pointer.
    if (!isDirect_) return queue_.addText({[=](PageTarget& target) { target.text(run, x, y, paint); }});
    svgPaths_.endGroup();
    usePaint(paint);
    const std::vector<GlyphCluster> all = clustersOf(run);
    const PlacedGlyph* glyph = run.glyphs.data();
    for (auto next = all.begin(); next != all.end();) {
        const uint16_t face = glyph->face;
        std::string characters;
        std::vector<cairo_glyph_t> glyphs;
        std::vector<cairo_text_cluster_t> clusters;
        // The end is tested first, because by then `glyph` points past the last one. Looking at a
        // cluster's first glyph is enough: shapeText never lets a cluster cross faces.
        for (; next != all.end() && glyph->face == face; ++next) {
            characters.append(run.text, next->start, next->bytes);
            clusters.push_back({next->bytes, next->glyphs});
            for (int i = 0; i < next->glyphs; ++i, ++glyph)
                glyphs.push_back({glyph->index, x + glyph->dx / unitsPerPixel, y + glyph->dy / unitsPerPixel});
        }
        if (face >= run.font->faces.size()) {
            drawFrames(cairo_, glyphs, run);
        } else {
            useFace(cairo_, run.font->faces[face], run);
            // The characters were collected in the order of the glyphs, also for text from right
            // to left, so no flag for backward clusters is needed. Cairo demands that the clusters
            // cover all bytes and glyphs exactly.
            cairo_show_text_glyphs(cairo_, characters.data(), int(characters.size()), glyphs.data(), int(glyphs.size()),
                                   clusters.data(), int(clusters.size()), {});
        }
    }
    if (isSvg_ && !run.glyphs.empty()) addSvgText(run, x, y);
}

// Without a colour, Inkscape takes the text for a visible one when it exports labels to LaTeX.
void PageTarget::addSvgText(const GlyphRun& run, int x, int y) {
    double left = x, top = y, size = run.font->size / unitsPerPixel, length = run.advance / unitsPerPixel;
    cairo_user_to_device(cairo_, &left, &top);
    // Size and length travel as the two components of one vector. That holds while the page's
    // matrix scales both axes alike and does not turn.
    cairo_user_to_device_distance(cairo_, &size, &length);
    std::ostringstream element;
    // Keeps the decimal point a point, whatever the global locale is.
    element.imbue(std::locale::classic());
    element << "<text transform=\"translate(" << left << ' ' << top << ") rotate(" << -run.degrees << ")\" font-size=\""
            << size << "\" textLength=\"" << length << "\" fill=\"#000\" fill-opacity=\"0\">" << escapedForXml(run.text)
            << "</text>\n";
    svgText_ += element.str();
}
