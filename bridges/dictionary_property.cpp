#include "bridges/dictionary_property.h"

#include "bridges/dictionary_bridge.h"
#include "bridges/dictionary_data_type.h"

namespace {

GObject_tag* objectOf(QBInterface* i) { return static_cast<GObject_tag*>(i->getObject()); }

// Adds the current error to the collector, or rethrows it if there is no collector.
template <class MakeException>
void collect(QBErrorStatus* st, MakeException make) {
    if (!st) throw;
    st->add(make());
}

}  // namespace

QVPropInfo::QVPropInfo(PropertyRecord* record, const char* className)
    : QBPropInfo(record->name),
      record_(record),
      form_(propStorageKind(record)),
      type_(makePropertyDataType(record, className)) {
    record->dictionaryInfo = this;
}
QVPropInfo::~QVPropInfo() {
    if (record_->dictionaryInfo == this) record_->dictionaryInfo = nullptr;
}

void* QVPropInfo::getFactoryDefault() { return form_.pass(record_->factory); }
void QVPropInfo::applyFactoryDefault(QBInterface* i) {
    setValue(QBDatabaseClient::getInternalClient(), i, getFactoryDefault());
}
void QVPropInfo::applyFactoryDefault(QBInterface* i, QBErrorStatus* st) {
    setValueE(QBDatabaseClient::getInternalClient(), i, getFactoryDefault(), st);
}

// Nearly every set calls this. Numbers are compared directly, without the cost of a dictionary get. To the data type
// an empty value equals none, but the first set of an empty value is a change.
bool QVPropInfo::abortsSetTo(QBDatabaseClient* c, QBInterface* i, void* value) {
    if (!isAbortSetAccess()) return false;
    if (form_.isNumber())
        return record_->rawGet && propValuesEqual(record_, record_->rawGet(objectOf(i), record_), form_.read(value));
    QBErrorStatus errors;
    void* const present = getValueE(c, i, &errors);
    if (errors.hasError()) return false;  // the value is unreadable, so let the set run
    const bool isSame = propValuesEqual(record_, present, value);
    releaseValue(c, i, present);
    return isSame;
}

// Gets may nest: only the first one finds the buffer free.
void* QVPropInfo::lend(PropertyValue number) {
    if (isLent_) return new PropertyValue(number);
    isLent_ = true;
    buffer_ = number;
    return &buffer_;
}

void* QVPropInfo::getValueE(QBDatabaseClient*, QBInterface* i, QBErrorStatus* st) {
    try {
        const PropertyValue value = qv::fetchValue(record_, objectOf(i), qv::Asker::dictionary);
        return form_.isNumber() ? lend(value) : value.p;
    } catch (const Tavrin::QException& e) {
        collect(st, [&]() -> Exception* {
            if (qv::isJavaError(e.identifier())) return new ErrorIdException(e.identifier(), e.what());
            return new GenericException(e.what());
        });
    } catch (Exception* e) {
        collect(st, [&] { return e; });
    }
    return nullptr;
}

void QVPropInfo::setValueE(QBDatabaseClient*, QBInterface* i, void* value, QBErrorStatus* st) {
    try {
        qv::storeValue(record_, objectOf(i), form_.read(value), qv::Asker::dictionary);
    } catch (const Tavrin::QException& e) {
        collect(st, [&] { return new ErrorIdException(e.identifier(), e.what()); });
    } catch (Exception* e) {
        collect(st, [&] { return e; });
    }
}

void QVPropInfo::releaseValue(QBDatabaseClient*, QBInterface* i, void* value) {
    if (!form_.isNumber()) {
        qv::releasePointerValue(record_, objectOf(i), value, qv::Asker::dictionary);
    } else if (value == &buffer_) {
        isLent_ = false;
    } else {
        delete static_cast<PropertyValue*>(value);
    }
}

PropertyRecord* qbdPropInfoRecord(QBPropInfo* property) {
    auto* ours = dynamic_cast<QVPropInfo*>(property);
    return ours ? ours->record() : nullptr;
}
