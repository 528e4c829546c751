// Windows that follow their figures, are recreated, and are destroyed while they are in use.
#include <algorithm>

#include "figure/drawing/renderer.h"
#include "figure/figure_events.h"
#include "figure/window/ndm_figure.h"
#include "include/internal/render_services.h"
#include "include/internal/root_services.h"
#include "tests/bridges/listening.h"
#include "tests/support/test_host.h"

namespace {

// Checks that a window follows its figure's properties, looks the same after being made again, and
// copes with callbacks that change or delete the figure at awkward moments. Scripts drive the
// figures through the shared host, and the results are read from native structures, captured
// pixels or script values. The destructor deletes the figures, since the tests count on the first
// new one having handle 1. The listener that at() returns belongs to the caller, who must hold it
// for as long as it should hear.
struct FigureWindow : testing::Test {
    ~FigureWindow() override { it.run("delete(get(0, 'Children')); drawnow;"); }

    // Looks the handle up at each call, so a test that recreates or renumbers a figure does not go
    // on with an old pointer.
    GObject_tag* figure(double handle = 1) { return static_cast<GObject_tag*>(handle2pointer(handle)); }
    WinRec* window(double handle = 1) { return gf_window(figure(handle)); }
    // Runs a script at each event of a kind.
    std::unique_ptr<FunctionListener> at(QBEventInfo* event, const std::string& script) {
        // The script is captured by value because callers pass temporaries, which are gone before
        // the event comes.
        auto hearing = std::make_unique<FunctionListener>([this, script](QBEvent&) { it.run(script); });
        figure()->qbi->addListener(figure()->qbi, event, hearing.get());
        return hearing;
    }
    TestHost& it = host();
};

}  // namespace

TEST_F(FigureWindow, TitleNamesNumberAndName) {
    const struct {
        const char *settings, *title;
    } cases[] = {
        {"'Name', ''", "Figure 1"}, {"'Name', 'Waves'", "Figure 1: Waves"}, {"'NumberTitle', 'off'", "Waves"},
        {"'Name', ''", ""},         {"'Name', '100%s'", "100%s"},
    };
    it.run("figure");
    // The cases build on each other: the third sets just NumberTitle and shows the name left by
    // the second. The last one makes sure that a name is not taken as a format string.
    for (const auto& c : cases) {
        it.run("set(1, " + std::string(c.settings) + ")");
        EXPECT_STREQ(figureWindowTitle(figure()), c.title) << c.settings;
    }
}

TEST_F(FigureWindow, StaysWithItsFigureWhenTheHandleChanges) {
    // Without an integer handle the figure gets one with a fraction, and 1 no longer names it.
    // CurrentFigure is the way to find it again.
    it.run("figure; set(1, 'IntegerHandle', 'off'); f = get(0, 'CurrentFigure');");
    const double handle = it.number("f");
    EXPECT_NE(handle, std::trunc(handle));
    EXPECT_TRUE(window(handle));
    EXPECT_EQ(it.value("ishandle(1)"), "false");
    it.run("set(f, 'IntegerHandle', 'on')");
    EXPECT_TRUE(window(1));
}

TEST_F(FigureWindow, FollowsItsFigure) {
    it.run("figure('Position', [11 21 300 200], 'Color', [0 0 1], 'Visible', 'off')");
    EXPECT_FALSE(wm_IsWindowShowing(window()));
    it.run("set(1, 'Visible', 'on')");
    EXPECT_TRUE(wm_IsWindowShowing(window()));
    EXPECT_EQ(it.pixels("1").count(0x0000ff), 300 * 200);
    // Units must precede Position, as the four numbers are read in the units in force at that
    // moment: 0.5 here is half of the screen.
    it.run("set(1, 'Color', [0 1 0], 'Units', 'normalized', 'Position', [0 0 0.5 0.5])");
    EXPECT_EQ(it.pixels("1").count(0x00ff00), ws_ScreenWidth() / 2 * (ws_ScreenHeight() / 2));
    // Back to where it was, before the window has reported the first change.
    it.run(
        "drawnow; set(1, 'Units', 'pixels', 'Position', [1 1 80 60]); drawnow; set(1, 'Position', [1 1 90 60]); set(1, "
        "'Position', [1 1 80 60])");
    // The final set returns to the size of the last drawnow while the width of 90 is still on its
    // way. A late report of 90 may change neither the window nor the property.
    EXPECT_EQ(it.pixels("1").width, 80);
    EXPECT_EQ(it.value("get(1, 'Position')"), "[1 1 80 60]");
}

TEST_F(FigureWindow, ShowsItsColorWhileHostCodeDraws) {
    it.run("figure('UseQV2', 'on', 'Position', [11 21 300 200], 'Color', 'r'); set(1, 'Color', 'b')");
    EXPECT_EQ(it.pixels("1").count(0x0000ff), 300 * 200);
    // The pixel comes as a 1 by 1 by 3 array of small integers, so it is converted and reshaped
    // into a row that can be compared.
    EXPECT_EQ(it.value("reshape(double(getframe(1).cdata(5, 5, :)), 1, 3)"), "[0 0 255]");
    it.run("figure('Position', [11 21 300 200], 'Color', 'b'); axes; drawnow");
    // The axes cover part of the blue. Once UseQV2 is on they are no longer drawn, and the count
    // is back at the full 60000.
    EXPECT_LT(it.pixels("2").count(0x0000ff), 300 * 200);
    it.run("set(2, 'UseQV2', 'on')");
    EXPECT_EQ(it.pixels("2").count(0x0000ff), 300 * 200);
}

TEST_F(FigureWindow, ColorTableHoldsColormapAndFixedColors) {
    it.run("figure('Color', [1 0 0], 'Colormap', [0 0 0; 0.5 0.5 1])");
    const Colortable_tag* table = figure_get_ColortablePtr(figure());
    ASSERT_EQ(table->length, 2);
    // Index 5 is the last of 2 colours times 3 components: the blue of the second colour.
    EXPECT_EQ(table->map[5], 1);
    // The version tells users of the table that its colours changed, so setting equal colours must
    // leave it alone.
    const uint32_t version = table->version;
    it.run("set(1, 'Colormap', [0 0 0; 0.5 0.5 1])");
    EXPECT_EQ(table->version, version) << "the same colours are no change";
    it.run("set(1, 'Dithermap', [1 1 1])");
    EXPECT_EQ(table->length, 2) << "another map";
    // Black and white come first, and the figure's own colour follows them. With the colour 'none'
    // that third row disappears.
    EXPECT_EQ(it.value("get(1, 'FixedColors')"), "[0 0 0; 1 1 1; 1 0 0]");
    it.run("set(1, 'Color', 'none')");
    EXPECT_EQ(it.value("get(1, 'FixedColors')"), "[0 0 0; 1 1 1]");
}

TEST_F(FigureWindow, MadeAnewLooksTheSame) {
    // The second figure makes itself current, which lets the test see that remaking the first one
    // does not take that from it.
    it.run("figure('Position', [11 21 300 200], 'Color', [0 0 1]); figure; drawnow; s = {};");
    WinRec* before = window();
    const auto left = at(getWindowPreChangeEventInfo(figure()->qbi), "s = [s {'before'}];");
    const auto came = at(getWindowPostChangeEventInfo(figure()->qbi), "s = [s {'after'}];");
    // The window is new but its record is the same one, so a WinRec pointer taken earlier still
    // belongs to the figure.
    EXPECT_EQ(figureRecreateWindow(figure()), before);
    EXPECT_EQ(it.pixels("1").count(0x0000ff), 300 * 200);
    EXPECT_EQ(it.value("{get(1, 'Position') get(0, 'CurrentFigure')}"), "{[11 21 300 200] 2}");
    EXPECT_EQ(it.value("s"), "{'before' 'after' 'after'}") << "its style is told, too";
    EXPECT_FALSE(isFigureWindowBeingRecreated());
}

TEST_F(FigureWindow, RecreationLeavesAHiddenCurrentFigureHidden) {
    // The figure that is remade is the visible one. Restoring the current figure afterwards must
    // not show g as a side effect.
    it.run("figure; g = figure('Visible', 'off');");
    figureRecreateWindow(figure());
    EXPECT_EQ(it.value("{gcf == g get(g, 'Visible')}"), "{true 'off'}");
}

TEST_F(FigureWindow, MayGoWhileItIsMadeAnew) {
    QBEventInfo* (*const moments[])(QBInterface*) = {getWindowPreChangeEventInfo, getWindowPostChangeEventInfo};
    for (const auto moment : moments) {
        it.run("figure; drawnow");
        const auto deletes = at(moment(figure()->qbi), "delete(1)");
        // A null result is how the caller learns that a listener deleted the figure. The figure
        // pointer it passed in must not be used after that.
        EXPECT_EQ(figureRecreateWindow(figure()), nullptr);
        EXPECT_EQ(it.value("get(0, 'Children')"), "[]");
    }
    it.run("figure; drawnow");
    // An error from the first event leaves the function before the old window is given up: the
    // figure keeps a window, and the mark for a recreation in progress must be taken back on this
    // way out, too.
    FunctionListener throws([](QBEvent&) { dqErrorMsgIdAndTxt("test:no", "no"); });
    figure()->qbi->addListener(figure()->qbi, getWindowPreChangeEventInfo(figure()->qbi), &throws);
    EXPECT_ANY_THROW(figureRecreateWindow(figure()));
    EXPECT_FALSE(isFigureWindowBeingRecreated());
    EXPECT_TRUE(window());
}

TEST_F(FigureWindow, UpdatesAreToldAtTheNextCommit) {
    it.run("figure; drawnow;");
    // Two marks belong together: one on the figure whose update is due, and one that announces
    // pending work at the root.
    const auto ask = [&](double handle) {
        figureDataOf(figure(handle)).updateEventPending = true;
        markRootUpdatePending();
    };
    int told = 0;
    FunctionListener asksAgain([&](QBEvent&) {
        // The first and second calls ask again and the third does not, so the count ends at 3
        // although drawnow runs four times, and nested as well. Without the limit each event would
        // cause the next.
        if (++told < 3) ask(1);
        it.run("drawnow");  // a nested commit loses no pending work
    });
    figure()->qbi->addListener(figure()->qbi, getFigureUpdateEventInfo(), &asksAgain);
    ask(1);
    it.run("drawnow; drawnow; drawnow; drawnow");
    EXPECT_EQ(told, 3);

    it.run("figure(2); drawnow");
    // The listener sits on figure 1 but deletes both figures, and figure 2 has been marked for the
    // same commit.
    const auto deletes = at(getFigureUpdateEventInfo(), "delete(get(0, 'Children'));");
    ask(1);
    ask(2);
    it.run("drawnow");
    EXPECT_EQ(it.value("get(0, 'Children')"), "[]");
}

TEST_F(FigureWindow, RendererFollowsTheContents) {
    it.run("figure");
    EXPECT_EQ(it.value("{get(1, 'Renderer') get(1, 'RendererMode')}"), "{'None' 'auto'}") << "nothing to draw";
    // Naming a renderer also turns RendererMode to manual, and the drawnow creates the engine and
    // the buffer that are examined next.
    it.run("set(1, 'Renderer', 'zbuffer'); drawnow");
    EXPECT_EQ(it.value("{get(1, 'Renderer') get(1, 'RendererMode')}"), "{'zbuffer' 'manual'}");
    EXPECT_EQ(RenderEngineGetType(gf_RenderEngine(figure())), ENGINE_ZBUFFER);
    EXPECT_TRUE(gf_RenderBuffer(figure()));

    const std::vector<HostError> notAvailable = {
        {"ZEVRA:qv:ndm_figure:OpenGLNotAvailable", "OpenGL not available. Using ZBuffer"}};
    // Empties the list first, so that the comparison sees the one warning of the next line.
    it.takeWarnings();
    it.run("set(1, 'Renderer', 'OpenGL')");
    EXPECT_EQ(it.takeWarnings(), notAvailable);
    EXPECT_EQ(it.value("get(1, 'Renderer')"), "'zbuffer'");
    it.run("f = figure('Renderer', 'OpenGL'); drawnow");
    EXPECT_TRUE(it.takeWarnings().empty()) << "after a failed probe the name selects the Z-buffer";
    EXPECT_EQ(it.value("get(f, 'Renderer')"), "'zbuffer'");

    // In auto mode the choice is made from the contents again. The figure is empty, so it has no
    // renderer, no Z-buffer and no bits to hand out.
    it.run("set(1, 'RendererMode', 'auto')");
    EXPECT_EQ(it.value("get(1, 'Renderer')"), "'None'");
    WinSysBitData* bits = nullptr;
    EXPECT_EQ(gf_WinSysBitDataFromRenderBuffer(figure(), &bits), static_cast<int>(BitStatus::notZbuffer));
    EXPECT_EQ(bits, nullptr);
}

TEST_F(FigureWindow, MayChangeOrGoWhileItIsDrawn) {
    // Two renderers and five actions give ten rounds, each starting and ending without figures.
    for (const char* renderer : {"painters", "zbuffer"})
        for (const char* action :
             {"set(f, 'Renderer', 'painters')", "set(f, 'Renderer', 'zbuffer')", "remake", "delete(a)", "delete(f)"}) {
            // Makes the recreation callable from a script, like the other actions. It may use
            // handle 1 because f is the sole figure of its round.
            inRegisterFunction("remake", [](int, dqArray_tag**, int, dqArray_tag**) {
                figureRecreateWindow(static_cast<GObject_tag*>(handle2pointer(1)));
            });
            it.run("f = figure('Renderer', '" + std::string(renderer) + "'); a = axes; drawnow;");
            auto* axes = static_cast<GObject_tag*>(handle2pointer(it.number("a")));
            int told = 0;
            FunctionListener acts([&](QBEvent&) {
                // Acts at the first change only. The action may itself change properties and call
                // the listener again, and a or f may be gone by then.
                if (++told == 1) it.run(action);
            });
            for (const char* property : {"XLim", "XTick", "XTickLabel"})
                axes->qbi->addListener(axes->qbi->getProperty(property), QBPropInfo::propertyPostSetEvent(), &acts);
            // A line up to 300 alters the automatic limits, and with them the ticks and labels,
            // which calls the listener in the middle of the update.
            it.run("l = line([0 300], [0 1]); drawnow;");
            // Guards against a round that passes because the listener was not called.
            EXPECT_GE(told, 1) << action;
            it.run("drawnow; delete(get(0, 'Children'))");
        }
}

TEST_F(FigureWindow, ManyMarkersNeedAnEngineWithDepth) {
    it.run("figure; a = axes; l = line([0 1], [0 1], 'Marker', 'o');");
    EXPECT_EQ(it.value("get(1, 'Renderer')"), "'painters'");
    // Eight points doubled ten times make 8 * 1024 = 8192 markers. Removing the marker but keeping
    // the points brings painters back, so markers decide this and not the number of points.
    it.run("x = [0 1 2 3 4 5 6 7]; i = 0; while i < 10, x = [x x]; i = i + 1; end; set(l, 'XData', x, 'YData', x)");
    EXPECT_EQ(it.value("get(1, 'Renderer')"), "'zbuffer'");
    it.run("set(l, 'Marker', 'none')");
    EXPECT_EQ(it.value("get(1, 'Renderer')"), "'painters'");
}

TEST_F(FigureWindow, ALightNeedsDepthOnlyWhenItLightsSomething) {
    // The light alone is not enough: with both kinds of lighting off, the surface looks the same
    // with or without it.
    it.run("figure; light; s = surface([0 1; 1 0], 'FaceLighting', 'none', 'EdgeLighting', 'none');");
    EXPECT_EQ(it.value("get(1, 'Renderer')"), "'painters'");
    it.run("set(s, 'FaceLighting', 'flat')");
    EXPECT_EQ(it.value("get(1, 'Renderer')"), "'zbuffer'");
    // Puts the axes one level deeper, so the search for lit objects has to go through panels as
    // well.
    it.run("set(get(s, 'Parent'), 'Parent', uipanel); drawnow");
    EXPECT_EQ(it.value("get(1, 'Renderer')"), "'zbuffer'") << "also in a panel";
}

TEST_F(FigureWindow, ColorsOfObjectsHavePlacesWhileTheyAreThere) {
    // Counts the entries marked 1 in the table of figure 1, fetching the table anew each time.
    const auto places = [&] {
        const Colortable_tag* table = figure_get_ColortablePtr(figure());
        return std::count(table->fixedUsed, table->fixedUsed + table->fixedCount, 1);
    };
    it.run("figure('Color', 'none')");
    EXPECT_EQ(places(), 2) << "black and white";
    it.run("a = axes('ColorOrder', [1 0 0; 0 1 0]); drawnow");
    // Taken as a base instead of a fixed number, so that the later checks do not depend on how
    // many colours the axes need.
    const auto ofAxes = places();
    it.run("l = line([0 1], [0 1], 'MarkerFaceColor', [1 0 0]);");
    EXPECT_EQ(places(), ofAxes + 2);
    // Moving the axes must give back their places and those of the line inside them, which leaves
    // figure 1 with black and white.
    it.run("figure(2); set(a, 'Parent', 2)");
    EXPECT_EQ(places(), 2) << "they moved on with their axes";
    it.run("set(a, 'Parent', 1); delete(l); drawnow");
    EXPECT_EQ(places(), ofAxes);
    // Making the window anew may neither lose places nor take them twice.
    figureRecreateWindow(figure());
    EXPECT_EQ(places(), ofAxes);
    it.run("delete(a)");
    EXPECT_EQ(places(), 2);
}

// Nested callbacks do anything. The test passes if no deleted object is used.
TEST_F(FigureWindow, SurvivesWhateverCallbacksDo) {
    // The command below is a lambda without captures, as a function pointer requires, so
    // everything it shares with the test has to be static.
    static TestHost& it = host();
    static uint32_t random;
    static int depth;
    // Statics keep their values when the test is repeated in one process. Starting from 1 again
    // gives the same sequence of draws.
    random = 1;
    depth = 0;
    // A linear congruential generator that wraps at 32 bits. The division drops the low 16 bits,
    // which vary least. From 1 the next state is 1015568748, divided 15496, and below(50) yields
    // 46. The end must not be 0.
    static const auto below = [](uint32_t end) { return (random = random * 1664525 + 1013904223) / 65536 % end; };
    inRegisterFunction("meddle", [](int, dqArray_tag**, int, dqArray_tag**) {
        // The actions work on f and n, which are set just before. Figures and axes made here have
        // meddle as their callbacks, so one action can set off others while it is still running.
        static const char* const actions[] = {
            "figure('ResizeFcn', 'meddle', 'CloseRequestFcn', 'meddle', 'DeleteFcn', 'meddle', 'KeyPressFcn', "
            "'meddle', 'CreateFcn', 'meddle');",
            "delete(f)",
            "set(f, 'Position', [1 1 n 50]); drawnow",
            "set(f, 'Visible', 'off')",
            "set(f, 'Visible', 'on')",
            "drawnow",
            "post(f, 'resize', [n 60]); drawnow",
            "post(f, 'close'); drawnow",
            "post(f, 'key', 'a'); drawnow",
            "set(f, 'WindowStyle', 'modal')",
            "set(f, 'IntegerHandle', 'off')",
            "set(f, 'IntegerHandle', 'on')",
            "set(f, 'MenuBar', 'none', 'Renderer', 'zbuffer')",
            "figure(f)",
            "a = axes('Parent', f, 'DeleteFcn', 'meddle', 'ButtonDownFcn', 'meddle'); line([0 n], [0 1]); drawnow",
            "post(f, 'click', [30 20]); drawnow",
        };
        // Callbacks call this command again, so four levels are the limit. Otherwise a figure made
        // by its predecessor's callback could go on without end.
        if (depth >= 4) return;
        ++depth;
        std::vector<GObject_tag*> figures;
        // The figures are gathered first and one is picked afterwards, before any action can
        // delete it. The test for an empty list also keeps 0 away from below().
        qv::forEachChild(get_root_object(), [&](GObject_tag* child) { figures.push_back(child); });
        GObject_tag* chosen = figures.empty() ? nullptr : figures[below(figures.size())];
        // About one call in eight remakes the window of the chosen figure directly instead of
        // running a script.
        if (chosen && below(8) == 0) {
            figureRecreateWindow(chosen);
        } else {
            inSetVariable("f", dqMakeDouble(chosen ? chosen->handle : 0));
            inSetVariable("n", dqMakeDouble(20 + below(50)));
            // With more than eight figures the action is a deletion, which keeps their number
            // down. Errors are expected, for instance when f is 0, and errorOf() keeps them from
            // failing the test.
            it.errorOf(figures.size() > 8 ? "delete(f)" : actions[below(std::size(actions))]);
        }
        --depth;
    });
    for (int i = 0; i < 2000; ++i) it.errorOf("meddle");
    // Replaces the command by one that does nothing, or the DeleteFcn of the remaining figures
    // would start meddling again during the cleanup.
    inRegisterFunction("meddle", [](int, dqArray_tag**, int, dqArray_tag**) {});
    it.run("delete(get(0, 'Children')); drawnow; figure('Color', [0 0 1], 'Position', [1 1 30 20])");
    // An ordinary figure has to come out right at the end: 600 blue pixels show that drawing still
    // works.
    EXPECT_EQ(it.pixels("1").count(0x0000ff), 30 * 20);
}
