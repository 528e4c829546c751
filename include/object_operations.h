// Operations on an object of any class. Each function calls the entry of the object's own table of operations,
// and raises the errors of the commands get and set.
#pragma once

#include "include/export.h"
#include "include/value_types.h"

struct GObject_tag;
struct PropertyRecord;
struct PropertyRef;  // a resolved property name; freed at the end of the current host call

QV_EXPORT bool HO_FindProperty(GObject_tag* object, const char* name, PropertyRef** ref);  // false: no single property
QV_EXPORT dqArray_tag* HO_GetProperty(GObject_tag* object, PropertyRef* ref);  // a new array; for null, a struct of all
QV_EXPORT int HO_SetPropertyValue(GObject_tag* object, PropertyRef* ref, dqArray_tag* value);  // 0: stored
QV_EXPORT int HO_SetProperties(GObject_tag* object, PropertyRef** refs, dqArray_tag** values, int count);
QV_EXPORT void HO_GetListing(GObject_tag* object);  // prints what get(h) shows
QV_EXPORT void HO_SetListing(GObject_tag* object);
QV_EXPORT dqArray_tag* HO_SetInfo(GObject_tag* object, PropertyRef* ref);  // the possible values
QV_EXPORT void HO_Reset(GObject_tag* object);

// Values without host arrays, where a property allows it. The caller frees a value with *release, unless that is null.
QV_EXPORT PropertyValue HO_GetInternalValue(GObject_tag* object, PropertyRef* ref,
                                            void (**release)(PropertyValue, PropertyRecord*, GObject_tag*),
                                            bool* failed);
QV_EXPORT PropertyValue HO_ArrayToInternalValue(GObject_tag* object, PropertyRef* ref, dqArray_tag* array,
                                                void (**release)(void*, PropertyRecord*), bool* failed);
QV_EXPORT bool HO_ValuesEqual(GObject_tag* object, PropertyRef* ref, PropertyValue a, PropertyValue b);

QV_EXPORT void HO_Delete(GObject_tag* object);  // with its children; runs their DeleteFcns
