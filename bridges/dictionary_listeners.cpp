// Delivers dictionary events to C callbacks. Object events pass the data that was registered with the callback.
// Property events pass the attachment of the changed object, so that one listener serves all objects of a class.
#include <memory>

#include "bridges/dictionary_bridge.h"

namespace {

// Turns dictionary events into calls of a C callback. The derived classes choose in eventFired
// which object, data and new value to pass, and notify makes the call. The functions at the end
// pair a listener class with an event: listeners on one object carry their own data, while
// listeners on a class rely on the attachment that qbdSetAttachment stored on the changed object.
// The caller receives the listener and ends it with qbdDeleteListener.
class QVListener : public QBListener {
public:
    explicit QVListener(qvListenerCallback* callback, void* data = nullptr) : callback_(callback), data_(data) {
        constexpr int libraryListener = 200;
        setKind(libraryListener);
    }

protected:
    bool notify(QBInterface* source, void* data, const QBEvent& event, void* newValue = nullptr) {
        if (!qbiIsDestroyed(source))
            callback_(source, data, newValue, event.isFromSet());  // this may delete the listener
        // Nothing after the callback may touch a member, here or in the eventFired methods, which
        // return this result at once.
        return true;
    }
    qvListenerCallback* callback_;
    void* data_;
};

class QVEventListener : public QVListener {
public:
    using QVListener::QVListener;
    bool eventFired(QBEvent* e) override { return notify(e->getSource(), data_, *e); }
};

class QVChildListener : public QVListener {
public:
    using QVListener::QVListener;
    // The callback receives the child as its source, not the parent that was listened to, and a
    // destroyed child is skipped.
    bool eventFired(QBEvent* e) override { return notify(static_cast<QBChildEvent*>(e)->getChild(), data_, *e); }
};

class QVPropertyListener : public QVListener {
public:
    using QVListener::QVListener;
    bool eventFired(QBEvent* e) override { return notifyAttached(*e, nullptr); }

protected:
    bool notifyAttached(const QBEvent& event, void* newValue) {
        void* attachment = event.getSource()->getAttachment(qbdGetAttachmentKey());
        // The listener hears of every object of the class. One without an attachment is passed
        // over, and the event still counts as handled.
        return !attachment || notify(event.getSource(), attachment, event, newValue);
    }
};

class QVPropertySetListener : public QVPropertyListener {
public:
    using QVPropertyListener::QVPropertyListener;
    // The cast is valid for set events only, so this class must not be registered for a get event.
    bool eventFired(QBEvent* e) override {
        return notifyAttached(*e, static_cast<QBPropertySetEvent*>(e)->getNewValue());
    }
};

// Null for a name that the class does not have, and for an ambiguous one while property errors are off.
QBPropInfo* findProperty(QBClass* dictionaryClass, const char* name) {
    try {
        return dictionaryClass->getProperty(name);
    } catch (Exception* e) {
        // The exception is freed first, because the next call does not return while property
        // errors are on.
        delete e;
        propFindFailedError("Ambiguous", dictionaryClass->getName(), name);
        return nullptr;
    }
}

template <class Listener>
QBListener* listenTo(QBInterface* i, QBEventInfo* event, qvListenerCallback* callback, void* data) {
    // Until release, the pointer frees the listener if addListener throws.
    auto listener = std::make_unique<Listener>(callback, data);
    i->addListener(i, event, listener.get());
    return listener.release();
}

// Creates the listener even if the property does not exist, so that its owner need not check.
template <class Listener>
QBListener* listenTo(QBClass* dictionaryClass, const char* name, QBEventInfo* event, qvListenerCallback* callback) {
    auto listener = std::make_unique<Listener>(callback);
    // Without the property the listener is registered nowhere and is not called, but its owner
    // deletes it in the same way.
    if (QBPropInfo* property = findProperty(dictionaryClass, name))
        dictionaryClass->addListener(property, event, listener.get());
    return listener.release();
}

QBEventInfo* preSet() { return QBPropInfo::propertyPreSetEvent(); }
QBEventInfo* postSet() { return QBPropInfo::propertyPostSetEvent(); }
QBEventInfo* preGet() { return QBPropInfo::propertyPreGetEvent(); }

}  // namespace

QBListener* qbdNewDestroyedListener(QBInterface* i, qvListenerCallback* callback, void* data) {
    return listenTo<QVEventListener>(i, QBInterface::objectBeingDestroyedEvent(), callback, data);
}
QBListener* qbdNewChildAddedListener(QBInterface* i, qvListenerCallback* callback, void* data) {
    return listenTo<QVChildListener>(i, QBInterface::objectChildAddedEvent(), callback, data);
}
QBListener* qbdNewChildRemovedListener(QBInterface* i, qvListenerCallback* callback, void* data) {
    return listenTo<QVChildListener>(i, QBInterface::objectChildRemovedEvent(), callback, data);
}

QBListener* qbdNewClassPreSetListener(QBClass* c, const char* property, qvListenerCallback* callback) {
    return listenTo<QVPropertySetListener>(c, property, preSet(), callback);
}
QBListener* qbdNewClassPostSetListener(QBClass* c, const char* property, qvListenerCallback* callback) {
    return listenTo<QVPropertySetListener>(c, property, postSet(), callback);
}
QBListener* qbdNewClassPreGetListener(QBClass* c, const char* property, qvListenerCallback* callback) {
    // A get has no new value, so the plain property listener is used and the callback receives
    // null for it.
    return listenTo<QVPropertyListener>(c, property, preGet(), callback);
}

// Attaches an existing listener to a further object, so one listener can watch several parents
// with the same data.
void qbdAddChildAddedListener(QBInterface* i, QBListener* listener) {
    i->addListener(i, QBInterface::objectChildAddedEvent(), listener);
}
// This only ends the registration; the listener itself remains and can be added again.
void qbdRemoveChildAddedListener(QBInterface* i, QBListener* listener) {
    i->removeListener(i, QBInterface::objectChildAddedEvent(), listener);
}
void qbdAddChildRemovedListener(QBInterface* i, QBListener* listener) {
    i->addListener(i, QBInterface::objectChildRemovedEvent(), listener);
}
void qbdRemoveChildRemovedListener(QBInterface* i, QBListener* listener) {
    i->removeListener(i, QBInterface::objectChildRemovedEvent(), listener);
}
void qbdDeleteListener(QBListener* listener) { delete listener; }
