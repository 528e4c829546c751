// How property changes reach the hooks of display managers. Each class has one table, whatever the toolkit:
//
//   constexpr qv::PropertyHook menuHooks[] = {
//       qv::beforeSet<&DisplayManager::foregroundColorChanging>("ForegroundColor"),
//       qv::afterSet<&DisplayManager::labelChanged>("Label"),
//   };
//   qv::registerPropertyHooks(UIMENU_object, menuHooks);  // in attachToObject
//
// Hooks run only for objects whose manager has attached itself, and always inside a DisplayManager::Update.
// What a change does whether or not the object has a peer is a reaction instead (property_listeners.h).
#pragma once

#include <span>
#include <type_traits>

#include "ui/display_managers/display_manager.h"

// Callbacks for the listeners of one object; clientData is its manager as a DisplayManager*.
qvListenerCallback forwardObjectDestroyedToDisplayManager, forwardChildAddedToDisplayManager,
    forwardChildRemovedToDisplayManager;
// Runs visibleChanged, then invalidates the object's parent if that is a container.
qvListenerCallback forwardVisibleChangedToDisplayManager;

namespace qv {

template <auto Hook>
void forwardToDisplayManager(QBInterface*, void* clientData, void* value, bool) {
    auto& manager = *static_cast<DisplayManager*>(clientData);
    const DisplayManager::Update update(manager);
    if constexpr (std::is_invocable_v<decltype(Hook), DisplayManager&, int>)
        (manager.*Hook)(*static_cast<const int32_t*>(value));
    else
        (manager.*Hook)();
}
template <auto Hook>
inline constexpr qvListenerCallback* forwardingCallback = forwardToDisplayManager<Hook>;
template <>
inline constexpr qvListenerCallback* forwardingCallback<&DisplayManager::visibleChanged> =
    forwardVisibleChangedToDisplayManager;

struct PropertyHook {
    const char* property;
    QBListener* (*listen)(QBClass*, const char* property, qvListenerCallback*);  // chooses the event
    qvListenerCallback* callback;
};
template <auto Hook>
constexpr PropertyHook beforeSet(const char* property) {
    return {property, qbdNewClassPreSetListener, forwardingCallback<Hook>};
}
template <auto Hook>
constexpr PropertyHook afterSet(const char* property) {
    return {property, qbdNewClassPostSetListener, forwardingCallback<Hook>};
}
template <auto Hook>
constexpr PropertyHook beforeGet(const char* property) {
    return {property, qbdNewClassPreGetListener, forwardingCallback<Hook>};
}

// Only the first call for a class registers anything. The listeners live as long as the process.
void registerPropertyHooks(int classId, std::span<const PropertyHook>);

// The listeners that call objectDestroyed, childAdded and childRemoved of the manager given as clientData.
ListenerPtr listenForDestruction(GObject_tag*, void* clientData);
ListenerPtr listenForAddedChildren(GObject_tag*, void* clientData);
ListenerPtr listenForRemovedChildren(GObject_tag*, void* clientData);

}  // namespace qv
