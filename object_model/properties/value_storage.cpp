// Stores and fetches property values, either directly or through the dictionary. The dictionary runs the listeners and
// then calls the direct form.
#include <utility>

#include "bridges/dictionary_bridge.h"
#include "include/internal/root_services.h"
#include "object_model/object_ref.h"
#include "object_model/properties/engine.h"
#include "platform/core/pass_memory.h"

namespace {

bool defaultsAreBeingApplied = false;

void setInDictionary(QBInterface* i, int value, QBPropInfo* property, int flag) {
    goSetQBDIntProp(i, value, property, flag);
}
void setInDictionary(QBInterface* i, double value, QBPropInfo* property, int flag) {
    goSetQBDDoubleProp(i, value, property, flag);
}
void setInDictionary(QBInterface* i, void* value, QBPropInfo* property, int flag) {
    goSetQBDPointerProp(i, value, property, flag);
}

template <class T>
void store(PropertyRecord* record, GObject_tag* object, T value, bool throughDictionary, int flag) {
    if (throughDictionary && record->dictionaryInfo)
        return setInDictionary(object->qbi, value, record->dictionaryInfo, flag);
    if (!record->rawSet) return;
    if (record->modeLink && !defaultsAreBeingApplied) {
        qv::ObjectRef alive(object);
        store(record->modeLink, object, int{MODE_MANUAL}, true, flag);
        if (!alive.record()) return;
    }
    markRootUpdatePending();
    const PassMemory forgotten(PassMemory::off);
    record->rawSet(object, value, record);
}

// Most objects have no data of their own and share one empty struct, which their fields hold as null.
void storeStruct(dqArray_tag*& field, const dqArray_tag* value) {
    qv::replaceArray(field, value == qv::emptyStruct() ? nullptr : value);
}

}  // namespace

void storeIntValue(PropertyRecord* r, GObject_tag* o, int value, bool throughDictionary, int flag) {
    store(r, o, value, throughDictionary, flag);
}
void storeDoubleValue(PropertyRecord* r, GObject_tag* o, double value, bool throughDictionary, int flag) {
    store(r, o, value, throughDictionary, flag);
}
void storePointerValue(PropertyRecord* r, GObject_tag* o, void* value, bool throughDictionary, int flag) {
    store(r, o, value, throughDictionary, flag);
}

int fetchIntValue(PropertyRecord* r, GObject_tag* o, bool throughDictionary, int flag) {
    if (throughDictionary && r->dictionaryInfo) return goGetQBDIntProp(o->qbi, r->dictionaryInfo, flag);
    return r->rawGet ? r->rawGet(o, r).asInt() : 0;
}
double fetchDoubleValue(PropertyRecord* r, GObject_tag* o, bool throughDictionary, int flag) {
    if (throughDictionary && r->dictionaryInfo) return goGetQBDDoubleProp(o->qbi, r->dictionaryInfo, flag);
    return r->rawGet ? r->rawGet(o, r).d : 0;
}
void* fetchPointerValue(PropertyRecord* r, GObject_tag* o, bool throughDictionary, int flag) {
    if (throughDictionary && r->dictionaryInfo) return goGetQBDPointerProp(o->qbi, r->dictionaryInfo, flag);
    return r->rawGet ? r->rawGet(o, r).p : nullptr;
}
void releasePointerValue(PropertyRecord* r, GObject_tag* o, void* value, bool throughDictionary, int flag) {
    if (throughDictionary && r->dictionaryInfo)
        qbiRelease(o->qbi, r->dictionaryInfo, value, flag);
    else if (r->release)
        r->release(value, r, o);
}

void propSetInt(PropertyRecord* r, GObject_tag* o, int value) { store(r, o, value, true, 0); }
void propSetDouble(PropertyRecord* r, GObject_tag* o, double value) { store(r, o, value, true, 0); }
void propSetPointer(PropertyRecord* r, GObject_tag* o, void* value) { store(r, o, value, true, 0); }
int propGetInt(PropertyRecord* r, GObject_tag* o) { return fetchIntValue(r, o, true, 0); }
double propGetDouble(PropertyRecord* r, GObject_tag* o) { return fetchDoubleValue(r, o, true, 0); }
void* propGetPointer(PropertyRecord* r, GObject_tag* o) { return fetchPointerValue(r, o, true, 0); }
PropertyValue propGetValue(PropertyRecord* r, GObject_tag* o) {
    switch (propStorageKind(r)) {
        case qv::StorageKind::integer:
            return propGetInt(r, o);
        case qv::StorageKind::real:
            return propGetDouble(r, o);
        default:
            return propGetPointer(r, o);
    }
}
void propReleasePointer(PropertyRecord* r, GObject_tag* o, void* value) { releasePointerValue(r, o, value, true, 0); }

void sgo_UserData(GObject_tag* object, dqArray_tag* value) { qv::replaceArray(object->userData, value); }
void sgo_Behavior(GObject_tag* object, dqArray_tag* value) { storeStruct(object->behavior, value); }
void sgo_ApplicationData(GObject_tag* object, dqArray_tag* value) {
    if (value && !dqIs(value, dqSTRUCT))
        return propFindFailedErrorForClass("Bad value for", object->classId, "ApplicationData");
    storeStruct(object->applicationData, value);
}

namespace qv {

void replaceArray(dqArray_tag*& field, const dqArray_tag* value) {
    dqArray_tag* copy = dqCreateSharedCopyNotOnArrayList(value);
    dqReleaseArray(std::exchange(field, copy));
}

DefaultsBeingApplied::DefaultsBeingApplied() : old_(std::exchange(defaultsAreBeingApplied, true)) {}
DefaultsBeingApplied::~DefaultsBeingApplied() { defaultsAreBeingApplied = old_; }
bool DefaultsBeingApplied::now() { return defaultsAreBeingApplied; }

}  // namespace qv
