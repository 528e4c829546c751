// From a host array's class to the C++ type of its elements, and conversions between classes.
#pragma once

#include <cmath>
#include <cstdint>
#include <limits>
#include <type_traits>

#include "platform/core/arrays/arrays.h"
#include "platform/core/arrays/number_types.h"
#include "platform/core/script/value.h"

namespace script {

inline bool isInteger(dqClassID cls) { return cls >= dqINT8 && cls <= dqUINT64; }
// Numbers, logical values and characters: what arithmetic accepts as it is.
inline bool isNumeric(const dqArray_tag* a) {
    dqClassID cls = dqClassOf(a);
    return cls == dqDOUBLE || (cls >= dqSINGLE && cls <= dqUINT64) || cls == dqNO_CLASS;
}

using core::withElementType;

// Rounded and saturated; NaN gives 0.
template <class To, class From>
To convertNumber(From value) {
    if constexpr (std::is_floating_point_v<To> || std::is_same_v<To, From>) {
        return To(value);
    } else if constexpr (std::is_same_v<To, bool>) {
        return value != 0;
    } else if constexpr (std::is_floating_point_v<From>) {
        if (std::isnan(value)) return 0;
        double rounded = std::round(double(value));
        // The largest 64-bit integers are not exact as doubles, so compare with the power of two above them.
        if (rounded >= std::ldexp(1.0, std::numeric_limits<To>::digits)) return std::numeric_limits<To>::max();
        if (rounded <= double(std::numeric_limits<To>::min())) return std::numeric_limits<To>::min();
        return To(rounded);
    } else {
        using Wide = __int128;
        if (Wide(value) > Wide(std::numeric_limits<To>::max())) return std::numeric_limits<To>::max();
        if (Wide(value) < Wide(std::numeric_limits<To>::min())) return std::numeric_limits<To>::min();
        return To(value);
    }
}

// The array in another numeric class; objects that have a number convert too. Raises
// "ZEVRA:array:NotNumeric".
Value convertTo(const dqArray_tag* a, dqClassID cls);

}  // namespace script
