// Controls in frames without a window: what their peers are sent, what they show, and what comes back.
#include "include/internal/ui_containers.h"
#include "tests/peers/java/controls/peer_calls.h"

namespace {

// Runs controls against their Java peers with no window, so input comes from the script command
// post and pictures come from printing. make creates h in the script; a test then posts actions or
// keys, lets drawnow handle them, and compares script values, the names of the calls that reached
// the peer, or pixels. Posted input waits until the program gets to it, so several posts before
// one drawnow stand for a user who is faster than the program. The tests on overlapping input rest
// on that order.
struct JavaControls : InFrame {
    // Makes h, whose Callback counts in n and notes its Value in seen.
    void make(const std::string& settings) {
        // The settings come last and so override what stands before them, such as the Position.
        // seen starts as [], which tells a Callback that never ran from one that saw 0.
        it.run(
            "n = 0; seen = []; h = uicontrol('Position', [21 21 100 60], 'BackgroundColor', [0 1 0],"
            "'Callback', 'n = n + 1; seen = get(h, ''Value'');', " +
            settings + "); drawnow");
    }
    bool hasPeer() { return javaPeerOf(objectOf("h")); }
    // Before the program hears of any key. '\r' stands for control and Return, '<' for control and A, '^' for Home, and
    // '~' for Escape.
    void typeHastily(std::string_view text, const std::string& field = "h") {
        // The values are pieces of script, with their quotes and the modifiers that follow the
        // key. A character that is not listed is quoted as it is, so the text must not contain a
        // quote itself.
        static const std::map<char, std::string> names = {{'\n', "'return'"},    {'\r', "'return', {'control'}"},
                                                          {'\b', "'backspace'"}, {'<', "'a', {'control'}"},
                                                          {'^', "'home'"},       {'~', "'escape'"}};
        std::string script;
        for (const char key : text)
            script += "post(" + field + ", 'key', " +
                      (names.contains(key) ? names.at(key) : "'" + std::string(1, key) + "'") + "); ";
        // One script posts all keys, with no drawnow between them: "x\n" becomes post(h, 'key',
        // 'x'); post(h, 'key', 'return');.
        it.run(script);
    }
    // The canvas with the peers on it
    HostPicture shown() {
        it.run("drawnow");
        dqArray_tag* image = nullptr;
        const dqCallFrame frame;
        // The tests count on this size. Rows of the picture run from the top, so a control at [21
        // 21 100 60] fills the rows 220 to 279.
        QKV_GetPrintImage(QKV_getFigurePeer(windowOf("f")), 400, 300, &image);
        return pictureOf(image);
    }
    static constexpr uint32_t green = 0x00ff00, red = 0xff0000;
};

TEST_F(JavaControls, EachStyleShowsItsColourAndTakesItsAction) {
    // input follows 'action' in the post; without it the control does what a plain click or step
    // would. The push button shows 5 to its Callback and is back at its Min of 2 afterwards. A
    // third of the range up to 3 takes the vertical slider from 1 to 2. The range from -1e308 to
    // 1e308 is itself too large for a double, yet Inf has to end at Max. A radio button that is on
    // already calls nothing.
    const struct {
        const char *settings, *input, *seen, *value;
        int callbacks = 1;
    } cases[] = {
        {"'Min', 2, 'Max', 5", "", "5", "2"},
        {"'Style', 'togglebutton', 'Min', 2, 'Max', 5, 'Value', 2", "", "5", "5"},
        {"'Style', 'checkbox', 'Value', 1", "", "0", "0"},
        {"'Style', 'radiobutton', 'Value', 1", ", 1", "[]", "1", 0},
        {"'Style', 'slider', 'Value', 0.3", "", "0.31", "0.31"},
        {"'Style', 'slider', 'Max', 3, 'SliderStep', [1/3 1/3], 'Value', 1, 'Position', [21 21 30 200]", "", "2", "2"},
        {"'Style', 'slider', 'Min', -1e308, 'Max', 1e308", ", Inf", "1e+308", "1e+308"},
        {"'Style', 'popupmenu', 'String', 'a|b|a'", ", 3", "3", "3"},
        {"'Style', 'listbox', 'String', 'a|b|c'", "", "1", "1"},
        {"'Style', 'listbox', 'String', 'a|b|c', 'Max', 2", ", [1 3]", "[1 3]", "[1 3]"},
        {"'Style', 'edit'", ", 'x'", "0", "0"},
        {"'Style', 'text'", "", "[]", "0", 0},
        {"'Style', 'frame'", "", "[]", "0", 0},
        {"'Enable', 'off'", "", "[]", "0", 0},
        {"'Enable', 'inactive'", "", "[]", "0", 0},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.settings);
        make(c.settings);
        // A low bound for the 6000 pixels of the control, since texts, borders and thumbs cover
        // some of the green.
        EXPECT_GT(shown().count(green), 300);
        it.run(std::string("post(h, 'action'") + c.input + "); drawnow");
        EXPECT_EQ(it.number("n"), c.callbacks);
        EXPECT_EQ(it.value("seen"), c.seen);
        EXPECT_EQ(it.value("get(h, 'Value')"), c.value);
        it.run("delete(h)");
        EXPECT_EQ(shown().count(green), 0);
    }
}

TEST_F(JavaControls, RefuseWhatNoUserCouldGive) {
    // Each input breaks one rule of its style: 7 is neither Min nor Max, a list without a larger
    // Max takes one row only, and a menu of two strings has no third. The error comes from post
    // itself, before any drawnow.
    const struct {
        const char *settings, *input, *text;
    } cases[] = {
        {"'Style', 'checkbox'", "'action', 7", "This control takes its Min or its Max."},
        {"'Style', 'slider'", "'action', NaN", "This control takes a number."},
        {"'Style', 'edit'", "'action', 7", "This control takes a text."},
        {"'Style', 'listbox', 'String', 'a|b'", "'action', [1 2]",
         "This control takes the number of one of its strings."},
        {"'Style', 'popupmenu', 'String', 'a|b'", "'action', 3",
         "This control takes the number of one of its strings."},
        {"'Style', 'edit'", "'select', [1 1]", "This object takes no input 'select'."},
    };
    for (const auto& c : cases) {
        make(c.settings);
        EXPECT_EQ(it.errorOf(std::string("post(h, ") + c.input + ")"), (HostError{"ZEVRA:post:BadArgument", c.text}));
    }
}

TEST_F(JavaControls, GetAPeerOnlyWhileVisible) {
    EXPECT_EQ(peerCallsOf("uicontrol; drawnow"), "createControl setControlValue addControl ");
    make("'Visible', 'off'");
    EXPECT_FALSE(hasPeer());
    it.run("set(h, 'Visible', 'on')");
    EXPECT_TRUE(hasPeer());
    it.run("p = uipanel; set(h, 'Parent', p)");
    EXPECT_GT(shown().count(green), 0);
    // Turning h off and on inside a hidden panel must not bring it up. It appears when the panel
    // does.
    it.run("set(p, 'Visible', 'off'); drawnow; set(h, 'Visible', 'off', 'Visible', 'on')");
    EXPECT_EQ(shown().count(green), 0);
    it.run("set(p, 'Visible', 'on')");
    EXPECT_GT(shown().count(green), 0);
}

TEST_F(JavaControls, SendEachChangeWithOneCall) {
    make("'Style', 'listbox', 'String', 'a|b|c'");
    // The rows build on each other. 'x|y' leaves two strings, so that 2 fits as Value and as
    // ListboxTop, and the second FontSize of 14 changes nothing and sends nothing. In the last row
    // 7 does not fit the single string 'z', so the peer hears of neither until a Value that fits
    // comes below.
    const std::pair<const char*, const char*> cases[] = {
        {"'String', 'x|y'", "setControlString "},
        {"'Value', 2", "setControlValue "},
        {"'FontSize', 14", "setControlFont "},
        {"'FontSize', 14", ""},
        {"'SliderStep', [0.5 0.5]", ""},
        {"'ListboxTop', 2", "setControlListboxTop "},
        {"'Enable', 'off'", "setControlEnable "},
        {"'TooltipString', 'tip'", "setControlTooltip "},
        {"'ForegroundColor', 'r'", "setControlForegroundColor "},
        {"'HorizontalAlignment', 'left'", "setControlTextAlign "},
        {"'Position', [1 1 100 60]", "setControlPosition "},
        {"'CData', ones(2, 2, 3)", "setControlCData "},
        {"'Value', 7, 'String', 'z'", ""},
    };
    for (const auto& [setting, calls] : cases)
        EXPECT_EQ(peerCallsOf(std::string("set(h, ") + setting + ")"), calls) << setting;
    EXPECT_EQ(peerCallsOf("set(h, 'Value', 1); drawnow", "initialize"), "initializePeerProperty ") << "catches up";
}

TEST_F(JavaControls, SendNothingBackThatCameFromThePeer) {
    make("'Style', 'edit', 'String', {'old'}");
    it.watch("h");
    // The peer has the text already, so no call may go back to it, while listeners still hear of
    // the change once.
    EXPECT_EQ(peerCallsOf("post(h, 'action', 'new'); drawnow", "setControl"), "");
    EXPECT_EQ(std::ranges::count(it.takeEvents(), "set String"), 1);
    EXPECT_EQ(it.value("get(h, 'String')"), "{'new'}");
    EXPECT_EQ(peerCallsOf("set(h, 'Value', 1)", "initialize"), "initializePeerProperty ");

    make("'Style', 'slider'");
    EXPECT_EQ(peerCallsOf("post(h, 'action', 0); drawnow", "setControlValue"), "");
    // The post of 0 above changed nothing. Whatever holds back the echo of a peer's value has to
    // be over by now, or this change would be lost as well.
    EXPECT_EQ(peerCallsOf("set(h, 'Value', 1)", "setControlValue"), "setControlValue ")
        << "after a store of the same value";
}

TEST_F(JavaControls, ListsReportCharactersWithoutADisplay) {
    for (const std::string style : {"listbox", "popupmenu"}) {
        make("'Style', '" + style + "', 'String', 'a|b', 'KeyPressFcn', @(source, key) set(source, 'Tag', key.Key)");
        it.run("post(h, 'key', 'x'); drawnow");
        EXPECT_EQ(it.value("get(h, 'Tag')"), "'x'") << style;
        EXPECT_EQ(it.takeWarnings(), std::vector<HostError>()) << style;
    }
}

TEST_F(JavaControls, KeysMoveASliderAsOnAScreen) {
    // From 0.5 in a range of 1, an arrow moves by 0.01 and a page key by 0.1, whichever way the
    // slider lies.
    const std::pair<const char*, double> steps[] = {{"rightarrow", 0.51}, {"uparrow", 0.51},   {"pageup", 0.6},
                                                    {"leftarrow", 0.49},  {"downarrow", 0.49}, {"pagedown", 0.4}};
    for (const char* position : {"[1 1 200 20]", "[1 1 20 200]"})
        for (const auto& [key, value] : steps) {
            make(std::string("'Style', 'slider', 'Value', 0.5, 'Position', ") + position);
            it.run(std::string("post(h, 'key', '") + key + "'); drawnow");
            EXPECT_NEAR(it.number("get(h, 'Value')"), value, 1e-9) << key << position;
        }
}

TEST_F(JavaControls, ControlAChoosesAllRowsOfAList) {
    make("'Style', 'listbox', 'String', 'a|b|c', 'Max', 2");
    it.run("post(h, 'key', 'a', {'control'}); drawnow");
    EXPECT_EQ(it.value("{n seen}"), "{1 [1 2 3]}");
    it.run("post(h, 'key', 'downarrow'); drawnow");
    EXPECT_EQ(it.value("n"), "2") << "keys go on working";
}

TEST_F(JavaControls, AreCutOffAtTheirPanel) {
    it.run("p = uipanel('Units', 'pixels', 'BorderType', 'none', 'Position', [51 51 100 100]);");
    for (const std::string made : {"uicontrol(p, 'Style', 'text', 'BackgroundColor', 'g', ",
                                   "uitable(p, 'Data', zeros(20), 'BackgroundColor', [0 1 0], "}) {
        // Removes the control of the round before, so that the picture taken next shows the empty
        // panel.
        it.run("delete(get(p, 'Children')); drawnow");
        const HostPicture before = shown();
        it.run("h = " + made + "'Position', [1 1 9 9]);");
        // Positions count from the panel, which is 100 wide and high. [201 1 300 200] therefore
        // starts beyond its right edge and shows nothing, while [-51 -51 300 300] covers it all.
        for (const auto& [position, isSeen] :
             {std::pair("[1 1 300 200]", true), std::pair("[51 51 300 200]", true), std::pair("[201 1 300 200]", false),
              std::pair("[-51 -51 300 300]", true), std::pair("[11 11 50 50]", true)}) {
            it.run(std::string("set(h, 'Position', ") + position + ")");
            const HostPicture now = shown();
            // Count the pixels that differ from the empty panel, in its area and around it. The
            // panel at [51 51 100 100] has the columns 50 to 149 and, from the top, the rows 150
            // to 249.
            int inside = 0, outside = 0;
            for (int y = 0; y < now.height; ++y)
                for (int x = 0; x < now.width; ++x)
                    (x >= 50 && x < 150 && y >= 150 && y < 250 ? inside : outside) += now.at(x, y) != before.at(x, y);
            EXPECT_EQ(outside, 0) << made << position;
            EXPECT_EQ(inside > 0, isSeen) << made << position;
        }
    }
}

TEST_F(JavaControls, WarnWhenTheyAppearWithValuesThatDoNotFit) {
    // 7 is above the slider's Max of 1, which is worth a warning only once the slider is to be
    // seen.
    it.run("h = uicontrol('Style', 'slider', 'Value', 7, 'Visible', 'off'); drawnow");
    EXPECT_EQ(it.takeWarnings().size(), 0u);
    it.run("set(h, 'Visible', 'on'); drawnow");
    EXPECT_EQ(it.takeWarnings().size(), 1u);
}

TEST_F(JavaControls, EditFieldsTakeKeysAndLines) {
    make("'Style', 'edit', 'KeyPressFcn', @(source, key) set(f, 'UserData', key.Key)");
    // The KeyPressFcn hears of the key at once, but the String stays empty until Return confirms
    // it.
    it.run("post(h, 'key', 'a'); drawnow");
    EXPECT_EQ(it.value("{n get(h, 'String') get(f, 'UserData')}"), "{0 '' 'a'}");
    it.run("post(h, 'key', 'return'); drawnow");
    EXPECT_EQ(it.value("{n get(h, 'String')}"), "{1 'a'}");

    // With Max 2 the field has several lines, so Return starts a new line and n stays at 1. The
    // press of b confirms the field first, which makes n 2 and lets b read both lines.
    it.run("set(h, 'Max', 2, 'String', {''}); b = uicontrol('Callback', 'read = get(h, ''String'');'); drawnow");
    it.run("post(h, 'key', 'x'); post(h, 'key', 'return'); post(h, 'key', 'y'); drawnow");
    EXPECT_EQ(it.number("n"), 1);
    it.run("post(b, 'action'); drawnow");
    EXPECT_EQ(it.value("{n read}"), it.value("{2 {'x'; 'y'}}")) << "confirmed before the button acts";
}

// Each Callback answers with one String or more, while the user has typed on already. At last the field's action tells
// what it holds.
TEST_F(JavaControls, WhatIsTypedAfterReturnOutlastsTheStringThatTheCallbackSets) {
    // Three ways to answer a confirmed text: clear the field, add '.0' to the text, or put a
    // prompt there.
    constexpr char empties[] = "@(s) {''}", formats[] = "@(s) {[s '.0']}", prompts[] = "@(s) {'>'}";
    // In "13\n5" the field holds '135' by the time the answer '13.0' comes, and '135' stays. With
    // "\b" after it the 5 is gone again, so the answer stands. When the answer clears the field,
    // just the keys after Return remain: "ab\ncd" leaves 'cd', not 'abcd'. A Backspace right after
    // Return still works on the old text, so 'cd' becomes 'cx'.
    const struct {
        const char *keys, *answer, *seen;
    } cases[] = {
        {"ab\ncd\ncd\nx", empties, "{'ab' 'cd' 'cd' 'x'}"},
        {"hi\n<high\n<hi\n", empties, "{'hi' 'high' 'hi' ''}"},
        {"ab\ncd\b\n^x", empties, "{'ab' 'c' 'xabc'}"},
        {"130\n\b5\n", formats, "{'130' '135' '135.0'}"},
        {"13\n5", formats, "{'13' '135'}"},
        {"13\n5\b", formats, "{'13' '13.0'}"},
        {"13\n^5\n7", formats, "{'13' '513' '5713'}"},
        {"ab\ncd\n\bx\n", empties, "{'ab' 'cd' 'cx' ''}"},
        {"ab\nc", "@(s) {'Wait' ''}", "{'ab' 'c'}"},
        {"13\n\n", formats, "{'13' '13.0' '13.0.0'}"},
        {">a\nb\nc", prompts, "{'>a' '>b' '>c'}"},
    };
    for (const bool hasSeveralLines : {false, true})
        for (const auto& c : cases) {
            SCOPED_TRACE(c.keys);
            make(hasSeveralLines ? "'Style', 'edit', 'Max', 3" : "'Style', 'edit'");
            // The loop sets one String for each cell of the answer, so {'Wait' ''} changes the
            // field twice in one Callback.
            it.run(std::string("seen = {}; answer = ") + c.answer +
                   "; set(h, 'Callback', 's = get(h, ''String''); seen = [seen {s}]; for t = answer(s), set(h, "
                   "''String'', t{1}), end');");
            std::string keys = c.keys;
            // In a field of several lines Return alone would start a line. Control and Return
            // confirm it.
            if (hasSeveralLines) std::ranges::replace(keys, '\n', '\r');
            typeHastily(keys);
            it.run("drawnow; post(h, 'action'); drawnow");
            EXPECT_EQ(it.value("seen"), c.seen);
        }
}

// The button b sets the String of h. Another one then finds what the user sees there.
TEST_F(JavaControls, WhatIsTypedOutlastsTheStringOfAnEarlierActionOnly) {
    // before is typed ahead of act and after behind it, and callbacks is what n must be. '<Lee'
    // replaces the whole 'City'. A String set by an earlier action gives way to Lee, and one set
    // by a later action wins. With a pause in b's Callback the Return is handled first, so London
    // comes after the confirmed Lee and stays.
    const struct {
        const char *name, *before, *act, *after, *seen;
        int callbacks = 1;
    } cases[] = {
        {"an action before it", "", "post(b, 'action')", "<Lee", "'Lee'"},
        {"an action before it that lets it in", "", "waits = 0.1; post(b, 'action')", "<Lee", "'Lee'"},
        {"an action before it and Return", "", "post(b, 'action')", "<Lee\n", "'Lee'"},
        {"an action before it that lets in its Return", "", "waits = 0.1; post(b, 'action')", "<Lee\n", "'London'"},
        {"an action after it", "<Lee", "post(b, 'action')", "", "'London'"},
        {"Escape after it", "<Lee~ds", "", "", "'ds'"},
        {"the program itself", "<Lee", "drawnow; set(h, 'String', 'London')", "", "'London'", 0},
        {"another property", "Lu\n<Lee", "drawnow; set(h, 'Value', 1)", "", "'Lee'", 2},
        {"a live display", "", "waits = [0 0.1 0.1]; post(b, 'action')", "<Lee", "'London..'", 0},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        make(
            "'Style', 'edit', 'KeyPressFcn',"
            "'if same(get(f, ''CurrentKey''), ''escape''), set(h, ''String'', ''''); end'");
        // b sets one String for each entry of waits and pauses before it if the entry is not 0. [0
        // 0.1 0.1] gives 'London', 'London.' and 'London..'.
        it.run(
            "other = uicontrol('Callback', 'found = get(h, ''String'');'); waits = 0; names = ''; set(h, 'String', "
            "'City');"
            "b = uicontrol('Callback',"
            "'for w = waits, if w, pause(w), end, set(h, ''String'', [''London'' names]); names = [names ''.'']; "
            "end'); drawnow");
        typeHastily(c.before);
        it.run(c.act);
        typeHastily(c.after);
        it.run("drawnow; post(other, 'action'); drawnow");
        EXPECT_EQ(it.value("found"), c.seen);
        EXPECT_EQ(it.number("n"), c.callbacks);
        // An action without a text reports what the field shows, which must agree with the String
        // that was found.
        it.run("post(h, 'action'); drawnow");
        EXPECT_EQ(it.value("get(h, 'String')"), c.seen) << "what is shown";
    }
}

// A Callback sets the Value of h, which the user has changed meanwhile.
TEST_F(JavaControls, ShowTheValueThatTheyHave) {
    static java::Method getShown("com/tavrin/qv/peer/AbstractUicontrolPeer", "getControlValue", "()[D");
    // set is what the Callback of b assigns. first and last are posted after the press of b but
    // before the program has handled it, so they are newer and last has to win.
    const struct {
        const char *settings, *set, *first, *last;
    } cases[] = {
        {"'Style', 'togglebutton'", "1", "1", "0"},
        {"'Style', 'checkbox'", "1", "1", "1"},
        {"'Style', 'slider'", "0.5", "0.25", "0.75"},
        {"'Style', 'popupmenu', 'String', 'a|b|c'", "2", "2", "3"},
        {"'Style', 'listbox', 'String', 'a|b|c'", "2", "2", "3"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.settings);
        make(c.settings);
        it.run(std::string("b = uicontrol('Callback', 'set(h, ''Value'', ") + c.set +
               ")'); drawnow; post(b, 'action')");
        for (const char* chosen : {c.first, c.last}) it.run(std::string("post(h, 'action', ") + chosen + ")");
        it.run("drawnow");
        EXPECT_EQ(it.value("get(h, 'Value')"), c.last);
        // Asks the peer itself, since the property could be right while the control shows
        // something else.
        const java::Ref shown = getShown(javaPeerOf(objectOf("h"))).object;
        double* first = xzjGetDoubleArrayElements(shown.get());
        EXPECT_DOUBLE_EQ(*first, it.number(c.last));
        xzjReleaseDoubleArrayElements(shown.get(), first);
    }
}

// The list is shorter by the time the program hears of the choice.
TEST_F(JavaControls, DropAChoiceWhoseStringIsGone) {
    for (const std::string style : {"popupmenu", "listbox"}) {
        SCOPED_TRACE(style);
        make("'Style', '" + style + "', 'String', 'a|b|c'");
        // The action waits until drawnow, so the list still has three strings when 3 is posted. By
        // the time 3 is handled two are left, and the choice is dropped without a Callback.
        it.run("b = uicontrol('Callback', 'set(h, ''String'', ''x|y'')'); drawnow; post(b, 'action')");
        it.run("post(h, 'action', 3); drawnow");
        EXPECT_EQ(it.value("{get(h, 'Value') n}"), "{1 0}");
        it.run("post(h, 'action', 2); drawnow");
        EXPECT_EQ(it.value("{get(h, 'Value') n}"), "{2 1}");
    }
}

TEST_F(JavaControls, ANewStyleTakesTheOldPeersPlace) {
    make("'Style', 'pushbutton'");
    // Covers h from x = 71 on. The pixel at 90 is in both controls and tells which one is on top,
    // while the one at 60 is in h alone.
    it.run("uicontrol('Style', 'text', 'Position', [71 21 100 60], 'BackgroundColor', 'r'); drawnow");
    EXPECT_EQ(peerCallsOf("set(h, 'Style', 'checkbox')", "control"), "replaceUIcontrol ");
    EXPECT_EQ(shown().at(90, 225), red) << "the newer one stays on top";
    EXPECT_EQ(shown().at(60, 225), green);
    it.run("post(h, 'action'); drawnow");
    EXPECT_EQ(it.value("{n get(h, 'Value')}"), "{1 1}");
    it.run("set(f, 'Children', flipud(get(f, 'Children')))");
    EXPECT_EQ(shown().at(90, 225), green);
}

TEST_F(JavaControls, MeasureTheSameWithAndWithoutAPeer) {
    it.run("h = uicontrol('Style', 'text', 'String', {'wide words', 'b'}); before = get(h, 'Extent'); drawnow");
    EXPECT_EQ(it.value("get(h, 'Extent')"), it.value("before"));
    EXPECT_EQ(it.value("before(1:2)"), "[0 0]");
    // A push button has one line, so its height is that of half the text. 'wide words' is the
    // wider string, so the width stays. Extent is now in parts of the figure, hence the factors
    // 400 and 300.
    it.run("set(h, 'Style', 'pushbutton', 'Units', 'normalized'); e = get(h, 'Extent');");
    EXPECT_NEAR(it.number("e(3) * 400"), it.number("before(3)"), 0.5);
    EXPECT_NEAR(it.number("e(4) * 300"), it.number("before(4) / 2 + 3"), 0.5) << "one line";
}

TEST_F(JavaControls, ANormalizedFontFollowsTheHeight) {
    // The font is half as high as the control: 30 pixels at a height of 60, then 60 at 120.
    it.run(
        "h = uicontrol('String', 'I', 'Units', 'normalized', 'Position', [0 0 0.25 0.2], 'FontUnits', 'normalized', "
        "'FontSize', 0.5)");
    it.run("small = get(h, 'Extent'); set(h, 'Position', [0 0 0.25 0.4]); large = get(h, 'Extent');");
    EXPECT_GT(it.number("large(4)"), 1.7 * it.number("small(4)"));
}

TEST_F(JavaControls, TheTitleOfAPanelMayGrowWithIt) {
    it.run(
        "p = uipanel('Title', 'a', 'Position', [0 0 1 0.5]); t = uicontrol(p, 'Units', 'normalized');"
        "set(p, 'TitleHandle', t); drawnow; small = getpixelposition(t); set(p, 'Position', [0 0 1 1]); drawnow");
    it.run("large = getpixelposition(t);");
    EXPECT_GT(it.number("large(4)"), 1.5 * it.number("small(4)"));
}

TEST_F(JavaControls, AListScrollsToItsTopAndToANewChoice) {
    make("'Style', 'listbox', 'String', 'a|b|c|d|e|f|g|h|i|j|k|l', 'ListboxTop', 4");
    EXPECT_EQ(it.number("get(h, 'ListboxTop')"), 4);
    it.run("set(h, 'Value', 12)");
    // A list 60 pixels high has room for about four rows, so row 12 is in sight only if the top is
    // 9 or more.
    EXPECT_GE(it.number("get(h, 'ListboxTop')"), 9);
}

TEST_F(JavaControls, AListIsSavedAsFarAsItIsScrolled) {
    make("'Style', 'listbox', 'String', 'a|b|c|d|e|f|g|h|i|j|k|l', 'Value', 2, 'ListboxTop', 6");
    it.run("h = struct2handle(handle2struct(h), gcf); drawnow");
    EXPECT_EQ(it.value("get(h, {'Value', 'ListboxTop'})"), "{2 6}");
    // Row 12 is out of sight with the top at 1. Restoring the list must keep it so and not scroll
    // to the choice.
    it.run("set(h, 'Value', 12, 'ListboxTop', 1); h = struct2handle(handle2struct(h), gcf); drawnow");
    EXPECT_EQ(it.value("get(h, {'Value', 'ListboxTop'})"), "{12 1}");
}

TEST_F(JavaControls, ShowPicturesAndNeverReadMarkup) {
    // One row of three pixels: two red ones and, by the NaN, a transparent one.
    make("'CData', reshape([1 1 NaN 0 0 0 0 0 0], 1, 3, 3)");
    EXPECT_EQ(printImageOf("h").count(red), 2);
    for (const std::string style : {"pushbutton", "checkbox", "text", "edit", "listbox", "popupmenu"}) {
        // If the markup were read, the background would turn red.
        make("'Style', '" + style + "', 'String', ['<html><body bgcolor=red>' char([255 128])]");
        const HostPicture picture = printImageOf("h");
        EXPECT_EQ(picture.width * picture.height, 6000);
        EXPECT_EQ(picture.count(red), 0) << style;
    }
}

TEST_F(JavaControls, KeepWordsApartAtALineEnd) {
    for (const std::string style : {"listbox", "popupmenu"}) {
        make("'Style', '" + style + "', 'String', {['two' char(10) 'words']}");
        const HostPicture broken = printImageOf("h");
        it.run("set(h, 'String', {'two words'})");
        EXPECT_TRUE(printImageOf("h").pixels == broken.pixels) << style;
    }
}

TEST_F(JavaControls, AnEditFieldShowsAnotherTextAsANewOneWould) {
    // The opening brace is missing here, because each use writes it, with or without a line before
    // these.
    const std::string lines = "'second', 'Nothing of interest has happened since yesterday'}";
    const std::vector<std::string> cases[] = {
        {"'String', ''", "'HorizontalAlignment', 'right'", "'String', {" + lines},
        {"'String', {" + lines, "'String', {'the first', " + lines, "'Position', [21 21 110 200]"},
    };
    for (const auto& changes : cases) {
        make("'Style', 'edit', 'Max', 2, 'HorizontalAlignment', 'left', 'Position', [21 21 150 200]");
        HostPicture changed;
        for (const std::string& change : changes) {
            it.run("set(h, " + change + "); drawnow");
            changed = printImageOf("h");
        }
        // The copy has the same properties but a peer that never showed another text, so a
        // difference in pixels is something left over from the changes.
        it.run("h = copyobj(h, f); drawnow");
        EXPECT_TRUE(printImageOf("h").pixels == changed.pixels) << changes.back();
    }
}

TEST_F(JavaControls, SurviveWildNumbers) {
    for (const std::string style : {"pushbutton", "slider", "text", "edit", "listbox", "popupmenu"}) {
        make("'Style', '" + style + "', 'String', 'a b'");
        for (const std::string setting :
             {"'FontSize', 1e9", "'Position', [1e9 -1e9 1e9 1e9]", "'Position', [1 1 NaN 5]", "'Position', [1 1 1 1]",
              "'Max', NaN", "'Max', Inf", "'SliderStep', [0 Inf]"}) {
            // An error is a fair answer to such numbers, so it is not looked at. Extent makes the
            // control measure its text and shown makes it draw.
            it.errorOf("set(h, " + setting + "); get(h, 'Extent');");
            shown();
        }
        it.run("delete(h)");
    }
    for (const HostError& warning : it.takeWarnings()) EXPECT_NE(warning.identifier, "ZEVRA:Java:Exception") << warning;
}

TEST_F(JavaControls, ACallbackMayDeleteItsControlOrItsFigure) {
    for (const std::string victim : {"gcbo", "get(gcbo, ''Parent'')"}) {
        // h is deleted by its action and k, in a figure of its own, by a key. The drawnow after
        // the deletion goes on handling events while the Callback of the deleted control still
        // runs.
        it.run("g = figure; h = uicontrol('Callback', 'delete(" + victim + "); drawnow', 'KeyPressFcn', 'delete(" +
               victim +
               ")');"
               "k = copyobj(h, figure); drawnow; post(h, 'action'); post(k, 'key', 'a'); drawnow");
        EXPECT_EQ(it.value("ishandle([h k])"), it.value("ishandle([-1 -1])"));
    }
}

TEST_F(JavaControls, TakePostedInputWhileTheCallbackOfEarlierInputWaits) {
    make("'Style', 'popupmenu', 'String', 'one', 'Visible', 'off'");
    // go waits in short pauses until stop has acted, and gives up after 100. Both are posted
    // before the drawnow, so fewer rounds mean that stop was handled during a pause of go.
    it.run(
        "stopped = 0; waits = 0; go = uicontrol('Callback', 'while !stopped && waits < 100, pause(0.01), waits = waits "
        "+ "
        "1; end'); stop = uicontrol('Callback', 'stopped = 1;');"
        "show = uicontrol('Callback', 'set(h, ''Visible'', ''on'')'); fill = uicontrol('Callback', 'set(h, ''String'', "
        "''one|two'')'); drawnow; post(go, 'action'); post(stop, 'action'); drawnow");
    EXPECT_LT(it.number("waits"), 100);
    it.run("post(show, 'action'); post(h, 'action'); drawnow");
    EXPECT_EQ(it.value("{n seen}"), "{1 1}") << "earlier input makes it appear";
    // There is no second string yet when 2 is posted. The action of fill is handled first and adds
    // it.
    it.run("post(fill, 'action'); post(h, 'action', 2); drawnow");
    EXPECT_EQ(it.value("{n seen}"), "{2 2}") << "earlier input gives it the second entry";
}

TEST_F(JavaControls, TakeKeysFromQvsend) {
    make("'KeyPressFcn', @(source, key) set(f, 'UserData', {key.Key, key.Modifier})");
    it.run(
        "e = struct('VerticalScrollAmount', 1, 'VerticalScrollCount', 1, 'Modifiers', {'shift'}, 'Key', 'escape',"
        "'SelectionType', 'normal', 'CurrentPixelPoint', [1 1]); sent = feature('qvsend', h, 'UicontrolKeyPressFcn', "
        "e);");
    EXPECT_EQ(it.number("sent"), 1);
    // There is no drawnow before this, so the KeyPressFcn has to have run by the time feature
    // returns.
    EXPECT_EQ(it.value("get(f, 'UserData')"), "{'escape' {'shift'}}");
}

}  // namespace
