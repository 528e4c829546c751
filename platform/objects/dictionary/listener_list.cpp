/*
 * Keeps each registration in two chains: that of its list, in the order added, and that of its
 * listener. Removal always leaves the listener's chain at once, but the entry stays in the list
 * while a walk is under way, so that the walk can go on from it. The end of the last walk then
 * calls close, which frees the empty entries and, if the owner has dropped the list, the list
 * itself.
 */
#include "platform/objects/dictionary/listener_list.h"

void EventListeners::add(const QBClass* onClass, QBListener* l) {
    // A second registration of the same listener for the same class is ignored, so it gets one
    // call per event.
    if (find(onClass, l)) return;
    auto* r = new ListenerRegistration{l, onClass, this, last_, nullptr, nullptr, l->registrations_};
    (last_ ? last_->next : first_) = r;
    last_ = r;
    ++count_;
    if (l->registrations_) l->registrations_->previousOfListener = r;
    l->registrations_ = r;
    ++l->registrationCount_;
    if (owner_) event->notifyAdd(owner_);
}

// Searches the shorter chain: an object may have many listeners, and a listener many objects.
ListenerRegistration* EventListeners::find(const QBClass* onClass, QBListener* l) const {
    const auto fits = [&](const ListenerRegistration* r) {
        return r->listener == l && r->list == this && r->onClass == onClass;
    };
    if (l->registrationCount_ < count_) {
        for (auto* r = l->registrations_; r; r = r->nextOfListener)
            if (fits(r)) return r;
    } else {
        for (auto* r = first_; r; r = r->next)
            if (fits(r)) return r;
    }
    return nullptr;
}

void EventListeners::remove(const QBClass* onClass, QBListener* l) {
    if (ListenerRegistration* r = find(onClass, l)) remove(r);
}

void EventListeners::removeAll(const QBClass* onClass) {
    Walk walk(*this);  // keeps `next` valid
    // The walk makes remove leave empty entries, so r is still valid when the loop steps on.
    for (auto* r = first_; r; r = r->next)
        if (r->listener && r->onClass == onClass) remove(r);
}

void EventListeners::removeEverywhere(QBListener* l) {
    while (l->registrations_) l->registrations_->list->remove(l->registrations_);
}

void EventListeners::remove(ListenerRegistration* r) {
    clear(r);
    if (walks_ == 0)
        erase(r);
    else
        hasGaps_ = true;
    // Uses members only, as r may be deleted by now. An owner that is being freed is no longer
    // notified.
    if (owner_ && owner_->getLifeState() < QB_BEING_FREED) event->notifyRemove(owner_);
}

void EventListeners::clear(ListenerRegistration* r) {
    QBListener* const l = r->listener;
    // Already emptied entries are met again when a list is dropped during a walk.
    if (!l) return;
    (r->previousOfListener ? r->previousOfListener->nextOfListener : l->registrations_) = r->nextOfListener;
    if (r->nextOfListener) r->nextOfListener->previousOfListener = r->previousOfListener;
    --l->registrationCount_;
    r->listener = nullptr;
}

void EventListeners::erase(ListenerRegistration* r) {
    (r->previous ? r->previous->next : first_) = r->next;
    (r->next ? r->next->previous : last_) = r->previous;
    // Empty entries are counted until they are erased here.
    --count_;
    delete r;
}

void EventListeners::close() {
    for (ListenerRegistration *r = first_, *next; r; r = next) {
        next = r->next;
        if (!r->listener) erase(r);
    }
    hasGaps_ = false;
    // drop has emptied every entry, so the loop has freed them all. Nothing may touch the list
    // after this.
    if (dropped_) delete this;
}

void EventListeners::drop(EventListeners*& list) {
    EventListeners* const gone = list;
    if (!gone) return;
    // The owner loses its pointer first. During a walk the list outlives this call and is freed
    // when the last walk ends.
    list = nullptr;
    gone->owner_ = nullptr;
    for (auto* r = gone->first_; r; r = r->next) gone->clear(r);
    gone->dropped_ = gone->hasGaps_ = true;
    if (gone->walks_ == 0) gone->close();
}
