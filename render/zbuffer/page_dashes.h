// Dash patterns count in pixels of the screen. On a page, with its finer pixels, they are stretched to the same length.
#pragma once

#include <algorithm>

#include "include/render_buffer.h"
#include "platform/window/windows.h"

namespace qv {

inline LineStylePattern dashesFor(const RenderBuffer& buffer, const LineStylePattern& pattern) {
    constexpr double longestPeriod = 32;  // enough for all line styles at the resolution of printed pixels
    const double stretch = wm_PixelsPerPoint(buffer.window) / wm_PixelsPerPoint(nullptr);
    if (stretch <= 1) return pattern;
    LineStylePattern stretched = {0, static_cast<int32_t>(std::min(pattern.period * stretch + 0.5, longestPeriod))};
    for (int i = 0; i < stretched.period; ++i)
        stretched.bits |= (pattern.bits >> (i * pattern.period / stretched.period) & 1) << i;
    return stretched;
}

}  // namespace qv
