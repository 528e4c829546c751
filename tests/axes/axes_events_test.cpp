// Changes of an axes: who is notified of them, and what the next picture shows.
#include <algorithm>

#include "axes/axes_events.h"
#include "axes/axis_render_data.h"
#include "include/internal/figure_services.h"
#include "object_model/object_ref.h"
#include "tests/support/test_host.h"

namespace {

struct AxesEventsTest : testing::Test {
    AxesEventsTest() {
        // In a figure of 200 by 150 pixels, the axes is 100 wide and 90 high and starts 50 from
        // the left. The pixel tests below rely on these numbers.
        it.run("f = figure('Position', [50 50 200 150], 'Color', 'k'); a = axes('Position', [0.25 0.2 0.5 0.6]);");
        it.watch("a");
    }
    ~AxesEventsTest() override { it.run("delete(get(0, 'Children'))"); }

    GObject_tag* axes() { return static_cast<GObject_tag*>(handle2pointer(it.number("a"))); }
    // Counts the AxisInvalidEvents that a change of a valid axes sends.
    long invalidatedBy(const std::string& script) {
        // An axes that is already invalid does not announce it again, so it is made valid first.
        // The events of that are dropped before the script runs.
        it.run("get(a, 'XTick');");
        it.takeEvents();
        it.run(script);
        const std::vector<std::string> events = it.takeEvents();
        return std::count(events.begin(), events.end(), "AxisInvalidEvent");
    }
    TestHost& it = host();
};

}  // namespace

// The cases run in order on the same axes and build on each other: the second [0 2] sends nothing
// because the first has set it. Reading XTick between two changes makes the axes valid again,
// hence two events instead of one.
TEST_F(AxesEventsTest, TellOnceThatTheyHaveToBeComputed) {
    const struct {
        const char* script;
        long times;
    } cases[] = {
        {"set(a, 'FontSize', 12); set(a, 'FontSize', 14)", 1},
        {"set(a, 'FontSize', 12); get(a, 'XTick'); set(a, 'FontSize', 14)", 2},
        {"set(a, 'XLim', [0 2])", 1},
        {"set(a, 'XLim', [0 2])", 0},  // what they are already
        {"set(a, 'XLimMode', 'auto')", 1},
        {"set(a, 'XLimMode', 'manual')", 0},
        {"set(a, 'ZMinorTick', 'on')", 1},
        {"set(a, 'XAxisLocation', 'top')", 1},
        {"set(a, 'View', [30 30])", 1},
        {"set(a, 'XAxisLocation', 'bottom')", 0},  // not in a 3-D view
        {"set(a, 'Box', 'on', 'XColor', 'r', 'GridLineStyle', '-')", 0},
    };
    for (const auto& c : cases) EXPECT_EQ(invalidatedBy(c.script), c.times) << c.script;
}

TEST_F(AxesEventsTest, AreInvalidatedByTheirMethod) {
    // Puts the interface object of the axes into the variable h, so that the script can call a
    // method on it.
    inSetVariable("h", QBInterfaceType::getType()->getZevraConversion()->valueToArray(axes()->qbi));
    EXPECT_EQ(invalidatedBy("invalidateaxis(h)"), 1);
}

TEST_F(AxesEventsTest, ShowMinorStepsOnLogScales) {
    const auto minorAfter = [&](const char* script) {
        it.run(script);
        return it.value("get(a, {'XMinorGrid' 'XMinorTick' 'YMinorTick'})");
    };
    EXPECT_EQ(minorAfter("set(a, 'XGrid', 'on')"), "{'off' 'off' 'off'}");
    // The log scale turns on the minor ticks of X alone, and its minor grid because XGrid is
    // already on. Without XGrid only the minor ticks remain, and back on a linear scale both are
    // off.
    EXPECT_EQ(minorAfter("set(a, 'XScale', 'log')"), "{'on' 'on' 'off'}");
    EXPECT_EQ(minorAfter("set(a, 'XGrid', 'off')"), "{'off' 'on' 'off'}");
    EXPECT_EQ(minorAfter("set(a, 'XGrid', 'on', 'XScale', 'linear')"), "{'off' 'off' 'off'}");
}

// The axis lines lie where the axes has moved, and nothing is left of the old ones.
TEST_F(AxesEventsTest, ShowEachChangeInTheNextPicture) {
    constexpr uint32_t white = 0xffffff;
    it.run("set(a, 'XTick', [], 'YTick', [])");
    // The strip is one pixel wide and ten high, so a count of 10 means an unbroken line and 0
    // means none.
    const auto leftLineAt = [&](int x, int y) { return it.pixels("f").part(x, y, 1, 10).count(white); };
    EXPECT_EQ(leftLineAt(50, 60), 10);
    // The left edge moves from 0.25 * 200 = 50 to 0.5 * 200 = 100.
    it.run("set(a, 'Position', [0.5 0.2 0.25 0.6])");
    EXPECT_EQ(leftLineAt(50, 60), 0);
    EXPECT_EQ(leftLineAt(100, 60), 10);
    it.run("set(a, 'YColor', 'r')");
    EXPECT_EQ(leftLineAt(100, 60), 0);
    EXPECT_EQ(it.pixels("f").part(100, 60, 1, 10).count(0xff0000), 10);
    it.run("set(a, 'Visible', 'off')");
    // The figure is black, so an invisible axes must leave all 30000 pixels at 0.
    EXPECT_EQ(it.pixels("f").count(0), 200 * 150);
}

TEST_F(AxesEventsTest, AreQuietOnceTheyAreDrawn) {
    // Changing the Mode leaves something to compute, so this drawnow has real work to do before
    // the checks.
    it.run("set(a, 'XLimMode', 'auto'); drawnow");
    EXPECT_FALSE(wm_IsExposePending(gf_window(get_parent_figure(axes())))) << "drawing asks for another drawing";
    EXPECT_TRUE(GetARDValid(get_axis_render_data(axes())));
    // A second drawnow must not make the axes invalid again, or drawing would never come to rest.
    EXPECT_EQ(invalidatedBy("drawnow"), 0);
}

TEST_F(AxesEventsTest, MoveToAnotherFigure) {
    it.run("g = figure('Position', [50 50 200 150], 'Color', 'k'); set(a, 'Parent', g)");
    // The old figure must be entirely black again, while some pixels of the new one are not.
    EXPECT_EQ(it.pixels("f").count(0), 200 * 150);
    EXPECT_LT(it.pixels("g").count(0), 200 * 150);
    // The axes now belongs to g, so it can still be changed after f is deleted.
    it.run("delete(f); set(a, 'XColor', 'r'); delete(g)");
}
