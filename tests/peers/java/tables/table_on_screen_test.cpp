// Tables under real pointer and key input.
#include <random>

#include "tests/support/frame_on_screen.h"

namespace {

// The table t fills the figure. Its rows are about 20 pixels high and its columns 100 wide; only the columns have
// names.
struct TableOnScreen : FrameOnScreen {
    // Sets up a column of numbers, one of check boxes and one of drop-down lists, all editable.
    // Edits are counted in edits, and the last selection is kept in the application data "cells",
    // where a test can wait for it.
    void SetUp() override {
        ASSERT_NO_FATAL_FAILURE(FrameOnScreen::SetUp());
        it.run(
            "t = uitable(f, 'Position', [1 1 400 300], 'Data', {1 / 3, false, 'one'; 2, true, 'two'}, 'RowName', [],"
            " 'ColumnWidth', {100 100 100}, 'ColumnEditable', true, 'ColumnFormat', {[] [] {'one' 'two' 'three'}});"
            "edits = 0; set(t, 'CellEditCallback', 'edits = edits + 1;'); setappdata(t, 'cells', []);"
            "set(t, 'CellSelectionCallback', @(t, event) setappdata(t, 'cells', event.Indices));"
            "extent = get(t, 'Extent'); drawnow");
        // The extent covers the row of names and two rows of data, so a third of its height is one
        // row.
        rowHeight = int(it.number("extent(4)")) / 3;
    }
    // Row 0 is the names.
    ScreenPoint cell(int row, int column) { return inFigure(100 * column - 50, 298 - rowHeight * row - rowHeight / 2); }
    // The expected cells are evaluated by the interpreter too, so both sides have the same printed
    // form.
    testing::AssertionResult selects(const std::string& cells) {
        return becomes("getappdata(t, 'cells')", it.value(cells));
    }
    testing::AssertionResult holds(const std::string& data) { return becomes("get(t, 'Data')", it.value(data)); }

    // Waits for the selection and then for the keyboard, or the first typed letters could go
    // elsewhere. Callers wrap it in ASSERT_NO_FATAL_FAILURE, because a failed ASSERT leaves just
    // this method.
    void enterFirstCell() {
        click(cell(1, 1));
        ASSERT_TRUE(selects("[1 1]"));
        awaitKeyboardIn("t");
    }
    void drag(ScreenPoint from, ScreenPoint to) {
        movePointer(from);
        press();
        // Moves in quarters, so that Java sees a motion and not a jump: from x = 50 to 150 it
        // passes 75, 100 and 125.
        for (int step = 1; step <= 4; ++step)
            movePointer({from.x + (to.x - from.x) * step / 4, from.y + (to.y - from.y) * step / 4});
        release();
    }

    int rowHeight = 0;
};

TEST_F(TableOnScreen, TakesTypedEdits) {
    ASSERT_NO_FATAL_FAILURE(enterFirstCell());
    // Escape drops the 99, so it must appear neither in the data nor in the count of edits.
    type("99");
    pressKey(XK_Escape);
    pressKey(XK_F2);
    pressKey(XK_Return);  // nothing was changed, so the number keeps its digits
    // Return also moves the selection one row down, which is where 7.5 is typed.
    ASSERT_TRUE(selects("[2 1]"));
    awaitKeyboardIn("t");
    type("7.5");
    pressKey(XK_Return);
    EXPECT_TRUE(holds("{1 / 3, false, 'one'; 7.5, true, 'two'}"));
    EXPECT_TRUE(becomes("edits", "1"));
    // Compares the full double: reading back a rounded text of 1/3 would change it.
    EXPECT_EQ(it.number("get(t, 'Data'){1, 1}"), 1.0 / 3);
}

TEST_F(TableOnScreen, CallbacksOfTheFigureSeeATypedEdit) {
    // The table moves up by 100 pixels, so the click at (200, 50) meets the bare figure.
    it.run("set(t, 'Position', [1 101 400 200]); set(f, 'WindowButtonDownFcn', 'seen = get(t, ''Data'');'); drawnow");
    ASSERT_NO_FATAL_FAILURE(enterFirstCell());
    it.run("seen = 0;");
    type("5");
    click(inFigure(200, 50));
    // The 5 was never confirmed with Return. It has to be stored before the figure's callback
    // reads the data.
    EXPECT_TRUE(becomes("seen", it.value("{5, false, 'one'; 2, true, 'two'}")));
}

// A click so quick that the button is released before it has the keyboard
TEST_F(TableOnScreen, LeavesTheKeyboardToWhatIsClicked) {
    // Of the two places clicked below, (50, 33) lies on the button and (200, 50) on the bare
    // figure. Both count in the same variable, so one check serves both.
    it.run(
        "set(t, 'Position', [1 101 400 200]); pressed = 0; uicontrol(f, 'Position', [21 21 60 24], 'Callback', "
        "'pressed = pressed + 1;'); set(f, 'WindowButtonDownFcn', 'pressed = pressed + 1;'); drawnow");
    for (const bool inEditor : {false, true})  // after F2 it has the keyboard, and otherwise the table
        for (const ScreenPoint place : {inFigure(50, 33), inFigure(200, 50)}) {
            // Puts a click elsewhere between two rounds, so that the clicks on the first cell do
            // not make a double click.
            click(cell(2, 1));
            ASSERT_NO_FATAL_FAILURE(enterFirstCell());
            // The editor must have the keyboard before the 5 is typed, or this round would repeat
            // the other case.
            if (inEditor) pressKey(XK_F2), awaitAnswers();
            type("5");
            it.run("pressed = 0;");
            movePointer(place);
            // Press and release follow each other directly, without waiting for the program in
            // between.
            for (const bool down : {true, false}) XTestFakeButtonEvent(display, Button1, down, CurrentTime);
            ASSERT_TRUE(becomes("pressed", "1"));
            awaitAnswers();
            // This key must not reach the cell any more. If it did, the posted click would store
            // it and the data would no longer hold the 5.
            type("7");
            awaitAnswers();
            it.run("post(f, 'click', [200 50]); drawnow");  // would confirm the 7
            EXPECT_TRUE(holds("{5, false, 'one'; 2, true, 'two'}"));
            // Puts another number into the first cell, so that the 5 of the next round is a change
            // again.
            it.run("set(t, 'Data', {1, false, 'one'; 2, true, 'two'}); drawnow");
        }
}

// A KeyPressFcn that handles events meanwhile
TEST_F(TableOnScreen, RunsTheCallbacksOfEditsInOrder) {
    // Each key lets other events in for 0.05 seconds, so a later edit could overtake an earlier
    // one. The callback appends the row of each edit to a list that shows their order.
    it.run(
        "set(t, 'KeyPressFcn', 'pause(0.05)', 'CellEditCallback', @(o, edit) setappdata(0, 'rows', "
        "[getappdata(0, 'rows') edit.Indices(1)])); setappdata(0, 'rows', []);");
    click(cell(1, 1));
    ASSERT_TRUE(selects("[1 1]"));
    awaitAnswers();
    // The keys are sent without waiting for answers. Return moves down, so 5 goes into row 1 and 6
    // into row 2.
    for (const KeySym key : {XK_5, XK_Return, XK_6, XK_Return}) changeKey(key, true), changeKey(key, false);
    EXPECT_TRUE(becomes("getappdata(0, 'rows')", "[1 2]"));
}

// Java is busy with the list, so that all keys wait for the field, and follow each other without a pause.
TEST_F(TableOnScreen, TakesKeysThatHaveWaited) {
    it.run(
        "set(t, 'Position', [1 101 400 200]); e = uicontrol(f, 'Style', 'edit', 'Position', [21 21 60 24]);"
        "items = cell(1, 100000); for i = 1:100000, items{i} = 'an item'; end;"
        "list = uicontrol(f, 'Style', 'listbox', 'Position', [101 21 60 60], 'Enable', 'off'); drawnow");
    // Begins with an idle Java, so that the work that delays the keys is that of the next line.
    awaitAnswers();
    it.run("for i = 1:5, set(list, 'String', items(i:end)); end, uicontrol(e)");
    constexpr KeySym keys[] = {XK_Tab, XK_F2, XK_1, XK_Return, XK_Down}, modifiers[] = {XK_Control_L, XK_Shift_L};
    // The generator has its default seed, so every run sends the same 300 keys.
    std::minstd_rand random;
    for (int i = 0; i < 300; ++i) {
        const KeySym key = keys[random() % 5], modifier = modifiers[random() % 2];
        const bool isModified = random() % 2;
        if (isModified) changeKey(modifier, true);
        changeKey(key, true), changeKey(key, false);
        // Releases the modifier in the same round, or it would alter the keys that follow.
        if (isModified) changeKey(modifier, false);
    }
    awaitAnswers();  // TearDown looks for exceptions
}

TEST_F(TableOnScreen, BeginsAnEditWithAComposedLetter) {
    KeySym accent = XK_dead_circumflex;
    // Binds key code 253 to the dead accent, so that the test does not depend on the keyboard
    // layout having one.
    XChangeKeyboardMapping(display, 253, 1, &accent, 1);
    it.run("set(t, 'Data', {'a'; 'b'}, 'ColumnFormat', []); drawnow");
    ASSERT_NO_FATAL_FAILURE(enterFirstCell());
    // The accent alone gives no letter. Together with the e it gives ê, which must open the editor
    // and be kept as its first letter.
    for (const KeySym key : {accent, KeySym(XK_e), KeySym(XK_t), KeySym(XK_e), KeySym(XK_Return)}) pressKey(key);
    EXPECT_TRUE(holds("{'ête'; 'b'}"));
}

TEST_F(TableOnScreen, IsLeftByControlTabWhileACellIsTypedInto) {
    it.run("set(t, 'Position', [1 101 400 200]); b = uicontrol(f, 'Position', [21 21 60 24]); drawnow");
    for (const bool inEditor : {false, true}) {  // after F2 it has the keyboard, and otherwise the table
        ASSERT_NO_FATAL_FAILURE(enterFirstCell());
        if (inEditor) pressKey(XK_F2), awaitAnswers();
        // The rounds type different digits, so the second cannot pass on what the first has
        // stored.
        type(inEditor ? "8" : "7");
        // Control+Tab must store the edit and hand the keyboard to the button, rather than go to
        // another cell.
        pressKey(XK_Tab, XK_Control_L);
        awaitKeyboardIn("b");
        EXPECT_TRUE(becomes("get(t, 'Data'){1}", inEditor ? "8" : "7"));
        click(cell(2, 1));  // or the next click would be the second half of a double click
        ASSERT_TRUE(selects("[2 1]"));
    }
}

// The table still has the keyboard after the first letter.
TEST_F(TableOnScreen, TakesTheCommandsOfTheClipboardForATypedText) {
    ASSERT_NO_FATAL_FAILURE(enterFirstCell());
    type("12");
    // Selects the 12, copies it, replaces the selection with the first paste and appends the
    // second: 1212. Had the table taken the commands, they would have acted on cells instead of
    // the text.
    for (const KeySym key : {XK_a, XK_c, XK_v, XK_v}) pressKey(key, XK_Control_L);
    pressKey(XK_Return);
    EXPECT_TRUE(holds("{1212, false, 'one'; 2, true, 'two'}"));
}

TEST_F(TableOnScreen, CopiesCellsAsTheyAreEdited) {
    it.run(
        "set(t, 'Data', [1 1 / 3], 'Position', [1 101 400 200]); e = uicontrol('Style', 'edit', 'Position', [1 1 300 "
        "30]);"
        "drawnow");
    ASSERT_NO_FATAL_FAILURE(enterFirstCell());
    // Extends the selection to the second column, so two cells are copied.
    pressKey(XK_Right, XK_Shift_L);
    ASSERT_TRUE(selects("[1 1; 1 2]"));
    pressKey(XK_c, XK_Control_L);
    click(inFigure(100, 15));
    awaitKeyboardIn("e");
    pressKey(XK_v, XK_Control_L);
    pressKey(XK_Return);
    // Cells are separated by a tab, and 1/3 comes with at least 15 digits instead of the short
    // form of a display. The digits after them are left open.
    EXPECT_TRUE(waitFor([&] { return it.value("get(e, 'String')").starts_with("'1\t0.333333333333333"); }))
        << it.value("get(e, 'String')");
}

TEST_F(TableOnScreen, KeepsWhatIsBeingTypedWhenTheProgramChangesIt) {
    // An empty atOnce means that the editor stays open through the change and Return stores the
    // text. With 'xy' in atOnce, the change ends the edit and the text is stored right away, so
    // Return adds nothing.
    const struct {
        const char *change, *atOnce, *afterReturn;  // what the edits have entered
    } cases[] = {
        {"'Data', {'a'; 'b'; 'c'}", "''", "'xy'"},
        {"'Data', {'a' 'A'; 'b' 'B'}", "''", "'xy'"},
        {"'Data', {'a'}", "''", "'xy'"},
        {"'Data', cell(0, 1)", "''", "''"},  // the cell has gone
        {"'ColumnWidth', {60}", "''", "'xy'"},
        {"'ColumnFormat', {'char'}", "''", "'xy'"},
        {"'ColumnFormat', {{'a' 'c'}}", "'xy'", "'xy'"},  // a drop-down list takes no typing
        {"'ColumnName', {'one' 'two'}", "''", "'xy'"},
        {"'RowName', {'one' 'two' 'three'}", "''", "'xy'"},
        {"'FontSize', 17", "''", "'xy'"},
        {"'Position', [1 101 300 200]", "''", "'xy'"},
        {"'ColumnEditable', false", "'xy'", "'xy'"},
        {"'Enable', 'off'", "'xy'", "'xy'"},
        {"'Enable', 'inactive'", "'xy'", "'xy'"},
        {"'Visible', 'off'", "'xy'", "'xy'"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.change);
        // Every case gets a new table, since the changes would otherwise pile up.
        it.run(
            "delete(t); entered = ''; t = uitable(f, 'Position', [1 1 400 300], 'Data', {'a'; 'b'}, 'RowName', [],"
            "'ColumnWidth', {100}, 'ColumnEditable', true, 'CellEditCallback', 'entered = get(t, ''Data''){1};',"
            "'CellSelectionCallback', @(t, event) setappdata(t, 'cells', event.Indices)); drawnow");
        click(cell(2, 1));  // or the next click would be the second half of a double click
        ASSERT_NO_FATAL_FAILURE(enterFirstCell());
        // Set after the cell was entered, so the count starts with the x: two letters and Shift
        // make 3.
        it.run("typed = 0; set(t, 'KeyPressFcn', 'typed = typed + 1;');");
        type("xy");
        pressKey(XK_Shift_L);
        ASSERT_TRUE(becomes("typed", "3"));  // with the last key, the letters have arrived
        it.run(std::string("set(t, ") + c.change + ")");
        awaitAnswers();
        EXPECT_EQ(it.value("entered"), c.atOnce);
        pressKey(XK_Return);
        awaitAnswers();
        EXPECT_EQ(it.value("entered"), c.afterReturn);
    }
}

TEST_F(TableOnScreen, GrowsWhileItIsFilledIn) {
    // Each edit adds a row "-" from within its own callback, so the data is replaced while the
    // table is finishing the edit.
    it.run(
        "set(t, 'Data', {'a'}, 'ColumnFormat', [], 'CellEditCallback', "
        "'set(t, ''Data'', [get(t, ''Data''); {''-''}])'); drawnow");
    ASSERT_NO_FATAL_FAILURE(enterFirstCell());
    type("x");
    pressKey(XK_Return);
    ASSERT_TRUE(holds("{'x'; '-'}"));
    // The selection has to survive the new data: Down then leads from row 1 to row 2, where the y
    // belongs.
    pressKey(XK_Down);
    type("y");
    pressKey(XK_Return);
    EXPECT_TRUE(holds("{'x'; 'y'; '-'}"));
}

TEST_F(TableOnScreen, TogglesCheckBoxes) {
    click(cell(1, 2));
    // A single click both selects the cell and toggles its box.
    ASSERT_TRUE(holds("{1 / 3, true, 'one'; 2, true, 'two'}"));
    awaitKeyboardIn("t");
    // Down reaches the box of row 2, and the blank switches it from true to false.
    pressKey(XK_Down);
    type(" ");
    EXPECT_TRUE(holds("{1 / 3, true, 'one'; 2, false, 'two'}"));
}

TEST_F(TableOnScreen, OffersChoices) {
    constexpr uint32_t highlight = 0xa3b8cc;  // of the choice under the pointer
    // The list opens below the cell with choices one row high, so the third is 3 * rowHeight below
    // the middle of the cell.
    const ScreenPoint lastChoice = {cell(1, 3).x + 30, cell(1, 3).y + 3 * rowHeight};
    click(cell(1, 3));
    ASSERT_TRUE(selects("[1 3]"));
    // The list takes a while to appear. Each try moves the pointer by one pixel and back, which
    // gives an open list a motion to react to, and the colour shows that the click will meet the
    // choice.
    ASSERT_TRUE(waitFor([&] {
        movePointer({lastChoice.x + 1, lastChoice.y});
        movePointer(lastChoice);
        return pixelAt(lastChoice) == highlight;
    }));
    click(lastChoice);
    EXPECT_TRUE(holds("{1 / 3, false, 'three'; 2, true, 'two'}"));
}

TEST_F(TableOnScreen, LettersFindChoices) {
    ASSERT_NO_FATAL_FAILURE(enterFirstCell());
    // Two steps right lead to the third column, where t finds 'two', the first choice with that
    // letter.
    for (const KeySym key : {XK_Right, XK_Right, XK_t}) pressKey(key);
    EXPECT_TRUE(holds("{1 / 3, false, 'two'; 2, true, 'two'}"));
    // Typed soon after the t, the h extends the search to "th", which fits 'three'.
    pressKey(XK_h);
    EXPECT_TRUE(holds("{1 / 3, false, 'three'; 2, true, 'two'}"));
    pressKey(XK_Down);
    // In the new row the search starts afresh. Its value is already 'two', so t goes on to the
    // next match, 'three'.
    pressKey(XK_t);
    EXPECT_TRUE(holds("{1 / 3, false, 'three'; 2, true, 'three'}"));
}

TEST_F(TableOnScreen, NamesTheColumnsOfDataWhenTheyAreRearranged) {
    // Without editing, the clicks below select cells and toggle no box.
    it.run("set(t, 'RearrangeableColumns', 'on', 'ColumnEditable', false); drawnow");
    // Dragging the first name onto the second shows the data columns in the order 2, 1, 3.
    drag(cell(0, 1), cell(0, 2));
    // The second place on the screen now holds column 1 of the data, and that is what the callback
    // must report.
    click(cell(2, 2));
    ASSERT_TRUE(selects("[2 1]"));  // before the next drag: Java merges the motions that wait in its queue
    drag(cell(1, 2), cell(2, 3));
    // The drag covers places 2 and 3, which are columns 1 and 3 of the data.
    EXPECT_TRUE(selects("[1 1; 1 3; 2 1; 2 3]"));
}

TEST_F(TableOnScreen, LeavesPressesToTheFigureUnlessItIsEnabled) {
    it.run("pressed = 0; set(t, 'Enable', 'inactive', 'ButtonDownFcn', 'pressed = 1;'); drawnow");
    // This cell has a check box, which would toggle in an enabled table. Here the press must cause
    // neither an edit nor a selection.
    click(cell(1, 2));
    EXPECT_TRUE(becomes("pressed", "1"));
    EXPECT_EQ(it.value("{edits getappdata(t, 'cells')}"), "{0 []}");
}

TEST_F(TableOnScreen, MayDeleteItsFigureInAnEdit) {
    it.run("set(t, 'CellEditCallback', 'delete(f)')");
    // Toggling the box is the edit, so its callback deletes the figure, and the table with it,
    // while the table is still handling the click.
    click(cell(1, 2));
    EXPECT_TRUE(becomes("double(ishandle(f))", "0"));
}

}  // namespace
