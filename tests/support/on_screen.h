// Tests of widgets on a virtual display, with real pointer and key input. An X error or a warning of the toolkit fails
// the test. Make the program with screen_test(), and include this header last.
//
//   struct Button : OnScreen {};
//   TEST_F(Button, RunsItsCallback) {
//       it.run("n = 0; uicontrol('Position', [20 20 60 20], 'Callback', 'n = n + 1;');");
//       click(inFigure(50, 30));
//       EXPECT_EQ(it.number("n"), 1);
//   }
#pragma once

#include <string_view>

#include "include/figures.h"
#include "tests/platform/window/virtual_display.h"
#include "tests/support/test_host.h"

#include "platform/window/x11/toolkit.h"

#include <X11/XKBlib.h>
#include <X11/extensions/XTest.h>

inline VirtualDisplay virtualDisplay;  // before the host looks for one

// Starts with the figure f, of 400 by 300 pixels, which has the keyboard. No window manager runs.
class OnScreen : public testing::Test {
protected:
    struct ScreenPoint {
        int x, y;
    };
    struct SentPointer {
        ScreenPoint place{};
        unsigned buttons = 0;  // Button1Mask and so on
    };
    virtual void awaitPointer(const SentPointer&) {}  // for fixtures under which the server holds input back

    void SetUp() override {
        ASSERT_TRUE(virtualDisplay.running()) << "Xvfb is needed for these tests";
        ZJR_SetComplaintHook([](const char* text) { ADD_FAILURE() << text; });
        it.run("f = figure('Position', [101 201 400 300]);");
        movePointer({0, 0});
        ASSERT_TRUE(windowOf("f")) << "no window on the screen";
        giveKeyboardTo("f");
    }
    void TearDown() override {
        it.run("delete(get(0, 'Children'))");
        settle();
    }

    // Waits until all pending traffic between server, toolkit and figures has been handled.
    void settle() {
        for (int i = 0; i < 4 && ZJR_x_connected(); ++i) {
            XSync(display, False);
            it.run("drawnow");
        }
    }

    GObject_tag* objectOf(const std::string& expression) {
        return static_cast<GObject_tag*>(handle2pointer(it.number(expression)));
    }
    ZjrXWindow* windowOf(const std::string& figure) { return ZJR_RecToXWindow(gf_window(objectOf(figure))); }
    void giveKeyboardTo(const std::string& figure) {
        settle();
        XSetInputFocus(display, XtWindow(windowOf(figure)->shell), RevertToParent, CurrentTime);
        settle();
    }

    // A point of a widget or gadget, in fractions of its size from the top left corner.
    ScreenPoint inWidget(Widget widget, double across = 0.5, double down = 0.5) {
        settle();
        Dimension width = 0, height = 0;
        XtVaGetValues(widget, XmNwidth, &width, XmNheight, &height, nullptr);
        Position x = 0, y = 0;
        XtTranslateCoords(widget, Position(width * across), Position(height * down), &x, &y);
        return {x, y};
    }
    // A point in pixels as Position gives them: from the lower left corner, counted from 1.
    ScreenPoint inFigure(int x, int y, const std::string& figure = "f") {
        const ScreenPoint corner = inWidget(windowOf(figure)->work, 0, 1);
        return {corner.x + x - 1, corner.y - y};
    }
    uint32_t pixelAt(ScreenPoint point) {
        XImage* image = XGetImage(display, DefaultRootWindow(display), point.x, point.y, 1, 1, AllPlanes, ZPixmap);
        XColor color = {};
        color.pixel = XGetPixel(image, 0, 0);
        XDestroyImage(image);
        XQueryColor(display, DefaultColormap(display, DefaultScreen(display)), &color);  // on screens of any depth
        return uint32_t(color.red >> 8 << 16 | color.green >> 8 << 8 | color.blue >> 8);
    }

    void movePointer(ScreenPoint point) {
        XTestFakeMotionEvent(display, -1, point.x, point.y, CurrentTime);
        pointer_.place = point;
        awaitPointer(pointer_);
        settle();
    }
    void press(unsigned button = Button1) { changeButton(button, true); }
    void release(unsigned button = Button1) { changeButton(button, false); }
    void click(ScreenPoint point, unsigned button = Button1) {
        movePointer(point);
        press(button);
        release(button);
    }
    // Both clicks are sent at once, so that a slow machine cannot pull them apart.
    void doubleClick(ScreenPoint point) {
        movePointer(point);
        for (const bool down : {true, false, true, false}) XTestFakeButtonEvent(display, Button1, down, CurrentTime);
        awaitPointer(pointer_);
        settle();
    }

    void changeKey(KeySym symbol, bool down) {
        XTestFakeKeyEvent(display, XKeysymToKeycode(display, symbol), down, CurrentTime);
    }
    void pressKey(KeySym symbol, KeySym modifier = NoSymbol) {  // modifier: XK_Control_L, for example
        if (modifier != NoSymbol) changeKey(modifier, true);
        changeKey(symbol, true);
        changeKey(symbol, false);
        if (modifier != NoSymbol) changeKey(modifier, false);
        settle();
    }
    void type(std::string_view ascii) {
        for (const KeySym symbol : ascii) {
            const bool isPlain = XkbKeycodeToKeysym(display, XKeysymToKeycode(display, symbol), 0, 0) == symbol;
            pressKey(symbol, isPlain ? NoSymbol : XK_Shift_L);
        }
    }

    TestHost& it = host();
    Display* display = ZJR_GetRootDisplayInfo()->getXDisplay();

private:
    void changeButton(unsigned button, bool down) {
        XTestFakeButtonEvent(display, button, down, CurrentTime);
        const unsigned mask = Button1Mask << (button - Button1);
        pointer_.buttons = down ? pointer_.buttons | mask : pointer_.buttons & ~mask;
        awaitPointer(pointer_);
        settle();
    }

    SentPointer pointer_;
};
