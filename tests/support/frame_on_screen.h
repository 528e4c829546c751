// Tests of Java frames under a window manager, with the real input of on_screen.h. Make the program with
// frame_screen_test(), and include this header last. Java's events are asynchronous: use becomes() to wait for a
// result.
#pragma once

#include "platform/java/calls.h"
#include "platform/java/frames.h"
#include "platform/java/machine.h"
#include "tests/support/window_manager.h"

// While one exists, keys wait for the action of the key before them however long a busy machine takes for it.
class PatientKeys {
public:
    PatientKeys() = default;
    PatientKeys(const PatientKeys&) = delete;
    ~PatientKeys() { setLimit({usual_}); }

private:
    static inline java::StaticMethod setLimit{"com/tavrin/qv/util/WaitingKeys", "setLimit", "(I)I"};
    const int usual_ = setLimit({60'000}).toInt();  // milliseconds
};

// For tests of frames and of native windows beside them.
class WithFrames : public UnderWindowManager {
protected:
    bool areOthersQuiet() override {
        static java::StaticMethod isQuiet("com/tavrin/qv/peer/WindowManager", "isQuiet", "()Z");
        return !java::isRunning() || isQuiet().toBool();
    }
    // Lets the window manager and Java handle all input so far, while the program is busy with something else. Java may
    // have read a press and not yet asked for the keyboard, which it then would take from the next window.
    void stayBusy() {
        static ManagerQuestions manager(display);
        for (int answers = 0; answers < longestChain; ++answers) {
            awaitManager(manager);
            for (int i = 0; i < 20000 && !areOthersQuiet(); ++i) usleep(1000);
        }
    }
};

// Starts with the frame f, of 400 by 300 pixels, which has the keyboard.
class FrameOnScreen : public WithFrames {
protected:
    void SetUp() override {
        ASSERT_TRUE(virtualDisplay.running()) << "Xvfb is needed for these tests";
        ASSERT_NO_FATAL_FAILURE(startWindowManager(display));
        movePointer({0, 0});
        it.run("feature('JavaFrames', 1); f = figure('Position', [101 201 400 300], 'Color', [0 0 1]); drawnow");
        ASSERT_TRUE(QKV_IsJavaFrame(gf_window(objectOf("f")))) << "Java is needed for these tests";
        ASSERT_TRUE(waitFor([&] { return showsExactly("f", 400, 300, 0x0000ff); }));
        click(inFigure(399, 2));
        ASSERT_TRUE(becomes("get(f, 'CurrentPoint')", "[399 2]"));
    }
    void TearDown() override {
        OnScreen::TearDown();
        // Or the next test would see their pixels. A callback of the last input can still open a figure.
        EXPECT_TRUE(waitFor([&] { return it.run("delete(get(0, 'Children'))"), managedWindows() == 0; }))
            << it.number("count(get(0, 'Children'))") << " figures are open, and the windows "
            << titlesOfManagedWindows();
        EXPECT_EQ(it.takeWarnings(), std::vector<HostError>{});
    }

    // Until the decorations are known, a new frame is a few pixels too large, although its canvas may be in place.
    bool showsExactly(const std::string& figure, int width, int height, uint32_t color) {
        const ScreenPoint first = inFigure(1, 1, figure);
        if (pixelAt(first) != color || pixelAt(inFigure(width, height, figure)) != color) return false;
        Window client = clientWindowAt(first), child;
        XWindowAttributes window;
        int x, y;
        return client && XGetWindowAttributes(display, client, &window) &&
               XTranslateCoordinates(display, window.root, client, first.x, first.y, &x, &y, &child) && x == 0 &&
               y == window.height - 1 && window.width == width && pixelAt(inFigure(width, height + 1, figure)) != color;
    }

    // A point in pixels as Position gives them: from the lower left corner, counted from 1.
    ScreenPoint inFigure(int x, int y, const std::string& figure = "f") {
        zkrect place;
        QKV_GetWindowRect(gf_window(objectOf(figure)), &place);
        return {place.left + x - 1, place.bottom - y};
    }
};

// With a second figure, which is a frame or a native window.
struct FrameBesideAnother : FrameOnScreen {
    // The green figure g beside f, whose clicks count in n.
    void openBeside(bool asFrame, const std::string& settings = "") {
        it.run("feature('JavaFrames', " + std::to_string(asFrame) + "); n = 0;");
        it.run("g = figure('Position', [601 201 200 200], 'Color', [0 1 0], 'WindowButtonDownFcn', 'n = n + 1;'" +
               settings + "); drawnow");
        ASSERT_EQ(QKV_IsJavaFrame(gf_window(objectOf("g"))), asFrame);
        ASSERT_TRUE(waitFor([&] { return showsExactly("g", 200, 200, 0x00ff00); }));
    }
    // While the interpreter is busy with something else.
    void clickUnnoticed(ScreenPoint place, unsigned button = Button1) {
        XTestFakeMotionEvent(display, -1, place.x, place.y, CurrentTime);
        for (const bool down : {true, false}) XTestFakeButtonEvent(display, button, down, CurrentTime);
        XFlush(display);
    }
    void clickAndWait(int x, int y, const std::string& figure) {
        click(inFigure(x, y, figure));
        EXPECT_TRUE(
            becomes("get(" + figure + ", 'CurrentPoint')", "[" + std::to_string(x) + " " + std::to_string(y) + "]"));
    }
};
