// Native figures under a window manager, which has its own will about places, sizes and the keyboard.
#include "tests/support/window_manager.h"

#include <X11/Xutil.h>

namespace {

// The window manager is a separate client that answers in its own time, so most checks here poll
// until a state is reached. SetUp starts it before the blue figure f is opened, and waits until f
// is really on the screen. The helpers play the user or the window manager by sending X events,
// and shows() compares the reported position with the actual pixels.
struct FigureOnDesktop : UnderWindowManager {
    void SetUp() override {
        ASSERT_TRUE(virtualDisplay.running()) << "Xvfb is needed for these tests";
        ASSERT_NO_FATAL_FAILURE(startWindowManager(display));
        movePointer({0, 0});
        // The callbacks leave traces in variables: key holds the letter of the figure that heard
        // the key, then the character, and closed counts the requests. As the close callback just
        // counts, f stays open when asked to close.
        it.run(
            "feature('JavaFrames', 0); key = ''; closed = 0; f = figure('Position', [101 201 400 300], 'Color', 'b', "
            "'MenuBar', 'none', 'KeyPressFcn', 'key = [''f'' get(f, ''CurrentCharacter'')];', 'CloseRequestFcn', "
            "'closed = closed + 1;');");
        ASSERT_TRUE(shows("f", "[101 201 400 300]", blue));
    }
    void TearDown() override {
        OnScreen::TearDown();
        EXPECT_TRUE(waitFor([&] { return managedWindows() == 0; }));  // or the next test would see their pixels
    }

    // The figure reports the place, and the screen has its colour there, and only there.
    testing::AssertionResult shows(const std::string& figure, const std::string& position, uint32_t color) {
        const auto isThere = [&] {
            if (it.value("get(" + figure + ", 'Position')") != position) return false;
            int x = 0, y = 0, width = 0, height = 0;
            std::sscanf(position.c_str(), "[%d %d %d %d]", &x, &y, &width, &height);
            // Positions count from 1 at the lower left, X from 0 at the upper left. On a screen of
            // height H, [101 201 400 300] has left 100, right 499, bottom H - 201 and top H - 500.
            const int left = x - 1, bottom = DisplayHeight(display, 0) - y, right = left + width - 1,
                      top = bottom - height + 1;
            // Two opposite corners must have the colour and one pixel beyond each side must not,
            // so a shift or a wrong size by a single pixel fails. The position therefore needs a
            // margin of one pixel on the screen.
            return pixelAt({left, bottom}) == color && pixelAt({right, top}) == color &&
                   pixelAt({left - 1, top}) != color && pixelAt({right + 1, bottom}) != color &&
                   pixelAt({left, bottom + 1}) != color && pixelAt({right, top - 1}) != color;
        };
        if (waitFor(isThere)) return testing::AssertionSuccess();
        return testing::AssertionFailure()
               << "not at " << position << "; it says " << it.value("get(" + figure + ", 'Position')");
    }
    Window shellOf(const std::string& figure) { return XtWindow(windowOf(figure)->shell); }
    // Sends the shell the WM_DELETE_WINDOW message that a window manager sends when the user
    // clicks the close button.
    void askToClose(const std::string& figure) {
        XEvent event{};
        event.xclient = {
            ClientMessage, 0, True, display, shellOf(figure), XInternAtom(display, "WM_PROTOCOLS", False), 32, {}};
        event.xclient.data.l[0] = static_cast<long>(XInternAtom(display, "WM_DELETE_WINDOW", False));
        XSendEvent(display, shellOf(figure), False, NoEventMask, &event);
        settle();
    }
    // Asks the window manager through the root window, as _NET_WM_STATE requires: the event names
    // the shell, the first value is 1 to add or 0 to remove, and the next two are the states to
    // change together. The redirect mask is what makes the message reach the window manager.
    void maximise(const std::string& figure, bool on) {
        const auto atom = [&](const char* name) { return static_cast<long>(XInternAtom(display, name, False)); };
        XEvent event{};
        event.xclient = {
            ClientMessage, 0, True, display, shellOf(figure), XInternAtom(display, "_NET_WM_STATE", False), 32, {}};
        event.xclient.data.l[0] = on;
        event.xclient.data.l[1] = atom("_NET_WM_STATE_MAXIMIZED_HORZ");
        event.xclient.data.l[2] = atom("_NET_WM_STATE_MAXIMIZED_VERT");
        XSendEvent(display, DefaultRootWindow(display), False, SubstructureRedirectMask | SubstructureNotifyMask,
                   &event);
    }
    int widthOf(const std::string& figure) {
        it.run("place = get(" + figure + ", 'Position');");
        return static_cast<int>(it.number("place(3)"));
    }
    // The width that the toolkit holds for a widget, as opposed to the one in the figure's
    // property.
    static int widthOf(Widget widget) {
        Dimension width = 0;
        XtVaGetValues(widget, XmNwidth, &width, nullptr);
        return width;
    }
    // The keyboard focus may arrive late, so the key is pressed anew at each attempt. That does no
    // harm because the callback overwrites key and does not append to it.
    void typeUntilHeard(const std::string& expected) {
        EXPECT_TRUE(waitFor([&] {
            pressKey(XK_x);
            return it.value("key") == expected;
        })) << it.value("key")
            << ", not " << expected;
    }

    static constexpr uint32_t blue = 0x0000ff, green = 0x00ff00;
};

}  // namespace

TEST_F(FigureOnDesktop, ComesBackToItsPlace) {
    // Repeated, because an error the size of the window's frame would add up with each hiding and
    // showing.
    for (int round = 0; round < 3; ++round) {
        it.run("set(f, 'Visible', 'off'); drawnow");
        ASSERT_TRUE(waitFor([&] { return managedWindows() == 0; }));
        it.run("set(f, 'Visible', 'on'); drawnow");
        ASSERT_TRUE(shows("f", "[101 201 400 300]", blue)) << "in round " << round;
    }
}

TEST_F(FigureOnDesktop, ChangesItsBarsWithoutDelayWhileItIsHidden) {
    for (int round = 0; round < 5; ++round) {
        const auto start = std::chrono::steady_clock::now();
        it.run("set(f, 'Visible', 'on'); b = uitoolbar(f); drawnow; set(f, 'Visible', 'off'); delete(b); drawnow");
        // The toolkit waits for five seconds when a window manager does not answer.
        ASSERT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(4)) << "in round " << round;
    }
}

TEST_F(FigureOnDesktop, KeepsANewSizeWhenResizeIsTurnedOnAgain) {
    it.run("set(f, 'Resize', 'off', 'Position', [141 131 380 290]); drawnow");
    EXPECT_TRUE(shows("f", "[141 131 380 290]", blue));
    // Allowing resizing again must not bring back the size from before it was turned off. The wait
    // gives the window manager time to interfere; without it the next check could pass too early.
    it.run("set(f, 'Resize', 'on')");
    awaitAnswers();
    EXPECT_TRUE(shows("f", "[141 131 380 290]", blue));
    it.run("set(f, 'Position', [101 201 300 200]); drawnow");
    EXPECT_TRUE(shows("f", "[101 201 300 200]", blue));
}

TEST_F(FigureOnDesktop, TakesALowPlaceTogetherWithASmallerSize) {
    // From the first place to the second the top edge drops from 700 to 180 pixels above the
    // bottom of the screen. The old height of 600 hanging from the new top would reach 420 pixels
    // below the screen, so place and size have to take effect together.
    for (const std::string place : {"[51 101 700 600]", "[401 31 200 150]"}) {
        it.run("set(f, 'Position', " + place + "); drawnow");
        EXPECT_TRUE(shows("f", place, blue));
    }
}

TEST_F(FigureOnDesktop, FigureCommandRaisesItAndGivesItTheKeyboard) {
    it.run(
        "g = figure('Position', [121 221 300 200], 'MenuBar', 'none', 'Color', 'g', 'KeyPressFcn', 'key = [''g'' "
        "get(g, "
        "''CurrentCharacter'')];');");
    ASSERT_TRUE(shows("g", "[121 221 300 200]", green));
    typeUntilHeard("'gx'");
    it.run("figure(f)");
    // This point of f is also covered by g, so blue there means that f was raised above it.
    EXPECT_TRUE(waitFor([&] { return pixelAt(inFigure(100, 100)) == blue; }));
    typeUntilHeard("'fx'");
    // With f iconified, the same command has to bring the window back as well as raise it.
    XIconifyWindow(display, shellOf("f"), 0);
    ASSERT_TRUE(waitFor([&] { return pixelAt(inFigure(100, 100, "g")) == green; }));
    it.run("figure(f)");
    EXPECT_TRUE(shows("f", "[101 201 400 300]", blue));
    typeUntilHeard("'fx'");
}

TEST_F(FigureOnDesktop, StaysBelowAModalOneAndCannotBeClosed) {
    it.run("g = figure('Position', [201 251 100 100], 'WindowStyle', 'modal', 'MenuBar', 'none', 'Color', 'g');");
    ASSERT_TRUE(shows("g", "[201 251 100 100]", green));
    // The point is in f but outside g, so the click would raise f if the modal figure did not
    // prevent it.
    click(inFigure(10, 10));
    askToClose("f");
    awaitAnswers();
    EXPECT_TRUE(shows("g", "[201 251 100 100]", green));
    EXPECT_EQ(it.number("closed"), 0);
    it.run("delete(g); drawnow");
    // The count must be exactly 1: the earlier request was dropped and not kept until the modal
    // figure was gone.
    askToClose("f");
    EXPECT_EQ(it.number("closed"), 1);
}

TEST_F(FigureOnDesktop, HasBarsAsWideAsItselfWhenItCannotBeMoved) {
    it.run("uimenu('Label', 'M'); drawnow");
    maximise("f", true);
    // Beyond the 400 pixels it was given, so this waits until the window manager has really
    // maximised it.
    ASSERT_TRUE(waitFor([&] { return widthOf("f") > 900; }));
    it.run("set(f, 'Position', [101 201 400 300])");
    awaitAnswers();
    // The window manager may refuse the new place of a maximised window. Whichever width wins, the
    // property and the drawing area must agree on it.
    EXPECT_TRUE(waitFor([&] { return widthOf("f") == widthOf(windowOf("f")->work); }));
    EXPECT_EQ(widthOf(windowOf("f")->menuBar), widthOf(windowOf("f")->top));
}
