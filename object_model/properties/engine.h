// Gets and sets of properties by record: read-only checks, special words, warnings, and the functions that store and
// fetch values. A store through the dictionary runs the property's listeners; a direct store does not.
#pragma once

#include "object_model/graphics_object.h"
#include "object_model/properties/record.h"

dqArray_tag* goGetDirect(GObject_tag*, PropertyRecord*);          // new array, null when it cannot be read
int goSetDirect(GObject_tag*, PropertyRef*, dqArray_tag* value);  // 0 accepted; a null value prints the possible ones
int goSetDefault(int classId, PropertyRecord*, dqArray_tag* value, DefaultNode* list, dqArray_tag** possible);
void copyAllProperties(GObject_tag* to, GObject_tag* from);

// The per-object operations with their standard behaviour.
extern const HObjectOps standardObjectOps;
bool goFindProperty(GObject_tag*, const char* name, PropertyRef**);
dqArray_tag* goGetProperty(GObject_tag*, PropertyRef*);
int goSetProperty(GObject_tag*, PropertyRef*, dqArray_tag*);
int goSetProperties(GObject_tag*, PropertyRef**, dqArray_tag**, int count);
dqArray_tag* goSetInfo(GObject_tag*, PropertyRef*);
// Values without host arrays, where a property allows it; else the value is a host array. release may be null.
PropertyValue goGetInternalValue(GObject_tag*, PropertyRef*,
                                 void (**release)(PropertyValue, PropertyRecord*, GObject_tag*), bool* failed);
PropertyValue goArrayToInternalValue(GObject_tag*, PropertyRef*, dqArray_tag*, void (**release)(void*, PropertyRecord*),
                                     bool* failed);
bool goValuesEqual(GObject_tag*, PropertyRef*, PropertyValue, PropertyValue);

// Stores and fetches. The flag is 0 for set-checks and fetches inside the library, 1 for accessors and defaults.
void storeIntValue(PropertyRecord*, GObject_tag*, int, bool throughDictionary, int flag);
void storeDoubleValue(PropertyRecord*, GObject_tag*, double, bool throughDictionary, int flag);
void storePointerValue(PropertyRecord*, GObject_tag*, void*, bool throughDictionary, int flag);
int fetchIntValue(PropertyRecord*, GObject_tag*, bool throughDictionary, int flag);
double fetchDoubleValue(PropertyRecord*, GObject_tag*, bool throughDictionary, int flag);
void* fetchPointerValue(PropertyRecord*, GObject_tag*, bool throughDictionary, int flag);
void releasePointerValue(PropertyRecord*, GObject_tag*, void*, bool throughDictionary, int flag);

void propSetInt(PropertyRecord*, GObject_tag*, int);  // as set-checks store
void propSetDouble(PropertyRecord*, GObject_tag*, double);
void propSetPointer(PropertyRecord*, GObject_tag*, void*);
int propGetInt(PropertyRecord*, GObject_tag*);
double propGetDouble(PropertyRecord*, GObject_tag*);
void* propGetPointer(PropertyRecord*, GObject_tag*);
PropertyValue propGetValue(PropertyRecord*, GObject_tag*);  // of any kind
void propReleasePointer(PropertyRecord*, GObject_tag*, void*);

void sgo_UserData(GObject_tag*, dqArray_tag*);
void sgo_ApplicationData(GObject_tag*, dqArray_tag*);  // a struct or nothing
void sgo_Behavior(GObject_tag*, dqArray_tag*);

namespace qv {
void replaceArray(dqArray_tag*& field, const dqArray_tag* value);  // stores a copy

// While one exists, stores leave linked Mode properties alone.
class DefaultsBeingApplied {
public:
    DefaultsBeingApplied();
    ~DefaultsBeingApplied();
    static bool now();

private:
    bool old_;
};
}  // namespace qv
