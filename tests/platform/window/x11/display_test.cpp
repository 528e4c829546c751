// The same windows on a display: what is on the screen is what is in the buffer, and real input reaches the hooks.
#include <gtest/gtest.h>

#include <cmath>
#include <fstream>
#include <thread>

#include "platform/core/core.h"
#include "platform/window/hidden_windows.h"
#include "platform/window/text/glyphs.h"
#include "platform/window/window.h"
#include "tests/platform/window/virtual_display.h"

#include <X11/Xutil.h>
#include <X11/keysym.h>
#include <Xm/Label.h>
#include "platform/window/x11/managed_window.h"
#include "platform/window/x11/toolkit.h"

namespace {

// Started by the first test that asks for it and shared by the rest, so a test that ends the
// server leaves none for those after it.
VirtualDisplay& server() {
    static VirtualDisplay display;
    return display;
}

// Hooks are plain function pointers and can't capture anything, so what they hear goes into a
// global.
std::string heard;
std::string takeHeard() { return std::exchange(heard, {}); }

struct DisplayedWindow {
    WinRec* window = wr_Create();
    WindowMethods* methods = wm_Create();
    DisplayedWindow(int left, int top, int width, int height) {
        swr_ObjectClass(window, WINOBJ_FIGURE);
        swr_Methods(window, methods);
        // The method table is complete before the window is created, so a draw that comes early
        // already finds its hook.
        methods->expose = drawScene;
        create_figure_window(window);
        wm_SetWindowTitle(window, "Scene");
        place(left, top, width, height);
    }
    ~DisplayedWindow() {
        // A test whose hook has destroyed the window sets the pointer to null so that it is not
        // destroyed twice. The method table goes last, since the window refers to it until then.
        if (window) {
            wm_DestroyWindow(window);
            wr_Destroy(window);
        }
        wm_Destroy(methods);
    }
    void place(int left, int top, int width, int height) const {
        const zkrect rect = {top, left, top + height, left + width};
        wm_SetWindowRect(window, &rect);
    }
    void show() const {
        wm_ShowWindow(window);
        // Waits until the window is really on the screen; a picture of the screen taken earlier
        // would show what was there before.
        ws_ProcessPendingEventsWaitForWindows(0);
        settle();
    }
    // Waits until all pending traffic between server, toolkit and layer has been handled.
    static void settle() {
        // One round is not enough: handling an event can send new requests, and their events
        // arrive only after the next XSync.
        for (int i = 0; i < 3; ++i) {
            XSync(ZJR_GetRootDisplayInfo()->getXDisplay(), False);
            ws_ProcessPendingEvents(0);
        }
    }
    static void drawScene(WinRec* window) {
        const Color_tag red = {1, 0, 0, 0, 0, 0}, blue = {0, 0.2, 0.9, 0, 0, 0};
        zkrect all;
        wm_GetDrawableRect(window, &all);
        wm_EraseRect(window, &all);
        wm_SetFGColorPtr(window, &red);
        const zkrect oval = {10, 10, all.bottom - 10, all.right - 10};
        wm_PaintOval(window, &oval);
        wm_SetFGColorPtr(window, &blue);
        // The lines run from the top edge to the mirrored place on the bottom edge, so they cross
        // in the middle and a shift in either direction would change many pixels.
        for (int x = 0; x < all.right; x += 7) {
            wm_MoveTo(window, x, 0);
            wm_LineTo(window, all.right - x, all.bottom - 1);
        }
        dqFont font;
        font.setSize(18);
        wm_SetWindowFont(window, &font);
        wm_SetTextAlignment(window, H_CENTER, V_MIDDLE);
        wm_MoveTo(window, all.right / 2, all.bottom / 2);
        wm_DrawString(window, "On the screen");
    }
    // Pixels of the screen inside the window that differ from its buffer.
    int differences() const {
        zkrect rect;
        wm_GetWindowRect(window, &rect);
        const int width = rect.right - rect.left, height = rect.bottom - rect.top;
        Display* display = ZJR_GetRootDisplayInfo()->getXDisplay();
        // Reads from the root window, so the image holds what is visible there, including other
        // windows that lie on top.
        XImage* image =
            XGetImage(display, DefaultRootWindow(display), rect.left, rect.top, width, height, AllPlanes, ZPixmap);
        // A negative count fails a comparison with 0, so a failed capture is not taken for a
        // match.
        if (!image) return -1;
        // Only the lower 24 bits are compared, since the remaining byte of a screen pixel carries
        // no colour.
        int count = 0;
        for (int y = 0; y < height; ++y)
            for (int x = 0; x < width; ++x) count += (XGetPixel(image, x, y) & 0xffffff) != wm_ReadPixel(window, x, y);
        XDestroyImage(image);
        return count;
    }
    void send(XEvent event, long mask) const { sendTo(ZJR_RecToXWindow(window)->work, event, mask); }
    static void sendTo(Widget widget, XEvent event, long mask) {
        // The event is a copy, so a caller can send the same one repeatedly and leave these two
        // fields unset.
        event.xany.display = XtDisplay(widget);
        event.xany.window = XtWindow(widget);
        // Goes through the server and comes back through the event loop, the way input from a user
        // does. The widget needs a window for this, so it has to be realized first.
        XSendEvent(XtDisplay(widget), XtWindow(widget), False, mask, &event);
    }
};

class OnDisplay : public testing::Test {
protected:
    void SetUp() override {
        // Starting the server also sets DISPLAY, so this has to come before the first call that
        // looks for a display. If either check fails, the body of the test is not run.
        ASSERT_TRUE(server().running()) << "Xvfb is needed for these tests";
        ASSERT_TRUE(wm_GetWindowsShowing(nullptr));
    }
};

TEST_F(OnDisplay, TheScreenShowsTheBufferPixelByPixel) {
    DisplayedWindow test(60, 50, 320, 240);
    test.show();
    EXPECT_EQ(test.differences(), 0);
    // Two blank pictures would match as well, so this makes sure that something was drawn.
    EXPECT_NE(wm_ReadPixel(test.window, 160, 120), 0xffffffu);

    test.place(100, 80, 411, 333);  // larger and elsewhere
    DisplayedWindow::settle();
    EXPECT_EQ(test.differences(), 0);

    DisplayedWindow cover(150, 100, 200, 200);
    cover.show();
    EXPECT_EQ(cover.differences(), 0);
    // The cover lies inside the window, so the screen shows the cover's pixels there while the
    // window's own buffer is unchanged.
    EXPECT_GT(test.differences(), 0);
    wm_HideWindow(cover.window);
    DisplayedWindow::settle();
    EXPECT_EQ(test.differences(), 0);  // repainted from the buffer, without the owner's help
}

TEST_F(OnDisplay, TheScreenIsSentOnlyWhatHasChanged) {
    DisplayedWindow test(60, 50, 320, 240);
    test.show();
    Display* display = ZJR_GetRootDisplayInfo()->getXDisplay();
    // The number of the next request rises with each request sent. If drawing the same scene again
    // leaves it as it is, nothing went to the server.
    const unsigned long before = NextRequest(display);
    wm_CauseExpose(test.window);
    wm_CommitUpdates(test.window);
    EXPECT_EQ(NextRequest(display), before);

    // What changes while the window is hidden reaches the screen through an expose.
    test.methods->expose = [](WinRec* window) {
        zkrect all;
        wm_GetDrawableRect(window, &all);
        wm_EraseRect(window, &all);
    };
    wm_HideWindow(test.window);
    wm_CauseExpose(test.window);
    // Draws the blank picture into the buffer while there is nothing on the screen to update.
    // Showing the window must then bring that picture and not the old scene.
    wm_CommitUpdatesEvenIfHidden(test.window);
    test.show();
    EXPECT_EQ(test.differences(), 0);
    test.methods->expose = DisplayedWindow::drawScene;
    wm_CauseExpose(test.window);
    wm_CommitUpdates(test.window);
    EXPECT_EQ(test.differences(), 0);

    // No expose follows if another program has mapped the hidden window.
    wm_HideWindow(test.window);
    // Goes straight to the server, past the layer, which still takes the window for hidden. The
    // later show finds it already mapped and gets no expose, yet the next changes must still reach
    // the screen.
    XMapWindow(display, XtWindow(ZJR_RecToXWindow(test.window)->shell));
    DisplayedWindow::settle();
    test.show();
    wm_CauseExpose(test.window);
    wm_CommitUpdates(test.window);
    EXPECT_EQ(test.differences(), 0);
}

TEST_F(OnDisplay, AFrameTakesItsRoomFromTheWindowWhoseOuterRectangleCounts) {
    for (const int mode : {0, 1}) {
        // Static so that the hook, which can't capture, may read it.
        static int kept;
        kept = mode;
        DisplayedWindow test(0, 0, 1, 1);
        test.methods->getPositionMode = [](WinRec*) { return kept; };
        // 300 wide and 200 high, at 200 from the left and 100 from the top.
        const zkrect wanted = {100, 200, 300, 500};
        wm_SetWindowOuterRect(test.window, &wanted);
        test.show();
        // As window managers do
        Display* display = ZJR_GetRootDisplayInfo()->getXDisplay();
        // The frame adds 1 pixel on the left, right and bottom and 20 above: 300 + 2 by 200 + 21.
        const Window frame = XCreateSimpleWindow(display, DefaultRootWindow(display), 200, 100, 302, 221, 0, 0, 0);
        XReparentWindow(display, XtWindow(ZJR_RecToXWindow(test.window)->shell), frame, 1, 20);
        XMapWindow(display, frame);
        DisplayedWindow::settle();
        zkrect inner;
        wm_GetWindowRect(test.window, &inner);
        // In mode 1 the outer rectangle is kept, so the frame takes its room from the inside: 300
        // - 2 = 298 and 200 - 21 = 179. In mode 0 the inside keeps its size.
        EXPECT_EQ(inner.right - inner.left, mode ? 298 : 300);
        EXPECT_EQ(inner.bottom - inner.top, mode ? 179 : 200);
        // Destroying a window destroys its children too, so the shell goes back to the root before
        // the frame goes.
        XReparentWindow(display, XtWindow(ZJR_RecToXWindow(test.window)->shell), DefaultRootWindow(display), 0, 0);
        XDestroyWindow(display, frame);
    }
}

size_t residentPages() {
    size_t total = 0, resident = 0;
    // The second number in this file is the memory in use, counted in pages.
    std::ifstream("/proc/self/statm") >> total >> resident;
    return resident;
}

TEST_F(OnDisplay, AHundredLivesOfAWindowLeaveNothingBehind) {
    DisplayedWindow cover(100, 100, 100, 100);
    const auto live = [&](int i) {
        DisplayedWindow test(60, 50, 300, 200);
        test.show();
        // The size differs from life to life, so buffers of many sizes come and go: 200 by 150 for
        // 0, 299 by 179 for 99.
        test.place(60, 50, 200 + i % 100, 150 + i % 70);
        DisplayedWindow::settle();
        wm_ShowWindow(cover.window);
        DisplayedWindow::settle();
        wm_HideWindow(cover.window);
        DisplayedWindow::settle();
        ASSERT_EQ(test.differences(), 0) << "life " << i;
    };
    // The first lives fill caches that stay for good. They are left out of the measurement, which
    // would otherwise take them for a leak.
    for (int i = 0; i < 20; ++i) live(i);
    const size_t before = residentPages();
    for (int i = 0; i < 100; ++i) live(i);
    // The cover is still alive, and it must be the one window left in the list.
    EXPECT_EQ(get_x_windows().size(), 1u);
#ifndef __SANITIZE_ADDRESS__                   // which keeps freed memory for a while
    EXPECT_LT(residentPages(), before + 500);  // 2 MB; leaking one buffer per window would be 24 MB
#endif
    (void)before;
}

TEST_F(OnDisplay, InputOnTheDisplayReachesTheHooks) {
    DisplayedWindow test(60, 50, 320, 240);
    test.methods->buttonDown = [](WinRec* window, UI_EventRecord* event) {
        // The point is reported on the screen: a press at (12, 34) in a window at (60, 50) is
        // heard as 72,84.
        const Point at = wm_get_event_point(window, event);
        heard += "down " + std::to_string(at.h) + "," + std::to_string(at.v) + " type " +
                 std::to_string(get_event_select_type(window, event)) + "; ";
    };
    test.methods->scrollWheel = [](WinRec* window, UI_EventRecord* event) {
        heard += "wheel " + std::to_string(get_event_scrollcount(window, event)) + "; ";
    };
    test.methods->keyDown = [](WinRec* window, UI_EventRecord* event) {
        heard += "key " + std::to_string(get_event_keycode(window, event)) + " char " +
                 std::to_string(get_event_char(window, event)) + " with " +
                 std::to_string(get_event_modifier_keys(window, event)) + "; ";
    };
    test.show();
    // Throws away what showing the window may have caused.
    takeHeard();
    XEvent event{};
    event.xbutton.type = ButtonPress;
    event.xbutton.x = 12;
    event.xbutton.y = 34;
    event.xbutton.time = 1000;
    // The presses follow each other by 50 ms, so the second counts as a double click (type 2) and
    // the third starts again with type 1. The third button gives 4, and shift with the first gives
    // 3. Buttons 4 and 5 are the wheel, -1 and 1. The order matters, because the type depends on
    // the press before.
    const struct {
        unsigned button, state;
        const char* expected;
    } presses[] = {
        {1, 0, "down 72,84 type 1; "}, {1, 0, "down 72,84 type 2; "},         {1, 0, "down 72,84 type 1; "},
        {3, 0, "down 72,84 type 4; "}, {1, ShiftMask, "down 72,84 type 3; "}, {4, 0, "wheel -1; "},
        {5, 0, "wheel 1; "},
    };
    for (const auto& press : presses) {
        event.xbutton.button = press.button;
        event.xbutton.state = press.state;
        event.xbutton.time += 50;
        test.send(event, ButtonPressMask);
        DisplayedWindow::settle();
        EXPECT_EQ(takeHeard(), press.expected);
    }
    XEvent key{};
    key.xkey.type = KeyPress;
    key.xkey.same_screen = True;
    Display* display = ZJR_GetRootDisplayInfo()->getXDisplay();
    // Shift is reported as 2 and control as 1. The character follows shift, 97 or 65 for the same
    // key, and is 0 for keys that write nothing.
    const struct {
        KeySym symbol;
        unsigned state;
        const char* expected;
    } keys[] = {
        {XK_a, 0, "key 10 char 97 with 0; "},   {XK_a, ShiftMask, "key 10 char 65 with 2; "},
        {XK_Left, 0, "key 78 char 0 with 0; "}, {XK_Return, ControlMask, "key 95 char 13 with 1; "},
        {XK_F5, 0, "key 41 char 0 with 0; "},
    };
    for (const auto& pressed : keys) {
        // Key codes differ from server to server, so the code is looked up for the symbol.
        key.xkey.keycode = XKeysymToKeycode(display, pressed.symbol);
        key.xkey.state = pressed.state;
        test.send(key, KeyPressMask);
        DisplayedWindow::settle();
        EXPECT_EQ(takeHeard(), pressed.expected);
    }
    // key still holds the last entry of the table, F5, which is why keys[4] is expected. Both
    // presses are waiting before the loop runs, and the hook hears one.
    test.send(key, KeyPressMask);
    test.send(key, KeyPressMask);
    DisplayedWindow::settle();
    EXPECT_EQ(takeHeard(), keys[4].expected) << "repeats of a key that is held down do not pile up";
    // With the pointer beside the window, the display sends its keys to the shell.
    const Widget shell = ZJR_RecToXWindow(test.window)->shell;
    XSetInputFocus(display, XtWindow(shell), RevertToParent, CurrentTime);
    DisplayedWindow::settle();
    // Sent to the shell and not to the work area, and the hook must hear it once all the same.
    DisplayedWindow::sendTo(shell, key, KeyPressMask);
    DisplayedWindow::settle();
    EXPECT_EQ(takeHeard(), keys[4].expected);
}

TEST_F(OnDisplay, APressThatIsWaitedForComesToTheOneWhoWaits) {
    // The timer callbacks can't capture the window, so they reach it through this pointer.
    static DisplayedWindow* shown;
    DisplayedWindow test(60, 50, 200, 100);
    shown = &test;
    test.methods->buttonDown = [](WinRec*, UI_EventRecord*) { heard += "hook "; };
    test.show();
    const auto press = [](XtPointer, XtIntervalId*) {
        XEvent event{};
        event.xbutton.type = ButtonPress;
        event.xbutton.button = 1;
        shown->send(event, ButtonPressMask);
    };
    // Ends the wait after three seconds if the press never arrives, so the test fails and does not
    // hang.
    const auto giveUp = [](XtPointer, XtIntervalId*) { utSetInterruptPending(1); };
    XtAppAddTimeOut(ZJR_GetAppContext(), 20, press, nullptr);
    const XtIntervalId patience = XtAppAddTimeOut(ZJR_GetAppContext(), 3000, giveUp, nullptr);
    const UI_EventRecord* event = ws_WaitForKeyOrButtonpress(test.window, nullptr);
    EXPECT_TRUE(event && event->getType() == UIEV_BUTTON_DOWN);
    // The press was handed to the waiting caller, so the hook may not get it as well.
    EXPECT_EQ(takeHeard(), "");
    // Without an event the timer has already run and its number is no longer valid. With one it
    // must be removed, or it would interrupt a later test.
    if (event) XtRemoveTimeOut(patience);
    utSetInterruptPending(0);
}

TEST_F(OnDisplay, TheCloseButtonAsksTheHookWhichMayDeleteTheWindow) {
    DisplayedWindow test(60, 50, 200, 100);
    // The hook frees the window and its record in the middle of the close, so the layer may not
    // use either of them after it returns.
    test.methods->closeWindow = [](WinRec* window) {
        heard += "close ";
        wm_DestroyWindow(window);
        wr_Destroy(window);
        return 1;
    };
    test.show();
    takeHeard();
    const ZjrXWindow* record = ZJR_RecToXWindow(test.window);
    Display* display = XtDisplay(record->shell);
    XEvent event{};
    // The message a window manager sends when its close button is pressed: a WM_PROTOCOLS message
    // whose first value is WM_DELETE_WINDOW. With format 32 the values are read from data.l.
    event.xclient.type = ClientMessage;
    event.xclient.window = XtWindow(record->shell);
    event.xclient.message_type = XInternAtom(display, "WM_PROTOCOLS", False);
    event.xclient.format = 32;
    event.xclient.data.l[0] = static_cast<long>(XInternAtom(display, "WM_DELETE_WINDOW", False));
    XSendEvent(display, XtWindow(record->shell), False, NoEventMask, &event);
    DisplayedWindow::settle();
    EXPECT_EQ(takeHeard(), "close ");
    // Keeps the destructor from destroying the window again; it still frees the method table.
    test.window = nullptr;
}

TEST_F(OnDisplay, LabelsFallBackForLettersThatTheirFontLacks) {
    dqFont named;
    named.setSize(20);
    DeviceFont* font = uiGetDeviceFont(nullptr, &named);
    XmFontList fonts = ZJR_CreateFontList(font, ZJR_GetRootDisplayInfo());
    for (const char* text :
         {"abc", "a \u2713 b", "\u05E9\u05DC\u05D5\u05DD", "\u05E9\n\u2713\u2713\u2713", "\u2713 \xE9"}) {
        const XmString string = ZJR_CreateString(text);
        // Takes the text after the line break, or the whole text if there is none, because npos +
        // 1 is 0. In the one text with two lines, the second with its three marks is the wider,
        // and the width of an XmString is that of its widest line.
        const std::string line = std::string(text).substr(std::string(text).find('\n') + 1);
        // measureRun counts in 64ths of a pixel.
        EXPECT_NEAR(XmStringWidth(fonts, string), measureRun(font, line) / 64.0, 3) << text;
        XmStringFree(string);
    }
    XmFontListFree(fonts);
}

TEST_F(OnDisplay, ATitleSurvivesBytesThatAreNotUtf8) {
    const DisplayedWindow test(60, 50, 200, 100);
    // The bytes E9 and B0 are not valid UTF-8 here. They are taken as Latin-1 and reach the window
    // manager as UTF-8.
    wm_SetWindowTitle(test.window, "Temp\xE9rature 5\xB0");
    const ZjrXWindow* record = ZJR_RecToXWindow(test.window);
    Display* display = XtDisplay(record->shell);
    for (const char* property : {"_NET_WM_NAME", "_NET_WM_ICON_NAME", "WM_NAME"}) {
        XTextProperty text;
        ASSERT_TRUE(XGetTextProperty(display, XtWindow(record->shell), &text, XInternAtom(display, property, False)));
        EXPECT_STREQ(reinterpret_cast<const char*>(text.value), "Température 5°") << property;
        XFree(text.value);
    }
}

TEST_F(OnDisplay, CursorsOfAllKindsAndAModalWindow) {
    DisplayedWindow test(60, 50, 200, 100), modal(300, 50, 100, 100);
    test.show();
    std::vector<double> cells(16 * 16, NAN);
    // Three kinds of cell are used: 1, 2 and not a number.
    cells[5] = 1;
    cells[6] = 2;
    wm_CreateCustomCursor(test.window, cells.data(), 16, 16, 3, 3);
    // Nothing is checked about the shapes; each number just has to be accepted. The custom cursor
    // is made first so that it exists whichever number asks for it.
    for (int pointer = 0; pointer <= 21; ++pointer) wm_ChangeCursor(test.window, pointer);
    const ZjrXWindow* record = ZJR_RecToXWindow(test.window);
    wm_SetWindowStyle(modal.window, 1);
    // A modal window that is not shown yet blocks nobody. The other window is blocked only while
    // it is visible.
    EXPECT_TRUE(XtIsSensitive(record->work));
    modal.show();
    EXPECT_FALSE(XtIsSensitive(record->work));
    const ZjrXWindow* modalRecord = ZJR_RecToXWindow(modal.window);
    EXPECT_TRUE(XtIsSensitive(modalRecord->work));

    // Gives the focus to the blocked window, as a click on its title bar might. The layer has to
    // pass it on to the modal one.
    XSetInputFocus(XtDisplay(record->shell), XtWindow(record->shell), RevertToParent, CurrentTime);
    DisplayedWindow::settle();
    Window focused = 0;
    int revertTo = 0;
    XGetInputFocus(XtDisplay(record->shell), &focused, &revertTo);
    EXPECT_EQ(focused, XtWindow(modalRecord->shell)) << "who reaches for the other one is shown what it waits for";
    wm_HideWindow(modal.window);
    EXPECT_TRUE(XtIsSensitive(record->work));
}

TEST_F(OnDisplay, ControlsHaveTheFontAskedForAndAreCaptured) {
    DisplayedWindow test(60, 50, 300, 100);
    test.show();
    dqFont large;
    large.setSize(30);
    DeviceFont* font = uiGetDeviceFont(test.window, &large);
    // Comes before ZJR_XftFontOf, which hands the system's form of this font to the label.
    ZJR_AllocateSystemFont(font);
    XmFontList list =
        XmFontListAppendEntry(nullptr, ZJR_CreateFontListEntry(ZJR_XftFontOf(font), ZJR_GetRootDisplayInfo()));
    XmString text = XmStringCreateLocalized(const_cast<char*>("Large label"));
    Widget label =
        XtVaCreateManagedWidget("label", xmLabelWidgetClass, ZJR_RecToXWindow(test.window)->work, XmNx, 20, XmNy, 10,
                                XmNbackground, 0xff00ff, XmNfontList, list, XmNlabelString, text, nullptr);
    // The label keeps its own copies of the string and the font list, so both can be freed once it
    // exists.
    XmStringFree(text);
    XmFontListFree(list);
    ZJR_SetTooltip(label, "What it is for");
    ZJR_ClearTooltip(label);
    DisplayedWindow::settle();
    Dimension width = 0;
    XtVaGetValues(label, XmNwidth, &width, nullptr);
    wm_SetWindowFont(test.window, &large);
    // The label was measured by the toolkit and the text by the layer. The tolerance covers the
    // margins around the label.
    EXPECT_NEAR(width, wm_StringWidth(test.window, "Large label"), 12);

    // One plane per colour, each 300 * 100 = 30000 bytes and stored column by column, so (21, 12)
    // is at 21 * 100 + 12 = 2112, at 32112 and at 62112.
    std::vector<uint8_t> planes(300 * 100 * 3);
    const zkrect all = {0, 0, 100, 300};
    wm_GetImageTrueColor(test.window, &all, planes.data());
    const auto captured = [&](int x, int y) {
        return planes[x * 100 + y] << 16 | planes[30000 + x * 100 + y] << 8 | planes[60000 + x * 100 + y];
    };
    // The label starts at (20, 10), so this is its background. It is not in the window's buffer;
    // the capture has to add it from the control.
    EXPECT_EQ(captured(21, 12), 0xff00ff);
    EXPECT_EQ(captured(299, 99), int(wm_ReadPixel(test.window, 299, 99)));

    SetCallbackFcn(
        label, [](void*) { heard += "called "; }, nullptr, nullptr);
    // The callback is not called at once but by the loop. That is what makes the next check
    // possible: a widget destroyed in between must take its waiting callback with it.
    EXPECT_EQ(takeHeard(), "");
    ws_ProcessPendingEvents(0);
    EXPECT_EQ(takeHeard(), "called ");
    SetCallbackFcn(
        label, [](void*) { heard += "too late "; }, nullptr, nullptr);
    XtDestroyWidget(label);
    ws_ProcessPendingEvents(0);
    EXPECT_EQ(takeHeard(), "");
}

TEST_F(OnDisplay, WhatWasNoQuestionIsAnsweredAfterAnyNumberOfQuestions) {
    ManagerQuestions questions(ZJR_GetRootDisplayInfo()->getXDisplay());
    // None of the questions is waited for, so a great many may be open, and having asked nothing
    // must still count as answered.
    for (int i = 0; i < 20'000; ++i) questions.ask();
    EXPECT_TRUE(questions.isAnswered(ManagerQuestions::noQuestion));
}

int programErrors = 0;
// Runs while the program starts, before a test has opened the display, so the layer finds this
// handler in place when it sets its own. The variable is there to make that happen.
const XErrorHandler beforeProgram = XSetErrorHandler([](Display*, XErrorEvent*) { return ++programErrors; });

TEST_F(OnDisplay, ErrorsOnConnectionsOfTheProgramReachItsHandler) {
    Display* ours = ZJR_GetRootDisplayInfo()->getXDisplay();
    Display* programs = XOpenDisplay(nullptr);
    for (Display* display : {ours, programs}) {
        // No window has this number, so mapping it is an error. The server reports errors late,
        // and XSync waits for the report.
        constexpr Window missing = 1;
        XMapWindow(display, missing);
        XSync(display, False);
        // The layer's own connection comes first and must leave the count at 0; the program's
        // connection then raises it to 1. The order of the two is part of the check.
        EXPECT_EQ(programErrors, display == programs);
    }
    XCloseDisplay(programs);
}

// Last, because there is no display afterwards.
TEST_F(OnDisplay, ZLosingTheDisplayKeepsTheProgramAndTheBuffers) {
    DisplayedWindow test(60, 50, 200, 100), hidden(0, 0, 100, 100);
    test.show();
    const uint32_t before = wm_ReadPixel(test.window, 100, 50);
    testing::internal::CaptureStderr();
    // Ends the server from another thread while the loop below is blocked waiting for events.
    std::thread loss([] {
        usleep(30'000);
        server().stop();
    });
    raise(SIGPIPE);  // as a write to the display does if it is lost just then
    // The loss comes while the event loop waits. The library may be on any thread.
    std::thread([] {
        while (ZJR_x_connected()) ws_ProcessOneEventBlocking();
    }).join();
    loss.join();
    // Without a display these calls have nothing to wait for, and each of them has to return.
    for (int i = 0; i < 3; ++i) {
        wm_CauseExpose(test.window);
        ws_ProcessPendingEvents(0);
        ws_ProcessOneEventBlocking();
    }
    // The whole output is compared, so the loss is reported once, however often the loop runs
    // afterwards.
    EXPECT_EQ(testing::internal::GetCapturedStderr(), "The connection to the display was lost.\n");
    EXPECT_FALSE(ZJR_x_connected());
    EXPECT_EQ(wm_ReadPixel(test.window, 100, 50), before);
    // The buffer has to grow and be drawn without a server too. (250, 200) is the middle of the
    // new size, where the scene leaves no white.
    test.place(0, 0, 500, 400);
    wm_CommitUpdates(test.window);
    EXPECT_NE(wm_ReadPixel(test.window, 250, 200), 0xffffffu);

    const auto start = std::chrono::steady_clock::now();
    wm_ShowWindow(hidden.window);
    ws_ProcessPendingEventsWaitForWindows(0);
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(1)) << "waits for a display that is gone";
}

}  // namespace
