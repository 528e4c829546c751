// Spans of blended true colours, several pixels at a time. The general loop is in triangle_rasterizer.h.
#pragma once

#include <cstdint>

#include "render/zbuffer/interpolants.h"

namespace qv::zbuffer {

struct BlendedSpan {
    static constexpr int shortest = 4;  // for fewer pixels the general loop is faster

    uint32_t *pixels, *depths;
    int count;
    int64_t room;  // pixels up to the end of the buffer: a few beyond the span are read and written back
    uint32_t depth, depthStep;
    Lanes<3> color, colorStep;
};

// Draws the same pixels and depths as the general loop, in the format of all windows: 0x00RRGGBB. Returns false and
// draws nothing if the processor lacks the instructions, the room is too small, or a channel would have to be limited
// to [0, 1].
bool fillBlendedSpan(const BlendedSpan&);

}  // namespace qv::zbuffer
