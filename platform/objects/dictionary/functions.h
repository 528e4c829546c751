// The dictionary's plain functions, and its objects as values of the host language.
#pragma once

#include "platform/objects/dictionary/interface.h"
#include "platform/objects/dictionary/properties.h"
#include "platform/objects/dictionary/types.h"

// Values. internal: 0 external client, 1 internal client. Without a collector an error is thrown.
bool qbiSet(QBInterface* i, QBPropInfo* p, void* value, int internal, QBErrorStatus* st);
void* qbiGet(QBInterface* i, QBPropInfo* p, int internal, QBErrorStatus* st);  // release it with qbiRelease
void qbiRelease(QBInterface* i, QBPropInfo* p, void* value, int internal);
void qbiSendPropertyPreSetEvent(QBInterface* i, QBPropInfo* p, void* value, int internal);  // the event alone
void qbiSendPropertyPostSetEvent(QBInterface* i, QBPropInfo* p, void* value, int internal);
QBPropInfo* qbiGetPropertyByName(QBInterface* i, const char* name);  // as QBInterface::getProperty

// Objects.
void* qbiGetObject(QBInterface* i);
QBClass* qbiGetDatabaseClass(QBInterface* i);
bool qbiIsDestroyed(QBInterface* i);  // true for null
QBInterface* qbiGetReference(QBInterface* i);
void qbiReleaseReference(QBInterface* i);  // null is ignored
bool qbiDestroy(QBInterface* i);           // for the internal client
void qbiActivate(QBInterface* i);          // construction is over: child-added and parent-changed are sent now

// Tree. An object that gets a parent becomes its first child.
void qbiSetParent(QBInterface* i, QBInterface* parent);  // null detaches
QBInterface* qbiGetNextSibling(QBInterface* i);
QBInterface* qbiGetPreviousSibling(QBInterface* i);
void qbiRemoveSibling(QBInterface* i);                            // out of the list; the parent link stays
void qbiInsertAfterSibling(QBInterface* where, QBInterface* i);   // after the head: first child
void qbiInsertBeforeSibling(QBInterface* where, QBInterface* i);  // before the head: last child
// Calls f for `first` and the siblings after it. The next sibling is read before f runs; the walk ends if f removed
// that sibling from the list.
void qbiToEachSiblingObject(QBInterface* first, void (*f)(QBInterface* child, void* context), void* context,
                            int unused);

// Converters between graphics handles and interfaces, installed by the library.
void qbiSetQBInterfaceToHandleConverter(double (*f)(QBInterface*));  // -1 for no graphics object
void qbiSetHandleToQBInterfaceConverter(QBInterface* (*f)(double));  // null for no object; no reference added

// Property infos, data types, classes.
QBDataType* qbpiGetDataType(QBPropInfo* p);
bool qbpiGetExternalGetAccess(QBPropInfo* p);
void* qbpiGetFactoryValue(QBPropInfo* p);
bool qbdtIsTypeObject(QBDataType* t);  // a pointer; true for null
bool qbdtIsTypeDouble(QBDataType* t);
int qbdtGetStorageSize(QBDataType* t);
bool qbdtIsEqual(QBDataType* t, const void* a, const void* b);
void* qbdtCopy(QBDataType* t, const void* v);
void qbdtDestroy(QBDataType* t, void* v);
dqArray_tag* qbdtConvertToZevra(QBDataType* t, const void* v);  // null when the type has no conversion
void* qbdtConvertFromZevra(QBDataType* t, const dqArray_tag* a);
const char* qbcGetName(QBClass* c);
QBInterface* qbcCreateObject(QBClass* c, QBInterface* parent);  // no arguments, internal client

// Packages and constructors.
QBApplication* qbFindPackageOnPath(const char* name);  // null for none
QBInterface* qbCallQConstructor(
    QBClass* c, int count, dqArray_tag** args);  // the host-language constructor: createObject with these arguments

// Handle values: host arrays of class "handle.handle" whose elements are interfaces, one reference on each.
dqArray_tag* qbToHandleArray(const dqArray_tag* value, const char* option);  // throws when an element does not convert
void qbSetJavaWrapper(
    QBInterface* (*wrap)(xzjObject*));  // set by the Java layer; wrap returns a new reference. Unset: no Java values
void qbSetInterfaceJavaConversion(JavaConversion* c);  // set by the Java layer: the Java conversion of QBInterfaceType
bool qbValueHasMethod(const dqArray_tag* value, const char* name);
bool qbCallValueMethod(const char* name, int nlhs, dqArray_tag** plhs, int nrhs,
                       dqArray_tag** prhs);  // false when the class of prhs[0] has no such method
