// Pixels while a layout is computed: in 64 bits, so that no margin, limit or count can make a sum overflow.
#pragma once

#include <algorithm>
#include <cstdint>

#include "object_model/graphics_object.h"
#include "platform/core/saturate.h"

namespace qv {

using Pixels = int64_t;

inline Pixels wholePixels(double value) { return saturate<int>(value, 0); }

inline zkrect layoutRect(Pixels left, Pixels top, Pixels width, Pixels height) {
    const auto edge = [](Pixels at) { return static_cast<int>(std::clamp<Pixels>(at, -farthestPixel, farthestPixel)); };
    return {edge(top), edge(left), edge(top + height), edge(left + width)};
}

}  // namespace qv
