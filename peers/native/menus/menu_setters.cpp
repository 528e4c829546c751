// Applies the properties of a menu to its widgets.
#include "peers/native/menus/menu_record.h"

#include <X11/StringDefs.h>
#include <Xm/ToggleB.h>

using namespace qv;
using namespace qv::native;
using ui::menuOf;

namespace {

// Until makeItem has run there is no item, so the resources join the list that makeWidgets put in
// `pending`. Afterwards they are set on the item at once. Nothing happens for a menu without a
// record.
void apply(GObject_tag* menu, const WidgetArguments& resources) {
    if (const MenuWsd* record = get_menu_wsd(menu)) setOrDefer(record->item.get(), record->pending, resources);
}

bool isInMenuBar(GObject_tag* menu) { return isFigureObject(ggo_parent(menu)); }

}  // namespace

void set_menu_label(GObject_tag* menu, const char* label) {
    const ZjrXWindow* window = xWindowOf(menu);
    if (!window) return;
    apply(menu, labelResources(label).add(XmNmnemonic, mnemonicSymbol(get_menu_mnemonic(menu))));
    if (isInMenuBar(menu)) ZJR_QueueConfigureWindow(window->window);  // the bar may wrap
}

// Motif has no accelerators on cascade buttons. The figure handles those.
bool hasWorkingAccelerator(GObject_tag* menu) {
    const MenuWsd* record = get_menu_wsd(menu);
    // True for a plain item inside a pulldown. An item that is still being made is null and gives
    // false.
    return record && record->item && XmIsToggleButton(record->item.get());
}

void set_menu_accelerator(GObject_tag* menu, char key) {
    const MenuWsd* record = get_menu_wsd(menu);
    const ZjrXWindow* window = xWindowOf(menu);
    // Entries with a submenu or in the menu bar are cascade buttons. The test reads `submenu` and
    // not the item, because makeWidgets calls this before the item exists but after the pulldown
    // does.
    if (record && window && !record->submenu && !isInMenuBar(menu)) apply(menu, acceleratorResources(*window, key));
}

void set_menu_checked(GObject_tag* menu, bool on) { apply(menu, {{XmNset, on ? XmSET : XmUNSET}}); }

void set_menu_separator(GObject_tag* menu, bool on) {
    if (const MenuWsd* record = get_menu_wsd(menu))
        WidgetArguments{{XmNseparatorType, on && menu->visible ? XmSHADOW_ETCHED_IN : XmNO_LINE}}.applyTo(
            record->separator.get());
}

void set_menu_shown(GObject_tag* menu, bool shown) {
    // The line follows the item: separator on and shown false gives no line.
    set_menu_separator(menu, shown && menuOf(menu).separator);
    if (ZjrXWindow* window = xWindowOf(menu)) window->nativeChildrenChanged = true;
}

// Behind a modal window the entries of the menu bar stay grey.
void set_menu_sensitive(GObject_tag* menu, bool on) {
    const MenuWsd* record = get_menu_wsd(menu);
    const ZjrXWindow* window = xWindowOf(menu);
    if (record && record->item && window && !(window->deactivated && isInMenuBar(menu)))
        XtSetSensitive(record->item.get(), on);
}

void set_menu_colors(GObject_tag* menu) {
    MenuWsd* record = get_menu_wsd(menu);
    if (!record) return;
    GObject_tag* figure = get_parent_figure(menu);
    MenuColors shades(figure);
    const Color_tag held[] = {shades.colors[MenuColors::topShadow], shades.colors[MenuColors::bottomShadow],
                              shades.select, shades.colors[MenuColors::background]};
    record->colors.hold(figure, held);

    // The menu's own foreground replaces the figure's after the shades were worked out, so the
    // shadows still come from the figure's colours.
    if (const Color_tag* own = menuOf(menu).foregroundColor.get()) shades.colors[MenuColors::foreground] = *own;
    const Color_tag& foreground = shades.colors[MenuColors::foreground];
    const WidgetArguments resources =
        shades.resources().add({{XmNhighlightColor, foreground}, {XmNselectColor, foreground}});
    apply(menu, resources);
    // While the menu is being made these two are still null and get nothing here. They are then
    // created with the same colours from the pending list.
    resources.applyTo(record->separator.get());
    resources.applyTo(record->submenu.get());
}
