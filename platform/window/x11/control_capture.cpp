// Controls in a captured figure: they are windows of their own above the buffer, so their pixels come from the display.
// The server keeps all of them with the Composite extension. Without it, a control is black where something covers it,
// and missing where it lies outside the screen or its window is hidden.
#include <X11/Xutil.h>
#include <X11/extensions/Xcomposite.h>
#include <X11/extensions/shape.h>
#include <Xm/XmP.h>

#include <algorithm>
#include <optional>

#include "platform/window/display_link.h"
#include "platform/window/drawing/internals.h"
#include "platform/window/drawing/rectangles.h"
#include "platform/window/screens.h"
#include "platform/window/x11/motif_peer.h"

namespace {

bool hasComposite(Display* display) {
    int events = 0, errors = 0;
    return XCompositeQueryExtension(display, &events, &errors);
}

bool isViewable(Display* display, Window window, XWindowAttributes* attributes) {
    return XGetWindowAttributes(display, window, attributes) && attributes->map_state == IsViewable;
}

// The controls of a hidden or minimised window have no pixels. They get some while their drawing area lies in another
// window beside the screen, which window managers leave alone.
class BesideScreen {
public:
    explicit BesideScreen(Widget work) : work_(work) {
        XSetWindowAttributes attributes = {};
        attributes.override_redirect = True;
        place_ =
            XCreateWindow(display_, DefaultRootWindow(display_), -XtWidth(work) - 1, 0, XtWidth(work), XtHeight(work),
                          0, CopyFromParent, InputOutput, CopyFromParent, CWOverrideRedirect, &attributes);
        XMapWindow(display_, place_);
        XReparentWindow(display_, XtWindow(work), place_, 0, 0);
    }
    ~BesideScreen() {
        XReparentWindow(display_, XtWindow(work_), XtWindow(XtParent(work_)), work_->core.x, work_->core.y);
        XDestroyWindow(display_, place_);
    }
    BesideScreen(const BesideScreen&) = delete;

private:
    Widget work_;
    Display* display_ = XtDisplay(work_);
    Window place_ = 0;
};

zkrect readablePart(Widget work) {
    if (hasComposite(XtDisplay(work))) return {0, 0, XtHeight(work), XtWidth(work)};
    Position x = 0, y = 0;
    XtTranslateCoords(work, 0, 0, &x, &y);
    return {-y, -x, ws_ScreenHeight() - y, ws_ScreenWidth() - x};
}

void layOver(Display* display, Window control, const zkrect& readable, const zkrect& wanted, uint32_t* pixels) {
    XWindowAttributes place;
    if (!isViewable(display, control, &place)) return;
    // A container may cut off a part of it.
    int x = 0, y = 0, unused = 0;
    unsigned across = place.width, down = place.height, none = 0;
    XShapeQueryExtents(display, control, &unused, &x, &y, &across, &down, &unused, &unused, &unused, &none, &none);
    zkrect part = {place.y + y, place.x + x, place.y + y + int(down), place.x + x + int(across)};
    if (!guiSectRect(&part, &wanted, &part) || !guiSectRect(&part, &readable, &part)) return;
    const int width = part.right - part.left, height = part.bottom - part.top;
    if (width <= 0 || height <= 0) return;
    XImage* image =
        XGetImage(display, control, part.left - place.x, part.top - place.y, width, height, AllPlanes, ZPixmap);
    if (!image) return;  // the buffer's pixels stay
    const PixelFormat format(place.visual);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x)
            pixels[size_t(part.top - wanted.top + y) * (wanted.right - wanted.left) + (part.left - wanted.left + x)] =
                format.colorOf(XGetPixel(image, x, y));
    XDestroyImage(image);
}

}  // namespace

void keepPixelsOfControls(Widget work) {
    if (hasComposite(XtDisplay(work)))
        XCompositeRedirectSubwindows(XtDisplay(work), XtWindow(work), CompositeRedirectAutomatic);
}

void captureControls(WinRec* window, const zkrect& wanted, uint32_t* pixels) {
    const ZjrXWindow* record = displayOpened() ? ZJR_RecToXWindow(window) : nullptr;
    const std::vector<Window> controls = record ? ZJR_WindowsIn(record->work) : std::vector<Window>();
    if (controls.empty()) return;
    Display* display = XtDisplay(record->work);
    XWindowAttributes attributes;
    std::optional<BesideScreen> shown;
    if (!isViewable(display, XtWindow(record->work), &attributes) && hasComposite(display)) shown.emplace(record->work);
    collectDisplayExposes();  // new controls draw themselves
    for (const Window control : controls) layOver(display, control, readablePart(record->work), wanted, pixels);
}
