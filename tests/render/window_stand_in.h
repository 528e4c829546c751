// A fake of the window that a render buffer draws for. It records the arguments that it receives.
#pragma once

#include <cstdint>
#include <vector>

#include "platform/window/window_types.h"

struct WindowStandIn {
    int visualType = 2;  // true colour
    zkrect blitted{};
    const uint32_t* blittedPixels = nullptr;

    // The last image: where it went and which cells it showed.
    uint32_t* imageCorner = nullptr;
    int imageWidth = 0, imageHeight = 0, imageIsTrueColor = 0;
    Real_rect imageCells{};
};
extern WindowStandIn windowStandIn;

// A text bitmap, one byte a pixel.
struct Bump_tag {
    int offsetX, offsetY, width, height;
    std::vector<uint8_t> bytes;
};
