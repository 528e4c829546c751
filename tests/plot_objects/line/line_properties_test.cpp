// Lines as objects: their properties, what they refuse, and when they can be drawn.
#include "include/line_stream.h"
#include "object_model/redraw.h"
#include "plot_objects/common/plot_class.h"
#include "plot_objects/line/line_object.h"
#include "tests/plot_objects/plot_test.h"

// Each test starts with one line, h, made with nothing but its parent, the axes a that PlotTest
// provides. A second line, where one is needed, is called g.
struct Lines : PlotTest {
    Lines() { it.run("h = line('Parent', a);"); }
};

TEST_F(Lines, HaveTheirFactoryValues) {
    // Values are compared as text the way the script side prints them, so strings keep their inner
    // quotes.
    const struct {
        const char *property, *value;
    } rows[] = {
        {"XData", "[0 1]"},
        {"YData", "[0 1]"},
        {"Color", "[1 1 1]"},
        {"LineStyle", "'-'"},
        {"LineWidth", "0.5"},
        {"Marker", "'none'"},
        {"MarkerSize", "6"},
        {"MarkerEdgeColor", "'auto'"},
        {"MarkerFaceColor", "'none'"},
        {"EraseMode", "'normal'"},
        {"LineSmoothing", "'off'"},
        {"Type", "'line'"},
        {"DisplayName", "''"},
    };
    for (const auto& row : rows)
        EXPECT_EQ(it.value("get(h, '" + std::string(row.property) + "')"), row.value) << row.property;
    EXPECT_EQ(it.value("size(get(h, 'ZData'))"), "[1 0]");

    // The limits go in pairs of minimum and maximum for x, y and z: 0 to 1, 0 to 1 and, without
    // ZData, 0 to 0. NaN does not equal itself, so the loop stops after six values and the seventh
    // is tested with isnan.
    const double square[10] = {0, 1, 0, 1, 0, 0, NAN, NAN, NAN, NAN};
    for (int i = 0; i < 6; ++i) EXPECT_EQ(object("h")->dataLimits.values[i], square[i]) << i;
    EXPECT_TRUE(std::isnan(object("h")->dataLimits.values[6]));
    EXPECT_TRUE(object("h")->hasZeroZ);
    EXPECT_EQ(object("h")->primitiveCount, 2);
}

TEST_F(Lines, AreListedWithTheirOwnRows) {
    const std::string shown = it.printed("get(h)"), possible = it.printed("set(h)");
    for (const char* name : {"DisplayName", "Annotation", "Color", "LineStyle", "LineWidth", "Marker", "MarkerSize",
                             "MarkerEdgeColor", "MarkerFaceColor", "XData", "YData", "ZData", "Parent"}) {
        EXPECT_NE(shown.find(name), std::string::npos) << name;
        // Annotation can be read but not set, so it must be absent here while the other names must
        // be present.
        EXPECT_EQ(possible.find(name) != std::string::npos, std::string(name) != "Annotation") << name;
    }
    EXPECT_EQ(it.value("get(get(get(h, 'Annotation'), 'LegendInformation'), 'IconDisplayStyle')"), "'on'");
}

TEST_F(Lines, RefuseBadValuesAndKeepTheOldOnes) {
    const struct {
        const char *property, *value, *text;
    } cases[] = {
        {"XData", "[1 2; 3 4]", "Value must be a column or row vector"},
        {"YData", "'abc'", "Value must be numeric"},
        {"LineWidth", "0", "Value must be finite and greater than zero"},
        {"LineWidth", "-1", "Value must be finite and greater than zero"},
        {"MarkerSize", "Inf", "Value must be finite and greater than zero"},
        {"MarkerSize", "NaN", "Value must be finite and greater than zero"},
        {"DisplayName", "7", "Value must be a string"},
        {"LineStyle", "'zigzag'", "Bad value for"},
        {"Color", "'auto'", "Bad value for"},
        {"MarkerFaceColor", "'flat'", "Bad value for"},
    };
    for (const auto& c : cases) {
        const std::string set = "set(h, '" + std::string(c.property) + "', " + c.value + ")",
                          get = "get(h, '" + std::string(c.property) + "')";
        // Read before the failing call, so that a value stored in spite of the refusal shows up
        // below.
        const std::string old = it.value(get);
        // What follows << is evaluated only if the expectation fails, so in a passing run the bad
        // value is tried once.
        EXPECT_NE(it.errorOf(set).text.find(c.text), std::string::npos) << set << ": " << it.errorOf(set).text;
        EXPECT_EQ(it.value(get), old) << set;
    }
    it.run("set(h, 'XData', [])");
    EXPECT_EQ(it.value("size(get(h, 'XData'))"), "[1 0]");
}

TEST_F(Lines, TakeAMarkerAsALineStyleAndWarnOnce) {
    // Both ways in are used, a set on an existing line and the arguments of a new one, and
    // together they may leave just one warning.
    it.run("set(h, 'LineStyle', 'o'); g = line('LineStyle', 'x', 'Parent', a);");
    EXPECT_EQ(it.value("get(h, 'Marker')"), "'o'");
    EXPECT_EQ(it.value("get(h, 'LineStyle')"), "'none'");
    EXPECT_EQ(it.value("get(g, 'Marker')"), "'x'");
    const std::vector<HostError> warnings = it.takeWarnings();
    ASSERT_EQ(warnings.size(), 1u);
    EXPECT_EQ(warnings[0].identifier, "ZEVRA:qv:set_chk:MadeMarkerAndLineStyleSeparateProperties");
}

TEST_F(Lines, FollowTheirDataWithTheirLimits) {
    // Lengths of 5, 2 and 2 do not keep the limits from being worked out. NaN and Inf are passed
    // over, so x runs from -2 to 3.
    it.run("set(h, 'XData', [3 NaN -2 0.5 Inf], 'YData', [NaN NaN], 'ZData', [0 1])");
    const DataLimits &limits = object("h")->dataLimits, &nearZero = object("h")->logDataLimits;
    EXPECT_EQ(limits.values[0], -2);
    EXPECT_EQ(limits.values[1], 3);
    // Here the values nearest to zero count: -2 is the largest negative one and 0.5 the smallest
    // positive one.
    EXPECT_EQ(nearZero.values[0], -2);
    EXPECT_EQ(nearZero.values[1], 0.5);
    EXPECT_GT(limits.values[2], limits.values[3]) << "no finite value";
    EXPECT_FALSE(object("h")->hasZeroZ);
    for (const char* flat : {"[0 0 0]", "[NaN NaN]", "[]"}) {
        // [0 1] clears the flag first; otherwise the flag left by the previous round would let the
        // next flat value pass untested.
        it.run("set(h, 'ZData', [0 1]); set(h, 'ZData', " + std::string(flat) + ")");
        EXPECT_TRUE(object("h")->hasZeroZ) << flat;
    }
}

TEST_F(Lines, WithDataOfDifferentLengthsAreNotDrawn) {
    // Three x values against two y values are accepted when they are set and count when the line
    // is to be drawn. With 0 as its second argument the check is silent, with 1 it warns.
    it.run("set(h, 'XData', [1 2 3])");
    it.takeWarnings();
    EXPECT_FALSE(GO_OkToRender(object("h"), 0));
    EXPECT_TRUE(it.takeWarnings().empty());
    EXPECT_FALSE(GO_OkToRender(object("h"), 1));
    EXPECT_EQ(it.takeWarnings(),
              (std::vector<HostError>{{"ZEVRA:qv:line:XDataAndYDataLengthsMustBeEqual",
                                       "line XData length (3) and YData length (2) must be equal"}}));
    // The warnings of the first drawing are dropped; the new colour then forces one more drawing,
    // whose warnings can be counted.
    it.run("drawnow");
    it.takeWarnings();
    it.run("set(h, 'Color', 'r'); drawnow");
    EXPECT_EQ(it.takeWarnings().size(), 1u) << "each drawing warns once";
    it.run("set(h, 'XData', [1 2], 'ZData', [1 2 3])");
    it.takeWarnings();
    GO_OkToRender(object("h"), 1);
    EXPECT_EQ(
        it.takeWarnings(),
        (std::vector<HostError>{{"ZEVRA:qv:line:XDataYDataAndZDataLengthsMustBeEqual",
                                 "line XData length (2), YData length (2),\nand ZData length (3) must be equal"}}));
    const zkrect everywhere = {0, 0, 100, 200};
    EXPECT_FALSE(GO_ObjectInRect(object("h"), &everywhere));
    // An invisible line is turned down without a warning, though its lengths still disagree.
    it.run("set(h, 'Visible', 'off')");
    it.takeWarnings();
    EXPECT_FALSE(GO_OkToRender(object("h"), 1));
    EXPECT_TRUE(it.takeWarnings().empty());
}

TEST_F(Lines, FitTheirAxesAndLeaveIt) {
    // g rises to 40 while x goes to 4, so at the right limit, x = 2, it has reached 20. Once it is
    // deleted, h alone is left, with y from 0 to 1.
    it.run(
        "set(a, 'XLim', [0 2], 'YLimMode', 'auto'); g = line('Parent', a, 'XData', [0 4], 'YData', [0 40]); drawnow");
    EXPECT_EQ(it.value("get(a, 'YLim')"), "[0 20]") << "what the x limits show of it";
    it.run("delete(g); drawnow");
    EXPECT_EQ(it.value("get(a, 'YLim')"), "[0 1]");
}

TEST(HighlightedPoints, AreSpreadOverTheLineAndEndWithTheLastOne) {
    using Points = std::vector<int>;
    // Five points are fewer than 15, so each is highlighted. For more, the step is count / 15, cut
    // to whole places, and the last point is added: 30 gives a step of 2 and 16 places. For 100
    // the tenth place is 59 where whole-number arithmetic would give 60, so a change in how the
    // step is computed shows here.
    const struct {
        int count;
        Points points;
    } cases[] = {
        {0, {}},
        {1, {0}},
        {5, {0, 1, 2, 3, 4}},
        {30, {0, 2, 4, 6, 8, 10, 12, 14, 16, 18, 20, 22, 24, 26, 28, 29}},
        {100, {0, 6, 13, 20, 26, 33, 40, 46, 53, 59, 66, 73, 80, 86, 93, 99}},
    };
    for (const auto& c : cases) EXPECT_EQ(qv::plot::highlightedPlaces(c.count, 15), c.points) << c.count;
}

struct Lights : PlotTest {};

TEST_F(Lights, ComeFromTheirCommand) {
    it.run("h = light;");
    EXPECT_EQ(it.value("get(h, 'Position')"), "[1 0 1]");
    EXPECT_EQ(it.value("get(h, 'Color')"), "[1 1 1]");
    EXPECT_EQ(it.value("get(h, 'Style')"), "'infinite'");
    EXPECT_EQ(it.number("get(h, 'Parent')"), it.number("a"));
    // With its figure deleted, the command has no axes to use. f is set to the new figure so that
    // findobj searches that one.
    it.run("delete(f); light; f = get(0, 'CurrentFigure');");
    EXPECT_EQ(it.value("get(get(findobj(f, 'Type', 'light'), 'Parent') , 'Type')"), "'axes'")
        << "makes a figure and an axes";
}

TEST_F(Lights, RefuseWhatIsNoPlace) {
    it.run("h = light('Parent', a);");
    const struct {
        const char *call, *text;
    } cases[] = {
        {"set(h, 'Position', [1 2])", "Value must be a 3 element numeric vector"},
        {"set(h, 'Position', [1 2; 3 4])", "Value must be a 3 element numeric vector"},
        {"set(h, 'Position', [1 Inf 0])", "Values must be finite"},
        {"light('Style', 'bright')", "Bad value for"},
    };
    for (const auto& c : cases)
        EXPECT_NE(it.errorOf(c.call).text.find(c.text), std::string::npos) << c.call << ": " << it.errorOf(c.call).text;
    EXPECT_NE(it.errorOf("light(3)"), HostError{});
    EXPECT_NE(it.errorOf("[p, q] = light"), HostError{});
    // One light was made at the top; light('Style', 'bright') must not leave a second one behind.
    EXPECT_EQ(it.value("size(findobj(f, 'Type', 'light'))"), "[1 1]") << "failed ones are gone";
}

TEST_F(Lights, RedrawTheirAxesWhenTheyChange) {
    it.run("h = light('Parent', a);");
    for (const char* change : {"'Position', [0 0 1]", "'Color', [1 0 0]", "'Style', 'local'"}) {
        // Drawing clears the request, so each of the changes has to raise it anew.
        it.run("drawnow");
        EXPECT_FALSE(object("a")->redrawRequested);
        it.run("set(h, " + std::string(change) + ")");
        EXPECT_TRUE(object("a")->redrawRequested) << change;
    }
}

TEST_F(Lights, AreNeverHitAndWidenNoLimits) {
    // At x = 1000 the light is far outside the plot, where counted data would stretch the limits.
    it.run("h = light('Position', [1000 0 0]);");
    const zkrect everywhere = {0, 0, 100, 200};
    EXPECT_FALSE(GO_ObjectInRect(object("h"), &everywhere));
    EXPECT_TRUE(std::isnan(object("h")->dataLimits.values[0]));
}
