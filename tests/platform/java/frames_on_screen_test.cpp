/*
 * Drives figures on a real X display as a user would, with pointer, keys and window requests, and
 * compares pixels and properties with what must result. The Frame tests work in this process on a
 * figure f and often a second one, g. The display answers late, so they poll with becomes and
 * waitFor, or call awaitAnswers before a value that must already have settled. The Machine tests
 * start the program anew in a shell through outputOf, mostly in an unusual environment, and judge
 * its output and exit status. The last test stops the display and has to stay last.
 */
#include <fstream>
#include <set>

#include "tests/platform/java/red_patch.h"

#include "tests/support/display_line.h"
#include "tests/support/frame_on_screen.h"
#include "tests/support/scratch_folder.h"

#include <X11/extensions/Xfixes.h>

namespace {

using Frame = FrameBesideAnother;

TEST_F(Frame, TakesPointerAndKeys) {
    it.run(
        "seen = {}; set(f, 'WindowButtonDownFcn', 'seen = [seen {get(f, ''SelectionType'')}];',"
        "'KeyPressFcn', 'seen = [seen {get(f, ''CurrentKey'')}];', 'WindowButtonMotionFcn', 'moved = 1;',"
        "'WindowScrollWheelFcn', 'seen = [seen {''wheel''}];');");
    movePointer(inFigure(20, 30));
    EXPECT_TRUE(becomes("get(f, 'CurrentPoint')", "[20 30]"));
    EXPECT_EQ(it.value("get(0, 'PointerWindow')"), it.value("f"));
    // The middle button gives 'extend', the right one 'alt', and button 5 is how X reports a turn
    // of the wheel. The double click then adds 'normal' for its first press and 'open' for its
    // second.
    for (const unsigned button : {Button2, Button3, Button5}) click(inFigure(20, 30), button);
    doubleClick(inFigure(200, 100));
    EXPECT_TRUE(becomes("seen", "{'extend' 'alt' 'wheel' 'normal' 'open'}"));
    it.run("seen = {};");
    for (const KeySym key : {XK_Tab, XK_Left, XK_F5, XK_minus}) pressKey(key);
    // The Shift key counts as a key press of its own, so 'shift' comes before 'a'. The key keeps
    // its plain name while the character is a capital.
    pressKey(XK_a, XK_Shift_L);
    EXPECT_TRUE(becomes("seen", "{'tab' 'leftarrow' 'f5' 'hyphen' 'shift' 'a'}"));
    EXPECT_EQ(it.value("get(f, 'CurrentCharacter')"), "'A'");
    pressKey(XK_Return);
    EXPECT_TRUE(becomes("double(get(f, 'CurrentCharacter'))", "13"));

    for (const KeySym key : {XK_Caps_Lock, XK_b}) pressKey(key);
    EXPECT_TRUE(becomes("{get(f, 'CurrentCharacter') get(f, 'CurrentModifier')}", "{'B' {'capslock'}}"));
    // Caps Lock is a toggle on the display, so it is pressed again to switch it off for whatever
    // comes next.
    pressKey(XK_Caps_Lock);
}

// The decorations become known while the first requests are in progress. This is a race, so the test repeats it.
TEST_F(Frame, NewFramesLieAtTheirPosition) {
    for (int i = 0; i < 12; ++i) {
        it.run(
            "n = 0; g = figure('Position', [601 201 200 200], 'Color', [0 1 0], 'ResizeFcn', 'n = n + 1;'); drawnow");
        // Only the first round waits for the display to settle. The later ones read the position
        // right after drawnow, when a wrong guess at the decorations would still show.
        if (i == 0) awaitAnswers();
        // A count of 0 means that the new figure never saw a size other than the one asked for.
        EXPECT_EQ(it.value("{get(g, 'Position') n}"), "{[601 201 200 200] 0}");
        EXPECT_TRUE(waitFor([&] { return showsExactly("g", 200, 200, 0x00ff00); }));
        it.run("delete(g)");
    }
}

TEST_F(Frame, BecomesCurrentWhenTheUserActivatesIt) {
    openBeside(true);
    // Raising g may bring a late message that it has become active. That message must not undo the
    // choice of f as the current figure.
    it.run("figure(f); figure(g); set(0, 'CurrentFigure', f);");
    awaitAnswers();
    EXPECT_EQ(it.value("gcf == f"), "true") << "the program's own raising does not count";
    clickAndWait(5, 5, "f");
    // The canvas of g is 200 high and heights count upwards, so 210 lies above it.
    click(inFigure(100, 210, "g"));  // the title bar
    EXPECT_TRUE(becomes("gcf == g", "true"));
}

// The new frame asks for the keyboard when it appears, which may be before or after the click.
TEST_F(Frame, LeavesTheKeyboardToAFigureThatIsClickedWhileItOpens) {
    it.run("set(f, 'KeyPressFcn', 'typed = get(f, ''CurrentCharacter'');')");
    // Taken before g exists, so that finding the place costs no time within the race below.
    const ScreenPoint place = inFigure(50, 50);
    // Pauses from 0 to 180 milliseconds put the click before, during and after the moment when the
    // new frame asks for the keyboard.
    for (int milliseconds = 0; milliseconds < 200; milliseconds += 20) {
        SCOPED_TRACE(milliseconds);
        it.run("typed = ''; g = figure('Position', [601 201 200 200], 'Color', [0 1 0]);");
        usleep(milliseconds * 1000);
        clickUnnoticed(place);
        awaitAnswers();
        EXPECT_TRUE(becomes("gcf == f", "true"));
        // The key is pressed again at each attempt, since one pressed before the keyboard has
        // moved would be lost to f.
        EXPECT_TRUE(waitFor([&] { return pressKey(XK_a), it.value("typed") == "'a'"; }));
        it.run("delete(g)");
    }
}

// The program is busy after each click and so learns of them late. However the messages then come
// in, the keyboard must end up with g, whose title was clicked last.
TEST_F(Frame, LeavesTheKeyboardToTheOneClickedLastAfterABusyTime) {
    openBeside(true, ", 'MenuBar', 'none'");
    it.run("typed = ''; set(f, 'KeyPressFcn', 'typed = ''f'';'); set(g, 'KeyPressFcn', 'typed = ''g'';');");
    for (const ScreenPoint place : {inFigure(50, 50), inFigure(100, 210, "g")}) {  // canvas and title
        clickUnnoticed(place);
        stayBusy();
    }
    awaitAnswers();
    EXPECT_EQ(it.value("gcf == g"), "true");
    pressKey(XK_a);
    EXPECT_TRUE(becomes("typed", "'g'"));
}

TEST_F(Frame, ShowsEachPointer) {
    // Asks the X server for the pointer it shows at this moment and joins its hot spot and pixels
    // to one list, which can be compared and kept in a set.
    const auto cursor = [&] {
        XFixesCursorImage* image = XFixesGetCursorImage(display);
        std::vector<unsigned long> look = {image->xhot, image->yhot};
        look.insert(look.end(), image->pixels, image->pixels + image->width * image->height);
        XFree(image);
        return look;
    };
    movePointer(inFigure(50, 50));
    std::set seen = {cursor()};
    // In the shape 1 is black, 2 is white and NaN is transparent. The hot spot is given as row and
    // column counted from 1, so [3 5] becomes x 4 and y 2 on the display.
    it.run(
        "shape = NaN * ones(16, 16); shape(1, 1:2) = [1 2]; set(f, 'PointerShapeCData', shape, 'PointerShapeHotSpot', "
        "[3 5]);");
    for (const std::string name : {"crosshair", "fullcrosshair", "ibeam", "watch", "topl", "topr", "botl", "botr",
                                   "left", "top", "right", "bottom", "circle", "cross", "fleur", "hand", "custom"}) {
        it.run("set(f, 'Pointer', '" + name + "'); drawnow");
        // The insertion succeeds only for a look that has not been seen, so every pointer must
        // differ from all those before it and from the one the figure began with.
        ASSERT_TRUE(waitFor([&] { return seen.insert(cursor()).second; })) << name;
    }
    std::vector<unsigned long> custom = cursor();
    // Keeps the hot spot and the first three pixels: opaque black, opaque white and transparent.
    custom.resize(5);
    // XFixes delivers each 32-bit pixel in an unsigned long, which may be wider, so only the low
    // 32 bits are compared.
    for (unsigned long& value : custom) value &= 0xffffffff;
    EXPECT_EQ(custom, (std::vector<unsigned long>{4, 2, 0xff000000, 0xffffffff, 0}));
}

TEST_F(Frame, IsCapturedAndTakesSentEvents) {
    // A red patch of 2 by 2 pixels in the lower left corner. It covers columns 1 and 2 of the last
    // row, so column 2 must be red and column 3 the blue of the figure. This shows that the
    // captured image includes Java components.
    addPatchTo(makePatch().get(), {QKV_getFigurePeer(gf_window(objectOf("f"))), 0, 300, 2, 2});
    it.run("whole = getframe(f); corner = getframe(f, [2 1 2 1]);");
    EXPECT_EQ(it.value("size(whole.cdata)"), "[300 400 3]");
    EXPECT_EQ(it.value("double(reshape(whole.cdata(300, 2:3, :), 2, 3))"), "[255 0 0; 0 0 255]");
    // The event is made up and sent by the program, without the display. The callback must find
    // the selection type that the structure names.
    it.run(
        "e = struct('VerticalScrollAmount', 3, 'VerticalScrollCount', 1, 'Modifiers', [], 'Key', 'a',"
        "'SelectionType', 'open', 'CurrentPixelPoint', [20 10]);"
        "set(f, 'WindowButtonDownFcn', 'seen = get(f, ''SelectionType'');'); feature('qvsend', f, "
        "'WindowButtonDownFcn', e);");
    EXPECT_EQ(it.value("seen"), "'open'");
}

TEST_F(Frame, PaintsAPeerAgainOnlyWhenThePictureBehindItChanges) {
    const java::Ref patch = makePatch(), patches(xzjGetObjectClass(patch.get()));
    // Counts the paints of the patch while the script and a final drawnow run.
    const auto paintsDuring = [&](const char* script) {
        const auto count = [&] { return xzjGetIntField(patch.get(), xzjGetField(patches.get(), "paintCount", "I")); };
        const int before = count();
        it.run(std::string(script) + "; drawnow");
        return count() - before;
    };
    addPatchTo(patch.get(), {QKV_getFigurePeer(gf_window(objectOf("f"))), 0, 300, 20, 20});
    // The paints that belong to its first appearance must be over, or they would be counted below.
    awaitAnswers();
    // The figure is blue to begin with. Red and then blue again before anything is drawn leaves
    // the picture as it was, so the patch need not be painted.
    EXPECT_EQ(paintsDuring("set(f, 'Color', 'r', 'Color', 'b')"), 0);
    EXPECT_EQ(paintsDuring("set(f, 'Color', 'r')"), 1);
}

// The position means the canvas alone. A bar 30 high must push the frame outwards and not shrink
// the canvas.
TEST_F(Frame, CanvasLiesAtItsPositionWhateverBarsAndDecorationsTake) {
    const auto cornersAreBlue = [&](int width, int height) { return showsExactly("f", width, height, 0x0000ff); };
    it.run("n = 0; set(f, 'ResizeFcn', 'n = n + 1;', 'Position', [301 101 250 200]);");
    addPatchAsBar(makePatch().get(), {QKV_getFigurePeer(gf_window(objectOf("f"))), 30});
    // Row 230 is the top row of the bar: 200 of canvas and 30 above it.
    EXPECT_TRUE(waitFor([&] { return cornersAreBlue(250, 200) && pixelAt(inFigure(1, 230)) == 0xff0000; }));
    awaitAnswers();
    it.run("outer = get(f, 'OuterPosition');");
    // One call of ResizeFcn for the new size, and none for the bar.
    EXPECT_EQ(it.value("{get(f, 'Position') n}"), "{[301 101 250 200] 1}");
    EXPECT_GT(it.number("outer(4)"), 230);

    // Set while hidden, the outer position must still hold once the frame is shown, and the canvas
    // must then fill exactly what Position reports.
    it.run("set(f, 'Visible', 'off', 'OuterPosition', [201 201 300 300], 'Visible', 'on')");
    awaitAnswers();
    EXPECT_TRUE(becomes("get(f, 'OuterPosition')", "[201 201 300 300]"));
    it.run("inner = get(f, 'Position');");
    EXPECT_TRUE(waitFor([&] { return cornersAreBlue(int(it.number("inner(3)")), int(it.number("inner(4)"))); }));
}

TEST_F(Frame, KeepsItsPlaceWhenResizeChanges) {
    // Twice through both values, since a shift of a few pixels might show only on the way back.
    for (const std::string resize : {"off", "on", "off", "on"}) {
        SCOPED_TRACE(resize);
        it.run("set(f, 'Resize', '" + resize + "')");
        EXPECT_TRUE(waitFor([&] { return showsExactly("f", 400, 300, 0x0000ff); }));
        // The canvas is 300 high, so more than 15 pixels must be left for the title.
        EXPECT_TRUE(becomes("get(f, 'OuterPosition')(4) > 315", "true")) << "it has a title bar";
        EXPECT_EQ(it.value("get(f, 'Position')"), "[101 201 400 300]");
    }
}

// Maximises the frame the way a task bar would, by a message to the root window that the window
// manager receives. A position set afterwards must end that state and hold exactly.
TEST_F(Frame, LeavesTheMaximisedStateForANewPosition) {
    XEvent request{};
    request.xclient = {ClientMessage,
                       0,
                       True,
                       display,
                       clientWindowAt(inFigure(10, 10)),
                       XInternAtom(display, "_NET_WM_STATE", False),
                       32,
                       {}};
    request.xclient.data.l[0] = 1;  // add these two
    request.xclient.data.l[1] = long(XInternAtom(display, "_NET_WM_STATE_MAXIMIZED_VERT", False));
    request.xclient.data.l[2] = long(XInternAtom(display, "_NET_WM_STATE_MAXIMIZED_HORZ", False));
    XSendEvent(display, DefaultRootWindow(display), False, SubstructureRedirectMask | SubstructureNotifyMask, &request);
    settle();
    ASSERT_TRUE(becomes("get(f, 'Position')(3) > 400", "true"));
    it.run("set(f, 'Position', [301 201 350 250])");
    EXPECT_TRUE(waitFor([&] { return showsExactly("f", 350, 250, 0x0000ff); }));
    EXPECT_TRUE(becomes("get(f, 'Position')", "[301 201 350 250]"));
}

TEST_F(Frame, AShortDragSoonAfterItAppearedIsKept) {
    openBeside(true, ", 'MenuBar', 'none'");
    awaitAnswers();
    // Both places are noted before the drag, as they are looked up from where g lies.
    const ScreenPoint title = inFigure(100, 210, "g"), corner = inFigure(200, 1, "g");
    movePointer(title);
    press();
    ASSERT_TRUE(waitFor([&] {  // the window manager follows the second motion
        // Both motions are sent at each attempt, until the green corner has moved along by 15
        // pixels.
        for (const int step : {5, 15}) movePointer({title.x + step, title.y + step});
        return pixelAt({corner.x + 15, corner.y + 15}) == 0x00ff00;
    }));
    release();
    // The screen counts downwards and figures count upwards, so 15 to the right and down turns
    // [601 201] into [616 186].
    EXPECT_TRUE(becomes("get(g, 'Position')", "[616 186 200 200]"));
    // Checked once more after all answers are in, as a late correction of the first placement
    // could pull the frame back.
    awaitAnswers();
    EXPECT_EQ(it.value("get(g, 'Position')"), "[616 186 200 200]");
    EXPECT_TRUE(showsExactly("g", 200, 200, 0x00ff00));
}

TEST_F(Frame, FirstAppearsWithItsTitleOnTheScreen) {
    // A canvas 200 high that begins at top - 199 ends in the topmost row of the screen. The title
    // would lie beyond it, so the frame has to be moved down.
    it.run("top = get(0, 'ScreenSize')(4); g = figure('Position', [601 top - 199 200 200]); drawnow");
    EXPECT_TRUE(becomes("get(g, 'OuterPosition')(2) + get(g, 'OuterPosition')(4) - 1 <= top", "true"));
}

TEST_F(Frame, IsNamedAfterTheProgram) {
    XClassHint name{};
    ASSERT_TRUE(XGetClassHint(display, clientWindowAt(inFigure(10, 10)), &name));
    EXPECT_STREQ(name.res_class, "Zevra");
    // Xlib allocates both names for the caller, who has to free them.
    XFree(name.res_name);
    XFree(name.res_class);
}

TEST_F(Frame, UserResizesAndClosesIt) {
    it.run("n = 0; set(f, 'ResizeFcn', 'n = n + 1;', 'CloseRequestFcn', 'n = -1;');");
    // The window of the whole frame, menu bar included, so the new size is reckoned from its own:
    // 80 and 60 less turn a canvas of 400 by 300 into 320 by 240.
    const Window shell = clientWindowAt(inFigure(10, 10));
    XWindowAttributes withMenuBar;
    ASSERT_TRUE(shell && XGetWindowAttributes(display, shell, &withMenuBar));
    XResizeWindow(display, shell, withMenuBar.width - 80, withMenuBar.height - 60);
    it.run("p = [0 0 0 0]; set(f, 'ResizeFcn', 'p = get(f, ''Position'');');");
    EXPECT_TRUE(becomes("p(3:4)", "[320 240]"));
    EXPECT_TRUE(waitFor([&] { return pixelAt(inFigure(320, 1)) == 0x0000ff; }));
    // The close request only sets n, because the callback takes the place of the default that
    // would delete the figure. The pixel below proves that it is still there.
    pressKey(XK_F4, XK_Alt_L);
    EXPECT_TRUE(becomes("n", "-1"));
    EXPECT_EQ(pixelAt(inFigure(1, 1)), 0x0000ffu);
}

// Runs the program in a shell of its own, and returns all that it printed and its status.
std::string outputOf(const std::string& shellText, const std::string& script) {
    const std::string file = testing::TempDir() + "/script.q";
    // The temporary stream is closed at the end of the statement, so the script is complete before
    // the program starts.
    std::ofstream(file) << script;
    // The shell text stands in front of the program, as variables to set or as a command that runs
    // it. The Java options are removed first, so that only those of the test itself count. Errors
    // and warnings are joined to the output in the order they come, and the status is added as the
    // last line.
    FILE* pipe = popen(
        ("unset JAVA_TOOL_OPTIONS; " + shellText + " " ZEVRA_PROGRAM " '" + file + "' 2>&1; echo status $?").c_str(),
        "r");
    std::string output;
    // An int, because a char could not tell the end of the file from a character.
    for (int c; (c = fgetc(pipe)) != EOF;) output += char(c);
    pclose(pipe);
    return output;
}

// Whatever keeps Java from starting, the reason is named in one single warning, although two
// figures are opened: the first and the last "warning: " must be the same one. Figures go on as
// native windows, while jnew, which cannot do without Java, ends the script with status 1.
TEST(Machine, WithoutOneFiguresAreNativeAfterOneWarning) {
    const char* script =
        "feature('JavaFrames', 1); figure; figure; on = feature('JavaFrames')\njnew('java.lang.Object')";
    const struct {
        const char *environment, *reason;
    } cases[] = {
        {"JAVA_HOME= PATH=/nowhere", "no Java machine was found"},
        {"JAVA_TOOL_OPTIONS=-Xmx1k", "Too small maximum heap"},
        {"JAVA_TOOL_OPTIONS=-XX:+NoSuchOption", "NoSuchOption"},
    };
    for (const auto& c : cases) {
        const std::string output = outputOf(c.environment, script);
        EXPECT_TRUE(output.find("warning: ZEVRA:Java:NotAvailable: ") == output.rfind("warning: ") &&
                    output.find(c.reason) != output.npos &&
                    output.find("default-jre). Figures are native windows.\non = 0\nerror: ZEVRA:Java:NotAvailable") !=
                        output.npos &&
                    output.ends_with("status 1\n"))
            << output;
    }
    EXPECT_EQ(outputOf("DISPLAY=:none", "feature('JavaFrames', 1); figure; figure; on = feature('JavaFrames')"),
              "warning: ZEVRA:window:NoDisplay: The display \":none\" cannot be reached. Figures are drawn in memory.\n"
              "on = 0\nstatus 0\n");
    // Without a display a plot needs no Java. The option would make the machine print the classes
    // it loads, so an output of nothing but the status shows that it was not started.
    EXPECT_EQ(outputOf("DISPLAY= JAVA_TOOL_OPTIONS=-verbose", "plot(1:3); drawnow"), "status 0\n");
}

TEST(Machine, LeavesScreensThatItCannotDrawOnToNativeFigures) {
    const std::string output = outputOf("xvfb-run -a -s '-screen 0 640x480x30'", "figure; on = feature('JavaFrames')");
    EXPECT_TRUE(output.ends_with("30 bits a pixel. Figures are native windows.\non = 0\nstatus 0\n")) << output;
}

TEST(Machine, LeavesFiguresToNativeWindowsWhenItIsRefusedAConnection) {
    // The program itself takes up the one connection allowed when it asks for the screen size, so
    // Java is the one to be refused.
    const DisplayLine line({.mostConnections = 1});
    const std::string output =
        outputOf("DISPLAY=" + line.name(), "get(0, 'ScreenSize'); figure; drawnow; on = feature('JavaFrames')");
    EXPECT_TRUE(output.starts_with("warning: ZEVRA:Java:NotAvailable: Java is refused a connection to the display. "
                                   "Figures are native windows.\n") &&
                output.ends_with("on = 0\nstatus 0\n"))
        << output;
}

TEST(Machine, GoesOnWhenTheLineBreaksWhileAConnectionIsOpened) {
    const struct {
        int connection;  // the first is the program's, the second Java's
        std::vector<ssize_t> bytes;
    } cases[] = {{1, {100, 160, 300, 700, 1100, 1500}}, {2, {110, 150, 200, 400}}};
    for (const auto& c : cases)
        for (const ssize_t bytes : c.bytes) {
            // The line breaks after the given number of bytes, at several points of the exchange
            // that opens the connection. The script must still reach its end; what warnings it
            // gives is left open.
            const DisplayLine line({.breaksDuring = c.connection, .bytes = bytes});
            const std::string output = outputOf("DISPLAY=" + line.name(), "x = 1; figure; drawnow; x");
            EXPECT_TRUE(output.ends_with("x = 1\nstatus 0\n"))
                << "after " << bytes << " bytes of connection " << c.connection << ": " << output;
        }
}

TEST(Machine, HasLargerLettersOnAFineScreen) {
    const ScratchFolder home;
    // Twice the usual 96 dots per inch, so letters of 12 must become 24.
    home.write(".Xdefaults", "Xft.dpi: 192\n");
    EXPECT_EQ(outputOf("HOME='" + home / "" + "' xvfb-run -a",
                       "for name = {'JMenuItem', 'JToolTip'},"
                       "show(get(get(jnew(['javax.swing.' name{1}]), 'Font'), 'Size')), end"),
              "ans = 24\nans = 24\nstatus 0\n");
}

// An empty CloseRequestFcn must not keep exit from ending the program, and the status must be 0.
TEST(Machine, LeavesRecursionAndExitAsTheyWere) {
    EXPECT_EQ(outputOf("", "feature('JavaFrames', 1); figure('CloseRequestFcn', ''); drawnow; x = 1.5\nexit"),
              "x = 1.5\nstatus 0\n");
    // The text evaluates itself without end, and the raised limit leaves it to the stack to stop
    // it. Comparing the two runs shows that a loaded Java machine changes nothing about how this
    // ends.
    const std::string recursion = "set(0, 'RecursionLimit', 1e9); s = 'eval(s)'; eval(s)";
    EXPECT_EQ(outputOf("DISPLAY=", "jnew('java.lang.Object'); " + recursion), outputOf("DISPLAY=", recursion));
}

// The reader, head, leaves after one line, and the next write must then end the program through
// SIGPIPE, which is signal 13 and gives the status 128 + 13 = 141. A program that ignored the
// signal would go on until the time limit. The shell writes down its process number before exec,
// which keeps the number, so the test can name the socket file of that very process.
TEST(Machine, LeavesItToAClosedPipeToEndTheScript) {
    const ScratchFolder folder;
    for (const std::string script : {"while true, show('warning: x'), end",  // with a display, but without Java
                                     "jnew('java.lang.Object'); while true, show('warning: x'), end",
                                     "jnew('java.lang.Object'); while true, warning('x'), end"}) {
        folder.write("endless.q", script);
        // The signal may have been ignored by what started the tests, and an ended process may have left the socket.
        EXPECT_EQ(folder.run("unset JAVA_TOOL_OPTIONS; { env --default-signal=PIPE timeout 60 sh -c 'echo -n $$ "
                             ">process; rm -f /tmp/.java_pid$$; exec \"$0\" endless.q' " ZEVRA_PROGRAM
                             " 2>&1; echo $? >status; } | head -n 1"),
                  "warning: x\n");
        EXPECT_EQ(folder.read("status"), "141\n") << "that of a program that SIGPIPE has ended, for " << script;
        // The file through which tools attach to a Java machine. It would appear if the machine
        // had taken the signal for a request to attach.
        EXPECT_FALSE(std::filesystem::exists("/tmp/.java_pid" + folder.read("process")));
    }
}

// Java may take up the locale of the user, but the numbers of the interpreter must keep their
// point and text must stay UTF-8. The last check is the other side of this: a Java text field does
// follow the German locale and writes 1,5, even though the locale named for times does not exist.
TEST(Machine, KeepsTheDecimalPointAndReadsUtf8UnderAnyLocale) {
    const std::string folder = testing::TempDir();
    // Builds the German locale in the temporary folder, so that it need not be installed. Its
    // decimal sign is a comma and its characters are not UTF-8.
    const std::string german =
        "localedef -i de_DE -f ISO-8859-1 '" + folder + "/de_DE' && LOCPATH='" + folder + "' LC_ALL=de_DE";
    for (const std::string& locale :
         {german, std::string("env -u LC_ALL -u LC_CTYPE -u LANG"), std::string("LC_ALL=no_NE")})
        EXPECT_EQ(outputOf(locale,
                           "feature('JavaFrames', 1); figure; drawnow; x = 0.25 + 1.25\n"
                           "written = jnew('java.io.OutputStreamWriter', jnew('java.io.ByteArrayOutputStream'));\n"
                           "get(written, 'Encoding')"),
                  "x = 1.5\nans = 'UTF8'\nstatus 0\n")
            << locale;
    // One part of the user's locale is missing.
    EXPECT_EQ(outputOf("localedef -i de_DE -f UTF-8 '" + folder + "/de_DE.UTF-8' && LOCPATH='" + folder +
                           "' LC_TIME=no_NE LC_ALL= LANG=de_DE.UTF-8",
                       "feature('JavaFrames', 1); figure; drawnow\n"
                       "field = jnew('javax.swing.JFormattedTextField', jnew('java.text.DecimalFormat', '0.0'));\n"
                       "set(field, 'Value', 1.5); get(field, 'Text')"),
              "ans = '1,5'\nstatus 0\n");
}

TEST(Machine, ExitFromJavaKeepsOutputAndStatus) {
    // Once with a display and once without. The object ends the process with status 7 while the
    // interpreter is in the middle of a line, so x must already be written out and y must not
    // appear.
    for (const char* environment : {"", "DISPLAY="})
        EXPECT_EQ(outputOf(environment,
                           "feature('JavaFrames', 1); figure; drawnow; x = 1\njnew('zevratest.Quitter', 7); y = 2"),
                  "x = 1\nstatus 7\n");
}

// Last, because the display is gone afterwards.
struct LostDisplay : FrameOnScreen {
    // Replaces the inherited teardown, which would otherwise run after the display has gone.
    void TearDown() override {}
};

TEST_F(LostDisplay, IsSurvived) {
    // From here on the existing figure and new ones must still be usable: positions are kept,
    // pictures are drawn, and Java goes on wherever it needs no display.
    virtualDisplay.stop();
    it.run("plot(1:3); drawnow; pause(0.3); set(f, 'Position', [1 1 200 100]); g = figure; drawnow");
    EXPECT_EQ(it.value("get(f, 'Position')"), "[1 1 200 100]");
    EXPECT_GT(it.pixels("f").count(0x0000ff), 0);
    EXPECT_EQ(it.value("class(jnew('java.util.ArrayList'))"), "'java.util.ArrayList'");
    EXPECT_EQ(it.value("get(jnew('zevratest.Packer'), 'Done')"), "'on'") << "threads without a display go on";
    // A Swing component does need the display, and its failure must arrive as an ordinary error
    // that a script can catch.
    EXPECT_EQ(it.errorOf("jnew('javax.swing.JButton')").identifier, "ZEVRA:Java:Exception");
    // No user can close the figure or press a button any more, so both waits must end with an
    // error instead of lasting for good.
    EXPECT_EQ(it.errorOf("waitfor(f)").text, "The connection to the display was lost.");
    EXPECT_EQ(it.errorOf("waitforbuttonpress").text, "The connection to the display was lost.");
    it.run("delete([f g])");
}

}  // namespace
