// What was typed comes before what is done next, in native figures and in frames: each way to go on from an edit field,
// from a text that is edited in place and from a cell of a table.
#include "peers/native/menus/tool_display_managers.h"
#include "tests/peers/java/menus/swing_bars.h"
#include "tests/support/script_listener.h"

#include "include/internal/root_services.h"
#include "peers/native/menus/menu_record.h"
#include "tests/support/frame_on_screen.h"
#include "tests/support/other_program.h"

namespace {

enum class Kind { native, frame };
// Serves as an index into the tables of looks, makers, names and expected texts below, so their
// order must match.
enum class Place { editField, text, cell };

// A test calls makeFigure(), then usually typeInto(), which leaves a text unconfirmed, then goes
// on in some way and reads from the log what the callbacks found. The using declaration lets the
// steps, which are functions outside the class, work the fixture through a reference. inFigure()
// here hides that of the base, because a frame has no widgets to ask.
struct Typing : WithFrames {
    using OnScreen::click, OnScreen::it, OnScreen::pressKey, UnderWindowManager::awaitAnswers;

    // Without a display or a window manager the keyboard could not be given to a window, so a
    // failure here ends the test before it starts.
    void SetUp() override {
        ASSERT_TRUE(virtualDisplay.running()) << "Xvfb is needed for these tests";
        ASSERT_NO_FATAL_FAILURE(startWindowManager(display));
        // The corner is outside the figures that the tests make, so the pointer starts over none
        // of them.
        movePointer({0, 0});
    }
    // The interpreter keeps the feature that makeFigure() sets, so it is switched back. The wait
    // keeps windows that are still closing out of the next test.
    void TearDown() override {
        OnScreen::TearDown();
        it.run("feature('JavaFrames', 0);");
        EXPECT_TRUE(waitFor([&] { return managedWindows() == 0; }));
    }

    // Makes the figure f with the object h, which holds 'a', and with what a user may go on to. Each callback adds its
    // name to the log, and what h holds then.
    void makeFigure(Kind wanted, Place place) {
        // Comes first because inFigure(), on() and isTextFocused() decide by it, and the click
        // below already needs it.
        kind = wanted;
        // How to read the text from h, by place. The quotes are doubled because the expression
        // goes into a quoted script.
        static constexpr const char* looks[] = {"get(h, ''String'')", "get(h, ''String''){1}", "get(h, ''Data''){1}"};
        const std::string look = looks[int(place)];
        // say('tool') gives a script that appends 'tool:', the text of h and a space, so the log
        // gets "tool:ab " if h holds 'ab'. The text is read when the callback runs and not when
        // say is called. CloseRequestFcn is such a script too, so asking f to close does not
        // delete it.
        it.run("feature('JavaFrames', " + std::to_string(kind == Kind::frame) + "); log = '';" +
               "say = @(name) ['log = [log ''' name ':'' " + look + " '' ''];'];" +
               "f = figure('Position', [101 201 400 300], 'Color', [0 0 1], 'CloseRequestFcn', say('close'));"
               "m = uimenu(f, 'Label', 'Top'); item = uimenu(m, 'Label', 'Item', 'Accelerator', 'k', 'Callback', "
               "say('menu'));"
               "tool = uipushtool(uitoolbar(f), 'CData', ones(16, 16, 3), 'ClickedCallback', say('tool'));"
               "b = uicontrol('Position', [301 21 60 24], 'Callback', say('button')); drawnow");
        // One for each place, in the order of Place. Each leaves 'a' as the text that say looks
        // at.
        static constexpr const char* makers[] = {
            "h = uicontrol('Style', 'edit', 'Position', [21 201 100 24], 'String', 'a', 'Callback', say('field'));",
            "axes('Position', [0 0 1 1], 'Visible', 'off'); h = text(0.2, 0.7, {'a'}, 'Color', 'w');",
            "h = uitable(f, 'Position', [21 201 100 50], 'Data', {'a'; 'b'}, 'RowName', [], 'ColumnName', [],"
            "'ColumnEditable', true, 'CellEditCallback', say('cell'));",
        };
        it.run(makers[int(place)]);
        it.run("drawnow");
        // The point is clear of h and b, so the keyboard goes to the figure itself before a test
        // starts.
        click(inFigure(200, 100));
        awaitKeyboardIn("f");
    }

    bool isTextFocused() {
        // In a frame a text is edited in a Swing text pane.
        if (kind == Kind::frame) return swing::focusOwnerIs("javax/swing/JTextPane");
        const ZjrXWindow& window = *windowOf("f");
        // The window has no edit box before a text is first edited, and may keep it unmanaged
        // between edits, so both are checked before the focus.
        return window.editBox && XtIsManaged(window.editBox) && XmGetFocusWidget(window.shell) == window.editBox;
    }

    // Leaves 'ab' there, not yet confirmed.
    void typeInto(Place place) {
        // A text is opened by its property. Keys sent before the editor has the focus would go to
        // the figure instead.
        if (place == Place::text) {
            it.run("set(h, 'Editing', 'on'); drawnow");
            ASSERT_TRUE(waitFor([&] { return isTextFocused(); }));
        } else {
            // The field spans the heights 201 to 225, so 212 is in its middle. The table spans 201
            // to 251 and has no header, so 240 falls into the first of its two rows.
            click(inFigure(60, place == Place::cell ? 240 : 212));
            awaitKeyboardIn("h");
        }
        if (place == Place::cell) return type("ab");  // the first key replaces what is there
        // The click or the opening may leave the caret elsewhere; behind the 'a', the key makes
        // 'ab'.
        pressKey(XK_End);
        type("b");
    }

    // Coordinates count from 1 at the lower left, as in Position, while the screen counts
    // downwards from 0. In a frame with left 100 and bottom 600, the point (60, 212) becomes (159,
    // 388).
    ScreenPoint inFigure(int x, int y) {
        if (kind == Kind::native) return OnScreen::inFigure(x, y);
        zkrect place;
        QKV_GetWindowRect(gf_window(objectOf("f")), &place);
        return {place.left + x - 1, place.bottom - y};
    }
    // The middle of a menu or a tool
    ScreenPoint on(const std::string& object) {
        // A tool is found through its display manager. For a menu that gives nothing, and the
        // widget comes from the menu's own record.
        if (kind == Kind::native) {
            const Widget tool = widgetOfTool(objectOf(object));
            return inWidget(tool ? tool : get_menu_wsd(objectOf(object))->item.get());
        }
        ScreenPoint middle{};
        // Swing lays components out in its own time, and getLocationOnScreen throws for one that
        // is not showing, so isShowing is asked first and the whole is tried again until it
        // succeeds.
        EXPECT_TRUE(waitFor([&] {
            const java::Ref component = swing::componentOf(objectOf(object));
            if (!swing::isShowing(component)) return false;
            const java::Ref corner = swing::ask(component, "getLocationOnScreen", "()Ljava/awt/Point;").object;
            const auto half = [&](const char* size) { return swing::ask(component, size, "()I").toInt() / 2; };
            middle = {swing::ask(corner, "getX", "()D").toInt() + half("getWidth"),
                      swing::ask(corner, "getY", "()D").toInt() + half("getHeight")};
            return true;
        }));
        return middle;
    }

    // What the window manager makes of it. The keyboard stays where it is.
    void pressCloseButton() {
        // The request names the client window under a point of the figure, so nothing may cover
        // the figure there.
        XEvent request{};
        request.xclient = {ClientMessage,
                           0,
                           True,
                           display,
                           clientWindowAt(inFigure(200, 100)),
                           XInternAtom(display, "_NET_CLOSE_WINDOW", False),
                           32,
                           {}};
        // Such requests are sent to the root window with these masks, under which the window
        // manager receives them.
        XSendEvent(display, DefaultRootWindow(display), False, SubstructureRedirectMask | SubstructureNotifyMask,
                   &request);
        settle();
    }

    // Waits until the named callback has logged, then returns the whole log, so entries before and
    // after it are compared too.
    std::string logAfter(const std::string& callback) {
        EXPECT_TRUE(waitFor([&] { return it.value("log").find(callback + ":") != std::string::npos; }));
        awaitAnswers();  // for a callback that comes too late
        const std::string log = it.value("log");
        // The value comes in quotes and each entry ends with a space. From 'button:ab ' with its
        // quotes, 12 characters, this takes 9 from the second on: "button:ab".
        return log.substr(1, log.size() - 3);
    }

    // What makeFigure() made last.
    Kind kind = Kind::native;
};

// One way to go on after typing. The callback is the one expected at the end of the log, and seen
// is indexed by Place.
struct Step {
    const char* name;
    const char* callback;
    void (*take)(Typing&);
    std::string seen[3] = {"ab", "ab", "ab"};  // by the callback, for each place
};

// The button covers 301 to 361 by 21 to 45, so this is about its middle.
void clickButton(Typing& user) { user.click(user.inFigure(330, 32)); }

// Return, Tab and Escape have no callback in each place, so the button is pressed after them to
// show what was stored. Tab is a character in a text, hence "ab\t", and Escape in a cell gives up
// the edit, hence "a".
const Step steps[] = {
    {"another control", "button", clickButton},
    {"a tool", "tool", [](Typing& user) { user.click(user.on("tool")); }},
    {"a menu", "menu",
     [](Typing& user) {
         user.click(user.on("m"));
         user.click(user.on("item"));
     }},
    {"an accelerator", "menu", [](Typing& user) { user.pressKey(XK_k, XK_Control_L); }},
    {"an accelerator of the standard menus", "close", [](Typing& user) { user.pressKey(XK_w, XK_Control_L); }},
    {"the figure", "figure", [](Typing& user) { user.click(user.inFigure(200, 100)); }},
    {"the close button", "close", [](Typing& user) { user.pressCloseButton(); }},
    {"Return", "button", [](Typing& user) { user.pressKey(XK_Return), clickButton(user); }},
    {"Tab", "button", [](Typing& user) { user.pressKey(XK_Tab), clickButton(user); }, {"ab", "ab\t", "ab"}},
    {"Escape", "button", [](Typing& user) { user.pressKey(XK_Escape), clickButton(user); }, {"ab", "ab", "a"}},
};

// For the traces, in the order of Place.
constexpr const char* placeNames[] = {"an edit field", "a text", "a cell"};

}  // namespace

TEST_F(Typing, ComesBeforeWhatIsDoneNext) {
    // What the object itself logs when the typing is confirmed. A text has no callback of its own.
    constexpr const char* callbacks[] = {"field:ab ", "", "cell:ab "};
    for (const Kind kind : {Kind::native, Kind::frame})
        for (const Place place : {Place::editField, Place::text, Place::cell})
            for (const Step& step : steps) {
                if (kind == Kind::native && place == Place::cell) continue;  // tables have peers in frames only
                SCOPED_TRACE(std::string(kind == Kind::native ? "native: " : "frame: ") + placeNames[int(place)] +
                             ", then " + step.name);
                const std::string& seen = step.seen[int(place)];
                makeFigure(kind, place);
                typeInto(place);
                // Set after the typing, or the click into the field would already have logged the
                // figure.
                it.run("set(f, 'WindowButtonDownFcn', say('figure')); log = '';");
                step.take(*this);
                // An edit field followed by a tool gives "field:ab tool:ab". Escape in a cell
                // stores nothing, so no "cell:" is expected before "button:a".
                EXPECT_EQ(logAfter(step.callback),
                          (seen == "a" ? "" : callbacks[int(place)]) + std::string(step.callback) + ":" + seen);
                it.run("delete(f)");
            }
}

// String is stored before the first callback of what confirms it. Each callback finds its figure in gcf.
TEST_F(Typing, IsFoundByEveryCallback) {
    // Each log names the callbacks in order with the text they found. A letter leaves the field
    // unconfirmed, so its callbacks still see 'a', while Return stores 'ab' before the first of
    // them runs. A key posted to the figure leads away from the field and so confirms it before
    // the key callbacks.
    const struct {
        const char* name;
        void (*take)(Typing&);
        const char* log;
    } acts[] = {
        {"a letter", [](Typing& user) { user.pressKey(XK_x); }, "window:a key:a "},
        {"Return", [](Typing& user) { user.pressKey(XK_Return); }, "window:ab key:ab field:ab "},
        {"Tab", [](Typing& user) { user.pressKey(XK_Tab); }, "window:ab key:ab field:ab "},
        {"the wheel", [](Typing& user) { user.click(user.inFigure(200, 100), Button4); }, "field:ab wheel:ab "},
        {"the wheel over the field", [](Typing& user) { user.click(user.inFigure(60, 212), Button4); },
         "field:ab wheel:ab "},
        {"a toggle tool", [](Typing& user) { user.click(user.on("toggle")); }, "field:ab on:ab tool:ab "},
        {"a menu", [](Typing& user) { user.click(user.on("m")), user.pressKey(XK_Escape); }, "field:ab menu:ab "},
        {"a posted Return", [](Typing& user) { user.it.run("post(h, 'key', 'return')"); },
         "window:ab key:ab field:ab "},
        {"a posted key", [](Typing& user) { user.it.run("post(f, 'key', 's')"); }, "field:ab window:ab figure:ab "},
        {"a posted wheel", [](Typing& user) { user.it.run("post(f, 'scroll', 1)"); }, "field:ab wheel:ab "},
        {"a posted close", [](Typing& user) { user.it.run("post(f, 'close')"); }, "field:ab close:ab "},
    };
    for (const Kind kind : {Kind::native, Kind::frame})
        for (const auto& act : acts) {
            SCOPED_TRACE(std::string(kind == Kind::native ? "native: " : "frame: ") + act.name);
            it.run("other = figure('Position', [601 501 200 100]); drawnow");
            makeFigure(kind, Place::editField);
            // The new say puts a check of gcf in front of the script that the old one makes. One
            // callback that finds another figure current turns found to false for good.
            it.run(
                "toggle = uitoggletool(get(tool, 'Parent'), 'CData', ones(16, 16, 3)); drawnow; found = true;"
                "say = @(name) ['found = found && gcf == f; ' say(name)];");
            typeInto(Place::editField);
            ASSERT_TRUE(becomes("get(f, 'CurrentCharacter')", "'b'"));  // the last key has been handled
            // Set once the typed b has been handled, so that its own key event adds nothing to the
            // log.
            it.run(
                "set(f, 'WindowKeyPressFcn', say('window'), 'KeyPressFcn', say('figure'),"
                "'WindowScrollWheelFcn', say('wheel'), 'CloseRequestFcn', say('close')); set(m, 'Callback', "
                "say('menu'));"
                "set(h, 'KeyPressFcn', say('key'), 'Callback', say('field')); set(toggle, 'OnCallback', say('on'),"
                "'ClickedCallback', say('tool')); log = '';");
            // Makes the other figure current, so found stays true only if gcf is set to f again
            // before the callbacks run.
            setRootCurrentFigureHandle(get_root_object(), objectOf("other"));
            act.take(*this);
            EXPECT_TRUE(becomes("log", "'" + std::string(act.log) + "'"));
            EXPECT_EQ(it.value("found"), "true");
            it.run("delete([f other])");
        }
}

// Return and other keys that lead from a cell store it in Data before their own callbacks, which may change Data again.
TEST_F(Typing, OfACellIsFoundByTheCallbacksOfItsKey) {
    // The defaults describe a key that leads on from the cell: 'ab' is stored before the window's
    // callback, and CellEditCallback comes last. In the last two, the table's KeyPressFcn logs
    // nothing itself: one puts 'old' into Data, which CellEditCallback then reports, and one
    // deletes the table, after which nothing more may run.
    const struct {
        const char* name;
        KeySym key;
        const char* log = "window:ab key:ab cell:ab ";
        const char* keyPress = "say('key')";
    } keys[] = {
        {"a letter", XK_x, "window:a key:a "},
        {"Return", XK_Return},
        {"Tab", XK_Tab},
        {"an arrow", XK_Down},
        {"F2", XK_F2},
        {"Return, which sets Data back", XK_Return, "window:ab cell:old ", "'set(h, ''Data'', {''old''; ''b''})'"},
        {"Return, which deletes the table", XK_Return, "window:ab ", "'delete(h)'"},
    };
    for (const bool inEditor : {false, true})  // after F2 it has the keyboard, and otherwise the table
        for (const auto& key : keys) {
            SCOPED_TRACE(std::string(key.name) + (inEditor ? " in the editor" : ""));
            makeFigure(Kind::frame, Place::cell);
            click(inFigure(60, 240));
            awaitKeyboardIn("h");
            // F2 opens the editor of the cell without typing anything.
            if (inEditor) pressKey(XK_F2), awaitAnswers();
            type("ab");
            ASSERT_TRUE(becomes("get(f, 'CurrentCharacter')", "'b'"));  // the last key has been handled
            it.run("set(f, 'WindowKeyPressFcn', say('window')); set(h, 'KeyPressFcn', " + std::string(key.keyPress) +
                   "); log = '';");
            pressKey(key.key);
            EXPECT_TRUE(becomes("log", "'" + std::string(key.log) + "'"));
            // The log may match for a moment and then grow, so it is compared again once nothing
            // is outstanding.
            awaitAnswers();
            EXPECT_EQ(it.value("log"), "'" + std::string(key.log) + "'");
            it.run("delete(f)");
        }
}

// Control and the letter are two keys.
TEST_F(Typing, OfAnAcceleratorIsToldToTheControlThatHasTheKeyboard) {
    // The names h, b and f serve both as the variable that gets the keyboard and as the word that
    // its KeyPressFcn logs.
    for (const Kind kind : {Kind::native, Kind::frame})
        for (const std::string place : {"h", "b", "f"}) {
            SCOPED_TRACE((kind == Kind::native ? "native: " : "frame: ") + place);
            makeFigure(kind, Place::editField);
            // After makeFigure() the figure has the keyboard already.
            if (place != "f") it.run("uicontrol(" + place + ")");
            awaitKeyboardIn(place);
            awaitAnswers();
            it.run(
                "set(f, 'WindowKeyPressFcn', say('window'), 'KeyPressFcn', say('f')); set(h, 'KeyPressFcn', say('h'));"
                "set(b, 'KeyPressFcn', say('b')); log = '';");
            // Control goes down first and is also released first, while the letter is still held.
            for (const bool down : {true, false}) changeKey(XK_Control_L, down), changeKey(XK_k, down);
            for (const bool down : {true, false}) changeKey(XK_Tab, down);  // leads on before the others are handled
            // One such pair is expected for Control, one for the letter and, after the menu's
            // callback, one for Tab. The text is 'a' throughout, as nothing was typed.
            const std::string key = "window:a " + place + ":a ";
            EXPECT_TRUE(becomes("log", "'" + key + key + "menu:a " + key + "'"));
            it.run("delete(f)");
        }
}

TEST_F(Typing, TellsEveryCharacter) {
    KeySym symbols[] = {XK_odiaeresis, XK_Cyrillic_shorti, XK_dead_acute};
    // Gives the keycodes 253 to 255 one symbol each, since a usual layout may lack these
    // characters.
    XChangeKeyboardMapping(display, 253, 1, symbols, 3);
    for (const Kind kind : {Kind::native, Kind::frame})
        for (const std::string place : {"h", "b", "f"}) {
            SCOPED_TRACE((kind == Kind::native ? "native: " : "frame: ") + place);
            makeFigure(kind, Place::editField);
            if (place != "f") it.run("uicontrol(" + place + ")");
            awaitKeyboardIn(place);
            awaitAnswers();
            // Collects the characters in Tag, where a key that stands for none adds nothing.
            it.run("set(f, 'Tag', ''); set(" + place +
                   ", 'KeyPressFcn', @(o, key) set(f, 'Tag', [get(f, 'Tag') key.Character]))");
            for (const KeySym symbol : symbols) pressKey(symbol);
            pressKey(XK_e);
            // The dead accent and the e make one character together, so four keys give three.
            EXPECT_TRUE(becomes("get(f, 'Tag')", "'öйé'"));
            it.run("delete(f)");
        }
}

// In a field that has the keyboard, the caret stays, or follows a new text.
TEST_F(Typing, StartsWhereFormsExpectIt) {
    // The field g holds '10', and where '25' ends up shows the caret and the selection: '25' means
    // that all was selected and replaced, '1025' that the caret was at the end, and '2510' that it
    // was at the start.
    const struct {
        const char* name;
        void (*enter)(Typing&);
        const char* result;
    } ways[] = {
        {"Tab", [](Typing& user) { user.click(user.inFigure(60, 212)), user.pressKey(XK_Tab); }, "'25'"},
        {"Tab, and the wheel",
         [](Typing& user) {
             user.click(user.inFigure(60, 212)), user.pressKey(XK_Tab), user.click(user.inFigure(60, 112), Button5);
         },
         "'25'"},
        {"uicontrol(g)", [](Typing& user) { user.it.run("uicontrol(g)"); }, "'1025'"},
        {"uicontrol(g) after all was selected",
         [](Typing& user) {
             // The selection that Control-A made in g must not come back with the keyboard, or
             // '25' would replace everything.
             user.click(user.inFigure(25, 112)), user.pressKey(XK_a, XK_Control_L), user.awaitAnswers();
             user.it.run("uicontrol(h); drawnow; uicontrol(g)");
         },
         "'1025'"},
        {"a click", [](Typing& user) { user.click(user.inFigure(25, 112)); }, "'2510'"},
        {"uicontrol(g) once more",
         [](Typing& user) { user.click(user.inFigure(25, 112)), user.awaitAnswers(), user.it.run("uicontrol(g)"); },
         "'2510'"},
        {"a new text",
         [](Typing& user) {
             user.click(user.inFigure(25, 112)), user.awaitAnswers(), user.it.run("set(g, 'String', 'new')");
         },
         "'new25'"},
    };
    for (const Kind kind : {Kind::native, Kind::frame})
        for (const auto& way : ways) {
            SCOPED_TRACE(std::string(kind == Kind::native ? "native: " : "frame: ") + way.name);
            makeFigure(kind, Place::editField);
            // Aligned to the left, the text starts close to 21, so a click at 25 puts the caret in
            // front of it.
            it.run(
                "g = uicontrol('Style', 'edit', 'Position', [21 101 100 24], 'HorizontalAlignment', 'left', 'String', "
                "'10'); drawnow");
            way.enter(*this);
            awaitKeyboardIn("g");
            type("25");
            pressKey(XK_Return);
            EXPECT_TRUE(becomes("get(g, 'String')", way.result));
            it.run("delete(f)");
        }
}

// As a scanner types, and as keys arrive on a busy machine
TEST_F(Typing, GoesOnInTheFieldThatTabLeadsTo) {
    for (const Kind kind : {Kind::native, Kind::frame}) {
        SCOPED_TRACE(kind == Kind::native ? "native" : "frame");
        makeFigure(kind, Place::editField);
        // The fields stand at the heights 51, 81 and 111, and are made in the order in which Tab
        // visits them after h.
        it.run("for i = 1:3, g(i) = uicontrol('Style', 'edit', 'Position', [21 21+30*i 100 24]); end; drawnow");
        typeInto(Place::editField);
        const ScreenPoint elsewhere = inFigure(200, 100);
        // The pointer is moved ahead of the keys, so that the click at the end needs no step in
        // between.
        XTestFakeMotionEvent(display, -1, elsewhere.x, elsewhere.y, CurrentTime);
        // Tab twice passes over g(1), so that c and d belong to g(2) and e to g(3). A key that is
        // handled before the focus has moved would end up in the wrong field.
        for (const KeySym key : {XK_Tab, XK_Tab, XK_c, XK_d, XK_Tab, XK_e}) changeKey(key, true), changeKey(key, false);
        XFlush(display);
        usleep(3000);  // the click is a little later than the last key
        // Beside the fields, the click confirms the e in the last one.
        for (const bool down : {true, false}) XTestFakeButtonEvent(display, Button1, down, CurrentTime);
        EXPECT_TRUE(
            becomes("[get(h, 'String') '|' get(g(1), 'String') '|' get(g(2), 'String') '|' get(g(3), 'String')]",
                    "'ab||cd|e'"));
        it.run("delete(f)");
    }
}

// The program is busy until all has been typed.
TEST_F(Typing, GoesIntoTheTextThatAClickOpens) {
    // With the accents joined to the letters after them, the text 'a' becomes 'abéả€d'.
    const KeySym keys[] = {XK_End, XK_b, XK_dead_acute, XK_e, XK_dead_hook, XK_a, XK_EuroSign, XK_d};
    KeySym unusual[] = {XK_dead_acute, XK_dead_hook, XK_EuroSign};
    // The two dead keys and the euro sign take the keycodes 253 to 255.
    XChangeKeyboardMapping(display, 253, 1, unusual, 3);
    for (const Kind kind : {Kind::native, Kind::frame}) {
        SCOPED_TRACE(kind == Kind::native ? "native" : "frame");
        makeFigure(kind, Place::text);
        awaitAnswers();
        // KeyPressFcn gathers the keys that reach the figure itself. Those meant for the text must
        // not be among them, although they are sent before the text is open.
        it.run(
            "keys = ''; set(f, 'KeyPressFcn', 'keys = [keys get(f, ''CurrentCharacter'')];');"
            "set(h, 'ButtonDownFcn', 'set(h, ''Editing'', ''on'')'); drawnow");
        // The text starts at 0.2 of 400 and 0.7 of 300, which is (80, 210), so this point lies on
        // its letter.
        movePointer(inFigure(85, 211));
        for (const bool down : {true, false}) XTestFakeButtonEvent(display, Button1, down, CurrentTime);
        stayBusy();  // the window manager holds back the click, but no keys
        for (const KeySym key : keys) changeKey(key, true), changeKey(key, false);
        stayBusy();
        ASSERT_TRUE(becomes("get(h, 'Editing')", "'on'"));
        ASSERT_TRUE(waitFor([&] { return isTextFocused(); }));
        type("e");
        // Escape ends the edit and the x after it belongs to the figure, even if both arrive
        // before the first is handled.
        for (const KeySym key : {XK_Escape, XK_x}) {  // the program is busy again
            changeKey(key, true), changeKey(key, false);
            XFlush(display);
        }
        EXPECT_TRUE(becomes("get(h, 'String')", "{'abéả€de'}"));
        EXPECT_TRUE(becomes("keys", "'x'"));
        // The f is posted before Editing is switched on and still has to go into the text, behind
        // what is there.
        it.run("post(f, 'key', 'f'); set(h, 'Editing', 'on'); drawnow; set(h, 'Editing', 'off')");
        EXPECT_TRUE(becomes("get(h, 'String')", "{'abéả€def'}"));
        it.run("delete(f)");
    }
}

// The modal figure comes between the press and the release.
TEST_F(Typing, APressCountsAlsoWhenTheFieldOpensAModalFigure) {
    for (const Kind kind : {Kind::native, Kind::frame})
        for (const std::string style : {"pushbutton", "checkbox", "listbox"}) {
            SCOPED_TRACE((kind == Kind::native ? "native: " : "frame: ") + style);
            makeFigure(kind, Place::editField);
            // The field's new callback counts and does not log, so the log holds the button's
            // entry alone. The counter goes up after drawnow, when the modal figure is on the
            // screen.
            it.run("opened = 0; set(b, 'Style', '" + style +
                   "', 'String', 'Go'); drawnow; set(h, 'Callback', 'modal = figure(''Position'', [601 601 100 100],"
                   "''WindowStyle'', ''modal''); drawnow; opened = opened + 1;');");
            typeInto(Place::editField);
            // In the upper half of the control, where a list box shows its one line.
            movePointer(inFigure(330, 38));
            press();
            EXPECT_TRUE(waitFor([&] { return it.number("opened") == 1; }));
            awaitAnswers();
            // Held until the modal figure is up, so the release comes when f no longer takes input
            // of its own.
            release();
            EXPECT_EQ(logAfter("button"), "button:ab");
            it.run("delete(modal); delete(f)");
        }
}

// Storing the text runs listeners, and what they delete is no longer there to be pressed.
TEST_F(Typing, MayDeleteWhatIsPressedNext) {
    // The names are looked up in steps below and must be spelled as they are there.
    constexpr std::pair<const char*, const char*> deletions[] = {
        {"another control", "delete(b)"}, {"another control", "delete(f)"},   {"a tool", "delete(tool)"},
        {"a tool", "delete(f)"},          {"an accelerator", "delete(item)"}, {"an accelerator", "delete(f)"},
        {"the close button", "delete(f)"}};
    for (const Kind kind : {Kind::native, Kind::frame})
        for (const Place place : {Place::editField, Place::text})
            for (const auto& [name, deletion] : deletions) {
                SCOPED_TRACE(std::string(kind == Kind::native ? "native: " : "frame: ") + placeNames[int(place)] +
                             ", then " + name + ", " + deletion);
                makeFigure(kind, place);
                typeInto(place);
                // The field's own callback is taken away, so that anything in the log comes from
                // an object that should be gone.
                it.run(place == Place::editField ? "log = ''; set(h, 'Callback', '')" : "log = '';");
                // Runs the deletion as soon as the typed text is stored in String, which is before
                // the press has its effect.
                const ScriptListener listener(objectOf("h"), "String", deletion);
                std::ranges::find(steps, std::string_view(name), &Step::name)->take(*this);
                awaitAnswers();
                EXPECT_EQ(it.value("log"), "''");
                // Some of the deletions have taken the figure already.
                it.run("if ishandle(f), delete(f), end");
            }
}

// Besides the four commands of the clipboard, Control with a character changes nothing.
TEST_F(Typing, ControlKeysWorkOnTheClipboard) {
    for (const Kind kind : {Kind::native, Kind::frame})
        for (const Place place : {Place::editField, Place::text}) {
            SCOPED_TRACE(std::string(kind == Kind::native ? "native: " : "frame: ") + placeNames[int(place)]);
            makeFigure(kind, place);
            it.run("set(f, 'MenuBar', 'none'); drawnow");  // the standard menus have accelerators
            typeInto(place);
            pressKey(XK_a, XK_Control_L);
            // For these characters the key symbol equals the ASCII code. Left out are a, c, v and
            // x, which are the commands, and k, the accelerator of Item. All is selected
            // meanwhile, so one character let through would replace the text.
            for (const KeySym key : std::string_view("bdefghijlmnopqrstuwyz0123456789-=,.;[]"))
                pressKey(key, XK_Control_L);
            // Copy and cut take 'ab', and pasting twice gives 'abab'. Shift with Left then selects
            // the last b, which the c replaces: 'abac'.
            for (const KeySym key : {XK_c, XK_x, XK_v, XK_v}) pressKey(key, XK_Control_L);
            pressKey(XK_Left, XK_Shift_L);  // selects one letter, although all were selected before
            pressKey(XK_c);
            clickButton(*this);
            const std::string log = logAfter("button");
            // An edit field logs its own callback first, a text does not; from "button" on both
            // are the same.
            EXPECT_EQ(log.substr(log.find("button")), "button:abac");
            it.run("delete(f)");
        }
}

// Shift then changes the end of the selection, where the caret is.
TEST_F(Typing, ControlASelectsFromTheStartToTheEnd) {
    for (const Kind kind : {Kind::native, Kind::frame})
        for (const Place place : {Place::editField, Place::text}) {
            SCOPED_TRACE(std::string(kind == Kind::native ? "native: " : "frame: ") + placeNames[int(place)]);
            makeFigure(kind, place);
            typeInto(place);
            pressKey(XK_slash, XK_Control_L);  // selects all in native texts, and would still count
            pressKey(XK_a, XK_Control_L);
            // With the caret at the end, this shortens the selection of 'ab' to 'a', and the c
            // makes 'cb'. Had the caret been at the start, all would still be selected and the
            // result would be 'c'.
            pressKey(XK_Left, XK_Shift_L);
            pressKey(XK_c);
            clickButton(*this);
            const std::string log = logAfter("button");
            EXPECT_EQ(log.substr(log.find("button")), "button:cb");
            it.run("delete(f)");
        }
}

TEST_F(Typing, ShiftWithAClickSelectsFromTheCaret) {
    for (const Kind kind : {Kind::native, Kind::frame}) {
        SCOPED_TRACE(kind == Kind::native ? "native" : "frame");
        makeFigure(kind, Place::editField);
        typeInto(Place::editField);
        pressKey(XK_a, XK_Control_L);
        type("cde");
        // The caret now stands between d and e.
        pressKey(XK_Left);
        changeKey(XK_Shift_L, true);
        // Behind the end of the text, so that Shift selects just the e, which the f replaces:
        // 'cdf'.
        click(inFigure(115, 212));
        changeKey(XK_Shift_L, false);
        type("f");
        clickButton(*this);
        EXPECT_EQ(logAfter("button"), "field:cdf button:cdf");
        it.run("delete(f)");
    }
}

// A frame is another client of the display than a native figure.
TEST_F(Typing, IsCopiedToOtherPrograms) {
    makeFigure(Kind::native, Place::editField);
    typeInto(Place::editField);
    for (const KeySym key : {XK_a, XK_c}) pressKey(key, XK_Control_L);
    // The next figure is made at the old place, so the first moves away but stays open, as its
    // window still has to supply what was copied.
    it.run("set(f, 'Position', [601 401 300 200])");
    awaitAnswers();
    makeFigure(Kind::frame, Place::editField);
    typeInto(Place::editField);
    // The dash separates what is typed from what is pasted, so 'ab-ab' shows that both arrived.
    type("-");
    pressKey(XK_v, XK_Control_L);
    clickButton(*this);
    EXPECT_EQ(logAfter("button"), "field:ab-ab button:ab-ab");
}

TEST_F(Typing, LeavesToTheMiddleButtonWhatIsSelectedElsewhere) {
    makeFigure(Kind::native, Place::editField);
    typeInto(Place::editField);
    pressKey(XK_a, XK_Control_L);
    awaitAnswers();
    // The other program now owns the selection, which ends the one in the field. Were 'ab' still
    // selected there, the letters typed next would replace it and the log would say 'cd'.
    OtherProgram program("text");
    type("cd");
    clickButton(*this);
    EXPECT_EQ(logAfter("button"), "field:abcd button:abcd");
    // Typing must not take the selection back from the other program.
    EXPECT_TRUE(program.offersSelection());
}

// Only a text that does not have the keyboard gets it, which confirms what was typed before.
TEST_F(Typing, IsNotConfirmedByAPaste) {
    for (const bool isMultiLine : {false, true}) {
        SCOPED_TRACE(isMultiLine ? "several lines" : "one line");
        makeFigure(Kind::native, Place::editField);
        // With Max at 3 and Min left as it is, the field takes several lines.
        it.run(isMultiLine ? "set(h, 'Max', 3); drawnow" : "");
        click(inFigure(60, 212));
        awaitKeyboardIn("h");
        // Another figure takes the keyboard away and gives it back as it is deleted, so the field
        // has lost and regained the focus before the paste.
        it.run("g = figure; drawnow");
        awaitAnswers();
        it.run("delete(g)");
        awaitKeyboardIn("h");
        OtherProgram program("text");
        pressKey(XK_End);
        type("b");
        pressKey(XK_v, XK_Control_L);
        // The text arrives after the key has been handled, and has to go where the caret was.
        program.answer();
        clickButton(*this);
        // A paste that moved the focus would confirm the b early and put "field:ab" in front.
        EXPECT_EQ(logAfter("button"), "field:abtext button:abtext");
        it.run("delete(f)");
    }
}

TEST_F(Typing, OutlastsTheFieldThatAPasteIsFor) {
    makeFigure(Kind::native, Place::editField);
    const OtherProgram program("text");
    const unsigned long patience = XtAppGetSelectionTimeout(ZJR_GetAppContext());
    // The other program is never told to answer, so the toolkit gives up after 100 milliseconds,
    // within the pause of 0.3 seconds below.
    XtAppSetSelectionTimeout(ZJR_GetAppContext(), 100);
    click(inFigure(60, 212), Button2);
    // The request is still open as its field goes, and the new field at the same place must not
    // receive anything for the old one.
    it.run("delete(h); h = uicontrol('Style', 'edit', 'Position', [21 201 100 24], 'String', 'new'); pause(0.3)");
    // The timeout belongs to the application context, which later tests share.
    XtAppSetSelectionTimeout(ZJR_GetAppContext(), patience);
    clickButton(*this);
    EXPECT_EQ(logAfter("button"), "button:new");
}

TEST_F(Typing, OutlastsANewOrderOfChildren) {
    for (const Kind kind : {Kind::native, Kind::frame}) {
        SCOPED_TRACE(kind == Kind::native ? "native" : "frame");
        makeFigure(kind, Place::editField);
        typeInto(Place::editField);
        // Reverses the children while the field holds an unconfirmed text, which must not be
        // stored early, lost or confirmed twice.
        it.run("log = ''; c = get(f, 'Children'); set(f, 'Children', c(end:-1:1)); drawnow");
        clickButton(*this);
        EXPECT_EQ(logAfter("button"), "field:ab button:ab");
        it.run("delete(f)");
    }
}

// What a program sets meanwhile takes nothing away, and a field that can no longer be typed into confirms it.
TEST_F(Typing, OutlastsChangesOfTheField) {
    const char* changes[] = {"'FontSize', 17",
                             "'FontName', 'Courier'",
                             "'BackgroundColor', 'y'",
                             "'ForegroundColor', 'r'",
                             "'Position', [9 9 90 40]",
                             "'HorizontalAlignment', 'left'",
                             "'TooltipString', 'hint'",
                             "'Value', 1",
                             "'Max', 3",
                             "'Min', -2",
                             "'Enable', 'off'",
                             "'Enable', 'inactive'",
                             "'Visible', 'off'",
                             "'Units', 'normalized'",
                             "'Tag', 'tagged'"};
    for (const Kind kind : {Kind::native, Kind::frame}) {
        makeFigure(kind, Place::editField);
        for (const char* change : changes) {
            SCOPED_TRACE(std::string(kind == Kind::native ? "native: " : "frame: ") + change);
            // Each change gets a new, empty field in the same figure, and the posted keys leave
            // 'ab' in it unconfirmed.
            it.run(
                "delete(h); h = uicontrol(f, 'Style', 'edit', 'Callback', say('field')); drawnow;"
                "log = ''; post(h, 'key', 'a'); post(h, 'key', 'b'); drawnow");
            // Whether the change itself confirms the text, as hiding or disabling does, or the
            // button does so later, the field's callback must run exactly once. The field is made
            // usable again before the button acts.
            it.run(std::string("set(h, ") + change +
                   "); drawnow; set(h, 'Enable', 'on', 'Visible', 'on'); drawnow;"
                   "post(b, 'action'); drawnow; drawnow");
            EXPECT_EQ(logAfter("button"), "field:ab button:ab");
        }
        it.run("delete(f)");
    }
}

// What is typed next stands behind them.
TEST_F(Typing, PastesLinesIntoAFieldOfOne) {
    for (const Kind kind : {Kind::native, Kind::frame}) {
        SCOPED_TRACE(kind == Kind::native ? "native" : "frame");
        makeFigure(kind, Place::editField);
        it.run(
            "g = uicontrol('Style', 'edit', 'Max', 2, 'Position', [21 101 100 60], 'String', {'c'; 'd'; ''}); drawnow");
        click(inFigure(60, 131));
        awaitKeyboardIn("g");
        // Copies both lines and the line break after the d, which the empty last line stands for.
        for (const KeySym key : {XK_a, XK_c}) pressKey(key, XK_Control_L);
        typeInto(Place::editField);
        pressKey(XK_v, XK_Control_L);
        type("e");
        pressKey(XK_Return);
        // Each line break becomes a space: 'ab' with the pasted lines is 'abc d ', and the e goes
        // behind the last space.
        EXPECT_TRUE(becomes("get(h, 'String')", "'abc d e'"));
        it.run("delete(f)");
    }
}

TEST_F(Typing, ReturnWorksAlsoWithShiftAndAlt) {
    makeFigure(Kind::native, Place::editField);
    it.run("g = uicontrol('Style', 'edit', 'Max', 2, 'Position', [21 101 100 60]); drawnow");
    for (const KeySym modifier : {XK_Shift_L, XK_Alt_L}) {
        // The second round must start as the first did, with 'a' in h, or typing would not give
        // 'ab'.
        it.run("set(h, 'String', 'a'); set(g, 'String', ''); log = '';");
        typeInto(Place::editField);
        // In a field of one line, Return confirms in spite of the modifier.
        pressKey(XK_Return, modifier);
        EXPECT_TRUE(becomes("log", "'field:ab '"));
        click(inFigure(60, 131));
        awaitKeyboardIn("g");
        type("c");
        // In a field of several lines it starts a new one, so c and d end up in two rows.
        pressKey(XK_Return, modifier);
        type("d");
        clickButton(*this);
        EXPECT_TRUE(becomes("get(g, 'String')", "['c'; 'd']"));
    }
}
