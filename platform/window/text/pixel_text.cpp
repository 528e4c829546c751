// Text on pixels: a run becomes one mask, so that every pixel is touched once even where glyphs meet.
#include "platform/window/drawing/draw_target.h"
#include "platform/window/text/glyphs.h"

void PixelTarget::text(const GlyphRun& run, int x, int y, const Paint& paint) {
    const TextMask mask = runMask(run, paint.mode == DRAW_XOR ? Shades::blackAndWhite : Shades::all);
    if (!mask.coverage.empty())
        coverage({y + mask.top, x + mask.left, y + mask.top + mask.height, x + mask.left + mask.width},
                 mask.coverage.data(), paint);
}
