// The pixels of whatever a window draws to, as a unit for the conversions in units.h. On the screen they are the same
// as UNITS_PIXELS. On a page they are finer, while a user's pixels keep the size in inches that they have on the
// screen.
#pragma once

#include <cmath>

#include "platform/core/saturate.h"

constexpr int UNITS_DEVICE_PIXELS = 100;  // never the value of a Units property

struct WinRec_tag;

// How many of the window's present pixels one of a user's pixels covers. Exactly 1 on the screen.
double devicePixelsPerPixel(WinRec_tag*);

namespace qv {

// Truncates. A size that was converted from other units may lie just below the number of pixels that it stands for.
inline int wholePixels(double size) {
    constexpr double conversionError = 1e-6;
    return saturate<int>(size + std::copysign(conversionError, size));
}

}  // namespace qv
