// What lines look like, in the painters' window and in the depth buffer.
#include <algorithm>

#include "include/line_stream.h"
#include "object_model/redraw.h"
#include "platform/window/drawing/rectangles.h"
#include "platform/window/screens.h"
#include "plot_objects/line/line_object.h"
#include "plot_objects/line/line_points.h"
#include "tests/plot_objects/plot_test.h"

namespace {

// Draws lines with interpreter commands and checks the resulting pixels, bounds, segments and
// hits. Many tests draw the same line with both renderers and compare the pictures, exactly or
// with strayPixels in both directions; others compare a flat line with one whose depths differ,
// which is sorted by segments. Counts of yellow pixels guard against comparing empty pictures. The
// last tests feed samples to a line through SetAndDrawXYDataFast, which needs the cache made by
// CreateCacheInfoIfNeeded first.
constexpr uint32_t yellow = 0xffff00, red = 0xff0000, black = 0;

}  // namespace

// Keeps one line, h, for a test to change. The plot box starts at column 20 of the picture and its
// lower edge is at row 90, so data (x, y) appear at column 20 + x and row 90 - y: (10, 40) is at
// column 30, row 50.
struct LineDrawing : PlotTest {
    // Data in pixels of the plot box: x from the left, y from the bottom
    void draw(const std::string& settings) {
        // Deletes all the lines of the axes, including those a test has added itself, so a loop
        // starts each round with h alone.
        it.run("delete(findobj(a, 'Type', 'line')); h = line('Parent', a, 'Color', [1 1 0], " + settings + ");");
    }
    // The renderer stays set, so a later picture() uses the same one.
    HostPicture with(const char* renderer) {
        it.run("set(f, 'Renderer', '" + std::string(renderer) + "')");
        return picture();
    }
    TransformedData* transformed() { return GO_GetTransformedData(object("h"), 0, nullptr); }
};

TEST_F(LineDrawing, IsTheSameWithinAPixelInBothRenderers) {
    // No corner lies on a dot: the buffer would draw that dot across both lines, the window across the second.
    const char* path = "'XData', [10 61 91 122 122], 'YData', [10 55 30 10 60], ";
    std::vector<std::string> looks;
    for (const char* style : {"-", "--", ":", "-."})
        for (const char* width : {"0.5", "1", "2", "3"})
            looks.push_back("'LineStyle', '" + std::string(style) + "', 'LineWidth', " + width);
    for (const std::string& look : looks) {
        draw(path + look);
        const HostPicture window = with("painters"), buffer = with("zbuffer");
        // Two empty pictures would agree as well.
        EXPECT_GT(window.count(yellow), 3) << look;
        for (uint32_t color : {yellow, red}) {
            // A call finds only pixels of its first picture that the second lacks, so it takes two
            // calls to compare them.
            EXPECT_EQ(strayPixels(window, buffer, color), 0) << look << " in the window only";
            EXPECT_EQ(strayPixels(buffer, window, color), 0) << look << " in the buffer only";
        }
    }
}

TEST_F(LineDrawing, HasTheSameMarkersInBothRenderers) {
    // Asks the line for its list of markers, so that a new kind is tested without a change here.
    it.run("all = set(line('Parent', a), 'Marker'); n = count(all);");
    for (int marker = 1; marker <= it.number("n"); ++marker)
        for (const std::string size : {"15, 'LineWidth', 0.5", "15, 'LineWidth', 2", "15, 'LineWidth', 3",
                                       "15, 'LineWidth', 8", "7, 'LineWidth', 3"}) {
            const std::string look = "'Marker', all{" + std::to_string(marker) + "}, 'MarkerSize', " + size;
            draw("'XData', [15 40 80 130], 'YData', [30 40 40 40], 'LineStyle', 'none', 'MarkerFaceColor', 'r'," +
                 look);
            const HostPicture window = with("painters");
            // Unlike lines, markers must agree in every pixel.
            EXPECT_TRUE(window.pixels == with("zbuffer").pixels) << look;
            zkrect bounds = qv::drawnBounds(object("h"));
            const zkrect all = {0, 0, window.height, window.width};
            // A wide marker may reach beyond the picture, and only pixels within it can be
            // counted.
            guiSectRect(&bounds, &all, &bounds);
            const int inside =
                window.part(bounds.left, bounds.top, bounds.right - bounds.left, bounds.bottom - bounds.top)
                    .count(yellow);
            // If a yellow pixel lay outside the drawn bounds, the whole picture would contain more
            // of them than the part.
            EXPECT_EQ(window.count(yellow), inside) << look;
        }
}

// The middle of the marker is outside the panel, but inside the axes.
TEST_F(LineDrawing, HasMarkersThatAPanelCutsOff) {
    // The panel starts at column 60. The axes start 40 pixels further left, at column 20, so the
    // marker's centre at 37 falls on column 57, three pixels outside the panel. Only the right
    // part of the marker can show.
    it.run(
        "p = uipanel(f, 'Units', 'pixels', 'Position', [61 1 60 100], 'BorderType', 'none', 'BackgroundColor', 'k');"
        "b = axes('Parent', p, 'Units', 'pixels', 'Position', [-39 11 160 80], 'XLim', [0 160], 'YLim', [0 80], "
        "'Visible', 'off');"
        "line(37, 40, 'Parent', b, 'Marker', 'square', 'MarkerSize', 20, 'Color', 'r', 'MarkerFaceColor', 'r')");
    const int painted = with("painters").count(red);
    EXPECT_GT(painted, 200);
    EXPECT_NEAR(with("zbuffer").count(red), painted, 10);
}

// Each segment would begin with the same gap.
TEST_F(LineDrawing, HasDashesInSpaceToo) {
    // The curve has 601 points, so its segments are much shorter than a dash, and the pattern must
    // run on from one to the next.
    it.run("set(a, 'View', [-37.5 30], 'Visible', 'off'); t = 0:0.01:6;");
    draw("'XData', 80 + 60 * cos(t), 'YData', 40 + 30 * sin(t), 'ZData', t, 'LineStyle', '--'");
    const int dashed = with("painters").count(yellow);
    it.run("set(h, 'LineStyle', '-')");
    // Dashes of 10 with gaps of 4 leave 10 of 14 pixels of the solid line.
    EXPECT_NEAR(dashed, picture().count(yellow) * 10 / 14, 25);
}

TEST_F(LineDrawing, HasTheSameDashesWhenItsSegmentsAreSorted) {
    for (const std::string style : {"--", ":", "-."})
        for (const std::string width : {"0.5", "1.5", "6"}) {
            const std::string look = "'LineStyle', '" + style + "', 'LineWidth', " + width;
            draw("'XData', [10 150], 'YData', [20 60], 'ZData', [0 0], " + look);
            const HostPicture flat = with("painters");
            // Different depths switch to drawing by sorted segments. Seen straight from above, the
            // height moves no point on the screen, so the picture must stay the same.
            it.run("set(h, 'ZData', [0 0.1])");
            EXPECT_EQ(picture().pixels, flat.pixels) << look;
        }
}

TEST_F(LineDrawing, HasTheSameCornersWhenItsSegmentsAreSorted) {
    for (const std::string width : {"0.5", "2", "5", "10"}) {
        // The path turns both ways, and wide segments drawn one by one could leave notches where
        // they meet.
        draw("'XData', [10 60 90 140], 'YData', [20 60 20 30], 'ZData', [0 0 0 0], 'LineWidth', " + width);
        const HostPicture flat = with("painters");
        it.run("set(h, 'ZData', [0 0 0 0.1])");
        EXPECT_EQ(strayPixels(flat, picture(), yellow), 0) << width;
        EXPECT_EQ(strayPixels(picture(), flat, yellow), 0) << width;
    }
}

TEST_F(LineDrawing, DoesNotShowThroughAWall) {
    // The wall stands at y = 0 and is 3 high. The line runs behind it at y = 1, at heights from 1
    // to 2, so no part of it can show above or beside the wall.
    it.run(
        "set(a, 'View', [20 20], 'XLim', [0 6], 'YLim', [-10 10], 'ZLim', [0 3]); x = 0:0.5:6; t = 0.5:0.17:5.5;"
        "surface([x; x], 0 * [x; x], [0 * x; 0 * x + 3], 'FaceColor', 'c', 'EdgeColor', 'none', 'Parent', a);");
    draw("'XData', t, 'YData', 0 * t + 1, 'ZData', 1.5 + 0.5 * sin(2 * t), 'LineWidth', 4");
    EXPECT_EQ(with("painters").count(yellow), 0);
}

// Upright on the screen, where its points share one column of pixels
TEST_F(LineDrawing, ShowsAboveAHillFromAbove) {
    // The hill rises from 0 at y = 0 to 1 at y = 40 and falls to 0 again at y = 80.
    it.run(
        "y = 0:5:80; z = 1 - (y / 40 - 1)^2; set(a, 'ZLim', [-1 3]);"
        "surface([50 110], y, transpose([z; z]), 'FaceColor', 'c', 'EdgeColor', 'none', 'Parent', a);");
    // The second line goes 0.2 below the surface first and returns 0.2 above it over the same
    // pixels. The hidden way must not make the visible one disappear.
    const struct {
        const char *way, *y, *z;
    } cases[] = {
        {"along the hill", "y", "z + 0.2"},
        {"through a tunnel and back above it", "[y, 80 - y]", "[z - 0.2, z + 0.2]"},
    };
    for (const auto& c : cases) {
        it.run("p = " + std::string(c.y) + ";");
        draw("'XData', 0 * p + 80, 'YData', p, 'ZData', " + std::string(c.z));
        // The line covers the 80 rows of the plot box; up to five may be missing.
        for (const char* renderer : {"painters", "zbuffer"})
            EXPECT_GE(with(renderer).count(yellow), 75) << c.way << ", " << renderer;
    }
    // The box has only 160 * 80 = 12800 pixels for these 200000 points, so the points kept for
    // drawing must be far fewer than the data.
    it.run("n = 200000; t = (1:n) / n;");
    draw("'XData', 160 * t, 'YData', 40 + 39 * sin(1e6 * t), 'ZData', cos(1e5 * t)");
    EXPECT_LT(qv::line::LinePoints::of(transformed()).size(), 1000) << "a tangle";
}

TEST_F(LineDrawing, HasMarkersOfWholePixels) {
    // With one pixel to a point, marker sizes can be given in pixels.
    ws_SetScreenPixelsPerPoint(1);
    const struct {
        const char* marker;
        // A plus of size 6 has its centre and three pixels on either side, which makes 7.
        int size, width;
    } cases[] = {{"+", 6, 7}, {"x", 6, 5}, {"o", 6, 7}, {"square", 8, 9}, {".", 6, 1}};
    for (const auto& c : cases) {
        draw("'XData', 40, 'YData', 40, 'Marker', '" + std::string(c.marker) + "', 'MarkerSize', " +
             std::to_string(c.size));
        for (const char* renderer : {"painters", "zbuffer"}) {
            const HostPicture shown = with(renderer);
            int width = 0;
            // Counts the columns around the marker, which is centred at column 60, that contain
            // any yellow.
            for (int x = 40; x < 80; ++x) width += shown.part(x, 30, 1, 40).count(yellow) > 0;
            EXPECT_EQ(width, c.width) << c.marker << " of size " << c.size << ", " << renderer;
        }
    }
}

TEST_F(LineDrawing, HasGapsWhereDataAreMissing) {
    for (const char* renderer : {"painters", "zbuffer"}) {
        for (const std::string depths : {"0 0 0 0 0 0", "0 0 0 0 0 0.1"}) {  // different ones are sorted
            // NaN at x = 8 and Inf at x = 12 cut the line into a stretch from 2 to 6 and two
            // single points, at 9 and 14.
            draw("'XData', [2 6 8 9 12 14], 'YData', [3 3 NaN 3 Inf 3], 'ZData', [" + depths + "]");
            // The part begins at column 21, so the data x = 2 is its second character. The single
            // points appear as dots, although no segment joins them to anything.
            EXPECT_EQ(with(renderer).part(21, 86, 16, 2).drawnWith({{yellow, '#'}, {black, '.'}}),
                      "................\n"
                      ".#####..#....#..\n")
                << renderer;
        }
        draw("'XData', [2 6], 'YData', [3 3], 'LineStyle', 'none'");
        EXPECT_EQ(with(renderer).count(yellow), 0) << renderer;
    }
}

TEST_F(LineDrawing, IsClippedToThePlotBoxButItsMarkersAreWhole) {
    ws_SetScreenPixelsPerPoint(1);
    for (const char* renderer : {"painters", "zbuffer"}) {
        draw("'XData', [-15 175], 'YData', [40 40]");
        HostPicture picture = with(renderer);
        // Columns 0 to 19 lie left of the plot box, and column 20 is its first.
        EXPECT_EQ(picture.part(0, 0, 20, 100).count(yellow), 0) << renderer;
        EXPECT_EQ(picture.at(20, 50), yellow) << renderer;
        it.run("set(h, 'Clipping', 'off')");
        // Without clipping the line begins at data -15, column 5, and fills the 15 columns up to
        // the box with one pixel each.
        EXPECT_EQ(with(renderer).part(5, 0, 15, 100).count(yellow), 15) << renderer;

        // The first marker is centred on the left edge, so its arm must reach over columns 15 to
        // 19. The second is centred below the box and must not appear at all, not even with the
        // arm that would reach inside.
        draw("'XData', [0 80], 'YData', [40 -5], 'Marker', '+', 'MarkerSize', 10, 'LineStyle', 'none'");
        picture = with(renderer);
        EXPECT_EQ(picture.part(15, 50, 5, 1).count(yellow), 5) << renderer << ", over the edge";
        EXPECT_EQ(picture.part(60, 60, 80, 40).count(yellow), 0) << renderer << ", centre outside";
    }
}

TEST_F(LineDrawing, StaysWholeWhenItIsInvertedAndPartOfTheFigureIsRepainted) {
    for (const char* renderer : {"painters", "zbuffer"}) {
        draw("'XData', [20 140], 'YData', [20 60], 'Marker', 'o'");
        // Inverting a pixel twice brings back what was there. Where a repaint for k touches a part
        // of h, the pixels of h must therefore be inverted exactly once, or holes appear.
        it.run("set(h, 'EraseMode', 'xor'); k = line([30 60], [70 40], 'Parent', a, 'Color', [1 0 0]);");
        const HostPicture before = with(renderer);
        // The widths end where they began, so any difference comes from the repaints in between.
        it.run("set(k, 'LineWidth', 5); drawnow; set(k, 'LineWidth', 3); drawnow; set(k, 'LineWidth', 0.5)");
        EXPECT_EQ(picture().pixels, before.pixels) << renderer << ", below another line";
        // A new figure colour repaints everything, and the second change restores the old colour.
        it.run("set(f, 'Color', [1 1 1]); drawnow; set(f, 'Color', [0 0 0.2])");
        EXPECT_EQ(picture().pixels, before.pixels) << renderer << ", everywhere";
    }
}

TEST_F(LineDrawing, SortsSegmentsByDepthInThreeDimensions) {
    it.run("set(a, 'View', [30 30], 'ZLim', [0 1])");
    // The markers lie at both ends of a slanted segment, so lines and markers are compared at
    // different depths.
    draw("'XData', [10 150], 'YData', [10 70], 'ZData', [0 1], 'LineWidth', 2, 'Marker', 'o'");
    const HostPicture window = with("painters"), buffer = with("zbuffer");
    EXPECT_GT(window.count(yellow), 50);
    EXPECT_EQ(strayPixels(window, buffer, yellow), 0);
    EXPECT_EQ(strayPixels(buffer, window, yellow), 0);
}

TEST_F(LineDrawing, FillsAutomaticMarkersWithWhatLiesBehind) {
    ws_SetScreenPixelsPerPoint(1);
    it.run("set(a, 'Color', [0 0 1])");
    draw("'XData', [10 60], 'YData', [40 40], 'Marker', 'square', 'MarkerSize', 11, 'MarkerFaceColor', 'auto'");
    for (const char* renderer : {"painters", "zbuffer"}) {
        it.run("set(a, 'Color', [0 0 1], 'Visible', 'on')");
        // This is the centre of the first marker, where the line begins. The face must cover the
        // line here, or the pixel would be yellow.
        EXPECT_EQ(with(renderer).at(30, 50), 0x0000ffu) << renderer;
        it.run("set(a, 'Visible', 'off')");
        // 0.2 of 255 is 51, or 0x33 in blue. An axes without a colour, as below, gives the same
        // result as a hidden one.
        EXPECT_EQ(with(renderer).at(30, 50), 0x000033u) << renderer << ": the figure, where no axes is shown";
        it.run("set(a, 'Color', 'none', 'Visible', 'on')");
        EXPECT_EQ(with(renderer).at(30, 50), 0x000033u) << renderer;
    }
}

TEST_F(LineDrawing, MakesRoomForMarkersAndWideLines) {
    ws_SetScreenPixelsPerPoint(1);
    const struct {
        const char* look;
        int margin;
    } cases[] = {{"'LineWidth', 0.5", 0}, {"'Marker', 'o'", 7}, {"'Marker', 'o', 'LineWidth', 2", 10}};
    for (const auto& c : cases) {
        draw("'XData', [10 60], 'YData', [20 40], " + std::string(c.look));
        // The bounds are those of the last drawing, so the line has to be drawn before they are
        // read.
        picture();
        EXPECT_EQ(get_line_marker_margin(object("h")), c.margin) << c.look;
        const zkrect& bounds = object("h")->bounds;
        EXPECT_EQ(bounds.left, 30 - c.margin) << c.look;
        // The right bound is one past the last pixel: with a margin of 7, the bounds of columns 30
        // to 80 become 23 and 88.
        EXPECT_EQ(bounds.right, 80 + c.margin + 1) << c.look;
    }
}

TEST_F(LineDrawing, HandsOutItsSegments) {
    draw("'XData', [10 60 NaN 90 NaN NaN 120], 'YData', [20 40 0 30 0 0 50]");
    picture();
    ASSERT_EQ(object("h")->primitiveCount, 7);
    // One entry for each primitive; fetching the transformed data with them fills in the sort
    // keys.
    DepthSortEntry entries[7] = {};
    TransformedData* points = GO_GetTransformedData(object("h"), 0, entries);
    const struct {
        int point, count;
        double x;
    } cases[] = {{0, 2, 30}, {1, 1, 80}, {2, 1, 110}, {3, 1, 110}, {4, 0, 0}, {5, 1, 140}, {6, 1, 140}, {7, 0, 0}};
    for (const auto& c : cases) {
        DepthSortPolygon* outline = GO_GetSubobjPoly(object("h"), c.point, points);
        EXPECT_EQ(outline ? outline->count : 0, c.count) << c.point;
        EXPECT_EQ(outline ? std::lround(outline->x[0]) : 0, c.x) << c.point;
        if (outline) {
            const double right = *std::max_element(outline->x, outline->x + outline->count);
            // Segments are sorted by their rightmost edge, which includes half the line width.
            EXPECT_EQ(entries[c.point].sortKey, right + outline->width / 2);
        }
        // The outline belongs to the caller. It is null for primitives without points, and the
        // call accepts that.
        freeDepthSortPolygon(outline);
    }
    freeTransformedData(points, false);
}

TEST_F(LineDrawing, IsHitOnItsLineAndItsMarkers) {
    ws_SetScreenPixelsPerPoint(1);
    draw("'XData', [10 60 100], 'YData', [40 40 20], 'Marker', 'o', 'MarkerSize', 12");
    picture();
    const auto isHit = [&](int x, int y) {
        // A rectangle is given as top, left, bottom, right, so this one is a single point.
        const zkrect click = {y, x, y, x};
        return GO_ObjectInRect(object("h"), &click);
    };
    EXPECT_TRUE(isHit(50, 50));
    // One pixel beside the line still counts as a hit; five do not.
    EXPECT_TRUE(isHit(50, 51));
    EXPECT_FALSE(isHit(50, 55));
    EXPECT_TRUE(isHit(80, 55)) << "on a marker";
    it.run("set(h, 'LineStyle', 'none')");
    // Without a line style only the markers can be hit, though the points between them are still
    // in the data.
    EXPECT_FALSE(isHit(50, 50));
    EXPECT_TRUE(isHit(80, 55));
}

// Starts with a line of two default samples that has already been drawn, but has no cache yet.
struct Streaming : LineDrawing {
    Streaming() {
        it.run("h = line('Parent', a, 'Color', [1 1 0]);");
        picture();
    }
    // Hands over all samples so far, with first as the index of the first new one, counted from 0.
    // Returns 0 when they are accepted and 1 when they are refused.
    int stream(std::vector<double> x, std::vector<double> y, int first) {
        const NReals xs = {int(x.size()), x.data()}, ys = {int(y.size()), y.data()};
        return SetAndDrawXYDataFast(object("h"), &xs, &ys, first);
    }
    // Reads through the cache, so CreateCacheInfoIfNeeded must have been called before.
    int capacity() { return lineDataOf(object("h"))->cache->dataCapacity; }
};

TEST_F(Streaming, DrawsOnlyNewSamplesAndKeepsItsBlocks) {
    EXPECT_EQ(stream({1, 2}, {1, 2}, 0), 1) << "no cache yet";
    ASSERT_EQ(CreateCacheInfoIfNeeded(object("h")), 0);
    EXPECT_EQ(capacity(), 2);
    std::vector<double> x, y(10, 40);
    for (int i = 1; i <= 10; ++i) x.push_back(10 * i);
    ASSERT_EQ(stream(x, y, 0), 0);
    // The blocks are made larger than the ten samples need, so that later ones fit without new
    // blocks.
    EXPECT_EQ(capacity(), 110);
    EXPECT_EQ(it.value("get(h, 'XData')"), "[10 20 30 40 50 60 70 80 90 100]");
    const zkrect old = object("h")->bounds;

    x.push_back(110), y.push_back(60);
    x.push_back(120), y.push_back(60);
    // Samples 0 to 9 are already on the screen, so drawing starts at index 10. Twelve fit into
    // 110, and the capacity stays.
    ASSERT_EQ(stream(x, y, 10), 0);
    EXPECT_EQ(capacity(), 110);
    EXPECT_EQ(object("h")->bounds.left, old.left) << "the older part can still be clicked and erased";
    // The last sample is at column 20 + 120 = 140, and the bound is one past it.
    EXPECT_EQ(object("h")->bounds.right, 141);
    TransformedData* all = transformed();
    // Although only two samples were drawn, the transformed data must cover the whole line.
    EXPECT_EQ(qv::line::LinePoints::of(all).size(), 12u);
    freeTransformedData(all, false);

    // Setting the data the ordinary way replaces the blocks with ones of exact size.
    it.run("set(h, 'XData', 1:12)");
    EXPECT_EQ(capacity(), 12);
    // Five y values do not match twelve x values, so there is nothing to keep in the cache.
    it.run("set(h, 'YData', 1:5)");
    EXPECT_EQ(capacity(), 0);
    EXPECT_EQ(stream(x, y, 0), 0) << "makes new blocks";
}

TEST_F(Streaming, RefusesWhatDoesNotFitTogether) {
    CreateCacheInfoIfNeeded(object("h"));
    EXPECT_EQ(stream({1, 2, 3}, {1, 2}, 0), 1);
    // The first new sample may not lie beyond the three given, nor be negative as in the next
    // call.
    EXPECT_EQ(stream({1, 2, 3}, {1, 2, 3}, 4), 1);
    EXPECT_EQ(stream({1, 2, 3}, {1, 2, 3}, -1), 1);
    // Three samples no longer fit a line with two depths, while the two at the end do.
    it.run("set(h, 'ZData', [0 1])");
    EXPECT_EQ(stream({1, 2, 3}, {1, 2, 3}, 0), 1);
    // The refused calls have left the default data untouched.
    EXPECT_EQ(it.value("get(h, 'XData')"), "[0 1]");
    EXPECT_EQ(stream({3, 4}, {5, 6}, 0), 0);
}
