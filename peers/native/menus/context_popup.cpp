// A context menu on the screen. Its widgets are made each time it pops up, and exist only that long.
#include <cstdlib>

#include "platform/window/display_link.h"
#include "platform/window/events/events.h"
#include "ui/menus/menu_order.h"

#include "peers/native/menus/large_menus.h"
#include "peers/native/menus/menu_record.h"

#include <Xm/CascadeB.h>
#include <Xm/MenuShell.h>
#include <Xm/RowColumn.h>
#include <Xm/Separator.h>
#include <Xm/ToggleB.h>

// Whether a menu follows the keyboard. It is exported, but in no installed header.
extern "C" void _XmSetMenuTraversal(Widget, Boolean on);

using namespace qv;
using namespace qv::native;

namespace {

void add_popup_items(GObject_tag* parent, Widget pane, const WidgetArguments& colors, const ZjrXWindow& window) {
    for (const ObjectRef& child : ui::menusInDisplayOrder(parent)) {
        ui::Menu& menu = ui::menuOf(child.get());
        if (!menu.visible) continue;
        if (menu.separator) XtManageChild(colors.create(XmCreateSeparator, pane, "Seperator"));
        WidgetArguments resources = labelResources(get_menu_label(&menu));
        resources.add(colors).add(XmNmnemonic, mnemonicSymbol(get_menu_mnemonic(&menu)));
        Widget item = nullptr;
        if (firstChild(&menu)) {
            const Widget pulldown = createMenuPane(XmCreatePulldownMenu, window, pane, " ", colors);
            item = resources.add(XmNsubMenuId, pulldown).create(XmCreateCascadeButton, pane, "Cascade");
            add_popup_items(&menu, pulldown, colors, window);
        } else {
            resources.add({{XmNvisibleWhenOff, False}, {XmNset, menu.checked ? XmSET : XmUNSET}});
            item = resources.create(XmCreateToggleButton, pane, "Toggle");
            addObjectCallback(item, XmNvalueChangedCallback, menu_value_changed, &menu);
        }
        keepOnScreen(item);
        XtSetSensitive(item, menu.enable);
        XtManageChild(item);
    }
}

// The release that ends the click which opened the menu chooses nothing. One at the end of a drag does.
bool endsOpeningClick(const XButtonEvent& release, int x, int y) {
    constexpr int tremor = 4;  // pixels
    return std::abs(release.x_root - x) <= tremor && std::abs(release.y_root - y) <= tremor;
}

// The click has raised its figure, too, and some window managers do that only now and cover the menu.
void raiseAgain(Widget shell, XtPointer, XEvent* event, Boolean*) {
    if (event->type != VisibilityNotify || event->xvisibility.state == VisibilityUnobscured) return;
    XtRemoveEventHandler(shell, VisibilityChangeMask, False, raiseAgain, nullptr);  // once: others may insist, too
    XRaiseWindow(XtDisplay(shell), XtWindow(shell));
}

// The menu has grabbed the keyboard. But keys name the window that has the focus, and some window managers give that to
// the clicked figure only now.
void sendKeysTo(Widget popup, XEvent& event) {
    if (event.type != KeyPress && event.type != KeyRelease) return;
    Widget shell = XtWindowToWidget(event.xkey.display, event.xkey.window);
    while (shell && !XtIsShell(shell)) shell = XtParent(shell);
    if (shell && XtClass(shell) != xmMenuShellWidgetClass) event.xkey.window = XtWindow(popup);
}

void runPopup(const WidgetHandle& shell, Widget popup, int x, int y) {
    bool hasSeenButton = false;
    // A window manager may pass a click on only when the button is up again. Then no release follows.
    if (const auto pointer = displayPointer(); pointer && !pointer->buttonDown) _XmSetMenuTraversal(popup, True);
    for (XEvent event; shell && XtIsManaged(popup) && ZJR_NextEvent(&event);) {
        sendKeysTo(popup, event);
        const bool isFirstRelease = event.type == ButtonRelease && !hasSeenButton;
        hasSeenButton |= event.type == ButtonPress || event.type == ButtonRelease;
        // The menu's grab freezes the pointer after a button event, so a dropped release has to thaw it.
        if (!isFirstRelease || !endsOpeningClick(event.xbutton, x, y)) {
            ZJR_DispatchEvent(&event);
            continue;
        }
        XAllowEvents(event.xany.display, SyncPointer, CurrentTime);
        _XmSetMenuTraversal(popup, True);  // until the button is up, a menu ignores the keyboard
    }
}

}  // namespace

void show_context_menu(GObject_tag* contextMenu, int x, int y) {
    ZjrXWindow* window = xWindowOf(contextMenu);
    if (!window || window->contextMenuUp) return;
    const ObjectRef menu(contextMenu), figure(get_parent_figure(contextMenu));
    const std::vector<ObjectRef> items = ui::menusInDisplayOrder(contextMenu);
    if (std::ranges::none_of(items, [](const ObjectRef& item) { return item.get()->visible; }))
        return goContextMenuActivated(contextMenu, 0);

    const MenuColors shades(figure.get());
    HeldColors held;
    held.hold(figure.get(), shades.colors);
    const WidgetArguments colors = shades.resources().add(XmNselectColor, shades.colors[MenuColors::foreground]);
    const Widget popup = createMenuPane(XmCreatePopupMenu, *window, window->popupParent, "popup", colors);
    const WidgetHandle shell(XtParent(popup));
    add_popup_items(contextMenu, popup, colors, *window);

    XtAddEventHandler(XtParent(popup), VisibilityChangeMask, False, raiseAgain, nullptr);
    XButtonPressedEvent place = {};
    place.type = ButtonPress;
    place.x_root = x;
    place.y_root = y;
    XmMenuPosition(popup, &place);
    XtManageChild(popup);
    ZJR_reset_double_click_timer();  // the click that opened it is not the first half of a double click
    window->contextMenuUp = true;
    ClearButtondownOwner();
    runPopup(shell, popup, x, y);

    if (shell) XtUnmanageChild(popup);
    if (ZjrXWindow* still = xWindowOf(figure.get())) still->contextMenuUp = false;
    if (menu) goContextMenuActivated(menu.get(), 0);
}
