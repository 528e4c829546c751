// The properties, the command and the callbacks of controls, without a display.
#include "include/figures.h"
#include "include/property_access.h"
#include "platform/window/events/events.h"
#include "tests/ui/common/recording_component.h"

using Control = InFigure;
using ControlWithPeer = WithRecordingPeers;

// The same list of properties is read on a new control, after a reset and on a copy. The copy is
// made before the reset, so it must keep the changed values while the original goes back to the
// factory ones.
TEST_F(Control, StartsAsAPushButtonAndReturnsToIt) {
    // The names here and the values in the factory string pair up by place, so a property added to
    // one list must be added to the other at the same place.
    const char* values =
        "get(h, {'Style', 'Position', 'Units', 'Value', 'Min', 'Max', 'ListboxTop', 'SliderStep', 'FontSize', "
        "'HorizontalAlignment', 'String', 'Enable'})";
    const char* factory = "{'pushbutton' [20 20 60 20] 'pixels' 0 0 1 1 [0.01 0.1] 10 'center' '' 'on'}";
    it.run("h = uicontrol;");
    EXPECT_EQ(it.value(values), factory);
    it.run(
        "set(h, 'Units', 'normalized', 'FontUnits', 'pixels', 'Style', 'listbox', 'String', 'a|b', 'Max', 5, 'Value', "
        "[1 2], 'Enable', 'inactive'); c = copyobj(h, f);");
    const std::string changed = it.value(values);
    it.run("reset(h)");
    EXPECT_EQ(it.value(values), factory);
    // The expression in values reads the variable h, so h has to name the copy before it is
    // evaluated again.
    it.run("h = c;");
    EXPECT_EQ(it.value(values), changed) << "of the copy";
}

// A bar separates rows in a popupmenu or listbox, whether Style is set before or after String, but
// stays a character in a pushbutton or inside a cell array. A text control splits at the line
// feed. The two list styles also start with a Value of 1 instead of 0.
TEST_F(Control, SplitsItsStringByStyle) {
    it.run("two = ['a' char(10) 'b'];");
    const struct {
        const char *settings, *stringAndValue;
    } cases[] = {
        {"'String', 'a|b'", "{'a|b' 0}"},
        {"'Style', 'popupmenu', 'String', 'a|b'", "{['a';'b'] 1}"},
        {"'String', 'a|b', 'Style', 'listbox'", "{['a';'b'] 1}"},
        {"'Style', 'listbox', 'String', {'a|b'}", "{{'a|b'} 1}"},
        {"'Style', 'text', 'String', two", "{['a';'b'] 0}"},
    };
    // The expected text is evaluated as a script expression too, so both sides are compared in the
    // same printed form.
    for (const auto& c : cases)
        EXPECT_EQ(it.value(std::string("get(uicontrol(") + c.settings + "), {'String', 'Value'})"),
                  it.value(c.stringAndValue))
            << c.settings;
}

TEST_F(Control, RefusesBadValuesAndArguments) {
    it.run("h = uicontrol; a = axes;");
    // The line step may be 0 but not NaN or above 1, and the page step may not be 0. For [2 2] the
    // line step is the one refused, since a large page step is fine: [0 Inf] is accepted further
    // down.
    const struct {
        const char *script, *error;
    } cases[] = {
        {"set(h, 'SliderStep', [1.5 0.2])", "ZEVRA:qv:uicontrol:LineIncrementOutOfRange"},
        {"set(h, 'SliderStep', [NaN 0.1])", "ZEVRA:qv:uicontrol:LineIncrementOutOfRange"},
        {"set(h, 'SliderStep', [0.1 0])", "ZEVRA:qv:uicontrol:PageIncrementOutOfRange"},
        {"set(h, 'CData', 'abc')", "ZEVRA:qv:uicontrol:BadType"},
        {"set(h, 'CData', zeros(10, 10))", "ZEVRA:qv:uicontrol:ExpectedTruecolor"},
        {"set(h, 'CData', zeros(2, 2, 3) + 1.5)", "ZEVRA:qv:uicontrol:ElementOutOfRange"},
        {"uicontrol({1})", "ZEVRA:uicontrol:BadArguments"},
        {"uicontrol(a)", "ZEVRA:uicontrol:BadHandle"},
        {"uicontrol(f, 'SliderStep', [2 2])", "ZEVRA:qv:uicontrol:LineIncrementOutOfRange"},
        {"call_callback(f)", "ZEVRA:call_callback:BadUiControl"},
        {"post(h, 'action')", "ZEVRA:post:NoWidget"},
    };
    for (const auto& c : cases) EXPECT_EQ(it.errorOf(c.script).identifier, c.error) << c.script;
    // For these scripts some error is enough; which one is left open.
    for (const char* script : {"set(h, 'CData', zeros(1, 40000, 3))", "set(h, 'Extent', [1 1 1 1])", "uicontrol(f, f)"})
        EXPECT_NE(it.errorOf(script).text, "") << script;
    // The refusals must leave no trace: h still has its factory step and no CData, and f has just
    // the button and the axes as children, so the refused uicontrol(f, 'SliderStep', [2 2]) left
    // no control behind.
    EXPECT_EQ(it.value("{get(h, 'SliderStep') get(h, 'CData') size(get(f, 'Children'), 1)}"), "{[0.01 0.1] [] 2}");
    // These values must be accepted: bytes above 1 are fine although the double 1.5 was refused,
    // and NaN is allowed in double colours.
    it.run(
        "set(h, 'SliderStep', [0 Inf], 'CData', uint8(zeros(2, 2, 3) + 200), 'CData', zeros(2, 2, 3) + NaN, "
        "'ListboxTop', 1e300)");
    // 1e300 does not fit an int and is clamped to the largest 32-bit one, 2^31 - 1.
    EXPECT_EQ(it.number("get(h, 'ListboxTop')"), 2147483647);
}

TEST_F(Control, WarnsOfTheFirstRuleThatIsBroken) {
    // Most rules add this second line to their warning. Those on multi-line edit text and on
    // ListboxTop do not, so their cases give the bare text.
    const auto needs = [](const std::string& what) {
        return what + "\nControl will not be rendered until all of its parameter values are valid";
    };
    const std::string index = " control requires that Value be an integer within String range";
    // Unset properties keep their factory values, which decide many cases: Min 1 equals the
    // default Max of 1, and Min 0.5 leaves the default Value 0 below the range. A popupmenu with
    // Value [1 2] and no String hears of the String first. With an empty String, a listbox Value
    // of 7 passes, while a ListboxTop of 0 is reported against the empty range 1:0.
    const struct {
        const char* settings;
        std::string warning;
    } cases[] = {
        {"'slider', 'Value', [0 1]", needs("slider control requires a scalar Value")},
        {"'slider', 'Min', 1, 'Value', 1", needs("slider control requires that Min be less than Max")},
        {"'slider', 'Value', 2", needs("slider control can not have a Value outside of Min/Max range")},
        {"'slider', 'Min', 0.5", needs("slider control can not have a Value outside of Min/Max range")},
        {"'slider', 'Value', NaN", ""},
        {"'slider', 'Value', 2, 'Visible', 'off'", ""},
        {"'checkbox', 'Value', 0.5", needs("checkbox control requires that Value be equal to either Min or Max")},
        {"'togglebutton', 'Value', []", needs("togglebutton control requires a scalar Value")},
        {"'edit', 'String', {'a', 'b'}", "Single line Edit Controls can not have multi-line text"},
        {"'edit', 'String', {'a', 'b'}, 'Max', 2", ""},
        {"'popupmenu', 'Value', [1 2]", needs("popupmenu control requires a non-empty String")},
        {"'popupmenu', 'String', 'a|b|c', 'Value', 2.5", needs("popupmenu" + index)},
        {"'listbox', 'String', 'a|b|c', 'Max', 2, 'Value', []", ""},
        {"'listbox', 'String', 'a|b|c', 'Max', 2, 'Value', [1 4]", needs("multi-selection listbox" + index)},
        {"'listbox', 'String', 'a|b|c', 'Value', []",
         needs("single-selection listbox control requires a scalar Value")},
        {"'listbox', 'Value', 7", ""},
        {"'listbox', 'ListboxTop', 0", "This uicontrol's ListboxTop value (0) must be within the String range (1:0)"},
        {"'listbox', 'String', 'a|b', 'ListboxTop', 3",
         "This uicontrol's ListboxTop value (3) must be within the String range (1:2)"},
    };
    for (const auto& c : cases) {
        it.run(std::string("h = uicontrol('Style', ") + c.settings + ");");
        // A hidden control may not be rendered either, but it gives no warning, so visibility has
        // to be part of the expected result.
        EXPECT_EQ(GO_OkToRender(objectOf("h"), 1), c.warning.empty() && objectOf("h")->visible) << c.settings;
        const std::vector<HostError> warnings = it.takeWarnings();
        // Only the first warning is compared, which is how the order of the rules is checked. No
        // warning at all counts as an empty text.
        EXPECT_EQ(warnings.empty() ? "" : warnings.at(0).text, c.warning) << c.settings;
        it.run("delete(h)");
    }
}

TEST_F(ControlWithPeer, LosesItsPeerWithOneWarningWhileItIsInvalid) {
    // Each change breaks the range from another side, starting from Min 0, Max 1 and Value 0: a
    // Value above Max, a Min above Value, a Max below Min.
    for (const std::string change : {"'Value', 2", "'Min', 0.5", "'Max', -1"}) {
        it.run("h = uicontrol('Style', 'slider'); drawnow; set(h, " + change + ");");
        // Setting a bad value neither warns nor removes the peer at once; both wait for the next
        // drawnow. That allows several properties to pass through an invalid state one after the
        // other.
        EXPECT_TRUE(it.takeWarnings().empty()) << change;
        EXPECT_TRUE(qv::ui::renderedManager(objectOf("h"))) << change;
        // The second drawnow finds the control still invalid and must not repeat the warning.
        it.run("drawnow; drawnow");
        EXPECT_EQ(it.takeWarnings().size(), 1u) << change;
        EXPECT_FALSE(qv::ui::renderedManager(objectOf("h"))) << change;
        // Value, Min and Max keep their bad values here; the text style is rendered all the same,
        // so the peer comes back.
        it.run("set(h, 'Style', 'text'); drawnow");
        EXPECT_TRUE(qv::ui::renderedManager(objectOf("h"))) << change;
    }
}

TEST_F(ControlWithPeer, TellsItsManager) {
    it.run("uicontrol; h = uicontrol('Style', 'listbox', 'String', 'a|b|c|d|e', 'ListboxTop', 5); drawnow");
    // The steps build on each other, so their order matters. A property may lead to more than one
    // call: Position also updates the font, Units also reports a position, and FontUnits reports
    // the font twice.
    const struct {
        const char *script, *calls;
    } steps[] = {
        {"set(h, 'Min', -1, 'Max', 3, 'Value', 2)", "valueChanged valueChanged valueChanged"},
        {"set(h, 'Position', [1 1 50 50])", "updateFont positionChanged"},
        {"set(h, 'Units', 'points')", "positionChanged unitsChanged"},
        {"set(h, 'FontUnits', 'pixels')", "fontChanged fontChanged"},
        {"x = get(h, {'Extent', 'ListboxTop'});", "extentQueried listboxTopQueried"},
        {"set(h, 'String', 'a|b')", "stringChanged"},
        {"set(h, 'Style', 'popupmenu')", "changeStyle"},
    };
    for (const auto& step : steps) {
        // Drops whatever was recorded before, so that just the calls of this step are compared.
        takeCalls();
        it.run(step.script);
        EXPECT_EQ(takeCalls(), step.calls) << step.script;
    }
    // ListboxTop was created as 5, but String has been cut to two rows since, and the last of them
    // is expected.
    EXPECT_EQ(it.number("get(h, 'ListboxTop')"), 2);
    // The default 10 points become 10 * 96 / 72, about 13.33 pixels, at 96 pixels per inch.
    EXPECT_NEAR(it.number("get(h, 'FontSize')"), 10 * 96 / 72.0, 1e-9);

    takeCalls();
    // Replaces the first row only: String was ['a';'b'] and 'b' must survive. The manager hears of
    // it once, as for an ordinary set.
    set_control_nameFast(objectOf("h"), "z");
    EXPECT_EQ(takeCalls(), "stringChanged");
    EXPECT_EQ(it.value("get(h, 'String')"), it.value("['z';'b']"));
    EXPECT_EQ(goGetDouble(objectOf("h"), "Max"), 3);
    inSetVariable("node", QBInterfaceType::getType()->getZevraConversion()->valueToArray(objectOf("h")->qbi));
    EXPECT_EQ(it.value("getPrintImage(node)"), "'image'");
}

TEST_F(ControlWithPeer, GetsTheKeyboardFromItsCommand) {
    // The second figure takes over as the current one, so gcf == f can hold below only if the
    // command brings f back.
    it.run("h = uicontrol; figure;");
    takeCalls();
    // The cells are evaluated from left to right, so the command has run before the state is read.
    // Given a handle, it returns that handle and ignores the property pair: String stays empty.
    EXPECT_EQ(it.value("{uicontrol(h, 'String', 'no') == h, gcf == f, get(f, 'CurrentObject') == h, get(h, 'String')}"),
              "{true true true ''}");
    EXPECT_NE(takeCalls().find("requestFocus"), std::string::npos);
}

TEST_F(ControlWithPeer, RunsItsCallbackInItsFigure) {
    it.run(
        "h = uicontrol('Callback', 'seen = {gcf == f, get(f, ''CurrentObject'') == h, get(f, ''SelectionType'')};'); "
        "figure;");
    // The selection type is taken from the peer when the callback runs; 2 must arrive in the
    // figure as 'open'.
    static_cast<RecordingControl*>(getDisplayManager(objectOf("h")))->selectionType = 2;
    it.run("call_callback(h)");
    EXPECT_EQ(it.value("seen"), "{true true 'open'}");
    // Watching starts after the first callback, so the one event expected belongs to the action
    // fired below.
    it.watch("h");
    fireUicontrolCallback(objectOf("h"), ComponentEvent::actionEvent);
    EXPECT_EQ(it.takeEvents(), std::vector<std::string>{"ActionEvent"});
}

// The window's key function runs before the control's, and the figure's own KeyPressFcn does not
// run for a key that went to the control.
TEST_F(ControlWithPeer, PassesAKeyToItsFigureFirstAndOnce) {
    it.run(
        "log = ''; h = uicontrol('KeyPressFcn', 'log = [log ''control '' get(f, ''CurrentCharacter'')];');"
        "set(f, 'WindowKeyPressFcn', 'log = [log ''window ''];', 'KeyPressFcn', 'log = [log ''figure ''];')");
    // Plays the part of the peer by handing the control one key record for the window of f; the
    // record lives only as long as the call.
    const auto press = [&](int character) {
        UI_EventRecord key(gf_window(objectOf("f")));
        key.initializeKeyDown(-1, character, 0);
        fireUicontrolCallback(objectOf("h"), ComponentEvent::keyPress, &key);
    };
    // These are the two UTF-8 bytes of é. The first alone must run nothing; the callbacks run
    // once, when the second completes the character.
    for (const int byte : {0xc3, 0xa9}) press(byte);
    EXPECT_EQ(it.value("log"), "'window control é'");
    // Deleting f takes h with it, so the control's function must not run after the window's; the
    // log stays empty.
    it.run("log = ''; set(f, 'WindowKeyPressFcn', 'delete(f)')");
    press('a');
    EXPECT_EQ(it.value("log"), "''");
}

TEST_F(Control, MayBeDeletedByItsOwnCallbacks) {
    // The control is gone before the command can return it, so the result is empty instead of a
    // stale handle.
    EXPECT_EQ(it.value("uicontrol('CreateFcn', 'delete(gcbo)')"), "[]");
    it.run("h = uicontrol('Callback', 'delete(f)'); call_callback(h);");
    // Both handles must be invalid, as h went with its figure. The comparison with two numbers
    // that are no handles gives the printed form of two falses.
    EXPECT_EQ(it.value("ishandle([f h])"), it.value("ishandle([-5 -5])"));
}

TEST_F(Control, MeasuresItsString) {
    it.run("h = uicontrol('Style', 'edit');");
    // An empty string leaves just the margin, 6 pixels in each direction, which the checks below
    // subtract before comparing text sizes.
    EXPECT_EQ(it.value("get(h, 'Extent')"), "[0 0 6 6]");
    it.run("set(h, 'String', 'ab'); one = get(h, 'Extent'); set(h, 'String', {'ab', 'a long line'});");
    EXPECT_EQ(it.value("get(h, 'Extent')"), it.value("one")) << "a single-line field";
    // Raising Max to 2 makes the field multi-line, so both rows count from here on: the height of
    // the text doubles and the longer row sets the width.
    it.run("set(h, 'Max', 2); two = get(h, 'Extent'); set(h, 'Units', 'normalized'); part = get(h, 'Extent');");
    EXPECT_EQ(it.number("two(4) - 6"), 2 * it.number("one(4) - 6"));
    EXPECT_GT(it.number("two(3)"), 2 * it.number("one(3)"));
    // Normalized units are fractions of the figure, which is 400 pixels wide.
    EXPECT_NEAR(it.number("part(3)"), it.number("two(3)") / 400, 1e-12);

    // The font is half the control's height, so growing from 20 to 200 pixels should make the text
    // about ten times as high.
    it.run(
        "h = uicontrol('String', 'x', 'FontUnits', 'normalized', 'FontSize', 0.5); small = get(h, 'Extent');"
        "set(h, 'Position', [1 1 60 200]); large = get(h, 'Extent');");
    EXPECT_NEAR(it.number("(large(4) - 6) / (small(4) - 6)"), 10, 2.5) << "a normalized font follows the height";
}

TEST_F(Control, HasAnEmptyExtentInAWindowThatMeasuresNoText) {
    it.run("g = figure('UseQV2', 'on', 'Position', [1 1 400 300]); h = uicontrol(g, 'String', 'abc'); drawnow");
    // The string is not empty, yet only the 6 pixel margin is reported.
    EXPECT_EQ(it.value("get(h, 'Extent')"), "[0 0 6 6]");
    it.run("inner = uicontainer(uipanel(g, 'Title', 'abc')); drawnow; place = getpixelposition(inner);");
    EXPECT_NEAR(it.number("place(4)"), 290, 8) << "the title of a panel is measured in the same way";
}

TEST_F(Control, IsHitWithinFivePixels) {
    it.run("h = uicontrol; drawnow");
    // The button starts at x = 20. A point at 16 is 4 pixels outside and still hits it, while one
    // at 12 is 8 pixels away and falls through to the figure.
    EXPECT_EQ(it.value("{hittest(f, [16 30]) == h, hittest(f, [12 30]) == f}"), "{true true}");
}

TEST_F(Control, ShowsHandlesWhileItIsSelected) {
    it.run("set(f, 'Color', 'y'); h = uicontrol; drawnow");
    // Counts the pixels that are not the yellow background in a figure of 400 by 300. An
    // unselected button adds none, so the count is that of the handles.
    const auto marked = [&] { return 400 * 300 - it.pixels("f").count(0xffff00); };
    it.run("set(h, 'Selected', 'on')");
    const int ofOneSet = marked();
    EXPECT_GT(ofOneSet, 0);
    it.run("set(h, 'Position', [200 200 60 20])");
    // An equal count means that the old handles were erased and one new set was drawn.
    EXPECT_EQ(marked(), ofOneSet);
    it.run("set(h, 'Visible', 'off')");
    EXPECT_EQ(marked(), 0);
    it.run("set(h, 'Visible', 'on'); drawnow; set(h, 'Selected', 'off')");
    EXPECT_EQ(marked(), 0);
}

TEST_F(ControlWithPeer, FollowsItsContainer) {
    it.run(
        "p = uicontainer('Units', 'pixels', 'Position', [101 101 200 100]);"
        "h = uicontrol(p, 'Units', 'normalized'); t = uitable(p); drawnow");
    // Pixel positions start at 1, so the default [20 20 60 20] in a container of 200 by 100 gives
    // 19/200, 19/100, 60/200 and 20/100.
    EXPECT_EQ(it.value("get(h, 'Position')"), "[0.095 0.19 0.3 0.2]") << "converted against the container";
    takeCalls();
    it.run("set(p, 'Position', [1 1 200 100]); drawnow");
    // Only the container's origin changed, yet the control and the table must both be placed anew,
    // before anything else is called.
    EXPECT_EQ(takeCalls().find("updatePosition updatePosition"), 0u);
    it.run("set(f, 'Color', 'r'); drawnow");
    // A redraw without a move must not place the peers again.
    EXPECT_EQ(takeCalls().find("updatePosition"), std::string::npos);
}
