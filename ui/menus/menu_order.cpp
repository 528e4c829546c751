/*
 * Brings the order of sibling menus in line with their stored Positions. A menu that has arrived
 * stores derivedPosition, and its place is then counted from the child list; any other value is a
 * claim still waiting. positionMenuAmongSiblings compares the current place with the claim, lets
 * moveMenu change the list, and then recreates the peers concerned.
 */
#include "ui/menus/menu_order.h"

#include <algorithm>
#include <span>

#include "ui/menus/uimenu.h"

using namespace qv;
using namespace qv::ui;

namespace {

constexpr int placeIsClaimed = -1;

// Returns the menu's place, counted from 1, or placeIsClaimed if a menu before it has stored the wanted Position.
int placeOf(GObject_tag* menu, std::optional<int> wanted = {}) {
    int place = 1;
    // The child list runs against the display order, so the next siblings are the menus shown
    // before this one.
    for (GObject_tag* before = nextSibling(menu); before; before = nextSibling(before)) {
        if (!isMenu(before)) continue;
        // Without a wanted place the optional is empty and equals no number, so the function just
        // counts.
        if (uimenuGetPosition(before) == wanted) return placeIsClaimed;
        ++place;
    }
    return place;
}

void changePeers(std::span<const ObjectRef> menus, void (DisplayManager::*change)(DisplayManager*)) {
    for (const ObjectRef& menu : menus) {
        DisplayManager* manager = getDisplayManager(menu.get());
        const DisplayManager::Use use(manager);
        if (manager) (manager->*change)(getParentDisplayManager(menu.get()));
    }
}

// Moves the menu in the child list. Returns it and the menus that now follow it, or no menus if it is now the last.
std::vector<ObjectRef> moveMenu(GObject_tag* menu, int wanted, int current) {
    // With A, B, C, D in place and D moving to 2, A claims 1 and is passed. B claims 2, so D goes
    // before it and the result is D, B, C.
    std::vector<ObjectRef> others = menusInDisplayOrder(ggo_parent(menu));
    std::erase_if(others, [menu](const ObjectRef& other) { return other.get() == menu; });
    int place = 1, firstUnclaimed = current;
    for (auto other = others.begin(); other != others.end(); ++other, ++place) {
        // A placed menu claims the place it has, a waiting one the Position it stores.
        const int claimed = isPlaced(other->get()) ? place : uimenuGetPosition(other->get());
        if (claimed < wanted) {
            firstUnclaimed = claimed + 1;
            continue;
        }
        // After the other menu in the child list means before it on display.
        qbiInsertAfterSibling(other->interface(), menu->qbi);
        // A menu that was waiting for this very place gives up its claim and follows the moved
        // one.
        if (claimed == wanted) uimenuSetPositionRaw(other->get(), derivedPosition);
        // With too few menus in front, the order is right but the place is not, so the menu keeps
        // its claim.
        if (place == wanted) uimenuSetPositionRaw(menu, derivedPosition);
        others.insert(others.erase(others.begin(), other), ObjectRef(menu));
        return others;
    }
    // The front of the child list is the end of the display. After two placed menus a claim to 3
    // is met here, while a claim to 5 keeps waiting.
    goMoveToFront(menu);
    if (firstUnclaimed == wanted && place == wanted) uimenuSetPositionRaw(menu, derivedPosition);
    return {};
}

}  // namespace

bool qv::ui::isPlaced(GObject_tag* menu) { return uimenuGetPosition(menu) == derivedPosition; }

std::vector<ObjectRef> qv::ui::menusInDisplayOrder(GObject_tag* parent) {
    std::vector<ObjectRef> menus = childrenOf(parent);
    std::erase_if(menus, [](const ObjectRef& child) { return !isMenu(child.get()); });
    std::ranges::reverse(menus);
    return menus;
}

GObject_tag* get_next_menu(GObject_tag* menu) {
    for (QBInterface* i = qbiGetPreviousSibling(menu->qbi); i; i = qbiGetPreviousSibling(i))
        if (GObject_tag* sibling = graphicsObjectOf(i); isMenu(sibling)) return sibling;
    return nullptr;
}

int uimenuGetPosition(GObject_tag* menu) { return menuOf(menu).position; }
void uimenuSetPositionRaw(GObject_tag* menu, int position) { menuOf(menu).position = position; }

// A waiting menu reports its claim, and so does one without a parent.
int uimenuGetDerivedPosition(GObject_tag* menu) {
    return isPlaced(menu) && ggo_parent(menu) ? placeOf(menu) : uimenuGetPosition(menu);
}

void positionMenuAmongSiblings(GObject_tag* menu, bool keepPeers) {
    const ObjectRef ref(menu), parent(ggo_parent(menu));
    if (!ref || !parent || isPlaced(menu)) return;
    const int wanted = uimenuGetPosition(menu), current = placeOf(menu, wanted);
    if (current == wanted) return uimenuSetPositionRaw(menu, derivedPosition);

    std::vector<ObjectRef> moved = moveMenu(menu, wanted, current);
    if (keepPeers) return;
    // All moved peers are removed before any is made again, so that they can be recreated in
    // display order.
    changePeers(moved, &DisplayManager::unrender);
    // All siblings are rendered, not just the moved ones, because a waiting menu may now reach its
    // place. If A is placed and X waits for 3, the arrival of a menu at 2 lets X settle.
    if (ref && isPlaced(menu)) return changePeers(menusInDisplayOrder(parent.get()), &DisplayManager::render);
    // A menu whose Position cannot be reached (0, for example) stays without a peer. The others are rendered again.
    std::erase_if(moved, [](const ObjectRef& other) { return !other || !isPlaced(other.get()); });
    changePeers(moved, &DisplayManager::render);
}
