// Events and listeners. A listener may delete itself, the source or its parent: the rest of the delivery then skips
// what was deleted.
#pragma once

#include <cstdint>
#include <string>

#include "platform/objects/dictionary/errors.h"

class EventListeners;

class QBEventInfo {  // one object per kind of event, lives for the process
public:
    explicit QBEventInfo(const char* name = "");
    virtual ~QBEventInfo();
    void setName(const char* name, bool fixed = true);
    const char* getName() const { return name_.c_str(); }
    virtual const char* getDisplayName();                                     // default: the name
    virtual void send(QBDatabaseClient* c, QBInterface* source, QBEvent& e);  // to the source's listeners of this info
    virtual void notifyAdd(QBInterface* source);     // a listener was added on this interface; default nothing
    virtual void notifyRemove(QBInterface* source);  // one was removed; not called from QB_BEING_FREED on

private:
    friend struct PropertyEvents;
    std::string name_;
    int slot_ = -1;  // for the three property events: their PropertyEvents::Slot
};

class QBEvent {  // built on the stack by the sender
public:
    QBEvent(QBInterface* source, QBEventInfo* info, bool fromSet) : source_(source), info_(info), fromSet_(fromSet) {}
    QBEvent(const QBEvent&) = delete;
    QBEvent& operator=(const QBEvent&) = delete;
    virtual ~QBEvent();
    QBInterface* getSource() const { return source_; }
    QBEventInfo* getInfo() const { return info_; }
    bool isFromSet() const { return fromSet_; }  // true only for the events of a real property set
    virtual QBClass* getEventDataClass();        // default: the base class of event data
    QBInterface* getEventData();                 // made on first call, wraps this event and is destroyed with it

protected:
    QBPropInfo* property_ = nullptr;  // of property events

private:
    friend class QBEventInfo;
    friend struct PropertyEvents;
    QBInterface* source_;
    QBEventInfo* info_;
    QBInterface* data_ = nullptr;
    bool fromSet_;
};

class QBPropertyEvent : public QBEvent {  // pre-get
public:
    QBPropertyEvent(QBPropInfo* p, QBInterface* source, QBEventInfo* info, bool fromSet = false)
        : QBEvent(source, info, fromSet) {
        property_ = p;
    }
    QBPropInfo* getPropInfo() const { return property_; }
};

class QBPropertySetEvent : public QBPropertyEvent {  // pre-set and post-set
public:
    QBPropertySetEvent(QBPropInfo* p, QBInterface* source, QBEventInfo* info, void* newValue, bool fromSet = false)
        : QBPropertyEvent(p, source, info, fromSet), newValue_(newValue) {}
    void* getNewValue() const { return newValue_; }

private:
    void* newValue_;
};

class QBChildEvent : public QBEvent {  // child-added and child-removed; the source is the parent
public:
    QBChildEvent(QBInterface* parent, QBEventInfo* info, QBInterface* child)
        : QBEvent(parent, info, false), child_(child) {}
    QBInterface* getChild() const { return child_; }

private:
    QBInterface* child_;
};

class HandleUtil {
public:
    static QBClass* getClassOfEventData();  // "EventData", no properties of its own
};

class QBListener {
public:
    QBListener();
    QBListener(const QBListener&) = delete;
    QBListener& operator=(const QBListener&) = delete;
    virtual ~QBListener();                    // removes itself everywhere
    virtual bool eventFired(QBEvent* e) = 0;  // the result is ignored; throw to stop a set
    void setKind(uint16_t kind);  // 200 for the library's listeners, 1024 for Java peer listeners; has no effect
    void setEnabled(bool on) { enabled_ = on; }  // off: skipped at delivery
    bool isEnabled() const { return enabled_; }
    // The listener as a dictionary object of class "listener" with property "Enabled". Not a new reference; the
    // object counts as destroyed once the listener is gone.
    QBInterface* getInterface();

private:
    friend class EventListeners;
    struct ListenerRegistration* registrations_ = nullptr;
    QBInterface* interface_ = nullptr;
    int registrationCount_ = 0;
    uint16_t kind_ = 0;
    bool enabled_ = true;
};

// Base of QBInterface and QBClass. Adding a listener that is already there does nothing.
class QBListenerManagerHost {
public:
    virtual ~QBListenerManagerHost();
    // On a class: every instance, subclasses included. On an interface: properties of this name.
    void addListener(QBPropInfo* source, QBEventInfo* event, QBListener* l);
    void removeListener(QBPropInfo* source, QBEventInfo* event, QBListener* l);
    void addListener(QBInterface* source, QBEventInfo* event, QBListener* l);     // source must be the host itself
    void removeListener(QBInterface* source, QBEventInfo* event, QBListener* l);  // nothing when it is not there

protected:
    struct Listeners {
        EventListeners* list;    // null if there is none and `create` was false
        const QBClass* onClass;  // the host, when it is a class
    };
    virtual Listeners listenersOf(QBPropInfo* source, QBEventInfo* event, bool create) = 0;
};
