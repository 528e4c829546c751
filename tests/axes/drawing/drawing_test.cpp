// What an axes draws: its box, grid and ticks, and its children in their order.
#include <cmath>

#include "tests/plot_objects/plot_test.h"

namespace {

// Scripts set up an axes in a small window, and the tests judge the drawing by single pixels, by
// counts of pure colours, or by the number of pixels in which two pictures differ. Many checks run
// under both the painters and the zbuffer renderer, whose results are compared with fixed counts
// or with each other. For repainting, the picture after a change is held against the one after a
// forced full repaint. The fixture selects the renderer and builds the red and green cross that
// most overlap tests share; its choices persist in the figure, so the loops restore what they
// alter.
constexpr uint32_t red = 0xff0000, green = 0x00ff00, blue = 0x0000ff, white = 0xffffff;

int differences(const HostPicture& a, const HostPicture& b) {
    int count = 0;
    // Walks the pixels of the first picture and indexes the second alike, so both must have the
    // same size.
    for (size_t i = 0; i < a.pixels.size(); ++i) count += a.pixels[i] != b.pixels[i];
    return count;
}

}  // namespace

struct AxesDrawing : PlotTest {
    // The renderer stays selected, so later calls of picture or middle in the same round use it
    // too.
    HostPicture with(const char* renderer) {
        it.run("set(f, 'Renderer', '" + std::string(renderer) + "')");
        return picture();
    }
    // The colour in the middle of the window, where the tests let things overlap
    uint32_t middle() { return picture().at(100, 50); }
    // The lines meet at data point (80, 40), which is pixel (100, 50): one data unit is one pixel,
    // and the plot box of 160 by 80 begins 20 pixels from the left and 10 from the top. Green is
    // made last and so starts on top. The extra script runs after both lines exist and may name r
    // and g.
    void cross(const char* more = "") {
        it.run(
            "delete(get(a, 'Children'));"
            "r = line('Parent', a, 'XData', [40 120], 'YData', [40 40], 'Color', 'r', 'LineWidth', 6);"
            "g = line('Parent', a, 'XData', [80 80], 'YData', [10 70], 'Color', 'g', 'LineWidth', 6);" +
            std::string(more));
    }
};

TEST_F(AxesDrawing, LooksTheSameInBothRenderers) {
    // Settings add up from case to case, as nothing is reset between them. That is why a later
    // case switches the grids off again, and why reordering the cases would change what they draw.
    const struct {
        const char* settings;
        int strays;  // steps of slanted lines, dots, and the colours of corners may differ
    } cases[] = {
        {"'Box', 'off'", 10},
        {"'Box', 'on', 'XTick', [0 80 160], 'XGrid', 'on'", 0},
        {"'TickDir', 'out', 'XMinorTick', 'on', 'YTick', [0 40 80]", 10},
        {"'XMinorGrid', 'on', 'Layer', 'top'", 20},
        {"'XGrid', 'off', 'XMinorGrid', 'off', 'View', [-37.5 30]", 80},
        {"'Projection', 'perspective', 'Box', 'off'", 30},
        {"'XGrid', 'on', 'YGrid', 'on', 'Projection', 'orthographic'", 120},
        {"'Color', 'none'", 120},
    };
    // Empty tick labels keep text out of the comparison, and the black x axis supplies the colour
    // that is counted below.
    it.run(
        "set(f, 'Color', 'w'); set(a, 'Color', 'y', 'XColor', 'k', 'YColor', 'b', 'ZColor', 'r',"
        "'XTickLabel', {}, 'YTickLabel', {}, 'ZTickLabel', {})");
    for (const auto& c : cases) {
        it.run("set(a, " + std::string(c.settings) + ")");
        const HostPicture window = with("painters");
        // Guards against two empty pictures passing as equal.
        EXPECT_GT(window.count(0), 80) << c.settings;
        EXPECT_LE(differences(window, with("zbuffer")), c.strays) << c.settings;
    }
}

TEST_F(AxesDrawing, FillsTheCornersOfWideFrames) {
    it.run("set(a, 'Box', 'on', 'XColor', 'w', 'YColor', 'w', 'XTick', [], 'YTick', [])");
    for (const int width : {1, 2, 3, 8}) {
        // Converts pixels to points at 96 pixels per inch. The extra tenth keeps rounding from
        // losing a pixel: 3 becomes 2.325 points, which is 3.1 pixels. A frame centred on the box
        // edge with full corners has 2 * width * (160 + 80) pixels; for a width of 2 that is 162 *
        // 82 - 158 * 78 = 960. Open corners would give fewer.
        it.run("set(a, 'LineWidth', " + std::to_string((width + 0.1) * 72 / 96) + ")");
        for (const char* renderer : {"painters", "zbuffer"})
            EXPECT_EQ(with(renderer).count(white), 2 * width * (160 + 80)) << width << " pixels, " << renderer;
    }
    // So narrow an angle magnifies the box until its corners fall outside the range of int. If
    // they wrapped around, stray white lines would appear.
    it.run("set(a, 'CameraViewAngle', 1e-9)");
    EXPECT_EQ(with("painters").count(white), 0) << "with corners beyond all integers";
}

TEST_F(AxesDrawing, HasShortTicksOnEachSide) {
    // The tick is 0.004 * 160 = 0.64 pixels long, yet should still show as one pixel on each of
    // the four sides, hence the 4 added to the frame's 480.
    it.run(
        "set(a, 'Box', 'on', 'XColor', 'w', 'YColor', 'w', 'XTick', 80, 'YTick', 40, 'XTickLabel', {}, 'YTickLabel', "
        "{},"
        "'TickLength', [0.004 0])");
    for (const char* renderer : {"painters", "zbuffer"})
        for (const char* direction : {"in", "out"}) {
            it.run("set(a, 'TickDir', '" + std::string(direction) + "')");
            EXPECT_EQ(with(renderer).count(white), 2 * (160 + 80) + 4) << renderer << ", " << direction;
            // 1.6 points are about two pixels, and the widened frame swallows the short ticks, so
            // only its own 960 pixels remain.
            it.run("set(a, 'LineWidth', 1.6)");
            EXPECT_EQ(with(renderer).count(white), 4 * (160 + 80)) << renderer << ", in a frame of two pixels";
            // Back to a frame of one pixel for the next direction.
            it.run("set(a, 'LineWidth', 0.5)");
        }
}

TEST_F(AxesDrawing, EndsWideGridLinesAtTheBox) {
    // 9 points are 12 pixels, so a line with projecting ends would stick out 6 pixels beyond the
    // box. Row 10 is the first inside the box and row 7 lies just outside. The box is off so that
    // no top edge covers the place.
    it.run("set(a, 'Box', 'off', 'XTick', 80, 'XTickLabel', {}, 'XColor', 'w', 'XGrid', 'on', 'LineWidth', 9)");
    for (const char* renderer : {"painters", "zbuffer"}) {
        const HostPicture drawn = with(renderer);
        EXPECT_EQ(drawn.at(100, 10), white) << renderer;
        EXPECT_NE(drawn.at(100, 7), white) << renderer;
    }
}

TEST_F(AxesDrawing, HasNearerEdgesInFrontOfTheData) {
    // The red rectangle lies on the floor of the box. Closing the box adds white edges, and those
    // nearer to the viewer must hide some of the red.
    it.run(
        "set(a, 'View', [30 30], 'Box', 'on', 'XColor', 'w', 'YColor', 'w', 'ZColor', 'w', 'ZLim', [0 1]);"
        "line('Parent', a, 'XData', [0 160 160 0 0], 'YData', [0 0 80 80 0], 'ZData', [0 0 0 0 0], 'Color', "
        "'r', 'LineWidth', 4)");
    const HostPicture all = with("painters");
    it.run("set(a, 'Box', 'off')");
    const HostPicture open = picture();
    EXPECT_GT(all.count(white), open.count(white));
    EXPECT_LT(all.count(red), open.count(red));
}

TEST_F(AxesDrawing, ShowsOrHidesContentsAndBoxApart) {
    it.run("set(a, 'Color', 'b', 'XColor', 'w', 'YColor', 'w')");
    cross();
    for (const char* renderer : {"painters", "zbuffer"}) {
        it.run("set(a, 'ContentsVisible', 'off')");
        HostPicture p = with(renderer);
        EXPECT_TRUE(p.count(red) == 0 && p.count(blue) > 1000 && p.count(white) > 100) << renderer;
        it.run("set(a, 'ContentsVisible', 'on', 'Visible', 'off')");
        // The renderer is still the one chosen above. Without the box, both the blue background
        // and the white axis lines have to go while the children stay.
        p = picture();
        EXPECT_TRUE(p.count(red) > 100 && p.count(blue) == 0 && p.count(white) == 0) << renderer;
        it.run("set(a, 'Visible', 'on')");
    }
}

// Children are drawn from the last to the first as long as they are flat, then by depth, then piece by piece.
TEST_F(AxesDrawing, PutsNearerChildrenOnTop) {
    cross();
    EXPECT_EQ(middle(), green);  // made last
    // The first entry of Children is drawn last, so listing r first puts red on top.
    it.run("set(a, 'Children', [r; g])");
    EXPECT_EQ(middle(), red);
    // With z at 1, green is no longer flat, and depth now decides instead of the order of
    // children.
    it.run("set(g, 'ZData', [1 1])");
    EXPECT_EQ(middle(), green);
    // The fast mode ignores depth, so the order of children counts again and red returns.
    it.run("set(a, 'DrawMode', 'fast')");
    EXPECT_EQ(middle(), red);
    // Both lines pass through z = 0 where they cross, each sloping the other way, so neither is
    // wholly in front. The sum of both colours is compared because it gives the area of the cross
    // whichever colour wins a pixel.
    it.run("set(a, 'DrawMode', 'normal', 'ZLim', [-5 5]); set(g, 'ZData', [4 -4]); set(r, 'ZData', [-1 1])");
    const HostPicture window = with("painters"), buffer = with("zbuffer");
    EXPECT_EQ(window.count(red) + window.count(green), buffer.count(red) + buffer.count(green));
}

TEST_F(AxesDrawing, CoversTheGridUnlessItsLayerIsOnTop) {
    cross();
    // The grid line at 80 runs along the green line through the middle. It is solid so that the
    // tested pixel cannot fall into a gap between dots.
    it.run("set(a, 'XTick', 80, 'XGrid', 'on', 'GridLineStyle', '-', 'XColor', 'w', 'YColor', 'w')");
    for (const char* renderer : {"painters", "zbuffer"}) {
        it.run("set(a, 'Layer', 'bottom')");
        EXPECT_EQ(with(renderer).at(100, 50), green) << renderer;
        it.run("set(a, 'Layer', 'top')");
        EXPECT_EQ(middle(), white) << renderer;
    }
}

TEST_F(AxesDrawing, DrawsAnimatedObjectsOverTheRest) {
    for (const char* renderer : {"painters", "zbuffer"}) {
        // Red is listed first and would normally hide green. A mixed colour in the middle shows
        // that the xor line was drawn later, over red.
        cross("set(a, 'Children', [r; g]); set(g, 'EraseMode', 'xor')");
        const uint32_t mixed = with(renderer).at(100, 50);
        EXPECT_TRUE(mixed != red && mixed != green) << renderer;
        it.run("set(g, 'XData', [20 20])");  // erases itself, and the red line is whole again
        const HostPicture moved = it.pixels("f");
        EXPECT_EQ(moved.at(100, 50), red) << renderer;
        // At x = 20, pixel 40, the line is clear of the red one and must show its own colour.
        EXPECT_EQ(moved.at(40, 50), green) << renderer;
    }
}

// Pieces that overlap must not cancel each other out.
TEST_F(AxesDrawing, DrawsAnimatedLinesInSpaceWithoutGaps) {
    // With 161 points the segments are about a pixel or less long and the wide pieces overlap
    // heavily. Drawn one by one with xor, a pixel hit twice would turn back to the background, so
    // the count may not fall below that of the normal line.
    it.run(
        "set(a, 'View', [-37.5 30], 'Visible', 'off'); x = 0:160;"
        "h = line('Parent', a, 'XData', x, 'YData', x / 2, 'ZData', sin(x / 20), 'Color', 'g', 'LineWidth', 6)");
    const int pixels = picture().count(green);
    it.run("set(h, 'EraseMode', 'xor')");
    EXPECT_GE(picture().count(green), pixels);
}

// A partial repaint must give the same pixels as a full one.
TEST_F(AxesDrawing, RepaintsWhereverAChangeReaches) {
    const char* changes[] = {
        "set(r, 'LineWidth', 20)",     // over texts that have not changed
        "set(t, 'FontSize', 30)",      //
        "set(a, 'View', [-37.5 30])",  // its tick labels reach further out
        "set(a, 'YLim', [-5000 123456])",
        "set(g, 'EraseMode', 'xor', 'Marker', 'o')",
        "set(a, 'XScale', 'log', 'XLim', [1 1000]); drawnow; set(a, 'XTickLabelMode', 'manual')",
        "surface([10 90], [10 70], [1 2; 3 4]); drawnow; set(f, 'Colormap', [0 0 1; 0 1 0]); set(t, 'Color', 'r')",
    };
    for (const char* renderer : {"painters", "zbuffer"}) {
        // Undoes what the changes did under the previous renderer. The smaller box leaves a margin
        // in which labels can reach outward and be repainted.
        it.run(
            "set(a, 'Position', [50 25 100 50], 'View', [0 90], 'XLim', [0 160], 'YLim', [0 80], 'XScale', 'linear',"
            "'XTickMode', 'auto', 'YTickMode', 'auto', 'XTickLabelMode', 'auto', 'YTickLabelMode', 'auto',"
            "'XColor', 'k', 'YColor', 'k', 'ZColor', 'k')");
        cross("t = text(60, 40, 'text', 'Color', 'k'); text(80, 45, 'other', 'Color', 'k'); set(f, 'Color', 'w')");
        // Draws the starting picture, so that the first change has something to repaint partly.
        with(renderer);
        for (const char* change : changes) {
            it.run(change);
            const HostPicture partly = it.pixels("f");
            // The drawnow in between makes the background really change, and with it the whole
            // window; without it the two settings would cancel out. The result is the reference,
            // and also the clean start for the next change. The changes themselves add up.
            it.run("set(f, 'Color', 'y'); drawnow; set(f, 'Color', 'w')");
            EXPECT_EQ(differences(partly, it.pixels("f")), 0) << renderer << ": " << change;
        }
    }
}

TEST_F(AxesDrawing, RepaintsWhatLeavesItsBox) {
    const struct {
        const char *start, *change;
    } cases[] = {
        {"figure('Position', [10 10 301 150]); h = line([10 0.1 1 4], [6 0 7 1]); axes('Parent', gcf)",
         "set(h, 'Marker', '>', 'MarkerFaceColor', 'g')"},  // under the tick labels of other axes
        {"figure('Position', [10 10 260 221]); h = axes('FontAngle', 'italic'); line([5 9], [4 6])",
         "set(h, 'View', [20 45])"},
        {"figure('Position', [10 10 260 221]); plot(1:3); h = text(2, 2, {'a', 'b', 'c', 'd'})",
         "set(gca, 'XLabel', h)"},  // the plot box shrinks
        {"figure('Position', [10 10 260 221]); h = []; for k = 1:80, h(k) = text(k / 90, mod(k * 0.37, 1), 'ab'); end",
         "set(h(1:2:end), 'Color', 'r')"},  // so many places that their box is repainted
        {"figure('Position', [10 10 260 221]); h = line([1 9], [1 2], 'EraseMode', 'xor'); line([1 9], [2 1])",
         "set(h, 'YData', [1 50]); set(gca, 'Children', flipud(get(gca, 'Children')))"},  // which lets the limits
                                                                                          // follow
        {"figure('Position', [10 10 200 150]); axes('Position', [0.2 0.3 0.6 0.5]); line(0.5, 0, 'Marker', 'square',"
         "'MarkerSize', 50, 'MarkerFaceColor', 'r'); h = text(0.5, -0.26, '---', 'Color', 'b')",
         "delete(h)"},  // a marker is whole below the plot box, too
        {"figure('Position', [10 10 260 221]); axes('View', [30 40], 'XLim', [0 9], 'YLim', [0 9], 'ZLim', [0 9]);"
         "surface([1 5 8], [1 4 8], reshape(mod((1:9) * 14.8, 9), 3, 3)); line([1 8 2 7], [2 7 8 1], [1 5 2 8] / 3,"
         "'LineStyle', 'none', 'Marker', 'square', 'MarkerSize', 30, 'MarkerFaceColor', 'b');"
         "surface([1 5 8], [1 4 8], reshape(mod((1:9) * 9.2, 9), 3, 3), 'FaceColor', 'y'); h = text(5, 6, 1, 'abc')",
         "delete(h)"},  // surfaces that cross have no right order, and the text had a part in finding one
    };
    for (const auto& c : cases) {
        // Drawing before the change is what makes the second drawing a partial one. Each case
        // opens its own figure, which gcf then names.
        it.run(std::string(c.start) + "; drawnow; " + c.change);
        const HostPicture partly = it.pixels("gcf");
        // Returns to black, which must be the colour the figures began with, or the two pictures
        // would differ everywhere.
        it.run("set(gcf, 'Color', 'y'); drawnow; set(gcf, 'Color', 'k')");
        EXPECT_EQ(differences(partly, it.pixels("gcf")), 0) << c.change;
    }
}

// Objects at pixels beyond the range of int are not drawn, and do not disturb later drawing.
TEST_F(AxesDrawing, SurvivesWhatLiesBeyondAllPixels) {
    // Each combination gets its own small blue figure, and the trace names the combination if a
    // check fails.
    for (const char* renderer : {"painters", "zbuffer"})
        for (const char* settings :
             {"text(0, 0, 'far', 'Units', 'pixels', 'Position', [-1e300 1e300])",
              "line([0 1], [0 1], 'LineWidth', 1e300)",
              "line([0 1e300], [0 -1e300], 'Marker', 'o', 'MarkerSize', 1e300)", "set(axes, 'CameraViewAngle', 1e-300)",
              "axes('Units', 'pixels', 'Position', [1e300 -1e300 1e300 1e300])", "axes('LineWidth', 1e300)"}) {
            SCOPED_TRACE(std::string(renderer) + ": " + settings);
            it.run("g = figure('Position', [1 1 60 40], 'Color', 'b', 'Renderer', '" + std::string(renderer) + "'); " +
                   settings + "; drawnow");
            // The click makes the search for the object under the pointer meet the extreme
            // coordinates as well, and pause lets it be handled before the children go.
            it.run("post(g, 'click', [20 20]); pause(0); delete(get(g, 'Children'))");
            // All 2400 pixels must be blue again, so nothing drawn by the deleted children remains
            // and drawing still works.
            EXPECT_EQ(it.pixels("g").count(0x0000ff), 60 * 40);
            it.run("delete(g)");
        }
    // Warnings are not judged here, only removed from the host.
    it.takeWarnings();
}
