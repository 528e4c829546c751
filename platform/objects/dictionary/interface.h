// The dictionary's node of one object: class, place in the tree, life state, references, and attached data.
//
// Only the release of the last reference frees the node, so a holder of one may always query it.
#pragma once

#include <memory>
#include <vector>

#include "platform/objects/dictionary/classes.h"

// In the order in which an object passes through them. It is alive in the first two.
enum QBLifeState { QB_UNDER_CONSTRUCTION, QB_COMPLETE, QB_BEING_DELETED, QB_BEING_FREED, QB_DESTROYED };

class QBInterface : public QBListenerManagerHost {
public:
    QBInterface(void* object, QBClass* c);  // count 1, under construction, no parent
    QBInterface(const QBInterface&) = delete;
    QBInterface& operator=(const QBInterface&) = delete;
    void* getObject() const { return object_; }  // null once destroyed
    QBClass* getDatabaseClass() const { return class_; }
    void setDatabaseClass(QBClass* c);  // re-classes the object
    void setNoCycleDetection(bool) {}   // no effect

    int getLifeState() const { return state_; }
    void setLifeState(int s) { state_ = s; }

    QBInterface* getReference() {
        ++references_;
        return this;
    }  // both add a reference and return this
    QBInterface* getExternalReference() { return getReference(); }
    void releaseExternalReference() {
        if (references_ > 1)
            --references_;
        else
            releaseLastReference();
    }

    QBInterface* getParent() const { return parent_; }
    QBInterface* getChildHead() const {
        return head_;
    }  // anchor of the child list; null while there has never been a child
    int getChildCount() const { return childCount_; }
    QBInterface* getFirstDown() const;  // first and last child, null for none
    QBInterface* getLastDown() const;

    QBPropInfo* getProperty(const char* name);  // instance properties first, then the class; throws when ambiguous
    void addInstanceProperty(QBPropInfo* p);    // owned; throws GenericException when the object has that name
    QBPropInfo* getInstanceProperty(const char* name);  // exact name; null for none
    const std::vector<QBPropInfo*>& getInstanceProperties();
    void removeInstanceProperty(QBPropInfo* p);  // deletes it with its value

    bool set(QBDatabaseClient* c, QBPropInfo* p, void* value, QBErrorStatus* st = nullptr);  // as qbiSet
    void* get(QBDatabaseClient* c, QBPropInfo* p, QBErrorStatus* st = nullptr);              // as qbiGet
    void notifyPropEvent(QBDatabaseClient* c, QBPropertySetEvent& e);  // sends a property event without a set
    bool destroy(QBDatabaseClient* c);                                 // false when refused or already in progress

    static int sNextUniqueAttachmentKey;  // a module takes ++sNextUniqueAttachmentKey as its key
    static unsigned sTreeChanges;  // counts objects that left a parent: until it changes, ancestors stay the same
    void setAttachment(int key, void* p);  // not owned; null removes it
    void* getAttachment(int key) const;    // null for none

    static QBEventInfo* objectBeingDestroyedEvent();  // the four object events
    static QBEventInfo* objectChildAddedEvent();
    static QBEventInfo* objectChildRemovedEvent();
    static QBEventInfo* objectParentChangedEvent();

    virtual void beginDestroy();    // first step of destroy, before the event; default nothing
    virtual void deleteChildren();  // the step of destroy that deletes the children, first to last
    virtual bool isUserVisible();   // used by "find"; default true

protected:
    ~QBInterface() override;  // nodes are released, never deleted
    Listeners listenersOf(QBPropInfo* source, QBEventInfo* event, bool create) override;

private:
    friend class QBEvent;
    friend class QBEventInfo;
    friend class QBListener;
    friend class EventListeners;
    friend class QBPropInfoTemplate;
    friend struct PropertyEvents;
    friend struct ObjectTree;
    friend struct InterfaceHold;
    EventListeners* findListeners(const QBEventInfo* event, const char* property) const;
    struct Kept;    // a value of a QBPropInfoTemplate
    struct Extras;  // what few objects have: instance properties, kept values, further attachments
    Extras& extras();
    const Kept* keptValue(int key) const;  // null for none
    void keepValue(int key, QBDataType* type, const void* value);
    void dropValue(int key);
    void releaseLastReference();
    void* getTellingListeners(QBDatabaseClient* c, QBPropInfo* p, QBErrorStatus& st);
    void retire();  // enters QB_DESTROYED and releases everything but the node
    void freeRemovedProperties();

    void* object_;
    QBClass* class_;
    QBInterface* parent_ = nullptr;  // holds a reference on us
    QBInterface* next_ = nullptr;    // ring through the parent's anchor; a separate chain when !listed_
    QBInterface* previous_ = nullptr;
    QBInterface* head_ = nullptr;
    EventListeners* listeners_ = nullptr;  // a chain, one list for each kind of event
    std::unique_ptr<Extras> extras_;
    void* attachment_ = nullptr;  // the first one; the rest are extras
    int attachmentKey_ = 0;
    int references_ = 1;
    int childCount_ = 0;
    int operations_ = 0;  // sets, gets and deliveries in progress
    int moves_ = 0;       // changes of parent so far
    int state_ = QB_UNDER_CONSTRUCTION;
    bool listed_ = false;     // in the parent's child list
    bool announced_ = false;  // child-added was sent, so child-removed must follow
    bool destroying_ = false;
    bool anchor_ = false;
};

class QBInterfaceRef {  // holds one reference while in scope
public:
    explicit QBInterfaceRef(QBInterface* i = nullptr) : i_(i ? i->getReference() : nullptr) {}  // null is allowed
    QBInterfaceRef(const QBInterfaceRef& o) : QBInterfaceRef(o.i_) {}
    QBInterfaceRef& operator=(const QBInterfaceRef& o);
    ~QBInterfaceRef() {
        if (i_) i_->releaseExternalReference();
    }
    QBInterface* get() const { return i_; }
    bool isAlive() const { return i_ && i_->getLifeState() < QB_BEING_DELETED; }

private:
    QBInterface* i_;
};
