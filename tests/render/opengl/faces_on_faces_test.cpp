// What lies on a face, drawn after it, is seen whole.
#include <random>

#include "tests/render/opengl/opengl_fixture.h"

namespace {

using FacesOnFaces = OpenGLFigure;

std::string number(double value) { return std::to_string(value); }  // rounds to six decimals

}  // namespace

// A red mark lies in the plane of a blue base drawn before it. Its pixels are counted with the
// base hidden and then shown, and the numbers must be equal.
TEST_F(FacesOnFaces, AreWholeInAnyView) {
    // The fine base has 149 by 149 faces on 100 by 100 pixels, so a face is smaller than a pixel.
    // The cell number c * n + r gives x = c / (n - 1) and y = r / (n - 1), both from 0 to 1.
    it.run(
        "set(a, 'ZLim', [0 1]); n = 150; cells = reshape(0:n*n-1, n, n);"
        "x = floor(cells / n) / (n - 1); y = mod(cells, n) / (n - 1);");
    std::mt19937 random(1);
    const auto between = [&](double low, double high) { return low + (high - low) * (random() % 1000 / 1000.0); };
    // The slope reaches from 0.05 to 0.75 in z, so no part of it is cut at the plot box.
    const struct {
        const char* name;
        double slopeX, slopeY;
    } bases[] = {{"floor", 0, 0}, {"slope", 0.4, -0.3}};
    // The remainder by 2 picks the projection and the one by 4 the base, so the four combinations
    // come up equally often.
    for (int i = 0; i < 20; ++i) {
        // The marks reach 0.4 and 0.3 further, to 0.9 and 0.8 at most, and stay on the base.
        const double x = between(0.1, 0.5), y = between(0.1, 0.5);
        // At least 20 degrees above the horizon, so the marks are seen from above and not edge on.
        const std::string view = "set(a, 'View', [" + number(between(-180, 180)) + " " + number(between(20, 80)) +
                                 "], 'Projection', '" + (i % 2 ? "perspective" : "orthographic") + "');";
        for (const auto& base : bases) {
            // The height of the plane at a point. It is written with six decimals, so on the slope
            // a mark may miss the plane by a rounding error and still has to be whole.
            const auto z = [&](double x, double y) {
                return number(0.4 + base.slopeX * (x - 0.5) + base.slopeY * (y - 0.5));
            };
            const std::string left = number(x), right = number(x + 0.4), low = number(y), high = number(y + 0.3);
            const std::string marks[] = {
                "patch([" + left + " " + right + " " + right + "], [" + low + " " + low + " " + high + "], [" +
                    z(x, y) + " " + z(x + 0.4, y) + " " + z(x + 0.4, y + 0.3) + "], 'r', 'EdgeColor', 'none');",
                "surface([" + left + " " + right + "], [" + low + " " + high + "], [" + z(x, y) + " " + z(x + 0.4, y) +
                    "; " + z(x, y + 0.3) + " " + z(x + 0.4, y + 0.3) + "], 'FaceColor', 'r', 'EdgeColor', 'none');",
            };
            for (const std::string& mark : marks) {
                const std::string oneFace = "patch([0 1 1 0], [0 0 1 1], [" + z(0, 0) + " " + z(1, 0) + " " + z(1, 1) +
                                            " " + z(0, 1) + "], 'b', 'EdgeColor', 'none');";
                const std::string facesBelowAPixel = "surface(x, y, 0.4 + " + number(base.slopeX) + " * (x - 0.5) + " +
                                                     number(base.slopeY) +
                                                     " * (y - 0.5), 'FaceColor', 'b', 'EdgeColor', 'none');";
                // The base is created first, as the later one of two objects in a plane is the one
                // to be seen.
                it.run("delete(get(a, 'Children'));" + view + "below = " + (i % 4 < 2 ? oneFace : facesBelowAPixel) +
                       mark);
                for (const std::string renderer : {"zbuffer", "OpenGL"}) {
                    const int alone =
                        drawn("set(f, 'Renderer', '" + renderer + "'); set(below, 'Visible', 'off')").count(0xff0000);
                    // Guards against a mark that is not drawn at all, for which the counts would
                    // agree.
                    EXPECT_GT(alone, 0) << view;
                    EXPECT_EQ(drawn("set(below, 'Visible', 'on')").count(0xff0000), alone)
                        << renderer << " " << i << ", " << base.name << ": " << view << mark;
                }
            }
        }
    }
}

// Seen straight, the corners of a wall have the same depths, or differ in their last bits.
TEST_F(FacesOnFaces, DoNotFlickerWhileATowerTurns) {
    // A tower of radius 1 around (20, 10). `across` places a mark between 30 and 70 percent of the
    // width of a wall.
    it.run(
        "set(a, 'XLim', [19 21], 'YLim', [9 11], 'ZLim', [0 3], 'DataAspectRatio', [1 1 1]); part = [0.3 0.7 0.7 0.3];"
        "across = @(x, part) x(1) + (x(2) - x(1)) * part;");
    for (int sides = 5; sides <= 12; ++sides) {
        // For each wall a green line is made before it and a red patch after it, both in its
        // plane.
        it.run("delete(get(a, 'Children')); n = " + std::to_string(sides) +
               "; for k = 1:n, angle = 2 * pi * (k + [0 1 1 0]) / n; x = 20 + cos(angle); y = 10 + sin(angle);"
               "line(x(1:2), y(1:2), [0.5 0.5], 'Color', 'g', 'LineWidth', 2); patch(x, y, [0 0 3 3], 'b');"
               "patch(across(x, part), across(y, part), [1 1 2 2], 'r'); end");
        for (const std::string renderer : {"zbuffer", "OpenGL"})
            for (int side = 0; side < sides; ++side) {
                // Counts what is visible of the lines and patches together from a horizontal view.
                const auto marksAt = [&](double azimuth) {
                    const HostPicture picture =
                        drawn("set(f, 'Renderer', '" + renderer + "'); set(a, 'View', [" + number(azimuth) + " 0])");
                    return picture.count(0xff0000) + picture.count(0x00ff00);
                };
                // Side 0 of 5 spans 0 to 72 degrees, so its middle is at 36. A view from there has
                // azimuth 126, because azimuths start a quarter turn earlier, at the negative y
                // axis.
                const double straight = 90 + 360 * (side + 0.5) / sides;
                // A thousandth of a degree moves nothing visibly, but it makes the depths of the
                // corners differ. More than 8 changed pixels mean that marks appear or vanish.
                EXPECT_NEAR(marksAt(straight), marksAt(straight + 0.001), 8) << renderer << ": " << sides << " sides";
            }
    }
}

// Everything is at z = 0, so the order of creation alone decides what is on top.
TEST_F(FacesOnFaces, CoverTheLinesBelowThemInAFlatPlot) {
    const char* const boxes[] = {
        "patch([0.2 0.8 0.8 0.2], [0.2 0.2 0.8 0.8], 'g')",
        "patch([0.2 0.8 0.8], [0.2 0.2 0.8], 'g')",
        "surface([0.2 0.8], [0.2 0.8], zeros(2, 2), 'FaceColor', 'g')",
    };
    // Made once before the loops and thus older than any box. It lies within all three shapes,
    // also in the triangle, which covers what is below the diagonal.
    it.run("line([0.3 0.7], [0.25 0.25], 'Color', 'r', 'LineWidth', 3);");
    for (const std::string renderer : {"painters", "zbuffer", "OpenGL"})
        for (const std::string box : boxes) {
            EXPECT_EQ(drawn("set(f, 'Renderer', '" + renderer + "'); box = " + box).count(0xff0000), 0)
                << renderer << ": " << box;
            // Otherwise the old box would go on covering the line in the next round.
            it.run("delete(box)");
        }
}

// The coordinates are rounded, so that the mark is not quite in the plane below it.
TEST_F(FacesOnFaces, StayWholeWhenOneOfThemIsRepainted) {
    // Heights are cut to five decimals. The small blue squares end at y = 0.03 and the mark starts
    // at 0.37, so they add objects without covering it.
    it.run(
        "set(a, 'View', [200 70]);"
        "height = @(x, y) floor(1e5 * (0.3 * x - 0.2 * y)) / 1e5;"
        "square = @(x, y, color) patch(x, y, height(x, y), color, 'EdgeColor', 'none');"
        "below = square([0 1 1 0], [0 0 1 1], 'g');"
        "for i = 0:19, square(i / 20 + [0 0.03 0.03 0], [0 0 0.03 0.03], 'b'); end;"
        "mark = square([0.31 0.71 0.71 0.31], [0.37 0.37 0.77 0.77], 'r');");
    for (const std::string renderer : {"zbuffer", "OpenGL"}) {
        const int all = drawn("set(f, 'Renderer', '" + renderer + "'); set(below, 'Visible', 'off')").count(0xff0000);
        EXPECT_EQ(drawn("set(below, 'Visible', 'on')").count(0xff0000), all) << renderer;
        // The background changes 20 times and ends at white, as it was. Its green and blue stay
        // full, so it never counts as red. Then the mark alone changes its color and back, after
        // which it must be as whole as before.
        it.run("for k = 1:20, set(f, 'Color', [k / 20 1 1]); drawnow; end; set(mark, 'FaceColor', 'k'); drawnow");
        EXPECT_EQ(drawn("set(mark, 'FaceColor', 'r')").count(0xff0000), all) << renderer;
    }
}

// The surface is flat at z = 0 up to x = 0.5 and then rises to 1. The red patch ends at x = 0.4,
// so it lies completely under the flat part, which was created later.
TEST_F(FacesOnFaces, CoverAFloorFromAboveWhereTheyLieOnIt) {
    it.run(
        "patch([0.1 0.4 0.4 0.1], [0.1 0.1 0.9 0.9], 'r');"
        "surface([0 0.5 1], [0 0.5 1], [0 0 1; 0 0 1; 0 0 1], 'FaceColor', 'g');");
    for (const std::string renderer : {"zbuffer", "OpenGL"})
        EXPECT_EQ(drawn("set(f, 'Renderer', '" + renderer + "')").count(0xff0000), 0) << renderer;
}
