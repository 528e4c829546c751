// Lowest and highest values of data, for automatic limits and for the bounds of what is drawn.
#include <algorithm>
#include <array>
#include <cmath>
#include <limits>
#include <vector>

#include "object_model/values/conversion.h"

namespace {

constexpr double realMax = std::numeric_limits<double>::max();
constexpr int clipped = -32768;  // stands for a coordinate outside the pixel range
constexpr int lowestStart = 32767, highestStart = -32768;

}  // namespace

void GetRealArrayMinAndMax(const double* data, int count, double limits[2], double nearZero[2]) {
    // Two values at a time and without branches. What is not finite becomes NaN, which wins no comparison. Finite
    // values alone make no NaN, since comparing one would stop a program that has floating-point exceptions switched
    // on.
    using Pair __attribute__((vector_size(16))) = double;
    constexpr Pair most = {realMax, realMax};
    Pair lowest = most, highest = -most, negative = -most, positive = most;
    const auto forPairs = [&](auto add) {
        for (int i = 0; i + 1 < count; i += 2) add(Pair{data[i], data[i + 1]});
        if (count % 2 == 1) add(Pair{data[count - 1], data[count - 1]});
    };
    const auto addToLimits = [&](Pair values) {
        const Pair finite = values - (values - values);
        lowest = finite < lowest ? finite : lowest;
        highest = finite > highest ? finite : highest;
        return finite;
    };
    if (nearZero)
        forPairs([&](Pair values) {
            const Pair finite = addToLimits(values);
            const Pair below = finite < 0 ? finite : -most, above = finite > 0 ? finite : most;
            negative = below > negative ? below : negative;
            positive = above < positive ? above : positive;
        });
    else
        forPairs(addToLimits);
    limits[0] = std::min(lowest[0], lowest[1]);
    limits[1] = std::max(highest[0], highest[1]);
    if (!nearZero) return;
    nearZero[0] = std::max(negative[0], negative[1]);
    nearZero[1] = std::min(positive[0], positive[1]);
}
void GetMatrixMinAndMax(dqArray_tag* array, double limits[2], double nearZero[2]) {
    dqArray_tag* numbers = dqIs(array, dqCHAR) ? nullptr : dqToFullDouble(array);
    if (!numbers) dqErrorMsgIdAndTxt("ZEVRA:qv:dt_conv:GetMatrixMinAndMax:ExpectedNumeric", "Value must be numeric");
    GetRealArrayMinAndMax(dqReals(numbers), dqCount(numbers), limits, nearZero);
    if (numbers != array) dqReleaseArray(numbers);
}

void computePoint3ListBounds(const Real_point3* points, double bounds[4], int count) {
    double left = lowestStart, bottom = lowestStart, right = highestStart, top = highestStart;
    for (const Real_point3* p = points; p != points + count; ++p) {
        if (p->x == clipped || p->y == clipped) continue;
        left = std::min(left, p->x);
        right = std::max(right, p->x);
        bottom = std::min(bottom, p->y);
        top = std::max(top, p->y);
    }
    bounds[0] = left;
    bounds[1] = bottom;
    bounds[2] = right;
    bounds[3] = top;
}
void computePointListRect(const Spoint2* points, zkrect* out, int count) {
    zkrect r = {.top = lowestStart, .left = lowestStart, .bottom = highestStart, .right = highestStart};
    for (const Spoint2* p = points; p != points + count; ++p) {
        if (p->x == clipped || p->y == clipped) continue;
        r.left = std::min<int>(r.left, p->x);
        r.right = std::max<int>(r.right, p->x);
        r.top = std::min<int>(r.top, p->y);
        r.bottom = std::max<int>(r.bottom, p->y);
    }
    *out = r;
}

// Limits of some dimensions from the parts of a line that lie within given limits of the others.
namespace {

using Place = std::array<double, 3>;

class VisiblePart {
public:
    VisiblePart(double limits[6], const int flags[6]) : limits_(limits) {
        for (size_t d = 0; d < 3; ++d) isGiven_[d] = flags[2 * d] || flags[2 * d + 1];
    }
    int givenCount() const { return static_cast<int>(std::count(isGiven_.begin(), isGiven_.end(), true)); }

    bool contains(const Place& p) const {
        return forGiven([&](size_t d) { return p[d] >= low(d) && p[d] <= high(d); });
    }
    bool mayMeet(const Place& a, const Place& b) const {
        return forGiven([&](size_t d) { return std::min(a[d], b[d]) < high(d) && std::max(a[d], b[d]) > low(d); });
    }
    // Whether a line at z = 0 has nothing more to add.
    bool isCompleteForFlatLine() const { return isGiven_[0] && isGiven_[1] && low(2) <= 0 && high(2) >= 0; }
    void extendTo(const Place& p) {
        for (size_t d = 0; d < 3; ++d) {
            if (isGiven_[d]) continue;
            limits_[2 * d] = std::min(low(d), p[d]);
            limits_[2 * d + 1] = std::max(high(d), p[d]);
        }
    }
    // Extends the limits to the point where a segment from outside enters the given limits.
    void extendToEntry(const Place& outside, const Place& towards) {
        double t = 0;
        for (size_t d = 0; d < 3; ++d) {
            if (!isGiven_[d] || (outside[d] >= low(d) && outside[d] <= high(d))) continue;
            double limit = outside[d] < low(d) ? low(d) : high(d);
            t = std::max(t, (limit - outside[d]) / (towards[d] - outside[d]));
        }
        if (t <= 0) return;
        Place entry = towards;  // exactly, where a point lies on a limit: limits a rounding apart leave nothing to see
        if (t < 1)
            for (size_t d = 0; d < 3; ++d) entry[d] = outside[d] + t * (towards[d] - outside[d]);
        extendTo(entry);
    }

private:
    double low(size_t d) const { return limits_[2 * d]; }
    double high(size_t d) const { return limits_[2 * d + 1]; }
    template <class Test>
    bool forGiven(Test test) const {
        for (size_t d = 0; d < 3; ++d)
            if (isGiven_[d] && !test(d)) return false;
        return true;
    }

    double* limits_;
    std::array<bool, 3> isGiven_;
};

bool isFinite(const Place& p) { return std::isfinite(p[0]) && std::isfinite(p[1]) && std::isfinite(p[2]); }

}  // namespace

void ComputeConstrainedDataLimits(double limits[6], const int flags[6], const NReals* x, const NReals* y,
                                  const NReals* z, bool closed) {
    if (x->count != y->count || x->count == 0) return;
    VisiblePart part(limits, flags);
    int given = part.givenCount();
    if (given == 0 || given == 3) {
        dqWarningMsgIdAndTxt("ZEVRA:qv:dt_conv:MissingConstrainingOrUnconstrainingData",
                             "Missing constraining (%d) or unconstraining (%d) data", given, 3 - given);
        return;
    }

    bool hasZ = z && z->count == x->count;
    const auto placeAt = [&](int i) { return Place{x->data[i], y->data[i], hasZ ? z->data[i] : 0}; };
    Place previous = placeAt(closed ? x->count - 1 : 0);
    bool hasPrevious = isFinite(previous);
    for (int i = 0; i < x->count; ++i) {
        Place current = placeAt(i);
        if (!isFinite(current)) {
            hasPrevious = false;
            continue;
        }
        if (!hasPrevious) previous = current;
        bool wasInside = part.contains(previous), isInside = part.contains(current);
        if (wasInside || isInside || part.mayMeet(previous, current)) {
            if (isInside) part.extendTo(current);
            if (!wasInside) part.extendToEntry(previous, current);
            if (!isInside) part.extendToEntry(current, previous);
            if (!hasZ && part.isCompleteForFlatLine()) return;
        }
        previous = current;
        hasPrevious = true;
    }
}
