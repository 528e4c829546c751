// The window and the pixels of a figure, by its handle.
#pragma once

#include <vector>

#include "platform/window/window_types.h"

struct dqArray_tag;

namespace program {

WinRec* windowOfFigure(const dqArray_tag* handle);  // raises an error when there is none

// What the figure shows, as 0x00RRGGBB pixels row by row. Pending drawing is done first.
struct Picture {
    int width = 0, height = 0;
    std::vector<uint32_t> pixels;
};
Picture pictureOfFigure(const dqArray_tag* handle);

}  // namespace program
