// Tests of Java frames under a window manager, with the real input of on_screen.h. Make the program with
// frame_screen_test(), and include this header last. Java's events take their time: use becomes() to wait for a result.
#pragma once

#include <chrono>

#include "platform/java/frames.h"
#include "tests/support/on_screen.h"

// Started once, and ended with the program.
inline void startWindowManager(Display* display) {
    static const pid_t manager = [] {
        const pid_t child = fork();
        if (child != 0) return child;
        prctl(PR_SET_PDEATHSIG, SIGKILL);
        if (std::freopen("/dev/null", "w", stdout) && std::freopen("/dev/null", "w", stderr))
            execlp("openbox", "openbox", "--sm-disable", nullptr);
        _exit(127);
    }();
    for (int i = 0; i < 2000 && waitpid(manager, nullptr, WNOHANG) == 0; ++i) {
        if (XInternAtom(display, "_NET_SUPPORTED", True) &&
            XGetSelectionOwner(display, XInternAtom(display, "WM_S0", False)))
            return;
        usleep(10000);
    }
    FAIL() << "openbox is needed for these tests";
}

// Starts with the frame f, of 400 by 300 pixels, which has the keyboard.
class FrameOnScreen : public OnScreen {
protected:
    void SetUp() override {
        ASSERT_TRUE(virtualDisplay.running()) << "Xvfb is needed for these tests";
        ASSERT_NO_FATAL_FAILURE(startWindowManager(display));
        movePointer({0, 0});
        it.run("feature('JavaFrames', 1); f = figure('Position', [101 201 400 300], 'Color', [0 0 1]); drawnow");
        ASSERT_TRUE(QKV_IsJavaFrame(gf_window(objectOf("f")))) << "Java is needed for these tests";
        ASSERT_TRUE(
            waitFor([&] { return pixelAt(inFigure(1, 1)) == 0x0000ff && pixelAt(inFigure(400, 300)) == 0x0000ff; }));
        click(inFigure(399, 2));
        ASSERT_TRUE(becomes("get(f, 'CurrentPoint')", "[399 2]"));
    }
    void TearDown() override {
        OnScreen::TearDown();
        EXPECT_EQ(it.takeWarnings(), std::vector<HostError>{});
    }

    // Handles events until the condition holds, for at most 20 seconds.
    template <class Condition>
    bool waitFor(Condition holds) {
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(20);
        while (!holds()) {
            if (std::chrono::steady_clock::now() > end) return false;
            it.run("pause(0.02)");
        }
        return true;
    }
    testing::AssertionResult becomes(const std::string& expression, const std::string& value) {
        if (waitFor([&] { return it.value(expression) == value; })) return testing::AssertionSuccess();
        return testing::AssertionFailure() << expression << " is " << it.value(expression) << ", not " << value;
    }

    // A point in pixels as Position gives them: from the lower left corner, counted from 1.
    ScreenPoint inFigure(int x, int y, const std::string& figure = "f") {
        zkrect place;
        QKV_GetWindowRect(gf_window(objectOf(figure)), &place);
        return {place.left + x - 1, place.bottom - y};
    }
};
