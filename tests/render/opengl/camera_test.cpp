// Cameras in the middle of a scene: what each renderer shows, against rays that are followed here.
#include <random>

#include "tests/render/opengl/opengl_fixture.h"

namespace {

using CameraInsideTheScene = OpenGLFigure;

// A rectangle across one axis
struct Wall {
    // An index into x, y and z. The wall spans the two other axes, the lower one first, so side 0
    // of low and high belongs to that one and side 1 to the other.
    int axis;
    // `place` is where the wall cuts its own axis. A floor at height 0.3 has axis 2 and place 0.3,
    // and reaches over x from low[0] to high[0] and over y from low[1] to high[1].
    double place, low[2], high[2];
    // One of pure red, green or blue, since script() names the patch color by a letter and turns
    // what is neither red nor green into blue.
    uint32_t color;

    // Writes the wall as a patch command, one coordinate list for x, y and z in turn.
    std::string script() const {
        const auto corner = [&](int u, int v, int i) {
            // With axis 0 this gives 1 and 2, with axis 1 it gives 0 and 2, and with axis 2 it
            // gives 0 and 1.
            const int first = axis == 0, second = 3 - axis - first;
            return i == axis ? place : i == first ? (u ? high[0] : low[0]) : i == second ? (v ? high[1] : low[1]) : 0;
        };
        std::string text = "patch(";
        for (int i = 0; i < 3; ++i) {
            text += "[";
            // The corners k = 0 to 3 are (low, low), (high, low), (high, high) and (low, high).
            // They go round the rectangle, as a patch would cross itself in another order.
            for (int k = 0; k < 4; ++k) text += std::to_string(corner(k == 1 || k == 2, k > 1, i)) + " ";
            text += "], ";
        }
        return text + "'" + (color == 0xff0000 ? 'r' : color == 0x00ff00 ? 'g' : 'b') + "', 'EdgeColor', 'none');";
    }
};

// The same walls exist twice: as patches in the figure and here as plain numbers, from which
// seenAt() works out the color a pixel should have without any projection matrix or depth buffer.
struct Scene {
    std::array<double, 3> camera;
    std::vector<Wall> walls;

    // The camera looks along y, with z upwards and a view angle of 90 degrees.
    uint32_t seenAt(double x, double y) const {
        // Half of the 90 degrees has the tangent 1, so the ray through the rim of the 100 pixels
        // moves as far sideways as ahead. The point (75, 50) gives (0.5, 1, 0). Rows count
        // downwards and z upwards, hence 50 - y.
        const double way[3] = {(x - 50) / 50, 1, (50 - y) / 50};
        double nearest = INFINITY;
        uint32_t color = 0xffffff;
        for (const Wall& wall : walls) {
            // Measured in steps of `way`, whose y part is 1, so it is the depth along the view and
            // can be compared between walls.
            const double distance = (wall.place - camera[wall.axis]) / way[wall.axis];
            const int first = wall.axis == 0, second = 3 - wall.axis - first;
            const auto holds = [&](int axis, int side) {
                const double at = camera[axis] + distance * way[axis];
                return at >= wall.low[side] && at <= wall.high[side];
            };
            // The condition is negated so that a NaN, from a ray within the plane of the wall, is
            // skipped as well. Walls behind the camera have a negative distance and are skipped
            // too.
            if (!(distance > 0 && distance < nearest) || !holds(first, 0) || !holds(second, 1)) continue;
            nearest = distance;
            color = wall.color;
        }
        return color;
    }
};

// Counts the pixels that do not show what the rays through them and around them all meet.
int wrongPixels(const HostPicture& picture, const Scene& scene) {
    // The outer three pixels are left out, which keeps the rays around a pixel within the picture:
    // for x = 3 they start at 1.5, for x = 96 they end at 98.5.
    int wrong = 0;
    for (int y = 3; y < 97; ++y)
        for (int x = 3; x < 97; ++x) {
            const uint32_t color = scene.seenAt(x + 0.5, y + 0.5);
            bool isEdge = false;
            // Nine rays, two pixels apart, with the middle one through the center of the pixel. If
            // they disagree, a wall ends nearby, where renderers may round differently, and the
            // pixel is not judged.
            for (int k = 0; k < 9; ++k) isEdge |= scene.seenAt(x + 2 * (k % 3) - 1.5, y + 2 * (k / 3) - 1.5) != color;
            wrong += !isEdge && picture.at(x, y) != color;
        }
    return wrong;
}

}  // namespace

// Compares 40 scenes with followed rays. The camera keeps looking along y, which Scene::seenAt()
// relies on.
TEST_F(CameraInsideTheScene, SeesWhatItsRaysMeet) {
    it.run(
        "set(a, 'ZLim', [0 1], 'Projection', 'perspective', 'CameraTarget', [0 1 0], 'CameraPosition', [0 0 0],"
        "'CameraUpVector', [0 0 1], 'CameraViewAngle', 90);");
    // A fixed seed gives the same scenes in every run, so the index in a failure message is enough
    // to find a scene again.
    std::mt19937 random(1);
    const auto number = [&](double low, double high) { return low + (high - low) * (random() % 1000 / 1000.0); };
    // Odd scenes have a floor or ceiling and even ones a side wall. In one scene of four the
    // camera stands at y = 0, exactly on the border of the plot box.
    for (int i = 0; i < 40; ++i) {
        // A floor or a side wall that passes the camera, and for the buffers a wall ahead
        Scene scene = {{number(0.1, 0.9), i % 4 ? number(0, 0.9) : 0, number(0.1, 0.9)},
                       {{i % 2 ? 2 : 0, number(0, 1), {0, 0}, {1, 1}, 0xff0000}}};
        const std::string x = std::to_string(scene.camera[0]), z = std::to_string(scene.camera[2]);
        // The target shares x and z with the camera and lies at y = 2, beyond the largest camera y
        // of 0.9, so the view is straight along y.
        it.run("delete(get(a, 'Children')); set(a, 'CameraPosition', [" + x + " " + std::to_string(scene.camera[1]) +
               " " + z + "], 'CameraTarget', [" + x + " 2 " + z + "]);" + scene.walls[0].script());
        // The order counts: painters sees one wall, then the green one is added for zbuffer and is
        // still there for OpenGL.
        for (const std::string renderer : {"painters", "zbuffer", "OpenGL"}) {
            if (renderer == "zbuffer") {
                // At most 0.4 is cut off at either side, so low stays below 0.4 and high above 0.6
                // and the wall is never empty.
                const auto part = [&] { return number(0, 0.4); };
                scene.walls.push_back({1, 1, {part(), part()}, {1 - part(), 1 - part()}, 0x00ff00});
                it.run(scene.walls[1].script());
            }
            EXPECT_LE(wrongPixels(drawn("set(f, 'Renderer', '" + renderer + "')"), scene), 3)
                << renderer << " " << i << ": " << scene.walls[0].script() << it.value("get(a, 'CameraPosition')");
        }
    }
}

// The camera stands at y = 1.2 and looks away from the box, which ends at y = 1. Axes, grid,
// labels and objects are all behind it.
TEST_F(CameraInsideTheScene, SeesNothingThatLiesBehind) {
    it.run(
        "set(a, 'Visible', 'on', 'ZLim', [0 1], 'Projection', 'perspective', 'CameraPosition', [0.5 1.2 0.5],"
        "'CameraTarget', [0.5 2 0.5], 'CameraUpVector', [0 0 1], 'CameraViewAngle', 90, 'XGrid', 'on', 'YGrid', 'on');"
        "set(get(a, 'XLabel'), 'String', 'Across'); set(get(a, 'ZLabel'), 'String', 'Up');");
    // Division by a negative depth would mirror such points into the picture. The corner (0, 0, 0)
    // is (-0.5, -1.2, -0.5) from the camera, and dividing by -1.2 would put it at about pixel (71,
    // 29). Faces, markers and text are tried, and a line that is not clipped at the box.
    const char* const objects[] = {
        "patch([0 1 1 0], [0 0 1 1], 'r', 'Marker', 'o')",
        "surface([0 1], [0 1], zeros(2, 2), 'FaceColor', 'interp', 'Marker', 'o')",
        "line([0 1], [0 1], [0 1], 'Marker', 'square', 'MarkerSize', 20, 'Clipping', 'off')",
        "text(0.5, 0.5, 0.5, 'Behind', 'FontSize', 30)",
    };
    for (const std::string renderer : {"painters", "zbuffer", "OpenGL"})
        for (const std::string object : objects) {
            const HostPicture picture =
                drawn("delete(get(a, 'Children')); " + object + "; set(f, 'Renderer', '" + renderer + "')");
            // Even a single pixel of an axis, a label or a marker fails this.
            EXPECT_EQ(picture.count(0xffffff), 100 * 100) << renderer << ": " << object;
            // Picking has to leave out the hidden object too, and finds the axes in the middle of
            // the figure.
            EXPECT_EQ(it.value("get(hittest(f, [50 50]), 'Type')"), "'axes'") << object;
        }
}

// From inside the box a wall lies in whatever direction one looks. The walls are yellow and the
// axes black, so a white pixel is the figure showing through a gap.
TEST_F(CameraInsideTheScene, SeesTheColorOfAllWalls) {
    it.run(
        "set(a, 'Visible', 'on', 'Color', 'y', 'XColor', 'k', 'YColor', 'k', 'ZColor', 'k', 'ZLim', [0 1],"
        "'Projection', 'perspective', 'CameraUpVector', [0 0 1], 'CameraViewAngle', 80);");
    // The view with the reversed y axis comes last, because nothing sets YDir back.
    for (const std::string view :
         {"[0.3 0.5 0.7], 'CameraTarget', [0.9 0.9 0.2]", "[0.5 0.5 0.9], 'CameraTarget', [0.4 0.6 0]",
          "[0.6 0.2 0.5], 'CameraTarget', [0 0 1]", "[0.3 0.5 0.7], 'CameraTarget', [0.9 0.9 0.2], 'YDir', 'reverse'"})
        for (const std::string renderer : {"painters", "zbuffer", "OpenGL"})
            EXPECT_EQ(
                drawn("set(a, 'CameraPosition', " + view + "); set(f, 'Renderer', '" + renderer + "')").count(0xffffff),
                0)
                << renderer << " from " << view;
}

// What can be clicked must be what is drawn, also for objects that begin behind the camera: they
// start at y = 0 and the camera is at y = 0.2.
TEST_F(CameraInsideTheScene, HitsWhatItShows) {
    it.run(
        "set(a, 'ZLim', [0 1], 'Projection', 'perspective', 'CameraPosition', [0.5 0.2 0.3], 'CameraTarget', [0.5 1 "
        "0.3],"
        "'CameraUpVector', [0 0 1], 'CameraViewAngle', 90);");
    const char* const objects[] = {
        "patch([0 1 1 0], [0 0 1 1], [0 0 0 0], 'r', 'EdgeColor', 'none')",
        "surface([0 1], [0 1], zeros(2, 2), 'FaceColor', 'r', 'EdgeColor', 'none')",
        "line([0.2 0.6], [0 1], [0 0], 'Color', 'r', 'LineWidth', 8)",
    };
    for (const std::string renderer : {"painters", "zbuffer"})
        for (const std::string object : objects) {
            const HostPicture picture =
                drawn("delete(get(a, 'Children')); h = " + object + "; set(f, 'Renderer', '" + renderer + "')");
            int seen = 0;
            // A grid of 15 by 15 points, far enough from the rim for the 9 by 9 pixels read around
            // a point.
            for (int y = 5; y < 95; y += 6)
                for (int x = 5; x < 95; x += 6) {
                    // Red all around counts as shown, no red within four pixels as not shown. What
                    // is between the two is too close to a rim to tell.
                    const bool isShown = picture.part(x - 1, y - 1, 3, 3).count(0xff0000) == 9;
                    if (!isShown && picture.part(x - 4, y - 4, 9, 9).count(0xff0000) > 0) continue;  // at a rim
                    // Pictures count rows from 0 at the top, figure points from 1 at the bottom:
                    // row 0 becomes 100 and row 99 becomes 1.
                    const std::string point = "[" + std::to_string(x + 1) + " " + std::to_string(100 - y) + "]";
                    EXPECT_EQ(it.number("same(hittest(f, " + point + "), h)"), isShown)
                        << renderer << " " << point << ": " << object;
                    seen += isShown;
                }
            // Without this the test would pass if neither the picture nor the picking found the
            // object.
            EXPECT_GT(seen, 0) << object;
        }
}

TEST_F(CameraInsideTheScene, SeesThePatternOfTheFloorInPerspective) {
    // The same colors in the same order as the colormap, as the rows of the surface's color data
    // are the indices 1 to 4.
    constexpr uint32_t stripes[] = {0xff0000, 0x00ff00, 0x0000ff, 0xffff00};  // from y = 0 to 1
    it.run(
        "set(f, 'Colormap', [1 0 0; 0 1 0; 0 0 1; 1 1 0]);"
        "set(a, 'ZLim', [0 1], 'Projection', 'perspective', 'CameraPosition', [0.5 0.2 0.2],"
        "'CameraTarget', [0.5 1 0.2], 'CameraUpVector', [0 0 1], 'CameraViewAngle', 90);"
        "surface([0 1], [0 1], zeros(2, 2), [1 1; 2 2; 3 3; 4 4], 'FaceColor', 'texturemap', 'EdgeColor', 'none',"
        "'CDataMapping', 'direct')");
    for (const std::string renderer : {"painters", "zbuffer", "OpenGL"}) {
        const HostPicture picture = drawn("set(f, 'Renderer', '" + renderer + "')");
        int wrong = 0;
        // The horizon is at row 50 and the floor below it.
        for (int y = 65; y < 97; ++y) {
            // The camera is 0.2 above the floor, so a ray that falls by (y + 0.5 - 50) / 50 per
            // step ahead meets it after `distance`. Row 65 gives 0.645 and stripe coordinate 3.38,
            // thus yellow; row 96 gives 0.215 and 1.66, thus green. Interpolating evenly on the
            // screen would move the borders between stripes.
            const double distance = 0.2 * 50 / (y + 0.5 - 50), row = 4 * (0.2 + distance);
            if (std::abs(row - std::round(row)) < 0.15 || row > 4) continue;  // near the end of a stripe
            for (int x = 45; x < 55; ++x) wrong += picture.at(x, y) != stripes[static_cast<int>(row)];
        }
        EXPECT_EQ(wrong, 0) << renderer;
    }
}

// The middle of a face is nearer than halfway between its near and its far end.
TEST_F(CameraInsideTheScene, SeesNothingThroughAFloorOfOneFace) {
    // A single blue face at height 0.5 hides red things of many kinds below it. The nearest is a
    // patch at 0.48, so a depth offset that favors later objects or lines must stay smaller than
    // that gap.
    it.run(
        "set(a, 'ZLim', [0 1], 'Projection', 'perspective', 'CameraTarget', [0.5 0.5 0.5], 'CameraViewAngle', 30);"
        "patch([0 1 1 0], [0 0 1 1], [0.5 0.5 0.5 0.5], 'b', 'EdgeColor', 'none');"
        "patch([0.3 0.7 0.7 0.3], [0.3 0.3 0.7 0.7], [0.48 0.48 0.48 0.48], 'r', 'EdgeColor', 'none');"
        "line([0.3 0.7], [0.5 0.5], [0.4 0.4], 'Color', 'r'); text(0.4, 0.6, 0.4, '.', 'Color', 'r');"
        "line([0.3 0.7], [0.4 0.4], [0.4 0.4], 'Color', 'r', 'LineStyle', '--');"
        "for marker = {'.' 'o' 's'}, line(0.5, 0.6, 0.4, 'Color', 'r', 'Marker', marker{1}, 'MarkerSize', 3); end");
    // All three cameras are above the floor and come closer, which makes the depths across the one
    // face ever more uneven.
    for (const std::string position : {"[0.5 -4 2.5]", "[0.5 -1.5 1.5]", "[0.5 -0.4 0.9]"})
        for (const std::string renderer : {"zbuffer", "OpenGL"}) {
            const HostPicture picture =
                drawn("set(a, 'CameraPosition', " + position + "); set(f, 'Renderer', '" + renderer + "')");
            EXPECT_EQ(picture.count(0xff0000), 0) << renderer << " from " << position;
            // Shows that the floor itself was drawn, as an empty picture has no red either.
            EXPECT_GT(picture.count(0x0000ff), 400) << renderer << " from " << position;
        }
}

// The near end lies before the plot box, where depths do not change evenly, or even before the nearest depth.
TEST_F(CameraInsideTheScene, SeesNothingThroughAFloorThatLeavesThePlotBox) {
    // The second case sets a perspective camera that the loop does not undo, so the one with a
    // plain view comes first.
    const struct {
        const char *floor, *view;
    } cases[] = {{"[-500 1 1 -500], [-500 -500 1 1]", "'View', [30 20]"},
                 {"[0 1 1 0], [-1.7 -1.7 1 1]",
                  "'Projection', 'perspective', 'CameraPosition', [0.5 -1.9 1.2], 'CameraTarget', [0.5 0.5 0.3],"
                  "'CameraUpVector', [0 0 1], 'CameraViewAngle', 40"}};
    for (const auto& c : cases) {
        // The red patch lies 0.08 below the floor and must vanish. The green one lies in the plane
        // of the floor and is drawn after it, so it must stay whole.
        it.run("delete(get(a, 'Children')); set(a, 'ZLim', [0 1], " + std::string(c.view) + "); below = patch(" +
               c.floor +
               ", [0.5 0.5 0.5 0.5], 'b', 'EdgeColor', 'none', 'Clipping', 'off');"
               "patch([0.2 0.5 0.5 0.2], [0.2 0.2 0.5 0.5], [0.42 0.42 0.42 0.42], 'r', 'EdgeColor', 'none');"
               "patch([0.4 0.9 0.9 0.4], [0.4 0.4 0.9 0.9], [0.5 0.5 0.5 0.5], 'g', 'EdgeColor', 'none');");
        for (const std::string renderer : {"zbuffer", "OpenGL"}) {
            // The green pixels without the floor are the measure for the picture with it.
            const int onFloor =
                drawn("set(f, 'Renderer', '" + renderer + "'); set(below, 'Visible', 'off')").count(0x00ff00);
            const HostPicture picture = drawn("set(below, 'Visible', 'on')");
            EXPECT_EQ(picture.count(0xff0000), 0) << renderer << " " << c.view;
            EXPECT_EQ(picture.count(0x00ff00), onFloor) << renderer << " " << c.view;
            EXPECT_GT(picture.count(0x0000ff), 400) << renderer << " " << c.view;
        }
    }
}

// Both end far outside the plot box, at whose border the line is cut.
TEST_F(CameraInsideTheScene, SeesTheWholeLineOnAFloor) {
    // The line enters the box at (0.2, 0) and leaves it at about (1, 0.89). These cut ends are
    // computed, and still must not sink into the floor they lie on.
    it.run(
        "set(a, 'ZLim', [0 1], 'Projection', 'perspective', 'View', [20 30]);"
        "patch([-1 2 2 -1], [-1 -1 2 2], [0.5 0.5 0.5 0.5], 'b', 'EdgeColor', 'none');"
        "line([-0.7 2], [-1 2], [0.5 0.5], 'Color', 'r');");
    // The painters renderer has no depth buffer that could swallow parts of the line, so its count
    // serves as the measure.
    const int expected = drawn("set(f, 'Renderer', 'painters')").count(0xff0000);
    EXPECT_GT(expected, 50);
    for (const std::string renderer : {"zbuffer", "OpenGL"})
        EXPECT_NEAR(drawn("set(f, 'Renderer', '" + renderer + "')").count(0xff0000), expected, 3) << renderer;
}

TEST_F(CameraInsideTheScene, FitsItsViewAngleToWhatLiesAhead) {
    it.run(
        "set(a, 'ZLim', [0 1], 'Projection', 'perspective', 'CameraTarget', [0.5 1 0.5], 'CameraUpVector', [0 0 1]);");
    // The angle is 2 * atan(0.5 / d), with 0.5 as half the width of the box and d as the distance
    // to its nearest face ahead. From y = -1 that is the front, d = 1; from y = 0 it is the back,
    // also d = 1; from y = 0.5 the back is at d = 0.5, which gives 90 degrees.
    for (const auto& [y, angle] : {std::pair("-1", 53.13), std::pair("0", 53.13), std::pair("0.5", 90.0)}) {
        it.run("set(a, 'CameraPosition', [0.5 " + std::string(y) + " 0.5])");
        EXPECT_NEAR(it.number("get(a, 'CameraViewAngle')"), angle, 0.01) << y;
    }
}
