// Limits in axis coordinates, aspect ratios, normalizing transform.
#include "platform/geometry/dataspace.h"

#include <algorithm>
#include <cmath>

namespace gui_objects {

Interval interval(double low, double high, bool log) {
    if (!log) return {low, high};
    if (low > 0) return {std::log10(low), std::log10(high)};
    // The outer minus keeps the order of the limits: -1000 and -10 become -3 and -1.
    if (high < 0) return {-std::log10(-low), -std::log10(-high)};
    // One decade at the end that a logarithm can show.
    if (high > 0) return {std::log10(high) - 1, std::log10(high)};
    // With a high limit of zero the low end is kept: -100 to 0 becomes -2 to -1, which stands for
    // -100 to -10.
    if (low < 0) return {-std::log10(-low), -std::log10(-low) + 1};
    return {0, 1};
}

// Undoes interval. The side must be passed because the coordinate does not tell it: 2 is 100 on
// the positive side and -0.01 on the negative.
double valueAt(double axisCoordinate, bool log, bool negative) {
    if (!log) return axisCoordinate;
    return negative ? -std::pow(10, -axisCoordinate) : std::pow(10, axisCoordinate);
}

// The test for a normal number also rejects subnormal lengths, whose reciprocal can overflow.
bool isUsableLength(double length) { return length > 0 && std::isnormal(length); }

namespace data_space_utils {

RenderLimitsProxy::~RenderLimitsProxy() = default;
AxisLimitsProxy::~AxisLimitsProxy() = default;
TransformProxy::~TransformProxy() = default;

namespace {

using Triple = double[3];

bool areUsable(const Triple& v) { return std::all_of(v, v + 3, isUsableLength); }

// Scales the vector so that its smallest element is 1.
Point3d scaled(const Triple& v) {
    // Callers check areUsable first, so this divisor is positive. The vector (2, 4, 10) becomes
    // (1, 2, 5).
    double smallest = *std::min_element(v, v + 3);
    return {v[0] / smallest, v[1] / smallest, v[2] / smallest};
}

// Works in axis coordinates, so a log axis grows by equal factors at both ends: 1 to 100 with
// length 4 goes from 0 to 2 to -1 to 3, which is 0.1 to 1000.
void growAroundMiddle(RenderLimitsProxy& render, AxisLimitsProxy& axes, int axis, double length) {
    bool log = axes.isLogScale(axis);
    Interval old = interval(render.getRenderLimit(axis, 0), render.getRenderLimit(axis, 1), log);
    // Halving before adding keeps the sum of two huge limits from overflowing.
    double middle = old.low / 2 + old.high / 2;
    bool negative = render.getRenderLimit(axis, 1) <= 0;
    double low = valueAt(middle - length / 2, log, negative), high = valueAt(middle + length / 2, log, negative);
    // If the new limits overflow or coincide after rounding, both proxies keep the old ones.
    if (!std::isfinite(low) || !std::isfinite(high) || !(low < high)) return;
    render.setRenderLimits(axis, low, high);
    axes.setLimits(axis, low, high);
}

// With both ratios manual, widens the automatic limits to satisfy them.
void stretchLimits(RenderLimitsProxy& render, AxisLimitsProxy& axes, const Triple& length, const Triple& box,
                   const Triple& data, const bool (&distinct)[3]) {
    // The axis with the most length per wanted unit sets the scale for the others. With lengths
    // 10, 2 and 1 and all ratios 1, most is 10 and the automatic axes among the other two grow to
    // 10.
    double wanted[3], most = 0;
    for (int i = 0; i < 3; ++i) {
        wanted[i] = box[i] * data[i];
        if (!isUsableLength(wanted[i])) return;
        if (distinct[i]) most = std::max(most, length[i] / wanted[i]);
    }
    for (int i = 0; i < 3; ++i) {
        // Dividing and multiplying again can put the target a last bit above the length that
        // produced it. This margin keeps such an axis from being widened and marked.
        constexpr double roundingError = 0x1p-46;
        double target = most * wanted[i];
        if (!distinct[i] || axes.isLimitManual(i) || !(length[i] < target * (1 - roundingError))) continue;
        growAroundMiddle(render, axes, i, target);
        render.setLimitsStretched(i, true);
    }
}

}  // namespace

void computeAspectRatios(RenderLimitsProxy& render, AxisLimitsProxy& axes) {
    double length[3];
    bool distinct[3];
    for (int i = 0; i < 3; ++i) {
        // Cleared before the early returns, so no mark from a previous call survives them.
        render.setLimitsStretched(i, false);
        length[i] = interval(render.getRenderLimit(i, 0), render.getRenderLimit(i, 1), axes.isLogScale(i)).length();
        distinct[i] = render.hasDistinctLimits(i);
    }
    if (!areUsable(length)) return;
    // If no axis has an extent, all count, as the maxima taken below would otherwise stay zero.
    if (!distinct[0] && !distinct[1] && !distinct[2]) std::fill_n(distinct, 3, true);

    bool automaticBox = axes.isPlotBoxAspectRatioModeAuto(), automaticData = axes.isDataAspectRatioModeAuto();
    if (automaticBox && automaticData) {
        axes.setPlotBoxAspectRatio({1, 1, 1});
        axes.setDataAspectRatio(scaled(length));
        return;
    }
    Vector3d givenBox = axes.getPlotBoxAspectRatio(), givenData = axes.getDataAspectRatio();
    const double box[3] = {givenBox.x, givenBox.y, givenBox.z}, data[3] = {givenData.x, givenData.y, givenData.z};
    double computed[3];
    if (automaticData) {
        // Lengths 10, 4 and 2 in a box of 2, 1, 1 give 5, 4 and 2, stored as 2.5, 2 and 1.
        for (int i = 0; i < 3; ++i) computed[i] = length[i] / box[i];
        if (areUsable(computed)) axes.setDataAspectRatio(scaled(computed));
    } else if (automaticBox) {
        double largest = 0;
        for (int i = 0; i < 3; ++i) {
            computed[i] = length[i] / data[i];
            if (distinct[i]) largest = std::max(largest, computed[i]);
        }
        // An axis without extent takes the longest side instead of one derived from its widened
        // limits.
        for (int i = 0; i < 3; ++i)
            if (!distinct[i]) computed[i] = largest;
        if (areUsable(computed)) axes.setPlotBoxAspectRatio(scaled(computed));
    } else {
        stretchLimits(render, axes, length, box, data, distinct);
    }
}

Matrix4x4d makeNormalizingTransform(TransformProxy& axes) {
    Matrix4x4d transform;
    double* m = transform.getPointer();
    for (int i = 0; i < 3; ++i) {
        Interval limits = interval(axes.low[i], axes.high[i], axes.log[i]);
        double length = isUsableLength(limits.length()) ? limits.length() : 1;
        // The offset already moves the low limit to 0, so the matrix only has to divide by the
        // length and reverse.
        axes.setScale(i, 1);
        axes.setOffset(i, std::isfinite(limits.low) ? limits.low : 0);
        axes.setAxisFlag(i, axes.log[i]);
        // Index 5i is the diagonal and 12 + i the translation. On a reversed axis from 2 to 6, the
        // value 3 arrives as 1 and becomes 1 - 1/4 = 0.75.
        m[5 * i] = (axes.reverse[i] ? -1 : 1) / length;
        m[12 + i] = axes.reverse[i] ? 1 : 0;
    }
    return transform;
}

}  // namespace data_space_utils
}  // namespace gui_objects
