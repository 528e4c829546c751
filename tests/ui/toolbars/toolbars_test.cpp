// Tool bars and tools without a display: their commands, their callbacks and the calls to their managers.
#include "figure/window/menu_updates.h"
#include "include/menus.h"
#include "include/property_access.h"
#include "tests/support/test_host.h"
#include "ui/display_managers/display_manager_factory.h"
#include "ui/toolbars/tool_display_manager.h"
#include "ui/toolbars/tool_objects.h"

namespace {

// Tests drive the tools by script and collect what happens in the host variable `log`. Tools make
// figures of their own when they need them, so every figure is deleted after each test to keep the
// next one from finding a parent there.
struct Tools : testing::Test {
    void SetUp() override { it.run("log = '';"); }
    void TearDown() override { it.run("delete(findobj(0, 'Type', 'figure'))"); }
    // The name is evaluated by the host as an expression, so it must give one handle.
    GObject_tag* objectOf(const std::string& name) {
        return static_cast<GObject_tag*>(handle2pointer(it.number(name)));
    }
    // Enters where a peer's click would, at the display manager. The tool must already have a
    // manager, since the result is used without a check.
    void click(const std::string& tool) { getDisplayManager(objectOf(tool))->performAction(nullptr); }
    TestHost& it = host();
};

// Its fake peer reports State on after every click.
struct RecordingSplitTool : UIToggleSplittoolDisplayManager {
    using UIToggleSplittoolDisplayManager::UIToggleSplittoolDisplayManager;
    // Writes to the same script variable as the callbacks do, so calls to the manager and
    // callbacks appear in one sequence.
    static void note(const std::string& call) { host().run("log = [log '" + call + " '];"); }
    void render(DisplayManager*) override { attachOnce(); }
    void unrender(DisplayManager*) override {}
    bool isRendered() const override { return true; }
    void refreshIcon(dqArray_tag*) override {}
    // Puts State on whatever it was before, so a click turns a tool on only if a test has left it
    // off.
    void readStateFromPeer(void*) override { goSetInt(getObject(), "State", 1); }
    void stateChanged(int) override { fireUitoggletoolStateCallback(getObject()); }
    void childAdded(QBInterface*, void*) override { note("child"); }
    void finishMenuAction() override { note("finish"); }
};

TEST_F(Tools, MakeAFigureAndOneToolBarWhenThereIsNone) {
    // The first tool makes the figure and the tool bar, and the second one joins them.
    it.run("a = uipushtool; b = uitoggletool; bar = get(a, 'Parent');");
    EXPECT_EQ(it.value("{get(bar, 'Type') get(get(bar, 'Parent'), 'Type')}"), "{'uitoolbar' 'figure'}");
    EXPECT_EQ(it.number("get(b, 'Parent')"), it.number("bar"));
    // A tool bar with a hidden handle is not picked as the default parent, so the third tool ends
    // up in another one.
    it.run("set(bar, 'HandleVisibility', 'off'); c = uisplittool;");
    EXPECT_NE(it.number("get(c, 'Parent')"), it.number("bar"));
}

TEST_F(Tools, TakeOnlyTheirKindsOfParent) {
    // Makes five objects: the figure, the bar, the split tool, and the push tool and menu inside
    // it.
    it.run("f = figure; bar = uitoolbar(f); split = uisplittool(bar); uipushtool(split); uimenu(split);");
    const struct {
        const char* script;
        HostError error;
    } cases[] = {
        {"uitoolbar(bar)", {"ZEVRA:uitoolbar:BadHandle", "Invalid object handle"}},
        {"uipushtool(f)", {"ZEVRA:uipushtool:BadHandle", "Invalid parent handle"}},
        {"uitoggletool(f)", {"ZEVRA:uitoggletool:BadHandle", "Invalid object handle"}},
        {"uisplittool(split)", {"ZEVRA:uisplittool:BadHandle", "Invalid parent handle"}},
        {"uitogglesplittool(split)", {"ZEVRA:uitogglesplittool:BadHandle", "Invalid parent handle"}},
        {"uipushtool(bar, 'CData', ones(2))",
         {"ZEVRA:qv:uicontrol:ExpectedTruecolor", "uicontrol CData property must be Truecolor"}},
    };
    for (const auto& c : cases) EXPECT_EQ(it.errorOf(c.script), c.error) << c.script;
    // Still five: a refused command leaves no object behind, not even the last one, whose parent
    // was valid and whose CData failed.
    EXPECT_EQ(it.number("count(findobj(f))"), 5);
}

TEST_F(Tools, AreListedCopiedResetAndDeletedByTheirCreateFcn) {
    for (const std::string tool : {"uipushtool", "uitoggletool", "uisplittool", "uitogglesplittool"}) {
        it.run("t = " + tool + "('TooltipString', 'tip', 'CData', ones(2, 2, 3)); all = get(t); all = set(t);");
        // Copying the tool bar brings its tools along. The reset comes after the copy, so the
        // checks below can tell the two apart: the copy keeps the tip and the icon, and the
        // original loses them.
        it.run("copy = get(copyobj(get(t, 'Parent'), figure), 'Children'); reset(t);");
        EXPECT_EQ(it.value("{get(copy(1), 'TooltipString') size(get(copy(1), 'CData'))}"), "{'tip' [2 2 3]}") << tool;
        EXPECT_EQ(it.value("{get(t, 'TooltipString') get(t, 'CData')}"), "{'' []}") << tool;
        it.run("t = " + tool + "('CreateFcn', 'delete(gcbo)');");
        // The CreateFcn deletes the tool before the command returns. The result is then empty,
        // except for uitoggletool, which still returns one element.
        EXPECT_EQ(it.number("count(t)"), tool == "uitoggletool" ? 1 : 0) << tool;
    }
    it.run("bar = uitoolbar; set(bar, 'JavaContainer', 1); t = uitoggletool(bar, 'State', 'on');");
    // Setting JavaContainer raises no error, but the value is not kept.
    EXPECT_EQ(it.value("get(bar, 'JavaContainer')"), "[]");
    EXPECT_EQ(goGetInt(objectOf("t"), "State"), 1);
}

TEST_F(Tools, RunOnlyTheStateCallbacksForASet) {
    // The second 'on' changes nothing and runs nothing, and no setting of State runs
    // ClickedCallback. The last set deletes the figure from within OnCallback, so the tool
    // disappears while its own State is being set.
    it.run(
        "t = uitoggletool('OnCallback', 'log = [log ''on ''];', 'OffCallback', 'log = [log ''off ''];', "
        "'ClickedCallback', 'log = [log ''click ''];');"
        "set(t, 'State', 'on'); set(t, 'State', 'on'); set(t, 'State', 'off');"
        "set(t, 'OnCallback', 'delete(gcf)', 'State', 'on');");
    EXPECT_EQ(it.value("log"), "'on off '");
    EXPECT_EQ(it.number("ishandle(t)"), 0);
}

TEST_F(Tools, WaitForTheirPeersWhileTheFigureHoldsUpdates) {
    it.run("f = figure; bar = uitoolbar; early = uipushtool;");
    sf_MenuUpdateEnabled(it.number("f"), false);
    // `late` is created in `bar` during the hold and gets no manager. `early` already had one, but
    // its move to a new tool bar leaves it without a peer.
    it.run("late = uipushtool; set(early, 'Parent', uitoolbar);");
    EXPECT_EQ(getDisplayManager(objectOf("late")), nullptr);
    EXPECT_FALSE(getDisplayManager(objectOf("early"))->isRendered());
    sf_MenuUpdateEnabled(it.number("f"), true);
    // Moving the bar to a new figure after the hold has ended must give `late` its peer.
    it.run("set(bar, 'Parent', figure)");
    EXPECT_TRUE(getDisplayManager(objectOf("late"))->isRendered());
}

TEST_F(Tools, ADeletedToolBarIsHiddenForItsListeners) {
    it.run("bar = uitoolbar;");
    it.watch("bar");
    it.run("delete(bar)");
    // Deletion sets Visible exactly once, so a listener sees the bar disappear before it is gone.
    EXPECT_EQ(std::ranges::count(it.takeEvents(), "set Visible"), 1);
}

TEST_F(Tools, ASplitToolRunsItsCallbacksInOrderAndMayDeleteItself) {
    // The entry has to exist before the tool is created, so that the tool gets the recording
    // manager.
    const qv::DisplayManagerEntry entry(qv::Toolkit::native, &UITOGGLESPLITTOOL_object,
                                        qv::newManager<RecordingSplitTool>);
    // The final `figure` makes another figure current. The menu callback prints menu1 only if the
    // tool's own figure f is current again by then.
    it.run(
        "f = figure; t = uitogglesplittool('OnCallback', 'log = [log ''on ''];', 'ClickedCallback', "
        "'log = [log ''click ''];', 'Callback', 'log = [log sprintf(''menu%d '', gcf == f)];'); uimenu(t); figure;");
    click("t");
    goTogglesplittoolMenuActivated(objectOf("t"));
    // The uimenu is reported first, as it was added before the click. State then turns on and runs
    // OnCallback ahead of ClickedCallback, and finishMenuAction follows the menu callback.
    EXPECT_EQ(it.value("log"), "'child on click menu1 finish '");

    // Both tools are turned off so that the click changes State again. The log is cleared last,
    // because copying and setting write to it.
    it.run("log = ''; u = copyobj(t, get(t, 'Parent')); set([t u], 'State', 'off'); log = '';");
    it.run("set(t, 'OnCallback', 'delete(t)'); set(u, 'Callback', 'delete(f)');");
    click("t");
    goTogglesplittoolMenuActivated(objectOf("u"));
    // Once OnCallback has deleted t, its ClickedCallback must not run. Once the callback of u has
    // deleted the figure, finishMenuAction must not be called.
    EXPECT_EQ(it.value("log"), "''");
}

}  // namespace
