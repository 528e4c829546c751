// Makes, remakes and destroys the widgets of one menu.
#include "ui/menus/menu_order.h"

#include "peers/native/menus/large_menus.h"
#include "peers/native/menus/menu_record.h"

#include <X11/StringDefs.h>
#include <Xm/CascadeB.h>
#include <Xm/RowColumn.h>
#include <Xm/SeparatoG.h>
#include <Xm/ToggleB.h>

using namespace qv;
using namespace qv::native;
using ui::menuOf;

namespace {

// `leaving` is still linked below the menu while it is being removed, so it has to be skipped, as
// do children that are no longer live.
bool hasChildMenus(GObject_tag* menu, const GObject_tag* leaving) {
    GObject_tag* child = firstChild(menu);
    while (child && (child == leaving || !goIsLiveObject(child))) child = nextSibling(child);
    return child != nullptr;
}

bool hasSiblingWithWidgets(GObject_tag* menu) {
    GObject_tag* sibling = firstChild(ggo_parent(menu));
    while (sibling && (sibling == menu || !get_menu_wsd(sibling))) sibling = nextSibling(sibling);
    return sibling != nullptr;
}

// Where the menu's first widget goes: before those of the next menu that has any.
int placeAmongWidgets(GObject_tag* menu) {
    // Menus without an item are passed over. If the next one has its separator at position 4 and
    // its item at 5, the answer is 4, so the new widgets go before both.
    for (GObject_tag* next = get_next_menu(menu); next; next = get_next_menu(next))
        if (const MenuWsd* record = get_menu_wsd(next); record && record->item)
            return resourceOf<short>(record->separator ? record->separator.get() : record->item.get(),
                                     XmNpositionIndex);
    return XmLAST_POSITION;
}

// Null while the parent has no pulldown.
Widget paneOf(GObject_tag* parent, const ZjrXWindow& window) {
    if (isFigureObject(parent)) return window.menuBar;
    const MenuWsd* record = get_menu_wsd(parent);
    return record ? record->submenu.get() : nullptr;
}

// Decides the widget class together with the pane: a submenu is a cascade button anywhere, a plain
// item is one just in the menu bar.
enum class Kind { plainItem, submenu };

void makeItem(GObject_tag* menu, Kind kind, ZjrXWindow& window, Widget pane, WidgetArguments& resources) {
    MenuWsd& record = *get_menu_wsd(menu);
    if (kind == Kind::submenu) {
        record.item.reset(resources.create(XmCreateCascadeButton, pane, " "));
        addObjectCallback(record.item.get(), XmNcascadingCallback, menu_cascading, menu);
        XtAddEventHandler(record.item.get(), ButtonReleaseMask, False, HandleBRelease, &window);
    } else if (pane == window.menuBar) {
        record.item.reset(resources.create(XmCreateCascadeButton, pane, " "));
        addObjectCallback(record.item.get(), XmNactivateCallback, menu_value_changed, menu);
    } else {
        // With XmNvisibleWhenOff False an unchecked item shows no indicator.
        record.item.reset(resources.add(XmNvisibleWhenOff, False).create(XmCreateToggleButton, pane, " "));
        addObjectCallback(record.item.get(), XmNvalueChangedCallback, menu_value_changed, menu);
    }
}

void makeWidgets(GObject_tag* menu, Kind kind, ZjrXWindow& window, Widget pane) {
    // The record comes first, because the setters below find it through get_menu_wsd.
    set_menu_wsd(menu, new MenuWsd);
    MenuWsd& record = *get_menu_wsd(menu);
    WidgetArguments resources = {{XtNmappedWhenManaged, True}, {XtNinitialResourcesPersistent, False}};
    // The setters called from here to the reset of `pending` add to this local list, so the item
    // is created with its properties already in place. The pointer must be cleared before the list
    // goes out of scope.
    record.pending = &resources;
    // Runs before the separator and the pulldown are made, because both are created from this list
    // and take their colours from it.
    set_menu_colors(menu);

    int place = placeAmongWidgets(menu);
    if (pane != window.menuBar) {
        const WidgetArguments line = {{XmNseparatorType, XmNO_LINE}, {XmNpositionIndex, place}};
        // Works on a copy, so that the line's type and position do not reach the item.
        record.separator.reset(WidgetArguments(resources).add(line).create(XmCreateSeparatorGadget, pane, "Separator"));
        // Puts the item right behind its separator: a separator at 4 gives an item at 5.
        // XmLAST_POSITION is a marker and not a place, so it must not be counted up; both widgets
        // are then appended in turn.
        if (place != XmLAST_POSITION) ++place;
    }
    // Made before the label and the other properties join the list, and before
    // set_menu_accelerator, which looks at `submenu`.
    if (kind == Kind::submenu) record.submenu.reset(createMenuPane(XmCreatePulldownMenu, window, pane, " ", resources));
    set_menu_label(menu, get_menu_label(menu));
    set_menu_checked(menu, menuOf(menu).checked);
    set_menu_accelerator(menu, menuOf(menu).accelerator[0]);
    record.pending = nullptr;
    makeItem(menu, kind, window, pane, resources.add(XmNpositionIndex, place));
    if (pane != window.menuBar) keepOnScreen(record.item.get());

    // From here on the setters need the finished item; called earlier, set_menu_sensitive would do
    // nothing.
    set_menu_sensitive(menu, menuOf(menu).enable);
    set_menu_shown(menu, isShownMenu(menu));
    // set_menu_sensitive leaves a menu bar entry of a deactivated window alone, so a new entry
    // gets its state here.
    if (window.deactivated && pane == window.menuBar) TurnWindowActive(record.item.get(), false);
}

// For the menus below that are rendered, but lost their widgets or had no pulldown to put them in.
void makeWidgetsBelow(GObject_tag* menu) {
    for (const ObjectRef& child : ui::menusInDisplayOrder(menu)) {
        if (!getDisplayManager(child.get()) || uimenuGetPosition(child.get()) != ui::derivedPosition) continue;
        // Does nothing for a child that has its widgets already. The next call then goes on below
        // it in either case.
        create_menu_widgets(child.get(), menu);
        makeWidgetsBelow(child.get());
    }
}

void destroy_menu_widgets(GObject_tag* menu) {
    if (!get_menu_wsd(menu)) return;
    // Children go first, since their widgets lie in this menu's pulldown. The descent stops at a
    // menu without a record.
    forEachChild(menu, destroy_menu_widgets);
    set_menu_wsd(menu, nullptr);
    if (ZjrXWindow* window = xWindowOf(menu)) window->nativeChildrenChanged = true;  // the menu bar may need less room
}

}  // namespace

void freeMenuWsd(MenuWsd* record) {
    // Members are destroyed in reverse order, so the pulldown goes before the item. The cascade
    // button must let go of it first, or it would refer to a destroyed widget.
    if (record->submenu) WidgetArguments{{XmNsubMenuId, nullptr}}.applyTo(record->item.get());
    delete record;
}

// Before they are destroyed one by one, since a pane arranges its items again after each that goes.
void hideMenusBelow(const MenuWsd& record) {
    std::vector<Widget> items = record.submenu ? childrenOfWidget(record.submenu.get()) : std::vector<Widget>();
    XtUnmanageChildren(items.data(), static_cast<Cardinal>(items.size()));
}

void create_menu_widgets(GObject_tag* menu, GObject_tag* parent) {
    ZjrXWindow* window = xWindowOf(parent);
    if (!window || get_menu_wsd(menu) || !takesMenuWsd(menu)) return;
    // A parent that was a plain item becomes a submenu here. If the rebuild is deferred, or the
    // parent has no widgets itself, there is still no pane and nothing is made.
    if (!paneOf(parent, *window)) rebuild_menu(parent);  // which makes the widgets of its children, too
    const Widget pane = paneOf(parent, *window);
    // Tested again, because the rebuild of the parent may have made this menu's widgets.
    if (pane && !get_menu_wsd(menu))
        makeWidgets(menu, hasChildMenus(menu, nullptr) ? Kind::submenu : Kind::plainItem, *window, pane);
}

void remove_menu_widgets(GObject_tag* menu) {
    GObject_tag* parent = ggo_parent(menu);
    destroy_menu_widgets(menu);
    const ZjrXWindow* window = xWindowOf(menu);
    if (!window || hasSiblingWithWidgets(menu)) return;
    // The menu is still linked to its parent, so it is passed as `leaving`. A parent losing its
    // one child thus counts none and turns into a plain item.
    if (!isFigureObject(parent))
        rebuild_menu(parent, menu);
    else if (!window->fileCascade)
        hide_figure_menubar(window->window);
}

void rebuild_menu(GObject_tag* menu, GObject_tag* leaving) {
    const MenuWsd* record = get_menu_wsd(menu);
    ZjrXWindow* window = xWindowOf(menu);
    // deferRebuild comes last because it may postpone the work, which makes sense just for a menu
    // that has widgets and is live.
    if (!record || !record->item || !window || !goIsLiveObject(menu) || deferRebuild(menu)) return;
    const bool needsSubmenu = hasChildMenus(menu, leaving);
    if (needsSubmenu == bool(record->submenu)) return;
    // Read before the widgets are destroyed, since `record` and its item cannot be used after
    // that.
    const Widget pane = XtParent(record->item.get());
    destroy_menu_widgets(menu);
    makeWidgets(menu, needsSubmenu ? Kind::submenu : Kind::plainItem, *window, pane);
    // Destroying the menu took the widgets of its descendants along. A menu that became a plain
    // item has no children to restore.
    if (needsSubmenu) makeWidgetsBelow(menu);
}
