// Safe conversion of untrusted doubles to integers.
#pragma once

#include <limits>

namespace qv {

// Truncates and clamps to the range of T; NaN gives the second argument.
template <class T>
constexpr T saturate(double value, T forNaN = 0) {
    if (value != value) return forNaN;
    if (value <= static_cast<double>(std::numeric_limits<T>::min())) return std::numeric_limits<T>::min();
    if (value >= static_cast<double>(std::numeric_limits<T>::max())) return std::numeric_limits<T>::max();
    return static_cast<T>(value);
}

}  // namespace qv
