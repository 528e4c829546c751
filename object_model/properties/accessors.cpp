// Exported gets and sets of property values in their internal form: one set of functions for every kind of value and
// every way to name object and property.
#include "include/property_access.h"

#include <cstdarg>
#include <optional>
#include <type_traits>

#include "object_model/properties/class_property_map.h"
#include "object_model/properties/defaults.h"
#include "object_model/properties/engine.h"
#include "object_model/redraw.h"
#include "platform/core/saturate.h"

namespace {

using qv::AccessorName;
using qv::Asker;
using qv::StorageKind;

// A null result is harmless to the templates below: get returns its failure value, while set and
// release do nothing.
GObject_tag* objectOf(double handle) { return static_cast<GObject_tag*>(handle2pointer(handle)); }

// The two ways to name a property. Without a record it does not exist.
struct ByName {
    const char* name;
    // The name may also address a default or factory value; defaultKey and factory in the result
    // tell which.
    AccessorName find(GObject_tag* object) const { return qv::parseDefaultFactoryPrefix(object, name); }
};
// The id is in the caller's own numbering, and map translates it to a place among the records of
// the object's class.
struct ById {
    const PropertyMap_tag* map;
    int id;
    AccessorName find(GObject_tag* object) const {
        int index = propertyMapClientToIndex(map, id);
        const qv::ClassPropertyMap* own = object->propertyMap;
        // An object without a map and an index outside the class's records both count as an
        // unknown property.
        bool exists = own && index >= 0 && static_cast<size_t>(index) < own->records.size();
        // defaultKey is null here, so an id reaches only the object's own value, never a default.
        return {exists ? qv::Match::found : qv::Match::none,
                exists ? own->records[static_cast<size_t>(index)] : nullptr, nullptr, false, -1};
    }
};

// Conversions between the caller's kind of value and the property's. Ints and doubles convert into each other, but not
// to or from pointers.
template <class T>
bool suits(const PropertyRecord* record) {
    // True for int and double with integer or real storage, and for pointer types with pointer
    // storage only. An int read of a pointer property thus fails instead of returning part of an
    // address.
    return std::is_pointer_v<T> == (propStorageKind(record) == StorageKind::pointer);
}
// Call only after suits<T> has agreed: the pointer case does not look at the record. The member to
// read follows from the storage kind, not from T, so an integer property holding 3 gives 3.0 when
// asked for a double.
template <class T>
T valueAs(const PropertyRecord* record, PropertyValue value) {
    if constexpr (std::is_pointer_v<T>)
        return value.p;
    else if (propStorageKind(record) == StorageKind::integer)
        return value.asInt();
    else if constexpr (std::is_same_v<T, int>)
        return qv::saturate<int>(value.d);
    else
        return value.d;
}
// The reverse of valueAs. The value must be stored in the member that the property's storage kind
// names, as readers choose by that kind: an int 2 for a real property becomes 2.0.
template <class T>
PropertyValue valueFor(const PropertyRecord* record, T value) {
    if constexpr (std::is_pointer_v<T>)
        return value;
    else if (propStorageKind(record) == StorageKind::real)
        return static_cast<double>(value);
    else if constexpr (std::is_same_v<T, double>)
        return qv::saturate<int>(value);
    else
        return value;
}

// Asks the object's own defaults first and falls back to the factory value. A factory name skips
// the defaults. The value is returned as held, not copied, which is why release leaves defaults
// alone.
PropertyValue nearestDefault(const AccessorName& property, GObject_tag* object) {
    const PropertyValue* held =
        property.factory ? nullptr : defaultsFindValue(property.classId, property.record, object->defaults);
    return held ? *held : propFactoryValue(property.record);
}

// A null object, an unknown property and an unsuitable kind all give the same failure value, so
// callers cannot tell a failure from a property that really holds it.
template <class T, class Address>
T get(GObject_tag* object, Address address, T failure = T()) {
    if (!object) return failure;
    AccessorName property = address.find(object);
    if (!property.record || !suits<T>(property.record)) return failure;
    return valueAs<T>(property.record, property.defaultKey ? nearestDefault(property, object)
                                                           : qv::fetchValue(property.record, object, Asker::library));
}

void store(GObject_tag* object, const AccessorName& property, PropertyValue value) {
    // Three targets: the object's own value, a default kept on the object, or a factory value,
    // which is left unchanged without an error.
    if (!property.defaultKey)
        qv::storeValue(property.record, object, value, Asker::library);
    else if (!property.factory)
        defaultsSet(property.defaultKey, value, object->defaults);
}
// The result is 0 on every path and does not tell whether a value was stored.
template <class T, class Address>
int set(GObject_tag* object, Address address, T value) {
    if (!object) return 0;
    AccessorName property = address.find(object);
    if (property.record && suits<T>(property.record)) store(object, property, valueFor(property.record, value));
    return 0;
}

template <class Address>
void release(GObject_tag* object, Address address, void* value) {
    if (!object) return;
    AccessorName property = address.find(object);
    // Default and factory values are skipped: get hands out the held pointer itself, and releasing
    // it would leave the defaults with a dead one.
    if (property.record && !property.defaultKey)
        qv::releasePointerValue(property.record, object, value, Asker::library);
}

// Lists of settings
struct Arguments {
    // Wrapped in a struct so that it can be passed by reference. A bare va_list may be an array
    // type, and all readers must advance the same list.
    va_list list;
};
// The storage kind decides which type is read, and nothing is converted as in set. The caller must
// pass exactly that type: for a real property 1.0, not 1, or this value and those after it are
// misread.
PropertyValue nextValue(const PropertyRecord* record, Arguments& arguments) {
    switch (propStorageKind(record)) {
        case StorageKind::integer:
            return va_arg(arguments.list, int);
        case StorageKind::real:
            return va_arg(arguments.list, double);
        case StorageKind::pointer:
            return va_arg(arguments.list, void*);
    }
    return {};
}

// nextAddress returns nullopt at the end of the list. An unknown property also ends the list, because the size of its
// value is unknown.
template <class NextAddress>
int setAll(GObject_tag* object, Arguments& arguments, NextAddress nextAddress) {
    if (!object) return 0;
    // Groups the changes of the whole list; finish closes the group after the last one.
    qv::ChangeBatch batch(object);
    while (auto address = nextAddress()) {
        AccessorName property = address->find(object);
        if (!property.record) break;
        store(object, property, nextValue(property.record, arguments));
        // Storing a value may delete the object. The rest of the list is then left unread and
        // finish is not called.
        if (!batch.isAlive()) return 0;
    }
    batch.finish();
    return 0;
}
int setOnObjectsByName(GObject_tag* object, Arguments& arguments) {
    return setAll(object, arguments, [&]() -> std::optional<ByName> {
        // A null pointer in place of a name ends the list. It must be passed as a pointer, because
        // a plain 0 is an int and may be narrower.
        const char* name = va_arg(arguments.list, const char*);
        return name ? std::optional(ByName{name}) : std::nullopt;
    });
}
int setOnObjectsByIndex(GObject_tag* object, const PropertyMap_tag* map, Arguments& arguments) {
    return setAll(object, arguments, [&]() -> std::optional<ById> {
        // The id -1 ends the list.
        int id = va_arg(arguments.list, int);
        return id != -1 ? std::optional(ById{map, id}) : std::nullopt;
    });
}

}  // namespace

// By object and name
int goGetInt(GObject_tag* o, const char* name) { return get<int>(o, ByName{name}); }
double goGetDouble(GObject_tag* o, const char* name) { return get<double>(o, ByName{name}); }
// Gives 0 on failure, unlike pmoGetHandle, which gives -1.
double goGetHandle(GObject_tag* o, const char* name) { return get<double>(o, ByName{name}); }
void* goGetPointer(GObject_tag* o, const char* name) { return get<void*>(o, ByName{name}); }
int goSetInt(GObject_tag* o, const char* name, int value) { return set(o, ByName{name}, value); }
int goSetDouble(GObject_tag* o, const char* name, double value) { return set(o, ByName{name}, value); }
int goSetHandle(GObject_tag* o, const char* name, double value) { return set(o, ByName{name}, value); }
int goSetPointer(GObject_tag* o, const char* name, void* value) { return set(o, ByName{name}, value); }
void goReleasePointer(GObject_tag* o, const char* name, void* value) { release(o, ByName{name}, value); }
// Frees by the property's record alone and never touches the object's stored value, so names of
// defaults work here too, unlike in goReleasePointer.
void goFreePointer(GObject_tag* o, const char* name, void* value) {
    if (PropertyRecord* record = o ? ByName{name}.find(o).record : nullptr) propFreeValue(record, value);
}
// Null for an unknown property and for one that does not hold pointers. The copy is made by the
// rules of the property's record, and goFreePointer with the same name frees by that record.
void* goCopyPointer(GObject_tag* o, const char* name, void* value) {
    PropertyRecord* record = o ? ByName{name}.find(o).record : nullptr;
    return record && suits<void*>(record) ? propCopyValue(record, value).p : nullptr;
}
// For goSet(o, "A", 1, "B", 2.5, nullptr), with A an integer property and B a real one, the loop
// reads an int for A and a double for B, then stops at the null name.
int goSet(GObject_tag* o, ...) {
    Arguments arguments;
    va_start(arguments.list, o);
    int result = setOnObjectsByName(o, arguments);
    va_end(arguments.list);
    return result;
}

// By handle and name
int hGetInt(double h, const char* name) { return get<int>(objectOf(h), ByName{name}); }
double hGetDouble(double h, const char* name) { return get<double>(objectOf(h), ByName{name}); }
double hGetHandle(double h, const char* name) { return get<double>(objectOf(h), ByName{name}); }
void* hGetPointer(double h, const char* name) { return get<void*>(objectOf(h), ByName{name}); }
int hSetInt(double h, const char* name, int value) { return set(objectOf(h), ByName{name}, value); }
int hSetDouble(double h, const char* name, double value) { return set(objectOf(h), ByName{name}, value); }
int hSetHandle(double h, const char* name, double value) { return set(objectOf(h), ByName{name}, value); }
int hSetPointer(double h, const char* name, void* value) { return set(objectOf(h), ByName{name}, value); }
void hReleasePointer(double h, const char* name, void* value) { release(objectOf(h), ByName{name}, value); }
// The handle is resolved once, before the first value is stored. If it yields no object, none of
// the list is read.
int hSet(double h, ...) {
    Arguments arguments;
    va_start(arguments.list, h);
    int result = setOnObjectsByName(objectOf(h), arguments);
    va_end(arguments.list);
    return result;
}

// By object and client id
int pmoGetInt(GObject_tag* o, const PropertyMap_tag* map, int id) { return get<int>(o, ById{map, id}); }
double pmoGetDouble(GObject_tag* o, const PropertyMap_tag* map, int id) { return get<double>(o, ById{map, id}); }
// The explicit -1 marks a missing handle, since 0 can be a real one.
double pmoGetHandle(GObject_tag* o, const PropertyMap_tag* map, int id) { return get(o, ById{map, id}, -1.0); }
void* pmoGetPointer(GObject_tag* o, const PropertyMap_tag* map, int id) { return get<void*>(o, ById{map, id}); }
int pmoSetInt(GObject_tag* o, const PropertyMap_tag* map, int id, int value) { return set(o, ById{map, id}, value); }
int pmoSetDouble(GObject_tag* o, const PropertyMap_tag* map, int id, double value) {
    return set(o, ById{map, id}, value);
}
int pmoSetHandle(GObject_tag* o, const PropertyMap_tag* map, int id, double value) {
    return set(o, ById{map, id}, value);
}
int pmoSetPointer(GObject_tag* o, const PropertyMap_tag* map, int id, void* value) {
    return set(o, ById{map, id}, value);
}
void pmoReleasePointer(GObject_tag* o, const PropertyMap_tag* map, int id, void* value) {
    release(o, ById{map, id}, value);
}
// The list holds pairs of id and value and ends with -1, for example 4, 1.5, -1 when id 4 names a
// real property.
int pmoSet(GObject_tag* o, const PropertyMap_tag* map, ...) {
    Arguments arguments;
    va_start(arguments.list, map);
    int result = setOnObjectsByIndex(o, map, arguments);
    va_end(arguments.list);
    return result;
}

// By handle and client id
int pmGetInt(double h, const PropertyMap_tag* map, int id) { return get<int>(objectOf(h), ById{map, id}); }
double pmGetDouble(double h, const PropertyMap_tag* map, int id) { return get<double>(objectOf(h), ById{map, id}); }
// Fails with -1 for an unresolved handle as well as for an unknown id.
double pmGetHandle(double h, const PropertyMap_tag* map, int id) { return get(objectOf(h), ById{map, id}, -1.0); }
void* pmGetPointer(double h, const PropertyMap_tag* map, int id) { return get<void*>(objectOf(h), ById{map, id}); }
int pmSetInt(double h, const PropertyMap_tag* map, int id, int value) { return set(objectOf(h), ById{map, id}, value); }
int pmSetDouble(double h, const PropertyMap_tag* map, int id, double value) {
    return set(objectOf(h), ById{map, id}, value);
}
int pmSetHandle(double h, const PropertyMap_tag* map, int id, double value) {
    return set(objectOf(h), ById{map, id}, value);
}
int pmSetPointer(double h, const PropertyMap_tag* map, int id, void* value) {
    return set(objectOf(h), ById{map, id}, value);
}
void pmReleasePointer(double h, const PropertyMap_tag* map, int id, void* value) {
    release(objectOf(h), ById{map, id}, value);
}
// Ids are read as in pmoSet. The list is started and ended in this function because va_end must be
// called where va_start was.
int pmSet(double h, const PropertyMap_tag* map, ...) {
    Arguments arguments;
    va_start(arguments.list, map);
    int result = setOnObjectsByIndex(objectOf(h), map, arguments);
    va_end(arguments.list);
    return result;
}
