/*
 * Checks the push and toggle tools of a native figure: the order of their callbacks, their icons
 * as pixels on the screen, and the room their bars take around the drawing area. The fixture makes
 * one bar with a red push tool and a toggle tool without an icon, and their callbacks write to the
 * log. Tests click on the widgets or post actions, then compare the log, a pixel or the height of
 * the bars.
 */
#include "peers/native/menus/tool_display_managers.h"

#include "ui/toolbars/tool_display_manager.h"

#include "tests/peers/native/menus/menus_on_screen.h"

namespace {

struct ToolButtons : MenusOnScreen {
    void SetUp() override {
        MenusOnScreen::SetUp();
        it.run(
            "set(f, 'MenuBar', 'none'); red = zeros(16, 16, 3); red(:, :, 1) = 1; bar = uitoolbar;"
            "push = uipushtool('CData', red, 'ClickedCallback', say('push'));"
            "toggle = uitoggletool('OnCallback', say('on'), 'OffCallback', say('off'), 'ClickedCallback', "
            "say('click'));");
    }
    // Looks the widget up anew each time, so it also finds a tool whose bar has moved to another
    // figure.
    ScreenPoint on(const char* tool) { return inWidget(widgetOfTool(objectOf(tool))); }
};

TEST_F(ToolButtons, RunTheirCallbacksInOrder) {
    click(on("push"));
    click(on("toggle"));
    EXPECT_EQ(it.value("get(toggle, 'State')"), "'on'");
    // Setting State by script runs OffCallback but not ClickedCallback, while a posted action runs
    // both, as a click does.
    it.run("set(toggle, 'State', 'off'); post(toggle, 'action'); post(push, 'action')");
    EXPECT_EQ(takeLog(), "push on click off on click push ");
    it.run("set(push, 'Enable', 'off'); post(push, 'action')");
    click(on("push"));
    EXPECT_EQ(takeLog(), "");
    it.run("post(uipushtool('ClickedCallback', say('new')), 'action')");
    EXPECT_EQ(takeLog(), "new ");
}

TEST_F(ToolButtons, ShowTheirIcons) {
    EXPECT_EQ(pixelAt(on("push")), 0xff0000u);
    it.run("set(push, 'Enable', 'off'); hole = red; hole(:, :, 1) = NaN; set(toggle, 'CData', hole);");
    const uint32_t disabled = pixelAt(on("push"));
    // Red and blue nearly equal means that the red icon has turned grey.
    EXPECT_NEAR(disabled >> 16, disabled & 255, 20);
    // A NaN makes the pixel transparent, so the tool must show the same colour as its bar beside
    // it.
    EXPECT_EQ(pixelAt(on("toggle")), pixelAt(inWidget(XtParent(widgetOfTool(objectOf("toggle"))), 0.9)));
    it.run("set(toggle, 'CData', uint8(255 * red), 'Separator', 'on'); set(push, 'Visible', 'off')");
    EXPECT_EQ(pixelAt(on("toggle")), 0xff0000u);
    // The complement of red is cyan, so the pixel shows that the new icon was taken.
    dynamic_cast<UIToolbarToolDisplayManager&>(*getDisplayManager(objectOf("toggle"))).refreshIcon(it.array("1 - red"));
    settle();
    EXPECT_EQ(pixelAt(on("toggle")), 0x00ffffu);
}

TEST_F(ToolButtons, KeepTheirSizeWhenTheyAreDisabled) {
    it.run("set(push, 'Visible', 'off'); tools = [toggle uitoggletool('CData', red) uitoggletool];");
    const double enabled = barsHeight();
    it.run("set(tools, 'Enable', 'off')");
    EXPECT_EQ(barsHeight(), enabled);
}

TEST_F(ToolButtons, BarsComeWrapAndGoAroundTheDrawingArea) {
    const double oneRow = barsHeight();
    EXPECT_GT(oneRow, 20);
    it.run("for k = 1:20, uipushtool; end; second = uitoolbar; uipushtool(second);");
    expectPosition(400, 300);
    // The 22 tools of the first bar need at least two rows and the second bar one more. The factor
    // 2.5 leaves room for rows that differ a little.
    EXPECT_GT(barsHeight(), 2.5 * oneRow);
    // Ten tools are deleted and ten hidden, which leaves two of 22 in the first bar: one row for
    // each bar.
    it.run("tools = get(bar, 'Children'); delete(tools(1:10)); set(tools(11:20), 'Visible', 'off')");
    EXPECT_EQ(barsHeight(), 2 * oneRow);
    it.run("set(bar, 'Visible', 'off')");
    EXPECT_EQ(barsHeight(), oneRow);
    it.run("delete(second)");
    expectPosition(400, 300);
    EXPECT_EQ(barsHeight(), 0);
}

TEST_F(ToolButtons, MayBeDeletedOrMovedByTheirCallbacks) {
    // The toggle is gone after OnCallback, so its ClickedCallback must not run; the log stays
    // empty to the end.
    it.run("set(toggle, 'OnCallback', 'delete(toggle)'); post(toggle, 'action'); drawnow");
    // The first click moves the bar to g, and the second, now in g, deletes the figure that holds
    // the clicked tool.
    it.run("g = figure('Position', [601 201 200 200]); set(push, 'ClickedCallback', 'set(bar, ''Parent'', g)');");
    click(on("push"));
    it.run("set(push, 'ClickedCallback', 'delete(g)')");
    click(on("push"));
    EXPECT_EQ(it.value("{log ishandle(g) + 0}"), "{'' 0}");
}

}  // namespace
