// Converts between the Value of a slider and the integers of its scroll bar, which use as much of their range as the
// steps allow.
#pragma once

#include "include/value_types.h"

namespace qv::native {

class SliderScale {
public:
    SliderScale(double min, double max, Real_point step);  // step: line and page, as fractions of the range

    int increment() const { return increment_; }  // at least 1, as is the page
    int page() const { return page_; }            // also the size of the thumb
    int lastPosition() const { return lastPosition_; }
    int maximum() const { return lastPosition_ + page_; }

    int positionOf(double value) const;  // from 0 to lastPosition(); 0 for NaN
    double valueAt(int position) const;  // from min to max

private:
    double min_, max_;
    double lines_;  // line steps in the whole range
    int increment_, page_, lastPosition_;
};

}  // namespace qv::native
