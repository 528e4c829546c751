/*
 * Forwards each generic object operation to the matching entry in the object's own operations, so
 * callers need not know what kind of object they hold. Nothing is checked on the way: the object
 * and its operations must exist. Arguments, results and output pointers pass through unchanged.
 * HO_FindProperty turns a name into the kind of PropertyRef that the calls for reading, setting
 * and comparing values take.
 */
#include "include/object_operations.h"

#include "object_model/graphics_object.h"

bool HO_FindProperty(GObject_tag* object, const char* name, PropertyRef** ref) {
    return object->operations->findProperty(object, name, ref);
}
dqArray_tag* HO_GetProperty(GObject_tag* object, PropertyRef* ref) {
    return object->operations->getProperty(object, ref);
}
int HO_SetPropertyValue(GObject_tag* object, PropertyRef* ref, dqArray_tag* value) {
    return object->operations->setProperty(object, ref, value);
}
int HO_SetProperties(GObject_tag* object, PropertyRef** refs, dqArray_tag** values, int count) {
    return object->operations->setProperties(object, refs, values, count);
}
void HO_GetListing(GObject_tag* object) { object->operations->getListing(object); }
void HO_SetListing(GObject_tag* object) { object->operations->setListing(object); }
dqArray_tag* HO_SetInfo(GObject_tag* object, PropertyRef* ref) { return object->operations->setInfo(object, ref); }
void HO_Reset(GObject_tag* object) { object->operations->reset(object); }
// The release function and the failed flag are filled in, if at all, by the object's own
// operation; nothing is preset here.
PropertyValue HO_GetInternalValue(GObject_tag* object, PropertyRef* ref,
                                  void (**release)(PropertyValue, PropertyRecord*, GObject_tag*), bool* failed) {
    return object->operations->getInternalValue(object, ref, release, failed);
}
PropertyValue HO_ArrayToInternalValue(GObject_tag* object, PropertyRef* ref, dqArray_tag* array,
                                      void (**release)(void*, PropertyRecord*), bool* failed) {
    return object->operations->arrayToInternalValue(object, ref, array, release, failed);
}
bool HO_ValuesEqual(GObject_tag* object, PropertyRef* ref, PropertyValue a, PropertyValue b) {
    return object->operations->valuesEqual(object, ref, a, b);
}
