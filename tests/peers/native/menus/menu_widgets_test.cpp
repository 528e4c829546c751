/*
 * Builds small menus in a native figure and checks that the widgets follow the objects, that
 * callbacks run once and in order, and that menus survive what their callbacks do to them. The
 * fixture makes one menu, Top, with the items a and b. Tests change the objects by script, let the
 * figure settle, and compare the bar, written out as a string, or the log that the callbacks fill.
 * Clicks and keys go through the display, while post hands an event to an object directly.
 */
#include "tests/peers/native/menus/menus_on_screen.h"

namespace {

struct MenuBar : MenusOnScreen {
    void SetUp() override {
        MenusOnScreen::SetUp();
        // Without the standard menus, bar() shows just what a test has made.
        it.run(
            "set(f, 'MenuBar', 'none'); top = uimenu('Label', '&Top');"
            "a = uimenu(top, 'Label', 'a', 'Callback', say('a')); b = uimenu(top, 'Label', 'b', 'Callback', "
            "say('b'));");
    }
};

TEST_F(MenuBar, FollowsItsMenus) {
    // Each step starts from what the one before left. Position 10 among two entries leaves b out
    // until it gets Position 2, a tab in a label reads as a space, and an entry that requires Java
    // figures is not shown.
    const struct {
        const char *script, *bar;
    } steps[] = {
        {"", "Top[a b]"},
        {"set(b, 'Checked', 'on', 'Separator', 'on'); set(a, 'Label', sprintf('x\\ty'))", "Top[x y -b*]"},
        {"set(a, 'Label', 'a'); c = uimenu(a, 'Label', 'c');", "Top[a[c] -b*]"},
        {"set(b, 'Position', 1)", "Top[-b* a[c]]"},
        {"set(b, 'Position', 10)", "Top[a[c]]"},
        {"set(b, 'Position', 2)", "Top[a[c] -b*]"},
        {"set(c, 'Parent', b)", "Top[a -b[c]]"},
        {"set(top, 'Children', [a; b])", "Top[-b[c] a]"},
        {"delete(c)", "Top[-b* a]"},
        {"set(b, 'Visible', 'off'); uimenu(top, 'Label', 'j', 'RequireJavaFigures', 'on');", "Top[a]"},
        {"first = uimenu('Label', 'First', 'Position', 1);", "First Top[a]"},
        {"set([first top], 'Visible', 'off')", "no bar"},
        {"set(top, 'Visible', 'on'); delete(get(top, 'Children'))", "Top"},
        {"set(top, 'Parent', figure)", "no bar"},
    };
    for (const auto& step : steps) {
        it.run(step.script);
        EXPECT_EQ(bar(), step.bar) << step.script;
    }
}

TEST_F(MenuBar, ComesWrapsAndGoesAroundTheDrawingArea) {
    expectPosition(400, 300);
    const double oneRow = barsHeight();
    EXPECT_GT(oneRow, 15);
    // The four long entries do not fit beside Top in 400 pixels. The bar must grow outwards and
    // leave the drawing area at 400 by 300.
    it.run("for k = 1:4, uimenu('Label', 'A rather long entry'); end");
    expectPosition(400, 300);
    const double twoRows = barsHeight();
    EXPECT_GT(twoRows, oneRow);
    // At half the width the same entries need still more rows.
    it.run("set(f, 'Position', [101 201 200 250])");
    expectPosition(200, 250);
    EXPECT_GT(barsHeight(), twoRows);
    it.run("delete(get(f, 'Children'))");
    expectPosition(200, 250);
    EXPECT_EQ(barsHeight(), 0);
}

TEST_F(MenuBar, RunsCallbacksForClicksAndMnemonics) {
    it.run("set(top, 'Callback', say('top')); uimenu('Label', 'Leaf', 'Callback', say('leaf'));");
    choose({"Top", "b"});
    choose({"Leaf"});
    EXPECT_EQ(takeLog(), "top b leaf ");
    EXPECT_EQ(bar(), "Top[a b] Leaf") << "a click sets no mark";
    // Top loses its callback so that the log holds nothing but a's entry, and a gets a mnemonic.
    it.run("set(a, 'Label', '&a'); set(top, 'Callback', '')");
    // Whichever of T and Alt is released first, the menu must stay open for the plain A that
    // follows.
    for (const KeySym releasedFirst : {KeySym(XK_t), KeySym(XK_Alt_L)}) {
        for (const KeySym key : {XK_Alt_L, XK_t}) changeKey(key, true);
        for (const KeySym key : {releasedFirst, releasedFirst == XK_t ? KeySym(XK_Alt_L) : KeySym(XK_t)})
            changeKey(key, false);
        settle();
        pressKey(XK_a);
        EXPECT_EQ(takeLog(), "a ") << XKeysymToString(releasedFirst);
    }
}

TEST_F(MenuBar, BringsEveryEntryOfALongMenuOntoTheScreen) {
    it.run("for k = 1:100, name = sprintf('%d', k); uimenu(top, 'Label', name, 'Callback', say(name)); end");
    const int bottom = DisplayHeight(display, 0);
    // A place at or above the upper edge of the screen, or at or below the lower one, counts as
    // not seen.
    const auto isSeen = [&](const char* label) {
        const int y = inWidget(item(label)).y;
        return y > 0 && y < bottom;
    };
    choose({"Top"});
    EXPECT_FALSE(isSeen("100"));
    // Waiting at the lower edge makes the menu scroll. The loop gives it up to 200 pauses of 0.05
    // seconds, and pause lets events be handled meanwhile.
    movePointer({inWidget(item("a")).x, bottom - 1});
    for (int k = 0; k < 200 && !isSeen("100"); ++k) it.run("pause(0.05)");
    EXPECT_TRUE(isSeen("100"));
    click(inWidget(item("100")));
    EXPECT_EQ(takeLog(), "100 ");

    it.run("pause(0.5)");  // or the menu takes the next click for part of the last
    choose({"Top"});
    pressKey(XK_Up);  // from the first to the last, which moves the menu under the pointer
    for (int k = 0; k < 100 && !isSeen("100"); ++k) it.run("pause(0.05)");
    it.run("pause(0.2)");
    pressKey(XK_Return);
    EXPECT_EQ(takeLog(), "100 ");
}

TEST_F(MenuBar, WorksOnAfterAnErrorAndIgnoresDisabledItems) {
    // An error in a's callback must not keep later callbacks from running.
    it.run("set(a, 'Callback', 'error(''no'')'); set(b, 'Enable', 'off')");
    choose({"Top", "a"});
    choose({"Top", "b"});
    // The click on the disabled b chooses nothing, so the menu is closed by hand.
    pressKey(XK_Escape);
    // The first post finds b disabled and does nothing, the second logs it, and Top has no
    // callback to run: one "b " in all.
    it.run("post(b, 'action'); set(b, 'Enable', 'on'); post(b, 'action'); post(top, 'action')");
    EXPECT_EQ(takeLog(), "b ");
}

TEST_F(MenuBar, AcceleratorsRunOnceAfterTheKeyEvent) {
    // The figure's KeyPressFcn stores the key in UserData and a's callback logs what it finds
    // there, so an "a" in the log proves that the key event came first.
    it.run(
        "set(a, 'Accelerator', 'A'); set(b, 'Accelerator', ':');"
        "uimenu('Label', 'Leaf', 'Accelerator', 'l', 'Callback', say('leaf'));"
        "set(f, 'KeyPressFcn', @(f, key) set(f, 'UserData', key.Key)); set(a, 'Callback', 'log = [log get(f, "
        "''UserData'')];')");
    settle();
    pressKey(XK_a, XK_Control_L);
    EXPECT_EQ(takeLog(), "a");
    it.run("post(f, 'key', 'a', {'control'}); drawnow");
    EXPECT_EQ(it.value("log"), "'a'");
    // The log still holds the "a" of the post before. A second "a" shows that the callback ran
    // before the key b changed UserData; otherwise the log would be "ab".
    it.run("post(f, 'key', 'a', {'control'}); post(f, 'key', 'b');");
    EXPECT_EQ(takeLog(), "aa");
    pressKey(XK_l, XK_Control_L);
    // The colon is typed with Shift, which must not keep the accelerator from being found.
    changeKey(XK_Shift_L, true);
    pressKey(XK_colon, XK_Control_L);
    changeKey(XK_Shift_L, false);
    EXPECT_EQ(takeLog(), "leaf b ");
    // Num Lock counts as a modifier in X, and accelerators have to work in spite of it. The second
    // press switches it off again.
    pressKey(XK_Num_Lock);
    pressKey(XK_a, XK_Control_L);
    pressKey(XK_Num_Lock);
    EXPECT_EQ(takeLog(), "a");
    // Two items share the key for a while, and deleting one must not take it from the other.
    it.run("twin = uimenu(top, 'Accelerator', 'a'); drawnow; delete(twin); drawnow");
    pressKey(XK_a, XK_Control_L);
    EXPECT_EQ(takeLog(), "a") << "after another item with the key has gone";
    it.run("set(a, 'Accelerator', '')");
    pressKey(XK_a, XK_Control_L);
    EXPECT_EQ(takeLog(), "");
}

TEST_F(MenuBar, CallbackSeesWhatWasTypedIntoAField) {
    // The posted x is not confirmed yet. The accelerator must first make the field store it, which
    // logs "edit ", and then a's callback reads "x".
    it.run(
        "e = uicontrol('Style', 'edit', 'Callback', say('edit'));"
        "set(a, 'Accelerator', 'k', 'Callback', 'log = [log get(e, ''String'')];'); drawnow; post(e, 'key', 'x');");
    settle();
    pressKey(XK_k, XK_Control_L);
    EXPECT_EQ(takeLog(), "edit x");
}

TEST_F(MenuBar, AMenuMayFillItselfAsItOpens) {
    // Each opening replaces all entries and counts n up. choose() looks for new1 after its click
    // on Top, so it finds it only if the callback ran exactly once and the pane was rebuilt in
    // time.
    it.run(
        "n = 0; set(top, 'Callback', ['n = n + 1; delete(get(top, ''Children''));' "
        "'uimenu(uimenu(top, ''Label'', ''sub''), ''Label'', ''x'');' "
        "'uimenu(top, ''Label'', sprintf(''new%d'', n), ''Callback'', say(''new''));'])");
    choose({"Top", "new1"});
    choose({"Top", "new2"});
    EXPECT_EQ(takeLog(), "new new ");
    EXPECT_EQ(bar(), "Top[sub[x] new2]");
}

TEST_F(MenuBar, RebuildsWaitForTheCallbackOnlyInItsOwnFigure) {
    // While a's callback runs, its own menu may not be rebuilt under it, but the menu of the new
    // figure g must already work: x is posted and logged before the callback ends.
    it.run(
        "set(a, 'Callback', ['uimenu(a, ''Label'', ''late''); g = figure; x = uimenu(uimenu(g), ''Callback'', "
        "say(''x''));' "
        "'post(x, ''action''); drawnow'])");
    choose({"Top", "a"});
    EXPECT_EQ(takeLog(), "x ");
    EXPECT_EQ(bar(), "Top[a[late] b]");
}

TEST_F(MenuBar, CallbacksMayDeleteTheirMenuOrFigure) {
    it.run("set(a, 'Callback', 'delete(a)')");
    choose({"Top", "a"});
    EXPECT_EQ(bar(), "Top[b]");
    allowMenusThatCannotOpen();  // the toolkit goes on to open that of a window which has left the screen
    // From the mildest to the worst: the entries go, then the menu itself, then the figure with
    // the bar that was clicked.
    for (const char* script : {"delete(get(gcbo, ''Children''))", "delete(gcbo)", "delete(f)"}) {
        it.run(std::string("uimenu(uimenu('Label', 'Doomed', 'Position', 1, 'Callback', '") + script + "'));");
        choose({"Doomed"});
        // Without f there is no window left in which choose() could look.
        if (it.number("ishandle(f)") == 0) break;
        pressKey(XK_Escape);
        choose({"Top", "b"});
        EXPECT_EQ(takeLog(), "b ") << script;
        it.run("delete(findobj(f, 'Label', 'Doomed'))");
    }
    it.run("f = figure('Position', [101 201 400 300], 'WindowButtonDownFcn', say('down'));");
    click(inFigure(50, 50));
    EXPECT_EQ(takeLog(), "down ") << "no grab is left";
}

TEST_F(MenuBar, WaitsForAModalFigure) {
    it.run("g = figure('WindowStyle', 'modal', 'Position', [600 200 99 99]);");
    settle();
    // A menu added while the modal figure is up is shown later, but the posted action is dropped:
    // after the figure has gone, a is logged once, for its click.
    it.run("uimenu(uimenu(f, 'Label', 'Late'), 'Label', 'item', 'Callback', say('item')); post(a, 'action')");
    EXPECT_EQ(takeLog(), "");
    it.run("delete(g)");
    choose({"Late", "item"});
    choose({"Top", "a"});
    EXPECT_EQ(takeLog(), "item a ");
}

TEST_F(MenuBar, TakesAnyBytes) {
    // Among the bytes are tab, line feed, comma, colon and two beyond ASCII. Each serves as
    // mnemonic, label and accelerator at once.
    it.run("for c = [1 9 10 44 58 127 195 255], uimenu(top, 'Label', ['&' char([c c])], 'Accelerator', char(c)); end");
    it.run("set(b, 'Label', char(65 * ones(1, 100000))); uimenu('Label', '&,');");
    choose({"Top"});
    pressKey(XK_Escape);
    pressKey(XK_Escape);
    it.run("post(a, 'action')");
    EXPECT_EQ(takeLog(), "a ");
}

}  // namespace
