/*
 * Builds two 64-row colour tables and a 64-step ramp at compile time and publishes them as NReals
 * views over constant arrays. The tables are stored column by column, and one helper writes runs
 * of rows into them. The other functions put a factory value into a property record: a matrix of
 * ones, or the callback made from the text closereq. That callback is made on first use and then
 * shared, so that a figure's CloseRequestFcn can be compared with it later.
 */
#include "figure/properties/factory_values.h"

#include <algorithm>
#include <array>

#include "object_model/properties/record.h"

namespace qv::figure {
namespace {

constexpr int rows = 64;
using Colors = std::array<double, 3 * rows>;  // all red, then all green, then all blue
enum Component { red, green, blue };

// Rows count from 1. Each value is `step` more than the one before.
constexpr void fill(Colors& map, Component component, int firstRow, int lastRow, int value, int step, double full) {
    // Both ends are included. Red over rows 12 to 22 from 31 in steps of -3 gives 31/32, 28/32,
    // down to 1/32, at indices 11 to 21.
    for (int row = firstRow; row <= lastRow; ++row, value += step)
        map[size_t(component * rows + row - 1)] = value / full;
}

constexpr Colors colorWheel() {
    constexpr double full = 32;
    // Rows that no run below covers stay 0, such as red in rows 23 to 43.
    Colors map = {};
    fill(map, red, 1, 11, 32, 0, full);
    fill(map, red, 12, 22, 31, -3, full);
    fill(map, red, 44, 54, 1, 3, full);
    fill(map, red, 55, 64, 32, 0, full);
    fill(map, green, 1, 11, 0, 3, full);
    fill(map, green, 12, 33, 32, 0, full);
    fill(map, green, 34, 43, 29, -3, full);
    fill(map, blue, 23, 32, 2, 3, full);
    fill(map, blue, 33, 54, 32, 0, full);
    fill(map, blue, 55, 64, 30, -3, full);
    return map;
}

constexpr Colors ditherColors() {
    constexpr double full = 42;
    Colors map = {};
    int row = 0;
    const auto add = [&](int r, int g, int b) {
        ++row;
        fill(map, red, row, row, r, 0, full);
        fill(map, green, row, row, g, 0, full);
        fill(map, blue, row, row, b, 0, full);
    };
    // Mixed colours. The pure ones and the greys have ramps of their own below.
    for (int b : {0, 21, 42})
        for (int r : {0, 14, 28, 42})
            for (int g : {0, 14, 28, 42}) {
                // With blue 0 this drops 7 of 16 mixtures, with blue 21 or 42 just the one without
                // red and green. White goes too, which leaves 9 + 15 + 14 = 38 rows.
                const bool isPure = b == 0 ? r == 0 || g == 0 : r == 0 && g == 0;
                const bool isWhite = r + g + b == 3 * 42;
                if (!isPure && !isWhite) add(r, g, b);
            }
    for (int k = 7; k <= 42; k += 7) add(k, 0, 0);
    for (int k = 7; k <= 42; k += 7) add(0, k, 0);
    for (int k = 7; k <= 42; k += 7) add(0, 0, k);
    // Eight greys, black and white included. With the 38 mixtures and three ramps of 6 they fill
    // the 64 rows exactly; a 65th row would index past the array and stop the compilation.
    for (int k = 0; k <= 42; k += 6) add(k, k, k);
    return map;
}

constexpr std::array<double, rows> alphaRamp() {
    std::array<double, rows> ramp = {};
    // Dividing by 63 rather than 64 makes the last step exactly 1.
    for (int k = 0; k < rows; ++k) ramp[size_t(k)] = k / double(rows - 1);
    return ramp;
}

constexpr Colors colormap = colorWheel(), dithermap = ditherColors();
constexpr std::array<double, rows> alphamap = alphaRamp();

template <size_t N>
constexpr NReals numbersIn(const std::array<double, N>& values) {
    // The count is of numbers, so a colour table has 192. NReals wants a writable pointer, but
    // these arrays are constants and must not be written through it.
    return {int(N), const_cast<double*>(values.data())};
}

void keepOnes(PropertyRecord* record, int rowCount, int columnCount) {
    dqArray_tag* ones = dqCreateDoubleMatrix(rowCount, columnCount, 0);
    std::fill_n(dqEditReals(ones), rowCount * columnCount, 1.0);
    dqSetArrayScope(ones, 0);
    record->factory = ones;
}

}  // namespace

constinit const NReals factoryColormap = numbersIn(colormap), factoryDithermap = numbersIn(dithermap),
                       factoryAlphamap = numbersIn(alphamap);

void onesAsPointerShape(PropertyRecord* record) { keepOnes(record, 16, 16); }
void topLeftAsHotSpot(PropertyRecord* record) { keepOnes(record, 1, 2); }
void closereqAsCallback(PropertyRecord* record) {
    record->factory = static_cast<const void*>(standardCloseRequestFcn());
}

const QCallback* standardCloseRequestFcn() {
    // Made once, on the first call. Later calls return the same pointer, so callers must not free
    // it.
    static const QCallback* const callback = [] {
        dqArray_tag* name = dqMakeText("closereq");
        const QCallback* made = MatrixToQCallback(name);
        dqReleaseArray(name);
        return made;
    }();
    return callback;
}

}  // namespace qv::figure
