// Values that an axes computes reach its listeners like those that users set, and the Modes stay as they are.
#include "axes/properties/automatic_values.h"

#include <algorithm>

#include "object_model/object_ref.h"
#include "tests/support/script_listener.h"
#include "tests/support/test_host.h"

namespace {

// Each test starts with its own figure and axes. Reading XTick completes a first update, so later
// events come from the test itself. Deleting the children of the root object at the end removes
// whatever figures the scripts left.
struct AutomaticValuesTest : testing::Test {
    AutomaticValuesTest() { it.run("f = figure; a = axes; get(a, 'XTick');"); }
    ~AutomaticValuesTest() override { it.run("delete(get(0, 'Children'))"); }

    // Looked up on each call, since scripts assign new axes to `a`.
    GObject_tag* axes() { return static_cast<GObject_tag*>(handle2pointer(it.number("a"))); }
    // Takes all events out of the log, also those of other properties, so a second call counts
    // only what happened in between.
    long eventsOf(const char* property) {
        const std::vector<std::string> events = it.takeEvents();
        return std::count(events.begin(), events.end(), "set " + std::string(property));
    }
    TestHost& it = host();
};

}  // namespace

TEST_F(AutomaticValuesTest, AreAnnouncedWhenTheyChange) {
    it.watch("a");
    it.takeEvents();
    // An empty axes already has the limits 0 to 1, so writing them again is no change.
    writeback_axis_lim(axes(), 0, 0, 1);
    EXPECT_EQ(eventsOf("XLim"), 0);
    writeback_axis_lim(axes(), 0, 0, 2);
    EXPECT_EQ(eventsOf("XLim"), 1);
    EXPECT_EQ(it.value("get(a, 'XLimMode')"), "'auto'");

    writeback_axis_CameraTarget(axes(), {0.5, 0.5, 0.5});
    it.takeEvents();
    // Only z differs, so the comparison has to cover all three coordinates.
    writeback_axis_CameraTarget(axes(), {0.5, 0.5, 7});
    EXPECT_EQ(eventsOf("CameraTarget"), 1);
    writeback_axis_ticklabels(axes(), 1, nullptr);
    writeback_axis_ticklabels(axes(), 1, nullptr);
    EXPECT_EQ(eventsOf("YTickLabel"), 2) << "labels are announced each time";
    // The first view gives z its labels; the second looks along z and must take them away again.
    it.run("set(a, 'View', [20 45]); drawnow; set(a, 'View', [0 90])");
    EXPECT_EQ(it.value("get(a, 'ZTickLabel')"), "{}") << "an axis seen from its end has none";
}

TEST_F(AutomaticValuesTest, FillTheirPlaceWhileNothingFixesTheShape) {
    // Each call builds on the settings that the calls before it left, so their order matters.
    const auto warpAfter = [&](const char* set) {
        it.run("set(a, " + std::string(set) + ")");
        return it.value("get(a, 'WarpToFill')");
    };
    it.watch("a");
    it.takeEvents();
    EXPECT_EQ(warpAfter("'DataAspectRatioMode', 'manual'"), "'off'");
    EXPECT_EQ(eventsOf("WarpToFill"), 1);
    EXPECT_EQ(warpAfter("'DataAspectRatioMode', 'auto'"), "'on'");
    EXPECT_EQ(warpAfter("'CameraViewAngle', 5"), "'off'");
    // The view angle no longer fixes the shape, but in manual mode WarpToFill keeps its last
    // value, off. Only the next line lets it be computed again.
    EXPECT_EQ(warpAfter("'WarpToFillMode', 'manual', 'CameraViewAngleMode', 'auto'"), "'off'");
    EXPECT_EQ(warpAfter("'WarpToFillMode', 'auto'"), "'on'");
}

// The record must stay alive until the pass has ended.
TEST_F(AutomaticValuesTest, EndWithTheAxes) {
    const struct {
        const char* property;
        const char* script;
        // Reading from an axes that is deleted meanwhile fails with this error, while a set ends
        // quietly.
        const char* error;
    } cases[] = {
        {"XTick", "get(a, 'XLim')", "Invalid axes handle"},
        {"TightInset", "get(a, 'XLim')", "Invalid axes handle"},
        {"WarpToFill", "set(a, 'DataAspectRatioMode', 'manual')", ""},
        {"PlotBoxAspectRatio", "set(a, 'AspectRatio', [2 3])", ""},
    };
    for (const auto& c : cases) {
        // The listener deletes the axes in each case, so the next one needs a new one.
        it.run("a = axes;");
        // Taken before the script runs, so that it can tell afterwards that the record is gone.
        const qv::ObjectRef ref(axes());
        const ScriptListener listener(axes(), c.property, "delete(a)");
        EXPECT_EQ(it.errorOf(c.script).text, c.error) << c.property;
        EXPECT_FALSE(ref.record()) << c.property;
    }
}

// Listeners are notified during an update pass, and may do anything that a script can.
TEST_F(AutomaticValuesTest, MayBeChangedByTheirListeners) {
    const struct {
        // In the second case the listener's own set notifies it again; the list then has one tick,
        // so the condition ends the recursion. In the last case the axes moves to `g` before `f`
        // is deleted, and so survives the loss of its figure during the update.
        const char *property, *script, *value, *expected;
    } cases[] = {
        {"YTick", "set(a, 'XTick', [])", "get(a, {'XTick' 'YTick'})", "{[] [0 2 4 6 8 10]}"},
        {"XTick", "if count(get(a, 'XTick')) > 1; set(a, 'XTick', 3); end", "get(a, 'XTickLabel')", "{'3'}"},
        {"XTickLabel", "set(a, 'XTick', 3, 'XScale', 'log')", "get(a, 'XTick')", "3"},
        {"XTick", "if ishandle(f); set(a, 'Parent', g); delete(f); end", "[get(a, 'XLim') get(a, 'Parent') == g]",
         "[0 10 1]"},
    };
    for (const auto& c : cases) {
        // The axes starts very small, so that enlarging it under the listener changes its ticks
        // and labels and triggers the events.
        it.run(
            "delete(get(0, 'Children')); f = figure('Position', [50 50 600 500]); g = figure;"
            "a = axes('Parent', f, 'Position', [0.1 0.1 0.1 0.1]); drawnow");
        const ScriptListener listener(axes(), c.property, c.script);
        it.run("set(a, 'Position', [0.1 0.1 0.8 0.4], 'XLim', [0 10], 'YLim', [0 10])");
        EXPECT_EQ(it.value(c.value), c.expected) << c.property << ": " << c.script;
        // Drawing while the listener still exists checks that what it left behind can be used.
        it.run("drawnow; delete(a)");
    }
}

// What a listener draws in the middle of an update appears after it, and whole.
TEST_F(AutomaticValuesTest, AreDrawnOnceTheyAreComplete) {
    it.run("set(f, 'Position', [50 50 200 150], 'Color', 'k'); set(a, 'Position', [0.1 0.1 0.2 0.2]); drawnow");
    const ScriptListener listener(axes(), "YTick", "drawnow");
    // Reading XTick starts the update in which the listener draws; the last drawnow shows the
    // rest.
    it.run("set(a, 'Position', [0.2 0.2 0.7 0.7]); get(a, 'XTick'); drawnow");
    const HostPicture picture = it.pixels("f");
    // Changing the colour and back redraws the figure, which gives a picture to compare with that
    // owes nothing to the interrupted update.
    it.run("set(f, 'Color', 'r'); drawnow; set(f, 'Color', 'k')");
    EXPECT_EQ(picture.pixels, it.pixels("f").pixels);
}

// Wide lines of the axes widen its bounds when it is drawn, which notifies listeners.
TEST_F(AutomaticValuesTest, ADrawingEndsWhenItsFigureGoes) {
    for (const char* renderer : {"painters", "zbuffer"})
        for (int when = 1; when < 5; ++when) {
            // `when` selects the notification at which the figure goes, so that the drawing is
            // interrupted at different points.
            it.run("f = figure('Renderer', '" + std::string(renderer) + "'); g = figure; n = 0;" +
                   "a = axes('Parent', f, 'LineWidth', 6); drawnow; when = " + std::to_string(when));
            const ScriptListener listener(axes(), "PixelBounds",
                                          "n = n + 1; if n == when, set(a, 'Parent', g), delete(f), end");
            it.run("set(a, 'XLim', [0 1234567]); drawnow");
            // There may be fewer notifications than `when`; then the axes must still be in `f`,
            // and both sides are 0.
            EXPECT_EQ(it.value("get(a, 'Parent') == g"), it.value("n >= when")) << renderer << ", " << when;
            it.run("delete(g); if ishandle(f), delete(f), end");
        }
}
