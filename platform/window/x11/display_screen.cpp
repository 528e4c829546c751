// Queries about the display's screen and pointer.
#include "platform/window/display_link.h"

#include <X11/Xutil.h>
#include <X11/extensions/Xrandr.h>

#include <cstdio>
#include <cstring>

#include "platform/core/format_text.h"
#include "platform/window/screens.h"
#include "platform/window/x11/managed_window.h"
#include "platform/window/x11/toolkit.h"

namespace {

// Answers questions about the default screen of the toolkit's root display and about its pointer.
// Each query fetches the display anew and gives an empty result while there is none. The screen's
// size, depth, resolution and visuals are read once and then kept, whereas the monitors and the
// pointer are asked of the server at each call. The window under the pointer is looked for among
// the widgets first and by position after that.
Display* rootDisplay() { return ZJR_GetRootDisplayInfo()->getXDisplay(); }

std::string describe(const XVisualInfo& visual) {
    char text[120];
    std::snprintf(text, sizeof text, "0x%lx (TrueColor, depth %d, RGB mask 0x%lx 0x%lx 0x%04lx)", visual.visualid,
                  visual.depth, visual.red_mask, visual.green_mask, visual.blue_mask);
    return text;
}

// The default visual goes to the front and the others keep the server's order: 0x21, 0x22, 0x23
// with default 0x22 become 0x22, 0x21, 0x23. The result has at least one entry, because a screen
// without TrueColor visuals yields its default visual with an empty description.
std::vector<std::pair<int, std::string>> trueColorVisuals(Display* display) {
    XVisualInfo wanted{};
    wanted.screen = DefaultScreen(display);
    wanted.c_class = TrueColor;
    int count = 0;
    XVisualInfo* found = XGetVisualInfo(display, VisualScreenMask | VisualClassMask, &wanted, &count);
    std::vector<std::pair<int, std::string>> visuals;
    const VisualID first = XVisualIDFromVisual(DefaultVisual(display, DefaultScreen(display)));
    for (int i = 0; i < count; ++i)
        visuals.insert(found[i].visualid == first ? visuals.begin() : visuals.end(),
                       {static_cast<int>(found[i].visualid), describe(found[i])});
    if (found) XFree(found);
    if (visuals.empty()) visuals.emplace_back(static_cast<int>(first), "");
    return visuals;
}

// A missing Xft.dpi leaves the value at 0, which falls out of the accepted range like any absurd
// setting: "144" gives 144, but "5" gives 96.
double resolutionOf(Display* display) {
    const char* setting = XGetDefault(display, "Xft", "dpi");
    double value = 0;
    if (setting) core::readReal(setting, setting + std::strlen(setting), value);
    return value >= 20 && value <= 1000 ? value : 96;
}

WinRec* windowAt(Display* display, Window child) {
    // Under a window manager the shell is a descendant of the frame, so descend through the windows under the pointer.
    while (child) {
        // Xt knows only the widgets of this process, so a window manager's frame yields null here
        // and the loop goes one level deeper.
        if (Widget widget = XtWindowToWidget(display, child)) {
            while (XtParent(widget) && !XtIsShell(widget)) widget = XtParent(widget);
            const ZjrXWindow* found = shell_to_x_window(widget);
            return found ? found->window : nullptr;
        }
        Window root, next = 0;
        int x, y, wx, wy;
        unsigned mask;
        if (!XQueryPointer(display, child, &root, &next, &x, &y, &wx, &wy, &mask)) return nullptr;
        // Without a child under the pointer this is None, which ends the loop.
        child = next;
    }
    return nullptr;
}

}  // namespace

const DisplayScreen* displayScreen() {
    Display* display = rootDisplay();
    if (!display) return nullptr;
    // Initialized at the first call that has a display, as the null case has returned before.
    // Later changes of the screen do not show up in it.
    static DisplayScreen screen = [&] {
        const int number = DefaultScreen(display), width = DisplayWidth(display, number),
                  height = DisplayHeight(display, number);
        return DisplayScreen{width, height, DefaultDepth(display, number), resolutionOf(display),
                             trueColorVisuals(display)};
    }();
    return &screen;
}

std::vector<zkrect> displayMonitors() {
    Display* display = rootDisplay();
    if (!display) return {};
    std::vector<zkrect> monitors;
    int event, error, count = 0;
    if (XRRQueryExtension(display, &event, &error))
        if (XRRMonitorInfo* found = XRRGetMonitors(display, DefaultRootWindow(display), True, &count)) {
            // The rectangle's order is top, left, bottom, right: a monitor of 1920 by 1080 at x
            // 1920, y 0 becomes {0, 1920, 1080, 3840}.
            for (int i = 0; i < count; ++i)
                monitors.push_back({found[i].y, found[i].x, found[i].y + found[i].height, found[i].x + found[i].width});
            XRRFreeMonitors(found);
        }
    // Without RandR, or if it reports no monitor, the root window counts as a single one.
    XWindowAttributes screen;
    if (monitors.empty() && XGetWindowAttributes(display, DefaultRootWindow(display), &screen))
        monitors.push_back({0, 0, screen.height, screen.width});
    return monitors;
}

std::optional<DisplayPointer> displayPointer() {
    if (!displayOpened()) return std::nullopt;
    Display* display = rootDisplay();
    Window root, child = 0;
    int x = 0, y = 0, wx, wy;
    unsigned mask = 0;
    if (!XQueryPointer(display, DefaultRootWindow(display), &root, &child, &x, &y, &wx, &wy, &mask))
        return std::nullopt;
    WinRec* under = windowAt(display, child);
    if (!under && child) {  // a Java frame has no widgets, so find it by position
        WinRec* top = topWindowAt({static_cast<int16_t>(y), static_cast<int16_t>(x)});
        // A window that has widgets would have been found by windowAt if it were visible there, so
        // a match by position alone means that something else covers it.
        if (!ZJR_RecToXWindow(top)) under = top;
    }
    return DisplayPointer{x, y, (mask & (Button1Mask | Button2Mask | Button3Mask)) != 0, under};
}

void warpDisplayPointer(int x, int y) {
    if (Display* display = displayOpened() ? rootDisplay() : nullptr) {
        XWarpPointer(display, None, DefaultRootWindow(display), 0, 0, 0, 0, x, y);
        // The request would otherwise wait in Xlib's buffer until something else sends it.
        XFlush(display);
    }
}

bool displayHasExtension(const char* name) {
    Display* display = rootDisplay();
    int opcode, event, error;
    return display && XQueryExtension(display, name, &opcode, &event, &error);
}

std::string nameOfWindowManager() {
    Display* display = rootDisplay();
    return display ? managerName(display) : "";
}
