/*
 * Checks how axis limits are widened to readable ticks, how many ticks result, and where the minor
 * ticks between them lie. TestAxes answers the queries of the tick functions from plain fields and
 * stores the limits, ticks, count and offset that they set. Most tests go through shown(), which
 * rounds the limits, computes the ticks and prints both as one line of text to compare. The minor
 * tick tests call shown() first too, because their calculation is given the count that it leaves
 * behind. They print or read places normalized to the length of the axis.
 */
#include "platform/geometry/ticks.h"

#include <gtest/gtest.h>

#include <cmath>
#include <limits>
#include <sstream>
#include <string>
#include <vector>

#include "platform/core/utilities.h"

using namespace gui_objects::tickpicker;

namespace {

// A test axes of which only the x axis is used.
struct TestAxes : AxisDescriptor {
    // Index 0 is the low end and 1 the high end. The largest double in nearZero means that no data
    // value near zero is known, so a log axis whose limit is not positive must find another lower
    // limit.
    double limits[2], nearZero[2] = {-std::numeric_limits<double>::max(), std::numeric_limits<double>::max()};
    // Scale 0 is linear and 1 logarithmic. The number of ticks there is room for is in most, and
    // limitChanges counts the calls of setAutoLimits.
    int scale = 0, most = 7, limitChanges = 0;
    bool automaticLimits = true, automaticTicks = true, stretched = false;
    // The ticks within the limits are ticks[offset] up to ticks[offset + count - 1]. The list
    // itself may hold more on either side.
    int count = 0, offset = 0;
    std::vector<double> ticks;

    TestAxes(double low, double high, int scale = 0) : limits{low, high}, scale(scale) {}

    bool isLimitModeAuto(int) override { return automaticLimits; }
    int getScale(int axis) override { return axis == 0 ? scale : 0; }
    bool isLimitsStretched(int) override { return stretched; }
    // Axes other than x run from 0 to 1, since the index of the end serves as the limit.
    double getRenderLimit(int axis, int end) override { return axis == 0 ? limits[end] : end; }
    void estimateTickCounts(int, int* fewest, int* greatest) override { *fewest = 3, *greatest = most; }
    double getNearZeroLimit(int, int end) override { return nearZero[end]; }
    void setRenderLimit(int axis, int end, double value) override {
        EXPECT_EQ(axis, 0);
        limits[end] = value;
    }
    // The new limits must have been stored through setRenderLimit before this call, or the
    // comparisons fail.
    void setAutoLimits(int, double low, double high) override {
        ++limitChanges;
        EXPECT_EQ(low, limits[0]);
        EXPECT_EQ(high, limits[1]);
    }
    void setNumTicksInRange(int axis, int value) override {
        if (axis == 0) count = value;
    }
    void setOffsetToGoodTick(int axis, int value) override {
        if (axis == 0) offset = value;
    }
    void setTickPickerScratch(int, int) override { ADD_FAILURE(); }
    // The list and its values belong to this method from here on. Both are freed for the other
    // axes too, although only the x ticks are copied, and the values must go before the list that
    // points to them.
    void setAutoTicks(int axis, TickList* list) override {
        if (axis == 0) ticks.assign(list->values, list->values + list->count);
        utFree(list->values);
        utFree(list);
    }
    int getMainAxesIntercept(int, int) override { return 0; }
    double getRelativeScreenLength(int axis) override { return axis == 1 ? 0.5 : 1; }
    int getTickDir() override { return 1; }
    double getTickLength() override { return 0.01; }
    int getTickDirectionDimension(int axis) override { return axis == 1 ? 0 : 1; }
    bool isTickModeAuto(int) override { return automaticTicks; }
    // The checked access turns an index outside the list into an exception instead of a stray
    // read.
    double getTickValue(int, int i) override { return ticks.at(i); }
    int getNumTicks(int) override { return static_cast<int>(ticks.size()); }
    int getOffsetToGoodTick(int) override { return offset; }
    void incrementNumTicksInRange(int) override { ++count; }
    int getNumTicksInRange(int) override { return count; }

    // The limits come first because the ticks are chosen for the limits as rounded. Fifteen digits
    // show 1e12 + 7 in full, yet hide the last bits of a product such as 3 * 0.2, which would
    // otherwise print as 0.600000000000000089.
    std::string shown() {
        nicefyLimits(*this);
        computeAxisTicks(*this, 3, 11);
        std::ostringstream text;
        text.precision(15);
        text << "[" << limits[0] << " " << limits[1] << "]";
        for (int i = 0; i < count; ++i) text << " " << ticks.at(offset + i);
        return text.str();
    }
};

}  // namespace

// Limits of 0.13 and 9.7 widen to 0 and 10, and a step of 2 then gives six ticks. The range at
// 1e12 keeps its limits, so its last tick lies 1 below the upper one. Each case runs twice on the
// same axes: limits that are already rounded must stay as they are, or they would creep outwards
// with every redraw.
TEST(Ticks, LimitsEndOnTicksThatReadWell) {
    const struct {
        double low, high;
        const char* shown;
    } cases[] = {
        {0, 1, "[0 1] 0 0.2 0.4 0.6 0.8 1"},
        {4, 6, "[4 6] 4 4.5 5 5.5 6"},  // constant data at 5
        {-1, 1, "[-1 1] -1 -0.5 0 0.5 1"},
        {0, 100000, "[0 100000] 0 20000 40000 60000 80000 100000"},
        {0.001, 0.002, "[0.001 0.002] 0.001 0.0012 0.0014 0.0016 0.0018 0.002"},
        {0.13, 9.7, "[0 10] 0 2 4 6 8 10"},
        {15, 25, "[15 25] 15 20 25"},
        {1.1e-9, 3.9e-9, "[1e-09 4e-09] 1e-09 1.5e-09 2e-09 2.5e-09 3e-09 3.5e-09 4e-09"},
        {1e12, 1e12 + 7, "[1000000000000 1000000000007] 1000000000000 1000000000002 1000000000004 1000000000006"},
        {-1e300, 1e300, "[-1e+300 1e+300] -1e+300 -5e+299 0 5e+299 1e+300"},
    };
    for (const auto& c : cases) {
        TestAxes axes(c.low, c.high);
        // From 15 to 25 a step of 2 would run from 14 to 26 and need 7 ticks. With room for only 6
        // the step becomes 5, which gives 15, 20 and 25.
        axes.most = c.low == 15 ? 6 : 7;
        EXPECT_EQ(axes.shown(), c.shown);
        // The first run may have changed the limits, so the count starts again for the second.
        axes.limitChanges = 0;
        EXPECT_EQ(axes.shown(), c.shown) << "the second time";
        EXPECT_EQ(axes.limitChanges, 0) << c.shown;
    }
}

TEST(Ticks, AlwaysThreeToEleven) {
    for (double low : {0.0, 1.0, -3.7, 1e-9, 1e12, -1e12})
        for (double length : {1e-3, 0.7, 3.0, 4.1, 9.9, 12345.0, 1e13, 1e-300})
            for (int most : {3, 4, 7, 11}) {  // as many as there is room for
                // Leaves out ranges too narrow for the size of their numbers: at 1e12 a length
                // must be at least 100, so 12345 stays and 9.9 goes. With a low limit of 0 even
                // 1e-300 is tried.
                if (length < std::abs(low) * 1e-10) continue;
                TestAxes axes(low, low + length);
                axes.most = most;
                std::string shown = axes.shown();
                EXPECT_GE(axes.count, 3) << shown;
                // Where there is room for only 3 or 4 ticks, up to 7 are still accepted.
                EXPECT_LE(axes.count, std::max(most, 7)) << shown;
                // Only with room for 11 ticks must the first and last tick equal the limits, and
                // then to the last bit.
                if (most < 11) continue;
                EXPECT_EQ(axes.ticks.front(), axes.limits[0]) << shown;
                EXPECT_EQ(axes.ticks.back(), axes.limits[1]) << shown;
            }
}

// Automatic log limits move out to whole powers of ten, so 0.5 and 50 become 0.1 and 100. Thirty
// decades are too many for a tick each, so the ticks stand five decades apart. Negative limits
// mirror this: -500 and -2 become -1000 and -1.
TEST(Ticks, LogAxes) {
    const struct {
        double low, high;
        const char* shown;
    } cases[] = {
        {0.5, 50, "[0.1 100] 0.1 1 10 100"},
        {2, 8, "[1 10] 1 10"},
        {1e-15, 1e15, "[1e-15 1e+15] 1e-15 1e-10 1e-05 1 100000 10000000000 1e+15"},
        {-500, -2, "[-1000 -1] -1000 -100 -10 -1"},
        {0, 300, "[10 1000] 10 100 1000"},  // no data to go by: from a tenth of the high limit
    };
    for (const auto& c : cases) EXPECT_EQ(TestAxes(c.low, c.high, 1).shown(), c.shown);

    // A low limit of -3 has no place on a log axis with a positive high limit. The value 0.5 near
    // zero takes its place and is rounded down to 0.1, while 8 is rounded up to 10.
    TestAxes fromData(-3, 8, 1);
    fromData.nearZero[1] = 0.5;
    EXPECT_EQ(fromData.shown(), "[0.1 10] 0.1 1 10");
}

// Ticks must fit inside manual limits: from 0.1 to 0.95 the first is 0.2 and the last 0.8. Between
// 2 and 8 there is no power of ten, so whole numbers serve. A low limit of 0 on a log axis is
// still replaced, by a tenth of the high one, but without a call of setAutoLimits.
TEST(Ticks, ManualLimitsStay) {
    const struct {
        double low, high;
        int scale;
        const char* shown;
    } cases[] = {
        {0.1, 0.95, 0, "[0.1 0.95] 0.2 0.4 0.6 0.8"},
        {2, 8, 1, "[2 8] 2 3 4 5 6 7 8"},
        {5, 20, 1, "[5 20] 10"},  // 5 and 20 would both be labelled 10 to the 1
        {0, 10, 1, "[1 10] 1 10"},
    };
    for (const auto& c : cases) {
        TestAxes axes(c.low, c.high, c.scale);
        axes.automaticLimits = false;
        EXPECT_EQ(axes.shown(), c.shown);
        EXPECT_EQ(axes.limitChanges, 0);
    }
}

TEST(Ticks, ManualTicksInRange) {
    TestAxes axes(1, 2);
    axes.automaticTicks = axes.automaticLimits = false;
    // Limits of 1 and 2 select the three ticks from index 2 on, both ends included.
    axes.ticks = {0, 0.5, 1, 1.5, 2, 2.5};
    EXPECT_EQ(axes.shown(), "[1 2] 1 1.5 2");
    axes.ticks = {5, 6};
    EXPECT_EQ(axes.shown(), "[1 2]");

    // More ticks than 16 bits can count, so a count or offset stored in a short would show here.
    axes.ticks.resize(70000);
    for (int i = 0; i < 70000; ++i) axes.ticks[i] = 1 + i / 70000.0;
    computeAxisTicks(axes, 3, 11);
    EXPECT_EQ(axes.count, 70000);
    // Tick 63000 is 1 + 63000 / 70000 = 1.9, the first that is not below the new limit.
    axes.limits[0] = 1.9;
    computeAxisTicks(axes, 3, 11);
    EXPECT_EQ(axes.offset, 63000);
}

// Equal, NaN, infinite and reversed limits, and a pair whose difference overflows to infinity. The
// calls must come to an end and leave the high limit alone; what ticks they choose is not checked.
TEST(Ticks, SurviveLimitsThatAreNoLimits) {
    for (int scale : {0, 1})
        for (auto [low, high] : {std::pair{1.0, 1.0}, {NAN, 1.0}, {0.0, HUGE_VAL}, {2.0, 1.0}, {-1.7e308, 1.7e308}}) {
            TestAxes axes(low, high, scale);
            axes.shown();
            EXPECT_EQ(axes.limits[1], high);
        }
}

// The room follows from the length of the axis, whatever its direction: 434 across allows 9 ticks
// and 342 downwards 10. A length of 0 still gives the least number, 3, and 32000 is held at the
// greatest, 11.
TEST(EstimateNumberOfTicks, LeavesRoomBetweenLabels) {
    const struct {
        Spoint2 end;
        int most;
    } cases[] = {
        {{434, 0}, 9},
        {{0, -342}, 10},
        {{0, 0}, 3},
        {{32000, 0}, 11},
    };
    for (const auto& c : cases) {
        int fewest, most;
        estimateNumberOfTicks(&fewest, &most, 3, 11, {0, 0}, c.end, 30, 42, false);
        EXPECT_EQ(fewest, 3);
        EXPECT_EQ(most, c.most);
    }
}

namespace {

// Positions of the minor ticks along the axis, in intervals.
std::string minorPlaces(TestAxes& axes, const std::vector<double>& normalized) {
    constexpr TickGeometryDescriptor at{0, 1, 2, 3, 4, 5, 8};
    // Three coordinates, one after the other, each with 72 values per interval: 9 minor ticks of 8
    // points. There is one interval more than there are ticks, for the stretches before the first
    // and after the last.
    std::vector<double> out(3 * 72 * (axes.count + 1));
    calculateMinorTickMarkPos(axes, 0, normalized.data(), axes.count, out.data(), at, 9);
    std::ostringstream text;
    text.precision(3);
    for (int j = 0; j <= axes.count; ++j) {
        // Slots without a minor tick hold NaN. Only the first point of each tick is read, from the
        // first coordinate, which is the place along x.
        for (int i = 0; i < 9; ++i)
            if (double place = out[72 * j + 8 * i]; !std::isnan(place)) text << place << " ";
        text << "| ";
    }
    return text.str();
}

}  // namespace

// The tick at -0.2 lies outside the limits, so the offset is 1 and the count 3, while the
// normalized places still include it. Quarters of the spacing 0.4 give steps of 0.1, and after the
// last tick they stop at 1. On a log axis the minor ticks are the multiples 2 to 9, the first at
// log10(2) / 2 = 0.151. Where ticks are five decades apart, they are the powers of ten between.
TEST(MinorTicks, DivideTheSpacing) {
    TestAxes axes(0, 0.5);
    axes.automaticLimits = false;
    axes.automaticTicks = false;
    axes.ticks = {-0.2, 0, 0.2, 0.4};
    axes.shown();
    EXPECT_EQ(minorPlaces(axes, {-0.4, 0, 0.4, 0.8}), "| 0.1 0.2 0.3 | 0.5 0.6 0.7 | 0.9 1 | ");

    TestAxes tens(1, 100, 1);
    tens.shown();
    EXPECT_EQ(minorPlaces(tens, {0, 0.5, 1}),
              "| 0.151 0.239 0.301 0.349 0.389 0.423 0.452 0.477 | "
              "0.651 0.739 0.801 0.849 0.889 0.923 0.952 0.977 | | ");

    TestAxes wide(1, 1e10, 1);
    wide.most = 3;
    wide.shown();
    EXPECT_EQ(minorPlaces(wide, {0, 0.5, 1}), "| 0.1 0.2 0.3 0.4 | 0.6 0.7 0.8 0.9 | | ");
}

// Before the first and after the last tick the pattern goes on to the limit, but only nine slots
// are there, so long stretches get coarser. Before 500 the places are those of 1, 2, 5, 10, 20,
// 50, 100 and 200, and after it 600 to 1000. From 10 to 1e5 only powers of ten remain. With ticks
// 0 and 1, steps of 0.2 lie between them, but steps of 1 lead on to 10. The order within a stretch
// may run against the axis, as the negative case shows.
TEST(MinorTicks, ReachTheLimitsThatTicksDoNotReach) {
    const struct {
        double low, high;
        int scale;
        std::vector<double> ticks, normalized;
        const char* places;
    } cases[] = {
        {1,
         100,
         1,
         {10, 20},
         {0.5, 0.651},
         "0 0.151 0.239 0.301 0.349 0.389 0.423 0.452 0.477 | | 0.739 0.801 0.849 0.889 0.923 0.952 0.977 1 | "},
        {1, 1e3, 1, {500}, {0.9}, "0 0.1 0.233 0.333 0.434 0.566 0.667 0.767 | 0.926 0.948 0.968 0.985 1 | "},
        {1, 1e5, 1, {1, 10}, {0, 0.2}, "| 0.0602 0.0954 0.12 0.14 0.156 0.169 0.181 0.191 | 0.4 0.6 0.8 1 | "},
        {-100,
         -1,
         1,
         {-20, -10},
         {0.349, 0.5},
         "0.261 0.199 0.151 0.111 0.0775 0.0485 0.0229 0 | | 1 0.849 0.761 0.699 0.651 0.611 0.577 0.548 0.523 | "},
        {0, 10, 0, {0, 1}, {0, 0.1}, "| 0.02 0.04 0.06 0.08 | 0.2 0.3 0.4 0.5 0.6 0.7 0.8 0.9 1 | "},
        {0,
         10,
         0,
         {2, 4, 6},
         {0.2, 0.4, 0.6},
         "0.05 0.1 0.15 | 0.25 0.3 0.35 | 0.45 0.5 0.55 | 0.65 0.7 0.75 0.8 0.85 0.9 0.95 1 | "},
    };
    for (const auto& c : cases) {
        TestAxes axes(c.low, c.high, c.scale);
        axes.automaticLimits = axes.automaticTicks = false;
        axes.ticks = c.ticks;
        axes.shown();
        EXPECT_EQ(minorPlaces(axes, c.normalized), c.places);
    }
}

TEST(MinorTicks, AreHalfAsLongAsTicks) {
    TestAxes axes(0, 1);
    axes.shown();
    constexpr TickGeometryDescriptor at{0, 1, 2, 3, 4, 5, 8};
    std::vector<double> normalized{0, 0.2, 0.4, 0.6, 0.8, 1}, out(3 * 72 * 7);
    calculateMinorTickMarkPos(axes, 0, normalized.data(), 6, out.data(), at, 9);
    // Reads point p in dimension d. Seven intervals of 72 make up one dimension, and the added 72
    // skips the interval before the first tick, so point 0 begins the first minor tick after 0.
    auto point = [&](int p, int d) { return out[d * 72 * 7 + 72 + p]; };
    // The ticks point into the box along y, whose screen length is half of the longest.
    EXPECT_DOUBLE_EQ(point(1, 1), 0.01);
    // Points 2 and 3 are the same mark at the opposite edge, from 1 inwards to 0.99.
    EXPECT_DOUBLE_EQ(point(2, 1), 1);
    EXPECT_DOUBLE_EQ(point(3, 1), 0.99);
    EXPECT_DOUBLE_EQ(point(4, 1), 1);
    // Points 4 and 5 span the depth of the box, from 0 to 1 in the third dimension.
    EXPECT_DOUBLE_EQ(point(4, 2), 0);
    EXPECT_DOUBLE_EQ(point(5, 2), 1);
    // A quarter of the spacing 0.2.
    EXPECT_DOUBLE_EQ(point(7, 0), 0.05);
}
