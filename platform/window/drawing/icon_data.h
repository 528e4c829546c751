// The pixels of an icon, row by row, as 0x00RRGGBB; where opaque is 0 the button shows through.
#pragma once

#include <cstdint>
#include <vector>

struct WSCData {
    int width, height;
    std::vector<uint32_t> pixels;
    std::vector<uint8_t> opaque;
};
