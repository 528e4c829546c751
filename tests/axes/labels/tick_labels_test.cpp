/*
 * Checks the text of tick labels, which of them show, and where they and the ticks lie in pixels.
 * A test writes limits, scale, ticks or the rectangle straight into the data of a PlainAxes and
 * then calls update, which works out the rest; results read before that call would be stale. A
 * mode of 0 means that the test has set the value itself and update must keep it. A label without
 * room stays in the list as a box of no width, so the index of a box remains the index of its
 * tick. Pixels grow downwards.
 */
#include "axes/labels/tick_labels.h"

#include <gtest/gtest.h>

#include <random>

#include "axes/tick_geometry.h"
#include "tests/axes/plain_axes.h"

using namespace qv::axes;

TEST(TickLabels, ReadAsPeopleWriteNumbers) {
    // The expected text has a space after each label and the common factor at the end. A scale of
    // 1 is logarithmic, where the labels are exponents: 1 to 1e3 reads 0 1 2 3, and negative
    // limits show the exponents of the magnitudes. Automatic limits widen, so 1e58 to 1e60 starts
    // at 0 and ends with 10 times 10^59.
    const struct {
        double low, high;
        int scale;
        const char* labels;
    } cases[] = {
        {0, 1, 0, "0 0.2 0.4 0.6 0.8 1 "},
        {-1, 1, 0, "-1 -0.5 0 0.5 1 "},
        {0, 100000, 0, "0 2 4 6 8 10 x10^4"},
        {0, 10000, 0, "0 2000 4000 6000 8000 10000 "},
        {0.001, 0.002, 0, "1 1.2 1.4 1.6 1.8 2 x10^-3"},
        {1e9 - 1, 1e9 + 1, 0, "0.999999999 0.9999999995 1 1.0000000005 1.000000001 x10^9"},
        {1, 1e3, 1, "0 1 2 3 "},
        {-1e3, -1, 1, "3 2 1 0 "},
        {1e58, 1e60, 0, "0 2 4 6 8 10 x10^59"},
    };
    for (const auto& c : cases) {
        PlainAxes axes({c.low, c.high, 0, 1, 0, 1});
        axes.data.scale[0] = c.scale;
        axes.update();
        EXPECT_EQ(axes.labels(0), c.labels);
    }
}

// Sets the ticks of the x axis only. The list and its values are two blocks from utMalloc, and the
// list is handed over in a TickListPtr, so the caller must not free it.
static void setTicksOf(PlainAxes& axes, const std::vector<double>& values) {
    auto* ticks = static_cast<TickList*>(utMalloc(sizeof(TickList)));
    *ticks = {int32_t(values.size()), static_cast<double*>(utMalloc(values.size() * sizeof(double)))};
    std::copy(values.begin(), values.end(), ticks->values);
    setTicks(axes.render, 0, TickListPtr(ticks));
}

TEST(TickLabels, OfManualTicks) {
    auto labelsOf = [](std::vector<double> values, int scale, double low = 1) {
        PlainAxes axes({low, 100, 0, 1, 0, 1});
        axes.data.scale[0] = scale;
        // With both modes at 0, update keeps the given ticks and the limits from low to 100.
        axes.data.tickMode[0] = axes.data.limitMode[0] = 0;
        setTicksOf(axes, values);
        axes.update();
        return axes.labels(0);
    };
    // The tick at 0.1 lies below the lower limit of 1 and gets no label; 1, 10 and 100 become 0, 1
    // and 2.
    EXPECT_EQ(labelsOf({0.1, 1, 10, 100}, 1), "0 1 2 ") << "powers of ten become exponents";
    // As 2 is no power of ten, all ticks are written as plain numbers.
    EXPECT_EQ(labelsOf({1, 2, 10}, 1), "1 2 10 ");
    // Values so far apart share no factor, so each is written on its own, with 0.3333333 shortened
    // to 0.3333.
    EXPECT_EQ(labelsOf({3e-20, 0.00005, 0.3333333, 20}, 1, 1e-20), "3e-20 0.00005 0.3333 20 ");
    EXPECT_EQ(labelsOf({0, 5, 7.25, 300}, 0), "5 7.25 ");
    // Of the 40000 ticks only three lie within the limits, and the property holds the labels of
    // these alone: 3.9001 times 10^4 is 39001.
    host().run("f = figure; a = axes('XLim', [39000 39002], 'XTick', 1:40000); labels = get(a, 'XTickLabel');");
    EXPECT_EQ(host().value("labels"), "{'3.9'; '3.9001'; '3.9002'}");
    host().run("delete(f)");
}

// A reader takes the number of the label, times the factor or as a power of ten.
TEST(TickLabels, ReadBackAreTheValuesOfTheirTicks) {
    // The fixed seed gives the same cases in each run, so that a failure can be repeated.
    std::mt19937 random(1);
    const auto between = [&](double low, double high) { return std::uniform_real_distribution(low, high)(random); };
    PlainAxes axes;
    for (int i = 0; i < 600; ++i) {
        // Every fifteenth round is both logarithmic and manual, which makes 40 of the 600.
        const bool isLog = i % 3 == 0, isManual = i % 5 == 0;
        // The condition is the whole of isLog || i % 2: logarithmic axes stay positive, and the
        // others are negative in even rounds.
        const double low = (isLog || i % 2 ? 1 : -1) * std::pow(10, between(-12, 12));
        // From a hundred-millionth of the lower limit, which needs many decimals, to ten thousand
        // times as much.
        const double length = std::abs(low) * std::pow(10, between(-8, 4));
        // The same axes serve all rounds, so each round must set the scale and both modes again.
        axes.data.scale[0] = isLog;
        axes.data.limitMode[0] = 0;
        axes.data.tickMode[0] = !isManual;
        axes.render.renderLimits[0][0] = low;
        axes.render.renderLimits[0][1] = low + length;
        // The three ticks rise and lie unevenly within the limits: the second in the first three
        // tenths of the range, the third beyond four tenths.
        if (isManual) setTicksOf(axes, {low, low + between(0, 0.3) * length, low + between(0.4, 0.9) * length});
        axes.update();

        const int count = axes.render.numTicksInRange[0];
        // Skips the ticks below the lower limit, so that ticks[k] belongs to the label k.
        const double* ticks = axes.render.ticks[0]->values + axes.render.offsetToGoodTick[0];
        const double factor = std::pow(10, axes.render.tickLabelScaleFactorExponent[0]);
        ASSERT_EQ(axes.render.tickLabels[0].getCount(), count);
        for (int k = 0; k < count; ++k) {
            const std::string label = tickLabel(axes.render, 0, k);
            const double number = std::stod(label);
            const double value = showsExponents(axes.render, 0) ? std::pow(10, number) : number * factor;
            // The error allowed is about one percent of the distance to the nearer neighbour, so
            // that a reader cannot mistake one tick for another: 0.00202 for ticks 0.2 apart. A
            // tick without neighbours is measured by the whole range or, on a logarithmic axis, by
            // its own value.
            double step = isLog ? std::abs(ticks[k]) : length;
            if (k > 0) step = std::min(step, ticks[k] - ticks[k - 1]);
            if (k < count - 1) step = std::min(step, ticks[k + 1] - ticks[k]);
            EXPECT_NEAR(value, ticks[k], 0.0101 * step) << label << " in " << axes.labels(0);
        }
    }
}

TEST(TickLabels, NeverOverlap) {
    const struct {
        double low, high;
        int scale = 0, width = 0;
    } limits[] = {
        {0, 1},
        {-0.003, 0.004},
        {-9999, 9999},
        {1, 1e30, 1},
        {2, 8, 1},
        {1e12, 1e12 + 1000, 0, 400},
        {1e9 - 1, 1e9 + 1, 0, 400},  // ten decimals need their room
    };
    const zkrect places[] = {{31, 73, 374, 507}, {10, 60, 130, 180}, {5, 50, 900, 1500}};
    for (const auto& c : limits)
        for (const zkrect& place : places)
            for (int axis : {0, 1}) {
                // The places are 434, 120 and 1450 pixels wide, so a width of 400 leaves out only
                // the second.
                if (place.right - place.left < c.width) continue;
                PlainAxes axes;
                axes.render.renderLimits[axis][0] = c.low;
                axes.render.renderLimits[axis][1] = c.high;
                axes.data.scale[axis] = c.scale;
                axes.render.positionRect = place;
                axes.update();
                const auto boxes = axes.labelBoxes(axis);
                // With fewer than two boxes the loop below would compare nothing and pass.
                ASSERT_GE(boxes.size(), 2u);
                for (size_t i = 1; i < boxes.size(); ++i)
                    EXPECT_FALSE(guiSectRect(&boxes[i - 1], &boxes[i])) << axes.labels(axis) << place.right;
                // The labels of x lie below the rectangle, those of y to the left of it.
                EXPECT_TRUE(axis == 0 ? boxes[0].top >= place.bottom : boxes[0].right <= place.left)
                    << axes.labels(axis);
            }
}

// Where not all have room, every second or third shows.
TEST(TickLabels, StandAtEvenDistances) {
    // Plots from 20 to 299 pixels in steps of 3 pass through the sizes at which labels begin to
    // drop out.
    for (const auto& [low, high] : {std::pair{0.0, 900.0}, {-400.0, 300.0}, {0.0, 0.7}, {-3000.0, 9000.0}})
        for (int16_t size = 20; size < 300; size += 3) {
            PlainAxes axes({low, high, low, high, 0, 1});
            axes.render.positionRect = {10, 60, int16_t(10 + size), int16_t(60 + size)};
            axes.update();
            for (int axis : {0, 1}) {
                std::vector<int> shown;
                const auto boxes = axes.labelBoxes(axis);
                for (int k = 0; k < int(boxes.size()); ++k)
                    if (boxes[k].left != boxes[k].right) shown.push_back(k);
                // Labels at the ticks 0, 2, 4 and 6 pass, those at 0, 2 and 5 do not. Fewer than
                // three have no second distance to compare.
                for (size_t i = 2; i < shown.size(); ++i)
                    EXPECT_EQ(shown[i] - shown[i - 1], shown[1] - shown[0]) << axes.labels(axis) << " in " << size;
            }
        }
}

TEST(TickLabels, OfDifferentAxesCanBeRead) {
    const struct {
        double azimuth, elevation;
        zkrect place = {31, 73, 374, 507};
        double low = -2, high = 2;
    } views[] = {
        {0, 90, {10, 60, 130, 180}, -1500, 0},  // corners of a flat view
        {90, 90, {10, 60, 130, 180}, -1500, 0},
        {-37.5, 0},  // the ends of x and y meet in one point
        {5, 0},      // y is too short for its labels
        {0, 90, {10, 60, 20, 70}},
    };
    for (const auto& v : views) {
        PlainAxes axes({v.low, v.high, v.low, v.high, v.low, v.high});
        axes.render.positionRect = v.place;
        axes.look(v.azimuth, v.elevation);
        axes.update();
        std::vector<zkrect> shown;
        for (int axis : {0, 1, 2})
            for (zkrect label : axes.labelBoxes(axis)) {
                // The box includes the space between the top of a capital and the top of the line.
                // Digits leave it empty, so only overlaps below it make a label hard to read.
                label.top += wm_StringHeight(axes.window) - wm_StringCapHeight(axes.window);
                if (label.left == label.right) continue;
                for (const zkrect& other : shown)
                    EXPECT_FALSE(guiSectRect(&label, &other)) << v.azimuth << ", " << v.elevation << ": " << axis;
                shown.push_back(label);
            }
        // Hiding all labels would avoid every overlap, so some must remain.
        EXPECT_GE(shown.size(), 2u) << v.azimuth << ", " << v.elevation;
    }
}

// A label that would touch one of another axis moves inwards instead of disappearing.
TEST(TickLabels, StandAtBothEndsOfAnAxis) {
    for (const auto& [azimuth, elevation] : {std::pair{0.0, 90.0}, {-37.5, 30.0}}) {
        PlainAxes axes({-2, 2, -2, 2, -2, 2});
        axes.render.positionRect = {10, 60, 130, 180};
        axes.look(azimuth, elevation);
        axes.update();
        // Seen straight from above, the z axis has no labels to look at.
        for (int axis = 0; axis < (elevation == 90 ? 2 : 3); ++axis) {
            const auto boxes = axes.labelBoxes(axis);
            for (const zkrect& end : {boxes.front(), boxes.back()}) EXPECT_LT(end.left, end.right) << axis;
        }
    }
}

TEST(TickLabels, ManualOnesRepeat) {
    PlainAxes axes({0, 1, 0, 1, 0, 1});
    // Keeps update from replacing the strings below with numbers.
    axes.data.tickLabelMode[0] = 0;
    NStrings two(2);
    two.setStringAt(0, "a");
    two.setStringAt(1, "wide");
    axes.render.tickLabels[0] = two;
    axes.update();
    const auto boxes = axes.labelBoxes(0);
    EXPECT_GT(boxes[1].right - boxes[1].left, boxes[0].right - boxes[0].left);
    // The strings start again after the second, so the third tick has "a" and the same width as
    // the first. The list itself still holds only two.
    EXPECT_EQ(boxes[2].right - boxes[2].left, boxes[0].right - boxes[0].left);
    EXPECT_EQ(axes.labels(0), "a wide ");
    axes.render.offsetToGoodTick[0] = 1;  // the first tick lies outside the limits, and its label with it
    EXPECT_EQ(qv::axes::tickLabel(axes.render, 0, 0), "wide");
}

TEST(TickLabels, MinorTicksOfLogAxes) {
    PlainAxes axes({1, 100, 0, 1, 0, 1});
    axes.data.scale[0] = 1;
    axes.update();
    ASSERT_NE(axes.render.minorTickPixels[0], nullptr);
    // The y axis is linear and gets no minor ticks.
    EXPECT_EQ(axes.render.minorTickPixels[1], nullptr);
    // The points are stored interval by interval. The first interval lies before the tick at 1,
    // and skipping it leads to the minor tick at 2.
    const Spoint2 two = axes.render.minorTickPixels[0][minorTicksPerInterval * pointsPerTick];
    EXPECT_NEAR(two.x, axes.pixel(2, 0, 0).x, 1);
}

TEST(TickLabels, TicksPointInwardsInAFlatView) {
    PlainAxes axes;
    axes.update();
    EXPECT_EQ(axes.data.tickDir, 1);
    // The tip is higher than the base, so the tick on the lower edge points into the plot. In
    // space it is lower, and the direction changes with the view without being set.
    EXPECT_LT(axes.render.tickPixels[0][tickTip].y, axes.render.tickPixels[0][tickBase].y);
    axes.look(-37.5, 30);
    axes.update();
    EXPECT_EQ(axes.data.tickDir, 0);
    EXPECT_GT(axes.render.tickPixels[0][tickTip].y, axes.render.tickPixels[0][tickBase].y);
}
