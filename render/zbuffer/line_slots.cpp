// The line slots that draw without light. Each chooses the source of its colours; line_rasterizer.h draws.
#include <cmath>

#include "include/internal/render_services.h"
#include "render/zbuffer/buffer_slots.h"
#include "render/zbuffer/line_paints.h"
#include "render/zbuffer/page_dashes.h"
#include "render/zbuffer/wide_lines.h"

// Bit i is the pixel at position i of the period, lowest bit first. 0x3ff0 with period 14 skips
// four pixels and draws ten; 0x8421 with 20 draws one in five; 0x43ff with 19 draws ten, skips
// four, draws one, skips four.
const LineStylePattern lineStylePatterns[5] = {
    {0xffffffff, 32}, {0x3ff0, 14}, {0x8421, 20}, {0x43ff, 19}, {0, 32},
};

namespace qv::zbuffer {
namespace {

void drawLineFlat(RenderBuffer* buffer, const TriVertex* a, const TriVertex* b, RgbPointer color, LineWidth width) {
    // Each pass comes back through the slot with width 1, so it falls through to the walk below
    // instead of splitting again.
    if (width > 1)
        return drawPasses(*a, *b, width, [&](auto* a, auto* b) { buffer->drawLineFlat(buffer, a, b, color, 1); });
    LineWalk walk;
    if (!prepareWalk(*buffer, *a, *b, walk)) return;
    drawWalk(*buffer, walk, PackedColor{packPixelRGB(color, buffer->pixelInfo)}, Solid{});
}

void drawLineInterp(RenderBuffer* buffer, const TriVertex* a, const TriVertex* b, const TriColorSet* colors,
                    LineWidth width) {
    if (width > 1)
        return drawPasses(*a, *b, width, [&](auto* a, auto* b) { buffer->drawLineInterp(buffer, a, b, colors, 1); });
    LineWalk walk;
    if (!prepareLine(*buffer, *a, *b, walk)) return;
    // The colours are those of the caller's ends, whatever was clipped. Going from 0.2 to 1.0 over
    // 8 steps, a channel gains 0.1 a pixel; on a reversed walk it starts at 1.0 and loses 0.1.
    const BlendedColor surface{walk.gradient(joined(vertexColor(*colors, 0)), joined(vertexColor(*colors, 1)))};
    drawWalk(*buffer, walk, Paint{surface, Unlit{}, buffer->pixelInfo}, Solid{});
}

void drawLineInterpIndex(RenderBuffer* buffer, const TriVertex* a, const TriVertex* b, ColorIndex atA, ColorIndex atB,
                         LineWidth width) {
    if (width > 1)
        return drawPasses(*a, *b, width,
                          [&](auto* a, auto* b) { buffer->drawLineInterpIndex(buffer, a, b, atA, atB, 1); });
    const ColorRows rows(buffer->colorTable);
    LineWalk walk;
    // An index that is not a number is caught here, before it can choose a row.
    if (rows.empty() || std::isnan(atA) || std::isnan(atB) || !prepareLine(*buffer, *a, *b, walk)) return;
    drawWalk(*buffer, walk, Paint{BlendedRow(walk, rows, atA, atB), Unlit{}, buffer->pixelInfo}, Solid{});
}

void drawLineTexture(RenderBuffer* buffer, const TriVertex* a, const TriVertex* b, const LineTexCoords* coords,
                     const TriTexture* texture, LineWidth width) {
    if (width > 1)
        return drawPasses(*a, *b, width,
                          [&](auto* a, auto* b) { buffer->drawLineTexture(buffer, a, b, coords, texture, 1); });
    // One bad coordinate would spread to the texels of the whole line through interpolation, so
    // the line is dropped.
    for (const TexCoord& end : coords->vertex)
        if (std::isnan(end.u) || std::isnan(end.v)) return;
    const Texels texels(*texture);
    LineWalk walk;
    if (texels.empty() || !prepareLine(*buffer, *a, *b, walk)) return;
    drawWalk(*buffer, walk, Paint{BlendedTexel(walk, texels, *coords), Unlit{}, buffer->pixelInfo}, Solid{});
}

void drawLineStyled(RenderBuffer* buffer, const TriVertex* a, const TriVertex* b, const LineStylePattern* pattern,
                    RgbPointer color, RgbPointer unused, LineWidth width) {
    if (!isDrawn(*pattern)) return;
    if (width > 1)
        return drawPasses(*a, *b, width,
                          [&](auto* a, auto* b) { buffer->drawLineStyled(buffer, a, b, pattern, color, unused, 1); });
    // This must come before DashedLine, whose constructor derives the shared phase from both ends;
    // an infinite end would spoil the dashes of later segments too.
    if (!isFinite(*a) || !isFinite(*b)) return;
    const DashedLine dashes(dashesFor(*buffer, *pattern), *a, *b);
    LineWalk walk;
    if (!prepareLine(*buffer, *a, *b, walk)) return;
    drawWalk(*buffer, walk, PackedColor{packPixelRGB(color, buffer->pixelInfo)}, dashes.along(walk));
}

}  // namespace

void installLineSlots(RenderBuffer& buffer) {
    // The phase is one global, so a reset through one buffer restarts the pattern for the others
    // as well.
    buffer.resetLineStyle = [](RenderBuffer*) { lineStylePhase = 0; };
    buffer.drawLineFlat = drawLineFlat;
    buffer.drawLineInterp = drawLineInterp;
    buffer.drawLineInterpIndex = drawLineInterpIndex;
    buffer.drawLineTexture = drawLineTexture;
    buffer.drawLineStyled = drawLineStyled;
}

}  // namespace qv::zbuffer
