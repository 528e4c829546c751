// Lists of C callbacks, and the one kind of listener that the library itself notifies. The other kinds:
// c_listeners.cpp.
#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

#include "include/listeners.h"

// Listeners are records that begin with the dispatch function of their kind. The list does not own them.
struct ListenerList {
    ListenerDispatch* dispatch;
    std::vector<void*> listeners;
    int walks = 0;
    bool isFreed = false;  // the last walk deletes it
};

ListenerList* newListenerList(ListenerDispatch*);
int addListenerToList(ListenerList*, void* listener);                       // returns a ListenerResult
int notifyListenerList(ListenerList*, double handle, intptr_t a, void* b);  // returns the dispatch result
void freeListenerList(ListenerList*);

namespace qv {
// Iterates over the listeners that the list holds at the start. Meanwhile they may add others and free the list.
class ListenerWalk {
public:
    explicit ListenerWalk(ListenerList& list) : list_(list), end_(list.listeners.size()) { ++list.walks; }
    ~ListenerWalk();
    ListenerWalk(const ListenerWalk&) = delete;
    void* next();  // null at the end

private:
    ListenerList& list_;
    size_t at_ = 0;
    size_t end_;
};
}  // namespace qv

ListenerList* newUpdateListenerList();
