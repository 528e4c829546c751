/*
 * Ties menus to their display managers and builds their peers from the top down. A manager places
 * its menu among the siblings before it attaches, and makes the managers of child menus that are
 * added later. The tree functions at the end visit menus in display order and create a Java peer
 * for those that lack one.
 */
#include "ui/menus/menu_display_manager.h"

#include "include/internal/menu_services.h"
#include "include/internal/root_services.h"
#include "ui/display_managers/java_peers.h"
#include "ui/menus/uimenu.h"

using namespace qv;

namespace {

// ForegroundColor is hooked before and after the set, so a manager can act on the old color and on
// the new one.
constexpr PropertyHook menuHooks[] = {
    beforeSet<&DisplayManager::foregroundColorChanging>("ForegroundColor"),
    afterSet<&DisplayManager::foregroundColorChanged>("ForegroundColor"),
    afterSet<&DisplayManager::enableChanged>("Enable"),
    afterSet<&DisplayManager::acceleratorChanged>("Accelerator"),
    afterSet<&DisplayManager::positionChanged>("Position"),
    afterSet<&DisplayManager::separatorChanged>("Separator"),
    afterSet<&DisplayManager::labelChanged>("Label"),
    afterSet<&DisplayManager::checkedChanged>("Checked"),
    afterSet<&DisplayManager::visibleChanged>("Visible"),
};

}  // namespace

void UIMenuDisplayManager::attachToObject(void* clientData) {
    qbdSetAttachment(getObject()->qbi, clientData);
    // Context menus skip this table. Attaching further menus is harmless, as a class is registered
    // only once.
    if (ui::isMenu(getObject())) registerPropertyHooks(UIMENU_object, menuHooks);
    installObjectListeners(clientData, childEvents());
}

void UIMenuDisplayManager::objectDestroyed(QBInterface*, void*) {
    // The peer goes first, while the manager still has its object; detach() comes after it.
    unrender(nullptr);
    detach();
}

void UIMenuDisplayManager::childAdded(QBInterface* child, void*) {
    GObject_tag* menu = graphicsObjectOf(child);
    if (!ui::isMenu(menu)) return;
    // The parent's manager chooses the kind of the child's manager. One that exists already is
    // kept.
    if (!getDisplayManager(menu)) setDisplayManager(menu, createChildDisplayManager(child));
    renderBelow(getDisplayManager(menu));
}

bool UIMenuDisplayManager::placeAndAttach(DisplayManager* parent) {
    // The flag is inherited from the parent, so it spreads down a context menu. A null parent, or
    // one of another kind, clears it.
    const auto* above = dynamic_cast<UIMenuDisplayManager*>(parent);
    setInContextMenu(above && above->isInContextMenu());
    // Inside a context menu the flag doubles as keepPeers: the order changes, but no sibling is
    // rendered again.
    positionMenuAmongSiblings(getObject(), isInContextMenu());
    if (!getObject()) return false;
    attachOnce();
    return true;
}

void UIMenuDisplayManager::finishMenuAction() { commitAllDatabaseUpdates(); }

UIMenuDisplayManager* menuManagerOf(GObject_tag* object) {
    return dynamic_cast<UIMenuDisplayManager*>(getDisplayManager(object));
}

void createMenuPeerTree(QBInterface* menu, DisplayManager* parent) {
    DisplayManager* manager = getDisplayManager(graphicsObjectOf(menu));
    if (!manager) return;
    const DisplayManager::Use use(manager);
    JavaViewContainer* view = javaViewOf(manager);
    // A null parent stands for the figure and does not hold creation back. Any other parent must
    // be rendered first, since the new peer goes into it.
    if (view && (!parent || parent->isRendered()) && !manager->isRendered()) view->createPeerView(parent);
    // Submenus are visited even if this menu got no new peer. Creating a peer may delete siblings,
    // so each reference is tested before use.
    for (const ObjectRef& child : ui::menusInDisplayOrder(manager->getObject()))
        if (child) createMenuPeerTree(child.interface(), manager);
}

void createMenuPeers(GObject_tag* figure) {
    for (const ObjectRef& menu : ui::menusInDisplayOrder(figure))
        if (menu) createMenuPeerTree(menu.interface(), nullptr);
}

bool menuHasPeer(GObject_tag* menu) {
    const UIMenuDisplayManager* manager = menuManagerOf(menu);
    return manager && manager->peerHandlesAccelerator();
}
