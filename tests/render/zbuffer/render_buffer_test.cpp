/*
 * Checks a render buffer's bookkeeping: packing of colours and depths, allocation and resizing,
 * clearing, clipping, handing the frame to the window and lookup in the colour table. The cases
 * call through the buffer's own function slots, which take the buffer as their first argument, and
 * then compare pixels, depths or a picture in letters. The window is played by the global
 * windowStandIn, which keeps what was last blitted; it outlives a test, so the case that changes
 * its visual type resets it.
 */
#include <gtest/gtest.h>

#include <cmath>

#include "include/internal/render_services.h"
#include "platform/core/errors.h"
#include "render/zbuffer/buffer_slots.h"
#include "render/zbuffer/buffer_values.h"
#include "tests/render/test_buffer.h"
#include "tests/render/window_stand_in.h"

using namespace qv::zbuffer;

namespace {

// Top, left, bottom, right.
std::string sides(const zkrect& rect) {
    return std::to_string(rect.top) + ' ' + std::to_string(rect.left) + ' ' + std::to_string(rect.bottom) + ' ' +
           std::to_string(rect.right);
}

constexpr _TrueColorPixelInfo_tag format{255, 255, 255, 16, 8, 0};

}  // namespace

TEST(PackPixel, KeepsTheLowBitsOfEachChannel) {
    EXPECT_EQ(packPixel(1.0, 0.5, 0.0, format), 0xff7f00u);
    // Channels are cut, not rounded, so 0.5 above gives 127 from 127.5. Without clamping only the
    // low 8 bits stay: 1.2 * 255 = 306, and 306 - 256 = 50.
    EXPECT_EQ(packPixel(0, 1.2, 0, format), 50u << 8);
    EXPECT_EQ(packPixelClamped(-1, 1.2, NAN, format), 0xff00u);
    EXPECT_EQ(packPixel(NAN, 0, 1, format), 0xffu);
}

TEST(VertexToFixed, KeepsDepthsUpTo32Bits) {
    const TriVertexInt fixed = vertexToFixed({-0.9, 7.9, 4294967295.0});
    EXPECT_EQ(fixed.x, 0);
    EXPECT_EQ(fixed.y, 7);
    EXPECT_EQ(fixed.z, 4294967295u);
}

TEST(RenderBuffer, StartsWithItsWholeAreaAndFaceOffset) {
    const TestBuffer buffer(7, 5);
    EXPECT_EQ(buffer->capacity, 35);
    EXPECT_EQ(sides(buffer->clipRect), "0 0 5 7");
    EXPECT_EQ(buffer->getFaceOffsetFactor(buffer), 1.5);
    EXPECT_EQ(buffer->getFaceOffsetBias(buffer), 1e-4);
    // The members from blit up to blending are walked as an array of pointers, so they must lie
    // next to each other and be as large as a void*.
    for (const auto* slot = reinterpret_cast<void* const*>(&buffer->blit);
         slot != reinterpret_cast<void* const*>(&buffer->blending); ++slot)
        EXPECT_NE(*slot, nullptr) << "slot " << slot - reinterpret_cast<void* const*>(&buffer->blit);
    EXPECT_EQ(buffer->blending, nullptr);
}

TEST(RenderBuffer, ResizesWithRoomToSpare) {
    // Starting from 10000 pixels, the memory is kept for 2500 but given up for 900. A new
    // allocation takes 1.8 times the need: 900 gives 1620 and 10100 gives 18180.
    const struct {
        int width, height, capacity;
    } cases[] = {{50, 50, 10000}, {30, 30, 1620}, {101, 100, 18180}, {0, 9, 0}};
    for (const auto& c : cases) {
        const TestBuffer buffer(100, 100);
        buffer->resize(buffer, c.width, c.height);
        EXPECT_EQ(buffer->capacity, c.capacity) << c.width << " by " << c.height;
        EXPECT_EQ(buffer->width, c.width);
        buffer.clear();
        EXPECT_EQ(buffer.picture().size(), static_cast<size_t>((c.width + 1) * c.height));
    }
}

TEST(RenderBuffer, RefusesMorePixelsThanCanBeAddressed) {
    // Static, so that the hook can write to it without capturing anything.
    static std::string warning;
    dqSetWarningHook([](const char* id, const char* text) { warning = std::string(id) + "|" + text; });
    // 65536 * 65536 is 2^32, which a 32-bit product would wrap to 0, so the size has to be checked
    // before it is multiplied in that width.
    EXPECT_EQ(RenderBufferCreate(65536, 65536, nullptr), nullptr);
    dqSetWarningHook(nullptr);
    EXPECT_EQ(warning, "ZEVRA:qv:zbtrue:NotEnoughMemory|Not enough memory to render a 65536 by 65536 buffer.\n");

    const TestBuffer buffer(4, 4);
    buffer->resize(buffer, 65536, 65536);
    EXPECT_EQ(buffer->width, 0);
    EXPECT_EQ(buffer->capacity, 0);
    buffer->resize(buffer, 2, 2);  // and comes back when the window is small again
    buffer.clear();
    EXPECT_EQ(buffer.picture(), rows({"..", ".."}));
}

TEST(RenderBuffer, ClearsOnlyWhatIsShown) {
    const TestBuffer buffer(4, 4);
    // Index 8 is the first pixel behind the 4 by 2 that stay shown; its mark must survive both the
    // resize and the clear.
    buffer->depthBuffer[8] = 5;
    buffer->resize(buffer, 4, 2);
    buffer->clearDepth(buffer);
    EXPECT_EQ(buffer->depthBuffer[7], 0x7fffffffu);
    EXPECT_EQ(buffer->depthBuffer[8], 5u);
}

TEST(RenderBuffer, ClipsToTheBuffer) {
    const TestBuffer buffer(10, 8);
    const zkrect outside{-2, 3, 4, 99};
    RenderBufferSetClipRect(buffer, &outside);
    EXPECT_EQ(sides(*RenderBufferGetClipRect(buffer)), "0 3 4 10");
    RenderBufferSetClipRect(buffer, nullptr);
    EXPECT_EQ(sides(*RenderBufferGetClipRect(buffer)), "0 0 8 10");

    // A frame that shrank may be drawn into before the next clip rectangle is set.
    buffer->resize(buffer, 5, 5);
    EXPECT_EQ(sides(drawingArea(*buffer)), "0 0 5 5");
    buffer.clear();
    const TriVertex a{0.5, 4.5, 0}, b{9.5, 4.5, 0};
    buffer->drawLineFlat(buffer, &a, &b, red, 1);
    EXPECT_EQ(buffer.picture(), rows({".....", ".....", ".....", ".....", "RRRRR"}));
}

TEST(RenderBuffer, HandsItsFrameToTheWindow) {
    const TestBuffer buffer(6, 3);
    RenderBufferBlit(buffer);
    EXPECT_EQ(sides(windowStandIn.blitted), "0 0 3 6");
    EXPECT_EQ(windowStandIn.blittedPixels, buffer->colorBuffer);

    // Only the top left corner is taken from the caller. The other sides are rewritten from the
    // frame: 10 + 3 rows = 13 and 20 + 6 columns = 26.
    zkrect rect{10, 20, 99, 99};
    EXPECT_NE(buffer->makeWinSysBitData(buffer, &rect), nullptr);
    EXPECT_EQ(sides(rect), "10 20 13 26");

    windowStandIn = {.visualType = 1};
    RenderBufferBlit(buffer);
    EXPECT_EQ(sides(windowStandIn.blitted), "0 0 3 6");
    windowStandIn = {};
}

TEST(ColorTable, RowsAreCutToWholeOnesOfTheTable) {
    // Rows below the table take its first row and rows past its end the last, while NaN gives
    // black. 1e300 fits no integer, so the limit has to be applied before the conversion.
    const struct {
        double row;
        uint32_t pixel;
    } cases[] = {
        {2.9, 0x0000ff}, {-3, 0xff0000}, {4, 0xffffff}, {1e300, 0xffffff}, {NAN, 0},
    };
    const TriVertex point{0, 0, 0};
    for (const auto& c : cases) {
        const TestBuffer buffer(1, 1);
        buffer->drawPointIndex(buffer, &point, c.row);
        EXPECT_EQ(buffer.pixel(0, 0), c.pixel) << "row " << c.row;
    }
    TestBuffer buffer(1, 1);
    buffer.colors.length = 0;
    buffer->drawPointIndex(buffer, &point, 0);
    EXPECT_EQ(buffer.pixel(0, 0), 0u) << "empty table";
}

TEST(ColorTable, TexturesOfRowsAreLookedUp) {
    // Two runs of three texels; 9 lies off the table.
    const uint32_t texels[] = {0, 1, 2, 3, 9, 0};
    const IndexTexture texture{texels, 2, 3};
    const TriVertex a{0.5, 0.5, 0}, b{2.5, 0.5, 0};
    // The texel number is u plus 3 * v, and the texel's value then picks a colour row. With v = 1
    // the line reads texels 3, 4 and 5, holding 3, 9 and 0: white shows as '#', 9 is limited to
    // the last row, also white, and 0 is red.
    const struct {
        LineTexCoords coords;
        const char* picture;
    } cases[] = {
        {{{{0, 0}, {2, 0}}}, "RGB\n"},   {{{{0, 1}, {2, 1}}}, "##R\n"},
        {{{{0, 7}, {0, 7}}}, "RRR\n"},  // beyond the last texel
        {{{{-5, 0}, {-5, 0}}}, "RRR\n"}, {{{{NAN, 0}, {1, 0}}}, "...\n"},
    };
    for (const auto& c : cases) {
        const TestBuffer buffer(3, 1);
        buffer->drawLineTextureIndex(buffer, &a, &b, &c.coords, &texture, 1);
        EXPECT_EQ(buffer.picture(), c.picture) << c.coords.vertex[0].u << ", " << c.coords.vertex[0].v;
    }
}
