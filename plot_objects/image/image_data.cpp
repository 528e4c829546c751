// The data of an image: which arrays it accepts, the range of their values, and where its cells lie.
#include <algorithm>
#include <cmath>

#include "include/images.h"
#include "object_model/values/conversion.h"
#include "plot_objects/image/image_object.h"

namespace {

// Several running results side by side let the compiler use vector instructions.
template <class T>
Real_point rangeOf(const void* elements, size_t count, T highest) {
    // The number of running results follows the element size: 32 for uint8_t and 16 for uint16_t.
    constexpr size_t lanes = 32 / sizeof(T);
    const T* values = static_cast<const T*>(elements);
    std::array<T, lanes> low, high;
    // The two ranges start inverted, so an empty plane returns them unchanged. For uint8_t that is
    // low 255 and high 0.
    low.fill(highest);
    high.fill(0);
    const auto take = [&](size_t lane, T value) {
        low[lane] = std::min(low[lane], value);
        high[lane] = std::max(high[lane], value);
    };
    size_t i = 0;
    for (; i + lanes <= count; i += lanes)
        for (size_t lane = 0; lane < lanes; ++lane) take(lane, values[i + lane]);
    // The elements left over after the last full group all go to lane 0, which is enough because
    // the return statement combines the lanes anyway.
    for (; i < count; ++i) take(0, values[i]);
    return {static_cast<double>(std::ranges::min(low)), static_cast<double>(std::ranges::max(high))};
}

// The lowest value lies above the highest if there is none. Of integers only the first plane counts.
Real_point rangeOf(const dqArray_tag* data) {
    const void* values = dqElements(data);
    const size_t plane = static_cast<size_t>(dqDims(data)[0]) * dqDims(data)[1];
    switch (dqClassOf(data)) {
        case dqLOGICAL:
            return rangeOf<uint8_t>(values, plane, 1);
        case dqUINT8:
            return rangeOf<uint8_t>(values, plane, UINT8_MAX);
        case dqUINT16:
            return rangeOf<uint16_t>(values, plane, UINT16_MAX);
        default:
            // Unlike the integer cases, this one scans all elements, so the fraction check in
            // image_check_data covers all three planes of a TrueColor array.
            double limits[2];
            GetRealArrayMinAndMax(static_cast<const double*>(values), dqCount(data), limits, nullptr);
            return {limits[0], limits[1]};
    }
}

// Logical, uint8 and uint16 data keep their class and anything else becomes double, so the rest of
// the image code handles just four element types. The result is a shared copy that the caller
// owns. `temporary` frees the converted array only if the conversion made a new one, never the
// caller's `value`.
ArrayPtr inStorageClass(dqArray_tag* value) {
    const bool keepsClass = dqIs(value, dqLOGICAL) || dqIs(value, dqUINT8) || dqIs(value, dqUINT16);
    dqArray_tag* converted = keepsClass ? dqMustBeFull(value) : dqMustBeFullDouble(value);
    const ArrayPtr temporary(converted == value ? nullptr : converted);
    return ArrayPtr(dqCreateSharedCopyNotOnArrayList(converted));
}

}  // namespace

// Returns an owned, converted copy of `value`, or raises an error. `range` may be null, and then
// the values are scanned only for double TrueColor data, whose elements must lie between 0 and 1.
ArrayPtr image_check_data(dqArray_tag* value, Real_point* range) {
    if (!value || !(dqHoldsNumbers(value) || dqIs(value, dqLOGICAL) || dqIs(value, dqNO_CLASS)))
        dqErrorMsgIdAndTxt("ZEVRA:qv:image:BadMatrix", "Numeric or logical matrix required for image CData");
    ArrayPtr data = inStorageClass(value);
    const int dimensions = dqDimCount(data.get());
    const bool isTrueColor = dimensions == 3 && dqDims(data.get())[2] == 3;
    if (dimensions != 2 && !isTrueColor)
        dqErrorMsgIdAndTxt("ZEVRA:qv:image:BadSize",
                           "Indexed CData must be size [MxN], TrueColor CData must be size [MxNx3]");
    if (dqHasImaginary(data.get())) dqErrorMsgIdAndTxt("ZEVRA:qv:image:BadType", "Image CData can not be complex");
    const bool holdsFractions = isTrueColor && dqIs(data.get(), dqDOUBLE);
    if (!range && !holdsFractions) return data;
    const Real_point found = rangeOf(data.get());
    if (holdsFractions && (found.x < 0 || found.y > 1))
        dqErrorMsgIdAndTxt("ZEVRA:qv:image:ElementOutOfRange",
                           "TrueColor CData contains element out of range 0.0 <= value <= 1.0");
    // Written only after the checks have passed, so a rejected value leaves the caller's range as
    // it was.
    if (range) *range = found;
    return data;
}

// Falls back on default positions if none were given or the given list is empty. The image keeps
// ownership of the result. The defaults are refreshed from the current cell count on each such
// call, so they follow a change of CData.
NReals* ImageObject::positionsAlong(int axis) {
    Positions& along = positions[axis];
    if (along.given && along.given->count > 0) return along.given.get();
    along.defaultValues[1] = cellCount(axis);
    // One cell exposes a single default position and an empty image none.
    along.byDefault.count = std::min(cellCount(axis), 2);
    return &along.byDefault;
}

// Positions are the centres of the first and last cell, so the edges lie half a cell further out.
// With positions {1, 4} and n = 4, halfCell is 3 / 6 = 0.5 and the edges are 0.5 and 4.5.
// Positions {4, 1} give the same result, because the ends are sorted first; callers that need the
// direction must look at the positions themselves.
void ComputeImageEdges(NReals* positions, int n, double* low, double* high) {
    *low = *high = NAN;
    if (n == 0) return;
    const int count = positions ? positions->count : 0;
    const double first = count > 0 ? positions->data[0] : 1;
    // With a single position, or with equal ends, the cells are one unit apart: {3} with n = 4
    // puts the last centre at 6 and the edges at 2.5 and 6.5.
    const bool hasTwoEnds = count > 1 && positions->data[count - 1] != first;
    const double last = hasTwoEnds ? positions->data[count - 1] : first + n - 1;
    const auto [a, b] = first > last ? std::pair(last, first) : std::pair(first, last);
    // A single cell has no neighbour to measure from. Two distinct positions then widen it by
    // their whole distance on both sides, so {2, 5} gives -1 and 8; otherwise it is one unit wide.
    const double halfCell = n > 1 ? (b - a) / (2.0 * n - 2) : hasTwoEnds ? b - a : 0.5;
    *low = a - halfCell;
    *high = b + halfCell;
}

// Ripples that spread from two points and overlap, as indices into the lower half of the default colormap.
dqArray_tag* qv::image::newDefaultPicture() {
    constexpr int size = 64;
    constexpr double middle = 17.5, amplitude = 6.5, radiansPerCell = 0.55;
    dqArray_tag* picture = dqCreateDoubleMatrix(size, size, 0);
    dqSetArrayScope(picture, 0);
    double* value = dqEditReals(picture);
    // Columns form the outer loop because the elements are stored column by column. Each sum of
    // two cosines lies within -2 and 2, so the values stay between 4.5 and 30.5.
    for (int column = 0; column < size; ++column)
        for (int row = 0; row < size; ++row)
            *value++ = middle + amplitude * (std::cos(radiansPerCell * std::hypot(column - 20, row - 24)) +
                                             std::cos(radiansPerCell * std::hypot(column - 43, row - 39)));
    return picture;
}
