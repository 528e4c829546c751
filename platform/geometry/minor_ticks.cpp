// Minor tick marks: their positions between, before and after the ticks, and the points that draw them.
#include <algorithm>
#include <cmath>
#include <limits>
#include <string_view>
#include <utility>
#include <vector>

#include "platform/geometry/dataspace.h"
#include "platform/geometry/ticks.h"

namespace gui_objects::tickpicker {
namespace {

constexpr double tolerance = 1e-9;

// 0.2 and 20 have the leading digit 2.
int leadingDigit(double value) {
    value = std::abs(value);
    if (!isUsableLength(value)) return 0;
    double digit = value / std::pow(10, std::floor(std::log10(value)));
    return static_cast<int>(digit + tolerance);
}

// Ticks in range of one axis, from the first one on.
struct Ticks {
    AxisDescriptor& axes;
    int axis, count;
    const double* normalized;  // of every tick value, in range or not

    int offset() const { return axes.getOffsetToGoodTick(axis); }
    double value(int i) const { return axes.getTickValue(axis, offset() + i); }
    double place(int i) const { return normalized[offset() + i]; }
};

// Interval j lies before tick j, the last one after the last tick. The outer intervals reach to the limits, which may
// be far from ticks that the user has set. Where there is no room for marks as dense as the neighbour's, they are
// coarser.
std::vector<double> linearPlaces(const Ticks& ticks, int j, int room) {
    std::vector<double> places;
    if (ticks.count < 2) return places;
    int neighbour = std::clamp(j, 1, ticks.count - 1);
    int parts = leadingDigit(ticks.value(neighbour) - ticks.value(neighbour - 1)) == 2 ? 4 : 5;
    double step = (ticks.place(neighbour) - ticks.place(neighbour - 1)) / parts;
    double toLimit = j == 0 ? ticks.place(0) : j == ticks.count ? 1 - ticks.place(j - 1) : 0;
    if (toLimit > parts * step + tolerance) {
        if (toLimit > (room + 1) * step) step *= parts;
        step *= std::max(std::ceil(toLimit / ((room + 1) * step)), 1.0);
        parts = room + 1;
    }
    double start = j == 0 ? ticks.place(0) - parts * step : ticks.place(j - 1);
    for (int i = 1; i < parts; ++i) places.push_back(start + i * step);
    return places;
}

// Beside ticks up to one decade apart, marks go at 2 to 9 times each power of ten, and at the power itself if it has no
// tick, or at 1, 2 and 5 times if there is no room for these. Beside ticks further apart, they go at the decades.
std::vector<double> logPlaces(const Ticks& ticks, int j, int room) {
    double lowLimit = ticks.axes.getRenderLimit(ticks.axis, 0), highLimit = ticks.axes.getRenderLimit(ticks.axis, 1);
    Interval limits = interval(lowLimit, highLimit, true);
    auto coordinate = [&](int i) { return interval(ticks.value(i), ticks.value(i), true).low; };
    int neighbour = std::clamp(j, 1, std::max(ticks.count - 1, 1));
    double spacing = ticks.count < 2 ? 1 : coordinate(neighbour) - coordinate(neighbour - 1);
    double from = j == 0 ? limits.low - 2 * tolerance : coordinate(j - 1);
    double to = j == ticks.count ? limits.high + 2 * tolerance : coordinate(j);
    bool negative = highLimit <= 0;
    if (negative) {  // powers grow away from zero
        from = -from;
        to = -to;
        std::swap(from, to);
    }
    if (!std::isfinite(from) || !std::isfinite(to) || !isUsableLength(limits.length())) return {};
    const double tick = std::round((j == 0) != negative ? to : from);

    auto marks = [&](std::string_view digits, double stride) {
        std::vector<double> places;
        for (double decade = std::floor(from + tolerance); decade < to; ++decade) {
            if (std::remainder(decade - tick, stride) != 0) continue;
            for (char digit : digits)
                if (double power = decade + std::log10(digit - '0'); power > from + tolerance && power < to - tolerance)
                    places.push_back(((negative ? -power : power) - limits.low) / limits.length());
        }
        return places;
    };
    std::vector<double> places;
    const auto fit = [&] { return places.size() <= static_cast<size_t>(room); };
    if (spacing <= 1 + tolerance)
        for (std::string_view digits : {"123456789", "125"})
            if (places = marks(digits, 1); fit()) return places;
    double stride = std::max(std::ceil((spacing - tolerance) / (room + 1)), 1.0);
    do places = marks("1", stride++);
    while (!fit());
    return places;
}

// The points of one minor mark. They are those of a major tick of half the length.
struct Mark {
    double points[8][3];

    Mark(AxisDescriptor& axes, int axis, const TickGeometryDescriptor& at) {
        int direction = axes.getTickDirectionDimension(axis), third = 3 - axis - direction;
        int bend = axes.getGridBendDimension(axis);
        if (axis == ZAxis) bend = 3 - axis - bend;
        double intercept[3], length = axes.getTickLength() / axes.getRelativeScreenLength(direction) / 2;
        for (int i = 0; i < 3; ++i) intercept[i] = axes.getMainAxesIntercept(axis, i);
        if (axes.getTickDir() == Inward) length = -length;
        double tip = intercept[direction] == 1 ? 1 + length : -length;

        for (auto& point : points) std::copy_n(intercept, 3, point);
        points[at.tip][direction] = tip;
        points[at.oppositeBase][direction] = 1 - intercept[direction];
        points[at.oppositeTip][direction] = 1 - tip;
        points[at.gridBend][bend] = 1 - intercept[bend];
        points[at.gridEnd][direction] = 1 - intercept[direction];
        points[at.gridEnd][third] = 1 - intercept[third];
    }
};

}  // namespace

void calculateMinorTickMarkPos(AxisDescriptor& axes, int axis, const double* normalizedTicks, int n, double* out,
                               const TickGeometryDescriptor& at, int perInterval) {
    const size_t rows = static_cast<size_t>(at.pointsPerTick) * perInterval * (n + 1);
    std::fill_n(out, 3 * rows, std::numeric_limits<double>::quiet_NaN());
    if (n < 1) return;
    const Ticks ticks{axes, axis, n, normalizedTicks};
    const Mark mark(axes, axis, at);
    const int pointCount = std::min(at.pointsPerTick, 8);
    for (int j = 0; j <= n; ++j) {
        std::vector<double> places =
            axes.getScale(axis) == Logarithmic ? logPlaces(ticks, j, perInterval) : linearPlaces(ticks, j, perInterval);
        int used = 0;
        for (double place : places) {
            if (!(place >= -tolerance && place <= 1 + tolerance) || used == perInterval) continue;
            size_t row = static_cast<size_t>(at.pointsPerTick) * (static_cast<size_t>(perInterval) * j + used++);
            for (int p = 0; p < pointCount; ++p)
                for (int d = 0; d < 3; ++d) out[d * rows + row + p] = d == axis ? place : mark.points[p][d];
        }
    }
}

}  // namespace gui_objects::tickpicker
