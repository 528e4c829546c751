// Shows and hides the widgets of menus, and a figure's menu bar.
#include "figure/figure_data.h"
#include "include/figures.h"
#include "platform/window/window.h"

#include "peers/native/menus/menu_record.h"

using namespace qv;
using namespace qv::native;

namespace {

// The colours are copied and allocated each time the bar appears, and hide_figure_menubar frees
// them. Both functions first check whether the bar is managed, which keeps allocation and release
// in pairs.
void showMenuBar(GObject_tag* figure, ZjrXWindow& window) {
    if (XtIsManaged(window.menuBar)) return;
    const MenuColors shades(figure);
    for (size_t role = 0; role < shades.colors.size(); ++role)
        window.menuColors[role] = copy_ColorPtr(&shades.colors[role]);
    wm_AllocateFixedColors(window.window, window.menuColors, std::size(window.menuColors), window.colorTable);
    shades.resources().applyTo(window.menuBar);
    XtManageChild(window.menuBar);
    changeMenuBarCursor(figure, figureDataOf(figure).pointer);
    ZJR_QueueConfigureWindow(window.window);
}

// A menu without a separator contributes a null widget, which must not reach Xt.
void changeManagement(void (*change)(WidgetList, Cardinal), std::vector<Widget> widgets) {
    std::erase(widgets, nullptr);
    if (!widgets.empty()) change(widgets.data(), static_cast<Cardinal>(widgets.size()));
}

// The flag is set only when there is a submenu, so one that is created later is still attached,
// and just once.
void attachSubmenu(MenuWsd& record) {
    if (record.submenu && !std::exchange(record.submenuAttached, true))
        WidgetArguments{{XmNsubMenuId, record.submenu.get()}}.applyTo(record.item.get());
}

}  // namespace

// Changes are collected first and then made in two batches, so that the pane is not laid out anew
// for each item. The function then descends into the shown children that have submenus; hidden
// ones wait until they are shown.
void update_menu_children(GObject_tag* parent) {
    ZjrXWindow* window = xWindowOf(parent);
    if (!window) return;
    std::vector<Widget> toManage, toUnmanage;
    std::vector<GObject_tag*> shown;
    forEachChild(parent, [&](GObject_tag* child) {
        MenuWsd* record = get_menu_wsd(child);
        if (!record) return;
        const bool isShown = isShownMenu(child);
        if (isShown) shown.push_back(child);
        // Swaps in the new state and compares it with the old. A managed item that is now hidden
        // gives true against false and goes to toUnmanage; an unchanged one is left alone.
        if (std::exchange(record->managed, isShown) == isShown) return;
        std::vector<Widget>& changed = isShown ? toManage : toUnmanage;
        changed.insert(changed.end(), {record->separator.get(), record->item.get()});
    });
    changeManagement(XtUnmanageChildren, toUnmanage);
    changeManagement(XtManageChildren, toManage);

    if (MenuWsd* record = get_menu_wsd(parent)) attachSubmenu(*record);
    if (isFigureObject(parent)) {
        // The built-in menus keep the bar up even when the figure has no visible menu of its own.
        window->wantsBuiltinMenuBar || !shown.empty() ? showMenuBar(parent, *window)
                                                      : hide_figure_menubar(window->window);
        if (!toManage.empty() || !toUnmanage.empty()) ZJR_QueueConfigureWindow(window->window);
    }
    for (GObject_tag* child : shown)
        if (get_menu_wsd(child)->submenu) update_menu_children(child);
}

void hide_figure_menubar(WinRec* window) {
    ZjrXWindow* record = displayOpened() ? ZJR_RecToXWindow(window) : nullptr;
    if (!record || !XtIsManaged(record->menuBar)) return;
    XtUnmanageChild(record->menuBar);
    ZJR_QueueConfigureWindow(window);
    wm_DeallocateFixedColors(window, record->menuColors, std::size(record->menuColors), record->colorTable);
    for (Color_tag*& color : record->menuColors) destroy_ColorPtr(std::exchange(color, nullptr));
}

// The order matters: the update shows the bar and allocates its colours, without which
// createDefaultFigureMenuBar returns at once.
void completeMenus(GObject_tag* figure) {
    update_menu_children(figure);
    if (ZjrXWindow* window = xWindowOf(figure); window && window->wantsBuiltinMenuBar)
        createDefaultFigureMenuBar(window);
}

// Gives each top-level menu the sensitivity that its own Enable asks for, rather than enabling
// them all.
void restoreMenusAfterModal(GObject_tag* figure) {
    forEachChild(figure, [](GObject_tag* child) {
        if (ui::isMenu(child)) set_menu_sensitive(child, ui::menuOf(child).enable);
    });
}

// Before the bar is realized it has no X window that could take a cursor; showMenuBar calls this
// again after managing it.
void changeMenuBarCursor(GObject_tag* figure, int pointer) {
    const ZjrXWindow* window = xWindowOf(figure);
    if (!window || !XtIsRealized(window->menuBar)) return;
    const Cursor cursor =
        pointer == POINTER_CUSTOM ? window->customCursor : ZJR_PointerToCursor(window->display, pointer);
    ZJR_ChangeCursor(cursor, XtDisplay(window->menuBar), XtWindow(window->menuBar));
}
