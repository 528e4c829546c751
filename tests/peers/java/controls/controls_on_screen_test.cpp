// Controls and the editor of texts in a frame on a screen, with real pointer and key input.
#include "figure/figure_data.h"

#include "tests/support/frame_on_screen.h"

namespace {

// Drives controls with real pointer and key events. Pixels tell when something is drawn, and
// script variables tell what the program made of it. make creates h in the script; the tests then
// click at points counted from the lower left of the figure, type, and compare script values with
// becomes. Input takes time to arrive, so a test waits for the keyboard to reach a control before
// it types there, while the tests about haste send their keys with no wait in between.
struct ControlsOnScreen : FrameOnScreen {
    // Makes h, whose Callback counts in n, and waits until it is seen.
    void make(const std::string& settings, const std::string& position = "[21 201 200 24]") {
        it.run("n = 0; h = uicontrol('Position', " + position + ", 'Callback', 'n = n + 1;', " + settings +
               "); drawnow");
        // Needs a control that covers (30, 212), as the default Position does with x from 21 to
        // 220 and y from 201 to 224. A failed ASSERT_TRUE leaves make alone, and the test goes on.
        ASSERT_TRUE(waitFor([&] { return pixelAt(inFigure(30, 212)) != 0x0000ff; }));
    }
    void drag(ScreenPoint from, ScreenPoint to) {
        movePointer(from);
        press();
        movePointer(to);
    }
};

TEST_F(ControlsOnScreen, ButtonsTakeClicksAndTheSpaceBar) {
    for (const std::string style : {"pushbutton", "togglebutton", "checkbox", "radiobutton"}) {
        SCOPED_TRACE(style);
        make("'Style', '" + style + "', 'String', 'Button'");
        click(inFigure(30, 212));
        // A push button is back at 0 after the click, while the other three styles stay at 1. The
        // space bar acts as a second click, hence [2 0] for all four below.
        EXPECT_TRUE(becomes("[n get(h, 'Value')]", style == "pushbutton" ? "[1 0]" : "[1 1]"));
        awaitKeyboardIn("h");
        type(" ");
        EXPECT_TRUE(becomes("[n get(h, 'Value')]", "[2 0]"));
        // Uncovers the blue again. Otherwise the wait in the next make would end at once on the
        // old control.
        it.run("delete(h); drawnow");
    }
}

TEST_F(ControlsOnScreen, ASliderStepsAndIsDragged) {
    make("'Style', 'slider', 'Max', 100");
    // Hits the arrow at the right end. One step is 1 in the range from 0 to 100, so Value equals
    // the count of Callbacks even if the arrow repeats while it is held.
    click(inFigure(213, 212));
    EXPECT_TRUE(becomes("get(h, 'Value') >= 1 && get(h, 'Value') == n", "true"));
    it.run("set(h, 'Value', 0); n = 0; drawnow");
    // Grabs the thumb where Value 0 puts it, right of the left arrow, and pulls it past the
    // control's end at 220, so that Value stops at Max. The button stays down until release.
    drag(inFigure(42, 212), inFigure(300, 212));
    EXPECT_TRUE(becomes("[n get(h, 'Value')]", "[0 100]")) << "the Callback waits for the release";
    release();
    EXPECT_TRUE(becomes("n", "1"));

    it.run("set(h, 'Position', [21 21 20 200], 'Value', 50); drawnow");
    click(inFigure(30, 213));
    EXPECT_TRUE(becomes("get(h, 'Value') > 50", "true")) << "Max is at the top";
}

TEST_F(ControlsOnScreen, AnEditFieldIsConfirmedByReturnAndByLeavingIt) {
    make("'Style', 'edit'");
    click(inFigure(100, 212));
    awaitKeyboardIn("h");
    type("Hi");
    pressKey(XK_Return);
    EXPECT_TRUE(becomes("{n get(h, 'String')}", "{1 'Hi'}"));
    type("!");
    click(inFigure(300, 50));
    EXPECT_TRUE(becomes("{n get(h, 'String')}", "{2 'Hi!'}"));
    awaitKeyboardIn("f");
}

// As in a chat that tells that it is sending
TEST_F(ControlsOnScreen, WhatIsTypedDuringACallbackIsSentWhenTheFigureCloses) {
    make("'Style', 'edit'");
    // Replaces the Callback from make by one that notes the String, shows 'Wait' for a second and
    // clears the field. n rises at its very end, so it also tells that the pause is over.
    it.run(
        "seen = ''; set(f, 'CloseRequestFcn', ''); set(h, 'Callback', 'seen = [seen get(h, ''String'') ''|''];"
        "set(h, ''String'', ''Wait''), pause(1), set(h, ''String'', ''''), n = n + 1;'); uicontrol(h)");
    awaitKeyboardIn("h");
    // x arrives while the Callback for 'a' pauses and has to outlast both Strings that are set
    // there. The request to close then finds it unconfirmed and sends it, which adds 'x|'.
    for (const KeySym key : {XK_a, XK_Return, XK_x}) changeKey(key, true), changeKey(key, false);
    EXPECT_TRUE(becomes("n", "1"));
    awaitAnswers();
    it.run("post(f, 'close')");
    EXPECT_TRUE(becomes("seen", "'a|x|'"));
}

// As when the Callback of a postcode sets the town
TEST_F(ControlsOnScreen, TypingAfterTabReplacesAlsoATextThatIsSetThen) {
    make("'Style', 'edit'");
    it.run("g = uicontrol('Style', 'edit', 'Position', [21 101 100 24]); drawnow; uicontrol(h)");
    awaitKeyboardIn("h");
    pressKey(XK_Tab);
    awaitKeyboardIn("g");
    // Nothing is typed in g yet. The new text has to be replaced as a whole by the next key, or
    // Leeds would be added to London.
    it.run("set(g, 'String', 'London')");
    type("Leeds");
    pressKey(XK_Return);
    EXPECT_TRUE(becomes("get(g, 'String')", "'Leeds'"));
}

// As in an order entry: the keys follow each other without a pause.
TEST_F(ControlsOnScreen, KeysGoWhereACallbackLeads) {
    const PatientKeys patient;
    KeySym accent = XK_dead_acute;
    XChangeKeyboardMapping(display, 253, 1, &accent, 1);
    make("'Style', 'edit'");
    it.run(
        "g = uicontrol('Style', 'edit', 'Position', [21 101 100 24], 'Callback', 'n = n + 1;');"
        "go = 'n = n + 1; uicontrol(g)'; set(h, 'Callback', go); b = uicontrol('Callback', go);"
        "uimenu(uimenu(f, 'Label', '&Go'), 'Label', '&On', 'Callback', go); drawnow");
    // The counts are lower bounds. By the menu there are three Callbacks: leaving h confirms '5',
    // the item acts, and Return confirms '7' in g. The accent and the e after it make one
    // character.
    const struct {
        const char *name, *from;
        std::vector<KeySym> keys;
        const char *callbacks, *typed;
    } ways[] = {
        {"by Return", "h", {XK_5, XK_Return, XK_7, XK_Return}, "n >= 2", "{'5' '7'}"},
        {"by a menu", "h", {XK_5, XK_Alt_L, XK_o, XK_7, XK_Return}, "n >= 3", "{'5' '7'}"},
        {"by the space bar", "b", {XK_space, XK_a, accent, XK_e, XK_y, XK_Return}, "n >= 2", "{'' 'aéy'}"},
    };
    for (const auto& way : ways) {
        it.run(std::string("set(h, 'String', ''); set(g, 'String', ''); uicontrol(") + way.from + ")");
        awaitKeyboardIn(way.from);
        it.run("n = 0;");
        for (const KeySym key : way.keys)
            for (const bool down : {true, false}) {
                changeKey(key, down);
                // G goes down while Alt is held and so opens the menu Go by its mnemonic. The o
                // that follows picks On.
                if (key == XK_Alt_L) changeKey(XK_g, down);
            }
        stayBusy();  // the toolkit would lose an accent that it reads while the keyboard moves
        EXPECT_TRUE(becomes(way.callbacks, "true"));
        awaitAnswers();
        EXPECT_EQ(it.value("{get(h, 'String') get(g, 'String')}"), way.typed) << way.name;
    }
}

TEST_F(ControlsOnScreen, AClickDoesNotOvertakeKeysThatWaitForACallback) {
    make("'Style', 'edit'");
    it.run("g = uicontrol('Style', 'edit', 'Position', [21 101 100 24]); drawnow; uicontrol(h)");
    awaitKeyboardIn("h");
    movePointer(inFigure(60, 112));
    for (const KeySym key : {XK_a, XK_Return, XK_b}) changeKey(key, true), changeKey(key, false);
    for (const bool down : {true, false}) XTestFakeButtonEvent(display, Button1, down, CurrentTime);
    stayBusy();
    awaitKeyboardIn("g");
    // b was typed before the click, so it belongs to h. Had the click overtaken it, g would hold
    // it.
    EXPECT_TRUE(becomes("{get(h, 'String') get(g, 'String')}", "{'ab' ''}"));
}

TEST_F(ControlsOnScreen, CallbacksOfTheFigureSeeWhatWasTyped) {
    make("'Style', 'edit'");
    // The axes fill the lower half, so the click at (300, 50) calls both the WindowButtonDownFcn
    // and the ButtonDownFcn. Each notes the String of h, though no Return has confirmed it.
    it.run(
        "seen = {}; note = 'seen = [seen {get(h, ''String'')}];'; axes('Position', [0 0 1 0.5], 'ButtonDownFcn', note);"
        "set(f, 'WindowButtonDownFcn', note, 'CloseRequestFcn', note); drawnow");
    click(inFigure(100, 212));
    awaitKeyboardIn("h");
    it.run("seen = {};");
    type("a");
    click(inFigure(300, 50));
    EXPECT_TRUE(becomes("seen", "{'a' 'a'}"));
    click(inFigure(100, 212));
    awaitKeyboardIn("h");
    it.run("seen = {};");
    pressKey(XK_End);
    type("b");
    pressKey(XK_F4, XK_Alt_L);
    EXPECT_TRUE(becomes("seen", "{'ab'}"));
}

TEST_F(ControlsOnScreen, AListTakesClicksKeysAndADoubleClick) {
    make("'Style', 'listbox', 'String', 'a|b|c', 'Max', 2, 'FontUnits', 'pixels', 'FontSize', 16", "[21 141 100 100]");
    it.run("types = ''; set(h, 'Callback', 'n = n + 1; types = [types '' '' get(f, ''SelectionType'')];')");
    // This is 30 pixels below the top edge, in the second row with a font of 16 pixels. The first
    // click counts as 'normal' and the second as 'open', each with its own Callback.
    doubleClick(inFigure(60, 210));
    EXPECT_TRUE(becomes("{get(h, 'Value') types}", "{2 ' normal open'}"));
    awaitKeyboardIn("h");
    pressKey(XK_Down, XK_Shift_L);
    EXPECT_TRUE(becomes("{n get(h, 'Value') get(f, 'SelectionType')}", "{3 [2 3] 'normal'}"));
}

TEST_F(ControlsOnScreen, APopupMenuOpensInItsColoursAndTakesAChoice) {
    make("'Style', 'popupmenu', 'String', 'a|b|c', 'FontUnits', 'pixels', 'FontSize', 16, 'BackgroundColor', 'g'");
    click(inFigure(100, 212));
    // The list opens below the control, whose lower edge is at 201. Green at 170 shows that it is
    // open, and the click there takes the second entry.
    ASSERT_TRUE(waitFor([&] { return pixelAt(inFigure(100, 170)) == 0x00ff00; }));
    click(inFigure(100, 170));
    EXPECT_TRUE(becomes("[n get(h, 'Value')]", "[1 2]"));
}

TEST_F(ControlsOnScreen, KeysInAnOpenPopupMenuChooseOnlyWithReturn) {
    make("'Style', 'popupmenu', 'String', 'one|two|three|four', 'FontUnits', 'pixels', 'FontSize', 16");
    const auto open = [&] {
        click(inFigure(100, 212));
        return waitFor([&] { return pixelAt(inFigure(100, 170)) != 0x0000ff; });
    };
    // The rows act on one control, so n and Value carry over: Escape leaves the [1 3] of the first
    // row, and f with Return goes on to 'four'.
    const struct {
        std::vector<KeySym> keys;
        const char* result;
    } cases[] = {
        {{XK_Down, XK_Down, XK_Return}, "[1 3]"},
        {{XK_Up, XK_Escape}, "[1 3]"},
        {{XK_f, XK_Escape}, "[1 3]"},
        {{XK_f, XK_Return}, "[2 4]"},
    };
    for (const auto& c : cases) {
        ASSERT_TRUE(open());
        for (const KeySym key : c.keys) pressKey(key);
        // Blue again means that the list is closed, so that the next click opens it afresh.
        ASSERT_TRUE(waitFor([&] { return pixelAt(inFigure(100, 170)) == 0x0000ff; }));
        EXPECT_TRUE(becomes("[n get(h, 'Value')]", c.result));
    }
}

TEST_F(ControlsOnScreen, PressesThatAControlDoesNotTakeReachItsButtonDownFcn) {
    make("'ButtonDownFcn', 'down = down + 1;'");
    it.run("down = 0;");
    click(inFigure(30, 212), Button3);
    EXPECT_TRUE(becomes("{n down get(f, 'SelectionType')}", "{0 1 'alt'}"));
    it.run("set(h, 'Enable', 'inactive'); drawnow");
    click(inFigure(100, 212));
    EXPECT_TRUE(becomes("{n down get(f, 'CurrentPoint')}", "{0 2 [100 212]}"));
}

TEST_F(ControlsOnScreen, TabGoesRoundTheControlsInTheOrderOfTheirCreation) {
    make("'Style', 'edit'");
    // Tab passes over the text, and c comes last although it stands beside h. An order by place
    // would give h, c, b.
    it.run(
        "b = uicontrol('Style', 'popupmenu', 'String', 'a|b'); uicontrol('Style', 'text', 'Position', [21 101 60 20]);"
        "c = uicontrol(uipanel('Units', 'pixels', 'Position', [241 191 120 50])); drawnow");  // beside h, above b
    click(inFigure(100, 212));
    for (const char* control : {"h", "b", "c", "h"}) {
        awaitKeyboardIn(control);
        pressKey(XK_Tab);
    }
}

TEST_F(ControlsOnScreen, TabEntersAFormUnlessTheFigureListensToKeys) {
    it.run("h = uicontrol('Style', 'edit', 'Position', [20 200 80 20]); uicontrol; key = ''; drawnow");
    awaitKeyboardIn("f");
    pressKey(XK_Tab);
    type("ab");
    pressKey(XK_Return);
    EXPECT_TRUE(becomes("get(h, 'String')", "'ab'"));
    click(inFigure(300, 50));
    it.run("set(f, 'KeyPressFcn', 'key = [key get(f, ''CurrentKey'') '' ''];')");
    pressKey(XK_Tab);
    type("c");
    EXPECT_TRUE(becomes("key", "'tab c '"));
}

TEST_F(ControlsOnScreen, ReturnPressesTheDefaultButton) {
    make("'String', 'OK'");
    figureSetDefaultButton(objectOf("f"), objectOf("h"));
    awaitKeyboardIn("f");
    pressKey(XK_Return);
    EXPECT_TRUE(becomes("n", "1"));
}

TEST_F(ControlsOnScreen, ATextIsEditedWhereItStands) {
    awaitKeyboardIn("f");
    it.run(
        "axes('Position', [0 0 1 1]); t = text(0.5, 0.5, 'ab', 'ButtonDownFcn', 'set(t, ''Editing'', ''on'')',"
        "'HorizontalAlignment', 'center'); drawnow");
    click(inFigure(200, 150));
    ASSERT_TRUE(becomes("get(t, 'Editing')", "'on'"));
    settle();
    type("c");
    pressKey(XK_Escape);
    EXPECT_TRUE(becomes("{get(t, 'Editing') get(t, 'String')}", "{'off' 'abc'}"));
    awaitKeyboardIn("f");

    // At the edge all of the editor is shown: the grey lines above and below the text.
    it.run("set(t, 'Position', [0.5 0 0], 'VerticalAlignment', 'top', 'Editing', 'on')");
    // The text hangs down from the lower edge of the figure, so an editor at its place would be
    // out of sight. One column of pixels is searched for both lines.
    EXPECT_TRUE(waitFor([&] {
        int lines = 0;
        for (int y = 1; y < 40; ++y) lines += pixelAt(inFigure(200, y)) == 0x808080;
        return lines == 2;
    }));
}

}  // namespace
