/*
 * Carries database events to the methods of the display manager that was given as clientData. The
 * listeners of a single object go through forwardEvent, while property listeners are made once per
 * class from a table. A change of Visible has its own path, because the parent container is
 * invalidated after the hook.
 */
#include "ui/display_managers/hook_dispatch.h"

#include <map>
#include <vector>

#include "object_model/class_tests.h"

namespace {

template <void (DisplayManager::*Hook)(QBInterface*, void*)>
void forwardEvent(QBInterface* source, void* clientData) {
    // The cast starts from void*, so clientData must have been made from a DisplayManager*. A
    // pointer to a derived class could have another address.
    auto& manager = *static_cast<DisplayManager*>(clientData);
    const DisplayManager::Update update(manager);
    // An event can arrive when the manager no longer has an object; the hook is then skipped.
    if (manager.getObject()) (manager.*Hook)(source, clientData);
}

}  // namespace

void forwardObjectDestroyedToDisplayManager(QBInterface* source, void* clientData, void*, bool) {
    forwardEvent<&DisplayManager::objectDestroyed>(source, clientData);
}
void forwardChildAddedToDisplayManager(QBInterface* child, void* clientData, void*, bool) {
    forwardEvent<&DisplayManager::childAdded>(child, clientData);
}
void forwardChildRemovedToDisplayManager(QBInterface* child, void* clientData, void*, bool) {
    forwardEvent<&DisplayManager::childRemoved>(child, clientData);
}

void forwardVisibleChangedToDisplayManager(QBInterface* source, void* clientData, void* value, bool fromSet) {
    auto* manager = static_cast<DisplayManager*>(clientData);
    // The manager is read again after the hook has run, so this Use must span both steps.
    const DisplayManager::Use use(manager);
    qv::forwardToDisplayManager<&DisplayManager::visibleChanged>(source, clientData, value, fromSet);
    // The object is fetched only now because the hook may have parted it from the manager.
    GObject_tag* parent = manager->getObject() ? ggo_parent(manager->getObject()) : nullptr;
    if (isContainerObject(parent)) GO_InvalObject(parent);
}

namespace qv {

void registerPropertyHooks(int classId, std::span<const PropertyHook> bindings) {
    // The map is allocated and never freed, so no listener is destroyed while the process ends.
    static auto& listenersByClass = *new std::map<int, std::vector<ListenerPtr>>;
    // try_emplace tells whether the class is new. A later call for the same class returns early,
    // even with a different table.
    const auto [listeners, isFirst] = listenersByClass.try_emplace(classId);
    if (!isFirst) return;
    for (const PropertyHook& binding : bindings)
        listeners->second.emplace_back(binding.listen(dictionaryClassOf(classId), binding.property, binding.callback));
}

ListenerPtr listenForDestruction(GObject_tag* object, void* clientData) {
    return ListenerPtr(qbdNewDestroyedListener(object->qbi, forwardObjectDestroyedToDisplayManager, clientData));
}
ListenerPtr listenForAddedChildren(GObject_tag* object, void* clientData) {
    return ListenerPtr(qbdNewChildAddedListener(object->qbi, forwardChildAddedToDisplayManager, clientData));
}
ListenerPtr listenForRemovedChildren(GObject_tag* object, void* clientData) {
    return ListenerPtr(qbdNewChildRemovedListener(object->qbi, forwardChildRemovedToDisplayManager, clientData));
}

}  // namespace qv
