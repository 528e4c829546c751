/*
 * Holds the listeners of a bar-like object and walks its children, handing each one to the same
 * hooks that serve children added or removed later. A render attaches only once, and a removed
 * child's manager is asked to unrender itself below this one. Both walks go over a list taken
 * beforehand and check each child's parent again, since a hook may move or delete a child.
 */
#include "ui/display_managers/bar_display_manager.h"

#include <ranges>

#include "object_model/object_ref.h"

using qv::ObjectRef;

void BarDisplayManager::childRemoved(QBInterface* child, void*) {
    DisplayManager* manager = getDisplayManager(qv::graphicsObjectOf(child));
    // Unrendering may release the child's manager; the Use puts off its deletion until this method
    // returns.
    const Use use(manager);
    if (manager) manager->unrender(this);
}

void BarDisplayManager::attachOnce() {
    // The flag is set before attaching, so a render reached from within attachToObject does not
    // attach again.
    if (!std::exchange(wasAttached_, true)) attachToObject(static_cast<DisplayManager*>(this));
}

void BarDisplayManager::installObjectListeners(void* clientData, ChildEvents events) {
    destroyedListener_ = qv::listenForDestruction(getObject(), clientData);
    if (events != ChildEvents::none) childAddedListener_ = qv::listenForAddedChildren(getObject(), clientData);
    if (events == ChildEvents::addedAndRemoved)
        childRemovedListener_ = qv::listenForRemovedChildren(getObject(), clientData);
}

void BarDisplayManager::detach() {
    for (qv::ListenerPtr* listener : {&destroyedListener_, &childAddedListener_, &childRemovedListener_})
        listener->reset();
    // The object is null once the manager has been released; releaseDisplayManager has then dealt
    // with the attachment.
    if (getObject()) qbdSetAttachment(getObject()->qbi, nullptr);
}

void BarDisplayManager::renderChildren() {
    const Use use(this);
    const std::vector<ObjectRef> children = qv::childrenOf(getObject());
    for (const ObjectRef& child : children | std::views::reverse)
        if (child && ggo_parent(child.get()) == getObject())
            forwardChildAddedToDisplayManager(child.interface(), static_cast<DisplayManager*>(this), nullptr, false);
}

void BarDisplayManager::unrenderChildren() {
    const Use use(this);
    for (const ObjectRef& child : qv::childrenOf(getObject()))
        if (child.record() && ggo_parent(child.record()) == getObject())
            forwardChildRemovedToDisplayManager(child.interface(), static_cast<DisplayManager*>(this), nullptr, false);
}

void BarDisplayManager::renderBelow(DisplayManager* childManager) {
    const Use use(childManager);
    if (childManager) childManager->render(this);
}
