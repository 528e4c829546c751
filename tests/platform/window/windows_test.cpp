/*
 * Runs the window layer without a display and checks when windows are redrawn, how changes of
 * geometry are reported, and what the screen functions answer. Hooks in the window's method table
 * append words to hookLog, and takeLog hands them over and empties it, so an expected string
 * covers just what happened since the last check. Exposes are served by wm_CommitUpdates, while
 * size and position wait for ws_ProcessPendingEvents.
 */
#include "platform/window/windows.h"

#include <gtest/gtest.h>

#include "platform/core/core.h"
#include "tests/platform/window/test_window.h"

namespace {

void drawAndLog(WinRec* window) {
    hookLog += wm_IsExposePending(window) ? "full " : "touch ";
    wm_CauseExpose(window);  // satisfied by this draw
}

TEST(Commit, ServesAMarkOnceAndOnlyWhereItShows) {
    TestWindow test;
    // Commits again from inside the commit. If the inner call served the same mark, "pre " would
    // appear more than once or the calls would never end.
    test.methods->preExpose = [](WinRec* window) {
        hookLog += "pre ";
        wm_CommitUpdates(window);  // as the owner's commit of all windows does
        return true;
    };
    test.methods->expose = drawAndLog;
    // The cases run in order on one window, and each starts from the state the previous one left.
    // The mark set under "hidden" is the one served under "shown again", so they can't be
    // reordered.
    const struct {
        const char* name;
        void (*arrange)(WinRec*);
        const char* expected;
    } cases[] = {
        {"unmarked", [](WinRec*) {}, ""},
        {"marked", [](WinRec* w) { wm_CauseExpose(w); }, "pre full "},
        {"already served", [](WinRec*) {}, ""},
        {"hidden",
         [](WinRec* w) {
             wm_CauseExpose(w);
             wm_HideWindow(w);
         },
         ""},
        {"shown again", [](WinRec* w) { wm_ShowWindow(w); }, "pre full "},
        {"invalid",
         [](WinRec* w) {
             wm_CauseExpose(w);
             wm_SetWindowValid(w, false);
         },
         ""},
        {"valid again", [](WinRec* w) { wm_SetWindowValid(w, true); }, "pre full "},
    };
    for (const auto& c : cases) {
        c.arrange(test.window);
        wm_CommitUpdates(test.window);
        EXPECT_EQ(takeLog(), c.expected) << c.name;
    }
}

TEST(Commit, ADeadOwnerKeepsTheMarkAndAnErrorDropsIt) {
    TestWindow test;
    // A hook that returns false calls off the draw, and the mark has to stay for a later commit.
    test.methods->preExpose = [](WinRec*) { return false; };
    test.methods->expose = drawAndLog;
    wm_CauseExpose(test.window);
    wm_CommitUpdates(test.window);
    EXPECT_EQ(takeLog(), "");
    EXPECT_TRUE(wm_IsExposePending(test.window));

    test.methods->preExpose = nullptr;
    test.methods->expose = [](WinRec*) { dqErrorMsgIdAndTxt("", "cannot draw"); };
    // The error must pass through the commit to the caller, with the mark already removed.
    EXPECT_THROW(wm_CommitUpdates(test.window), Tavrin::QException);
    EXPECT_FALSE(wm_IsExposePending(test.window));  // else every commit would fail again
    test.methods->expose = drawAndLog;
    wm_CauseExpose(test.window);
    wm_CommitUpdates(test.window);
    EXPECT_EQ(takeLog(), "full ");
}

TEST(Commit, APushedTargetIsDrawnToWhateverTheWindowShows) {
    TestWindow test;
    PixelTarget page(300, 200, 288);
    test.methods->expose = [](WinRec* window) {
        zkrect inner, drawable;
        wm_GetWindowRect(window, &inner);
        wm_GetDrawableRect(window, &drawable);
        // The position still comes from the window, while width and height come from the target:
        // left is 40, but the size is that of the 300 by 200 page.
        hookLog += std::to_string(inner.left) + " " + std::to_string(inner.right - inner.left) + "x" +
                   std::to_string(drawable.bottom) + " ";
        const zkrect rect = {0, 0, 10, 10};
        wm_PaintRect(window, &rect);
    };
    wm_HideWindow(test.window);
    const double before = wm_PixelsPerPoint(test.window);
    wm_PushTarget(test.window, &page);
    EXPECT_TRUE(wm_GetPrintingFlag(test.window));
    // 288 dots per inch over 72 points per inch.
    EXPECT_DOUBLE_EQ(wm_PixelsPerPoint(test.window), 4);
    // The window is hidden and no expose was asked for, but with a target pushed the commit draws
    // all the same.
    wm_CommitUpdates(test.window);
    wm_PopTarget(test.window);
    EXPECT_EQ(takeLog(), "40 300x200 ");
    EXPECT_DOUBLE_EQ(wm_PixelsPerPoint(test.window), before);
    EXPECT_EQ(page.row(0)[0], 0u);
    // The black went to the page alone; the buffer of the window is still white.
    EXPECT_EQ(wm_ReadPixel(test.window, 0, 0), 0xffffffu);
}

void logGeometry(WindowMethods* methods) {
    methods->resizeWithRects = [](WinRec*, const zkrect* inner, const zkrect*, const zkrect* drawable, bool) {
        hookLog += "size " + std::to_string(inner->right - inner->left) + "," + std::to_string(drawable->bottom) + " ";
    };
    methods->figureMoved = [](WinRec*, const zkrect* inner, const zkrect*, const zkrect*) {
        hookLog += "at " + std::to_string(inner->left) + " ";
    };
}

TEST(Geometry, ChangesAreReportedByTheLoopOncePerChange) {
    TestWindow test;
    logGeometry(test.methods);
    const auto set = [&](int left, int width, int height) {
        const zkrect rect = {0, left, height, left + width};
        wm_SetWindowRect(test.window, &rect);
    };
    set(0, 100, 50);
    set(0, 200, 60);
    // Setting a rectangle calls no hook by itself. The two changes wait for the loop, which
    // reports the last size once.
    EXPECT_EQ(hookLog, "");
    ws_ProcessPendingEvents(0);
    EXPECT_EQ(takeLog(), "size 200,60 ");
    set(30, 200, 60);
    // The second pass must find nothing left to report.
    ws_ProcessPendingEvents(0);
    ws_ProcessPendingEvents(0);
    EXPECT_EQ(takeLog(), "at 30 ");

    // Returns the previous setting, which is put back below. The change made in between must stay
    // unreported even though the loop runs after that.
    const bool before = wm_SkipResize(test.window, true);
    EXPECT_FALSE(before);
    set(30, 90, 60);
    wm_SkipResize(test.window, before);
    ws_ProcessPendingEvents(0);
    EXPECT_EQ(takeLog(), "");  // changes made by the owner are not reported

    // Both events are waiting when the loop runs, so the last one wins: 140 - 30 = 110 wide and 80
    // high.
    for (const zkrect& dragged : {zkrect{0, 30, 70, 130}, zkrect{0, 30, 80, 140}}) {
        UI_EventRecord event(test.window);
        event.initializeGeometry(&dragged);
        ws_InjectEvent(event);
    }
    ws_ProcessPendingEvents(0);
    EXPECT_EQ(takeLog(), "size 110,80 ");
}

TEST(Geometry, AResizedWindowKeepsItsPixels) {
    TestWindow test(20, 10);
    const Color_tag blue = {0, 0, 1, 0, 0, 0}, grey = {0.2, 0.2, 0.2, 0, 0, 0};
    wm_SetFGColorPtr(test.window, &blue);
    wm_SetBGColorPtr(test.window, &grey);
    const zkrect corner = {0, 0, 4, 4};
    wm_PaintRect(test.window, &corner);
    const zkrect larger = {0, 0, 30, 40};
    wm_SetWindowRect(test.window, &larger);
    EXPECT_TRUE(wm_IsExposePending(test.window));
    EXPECT_EQ(wm_ReadPixel(test.window, 3, 3), 0x0000ffu);
    // The new area is filled with the background colour: 0.2 * 255 = 51, which is 0x33 in each
    // channel.
    EXPECT_EQ(wm_ReadPixel(test.window, 39, 29), 0x333333u);
    // Right and bottom lie before left and top. The window becomes one pixel wide and high and
    // does not get a negative size.
    const zkrect upsideDown = {10, 10, -5, -5};
    wm_SetWindowRect(test.window, &upsideDown);
    zkrect now;
    wm_GetWindowRect(test.window, &now);
    EXPECT_EQ(now.right - now.left, 1);
    EXPECT_EQ(now.bottom - now.top, 1);
}

TEST(Screen, WithoutADisplayThereIsOneOrdinaryScreen) {
    EXPECT_FALSE(wm_GetWindowsShowing(nullptr));
    EXPECT_FALSE(create_root_window_wsd());
    EXPECT_EQ(ws_ScreenWidth(), 1280);
    EXPECT_EQ(ws_ScreenHeight(), 1024);
    EXPECT_EQ(wm_GetScreenDepth(nullptr), 24);
    int count = 0;
    const int visual = ws_GetAvailableVisuals(nullptr, &count)[0];
    EXPECT_EQ(count, 1);
    // The description of a visual can be turned back into its number; an unknown number or a text
    // without one gives -1.
    EXPECT_EQ(ws_VisualStringToInt(nullptr, ws_VisualDescription(nullptr, visual)), visual);
    EXPECT_EQ(ws_VisualStringToInt(nullptr, "0x99 (TrueColor)"), -1);
    EXPECT_EQ(ws_VisualStringToInt(nullptr, "none"), -1);
    TestWindow low, high;
    Point at = {60, 50};
    ws_WarpPointer(&at);
    // Both windows cover the point, and the one created last is on top until showing the other
    // raises it.
    EXPECT_EQ(ws_FindWindow(), high.window);
    wm_ShowWindow(low.window);
    EXPECT_EQ(ws_FindWindow(), low.window);
    at = {600, 50};
    ws_WarpPointer(&at);
    EXPECT_FALSE(ws_FindWindow());
}

}  // namespace
