// Passes a text's string to the layout functions for its Interpreter, and caches the DVI that full TeX needs.
#include <cstring>

#include "include/internal/figure_services.h"
#include "include/internal/plot_services.h"
#include "plot_objects/text/text_object.h"

namespace {

// One special character in any line is enough: "x^2" counts as markup, "10 m/s" does not. With
// another interpreter the characters are ordinary text and the answer is false.
bool hasMarkup(const TextData& text) {
    if (text.interpreter != INTERPRETER_TEX) return false;
    for (int i = 0; i < text.string.getCount(); ++i)
        if (std::strpbrk(text.string.getStringAt(i), "{}\\^_")) return true;
    return false;
}

// The arguments that both families of layout functions take.
struct Layout {
    // Requires a text that still has its data. Collecting the arguments can be costly, since
    // get_text_dvi may have to run TeX to renew a stale cache.
    explicit Layout(GObject_tag* text)
        : data(*textDataOf(text)),
          window(gf_window(get_parent_figure(text))),
          font(data.font.get()),
          horizontal(static_cast<TextHorzAlign>(data.horizontalAlignment)),
          vertical(static_cast<TextVertAlign>(data.verticalAlignment)),
          rotation(data.rotation),
          dvi(get_text_dvi(text)) {}

    bool isFullTex() const { return data.interpreter == INTERPRETER_LATEX; }
    const void* source() const { return dqElements(dvi); }
    int length() const { return dqRows(dvi); }

    // Not const, because the layout functions receive a pointer to its warned flag. The alignments
    // and the rotation below are copies, which a caller may change without touching the text.
    TextData& data;
    WinRec* window;
    dqFont* font;
    TextHorzAlign horizontal;
    TextVertAlign vertical;
    double rotation;
    // Borrowed from the text's cache and null unless the interpreter is LaTeX. A Layout must not
    // be kept across a change that resets the cache.
    dqArray_tag* dvi;
};

zkrect extentOf(const Layout& l) {
    zkrect extent;
    if (l.isFullTex())
        FullTex_GetTextExtent(l.source(), l.length(), l.window, l.font, l.horizontal, l.vertical, &l.data.warned,
                              l.rotation, &extent);
    else
        GetLatexTextExtent(l.window, &l.data.string, hasMarkup(l.data), l.font, l.horizontal, l.vertical,
                           &l.data.warned, l.rotation, &extent);
    return extent;
}

// The caller takes over the returned array, which may be null. The cell array of lines is
// temporary and is released on return.
dqArray_tag* build_text_dvi(const TextData& text) {
    const std::unique_ptr<dqArray_tag, qv::Releaser<dqReleaseArray>> lines(text.string.toCellArray());
    dqArray_tag* dvi = FullTex_GetDVI(lines.get(), true);
    if (dvi) dqSetArrayScope(dvi, 0);
    return dvi;
}

}  // namespace

void LatexGetTextExtent(GObject_tag* text, zkrect* extent) { *extent = extentOf(Layout(text)); }

// Measures the text as if it were top-aligned and unrotated. Whatever rises above the anchor has a
// negative y, so a top of -3 gives an overhang of 3.
int get_text_overhang(GObject_tag* text) {
    Layout level(text);
    level.vertical = V_TOP;
    level.rotation = 0;
    return -extentOf(level).top;
}

// Fills xs and ys with offsets from the anchor, not positions in the window; text_transform adds
// the anchor. The margin is in pixels.
void LatexGetTextRotatedBoundingRectangle(GObject_tag* text, double xs[4], double ys[4], int margin) {
    const Layout l(text);
    if (l.isFullTex())
        return FullTex_GetTextRotatedBoundingRectangle(l.source(), l.length(), l.window, l.font, l.horizontal,
                                                       l.vertical, &l.data.warned, l.rotation, margin, xs, ys);
    GetLatexTextRotatedBoundingRectangle(l.window, &l.data.string, hasMarkup(l.data), l.font, l.horizontal, l.vertical,
                                         &l.data.warned, l.rotation, margin, xs, ys);
}

// The pieces come back as a list through out, and the caller must release them with
// destroyStringPackage, as LaidOutText does.
int PrepareLatexStringForDrawing(GObject_tag* text, Real_point3 anchor, StringPackage_tag** out) {
    const Layout l(text);
    if (l.isFullTex())
        return FullTex_CreateStringPackageForDrawing(l.source(), l.length(), l.window, l.font, l.horizontal, l.vertical,
                                                     &l.data.warned, l.rotation, anchor, out);
    return CreateLatexStringPackageForDrawing(&l.data.string, hasMarkup(l.data), l.window, l.font, l.horizontal,
                                              l.vertical, &l.data.warned, l.rotation, anchor, out);
}

dqArray_tag* get_text_dvi(GObject_tag* text) {
    TextData* data = textDataOf(text);
    if (!data || data->interpreter != INTERPRETER_LATEX) return nullptr;
    if (data->dviIsStale) {
        data->dvi.reset(build_text_dvi(*data));
        // Cleared even if the build returned null, so a string that fails is not sent through TeX
        // again until something marks the cache as stale.
        data->dviIsStale = false;
    }
    return data->dvi.get();
}

void set_text_dvimode(GObject_tag* text, int mode) {
    TextData& data = *textDataOf(text);
    // Going to auto drops the DVI and has the next get_text_dvi build one. Without the flag that
    // call would return the empty cache. Any other mode keeps the DVI that is there.
    if (mode == MODE_AUTO) {
        data.dvi.reset();
        data.dviIsStale = true;
    }
    data.dviMode = mode;
    text_request_redraw(text);
}
