// The listeners of one event, on a property or on an interface, in the order added. While events are being delivered,
// removed registrations stay in the list as empty entries, so a listener may remove itself, others, or the owner of the
// list.
#pragma once

#include "platform/objects/dictionary/interface.h"

struct ListenerRegistration {
    QBListener* listener;    // null once removed
    const QBClass* onClass;  // whose instances it listens to; null in the list of an interface
    EventListeners* list;
    ListenerRegistration *previous, *next;                      // in the list
    ListenerRegistration *previousOfListener, *nextOfListener;  // all registrations of one listener
};

class EventListeners {
public:
    explicit EventListeners(QBEventInfo* event) : event(event) {}  // of a property, for all instances
    EventListeners(QBEventInfo* event, const char* property, QBInterface* owner, EventListeners* next)
        : event(event), property(property), next(next), owner_(owner) {}
    void add(const QBClass* onClass, QBListener* l);
    void remove(const QBClass* onClass, QBListener* l);
    void removeAll(const QBClass* onClass);
    static void removeEverywhere(QBListener* l);
    static void drop(EventListeners*& list);  // called when its owner is destroyed

    // Calls the listeners that are registered at the start and match. Stops when the source is destroyed meanwhile.
    template <class Matches>
    void send(QBEvent& event, const QBInterface& source, Matches matches) {
        Walk walk(*this);
        const ListenerRegistration* const last = last_;
        for (const ListenerRegistration* r = first_; r && source.getLifeState() != QB_DESTROYED; r = r->next) {
            if (r->listener && r->listener->enabled_ && matches(*r)) r->listener->eventFired(&event);
            if (r == last) break;
        }
    }

    // An interface has a chain of lists, one for each kind of event that has listeners, so that many listeners of one
    // kind do not slow down the others.
    QBEventInfo* const event;
    const char* const property = nullptr;  // its interned name; null for object events
    EventListeners* const next = nullptr;

private:
    class Walk {
    public:
        explicit Walk(EventListeners& list) : list_(list) { ++list.walks_; }
        ~Walk() {
            if (--list_.walks_ == 0 && list_.hasGaps_) list_.close();
        }

    private:
        EventListeners& list_;
    };
    ListenerRegistration* find(const QBClass* onClass, QBListener* l) const;
    void remove(ListenerRegistration* r);
    void clear(ListenerRegistration* r);  // unlinks the listener and leaves an empty entry
    void erase(ListenerRegistration* r);
    void close();  // frees empty entries, and the list itself once it was dropped
    QBInterface* owner_ = nullptr;
    ListenerRegistration *first_ = nullptr, *last_ = nullptr;
    int count_ = 0;
    int walks_ = 0;
    bool hasGaps_ = false;
    bool dropped_ = false;
};
