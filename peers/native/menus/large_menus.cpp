#include "peers/native/menus/large_menus.h"

#include <algorithm>
#include <optional>

#include "platform/window/display_link.h"

#include <X11/IntrinsicP.h>

namespace {

// The item that was reached last. It may be gone when the time has come to move its menu.
struct {
    Display* display = nullptr;
    Window window = None;
    XtIntervalId timer = 0;
} reached;

// By how much a menu has to move along one side of the screen. Its edge may leave the screen: a pointer at the end of
// the screen has to be on an item.
int shiftFor(int item, int itemSize, int menu, int menuSize, int screenSize) {
    const int start = std::max(item - itemSize, menu), end = std::min(item + 2 * itemSize, menu + menuSize);
    return start < 0 ? -start : std::min(screenSize - end, 0);
}

// Where the pointer rested when the keyboard moved a menu under it.
std::optional<std::pair<int, int>> restingPointer;

void notePointer(Widget item, int x, int y) {
    Window root, child;
    int rootX, rootY, innerX, innerY;
    unsigned state;
    XQueryPointer(XtDisplay(item), XtWindow(item), &root, &child, &rootX, &rootY, &innerX, &innerY, &state);
    const bool isOnItem = rootX >= x && rootX < x + item->core.width && rootY >= y && rootY < y + item->core.height;
    restingPointer = isOnItem ? std::nullopt : std::optional(std::pair(rootX, rootY));
}

void moveMenu(XtPointer, XtIntervalId*) {
    reached.timer = 0;
    const Widget item = displayOpened() ? XtWindowToWidget(reached.display, reached.window) : nullptr;
    if (!item || !XtIsManaged(item)) return;
    const Widget pane = XtParent(item), shell = XtParent(pane);
    Position x, y, menuX, menuY;
    XtTranslateCoords(item, 0, 0, &x, &y);
    XtTranslateCoords(pane, 0, 0, &menuX, &menuY);
    const Screen* screen = XtScreen(item);
    Dimension edge = 0;
    XtVaGetValues(pane, XmNshadowThickness, &edge, nullptr);
    const int right = shiftFor(x, item->core.width, menuX + edge, pane->core.width - 2 * edge, WidthOfScreen(screen));
    const int down = shiftFor(y, item->core.height, menuY + edge, pane->core.height - 2 * edge, HeightOfScreen(screen));
    if (right == 0 && down == 0) return;
    notePointer(item, x, y);
    XtMoveWidget(shell, static_cast<Position>(shell->core.x + right), static_cast<Position>(shell->core.y + down));
}

// A pointer that rests at the edge of the screen reaches the next item with each move: the pause makes that readable.
void onReached(Widget item, XtPointer, XEvent* event, Boolean* goOn) {
    if (event->type != EnterNotify && event->type != FocusIn) return;
    if (event->type == EnterNotify && restingPointer == std::pair(event->xcrossing.x_root, event->xcrossing.y_root)) {
        *goOn = False;  // the keyboard's item stays the current one
        return;
    }
    if (event->type == EnterNotify) restingPointer.reset();
    constexpr int pause = 40;  // milliseconds
    reached.display = XtDisplay(item);
    reached.window = XtWindow(item);
    if (!reached.timer) reached.timer = XtAppAddTimeOut(XtWidgetToApplicationContext(item), pause, moveMenu, nullptr);
}

}  // namespace

void qv::native::keepOnScreen(Widget item) {
    XtAddEventHandler(item, EnterWindowMask | FocusChangeMask, False, onReached, nullptr);
}
