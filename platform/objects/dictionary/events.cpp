// Events, their delivery, and QBListener.
#include "platform/objects/dictionary/events.h"

#include "platform/core/errors.h"
#include "platform/core/stack_guard.h"
#include "platform/objects/dictionary/delivery.h"
#include "platform/objects/dictionary/listener_list.h"
#include "platform/objects/dictionary/properties.h"
#include "platform/objects/dictionary/types.h"

QBEventInfo::QBEventInfo(const char* name) : name_(name) {}
QBEventInfo::~QBEventInfo() = default;
void QBEventInfo::setName(const char* name, bool) { name_ = name; }
const char* QBEventInfo::getDisplayName() { return getName(); }
void QBEventInfo::notifyAdd(QBInterface*) {}
void QBEventInfo::notifyRemove(QBInterface*) {}
void QBEventInfo::send(QBDatabaseClient*, QBInterface* source, QBEvent& e) { PropertyEvents::deliver(source, e); }

QBEventInfo* PropertyEvents::info(Slot slot) {
    // The names must stand in the order of the Slot enum, because info() indexes this array and
    // slot_ selects the matching list in QBPropInfo::listeners_. The array is never freed, so the
    // pointers last for the process.
    static QBEventInfo* const infos = [] {
        auto* made = new QBEventInfo[3]{QBEventInfo("PropertyPreSet"), QBEventInfo("PropertyPostSet"),
                                        QBEventInfo("PropertyPreGet")};
        for (const Slot s : {preSet, postSet, preGet}) made[s].slot_ = s;
        return made;
    }();
    return &infos[slot];
}

void PropertyEvents::deliver(QBInterface* source, QBEvent& event) {
    if (!source || source->state_ == QB_DESTROYED) return;
    QBPropInfo* const property = event.property_;
    const Slot slot = property ? slotOf(event.info_) : none;
    EventListeners* const shared = slot == none ? nullptr : property->listeners_[slot];
    // The common case without listeners ends here, before the cost of a hold.
    if (!shared && !source->listeners_) return;

    // A listener may destroy the source, yet its node is still read below for the second list.
    InterfaceHold hold(source);
    const char* const key = property ? property->key_ : nullptr;
    // The list holds registrations of every class that shares the property. One made on subclass B
    // is skipped for a source of its superclass A, since A is not a B. The source's class is
    // looked up inside the test because a listener may change it.
    if (shared)
        shared->send(event, *source,
                     [&](const ListenerRegistration& r) { return source->class_ && source->class_->isA(r.onClass); });
    // source->listeners_ is read only now, so changes made by the class listeners count.
    if (EventListeners* const own = source->listeners_ ? source->findListeners(event.info_, key) : nullptr)
        own->send(event, *source, [](const ListenerRegistration&) { return true; });
}

// Every set of a graphics property passes here twice, so making, delivering and ending the event are one piece of code.
[[gnu::flatten]] void PropertyEvents::sendSetEvent(QBInterface* source, QBPropInfo* p, Slot slot, void* value,
                                                   bool fromSet) {
    // A listener that always sets its own property would never end.
    if (stackIsLow()) dqErrorMsgIdAndTxt("ZEVRA:RecursionLimit", "Listeners set properties too deeply.");
    QBPropertySetEvent event(p, source, info(slot), value, fromSet);
    deliver(source, event);
}

QBEvent::~QBEvent() {
    if (!data_) return;
    // Others may still hold references to the data object. Retiring it first cuts it off from this
    // event, whose memory is about to go.
    data_->retire();
    data_->releaseExternalReference();
}

QBClass* QBEvent::getEventDataClass() { return HandleUtil::getClassOfEventData(); }

QBInterface* QBEvent::getEventData() {
    // Created on demand, so events whose listeners never ask for data do without an interface.
    if (!data_) {
        data_ = new QBInterface(this, getEventDataClass());
        data_->setLifeState(QB_COMPLETE);
    }
    return data_;
}

QBClass* HandleUtil::getClassOfEventData() {
    static auto* c = new QBClass("EventData");
    return c;
}

QBListenerManagerHost::~QBListenerManagerHost() = default;

void QBListenerManagerHost::addListener(QBPropInfo* source, QBEventInfo* event, QBListener* l) {
    const Listeners mine = listenersOf(source, event, true);
    mine.list->add(mine.onClass, l);
}

void QBListenerManagerHost::removeListener(QBPropInfo* source, QBEventInfo* event, QBListener* l) {
    // Looks up without creating, so removing a listener that was never added leaves no empty list
    // behind.
    const Listeners mine = listenersOf(source, event, false);
    if (mine.list) mine.list->remove(mine.onClass, l);
}

void QBListenerManagerHost::addListener(QBInterface* source, QBEventInfo* event, QBListener* l) {
    // On a class the cast gives null. A real source is then refused here, and a null one is
    // refused by QBClass::listenersOf().
    if (source != dynamic_cast<QBInterface*>(this))
        throw new GenericException("An object keeps only listeners of its own events.");
    const Listeners mine = listenersOf(nullptr, event, true);
    mine.list->add(mine.onClass, l);
}

void QBListenerManagerHost::removeListener(QBInterface* source, QBEventInfo* event, QBListener* l) {
    if (source != dynamic_cast<QBInterface*>(this)) return;
    const Listeners mine = listenersOf(nullptr, event, false);
    if (mine.list) mine.list->remove(mine.onClass, l);
}

namespace {

class EnabledProperty : public QBPropInfoTemplate {
public:
    EnabledProperty() : QBPropInfoTemplate("Enabled", QBTypeRepository::getType("on/off")) {}
    void* getValue(QBDatabaseClient*, QBInterface* i) override {
        static uint8_t answers[] = {0, 1};  // one address for each, so that two gets do not share a buffer
        return &answers[listenerOf(i).isEnabled()];
    }
    void setValue(QBDatabaseClient*, QBInterface* i, void* v) override {
        // A null value counts as off.
        listenerOf(i).setEnabled(v && *static_cast<const uint8_t*>(v));
    }

private:
    // Relies on getInterface() wrapping the QBListener pointer itself; the address of a derived
    // object could differ.
    static QBListener& listenerOf(QBInterface* i) { return *static_cast<QBListener*>(i->getObject()); }
};

QBClass* listenerClass() {
    // Made once and never deleted, so interfaces of listeners can refer to it until the process
    // ends.
    static QBClass* const c = [] {
        auto* made = new QBClass("listener");
        made->addProperty(new EnabledProperty);
        return made;
    }();
    return c;
}

}  // namespace

QBListener::QBListener() = default;

QBListener::~QBListener() {
    // Comes first, so that no list can still reach the listener while the rest is taken apart.
    EventListeners::removeEverywhere(this);
    if (!interface_) return;
    interface_->retire();
    interface_->releaseExternalReference();
}

void QBListener::setKind(uint16_t kind) { kind_ = kind; }

QBInterface* QBListener::getInterface() {
    // The listener keeps this one reference until its destructor, so repeated calls return the
    // same object.
    if (!interface_) {
        interface_ = new QBInterface(this, listenerClass());
        interface_->setLifeState(QB_COMPLETE);
    }
    return interface_;
}

void FirstError::discardCaught() {
    try {
        // Rethrows the exception being handled to learn its type; with none in flight this would
        // terminate the process. A pointer needs an explicit delete, whereas the runtime frees
        // exceptions thrown by value.
        throw;
    } catch (Exception* e) {
        delete e;
    } catch (const std::exception&) {
    } catch (...) {
        // dqThrowHostError() leaves by throwing as well, so its own exception is swallowed here.
        try {
            dqThrowHostError();  // the translators delete exceptions thrown as pointers
        } catch (...) {
        }
    }
}
