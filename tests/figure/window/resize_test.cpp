// Which events and callbacks a change of a figure's size causes, and when.
#include "axes/axes_events.h"
#include "tests/figure/input_test.h"

// Checks which notifications a new figure size sets off, in which order, and that callbacks and
// listeners may resize, move or delete the figure meanwhile. The constructor has the base fixture
// note the two resize events and the ResizeFcn of f. The tests then compare the list that after()
// returns for a script with the expected one. A size arrives either as a resize posted to the
// window or as a new Position.
struct FigureResize : InputTest {
    FigureResize() {
        noteEvents({getResizeEventInfo(), getResizeEventInternalInfo()});
        noteCallbacks("f", {"ResizeFcn"});
    }
};

TEST_F(FigureResize, OnlyANewSizeIsReported) {
    const std::string reported = "ResizeEvent, ResizeFcn, ResizeEventInternal";
    EXPECT_EQ(after("post(f, 'resize', [300 200])"), reported);
    // Position counts y from the bottom. The top edge stays at -50 + 200 = 150, so a taller figure
    // gets a lower y.
    EXPECT_EQ(it.value("get(f, 'Position')"), "[50 -50 300 200]") << "the upper left corner stays";
    EXPECT_EQ(after("post(f, 'resize', [300 200])"), "") << "the same";
    EXPECT_EQ(after("set(f, 'Position', [50 50 250 150])"), reported);
    EXPECT_EQ(after("set(f, 'Position', [70 70 250 150])"), "") << "only moved";
    // Visible comes first in the list, so the figure is already hidden when its width goes from
    // 250 to 260.
    EXPECT_EQ(after("set(f, 'Visible', 'off', 'Position', [70 70 260 150])"), reported) << "out of sight";
    // ResizeFcn precedes Position here, so a size applied during creation would be noted if it
    // counted as a change.
    it.run("g = figure('ResizeFcn', 'note(''too early'')', 'Position', [10 10 50 50]);");
    EXPECT_EQ(after(""), "") << "while it was made";
    it.run("g = copyobj(f, 0); drawnow");
    // Drops what the copying itself noted. The copy has the callback of f but not the listeners
    // added to f, hence the single entry below.
    takeNotes();
    EXPECT_EQ(after("set(g, 'Position', [70 70 270 150])"), "ResizeFcn") << "a copy";
}

TEST_F(FigureResize, FromItsOwnCallbackDoesNotRunItAgain) {
    // The callback sets a second size and commits it while the first is still being reported. Its
    // note appears once, and nothing is made up for later, yet the window does become 400 wide.
    it.run("set(f, 'ResizeFcn', 'note(get(f, ''Position'')); set(f, ''Position'', [50 50 400 400]); drawnow')");
    EXPECT_EQ(after("post(f, 'resize', [300 200])"), "ResizeEvent, [50 -50 300 200], ResizeEventInternal");
    EXPECT_EQ(after(""), "");
    EXPECT_EQ(it.value("get(f, 'Position')"), "[50 50 400 400]");
    EXPECT_EQ(it.pixels("f").width, 400);
}

TEST_F(FigureResize, RunsEachTimeForACallbackThatOnlyMovesTheFigure) {
    it.run("set(f, 'ResizeFcn', 'p = get(f, ''Position''); note(p(3:4)); set(f, ''Position'', [1 1 p(3) p(4)])')");
    EXPECT_EQ(after("post(f, 'resize', [300 200])"), "ResizeEvent, [300 200], ResizeEventInternal");
    // A second size must run the callback again: the block against nested runs may not outlast the
    // first one.
    EXPECT_EQ(after("post(f, 'resize', [310 200])"), "ResizeEvent, [310 200], ResizeEventInternal");
}

// The figure and its axes are notified of their new places in the middle of it.
TEST_F(FigureResize, EndsWhenAListenerDeletesTheFigure) {
    const auto interfaceOf = [this](const char* name) {
        return ggo_qbi(static_cast<GObject_tag*>(handle2pointer(it.number(name))));
    };
    for (const char* change : {"set(f, 'Position', [50 50 300 200])", "post(f, 'resize', [300 200])"}) {
        for (const bool fromAxes : {false, true}) {
            // Several axes, so that others still wait for their new places when the listener on a
            // deletes their figure.
            it.run(
                "f = figure('Position', [50 50 200 100]); a = axes('Parent', f); axes('Parent', f); axes('Parent', f);"
                "drawnow");
            FunctionListener deletes([this](QBEvent&) { it.run("delete(f)"); });
            if (fromAxes) {
                interfaceOf("a")->addListener(interfaceOf("a"), getAxisInvalidEventInfo(), &deletes);
            } else {
                QBPropInfo* bounds = interfaceOf("f")->getProperty("PixelBounds");
                interfaceOf("f")->addListener(bounds, QBPropInfo::propertyPostSetEvent(), &deletes);
            }
            it.run(std::string(change) + "; drawnow");
            EXPECT_EQ(it.value("ishandle(f)"), "false") << change << (fromAxes ? ", axes" : "");
        }
    }
}
