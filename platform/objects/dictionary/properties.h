// Properties: how a value is read and stored, who may do it, and the listeners that serve every instance.
#pragma once

#include <cstdint>
#include <string>

#include "platform/objects/dictionary/errors.h"

class EventListeners;

class QBPropInfo {
public:
    explicit QBPropInfo(const char* name = "");
    QBPropInfo(const QBPropInfo&) = delete;
    QBPropInfo& operator=(const QBPropInfo&) = delete;
    virtual ~QBPropInfo();                              // drops its listeners, leaves its class
    void setName(const char* name, bool fixed = true);  // before it is added to a class; the flag has no effect
    const char* getName() const { return name_.c_str(); }
    QBClass* getDefiningClass() const { return definingClass_; }  // null for an instance property
    virtual const char* getDisplayName();                         // default: the name
    virtual void* getFactoryDefault();                            // not owned; default null
    virtual void applyFactoryDefault(QBInterface* i);             // set for the internal client
    virtual void applyFactoryDefault(QBInterface* i, QBErrorStatus* st);
    virtual QBDataType* getDataType(QBInterface* i) = 0;
    virtual const char* getAccess(const char* name);    // default null
    virtual void setAccess(const char* name, bool on);  // default nothing
    virtual bool isExternalGetAccess();                 // these two decide what the host language may do; default true
    virtual bool isExternalSetAccess();
    virtual bool isInternalGetAccess();  // these two what library code may do; default true
    virtual bool isInternalSetAccess();
    virtual bool isInitAccess();  // default true, like those below unless noted
    virtual bool isDefaultAccess();
    virtual bool isResetAccess();
    virtual bool isSerializeAccess();  // used by the saved-figure writer
    virtual bool isCopyAccess();
    virtual bool isListenerAccess();
    virtual bool isAbortSetAccess();  // a set to the current value is dropped without events; default false
    // Called at the start of every set; true skips the set. The default reads and compares the value.
    virtual bool abortsSetTo(QBDatabaseClient* c, QBInterface* i, void* value);
    virtual bool isInspectAccess();
    virtual bool isGrandfathered();                               // default false
    virtual bool isVisible();                                     // listed by get and set of handle objects
    virtual bool isReadOnly();                                    // default: no external set access
    virtual QBPropInfo* getGrandfatheredProp(int version);        // default null
    virtual void* getValue(QBDatabaseClient* c, QBInterface* i);  // throws instead of collecting
    virtual void* getValueE(QBDatabaseClient* c, QBInterface* i, QBErrorStatus* st) = 0;
    virtual void setValue(QBDatabaseClient* c, QBInterface* i, void* v);
    virtual void setValueE(QBDatabaseClient* c, QBInterface* i, void* v,
                           QBErrorStatus* st) = 0;  // the raw setter: no events
    // Called after every successful get. The default does nothing: a getter that returns something new overrides it
    // too.
    virtual void releaseValue(QBDatabaseClient* c, QBInterface* i, void* v);

    static QBEventInfo* propertyPreSetEvent();  // the three property events
    static QBEventInfo* propertyPostSetEvent();
    static QBEventInfo* propertyPreGetEvent();

private:
    friend class QBClass;
    friend class QBInterface;
    friend struct PropertyEvents;
    std::string name_;
    const char* key_;  // the same address for names that differ only in case
    QBClass* definingClass_ = nullptr;
    EventListeners* listeners_[3] = {};  // pre-set, post-set, pre-get; null until used
};

// A ready-made property. By default it keeps one value per interface, copied and released through its type; subclasses
// override getValue and setValue to compute theirs. A get returns the kept value itself, which stays valid until the
// next set.
class QBPropInfoTemplate : public QBPropInfo {
public:
    QBPropInfoTemplate(const char* name, QBDataType* type,
                       const void* initial = nullptr);  // everything allowed, visible
    ~QBPropInfoTemplate() override;
    void setExternalGetAccess(bool on) { externalGet_ = on; }
    void setExternalSetAccess(bool on) { externalSet_ = on; }
    void setInternalSetAccess(bool on) { internalSet_ = on; }
    void setSerializeAccess(bool on) { serialize_ = on; }
    void setVisible(bool on) { visible_ = on; }
    QBDataType* getDataType(QBInterface* i) override;
    void* getValue(QBDatabaseClient* c, QBInterface* i) override;
    void setValue(QBDatabaseClient* c, QBInterface* i, void* v) override;
    void* getValueE(QBDatabaseClient* c, QBInterface* i, QBErrorStatus* st) override;          // calls getValue
    void setValueE(QBDatabaseClient* c, QBInterface* i, void* v, QBErrorStatus* st) override;  // calls setValue
    bool isExternalGetAccess() override;
    bool isExternalSetAccess() override;
    bool isInternalSetAccess() override;
    bool isSerializeAccess() override;
    bool isVisible() override;

private:
    friend class QBInterface;
    QBDataType* type_;
    void* initial_;  // our own copy
    int storageKey_;
    bool externalGet_ = true, externalSet_ = true, internalSet_ = true, serialize_ = true, visible_ = true;
};
