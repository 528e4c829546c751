/*
 * Attaches a container's manager at its first render and then reacts to what the listeners and
 * property hooks report. The hook before a position set records the pixel rectangle; the one after
 * it compares sizes, sends the resize events and updates the axes inside. Children that come or go
 * have the peers of their whole subtree made or removed, and the container is then invalidated.
 * Events and callbacks may delete the container, so it is checked again after they run.
 */
#include "ui/display_managers/container_display_manager.h"

#include "figure/figure_events.h"
#include "figure/window/child_peers.h"
#include "platform/window/drawing/rectangles.h"
#include "ui/containers/uicontainer.h"

ContainerDisplayManager* uicontainerGetDisplayManager(GObject_tag* container) {
    return static_cast<ContainerDisplayManager*>(qv::containerOf(container).displayManager.get());
}

void ContainerDisplayManager::render(DisplayManager*) {
    if (std::exchange(listenersInstalled, true)) return;
    // Gives the first positionChanged a rectangle to compare with, even if no positionChanging
    // came before it.
    preSetRect = *getUiContainerPixelPosition(getObject());
    attachToObject(static_cast<DisplayManager*>(this));
}

void ContainerDisplayManager::attachToObject(void* clientData) {
    qbdSetAttachment(getObject()->qbi, clientData);
    installListeners(clientData);
    installChildListeners(clientData);
}

void ContainerDisplayManager::installListeners(void* clientData) {
    addPreSetListeners(clientData);
    registerLayoutListeners(clientData);
    addPostSetListeners(clientData);
}

void ContainerDisplayManager::installChildListeners(void* clientData) {
    destroyedListener = qv::listenForDestruction(getObject(), clientData);
    childAddedListener = qv::listenForAddedChildren(getObject(), clientData);
    childRemovedListener = qv::listenForRemovedChildren(getObject(), clientData);
}

void ContainerDisplayManager::registerLayoutListeners(void* clientData) {
    getLayoutImpl()->registerClassListeners(clientData);
}

ContainerDisplayManagerImpl* ContainerDisplayManager::getLayoutImpl() {
    // Made on demand, because createLayoutImpl is pure virtual and cannot be reached from this
    // class's constructor.
    if (!layoutImpl) layoutImpl = createLayoutImpl();
    return layoutImpl.get();
}

void ContainerDisplayManager::positionChanging() { preSetRect = *getUiContainerPixelPosition(getObject()); }

void ContainerDisplayManager::positionChanged() {
    const qv::ObjectRef container(getObject());
    if (!container) return;
    const zkrect now = *getUiContainerPixelPosition(container.get());
    // Stored before any callback runs, so a ResizeFcn that sets the position again is compared
    // with the present rectangle and not with the old one.
    const zkrect before = std::exchange(preSetRect, now);
    // A move from one place to another at 100 by 50 sends no resize events, but the steps below
    // still run.
    if (!firePositionResize(!guiAreRectsSameSize(&now, &before))) return;
    layoutChanged();
    if (container) qv::recomputeChildAxes(container.get());
    if (container && get_parent_figure(container.get())) GO_InvalObject(container.get());
}

bool ContainerDisplayManager::firePositionResize(bool sizeChanged) {
    const qv::ObjectRef container(getObject());
    // With the size unchanged nothing is sent, and the result only tells whether the container is
    // alive.
    if (!container || !sizeChanged) return static_cast<bool>(container);
    sendFigureEvent(container.interface(), getResizeEventInfo());
    if (!container) return false;
    // A reference of our own: the callback may set ResizeFcn.
    const CallbackPtr callback(GetQCallbackReference(qv::containerOf(container.get()).resizeFcn.get()));
    goCallInternalCallback(container.get(), callback.get(), "ResizeFcn", nullptr, nullptr, nullptr,
                           dqCreateDoubleMatrix(0, 0, 0));
    if (container) sendFigureEvent(container.interface(), getResizeEventInternalInfo());
    return static_cast<bool>(container);
}

// The listener for removed children is kept, because the children are deleted after this.
void ContainerDisplayManager::objectDestroyed(QBInterface* source, void*) {
    // Comes first, while the listeners and the attachment are still in place and the parent's
    // manager can be looked up from the object.
    unrender(getParentDisplayManager(getObject()));
    destroyedListener.reset();
    childAddedListener.reset();
    qbdSetAttachment(source, nullptr);
}

bool ContainerDisplayManager::neitherIsDestroyed(QBInterface* child) const {
    // The test for null must stay first, since the last operand reads the object's interface.
    return getObject() && !qbiIsDestroyed(child) && !qbiIsDestroyed(getObject()->qbi);
}

void ContainerDisplayManager::childAdded(QBInterface* child, void*) {
    if (!neitherIsDestroyed(child)) return;
    addChildSubtreePeers(child);
    invalidateContainer();
}

void ContainerDisplayManager::childRemoved(QBInterface* child, void*) {
    if (!neitherIsDestroyed(child)) return;
    removeChildSubtreePeers(child);
    invalidateContainer();
}

// GO_InvalObject visits all children, which would make filling a container quadratic.
void ContainerDisplayManager::invalidateContainer() {
    GObject_tag* container = getObject();
    if (container && container->visible && !container->invalidated) GO_InvalObject(container);
}
