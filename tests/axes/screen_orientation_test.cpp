/*
 * Checks where the axis lines and labels land on the screen for a given view, and how view angles
 * are brought into range. The tests on axes set the view or the data first, then call update(),
 * and read pixels from the render afterwards, so a change after update() would not show. The test
 * of angles needs no axes and calls the conversion directly.
 */
#include "axes/screen_orientation.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>

#include "axes/tick_geometry.h"
#include "tests/axes/plain_axes.h"

using namespace qv::axes;

TEST(ScreenOrientation, FlatViewsHaveTheirAxesBelowAndOnTheLeft) {
    for (int elevation : {90, -90, 0, 180})
        for (int azimuth : {0, 90, 180, -90})
            for (int reversed : {0, 1, 2, 3}) {
                PlainAxes axes;
                axes.look(azimuth, elevation);
                // The two bits of the counter are the directions of x and y: 1 reverses x, 2
                // reverses y and 3 both.
                axes.data.direction[0] = reversed & 1;
                axes.data.direction[1] = reversed >> 1;
                axes.update();
                const ViewAngles view = ViewAngles::of(&axes.object);
                for (int axis = 0; axis < 3; ++axis) {
                    const Spoint2 a = pixelOnAxis(axes.render, axis, 0), b = pixelOnAxis(axes.render, axis, 1);
                    const testing::Message which = testing::Message()
                                                   << "view " << azimuth << " " << elevation << " axis " << axis;
                    // In a flat view an axis can be neither horizontal nor vertical, when it
                    // points at the viewer. Nothing is checked for it then.
                    if (isHorizontal(view, axis)) {
                        EXPECT_TRUE(a.y == 374 && b.y == 374) << which;
                        // Without this, an axis shrunk to a single point on the right row would
                        // pass.
                        EXPECT_NE(a.x, b.x) << which;
                    }
                    if (isVertical(view, axis)) {
                        EXPECT_TRUE(a.x == 73 && b.x == 73) << which;
                        EXPECT_NE(a.y, b.y) << which;
                    }
                }
            }
}

TEST(ScreenOrientation, TopAndRight) {
    PlainAxes axes;
    axes.data.xAxisLocation = 0;
    axes.data.yAxisLocation = 1;
    axes.update();
    EXPECT_EQ(pixelOnAxis(axes.render, 0, 0).y, 31);
    EXPECT_EQ(pixelOnAxis(axes.render, 1, 0).x, 507);
    // Pixel rows count downwards, so labels above the top edge have a bottom smaller than 31.
    EXPECT_LT(axes.labelBoxes(0)[0].bottom, 31);
    EXPECT_GT(axes.labelBoxes(1)[0].left, 507);
}

TEST(ScreenOrientation, SolidViewsHaveTheirAxesOnTheOutline) {
    // The azimuths run from -175 in steps of 10 and so miss the multiples of 90, where a side of
    // the box would face the viewer.
    for (int elevation = -85; elevation < 90; elevation += 17)
        for (int azimuth = -175; azimuth < 180; azimuth += 10) {
            PlainAxes axes;
            axes.look(azimuth, elevation);
            axes.update();
            // An edge of the outline has the whole box on one side.
            for (int axis = 0; axis < 3; ++axis) {
                const Spoint2 a = pixelOnAxis(axes.render, axis, 0), b = pixelOnAxis(axes.render, axis, 1);
                double least = 0, most = 0;
                for (const PlotBoxCorner& c : axes.render.plotBoxCorners) {
                    // The signed distance in pixels of a corner from the line through both ends of
                    // the axis; the sign tells the side.
                    double side =
                        ((b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x)) / std::hypot(b.x - a.x, b.y - a.y);
                    least = std::min(least, side);
                    most = std::max(most, side);
                }
                // Both extremes start at 0, so the smaller one measures how far the box reaches
                // over to the other side. Extremes of -200 and 1 give 1 and pass, while -80 and
                // 120 give 80 and fail. The margin of 3 allows for rounding to pixels.
                EXPECT_LT(std::min(-least, most), 3) << "view " << azimuth << " " << elevation << " axis " << axis;
            }
        }
}

// The cases fit rounding down and then staying above -180 and up to 180: 322.5 becomes 322 and
// then -38, and -180 becomes 180.
TEST(ScreenOrientation, AnglesAreWholeDegreesOfOneTurn) {
    const struct {
        double given;
        int used;
    } cases[] = {{322.5, -38}, {-180, 180}, {180.9, 180}, {181, -179}, {-37.5, -38}};
    for (const auto& c : cases) EXPECT_EQ(viewAngles(c.given, 0, false).azimuth, c.used) << c.given;
    // Such a number doesn't fit an int, so it must be reduced to one turn before the conversion.
    EXPECT_LE(viewAngles(1e300, -1e300, false).azimuth, 180);
}
