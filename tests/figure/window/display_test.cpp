// Figures on a screen, and what a user does to their windows there.
#include "figure/figure_data.h"
#include "tests/platform/window/virtual_display.h"
#include "tests/support/test_host.h"

#include <sys/syscall.h>
#include <sys/time.h>

#include "platform/window/x11/toolkit.h"

// The wall clock, as the toolkit and the C++ library read it in this program.
static int secondsBack = 0;
// While this is set, every reading of the wall clock moves it back by another second, up to 20 in
// total.
static bool isBeingSetBack = false;
// Takes the place of the C library's function for the whole program. It asks the kernel directly,
// because calling the function by name would end up here again.
extern "C" int clock_gettime(clockid_t clock, timespec* now) noexcept {
    const long result = syscall(SYS_clock_gettime, clock, now);
    // Other clocks pass through unchanged, so steady_clock can still measure how long something
    // really took.
    if (clock != CLOCK_REALTIME) return int(result);
    if (isBeingSetBack && secondsBack < 20) ++secondsBack;
    now->tv_sec -= secondsBack;
    return int(result);
}
extern "C" int gettimeofday(timeval* now, void*) noexcept {
    timespec time;
    // Goes through the function above, so both ways of reading the time share one offset.
    // Nanoseconds become microseconds below.
    clock_gettime(CLOCK_REALTIME, &time);
    *now = {time.tv_sec, time.tv_nsec / 1000};
    return 0;
}

namespace {

VirtualDisplay server;  // before the host looks for one

// The tests act as the user by sending X requests and events straight to the window, then let the
// figure catch up with settle() and look at both the properties and the pixels. They share one
// virtual server without a window manager being started here. Every test opens one orange figure
// and deletes all figures at its end.
struct FigureOnScreen : testing::Test {
    void SetUp() override {
        ASSERT_TRUE(server.running()) << "Xvfb is needed for these tests";
        it.run("f = figure('Name', 'Waves', 'Color', [1 0.5 0], 'Position', [101 201 300 200]);");
        settle();
        ASSERT_TRUE(record()) << "no window on the screen";
    }
    ~FigureOnScreen() override { it.run("delete(get(0, 'Children'))"); }

    // Waits for all that is under way between server, toolkit and figure.
    void settle() {
        // XSync makes the server process what was sent, and drawnow lets the figure handle the
        // events that result, which may cause new requests. Several rounds are needed for such a
        // chain to come to rest.
        for (int i = 0; i < 4; ++i) {
            XSync(display, False);
            it.run("drawnow");
        }
    }
    // Relies on f having handle 1, which holds as long as no other figure is open when the test
    // starts.
    ZjrXWindow* record() { return ZJR_RecToXWindow(gf_window(static_cast<GObject_tag*>(handle2pointer(1)))); }
    unsigned screenPixel(int x, int y) {
        // Reads from the root window, so it sees what is visible on the screen and not what the
        // figure believes it has drawn. Here y counts from the top.
        XImage* image = XGetImage(display, DefaultRootWindow(display), x, y, 1, 1, AllPlanes, ZPixmap);
        const unsigned pixel = XGetPixel(image, 0, 0) & 0xffffff;
        XDestroyImage(image);
        return pixel;
    }
    void takeFocus() {
        XSetInputFocus(display, XtWindow(record()->shell), RevertToParent, CurrentTime);
        settle();
    }
    // Sends the event to the given window regardless of the focus. Nothing is flushed or handled
    // until the caller settles or runs the event loop.
    void pressKey(Window window, KeySym symbol = XK_a) {
        XEvent key = {};
        key.xkey.type = KeyPress;
        key.xkey.window = window;
        key.xkey.keycode = XKeysymToKeycode(display, symbol);
        XSendEvent(display, window, False, KeyPressMask, &key);
    }
    XtAppContext context() { return XtWidgetToApplicationContext(record()->shell); }
    // Timer callback that looks every 20 ms whether the figure has begun to wait for input, and
    // then schedules a single key press. A toolkit timeout fires once, so it has to be set again
    // each time. Pressing without this check could come before the wait began.
    static void pressOnceItWaits(XtPointer test, XtIntervalId*) {
        auto* self = static_cast<FigureOnScreen*>(test);
        const bool waits = figureDataOf(win_to_figure(self->record()->window)).inputWaits > 0;
        const auto press = [](XtPointer test, XtIntervalId*) {
            auto* self = static_cast<FigureOnScreen*>(test);
            self->pressKey(XtWindow(self->record()->shell));
            XSync(self->display, False);
        };
        XtAppAddTimeOut(self->context(), 20, waits ? press : pressOnceItWaits, test);
    }
    std::string titleOnScreen() {
        XTextProperty title;
        if (!XGetWMName(display, XtWindow(record()->shell), &title)) return "";
        // The bytes are taken with their count and without conversion, so the caller compares the
        // encoding too. Xlib allocated them, hence the XFree.
        const std::string text(reinterpret_cast<char*>(title.value), title.nitems);
        XFree(title.value);
        return text;
    }

    TestHost& it = host();
    Display* display = ZJR_GetRootDisplayInfo()->getXDisplay();
};

}  // namespace

TEST_F(FigureOnScreen, StandsWhereItSays) {
    EXPECT_EQ(titleOnScreen(), "Figure 1: Waves");
    // The lower edge at 201 leaves 200 rows below the figure, and the figure itself is 200 high.
    const int top = ws_ScreenHeight() - 200 - 200;  // counted from below
    // The colour [1 0.5 0] becomes ff8000, as 0.5 * 255 = 127.5 is rounded up to 128.
    EXPECT_EQ(screenPixel(100, top), 0xff8000u);
    EXPECT_EQ(screenPixel(399, top + 199), 0xff8000u);
    EXPECT_NE(screenPixel(99, top), 0xff8000u);
    EXPECT_NE(screenPixel(400, top), 0xff8000u);
    it.run("set(f, 'Name', 'Wellen \xc3\xbc', 'Color', [0 0 1], 'Position', [1 1 50 40])");
    settle();
    EXPECT_EQ(titleOnScreen(), "Figure 1: Wellen \xc3\xbc");
    EXPECT_EQ(screenPixel(0, ws_ScreenHeight() - 1), 0x0000ffu);
    it.run("set(f, 'Visible', 'off')");
    settle();
    EXPECT_NE(screenPixel(0, ws_ScreenHeight() - 1), 0x0000ffu);
}

TEST_F(FigureOnScreen, FollowsTheUser) {
    it.run("set(f, 'MenuBar', 'none'); drawnow");  // the whole window is the drawing area
    it.run("n = 0; set(f, 'ResizeFcn', 'n = n + 1;')");
    // Moves the window behind the figure's back, as a user would. The top at 30 and the height of
    // 150 give a lower edge of height - 30 - 150 + 1 in the figure's count from 1.
    XMoveResizeWindow(display, XtWindow(record()->shell), 20, 30, 250, 150);
    settle();
    EXPECT_EQ(it.value("get(f, 'Position')"), "[21 " + std::to_string(ws_ScreenHeight() - 30 - 150 + 1) + " 250 150]");
    // Moving and resizing at once must still call ResizeFcn a single time.
    EXPECT_EQ(it.number("n"), 1);
    EXPECT_EQ(it.pixels("f").count(0xff8000), 250 * 150);
}

TEST_F(FigureOnScreen, TakesItsPositionThoughItsWindowIsStillChanging) {
    it.run("set(f, 'MenuBar', 'none'); drawnow");
    XResizeWindow(display, XtWindow(record()->shell), 250, 150);  // the toolkit does not know it yet
    // The width of 300 is what the toolkit still believes the window has. Comparing with that
    // alone would send no new width and leave the window at 250.
    it.run("set(f, 'Position', [101 201 300 210]); drawnow");
    settle();
    XWindowAttributes window;
    XGetWindowAttributes(display, XtWindow(record()->shell), &window);
    EXPECT_EQ(window.width, 300);
    EXPECT_EQ(window.height, 210);
}

TEST_F(FigureOnScreen, HearsKeysWhereverThePointerIs) {
    it.run("keys = ''; set(f, 'KeyPressFcn', 'keys = [keys get(f, ''CurrentCharacter'')];')");
    const Window windows[] = {XtWindow(record()->work), XtWindow(record()->shell)};  // the pointer inside, and outside
    takeFocus();
    for (const Window window : windows) {
        pressKey(window);
        settle();
    }
    // One character for each event: neither window may miss the key or pass it on twice.
    EXPECT_EQ(it.value("keys"), "'aa'");
}

TEST_F(FigureOnScreen, JoinsAnAccentWithItsLetter) {
    KeySym accent = XK_dead_acute;
    // Puts the accent on key code 255, so that pressKey finds a key code for this symbol whatever
    // the server's keyboard layout is.
    XChangeKeyboardMapping(display, 255, 1, &accent, 1);
    it.run("keys = ''; set(f, 'KeyPressFcn', 'keys = [keys get(f, ''CurrentCharacter'')];')");
    takeFocus();
    pressKey(XtWindow(record()->work), accent);
    pressKey(XtWindow(record()->work), XK_e);
    settle();
    // The accent alone must not call the callback with a character of its own; both keys together
    // give one letter.
    EXPECT_EQ(it.value("keys"), "'é'");
}

TEST_F(FigureOnScreen, WaitsForAKey) {
    takeFocus();
    // If the key never arrives, the interrupt ends the wait after five seconds, and the test fails
    // without hanging.
    const auto giveUp = [](XtPointer, XtIntervalId*) { utSetInterruptPending(1); };
    const XtIntervalId limit = XtAppAddTimeOut(context(), 5000, giveUp, nullptr);
    // Called directly to start the chain of timers, which has to exist before the next line blocks
    // in the event loop.
    pressOnceItWaits(this, nullptr);
    EXPECT_EQ(it.value("{waitforbuttonpress get(f, 'CurrentCharacter')}"), "{1 'a'}");
    // Left in place, the timer could interrupt one of the following tests.
    XtRemoveTimeOut(limit);
}

TEST_F(FigureOnScreen, PausesNoLongerWhenTheClockIsSetBack) {
    const auto start = std::chrono::steady_clock::now();
    // A pause that is measured by the wall clock would last up to 20 seconds longer, well beyond
    // the limit of 8.
    isBeingSetBack = true;
    it.run("pause(0.2)");
    isBeingSetBack = false;
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(8));
}

TEST_F(FigureOnScreen, ClosesAtTheUsersWish) {
    XEvent close = {};
    close.xclient.type = ClientMessage;
    close.xclient.window = XtWindow(record()->shell);
    close.xclient.message_type = XInternAtom(display, "WM_PROTOCOLS", False);
    close.xclient.format = 32;
    close.xclient.data.l[0] = XInternAtom(display, "WM_DELETE_WINDOW", False);
    it.run("set(f, 'CloseRequestFcn', 'x = 1;')");
    XSendEvent(display, close.xclient.window, False, NoEventMask, &close);
    settle();
    // The callback ran but deleted nothing, so the figure has to survive the request.
    EXPECT_EQ(it.value("{x ishandle(f)}"), "{1 true}") << "refused";
    it.run("set(f, 'CloseRequestFcn', 'closereq')");
    XSendEvent(display, close.xclient.window, False, NoEventMask, &close);
    settle();
    EXPECT_EQ(it.value("get(0, 'Children')"), "[]");
}

TEST_F(FigureOnScreen, MayGetChildrenWhileItIsBeingDeleted) {
    for (const char* child : {"uitoolbar(g)", "uitoolbar(''Parent'', g)", "uimenu(g)", "uicontrol(g)",
                              "uicontrol(''Parent'', g)", "uitable(g)", "uipanel(g)", "axes(''Parent'', g)"}) {
        // The menu's DeleteFcn creates the child while g is already being deleted. The quotes in
        // the list are doubled because the expression ends up inside a quoted script string.
        it.run("g = figure; made = -1; uimenu(g, 'DeleteFcn', 'made = " + std::string(child) +
               ";'); drawnow; delete(g); drawnow");
        // The child was really made, and it must have gone together with the figure.
        EXPECT_EQ(it.value("[made > 0, ishandle(made)]"), "[true false]") << child;
    }
}

// Last, because there is no display afterwards.
TEST_F(FigureOnScreen, ZLeavesWhatWasTypedBeforeALossToTheParentOfAForkedChild) {
    // The typed character is not yet committed, so the callback that counts in saved is still due.
    it.run(
        "saved = 0; e = uicontrol('Style', 'edit', 'Callback', 'saved = saved + 1;'); uicontrol(e);"
        "post(e, 'key', 'a'); drawnow");
    server.stop();
    it.run("get(0, 'PointerLocation');");  // notices the loss, which the next pass of the event loop acts on
    // The statement runs in a forked child, which reports its own count as the exit code. It must
    // be 0: the child inherits the pending edit, but must not save it.
    EXPECT_EXIT((it.run("drawnow"), _exit(int(it.number("saved")))), testing::ExitedWithCode(0), "");
    // The parent acts on the same loss and commits the edit exactly once.
    it.run("drawnow");
    EXPECT_EQ(it.number("saved"), 1);
}
