// The real values of a numeric argument as doubles, whatever its class and storage.
#pragma once

#include <algorithm>
#include <cmath>
#include <span>

#include "platform/core/core.h"

namespace qv {

// Borrows the array, or owns its converted copy. Raises an error for an array that does not convert.
class FullDoubles : public std::span<const double> {
public:
    explicit FullDoubles(const dqArray_tag* array) {
        dqArray_tag* full = dqMustBeFullDouble(const_cast<dqArray_tag*>(array));
        if (full != array) copy_ = full;
        static_cast<span&>(*this) = {dqReals(full), static_cast<size_t>(dqCount(full))};
    }
    ~FullDoubles() { dqReleaseArray(copy_); }
    FullDoubles(const FullDoubles&) = delete;

    bool areFinite() const {
        return std::all_of(begin(), end(), [](double value) { return std::isfinite(value); });
    }
    bool lieWithin(double low, double high) const {  // false with a NaN
        return std::all_of(begin(), end(), [=](double value) { return value >= low && value <= high; });
    }

private:
    dqArray_tag* copy_ = nullptr;
};

}  // namespace qv
