// Frames and native windows side by side: modal figures, dialogs, clicks and keys that the next window must not take.
#include <atomic>
#include <functional>
#include <thread>

#include "tests/support/frame_on_screen.h"

#include <Xm/DrawingA.h>

#include "platform/window/events/queue.h"
#include "platform/window/x11/modal_dialog.h"

namespace {

// Drives figures with real pointer and key events and judges the outcome by interpreter variables
// and by pixels on the screen, mostly once with frames and once with native windows. A test opens
// figure g, gives it callbacks that count or wait, sends input and then polls until the expected
// value or colour turns up. Where the interpreter's thread itself gets stuck in a wait or a
// dialog, a Hand made beforehand supplies the input from a second thread, so it has to exist
// before the call that blocks. Tests that could end by interrupt check that flag and clear it for
// the next round.
struct WindowsOfBothKinds : FrameBesideAnother {
    static constexpr uint32_t grey = 0xf0f0f0;  // of dialogs

    // A user with a connection of their own, for while the interpreter waits. Interrupts a wait that does not end.
    class Hand {
    public:
        // The callbacks passed in use the Hand itself, by reference, while it may still be under
        // construction. That works because the thread is the last member to be initialised and
        // they touch only the members before it.
        Hand(const char* display, std::function<void()> actions)
            : display_(XOpenDisplay(display)), manager_(display_), thread_([this, actions] {
                  actions();
                  // Starts counting once the actions are done: 3000 rounds of 10 ms give the test
                  // about 30 seconds to leave its wait and destroy the Hand.
                  for (int i = 0; i < 3000 && !isOver_; ++i) usleep(10000);  // a wait that never ends
                  if (!isOver_) utSetInterruptPending(1);
              }) {}
        ~Hand() {
            // Must come before the join. Otherwise the thread would sit out its 30 seconds and
            // then raise an interrupt that nobody needs.
            isOver_ = true;
            // The thread uses the connection until it ends, so it is joined before the connection
            // is closed.
            thread_.join();
            XCloseDisplay(display_);
        }
        void types(KeySym symbol) {
            awaitManager(manager_);  // it may still be busy with a click
            // Only the key is looked up, and no Shift is held down, so a capital letter would
            // arrive as a small one.
            const KeyCode key = XKeysymToKeycode(display_, symbol);
            for (const bool down : {true, false}) XTestFakeKeyEvent(display_, key, down, CurrentTime);
            XFlush(display_);
        }
        // Until the program has gone on. A window gets the keyboard some time after another one was clicked or closed.
        void keepsTyping(KeySym symbol) {
            // At least 15 seconds in 300 rounds of 50 ms, cut short once the destructor sets
            // isOver_, which happens after the test has left its wait.
            for (int i = 0; i < 300 && !isOver_; ++i) {
                types(symbol);
                usleep(50000);
            }
        }
        void clicks(ScreenPoint place, int times) {
            // Screen -1 stands for the one the pointer is on.
            XTestFakeMotionEvent(display_, -1, place.x, place.y, CurrentTime);
            // Even numbers press and odd ones release: times = 2 gives down, up, down, up with no
            // delay between them, which makes a double click.
            for (int i = 0; i < 2 * times; ++i) XTestFakeButtonEvent(display_, Button1, i % 2 == 0, CurrentTime);
            // The server must have handled the clicks before the window manager is asked whether
            // it is done with them.
            XSync(display_, False);
            awaitManager(manager_);  // until the windows have changed places
        }
        bool sees(ScreenPoint place, uint32_t color) {
            // Reading from the root window gives what is visible at that place, so a window that
            // is covered there does not count as seen.
            XImage* image =
                XGetImage(display_, DefaultRootWindow(display_), place.x, place.y, 1, 1, AllPlanes, ZPixmap);
            // Keeps the 24 colour bits; the byte above them may hold anything.
            const uint32_t pixel = XGetPixel(image, 0, 0) & 0xffffff;
            XDestroyImage(image);
            return pixel == color;
        }
        bool awaits(ScreenPoint place, uint32_t color) {
            // Up to about 5 seconds. A colour that is already there ends the loop at once, so this
            // cannot tell whether it was gone in between.
            for (int i = 0; i < 500 && !sees(place, color); ++i) usleep(10000);
            return sees(place, color);
        }

    private:
        Display* display_;
        ManagerQuestions manager_;
        // Written by the test's thread in the destructor and read by the Hand's own, hence atomic.
        std::atomic<bool> isOver_ = false;
        // Has to stay the last member, as the thread uses the others as soon as it starts.
        std::thread thread_;
    };
};

TEST_F(WindowsOfBothKinds, NoClickIsLostBetweenWindows) {
    for (const bool asFrame : {true, false}) {
        openBeside(asFrame);
        it.run("m = 0; set(f, 'WindowButtonDownFcn', 'm = m + 1;');");
        // The clicks alternate between the figures, at x = 10, 20, up to 100, so each click goes
        // to the window that did not get the one before.
        for (int i = 0; i < 10; ++i)
            for (const char* figure : {"g", "f"}) click(inFigure(10 + 10 * i, 10, figure));
        EXPECT_TRUE(becomes("[m n]", "[10 10]"));
        it.run("delete(g)");
    }
}

TEST_F(WindowsOfBothKinds, ModalWindowsOfEitherKindHoldOffTheOthers) {
    const struct { bool modalIsFrame, otherIsFrame; } cases[] = {{true, true}, {true, false}, {false, true}};
    for (const auto& c : cases) {
        SCOPED_TRACE(testing::Message() << "modal frame " << c.modalIsFrame << ", other frame " << c.otherIsFrame);
        openBeside(c.otherIsFrame);
        // Set after g was opened, so that g and the modal figure can be of different kinds.
        it.run("feature('JavaFrames', " + std::to_string(c.modalIsFrame) + ");");
        it.run("modal = figure('Position', [601 501 200 100], 'WindowStyle', 'modal', 'Color', [1 0 0]); drawnow");
        ASSERT_TRUE(waitFor([&] { return showsExactly("modal", 200, 100, 0xff0000); }));
        // This click has to be dropped, not just put off: if it were delivered after the modal
        // figure is gone, n would end as 2 below.
        click(inFigure(10, 10, "g"));
        clickAndWait(20, 20, "modal");
        awaitAnswers();
        it.run("delete(modal); drawnow");
        clickAndWait(30, 30, "g");
        EXPECT_EQ(it.number("n"), 1);
        it.run("delete(g)");
    }
}

// The first one can be clicked, which raises its window.
TEST_F(WindowsOfBothKinds, OfSeveralModalWindowsTheLastOneIsInFrontAndWorks) {
    for (const bool isFrame : {true, false}) {
        SCOPED_TRACE(isFrame ? "frames" : "native windows");
        it.run("feature('JavaFrames', " + std::to_string(isFrame) + "); n = 0; m = 0;");
        it.run(
            "first = figure('Position', [601 301 200 200], 'WindowStyle', 'modal', 'Color', [0 1 0], "
            "'WindowButtonDownFcn', 'n = n + 1;'); drawnow");
        ASSERT_TRUE(waitFor([&] { return showsExactly("first", 200, 200, 0x00ff00); }));
        // Covers x 651 to 750 and y 351 to 450, wholly inside the first figure, so it shows
        // completely only while it is in front. The point (10, 10) of the first one stays
        // uncovered.
        it.run(
            "last = figure('Position', [651 351 100 100], 'WindowStyle', 'modal', 'Color', [1 0 0], "
            "'WindowButtonDownFcn', 'm = m + 1;'); drawnow");
        EXPECT_TRUE(waitFor([&] { return showsExactly("last", 100, 100, 0xff0000); }));
        click(inFigure(10, 10, "first"));
        awaitAnswers();
        // The click may have raised the first figure, so the last one has to come back to the
        // front.
        EXPECT_TRUE(waitFor([&] { return showsExactly("last", 100, 100, 0xff0000); }));
        click(inFigure(10, 10, "last"));
        EXPECT_TRUE(becomes("[n m]", "[0 1]"));
        it.run("delete(last)");
        awaitAnswers();
        // With the last one gone the first is the front modal figure and takes clicks again, so n
        // goes from 0 to 1 while m stays.
        click(inFigure(20, 20, "first"));
        EXPECT_TRUE(becomes("[n m]", "[1 1]"));
        it.run("delete(first)");
    }
}

// Both presses are there before the first one is looked at.
TEST_F(WindowsOfBothKinds, ADoubleClickOpensAModalFigureOnce) {
    const struct {
        std::string made;
        int x, y;                     // from the upper left corner of the figure
        // Empty where there is nothing to compare. A second click taken by the checkbox or the
        // toggle tool would switch it back to 0 or off.
        std::string property, value;  // that has changed once, too
    } things[] = {
        {"uicontrol(g, 'Position', [20 20 100 40], 'Callback', note)", 60, 160, "", ""},
        {"h = uicontrol(g, 'Style', 'checkbox', 'Position', [20 20 100 40], 'Callback', note)", 60, 160, "Value", "1"},
        {"h = uitoggletool(uitoolbar(g), 'ClickedCallback', note)", 10, -10, "State", "'on'"},
        {"set(g, 'WindowButtonDownFcn', note)", 60, 160, "", ""},
    };
    for (const bool isFrame : {true, false})
        for (const auto& thing : things) {
            SCOPED_TRACE(thing.made + (isFrame ? " in a frame" : " in a native window"));
            openBeside(isFrame);
            it.run("opened = 0; note = 'opened = opened + 1; modal = figure(''WindowStyle'', ''modal'');';");
            it.run(thing.made);
            awaitAnswers();
            const ScreenPoint corner = inFigure(1, 200, "g");
            // Screen y grows downwards: 160 below the top row, 200, is y = 40 in the figure,
            // inside a control that spans 20 to 60. The toolbar lies above the drawing area, hence
            // its -10.
            doubleClick({corner.x + thing.x, corner.y + thing.y});
            EXPECT_TRUE(becomes("opened", "1"));
            // The count passes through 1 even if a second callback follows, so it is read again
            // after that one has had its chance.
            awaitAnswers();
            EXPECT_EQ(it.number("opened"), 1);
            if (!thing.value.empty()) {
                EXPECT_EQ(it.value("get(h, '" + thing.property + "')"), thing.value);
            }
            it.run("delete(modal); delete(g)");
        }
}

TEST_F(WindowsOfBothKinds, AClickOnAControlThatTheLastOneHasDisabledDoesNothing) {
    for (const bool isFrame : {true, false})
        for (const std::string style : {"pushbutton", "togglebutton"}) {
            SCOPED_TRACE(style + (isFrame ? " in a frame" : " in a native window"));
            openBeside(isFrame);
            // The callback disables its own control, while the second press of the double click is
            // already on its way.
            it.run("k = 0; h = uicontrol(g, 'Style', '" + style +
                   "', 'Position', [20 20 100 40], 'Callback', 'k = k + 1; set(h, ''Enable'', ''off'');');");
            awaitAnswers();
            doubleClick(inFigure(60, 40, "g"));
            EXPECT_TRUE(becomes("k", "1"));
            awaitAnswers();
            // A push button's Value is back at 0 after the click. The toggle button stays at 1; a
            // second press would have turned it to 0 and k to 2.
            EXPECT_EQ(it.value("{k get(h, 'Value')}"), style == "pushbutton" ? "{1 0}" : "{1 1}");
            it.run("delete(g)");
        }
}

TEST_F(WindowsOfBothKinds, ControlsAreStackedInTheOrderOfChildrenAcrossPanels) {
    const struct {
        std::string order;
        uint32_t top;
    } steps[] = {
        {"set(p, 'Children', [a; b]); set(g, 'Children', [p; q])", 0xff0000},
        {"set(p, 'Children', [b; a])", 0x0000ff},
        {"set(g, 'Children', [q; p])", 0xffff00},
    };
    for (const bool isFrame : {true, false}) {
        openBeside(isFrame);
        it.run(
            "p = uipanel(g); q = uipanel(g); place = [50 50 60 60];"
            "a = uicontrol(p, 'Style', 'text', 'Position', place, 'BackgroundColor', [1 0 0]);"
            "b = uicontrol(p, 'Style', 'text', 'Position', place, 'BackgroundColor', [0 0 1]);"
            "c = uicontrol(q, 'Style', 'text', 'Position', place, 'BackgroundColor', [1 1 0]); drawnow");
        // The steps build on each other, and the first child is the one on top. Red a leads in p
        // and p leads in g; then b passes a and blue shows; then q passes p and yellow c shows.
        // All three controls cover the point (80, 80).
        for (const auto& step : steps) {
            it.run(step.order + "; drawnow");
            EXPECT_TRUE(waitFor([&] { return pixelAt(inFigure(80, 80, "g")) == step.top; }))
                << step.order << (isFrame ? " in a frame" : " in a native window");
        }
        it.run("delete(g)");
    }
}

TEST_F(WindowsOfBothKinds, AnyKeyEndsAWaitThatAButtonHasStarted) {
    for (const bool isFrame : {true, false}) {
        SCOPED_TRACE(isFrame ? "frame" : "native window");
        openBeside(isFrame);
        it.run(
            "pressed = []; waits = 0; uicontrol(g, 'Position', [20 20 100 40], 'Callback', 'waits = waits + 1;"
            "pressed = waitforbuttonpress;'); drawnow");
        Hand hand(DisplayString(display), [&] {
            // Polls for up to about 5 seconds until the button's callback is waiting; a key typed
            // earlier would not end that wait.
            for (int i = 0; i < 5000 && !isPressAwaited(); ++i) usleep(1000);
            hand.types(XK_space);
        });
        click(inFigure(60, 40, "g"));
        EXPECT_TRUE(becomes("pressed", "1"));
        awaitAnswers();
        // The clicked button may have the keyboard, where a space bar would press it and start a
        // second wait.
        EXPECT_EQ(it.number("waits"), 1) << "the space bar has pressed the button, too";
        it.run("delete(g)");
    }
}

TEST_F(WindowsOfBothKinds, AFieldThatIsWaitedForMeanwhileTakesItsKeys) {
    for (const bool isFrame : {true, false}) {
        SCOPED_TRACE(isFrame ? "frame" : "native window");
        openBeside(isFrame);
        // The first button waits for any key. The second one, clicked during that wait, makes a
        // field and waits for its text; the field's KeyPressFcn turns the figure red as a sign
        // that keys reach it.
        it.run(
            "pressed = []; typed = ''; tell = 'set(g, ''Color'', ''r'')'; uicontrol(g, 'Position', [20 20 60 40], "
            "'Callback', 'pressed = "
            "waitforbuttonpress;'); uicontrol(g, 'Position', [100 20 60 40], 'Callback', 'e = uicontrol(g, ''Style'',"
            "''edit'', ''Position'', [20 80 100 25], ''KeyPressFcn'', tell); uicontrol(e); waitfor(e, ''String''); "
            "typed = get(e, "
            "''String'');'); drawnow");
        const ScreenPoint ask = inFigure(130, 40, "g"), background = inFigure(10, 190, "g");
        // Polls for up to about 2 seconds and then goes on regardless, so a state that is never
        // reached shows up as a wrong result, not as a hang.
        const auto awaitWait = [](bool forAnyKey) {
            for (int i = 0; i < 2000 && isPressAwaited() != forAnyKey; ++i) usleep(1000);
        };
        Hand hand(DisplayString(display), [&] {
            awaitWait(true);
            hand.clicks(ask, 1);
            awaitWait(false);
            for (int i = 0; i < 500 && !hand.sees(background, 0xff0000); ++i) {  // until the field has the keyboard
                // Shift triggers the field's KeyPressFcn without adding to its text, so it can be
                // repeated until the figure is red.
                hand.types(XK_Shift_L);
                usleep(10000);
            }
            // Return commits the text, which changes String and ends the inner wait with typed =
            // 'a'. Only then is a key awaited for the first button again, and b ends that wait
            // with 1.
            for (const KeySym key : {XK_a, XK_Return}) hand.types(key);
            awaitWait(true);
            hand.types(XK_b);
        });
        clickUnnoticed(inFigure(50, 40, "g"));
        EXPECT_TRUE(becomes("{typed pressed}", "{'a' 1}"));
        it.run("delete(g)");
    }
}

TEST_F(WindowsOfBothKinds, WaitsForADialogThatStaysInFrontAndKeepsTheKeyboard) {
    for (const bool isFrame : {true, false}) {
        SCOPED_TRACE(isFrame ? "frame" : "native window");
        openBeside(isFrame);
        const ScreenPoint corner = inFigure(1, 200, "g"), beside = inFigure(10, 10, "g");
        // The dialog is placed 30 to the right of the corner, so this point is 90 across and 80
        // down from there. The point beside it, at x = 10 in g, stays left of the dialog and can
        // be clicked.
        const ScreenPoint inDialog = {corner.x + 120, corner.y + 80};
        {
            ModalDialog dialog("Question", "OK");
            dialog.placeAt(corner.x + 30, corner.y);
            XtVaCreateManagedWidget("sample", xmDrawingAreaWidgetClass, dialog.contents(), XmNwidth, 250, XmNheight,
                                    150, nullptr);
            // Declared after the dialog, so that it is destroyed first and its thread is over
            // before the dialog goes.
            Hand hand(DisplayString(display), [&] {
                hand.awaits(inDialog, grey);
                for (const int times : {1, 2}) {
                    hand.clicks(beside, times);
                    EXPECT_TRUE(hand.awaits(inDialog, grey)) << "covered after " << times;
                }
                hand.keepsTyping(XK_Escape);
            });
            EXPECT_FALSE(dialog.run());
            // An interrupt from the Hand could have ended the dialog too, so the false result
            // alone does not prove that Escape did.
            EXPECT_FALSE(utIsInterruptPending()) << "Escape has not reached the dialog";
            utSetInterruptPending(0);
        }
        clickAndWait(30, 30, "g");
        // The three clicks made during the dialog must not count, neither then nor later; only the
        // one after it does.
        EXPECT_EQ(it.number("n"), 1);
        it.run("delete(g)");
    }
}

// Both buttons are pressed before the first one's dialog opens. The second one's figure then has to be closed first.
TEST_F(WindowsOfBothKinds, AModalFigureOpenedDuringADialogCanBeUsed) {
    for (const bool isFrame : {true, false}) {
        SCOPED_TRACE(isFrame ? "frame" : "native window");
        openBeside(isFrame);
        it.run(
            "asked = 0; uicontrol(g, 'Position', [10 10 60 30], 'Callback', 'uisetcolor([1 0 0]);');"
            "uicontrol(g, 'Position', [110 10 60 30], 'Callback', 'modal = figure(''Position'', [101 601 100 100],"
            "''WindowStyle'', ''modal'', ''Color'', [1 0 0], ''WindowButtonDownFcn'', ''delete(modal)'');"
            "waitfor(modal); asked = asked + 1;'); drawnow");
        const ScreenPoint first = inFigure(40, 25, "g"), second = inFigure(140, 25, "g"), origin = inFigure(1, 1, "g");
        // The modal figure does not exist yet, so its place is worked out from g: 450 to the left
        // and, as screen y grows downwards, 450 up.
        const ScreenPoint inModal = {origin.x - 450, origin.y - 450};
        clickUnnoticed(first);
        clickUnnoticed(second);
        stayBusy();
        Hand hand(DisplayString(display), [&] {
            EXPECT_TRUE(hand.awaits(inModal, 0xff0000));
            // The figure's own callback deletes it, which ends waitfor and raises asked to 1. The
            // colour dialog underneath can then be closed with Escape.
            hand.clicks(inModal, 1);
            hand.keepsTyping(XK_Escape);
        });
        EXPECT_TRUE(becomes("asked", "1"));
        EXPECT_FALSE(utIsInterruptPending()) << "a wait did not end";
        utSetInterruptPending(0);
        it.run("delete(g)");
    }
}

}  // namespace
