// Automatic limits and tick values.
#include "platform/geometry/ticks.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <limits>
#include <optional>
#include <vector>

#include "platform/core/saturate.h"
#include "platform/core/utilities.h"
#include "platform/geometry/dataspace.h"

namespace gui_objects::tickpicker {

AxisDescriptor::~AxisDescriptor() = default;

namespace {

// Returns the nearest integer if the value differs from it only by rounding errors, else otherwise(value).
double nearlyWhole(double value, double (*otherwise)(double)) {
    double whole = std::round(value);
    double tolerance = 1e-9 + 4 * std::numeric_limits<double>::epsilon() * std::abs(value);
    return std::abs(value - whole) <= tolerance ? whole : otherwise(value);
}

// The double nearest to m * 10^exponent. It divides for negative exponents: 3 * 0.1 is not 0.3, but 3 / 10 is.
double decimal(double m, int exponent) {
    if (exponent >= 0) return m * std::pow(10, exponent);
    constexpr int smallest = -300;  // beyond it, the power itself overflows
    if (exponent >= smallest) return m / std::pow(10, -exponent);
    return m / std::pow(10, -smallest) / std::pow(10, smallest - exponent);
}

// Ticks at whole multiples of a step, from first to last.
struct LinearTicks {
    int mantissa, exponent;  // the step is mantissa * 10^exponent
    double first, last;

    double count() const { return last - first + 1; }
    double at(double k) const { return decimal(k * mantissa, exponent); }
};

LinearTicks ticksFor(double low, double high, int mantissa, int exponent, InOut inOut) {
    double step = decimal(mantissa, exponent);
    double first = low / step, last = high / step;
    if (inOut == Outside) return {mantissa, exponent, nearlyWhole(first, std::floor), nearlyWhole(last, std::ceil)};
    return {mantissa, exponent, nearlyWhole(first, std::ceil), nearlyWhole(last, std::floor)};
}

// The finest step of 1, 2 or 5 times a power of ten that gives at most `highest` ticks; one step finer when
// that leaves fewer than `lowest`.
std::optional<LinearTicks> chooseTicks(double low, double high, int lowest, int highest, InOut inOut) {
    double length = high - low;
    if (!isUsableLength(length)) return {};
    highest = std::max(highest, 3);  // limits on both sides of zero need three ticks, however wide the step
    // Neighbouring ticks have to be different numbers.
    double finest = std::max(length / highest,
                             8 * std::numeric_limits<double>::epsilon() * std::max(std::abs(low), std::abs(high)));
    std::optional<LinearTicks> finer;
    for (int exponent = static_cast<int>(std::floor(std::log10(finest))) - 1;; ++exponent) {
        for (int mantissa : {1, 2, 5}) {
            if (decimal(mantissa, exponent) < finest / 2) continue;
            LinearTicks ticks = ticksFor(low, high, mantissa, exponent, inOut);
            if (ticks.count() <= highest) return ticks.count() < lowest && finer ? finer : ticks;
            finer = ticks;
        }
    }
}

struct Counts {
    int lowest, highest;
};

Counts estimatedCounts(AxisDescriptor& axes, int axis, int lowest, int highest) {
    Counts counts{lowest, highest};
    axes.estimateTickCounts(axis, &counts.lowest, &counts.highest);
    return {std::clamp(counts.lowest, lowest, highest), std::clamp(counts.highest, lowest, highest)};
}

// A log axis needs limits on one side of zero. The data decide where the missing end goes.
Interval repairedForLog(AxisDescriptor& axes, int axis, Interval limits) {
    if (limits.low <= 0 && limits.high > 0) {
        double smallest = axes.getNearZeroLimit(axis, 1);
        limits.low = smallest > 0 && smallest < limits.high ? smallest : limits.high / 10;
    } else if (limits.low < 0 && limits.high == 0) {
        double largest = axes.getNearZeroLimit(axis, 0);
        limits.high = largest < 0 && largest > limits.low ? largest : limits.low / 10;
    }
    return limits;
}

// Exact powers of ten, unlike valueAt.
double decade(double exponent, bool negative) {
    double magnitude = decimal(1, qv::saturate<int>(negative ? -exponent : exponent));
    return negative ? -magnitude : magnitude;
}

Interval wholeDecades(Interval limits) {
    bool negative = limits.high <= 0;
    Interval place = interval(limits.low, limits.high, true);
    Interval whole{decade(nearlyWhole(place.low, std::floor), negative),
                   decade(nearlyWhole(place.high, std::ceil), negative)};
    return whole.low != 0 && whole.high != 0 ? whole : limits;  // 5e-324 has no decade below it
}

void storeRenderLimits(AxisDescriptor& axes, int axis, Interval old, Interval limits) {
    if (limits.low != old.low) axes.setRenderLimit(axis, 0, limits.low);
    if (limits.high != old.high) axes.setRenderLimit(axis, 1, limits.high);
}

bool isUsable(Interval limits) {
    return std::isfinite(limits.low) && std::isfinite(limits.high) && limits.low < limits.high;
}

void nicefy(AxisDescriptor& axes, int axis) {
    const Interval old{axes.getRenderLimit(axis, 0), axes.getRenderLimit(axis, 1)};
    if (!isUsable(old)) return;
    bool log = axes.getScale(axis) == Logarithmic;
    Interval limits = log ? repairedForLog(axes, axis, old) : old;
    if (!axes.isLimitModeAuto(axis) || axes.isLimitsStretched(axis)) {
        storeRenderLimits(axes, axis, old, limits);
        return;
    }
    if (log) {
        limits = wholeDecades(limits);
    } else {
        // Not the number of labels that fit: the same data have the same limits in a window of any size, and on paper.
        constexpr int fewestTicks = 3, mostTicks = 11;
        calculateLinearTicks(&limits.low, &limits.high, fewestTicks, mostTicks, Outside);
    }
    if (!isUsable(limits) || (limits.low == old.low && limits.high == old.high)) return;
    storeRenderLimits(axes, axis, old, limits);
    axes.setAutoLimits(axis, limits.low, limits.high);
}

std::vector<double> linearTicks(Interval limits, Counts counts) {
    // Limits that end on ticks of the step they were widened to keep that step.
    auto ticks = chooseTicks(limits.low, limits.high, counts.lowest, counts.highest, Outside);
    if (!ticks || ticks->at(ticks->first) != limits.low || ticks->at(ticks->last) != limits.high)
        ticks = chooseTicks(limits.low, limits.high, counts.lowest, counts.highest, Inside);
    std::vector<double> values;
    if (!ticks) return values;
    for (double k = ticks->first; k <= ticks->last; ++k) values.push_back(ticks->at(k));
    return values;
}

// Decades between the exponents, every 2nd, 5th, 10th ... when there are too many, unless that leaves too few.
std::vector<double> decadeTicks(Interval place, bool negative, Counts counts) {
    LinearTicks ticks = ticksFor(place.low, place.high, 1, 0, Inside);
    bool canThin = true;
    for (int exponent = 0; canThin && ticks.count() > counts.highest; ++exponent)
        for (int mantissa : {1, 2, 5}) {
            LinearTicks fewer = ticksFor(place.low, place.high, mantissa, exponent, Inside);
            canThin = canThin && ticks.count() > counts.highest && fewer.count() >= counts.lowest;
            if (canThin) ticks = fewer;
        }
    std::vector<double> values;
    for (double k = ticks.first; k <= ticks.last; ++k) values.push_back(decade(ticks.at(k), negative));
    return values;
}

std::vector<double> logTicks(Interval limits, Counts counts) {
    Interval place = interval(limits.low, limits.high, true);
    if (!isUsable(place)) return {};
    std::vector<double> decades = decadeTicks(place, limits.high <= 0, counts);
    if (decades.size() >= 2) return decades;
    std::vector<double> linear = linearTicks(limits, counts);
    // Labels of ticks in different decades are whole exponents: 5, 10 and 20 would all read "10 to the 1".
    auto wholeExponent = [](double value) { return std::trunc(std::log10(std::abs(value))); };
    if (linear.size() >= 2 && wholeExponent(linear.front()) == wholeExponent(linear.back())) return linear;
    return decades;
}

TickList* newTickList(const std::vector<double>& values) {
    auto* list = static_cast<TickList*>(utOutOfMemoryCheck(utMalloc(sizeof(TickList))));
    *list = {static_cast<int32_t>(values.size()), nullptr};
    if (values.empty()) return list;
    list->values = static_cast<double*>(utMalloc(values.size() * sizeof(double)));
    if (!list->values) utFree(list);
    utOutOfMemoryCheck(list->values);
    std::copy(values.begin(), values.end(), list->values);
    return list;
}

void findManualTicksInRange(AxisDescriptor& axes, int axis, Interval limits, bool log) {
    Interval place = interval(limits.low, limits.high, log);
    double tolerance = 1e-10 * place.length();
    auto isInside = [&](int i) {
        double value = axes.getTickValue(axis, i);
        if (log && (limits.high > 0 ? value <= 0 : value >= 0)) return false;
        double at = interval(value, value, log).low;
        return at >= place.low - tolerance && at <= place.high + tolerance;
    };
    int total = axes.getNumTicks(axis), first = 0;
    while (first < total && !isInside(first)) ++first;
    int end = first;
    while (end < total && isInside(end)) ++end;
    axes.setOffsetToGoodTick(axis, end > first ? first : 0);
    axes.setNumTicksInRange(axis, end - first);
}

}  // namespace

int calculateLinearTicks(double* low, double* high, int lowest, int highest, InOut inOut) {
    auto ticks = chooseTicks(*low, *high, lowest, highest, inOut);
    if (!ticks) return 0;
    double first = ticks->at(ticks->first), last = ticks->at(ticks->last);
    if (!std::isfinite(first) || !std::isfinite(last)) return 0;
    if (inOut == Outside) {
        *low = first;
        *high = last;
    }
    return static_cast<int>(std::max(ticks->count(), 0.0));
}

void nicefyLimits(AxisDescriptor& axes) {
    for (int axis : {XAxis, YAxis, ZAxis}) nicefy(axes, axis);
}

void computeAxisTicks(AxisDescriptor& axes, int lowest, int highest) {
    for (int axis : {XAxis, YAxis, ZAxis}) {
        Interval limits{axes.getRenderLimit(axis, 0), axes.getRenderLimit(axis, 1)};
        bool log = axes.getScale(axis) == Logarithmic;
        if (!axes.isTickModeAuto(axis)) {
            findManualTicksInRange(axes, axis, limits, log);
            continue;
        }
        std::vector<double> values;
        if (isUsable(limits)) {
            Counts counts = estimatedCounts(axes, axis, lowest, highest);
            values = log ? logTicks(limits, counts) : linearTicks(limits, counts);
        }
        axes.setAutoTicks(axis, newTickList(values));
        axes.setOffsetToGoodTick(axis, 0);
        axes.setNumTicksInRange(axis, static_cast<int>(values.size()));
    }
}

void estimateNumberOfTicks(int* minTicks, int* maxTicks, int lowest, int highest, const Spoint2& start,
                           const Spoint2& end, double labelHeight, double labelWidth, bool /*straddlesZero*/) {
    constexpr double spacing = 1.25;  // label spacing, relative to the size of a long label
    auto fitting = [](int distance, double size) { return std::abs(distance) / (spacing * std::max(size, 1.0)); };
    double labels = std::max(fitting(end.x - start.x, labelWidth), fitting(end.y - start.y, labelHeight));
    *minTicks = lowest;
    *maxTicks = std::clamp(1 + static_cast<int>(labels), lowest, std::max(lowest, highest));
}

}  // namespace gui_objects::tickpicker
