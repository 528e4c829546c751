// drawnow, hittest, rbbox, dragrect and waitforbuttonpress, with posted input.
#include "tests/figure/input_test.h"

using InteractiveCommands = InputTest;

TEST_F(InteractiveCommands, DrawnowTakesItsOptions) {
    noteCallbacks("f", {"KeyPressFcn"});
    const struct {
        const char *arguments, *notes;
    } cases[] = {{"", "KeyPressFcn"}, {"('update')", ""}, {"('expose')", ""}, {"('discard')", "KeyPressFcn"}};
    for (const auto& c : cases) {
        it.run("post(f, 'key', 'a'); drawnow" + std::string(c.arguments));
        EXPECT_EQ(takeNotes(), c.notes) << c.arguments;
        after("");
    }
    EXPECT_EQ(it.errorOf("drawnow('expose', 'discard')"),
              (HostError{"ZEVRA:Figure:drawnow", "The 'expose' and 'discard' options cannot be used together."}));
    const HostError unknown = it.errorOf("drawnow('nonsense')");
    EXPECT_NE(unknown, HostError{});
    for (const char* arguments : {"('discard', 'expose')", "('Update')", "(1)"})
        EXPECT_EQ(it.errorOf("drawnow" + std::string(arguments)), unknown);
    EXPECT_EQ(it.errorOf("x = drawnow").text, "Too many output arguments.");
}

TEST_F(InteractiveCommands, DrawnowMayDropWhatIsPending) {
    it.run("set(f, 'Color', [1 0 0]); drawnow('discard')");
    EXPECT_EQ(it.pixels("f").at(10, 10), 0u);
    it.run("set(f, 'Color', [0 1 0]); drawnow('expose')");
    EXPECT_EQ(it.pixels("f").at(10, 10), 0x00ff00u);
}

TEST_F(InteractiveCommands, DrawnowEndsWhenCallbacksCallItForEver) {
    it.run("set(f, 'KeyPressFcn', 'note(''+''); post(f, ''key'', ''a''); drawnow')");
    EXPECT_EQ(after("post(f, 'key', 'a')"), "+, +, +, +, +, +, +");
    it.run("set(f, 'KeyPressFcn', '')");
}

TEST_F(InteractiveCommands, HittestFindsWhatLiesThere) {
    it.run(
        "a = axes('Units', 'pixels', 'Position', [50 20 100 60]); b = axes('Units', 'pixels', 'Position', [100 20 90 "
        "60]); set(f, 'CurrentPoint', [120 40])");
    EXPECT_EQ(dqCount(it.array("hittest(f, 'axes')")), 2) << "not drawn yet";
    it.run("drawnow");
    EXPECT_EQ(it.value("hittest(f, [60 40]) == a"), "true");
    EXPECT_EQ(it.value("hittest(f, [120 40]) == b"), "true") << "the topmost one";
    EXPECT_EQ(it.value("hittest(f, [5 5])"), "1");
    it.run("post(f, 'click', [120 40]); drawnow");
    EXPECT_EQ(it.value("hittest == b"), "true");
    EXPECT_EQ(dqCount(it.array("hittest(f, 'axes')")), 2);
    it.run("set(b, 'HitTest', 'off')");
    EXPECT_EQ(it.value("hittest == a"), "true");
    EXPECT_EQ(it.errorOf("hittest(a)"), (HostError{"ZEVRA:Figure:Hittest", "figure handle required"}));
    it.run("set(f, 'DeleteFcn', 'try, hittest; catch, note(''no figure''); end'); delete(f)");
    EXPECT_EQ(takeNotes(), "no figure") << "the current figure is on its way out";
}

// Also before its first drawing, and after a move that has not been drawn yet
TEST_F(InteractiveCommands, HittestFindsObjectsWhereTheyAre) {
    const struct {
        const char *make, *move;  // from the left half of the axes to the right one
    } cases[] = {
        {"uipanel('Position', [0 0 0.5 1])", "set(h, 'Position', [0.5 0 0.5 1])"},
        {"line([0 1], [0 1])", "set(h, 'XData', [1 2])"},
        {"patch([0 1 1 0], [0 0 1 1], 'r')", "set(h, 'XData', [1 2 2 1])"},
        {"surface([0 1], [0 1], zeros(2))", "set(h, 'XData', [1 2])"},
        {"rectangle('Position', [0 0 1 1], 'FaceColor', 'r')", "set(h, 'Position', [1 0 1 1])"},
        {"image('XData', [0.25 0.75], 'YData', [0.25 0.75], 'CData', [1 2; 3 4])", "set(h, 'XData', [1.25 1.75])"},
        {"text(0.4, 0.5, 'text')", "set(h, 'Position', [1.4 0.5])"},
        {"line([0 1], [0 1])", "set(a, 'XLim', [-1 1])"},
        {"surface([0 1], [0 1], zeros(2))", "set(a, 'XLim', [-1 1])"},
        {"line([0 1], [0 1], 'Parent', qvgroup('HitTestArea', 'on'))", "set(h, 'XData', [1 2])"},
    };
    for (const auto& c : cases)
        for (const char* draw : {"", "drawnow;"}) {
            it.run(
                "delete(get(f, 'Children')); a = axes('Position', [0 0 1 1], 'XLim', [0 2], "
                "'YLim', [0 1]);" +
                std::string(draw) + "h = " + c.make + ";" + draw);
            EXPECT_EQ(it.value("[hittest(f, [51 51]) != a hittest(f, [151 51]) != a]"), "[true false]")
                << c.make << draw;
            it.run(std::string(c.move) + ";" + draw);
            EXPECT_EQ(it.value("[hittest(f, [51 51]) != a hittest(f, [151 51]) != a]"), "[false true]")
                << c.move << draw;
        }
    it.run("delete(get(a, 'Children')); surface([0 2], [0 1], zeros(2), zeros(3), 'FaceColor', 'interp'); drawnow");
    EXPECT_EQ(it.value("hittest(f, [51 51]) == a"), "true") << "what cannot be drawn cannot be hit";
    it.takeWarnings();
}

TEST_F(InteractiveCommands, HittestFindsWhatThePictureShows) {
    it.run(
        "a = axes('Position', [0 0 1 1], 'Visible', 'off', 'XLim', [0 9], 'YLim', [0 9], 'ZLim', [0 9]);"
        "g = qvgroup('Parent', a); x = [3; 5; 5; 3; 3; 5; 5; 3]; y = [3; 3; 5; 5; 3; 3; 5; 5]; "
        "z = [0; 0; 0; 0; 1; 1; 1; 1];"
        "sides = [1 2 3 4; 5 6 7 8; 1 2 6 5; 2 3 7 6; 3 4 8 7; 4 1 5 8];"
        "patch('Parent', g, 'Vertices', [x + 3, y + 2, 4 * z], 'Faces', sides, 'FaceColor', 'b', 'Tag', 'blue box');"
        "patch('Parent', g, 'Vertices', [x, y, 4 * z], 'Faces', sides, 'FaceColor', 'g', 'Tag', 'green box');"
        "patch([1 8 8 1], [1 1 2.5 2.5], [1 1 1 1] * 0.3, 'y', 'Tag', 'plate');"
        "surface([0 9], [0 9], zeros(2), 'FaceColor', 'r', 'Tag', 'floor');"
        "set(findobj(a, 'Type', 'patch'), 'EdgeColor', 'none');");
    const struct {
        uint32_t color;
        const char* tag;
    } objects[] = {{0x0000ff, "'blue box'"}, {0x00ff00, "'green box'"}, {0xff0000, "'floor'"}, {0xffff00, "'plate'"}};
    const char* const views[] = {
        "'View', [30 30]", "'View', [-100 20]",
        "'Projection', 'perspective', 'CameraPosition', [1 0.5 5], 'CameraTarget', [5 5 1], 'CameraViewAngle', 70"};
    for (const std::string view : views)
        for (const std::string renderer : {"painters", "zbuffer"}) {
            it.run("set(a, " + view + "); set(f, 'Renderer', '" + renderer + "'); drawnow");
            const HostPicture picture = it.pixels("f");
            for (const auto& object : objects) {
                int seen = 0;
                for (int y = 2; y < picture.height - 2; y += 5)
                    for (int x = 2; x < picture.width - 2; x += 5) {
                        if (picture.part(x - 2, y - 2, 5, 5).count(object.color) < 25) continue;
                        const std::string at = std::to_string(x + 1) + " " + std::to_string(picture.height - y);
                        EXPECT_EQ(it.value("get(hittest(f, [" + at + "]), 'Tag')"), object.tag)
                            << at << ", " << renderer << ", " << view;
                        ++seen;
                    }
                EXPECT_GT(seen, 0) << object.tag << renderer << view;
            }
        }
}

TEST_F(InteractiveCommands, HittestAgreesWithTheCurrentPoint) {
    it.run("a = axes('Units', 'pixels', 'Position', [50 20 100 60], 'Visible', 'off'); line(0.5, 0.5, 'Marker', 's');");
    for (int y = 45; y <= 56; ++y) {
        it.run("set(f, 'CurrentPoint', [101 " + std::to_string(y) + "])");
        EXPECT_EQ(it.value("hittest(f, get(f, 'CurrentPoint')) == hittest(f)"), "true") << y;
    }
}

TEST_F(InteractiveCommands, RbboxFollowsThePointer) {
    it.run("post(f, 'press', [20 30]); drawnow; post(f, 'motion', [50 50]); post(f, 'release', [60 70]);");
    EXPECT_EQ(it.value("{rbbox get(f, 'CurrentPoint')}"), "{[20 30 40 40] [60 70]}");
    noteCallbacks("f", {"WindowButtonUpFcn"});
    EXPECT_EQ(after(""), "WindowButtonUpFcn");
    it.run("post(f, 'press', [20 30]); drawnow; post(f, 'release', [33 70]);");
    EXPECT_EQ(it.value("rbbox([20 30 5 5], [20 30], 10)"), "[20 30 15 45]") << "in steps of ten";
    EXPECT_EQ(it.value("rbbox([1 1 50 50])"), "[1 1 50 50]") << "a rectangle that begins with a figure's number";
    EXPECT_EQ(it.errorOf("rbbox([1 2 3])"),
              (HostError{"ZEVRA:Figure:Rbbox", "First arg to rbbox must be a valid rectangle"}));
    EXPECT_EQ(it.errorOf("rbbox([1 2 3 4], [])"),
              (HostError{"ZEVRA:Figure:Rbbox", "Second arg to rbbox must be a valid point"}));
}

TEST_F(InteractiveCommands, DragrectMovesEveryRectangle) {
    it.run("post(f, 'press', [20 30]); drawnow; post(f, 'release', [30 25]);");
    EXPECT_EQ(it.value("dragrect([1 2 10 10; 50 50 20 20])"), "[11 -3 10 10; 60 45 20 20]");
    it.run("post(f, 'press', [20 30]); drawnow; post(f, 'release', [21 30]);");
    EXPECT_EQ(it.value("dragrect([1 2 10])"), "[2 2 10]");
    EXPECT_EQ(it.takeWarnings(),
              (std::vector<HostError>{{"ZEVRA:Figure:DragRect", "Drag rectangle should have 4 columns, not 3"}}));

    it.run(
        "g = figure('Position', [400 50 200 100]); figure(f); post(f, 'press', [20 30]); drawnow; post(g, 'release', "
        "[25 40]);"
        "[r, over] = dragrect([1 2 10 10]);");
    EXPECT_EQ(it.value("{r over get(g, 'CurrentPoint')}"), "{[6 12 10 10] 2 [25 40]}");
}

// What was posted before the wait is handled before it, so the input comes from a callback.
struct WaitForButtonPress : InputTest {
    void whileWaiting(const std::string& post) {
        it.run("set(f, 'WindowButtonMotionFcn', @(h, e) " + post + "); post(f, 'motion', [1 1])");
    }
};

TEST_F(WaitForButtonPress, TellsKeysFromButtons) {
    noteCallbacks("f", {"KeyPressFcn", "WindowButtonDownFcn"});
    whileWaiting("post(f, 'key', 'q')");
    EXPECT_EQ(it.value("waitforbuttonpress"), "1");
    EXPECT_EQ(it.value("get(f, 'CurrentCharacter')"), "'q'");
    EXPECT_EQ(takeNotes(), "") << "the key is used up";
    whileWaiting("post(f, 'click', [20 30], 'alt')");
    EXPECT_EQ(it.value("{waitforbuttonpress get(f, 'CurrentPoint') get(f, 'SelectionType')}"), "{0 [20 30] 'alt'}");
    EXPECT_EQ(after(""), "WindowButtonDownFcn") << "the window sees the button, too";

    noteCallbacks("f", {"WindowButtonUpFcn"});
    whileWaiting("post(f, 'click', [20 30])");
    EXPECT_EQ(after("waitforbuttonpress; rbbox;"), "WindowButtonDownFcn, WindowButtonUpFcn");
    EXPECT_EQ(after("post(f, 'key', 'q')"), "KeyPressFcn");
}

TEST_F(WaitForButtonPress, EndsWithTheLastFigure) {
    whileWaiting("post(f, 'close')");
    EXPECT_EQ(it.errorOf("waitforbuttonpress").text, "waitforbuttonpress exit because all figures have been deleted");
    EXPECT_EQ(it.value("get(0, 'Children')"), "[]");
}

TEST_F(WaitForButtonPress, EndsWhereNobodyCanPressAnything) {
    for (const char* wait : {"waitforbuttonpress", "waitfor(f)", "waitfor(f, 'Tag', 'resized')"})
        EXPECT_EQ(it.errorOf(wait),
                  (HostError{"ZEVRA:window:NothingToWaitFor", "Without a display there is nothing to wait for."}))
            << wait;
    it.run(
        "set(f, 'ResizeFcn', 'set(f, ''Tag'', ''resized'')', 'Position', [1 1 90 90]); waitfor(f, 'Tag', 'resized')");
    EXPECT_EQ(it.value("get(f, 'Tag')"), "'resized'") << "not everything needs a display";
}

TEST_F(WaitForButtonPress, CanBeInterrupted) {
    it.run("set(f, 'Pointer', 'fullcrosshair'); drawnow");
    const int interrupt = ws_CreateUserEvent([](intptr_t) { utSetInterruptPending(1); });
    ws_PostUserEvent(interrupt, 0);
    EXPECT_EQ(it.errorOf("waitforbuttonpress"), (HostError{"ZEVRA:waitforbuttonpress:Interrupted", "Interrupted"}));
    EXPECT_EQ(it.value("get(f, 'Pointer')"), "'arrow'");
    noteCallbacks("f", {"KeyPressFcn"});
    EXPECT_EQ(after("post(f, 'key', 'q')"), "KeyPressFcn") << "the figure still waits";
}
