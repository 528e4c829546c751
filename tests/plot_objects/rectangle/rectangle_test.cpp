// Rectangles: their checks, their shapes in both renderers, and clicks.
#include "tests/plot_objects/plot_test.h"

namespace {

constexpr uint32_t red = 0xff0000, green = 0x00ff00;

using Rectangle = PlotTest;

// Each case is the argument list of one call and a piece of the error text it must give. One bad
// element is enough to refuse a pair, as in [0.5 1.2], and NaN counts as out of range.
TEST_F(Rectangle, RefusesBadValuesAndLeavesNothingBehind) {
    const char* outside = "Curvature values must be between 0 and 1 inclusive";
    const std::pair<const char*, const char*> cases[] = {{"'Curvature', [0.5 1.2]", outside},
                                                         {"'Curvature', -0.1", outside},
                                                         {"'Curvature', NaN", outside},
                                                         {"'Curvature', [0.2 0.3 0.4]", "Bad value for"},
                                                         {"'Position', [0 0 0 1]", "Width and height must be > 0"},
                                                         {"'Position', [0 Inf 1 1]", "finite and non-NaN"},
                                                         {"1", "Too many input arguments."}};
    for (const auto& [arguments, text] : cases)
        EXPECT_NE(it.errorOf(std::string("rectangle(") + arguments + ")").text.find(text), std::string::npos)
            << arguments;
    // The refused calls name no parent and would have landed in the current axes a, so an empty
    // list proves that none left a half-made child.
    EXPECT_EQ(it.value("get(a, 'Children')"), "[]");
    // Automatic limits close tightly around the rectangle: x starts at 10 and is 30 wide, hence
    // [10 40].
    it.run("h = rectangle('Position', [10 0 30 1]); set(a, 'XLimMode', 'auto')");
    EXPECT_EQ(it.value("{get(a, 'XLim') get(h, 'Curvature') get(h, 'FaceColor')}"), "{[10 40] [0 0] 'none'}");
}

TEST_F(Rectangle, HasTheAreaOfItsShapeInBothRenderers) {
    it.run("h = rectangle('Position', [20 10 120 60], 'FaceColor', 'r', 'EdgeColor', 'g');");
    // Each rounded corner loses the part of its rx by ry box outside a quarter ellipse, (1 - pi/4)
    // * rx * ry, and four of them make the factor 4 - pi. For radii 60 and 30 this is 7200 - 1545
    // = 5655, the full ellipse pi * 60 * 30.
    const auto withCorners = [](double rx, double ry) { return 120 * 60 - (4 - M_PI) * rx * ry; };
    // A pair scales half the width and half the height, so [0.5 0.8] gives radii 30 and 24. A
    // single value uses half the shorter side for both, so 1 gives 30 and 30, and 0.01 gives 0.3
    // pixels, too little to see.
    const std::pair<const char*, double> cases[] = {{"0", withCorners(0, 0)},
                                                    {"0.01", withCorners(0, 0)},
                                                    {"[1 1]", withCorners(60, 30)},
                                                    {"1", withCorners(30, 30)},
                                                    {"[0.5 0.8]", withCorners(30, 24)}};
    for (const auto& [curvature, area] : cases) {
        it.run(std::string("set(h, 'Curvature', ") + curvature + "); set(f, 'Renderer', 'painters')");
        const HostPicture painted = picture();
        it.run("set(f, 'Renderer', 'zbuffer')");
        const HostPicture buffered = picture();
        // The edge is centred on the outline, so about half of its green pixels belong to the
        // area.
        EXPECT_NEAR(painted.count(red) + painted.count(green) / 2, area, 120) << curvature;
        for (uint32_t color : {red, green})
            EXPECT_EQ(strayPixels(painted, buffered, color) + strayPixels(buffered, painted, color), 0) << curvature;
    }
}

TEST_F(Rectangle, TurnsWithItsTransform) {
    // The matrix turns by 45 degrees about the origin and then moves to (80, 40), the middle of
    // the window. The patch has the rectangle's corners under the same parent and serves as the
    // reference.
    it.run(
        "c = cos(pi / 4); g = qvtransform('Parent', a, 'Matrix', [c -c 0 80; c c 0 40; 0 0 1 0; 0 0 0 1]);"
        "h = rectangle('Parent', g, 'Position', [-20 -10 40 20], 'FaceColor', 'r', 'EdgeColor', 'none');"
        "p = patch([-20 20 20 -20], [-10 -10 10 10], 'r', 'Parent', g, 'EdgeColor', 'none', 'Visible', 'off');");
    for (const std::string renderer : {"painters", "zbuffer"}) {
        // The previous pass ends with h curved and hidden and p visible, so each pass has to set
        // all of this again.
        it.run("set(f, 'Renderer', '" + renderer +
               "'); set(h, 'Curvature', 0, 'Visible', 'on'); set(p, 'Visible', 'off')");
        const HostPicture shape = picture();
        it.run("set(h, 'Curvature', [1 1])");
        EXPECT_NEAR(picture().count(red), M_PI * 20 * 10, 40) << renderer;
        // From here on picture() shows the patch, while shape still holds the rectangle without
        // curvature.
        it.run("set(h, 'Visible', 'off'); set(p, 'Visible', 'on')");
        EXPECT_NEAR(shape.count(red), 800, 40) << renderer;
        EXPECT_EQ(strayPixels(shape, picture(), red) + strayPixels(picture(), shape, red), 0) << renderer;
    }
}

TEST_F(Rectangle, FillsTheAxesWhenHugeAndVanishesWithoutAPlace) {
    for (const std::string renderer : {"painters", "zbuffer"})
        for (const std::string curvature : {"0", "0.3", "[1 1]"}) {
            // The limits start at 1 and not 0 so that the same axes can turn logarithmic below.
            // The scale is set back to linear here because the previous pass left it logarithmic.
            it.run("set(f, 'Renderer', '" + renderer + "'); set(a, 'XScale', 'linear', 'XLim', [1 160]);" +
                   "h = rectangle('Position', [-1 -1 2 2] * 1e8, 'FaceColor', 'r', 'LineStyle', ':', 'Curvature', " +
                   curvature + ");");
            EXPECT_GT(picture().count(red), 155 * 75) << renderer << curvature;
            // The lower left corner is negative and has no logarithm, so nothing may be drawn.
            it.run("set(h, 'Position', [-1e300 -1e300 2e300 2e300]); drawnow; set(a, 'XScale', 'log')");
            EXPECT_EQ(picture().count(red), 0) << renderer << curvature;
            it.run("delete(h)");
        }
}

TEST_F(Rectangle, IsHitOnItsEdgeOrFace) {
    it.run("h = rectangle('Position', [20 10 120 60]); drawnow");
    // The points count from 1 at the lower left of the figure: data x 20 is pixel 21 + 20 = 41, on
    // the left edge. 100 is inside and 30 is outside.
    const char* hits = "[hittest(f, [41 50]) hittest(f, [100 50]) hittest(f, [30 50])] == h";
    EXPECT_EQ(it.value(hits), "[true false false]");
    it.run("set(h, 'FaceColor', 'r')");
    EXPECT_EQ(it.value(hits), "[true true false]");
    // One degree away from the view straight from above is enough for the rectangle to be neither
    // drawn nor hit, even with its face filled.
    it.run("set(a, 'View', [1 90])");
    EXPECT_EQ(picture().count(red), 0);
    EXPECT_EQ(it.value(hits), "[false false false]");
}

}  // namespace
