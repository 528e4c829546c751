// Which cell of an image each pixel shows. Callers that reduce an image before drawing it use the same rule.
#pragma once

#include <algorithm>
#include <cmath>
#include <vector>

#include "platform/core/saturate.h"

// The cells under the pixels [first, end) of `size` pixels that show the cells from `low` to `high`.
inline std::vector<int> cellsUnder(int first, int end, int size, double low, double high, bool reversed, int count) {
    std::vector<int> cells;
    cells.reserve(std::max(end - first, 0));
    for (int i = first; i < end; ++i) {
        const double part = (i + 0.5) / size;  // the middle of the pixel
        const double place = reversed ? high - part * (high - low) : low + part * (high - low);
        cells.push_back(std::clamp(qv::saturate<int>(std::floor(place)), 0, count - 1));
    }
    return cells;
}
