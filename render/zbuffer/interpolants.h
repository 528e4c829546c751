// Values that change evenly along an edge, a span or a line: colours, colour-table rows, normals, points, light
// factors. They are always advanced by addition: start + k * step rounds differently and changes some pixels.
#pragma once

#include <array>
#include <cstddef>

#include "include/render_records.h"

namespace qv::zbuffer {

// A fixed number of doubles treated as one value, so that the compiler can keep several in one register.
template <size_t count>
struct Lanes {
    std::array<double, count> value;

    friend constexpr Lanes operator+(Lanes a, const Lanes& b) {
        for (size_t i = 0; i < count; ++i) a.value[i] += b.value[i];
        return a;
    }
    friend constexpr Lanes operator-(Lanes a, const Lanes& b) {
        for (size_t i = 0; i < count; ++i) a.value[i] -= b.value[i];
        return a;
    }
    friend constexpr Lanes operator*(Lanes a, double factor) {
        for (double& lane : a.value) lane *= factor;
        return a;
    }
    friend constexpr Lanes operator/(Lanes a, double divisor) {
        for (double& lane : a.value) lane /= divisor;
        return a;
    }
    constexpr Lanes& operator+=(const Lanes& step) { return *this = *this + step; }

    // The three lanes from `first` on.
    constexpr Triple triple(size_t first = 0) const { return {value[first], value[first + 1], value[first + 2]}; }
};

// Interpolates linearly; t runs from 0 to 1.
template <size_t count>
constexpr Lanes<count> between(const Lanes<count>& from, const Lanes<count>& to, double t) {
    return from + (to - from) * t;
}

// Concatenates triples: joined(normal, point) has six lanes.
template <class... Triples>
constexpr Lanes<3 * sizeof...(Triples)> joined(const Triples&... triples) {
    Lanes<3 * sizeof...(Triples)> all{};
    size_t lane = 0;
    (..., [&](const Triple& triple) {
        for (double part : triple) all.value[lane++] = part;
    }(triples));
    return all;
}

}  // namespace qv::zbuffer
