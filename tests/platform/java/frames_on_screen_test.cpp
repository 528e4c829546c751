#include <fstream>

#include "tests/platform/java/red_patch.h"

#include "tests/support/frame_on_screen.h"

namespace {

struct Frame : FrameOnScreen {};

TEST_F(Frame, TakesPointerAndKeys) {
    it.run(
        "seen = {}; set(f, 'WindowButtonDownFcn', 'seen = [seen {get(f, ''SelectionType'')}];',"
        "'KeyPressFcn', 'seen = [seen {get(f, ''CurrentKey'')}];', 'WindowButtonMotionFcn', 'moved = 1;',"
        "'WindowScrollWheelFcn', 'seen = [seen {''wheel''}];');");
    movePointer(inFigure(20, 30));
    EXPECT_TRUE(becomes("get(f, 'CurrentPoint')", "[20 30]"));
    EXPECT_EQ(it.value("get(0, 'PointerWindow')"), it.value("f"));
    for (const unsigned button : {Button2, Button3, Button5}) click(inFigure(20, 30), button);
    doubleClick(inFigure(200, 100));
    // The window manager holds presses back for a moment, and keys would overtake them.
    EXPECT_TRUE(becomes("seen", "{'extend' 'alt' 'wheel' 'normal' 'open'}"));
    it.run("seen = {};");
    for (const KeySym key : {XK_Tab, XK_Left, XK_F5, XK_minus}) pressKey(key);
    pressKey(XK_a, XK_Shift_L);
    EXPECT_TRUE(becomes("seen", "{'tab' 'leftarrow' 'f5' 'hyphen' 'shift' 'a'}"));
    EXPECT_EQ(it.value("get(f, 'CurrentCharacter')"), "'A'");
    pressKey(XK_Return);
    EXPECT_TRUE(becomes("double(get(f, 'CurrentCharacter'))", "13"));
}

TEST_F(Frame, CanvasLiesAtItsPositionWhateverBarsAndDecorationsTake) {
    const auto cornersAreBlue = [&](int width, int height) {
        return pixelAt(inFigure(1, 1)) == 0x0000ff && pixelAt(inFigure(width, height)) == 0x0000ff &&
               pixelAt(inFigure(0, 1)) != 0x0000ff && pixelAt(inFigure(width, height + 1)) != 0x0000ff;
    };
    it.run("n = 0; set(f, 'ResizeFcn', 'n = n + 1;', 'Position', [301 101 250 200]);");
    addPatchAsBar(makePatch().get(), {QKV_getFigurePeer(gf_window(objectOf("f"))), 30});
    EXPECT_TRUE(waitFor([&] { return cornersAreBlue(250, 200) && pixelAt(inFigure(1, 230)) == 0xff0000; }));
    it.run("pause(0.8); outer = get(f, 'OuterPosition');");
    EXPECT_EQ(it.value("{get(f, 'Position') n}"), "{[301 101 250 200] 1}");
    EXPECT_GT(it.number("outer(4)"), 230);

    it.run("set(f, 'Visible', 'off', 'OuterPosition', [201 201 300 300], 'Visible', 'on'); pause(0.8)");
    EXPECT_TRUE(becomes("get(f, 'OuterPosition')", "[201 201 300 300]"));
    it.run("inner = get(f, 'Position');");
    EXPECT_TRUE(waitFor([&] { return cornersAreBlue(int(it.number("inner(3)")), int(it.number("inner(4)"))); }));
}

TEST_F(Frame, UserResizesAndClosesIt) {
    it.run("n = 0; set(f, 'ResizeFcn', 'n = n + 1;', 'CloseRequestFcn', 'n = -1;');");
    Window shell = DefaultRootWindow(display), child = 0;
    const ScreenPoint inside = inFigure(10, 10);
    for (int x, y, count = 0; count == 0;) {  // down to the window that the manager knows
        XTranslateCoordinates(display, DefaultRootWindow(display), shell, inside.x, inside.y, &x, &y, &child);
        ASSERT_TRUE(shell = child);
        Atom* protocols = nullptr;
        if (XGetWMProtocols(display, shell, &protocols, &count)) XFree(protocols);
    }
    XResizeWindow(display, shell, 320, 240);
    it.run("p = [0 0 0 0]; set(f, 'ResizeFcn', 'p = get(f, ''Position'');');");
    EXPECT_TRUE(becomes("p(3:4)", "[320 240]"));
    EXPECT_TRUE(waitFor([&] { return pixelAt(inFigure(320, 1)) == 0x0000ff; }));
    pressKey(XK_F4, XK_Alt_L);
    EXPECT_TRUE(becomes("n", "-1"));
    EXPECT_EQ(pixelAt(inFigure(1, 1)), 0x0000ffu);
}

TEST_F(Frame, ModalFrameHoldsTheOthersOff) {
    it.run("n = 0; set(f, 'WindowButtonDownFcn', 'n = n + 1;');");
    it.run("g = figure('Position', [601 201 200 200], 'WindowStyle', 'modal', 'Color', [0 1 0]); drawnow");
    ASSERT_TRUE(waitFor([&] { return pixelAt(inFigure(1, 1, "g")) == 0x00ff00; }));
    it.run("pause(0.3)");  // a click that follows another window's within a millisecond can get lost
    click(inFigure(10, 10));
    it.run("pause(0.3)");
    click(inFigure(20, 20, "g"));
    EXPECT_TRUE(becomes("get(g, 'CurrentPoint')", "[20 20]"));
    it.run("delete(g); pause(0.3)");
    click(inFigure(30, 30));
    EXPECT_TRUE(becomes("{get(f, 'CurrentPoint') n}", "{[30 30] 1}"));
}

TEST_F(Frame, NativeFigureWorksBesideIt) {
    it.run("feature('JavaFrames', 0); g = figure('Position', [601 201 200 200], 'Color', [0 1 0]); drawnow");
    ASSERT_TRUE(windowOf("g"));
    ASSERT_TRUE(waitFor([&] { return pixelAt(inFigure(100, 100, "g")) == 0x00ff00; }));
    click(inFigure(100, 100, "g"));
    EXPECT_TRUE(becomes("get(g, 'CurrentPoint')", "[100 100]"));
    click(inFigure(30, 30));
    EXPECT_TRUE(becomes("{get(f, 'CurrentPoint') gcf == f}", "{[30 30] true}"));
}

// Runs the program in a shell of its own, and returns all that it printed and its status.
std::string outputOf(const std::string& shellText, const std::string& script) {
    const std::string file = testing::TempDir() + "/script.q";
    std::ofstream(file) << script;
    FILE* pipe = popen(
        ("unset JAVA_TOOL_OPTIONS; " + shellText + " \"$ZEVRA_PROGRAM\" " + file + " 2>&1; echo status $?").c_str(),
        "r");
    std::string output;
    for (int c; (c = fgetc(pipe)) != EOF;) output += char(c);
    pclose(pipe);
    return output;
}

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
    EXPECT_EQ(outputOf("DISPLAY=:none", "feature('JavaFrames', 1); figure; on = feature('JavaFrames')"),
              "on = 0\nstatus 0\n");
    EXPECT_EQ(outputOf("DISPLAY= JAVA_TOOL_OPTIONS=-verbose", "plot(1:3); drawnow"), "status 0\n");
}

TEST(Machine, LeavesRecursionAndExitAsTheyWere) {
    EXPECT_EQ(outputOf("", "feature('JavaFrames', 1); figure('CloseRequestFcn', ''); drawnow; x = 1.5\nexit"),
              "x = 1.5\nstatus 0\n");
    const std::string recursion = "set(0, 'RecursionLimit', 1e9); s = 'eval(s)'; eval(s)";
    EXPECT_EQ(outputOf("DISPLAY=", "jnew('java.lang.Object'); " + recursion), outputOf("DISPLAY=", recursion));
}

// Last, because the display is gone afterwards.
struct LostDisplay : FrameOnScreen {
    void TearDown() override {}
};

TEST_F(LostDisplay, IsSurvived) {
    virtualDisplay.stop();
    it.run("plot(1:3); drawnow; pause(0.3); set(f, 'Position', [1 1 200 100]); g = figure; drawnow");
    EXPECT_EQ(it.value("get(f, 'Position')"), "[1 1 200 100]");
    EXPECT_GT(it.pixels("f").count(0x0000ff), 0);
    EXPECT_EQ(it.value("class(jnew('java.util.ArrayList'))"), "'java.util.ArrayList'");
    EXPECT_EQ(it.errorOf("jnew('javax.swing.JButton')").identifier, "ZEVRA:Java:Exception");
    it.run("delete([f g])");
}

}  // namespace
