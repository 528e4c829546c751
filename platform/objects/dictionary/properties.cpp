#include "platform/objects/dictionary/properties.h"

#include "platform/objects/dictionary/delivery.h"
#include "platform/objects/dictionary/functions.h"
#include "platform/objects/dictionary/interface_extras.h"
#include "platform/objects/dictionary/listener_list.h"
#include "platform/objects/dictionary/names.h"

QBPropInfo::QBPropInfo(const char* name) { setName(name); }

QBPropInfo::~QBPropInfo() {
    for (EventListeners*& list : listeners_) EventListeners::drop(list);
    if (!definingClass_) return;
    std::erase(definingClass_->ownProperties_, this);
    definingClass_->forgetMembers();
}

void QBPropInfo::setName(const char* name, bool) {
    name_ = name;
    key_ = internName(name_);
}

const char* QBPropInfo::getDisplayName() { return getName(); }
void* QBPropInfo::getFactoryDefault() { return nullptr; }
void QBPropInfo::applyFactoryDefault(QBInterface* i) { applyFactoryDefault(i, nullptr); }
void QBPropInfo::applyFactoryDefault(QBInterface* i, QBErrorStatus* st) {
    i->set(QBDatabaseClient::getInternalClient(), this, getFactoryDefault(), st);
}

const char* QBPropInfo::getAccess(const char*) { return nullptr; }
void QBPropInfo::setAccess(const char*, bool) {}
bool QBPropInfo::isExternalGetAccess() { return true; }
bool QBPropInfo::isExternalSetAccess() { return true; }
bool QBPropInfo::isInternalGetAccess() { return true; }
bool QBPropInfo::isInternalSetAccess() { return true; }
bool QBPropInfo::isInitAccess() { return true; }
bool QBPropInfo::isDefaultAccess() { return true; }
bool QBPropInfo::isResetAccess() { return true; }
bool QBPropInfo::isSerializeAccess() { return true; }
bool QBPropInfo::isCopyAccess() { return true; }
bool QBPropInfo::isListenerAccess() { return true; }
bool QBPropInfo::isAbortSetAccess() { return false; }
bool QBPropInfo::isInspectAccess() { return true; }
bool QBPropInfo::isGrandfathered() { return false; }
bool QBPropInfo::isVisible() { return true; }
bool QBPropInfo::isReadOnly() { return !isExternalSetAccess(); }
QBPropInfo* QBPropInfo::getGrandfatheredProp(int) { return nullptr; }

void* QBPropInfo::getValue(QBDatabaseClient* c, QBInterface* i) {
    QBErrorStatus st;
    void* value = getValueE(c, i, &st);
    if (st.hasError()) throw st.takeLastError();
    return value;
}

void QBPropInfo::setValue(QBDatabaseClient* c, QBInterface* i, void* v) {
    QBErrorStatus st;
    setValueE(c, i, v, &st);
    if (st.hasError()) throw st.takeLastError();
}

bool QBPropInfo::abortsSetTo(QBDatabaseClient* c, QBInterface* i, void* value) {
    if (!isAbortSetAccess()) return false;
    QBErrorStatus st;
    void* const present = getValueE(c, i, &st);
    if (st.hasError()) return false;  // the value is unreadable, so let the set run
    const bool same = getDataType(i)->isEqual(present, value);
    releaseValue(c, i, present);
    return same;
}

void QBPropInfo::releaseValue(QBDatabaseClient*, QBInterface*, void*) {}

QBEventInfo* QBPropInfo::propertyPreSetEvent() { return PropertyEvents::info(PropertyEvents::preSet); }
QBEventInfo* QBPropInfo::propertyPostSetEvent() { return PropertyEvents::info(PropertyEvents::postSet); }
QBEventInfo* QBPropInfo::propertyPreGetEvent() { return PropertyEvents::info(PropertyEvents::preGet); }

QBPropInfoTemplate::QBPropInfoTemplate(const char* name, QBDataType* type, const void* initial)
    : QBPropInfo(name), type_(type), initial_(initial ? type->copyValue(initial) : nullptr) {
    static int lastKey = 0;
    storageKey_ = ++lastKey;  // not the address: a later property may get the same one
}

QBPropInfoTemplate::~QBPropInfoTemplate() {
    if (initial_) type_->releaseValue(initial_);
}

QBDataType* QBPropInfoTemplate::getDataType(QBInterface*) { return type_; }

void* QBPropInfoTemplate::getValue(QBDatabaseClient*, QBInterface* i) {
    static const uint64_t zero = 0;
    if (const QBInterface::Kept* kept = i->keptValue(storageKey_)) return kept->value();
    if (!initial_ && !qbdtIsTypeObject(type_)) return const_cast<uint64_t*>(&zero);
    return initial_;
}

void QBPropInfoTemplate::setValue(QBDatabaseClient*, QBInterface* i, void* v) { i->keepValue(storageKey_, type_, v); }

void* QBPropInfoTemplate::getValueE(QBDatabaseClient* c, QBInterface* i, QBErrorStatus* st) {
    try {
        return getValue(c, i);
    } catch (Exception* e) {
        if (!st) throw;
        st->add(e);
        return nullptr;
    }
}

void QBPropInfoTemplate::setValueE(QBDatabaseClient* c, QBInterface* i, void* v, QBErrorStatus* st) {
    try {
        setValue(c, i, v);
    } catch (Exception* e) {
        if (!st) throw;
        st->add(e);
    }
}

bool QBPropInfoTemplate::isExternalGetAccess() { return externalGet_; }
bool QBPropInfoTemplate::isExternalSetAccess() { return externalSet_; }
bool QBPropInfoTemplate::isInternalSetAccess() { return internalSet_; }
bool QBPropInfoTemplate::isSerializeAccess() { return serialize_; }
bool QBPropInfoTemplate::isVisible() { return visible_; }
