// Tables in frames without a window: what their peers are sent, what they show, and what comes back.
#include "tests/support/in_frame.h"
#include "tests/support/java_calls.h"
#include "ui/tables/uitable.h"

namespace {

// Packed as 0xRRGGBB, the form in which the pixels of a HostPicture are searched and counted
// below.
constexpr uint32_t red = 0xff0000, green = 0x00ff00, blue = 0x0000ff;

// The callbacks of the table t keep their last event data in the root's application data.
struct TablePeer : InFrame {
    // The table starts with editable columns and both callbacks in place, so a test changes only
    // what it is about. The edit callback keeps the whole event, the selection callback only its
    // Indices. Both use the names under which after() looks for them.
    void SetUp() override {
        InFrame::SetUp();
        it.run(
            "t = uitable(f, 'Data', [1 2; 3 4], 'ColumnEditable', true, 'Position', [11 21 250 100]);"
            "set(t, 'CellEditCallback', @(t, event) setappdata(0, 'edit', event));"
            "set(t, 'CellSelectionCallback', @(t, event) setappdata(0, 'selection', event.Indices));");
    }

    // The value that the script's input leaves under that name; 'none' without a callback.
    std::string after(const std::string& script, const std::string& name, const std::string& read = "got") {
        // The name is reset to 'none' first, so that an event left by an earlier script cannot
        // pass for a new one. A posted input only waits in a queue; drawnow handles it and runs
        // the callback before the value is fetched.
        it.run("setappdata(0, '" + name + "', 'none');" + script + "; drawnow; got = getappdata(0, '" + name + "');");
        // A char value can only be the 'none' from above, and it is returned as it is, because an
        // expression such as got.Indices would fail on it.
        return it.value(it.value("class(got)") == "'char'" ? "got" : read);
    }
    // Posts one edit and gathers five fields of its event in one cell, so that a single comparison
    // covers them. The arguments are script text: the cell, then the value typed, as in "[1 2],
    // '7.5'".
    std::string edit(const std::string& arguments) {
        return after("post(t, 'edit', " + arguments + ")", "edit",
                     "{got.Indices got.PreviousData got.EditData got.NewData got.Error}");
    }
    // Gives the names of the listed Java calls that the script causes, in order and separated by
    // spaces. A call that is not in the list goes unnoticed, so a test that cares about another
    // one has to ask javaCallsOf itself.
    std::string calls(const std::string& script) {
        return javaCallsOf(script, {"addComponent", "removeComponent", "initializePeerProperty", "setFont",
                                    "setVisible", "dataChanged", "updateCellAt", "getControlExtent", "setColumnWidth"});
    }
    // The settings stay on the table after the picture is taken, so the order in which looks are
    // taken decides what the table holds afterwards.
    std::vector<uint32_t> look(const std::string& settings) {
        it.run("set(t, " + settings + ")");
        return printImageOf("t").pixels;
    }
    // The first red pixel of the figure, from the top left corner; empty without one.
    std::vector<int> firstRed() {
        it.run("drawnow");
        const HostPicture picture = it.pixels("f");
        const auto first = std::ranges::find(picture.pixels, red);
        if (first == picture.pixels.end()) return {};
        // Pixels lie row by row from the top. In a picture 400 wide, index 805 is column 5 of row
        // 2, both counted from 0.
        const int index = int(first - picture.pixels.begin());
        return {index % picture.width, index / picture.width};
    }
};

// A refused edit shows in one of two ways. Where the cell cannot be edited or the value does not
// suit it, no callback runs and the event is 'none'. Where only storing the value fails, the
// callback does run, with an empty NewData and the reason in Error. Data stays as it was in both.
TEST_F(TablePeer, TakesEdits) {
    const struct {
        const char *settings, *edit, *event, *data;
    } cases[] = {
        {"'Data', [1 2; 3 4]", "[1 2], '7.5'", "{[1 2] 2 '7.5' 7.5 []}", "[1 7.5;3 4]"},
        {"'Data', [1 2]", "[1 1], 0.1", "{[1 1] 1 '0.1' 0.1 []}", "[0.1 2]"},
        {"'Data', {'a' 2}", "[1 1], 'é<html>'", "{[1 1] 'a' 'é<html>' 'é<html>' []}", "{'é<html>' 2}"},
        {"'Data', {'a' false}", "[1 2], true", "{[1 2] false true true []}", "{'a' true}"},
        {"'Data', {'a' false}", "[1 2], 'text'", "'none'", "{'a' false}"},
        {"'Data', [1 2]", "[2 1], 5", "'none'", "[1 2]"},
        {"'Data', [1 2], 'ColumnEditable', [true false]", "[1 2], 5", "'none'", "[1 2]"},
        {"'Data', [1 2], 'ColumnEditable', []", "[1 1], 5", "'none'", "[1 2]"},
        {"'Data', [1 2], 'Enable', 'inactive'", "[1 1], 5", "'none'", "[1 2]"},
        {"'Data', [1 2], 'Visible', 'off'", "[1 1], 5", "'none'", "[1 2]"},
        {"'Data', {'a'}, 'ColumnFormat', {{'a' 'b'}}", "[1 1], 'b'", "{[1 1] 'a' 'b' 'b' []}", "{'b'}"},
        {"'Data', {'a'}, 'ColumnFormat', {{'a' 'b'}}", "[1 1], 'c'", "'none'", "{'a'}"},
        {"'Data', 0, 'ColumnFormat', {'logical'}", "[1 1], 1",
         "{[1 1] 0 true [] 'Cannot convert logical edit to numeric matrix.'}", "0"},
        {"'Data', 0, 'ColumnName', {'a' 'b'}", "[1 2], 1",
         "{[1 2] [] '1' [] 'Table data is not editable at this location.'}", "0"},
    };
    for (const auto& c : cases) {
        // One table serves the whole list, so what an earlier case switched off is switched on
        // again. ColumnName is not reset; only the last case sets it.
        it.run("set(t, 'ColumnEditable', true, 'Enable', 'on', 'Visible', 'on', 'ColumnFormat', {});");
        it.run(std::string("set(t, ") + c.settings + ")");
        // The expected event is itself a script expression. Evaluating it gives both sides the
        // same notation.
        EXPECT_EQ(edit(c.edit), it.value(c.event)) << c.settings << ": " << c.edit;
        EXPECT_EQ(it.value("get(t, 'Data')"), it.value(c.data)) << c.settings << ": " << c.edit;
    }
}

TEST_F(TablePeer, ShowsAnEditOnlyIfItWasAccepted) {
    // The two looks are taken from left to right, so the table holds the 2 again when the edit is
    // posted. Swapped, it would already show the 9.
    const std::vector<uint32_t> edited = look("'Data', [1 9; 3 4]"), before = look("'Data', [1 2; 3 4]");
    ASSERT_NE(edited, before);
    // Without a drawnow the edit is still waiting, and the picture must not show the 9 yet.
    it.run("post(t, 'edit', [1 2], 9)");
    EXPECT_EQ(printImageOf("t").pixels, before);
    // Accepting the edit sends the one cell and not the whole data again, which would appear here
    // as dataChanged.
    EXPECT_EQ(calls("drawnow"), "updateCellAt");
    EXPECT_EQ(printImageOf("t").pixels, edited);
}

// The steps build on each other's selection. Selecting the same cells twice reports once, and a
// cell outside the 3 by 3 data reports nothing. Cells that form no block are completed to one:
// rows 1 and 2 with columns 1 and 3 give four cells. New data of the same size keeps the
// selection, so the right arrow leads from [2 1] to [2 2].
TEST_F(TablePeer, ReportsSelectionsAndKeys) {
    it.run("set(t, 'Data', ones(3, 3))");
    const std::pair<const char*, const char*> steps[] = {
        {"post(t, 'select', [1 2; 2 2; 3 2])", "[1 2; 2 2; 3 2]"},
        {"post(t, 'select', [1 2; 2 2; 3 2])", "'none'"},
        {"post(t, 'select', [4 1])", "'none'"},
        {"post(t, 'select', [1 1; 2 3])", "[1 1; 1 3; 2 1; 2 3]"},
        {"post(t, 'select', [])", "zeros(0, 2)"},
        {"post(t, 'select', [1 1]); post(t, 'key', 'downarrow')", "[2 1]"},
        {"set(t, 'Data', zeros(3, 3)); post(t, 'key', 'rightarrow')", "[2 2]"},
        {"set(t, 'Data', 1); get(t, 'Extent');", "'none'"},
    };
    for (const auto& [script, cells] : steps) EXPECT_EQ(after(script, "selection"), it.value(cells)) << script;

    // Each callback appends its own mark to keys. The expected 'vx^' fixes the order: the figure
    // sees the press before the table does, and one posted key brings its release as well.
    it.run(
        "keys = ''; set(t, 'KeyPressFcn', 'keys = [keys get(f, ''CurrentCharacter'')];');"
        "set(f, 'WindowKeyPressFcn', 'keys = [keys ''v''];', 'WindowKeyReleaseFcn', 'keys = [keys ''^''];');"
        "post(t, 'key', 'x'); drawnow");
    EXPECT_EQ(it.value("keys"), "'vx^'");
}

// These errors come from post itself, before anything is queued for the table: two cells for one
// edit, two values for one cell, a kind of input that it does not take, rows that are not pairs,
// and NaN as an index. A well-formed cell outside the table is no error; the tests above expect it
// to be ignored.
TEST_F(TablePeer, RefusesMalformedPosts) {
    for (const char* script : {"post(t, 'edit', [1 1; 2 2], 1)", "post(t, 'edit', [1 1], [1 2])", "post(t, 'action')",
                               "post(t, 'select', [1 2 3])", "post(t, 'select', [NaN 1])"})
        EXPECT_EQ(it.errorOf(script).identifier, "ZEVRA:post:BadArgument") << script;
}

// Each input reaches another of the three callbacks, and each callback deletes either the table or
// the whole figure around it while the peer is still busy with that input.
TEST_F(TablePeer, MayBeDeletedByItsCallbacks) {
    for (const std::string doomed : {"t", "g"})
        for (const std::string input : {"'edit', [1 1], 2", "'select', [1 1]", "'key', 'a'"}) {
            it.run("g = figure; t = uitable(uipanel(g), 'Data', 1, 'ColumnEditable', true); end_ = 'delete(" + doomed +
                   ")'; set(t, 'CellEditCallback', end_, 'CellSelectionCallback', end_, 'KeyPressFcn', end_);");
            it.run("post(t, " + input + "); drawnow");
            // The handle is gone only if the callback ran, so this also catches an input that was
            // never delivered.
            EXPECT_EQ(it.number("ishandle(t)"), 0) << doomed << ", " << input;
        }
    // Reading Extent handles the events that are waiting.
    it.run("t = uitable(f, 'Data', 1, 'CellSelectionCallback', 'delete(t)'); post(t, 'select', [1 1]);");
    // The loop ends only because reading Extent lets the callback run. The table may vanish in the
    // middle of a get, so an error is accepted here.
    it.errorOf("while ishandle(t), get(t, 'Extent'); end");
    EXPECT_EQ(it.number("ishandle(t)"), 0);
}

// A listener of Data runs while the peer is reading it.
TEST_F(TablePeer, MayBeDeletedWhileItsDataIsRead) {
    struct Deleter : QBListener {
        bool eventFired(QBEvent*) override { return inEvalCmd("delete(t)", 1) == 0; }
    } deleter;
    // The table starts invisible because a hidden table is sent nothing. The listener is then in
    // place before the peer reads Data for the first time.
    it.run("t = uitable(f, 'Visible', 'off', 'Data', 1);");
    QBInterface* table = objectOf("t")->qbi;
    // The event before a get comes while the reader still waits for the value, so the table is
    // deleted inside that read.
    table->addListener(table->getProperty("Data"), QBPropInfo::propertyPreGetEvent(), &deleter);
    // Showing the table may fail or warn once it has been deleted under way. Neither is checked,
    // only that the handle is gone and the program still runs.
    it.errorOf("set(t, 'Visible', 'on'); drawnow");
    it.takeWarnings();
    EXPECT_EQ(it.number("ishandle(t)"), 0);
}

TEST_F(TablePeer, IsSentNoMoreThanItNeeds) {
    // The steps share u and depend on their order. Setting the same weight again sends no second
    // font. With normalized FontUnits a new height alone changes the font, hence setFont after a
    // mere Position. A hidden table gets no calls, and showing it sends everything at once with
    // its initialization.
    const std::pair<const char*, const char*> steps[] = {
        {"u = uitable(f, 'Data', 1, 'FontSize', 12); drawnow", "initializePeerProperty addComponent"},
        {"set(u, 'FontWeight', 'bold'); set(u, 'FontWeight', 'bold', 'Position', [1 1 99 99]); drawnow", "setFont"},
        {"set(u, 'FontUnits', 'normalized');", "setFont"},
        {"set(u, 'Position', [1 1 99 200]);", "setFont"},
        {"set(u, 'Data', [], 'ColumnWidth', {3}); set(u, 'ColumnWidth', 'auto')",
         "dataChanged setColumnWidth setColumnWidth"},
        {"delete(u)", "removeComponent"},
        {"u = uitable(f, 'Visible', 'off'); set(u, 'Data', 1); drawnow", ""},
        {"set(u, 'Visible', 'on'); drawnow", "initializePeerProperty addComponent"},
    };
    for (const auto& [script, expected] : steps) EXPECT_EQ(calls(script), expected) << script;
    // A drawnow with nothing changed must not send the position again.
    EXPECT_EQ(javaCallsOf("drawnow", {"setPosition"}), "");

    // Measuring needs a component, so reading Extent of a hidden table creates one, adds it, asks
    // it and takes it out again.
    it.run("g = figure('UseQV2', 'on'); u = uitable(g, 'Visible', 'off', 'Data', 1);");
    EXPECT_EQ(calls("extent = get(u, 'Extent');"),
              "initializePeerProperty addComponent getControlExtent removeComponent");
    EXPECT_GT(it.number("extent(3)"), 75);
    // The peer made for measuring is kept, so showing the table adds it without a second
    // initialization.
    EXPECT_EQ(calls("set(u, 'Visible', 'on'); drawnow"), "setVisible addComponent");
}

TEST_F(TablePeer, MeasuresItsExtent) {
    // Without headers the width is that of the columns, 40 + 60 = 100, plus a border for which 4
    // pixels are allowed.
    it.run("set(t, 'RowName', [], 'ColumnName', [], 'ColumnWidth', {40 60}); bare = get(t, 'Extent');");
    EXPECT_EQ(it.value("bare(1:2)"), "[0 0]");
    EXPECT_NEAR(it.number("bare(3)"), 100, 4) << "the columns and a border";
    it.run("set(t, 'Data', ones(4, 2)); longer = get(t, 'Extent'); set(t, 'RowName', 'numbered', 'ColumnName', 'a');");
    // Without headers the height comes from the rows alone, and the data went from 2 rows to 4.
    EXPECT_NEAR(it.number("longer(4)"), 2 * it.number("bare(4)"), 4);
    // The comparison works element by element: the headers make the table wider and higher but
    // leave its origin at 0.
    EXPECT_EQ(it.value("double(get(t, 'Extent') > longer)"), "[0 0 1 1]");
    it.run("named = get(t, 'Extent'); set(t, 'Units', 'normalized'); part = get(t, 'Extent');");
    // A normalized extent is a fraction of the figure, so its width times 400 gives the pixels
    // again.
    EXPECT_NEAR(it.number("part(3) * 400"), it.number("named(3)"), 1e-9);
}

TEST_F(TablePeer, ShowsItsColors) {
    it.run("set(t, 'BackgroundColor', [1 0 0; 0 1 0], 'ForegroundColor', 'b', 'FontSize', 20)");
    const HostPicture striped = printImageOf("t");
    EXPECT_EQ(std::pair(striped.width, striped.height), std::pair(250, 100));
    // Red and green are the backgrounds of the two rows of data, blue is their text.
    for (const uint32_t color : {red, green, blue}) EXPECT_GT(striped.count(color), 0) << color;
    it.run("set(t, 'RowStriping', 'off', 'Enable', 'off')");
    // Without striping the first background colour serves for both rows, so the green is gone.
    // Disabled text loses its blue. The sum is 0 only if both counts are.
    EXPECT_EQ(printImageOf("t").count(green) + printImageOf("t").count(blue), 0);

    uitableGetDisplayManager(objectOf("t"))->recreatePeer();
    // The former green row is red now, so there must be more red than before. A peer that started
    // from defaults would show none.
    EXPECT_GT(printImageOf("t").count(red), striped.count(red)) << "a new peer gets all properties";
}

// A cell must look like the text in a column of the same alignment.
TEST_F(TablePeer, FormatsNumbers) {
    const struct {
        const char *format, *value, *text;
    } cases[] = {
        {"numeric", "pi", "3.1416"},
        {"short", "-12", "-12"},
        {"short", "123456.7", "1.2346e+05"},
        {"short", "-Inf", "-Inf"},
        {"short", "complex(1, -0.5)", "1 - 0.5000i"},
        {"short", "true", "1"},
        {"short", "int8(7)", "7"},
        {"short", "zeros(0, 3)", ""},
        {"LONG", "pi", "3.141592653589793"},
        {"short e", "pi", "3.1416e+00"},
        {"long e", "0.5", "5.000000000000000e-01"},
        {"short g", "100.5", "100.5"},
        {"short g", "1e20", "1e+20"},
        {"long g", "100", "100"},
        {"short eng", "31415.9", "31.4159e+03"},
        {"long eng", "0.05", "50.00000000000000e-03"},
        {"bank", "pi", "3.14"},
        {"+", "-3", "-"},
        {"rat", "pi", "355/113"},
        {"rat", "-0.75", "-3/4"},
        {"rat", "NaN", "NaN"},
    };
    // Wide enough for the long formats: in a column that cuts its text, different endings could
    // look the same.
    it.run("set(t, 'ColumnWidth', {200})");
    for (const auto& c : cases) {
        const std::string format = std::string("'ColumnFormat', {'") + c.format + "'}, 'Data', ";
        // The picture of the expected text, entered as a char cell in a column of the same format,
        // is the measure for the picture of the number.
        const std::vector<uint32_t> expected = look(format + "{'" + c.text + "'}");
        EXPECT_TRUE(look(format + "{" + c.value + "}") == expected) << c.value << " as " << c.format;
    }
    // The column still has the format rat from the last case. Here the value comes from a complex
    // matrix and not from a cell array.
    EXPECT_TRUE(look("'Data', complex(1, 2)") == look("'Data', {'1 + 2i'}"));
}

TEST_F(TablePeer, NeverReadsMarkup) {
    for (const std::string property : {"Data", "ColumnName", "RowName"}) {
        // Swing takes a text that begins with <html> for markup and would paint this background
        // red. The test wants the tags shown as plain characters, so no pixel may be red.
        it.run("set(t, '" + property + "', {'<html><body bgcolor=#ff0000>text'})");
        EXPECT_EQ(printImageOf("t").count(red), 0) << property;
    }
}

TEST_F(TablePeer, KeepsWordsApartAtALineEnd) {
    for (const std::string property : {"Data", "ColumnName", "RowName"}) {
        // char(10) is a line feed. It must look like a single space, neither dropped nor breaking
        // the line.
        it.run("set(t, '" + property + "', {['two' char(10) 'words']})");
        const HostPicture broken = printImageOf("t");
        it.run("set(t, '" + property + "', {'two words'})");
        EXPECT_TRUE(printImageOf("t").pixels == broken.pixels) << property;
    }
}

TEST_F(TablePeer, FollowsThePanelsAroundIt) {
    for (const std::string usesQV2 : {"off", "on"}) {
        SCOPED_TRACE("UseQV2 " + usesQV2);
        it.run("delete(f); f = figure('Position', [1 1 400 300], 'UseQV2', '" + usesQV2 +
               "'); t = uitable(f, 'Data', 1);");
        // The table is created in the figure and then moved two panels deep, so that changes of p
        // have to reach it through q.
        it.run(
            "p = uipanel(f, 'Units', 'pixels', 'Position', [1 1 300 200], 'BorderType', 'none'); q = uipanel(p);"
            "set(t, 'Parent', q, 'BackgroundColor', [1 0 0], 'Position', [1 1 200 99]);");
        const std::vector<int> before = firstRed();
        // The coordinates are used as an offset below, which needs a pixel to have been found.
        ASSERT_FALSE(before.empty());
        it.run("set(p, 'Position', [31 41 300 200])");
        // The panel moves from [1 1] to [31 41], 30 to the right and 40 up. Rows of the picture
        // count downwards, so the second coordinate falls.
        EXPECT_EQ(firstRed(), (std::vector{before[0] + 30, before[1] - 40}));
        it.run("set(p, 'Visible', 'off')");
        EXPECT_TRUE(firstRed().empty());
        // A table created inside a panel that is already hidden must stay out of sight too, and
        // appear with the panel.
        it.run("delete(t); t = uitable(q, 'Data', 1, 'BackgroundColor', [1 0 0], 'Position', [1 1 200 99]);");
        EXPECT_TRUE(firstRed().empty());
        it.run("set(p, 'Visible', 'on')");
        EXPECT_FALSE(firstRed().empty());
        // The new parent is another figure, while firstRed() still looks at f.
        it.run("set(t, 'Parent', figure)");
        EXPECT_TRUE(firstRed().empty());
    }
}

// No result is compared; the test passes if the program lives through it. The values strain sizes
// and arithmetic: a million rows at a font size of 1e9 exceed by far what 32 bits hold as a
// height. The settings pile up on one table, so later entries also meet the extremes of earlier
// ones.
TEST_F(TablePeer, SurvivesExtremes) {
    for (const char* settings :
         {"'Data', ones(1000, 1000)", "'Data', ones(1e6, 1), 'FontSize', 1e9", "'Data', ones(1, 1e5), 'FontSize', 1e-9",
          "'Data', ones(2, 4), 'ColumnWidth', {NaN -1 1e9 Inf}", "'Data', zeros(0, 3), 'ColumnFormat', {{} []}",
          "'Data', {char([255 1 200]) '' []}, 'RowName', char(255)", "'Data', struct('a', {})", "'Data', zeros(0, 1e9)",
          "'Position', [-1e9 -1e9 1e9 1e9]"}) {
        // A setting may be refused with an error. What follows must work in either case, with the
        // old value or the new.
        it.errorOf(std::string("set(t, ") + settings + ")");
        it.run("get(t, 'Extent'); post(t, 'select', [1 1]); post(t, 'edit', [1 1], 2); drawnow");
        it.pixels("f");
    }
}

}  // namespace
