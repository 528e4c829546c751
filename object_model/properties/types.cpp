// The table of the 36 kinds of property values, and the one place that reads it. A record's own function wins over
// its type's. Rows that are empty here belong to modules, which fill them with propSetTypeEntry.
#include <algorithm>
#include <array>
#include <memory>

#include "object_model/properties/engine.h"
#include "object_model/properties/rows.h"
#include "object_model/properties/set_checks.h"
#include "object_model/values/conversion.h"
#include "object_model/values/equality.h"

namespace {

using qv::DataType;
using qv::StorageKind;

// The functions of a value type in the form of the table.
template <class T, auto Copy>
void* copyOf(const void* value, PropertyRecord*) {
    // The table stores untyped function pointers, so the cast back to T happens here. T must be
    // the type that the row's values really point to, because nothing checks it at run time.
    return Copy(static_cast<const T*>(value));
}
template <class T, auto Free>
void release(void* value, PropertyRecord*) {
    // Free comes from the same row as Copy and FromArray and must undo what both of them allocate.
    Free(static_cast<T*>(value));
}
template <auto Convert>
PropertyValue fromArray(dqArray_tag* array, PropertyRecord* record) {
    // A conversion that can be called with the record gets it, for instance to look up words in
    // the record's table. The others get the array alone. The choice is made at compile time for
    // each row.
    if constexpr (requires { Convert(array, record); })
        return Convert(array, record);
    else
        return Convert(array);
}

// This pair keeps new together with delete. A list made in another way must not reach
// free_NStrings, nor one made here utFree.
NStrings* copy_NStrings(const NStrings* strings) { return new NStrings(*strings); }
void free_NStrings(NStrings* strings) { delete strings; }

// Fills in only the id and the storage kind. The readers below take a null function as "not
// available": values then compare as different, and conversions give an empty value or null.
constexpr PropertyTypeEntry emptyType(DataType id) {
    return {id, qv::storageKindOf(id), nullptr, nullptr, nullptr, nullptr, nullptr, nullptr, nullptr, nullptr};
}
template <auto FromArray>
constexpr PropertyTypeEntry numberType(DataType id) {
    // Numbers leave duplicate and free null, since propCopyValue hands them on as they are and
    // propFreeValue skips them.
    PropertyTypeEntry entry = emptyType(id);
    // The storage kind picks the comparison: a row stored as real gets Real_isEqual, any other
    // number row int_isEqual. A number has no length to cap, so both forms of equality are the
    // same function.
    entry.equal = entry.equalCapped = entry.storageKind == StorageKind::real ? Real_isEqual : int_isEqual;
    entry.arrayToValue = fromArray<FromArray>;
    return entry;
}
// For values held by pointer. Copy and FromArray both hand over a value that the caller owns, and
// Free ends either one, so the three must agree on the allocator. The capped equality is given
// separately because long vectors and arrays have one of their own.
template <class T, auto Copy, auto Free, auto FromArray>
constexpr PropertyTypeEntry pointerType(DataType id, PropertyRecord::Equal* equal, PropertyRecord::Equal* equalCapped) {
    PropertyTypeEntry entry = emptyType(id);
    entry.duplicate = copyOf<T, Copy>;
    entry.free = release<T, Free>;
    entry.equal = equal;
    entry.equalCapped = equalCapped;
    entry.arrayToValue = fromArray<FromArray>;
    return entry;
}
// For values in a single block that utFree releases. A type that owns further blocks needs
// pointerType with its own Free, or those blocks would leak.
template <class T, auto Copy, auto FromArray>
constexpr PropertyTypeEntry plainType(DataType id, PropertyRecord::Equal* equal) {
    return pointerType<T, Copy, utFree, FromArray>(id, equal, equal);
}
// Copying and converting are the same step here, because the host value is already an array: both
// make a shared copy, which dqReleaseArray gives back.
constexpr PropertyTypeEntry arrayType(DataType id) {
    return pointerType<dqArray_tag, dqCreateSharedCopyNotOnArrayList, dqReleaseArray, dqCreateSharedCopyNotOnArrayList>(
        id, Matrix_isEqual, Matrix_isEqualCapped);
}
// Serves both colour rows. What sets them apart is passed to complete: the get conversion and the
// set-check, of which the one for colorOrNone also accepts the word for no colour.
constexpr PropertyTypeEntry colorType(DataType id) {
    return pointerType<Color_tag, copy_ColorPtr, destroy_ColorPtr, Matrix_to_Color>(id, Color_isEqual, Color_isEqual);
}
// With the functions that serve most records of the type.
constexpr PropertyTypeEntry complete(PropertyTypeEntry entry, PropertyRecord::GetConvert* getConvert,
                                     PropertyRecord::SetCheck* setCheck,
                                     PropertyRecord::PrintValues* printValues = nullptr) {
    // The entry is a copy, so the builders can be nested in one expression. Without printValues
    // the row keeps null, and propPrintValuesFcn then finds a function only if the record brings
    // one.
    entry.getConvert = getConvert;
    entry.setCheck = setCheck;
    entry.printValues = printValues;
    return entry;
}

// Initialised at compile time, because static objects of other modules fill rows.
constinit std::array types = {
    complete(numberType<Matrix_to_EnumValue>(DataType::enumeration), EnumProperty_to_Matrix, EnumProperty_set_check_fcn,
             printEnumValues),
    complete(pointerType<ColorSpec, dup_ColorSpec, free_ColorSpec, Matrix_to_ColorSpec>(
                 DataType::colorSpec, ColorSpec_isEqual, ColorSpec_isEqual),
             ColorSpec_get_convert_fcn, Matrix_to_ColorSpec_set_check_fcn, printColorSpecValues),
    complete(plainType<AlphaSpec, dup_AlphaSpec, Matrix_to_AlphaSpec>(DataType::alphaSpec, AlphaSpec_isEqual),
             AlphaSpec_get_convert_fcn, Matrix_to_AlphaSpec_set_check_fcn, printAlphaSpecValues),
    complete(pointerType<QCallback, CopyQCallback, DestroyQCallback, MatrixToQCallback>(
                 DataType::callback, QCallback_isEqual, QCallback_isEqual),
             QCallback_get_convert_fcn, Matrix_to_QCallback_set_check_fcn, printCallbackValues),
    emptyType(DataType::javaValue),
    emptyType(DataType::javaObject),
    emptyType(DataType::dictionaryInt),
    emptyType(DataType::dictionaryReal),
    emptyType(DataType::dictionaryPointer),
    complete(numberType<Matrix_to_int>(DataType::integer), int_get_convert_fcn, qv::convertAndStore<Matrix_to_int>),
    complete(numberType<Matrix_to_Real>(DataType::real), Real_get_convert_fcn, Matrix_to_Real_set_check_fcn),
    complete(numberType<Matrix_to_int>(DataType::character), int_get_convert_fcn, qv::convertAndStore<Matrix_to_int>),
    complete(numberType<Matrix_to_Real>(DataType::handle), Handle_get_convert_fcn, Matrix_to_Handle_set_check_fcn),
    complete(numberType<Matrix_to_Real_or_minus1>(DataType::contextMenu), Handle_get_convert_fcn,
             Matrix_to_Handle_set_check_fcn),
    complete(numberType<Matrix_to_int>(DataType::colorCount), int_get_convert_fcn, qv::convertAndStore<Matrix_to_int>),
    complete(pointerType<NStrings, copy_NStrings, free_NStrings, Matrix_to_NStrings>(
                 DataType::stringList, NStrings_isEqual, NStrings_isEqualCapped),
             NStrings_get_convert_fcn, Matrix_to_NStrings_set_check_fcn),
    complete(pointerType<NInts, dup_NInts, free_NInts, Matrix_to_Nints>(DataType::intVector, NInts_isEqual,
                                                                        NInts_isEqualCapped),
             NInts_get_convert_fcn, qv::convertAndStore<Matrix_to_Nints>),
    complete(plainType<char, utStrdup, Matrix_to_string>(DataType::string, string_isEqual), string_get_convert_fcn,
             Matrix_to_string_set_check_fcn),
    complete(arrayType(DataType::array), Matrix_get_convert_fcn, Matrix_to_Matrix_set_check_fcn),
    complete(pointerType<NReals, dup_NReals, free_NReals, Matrix_to_NReals>(DataType::realVector, NReals_isEqual,
                                                                            NReals_isEqualCapped),
             NReals_get_convert_fcn, Matrix_to_NReals_set_check_fcn),
    emptyType(DataType::view),
    emptyType(DataType::transform),
    complete(plainType<zevraRect, dup_zevraRect, Matrix_to_zevraRect>(DataType::position, zevraRect_isEqual),
             zevraRect_get_convert_fcn, Matrix_to_zevraRect_set_check_fcn),
    complete(plainType<Real_point, dup_Real_point, Matrix_to_Real_point>(DataType::point, Real_point_isEqual),
             Real_point_get_convert_fcn, Matrix_to_Real_point_set_check_fcn),
    complete(plainType<Real_point3, dup_Real_point3, Matrix_to_Real_point3>(DataType::point3, Real_point3_isEqual),
             Real_point3_get_convert_fcn, Matrix_to_3element_Vector_set_check_fcn),
    complete(
        plainType<Real_point3, dup_Real_point3, Matrix_to_Real_point3>(DataType::textPosition, Real_point3_isEqual),
        Real_point3_get_convert_fcn, Matrix_to_3element_Vector_set_check_fcn),
    complete(plainType<zkrect, dup_Rect, Matrix_to_Rect>(DataType::rectangle, Rect_isEqual), Rect_get_convert_fcn,
             Matrix_to_Rect_set_check_fcn),
    complete(plainType<Point, dup_Point, Matrix_to_Point>(DataType::pixelPoint, Point_isEqual), Point_get_convert_fcn,
             Matrix_to_Point_set_check_fcn),
    complete(colorType(DataType::color), Color_get_convert_fcn, Matrix_to_Color_set_check_fcn),
    complete(colorType(DataType::colorOrNone), ColorOrNone_get_convert_fcn, Matrix_to_ColorOrNone_set_check_fcn),
    emptyType(DataType::colorList),
    complete(plainType<Real_point, dup_Real_point, Matrix_to_Real_point>(DataType::limits, Real_point_isEqual),
             Real_point_get_convert_fcn, Matrix_to_IncreasingPair_set_check_fcn),
    complete(plainType<Real_point, dup_Real_pair, Matrix_to_Real_point>(DataType::pair, Real_pair_isEqual),
             Real_point_get_convert_fcn, Matrix_to_Real_point_set_check_fcn),
    emptyType(DataType::lineStyleOrder),
    emptyType(DataType::unused),
    complete(arrayType(DataType::annotation), Matrix_get_convert_fcn, Matrix_to_Matrix_set_check_fcn),
};
// This checks the number of rows but not their order. propTypeEntry finds a row by its position,
// so each row must stand where its DataType has its number: two swapped rows would still compile
// and give values the functions of the wrong type.
static_assert(types.size() == static_cast<size_t>(DataType::count));

// Plot objects and the like are copied with their listeners running, others silently.
bool copiesWithListeners(int classId) {
    // The class is that of the object copied to. A class that is not listed still receives its
    // values, but by rawSet alone, without the dictionary and without setting a linked mode to
    // manual.
    const int classes[] = {AXES_object,      UICONTROL_object, UICONTAINER_object, UIPANEL_object, GROUP_object,
                           TRANSFORM_object, IMAGE_object,     LIGHT_object,       LINE_object,    PATCH_object,
                           RECTANGLE_object, SURFACE_object,   TEXT_object};
    return std::find(std::begin(classes), std::end(classes), classId) != std::end(classes);
}

}  // namespace

// A type outside the table gets the row of DataType::unused, which starts out empty, so callers
// receive a valid reference and find null functions in it.
const PropertyTypeEntry& propTypeEntry(DataType type) {
    auto row = static_cast<size_t>(type);
    return types[row < types.size() ? row : static_cast<size_t>(DataType::unused)];
}
// Replaces the whole row, so a module must supply every function it wants to keep, and the storage
// kind too. The id chooses the row, and at() throws std::out_of_range for one past the end.
void propSetTypeEntry(const PropertyTypeEntry& entry) { types.at(static_cast<size_t>(entry.id)) = entry; }

// The result is null if neither the record nor its type has a function, so callers must test it,
// as propValueToArray does. The same holds for the three lookups that follow.
PropertyRecord::GetConvert* propGetConvertFcn(const PropertyRecord* r) {
    return r->getConvert ? r->getConvert : propTypeEntry(r->dataType).getConvert;
}
PropertyRecord::SetCheck* propSetCheckFcn(const PropertyRecord* r) {
    return r->setCheck ? r->setCheck : propTypeEntry(r->dataType).setCheck;
}
PropertyRecord::PrintValues* propPrintValuesFcn(const PropertyRecord* r) {
    return r->printValues ? r->printValues : propTypeEntry(r->dataType).printValues;
}
PropertyRecord::Equal* propEqualFcn(const PropertyRecord* r) {
    return r->equal ? r->equal : propTypeEntry(r->dataType).equal;
}

// Without a function for equality two values count as different, even a value and itself. A caller
// that skips unchanged values will then store rather than miss a change.
bool propValuesEqual(PropertyRecord* r, PropertyValue a, PropertyValue b) {
    PropertyRecord::Equal* equal = propEqualFcn(r);
    return equal && equal(a, b, r);
}
// For a pointer type this is the record's own pointer, not a copy. Use propCopyValue on it before
// giving it to anything that will free it.
PropertyValue propFactoryValue(const PropertyRecord* r) { return r->factory; }
// A number is returned as it is. A pointer is duplicated by its type and then belongs to the
// caller, who ends it with propFreeValue. Null stays null.
PropertyValue propCopyValue(PropertyRecord* r, PropertyValue v) {
    return propStorageKind(r) == StorageKind::pointer ? PropertyValue(qv::copyForRecord(r, v.p)) : v;
}
void propFreeValue(PropertyRecord* r, PropertyValue v) {
    if (propStorageKind(r) == StorageKind::pointer) qv::freeForRecord(r, v.p);
}
// Uses the conversion of the type only, since a record has none of its own to override it. Nothing
// is stored and the record's set-check is not run, so its rules are not applied. The caller owns a
// pointer result.
PropertyValue propArrayToValue(PropertyRecord* r, dqArray_tag* a) {
    auto* convert = propTypeEntry(r->dataType).arrayToValue;
    return convert ? convert(a, r) : PropertyValue();
}
// Reuses the function that serves get, but hands it the value by address and null for the two
// arguments before it. A record's own getConvert must therefore work from the given value and not
// count on an object.
dqArray_tag* propValueToArray(PropertyRecord* r, PropertyValue v) {
    PropertyRecord::GetConvert* convert = propGetConvertFcn(r);
    return convert ? convert(r, nullptr, nullptr, &v, r->enumTable) : nullptr;
}

void propCopyBetweenObjects(GObject_tag* to, GObject_tag* from, PropertyRecord* r) {
    // A property that cannot be both read and written directly is left out without an error.
    if (!r->rawGet || !r->rawSet) return;
    const PropertyValue value = r->rawGet(from, r);
    const auto release = [&](PropertyRecord*) {
        // The value came from the source object, so it is released against that one and not
        // against the target.
        if (r->release) r->release(value, r, from);
    };
    // Here unique_ptr serves only as a scope guard: r is held because the deleter runs for a
    // non-null pointer, and the record itself is not deleted. The value stays valid until the
    // store below has ended, after which the target must not depend on it.
    const std::unique_ptr<PropertyRecord, decltype(release)> held(r, release);  // also when a bean refuses the value
    // storeValue goes through the dictionary if the record has an entry there, and also sets a
    // linked mode to manual. rawSet does neither.
    if (copiesWithListeners(to->classId))
        qv::storeValue(r, to, value, qv::Asker::library);
    else
        r->rawSet(to, value, r);
}

namespace qv {

// Gives null for a null value and also for a type without a duplicate function, so null does not
// prove that the source was null. The const_cast is there because the functions of the table take
// a mutable record.
void* copyForRecord(const PropertyRecord* record, const void* value) {
    auto* duplicate = propTypeEntry(record->dataType).duplicate;
    return value && duplicate ? duplicate(value, const_cast<PropertyRecord*>(record)) : nullptr;
}
// Does nothing for null or for a type without a free function, so a caller need not test first.
void freeForRecord(const PropertyRecord* record, void* value) {
    auto* release = propTypeEntry(record->dataType).free;
    if (value && release) release(value, const_cast<PropertyRecord*>(record));
}

}  // namespace qv
