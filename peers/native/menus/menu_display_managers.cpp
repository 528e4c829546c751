// The display managers of menus and context menus in native figures. The menus of a context menu have managers but no
// widgets: see context_popup.cpp.
#include "figure/window/menu_updates.h"
#include "peers/native/menus/held_colors.h"
#include "peers/native/menus/menu_widgets.h"
#include "ui/display_managers/display_manager_factory.h"
#include "ui/menus/menu_display_manager.h"
#include "ui/menus/menu_order.h"
#include "ui/menus/uimenu.h"

using namespace qv;

namespace {

class NativeMenuParent : public UIMenuDisplayManager {
public:
    using UIMenuDisplayManager::UIMenuDisplayManager;

    DisplayManagerPtr createChildDisplayManager(QBInterface* child) override {
        return makeDisplayManager(graphicsObjectOf(child), Toolkit::native);
    }
};

// Owns the widget record of one menu. The record stays null for a menu inside a context menu, so
// the methods that need widgets test it first.
class UIMenuNativeDisplayManager final : public NativeMenuParent {
public:
    using NativeMenuParent::NativeMenuParent;

    void render(DisplayManager* parent) override {
        if (!placeAndAttach(parent)) return;
        GObject_tag* figure = get_parent_figure(getObject());
        if (!figure || !gf_MenuUpdateEnabled(figure->handle)) return;
        if (isPlaced()) {
            const MenuUpdateScope held(figure, false);
            holdForegroundColor();
            GObject_tag* owner = ggo_parent(getObject());
            // A menu gets widgets only directly under the figure or under a menu that has some. A
            // context menu has no record, so its items get none, and neither do their submenus,
            // level by level.
            if (owner == figure || get_menu_wsd(owner)) create_menu_widgets(getObject(), owner);
        } else {
            dqWarningMsgIdAndTxt("ZEVRA:qv:ndm_uimenu:InvalidUimenuPosition",
                                 "Invalid uimenu position - not rendering");
        }
        renderChildren();
    }

    // Works from the inside out: the children's widgets lie in this menu's pane and have to go
    // before it does.
    void unrender(DisplayManager*) override {
        if (widgets) hideMenusBelow(*widgets);
        unrenderChildren();
        foregroundColor_.release();
        if (widgets) remove_menu_widgets(getObject());
    }

    bool peerHandlesAccelerator() const override { return hasWorkingAccelerator(getObject()); }

    // The old colour is given back before the change and the new one allocated after it. The
    // release does not depend on the menu's colour, as the holder has its own copies.
    void foregroundColorChanging() override { foregroundColor_.release(); }
    void foregroundColorChanged() override {
        holdForegroundColor();
        set_menu_colors(getObject());
    }
    void enableChanged(int on) override { set_menu_sensitive(getObject(), on); }
    void separatorChanged(int on) override { set_menu_separator(getObject(), on); }
    void checkedChanged(int on) override { set_menu_checked(getObject(), on); }
    void visibleChanged(int on) override {
        if (widgets) set_menu_shown(getObject(), on);
    }
    void labelChanged() override {
        if (widgets) set_menu_label(getObject(), get_menu_label(getObject()));
    }
    void acceleratorChanged() override { set_menu_accelerator(getObject(), ui::menuOf(getObject()).accelerator[0]); }

    // The widgets are taken down before the menu changes its place among its siblings, and are
    // made again there. The object is tested once more after the reordering, before it is
    // rendered.
    void positionChanged() override {
        if (!ggo_parent(getObject())) return;
        if (widgets) unrender(nullptr);
        positionMenuAmongSiblings(getObject(), isInContextMenu());
        // The reordering does not render a menu that was already at the requested position.
        if (getObject() && isPlaced() && !widgets) render(getParentDisplayManager(getObject()));
    }

    std::unique_ptr<MenuWsd, Releaser<freeMenuWsd>> widgets;

private:
    void holdForegroundColor() {
        if (const Color_tag* color = ui::menuOf(getObject()).foregroundColor.get())
            foregroundColor_.hold(get_parent_figure(getObject()), {color, 1});
    }

    native::HeldColors foregroundColor_;
};

class UIContextMenuNativeDisplayManager final : public NativeMenuParent {
public:
    explicit UIContextMenuNativeDisplayManager(GObject_tag* menu) : NativeMenuParent(menu) { setInContextMenu(true); }

    // The children are rendered so that their managers are in place, though they make no widgets.
    void render(DisplayManager*) override {
        attachOnce();
        renderChildren();
    }
    // There is nothing to take down: show_context_menu makes the widgets and removes them before
    // it returns.
    void unrender(DisplayManager*) override {}
    void showAt(int x, int y) override { show_context_menu(getObject(), x, y); }

protected:
    ChildEvents childEvents() const override { return ChildEvents::added; }
};

const DisplayManagerEntry entries[] = {
    {Toolkit::native, &UIMENU_object, newManager<UIMenuNativeDisplayManager>},
    {Toolkit::native, &UICONTEXTMENU_object, newManager<UIContextMenuNativeDisplayManager>},
};

// The cast gives null for a menu whose manager is of another kind, and the functions below rely on
// that.
UIMenuNativeDisplayManager* nativeManagerOf(GObject_tag* menu) {
    return ui::isMenu(menu) ? dynamic_cast<UIMenuNativeDisplayManager*>(getDisplayManager(menu)) : nullptr;
}

}  // namespace

bool takesMenuWsd(GObject_tag* menu) { return nativeManagerOf(menu) != nullptr; }

// Null means either that the menu has no native manager or that it has no widgets at present.
// Callers have to expect both.
MenuWsd* get_menu_wsd(GObject_tag* menu) {
    const UIMenuNativeDisplayManager* manager = nativeManagerOf(menu);
    return manager ? manager->widgets.get() : nullptr;
}

// The manager takes ownership and frees the record it had; null just frees that one. Setting the
// same record again must do nothing, since reset would free the record and keep the pointer.
// Without a native manager the record is not taken, which takesMenuWsd can tell beforehand.
void set_menu_wsd(GObject_tag* menu, MenuWsd* record) {
    UIMenuNativeDisplayManager* manager = nativeManagerOf(menu);
    if (manager && manager->widgets.get() != record) manager->widgets.reset(record);
}
