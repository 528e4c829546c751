// The forms in which property values live inside the library, and the slot in which any of them is passed.
// Host arrays become these values in object_model/values/conversion.h.
#pragma once

#include <cstdint>

#include "platform/core/core.h"
#include "platform/window/drawing/colors.h"
#include "platform/window/window_types.h"

// An int uses the low half of the slot; a pointer or a double fills it. The rest is always zero.
union PropertyValue {
    uint64_t bits;
    int32_t i;
    double d;
    void* p;

    constexpr PropertyValue() : bits(0) {}
    constexpr PropertyValue(int32_t value) : bits(static_cast<uint32_t>(value)) {}
    constexpr PropertyValue(double value) : d(value) {}
    constexpr PropertyValue(void* value) : p(value) {}
    constexpr PropertyValue(const void* value) : p(const_cast<void*>(value)) {}

    int32_t asInt() const { return static_cast<int32_t>(bits); }
    template <class T>
    T* as() const {
        return static_cast<T*>(p);
    }
};
static_assert(sizeof(PropertyValue) == 8);

struct NReals {
    int count;
    double* data;
};
struct NInts {
    int count;
    int* data;
};
struct zevraRect {  // pixels from 1, y upwards from the bottom of a reference
    double x, y, width, height;
    bool operator==(const zevraRect&) const = default;
};
struct Real_point {  // also limits and other pairs
    double x, y;
};
constexpr int noNamedMode = -1;  // as the mode of the two records below: the colour or the number applies
struct ColorSpec {
    int mode;
    Color_tag* color;
};
struct AlphaSpec {
    int mode;
    double value;
};
struct ColorList {
    int count;
    Color_tag** colors;
};
struct HandleList {  // the value of Children
    int count;
    double* handles;
};
