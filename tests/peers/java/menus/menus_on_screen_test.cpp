// Menus and tools of Java frames under real pointer and key input.
#include "tests/peers/java/menus/swing_bars.h"

#include "tests/support/frame_on_screen.h"

namespace {

// Runs each test with a shown figure. note('i') gives a script that appends i to seen, so as a
// callback it records that it ran, and seen shows the order of all such calls.
struct JavaMenusOnScreen : FrameOnScreen {
    void SetUp() override {
        ASSERT_NO_FATAL_FAILURE(FrameOnScreen::SetUp());
        it.run("seen = ''; note = @(word) ['seen = [seen ''' word '''];'];");
    }

    // A handle that is not valid, such as the -1 that scripts store before a callback makes the
    // item, gives an empty reference. This lets a test start to wait for an object that does not
    // exist yet.
    java::Ref componentOf(const std::string& object) {
        return it.number("ishandle(" + object + ")") ? swing::componentOf(objectOf(object)) : java::Ref();
    }
    bool shows(const std::string& object) {
        return waitFor([&] { return swing::isShowing(componentOf(object)); });
    }
    bool hides(const std::string& object) {
        return waitFor([&] { return !swing::isShowing(componentOf(object)); });
    }

    ScreenPoint cornerOf(const java::Ref& component) {
        const java::Ref point = swing::ask(component, "getLocationOnScreen", "()Ljava/awt/Point;").object;
        return {swing::ask(point, "getX", "()D").toInt(), swing::ask(point, "getY", "()D").toInt()};
    }
    // A bar that comes makes the frame grow upwards, and the window manager takes its time over that.
    bool frameIsInPlace() {
        // The figure is 300 pixels high and counts from the bottom, so (1, 300) is the upper left
        // pixel of the canvas. The blue pixel in the lower left corner shows that the canvas has
        // been painted at this place too.
        const ScreenPoint wanted = inFigure(1, 300), canvas = cornerOf(swing::canvasOf(gf_window(objectOf("f"))));
        return canvas.x == wanted.x && canvas.y == wanted.y && pixelAt(inFigure(1, 1)) == 0x0000ff;
    }
    // Waits until the component is on the screen.
    template <class Find>
    ScreenPoint middleOf(Find find) {
        ScreenPoint middle = {0, 0};
        EXPECT_TRUE(waitFor([&] {
            const java::Ref component = find();
            const auto size = [&](const char* getter) { return swing::ask(component, getter, "()I").toInt(); };
            // The frame is checked before and after the component is measured. If it moved in
            // between, the corner belongs to the old place, and a click there would miss, so the
            // measurement is repeated.
            if (!swing::isShowing(component) || size("getWidth") == 0 || !frameIsInPlace()) return false;
            const ScreenPoint corner = cornerOf(component);
            middle = {corner.x + size("getWidth") / 2, corner.y + size("getHeight") / 2};
            return frameIsInPlace();
        }));
        return middle;
    }
    ScreenPoint on(const std::string& object) {
        return middleOf([&] { return componentOf(object); });
    }
    ScreenPoint onPartOf(const std::string& splitTool, int part) {
        return middleOf([&] { return swing::childOf(componentOf(splitTool), part); });
    }
    // The default menus have no objects: an entry is named by its index in the bar, and in the menu there.
    java::Ref menuBar() { return swing::menuBarOf(gf_window(objectOf("f"))); }
    // Draws first, so that changes of the bar that are still pending are in the result.
    std::string barEntries() {
        it.run("drawnow");
        return swing::entriesOf(menuBar());
    }
    // The second search looks into the popup of the menu just clicked and waits until the item
    // shows there, so no pause is needed between the clicks.
    void chooseDefault(int menu, int item) {
        click(middleOf([&] { return swing::childOf(menuBar(), menu); }));
        click(middleOf([&] { return swing::childOf(swing::popupOf(swing::childOf(menuBar(), menu)), item); }));
    }

    // The indices of the two children of a split tool, for onPartOf.
    static constexpr int button = 0, arrow = 1;
};

// The callback of sub deletes its children and makes a new item each time, so the item to click
// exists only after the menu has begun to open. The second round shows that this works again on a
// menu that was filled before.
TEST_F(JavaMenusOnScreen, AMenuFillsItselfAsItOpens) {
    it.run(
        "n = 0; item = -1; m = uimenu(f, 'Label', '&Top'); sub = uimenu(m, 'Label', 'Sub'); uimenu(sub, 'Label', "
        "'old');"
        "set(sub, 'Callback', 'delete(get(sub, ''Children'')); n = n + 1; item = uimenu(sub, ''Label'', ''&new'', "
        "''Callback'', note(''i''));');");
    for (const std::string round : {"1", "2"}) {
        click(on("m"));
        click(on("sub"));
        ASSERT_TRUE(becomes("n", round));
        click(on("item"));
        ASSERT_TRUE(becomes("size(seen, 2)", round));
        // The next round has to start with closed menus, as a click on an open menu would close
        // it.
        EXPECT_TRUE(hides("sub"));
    }
    // The menu bar made the frame grow, but Position describes the drawing area and stays as it
    // was.
    EXPECT_EQ(it.value("get(f, 'Position')"), "[101 201 400 300]");
}

TEST_F(JavaMenusOnScreen, ALongMenuBringsItsLastEntryToThePointer) {
    it.run(
        "m = uimenu(f, 'Label', 'Top'); for k = 1:100, last = uimenu(m, 'Label', sprintf('%d', k), 'Callback', "
        "note(sprintf('%d', k))); end");
    click(on("m"));
    const int bottom = DisplayHeight(display, 0), x = on("last").x;
    // Makes sure that the test begins as intended, with the last of the 100 entries below the edge
    // of the screen.
    EXPECT_GT(cornerOf(componentOf("last")).y, bottom);
    // The pointer reaches the lowest row by way of the middle of the screen, inside the menu's
    // width. Resting there has to bring up the hidden entries until the last one is under it,
    // where the click below finds it.
    for (const int y : {bottom / 2, bottom - 1}) movePointer({x, y});
    EXPECT_TRUE(waitFor([&] { return cornerOf(componentOf("last")).y < bottom; }));
    click({x, bottom - 1});
    EXPECT_TRUE(becomes("seen", "'100'"));
}

TEST_F(JavaMenusOnScreen, AMenuOpensWhileItsCallbackStillRuns) {
    it.run(
        "m = uimenu(f, 'Label', 'Top'); old = uimenu(m, 'Label', 'old', 'Callback', note('o')); post(m, 'action'); "
        "drawnow;"
        "set(m, 'Callback', 'late = uimenu(m, ''Label'', ''late'', ''Callback'', note(''l''));'); late = -1;");
    const ScreenPoint top = on("m");
    // Looked up in advance, because the lookup runs a script, and the loop below must only watch
    // and leave the host's events alone.
    const java::Ref old = componentOf("old");
    movePointer(top);
    for (const bool down : {true, false}) XTestFakeButtonEvent(display, Button1, down, CurrentTime);
    XSync(display, False);
    // Waits up to 2000 times 10 ms, or 20 seconds. The callback has no chance to run meanwhile, so
    // the menu has to open with its old entry alone; the late one joins it below once events are
    // handled again.
    for (int i = 0; i < 2000 && !swing::isShowing(old); ++i) usleep(10000);  // no event is handled meanwhile
    ASSERT_TRUE(swing::isShowing(old));
    ASSERT_TRUE(shows("late"));
    ASSERT_TRUE(waitFor([&] { return on("late").y > on("old").y; }));
    click(on("late"));
    EXPECT_TRUE(becomes("seen", "'l'"));
}

TEST_F(JavaMenusOnScreen, KeysReachMenus) {
    it.run(
        "m = uimenu(f, 'Label', '&Top'); g = uimenu(m, 'Label', '&Go', 'Accelerator', 'G', 'Callback', note('g'));"
        "uimenu(m, 'Accelerator', ':', 'Callback', note(':')); uimenu(m, 'Accelerator', 'd', 'Enable', 'off', "
        "'Callback', note('d'));"
        "uimenu(uimenu(m, 'Accelerator', '3', 'Callback', note('3')));");
    // Only the wait matters here: the keys may come as soon as the bar is on the screen.
    on("m");
    // The item for d is disabled and adds nothing, and the entry for 3 has a child of its own but
    // still runs its callback. That leaves gg3.
    for (const KeySym key : {XK_g, XK_d, XK_g, XK_3}) pressKey(key, XK_Control_L);
    // A colon is typed as Shift and semicolon, so Shift has to be held while Control and the key
    // are pressed.
    changeKey(XK_Shift_L, true);
    pressKey(XK_semicolon, XK_Control_L);
    changeKey(XK_Shift_L, false);
    ASSERT_TRUE(becomes("seen", "'gg3:'"));
    // Alt and T open the menu by the letter marked in its label. While it is open, a plain g
    // chooses the item without Control.
    pressKey(XK_t, XK_Alt_L);
    ASSERT_TRUE(shows("g"));
    pressKey(XK_g);
    EXPECT_TRUE(becomes("seen", "'gg3:g'"));
}

// The menu closes as the key is pressed, and only then is the character typed.
TEST_F(JavaMenusOnScreen, TheKeyThatChoosesAnItemIsTypedNowhereElse) {
    it.run(
        "m = uimenu(f, 'Label', '&Top'); inBar = uimenu(m, 'Label', '&Item', 'Callback', note('!'));"
        "m = uicontextmenu('Position', [200 100]); inContext = uimenu(m, 'Label', '&Item', 'Callback', note('!'));"
        "e = uicontrol('Style', 'edit'); l = uicontrol('Style', 'listbox', 'String', 'one|item'); drawnow");
    // Three places that can have the keyboard, two menus and two keys make twelve cases, all in
    // one figure.
    for (const std::string place : {"e", "l", "f"})
        for (const std::string item : {"inBar", "inContext"})
            for (const KeySym key : {XK_i, XK_space}) {
                SCOPED_TRACE(place + ", " + item + ", " + XKeysymToString(key));
                place == "f" ? click(inFigure(399, 2)) : it.run("uicontrol(" + place + ")");
                awaitKeyboardIn(place);
                item == "inBar" ? pressKey(XK_t, XK_Alt_L) : it.run("set(m, 'Visible', 'on')");
                ASSERT_TRUE(shows(item));
                // The key function is set only after the menu shows, so that the keys that opened
                // it are not recorded.
                it.run("seen = ''; set(" + place + ", 'KeyPressFcn', 'seen = [seen get(f, ''CurrentCharacter'')];')");
                // Space chooses the highlighted entry, so one has to be highlighted first. The
                // letter i finds the item by itself.
                if (key == XK_space) pressKey(XK_Down);
                pressKey(key);
                // The z proves that the keyboard has returned to its place. The result !z then
                // means that the item was chosen once and the key that chose it was not typed
                // there.
                pressKey(XK_z);
                EXPECT_TRUE(becomes("seen", "'!z'"));
                it.run("set(" + place + ", 'KeyPressFcn', '')");
            }
    // A typed i would have moved the list box to its second entry, item.
    EXPECT_EQ(it.number("get(l, 'Value')"), 1);
}

TEST_F(JavaMenusOnScreen, KeysWaitForTheMenuThatTheyChooseIn) {
    it.run(
        "m = uimenu(f, 'Label', '&Top'); uimenu(m, 'Label', '&Item', 'Callback', note('!')); e = uicontrol('Style', "
        "'edit'); drawnow; uicontrol(e)");
    awaitKeyboardIn("e");
    // All keys are sent without waiting for the menu, so i may come before it is open. It still
    // has to choose the item, while x goes to the edit control after the menu has closed, and
    // Return makes the control store it.
    changeKey(XK_Alt_L, true);
    for (const bool down : {true, false}) changeKey(XK_t, down);
    changeKey(XK_Alt_L, false);
    for (const KeySym key : {XK_i, XK_x, XK_Return}) changeKey(key, true), changeKey(key, false);
    EXPECT_TRUE(becomes("{seen get(e, 'String')}", "{'!' 'x'}"));
}

TEST_F(JavaMenusOnScreen, MenusWorkOnWhatIsBeingTyped) {
    it.run(
        "e = uicontrol('Style', 'edit', 'Position', [20 20 150 24]); m = uimenu(f, 'Label', 'Edit');"
        "uimenu(m, 'Accelerator', 'g', 'Callback', 'seen = get(e, ''String'');');"
        "twice = uimenu(m, 'Label', 'Twice', 'Callback', 'for c = {''SelectAll'' ''Cut'' ''Paste'' ''Paste''}, "
        "uimenufcn(f, [''Edit'' c{1}]); end; seen = 1;');");
    const auto fieldHasKeyboard = [&] { return swing::focusOwnerIs("javax/swing/JTextField"); };
    click(on("e"));
    ASSERT_TRUE(waitFor(fieldHasKeyboard));
    type("ab");
    pressKey(XK_g, XK_Control_L);
    // The field still has the keyboard and its edit has not ended, yet the callback of the menu
    // already reads what was typed.
    ASSERT_TRUE(becomes("seen", "'ab'"));
    click(on("m"));
    click(on("twice"));
    ASSERT_TRUE(becomes("seen", "1"));
    // The keyboard has to be back in the field before the next key. The commands selected and cut
    // ab, then pasted it twice, which gives abab.
    ASSERT_TRUE(waitFor(fieldHasKeyboard));
    java::flushEventThread();
    pressKey(XK_g, XK_Control_L);
    EXPECT_TRUE(becomes("seen", "'abab'"));
}

TEST_F(JavaMenusOnScreen, AMenuWithoutItemsActsLikeAButton) {
    it.run("m = uimenu(f, 'Label', 'Run', 'Callback', note('r'));");
    for (const char* expected : {"'r'", "'rr'"}) {
        click(on("m"));
        ASSERT_TRUE(becomes("seen", expected));
        // Such a menu must not stay selected after a click, or the next click would only close it
        // and add no second r.
        ASSERT_TRUE(waitFor([&] { return !swing::ask(componentOf("m"), "isSelected", "()Z").toBool(); }));
    }
}

TEST_F(JavaMenusOnScreen, PassingAMenuWithoutItemsIsNoClick) {
    it.run(
        "m = uimenu(f, 'Label', 'Top'); item = uimenu(m, 'Label', 'Item'); r = uimenu(f, 'Label', 'Run', 'Callback', "
        "note('r')); l = uimenu(f, 'Label', 'Last'); last = uimenu(l, 'Label', 'Item');");
    const auto isSelected = [&] { return swing::ask(componentOf("r"), "isSelected", "()Z").toBool(); };
    // Both places are taken before any menu is open, so the moves below follow each other without
    // a new search.
    const ScreenPoint run = on("r"), end = on("l");
    click(on("m"));
    ASSERT_TRUE(shows("item"));
    // While a menu is open, the pointer selects each menu of the bar that it passes. This one has
    // no items to show and is selected without running its callback, and the arrow keys cross it
    // in the same way, so seen is still empty below.
    movePointer(run);
    ASSERT_TRUE(waitFor(isSelected));
    movePointer(end);
    ASSERT_TRUE(shows("last"));
    pressKey(XK_Left);
    ASSERT_TRUE(waitFor(isSelected));
    pressKey(XK_Left);
    ASSERT_TRUE(shows("item"));
    EXPECT_EQ(it.value("seen"), "''");
    pressKey(XK_Right);
    ASSERT_TRUE(waitFor(isSelected));
    // Return, unlike passing by, chooses the selected menu and runs its callback.
    pressKey(XK_Return);
    EXPECT_TRUE(becomes("seen", "'r'"));

    click(on("m"));
    ASSERT_TRUE(shows("item"));
    // A click on it while another menu is open has to count once, neither lost in closing that
    // menu nor doubled.
    click(run);
    EXPECT_TRUE(becomes("seen", "'rr'"));
}

TEST_F(JavaMenusOnScreen, AContextMenuOpensAtThePointer) {
    it.run(
        "c = uicontextmenu('Callback', note('c')); item = uimenu(c, 'Label', 'Item', 'Callback', note('i'));"
        "set(f, 'UIContextMenu', c);");
    const ScreenPoint point = inFigure(100, 200);
    click(point, Button3);
    ASSERT_TRUE(shows("c"));
    EXPECT_EQ(cornerOf(componentOf("c")).x, point.x);
    EXPECT_EQ(cornerOf(componentOf("c")).y, point.y);
    pressKey(XK_Escape);
    ASSERT_TRUE(hides("c"));
    click(point, Button3);  // soon, but this is no double click
    ASSERT_TRUE(shows("c"));
    click(on("item"));
    EXPECT_TRUE(becomes("seen", "'cci'"));

    it.run("set(c, 'Position', [10 20], 'Visible', 'on');");
    ASSERT_TRUE(shows("c"));
    // Position is measured from the edge of the figure, while inFigure counts pixels from 1, so a
    // Position of 10 is pixel 11.
    EXPECT_EQ(cornerOf(componentOf("c")).x, inFigure(11, 20).x);
    // Only one context menu is open at a time: showing the second one closes the first, and
    // Visible has to say so.
    it.run(
        "other = uicontextmenu('Position', [200 200]); uimenu(other, 'Label', 'Other'); set(other, 'Visible', 'on');");
    EXPECT_TRUE(becomes("get(c, 'Visible')", "'off'"));
    ASSERT_TRUE(shows("other"));
    // A click beside the menu closes it, and Visible follows here too.
    click(inFigure(20, 280));
    EXPECT_TRUE(becomes("get(other, 'Visible')", "'off'"));
    it.run("delete(item); set(c, 'Visible', 'on');");
    EXPECT_TRUE(becomes("get(c, 'Visible')", "'off'")) << "it has nothing to show";
    // Menus shown by setting Visible do not run their callback, so seen still holds only the two
    // clicks and the chosen item.
    EXPECT_EQ(it.value("seen"), "'cci'");
}

TEST_F(JavaMenusOnScreen, APressADragAndAReleaseChooseInAContextMenu) {
    it.run(
        "c = uicontextmenu; uimenu(c, 'Label', 'First'); item = uimenu(c, 'Label', 'Second', 'Callback', note('i'));"
        "set(f, 'UIContextMenu', c);");
    movePointer(inFigure(395, 10));  // the menu reaches out of the frame
    press(Button3);
    movePointer(on("item"));
    // The item has to be armed before the button is released, since the release chooses what is
    // armed at that moment.
    EXPECT_TRUE(waitFor([&] { return swing::ask(componentOf("item"), "isArmed", "()Z").toBool(); }));
    release(Button3);
    EXPECT_TRUE(becomes("seen", "'i'"));
    EXPECT_TRUE(hides("c"));
}

TEST_F(JavaMenusOnScreen, ASplitToolHasAButtonAndADropDown) {
    it.run(
        "item = -1; red = zeros(16, 16, 3); red(:, :, 1) = 1; t = uitogglesplittool(uitoolbar(f), 'CData', red, "
        "'OnCallback', note('1'),"
        " 'ClickedCallback', note('c'), 'Callback', 'item = uimenu(t, ''Label'', ''Item'', ''Callback'', "
        "note(''i''));');");
    const ScreenPoint middle = onPartOf("t", button);
    EXPECT_TRUE(waitFor([&] { return pixelAt(middle) == 0xff0000; }));
    // The first click switches the tool on, so the OnCallback adds 1 before the ClickedCallback
    // adds c.
    click(middle);
    ASSERT_TRUE(becomes("seen", "'1c'"));
    click(onPartOf("t", arrow));
    click(on("item"));
    ASSERT_TRUE(becomes("seen", "'1ci'"));

    click(onPartOf("t", arrow));
    // Opening the drop-down runs the callback again, which adds a second item and stores it in
    // item. The wait makes sure that the next line looks at the new one.
    ASSERT_TRUE(becomes("size(get(t, 'Children'), 1)", "2"));
    ASSERT_TRUE(shows("item"));
    click(onPartOf("t", arrow));  // closes it, and does not open it again
    click(middle);
    // This click switches the tool off, so it adds c but no 1. Two children remain, which shows
    // that the click that closed the drop-down did not run its callback a third time.
    ASSERT_TRUE(becomes("seen", "'1cic'"));
    EXPECT_EQ(it.number("size(get(t, 'Children'), 1)"), 2);
}

TEST_F(JavaMenusOnScreen, NoGrabOutlivesAMenuThatIsDeletedAsItOpens) {
    // The callback deletes the whole figure while the submenu is opening, when the open menus may
    // hold the pointer.
    it.run("m = uimenu(f, 'Label', 'Top'); sub = uimenu(m, 'Label', 'Sub', 'Callback', 'delete(f)'); uimenu(sub);");
    click(on("m"));
    click(on("sub"));
    ASSERT_TRUE(becomes("ishandle(f)", it.value("1 == 0")));
    EXPECT_TRUE(waitFor([&] {
        // The X server refuses a grab while another client holds one, so success here means that
        // the menus have let go. The grab has to be given back at once, or it would keep the
        // pointer from everything after it.
        return XGrabPointer(display, DefaultRootWindow(display), False, 0, GrabModeAsync, GrabModeAsync, None, None,
                            CurrentTime) == GrabSuccess;
    }));
    XUngrabPointer(display, CurrentTime);
}

TEST_F(JavaMenusOnScreen, TheDefaultMenusFollowMenuBarAndStandFirst) {
    const std::pair<const char*, const char*> steps[] = {
        {"set(f, 'MenuBar', 'none'); uimenu(f, 'Label', 'Own');", "Own[]"},
        {"set(f, 'MenuBar', 'figure')", "File[] Window[] Help[] Own[]"},
        {"set(f, 'WindowStyle', 'modal')", ""},
        {"set(f, 'WindowStyle', 'normal')", "File[] Window[] Help[] Own[]"},
    };
    // The brackets are empty because the default menus get their entries only when they open. A
    // modal window shows no bar at all, not even for the figure's own menu, and both kinds return
    // with the normal style.
    for (const auto& [script, expected] : steps) {
        it.run(script);
        EXPECT_EQ(barEntries(), expected) << script;
    }
    // The default menus are not children of the figure, so a script finds only its own one.
    EXPECT_EQ(it.number("size(get(f, 'Children'), 1)"), 1);

    swing::Calls calls({"addMenu"});
    it.run("figure('MenuBar', 'none'); drawnow");
    EXPECT_EQ(calls.take(), "") << "not even for a moment";
}

TEST_F(JavaMenusOnScreen, ALabelKeepsItsWordsApartAtALineEnd) {
    it.run("set(f, 'MenuBar', 'none'); uimenu(f, 'Label', ['Two' char(10) 'words']);");
    // The line end in the label becomes a blank, as an entry of the bar has one line.
    EXPECT_EQ(barEntries(), "Two words[]");
}

TEST_F(JavaMenusOnScreen, TheDefaultMenusSayInTheWindowWhatServesInstead) {
    constexpr int file = 0, print = 6, properties = 7;
    it.run("set(f, 'MenuBar', 'figure');");
    for (const int item : {print, properties}) {
        chooseDefault(file, item);
        // Two windows are the figure and the message that the item opened.
        ASSERT_TRUE(waitFor([&] { return managedWindows() == 2; }));
        // Return is pressed again at each try, because the message may not have the keyboard yet
        // when it appears.
        EXPECT_TRUE(waitFor([&] { return pressKey(XK_Return), managedWindows() == 1; }));
    }
    it.takeWarnings();  // for the terminal
}

TEST_F(JavaMenusOnScreen, TheDefaultMenusWork) {
    constexpr int file = 0, window = 1, close = 2;
    // With this function in place a request to close is only noted and the figure stays for the
    // rest of the test.
    it.run("set(f, 'MenuBar', 'figure', 'CloseRequestFcn', note('c'));");
    chooseDefault(file, close);
    ASSERT_TRUE(becomes("seen", "'c'"));
    // File was opened above and has its entries now. Window and Help have not been opened and are
    // still empty.
    EXPECT_EQ(barEntries(),
              "File[New[Q-File Figure] Open... Close (Save) Save As... Page Position... Print... "
              "Properties...] Window[] Help[]");
    // After the menu closes, the canvas has to own the keyboard again before a shortcut can be
    // sent to it.
    ASSERT_TRUE(waitFor([&] {
        const java::Ref canvas = swing::canvasOf(gf_window(objectOf("f")));
        return swing::ask(canvas, "isFocusOwner", "()Z").toBool();
    }));
    pressKey(XK_w, XK_Control_L);
    ASSERT_TRUE(becomes("seen", "'cc'"));
    it.run("uimenu(uimenu(f), 'Accelerator', 'w', 'Callback', note('w'));");
    pressKey(XK_w, XK_Control_L);
    ASSERT_TRUE(becomes("seen", "'ccw'")) << "the figure's own menu takes the key";

    it.run(
        "figure('Visible', 'off'); g = figure('Position', [601 201 200 100], 'NumberTitle', 'off', 'Name', 'R&D');"
        "set(f, 'NumberTitle', 'off', 'Name', 'First'); drawnow; figure(f); drawnow");
    ASSERT_TRUE(waitFor([&] { return swing::isShowing(swing::canvasOf(gf_window(objectOf("g")))); }));
    // The hidden figure is not listed and the first entry is g, so choosing it makes g the current
    // figure.
    chooseDefault(window, 0);
    EXPECT_TRUE(becomes("gcf", it.value("g")));
    // The name keeps its ampersand, which in a menu label would otherwise mark the letter after
    // it.
    EXPECT_EQ(swing::entriesOf(swing::popupOf(swing::childOf(menuBar(), window))), "R&D First");
}

}  // namespace
