/*
 * Runs the camera steps of an axes on a small stand-alone model and checks where data points land
 * in pixels. The model implements the proxies through which the camera code reads its settings and
 * writes back its results. One call of look() fills in the automatic properties, moves the camera
 * into the unit cube, and builds the view, projection and viewport matrices. pixel() then uses
 * their product, so look() has to succeed before it and again after each change. The tests cover
 * flat and solid views, manual cameras, fixed proportions and limits that cannot be shown.
 */
#include "platform/geometry/camera.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <numbers>

#include "platform/geometry/dataspace.h"

using namespace gui_objects;
using namespace gui_objects::camera_utils;

namespace {

// An axes reduced to its camera. It calls the steps in the same order as a real axes.
struct Camera : CameraModeProxy, CameraPositionProxy, ViewPortTransformProxy {
    double azimuth = 0, elevation = 90, viewAngle = 0;
    bool reversed[3] = {}, perspective = false, keeps = false, fittedToWidth = false;
    bool automaticTarget = true, automaticPosition = true, automaticUp = true, automaticAngle = true;
    Point3d box{1, 1, 1}, target, position, up;  // in axis coordinates
    Point3d cubeTarget, cubePosition, cubeUp;
    Rectangle2d place{80, 40, 590, 460};
    Matrix4x4d projection, view, viewPort, toPixels;
    Rectangle2i plotBox;
    int viewChanges = 0;
    bool inCube = false;  // the two proxies share the names of their setters

    // The limits come as low and high for x, then y, then z, so six values are needed.
    explicit Camera(std::initializer_list<double> limits = {0, 1, 0, 1, 0, 1}) {
        for (int i = 0; i < 3; ++i) {
            low[i] = limits.begin()[2 * i], high[i] = limits.begin()[2 * i + 1];
            flag[i] = false;
        }
    }
    bool isTargetAuto() override { return automaticTarget; }
    bool isPositionAuto() override { return automaticPosition; }
    bool isUpVectorAuto() override { return automaticUp; }
    bool is2D() override { return elevation == 90; }
    // The setters serve two steps. While inCube is false they store axis coordinates, afterwards
    // cube coordinates, so the second step does not overwrite the properties the first one
    // produced.
    void setTarget(const Point3d& p) override { (inCube ? cubeTarget : target) = p; }
    void setPosition(const Point3d& p) override { (inCube ? cubePosition : position) = p; }
    void setUpVector(const Point3d& p) override { (inCube ? cubeUp : up) = p; }
    Point3d getPosition() override { return position; }
    Point3d getTarget() override { return target; }
    Vector3d getUpVector() override { return Vector3d(up); }
    Point3d getPlotBoxAspectRatio() override { return box; }
    // Counting the calls lets a test tell an unchanged view from one that was written again with
    // equal values.
    void setView(double az, double el) override { azimuth = az, elevation = el, ++viewChanges; }
    double getAzimuth() override { return azimuth; }
    double getElevation() override { return elevation; }
    bool isReversed(int axis) override { return reversed[axis]; }
    Rectangle2d getPositionRect() override { return place; }
    Matrix4x4d getProjection() override { return projection; }
    Matrix4x4d getView() override { return view; }
    bool keepsProportions() override { return keeps; }
    bool isViewAngleAuto() override { return automaticAngle; }
    bool isFittedToWidth() override { return fittedToWidth; }

    // Takes the camera through all its steps and returns false if the place has no usable size.
    // The order matters: the cube camera is derived from the axis camera, the view from the cube
    // camera, and the automatic angle from the projected cube.
    bool look() {
        inCube = false;
        setAutoCameraModes(*this);
        inCube = true;
        transformCameraParameters(*this, *this);
        view = makeViewTransform(cubePosition, cubeTarget, Vector3d(cubeUp), box);
        projection = Matrix4x4d();
        if (perspective) {
            // Elements are stored by columns, so 11 is the fourth row of the third column. With
            // element 15 at zero, w becomes the z of the view, and dividing by it makes distant
            // things smaller.
            projection.getPointer()[11] = 1;
            projection.getPointer()[15] = 0;
        }
        double distance = (cubePosition - cubeTarget).length();
        if (automaticAngle) {
            Matrix4x4d flat = projection * view;
            double x = 0, y = 0;
            for (int k = 0; k < 8; ++k) {
                // The bits of k choose the eight corners of the unit cube, of which the largest
                // distances from the middle are kept.
                Point3d p = flat.transform({k >> 2 & 1 ? 1. : 0., k >> 1 & 1 ? 1. : 0., k & 1 ? 1. : 0.});
                x = std::max(x, std::abs(p.x)), y = std::max(y, std::abs(p.y));
            }
            double width = place.right - place.left, height = place.bottom - place.top;
            // The direction that allows the smaller scale decides. In a place of 510 by 420, a box
            // three times as wide as high allows 170 across and 420 up, so the width limits it.
            fittedToWidth = height / (2 * y) > width / (2 * x);
            double extent = fittedToWidth ? 2 * x : 2 * y;
            // With perspective the corners are already divided by their distance, so half the
            // extent is the tangent itself; otherwise it must be divided by the distance first.
            viewAngle = 2 * std::atan(perspective ? extent / 2 : extent / (2 * distance)) * 180 / std::numbers::pi;
        }
        // This undoes the formula above: for an automatic angle the scale is 1 / extent, so the
        // deciding direction has length 1. A manual angle takes the same way.
        double scale = 1 / (2 * std::tan(viewAngle * std::numbers::pi / 360) * (perspective ? 1 : distance));
        projection.getPointer()[0] *= scale;
        projection.getPointer()[5] *= scale;
        if (!makeViewPortTransform(viewPort, plotBox, *this)) return false;
        toPixels = viewPort * projection * view;
        return true;
    }

    struct Pixel {
        int x, y;
        double depth;
    };
    // Brings a data point into the unit cube by its limits, mirrors reversed axes and applies the
    // combined matrix. Pixels are divided by w and cut to whole numbers, while the depth is
    // returned undivided.
    Pixel pixel(double x, double y, double z) const {
        double p[3] = {x, y, z}, out[4];
        for (int i = 0; i < 3; ++i) {
            p[i] = (p[i] - low[i]) / (high[i] - low[i]);
            if (reversed[i]) p[i] = 1 - p[i];
        }
        const double* m = toPixels.getPointer();
        for (int r = 0; r < 4; ++r) out[r] = m[r] * p[0] + m[4 + r] * p[1] + m[8 + r] * p[2] + m[12 + r];
        return {static_cast<int>(out[0] / out[3]), static_cast<int>(out[1] / out[3]), out[2]};
    }
};

#define EXPECT_PIXEL(p, px, py) \
    EXPECT_EQ((p).x, px);       \
    EXPECT_EQ((p).y, py)

}  // namespace

TEST(Camera, FlatViewFillsThePlace) {
    Camera camera;
    ASSERT_TRUE(camera.look());
    EXPECT_PIXEL(camera.pixel(0, 0, 0), 80, 460);
    EXPECT_PIXEL(camera.pixel(1, 1, 1), 590, 40);
    EXPECT_EQ(camera.position.z, 10.5);
    EXPECT_EQ(camera.up.y, 1);
    // The camera is 10 away from the middle at 0.5 and the box has an extent of 1, so the angle is
    // 2 * atan(0.05), or 5.7248 degrees.
    EXPECT_NEAR(camera.viewAngle, 5.7248, 5e-5);
    EXPECT_EQ(camera.view.get(1, 1), 1);
    EXPECT_EQ(camera.view.get(1, 2), 0);
    EXPECT_EQ(camera.plotBox.left, 80);
    EXPECT_EQ(camera.plotBox.bottom, 460);

    camera.reversed[1] = true;
    ASSERT_TRUE(camera.look());
    EXPECT_PIXEL(camera.pixel(0, 0, 0), 80, 40);
}

TEST(Camera, SolidViewShowsTheWholeBox) {
    for (bool perspective : {false, true}) {
        Camera camera({0, 10, -5, 5, 1, 3});
        camera.azimuth = 322.5, camera.elevation = 30, camera.perspective = perspective;
        ASSERT_TRUE(camera.look());
        EXPECT_NEAR(camera.viewAngle, perspective ? 9.2908 : 8.9604, 5e-5);
        int left = 9999, right = 0, top = 9999, bottom = 0;
        double nearest = 1e99, farthest = 0;
        for (int k = 0; k < 8; ++k) {
            auto p = camera.pixel(k & 4 ? 10 : 0, k & 2 ? 5 : -5, k & 1 ? 3 : 1);
            left = std::min(left, p.x), right = std::max(right, p.x);
            top = std::min(top, p.y), bottom = std::max(bottom, p.y);
            nearest = std::min(nearest, p.depth), farthest = std::max(farthest, p.depth);
        }
        EXPECT_EQ(right, 590);
        EXPECT_EQ(bottom, 460);
        // The corners spread over 2^24 - 1 depth steps, and without perspective their middle lies
        // at 2^30.
        EXPECT_NEAR(farthest - nearest, 16777215, 1);
        if (perspective) {
            EXPECT_NEAR(nearest, 89.5e6, 1e5);
        } else {
            EXPECT_EQ(left, 80);
            EXPECT_EQ(top, 40);
            EXPECT_PIXEL(camera.pixel(0, -5, 1), 301, 460);
            EXPECT_NEAR((farthest + nearest) / 2, 1 << 30, 1);
        }
        // What is higher in z is higher in the picture, and the camera looks from the front.
        EXPECT_LT(camera.pixel(5, 0, 3).y, camera.pixel(5, 0, 1).y);
        EXPECT_LT(camera.pixel(5, -5, 2).depth, camera.pixel(5, 5, 2).depth);
    }
}

TEST(Camera, KeepsProportions) {
    Camera camera({0, 3, 0, 1, -1, 1});
    camera.box = {3, 1, 2}, camera.keeps = true;
    for (bool automatic : {true, false}) {
        camera.automaticAngle = automatic;
        ASSERT_TRUE(camera.look());
        // The width gives 510 / 3 = 170 pixels per unit, so y needs 170 of the 420 pixels. Centred
        // on 250 it runs from 165 to 335. The second round keeps the angle of the first and must
        // give the same picture.
        EXPECT_PIXEL(camera.pixel(0, 0, 0), 80, 335);
        EXPECT_PIXEL(camera.pixel(3, 1, 0), 590, 165);
        EXPECT_EQ(camera.plotBox.top, 165);
    }
}

TEST(Camera, ViewFollowsAManualCamera) {
    Camera camera({0, 10, 0, 100, 0, 1});
    camera.azimuth = 322.5, camera.elevation = 30;
    ASSERT_TRUE(camera.look());
    // The position computed by the first look stays in place, now as a manual one.
    camera.automaticPosition = false;
    ASSERT_TRUE(camera.look());
    EXPECT_EQ(camera.viewChanges, 0) << "the same place in other numbers";

    // This is straight above the target at (5, 50, 0.5), where the direction says nothing about
    // the azimuth.
    camera.position = {5, 50, 20};
    ASSERT_TRUE(camera.look());
    EXPECT_EQ(camera.elevation, 90);
    EXPECT_EQ(camera.azimuth, 322.5) << "looking along z keeps the azimuth";

    camera.position = {25, 50, 0.5};
    ASSERT_TRUE(camera.look());
    // The camera now stands on the positive x side at the height of the target. Azimuth counts
    // from the negative y side, which makes this 90.
    EXPECT_EQ(camera.azimuth, 90);
    EXPECT_EQ(camera.elevation, 0);
}

TEST(Camera, TurnsTheBoxUpsideDownBeyondTheTop) {
    Camera camera;
    camera.elevation = 180;
    ASSERT_TRUE(camera.look());
    // Past the top the camera looks from the back with z pointing down, so z = 1 is at the bottom
    // while x still runs from left to right.
    EXPECT_PIXEL(camera.pixel(0, 0, 1), 80, 460);
    EXPECT_PIXEL(camera.pixel(1, 0, 0), 590, 40);
}

TEST(Camera, KeepsThePictureUprightOnItsWayThroughTheBox) {
    Camera camera;
    camera.perspective = camera.keeps = true;
    camera.automaticTarget = camera.automaticPosition = camera.automaticAngle = false;
    camera.target = {0.5, 1, 0.5}, camera.viewAngle = 60;
    for (double y : {-2.0, -0.1, 0.0, 0.4, 0.5, 0.6, 0.9}) {
        camera.position = {0.5, y, 0.5};
        ASSERT_TRUE(camera.look());
        // Both corners lie on the far side at y = 1, which stays ahead of the camera even when it
        // is inside the box. Pixel rows count downwards, so the higher corner has the smaller y.
        const auto low = camera.pixel(0, 1, 0), high = camera.pixel(1, 1, 1);
        EXPECT_LT(low.x, high.x) << "from y = " << y;
        EXPECT_GT(low.y, high.y) << "from y = " << y;
    }
}

TEST(Camera, RefusesWhatCannotBeShown) {
    EXPECT_THROW(Camera({0, 0, 0, 1, 0, 1}).look(), BadLimitsException);
    // Each limit is finite, but their difference of 2e308 overflows.
    EXPECT_THROW(Camera({-1e308, 1e308, 0, 1, 0, 1}).look(), BadLimitsException);
    EXPECT_THROW(Camera({0, 1, NAN, 1, 0, 1}).look(), BadLimitsException);
    Camera here;
    here.automaticPosition = false;
    // The camera sits on the automatic target, which leaves no direction to look in.
    here.position = {0.5, 0.5, 0.5};
    EXPECT_ANY_THROW(here.look());
    Camera turnedInsideOut;
    // The right edge at 0 is left of the left edge at 80.
    turnedInsideOut.place.right = 0;
    EXPECT_FALSE(turnedInsideOut.look());
}

TEST(Camera, ShowsAnyUsableLimits) {
    for (double from : {0.0, -1e12, 1e12, 1e-9})
        for (double length : {1e-6, 1.0, 1e15, 1e250}) {
            // Near 1e12 neighbouring doubles are about 1e-4 apart, so a length of 1e-6 would
            // vanish in the sum. Around both large values this skips the lengths 1e-6 and 1.
            if (length < std::abs(from) * 1e-10) continue;
            Camera camera({from, from + length, 0, 1, 0, 1});
            camera.azimuth = -37.5, camera.elevation = 30;
            ASSERT_TRUE(camera.look()) << from << " " << length;
            EXPECT_TRUE(std::isfinite(camera.toPixels.get(1, 1)));
        }
}
