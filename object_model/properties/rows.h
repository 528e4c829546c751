// How a class describes its properties: one typed row each. A new property is one line.
//
//   inline constexpr PropertyRow lineRows[] = {
//       row<DataType::real>("LineWidth", field<&LineData::lineWidth>)
//           .factory(0.5)
//           .check(Matrix_to_positive_Real_set_check_fcn),
//       row<DataType::enumeration>("Marker", field<&LineData::marker>).values(markerTable).factory(MARKER_NONE),
//   };
//
// A field may lie in the base record, in a larger record that begins with it, or in the class's private record.
// Numbers may have any arithmetic or enumeration type. Pointer values may be held by value (Real_point limits), by a
// std::unique_ptr with a releaser, or by a plain pointer that the class frees; a set stores a copy, then frees the old.
#pragma once

#include <cstring>
#include <memory>
#include <type_traits>

#include "object_model/graphics_object.h"
#include "object_model/properties/record.h"

namespace qv {

template <auto Free>
struct Releaser {
    template <class T>
    void operator()(T* p) const {
        Free(p);
    }
};

void* copyForRecord(const PropertyRecord* record, const void* value);  // the data type's duplicate; null for null

template <class M>
PropertyValue loadField(const M& member) {
    if constexpr (std::is_floating_point_v<M>)
        return PropertyValue(static_cast<double>(member));
    else if constexpr (std::is_arithmetic_v<M> || std::is_enum_v<M>)
        return PropertyValue(static_cast<int32_t>(member));
    else if constexpr (std::is_pointer_v<M>)
        return PropertyValue(static_cast<const void*>(member));
    else if constexpr (requires { member.get(); })
        return PropertyValue(static_cast<const void*>(member.get()));
    else
        return PropertyValue(static_cast<const void*>(&member));
}

void freeForRecord(const PropertyRecord* record, void* value);

template <class M>
void storeField(M& member, PropertyValue value, const PropertyRecord* record) {
    if constexpr (std::is_floating_point_v<M>)
        member = static_cast<M>(value.d);
    else if constexpr (std::is_arithmetic_v<M> || std::is_enum_v<M>)
        member = static_cast<M>(value.asInt());
    else if constexpr (std::is_pointer_v<M>) {
        M old = member;  // copy first, so that setting a value to itself is safe
        member = static_cast<M>(copyForRecord(record, value.p));
        freeForRecord(record, old);
    } else if constexpr (requires { member.get(); }) {
        member.reset(static_cast<typename M::pointer>(copyForRecord(record, value.p)));
    } else {
        static_assert(std::is_trivially_copyable_v<M>);
        if (value.p) std::memmove(&member, value.p, sizeof member);
    }
}

template <auto Member>
struct Field;
template <class C, class M, M C::*Member>
struct Field<Member> {
    using Type = M;
    static M* of(GObject_tag* object) {
        if constexpr (std::is_base_of_v<GObject_tag, C> || std::is_same_v<GObject_tag, C>)
            return &(static_cast<C*>(object)->*Member);
        else
            return object->privateData ? &(static_cast<C*>(object->privateData)->*Member) : nullptr;
    }
    static PropertyValue get(GObject_tag* object, const PropertyRecord*) {
        M* member = of(object);
        return member ? loadField(*member) : PropertyValue();
    }
    static void set(GObject_tag* object, PropertyValue value, PropertyRecord* record) {
        if (M* member = of(object)) storeField(*member, value, record);
    }
};
template <auto Member>
inline constexpr Field<Member> field{};

// One element of a field that is an array: element<&AxesData::limits, 0>.
template <auto Member, size_t Index>
struct Element {
    using Type = std::remove_extent_t<typename Field<Member>::Type>;
    static PropertyValue get(GObject_tag* object, const PropertyRecord*) {
        auto* array = Field<Member>::of(object);
        return array ? loadField((*array)[Index]) : PropertyValue();
    }
    static void set(GObject_tag* object, PropertyValue value, PropertyRecord* record) {
        if (auto* array = Field<Member>::of(object)) storeField((*array)[Index], value, record);
    }
};
template <auto Member, size_t Index>
inline constexpr Element<Member, Index> element{};

struct PropertyRow {
    PropertyRecord record;

    constexpr PropertyRow with(auto change) const {
        PropertyRow row = *this;
        change(row.record);
        return row;
    }
    constexpr PropertyRow factory(PropertyValue v) const {
        return with([&](PropertyRecord& r) { r.factory = v; });
    }
    template <class T>  // a number or an enumerator, converted to the property's storage kind
    requires(std::is_arithmetic_v<T> || std::is_enum_v<T>) constexpr PropertyRow factory(T v) const {
        bool isReal = storageKindOf(record.dataType) == StorageKind::real;
        return factory(isReal ? PropertyValue(static_cast<double>(v)) : PropertyValue(static_cast<int32_t>(v)));
    }
    constexpr PropertyRow access(uint32_t bits) const {
        return with([&](PropertyRecord& r) { r.access = bits; });
    }
    constexpr PropertyRow status(int s) const {
        return with([&](PropertyRecord& r) { r.status = s; });
    }
    constexpr PropertyRow values(const PropertyEnumTable& t) const {
        return with([&](PropertyRecord& r) { r.enumTable = const_cast<PropertyEnumTable*>(&t); });
    }
    constexpr PropertyRow check(PropertyRecord::SetCheck* f) const {
        return with([&](PropertyRecord& r) { r.setCheck = f; });
    }
    constexpr PropertyRow convert(PropertyRecord::GetConvert* f) const {
        return with([&](PropertyRecord& r) { r.getConvert = f; });
    }
    constexpr PropertyRow print(PropertyRecord::PrintValues* f) const {
        return with([&](PropertyRecord& r) { r.printValues = f; });
    }
    constexpr PropertyRow get(PropertyRecord::RawGet* f) const {
        return with([&](PropertyRecord& r) { r.rawGet = f; });
    }
    constexpr PropertyRow set(PropertyRecord::RawSet* f) const {
        return with([&](PropertyRecord& r) { r.rawSet = f; });
    }
    constexpr PropertyRow equal(PropertyRecord::Equal* f) const {
        return with([&](PropertyRecord& r) { r.equal = f; });
    }
    constexpr PropertyRow release(void (*f)(PropertyValue, PropertyRecord*, GObject_tag*)) const {
        return with([&](PropertyRecord& r) { r.release = f; });
    }
    constexpr PropertyRow initialise(void (*f)(PropertyRecord*)) const {
        return with([&](PropertyRecord& r) { r.initialiser = f; });
    }
    constexpr PropertyRow info(dqArray_tag* (*f)(GObject_tag*, PropertyRecord*)) const {
        return with([&](PropertyRecord& r) { r.setInfo = f; });
    }
    constexpr PropertyRow warning(const char* id, const char* text) const {
        return with([&](PropertyRecord& r) {
            r.warningId = id;
            r.warningText = text;
        });
    }
    constexpr PropertyRow changedBy(auto... names) const {
        return with([&](PropertyRecord& r) { r.changedBy = {names...}; });
    }
    constexpr PropertyRow readOnly() const {
        return with([](PropertyRecord& r) {
            r.rawSet = nullptr;
            r.access = readOnlyAccess;
        });
    }
};

// A property kept in a field.
template <DataType Type, class F>
constexpr PropertyRow row(const char* name, F) {
    using M = typename F::Type;
    static_assert(std::is_floating_point_v<M> == (storageKindOf(Type) == StorageKind::real),
                  "a number of another kind");
    static_assert((std::is_arithmetic_v<M> || std::is_enum_v<M>) == (storageKindOf(Type) != StorageKind::pointer),
                  "a number for a pointer");
    PropertyRow r;
    r.record.name = name;
    r.record.dataType = Type;
    r.record.rawGet = &F::get;
    r.record.rawSet = &F::set;
    return r;
}
// A property without a field. Give it a getter and, unless it is read-only, a setter.
template <DataType Type>
constexpr PropertyRow row(const char* name) {
    PropertyRow r;
    r.record.name = name;
    r.record.dataType = Type;
    return r;
}

template <size_t N>
constexpr PropertyEnumTable enumTable(const PropertyEnumEntry (&entries)[N]) {
    return {static_cast<int>(N), const_cast<PropertyEnumEntry*>(entries), nullptr};
}

template <size_t N>
constexpr bool namesAreUnique(const PropertyRow (&rows)[N]) {
    for (size_t i = 0; i < N; ++i)
        for (size_t k = i + 1; k < N; ++k)
            if (std::string_view(rows[i].record.name) == rows[k].record.name) return false;
    return true;
}

// Values shared by many classes.
inline constexpr const char* obsoleteYesNoId = "ZEVRA:Plexiview:ObsoleteYesNoValue";
inline constexpr const char* obsoleteYesNoText =
    "the use of 'yes' and 'no' as property values is being phased\nout and replaced with 'on' and 'off'.  This "
    "property accepts both\n"
    "forms in this ZEVRA version, but will issue an error if set to 'yes'\nor 'no' in a future version.  Please change "
    "any occurrences of 'yes'\n"
    "and 'no' in your code to 'on' and 'off' at your earliest convenience";
inline constexpr PropertyEnumEntry onOffEntries[] = {{"on", 1, 0, nullptr, nullptr}, {"off", 0, 0, nullptr, nullptr}};
inline constexpr PropertyEnumTable onOffTable = enumTable(onOffEntries);
inline constexpr PropertyEnumEntry onOffYesNoEntries[] = {{"on", 1, 0, nullptr, nullptr},
                                                          {"off", 0, 0, nullptr, nullptr},
                                                          {"no", 0, obsolete, obsoleteYesNoId, obsoleteYesNoText},
                                                          {"yes", 1, obsolete, obsoleteYesNoId, obsoleteYesNoText}};
inline constexpr PropertyEnumTable onOffYesNoTable = enumTable(onOffYesNoEntries);
inline constexpr PropertyEnumEntry modeEntries[] = {{"auto", MODE_AUTO, 0, nullptr, nullptr},
                                                    {"manual", MODE_MANUAL, 0, nullptr, nullptr}};
inline constexpr PropertyEnumTable modeTable = enumTable(modeEntries);

// Factory values: row.factory(&unitLimits)
inline constexpr NReals noNumbers = {0, nullptr};
inline constexpr Real_point unitLimits = {0, 1};
inline constexpr Color_tag blackColor = {0, 0, 0, 0, 0, 0x000000}, whiteColor = {1, 1, 1, 0, 0, 0xffffff};
inline const NStrings noStrings;

}  // namespace qv
