// The display manager of a menu in a Java frame. A menu in the bar gets its peer when the figure rebuilds its menus at
// a commit; any other one when the menu, context menu or drop-down above it is about to open.
#include "figure/figure_data.h"
#include "figure/input/posted_input.h"
#include "figure/window/menu_updates.h"
#include "include/property_access.h"
#include "peers/java/menus/java_menu_parent.h"
#include "peers/java/menus/menu_peer_methods.h"
#include "peers/java/peer_event.h"
#include "peers/java/posted_peer_input.h"
#include "ui/display_managers/display_manager_factory.h"
#include "ui/menus/uimenu.h"

using namespace qv;
using namespace qv::javaPeers;

namespace {

// In the order in which the peer unpacks them after the colour.
constexpr const char* packedSwitches[] = {"Checked", "Enable", "Separator", "Visible"};

GObject_tag* holderOfTree(GObject_tag* menu) {
    while (ui::isMenu(menu)) menu = ggo_parent(menu);
    return menu;
}

java::Method& additionTo(const GObject_tag* parent) {
    if (ui::isMenu(parent)) return menuPeer::addToMenu;
    if (parent && parent->classId == UICONTEXTMENU_object) return menuPeer::addToContextMenu;
    return isSplitTool(parent) ? menuPeer::addToSplitTool : menuPeer::addToFigure;
}

// Peers can only be appended, so the entries after a menu are added again. The next menu does the same for the rest.
void moveFollowersBehind(GObject_tag* menu, DisplayManager* owner) {
    for (QBInterface* i = qbiGetPreviousSibling(menu->qbi); i; i = qbiGetPreviousSibling(i)) {
        GObject_tag* follower = graphicsObjectOf(i);
        if ((!ui::isMenu(follower) && !isToolObject(follower)) || !javaPeerOf(follower)) continue;
        javaViewOf(getDisplayManager(follower))->attachPeer(owner);
        if (ui::isMenu(follower)) return;
    }
}

class UIMenuJavaDisplayManager final : public JavaMenuParent {
public:
    using JavaMenuParent::JavaMenuParent;

    void render(DisplayManager* parent) override {
        if (!placeAndAttach(parent)) return;
        GObject_tag* figure = get_parent_figure(getObject());
        // A drop-down is rendered while updates are held, so a check there would make each rebuild schedule another.
        if (isInContextMenu())
            callPeer(*this, menuPeer::setParentFigure, {getContainerJavaPeer(figure)});
        else if (figure && !isSplitTool(holderOfTree(getObject())) && gf_MenuUpdateEnabled(figure->handle))
            renderInFigure(figure, parent);
        renderChildren();
    }

    void performAction(void* event) override {
        DisplayManager::performAction(event);
        if (getObject() && (hasVisibleItems() || !isOnlyPassed(event))) goMenuActivated(getObject());
    }
    void finishMenuAction() override {
        const Use use(this);
        JavaMenuParent::finishMenuAction();
        if (ObjectRef(getObject()) && firstChild(getObject())) callPeer(*this, menuPeer::finishMenuAction);
    }
    // The peer only shows the key. So it makes no difference whether a menu has been open yet, or has children.
    bool peerHandlesAccelerator() const override { return false; }

    void foregroundColorChanged() override {
        if (getPeer())
            callPeer(*this, menuPeer::setForegroundColor, {awtColor(ui::menuOf(getObject()).foregroundColor.get())});
    }
    void enableChanged(int on) override { callPeer(*this, menuPeer::setEnable, {on}); }
    void visibleChanged(int on) override { callPeer(*this, menuPeer::setVisible, {on}); }
    void checkedChanged(int on) override { callPeer(*this, menuPeer::setChecked, {on}); }
    void separatorChanged(int on) override { callPeer(*this, menuPeer::setSeparator, {on}); }
    void labelChanged() override { sendText(menuPeer::setLabel, label()); }
    void acceleratorChanged() override { sendText(menuPeer::setAccelerator, accelerator()); }

    void positionChanged() override {
        if (!ggo_parent(getObject())) return;
        if (getPeer()) unrender(getParentDisplayManager(getObject()));
        positionMenuAmongSiblings(getObject(), false);
        // Nothing else renders a menu that was already at the requested position.
        if (getObject() && isPlaced() && !getPeer()) render(getParentDisplayManager(getObject()));
    }

    // An accelerator key creates the peers of all menus, so those that the bar must not show are refused here.
    bool canCreatePeer(DisplayManager* owner) override {
        GObject_tag* figure = get_parent_figure(getObject());
        return owner || (figure && isPlaced() && figureDataOf(figure).windowStyle != STYLE_MODAL);
    }
    xzjObject* createPeer(DisplayManager* owner) override { return menuPeer::create({owner != nullptr}).release(); }
    void attachPeer(DisplayManager* owner) override {
        callPeer(*this, additionTo(owner ? owner->getObject() : nullptr), {parentPeer(owner)});
        moveFollowersBehind(getObject(), owner);
    }
    void detachPeer(DisplayManager*) override { callPeer(*this, menuPeer::removeMenu); }
    void updatePeer(bool initial) override {
        if (initial && getPeer()) initializePeer();
    }

private:
    // While another menu is open, the pointer and the arrow keys open each menu that they pass. One without items acts
    // like a button, and passing is no click.
    static bool isOnlyPassed(void* event) { return peerEvent::getState(static_cast<xzjObject*>(event)).toBool(); }
    bool hasVisibleItems() const {
        return std::ranges::any_of(ui::menusInDisplayOrder(getObject()),
                                   [](const ObjectRef& item) { return item.get()->visible; });
    }

    const char* label() const { return get_real_menu_label(getObject()); }
    const char* accelerator() const { return isInContextMenu() ? "" : ui::menuOf(getObject()).accelerator; }
    void sendText(java::Method& method, const char* text) {
        if (getPeer()) callPeer(*this, method, {translated(text, TextUse::menu)});
    }

    void renderInFigure(GObject_tag* figure, DisplayManager* parent) {
        if (!isPlaced())
            return dqWarningMsgIdAndTxt("ZEVRA:qv:jdm_uimenu:InvalidUimenuPosition",
                                        "Invalid uimenu position - not rendering");
        const MenuUpdateScope held(figure, false);
        if (!parent && !getPeer()) createPeerView(nullptr);
    }

    void initializePeer() {
        PackedProperties packed(TextUse::menu);
        packed.addColor(ui::menuOf(getObject()).foregroundColor.get()).addText(label()).addText(accelerator());
        for (const char* name : packedSwitches) packed.add(goGetInt(getObject(), name));
        packed.send(*this, menuPeer::initializePeerProperty);
    }
};
const DisplayManagerEntry entry(Toolkit::java, &UIMENU_object, newManager<UIMenuJavaDisplayManager>);

// An item can be posted before the menus above it have ever been open. Their Callbacks do not run for it.
bool workUnopenedMenu(GObject_tag* menu, const PostedInput& input) {
    if (!ui::isMenu(menu) || !javaViewOf(getDisplayManager(menu)) || javaPeerOf(menu)) return false;
    const ObjectRef ref(menu);
    GObject_tag* top = menu;
    while (ui::isMenu(ggo_parent(top))) top = ggo_parent(top);
    createMenuPeerTree(top->qbi, getParentDisplayManager(top));
    if (xzjObject* peer = javaPeerOf(ref.get())) postToPeer(peer, input);
    return true;
}
const PostedInputSlot slot(workUnopenedMenu);

}  // namespace
