/*
 * Passes drawing on to the page once the target is open, and drops it before. invert() stores a
 * background and whether it is dark; onPaper() reads both to choose the colour for paper. Fills,
 * lines, rings and text go through onPaper(), but an image does so only when a background is set
 * and it covers the page exactly.
 */
#include "platform/printing/hardcopy_target.h"

#include <cstdlib>

namespace hardcopy {
namespace {
constexpr uint32_t black = 0x000000, white = 0xffffff;

// The renderers do not all round a colour in the same way.
bool isNearly(uint32_t a, uint32_t b) {
    // Each channel may be off by one: 0x7f8081 matches 0x808080, but 0x828080 does not.
    const auto agree = [&](int shift) { return std::abs(int(a >> shift & 0xff) - int(b >> shift & 0xff)) <= 1; };
    return agree(0) && agree(8) && agree(16);
}

}  // namespace

void HardcopyTarget::invert(uint32_t background) {
    // Red is not masked, so the top byte must be zero. Pure blue gives 0.114 * 255 = 29 and counts
    // as dark; pure green gives 150 and counts as light.
    const double luminance =
        0.299 * (background >> 16) + 0.587 * (background >> 8 & 0xff) + 0.114 * (background & 0xff);
    background_ = background;
    isDark_ = luminance < 255 / 2.0;
}

uint32_t HardcopyTarget::onPaper(uint32_t rgb) const {
    // Tested before the exchange below: on a background of 0x202020, that colour turns white,
    // white turns black, and a mid grey stays.
    if (background_ && isNearly(rgb, *background_)) return white;
    return isDark_ && (rgb == black || rgb == white) ? rgb ^ white : rgb;
}

void HardcopyTarget::fillRect(const zkrect& rect, const Paint& paint) {
    if (isOpen_) page_.fillRect(rect, onPaper(paint));
}

void HardcopyTarget::fillPolygon(const Spoint2* points, int n, const Paint& paint) {
    if (isOpen_) page_.fillPolygon(points, n, onPaper(paint));
}

void HardcopyTarget::polyline(const Spoint2* points, int n, bool closed, const Stroke& stroke, const Paint& paint) {
    if (isOpen_) page_.polyline(points, n, closed, stroke, onPaper(paint));
}

void HardcopyTarget::ring(Spoint2 centre, int radius, int width, const Paint& paint) {
    if (isOpen_) page_.ring(centre, radius, width, onPaper(paint));
}

void HardcopyTarget::text(const GlyphRun& run, int x, int y, const Paint& paint) {
    if (isOpen_) page_.text(run, x, y, onPaper(paint));
}

void HardcopyTarget::image(const zkrect& at, const uint32_t* pixels, const uint8_t* mask) {
    if (!isOpen_ || at.right <= at.left || at.bottom <= at.top) return;
    // Pixel renderers send the whole window, background included. Anything smaller shows data, and keeps its colours.
    if (!background_ || at != bounds()) return page_.image(at, pixels, mask);
    std::vector<uint32_t> changed(pixels, pixels + size_t(at.right - at.left) * size_t(at.bottom - at.top));
    // The mask clears the unused top byte, which would spoil the exact comparisons in onPaper().
    for (uint32_t& pixel : changed) pixel = onPaper(pixel & white);
    page_.image(at, changed.data(), mask);
}

}  // namespace hardcopy
