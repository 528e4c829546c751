// What is typed in a frame faster than the program answers.
#include "tests/peers/java/menus/swing_bars.h"

#include "tests/support/frame_on_screen.h"

namespace {

// Types with the keys of the X display while the program handles no events, and then checks which
// control got what. A test gives a control the keyboard and waits for it with awaitKeyboardIn,
// sends a burst with hit, and only then lets the program answer through becomes or awaitAnswers.
// expectShown looks at the Swing field itself, so it can tell what is displayed before any
// callback has run.
struct TypedAhead : FrameBesideAnother {
    // A dead key types nothing by itself but changes the next letter: with e it makes é.
    static constexpr KeySym accent = XK_dead_acute;

    // The edit fields h, which has the keyboard, and g
    void SetUp() override {
        ASSERT_NO_FATAL_FAILURE(FrameOnScreen::SetUp());
        // Gives key code 253 the accent, so that the display has a key to type it with. Xlib wants
        // a pointer to symbols that are not const, hence the copy.
        KeySym symbol = accent;
        XChangeKeyboardMapping(display, 253, 1, &symbol, 1);
        it.run(
            "h = uicontrol('Style', 'edit', 'Position', [21 201 100 24]); g = uicontrol('Style', 'edit', 'Position', "
            "[21 101 100 24]); drawnow; uicontrol(h)");
        // Asking for the keyboard does not mean having it yet. Keys sent too early would go
        // elsewhere.
        awaitKeyboardIn("h");
    }
    // Without a pause, and before the program handles any of them
    void hit(std::initializer_list<KeySym> keys) {
        for (const KeySym key : keys) changeKey(key, true), changeKey(key, false);
        // Xlib collects requests in a buffer. Without the flush the keys might not leave until
        // some later call.
        XFlush(display);
    }
    // The peer's component is a container; the text field is its first child.
    java::Ref fieldOf(const char* object) { return swing::childOf(swing::componentOf(objectOf(object)), 0); }
    // Waits until h shows the text. No event is handled meanwhile.
    void expectShown(const std::string& expected) {
        const java::Ref field = fieldOf("h");
        const auto text = [&] { return swing::textOf(field, "getText"); };
        // At most 2000 pauses of 10 ms, about 20 seconds. After that the check below reports what
        // the field shows instead.
        for (int i = 0; i < 2000 && text() != expected; ++i) usleep(10000);
        EXPECT_EQ(text(), expected);
    }
};

TEST_F(TypedAhead, GoesIntoTheDialogThatAKeyOpens) {
    const PatientKeys patient;
    // One script serves as callback of the menu item, the accelerator and the button, so the three
    // ways differ only in the key that opens the dialog.
    it.run(
        "ask = 'd = figure(''WindowStyle'', ''modal'', ''Position'', [601 601 200 100]); e = uicontrol(''Style'', "
        "''edit''); uicontrol(e)'; uimenu(uimenu(f, 'Label', '&Go'), 'Label', '&Ask', 'Accelerator', 'k', 'Callback', "
        "ask); b = uicontrol('Callback', ask); drawnow");
    const struct {
        const char *name, *from;
        KeySym modifier;
        std::vector<KeySym> keys;
    } ways[] = {
        {"a menu", "h", XK_Alt_L, {XK_g, XK_a}},
        {"an accelerator", "h", XK_Control_L, {XK_k}},
        {"a button", "b", NoSymbol, {XK_space}},
    };
    for (const auto& way : ways)
        for (int round = 0; round < 3; ++round) {
            // With -1, which is no handle, the wait for ishandle(d) below cannot be satisfied by
            // the dialog of the round before.
            it.run(std::string("d = -1; set(h, 'String', ''); uicontrol(") + way.from + ")");
            awaitKeyboardIn(way.from);
            if (way.modifier != NoSymbol) changeKey(way.modifier, true);
            for (const KeySym key : way.keys) {
                hit({key});
                // The modifier belongs to the first key only: Alt+G opens the menu, then a plain A
                // picks the item.
                if (way.modifier != NoSymbol) changeKey(way.modifier, false);
            }
            // The program has not answered the opening key yet, so the field that should receive
            // these two does not exist.
            hit({XK_x, XK_y});
            ASSERT_TRUE(becomes("ishandle(d)", "true"));
            awaitAnswers();
            // Return makes the edit field hand its text over to String, which is read next.
            pressKey(XK_Return);
            awaitAnswers();
            // Nothing may end up in h, where the keyboard was, and the two letters must arrive
            // complete and in order.
            EXPECT_EQ(it.value("{get(h, 'String') get(e, 'String')}"), "{'' 'xy'}") << "from " << way.name;
            it.run("delete(d)");
        }
}

// The callback goes on only when the user has answered.
TEST_F(TypedAhead, DoesNotWaitForACallbackThatWaitsForTheUser) {
    const PatientKeys patient;
    it.run("b = uicontrol; drawnow");
    for (const std::string wait : {"waitfor(d)", "while ishandle(d), drawnow; end"}) {
        SCOPED_TRACE(wait);
        // The Callback of b waits until d is deleted, and only the Callback of e deletes it, which
        // takes the Return typed ahead. Keys held back until the first callback had ended would
        // therefore never arrive.
        it.run(
            "typed = ''; set(b, 'Callback', ['d = figure(''WindowStyle'', ''modal'', ''Position'', [601 601 200 100]); "
            "e = uicontrol(''Style'', ''edit'', ''Callback'', ''typed = get(e, ''''String''''); delete(d)''); "
            "uicontrol(e); " +
            wait + "']); uicontrol(b)");
        awaitKeyboardIn("b");
        hit({XK_space, XK_x, XK_Return});
        EXPECT_TRUE(becomes("typed", "'x'"));
    }

    // waitforbuttonpress returns 1 for a key and 0 for a mouse button, so -1 shows that it has not
    // returned.
    it.run("isKey = -1; set(b, 'Callback', 'isKey = waitforbuttonpress;'); uicontrol(b)");
    awaitKeyboardIn("b");
    hit({XK_space, XK_x});
    EXPECT_TRUE(becomes("isKey", "1"));
}

TEST_F(TypedAhead, StaysInTheWindowThatTheUserLeaves) {
    for (const bool forFrame : {false, true}) {
        SCOPED_TRACE(forFrame ? "for a frame" : "for a window of another client");
        openBeside(forFrame);
        it.run("figure(f); set(h, 'String', ''); uicontrol(h)");
        awaitKeyboardIn("h");
        hit({XK_a, XK_Return, XK_b});
        // From here on g is the figure beside f, no longer the edit field. The click comes before
        // the program has handled the three keys.
        clickUnnoticed(inFigure(100, 100, "g"));
        stayBusy();
        // The b follows the Return and still belongs to h, because it was typed before the click.
        EXPECT_TRUE(becomes("get(h, 'String')", "'ab'"));

        it.run("set(h, 'String', 'cd'); figure(f)");
        awaitKeyboardIn("h");
        for (const KeySym key : {XK_e, XK_Return}) pressKey(key);
        EXPECT_TRUE(becomes("get(h, 'String')", "'cde'")) << "he types on behind a String that was set meanwhile";
        it.run("delete(g)");
    }
}

// The middle button inserts what is selected elsewhere.
TEST_F(TypedAhead, IncludesWhatThePointerPastes) {
    // The callback records the String and then empties the field, which must not take along what
    // was inserted after the Return.
    it.run(
        "seen = {}; set(h, 'Callback', 'seen = [seen get(h, ''String'')]; set(h, ''String'', '''')');"
        "set(g, 'String', 'cd'); uicontrol(g)");
    awaitKeyboardIn("g");
    pressKey(XK_a, XK_Control_L);
    // The selection has to exist before the middle button can insert it.
    ASSERT_TRUE(waitFor([&] { return swing::textOf(fieldOf("g"), "getSelectedText") == "cd"; }));
    it.run("uicontrol(h)");
    awaitKeyboardIn("h");
    hit({XK_a, XK_b, XK_Return});
    // The field spans 21 to 121 across, so 115 lies to the right of the two letters and the text
    // is inserted at their end.
    clickUnnoticed(inFigure(115, 212), Button2);
    expectShown("abcd");
    // The Return came before the paste, so its callback sees only 'ab'. The 'cd' outlives the
    // emptying and is what the second Return reports.
    EXPECT_TRUE(becomes("seen", "{'ab'}"));
    pressKey(XK_Return);
    EXPECT_TRUE(becomes("seen", "{'ab' 'cd'}"));
}

// A field soon shows what is typed. After a button or a menu item, keys wait longer for where its Callback leads.
TEST_F(TypedAhead, DoesNotWaitLongForABusyProgram) {
    // Nothing handles events between these lines, so the field must show the b although the Return
    // is still unanswered.
    hit({XK_a, XK_Return, XK_b});
    expectShown("ab");

    it.run(
        "go = 'uicontrol(g)'; b = uicontrol('Position', [21 21 100 24], 'Callback', go);"
        "uimenu(uimenu(f, 'Label', 'Go'), 'Label', 'On', 'Accelerator', 'k', 'Callback', go); drawnow");
    for (const std::string from : {"b", "h"}) {
        it.run("set(g, 'String', ''); uicontrol(" + from + ")");
        awaitKeyboardIn(from);
        if (from == "h") changeKey(XK_Control_L, true);
        hit({from == "h" ? KeySym(XK_k) : KeySym(XK_space)});
        if (from == "h") changeKey(XK_Control_L, false);
        hit({XK_c, XK_Return});
        // Half a second without an answer. The c must still be held back for g and not go to the
        // control that had the keyboard.
        usleep(500000);
        EXPECT_TRUE(becomes("get(g, 'String')", "'c'")) << from;
    }
}

// The keyboard moves between the accent and its letter, as when a callback opens the next page.
TEST_F(TypedAhead, KeepsAnAccentThatTheKeyboardLeaves) {
    for (const std::string from : {"h", "b"})
        for (const std::string move : {"uicontrol(g)", "uicontrol(g); delete(from)"}) {
            SCOPED_TRACE(from + ", " + move);
            // The accent is typed in a copy, so that the second kind of move can delete the
            // control under it.
            it.run("b = uicontrol('Position', [21 21 100 24]); from = copyobj(" + from +
                   ", f); drawnow; uicontrol(from)");
            awaitKeyboardIn("from");
            pressKey(accent);
            awaitAnswers();  // Java has read it. An accent does not count in the moment in which the keyboard moves.
            it.run(move);
            awaitAnswers();
            for (const KeySym key : {XK_e, XK_Return}) pressKey(key);
            EXPECT_TRUE(becomes("get(g, 'String')", "'é'"));
            it.run("delete(b); set(g, 'String', '')");
        }
}

// Some input methods then type it themselves, too.
TEST_F(TypedAhead, LeavesWhatIsBeingComposedWhereItIsShown) {
    static java::StaticMethod windowOf("javax/swing/SwingUtilities", "getWindowAncestor",
                                       "(Ljava/awt/Component;)Ljava/awt/Window;");
    static java::Constructor makeText("java/text/AttributedString", "(Ljava/lang/String;)V"),
        makeEvent("java/awt/event/InputMethodEvent",
                  "(Ljava/awt/Component;ILjava/text/AttributedCharacterIterator;ILjava/awt/font/TextHitInfo;"
                  "Ljava/awt/font/TextHitInfo;)V");
    const java::Ref window = windowOf({fieldOf("h")}).object;
    // Plays an input method: the first countTyped characters are final, the rest is still being
    // composed. The event goes to the window, not to one of the fields.
    const auto compose = [&](const char* text, int countTyped) {
        constexpr int textChanged = 1100;
        const java::Ref letters =
            swing::ask(makeText({text}), "getIterator", "()Ljava/text/AttributedCharacterIterator;").object;
        swing::ask(window, "dispatchEvent", "(Ljava/awt/AWTEvent;)V",
                   {makeEvent({window, textChanged, letters, countTyped, nullptr, nullptr})});
        awaitAnswers();
    };
    for (const bool isTypedAgain : {false, true}) {
        SCOPED_TRACE(isTypedAgain);
        it.run("set([h g], 'String', ''); uicontrol(h)");
        awaitKeyboardIn("h");
        // The first syllable is final, the second still open when the keyboard moves on. It must
        // stay in h, where the user saw it.
        compose("한글", 1);
        it.run("uicontrol(g)");
        awaitKeyboardIn("g");
        // In this round the input method also delivers the open syllable itself after the move. It
        // must not appear a second time, in g.
        if (isTypedAgain) compose("글", 1);
        compose("안", 0);
        compose("안", 1);
        pressKey(XK_Return);
        EXPECT_TRUE(becomes("{get(h, 'String') get(g, 'String')}", "{'한글' '안'}"));
    }
}

}  // namespace
