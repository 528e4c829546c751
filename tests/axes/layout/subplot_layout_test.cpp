// Axes in a grid line up, whatever their labels need.
#include "include/gateways.h"

#include "bridges/dictionary_bridge.h"
#include "figure/figure_events.h"
#include "tests/support/script_listener.h"
#include "tests/support/test_host.h"

namespace {

// Reports each event as handled, since the count is above 0 once it has been raised.
class CountingListener : public QBListener {
public:
    bool eventFired(QBEvent*) override { return ++count > 0; }
    int count = 0;
};

// Writes by hand the application data that the layout reads: the handles in the order of the grid,
// the mark that a layout is due, the list of listeners, and for each axes the cell it was given.
// The loose insets are small, so the labels decide the margins.
struct SubplotLayoutTest : testing::Test {
    // Two axes above each other, the upper one with wide tick labels
    SubplotLayoutTest() {
        it.run(
            "f = figure('Position', [50 50 400 400]); a = axes; b = axes('YLim', [0 100000], 'YTickLabel', "
            "'1000000000');"
            "setappdata(f, 'SubplotGrid', [a; b]); setappdata(f, 'SubplotDirty', true); setappdata(f, "
            "'SubplotListeners', []);"
            "setappdata(a, 'SubplotPosition', [0.1 0.6 0.8 0.3]); setappdata(b, 'SubplotPosition', [0.1 0.1 0.8 0.3]);"
            "set([a b], 'LooseInset', [0.01 0.01 0.01 0.01]);");
    }
    ~SubplotLayoutTest() override { it.run("delete(get(0, 'Children'))"); }

    // Calls the gateway directly, with the figure as the third argument. It does nothing unless
    // the figure is marked as due, so a test that changes something must call invalidate first.
    void layOut() {
        dqCallFrame frame;
        dqArray_tag *unused = dqMakeDouble(0), *arguments[] = {unused, unused, it.array("f")};
        qvSubplotLayout(0, nullptr, 3, arguments);
    }
    void invalidate(const char* object) {
        dqCallFrame frame;
        dqArray_tag* arguments[] = {it.array(object)};
        qvSubplotLayoutInvalid(0, nullptr, 1, arguments);
    }
    GObject_tag* objectOf(const char* name) { return static_cast<GObject_tag*>(handle2pointer(it.number(name))); }
    TestHost& it = host();
};

}  // namespace

TEST_F(SubplotLayoutTest, SharesTheWidestMargin) {
    layOut();
    it.run("p = get(a, 'Position'); q = get(b, 'Position'); t = get(b, 'TightInset');");
    EXPECT_EQ(it.value("[p(1) == q(1) p(3) == q(3)]"), "[true true]");
    // The axes move in from the edge of their cell at 0.1 by as much as the widest tight inset
    // exceeds the loose one. The upper plot, with its narrow labels, takes the margin of the
    // lower.
    EXPECT_NEAR(it.number("p(1) - 0.1"), it.number("t(1) - 0.01"), 1e-9);
    EXPECT_GT(it.number("t(1)"), 0.1);
    // The layout leaves no mark behind: neither that it is due nor that the axes are inside it.
    EXPECT_EQ(it.value("{size(getappdata(f, 'SubplotDirty')) isappdata(a, 'InSubplotLayout')}"), "{[0 0] false}");

    it.run("set(b, 'YTickLabel', '1')");
    layOut();
    EXPECT_EQ(it.value("all(get(a, 'Position') == p)"), "true") << "no layout was due";
    // One plot is enough to make the whole grid due. The upper one moves back left because the
    // lower no longer has wide labels.
    invalidate("a");
    layOut();
    it.run("q = get(a, 'Position');");
    EXPECT_LT(it.number("q(1)"), it.number("p(1)"));
}

TEST_F(SubplotLayoutTest, LeavesOutWhatIsNoAxesOfTheGrid) {
    // The grid holds a deleted handle, axes of another figure, a figure, an empty cell, and axes
    // in pixels without a cell of their own.
    it.run(
        "c = axes('Parent', figure); g = axes('Parent', f, 'Units', 'pixels'); at = get(g, 'Position'); delete(a);"
        "setappdata(f, 'SubplotGrid', [a c f; b 0 g])");
    layOut();
    // The first three become 0 like the empty cell. The axes in pixels stay in the grid but keep
    // their place.
    EXPECT_EQ(it.value("all(all(getappdata(f, 'SubplotGrid') == [0 0 0; b 0 g]))"), "true");
    EXPECT_EQ(it.value("all(get(g, 'Position') == at)"), "true");
    // Application data can be set to anything, so text, cells and other number types must be
    // passed over. The test has succeeded when the call returns.
    for (const char* grid : {"'text'", "{1 2}", "int8([1 2])"}) {
        it.run("setappdata(f, 'SubplotDirty', true); setappdata(f, 'SubplotGrid', " + std::string(grid) + ")");
        layOut();
    }
    // The same for a cell that is a lone number in single precision instead of four doubles.
    it.run(
        "setappdata(f, 'SubplotDirty', true); setappdata(f, 'SubplotGrid', b); setappdata(b, 'SubplotPosition', "
        "single(1))");
    layOut();
}

TEST_F(SubplotLayoutTest, KeepsItsListenersQuiet) {
    CountingListener listener;
    QBInterface* item = listener.getInterface();
    QBInterfaceVector vector = {1, &item};
    // Turns the listener into a handle of the script, since the layout finds its listeners in the
    // application data.
    dqArray_tag* handles = QBInterfaceVectorType::getType()->getZevraConversion()->valueToArray(&vector);
    inSetVariable("l", handles);
    it.run("setappdata(f, 'SubplotListeners', l)");
    QBInterface* axes = objectOf("a")->qbi;
    axes->addListener(axes->getProperty("Position"), QBPropInfo::propertyPostSetEvent(), &listener);
    // The layout sets the position, but switches off the listeners in that list while it works and
    // on again afterwards.
    layOut();
    EXPECT_EQ(listener.count, 0);
    EXPECT_TRUE(listener.isEnabled());
    // Shows that the listener was connected all along; without this, the count of 0 above would
    // prove nothing.
    it.run("set(a, 'Position', [0 0 1 1])");
    EXPECT_EQ(listener.count, 1);
}

TEST_F(SubplotLayoutTest, IsDueAtTheNextUpdate) {
    CountingListener updates;
    QBInterface* figure = objectOf("f")->qbi;
    // Finishes pending updates and clears the mark, so that only the call below can cause the next
    // one.
    it.run("drawnow; setappdata(f, 'SubplotDirty', [])");
    figure->addListener(figure, getFigureUpdateEventInfo(), &updates);
    invalidate("a");
    EXPECT_EQ(it.value("getappdata(f, 'SubplotDirty')"), "true");
    // The first drawnow uses up the update that was asked for, and the second finds nothing to do.
    it.run("drawnow; drawnow");
    EXPECT_EQ(updates.count, 1);
    // An existing false is kept: only an absent mark becomes true.
    it.run("setappdata(f, 'SubplotDirty', false)");
    invalidate("a");
    EXPECT_EQ(it.value("getappdata(f, 'SubplotDirty')"), "false");
}

// A grid made by the subplot command
TEST_F(SubplotLayoutTest, IsKeptForTheCommandSubplot) {
    it.run(
        "delete(f); f = figure('Position', [50 50 400 400]); c = subplot(2, 2, 1); d = subplot(2, 2, 2); e = "
        "subplot(2, 2, 3); drawnow; wide = get(c, 'Position');");
    // Asking for a cell that is taken returns its axes and makes them current instead of creating
    // others.
    EXPECT_EQ(it.value("{subplot(2, 2, 2) == d get(f, 'CurrentAxes') == d}"), "{true true}");
    // Only the lower plot gets large labels, yet the one above it becomes narrower and stays in
    // line.
    it.run("set(e, 'FontSize', 30); drawnow; narrow = get(c, 'Position'); s = get(e, 'Position');");
    EXPECT_LT(it.number("narrow(3)"), it.number("wide(3)"));
    EXPECT_EQ(it.value("[narrow(1) == s(1) narrow(3) == s(3)]"), "[true true]");
    it.run("set(f, 'Position', [50 50 1200 1200]); drawnow; now = get(c, 'Position');");
    EXPECT_GT(it.number("now(3)"), it.number("narrow(3)")) << "labels take less of a large figure";

    // The new plot covers the upper two cells but not the third. Of the two other axes, only the
    // one given a position was placed by the user.
    it.run("whole = axes; own = axes('Position', [0.1 0.1 0.8 0.8]); g = subplot(2, 1, 1);");
    EXPECT_EQ(it.value("[ishandle(c) ishandle(d) ishandle(e)]"), "[false false true]") << "what it covers goes";
    EXPECT_EQ(it.value("[ishandle(whole) ishandle(own)]"), "[false true]") << "what the user has placed stays";
    // An index beyond the grid, a grid without rows and a fractional index all give the same
    // error.
    for (const char* call : {"subplot(2, 2, 5)", "subplot(0, 1, 1)", "subplot(1, 1, 1.5)"})
        EXPECT_EQ(it.errorOf(call).identifier, "ZEVRA:subplot:BadArgument") << call;
}

// A plot in space may have several places that last, as its ticks depend on its size.
TEST_F(SubplotLayoutTest, IsTheSameWhenAnEarlierSizeComesBack) {
    // Each width is visited, left for a small window and visited again. The layout must find the
    // same place from both directions, although it starts from different ticks.
    for (int width = 300; width <= 460; width += 20) {
        const std::string size = "set(f, 'Position', [50 50 " + std::to_string(width) + " 400]);";
        it.run("delete(f); f = figure; " + size +
               "a = subplot(1, 2, 1); surface([0 3e5], [0 5e5], [0 1; 2 7] * 1e5); set(a, 'View', [30 30]);"
               "b = subplot(1, 2, 2); line([0 1], [0 1e5]); drawnow; p = get(a, 'Position');"
               "set(f, 'Position', [50 50 220 220]); drawnow; " +
               size + "drawnow");
        EXPECT_LT(it.number("max(abs(get(a, 'Position') - p))"), 1e-9) << width;
    }
}

TEST_F(SubplotLayoutTest, GoesOnWhenAListenerDeletesAPlotOrTheFigure) {
    for (const char* view : {"[0 90]", "[30 30]"})
        for (const char* deleted : {"a", "b", "f"}) {
            // Starts from the root instead of deleting f, since the round before may have deleted
            // that figure.
            it.run("delete(get(0, 'Children')); f = figure; a = subplot(2, 1, 1); b = subplot(2, 1, 2);" +
                   std::string("set(b, 'View', ") + view + "); drawnow");
            const std::string script = "delete(" + std::string(deleted) + ")";
            // The new size makes the layout set the position of the upper plot, and the script
            // then deletes a plot or the figure while the layout is still running.
            const ScriptListener listener(objectOf("a"), "Position", script.c_str());
            it.run("set(f, 'Position', [50 50 200 150]); drawnow");
            EXPECT_EQ(it.value("ishandle(" + std::string(deleted) + ")"), "false") << view;
        }
}

TEST_F(SubplotLayoutTest, LinesUpDifferentGrids) {
    it.run(
        "delete(f); f = figure('Position', [50 50 640 480]); a = subplot(2, 1, 1); b = subplot(2, 2, 3); c = "
        "subplot(2, "
        "2, 4); set(b, 'YLim', [0 1e9], 'YTickLabel', 'a long label'); drawnow;"
        "p = get(a, 'Position'); q = get(b, 'Position'); r = get(c, 'Position');");
    // The wide plot has one neighbour below at each end. Its left edge follows the first, which
    // has the long labels, and its right edge the second.
    EXPECT_NEAR(it.number("p(1)"), it.number("q(1)"), 1e-9);
    EXPECT_NEAR(it.number("p(1) + p(3)"), it.number("r(1) + r(3)"), 1e-9);
    // The first grid is still known after the second was used, so its cell is found and the plots
    // below survive.
    EXPECT_EQ(it.value("{subplot(2, 1, 1) == a get(f, 'CurrentAxes') == a ishandle(b)}"), "{true true true}");
}

TEST_F(SubplotLayoutTest, LeavesAPlotWhereTheUserPutIt) {
    // Setting the position takes a plot out of the layout, and the larger font in the other must
    // not bring it back.
    it.run(
        "delete(f); f = figure('Position', [50 50 640 480]); a = subplot(2, 1, 1); b = subplot(2, 1, 2); drawnow;"
        "set(a, 'Position', [0.2 0.6 0.3 0.3]); drawnow; set(b, 'FontSize', 20); drawnow");
    EXPECT_EQ(it.value("get(a, 'Position')"), "[0.2 0.6 0.3 0.3]");
    // Its cell counts as free again, so new axes are made there, and the old ones stay although
    // they lie in the way.
    it.run("c = subplot(2, 1, 1);");
    EXPECT_EQ(it.value("[ishandle(a) c == a]"), "[true false]");

    // The plot is moved by hand while it belongs to another figure and then returns. The new
    // figure had become the current one, so f must be made current before subplot is called.
    it.run(
        "other = figure('Visible', 'off'); set(c, 'Parent', other); set(c, 'Position', [0.2 0.6 0.3 0.3]); set(c, "
        "'Parent', f); set(0, 'CurrentFigure', f); d = subplot(2, 1, 1);");
    EXPECT_EQ(it.value("[ishandle(c) d == c]"), "[true false]") << "also if that was in another figure";
}
