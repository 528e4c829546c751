// Tests of Java frames under a window manager, with the real input of on_screen.h. Make the program with
// frame_screen_test(), and include this header last. Java's events are asynchronous: use becomes() to wait for a
// result.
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
    // The manager owns the screen long before it handles requests, and may miss those sent in between, so probe it.
    const Window probe = XCreateSimpleWindow(display, DefaultRootWindow(display), 0, 0, 1, 1, 0, 0, 0);
    XEvent request{};
    request.xclient = {
        ClientMessage, 0, True, display, probe, XInternAtom(display, "_NET_REQUEST_FRAME_EXTENTS", False), 32, {}};
    for (int i = 0; i < 2000 && waitpid(manager, nullptr, WNOHANG) == 0; ++i) {
        XSendEvent(display, DefaultRootWindow(display), False, SubstructureRedirectMask, &request);
        int answers = 0;
        XFree(XListProperties(display, probe, &answers));
        if (answers > 0) return void(XDestroyWindow(display, probe));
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
        ASSERT_TRUE(waitFor([&] { return showsExactly("f", 400, 300, 0x0000ff); }));
        click(inFigure(399, 2));
        ASSERT_TRUE(becomes("get(f, 'CurrentPoint')", "[399 2]"));
    }
    void TearDown() override {
        OnScreen::TearDown();
        EXPECT_TRUE(waitFor([&] { return managedWindows() == 0; }));  // or the next test would see their pixels
        EXPECT_EQ(it.takeWarnings(), std::vector<HostError>{});
    }

    // The window manager freezes the pointer at each press until it has handled it. Keys sent meanwhile would overtake
    // the press, and the server takes the position of a faked press from the events that it is replaying.
    void awaitPointer(const SentPointer& sent) override {
        constexpr unsigned allButtons = Button1Mask | Button2Mask | Button3Mask | Button4Mask | Button5Mask;
        for (int i = 0; i < 5000; ++i) {
            Window root, child;
            int x, y, unused;
            unsigned state = 0;
            XQueryPointer(display, DefaultRootWindow(display), &root, &child, &x, &y, &unused, &unused, &state);
            if (x == sent.place.x && y == sent.place.y && (state & allButtons) == sent.buttons) return;
            it.run("pause(0.001)");
        }
    }

    unsigned long managedWindows() {
        Atom type;
        int format;
        unsigned long count = 0, rest;
        unsigned char* windows = nullptr;
        XGetWindowProperty(display, DefaultRootWindow(display), XInternAtom(display, "_NET_CLIENT_LIST", False), 0,
                           1000, False, AnyPropertyType, &type, &format, &count, &rest, &windows);
        XFree(windows);
        return count;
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

    // The managed client window at the point, or 0.
    Window clientWindowAt(ScreenPoint point) {
        Window window = DefaultRootWindow(display), child = 0;
        for (int x, y, count = 0; count == 0; window = child) {
            if (!XTranslateCoordinates(display, DefaultRootWindow(display), window, point.x, point.y, &x, &y, &child) ||
                !child)
                return 0;
            Atom* protocols = nullptr;
            if (XGetWMProtocols(display, child, &protocols, &count)) XFree(protocols);
        }
        return window;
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
