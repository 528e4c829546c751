// Places of figures on the screen and on paper, in all units.
#include "figure/properties/position.h"
#include "include/property_access.h"
#include "tests/support/test_host.h"

namespace {

// Each test gets a fresh 640 by 480 figure f in pixel units, works on it with script text run in
// the shared host, and compares what the script reads back. A few tests also ask the figure object
// directly, through the pointer behind the script's handle. The destructor deletes all children of
// the root, so figures that a test opens itself go too.
struct FigurePositionTest : testing::Test {
    FigurePositionTest() { it.run("f = figure('Position', [101 201 640 480]);"); }
    ~FigurePositionTest() override { it.run("delete(get(0, 'Children'))"); }
    GObject_tag* figure() { return static_cast<GObject_tag*>(handle2pointer(it.number("f"))); }
    // Both arguments are script text and are evaluated there, so they must have the same shape.
    // The largest absolute difference of any element decides.
    void expectNear(const std::string& expression, const std::string& expected) {
        EXPECT_LT(it.number("max(abs(" + expression + " - " + expected + "))"), 1e-9)
            << expression << " is " << it.value(expression);
    }
    TestHost& it = host();
};

}  // namespace

TEST_F(FigurePositionTest, AreWholePixels) {
    // Rounding goes to the nearest pixel, so 20.6 becomes 21 and 50.2 becomes 50. The variable p
    // is read again because the rounding must not reach the caller's own array.
    it.run("p = [10.4 20.6 100.7 50.2]; set(f, 'Position', p)");
    EXPECT_EQ(it.value("get(f, 'Position')"), "[10 21 101 50]");
    EXPECT_EQ(it.value("p"), "[10.4 20.6 100.7 50.2]");
    // Units come first in the call, so the four fractions are taken as normalized and are not
    // rounded.
    it.run("set(f, 'Units', 'normalized', 'Position', [0.1 0.2 0.3 0.4])");
    EXPECT_EQ(it.value("get(f, 'Position')"), "[0.1 0.2 0.3 0.4]");
    // The width of 0 alone is enough to be refused; the height of 1 is valid.
    EXPECT_EQ(it.errorOf("set(f, 'Position', [0 0 0 1])").text, "Width and height must be > 0");
}

TEST_F(FigurePositionTest, TellTheSizeThatTheWindowGot) {
    // The limit of 32767, the largest signed 16-bit number, has to hold on all three ways in: at
    // creation, on a later change, and through OuterPosition. The first and third script put a new
    // figure in f.
    for (const char* script : {"f = figure('Position', [1 1 40000 10]);", "set(f, 'Position', [1 1 50000 10])",
                               "f = figure('OuterPosition', [1 1 40000 10]);"}) {
        it.run(script);
        EXPECT_EQ(it.value("[get(f, 'Position'); get(f, 'OuterPosition')]"), "[1 1 32767 10; 1 1 32767 10]") << script;
        EXPECT_EQ(it.pixels("f").width, 32767) << script;
    }
}

TEST_F(FigurePositionTest, RememberWhichRectangleWasMeant) {
    EXPECT_EQ(it.value("get(f, 'ActivePositionProperty')"), "'position'");
    it.run("set(f, 'OuterPosition', [50 50 300 200])");
    EXPECT_EQ(it.value("get(f, 'ActivePositionProperty')"), "'outerposition'");
    // A change of units recalculates both rectangles, but it must not count as setting one of
    // them.
    it.run("set(f, 'Units', 'inches')");
    EXPECT_EQ(it.value("get(f, 'ActivePositionProperty')"), "'outerposition'");
    EXPECT_EQ(it.value("get(figure('OuterPosition', [50 50 300 200]), 'Position')"), "[50 50 300 200]");
}

TEST_F(FigurePositionTest, AreRightBeforeEventsAreHandled) {
    // The first extent is measured after drawnow; the new size is set without one, so the checks
    // below see the state before any event for it is handled.
    it.run(
        "a = axes('Position', [0 0 1 1]); t = text(0.5, 0.5, 'text'); drawnow; e = get(t, 'Extent');"
        "set(f, 'OuterPosition', [50 50 1280 960])");
    EXPECT_EQ(it.value("get(f, 'Position')"), "[50 50 1280 960]");
    it.run("half = get(t, 'Extent');");
    // The axes fill the figure, so twice the width in pixels makes the text about half as wide in
    // data units. The factor 0.6 leaves room for rounding.
    EXPECT_LT(it.number("half(3)"), it.number("0.6 * e(3)"));
    // The point [1200 900] lies outside the old 640 by 480 area, so the axes are hit there only if
    // their layout already uses the new size.
    EXPECT_EQ(it.value("hittest(f, [1200 900]) == a"), "true");
    it.run("set(f, 'Position', [60 50 300 200])");
    EXPECT_EQ(it.value("get(f, 'OuterPosition')"), "[60 50 300 200]");
}

TEST_F(FigurePositionTest, FollowTheUnits) {
    it.run("s = get(0, 'ScreenSize'); ppi = get(0, 'ScreenPixelsPerInch'); w = s(3); h = s(4);");
    const struct {
        const char *units, *position;
    } cases[] = {
        {"inches", "[100 200 640 480] / ppi"},
        {"centimeters", "[100 200 640 480] / ppi * 2.53807"},
        {"points", "[100 200 640 480] / ppi * 72"},
        {"normalized", "[100 / w 200 / h 640 / w 480 / h]"},
        {"pixels", "[101 201 640 480]"},
    };
    // The same figure passes through all units in turn, so each conversion starts from the result
    // of the one before, and the last row must arrive at the starting pixels. Pixels count from 1
    // and the other units from 0, which is why 101 pixels become 100 / ppi inches.
    for (const auto& c : cases) {
        it.run("set(f, 'Units', '" + std::string(c.units) + "')");
        expectNear("get(f, 'Position')", c.position);
    }
    // The internal rectangle counts from 0, so its left edge is 100 where the property says 101.
    EXPECT_EQ(gf_PixelPosition(figure())->left, 100);
}

TEST_F(FigurePositionTest, TellListenersTheNewUnits) {
    it.watch("f");
    // Drops what was recorded so far, so that the list below holds just the change of units.
    it.takeEvents();
    it.run("set(f, 'Units', 'normalized')");
    std::string sets;
    // The filter "Po" matches Position, OuterPosition and CurrentPoint alike, and the joined text
    // checks their order as well.
    for (const std::string& event : it.takeEvents())
        if (event.find("Po") != std::string::npos) sets += event + ", ";
    EXPECT_EQ(sets, "set Position, set OuterPosition, set CurrentPoint, ");
    // Setting the units that are already in force must not announce a new position.
    it.run("set(f, 'Units', 'normalized')");
    for (const std::string& event : it.takeEvents()) EXPECT_EQ(event.find("Position"), std::string::npos) << event;
}

TEST_F(FigurePositionTest, PointsCountFromTheLowerLeftCornerOfTheFigure) {
    // Pixel events count from 0 at the top left, while the property counts from 1 at the bottom
    // left: v = 0 gives 480 - 0 = 480, and v = 479 gives 1.
    figureSetCurrentPointFromPixel(figure(), {.v = 0, .h = 0});
    EXPECT_EQ(it.value("get(f, 'CurrentPoint')"), "[1 480]");
    figureSetCurrentPointFromPixel(figure(), {.v = 479, .h = 320});
    EXPECT_EQ(it.value("get(f, 'CurrentPoint')"), "[321 1]");
    // The stored point is converted with the units: (321 - 1) / 640 = 0.5 and (1 - 1) / 480 = 0.
    it.run("set(f, 'Units', 'normalized')");
    EXPECT_EQ(it.value("get(f, 'CurrentPoint')"), "[0.5 0]");
}

TEST_F(FigurePositionTest, PaperTurnsWithItsOrientation) {
    const struct {
        const char *orientation, *size;
    } cases[] = {{"landscape", "[11 8.5]"}, {"rotated", "[11 8.5]"}, {"portrait", "[8.5 11]"}};
    // Landscape and rotated follow each other on purpose of the check: both are wide, so going
    // from one to the other must not swap the sides again.
    for (const auto& c : cases) {
        it.run("set(f, 'PaperOrientation', '" + std::string(c.orientation) + "')");
        EXPECT_EQ(it.value("get(f, 'PaperSize')"), c.size) << c.orientation;
    }
}

TEST_F(FigurePositionTest, PaperSizesHaveNames) {
    const struct {
        const char *settings, *type, *size;
    } cases[] = {
        {"'PaperType', 'tabloid'", "'tabloid'", "[11 17]"},
        {"'PaperSize', [8.5 14]", "'uslegal'", "[8.5 14]"},
        {"'PaperSize', [3 4]", "'<custom>'", "[3 4]"},
        {"'PaperOrientation', 'landscape'", "'<custom>'", "[4 3]"},
        {"'PaperSize', [14 8.5]", "'uslegal'", "[14 8.5]"},
        {"'PaperType', '<custom>'", "'<custom>'", "[14 8.5]"},
        {"'PaperOrientation', 'portrait', 'PaperUnits', 'centimeters', 'PaperSize', [21 29.7]", "'A4'",
         "[210 297] / 25.4 * 2.53807"},
        {"'PaperUnits', 'points'", "'A4'", "[210 297] / 25.4 * 72"},
        {"'PaperUnits', 'normalized'", "'A4'", "[1 1]"},
    };
    // The rows build on one another, so their order matters. Landscape turns the custom [3 4] into
    // [4 3], and under that orientation [14 8.5] is recognised as uslegal lying on its side.
    // Choosing '<custom>' then changes the name and keeps the size.
    for (const auto& c : cases) {
        it.run("set(f, " + std::string(c.settings) + ")");
        EXPECT_EQ(it.value("get(f, 'PaperType')"), c.type) << c.settings;
        // A size close to a named one takes that name's exact measures: 21 cm is given for A4, but
        // 210 / 25.4 * 2.53807, about 20.984, is read back.
        expectNear("get(f, 'PaperSize')", c.size);
    }
}

TEST_F(FigurePositionTest, PlaceOnPaperFollowsItsUnits) {
    const struct {
        const char *units, *position;
    } cases[] = {
        {"centimeters", "[0.25 2.5 8 6] * 2.53807"},
        {"normalized", "[0.25 / 8.5 2.5 / 11 8 / 8.5 6 / 11]"},
        {"points", "[18 180 576 432]"},
        {"inches", "[0.25 2.5 8 6]"},
    };
    for (const auto& c : cases) {
        it.run("set(f, 'PaperUnits', '" + std::string(c.units) + "')");
        expectNear("get(f, 'PaperPosition')", c.position);
        // The bounding box is a fraction of the paper whatever the units are, so it must stay the
        // same in each round.
        const double* box = gf_boundingbox(figure());
        EXPECT_NEAR(box[0], 0.25 / 8.5, 1e-9) << c.units;
        EXPECT_NEAR(box[3], 6 / 11.0, 1e-9) << c.units;
        // A copy has to take over the place together with the units it is expressed in.
        it.run("copy = copyobj(f, 0);");
        expectNear("get(copy, 'PaperPosition')", c.position);
        it.run("delete(copy)");
    }
    // The figure is back in inches here, so these calls must convert by themselves: 2.5 * 72 = 180
    // and 11 * 72 = 792.
    double position[4], size[2];
    figurePaperPos(figure(), UNITS_POINTS, position);
    figurePaperSize(figure(), UNITS_POINTS, size);
    EXPECT_NEAR(position[1], 180, 1e-9);
    EXPECT_NEAR(size[1], 792, 1e-9);
    // Units given at creation convert the default place; its numbers are not reinterpreted as
    // fractions.
    it.run("g = figure('PaperUnits', 'normalized');");
    expectNear("get(g, 'PaperPosition')", "[0.25 / 8.5 2.5 / 11 8 / 8.5 6 / 11]");
}

TEST_F(FigurePositionTest, AutomaticPlaceOnPaperIsTheMiddle) {
    it.run(
        "ppi = get(0, 'ScreenPixelsPerInch'); set(f, 'PaperPositionMode', 'auto'); p = get(f, "
        "'PaperPosition'); s = get(f, 'PaperSize');");
    expectNear("p(3:4)", "[640 480] / ppi");
    // In the middle, twice the margin plus the size equals the paper size. The margin is doubled,
    // so 3 / ppi allows it to be up to one and a half pixels off.
    EXPECT_LT(it.number("max(abs(2 * p(1:2) + p(3:4) - s))"), 3 / it.number("ppi"));
    // Setting a place by hand also ends the automatic mode.
    it.run("set(f, 'PaperPosition', [1 1 2 2])");
    EXPECT_EQ(it.value("{get(f, 'PaperPositionMode') get(f, 'PaperPosition')}"), "{'manual' [1 1 2 2]}");
}
