/*
 * Resizes one PixelTarget through a series of sizes and checks after each step that pixels within
 * both the old and the new size keep their colour and the others get the background.
 */
#include "platform/window/drawing/draw_target.h"

namespace {

TEST(PixelTarget, KeepsItsPictureWhenItsSizeChanges) {
    constexpr uint32_t background = 7;
    // Differs for all pixels while x is below 1000, and starts at 100, so it can't equal the
    // background.
    const auto color = [](int x, int y) { return uint32_t(1000 * y + x + 100); };
    int width = 40, height = 5;
    PixelTarget target(width, height, 96);
    const struct { int width, height; } sizes[] = {{41, 5}, {100, 8}, {33, 9}, {20, 2}, {300, 2}, {20, 6}, {20, 3}};
    for (const auto& size : sizes) {
        for (int y = 0; y < height; ++y)
            for (int x = 0; x < width; ++x) target.row(y)[x] = color(x, y);
        target.resize(size.width, size.height, background);
        for (int y = 0; y < size.height; ++y)
            for (int x = 0; x < size.width; ++x)
                ASSERT_EQ(target.row(y)[x], x < width && y < height ? color(x, y) : background)
                    << x << ", " << y << " in " << size.width << " by " << size.height;
        width = size.width;
        height = size.height;
    }
}

}  // namespace
