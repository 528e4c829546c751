// Slots that take rows of the colour table: they look up the colours and call the partner slot, which takes colours.
#include <algorithm>
#include <cmath>
#include <span>
#include <type_traits>

#include "platform/core/utilities.h"
#include "render/zbuffer/buffer_slots.h"
#include "render/zbuffer/surface_colors.h"

namespace qv::zbuffer {
namespace {

// Both types must match: the partner wants a colour exactly where this slot is given a row.
template <class Wanted, class Given>
constexpr bool isRow = std::is_same_v<Wanted, RgbPointer>&& std::is_same_v<Given, ColorIndex>;

// Converts an argument for the partner slot: a row becomes its colour, anything else is passed unchanged.
template <class Wanted, class Given>
struct Forwarded {
    // The table is ignored here, but the constructor takes it so that draw can build both kinds of
    // argument in the same way.
    Given value;
    Forwarded(const ColorRows&, Given given) : value(given) {}
    operator Wanted() const { return value; }
};
template <class Wanted, class Given>
requires isRow<Wanted, Given>
struct Forwarded<Wanted, Given> {
    // The colour is held by this temporary, which lives until the partner returns. The pointer
    // passed on is valid only during that call.
    Triple rgb;
    Forwarded(const ColorRows& rows, ColorIndex index) : rgb(rows[saturate<int32_t>(index)]) {}
    operator RgbPointer() const { return rgb.data(); }
};

template <auto partner, class PartnerSlot, class Slot>
struct RowsToColors;

// Splits both signatures into parameter lists, which are then paired by position. The two slots
// therefore need the same number of parameters after the buffer, or draw does not compile.
template <auto partner, class... Wanted, class... Given>
struct RowsToColors<partner, RenderSlot<Wanted...>, RenderSlot<Given...>> {
    // Has exactly the signature of the slot it is stored in. The partner is looked up in the
    // buffer at each call, so replacing the partner also changes what this slot draws.
    static void draw(RenderBuffer* buffer, Given... given) {
        // Built anew for each call, so a different table in the buffer takes effect with the next
        // drawing.
        const ColorRows rows(buffer->colorTable);
        if (rows.empty() || !firstRowIsNumber<Wanted...>(given...)) return;
        (buffer->*partner)(buffer, Forwarded<Wanted, Given>(rows, given)...);
    }

private:
    // Styled slots take two rows, but draw only with the first.
    template <class FirstWanted, class... MoreWanted, class First, class... More>
    static bool firstRowIsNumber(First first, More... more) {
        // Each round drops one parameter until the first row is found. There is no case for an
        // empty list, so a slot without any row is rejected at compile time.
        if constexpr (isRow<FirstWanted, First>)
            return !std::isnan(first);
        else
            return firstRowIsNumber<MoreWanted...>(more...);
    }
};

// Only the partner's type is needed here, so the partner itself may be installed later, as long as
// it is set before the first drawing. The reference has to be stripped from the type, or the
// specialisation of RowsToColors would not match.
template <auto partner, class Slot>
void installTwin(Slot& slot) {
    using PartnerSlot = std::remove_cvref_t<decltype(std::declval<RenderBuffer&>().*partner)>;
    slot = RowsToColors<partner, PartnerSlot, Slot>::draw;
}

// ---- Textures of colour-table rows ----

// Grows to the largest texture drawn and is never freed, because it is needed again for every triangle.
double* scratchPlanes(int64_t doubles) {
    // One block serves all buffers, so its contents last only until the next texture is looked up.
    static double* planes = nullptr;
    static int64_t capacity = 0;
    if (doubles > capacity) {
        // Nothing is copied from the old block, since withColors writes the texels it needs after
        // each request.
        auto* larger = static_cast<double*>(utOutOfMemoryCheck(utMalloc(doubles * sizeof(double))));
        utFree(planes);
        planes = larger;
        capacity = doubles;
    }
    return planes;
}

// Looks up the colours of those texels that lie between the coordinates, and calls `draw` with them as a texture.
template <class Draw>
void withColors(const RenderBuffer& buffer, const IndexTexture& texture, std::span<const TexCoord> corners, Draw draw) {
    const ColorRows rows(buffer.colorTable);
    // Widened before multiplying: 65536 runs of 65536 texels would not fit in 32 bits. The run
    // length is also tested on its own, because two negative sizes have a positive product.
    const int64_t texels = static_cast<int64_t>(texture.runCount) * texture.runLength;
    if (rows.empty() || !texture.index || texture.runLength <= 0 || texels <= 0) return;

    TexCoord low = corners[0], high = corners[0];
    for (const TexCoord& corner : corners) {
        // One corner that is NaN or infinite would make the range below meaningless, so nothing is
        // drawn.
        if (!std::isfinite(corner.u) || !std::isfinite(corner.v)) return;
        low = {std::min(low.u, corner.u), std::min(low.v, corner.v)};
        high = {std::max(high.u, corner.u), std::max(high.v, corner.v)};
    }
    // The rasteriser truncates its steps, so its coordinates may lie a little outside the range of the corners.
    constexpr double stray = 16;
    const double run = texture.runLength;
    const auto limited = [&](double texel) { return std::clamp<int64_t>(saturate<int64_t>(texel), 0, texels - 1); };
    // A texel's index is u + v * runLength, so the range goes from the lowest corner to the
    // highest and includes whole runs between them. With 50 runs of 100 texels, u from 20 to 30
    // and v from 20 to 22, it is 4 + 4 * 100 = 404 to 46 + 38 * 100 = 3846.
    const int64_t first = limited(low.u - stray + (low.v - stray) * run);
    const int64_t last = limited(high.u + stray + (high.v + stray) * run);

    // Each plane has room for the whole texture, so a texel keeps its index in all three. Texels
    // that are not looked up hold leftovers of earlier drawings and must not be read.
    double* red = scratchPlanes(3 * texels);
    double* green = red + texels;
    double* blue = green + texels;
    const auto lookUp = [&](int64_t texel) {
        // Limited while still unsigned, because an index such as 0xffffffff would otherwise become
        // the negative row -1.
        const Triple rgb = rows[static_cast<int32_t>(std::min<uint32_t>(texture.index[texel], INT32_MAX))];
        red[texel] = rgb[0];
        green[texel] = rgb[1];
        blue[texel] = rgb[2];
    };
    for (int64_t texel = first; texel <= last; ++texel) lookUp(texel);
    for (int64_t end : {int64_t{0}, texels - 1}) lookUp(end);  // used for coordinates outside the texture

    // The texture and its planes are only borrowed: `draw` must finish with them before it
    // returns.
    const TriTexture colors{red, green, blue, texture.runCount, texture.runLength};
    draw(&colors);
}

void drawTriangleTextureIndex(RenderBuffer* buffer, const TriVertex* a, const TriVertex* b, const TriVertex* c,
                              const TriTexCoords* coords, const IndexTexture* texture) {
    withColors(*buffer, *texture, coords->vertex,
               [&](const TriTexture* colors) { buffer->drawTriangleTexture(buffer, a, b, c, coords, colors); });
}

void drawLitTriangleTextureIndex(RenderBuffer* buffer, const TriVertex* a, const TriVertex* b, const TriVertex* c,
                                 const TriTexCoords* coords, const IndexTexture* texture,
                                 const LitPrimitiveGeometry* geometry, const RenderMaterial* material,
                                 const RenderViewInfo* view, const RenderLightList* lights) {
    withColors(*buffer, *texture, coords->vertex, [&](const TriTexture* colors) {
        buffer->drawLitTriangleTexture(buffer, a, b, c, coords, colors, geometry, material, view, lights);
    });
}

void drawLineTextureIndex(RenderBuffer* buffer, const TriVertex* a, const TriVertex* b, const LineTexCoords* coords,
                          const IndexTexture* texture, LineWidth width) {
    withColors(*buffer, *texture, coords->vertex,
               [&](const TriTexture* colors) { buffer->drawLineTexture(buffer, a, b, coords, colors, width); });
}

}  // namespace

// Overwrites only the slots that take rows or index textures, and can be repeated without further
// effect.
void installColorTableSlots(RenderBuffer& buffer) {
    installTwin<&RenderBuffer::drawLitTriangleFlat>(buffer.drawLitTriangleFlatIndex);
    installTwin<&RenderBuffer::drawTriangleFlat>(buffer.drawTriangleFlatIndex);
    installTwin<&RenderBuffer::drawTriangleStyled>(buffer.drawTriangleStyledIndex);
    installTwin<&RenderBuffer::drawLitLineFlat>(buffer.drawLitLineFlatIndex);
    installTwin<&RenderBuffer::drawLitLineStyled>(buffer.drawLitLineStyledIndex);
    installTwin<&RenderBuffer::drawLineFlat>(buffer.drawLineFlatIndex);
    installTwin<&RenderBuffer::drawLineStyled>(buffer.drawLineStyledIndex);
    installTwin<&RenderBuffer::drawPoint>(buffer.drawPointIndex);
    // Both kinds of point end in drawPoint.
    installTwin<&RenderBuffer::drawPoint>(buffer.drawPointInterpIndex);
    installTwin<&RenderBuffer::drawTextBitmap>(buffer.drawTextBitmapIndex);
    installTwin<&RenderBuffer::fillPolygonMask>(buffer.fillPolygonMaskIndex);
    installTwin<&RenderBuffer::drawCircle>(buffer.drawCircleIndex);
    installTwin<&RenderBuffer::fillRing>(buffer.fillRingIndex);

    // Forwarded converts only single rows, so slots with a texture of rows have functions of their
    // own.
    buffer.drawTriangleTextureIndex = drawTriangleTextureIndex;
    buffer.drawLitTriangleTextureIndex = drawLitTriangleTextureIndex;
    buffer.drawLineTextureIndex = drawLineTextureIndex;
}

}  // namespace qv::zbuffer
