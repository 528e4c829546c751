// Controls on a screen, worked with the pointer and the keyboard.
#include "include/native_controls.h"
#include "object_model/object_deletion.h"
#include "ui/display_managers/display_manager.h"

#include "peers/native/controls/control_record.h"
#include "peers/native/widget_arguments.h"
#include "tests/support/on_screen.h"

#include <atomic>
#include <thread>

#include <Xm/Display.h>
#include <Xm/RowColumn.h>
#include <Xm/Text.h>

using namespace qv::native;

namespace {

// Runs scripts that make uicontrols in a figure f, works them with pointer and key events or with
// posted input, and compares what the script sees with the widgets' resources and the pixels. The
// usual path goes from an event through the widget to the Callback, which leaves its traces in the
// script variables n and seen. These live in the interpreter together with h, so a second make
// starts the count anew but does not delete the control made before. Events and pixels need a
// settled display, hence the calls of settle or drawnow before a look. The last test stops the
// display for good and has to stay behind the others.
struct ControlOnScreen : OnScreen {
    // Makes the control h, whose Callback counts in n and keeps the Value that it sees.
    void make(const std::string& settings) {
        // The settings come after Position and Callback, so a test can replace either by naming it
        // again. Quotes are doubled because the Callback is a string within the script.
        it.run(
            "n = 0; seen = []; h = uicontrol(f, 'Position', [21 101 200 24], 'Callback', "
            "'n = n + 1; seen = get(h, ''Value'');', " +
            settings + ");");
        settle();
    }
    // Looks the widget up at each call, so the result stays right when h names a new control or
    // its widget has been replaced.
    Widget widget(const std::string& control = "h") { return ui_GetControlWidget(objectOf(control)); }
    // The place is given in fractions of the widget's width and height, so 0.5 and 0.5 mean its
    // middle.
    void clickOn(const std::string& control, double across = 0.5, double down = 0.5) {
        click(inWidget(widget(control), across, down));
    }
    // Sends the whole click at once, as the menu closes again when the button is held for longer than a click.
    void openPopupMenu() {
        movePointer(inWidget(widget()));
        // Press and release are sent one after the other with no wait between them; only then does
        // settle let the toolkit handle both.
        for (const bool down : {true, false}) XTestFakeButtonEvent(display, Button1, down, CurrentTime);
        settle();
        it.run("pause(0.3)");  // or the menu takes the next click for part of this one
    }
    // Counts from 1 at the first visible row, not at the first item, so after scrolling to item 3
    // row 1 is item 3.
    ScreenPoint row(int number) {  // of the list h
        const ScreenPoint top = inWidget(widget(), 0.3, 0);
        // Aims at the middle of a row, an odd number of half rows below the top. With a height of
        // 80 and 4 visible items, row 2 lies at 3 + 3 * 80 / 9 = 29. The product comes before the
        // integer division, which would otherwise lose the fraction for each half row.
        return {top.x, top.y + 3 +
                           (2 * number - 1) * resourceOf<Dimension>(widget(), XmNheight) /
                               (2 * resourceOf<int>(widget(), XmNvisibleItemCount) + 1)};
    }
    static std::string labelOf(Widget label) {  // its first line
        // XtGetValues hands out a copy of a label's string, so it is owned here and freed on
        // return.
        const MotifString string(resourceOf<XmString>(label, XmNlabelString), XmStringFree);
        char* text = nullptr;
        const bool hasText = XmStringGetLtoR(string.get(), const_cast<char*>(XmFONTLIST_DEFAULT_TAG), &text);
        // Takes over the text before the result is chosen. If there is none, the pointer is null
        // and XtFree is not called. The returned string is built before this owner goes.
        const std::unique_ptr<char, void (*)(char*)> owned(text, XtFree);
        return hasText ? text : "";
    }
    // Leaves the XmString itself to the caller, because the items of a list belong to the widget;
    // only the text made from it is freed here.
    static std::string textOf(XmString string) {
        const std::unique_ptr<void, void (*)(void*)> text(
            XmStringUnparse(string, nullptr, XmCHARSET_TEXT, XmCHARSET_TEXT, nullptr, 0, XmOUTPUT_ALL),
            [](void* owned) { XtFree(static_cast<char*>(owned)); });
        return text ? static_cast<char*>(text.get()) : "";
    }
    // Joins the positions, which count from 1, without a separator: items 1 and 3 give "13". That
    // is unambiguous as long as the positions have one digit.
    std::string selection() {
        // The array belongs to the list widget, so it is read at once and not freed.
        const auto* first = resourceOf<unsigned*>(widget(), XmNselectedPositions);
        std::string text;
        for (int i = 0; i < resourceOf<int>(widget(), XmNselectedPositionCount); ++i) text += std::to_string(first[i]);
        return text;
    }
};

}  // namespace

TEST_F(ControlOnScreen, PushButtonIsAtMaxInsideItsCallback) {
    make("'Max', 5");
    clickOn("h");
    // The Value is Max only while the Callback runs: seen has kept the 5, and reading it
    // afterwards gives 0 again.
    EXPECT_EQ(it.value("{n seen get(h, 'Value')}"), "{1 5 0}");
    // The click has given the button the keyboard, so the space bar works it as well.
    pressKey(XK_space);
    EXPECT_EQ(it.number("n"), 2);
    // Pressed on the button but released outside it, which must not count as a click; n stays at
    // 2.
    press();
    movePointer(inFigure(300, 250));
    release();
    EXPECT_EQ(it.number("n"), 2) << "released beside it";
}

// Motif's drag and drop would keep the server from serving any other program meanwhile.
TEST_F(ControlOnScreen, IsNotDraggedWithTheMiddleButton) {
    make("'String', 'Label'");
    // Reports the failure and also refuses the drag, so that a failing test does not go on to
    // start one.
    const XtCallbackProc refuse = [](Widget, XtPointer, XtPointer data) {
        ADD_FAILURE() << "a drag was started";
        static_cast<XmDragStartCallbackStruct*>(data)->doit = False;
    };
    // The callback sits on the display's own object, not on the control, and would outlive this
    // test. Removing it takes the same function and the same client data as adding it.
    XtAddCallback(XmGetXmDisplay(display), XmNdragStartCallback, refuse, nullptr);
    movePointer(inWidget(widget()));
    press(Button2);
    movePointer(inFigure(300, 250));
    release(Button2);
    XtRemoveCallback(XmGetXmDisplay(display), XmNdragStartCallback, refuse, nullptr);
}

TEST_F(ControlOnScreen, TogglesChangeBetweenMinAndMax) {
    for (const std::string style : {"togglebutton", "radiobutton", "checkbox"}) {
        // A Value equal to Min is the state that is off, so the three changes below must give 7, 2
        // and 7.
        make("'Style', '" + style + "', 'Min', 2, 'Max', 7, 'Value', 2");
        clickOn("h");
        EXPECT_EQ(it.value("{n seen}"), "{1 7}") << style;
        clickOn("h", 0.2);
        EXPECT_EQ(it.value("{n seen}"), "{2 2}") << style;
        pressKey(XK_space);
        EXPECT_EQ(it.value("{n seen}"), "{3 7}") << style;
        // A change from the script has to reach the widget too, or its mark would no longer agree
        // with the Value.
        it.run("set(h, 'Value', 2)");
        EXPECT_FALSE(resourceOf<unsigned char>(widget(), XmNset));
        it.run("delete(h)");
    }
}

TEST_F(ControlOnScreen, TogglesHaveTheBackgroundInTheirEmptyBoxes) {
    for (const std::string style : {"radiobutton", "checkbox"}) {
        make("'Style', '" + style + "'");
        it.run("set(h, 'BackgroundColor', 'r'); drawnow");
        // The pixel is compared directly with a colour, which holds for a visual whose pixels are
        // laid out as red, green and blue bytes.
        EXPECT_EQ(resourceOf<Pixel>(widget(), XmNunselectColor), 0xff0000u) << style;
    }
}

TEST_F(ControlOnScreen, TogglesKeepTheirBoxesBesideAStringThatComesLater) {
    for (const std::string style : {"radiobutton", "checkbox"}) {
        make("'Style', '" + style + "', 'String', 'a'");
        // The margin of a toggle that had its string from the start is the measure for one that
        // gets the same string later.
        const int top = resourceOf<Dimension>(widget(), XmNmarginTop);
        make("'Style', '" + style + "'");
        it.run("set(h, 'String', 'a'); drawnow");
        EXPECT_EQ(resourceOf<Dimension>(widget(), XmNmarginTop), top) << style;
    }
}

TEST_F(ControlOnScreen, TogglesShowWholeLettersWhateverTheirFont) {
    const auto rowsOfLetters = [&] {
        settle();
        // The control's top lies at 300 - 100 - 20 = 180 in the picture, so rows 183 to 196 leave
        // out three at either edge. Columns start 41 pixels from its left side, beyond the box.
        const HostPicture letters = it.pixels("f").part(61, 183, 140, 14);  // without the box and the edges
        // Counts the rows that hold at least one pixel other than the background. Letters that are
        // cut off at the top or bottom give fewer rows.
        int rows = 0;
        for (int y = 0; y < letters.height; ++y)
            rows += letters.part(0, y, letters.width, 1).count(0xf0f0f0) < letters.width;
        return rows;
    };
    for (const char* size : {"10", "9"}) {
        // Ends with the name FontSize, so that the size can be appended as its value.
        const std::string settings =
            "'Position', [21 101 200 20], 'String', 'ffj', 'FontUnits', 'pixels', 'FontSize', ";
        make("'Style', 'pushbutton', 'ForegroundColor', 'k', " + settings + size);
        // The push button has no box to make room for and serves as the measure. The minimum of 8
        // rows keeps an empty picture from passing as equal to another empty one.
        const int whole = rowsOfLetters();
        EXPECT_GE(whole, 8);
        for (const std::string style : {"radiobutton", "checkbox"}) {
            make("'Style', '" + style + "', 'ForegroundColor', 'k', " + settings + size);
            EXPECT_EQ(rowsOfLetters(), whole) << style;
            // Going to a larger font and back must leave no margin behind that cuts the letters of
            // the small one.
            it.run("set(h, 'FontSize', 12); set(h, 'FontSize', " + std::string(size) + ")");
            EXPECT_EQ(rowsOfLetters(), whole) << style << " after other fonts";
        }
    }
}

// Nothing is handled after these waits, so the pixels are those that a user sees while the script works on.
TEST_F(ControlOnScreen, IsDrawnWhileAScriptWaitsOrWorks) {
    make("'Style', 'text', 'BackgroundColor', 'w', 'FontSize', 14");
    // Found once in advance, as showsText should only read the screen and not touch the widget.
    const ScreenPoint corner = inWidget(widget(), 0, 0);
    const auto showsText = [&] {
        // Reads the root window, hence what is really visible there, not what the program would
        // draw if asked.
        XImage* image = XGetImage(display, DefaultRootWindow(display), corner.x, corner.y, 200, 24, AllPlanes, ZPixmap);
        bool any = false;
        // One black pixel on the white ground is enough to say that there is text. The mask drops
        // the byte that carries no colour.
        for (int i = 0; i < 200 * 24; ++i) any |= (XGetPixel(image, i % 200, i / 200) & 0xffffff) == 0;
        XDestroyImage(image);
        return any;
    };
    for (const char* wait : {"drawnow", "drawnow expose", "pause(0)", "pause(0.01)"}) {
        // The blank string comes first and is checked, so that letters found later can only come
        // from the wait under test.
        it.run("set(h, 'String', ' '); drawnow");
        EXPECT_FALSE(showsText());
        it.run(std::string("set(h, 'String', 'MMM'); ") + wait);
        EXPECT_TRUE(showsText()) << wait;
        // A control that is shown again gets no new string, so this wait has to draw the old one.
        it.run("set(h, 'Visible', 'off'); drawnow; set(h, 'Visible', 'on'); " + std::string(wait));
        EXPECT_TRUE(showsText()) << wait << " shown again";
    }

    // Static, because the timer takes a plain function, and a lambda that captures nothing can
    // still reach static variables.
    static std::function<bool()> look;
    static bool seen;
    look = showsText;
    seen = false;
    // There is no drawnow after the second string, so only the pause that follows can bring it to
    // the screen.
    it.run("set(h, 'String', ' '); drawnow; set(h, 'String', 'MMM')");
    // Fires after 30 ms, within the pause of 90 ms, so the look happens while the script still
    // waits and while the variables that it refers to exist.
    XtAppAddTimeOut(
        ZJR_GetAppContext(), 30, [](XtPointer, XtIntervalId*) { seen = look(); }, nullptr);
    it.run("pause(0.09)");
    EXPECT_TRUE(seen) << "in the middle of a pause";
}

// Looks at the screen again and again, as a user does.
TEST_F(ControlOnScreen, NeverShowsItselfWithoutItsChangingText) {
    for (const std::string style :
         {"text", "pushbutton", "togglebutton", "checkbox", "radiobutton", "edit", "listbox", "popupmenu"}) {
        make("'Style', '" + style + "', 'String', 'HHHHHHHHHH'");
        const ScreenPoint corner = inWidget(widget(), 0, 0);
        // The thread looks through a connection of its own, as the toolkit uses the other one at
        // the same time.
        Display* eye = XOpenDisplay(nullptr);
        std::atomic<bool> isOver = false;
        // Only the thread writes these. They are read after join, which makes its last values
        // visible here.
        int looks = 0, gaps = 0;
        std::thread user([&] {
            constexpr int edge = 20, width = 150, height = 18;  // without the marks at the ends
            for (; !isOver; ++looks) {
                XImage* image = XGetImage(eye, DefaultRootWindow(eye), corner.x + edge, corner.y + 3, width, height,
                                          AllPlanes, ZPixmap);
                const std::string_view pixels(image->data, size_t(image->bytes_per_line) * height);
                // Compares the image with itself shifted by 4 bytes, the size of one pixel here.
                // The two agree only if each pixel equals the next, so that no letter is there.
                gaps += pixels.substr(4) == pixels.substr(0, pixels.size() - 4);  // all have one colour
                XDestroyImage(image);
            }
        });
        // Nine letters stay H (72), and the last changes between H and I (73). Each string
        // therefore has letters in the middle, and an empty look can only fall between two
        // drawings.
        it.run("for k = 1:300, set(h, 'String', char([zeros(1, 9) + 72, 72 + mod(k, 2)])); drawnow; end");
        // Has to come before join, as the thread looks on until it sees this. The connection is
        // closed only after the thread has ended.
        isOver = true;
        user.join();
        XCloseDisplay(eye);
        // Allows one empty look in twenty. The division is between integers, so with fewer than 20
        // looks none is allowed.
        EXPECT_LE(gaps, looks / 20) << style;
        it.run("delete(h)");
    }
}

TEST_F(ControlOnScreen, IsCutOffAtItsPanel) {
    // The button begins at 151, just where the panel ends, and the text is much larger than the
    // panel. Without a cut it would cover both the button and most of the figure.
    it.run(
        "set(f, 'Color', 'y'); b = uicontrol(f, 'Position', [151 51 100 100], 'Callback', 'n = 1;'); n = 0;"
        "p = uipanel('Units', 'pixels', 'BorderType', 'none', 'Position', [51 51 100 100]);"
        "h = uicontrol(p, 'Style', 'text', 'BackgroundColor', 'b', 'Position', [51 51 300 300]); drawnow");
    const auto blue = [&] { return it.pixels("f").count(0x0000ff); };
    // The changes add up, and each number is the part of the text within the panel. Once the panel
    // is 120 wide, a text that starts at 51 shows 120 - 50 = 70 columns, and one that starts at 91
    // shows 30 on all 100 rows.
    for (const auto& [change, pixels] :
         {std::pair("", 50 * 50), std::pair("set(p, 'Position', [51 51 120 100])", 70 * 50),
          std::pair("set(h, 'Position', [91 1 300 300])", 30 * 100), std::pair("set(h, 'Position', [1 1 20 20])", 400),
          std::pair("set(h, 'Position', [201 1 20 20])", 0),
          std::pair("set(h, 'Position', [1 1 300 300])", 120 * 100)}) {
        it.run(std::string(change) + "; drawnow");
        EXPECT_EQ(blue(), pixels) << change;
    }
    settle();
    // Both points lie within the text's full size, but only the second lies within the panel.
    EXPECT_EQ(pixelAt(inFigure(300, 250)), 0xffff00u);
    EXPECT_EQ(pixelAt(inFigure(100, 100)), 0x0000ffu);
    // The panel now ends at 170, so this point belongs to the button, although the uncut text
    // would reach over it.
    click(inFigure(200, 100));
    EXPECT_EQ(it.number("n"), 1) << "the button beside the panel";
    it.run("delete(h); set(p, 'Title', 'MMM', 'FontSize', 14, 'FontWeight', 'bold', 'ForegroundColor', 'r'); drawnow");
    EXPECT_GT(it.pixels("f").count(0xff0000), 10) << "the title lies on the border";
}

TEST_F(ControlOnScreen, SliderMovesByLinesPagesAndDrags) {
    make("'Style', 'slider', 'Max', 100, 'Value', 30");
    // Near the right end lies the arrow, which moves by the small step: 0.01 of the range of 100
    // takes 30 to 31.
    clickOn("h", 0.95);
    EXPECT_EQ(it.value("{n seen}"), "{1 31}");
    // Between the thumb and the arrow a click moves by the large step, 0.1 of 100, hence from 31
    // to 41.
    clickOn("h", 0.8);
    EXPECT_EQ(it.value("{n seen}"), "{2 41}");
    // Even with a small step of 0 the thumb can be dragged.
    it.run("set(h, 'Value', 50, 'SliderStep', [0 0.2])");
    movePointer(inWidget(widget()));
    press();
    // Goes beyond the right end of the slider, where the Value has to stop at Max. The whole drag
    // runs the Callback once.
    movePointer(inWidget(widget(), 1.2));
    release();
    EXPECT_EQ(it.value("{n seen}"), "{3 100}");
    // Taller than wide, so the slider stands upright. The click near the top is one large step of
    // 10 towards Max.
    it.run("set(h, 'Position', [21 21 20 60], 'Value', 50, 'SliderStep', [0.1 0.1])");
    clickOn("h", 0.5, 0.1);
    EXPECT_EQ(it.value("seen"), "60") << "upright, with Max at the top and no room for arrows";
}

TEST_F(ControlOnScreen, SliderFollowsItsPropertiesAlsoWhileItIsDisabled) {
    const std::string settings = "'ForegroundColor', 'r', 'BackgroundColor', 'c', 'SliderStep', [0.2 0.9]";
    make("'Style', 'slider', 'Enable', 'off', " + settings);
    // The picture of a control that had these properties from the start is the measure for one
    // that gets them while it is disabled.
    const std::vector<uint32_t> expected = it.pixels("f").pixels;
    // Deleted first, or the second control would lie on the first and could hide a difference from
    // it or show parts of it.
    it.run("delete(h)");
    make("'Style', 'slider', 'Enable', 'off'");
    it.run("set(h, " + settings + ")");
    settle();
    // Compared as a condition, so a difference does not print each pixel of both pictures.
    EXPECT_TRUE(it.pixels("f").pixels == expected);
}

TEST_F(ControlOnScreen, EditFieldCommitsOnReturnAndWhenItIsLeft) {
    make("'Style', 'edit'");
    clickOn("h");
    type("aB");
    // Typing alone changes only the widget; the String and n wait for Return or for the field to
    // be left.
    EXPECT_EQ(it.value("{n get(h, 'String')}"), "{0 ''}");
    pressKey(XK_Return);
    // The second Return commits again although nothing has changed, and so n is 2.
    pressKey(XK_Return);
    EXPECT_EQ(it.value("{n get(h, 'String')}"), "{2 'aB'}");
    click(inFigure(300, 250));
    EXPECT_EQ(it.number("n"), 2) << "nothing was typed";
    // Clicks behind the text, so that the next letter is added at its end.
    clickOn("h", 0.9);
    type("c");
    // Made without make, which would reset n and give h to the new control.
    it.run("b = uicontrol('Callback', 'read = get(h, ''String'');');");
    clickOn("b");
    // The field commits before the button's Callback runs, so that Callback already reads the new
    // text.
    EXPECT_EQ(it.value("{n read}"), "{3 'aBc'}");

    // With Max at 2 the field takes several lines, and Return breaks the line instead of
    // committing.
    it.run("set(h, 'Max', 2, 'Position', [21 101 200 80], 'String', {'aBc'})");
    clickOn("h");
    pressKey(XK_End, XK_Control_L);
    pressKey(XK_Return);
    type("d");
    // Disabling the field takes the keyboard away, which must commit the typed text just as
    // leaving it does.
    it.run("set(h, 'Enable', 'off'); drawnow");
    // The expected value goes through the interpreter as well, so both sides are written in the
    // same way.
    EXPECT_EQ(it.value("{n get(h, 'String')}"), it.value("{4, {'aBc'; 'd'}}"));
}

TEST_F(ControlOnScreen, EditFieldShowsTwoLinesAsLongAsItsOldText) {
    make("'Style', 'edit', 'Max', 2, 'String', 'abc'");
    // Both texts have three characters, counting the line break, so a comparison of lengths alone
    // would miss the change.
    it.run("set(h, 'String', {'x', 'y'})");
    const std::unique_ptr<char, void (*)(char*)> text(XmTextGetString(widget()), XtFree);
    EXPECT_STREQ(text.get(), "x\ny");
}

TEST_F(ControlOnScreen, ShowsOneStringAfterAnother) {
    // What is common to two neighbours stays. Letters of two and three bytes may share some of them.
    const char* const cells[] = {"'a'",           "'a', 'b'", "'a', 'b', 'c'", "'x', 'b', 'c'", "'x', 'b', 'b', 'c'",
                                 "'b', 'b', 'c'", "'ä', 'b'", "'ö', 'b'",      "'ö', 'd'",      "''",
                                 "'日本'",        "'日日本'", "'a', 'a'"};
    make("'Style', 'edit', 'Max', 2");
    it.run("l = uicontrol('Style', 'listbox', 'Position', [21 131 200 80]);");
    // In UTF-8 ä is C3 A4 and ö is C3 B6, so these neighbours share their first byte. An update
    // that kept that byte and replaced the rest would cut a character apart.
    for (const char* cell : cells) {
        clickOn("h");
        // The selection made here must be gone after the new string is set, or it would cover text
        // that the user did not select.
        pressKey(XK_slash, XK_Control_L);  // selects all
        it.run(std::string("s = {") + cell + "}; set([h l], 'String', s); drawnow");
        std::string shown = "'" + textOfWidget(widget()) + "'", items;
        // Turns each line break into the separator of the cell array, so the text can be compared
        // with the literal itself. What is put in holds no line break, so the search comes to an
        // end.
        for (size_t end; (end = shown.find('\n')) != shown.npos;) shown.replace(end, 1, "', '");
        EXPECT_EQ(shown, cell);
        EXPECT_EQ(XmTextGetSelection(widget()), nullptr) << cell;
        // The list box got the same strings and is read item by item, since it has an update path
        // of its own.
        for (int k = 0; k < resourceOf<int>(widget("l"), XmNitemCount); ++k)
            items += (k > 0 ? ", '" : "'") + textOf(resourceOf<XmString*>(widget("l"), XmNitems)[k]) + "'";
        EXPECT_EQ(items, cell);
    }
}

TEST_F(ControlOnScreen, ALongTextShowsItsBeginningUnlessTheFieldHasTheKeyboard) {
    make("'Style', 'edit', 'Max', 2, 'Position', [21 101 100 40], 'String', {'a', 'b', 'c', 'd', 'e', 'f'}");
    // Six lines do not fit into 40 pixels. Position 0 at the top means that the first of them is
    // visible.
    EXPECT_EQ(XmTextGetTopCharacter(widget()), 0);
    it.run("set(h, 'String', {'1', '2', '3', '4', '5', '6'}); drawnow");
    EXPECT_EQ(XmTextGetTopCharacter(widget()), 0);
    // With the keyboard in the field, the view follows the cursor after a new text, and the first
    // line scrolls out.
    clickOn("h");
    it.run("set(h, 'String', {'a', 'b', 'c', 'd', 'e', 'f'}); drawnow");
    EXPECT_GT(XmTextGetTopCharacter(widget()), 0);
}

TEST_F(ControlOnScreen, EditFieldKeepsItsSizeWithOneLineAndWithMore) {
    make("'Style', 'edit', 'Position', [21 101 200 60]");
    // First to several lines and then back to one, as the size has to survive the change in both
    // directions.
    for (const char* max : {"3", "1"}) {
        it.run(std::string("set(h, 'Max', ") + max + "); drawnow");
        EXPECT_EQ(resourceOf<Dimension>(widget(), XmNwidth), 200) << max;
        EXPECT_EQ(resourceOf<Dimension>(widget(), XmNheight), 60) << max;
    }
}

TEST_F(ControlOnScreen, EditFieldHasAFontWithItsLetters) {
    make("'Style', 'edit', 'String', 'W'");
    const auto expectLetters = [&](const char* text) {
        it.run("drawnow");
        Position start = 0, end = 0, y = 0;
        // Position 1 lies behind the W and position 4 behind the three letters after it, so the
        // difference is the width of those three.
        XmTextPosToXY(widget(), 1, &start, &y);
        XmTextPosToXY(widget(), 4, &end, &y);
        // Letters that the font lacks would take hardly any room; 12 pixels ask for more than 4
        // each on average.
        EXPECT_GT(end - start, 12) << text;
    };
    // Check marks in one string and Hebrew letters in the other, neither of which a Latin font
    // need contain.
    for (const char* text : {"W\u2713\u2713\u2713", "W\u05D0\u05D1\u05D2"}) {
        it.run("set(h, 'String', '" + std::string(text) + "')");
        expectLetters(text);
    }
    it.run("set(h, 'String', 'W')");
    // Goes straight to the widget without touching the String property, so the font has to be
    // chosen on the way that typing takes.
    XmTextInsert(widget(), 1, const_cast<char*>("\u2713\u2713\u2713"));  // as if typed
    expectLetters("typed");
}

TEST_F(ControlOnScreen, ShowsLettersWholeInLowControls) {
    it.run(
        "h = []; uicontrol(f, 'Position', [301 1 20 20]);");  // has the keyboard, which would draw a frame in the list
    const auto inkOf = [&](const char* style, int height, const char* text) {
        // At the first call h is empty, and nothing is deleted.
        it.run("delete(h)");
        make("'Style', '" + std::string(style) + "', 'String', {'" + text + "'}, 'Position', [21 101 200 " +
             std::to_string(height) + "], 'ForegroundColor', 'r', 'BackgroundColor', 'w'");
        // A selected row would be drawn in other colours and spoil the sum. With Max at 2 the list
        // allows an empty Value.
        if (std::string_view(style) == "listbox") it.run("set(h, 'Max', 2, 'Value', [])");
        settle();
        int ink = 0;
        // Red letters on white keep the red part at ff, while blue falls with the cover. A full
        // pixel adds 255 and one of ff8080 adds 127, so smoothed edges count in proportion, and
        // other colours do not count.
        for (const uint32_t pixel : it.pixels("f").pixels)
            if (pixel >> 16 == 0xff) ink += 0xff - (pixel & 0xff);
        return ink;
    };
    const struct {
        const char* style;
        int height;
    } cases[] = {{"edit", 20},        {"pushbutton", 20}, {"togglebutton", 20},
                 {"radiobutton", 20}, {"checkbox", 20},   {"listbox", 22}};
    // The dots of Ü need more height than U, so one word tests the tight case and the other the
    // usual one.
    for (const char* text : {"Übung", "Ubung"}) {
        // A text control of 50 pixels has ample room and gives the full amount of ink.
        const int whole = inkOf("text", 50, text);
        for (const auto& c : cases) EXPECT_EQ(inkOf(c.style, c.height, text), whole) << c.style << " " << text;
    }
    inkOf("edit", 20, "bung");
    // The border as it is with low letters. The Ü inserted next needs the room, and the field must
    // take it from its shadow at once, without a new String.
    const Dimension before = resourceOf<Dimension>(widget(), XmNshadowThickness);
    XmTextInsert(widget(), 0, const_cast<char*>("Ü"));  // as if typed
    settle();
    EXPECT_LT(resourceOf<Dimension>(widget(), XmNshadowThickness), before);
}

TEST_F(ControlOnScreen, ShowsAllOfALabelThatIsAsLargeAsItsExtent) {
    for (const char* size : {"8", "10", "14", "18", "24"})
        for (const char* text : {"{'Übung', 'Äpfel'}", "{'Ubung', 'zwei', 'gj'}", "'Übung'"}) {
            make("'Style', 'text', 'ForegroundColor', 'r', 'BackgroundColor', 'w', 'FontSize', " + std::string(size) +
                 ", 'String', " + text);
            const auto ink = [&](const char* more) {
                // The Extent gives the size and the added vector the place. The width gets 9
                // pixels more than needed, so only the height is tested.
                it.run("set(h, 'Position', [21 101 0 0] + get(h, 'Extent') + [0 0 9 " + std::string(more) + "])");
                settle();
                int sum = 0;
                for (const uint32_t pixel : it.pixels("f").pixels)
                    if (pixel >> 16 == 0xff) sum += 0xff - (pixel & 0xff);
                return sum;
            };
            // With 60 pixels more nothing can be cut off. This has to be more than nothing, or two
            // blank pictures would agree.
            const int all = ink("60");
            EXPECT_GT(all, 0);
            EXPECT_EQ(ink("0"), all) << size << " " << text;
            it.run("delete(h)");
        }
}

TEST_F(ControlOnScreen, ShowsTheLastLetterIfItIsAsWideAsItsExtent) {
    for (const std::string style : {"pushbutton", "togglebutton", "edit", "text"})
        for (const char* font : {"Helvetica", "Times", "Courier"})
            for (const char* size : {"8", "10", "12"})
                for (const char* text : {"WWWW iiii", "minimum", "100.25", "Übergröße"}) {
                    make("'Style', '" + style +
                         "', 'Enable', 'inactive', 'ForegroundColor', 'r', 'BackgroundColor', "
                         "'w', 'FontName', '" +
                         font + "', 'FontSize', " + size + ", 'String', '" + text + "'");
                    const auto ink = [&](const char* more) {
                        // Here the height has 12 pixels to spare and the width is the exact one,
                        // so a cut would show in the last letter.
                        it.run("set(h, 'Position', [21 101 0 0] + get(h, 'Extent') + [0 0 " + std::string(more) +
                               " 12]); drawnow");
                        int sum = 0;
                        for (const uint32_t pixel : it.pixels("f").pixels)
                            if (pixel >> 16 == 0xff) sum += 0xff - (pixel & 0xff);
                        return sum;
                    };
                    // Less than the 255 of one fully red pixel, so a missing stroke cannot hide
                    // within it.
                    constexpr int overhang = 200;  // of antialiased edges
                    // The sum does not depend on where the letters lie, so centred text may move
                    // when the control is 40 pixels wider.
                    EXPECT_NEAR(ink("0"), ink("40"), overhang) << style << " " << font << " " << size << " " << text;
                    it.run("delete(h)");
                }
}

TEST_F(ControlOnScreen, HasItsOwnFontWhateverTheUserLikesInOtherPrograms) {
    const auto draw = [&] {
        // Starts with a new figure, because widgets read the resource database when they are
        // created. Place and size are the same each time, so the pictures can be compared.
        it.run(
            "delete(f); f = figure('MenuBar', 'none', 'Position', [101 201 400 300]);"
            "s = {'pushbutton', 'checkbox', 'edit', 'text', 'listbox'};"
            "for i = 1:5, uicontrol('Style', s{i}, 'String', 'Text', 'Position', [20 30*i 100 25]); end");
        settle();
        return it.pixels("f").pixels;
    };
    const std::vector<uint32_t> before = draw();
    // This is the display's own database, not a copy, so the lines added to it count for widgets
    // made from now on.
    XrmDatabase resources = XtDatabase(display);
    for (const char* line : {"*work*renderTable: large", "*large.fontName: Courier", "*large.fontSize: 30",
                             "*large.fontType: FONT_IS_XFT"})
        XrmPutLineResource(&resources, line);
    EXPECT_TRUE(draw() == before);
}

TEST_F(ControlOnScreen, KeepsItsSizeWhenItsLettersNeedMoreRoom) {
    for (const char* style : {"edit", "pushbutton", "listbox", "popupmenu", "checkbox", "text"}) {
        make("'Style', '" + std::string(style) + "', 'String', 'abc', 'Position', [21 101 200 20]");
        // The changes add up: each starts from the size, font and string that the one before has
        // left.
        for (const char* change :
             {"'String', 'Übung'", "'Position', [21 101 200 90]", "'Position', [21 101 150 20]", "'FontSize', 8",
              "'String', 'abc'", "'String', 'wider than a small list'", "'Position', [21 101 60 14]"}) {
            it.run("set(h, " + std::string(change) + "); drawnow");
            // A list, for example, lies in a window with scroll bars. The Position describes the
            // outermost widget, not the one that holds the text.
            const Widget shown = widgetsOf(objectOf("h"))->outermost();
            // Place and property must stay as they are, and the widget must have the size that the
            // property gives, even if its letters ask for more.
            EXPECT_EQ(it.value("get(h, 'Position')"), "[21 101 " +
                                                          std::to_string(resourceOf<Dimension>(shown, XmNwidth)) + " " +
                                                          std::to_string(resourceOf<Dimension>(shown, XmNheight)) + "]")
                << style << " " << change;
        }
        it.run("delete(h)");
    }
}

TEST_F(ControlOnScreen, LowListBoxShowsItsRowInsteadOfAHorizontalScrollBar) {
    // Gives the low or high box its height and names the scroll bars that are shown, with an empty
    // string for none.
    const auto scrollBars = [&](int height) -> std::string {
        it.run("set(h, 'Position', [21 101 60 " + std::to_string(height) + "]); drawnow");
        const Widget outer = widgetsOf(objectOf("h"))->outer;
        const bool below = XtIsManaged(resourceOf<Widget>(outer, XmNhorizontalScrollBar));
        const bool beside = XtIsManaged(resourceOf<Widget>(outer, XmNverticalScrollBar));
        // The list has the full height exactly when no horizontal bar takes a part of it.
        EXPECT_EQ(resourceOf<Dimension>(widget(), XmNheight) == height, !below) << height;
        return std::string(below ? "below" : "") + (beside ? "beside" : "");
    };
    make("'Style', 'listbox', 'String', 'wider than a small list'");
    // Goes back to 80 after each low height, so each result also has to come about from the
    // opposite state.
    for (const int low : {14, 20, 30}) {
        EXPECT_EQ(scrollBars(low), "") << low;
        EXPECT_EQ(scrollBars(80), "below") << low;
    }
    // Only sets the height, so that the second string arrives while the box is low.
    scrollBars(20);
    it.run("set(h, 'String', {'wider than a small list', 'two'})");
    // Two rows do not fit into 20 pixels, so there is a vertical bar. At 80 both fit, and only the
    // width is still too small.
    EXPECT_EQ(scrollBars(20), "beside");
    EXPECT_EQ(scrollBars(80), "below");
}

TEST_F(ControlOnScreen, ListBoxAtTheBottomGetsAScrollBarWhenItsFontGrows) {
    make("'Style', 'listbox', 'String', {'one', 'two', 'three'}, 'Position', [21 5 139 56]");
    // The scroll bar exists even while it is not shown, so the same widget can be asked before and
    // after the change.
    const Widget scrollBar = resourceOf<Widget>(widgetsOf(objectOf("h"))->outer, XmNverticalScrollBar);
    EXPECT_FALSE(XtIsManaged(scrollBar));
    it.run("set(h, 'FontSize', 14); drawnow");
    EXPECT_TRUE(XtIsManaged(scrollBar));
}

TEST_F(ControlOnScreen, ListBoxSelectsAndScrolls) {
    make("'Style', 'listbox', 'String', 'a|b|c|d|e|f|g|h|i', 'Max', 2, 'Value', [3 1], 'Position', [21 101 200 80]");
    // The Value was given as [3 1], but the widget keeps its selected positions in ascending
    // order.
    EXPECT_EQ(selection(), "13");
    click(row(2));
    EXPECT_EQ(it.value("{n seen get(f, 'SelectionType')}"), "{1 2 'normal'}");
    // With Control held, the click adds row 4 to row 2. It still counts as a normal click in
    // SelectionType.
    changeKey(XK_Control_L, true);
    click(row(4));
    changeKey(XK_Control_L, false);
    EXPECT_EQ(it.value("{n seen get(f, 'SelectionType')}"), "{2 [2 4] 'normal'}");
    doubleClick(row(1));
    EXPECT_EQ(it.value("{seen get(f, 'SelectionType')}"), "{1 'open'}");

    it.run("set(h, 'ListboxTop', 3)");
    // Row 1 is item 3 now, and selecting it must not scroll the list.
    click(row(1));
    EXPECT_EQ(it.value("{seen get(h, 'ListboxTop')}"), "{3 3}");
    // Item 2 lies above the visible part, so the list scrolls by one to show it.
    pressKey(XK_Up);
    EXPECT_EQ(it.value("{seen get(h, 'ListboxTop')}"), "{2 2}");
    // After the String alone, a Value of [7 8] points beyond two items. The new Value follows in
    // the same call, so no warning may come from the state between them.
    it.run("set(h, 'Value', [7 8]); set(h, 'String', 'x|y', 'Value', 2); drawnow");
    EXPECT_EQ(resourceOf<int>(widget(), XmNitemCount), 2) << "the strings waited for a Value that fits";
    EXPECT_EQ(selection(), "2");
    EXPECT_TRUE(it.takeWarnings().empty());
}

TEST_F(ControlOnScreen, PopupMenuOffersItsStrings) {
    // A line break within one item must not split it into two or cut it off; the label shows a
    // blank instead.
    make("'Style', 'popupmenu', 'String', {['two' char(10) 'words']}");
    EXPECT_EQ(labelOf(XmOptionButtonGadget(widget())), "two words");
    it.run("delete(h)");
    make("'Style', 'popupmenu', 'String', 'one|two|three'");
    EXPECT_EQ(labelOf(XmOptionButtonGadget(widget())), "one");
    // Counts the items from 0, as the menu's children do. They are asked for only after the menu
    // is open, since before that they have no place on the screen.
    const auto choose = [&](size_t item) {
        openPopupMenu();
        click(inWidget(childrenOfWidget(resourceOf<Widget>(widget(), XmNsubMenuId)).at(item)));
    };
    const auto ink = [&] {
        settle();
        // Subtracts the background from the 150 * 16 pixels examined. What is left is the label,
        // whatever its colour.
        return 150 * 16 - it.pixels("f").part(30, 180, 150, 16).count(0xf0f0f0);
    };
    const int ofFirstLabel = ink();
    EXPECT_GT(ofFirstLabel, 20);
    choose(0);
    EXPECT_EQ(ink(), ofFirstLabel) << "after the same choice";
    // The colour is almost black but a change nonetheless, and disabling and enabling also redraws
    // the label. None of this may alter its shape.
    it.run("set(h, 'ForegroundColor', [0 0 0.01], 'Enable', 'off', 'Enable', 'on')");
    EXPECT_EQ(ink(), ofFirstLabel);
    // The Callback replaces the strings and the font while the choice is still being handled. The
    // signs *, . and : have a meaning in X resource lines and must arrive in the label unchanged.
    it.run("set(h, 'Callback', 'seen = get(h, ''Value''); set(h, ''String'', ''a|b|*c.d: e'', ''FontSize'', 12)')");
    choose(2);
    EXPECT_EQ(it.number("seen"), 3);
    // The third entry stays chosen, now with its new text.
    EXPECT_EQ(labelOf(XmOptionButtonGadget(widget())), "*c.d: e");
    EXPECT_EQ(resourceOf<Dimension>(widget(), XmNwidth), 200);

    // An open menu holds the pointer. If deletion did not let go of it, the button made next would
    // not get its click.
    openPopupMenu();
    it.run("delete(h)");  // while it is open
    make("'Style', 'pushbutton'");
    clickOn("h");
    EXPECT_EQ(it.number("n"), 1);
    EXPECT_FALSE(windowOf("f")->contextMenuUp);
}

TEST_F(ControlOnScreen, PopupMenuFitsOnTheScreen) {
    it.run("many = {}; for k = 1:100, many{k} = sprintf('%d', k); end");
    // The menu opens with the chosen entry near the control, so the first and the last entry push
    // it as far as possible towards either edge.
    for (const int chosen : {1, 100}) {
        make("'Style', 'popupmenu', 'Position', [21 101 60 20], 'String', many, 'Value', " + std::to_string(chosen));
        for (const int next : {100, 50, 1}) {
            openPopupMenu();
            // The entries count from 0 here and the Value from 1, hence the subtraction.
            const ScreenPoint place =
                inWidget(childrenOfWidget(resourceOf<Widget>(widget(), XmNsubMenuId)).at(size_t(next - 1)));
            // With 100 entries the menu can be higher than the screen, yet the entry must have a
            // place where the user can reach it.
            EXPECT_TRUE(place.y > 0 && place.y < DisplayHeight(display, 0)) << place.y;
            click(place);
            EXPECT_EQ(it.number("seen"), next);
        }
        it.run("delete(h)");
    }
}

TEST_F(ControlOnScreen, PopupMenuBearsMoreStringsThanAMenuHolds) {
    // Each row of the character matrix is one string. The last two differ from the rest, so the
    // label shows which of them was chosen.
    it.run("many = char(zeros(100000, 1) + 65); many(99999) = 'y'; many(100000) = 'z';");
    make("'Style', 'popupmenu', 'String', many, 'Value', 99999");
    EXPECT_EQ(labelOf(XmOptionButtonGadget(widget())), "y");
    // Posted instead of clicked, as the menu need not hold an entry for so late a string.
    it.run("post(h, 'action', 100000); drawnow");
    EXPECT_EQ(it.number("seen"), 100000);
    EXPECT_EQ(labelOf(XmOptionButtonGadget(widget())), "z");
}

TEST_F(ControlOnScreen, StaticTextWrapsUnlessItHasItsExtent) {
    make("'Style', 'text', 'String', 'some words to wrap', 'Position', [21 101 90 60]");
    // A width of 90 breaks the text after the second word, and labelOf returns only the first
    // line.
    EXPECT_EQ(labelOf(widget()), "some words");
    // The Extent is measured for the text in one line, so at exactly this width it may not wrap.
    it.run("set(h, 'Position', get(h, 'Extent') + [21 101 0 0])");
    EXPECT_EQ(labelOf(widget()), "some words to wrap");
}

TEST_F(ControlOnScreen, LeavesClicksToTheFigureUnlessItIsEnabled) {
    for (const std::string style : {"pushbutton", "popupmenu", "listbox", "edit", "slider"}) {
        make("'Style', '" + style + "', 'String', 'a', 'Enable', 'inactive', 'ButtonDownFcn', 'down = down + 1;'");
        it.run("down = 0;");
        clickOn("h", 0.2);
        it.run("set(h, 'Enable', 'off')");
        clickOn("h", 0.4);
        // The inactive and the disabled control each gave their click to ButtonDownFcn, and the
        // Callback never ran.
        EXPECT_EQ(it.value("{n down}"), "{0 2}") << style;
        it.run("set(h, 'Enable', 'on')");
        // An enabled control still leaves the right button to ButtonDownFcn.
        click(inWidget(widget()), Button3);
        EXPECT_EQ(it.number("down"), 3) << style;
        it.run("delete(h)");
    }
}

TEST_F(ControlOnScreen, KeysGoToTheControlThatHasTheKeyboard) {
    // Each handler adds its own letter: w for the window, f for the figure and a to d for the
    // controls. The text, the disabled and the hidden control are there to be passed over by Tab.
    it.run(
        "log = ''; set(f, 'KeyPressFcn', 'log = [log ''f''];', 'WindowKeyPressFcn', 'log = [log ''w''];');"
        "a = uicontrol('Position', [10 10 50 20], 'KeyPressFcn', 'log = [log ''a''];'); uicontrol('Style', 'text');"
        "uicontrol('Enable', 'off'); uicontrol('Visible', 'off');"
        "b = uicontrol('Style', 'edit', 'Position', [10 90 50 20], 'KeyPressFcn', 'log = [log ''b''];');"
        "c = uicontrol('Style', 'listbox', 'Position', [10 150 50 40], 'KeyPressFcn', 'log = [log ''c''];');"
        "d = uicontrol('Style', 'popupmenu', 'String', 'x', 'Position', [10 200 70 25], 'KeyPressFcn', 'log = [log "
        "''d''];');");
    // Empties the log before each key, so the result shows who got this one key and in which
    // order.
    const auto heard = [&] {
        it.run("log = '';");
        type("x");
        return it.value("log");
    };
    clickOn("a", 0.1, 0.8);
    EXPECT_EQ(heard(), "'wa'");
    // Goes through the four controls in the order of their creation and from the last back to the
    // first.
    for (const char* next : {"'wb'", "'wc'", "'wd'", "'wa'"}) {
        pressKey(XK_Tab);
        EXPECT_EQ(heard(), next);
    }
    pressKey(XK_Tab, XK_Shift_L);
    EXPECT_EQ(heard(), "'wd'");
    // The pointer over b is not enough, as the keyboard goes by clicks. The second round starts
    // from b, so the figure also has to take the keyboard back from a control.
    for (int round = 0; round < 2; ++round) {
        click(inFigure(300, 250));
        movePointer(inWidget(widget("b")));
        EXPECT_EQ(heard(), "'wf'");
        clickOn("b");
        EXPECT_EQ(heard(), "'wb'");
    }
    for (const std::string control : {"a", "b"}) {
        it.run("uicontrol(" + control + ")");
        EXPECT_EQ(heard(), "'w" + control + "'");
    }
    // The field b has the keyboard at this moment. Once it is inactive, keys go to the figure, and
    // Tab starts again at a.
    it.run("set(b, 'Enable', 'inactive')");
    EXPECT_EQ(heard(), "'wf'");
    pressKey(XK_Tab);
    EXPECT_EQ(heard(), "'wa'");
    // The first change hides the control that has the keyboard. Neither that nor showing, enabling
    // or deleting others afterwards may give the keyboard to another control.
    for (const char* change : {"set(a, 'Visible', 'off')", "set(c, 'Enable', 'off')", "set(d, 'Visible', 'off')",
                               "set(c, 'Enable', 'on')", "set(a, 'Visible', 'on')", "delete([a c d])"}) {
        it.run(std::string(change) + "; drawnow");
        EXPECT_EQ(heard(), "'wf'") << change;
    }
}

TEST_F(ControlOnScreen, HasTheKeyboardOfANewFigureUnlessThatListensToKeys) {
    const struct {
        const char *listener, *first, *heard;
    } cases[] = {{"", "pushbutton", "'control'"},
                 {"'KeyPressFcn', 'heard = ''figure'';'", "pushbutton", "'figure'"},
                 {"'KeyPressFcn', 'heard = ''figure'';'", "edit", "'control'"}};  // one can type at once
    for (const auto& c : cases) {
        // The second field has no KeyPressFcn, so heard would stay empty if the key went there.
        it.run("heard = ''; delete(f); f = figure(" + std::string(c.listener) + "); uicontrol('Style', '" + c.first +
               "', 'KeyPressFcn', 'heard = ''control'';'); uicontrol('Style', 'edit', 'Position', [20 90 60 20]);");
        giveKeyboardTo("f");
        pressKey(XK_a);
        EXPECT_EQ(it.value("heard"), c.heard) << c.listener << ", " << c.first;
    }
}

TEST_F(ControlOnScreen, KeepsTheKeyboardThatTheUserGaveItWhenOthersAreMade) {
    it.run(
        "heard = ''; set(f, 'KeyPressFcn', 'heard = ''figure'';'); uicontrol('Position', [20 20 60 20]);"
        "h = uicontrol('Style', 'edit', 'Position', [20 90 60 20], 'KeyPressFcn', 'heard = ''control'';');");
    clickOn("h");
    // The new button comes after the click and must not draw the keyboard away from the field.
    it.run("uicontrol('Position', [20 150 60 20]); drawnow");
    pressKey(XK_a);
    EXPECT_EQ(it.value("heard"), "'control'");
}

// Motif remembers the control that had the keyboard before the figure.
TEST_F(ControlOnScreen, DeletionLeavesTheKeyboardWhereItWas) {
    // Each field writes its own number into log and the figure writes f, so one key shows where
    // the keyboard is.
    const auto makeFields = [&] {
        it.run(
            "set(f, 'KeyPressFcn', 'log = ''f'';'); e = zeros(1, 4); for k = 1:4, e(k) = uicontrol('Style', 'edit', "
            "'Position', [10 40 * k 80 20], 'KeyPressFcn', sprintf('log = %d;', k)); end; log = '';");
    };
    makeFields();
    clickOn("e(2)");
    type("a");
    // Deletes the fields on either side of the one in use. The letter not yet committed must
    // survive this, and the String ends up as ab.
    it.run("delete(e([1 3])); drawnow");
    type("b");
    EXPECT_EQ(it.value("log"), "2");
    pressKey(XK_Return);
    EXPECT_EQ(it.value("get(e(2), 'String')"), "'ab'");
    click(inFigure(300, 250));
    // The figure has the keyboard, but Motif still remembers this field. Its deletion must not
    // hand the keyboard on to the field that is left.
    it.run("delete(e(2)); drawnow");
    type("c");
    EXPECT_EQ(it.value("log"), "'f'");
    clickOn("e(4)");
    // This time the field has the keyboard itself when it goes, and the figure must get it.
    it.run("delete(e(4)); drawnow");
    type("d");
    EXPECT_EQ(it.value("log"), "'f'");

    makeFields();
    clickOn("e(2)");
    type("a");
    click(inFigure(300, 250));
    // Deletes the whole figure while one of its fields is still remembered; the test passes if the
    // program gets through it.
    it.run("delete(f); f = figure;");
}

TEST_F(ControlOnScreen, LeavesAcceleratorsToTheMenus) {
    it.run(
        "chosen = 0; uimenu(uimenu('Label', 'M'), 'Label', 'a', 'Accelerator', 'e', 'Callback', 'chosen = chosen + "
        "1;');");
    make("'Style', 'edit'");
    clickOn("h");
    // The field has the keyboard, but the key with Control belongs to the menu and must reach it
    // all the same.
    pressKey(XK_e, XK_Control_L);
    EXPECT_EQ(it.number("chosen"), 1);
    click(inFigure(300, 250));
    pressKey(XK_e, XK_Control_L);
    EXPECT_EQ(it.number("chosen"), 2) << "after the figure has taken the keyboard back";
}

TEST_F(ControlOnScreen, TakesPostedInput) {
    // The result lists n, the Value seen by the Callback and the String. Posted input acts like a
    // user's: a disabled control ignores it, a second action with the same Value runs no Callback,
    // and a field of one line keeps only the first line.
    const struct {
        const char *settings, *input, *result;
    } cases[] = {
        {"'Style', 'pushbutton'", "post(h, 'action')", "{1 1 ''}"},
        {"'Style', 'pushbutton'", "post(h, 'key', ' ')", "{1 1 ''}"},
        {"'Enable', 'off'", "post(h, 'action')", "{0 [] ''}"},
        {"'Style', 'checkbox'", "post(h, 'action'); post(h, 'action', 1)", "{1 1 ''}"},
        {"'Style', 'slider', 'Max', 10", "post(h, 'action', 4)", "{1 4 ''}"},
        {"'Style', 'edit'", "post(h, 'action', 'grün')", "{1 0 'grün'}"},
        {"'Style', 'edit'", "post(h, 'action', ['a' char(10) 'b'])", "{1 0 'a'}"},
        {"'Style', 'edit'", "post(h, 'key', 'A'); post(h, 'key', 'return')", "{1 0 'A'}"},
        {"'Style', 'listbox', 'String', {'a', 'b'}, 'Max', 2", "post(h, 'action', [1 2])", "{1, [1 2], {'a'; 'b'}}"},
        {"'Style', 'popupmenu', 'String', {'a', 'b'}", "post(h, 'action', 2)", "{1, 2, {'a'; 'b'}}"},
    };
    for (const auto& c : cases) {
        make(c.settings);
        it.run(c.input + std::string("; drawnow"));
        EXPECT_EQ(it.value("{n seen get(h, 'String')}"), it.value(c.result)) << c.settings << ": " << c.input;
    }
    // The menu made last has two strings, so 3 lies outside its range and is refused with an
    // error.
    EXPECT_EQ(it.errorOf("post(h, 'action', 3)").identifier, "ZEVRA:post:BadArgument");
}

TEST_F(ControlOnScreen, FollowsItsPropertiesAndTheOrderOfChildren) {
    // Lies exactly below h, so the colour in the middle tells which of the two is on top.
    it.run("under = uicontrol('BackgroundColor', 'r', 'Position', [21 101 200 24]);");
    make("'BackgroundColor', 'b'");
    const ScreenPoint middle = inWidget(widget());
    // Each step builds on those before it. A colour of 0 marks the step in which the control is
    // measured instead of looked at.
    const struct {
        const char* script;
        uint32_t color;
    } steps[] = {
        {"", 0x0000ff},
        {"set(f, 'Children', [under h])", 0xff0000},
        {"set(under, 'Visible', 'off')", 0x0000ff},
        {"set(h, 'BackgroundColor', 'g')", 0x00ff00},
        {"set(h, 'CData', uint8(zeros(10, 10, 3) + 51))", 0x333333},
        {"set(h, 'CData', zeros(10, 10, 3) + NaN, 'Style', 'togglebutton', 'Value', 1)", 0xf0f0f0},
        {"set(h, 'CData', [], 'Value', 0)", 0x00ff00},
        {"set(f, 'Color', 'y'); set(h, 'Value', 5)", 0xffff00},
        {"set(h, 'Value', 0)", 0x00ff00},
        {"set(h, 'Units', 'normalized'); set(f, 'Position', [101 201 100 300])", 0x000000},
        {"set(f, 'Position', [101 201 400 300])", 0x00ff00},
        {"c = copyobj(h, f); set(c, 'BackgroundColor', 'm'); delete(h)", 0xff00ff},
    };
    for (const auto& step : steps) {
        it.run(step.script);
        settle();
        if (step.color != 0) {
            EXPECT_EQ(pixelAt(middle), step.color) << step.script;
        } else {
            // In normalized units the width was 200 / 400 = 0.5, which makes 50 in a figure of
            // 100.
            EXPECT_EQ(resourceOf<Dimension>(widget(), XmNwidth), 50);
        }
    }
    // The one warning comes from the Value 5, which is not one of a toggle's two states. The
    // control is not drawn then, and the yellow figure shows in its place.
    EXPECT_EQ(it.takeWarnings().size(), 1u);
}

TEST_F(ControlOnScreen, LiesWhereTheOrderOfChildrenPutsIt) {
    // All five have the same place, so only their stacking tells them apart.
    it.run("for k = 1:5, c(k) = uicontrol('Position', [21 101 200 24]); end");
    for (const char* change :
         {"", "set(f, 'Children', c)", "set(f, 'Children', c([2 1 3 4 5]))", "set(f, 'Children', c([5 2 1 3 4]))",
          "set(f, 'Children', c([5 2 4 3 1]))", "delete(c(4)); c(4) = uicontrol;",
          "uistack = get(f, 'Children'); set(f, 'Children', "
          "uistack([2 1 3 5 4])); uicontrol;"}) {
        it.run(std::string(change) + "; drawnow; order = get(f, 'Children');");
        std::vector<Window> wanted, stacked;
        // Children lists the topmost first, which gives the wanted order from top to bottom.
        for (int k = 1; k <= it.number("count(order)"); ++k)
            wanted.push_back(XtWindow(widget("order(" + std::to_string(k) + ")")));
        Window root, parent, *children = nullptr;
        unsigned count = 0;
        // The controls are windows of one parent, and the server reports its children from the
        // bottom to the top.
        XQueryTree(display, XtWindow(XtParent(widget("c(1)"))), &root, &parent, &children, &count);
        // Runs backwards to get the topmost first, and uses k - 1 since an unsigned counter cannot
        // go below 0. Windows that belong to no control are left out.
        for (unsigned k = count; k > 0; --k)
            if (std::ranges::count(wanted, children[k - 1])) stacked.push_back(children[k - 1]);
        XFree(children);
        EXPECT_EQ(stacked, wanted) << change;
    }
}

TEST_F(ControlOnScreen, IsInThePictureWhateverCoversIt) {
    it.run(
        "set(f, 'Color', 'y', 'Position', [701 201 400 300]);"  // half of it lies beside the screen
        "uicontrol('Style', 'text', 'BackgroundColor', 'r', 'Position', [11 101 300 50]);"
        "uicontrol('Style', 'text', 'BackgroundColor', 'b', 'Position', [11 121 300 50]);");
    const auto expectControls = [&](const char* when) {
        const HostPicture picture = it.pixels("f");
        // The blue text begins 20 rows above the lower edge of the red one and covers the rest, so
        // 20 rows of red remain beside 50 of blue.
        EXPECT_EQ(picture.count(0xff0000), 300 * 20) << when;
        EXPECT_EQ(picture.count(0x0000ff), 300 * 50) << when;
    };
    expectControls("at once");
    it.run("g = figure('Position', get(f, 'Position')); drawnow");
    expectControls("below another figure");
    it.run("set(f, 'Visible', 'off'); drawnow");
    expectControls("hidden");
    it.run("set(f, 'Visible', 'on'); drawnow");
    expectControls("shown again");
    // Row 150 and column 100 lie within the blue text, so one component is 255; an area left black
    // would give 0.
    EXPECT_EQ(it.value("double(max(reshape(getframe(f).cdata(150, 100, :), 1, 3)))"), "255");
}

TEST_F(ControlOnScreen, WarnsOfValuesThatDoNotFitAlsoInADrawnFigure) {
    // The slider runs from 0 to 1, so 7 does not fit. It is one warning although the figure is
    // drawn again.
    it.run("drawnow; uicontrol('Style', 'slider', 'Value', 7); drawnow");
    EXPECT_EQ(it.takeWarnings().size(), 1u);
    // A hidden control is not drawn and gives no warning; that comes once it is made visible.
    it.run("delete(get(f, 'Children')); h = uicontrol('Style', 'slider', 'Value', 7, 'Visible', 'off'); drawnow");
    EXPECT_EQ(it.takeWarnings().size(), 0u);
    it.run("set(h, 'Visible', 'on'); drawnow");
    EXPECT_EQ(it.takeWarnings().size(), 1u);
}

TEST_F(ControlOnScreen, MovesAndHidesWithItsPanel) {
    it.run(
        "set(f, 'Color', 'y'); p = uipanel('Units', 'pixels', 'Position', [1 1 150 100], 'Title', 'T');"
        "h = uicontrol(p, 'BackgroundColor', 'b');");
    settle();
    EXPECT_EQ(pixelAt(inFigure(50, 30)), 0x0000ffu);
    // The panel moves by 200 and 100, and so does the point at which the control must be found.
    it.run("set(p, 'Position', [201 101 150 100])");
    settle();
    EXPECT_EQ(pixelAt(inFigure(50, 30)), 0xffff00u);
    EXPECT_EQ(pixelAt(inFigure(250, 130)), 0x0000ffu);
    // A new control in the hidden panel, and one that is itself shown again, must both stay
    // invisible as long as the panel is.
    it.run("set(p, 'Visible', 'off'); uicontrol(p); set(h, 'Visible', 'off', 'Visible', 'on')");
    settle();
    EXPECT_EQ(pixelAt(inFigure(250, 130)), 0xffff00u);

    // The modal figure blocks the controls of the others. Enabling one in the meantime must not
    // lift that block.
    it.run(
        "set(p, 'Visible', 'on'); g = figure('WindowStyle', 'modal', 'Position', [600 1 50 50]); drawnow; set(h, "
        "'Enable', 'inactive', 'Enable', 'on')");
    // Takes the widget's ancestors into account as well, so it tells whether input would really
    // reach it.
    EXPECT_FALSE(XtIsSensitive(widget()));
    it.run("delete(g); drawnow");
    EXPECT_TRUE(XtIsSensitive(widget()));
}

TEST_F(ControlOnScreen, HidesWithThePanelAroundItsContainer) {
    for (const std::string neverDrawn : {"on", "off"}) {
        // The control lies two levels below the panel, in a container whose own Visible does not
        // change.
        it.run("g = figure('UseQV2', '" + neverDrawn +
               "', 'Position', [551 201 300 300]); p = uipanel(g); uicontrol(uicontainer(p), 'BackgroundColor', 'b');");
        for (const std::string visible : {"on", "off", "on"}) {
            it.run("set(p, 'Visible', '" + visible + "')");
            settle();
            EXPECT_EQ(pixelAt(inFigure(50, 30, "g")) == 0x0000ffu, visible == "on") << neverDrawn << visible;
        }
        it.run("delete(g)");
    }
}

TEST_F(ControlOnScreen, WorksInAnotherFigure) {
    make("'Style', 'checkbox'");
    // Keeps the number of colours that the first figure holds. It has to fall once the control
    // takes its colours along to the other figure.
    it.run("before = size(get(f, 'FixedColors'), 1); g = figure('Position', [551 201 300 300]); set(h, 'Parent', g)");
    clickOn("h");
    EXPECT_EQ(it.value("{n gcf == g}"), "{1 true}");
    EXPECT_EQ(ui_WidgetToFigure(widget()), objectOf("g"));
    EXPECT_LT(it.number("size(get(f, 'FixedColors'), 1)"), it.number("before"));
}

TEST_F(ControlOnScreen, MovesWithItsFigureToAnotherDisplay) {
    // Another name for the same server gives a connection of its own, which shares no fonts with the first.
    const std::string other = std::string(DisplayString(display)) + ".0";
    make("'Style', 'popupmenu', 'String', 'a|b', 'FontSize', 13");
    it.run(
        "uicontrol('Style', 'text', 'String', 'some words'); uicontrol('Style', 'edit', 'String', 'x');"
        "uicontrol('CData', zeros(4, 4, 3)); set(f, 'XDisplay', '" +
        other + "'); drawnow");
    // The rest needs a widget on the new connection, so the test ends here without one.
    ASSERT_TRUE(widget());
    EXPECT_NE(XtDisplay(widget()), display);
    // New font sizes have to be loaded through the new connection, and the menu has to work there
    // as well.
    it.run("set(get(f, 'Children'), 'FontSize', 15); post(h, 'action', 2); drawnow");
    // Waits for the server's answers, so that an error in one of the requests shows up in this
    // test.
    XSync(XtDisplay(widget()), False);
    EXPECT_EQ(it.value("{n seen}"), "{1 2}");
}

TEST_F(ControlOnScreen, SurvivesItsCallback) {
    for (const std::string style : {"pushbutton", "checkbox", "slider", "listbox"})
        for (const std::string script : {"delete(h)", "set(h, ''Style'', ''frame'')", "delete(f); f = figure;"}) {
            // The Callback given here replaces the one from make. It sets n before it deletes or
            // changes the control, so n shows that it ran.
            make("'Style', '" + style + "', 'String', 'a', 'Callback', 'n = 1; " + script + "'");
            clickOn("h", 0.5, 0.4);
            EXPECT_EQ(it.number("n"), 1) << style << ": " << script;
            // One of the scripts replaces the figure, so its place and size are set again for the
            // next round.
            it.run("delete(get(f, 'Children')); set(f, 'Position', [101 201 400 300])");
        }
    // A Callback that fails must not leave the button pressed: the Value is back at 0, and the
    // second click runs it again.
    make("'Callback', 'n = n + 1; error(''on purpose'')'");
    clickOn("h");
    clickOn("h", 0.2);
    EXPECT_EQ(it.value("{n get(h, 'Value')}"), "{2 0}");
}

// A click in the trough runs the callback while the button is still down, and the slider has grabbed the keyboard.
TEST_F(ControlOnScreen, SliderLetsGoWhenItsCallbackTakesItAway) {
    for (const std::string script : {"delete(h)", "set(h, ''Enable'', ''off'')", "set(h, ''Visible'', ''off'')",
                                     "g = figure(''WindowStyle'', ''modal'', ''Position'', [600 1 50 50]);"}) {
        make("'Style', 'slider', 'Callback', '" + script + "'");
        clickOn("h");
        // The modal figure of the last script goes first, as it would block the new one. If the
        // slider still held the keyboard, the key would not reach g, and keys would stay 0.
        it.run(
            "delete(findobj(0, 'WindowStyle', 'modal')); keys = 0;"
            "g = figure('Position', [600 1 50 50], 'KeyPressFcn', 'keys = keys + 1;');");
        giveKeyboardTo("g");
        type("x");
        EXPECT_EQ(it.number("keys"), 1) << script;
        it.run("delete(g); delete(get(f, 'Children'))");
    }
}

// Listeners run while the toolkit is still inside the widget.
TEST_F(ControlOnScreen, SurvivesAListenerThatDeletesIt) {
    // Deletes the control from within the change of its property, before the widget's own code has
    // finished.
    const auto deleteIt = [](QBInterface* source, void*, void*, bool) { HO_Delete(qv::graphicsObjectOf(source)); };
    // Without input the control is clicked. The last two cases commit an edit field in two other
    // ways, by disabling it and by moving the keyboard elsewhere.
    const struct {
        const char *style, *property, *input;
    } cases[] = {
        {"pushbutton", "Value", nullptr},
        {"slider", "Value", nullptr},
        {"checkbox", "Value", "post(h, 'key', ' ')"},
        {"listbox", "Value", "post(h, 'action', 2)"},
        {"popupmenu", "Value", "post(h, 'action', 2)"},
        {"edit", "String", "post(h, 'action', 'x')"},
        {"edit", "String", "post(h, 'key', 'x'); set(h, 'Enable', 'off')"},
        {"edit", "String", "uicontrol(h); post(h, 'key', 'x'); post(uicontrol, 'action')"},
    };
    for (const auto& c : cases) {
        make(std::string("'Style', '") + c.style + "', 'String', 'a|b'");
        const qv::ListenerPtr listener(
            qbdNewClassPostSetListener(objectOf("h")->qbi->getDatabaseClass(), c.property, deleteIt));
        c.input ? it.run(c.input) : clickOn("h");
        settle();
        // The control is gone before its Callback is due, so n must stay 0.
        EXPECT_EQ(it.value("{ishandle(h) n}"), "{false 0}") << c.style;
    }
}

TEST_F(ControlOnScreen, ShowsItsTooltip) {
    // Counts the visible windows directly below the root that can show something. The figure is
    // one of them and a tooltip makes two.
    const auto topWindows = [&] {
        Window root, parent, *children = nullptr;
        unsigned count = 0, shown = 0;
        XQueryTree(display, DefaultRootWindow(display), &root, &parent, &children, &count);
        XWindowAttributes attributes;
        for (unsigned i = 0; i < count; ++i)
            shown += XGetWindowAttributes(display, children[i], &attributes) && attributes.map_state == IsViewable &&
                     attributes.c_class == InputOutput;
        XFree(children);
        return shown;
    };
    // Motif starts the tooltip of a button, but not those of the other three.
    for (const std::string style : {"pushbutton", "text", "frame", "popupmenu"}) {
        SCOPED_TRACE(style);
        const auto pointAtNewControl = [&] {
            // Leaves first, so that the pointer really enters the new control and the wait for its
            // tooltip begins.
            movePointer({0, 0});
            make("'Style', '" + style + "', 'String', 'a', 'TooltipString', 'Something to say'");
            movePointer(inWidget(widget()));
        };
        pointAtNewControl();
        // Looks every 0.05 seconds, for at most 5 seconds, and stops as soon as the tooltip is
        // there.
        for (int wait = 0; wait < 100 && topWindows() < 2; ++wait) it.run("pause(0.05)");
        EXPECT_EQ(topWindows(), 2u);
        it.run("delete(h)");
        settle();
        EXPECT_EQ(topWindows(), 1u);

        pointAtNewControl();
        // Waits past the moment at which the tooltip would have come, so that a timer left behind
        // by the control would show itself.
        it.run("delete(h); pause(0.7)");  // before its tooltip is due
        EXPECT_EQ(topWindows(), 1u);
    }
}

TEST_F(ControlOnScreen, BearsAnyValues) {
    make("'String', ['a' char([255 195 1]) '%s|b']");
    // Takes each of the ten styles in turn with sizes from 6 to 12, so that each kind of widget is
    // made from what the one before has left.
    it.run(
        "styles = set(h, 'Style');"
        "for k = 1:100, set(h, 'Style', styles{1 + mod(k, 10)}, 'Value', 1, 'FontSize', 6 + mod(k, 7), 'String', "
        "char([255 195 65]),"
        "'TooltipString', char([200 201]), 'FontWeight', 'bold', 'FontWeight', 'normal'); drawnow; end");
    // Sizes in the X protocol have 16 bits, far fewer than these need, and a tenth of a pixel is
    // less than any window can have.
    for (const char* place : {"[-1e9 -1e9 2e9 2e9]", "[1e300 1 1e300 1]", "[5 5 0.1 0.1]", "[1 1 1e9 20]"})
        it.run(std::string("for k = 1:10, set(h, 'Style', styles{k}); drawnow; set(h, 'Position', ") + place +
               "); drawnow; set(h, 'Style', 'text', 'Style', styles{k}); drawnow; end");
    it.run(
        "set(h, 'Position', [1 1 99 99], 'Style', 'slider', 'Value', NaN, 'SliderStep', [0 Inf]); drawnow;"
        "set(h, 'Style', 'listbox', 'Max', 2, 'String', char(zeros(100000, 1) + 65), 'Value', 1:100000); drawnow");
    // The selection of all 100000 rows has to reach the widget in full, and nothing in this test
    // may have given a warning.
    EXPECT_EQ(resourceOf<int>(widget(), XmNselectedPositionCount), 100000);
    EXPECT_TRUE(it.takeWarnings().empty());
}

TEST_F(ControlOnScreen, IsLeftAloneWhenALineChanges) {
    it.run("l = line([0 1], [0 1]);");
    // Counts by the serial numbers of the connection, which grow by one with each request. What is
    // still pending is settled first, so that it is not counted.
    const auto requestsOfARedraw = [&] {
        settle();
        const unsigned long before = NextRequest(display);
        // Inverts the colour, so the line has to be drawn anew at each call.
        it.run("set(l, 'Color', 1 - get(l, 'Color')); drawnow");
        return NextRequest(display) - before;
    };
    // Measured before there are controls, as the limit for the same redraw with them.
    const unsigned long without = requestsOfARedraw();
    // Puts each style once into the figure and once into a tiny panel, where the controls are cut
    // off.
    it.run(
        "p = uipanel('Position', [0 0 0.01 0.01]); styles = set(uicontrol, 'Style');"
        "for k = 1:10, for parent = [f p], uicontrol(parent, 'Style', styles{k}, 'String', 'a', 'Value', 1); end; end");
    EXPECT_LE(requestsOfARedraw(), without);
}

// Over a network each takes its time.
TEST_F(ControlOnScreen, IsNotAskedForWhenTheMenusOfItsFigureGo) {
    const auto requestsOfClosing = [&](const std::string& menus) {
        // With 0 menus the second loop does not run, which gives the cost of the figure and its 30
        // controls alone.
        it.run("g = figure; for k = 1:30, uicontrol(g, 'Position', [12 * k 20 10 20]); end; for k = 1:" + menus +
               ", uimenu(uimenu(g)); end; drawnow");
        giveKeyboardTo("g");
        const unsigned long before = NextRequest(display);
        it.run("delete(g)");
        return NextRequest(display) - before;
    };
    const unsigned long without = requestsOfClosing("0"), mostForAMenu = 30;
    // Six menus may add 6 * 30 = 180 requests, and that limit does not grow with the number of
    // controls.
    EXPECT_LE(requestsOfClosing("6"), without + 6 * mostForAMenu);
}

// Last, because the display does not come back.
TEST_F(ControlOnScreen, OutlivesTheDisplay) {
    make("'Style', 'popupmenu', 'String', 'a|b'");
    clickOn("h");
    virtualDisplay.stop();
    // Gives the program several occasions to meet the lost connection and go on without it.
    it.run("for k = 1:5, drawnow; set(f, 'Name', char(64 + k)); end");
    ASSERT_FALSE(ZJR_x_connected());
    // Without a display the properties must still take new values, and even a new style and a new
    // control must not fail.
    it.run(
        "set(h, 'String', 'c|d|e', 'Value', 3, 'FontSize', 20, 'Enable', 'off', 'Style', 'listbox'); uicontrol; "
        "drawnow");
    EXPECT_EQ(it.number("get(h, 'Value')"), 3);
}
