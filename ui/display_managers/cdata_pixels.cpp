/*
 * Turns image arrays, stored column by column with one plane per colour, into packed pixels, and
 * fills transparent pixels with a background colour. Both paths share one description of the
 * array's shape, and a NaN in the red plane alone marks a pixel as transparent. Arrays that are
 * null, empty or sparse are turned away before that shape is read.
 */
#include "ui/display_managers/cdata_pixels.h"

#include <algorithm>
#include <cmath>

#include "include/property_access.h"
#include "include/value_types.h"
#include "platform/core/saturate.h"

namespace {

constexpr size_t colorPlanes = 3;

// Rows and columns, and how far apart the red, green and blue of a pixel lie: 0 for a grey image.
struct ImageShape {
    explicit ImageShape(const dqArray_tag* cdata)
        : rows(dqDims(cdata)[0]), columns(dqDims(cdata)[1]), pixels(rows * columns) {
        // A 2 by 4 by 3 array has 24 elements and 8 pixels, so green lies 8 elements after red,
        // and blue 16. A 2 by 4 array has too few, and with step 0 all three colours are read from
        // the same element.
        if (size_t(dqCount(cdata)) >= colorPlanes * pixels) planeStep = pixels;
    }
    // The constructor computes pixels from the two members before it, so this order of declaration
    // matters.
    size_t rows, columns, pixels, planeStep = 0;
};

uint32_t component(double value) { return qv::saturate<int>(value * 255, 0) & 0xff; }
uint32_t component(uint8_t value) { return value; }

template <class T>
std::vector<uint32_t> pack(const T* values, const ImageShape& shape) {
    std::vector<uint32_t> packed;
    if (!values) return packed;
    packed.reserve(shape.pixels);
    for (size_t row = 0; row < shape.rows; ++row)
        for (size_t column = 0; column < shape.columns; ++column) {
            // With 2 rows, the pixel in row 1 and column 2 is element 1 + 2 * 2 = 5.
            const T* red = values + row + column * shape.rows;
            const uint32_t alpha = std::isnan(*red) ? 0 : 0xff;
            packed.push_back(alpha << 24 | component(*red) << 16 | component(red[shape.planeStep]) << 8 |
                             component(red[2 * shape.planeStep]));
        }
    return packed;
}

}  // namespace

dqArray_tag* replaceNaNCDataWithFactoryColor(dqArray_tag* cdata) {
    if (!cdata || !dqIs(cdata, dqDOUBLE) || dqHoldsNothing(cdata) || dqHasSparseStore(cdata)) return cdata;
    const ImageShape shape(cdata);
    const double* red = dqReals(cdata);
    if (std::none_of(red, red + shape.pixels, [](double value) { return std::isnan(value); })) return cdata;

    const char* const property = "FactoryUicontrolBackgroundColor";
    auto* factory = static_cast<Color_tag*>(hGetPointer(0, property));
    const Color_tag fill = factory ? *factory : Color_tag{};
    hReleasePointer(0, property, factory);

    dqArray_tag* filled = dqCreateDeepCopy(cdata);
    for (double *value = dqEditReals(filled), *end = value + shape.pixels; value < end; ++value) {
        if (!std::isnan(*value)) continue;
        // Red goes last: in a grey image all three writes hit the same element, and the red of the
        // fill is what stays.
        value[2 * shape.planeStep] = fill.blue;
        value[shape.planeStep] = fill.green;
        value[0] = fill.red;
    }
    return filled;
}

std::vector<uint32_t> qv::packCData(const dqArray_tag* cdata) {
    if (!cdata || dqHoldsNothing(cdata) || dqDimCount(cdata) > 3 || dqHasSparseStore(cdata)) return {};
    if (dqIs(cdata, dqDOUBLE)) return pack(dqReals(cdata), ImageShape(cdata));
    return pack(static_cast<const uint8_t*>(dqElements(cdata)), ImageShape(cdata));
}

xzjObject* cdataToJavaIntArray(const dqArray_tag* cdata) {
    const std::vector<uint32_t> pixels = qv::packCData(cdata);
    return pixels.empty() ? nullptr
                          : xzjCreateIntArray(int(pixels.size()), reinterpret_cast<const int*>(pixels.data()));
}
