// Keeps the texts of widgets on the screen while they change. The toolkit clears a widget, and draws it only after the
// server has answered: with an event that asks for the contents, and with the colour of each text. Until then there
// would be no text. So nothing is cleared during a change. After it the widget is cleared and drawn without a question
// in between, and the server shows the result at once.
#include <Xm/XmP.h>

#include <unordered_map>

#include "platform/window/x11/toolkit.h"

// Takes the place of Xlib's function, which the toolkit calls for each text. On usual displays, the number of a colour
// says it all.
int XQueryColor(Display* display, Colormap colors, XColor* color) {
    const int screen = DefaultScreen(display);
    const Visual* visual = DefaultVisual(display, screen);
    const bool isFixed = visual->c_class == TrueColor && colors == DefaultColormap(display, screen);
    if (!isFixed) return XQueryColors(display, colors, color, 1);
    const auto channel = [color](unsigned long mask) { return (color->pixel & mask) * 0xffff / mask; };
    color->red = channel(visual->red_mask);
    color->green = channel(visual->green_mask);
    color->blue = channel(visual->blue_mask);
    color->flags = DoRed | DoGreen | DoBlue;
    return 1;
}

namespace {

// The first request of the last drawing, for each widget that was drawn here
std::unordered_map<Widget, unsigned long>& drawings() {
    static auto& all = *new std::unordered_map<Widget, unsigned long>;
    return all;
}

XtEventDispatchProc usualDispatch = nullptr;

// Leaves out what the server had asked for before a drawing: smooth letters that are drawn twice look bold.
Boolean dispatchExpose(XEvent* event) {
    const auto drawn = drawings().find(XtWindowToWidget(event->xexpose.display, event->xexpose.window));
    if (drawn != drawings().end() && event->xexpose.serial < drawn->second) return True;
    return usualDispatch(event);
}

void forgetDrawing(Widget widget, XtPointer, XtPointer) { drawings().erase(widget); }

}  // namespace

void ZJR_HoldPicture(Widget widget) {
    if (XtIsRealized(widget)) XSetWindowBackgroundPixmap(XtDisplay(widget), XtWindow(widget), None);
}

void ZJR_DrawAtOnce(Widget widget) {
    const XtExposeProc draw = XtClass(widget)->core_class.expose;
    if (!XtIsRealized(widget) || !draw) return;
    Display* display = XtDisplay(widget);
    const XtEventDispatchProc present = XtSetEventDispatcher(display, Expose, dispatchExpose);
    if (present != dispatchExpose) usualDispatch = present;
    const unsigned long start = NextRequest(display);
    if (drawings().insert_or_assign(widget, start).second)
        XtAddCallback(widget, XmNdestroyCallback, forgetDrawing, nullptr);

    XEvent whole = {};
    whole.xexpose = {Expose, start, False, display, XtWindow(widget), 0, 0, XtWidth(widget), XtHeight(widget), 0};
    XSetWindowBackground(display, XtWindow(widget), widget->core.background_pixel);
    XClearWindow(display, XtWindow(widget));
    draw(widget, &whole, nullptr);
}
