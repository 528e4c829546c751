// A primitive must stay inside the buffer for any input. The address sanitizer detects a violation.
#include <gtest/gtest.h>

#include <cmath>
#include <random>

#include "include/internal/render_services.h"
#include "tests/render/test_buffer.h"
#include "tests/render/window_stand_in.h"

namespace {

// Supplies coordinates, depths and widths for the drawing calls. The seed is fixed, so a failure
// comes back when the same build runs again.
class Extremes {
public:
    explicit Extremes(int size) : size_(size) {}

    double number() {
        // Places around the borders, then numbers at and beyond the limits of 32 bits, infinity
        // and NaN. Converting most of the latter to an int without a check is undefined.
        const double values[] = {0,    0.5,  1,     1.5,    size_ - 0.5, 1.0 * size_,  -0.5,     -7, 3e9,
                                 -3e9, 1e15, 1e300, -1e300, 2147483647,  4294967296.0, INFINITY, NAN};
        // Mostly places in and around the buffer, so that primitives get far enough to draw.
        if (random_() % 4) return std::uniform_real_distribution<double>(-2, size_ + 2)(random_);
        return values[random_() % std::size(values)];
    }
    // Two depths in three are an ordinary 1000, since a strange depth may drop the primitive
    // before it draws.
    TriVertex vertex() { return {number(), number(), random_() % 3 ? 1000 : number()}; }
    // 0 to 4, so the calls also have to cope with a line that has no width.
    int16_t width() { return static_cast<int16_t>(random_() % 5); }

private:
    std::mt19937 random_{1};
    int size_;
};

// Nothing is expected of the pixels: the test passes when the calls return and no access leaves
// the memory.
TEST(ExtremeValues, StayInsideTheBuffer) {
    Color_tag light{};
    // Light and viewer both have a place here, so directions are computed from the random points
    // and can come out infinite or NaN.
    RenderLight lamp{{0, 0, 1}, &light, 1};
    const RenderLightList lights{&lamp, 1};
    const RenderViewInfo view{&light, {0, 0, 1}, 1};
    const double plane[] = {0, 0.5, 1, 0.5, 0, 1};
    // The colour table has four rows, so 4 and 0xffffffff lie past its end.
    const uint32_t indices[] = {0, 1, 2, 3, 4, 0xffffffff};
    const TriTexture texture{plane, plane, plane, 2, 3};
    const IndexTexture indexTexture{indices, 2, 3};
    Bump_tag text{1, 1, 2, 2, {1, 0, 1, 1}};

    // A buffer of size 0 has no pixel that could be written.
    for (int size : {0, 1, 2, 9}) {
        const TestBuffer b(size, size);
        Extremes any(size);
        for (int i = 0; i < 20000; ++i) {
            const TriVertex p = any.vertex(), q = any.vertex(), r = any.vertex();
            const double channels[] = {any.number(), any.number(), any.number()};
            const TriColorSet colors{channels, channels, channels, 1, 3};
            const LineTexCoords lineCoords{{{any.number(), any.number()}, {any.number(), any.number()}}};
            const TriTexCoords coords{{lineCoords.vertex[0], lineCoords.vertex[1], {any.number(), any.number()}}};
            // The third normal and the one for the whole primitive are zero vectors, which have no
            // direction to normalise.
            const LitPrimitiveGeometry geometry{
                {{any.number(), 0, 0}, {}, {}}, {{any.number(), 0, 1}, {0, 0, 1}, {}}, {}};
            // The remainders step through lighting modes, back-face settings and, below, dash
            // patterns. As 4, 3 and 5 share no divisor, all 60 combinations come up.
            const RenderMaterial material{i % 4, i % 3, 1, 1, 1, any.number(), 2.5};
            const LineStylePattern* dashes = &lineStylePatterns[i % 5];
            const int16_t width = any.width();

            b->drawPointIndex(b, &p, any.number());
            b->drawCircle(b, &p, any.number(), channels, width);
            b->fillRing(b, &p, any.number(), any.number(), channels);
            b->drawTextBitmap(b, &p, &text, channels);

            b->drawLineFlat(b, &p, &q, channels, width);
            b->drawLineInterp(b, &p, &q, &colors, width);
            b->drawLineInterpIndex(b, &p, &q, any.number(), any.number(), width);
            b->drawLineTexture(b, &p, &q, &lineCoords, &texture, width);
            b->drawLineTextureIndex(b, &p, &q, &lineCoords, &indexTexture, width);
            b->drawLitLineFlat(b, &p, &q, channels, width, &geometry, &material, &view, &lights);
            b->drawLitLineInterpIndex(b, &p, &q, any.number(), any.number(), width, &geometry, &material, &view,
                                      &lights);
            b->drawLitLineStyled(b, &p, &q, dashes, channels, nullptr, width, &geometry, &material, &view, &lights);

            b->drawTriangleFlat(b, &p, &q, &r, channels);
            b->drawTriangleInterp(b, &p, &q, &r, &colors);
            b->drawTriangleInterpIndex(b, &p, &q, &r, any.number(), any.number(), any.number());
            b->drawTriangleTextureIndex(b, &p, &q, &r, &coords, &indexTexture);
            b->drawLitTriangleFlat(b, &p, &q, &r, channels, &geometry, &material, &view, &lights);
            b->drawLitTriangleInterpIndex(b, &p, &q, &r, any.number(), any.number(), any.number(), &geometry, &material,
                                          &view, &lights);
            b->drawLitTriangleTexture(b, &p, &q, &r, &coords, &texture, &geometry, &material, &view, &lights);
        }
    }
}

}  // namespace
