// From the class of a numeric, logical or char array to the C++ type of its elements.
#pragma once

#include <cstdint>

#include "platform/core/arrays/arrays.h"

namespace core {

// Calls f with a zero of the element type.
template <class F>
decltype(auto) withElementType(dqClassID cls, F f) {
    // clang-format off
    switch (cls) {
        case dqSINGLE: return f(float());
        case dqLOGICAL: return f(bool());
        case dqCHAR: return f((unsigned char)0);
        case dqINT8: return f(int8_t());
        case dqUINT8: return f(uint8_t());
        case dqINT16: return f(int16_t());
        case dqUINT16: return f(uint16_t());
        case dqINT32: return f(int32_t());
        case dqUINT32: return f(uint32_t());
        case dqINT64: return f(int64_t());
        case dqUINT64: return f(uint64_t());
        default: return f(double());
    }
    // clang-format on
}

}  // namespace core
