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
int goSetResolvedProperties(GObject_tag*, PropertyRef**, dqArray_tag**, int count);  // one after the other
int goSetProperties(GObject_tag*, PropertyRef**, dqArray_tag**, int count);
dqArray_tag* goSetInfo(GObject_tag*, PropertyRef*);
// Values without host arrays, where a property allows it; else the value is a host array. release may be null.
PropertyValue goGetInternalValue(GObject_tag*, PropertyRef*,
                                 void (**release)(PropertyValue, PropertyRecord*, GObject_tag*), bool* failed);
PropertyValue goArrayToInternalValue(GObject_tag*, PropertyRef*, dqArray_tag*, void (**release)(void*, PropertyRecord*),
                                     bool* failed);
bool goValuesEqual(GObject_tag*, PropertyRef*, PropertyValue, PropertyValue);

void sgo_UserData(GObject_tag*, dqArray_tag*);
void sgo_ApplicationData(GObject_tag*, dqArray_tag*);  // a struct or nothing
void sgo_Behavior(GObject_tag*, dqArray_tag*);

namespace qv {

enum class Asker {
    user,        // a set-check, or a read for a command: the dictionary refuses to store into read-only properties
    library,     // accessors and defaults: it stores into any property
    dictionary,  // the dictionary itself, or who wants no listener to run: goes straight to the object
};
void storeValue(PropertyRecord*, GObject_tag*, PropertyValue, Asker);  // keeps a copy of a pointer value
PropertyValue fetchValue(PropertyRecord*, GObject_tag*, Asker);
void releasePointerValue(PropertyRecord*, GObject_tag*, PropertyValue, Asker);  // after fetchValue; ignores numbers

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
