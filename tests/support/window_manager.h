// A window manager on the display of a test program: openbox, or the one that TEST_WINDOW_MANAGER names. In CMake,
// under_metacity(NAME) runs the test program NAME a second time, under a manager of another family.
#pragma once

#include <chrono>
#include <filesystem>
#include <fstream>

#include "tests/support/on_screen.h"

#include "platform/window/x11/managed_window.h"

inline std::string windowManagerName() {
    const char* name = std::getenv("TEST_WINDOW_MANAGER");
    return name ? name : "openbox";
}

// Settings without the menu that openbox shows for a click beside all windows: it starts other programs.
inline std::string windowManagerSettings() {
    const std::string folder = testing::TempDir() + "/settings";
    std::filesystem::create_directories(folder + "/openbox");
    std::ofstream(folder + "/openbox/menu.xml") << R"(<openbox_menu><menu id="root-menu" label=""/></openbox_menu>)";
    return folder;
}

// Started once, and ended with the program.
inline void startWindowManager(Display* display) {
    static const std::string name = windowManagerName();
    static const pid_t manager = [] {
        const std::string settings = windowManagerSettings();
        const pid_t child = fork();
        if (child != 0) return child;
        prctl(PR_SET_PDEATHSIG, SIGKILL);
        setenv("GSETTINGS_BACKEND", "memory", 1);  // the user's settings could change what it does
        setenv("XDG_CONFIG_HOME", settings.c_str(), 1);
        setenv("NO_AT_BRIDGE", "1", 1);
        if (std::freopen("/dev/null", "w", stdout) && std::freopen("/dev/null", "w", stderr))
            execlp(name.c_str(), name.c_str(), "--sm-disable", nullptr);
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
    FAIL() << name << " is needed for these tests";
}

// Waits until the window manager has handled all input, without handling events. It is shown the second press of a
// double click only after it has handled the first one.
inline void awaitManager(ManagerQuestions& manager) {
    for (int presses = 0; presses < 2; ++presses) {
        const int question = manager.ask();
        for (int i = 0; i < 20000 && !manager.isAnswered(question); ++i) usleep(1000);
    }
}

// Tests with the real input of on_screen.h that need a window manager. It answers in its own time, so use becomes() to
// wait for a result, and awaitAnswers() before you expect that nothing has changed.
class UnderWindowManager : public OnScreen {
protected:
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

    std::vector<Window> managedWindowList() {
        Atom type;
        int format;
        unsigned long count = 0, rest;
        unsigned char* windows = nullptr;
        XGetWindowProperty(display, DefaultRootWindow(display), XInternAtom(display, "_NET_CLIENT_LIST", False), 0,
                           1000, False, AnyPropertyType, &type, &format, &count, &rest, &windows);
        const auto* first = reinterpret_cast<const Window*>(windows);
        const std::vector<Window> list(first, first + count);
        XFree(windows);
        return list;
    }
    unsigned long managedWindows() { return managedWindowList().size(); }
    std::string titlesOfManagedWindows() {
        std::string titles;
        for (const Window window : managedWindowList()) {
            char* title = nullptr;
            XFetchName(display, window, &title);
            titles += "'" + std::string(title ? title : "") + "' ";
            XFree(title);
        }
        return titles;
    }

    // Handles events until the condition holds, for at most 20 seconds.
    template <class Condition>
    bool waitFor(Condition holds, const char* step = "pause(0.02)") {
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(20);
        while (!holds()) {
            if (std::chrono::steady_clock::now() > end) return false;
            it.run(step);
        }
        return true;
    }
    static constexpr int longestChain = 4;  // of requests that nobody else can tell of
    // Waits until the window manager has carried out all requests, and whatever the program has asked in return, and so
    // on. Timers are not awaited.
    void awaitAnswers() {
        static ManagerQuestions manager(display);
        int answers = 0, question = manager.ask();
        EXPECT_TRUE(waitFor(
            [&] {
                settle();
                if (!areOthersQuiet()) {
                    answers = 0;
                } else if (manager.isAnswered(question)) {
                    ++answers;
                    question = manager.ask();
                }
                return answers == longestChain;
            },
            "pause(0.005)"))
            << "the windows do not come to rest";
    }
    virtual bool areOthersQuiet() { return true; }  // for fixtures with other clients of the display
    testing::AssertionResult becomes(const std::string& expression, const std::string& value) {
        if (waitFor([&] { return it.value(expression) == value; })) return testing::AssertionSuccess();
        return testing::AssertionFailure() << expression << " is " << it.value(expression) << ", not " << value;
    }
    // Keys go astray until the object has the keyboard, which it gets some time after a click.
    void awaitKeyboardIn(const std::string& object) {
        it.run("before = get(" + object + ", 'KeyPressFcn'); setappdata(0, 'heard', ''); set(" + object +
               ", 'KeyPressFcn', @(source, key) setappdata(0, 'heard', key.Key))");
        ASSERT_TRUE(waitFor([&] { return pressKey(XK_Control_L), it.value("getappdata(0, 'heard')") == "'control'"; }));
        pressKey(XK_Shift_L);
        ASSERT_TRUE(becomes("getappdata(0, 'heard')", "'shift'")) << "or more of the first keys could follow";
        it.run("set(" + object + ", 'KeyPressFcn', before)");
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
};
