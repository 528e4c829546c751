// Stores and fetches property values, either directly or through the dictionary. The dictionary runs the listeners and
// then calls the direct form.
#include <utility>

#include "bridges/dictionary_values.h"
#include "include/internal/root_services.h"
#include "object_model/object_ref.h"
#include "object_model/properties/engine.h"
#include "platform/core/pass_memory.h"

namespace {

// Set only through DefaultsBeingApplied. While it is true, storeValue leaves linked modes as they
// are.
bool defaultsAreBeingApplied = false;

// Most objects have no data of their own and share one empty struct, which their fields hold as null.
void storeStruct(dqArray_tag*& field, const dqArray_tag* value) {
    // The comparison is by address, so only the shared struct itself becomes null. Another struct
    // without fields is stored like any other.
    qv::replaceArray(field, value == qv::emptyStruct() ? nullptr : value);
}

}  // namespace

void sgo_UserData(GObject_tag* object, dqArray_tag* value) { qv::replaceArray(object->userData, value); }
void sgo_Behavior(GObject_tag* object, dqArray_tag* value) { storeStruct(object->behavior, value); }
void sgo_ApplicationData(GObject_tag* object, dqArray_tag* value) {
    // Null passes this test. For anything else that is not a struct the error is raised before the
    // field is touched, so the old data stays.
    if (value && !dqIs(value, dqSTRUCT))
        return propFindFailedErrorForClass("Bad value for", object->classId, "ApplicationData");
    storeStruct(object->applicationData, value);
}

namespace qv {

void storeValue(PropertyRecord* record, GObject_tag* object, PropertyValue value, Asker asker) {
    // The dictionary as asker means that it is calling back to store. Going through it again would
    // never end.
    const bool isDirect = asker == Asker::dictionary;
    if (!isDirect && record->dictionaryInfo)
        return goSetQBDProp(object->qbi, record->dictionaryInfo, ValueForm(propStorageKind(record)), value, asker);
    if (!record->rawSet) return;
    if (record->modeLink && !defaultsAreBeingApplied) {
        ObjectRef alive(object);
        // A value set explicitly turns its mode to manual first. A direct store asks as user here,
        // because the mode has its own dictionary entry and listeners, which the dictionary as
        // asker would bypass.
        storeValue(record->modeLink, object, MODE_MANUAL, isDirect ? Asker::user : asker);
        // Those listeners may have deleted the object, and rawSet would then write to freed
        // memory.
        if (!alive.record()) return;
    }
    markRootUpdatePending();
    const PassMemory forgotten(PassMemory::off);
    record->rawSet(object, value, record);
}
// Release a pointer result with releasePointerValue and the same asker: both make the same choice
// between dictionary and direct access.
PropertyValue fetchValue(PropertyRecord* record, GObject_tag* object, Asker asker) {
    if (asker != Asker::dictionary && record->dictionaryInfo)
        return goGetQBDProp(object->qbi, record->dictionaryInfo, ValueForm(propStorageKind(record)), asker);
    return record->rawGet ? record->rawGet(object, record) : PropertyValue();
}
void releasePointerValue(PropertyRecord* record, GObject_tag* object, PropertyValue value, Asker asker) {
    if (propStorageKind(record) != StorageKind::pointer) return;
    if (asker != Asker::dictionary && record->dictionaryInfo)
        qbiRelease(object->qbi, record->dictionaryInfo, value.p, asker != Asker::user);
    else if (record->release)
        record->release(value, record, object);
}

void replaceArray(dqArray_tag*& field, const dqArray_tag* value) {
    // The copy is made before the old array is released, since value may be the very array that
    // the field holds.
    dqArray_tag* copy = dqCreateSharedCopyNotOnArrayList(value);
    dqReleaseArray(std::exchange(field, copy));
}

// The old state is kept so that scopes can nest: the end of an inner one restores true, and only
// the outermost restores false.
DefaultsBeingApplied::DefaultsBeingApplied() : old_(std::exchange(defaultsAreBeingApplied, true)) {}
DefaultsBeingApplied::~DefaultsBeingApplied() { defaultsAreBeingApplied = old_; }
bool DefaultsBeingApplied::now() { return defaultsAreBeingApplied; }

}  // namespace qv
