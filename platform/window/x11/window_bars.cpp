// The menu bar and the tool bars of a window: rows above the drawing area, each as high as it needs to be at the
// window's width. The toolkit's own main window would take their room from the drawing area.
#include <Xm/RowColumn.h>
#include <Xm/XmP.h>

#include <algorithm>
#include <span>

#include "platform/window/x11/motif_peer.h"

namespace {

std::span<const Widget> childrenOf(Widget parent) {
    WidgetList children = nullptr;
    Cardinal count = 0;
    XtVaGetValues(parent, XmNchildren, &children, XmNnumChildren, &count, nullptr);
    return {children, count};
}

void carryOutRequests(Widget toolBar) {
    std::vector<Widget> toShow, toHide, toDelete;
    for (const Widget entry : childrenOf(toolBar)) {
        XtPointer request = nullptr;
        XtVaGetValues(entry, XmNuserData, &request, nullptr);
        const auto wanted = static_cast<BarEntry>(reinterpret_cast<intptr_t>(request));
        if (wanted == BarEntry::deleted) toDelete.push_back(entry);
        if (XtIsManaged(entry) != (wanted == BarEntry::shown))
            (wanted == BarEntry::shown ? toShow : toHide).push_back(entry);
    }
    XtChangeManagedSet(toHide.data(), static_cast<Cardinal>(toHide.size()), nullptr, nullptr, toShow.data(),
                       static_cast<Cardinal>(toShow.size()));
    for (const Widget entry : toDelete) XtDestroyWidget(entry);
}

std::vector<Widget> shownBars(const ZjrXWindow& record) {
    std::vector<Widget> bars;
    for (const Widget child : childrenOf(record.top)) {
        if (child == record.work) continue;
        if (child != record.menuBar) carryOutRequests(child);
        if (XtIsManaged(child)) bars.push_back(child);
    }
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

void requestEntry(Widget entry, BarEntry wanted) {
    XtVaSetValues(entry, XmNuserData, reinterpret_cast<XtPointer>(static_cast<intptr_t>(wanted)), nullptr);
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
