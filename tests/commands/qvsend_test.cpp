#include "tests/commands/command_test.h"

struct Qvsend : CommandTest {
    Qvsend() {
        it.run(
            "send = @(h, name, data) feature('qvsend', h, name, data); seen = 0;"
            "e = struct('VerticalScrollAmount', 3, 'VerticalScrollCount', -2.5, 'Modifiers', [], 'Key', 'a',"
            "           'SelectionType', 'normal', 'CurrentPixelPoint', [20 10]);");
    }
};

TEST_F(Qvsend, RunsACallbackWithThePointOnTheObject) {
    it.run(
        "axes('Position', [0 0 1 1], 'XLim', [0 60], 'YLim', [0 40]);"
        "h = line([30 50], [10 10], 'ButtonDownFcn', 'seen = get(f, ''CurrentPoint'');');"
        "[ran, moved] = feature('qvsend', h, 'buttondownfcn');");
    expectValues({{"double([ran moved get(f, 'CurrentObject') == h abs(seen - [30 10]) <= 2])", "[1 1 1 1 1]"}});
    it.run(
        "set(h, 'Parent', qvtransform('Matrix', [1 0 0 -20; 0 1 0 15; 0 0 1 0; 0 0 0 1]));"
        "feature('qvsend', h, 'ButtonDownFcn');");
    expectValues({{"abs(seen - [10 25]) <= 2", "[true true]"}});
    it.run("seen = 0; set(h, 'Visible', 'off'); [ran, moved] = feature('qvsend', h, 'ButtonDownFcn');");
    expectValues({{"double([ran moved count(seen)])", "[1 0 2]"}});
}

TEST_F(Qvsend, SendsWindowEvents) {
    it.run(
        "set(f, 'Units', 'normalized', 'WindowButtonDownFcn', 'seen = {get(f, ''SelectionType'') round(get(f, "
        "''CurrentPoint'') * [60 40])};',"
        "'WindowScrollWheelFcn', @(f, wheel) set(f, 'UserData', wheel), 'WindowKeyPressFcn', @(f, key) set(f, "
        "'UserData', key));"
        "e.SelectionType = 'open'; send(f, 'WindowButtonDownFcn', e); send(f, 'WindowScrollWheelFcn', e); wheel = "
        "get(f, 'UserData');"
        "e.Modifiers = {'Shift', 'control'}; send(f, 'WindowKeyPressFcn', e); key = get(f, 'UserData');");
    expectValues({
        {"seen", "{'open' [19 9]}"},
        {"{wheel.VerticalScrollCount wheel.VerticalScrollAmount get(f, 'Units')}", "{-2 3 'normalized'}"},
        {"{key.Key key.Character count(key.Modifier)}", "{'a' 'a' 2}"},
    });
    it.run("set(f, 'WindowButtonUpFcn', 'delete(f)'); handled = send(f, 'WindowButtonUpFcn', e);");
    expectValues({{"double([handled ishandle(f)])", "[1 0]"}});
}

TEST_F(Qvsend, SendsKeysToTheControl) {
    it.run(
        "h = uicontrol(f, 'KeyPressFcn', @(h, key) set(h, 'UserData', key.Key)); set(f, 'KeyPressFcn', "
        "'set(f, ''UserData'', 1)'); sent = send(h, 'UicontrolKeyPressFcn', e);");
    expectValues({{"{double(sent) get(h, 'UserData') get(f, 'UserData')}", "{1 'a' []}"}});
}

TEST_F(Qvsend, RaisesTheErrorOfACloseRequest) {
    EXPECT_EQ(it.errorOf("set(f, 'CloseRequestFcn', 'error(''my:own'', ''no'')'); sendcloserequest(f)").identifier,
              "my:own");
    it.run("set(f, 'CloseRequestFcn', 'delete(f)'); sendcloserequest(f);");
    expectValues({{"double(ishandle(f))", "0"}});
}

TEST_F(Qvsend, RefusesWhatItCannotSend) {
    EXPECT_EQ(it.errorOf("feature('qvsend', f, 'Color')").text, "Unrecognized figure property: 'Color'.");
    EXPECT_EQ(it.errorOf("feature('qvsend', f, 'OnCallback')").text, "Invalid figure property: 'OnCallback'.");
    EXPECT_EQ(it.errorOf("feature('qvsend', f, 'UicontrolKeyPressFcn')").text,
              "Invalid figure property: 'UicontrolKeyPressFcn'.");
    it.run("up = @(data) send(f, 'WindowButtonUpFcn', data);");
    expectErrors("ZEVRA:Plexiview:qvsend:",
                 {
                     {"feature('qvsend', f, 1)", "incorrect_usage"},
                     {"send(f, 'ResizeFcn', e)", "unsupportedCallback"},
                     {"up(1)", "invalidEventData"},
                     {"up(struct('a', 1))", "InvalidVerticalScrollAmount"},
                     {"d = e; d.VerticalScrollCount = []; up(d)", "InvalidVerticalScrollCount"},
                     {"d = e; d.Modifiers = 1; up(d)", "InvalidModifiers"},
                     {"d = e; d.Modifiers = {1}; up(d)", "ModifierMustBeChar"},
                     {"d = e; d.Modifiers = {'meta'}; up(d)", "UnrecognizedModifer"},
                     {"d = e; d.Key = 1; up(d)", "InvalidKey"},
                     {"d = e; d.SelectionType = ''; up(d)", "InvalidSelectionType"},
                     {"d = e; d.SelectionType = 'x'; up(d)", "UnrecognizedSelectionType"},
                     {"d = e; d.CurrentPixelPoint = 1; up(d)", "InvalidCurrentPixelPoint"},
                     {"set(f, 'Visible', 'off'); up(e)", "componentShouldBeVisible"},
                 });
}
