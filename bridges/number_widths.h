// Numbers of dictionary properties have the width of their data type: 1, 2, 4 or 8 bytes, 4 or 8 for floating point.
#pragma once

#include <algorithm>
#include <cstdint>

// Returns false for an unsupported width.
inline bool storeNumber(void* to, int width, int value) {
    switch (width) {
        // Narrow widths keep only the low bytes: 300 stored in one byte reads back as 44.
        case 1:
            *static_cast<int8_t*>(to) = static_cast<int8_t>(value);
            return true;
        case 2:
            *static_cast<int16_t*>(to) = static_cast<int16_t>(value);
            return true;
        case 4:
            *static_cast<int32_t*>(to) = value;
            return true;
        // The sign is extended, so -1 fills all eight bytes with ones.
        case 8:
            *static_cast<int64_t*>(to) = value;
            return true;
        default:
            return false;
    }
}
inline bool storeNumber(void* to, int width, double value) {
    switch (width) {
        // Rounds to the nearest float, so 16777217.0 is stored as 16777216. There is no case for 1
        // or 2 bytes, which are refused without writing.
        case 4:
            *static_cast<float*>(to) = static_cast<float>(value);
            return true;
        case 8:
            *static_cast<double*>(to) = value;
            return true;
        default:
            return false;
    }
}

// Loads 0 for an unsupported width and for a null pointer.
inline void loadNumber(const void* from, int width, int& value) {
    // A null pointer is treated as width 0, which has no case, so the default branch sets the
    // value and nothing is dereferenced.
    switch (from ? width : 0) {
        case 1:
            value = *static_cast<const int8_t*>(from);
            break;
        case 2:
            value = *static_cast<const int16_t*>(from);
            break;
        case 4:
            value = *static_cast<const int32_t*>(from);
            break;
        case 8:
            // Clamped instead of cut off: 5000000000 loads as 2147483647, where its low four bytes
            // alone would give 705032704.
            value = static_cast<int>(std::clamp<int64_t>(*static_cast<const int64_t*>(from), INT32_MIN, INT32_MAX));
            break;
        default:
            value = 0;
    }
}
inline void loadNumber(const void* from, int width, double& value) {
    // Null takes the default branch here too. Widening a float is exact, so any rounding happened
    // when it was stored.
    switch (from ? width : 0) {
        case 4:
            value = *static_cast<const float*>(from);
            break;
        case 8:
            value = *static_cast<const double*>(from);
            break;
        default:
            value = 0;
    }
}
