// Controls in a captured figure: they are windows of their own above the buffer, so their pixels come from the display.
#include <X11/StringDefs.h>
#include <X11/Xutil.h>

#include <algorithm>

#include "platform/window/display_link.h"
#include "platform/window/drawing/internals.h"
#include "platform/window/drawing/rectangles.h"
#include "platform/window/screens.h"
#include "platform/window/x11/motif_peer.h"

namespace {

zkrect placeInWork(Widget control) {
    Position x = 0, y = 0;
    Dimension width = 0, height = 0;
    XtVaGetValues(control, XtNx, &x, XtNy, &y, XtNwidth, &width, XtNheight, &height, nullptr);
    return {y, x, y + height, x + width};
}

// What lies outside the screen cannot be read.
zkrect screenPart(Widget work) {
    Position x = 0, y = 0;
    XtTranslateCoords(work, 0, 0, &x, &y);
    return {-y, -x, ws_ScreenHeight() - y, ws_ScreenWidth() - x};
}

void layOver(Widget control, const zkrect& visible, const zkrect& wanted, uint32_t* pixels) {
    const zkrect place = placeInWork(control);
    zkrect part;
    if (!guiSectRect(&place, &wanted, &part) || !guiSectRect(&part, &visible, &part)) return;
    const int width = part.right - part.left, height = part.bottom - part.top;
    if (width <= 0 || height <= 0) return;
    XImage* image = XGetImage(XtDisplay(control), XtWindow(control), part.left - place.left, part.top - place.top,
                              width, height, AllPlanes, ZPixmap);
    if (!image) return;  // the buffer's pixels stay
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x)
            pixels[size_t(part.top - wanted.top + y) * (wanted.right - wanted.left) + (part.left - wanted.left + x)] =
                XGetPixel(image, x, y) & 0xffffff;
    XDestroyImage(image);
}

}  // namespace

void captureControls(WinRec* window, const zkrect& wanted, uint32_t* pixels) {
    const ZjrXWindow* record = displayOpened() ? ZJR_RecToXWindow(window) : nullptr;
    if (!record || !record->shown) return;
    WidgetList children = nullptr;
    Cardinal count = 0;
    XtVaGetValues(record->work, XtNchildren, &children, XtNnumChildren, &count, nullptr);
    const std::vector<Widget> controls(children, children + count);
    const zkrect visible = screenPart(record->work);
    for (Widget control : controls) {
        XWindowAttributes attributes;
        if (XtIsWidget(control) && XtIsRealized(control) && XtIsManaged(control) &&
            XGetWindowAttributes(XtDisplay(control), XtWindow(control), &attributes) &&
            attributes.map_state == IsViewable)
            layOver(control, visible, wanted, pixels);
    }
}
