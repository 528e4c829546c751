/*
 * Checks what the event loop delivers, in which order, and what survives when hooks destroy
 * windows, throw, or start loops of their own. Tests queue events with the TestWindow helpers,
 * ws_InjectEvent or ws_PostUserEvent, then run ws_ProcessPendingEvents or a helper that consumes
 * the queue itself. Hooks are plain functions without captures, so they report through the global
 * hookLog, which takeLog reads and empties. Building a TestWindow clears that log too, so text
 * logged before it is lost. A TestWindow starts with its corner at screen point 40,50, which is
 * the offset seen in the logged points.
 */
#include "platform/window/events/events.h"

#include <unistd.h>

#include <gtest/gtest.h>

#include "platform/core/core.h"
#include "platform/window/display_link.h"
#include "platform/window/events/queue.h"
#include "platform/window/window_state.h"
#include "tests/platform/window/test_window.h"

namespace {

// The letter is a template parameter because a hook is a bare function pointer: each letter yields
// a separate function that needs no captured state.
template <char name>
void log(WinRec* window, UI_EventRecord* event) {
    const Point at = wm_get_event_point(window, event);
    hookLog += name + std::to_string(at.h) + "," + std::to_string(at.v) + " ";
}

void logHooks(WindowMethods* methods) {
    methods->buttonDown = log<'d'>;
    methods->buttonUp = log<'u'>;
    methods->buttonMotion = log<'m'>;
    methods->scrollWheel = log<'s'>;
    methods->keyDown = [](WinRec* window, UI_EventRecord* event) {
        hookLog += "k" + std::to_string(get_event_char(window, event)) + " ";
    };
}

TEST(Events, InjectedAndPostedEventsArriveInOrderWithScreenPoints) {
    TestWindow test;
    logHooks(test.methods);
    // The returned number identifies the handler, and the value given to ws_PostUserEvent arrives
    // as its argument, so posting 7 logs "user7 ".
    const int user = ws_CreateUserEvent([](intptr_t argument) { hookLog += "user" + std::to_string(argument) + " "; });
    test.press(1, 2);
    test.move(3, 4);
    ws_PostUserEvent(user, 7);
    test.release(5, 6);
    test.key('x');
    // Numbers that belong to no handler must be ignored: neither post may leave a trace in the log
    // or disturb the events around it.
    ws_PostUserEvent(-1, 0);
    ws_PostUserEvent(user + 1000, 0);
    EXPECT_EQ(hookLog, "");  // only the loop delivers
    // The second argument limits the pass to two events. The press at 1,2 is logged as 41,52 and
    // the motion at 3,4 as 43,54, while the other events stay queued.
    ws_ProcessPendingEvents(0, 2);
    EXPECT_EQ(takeLog(), "d41,52 m43,54 ");
    ws_ProcessPendingEvents(0);
    EXPECT_EQ(takeLog(), "user7 u45,56 k120 ");
}

TEST(Events, WhatAHandlerPostsWaitsForTheNextPass) {
    // Static, because the handler has to post to its own number and cannot capture it.
    static int user;
    user = ws_CreateUserEvent([](intptr_t argument) {
        hookLog += std::to_string(argument) + " ";
        if (argument < 2) ws_PostUserEvent(user, argument + 1);
    });
    // No TestWindow is built here to clear the log, so text left by an earlier test is dropped by
    // hand.
    takeLog();
    ws_PostUserEvent(user, 1);
    // The handler posts 2 while 1 is being handled. A pass that ran until the queue was empty
    // would log "1 2 " here, and a handler that always reposts would never let it return.
    ws_ProcessPendingEvents(0);
    EXPECT_EQ(takeLog(), "1 ");
    ws_ProcessPendingEvents(0);
    EXPECT_EQ(takeLog(), "2 ");
}

// Ends a window from within its own hook, in the same order as the TestWindow destructor. The
// caller must then null TestWindow::window, or the destructor would destroy it a second time.
void destroyIt(WinRec* window) {
    hookLog += "gone ";
    wm_DestroyWindow(window);
    wr_Destroy(window);
}

// Each case sets one hook that destroys the window and then triggers it. After the hook returns,
// the loop may neither touch the window again nor deliver what was queued for it, so "gone " has
// to appear exactly once.
TEST(Events, AnyHookMayDeleteItsWindow) {
    const struct {
        const char* name;
        void (*arrange)(TestWindow&);
    } cases[] = {
        {"press",
         [](TestWindow& t) {
             t.methods->buttonDown = [](WinRec* w, UI_EventRecord*) { destroyIt(w); };
             t.press(1, 1);
         }},
        {"motion",
         [](TestWindow& t) {
             t.methods->buttonMotion = [](WinRec* w, UI_EventRecord*) { destroyIt(w); };
             t.move(1, 1);
         }},
        {"key",
         [](TestWindow& t) {
             t.methods->keyDown = [](WinRec* w, UI_EventRecord*) { destroyIt(w); };
             t.key('a');
         }},
        {"close",
         [](TestWindow& t) {
             t.methods->closeWindow = [](WinRec* w) {
                 destroyIt(w);
                 return 1;
             };
             UI_EventRecord close(t.window);
             close.initializeWindowEvent(UIEV_CLOSE);
             ws_InjectEvent(close);
         }},
        {"resize",
         [](TestWindow& t) {
             t.methods->resizeWithRects = [](WinRec* w, const zkrect*, const zkrect*, const zkrect*, bool) {
                 destroyIt(w);
             };
             // The size must differ from the initial 120 by 80 for this to count as a resize.
             const zkrect larger = {0, 0, 200, 200};
             wm_SetWindowRect(t.window, &larger);
         }},
        {"pre-expose",
         [](TestWindow& t) {
             t.methods->preExpose = [](WinRec* w) {
                 destroyIt(w);
                 return false;
             };
             wm_CauseExpose(t.window);
         }},
        {"pre-expose that denies it",
         [](TestWindow& t) {
             // Returning true refuses the expose, so the two pre-expose cases cover both ways the
             // caller can go on after the window is gone.
             t.methods->preExpose = [](WinRec* w) {
                 destroyIt(w);
                 return true;
             };
             wm_CauseExpose(t.window);
         }},
        {"expose",
         [](TestWindow& t) {
             t.methods->expose = destroyIt;
             wm_CauseExpose(t.window);
         }},
    };
    for (const auto& c : cases) {
        TestWindow test;
        c.arrange(test);
        test.press(9, 9);  // must not reach the dead window, nor its successor at the same address
        ws_ProcessPendingEvents(0);
        EXPECT_EQ(takeLog(), "gone ") << c.name;
        // The hook has already destroyed the window; null keeps the destructor of test from doing
        // it again.
        test.window = nullptr;
        // Built while the queue may still hold the press for the dead window. If that press were
        // matched by address alone, this window's hook would log a "d" entry.
        TestWindow next;
        next.methods->buttonDown = log<'d'>;
        ws_ProcessPendingEvents(0);
        EXPECT_EQ(takeLog(), "") << c.name;
    }
}

TEST(Events, AnErrorLeavesTheLoopAndTheRestOfTheQueueStays) {
    TestWindow test;
    logHooks(test.methods);
    // The error is thrown through the loop to whoever called it, so the loop has to be in a usable
    // state when it is left this way.
    test.methods->buttonDown = [](WinRec*, UI_EventRecord*) { dqErrorMsgIdAndTxt("test:id", "failed %d", 3); };
    test.press(1, 1);
    test.key('a');
    try {
        ws_ProcessPendingEvents(0);
        FAIL() << "no error";
    } catch (const Tavrin::QException& error) {
        EXPECT_STREQ(error.what(), "failed 3");
    }
    EXPECT_EQ(takeLog(), "");
    // The press that failed was already taken off the queue: this pass does not throw again and
    // delivers only the key, 'a' being 97.
    ws_ProcessPendingEvents(0);
    EXPECT_EQ(takeLog(), "k97 ");
}

// A double click gives 2 whichever of the listed buttons made it. Otherwise shift with button 1
// equals button 2, control with button 1 equals button 3, and alt changes nothing.
TEST(Events, SelectTypeFollowsButtonAndModifiers) {
    const struct {
        int button, modifiers;
        bool twice;
        int expected;
    } cases[] = {
        {1, 0, false, 1}, {1, MOD_SHIFT, false, 3}, {1, MOD_CONTROL, false, 4}, {2, 0, false, 3}, {3, 0, false, 4},
        {1, 0, true, 2},  {3, 0, true, 2},          {1, MOD_ALT, false, 1},
    };
    for (const auto& c : cases) {
        UI_EventRecord event;
        event.initializeButtonDown(c.button, 0, 0, c.modifiers, c.twice);
        EXPECT_EQ(wm_get_event_select_type(nullptr, &event), c.expected)
            << "button " << c.button << " modifiers " << c.modifiers;
    }
}

TEST(Events, NumericCellEditsTravelAsTheShortestText) {
    UI_EventRecord event;
    // Only the first element spells out its type, since the bare braces after it cannot be deduced
    // by themselves. One third needs sixteen digits to read back as the same double, while 0.1
    // needs just one.
    for (const auto& [value, text] :
         {std::pair(0.1, "0.1"), {1e300, "1e+300"}, {-2.0, "-2"}, {1.0 / 3, "0.3333333333333333"}}) {
        event.initializeCellEditNumeric(2, 3, value);
        EXPECT_STREQ(event.getCellEditString(), text);
        EXPECT_EQ(event.getType(), UIEV_EDIT_STRING);
    }
}

TEST(Events, TheWaitTakesAPressUndeliveredAndItCanBePutBack) {
    TestWindow test;
    logHooks(test.methods);
    test.move(1, 1);
    test.press(2, 2);
    test.key('a');
    bool hasWindow = false;
    // The wait skips over the motion queued ahead of the press and calls no hook, as the empty log
    // below shows.
    UI_EventRecord* press = ws_WaitForKeyOrButtonpress(test.window, &hasWindow);
    ASSERT_TRUE(press);
    EXPECT_TRUE(hasWindow);
    EXPECT_EQ(press->getType(), UIEV_BUTTON_DOWN);
    EXPECT_EQ(takeLog(), "");
    // The press goes to the front of the queue, not back to its old place, so it is delivered
    // before the motion that was injected earlier.
    remember_event(press);
    ws_ProcessPendingEvents(0);
    EXPECT_EQ(takeLog(), "d42,52 m41,51 k97 ");
}

// The next window often lies at the same address.
TEST(Events, KeysThatWaitForATextGoWithTheirWindow) {
    TestWindow first;
    // While this object lives, keys for the window are held back instead of reaching keyDown. The
    // optional lets the test end it at a chosen moment, after the window is gone.
    std::optional<KeysForText> keys(first.window);
    first.key('a');
    ws_ProcessPendingEvents(0);
    // The exchange nulls the member first, so the destructor of first leaves the window alone. The
    // "gone " logged here is cleared when next is built.
    destroyIt(std::exchange(first.window, nullptr));
    TestWindow next;
    logHooks(next.methods);
    // Ending the hold would hand the kept keys back. They belonged to the destroyed window, so
    // next must not log "k97 ".
    keys.reset();
    ws_ProcessPendingEvents(0);
    EXPECT_EQ(takeLog(), "");
}

TEST(Events, TheWaitEndsWithAnInterrupt) {
    TestWindow test;
    utInterruptMode off(0);
    // Set before the wait because the queue holds no key or press that could end it. The flag is
    // global and has to be cleared afterwards, or later tests would see it.
    utSetInterruptPending(1);
    EXPECT_FALSE(ws_WaitForKeyOrButtonpress(test.window, nullptr));
    utSetInterruptPending(0);
}

TEST(Events, RubberBandFollowsThePointerAndLeavesNoTrace) {
    TestWindow test;
    test.press(20, 20);
    ws_ProcessPendingEvents(0);
    // Queued before the call because rubber_band_box does not return until it sees the release.
    // The pointer first goes right of the corner, then left of it, so the moving edge changes
    // sides.
    test.move(50, 30);
    test.move(10, 45);
    test.release(10, 45);
    zkrect rect = {20, 20, 20, 20};
    const Point corner = {20, 20};
    // The horizontal step is 4 and the vertical one 1: x goes from 20 to 10, which is cut to 8
    // pixels and gives 12, while y reaches 45 exactly.
    rubber_band_box(test.window, &rect, &corner, nullptr, 4, 1, -1);
    EXPECT_EQ(rect.left, 12);  // ten pixels to the left are two whole steps of four
    EXPECT_EQ(rect.right, 20);
    EXPECT_EQ(rect.top, 20);
    EXPECT_EQ(rect.bottom, 45);
    for (int y = 0; y < 80; ++y)
        for (int x = 0; x < 120; ++x) ASSERT_EQ(wm_ReadPixel(test.window, x, y), 0xffffffu) << x << "," << y;
}

// Keeps one pixel as it was last presented before the window was as at first again.
struct WatchingPeer : WindowPeer {
    explicit WatchingPeer(const PixelTarget& buffer) : buffer(buffer), first(buffer.row(20)[30]) {}
    void present(const zkrect&) override {
        // The last present shows the band removed, with the pixel back at its first value.
        // Skipping that value keeps the color the band had while visible.
        if (buffer.row(20)[30] != first) seen = buffer.row(20)[30];
    }
    void show(bool) override {}
    void raise() override {}
    void setRect(const zkrect&, bool) override {}
    void setTitle(const char*) override {}
    void setStyle(int) override {}
    void setResizable(bool) override {}
    void setCursor(int) override {}
    void getRects(zkrect*, zkrect*) override {}

    const PixelTarget& buffer;
    const uint32_t first;
    uint32_t seen = first;
};

TEST(Events, TheRubberBandShowsOnAnyColor) {
    for (const uint32_t color : {0x000000, 0xffffff, 0x808080, 0x7f7f7f, 0x0000ff, 0xcccccc}) {
        TestWindow test;
        const Color_tag background = {
            (color >> 16) / 255.0, (color >> 8 & 255) / 255.0, (color & 255) / 255.0, 0, 0, 0};
        const zkrect all = {0, 0, 80, 120};
        wm_SetBGColorPtr(test.window, &background);
        wm_EraseRect(test.window, &all);
        // Has to follow the erase, since the peer records the background as its first value when
        // it is built.
        test.window->system->peer = std::make_unique<WatchingPeer>(test.window->system->buffer);
        const auto& peer = static_cast<const WatchingPeer&>(*test.window->system->peer);
        test.press(20, 20);
        ws_ProcessPendingEvents(0);
        test.move(50, 30);
        test.release(50, 30);
        zkrect rect = {20, 20, 20, 20};
        // The band runs from 20,20 to 50,30, so its top edge crosses the watched pixel at column
        // 30 of row 20.
        rubber_band_box(test.window, &rect, nullptr, nullptr, 1, 1, -1);
        // Plain inversion would fail on the middle grays: 0x80 becomes 0x7f, a difference of 1,
        // where each channel has to differ by more than 100.
        for (const int shift : {0, 8, 16})
            EXPECT_GT(std::abs(int(peer.seen >> shift & 255) - int(color >> shift & 255)), 100) << std::hex << color;
    }
}

TEST(Events, ADragTellsTheWindowOfTheRelease) {
    TestWindow from, onto;
    const zkrect place = {50, 400, 150, 500};
    wm_SetWindowRect(onto.window, &place);
    from.press(10, 10);
    ws_ProcessPendingEvents(0);
    from.move(380, 20);
    from.release(380, 20);
    const zkrect dragged = {5, 5, 15, 15};
    add_rect_to_drag(from.window, &dragged);
    Point point = {10, 10};
    WinRec* under = nullptr;
    // The release at 380,20 in the first window is screen point 420,70. The second window starts
    // at 400,50, so the point comes back as 20,20 in its coordinates.
    drag_rects(from.window, &point, 1, 1, &under);
    EXPECT_EQ(under, onto.window);
    EXPECT_EQ(point.h, 20);
    EXPECT_EQ(point.v, 20);
}

// The inner request is dropped, neither nested nor kept for later, so two rounds log exactly two
// closes. The second round shows that requests work again once the hook has returned.
TEST(Events, ACloseRequestDoesNotRunInsideItself) {
    TestWindow test;
    test.methods->closeWindow = [](WinRec* window) {
        hookLog += "close ";
        UI_EventRecord again(window);
        again.initializeWindowEvent(UIEV_CLOSE);
        ws_InjectEvent(again);
        ws_ProcessPendingEvents(0);
        return 1;
    };
    for (int i = 0; i < 2; ++i) {
        UI_EventRecord close(test.window);
        close.initializeWindowEvent(UIEV_CLOSE);
        ws_InjectEvent(close);
        ws_ProcessPendingEvents(0);
    }
    EXPECT_EQ(takeLog(), "close close ");
}

TEST(Events, AWindowThatTheProgramResizesIsDrawnOnce) {
    TestWindow t;
    t.methods->resizeWithRects = [](WinRec* w, const zkrect*, const zkrect*, const zkrect*, bool) {
        hookLog += "resized ";
        // The hook asks for an expose on top of whatever the resize itself causes; the requests
        // must merge into a single drawing.
        wm_CauseExpose(w);
    };
    t.methods->expose = [](WinRec*) { hookLog += "drawn "; };
    const zkrect place = {50, 40, 150, 240};
    wm_SetWindowRect(t.window, &place);
    ws_ProcessPendingEvents(0);
    EXPECT_EQ(takeLog(), "resized drawn ");
}

TEST(Events, AForkedChildLeavesDescriptorsToItsParent) {
    static int ends[2];
    ASSERT_EQ(pipe(ends), 0);
    ws_WatchDescriptor(ends[0], [] {
        char byte;
        if (read(ends[0], &byte, 1) == 1) hookLog += byte;
    });
    ASSERT_EQ(write(ends[1], "*", 1), 1);
    // The child shares the pipe with its parent, so a byte read there would be lost to the parent.
    // Its pass must leave the descriptor alone, and _exit ends it without running the exit
    // handlers inherited from the parent.
    EXPECT_EXIT((ws_ProcessPendingEvents(0), _exit(0)), testing::ExitedWithCode(0), "");
    ws_ProcessPendingEvents(0);
    EXPECT_EQ(takeLog(), "*");
}

}  // namespace
