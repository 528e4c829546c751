// Where axes lie: the two rectangles, their units, and what a click hits.
#include <algorithm>
#include <cmath>

#include "axes/axes_object.h"
#include "include/internal/axes_services.h"
#include "object_model/object_ref.h"
#include "tests/bridges/listening.h"
#include "tests/support/test_host.h"

namespace {

// The default axes in a window of 400 by 200 pixels. The numbers expected below follow from this
// size, so changing it means working them out again.
struct AxesPositionTest : testing::Test {
    AxesPositionTest() { it.run("f = figure('Position', [50 50 400 200]); a = axes;"); }
    ~AxesPositionTest() override { it.run("delete(get(0, 'Children'))"); }

    GObject_tag* axes() { return static_cast<GObject_tag*>(handle2pointer(it.number("a"))); }
    // Compares the elements in the order in which they are stored, which is column after column
    // for a matrix. The count is tested first, so the loop never reads past the end; a failure
    // there leaves only this helper, and the test goes on.
    void expectNear(const std::string& expression, std::vector<double> expected, double tolerance = 1e-10) {
        dqCallFrame frame;
        const dqArray_tag* value = it.array(expression);
        ASSERT_EQ(dqCount(value), int(expected.size())) << expression;
        for (size_t k = 0; k < expected.size(); ++k)
            EXPECT_NEAR(dqReals(value)[k], expected[k], tolerance) << expression << ", element " << k + 1;
    }
    long eventsOf(const std::string& property) {
        const std::vector<std::string> events = it.takeEvents();
        return std::count(events.begin(), events.end(), "set " + property);
    }
    TestHost& it = host();
};

}  // namespace

// In a small figure the last labels have no room.
TEST_F(AxesPositionTest, AreThoseOfTheBoxThatIsDrawn) {
    for (const char* place : {"160 100", "120 250", "400 300"}) {
        // Six digits differ only in the last one here, which makes for wide labels that a small
        // window cannot hold.
        it.run("set(f, 'Position', [10 10 " + std::string(place) + "]); set(a, 'XLim', [100000 100001]); drawnow");
        // The first rectangle is that of the drawn box, the second the one reported as the
        // position. They must agree at the left and right within two pixels.
        const zkrect drawn = *get_axis_smallbounds(axes()), position = *get_axis_PixelPosition(axes());
        EXPECT_NEAR(drawn.left, position.left, 2) << place;
        EXPECT_NEAR(drawn.right, position.right, 2) << place;
    }
}

// Without ticks there are no labels, and the loose insets count alone.
TEST_F(AxesPositionTest, FollowTheOneThatWasSet) {
    // The insets are parts of the outer rectangle. Its width is therefore 0.6 / (1 - 0.1 - 0.1) =
    // 0.75, and its left edge 0.2 - 0.1 * 0.75 = 0.125.
    it.run("set(a, 'XTick', [], 'YTick', [], 'LooseInset', [0.1 0.1 0.1 0.1], 'Position', [0.2 0.2 0.6 0.6])");
    expectNear("get(a, 'OuterPosition')", {0.125, 0.125, 0.75, 0.75});
    EXPECT_EQ(it.value("get(a, 'ActivePositionProperty')"), "'position'");
    // Now the other way: the left edge is 0.1 * 0.5 = 0.05 and the width 0.8 * 0.5 = 0.4.
    it.run("set(a, 'OuterPosition', [0 0 0.5 1])");
    expectNear("get(a, 'Position')", {0.05, 0.1, 0.4, 0.8});
    EXPECT_EQ(it.value("get(a, 'ActivePositionProperty')"), "'outerposition'");

    // Setting the present value updates the other rectangle at once.
    it.run("set(a, 'Position', get(a, 'Position'))");
    EXPECT_EQ(it.value("get(a, 'ActivePositionProperty')"), "'position'");
    expectNear("get(a, 'OuterPosition')", {0, 0, 0.5, 1});

    // Margins of 0.6 on both sides add up to 1.2 of the outer width, which leaves nothing for the
    // axes. The outer rectangle then stays as it was.
    it.run("set(a, 'LooseInset', [0.6 0 0.6 0], 'Position', [0.2 0.2 0.6 0.6])");
    expectNear("get(a, 'OuterPosition')", {0, 0, 0.5, 1});  // no rectangle has such margins
    // With the same margins, setting the outer rectangle must still give axes of a positive width.
    it.run("set(a, 'OuterPosition', [0 0 1 1])");
    it.run("p = get(a, 'Position');");
    EXPECT_GT(it.number("p(3)"), 0);
}

TEST_F(AxesPositionTest, MakeRoomForLargeLabels) {
    it.run(
        "before = get(a, 'Position'); set(a, 'FontSize', 40); now = get(a, 'Position'); tight = get(a, 'TightInset');");
    EXPECT_EQ(it.value("now([1 2]) > before([1 2])"), "[true true]");
    // The outer rectangle starts at 0, and the large labels need more than the loose inset, so the
    // axes begin exactly where the tight inset ends.
    expectNear("now([1 2]) - tight([1 2])", {0, 0}, 0.01);
    // A label that the user has moved takes no part in the layout, however far outside it lies.
    it.run("set(get(a, 'YLabel'), 'String', 'moved by the user', 'Units', 'pixels', 'Position', [-150 50 0])");
    EXPECT_EQ(it.value("get(a, 'Position') == now"), "[true true true true]");
}

TEST_F(AxesPositionTest, MakeNoRoomForTheLabelsOfHiddenAxes) {
    it.run("set(get(a, 'Title'), 'String', {'Über', 'drei', 'Zeilen'}, 'FontSize', 20); shown = get(a, 'Position');");
    // The second round shows that hiding and showing leaves nothing behind: the position comes
    // back exactly.
    for (int round = 0; round < 2; ++round) {
        it.run("set(a, 'Visible', 'off'); hidden = get(a, 'Position'); set(a, 'Visible', 'on')");
        EXPECT_EQ(it.value("hidden(4) > shown(4)"), "true");
        EXPECT_EQ(it.value("get(a, 'Position') == shown"), "[true true true true]");
    }
}

TEST_F(AxesPositionTest, KeepTheRoomOfALabelThatIsEdited) {
    it.run("set(get(a, 'Title'), 'String', 'Title', 'FontSize', 40); before = get(a, 'Position');");
    it.run("set(get(a, 'Title'), 'Editing', 'on')");
    EXPECT_EQ(it.value("get(a, 'Position') == before"), "[true true true true]");
}

TEST_F(AxesPositionTest, KeepNormalizedFontsInProportion) {
    it.run("set(f, 'Position', [50 50 400 420], 'Color', 'k')");
    // The single tick label is the only red thing below the axis on a black figure, so counting
    // red pixels there measures the size of its letters.
    it.run("set(a, 'Units', 'pixels', 'FontUnits', 'normalized', 'FontSize', 0.2, 'XColor', 'r', 'XTick', 0.5)");
    const auto letterPixels = [&](const std::string& height) {
        it.run("set(a, 'Position', [100 70 250 " + height + "]); drawnow");
        // Takes the lowest 68 rows of the 420. The axes begin at pixel 70 from below, so the red
        // line of the axis itself is not counted.
        return it.pixels("f").part(0, 420 - 68, 400, 68).count(0xff0000);  // below the axis
    };
    // The font is a fifth of the height, 64 pixels against 16. Four times the size covers about 16
    // times the area, and asking for 8 leaves room for the rounding of small letters.
    EXPECT_GT(letterPixels("320"), 8 * letterPixels("80"));
    it.run("set(a, 'Position', [100 70 250 320]); tight = get(a, 'TightInset');");
    EXPECT_NEAR(it.number("tight(2)"), 50, 10);
}

TEST_F(AxesPositionTest, KeepTheirShapeWhereItIsFixed) {
    it.run("set(a, 'Position', [0 0 1 1], 'XLim', [0 1], 'YLim', [0 1], 'XTick', [], 'YTick', [])");
    // Box, axes and background of the plot are all red, so the red pixels of the middle row and of
    // the middle column give its width and height.
    it.run("set(a, 'Color', 'r', 'XColor', 'r', 'YColor', 'r')");
    // The changes add up. With equal units, a square range in 400 by 200 gives 200 by 200; a range
    // of 4 by 1 gives 400 by 100, and in a window of 100 by 300 it gives 100 by 25; a range of 0.1
    // by 1 gives 30 by 300.
    const struct {
        const char* change;
        int width, height;
    } cases[] = {
        {"", 400, 200},
        {"set(a, 'DataAspectRatio', [1 1 1])", 200, 200},
        {"set(a, 'XLim', [0 4])", 400, 100},
        {"set(f, 'Position', [50 50 100 300])", 100, 25},
        {"set(a, 'XLim', [0 0.1])", 30, 300},
    };
    for (const auto& c : cases) {
        it.run(std::string(c.change) + "; drawnow");
        const HostPicture picture = it.pixels("f");
        EXPECT_NEAR(picture.part(0, picture.height / 2, picture.width, 1).count(0xff0000), c.width, 1) << c.change;
        EXPECT_NEAR(picture.part(picture.width / 2, 0, 1, picture.height).count(0xff0000), c.height, 1) << c.change;
    }
    // Giving the camera angle its present value still counts as setting it. The tick is there so
    // that a label exists that would otherwise need room.
    it.run("set(a, 'XTick', 0.05, 'CameraViewAngle', get(a, 'CameraViewAngle'))");
    expectNear("get(a, 'TightInset')", {0, 0, 0, 0});  // a camera that was set leaves no room for labels
}

TEST_F(AxesPositionTest, HaveOnePlaceInAllUnits) {
    it.run("set(a, 'Units', 'pixels')");
    // Pixels count from 1 at the lower left: 0.13 * 400 + 1 = 53 and 0.11 * 200 + 1 = 23, while
    // sizes and insets have no such offset, as in 0.775 * 400 = 310.
    expectNear("get(a, 'Position')", {53, 23, 310, 163});
    expectNear("get(a, 'OuterPosition')", {1, 1, 400, 200});
    expectNear("get(a, 'LooseInset')", {52, 22, 38, 15});
    it.watch("a");
    // Drops what was recorded so far, so that the first round counts only its own events.
    it.takeEvents();
    for (const char* units : {"inches", "centimeters", "points", "characters", "pixels"}) {
        it.run("set(a, 'Units', '" + std::string(units) +
               "'); at = get(a, {'Position' 'OuterPosition' 'LooseInset'});");
        // This rectangle counts from 0 at the upper left: 53 - 1 = 52 at the left, and 200 - 22 -
        // 163 = 15 at the top.
        const zkrect pixels = *get_axis_PixelPosition(axes());
        EXPECT_EQ(std::vector<int>({pixels.left, pixels.top, pixels.right, pixels.bottom}),
                  std::vector<int>({52, 15, 362, 178}))
            << units;
        const std::vector<std::string> events = it.takeEvents();
        // A change of units notifies once for each rectangle and inset, although their place
        // remains, and reading them adds no event.
        for (const char* property : {"Position", "OuterPosition", "TightInset", "LooseInset"})
            EXPECT_EQ(std::count(events.begin(), events.end(), "set " + std::string(property)), 1)
                << property << " in " << units;
    }
    it.run("set(a, 'Units', 'normalized')");
    // After all these conversions the original fractions return without a visible rounding error.
    expectNear("get(a, 'Position')", {0.13, 0.11, 0.775, 0.815});
    expectNear("get(a, 'LooseInset')", {0.13, 0.11, 0.095, 0.075});
}

// The y label needs more room than the loose inset leaves on its side, so that OuterPosition is wider than both insets.
TEST_F(AxesPositionTest, ComeBackFromOtherUnitsAfterAnUpdate) {
    it.run("set(a, 'LooseInset', [0.02 0.02 0.2 0.2], 'Position', [0.3 0.3 0.3 0.4])");
    it.run("set(get(a, 'YLabel'), 'String', 'y'); outer = get(a, 'OuterPosition');");
    for (const char* units : {"pixels", "points", "inches"}) {
        // The new limits and drawnow force an update while the other unit is in use, which must
        // not turn the needs of the label into a new loose inset.
        it.run("set(a, 'Units', '" + std::string(units) + "', 'XLim', [0 2]); drawnow");
        it.run("set(a, 'Units', 'normalized', 'XLim', [0 1]); drawnow");
        expectNear("get(a, 'LooseInset')", {0.02, 0.02, 0.2, 0.2});
        // The outer rectangle depends on the measured size of the label, so it is compared less
        // strictly than the inset.
        expectNear("get(a, 'OuterPosition') - outer", {0, 0, 0, 0}, 1e-3);
    }
}

TEST_F(AxesPositionTest, HaveOneUnitWhateverListenersDo) {
    // The first reaction breaks off the change of units with an error, the second starts another
    // change in the middle of it.
    for (const char* reaction : {"error('no')", "set(a, 'Units', 'inches')"}) {
        bool reacted = false;
        FunctionListener reacts([&](QBEvent&) {
            // Reacts only once. Otherwise the second reaction, which sets the position again by
            // changing units, would call itself.
            if (!std::exchange(reacted, true)) inRunText(reaction, "listener");
        });
        QBInterface* interface = axes()->qbi;
        interface->addListener(interface->getProperty("Position"), QBPropInfo::propertyPostSetEvent(), &reacts);
        // The script may fail here, depending on the reaction; only the state afterwards matters.
        it.errorOf("set(a, 'Units', 'pixels')");
        // Goes to normalized units and back from whichever unit is left. If one rectangle were
        // still in another unit, the outer one would come back changed.
        it.run("was = get(a, 'Units'); o = get(a, 'OuterPosition'); set(a, 'Units', 'normalized', 'Units', was);");
        EXPECT_EQ(it.value("get(a, 'OuterPosition')"), it.value("o")) << reaction;
        // The next reaction needs a real change to pixels again.
        it.run("set(a, 'Units', 'normalized')");
    }
}

TEST_F(AxesPositionTest, KeepTheirPartOfTheFigure) {
    // Normalized axes keep their fractions and those in pixels their numbers, so the width of the
    // first grows to 0.775 * 800 = 620.
    it.run("p = axes('Units', 'pixels', 'Position', [20 30 100 50]); set(f, 'Position', [50 50 800 300])");
    expectNear("get(a, 'Position')", {0.13, 0.11, 0.775, 0.815});
    expectNear("get(p, 'Position')", {20, 30, 100, 50});
    const zkrect pixels = *get_axis_PixelPosition(axes());
    EXPECT_EQ(pixels.right - pixels.left, 620);

    // Also before the next picture: labels take half as much of a figure that is twice as large.
    it.run("drawnow; before = get(a, 'TightInset'); set(f, 'Position', [50 50 1600 600])");
    expectNear("2 * get(a, 'TightInset') - before", {0, 0, 0, 0}, 0.01);
}

TEST_F(AxesPositionTest, AreHitWhereTheirHandlesAre) {
    it.run("set(a, 'Position', [0.25 0.25 0.5 0.5]); drawnow; set(a, 'Units', 'pixels');");
    // Replaces the bounds with a small rectangle, 110 to 140 across and 60 to 90 down, inside axes
    // that reach from 100 to 300 and from 50 to 150. The temporary lives until the end of the
    // call.
    sgo_bounds(axes(), &static_cast<const zkrect&>(zkrect{60, 110, 90, 140}));
    // The first two are single points, as their sides coincide, and the third is a rectangle that
    // overlaps a corner of the bounds.
    const zkrect inBounds = {70, 120, 70, 120}, beside = {100, 250, 100, 250}, across = {0, 0, 65, 115};
    EXPECT_TRUE(axes_ObjectInRect(axes(), &inBounds));
    EXPECT_TRUE(axes_ObjectInRect(axes(), &across));
    EXPECT_FALSE(axes_ObjectInRect(axes(), &beside));
    // When selected, the axes are hit in their whole rectangle and not only in the bounds.
    axes()->selected = true;
    EXPECT_TRUE(axes_ObjectInRect(axes(), &beside));
}

// CurrentPoint
TEST_F(AxesPositionTest, KnowWhatThePointerPointsAt) {
    // The pointer is in the middle of the window. The result has a row for the front and one for
    // the back, read by columns: x is 5 twice, y is 0 twice, and z goes from 4 to 3, seen from
    // above.
    it.run(
        "set(a, 'Position', [0.25 0.25 0.5 0.5], 'XLim', [0 10], 'YLim', [-1 1], 'ZLim', [3 4]); set(f, "
        "'CurrentPoint', [201 101])");
    expectNear("get(a, 'CurrentPoint')", {5, 5, 0, 0, 4, 3}, 0.03);
    it.run("old = get(a, 'CurrentPoint'); set(f, 'CurrentPoint', [101 51]); get(a, 'CurrentPoint');");
    // A value fetched earlier must not change when the property is worked out again for a new
    // pointer.
    expectNear("old(1, 1)", {5}, 0.03);

    // The middle of a logarithmic axis is the geometric mean: 10 for 1 to 100, and -10 for the
    // negative limits below.
    it.run("set(a, 'XScale', 'log', 'XLim', [1 100]); set(f, 'CurrentPoint', [201 101])");
    expectNear("get(a, 'CurrentPoint')", {10, 10, 0, 0, 4, 3}, 0.2);
    it.run("set(a, 'XLim', [-100 -1])");
    expectNear("get(a, 'CurrentPoint')", {-10, -10, 0, 0, 4, 3}, 0.2);

    // The middle of the box is the middle of the picture, and the line of sight goes through two of its sides.
    for (const char* projection : {"orthographic", "perspective"}) {
        it.run("set(a, 'XScale', 'linear', 'XLim', [0 10], 'View', [-37.5 30], 'Projection', '" +
               std::string(projection) + "'); p = get(a, 'CurrentPoint'); c = (p(1, :) + p(2, :)) / 2;");
        // The line enters and leaves the box at equal distances from its centre, so the mean of
        // both points is the centre, 5, 0 and 3.5.
        expectNear("c", {5, 0, 3.5}, 0.5);
        EXPECT_EQ(it.value("p(1, 3) > p(2, 3)"), "true") << "the front is above, " << projection;
        EXPECT_EQ(it.value("[min(p(:, 1)) >= 0 max(p(:, 1)) <= 10 min(p(:, 3)) >= 3 max(p(:, 3)) <= 4]"),
                  "[true true true true]")
            << projection;
    }

    // Beside the box, on the planes through the camera and its target
    it.run(
        "set(a, 'View', [0 90], 'Projection', 'orthographic'); set(f, 'CurrentPoint', [1 101]); p = get(a, "
        "'CurrentPoint'); t = get(a, 'CameraTarget'); c = get(a, 'CameraPosition');");
    EXPECT_LT(it.number("p(1, 1)"), 0);
    expectNear("[p(1, 3) p(2, 3)] - [c(3) t(3)]", {0, 0}, 1e-6);
}
