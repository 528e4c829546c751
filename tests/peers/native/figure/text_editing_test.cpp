// Texts edited in place, the clipboard commands, and a figure that moves to another display.
#include "include/internal/text_editing.h"
#include "include/internal/menu_services.h"
#include "include/internal/plot_services.h"
#include "platform/window/drawing/colors.h"
#include "platform/window/text/glyphs.h"

#include "tests/support/on_screen.h"
#include "tests/support/scratch_folder.h"

#include <Xm/Text.h>

namespace {

// A 400 by 300 pixel figure is filled by an axes with limits 0 to 1, so the text at (0.25, 0.5)
// starts at pixel 100, 150. Red letters on green let the tests find ink by colour, and a click on
// the text turns editing on through its ButtonDownFcn.
class TextEditing : public OnScreen {
protected:
    void SetUp() override {
        OnScreen::SetUp();
        run("a = axes('Position', [0 0 1 1], 'XLim', [0 1], 'YLim', [0 1], 'Color', 'none'); set(f, 'Color', 'g');"
            "t = text(0.25, 0.5, 'abc', 'FontSize', 20, 'Color', 'r', 'ButtonDownFcn', 'set(gcbo, ''Editing'', "
            "''on'')');");
    }
    void run(const std::string& script) {
        it.run(script);
        settle();
    }
    // Looked up at each call, because a figure on another display has another shell. It may be
    // null, which isBoxShown checks first.
    Widget box() { return windowOf("f")->editBox; }
    bool isBoxShown() { return box() && XtIsManaged(box()); }
    std::string stateOf(const std::string& text) { return it.value("get(" + text + ", {'String', 'Editing'})"); }
};

TEST_F(TextEditing, StartsWhereTheClickIsAndEndsWithEscape) {
    run("keys = 0; set(f, 'KeyPressFcn', 'keys = keys + 1;')");
    movePointer(inFigure(103, 150));
    // CurrentTime is 0, which here means no delay, and nothing settles between press and release.
    for (const bool down : {true, false}) XTestFakeButtonEvent(display, Button1, down, CurrentTime);  // a quick click
    settle();
    ASSERT_TRUE(isBoxShown());
    // The click at 103 is just right of the text's left end at 100, so the caret stands before the
    // a, and X and Return go in front of abc.
    type("X");
    pressKey(XK_Return);
    EXPECT_EQ(stateOf("t"), "{'abc' 'on'}");
    pressKey(XK_Escape);
    EXPECT_FALSE(isBoxShown());
    // Two lines come back as a char matrix with rows of equal length, hence the two blanks after
    // X. The expected side is evaluated too, so that both are printed alike.
    EXPECT_EQ(stateOf("t"), it.value("{['X  '; 'abc'], 'off'}"));
    EXPECT_GT(it.pixels("f").count(0xff0000), 0);
    EXPECT_EQ(it.number("keys"), 0);
    type("k");
    EXPECT_EQ(it.number("keys"), 1) << "the figure has the keyboard again";
}

TEST_F(TextEditing, KeepsWhatWasTypedHoweverItEnds) {
    const ScratchFolder folder;
    // The move to another figure has to stay last: the click and isBoxShown look at f, which the
    // text has left by then.
    const std::function<void()> endings[] = {
        [&] { run("set(t, 'Editing', 'off')"); },
        [&] { click(inFigure(300, 50)); },
        [&] { run("post(t, 'action')"); },
        [&] { run("print '" + folder / "a.png" + "'"); },
        [&] { run("set(t, 'Parent', axes('Parent', figure))"); },
    };
    for (const auto& end : endings) {
        SCOPED_TRACE(&end - endings);
        // Editing started by the property has the caret at the end, so the key d makes abcd.
        run("set(t, 'String', 'abc', 'Editing', 'on'); post(t, 'key', 'd');");
        end();
        EXPECT_EQ(stateOf("t"), "{'abcd' 'off'}");
        EXPECT_FALSE(isBoxShown());
    }
}

TEST_F(TextEditing, MovesOnToTheNextText) {
    run("set(t, 'Editing', 'on'); post(t, 'key', 'd'); u = text(0.5, 0.2, {'new'}, 'Parent', a, 'Editing', 'on');");
    EXPECT_EQ(stateOf("t"), "{'abcd' 'off'}");
    EXPECT_EQ(stateOf("u"), "{{'new'} 'on'}");
    // An action with a string replaces the whole text and ends editing; a String that was a cell
    // stays one.
    run("post(u, 'action', 'newer')");
    EXPECT_EQ(stateOf("u"), "{{'newer'} 'off'}");
}

TEST_F(TextEditing, BoxFollowsTheText) {
    run("set(t, 'Editing', 'on', 'HorizontalAlignment', 'right')");
    const int edge = inWidget(box(), 1).x;
    type("wider");
    EXPECT_NEAR(inWidget(box(), 1).x, edge, 3);
    // Halving XLim puts 0.25 at 0.25 / 0.5 * 400 = 200 instead of 100, so the box has to move 100
    // pixels to the right.
    run("set(a, 'XLim', [0 0.5])");
    EXPECT_NEAR(inWidget(box(), 1).x, edge + 100, 3);
    run("set(t, 'String', 'other', 'BackgroundColor', 'b')");
    EXPECT_EQ(pixelAt(inWidget(box(), 0, 0)), 0x0000ffu);
    pressKey(XK_Escape);
    EXPECT_EQ(stateOf("t"), "{'other' 'off'}");
}

TEST_F(TextEditing, ShowsLettersThatTheFontLacks) {
    run("set(t, 'String', 'W\u2713\u2713\u2713', 'Editing', 'on')");
    Position start = 0, end = 0, y = 0;
    // Positions count characters, not bytes: 1 is behind the W and 4 behind the third check mark,
    // though each mark takes three bytes in UTF-8.
    XmTextPosToXY(box(), 1, &start, &y);
    XmTextPosToXY(box(), 4, &end, &y);
    EXPECT_GT(end - start, 30);
    Dimension width = 0;
    XtVaGetValues(box(), XmNwidth, &width, nullptr);
    EXPECT_GE(width, end);
}

TEST_F(TextEditing, ShowsWholeLettersAlsoAtTheLowerEdge) {
    // Counts pixels whose red part exceeds 0x80 while the box is open, anchored 0.02 * 300 = 6
    // pixels above the lower edge. The green ground has no red, so only the letters count.
    const auto inkOf = [&](const char* text) {
        run("set(t, 'Position', [0.5 0.02 0], 'String', '" + std::string(text) + "', 'Editing', 'on')");
        int ink = 0;
        for (const uint32_t pixel : it.pixels("f").pixels) ink += pixel >> 16 > 0x80;
        run("set(t, 'Editing', 'off')");
        return ink;
    };
    run("set(t, 'VerticalAlignment', 'baseline')");
    EXPECT_GT(inkOf("Ü"), inkOf("U") + 4);
    Dimension height = 0;
    Position top = 0;
    // Aligned at its top, the text would hang below an anchor 6 pixels from the edge, so the box
    // has to move up to keep its full height inside the 300 pixels.
    run("set(t, 'VerticalAlignment', 'top', 'Editing', 'on')");
    XtVaGetValues(box(), XmNheight, &height, XmNy, &top, nullptr);
    EXPECT_GE(height, uiGetDeviceFont(windowOf("f")->window, get_text_font(objectOf("t")))->size / 64);
    EXPECT_LE(top + height, 300);
}

TEST_F(TextEditing, LeavesTheTextWhereItIs) {
    for (const char* alignment : {"top", "cap", "middle", "baseline", "bottom"}) {
        run("set(t, 'VerticalAlignment', '" + std::string(alignment) + "')");
        // Compares where the text is drawn with where the same string would be edited; a larger
        // difference would show as a jump when editing starts.
        zkrect drawn, edited;
        get_text_pixel_extent(objectOf("t"), &drawn);
        GetObjectTextBounds(objectOf("t"), "abc", &edited);
        EXPECT_NEAR(edited.top, drawn.top, 1) << alignment;
    }
}

TEST_F(TextEditing, SurvivesDeletion) {
    for (const std::string gone : {"t", "get(t, 'Parent')", "g"})
        run("g = figure; t = text(0, 0, 'a', 'Editing', 'on'); post(t, 'key', 'b'); delete(" + gone + ")");
}

TEST_F(TextEditing, TellsEditorsOfTheText) {
    TextEditInfo info;
    run("set(t, 'String', {'a', 'b'})");
    GetObjectTextInfo(objectOf("t"), &info);
    EXPECT_STREQ(info.string, "a\nb");
    utFree(info.string);
    // Neither the text nor the axes has a colour behind the letters, so the figure's green is
    // reported.
    EXPECT_EQ(packedColor(*info.background), 0x00ff00u);
    EXPECT_NEAR((info.bounds.top + info.bounds.bottom) / 2, 150, 2);

    it.watch("t");
    UpdateObjectText(objectOf("t"), "a\nb");
    UpdateObjectText(objectOf("t"), nullptr);
    EXPECT_EQ(std::ranges::count(it.takeEvents(), "set String"), 0);
    UpdateObjectText(objectOf("t"), "c");
    EXPECT_EQ(std::ranges::count(it.takeEvents(), "set String"), 1);
    EXPECT_THROW(UpdateObjectText(objectOf("a"), "c"), Tavrin::QException);
}

TEST_F(TextEditing, HasTheClipboardCommands) {
    run("set(t, 'Editing', 'on')");
    // Each step works on what the one before left: EditCut empties the box and fills the
    // clipboard, and the two pastes then give abcd twice.
    const std::pair<const char*, const char*> steps[] = {
        {"EditCopy", "abcd"},      {"EditSelectAll", "abcd"},     {"EditCut", ""},   {"EditPaste", "abcd"},
        {"EditPaste", "abcdabcd"}, {"EditSelectAll", "abcdabcd"}, {"EditClear", ""},
    };
    type("d");
    for (const auto& [option, expected] : steps) {
        runUiMenuFcnOption(windowOf("f")->window, option);
        settle();
        char* shown = XmTextGetString(box());
        EXPECT_STREQ(shown, expected) << "after " << option;
        XtFree(shown);
    }
}

TEST_F(TextEditing, GoesWithItsFigureToAnotherDisplay) {
    static const VirtualDisplay other;  // the connection to it stays open
    // The value in first is printed with its quotes and goes into the later script as it is;
    // second is a bare name that needs them added.
    const std::string first = it.value("get(f, 'XDisplay')"), second = getenv("DISPLAY");
    run("set(t, 'Editing', 'on'); post(t, 'key', 'd'); set(f, 'XDisplay', '" + second + "')");
    EXPECT_NE(XtDisplay(windowOf("f")->shell), display);
    EXPECT_EQ(it.value("get(f, {'Position', 'XVisualMode'})"), "{[101 201 400 300] 'auto'}");
    // The move stored the d, so an e typed on the new display gives abcde.
    run("set(t, 'Editing', 'on'); post(t, 'key', 'e'); post(t, 'action')");
    EXPECT_EQ(stateOf("t"), "{'abcde' 'off'}");
    run("set(f, 'XDisplay', " + first + ")");
    EXPECT_EQ(XtDisplay(windowOf("f")->shell), display);
}

}  // namespace
