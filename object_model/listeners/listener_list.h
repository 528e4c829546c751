// The lists of include/listeners.h from inside, for the functions that deliver to one kind of listener.
#pragma once

#include <cstddef>
#include <vector>

#include "include/listeners.h"

// Listeners are records that begin with the dispatch function of their kind. The list does not own them.
struct ListenerList {
    ListenerDispatch* dispatch;
    std::vector<void*> listeners;  // during a walk a removed one leaves a null
    int walks = 0;
    bool hasGaps = false;
    bool isFreed = false;  // the last walk deletes it
};

ListenerList* newListenerList(ListenerDispatch*);

namespace qv {
// Iterates over the listeners that the list holds at the start. Meanwhile they may remove themselves or others, add
// listeners, and free the list.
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
