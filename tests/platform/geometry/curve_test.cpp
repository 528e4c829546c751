/*
 * Tests whether a click or an area finds a curve, using a descriptor with fixed pixel points in
 * place of a real line. The descriptor supplies bounds, clipping, tolerance and marker size, and
 * receives the depth of a hit. isHit() passes a rectangle on to the search, and a click is a
 * rectangle without extent.
 */
#include "platform/geometry/curve.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <vector>

using namespace gui_objects;

namespace {

struct TestCurve : CurveDescriptor {
    // The third point stands for a missing one, which leaves a line between the first two and a
    // lone point at the end.
    std::vector<Real_point3> points{{10, 10, 1}, {50, 10, 5}, {-32768, -32768, 0}, {90, 50, 7}};
    bool clipped = false, noLine = false, noMarkers = true;
    double depth = -1;

    // The underlying rectangle takes its top before its left, unlike the arguments here.
    static Rectangle2i rectangle(int left, int top, int right, int bottom) { return zkrect{top, left, bottom, right}; }
    Rectangle2i getBounds() override { return rectangle(0, 0, 100, 100); }
    bool isClipped() override { return clipped; }
    Rectangle2i getClipRect() override { return rectangle(0, 0, 30, 100); }
    void transformPoints(Real_point3* out, int n) override { std::copy_n(points.begin(), n, out); }
    int getTolerance() override { return 3; }
    bool hasXData() override { return true; }
    bool hasYData() override { return true; }
    int getPointCount() override { return static_cast<int>(points.size()); }
    void setHitDepth(double value) override { depth = value; }
    bool hasNoLine() override { return noLine; }
    bool hasNoMarkers() override { return noMarkers; }
    bool isInMarkerTerritory(const Spoint2& a, const Spoint2& b) override {
        return std::abs(a.x - b.x) <= 4 && std::abs(a.y - b.y) <= 4;
    }
    bool isHit(int left, int top, int right, int bottom) {
        return isCurveInRectangle(*this, rectangle(left, top, right, bottom));
    }
    bool isHit(int x, int y) { return isHit(x, y, x, y); }
};

}  // namespace

TEST(Curve, ClickNearTheLine) {
    TestCurve curve;
    EXPECT_TRUE(curve.isHit(30, 12));
    // The click is 2 pixels off the line, within the tolerance of 3. It lies halfway between
    // depths 1 and 5, which gives 3.
    EXPECT_DOUBLE_EQ(curve.depth, 3);
    EXPECT_FALSE(curve.isHit(30, 14));
    // This would be exactly halfway between (50, 10) and (90, 50) if they were joined.
    EXPECT_FALSE(curve.isHit(70, 30)) << "a missing point breaks the line";
    EXPECT_FALSE(curve.isHit(90, 50)) << "a point without line and marker";
    EXPECT_FALSE(curve.isHit(30, -1)) << "outside the bounds";
    curve.noMarkers = false;
    EXPECT_TRUE(curve.isHit(93, 47));
    EXPECT_DOUBLE_EQ(curve.depth, 7);
    curve.noLine = true;
    EXPECT_FALSE(curve.isHit(30, 10));
}

TEST(Curve, AreaThatItCrosses) {
    TestCurve curve;
    EXPECT_TRUE(curve.isHit(20, 0, 25, 40));
    // The area starts 1 pixel below the line and misses it, so the click tolerance does not widen
    // an area.
    EXPECT_FALSE(curve.isHit(20, 11, 25, 40));
    EXPECT_TRUE(curve.isHit(85, 45, 95, 55)) << "a point counts without a line";
    curve.noLine = true;
    EXPECT_FALSE(curve.isHit(20, 0, 25, 40));
    // The area contains the point (10, 10), which counts even with neither line nor marker.
    EXPECT_TRUE(curve.isHit(5, 5, 15, 15));
}

TEST(Curve, IsNotFoundWhereItIsCutOff) {
    TestCurve curve;
    curve.clipped = true;
    EXPECT_TRUE(curve.isHit(20, 10));
    EXPECT_FALSE(curve.isHit(40, 10));
    // The area holds the point (90, 50), but only the strip up to x = 30 is visible, and nothing
    // of the curve is there.
    EXPECT_FALSE(curve.isHit(28, 40, 95, 60));
}

TEST(Curve, SurvivesOddPoints) {
    TestCurve curve;
    // The one ordinary point must still be found among values that fit no pixel coordinate.
    curve.points = {{NAN, 1, 0}, {1e300, -1e300, 0}, {20, 20, 0}, {HUGE_VAL, 0, 0}};
    curve.noMarkers = false;
    EXPECT_TRUE(curve.isHit(20, 20));
    curve.points.clear();
    EXPECT_FALSE(curve.isHit(20, 20));
}
