/*
 * Keeps lists of untyped listener records and hands each notification to the dispatch function
 * that the list was made with. That function knows its kind of record and goes through the list
 * with a ListenerWalk. While a walk is running, removal only leaves a null and freeing only sets a
 * flag. The last walk to end then closes the gaps or deletes the list.
 */
#include "object_model/listeners/listener_list.h"

#include <algorithm>
#include <new>

namespace {

ListenerDispatch* kindOf(const void* listener) { return *static_cast<ListenerDispatch* const*>(listener); }

// Shifts the entries, so it may run only when no walk holds a position in the list.
void closeGaps(ListenerList& list) {
    std::erase(list.listeners, nullptr);
    list.hasGaps = false;
}

int dispatchUpdateListeners(ListenerList* list, double handle, intptr_t, void*) {
    qv::ListenerWalk walk(*list);
    while (void* listener = walk.next())
        if (auto* updated = static_cast<UpdateListener_tag*>(listener)->updated) updated(handle);
    return 0;
}

}  // namespace

namespace qv {

ListenerWalk::~ListenerWalk() {
    // A callback may notify the same list again, so walks can be nested and only the last one
    // tidies up.
    if (--list_.walks > 0) return;
    if (list_.isFreed)
        delete &list_;
    else if (list_.hasGaps)
        closeGaps(list_);
}

void* ListenerWalk::next() {
    // The list cannot shrink during a walk, so end_ stays within it even after removals.
    while (at_ < end_ && !list_.isFreed)
        if (void* listener = list_.listeners[at_++]) return listener;
    return nullptr;
}

}  // namespace qv

ListenerList* newListenerList(ListenerDispatch* dispatch) { return new (std::nothrow) ListenerList{dispatch, {}}; }

int addListenerToList(ListenerList* list, void* listener) {
    if (!list) return listenerListMissing;
    if (!listener || kindOf(listener) != list->dispatch) return listenerInvalid;
    try {
        list->listeners.push_back(listener);
    } catch (const std::bad_alloc&) {
        return listenerOutOfMemory;
    }
    return listenerOk;
}

void removeListenerFromList(ListenerList* list, void* listener) {
    if (!list || !listener) return;
    // Replaces every occurrence, so a listener that was added twice is gone after one call.
    std::ranges::replace(list->listeners, listener, nullptr);
    if (list->walks == 0)
        closeGaps(*list);
    else
        list->hasGaps = true;
}

int notifyListenerList(ListenerList* list, double handle, intptr_t a, void* b) {
    // A missing or empty list gives 0, the same as a dispatch that nobody stopped.
    return list && !list->listeners.empty() ? list->dispatch(list, handle, a, b) : 0;
}

void freeListenerList(ListenerList* list) {
    if (!list || list->walks == 0)
        delete list;
    else
        list->isFreed = true;
}

UpdateListener_tag* newUpdateListener(void (*updated)(double)) {
    return new (std::nothrow) UpdateListener_tag{dispatchUpdateListeners, updated};
}
void deleteUpdateListener(UpdateListener_tag* listener) { delete listener; }
ListenerList* newUpdateListenerList() { return newListenerList(dispatchUpdateListeners); }
