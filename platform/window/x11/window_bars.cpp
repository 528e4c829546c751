// The menu bar and the tool bars of a window: rows above the drawing area, each as high as it needs to be at the
// window's width. The toolkit's own main window would take their room from the drawing area.
#include <Xm/RowColumn.h>
#include <Xm/XmP.h>

#include <algorithm>

#include "platform/window/x11/motif_peer.h"

namespace {

std::vector<Widget> shownBars(const ZjrXWindow& record) {
    WidgetList children = nullptr;
    Cardinal count = 0;
    XtVaGetValues(record.top, XmNchildren, &children, XmNnumChildren, &count, nullptr);
    std::vector<Widget> bars;
    std::copy_if(children, children + count, std::back_inserter(bars),
                 [&](Widget child) { return child != record.work && XtIsManaged(child); });
    return bars;
}

int heightAtWidth(Widget bar, int width) {
    constexpr int tallest = 4096;  // the sum of all bars has to fit 16 bits
    const Dimension before = XtWidth(bar);
    XtResizeWidget(bar, width, XtHeight(bar), 0);  // a menu bar wraps at its current width, not the queried one
    XtWidgetGeometry asked = {}, preferred = {};
    asked.request_mode = CWWidth;
    asked.width = static_cast<Dimension>(width);
    XtQueryGeometry(bar, &asked, &preferred);
    XtResizeWidget(bar, before, XtHeight(bar), 0);
    return std::clamp<int>(preferred.height, 1, tallest);
}

}  // namespace

Widget createBar(const ZjrXWindow& record, BarKind kind) {
    return XtVaCreateWidget(kind == BarKind::menus ? "menuBar" : "toolBar", xmRowColumnWidgetClass, record.top,
                            XmNrowColumnType, kind == BarKind::menus ? XmMENU_BAR : XmWORK_AREA, XmNorientation,
                            XmHORIZONTAL, XmNresizeWidth, False, XmNwidth, XtWidth(record.top), XmNheight, 1,
                            XmNmarginHeight, 2, nullptr);
}

int heightOfBars(const ZjrXWindow& record, int width) {
    int height = 0;
    for (const Widget bar : shownBars(record)) height += heightAtWidth(bar, width);
    return height;
}

int arrangeBars(const ZjrXWindow& record) {
    const int width = XtWidth(record.top);
    int y = 0;
    for (const Widget bar : shownBars(record)) {
        const int height = heightAtWidth(bar, width);
        XtConfigureWidget(bar, 0, y, width, height, 0);
        y += height;
    }
    XtConfigureWidget(record.work, 0, y, width, std::max(1, XtHeight(record.top) - y), 0);
    return y;
}
