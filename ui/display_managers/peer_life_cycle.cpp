// Creates and removes the peer of one object. The walks over whole subtrees are in figure/window/child_peers.cpp.
#include "ui/display_managers/peer_life_cycle.h"

#include "figure/drawing/color_places.h"
#include "platform/window/drawing/rectangles.h"
#include "ui/common/component_display_manager.h"
#include "ui/display_managers/display_manager_factory.h"
#include "ui/ui_object.h"

using qv::Toolkit;

namespace {

bool isBar(const GObject_tag* object) {
    return object->classId == UIMENU_object || object->classId == UITOOLBAR_object;
}
bool hasPlaceInWindow(const GObject_tag* object) { return isControlOrTableObject(object) || isContainerObject(object); }

// Without QV2 containers have no peers, so their children count as children of the figure.
int countRenderedPeersBefore(GObject_tag* parent, GObject_tag* component, bool containersHavePeers, bool& found) {
    // Each level adds its own count, and found ends the loops on all levels. Without QV2, take a
    // figure with a rendered A and then a container holding a rendered B and C: the index of C is
    // 1 + 1 = 2.
    int count = 0;
    for (GObject_tag* child = qv::firstChild(parent); child && !found; child = qv::nextSibling(child)) {
        if (!hasPlaceInWindow(child)) continue;
        // Such a container is only walked through and never compared with the component, so
        // looking for the container itself leaves found false.
        if (isContainerObject(child) && !containersHavePeers)
            count += countRenderedPeersBefore(child, component, containersHavePeers, found);
        else if (child == component)
            found = true;
        else if (const DisplayManager* manager = getDisplayManager(child))
            count += manager->isRendered();
    }
    return count;
}

// Searches depth first. A container is entered but never returned itself, even if it has a peer.
ComponentDisplayManager* findRenderedComponent(GObject_tag* parent) {
    for (GObject_tag* child = qv::firstChild(parent); child; child = qv::nextSibling(child)) {
        if (isContainerObject(child)) {
            if (ComponentDisplayManager* found = findRenderedComponent(child)) return found;
        } else if (isControlOrTableObject(child)) {
            auto* manager = dynamic_cast<ComponentDisplayManager*>(getDisplayManager(child));
            if (manager && manager->isRendered()) return manager;
        }
    }
    return nullptr;
}

}  // namespace

void stackPeers(GObject_tag* figure) {
    // Any rendered component will do, since it only supplies the toolkit's way of stacking the
    // whole figure. Without one nothing happens.
    if (ComponentDisplayManager* any = findRenderedComponent(figure)) any->stackPeers(figure);
}

void giveNativeBarManager(GObject_tag* object) {
    if (isBar(object)) qv::ensureDisplayManager(object, Toolkit::native);
}

void renderUIObject(GObject_tag* object, bool javaFrame) {
    if (!object) return;
    // Axes take no part in the manager path; for them rendering means watching colors, which
    // unrenderUIObject ends.
    if (isAxesObject(object)) return watchAxesFixedColors(object);
    // Only these objects get a manager here. Others must already have one, such as the native bars
    // from giveNativeBarManager, or the function returns below.
    if (object->classId == UICONTEXTMENU_object || (javaFrame && isBar(object)))
        qv::ensureDisplayManager(object, javaFrame ? Toolkit::java : Toolkit::native);
    DisplayManager* manager = getDisplayManager(object);
    if (!manager) return;
    // Rendering can run callbacks that delete the object. The Use covers the manager's later use,
    // and the object is asked for again afterwards.
    const DisplayManager::Use use(manager);
    manager->render(getParentDisplayManager(object));
    if (hasPlaceInWindow(manager->getObject())) addComponentResizeListener(manager);
}

void unrenderUIObject(GObject_tag* object) {
    if (isAxesObject(object)) return releaseAxesFixedColors(object);
    DisplayManager* manager = getDisplayManager(object);
    if (!manager) return;
    const DisplayManager::Use use(manager);
    // Undoes the steps of renderUIObject in reverse order: first the resize listener, then the
    // peer.
    removeComponentResizeListener(manager);
    manager->unrender(getParentDisplayManager(object));
}

// *found is set to true but never to false, so the caller must initialise it. If the component is
// not met, the result counts all rendered peers that were visited.
int getUIComponentPeerIndex(GObject_tag* component, bool* found) {
    GObject_tag* figure = component ? get_parent_figure(component) : nullptr;
    if (!figure) return 0;
    const bool usesQV2 = goUsesQV2(figure);
    bool isMet = false;
    // With QV2 the peers of one container are numbered among themselves, otherwise those of the
    // whole figure are.
    const int count = countRenderedPeersBefore(usesQV2 ? ggo_parent(component) : figure, component, usesQV2, isMet);
    if (isMet) *found = true;
    return count;
}

// For a container at left 10, top 20, the rectangle 15, 30, 115, 60 (left, top, right, bottom) is
// changed to 5, 10, 105, 40, and position becomes [5 40 100 30].
void pixelRectToPositionVector(GObject_tag* object, zkrect* rect, double position[4], bool relativeToContainer) {
    GObject_tag* parent = relativeToContainer && object ? ggo_parent(object) : nullptr;
    if (isContainerObject(parent) && goUsesQV2(get_parent_figure(parent))) {
        const zkrect* container = getUiContainerPixelPosition(parent);
        guiOffsetRect(rect, -container->left, -container->top);
    }
    position[0] = rect->left;
    position[1] = rect->bottom;
    // Converting first makes this a floating-point subtraction, which cannot overflow as an
    // integer one could.
    position[2] = double(rect->right) - rect->left;
    position[3] = double(rect->bottom) - rect->top;
}
