// Events of our own in the object dictionary: their kinds, and what listeners can read from one.
//
//   struct MoveEvent final : qv::LibraryEvent { ... int distance; };
//   auto* data = new qv::EventDataClass("MoveEventData");
//   data->addProperty(new qv::EventField<MoveEvent>("Distance", IntDataType::getType(),
//                                                   [](MoveEvent& event) -> void* { return &event.distance; }));
//   auto* kind = new qv::EventKind("MoveEvent", "Move Event", data);
#pragma once

#include "platform/objects/dictionary.h"

namespace qv {

class EventKind : public QBEventInfo {  // one instance for each kind, never freed
public:
    EventKind(const char* name, const char* displayName, QBClass* dataClass)
        : displayName_(displayName), dataClass_(dataClass) {
        setName(name, true);
    }
    const char* getDisplayName() override { return displayName_; }
    QBClass* dataClass() const { return dataClass_; }  // null selects the default event data class

private:
    const char* displayName_;
    QBClass* dataClass_;
};

class LibraryEvent : public QBEvent {
public:
    LibraryEvent(QBInterface* source, QBEventInfo* kind) : QBEvent(source, kind, false) {}
    QBClass* getEventDataClass() override {
        QBClass* own = static_cast<EventKind*>(getInfo())->dataClass();
        return own ? own : QBEvent::getEventDataClass();
    }
};

// An error raised by a listener propagates to the sender.
inline void sendEvent(QBInterface* source, LibraryEvent& event) {
    const QBInterfaceRef ref(source);
    event.getInfo()->send(QBDatabaseClient::getInternalClient(), source, event);
}

// Objects of this class come from events only; the dictionary makes them for listeners.
class EventDataClass final : public QBClass {
public:
    explicit EventDataClass(const char* name) : QBClass(name, HandleUtil::getClassOfEventData()) {}
    using QBClass::createInstance;
    QBInterface* createInstance(QBInterface*, dqArray_tag**, int) override { return nullptr; }
    bool isTreeClass() override { return false; }
    bool acceptsInTree(QBClass*) override { return false; }
    void destroyInstance(QBInterface*) override {}
};

// Reads a field of the event behind the data object.
template <class Event>
class EventField final : public QBPropInfoTemplate {
public:
    using Read = void*(Event&);
    EventField(const char* name, QBDataType* type, Read* read) : QBPropInfoTemplate(name, type), read_(read) {}
    void* getValue(QBDatabaseClient*, QBInterface* data) override {
        return read_(*static_cast<Event*>(static_cast<QBEvent*>(data->getObject())));
    }

private:
    Read* read_;
};

}  // namespace qv
