// newplot: where the next plot goes, and what has to make room for it.
#include "tests/support/test_host.h"

namespace {

// Calls newplot under different NextPlot settings and checks which objects survive, which
// properties are reset and where the new axes goes. The figure's name and the axes' position and
// direction differ from their defaults, so that a reset shows. Steps within a test build on what
// the earlier ones left.
struct NewplotTest : testing::Test {
    NewplotTest() {
        it.run(
            "f = figure('Visible', 'off', 'Name', 'mine'); a = axes('Position', [0.2 0.3 0.5 0.4], 'XDir', 'reverse'); "
            "l = line(1, 2);");
    }
    ~NewplotTest() override { it.run("delete(get(0, 'Children'))"); }
    TestHost& it = host();
};

}  // namespace

TEST_F(NewplotTest, HonoursNextPlot) {
    it.run("hidden = line(1, 2, 'HandleVisibility', 'off');");
    const struct {
        const char *settings, *expected;
    } cases[] = {
        // whether it returns the old axes, which lines are left, and whether the axes keeps its other properties
        {"set(a, 'NextPlot', 'add')", "{true true true 'reverse'}"},
        {"set(a, 'NextPlot', 'replacechildren')", "{true false true 'reverse'}"},
        {"set(a, 'NextPlot', 'replace')", "{true false true 'normal'}"},
    };
    for (const auto& c : cases) {
        // The order of the cases counts: the second one deletes l for good, and the third one
        // resets XDir. The line with the hidden handle outlives all three.
        it.run(c.settings);
        EXPECT_EQ(it.value("{newplot == a ishandle(l) ishandle(hidden) get(a, 'XDir')}"), c.expected) << c.settings;
        EXPECT_EQ(it.value("{get(a, 'Position')}"), "{[0.2 0.3 0.5 0.4]}") << c.settings;
    }
    // Replacing the figure deletes the old axes and clears the name, while 'new' below leaves both
    // figures standing.
    it.run("set(f, 'NextPlot', 'replace'); b = newplot;");
    EXPECT_EQ(it.value("{ishandle(a) get(f, 'Children') == b get(f, 'Name')}"), "{false true ''}");
    it.run("set(f, 'NextPlot', 'new'); c = newplot;");
    EXPECT_EQ(it.value("{ishandle(b) get(c, 'Parent') == f size(get(0, 'Children'))}"), "{true false [2 1]}");
}

TEST_F(NewplotTest, MayLoseItsAxesToACallback) {
    // Clearing the axes deletes the line, whose callback then deletes the axes that newplot was
    // about to return.
    it.run("set(l, 'DeleteFcn', 'delete(a)')");
    EXPECT_EQ(it.errorOf("plot(1:3)"), (HostError{"ZEVRA:Figure:Newplot", "newplot did not return axis handle"}));
}

TEST_F(NewplotTest, TakesTheAxesOfAnObject) {
    // The axes of l is cleared, but l itself is spared and the current figure stays the same.
    it.run("other = line('Parent', a); b = axes; g = figure; newplot(l);");
    EXPECT_EQ(it.value("{ishandle([l other]) get(0, 'CurrentFigure') == g get(g, 'Children')}"),
              "{[true false] true []}");
    EXPECT_EQ(it.errorOf("newplot(g)"), (HostError{"ZEVRA:newplot:BadHandle", "newplot needs an axes."}));
}
