/*
 * Checks how limits and aspect ratios determine each other and how data is mapped into the unit
 * cube. One model of an axes serves both proxies of the ratio computation, which reads limits and
 * modes from it and writes ratios, limits and stretch marks back. Since the results stay in the
 * model, consecutive steps of a test build on each other. A second, local proxy collects the
 * offsets of the normalizing transform.
 */
#include "platform/geometry/dataspace.h"

#include <gtest/gtest.h>

#include <cmath>

using namespace gui_objects;
using namespace gui_objects::data_space_utils;

namespace {

struct TestAxes : RenderLimitsProxy, AxisLimitsProxy {
    double limits[3][2] = {{0, 4}, {0, 2}, {0, 1}};
    bool manual[3] = {}, log[3] = {}, distinct[3] = {true, true, true}, stretched[3] = {};
    bool automaticBox = true, automaticData = true;
    Point3d box{1, 1, 1}, data{1, 1, 1};

    double getRenderLimit(int axis, int end) override { return limits[axis][end]; }
    // Writes the same array that both limit getters read, so stretched limits are seen by whatever
    // asks next.
    void setRenderLimits(int axis, double low, double high) override {
        limits[axis][0] = low;
        limits[axis][1] = high;
    }
    void setLimitsStretched(int axis, bool on) override { stretched[axis] = on; }
    bool hasDistinctLimits(int axis) override { return distinct[axis]; }
    void setLimits(int, double, double) override {}
    double getLimit(int axis, int end) override { return limits[axis][end]; }
    bool isLimitManual(int axis) override { return manual[axis]; }
    bool isLogScale(int axis) override { return log[axis]; }
    Vector3d getPlotBoxAspectRatio() override { return Vector3d(box); }
    void setPlotBoxAspectRatio(const Point3d& p) override { box = p; }
    Vector3d getDataAspectRatio() override { return Vector3d(data); }
    void setDataAspectRatio(const Point3d& p) override { data = p; }
    bool isPlotBoxAspectRatioModeAuto() override { return automaticBox; }
    bool isDataAspectRatioModeAuto() override { return automaticData; }
    // The computation is not expected to call this, so a call fails the test.
    void setAspectRatio(double, double) override { ADD_FAILURE(); }
};

#define EXPECT_TRIPLE(p, a, b, c) \
    EXPECT_NEAR((p).x, a, 1e-9);  \
    EXPECT_NEAR((p).y, b, 1e-9);  \
    EXPECT_NEAR((p).z, c, 1e-9)

}  // namespace

TEST(Interval, ShowsWhatALogAxisCan) {
    const struct {
        double low, high, from, to;
    } cases[] = {
        {0.1, 100, -1, 2}, {-100, -0.1, -2, 1}, {-5, 100, 1, 2}, {-100, 0, -2, -1}, {0, 0, 0, 1},
    };
    for (const auto& c : cases) {
        Interval place = interval(c.low, c.high, true);
        EXPECT_DOUBLE_EQ(place.low, c.from) << c.low << " " << c.high;
        EXPECT_DOUBLE_EQ(place.high, c.to) << c.low << " " << c.high;
    }
}

TEST(AspectRatios, FollowWhicheverIsGiven) {
    TestAxes axes;
    axes.box = {7, 7, 7};
    computeAspectRatios(axes, axes);
    EXPECT_TRIPLE(axes.box, 1, 1, 1);
    // The data ratio is the length of each axis divided by its box ratio: 4, 2 and 1 over a cube.
    // With the box 4, 1, 1 below it becomes 1, 2, 1.
    EXPECT_TRIPLE(axes.data, 4, 2, 1);

    axes.automaticBox = false;
    axes.box = {4, 1, 1};
    computeAspectRatios(axes, axes);
    EXPECT_TRIPLE(axes.data, 1, 2, 1);

    axes.automaticBox = true, axes.automaticData = false;
    axes.data = {1, 1, 1};
    axes.distinct[2] = false;  // a flat plot: its depth does not count
    computeAspectRatios(axes, axes);
    // Lengths 4 and 2 give 2 to 1. The third value is 2 as well, not the half that the length of z
    // would give.
    EXPECT_TRIPLE(axes.box, 2, 1, 2);
}

TEST(AspectRatios, StretchAutomaticLimitsWhenBothAreGiven) {
    TestAxes axes;
    axes.automaticBox = axes.automaticData = false;
    axes.manual[2] = true;
    computeAspectRatios(axes, axes);
    // Equal ratios ask for equal lengths. The longest axis has 4, so y grows from 2 to 4 around
    // its middle at 1, while z is manual and keeps its limits.
    EXPECT_EQ(axes.limits[1][0], -1);
    EXPECT_EQ(axes.limits[1][1], 3);
    EXPECT_EQ(axes.limits[2][1], 1);
    EXPECT_FALSE(axes.stretched[0]);
    EXPECT_TRUE(axes.stretched[1]);
    EXPECT_FALSE(axes.stretched[2]);
}

TEST(AspectRatios, LeaveUnusableLimitsAlone) {
    // An empty, an undefined and an infinite range all leave the ratio as it was.
    for (double high : {0.0, std::nan(""), HUGE_VAL}) {
        TestAxes axes;
        axes.limits[0][1] = high;
        axes.data = {3, 2, 1};
        computeAspectRatios(axes, axes);
        EXPECT_TRIPLE(axes.data, 3, 2, 1);
    }
}

TEST(NormalizingTransform, PutsTheLimitsIntoTheCube) {
    struct : TransformProxy {
        double offset[3];
        void setScale(int, double value) override { EXPECT_EQ(value, 1); }
        void setOffset(int axis, double value) override { offset[axis] = value; }
        void setAxisFlag(int axis, bool value) override { EXPECT_EQ(value, log[axis]); }
    } axes;
    const double low[3] = {10, 0.01, -5}, high[3] = {20, 100, NAN};
    for (int i = 0; i < 3; ++i) {
        axes.low[i] = low[i], axes.high[i] = high[i];
        axes.log[i] = i == 1, axes.reverse[i] = i == 0;
    }
    Matrix4x4d m = makeNormalizingTransform(axes);
    // The caller subtracts the offsets itself and passes logarithms on a log axis, so the 1 in y
    // stands for the value 10.
    Point3d p = m.transform({12 - axes.offset[0], 1 - axes.offset[1], -5 - axes.offset[2]});
    // x is 0.2 of the way from 10 to 20, reversed to 0.8. y is (1 + 2) / 4 = 0.75 between the
    // logarithms -2 and 2. z sits on its lower limit and stays 0 despite the NaN above.
    EXPECT_TRIPLE(p, 0.8, 0.75, 0);
}
