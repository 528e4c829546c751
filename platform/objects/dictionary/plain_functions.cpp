// The dictionary's functions that only forward to a method.
#include "platform/objects/dictionary/functions.h"

QBPropInfo* qbiGetPropertyByName(QBInterface* i, const char* name) { return i->getProperty(name); }
void* qbiGetObject(QBInterface* i) { return i->getObject(); }
QBClass* qbiGetDatabaseClass(QBInterface* i) { return i->getDatabaseClass(); }
bool qbiIsDestroyed(QBInterface* i) { return !i || i->getLifeState() == QB_DESTROYED; }
QBInterface* qbiGetReference(QBInterface* i) { return i ? i->getReference() : nullptr; }
void qbiReleaseReference(QBInterface* i) {
    if (i) i->releaseExternalReference();
}
bool qbiDestroy(QBInterface* i) { return i->destroy(QBDatabaseClient::getInternalClient()); }

QBDataType* qbpiGetDataType(QBPropInfo* p) { return p->getDataType(nullptr); }
bool qbpiGetExternalGetAccess(QBPropInfo* p) { return p->isExternalGetAccess(); }
void* qbpiGetFactoryValue(QBPropInfo* p) { return p->getFactoryDefault(); }

bool qbdtIsTypeObject(QBDataType* t) { return !t || t->getTypeCode() == TypeCode::pointer; }
bool qbdtIsTypeDouble(QBDataType* t) { return t && t->getTypeCode() == TypeCode::real; }
int qbdtGetStorageSize(QBDataType* t) { return t->getStorageSize(); }
bool qbdtIsEqual(QBDataType* t, const void* a, const void* b) { return t->isEqual(a, b); }
void* qbdtCopy(QBDataType* t, const void* v) { return t->copyValue(v); }
void qbdtDestroy(QBDataType* t, void* v) {
    if (v) t->releaseValue(v);
}

dqArray_tag* qbdtConvertToZevra(QBDataType* t, const void* v) {
    ZevraConversion* const conversion = t->getZevraConversion();
    return conversion ? conversion->valueToArray(v) : nullptr;
}

void* qbdtConvertFromZevra(QBDataType* t, const dqArray_tag* a) {
    if (ZevraConversion* const conversion = t->getZevraConversion()) return conversion->arrayToValue(a);
    throw new GenericException("Values of type '" + std::string(t->getName()) + "' cannot be made from an array.");
}

const char* qbcGetName(QBClass* c) { return c->getName(); }
QBInterface* qbcCreateObject(QBClass* c, QBInterface* parent) {
    return c->createObject(QBDatabaseClient::getInternalClient(), parent);
}
