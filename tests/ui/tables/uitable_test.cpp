// The properties of tables, and the edits and selections that their peers report.
#include <utility>

#include "include/property_access.h"
#include "platform/core/script/tree.h"
#include "platform/window/events/events.h"
#include "tests/ui/common/recording_component.h"
#include "ui/tables/cell_edit.h"

using Table = InFigure;

namespace {

// The callback stores the event structure in the variable `event`.
struct TableWithPeer : WithRecordingPeers {
    // Both callbacks run keepevent, which gets the table and the event structure as its arguments
    // and stores the event as the table's UserData. The event so outlives the callback, and fire()
    // can pick it up afterwards.
    TableWithPeer() {
        inRegisterFunction("keepevent", [](int, dqArray_tag**, int, dqArray_tag** prhs) {
            host().call("set", {dqCreateSharedCopy(prhs[0]), dqMakeText("UserData"), dqCreateSharedCopy(prhs[1])}, 0);
        });
        it.run("t = uitable('CellEditCallback', @keepevent, 'CellSelectionCallback', @keepevent);");
    }
    // The recorded calls are dropped just before the edit, so takeCalls() after an edit lists only
    // what that edit caused.
    void fire(UI_EventRecord& edit) {
        const dqCallFrame frame;
        takeCalls();
        fireCellEditCallback(objectOf("t"), &edit);
        // The edit may have deleted the table. Then `event` keeps its earlier value, which is why
        // some tests first set it to 'none' and can tell afterwards whether a callback left
        // anything.
        it.run("if ishandle(t), event = get(t, 'UserData'); end");
    }
    // Row and column count from zero here, while the event's Indices count from one: edit(0, 1,
    // ...) is reported as [1 2].
    void edit(int row, int column, const char* text) {  // null: a tick in a check box
        UI_EventRecord record;
        text ? record.initializeCellEditString(row, column, text) : record.initializeCellEditBoolean(row, column, true);
        fire(record);
    }
};

}  // namespace

// This fixture registers no recording managers, so the table has no display manager and its
// properties must work from the stored values alone.
TEST_F(Table, WorksWithoutAPeer) {
    const char* values =
        "get(t, {'Position', 'ColumnName', 'RowName', 'ColumnWidth', 'RowStriping', 'BackgroundColor', 'Data'})";
    // Values are compared as the text that the host prints for them, so spelling and class show up
    // in the expected strings.
    const std::string factory =
        it.value("{[20 20 300 300], 'numbered', 'numbered', 'auto', 'on', [1 1 1; 0.9608 0.9608 0.9608], []}");
    it.run("t = uitable; drawnow");
    EXPECT_EQ(it.value(values), factory);
    EXPECT_FALSE(getDisplayManager(objectOf("t")));
    // The copy is made after the changes and before the reset below. It can therefore show later
    // that resetting the original leaves the values of the copy alone.
    it.run(
        "set(t, 'Data', {1, 'abc'; true, []}, 'ColumnWidth', {100, 'Auto'}, 'ColumnName', {'x'}, 'Position', [1 2 3 4],"
        "'BackgroundColor', [1 0 0], 'ColumnEditable', [true false], 'ColumnFormat', {'short eng', 'LOGICAL', {'a', "
        "'b'}, []});"
        "c = copyobj(t, f); uitable(t); drawnow");
    // Column widths are stored in lower case: 'Auto' in the cell array reads back as 'auto', and
    // so does a plain 'AUTO' further down.
    EXPECT_EQ(it.value("get(t, 'ColumnWidth')"), "{100 'auto'}");
    const std::string changed = it.value(values);
    it.run("reset(t)");
    EXPECT_EQ(it.value(values), factory);
    it.run("t = c;");
    EXPECT_EQ(it.value(values), changed) << "of the copy";
    // Empty cells are accepted as data, although a nonempty matrix such as {[1 2]} is refused by
    // the next test.
    it.run("set(t, 'ColumnWidth', 'AUTO', 'Data', cell(1, 2))");
    EXPECT_EQ(it.value("get(t, {'ColumnWidth', 'Data'})"), "{'auto' {[] []}}");
}

TEST_F(Table, RefusesBadValues) {
    it.run("t = uitable;");
    const char* width = "ColumnWidth values must be either 'auto' or a pixel value.";
    const struct {
        const char *property, *value, *text;
    } cases[] = {
        {"Data", "zeros(2, 2, 2)", "Data must be a two-dimensional matrix."},
        {"Data", "struct('a', 1)", "Data must be a numeric, logical, or cell array"},
        {"Data", "{[1 2]}", "Data within a cell array must have size [1 1]"},
        {"Data", "{struct('a', 1)}", "Values within a cell array must be numeric, logical, or char"},
        {"ColumnEditable", "[1 0]", "ColumnEditable must be a logical array"},
        {"ColumnEditable", "[true; false]", "ColumnEditable must be a row vector"},
        {"ColumnWidth", "[]", width},
        {"ColumnWidth", "[100 200]", width},
        {"ColumnWidth", "{1, 'automatic'}", width},
        {"ColumnWidth", "{1; 2}", "ColumnWidth must be a row vector"},
        {"ColumnFormat", "'char'", "ColumnFormat must be a cell array"},
        {"ColumnFormat", "{'char'; 'char'}", "ColumnFormat must be a row vector"},
        {"ColumnFormat", "{'int'}",
         "ColumnFormat definitions must be either 'numeric', 'logical', 'char', or be a popupmenu definition"},
        {"ColumnFormat", "{{'a'; 'b'}}", "ColumnFormat popupmenu definitions must be row vectors"},
        {"ColumnFormat", "{{'a', 1}}", "ColumnFormat popupmenu definitions must contain only char values"},
        {"ColumnFormat", "{{'a', ''}}", "ColumnFormat popupmenu definitions cannot contain empty matrices"},
    };
    // The property name completes the error identifier, so a failing Data expects
    // "ZEVRA:qv:uitable:BadData". A new case fits in the table only if its identifier follows this
    // pattern.
    for (const auto& c : cases)
        EXPECT_EQ(it.errorOf(std::string("set(t, '") + c.property + "', " + c.value + ")"),
                  (HostError{std::string("ZEVRA:qv:uitable:Bad") + c.property, c.text}));
    // This one stands apart from the table because its identifier ends in the plural,
    // BadBackgroundColors.
    EXPECT_EQ(it.errorOf("set(t, 'BackgroundColor', zeros(3, 3))").identifier, "ZEVRA:qv:uitable:BadBackgroundColors");
    // A uicontrol is a live object but neither a table, a figure nor a container, so
    // leadingObject() gets past its check for the kind of argument and fails at the one for the
    // class.
    EXPECT_EQ(it.errorOf("uitable(uicontrol)"),
              (HostError{"ZEVRA:uitable:BadHandle", "Invalid figure or uitable handle"}));
}

TEST_F(TableWithPeer, TellsItsManager) {
    // Drops the calls recorded while the constructor made the table.
    takeCalls();
    // Five settings give four calls. The second {1} equals the stored data and is silent, while
    // {true} counts as a change from {1} because the class differs even though the values compare
    // equal.
    it.run("set(t, 'Data', {1}, 'Data', {1}, 'Data', {true}, 'ColumnWidth', {5}, 'FontName', 'Times')");
    EXPECT_EQ(takeCalls(), "dataChanged dataChanged columnWidthChanged fontChanged");
    EXPECT_EQ(goGetInt(objectOf("t"), "Enable"), 1);
}

TEST_F(TableWithPeer, ReportsAnEdit) {
    it.run("before = [1 2; 3 4]; set(t, 'Data', before)");
    // Replaces the 2 in the first row. The manager hears of that cell alone and gets no
    // dataChanged for the whole matrix.
    edit(0, 1, "7.5");
    EXPECT_EQ(takeCalls(), "updateCellAt(0,1)");
    EXPECT_EQ(it.value("{event.Indices, event.PreviousData, event.EditData, event.NewData, event.Error}"),
              "{[1 2] 2 '7.5' 7.5 []}");
    // The table was given the same matrix that `before` holds. The edit must change the table's
    // data without writing through to the variable.
    EXPECT_EQ(it.value("{get(t, 'Data'), before}"), it.value("{[1 7.5; 3 4], [1 2; 3 4]}"));
}

TEST_F(TableWithPeer, ConvertsAnEditToTheClassOfItsCell) {
    // A null text stands for a tick in a check box. The strings `after` and `error` are host
    // expressions for the data and for event.Error after the edit, so "[]" as the error means that
    // the edit raised none, even where the data stays as it was.
    const struct {
        const char *data, *format, *text, *after, *error;
    } cases[] = {
        {"int8([1 2])", "{}", "300", "int8([127 2])", "[]"},
        {"{uint8(5)}", "{}", "abc", "{uint8(0)}", "[]"},
        {"{[]}", "{}", "2", "{2}", "[]"},
        {"1", "{}", nullptr, "1", "'Cannot convert logical edit to numeric matrix.'"},
        {"[false false]", "{}", nullptr, "[true false]", "[]"},
        {"{false}", "{}", "TRUE", "{true}", "[]"},
        {"true", "{{'true', 'false'}}", "false", "false", "[]"},
        {"{false}", "{'logical'}", "TRUE", "{false}", "[]"},
        {"{true}", "{}", "maybe", "{true}", "'Cannot convert char edit to logical matrix.'"},
        {"true", "{'short eng'}", "false", "true", "'Cannot convert numeric edit to logical matrix.'"},
        {"{'abc'}", "{'numeric'}", "xyz", "{'xyz'}", "[]"},
        {"{'abc'}", "{'logical'}", "xyz", "{'abc'}", "[]"},
        {"{'abc'}", "{}", nullptr, "{'abc'}", "'Cannot convert logical edit to char matrix.'"},
        {"[]", "{}", "1", "[]", "'Table data is not editable at this location.'"},
    };
    for (const auto& c : cases) {
        // Data and format are both set anew for each case, so no case depends on the result of the
        // one before it.
        it.run(std::string("set(t, 'Data', ") + c.data + ", 'ColumnFormat', " + c.format + ")");
        edit(0, 0, c.text);
        // The expected side is evaluated by the host as well, so int8([127 2]) is compared in the
        // same printed form as the table's data. In that case 300 saturates at 127, the largest
        // int8.
        EXPECT_EQ(it.value("{get(t, 'Data'), event.Error}"),
                  it.value(std::string("{") + c.after + ", " + c.error + "}"))
            << c.data;
    }
    // The failures above reached the callback in event.Error and must not be issued as warnings
    // too.
    EXPECT_TRUE(it.takeWarnings().empty());

    // Replaces the callback that the constructor set. The message that the last case found in
    // event.Error now arrives as a warning instead.
    it.run("set(t, 'Data', 1, 'CellEditCallback', '')");
    // Row -1 lies outside the data, so there is no cell to convert for.
    edit(-1, 0, "1");
    EXPECT_EQ(
        it.takeWarnings(),
        (std::vector<HostError>{{"ZEVRA:qv:uitable:CellEditWarning", "Table data is not editable at this location."}}));
}

TEST_F(TableWithPeer, KeepsImaginaryPartsOfOtherCells) {
    const dqCallFrame frame;
    // The last argument makes the matrix complex. Both imaginary parts are then set to 9 so that a
    // lost one shows as a different number.
    dqArray_tag* data = dqCreateNumericMatrix(1, 2, dqINT16, 1);
    std::fill_n(static_cast<int16_t*>(dqEditImagElements(data)), 2, 9);
    goSetPointer(objectOf("t"), "Data", data);
    edit(0, 1, "4");
    const auto* imaginary = static_cast<const int16_t*>(dqImagElements(it.array("get(t, 'Data')")));
    EXPECT_EQ(imaginary[0], 9);
    // The new value 4 is real, so the edited cell loses its 9 while its neighbour keeps its own.
    // The event still has the old imaginary part in PreviousData.
    EXPECT_EQ(imaginary[1], 0);
    EXPECT_EQ(*static_cast<const int16_t*>(dqImagElements(it.array("event.PreviousData"))), 9);
}

TEST_F(TableWithPeer, ReportsASelection) {
    UI_EventRecord selection;
    selection.initializeCellSelection(it.array("[1 2; 3 4]"));
    // Selections go through their own callback function, not through fire(), so the event is read
    // directly from UserData. Comparing the whole structure also proves that Indices is its only
    // field.
    fireUitableCallback(objectOf("t"), ComponentEvent::cellSelection, &selection);
    EXPECT_EQ(it.value("get(t, 'UserData')"), it.value("struct('Indices', [1 2; 3 4])"));
}

TEST_F(TableWithPeer, RunsTheCallbackOfAnEditBeforeLaterInput) {
    // The key press is queued before the edit and would delete the table. If the edit handled
    // pending input before its callback, the handle would be gone and `event` would still be
    // 'none'.
    it.run("set(t, 'Data', 1); set(f, 'KeyPressFcn', 'delete(t)'); post(f, 'key', 'a'); event = 'none';");
    edit(0, 0, "2");
    EXPECT_EQ(it.value("{ishandle(t), event.NewData}"), "{true 2}");
    // Now the waiting key press is handled and deletes the table.
    it.run("drawnow");
    EXPECT_EQ(it.value("ishandle(t)"), "false");
}

TEST_F(TableWithPeer, MayBeDeletedDuringAnEdit) {
    it.run("set(t, 'Data', uint64(1)); event = 'none';");
    dqGateway& convert = script::symbolFor("uint64").function;  // the new value goes through it
    // Swaps the host's uint64 function for one that deletes the table, so the table vanishes in
    // the middle of the conversion, after the edit began and before its result can be stored.
    const dqGateway usual =
        std::exchange(convert, [](int, dqArray_tag**, int, dqArray_tag**) { host().run("delete(t)"); });
    edit(0, 0, "2");
    // The symbol belongs to the host and not to this test, so the usual function goes back before
    // anything else is evaluated.
    convert = usual;
    // The edit must stop once the table is gone: no callback runs, and `event` keeps its 'none'.
    EXPECT_EQ(it.value("{ishandle(t), event}"), "{false 'none'}");
}
