// The records that describe one property of one class, and one data type.
// Object modules write rows (rows.h); a class turns them into its own records when it is registered.
#pragma once

#include <array>

#include "include/value_types.h"
#include "platform/objects/type_code.h"

struct GObject_tag;
struct DefaultNode;
class QBPropInfo;

using PropertyEnumTable = utEnumTable;  // entries with a status other than 0 are hidden while HideUndocumented is on
using PropertyEnumEntry = utEnumEntry;

namespace qv {

enum class DataType : int {
    enumeration = 0,
    colorSpec,
    alphaSpec,
    callback,
    javaValue,
    javaObject,
    dictionaryInt,
    dictionaryReal,
    dictionaryPointer,
    integer = 9,
    real,
    character,
    handle,
    contextMenu,
    colorCount,
    stringList,
    intVector,
    string,
    array,
    realVector,
    view = 20,
    transform,
    position,
    point,
    point3,
    textPosition,
    rectangle,
    pixelPoint,
    color,
    colorOrNone,
    colorList,
    limits = 31,
    pair,
    lineStyleOrder,
    unused,
    annotation,
    count
};
enum class StorageKind : int { integer = 0, real = 1, pointer = 2 };
constexpr StorageKind storageKindOf(DataType type) {
    switch (type) {
        case DataType::enumeration:
        case DataType::integer:
        case DataType::character:
        case DataType::colorCount:
        case DataType::dictionaryInt:
            return StorageKind::integer;
        case DataType::real:
        case DataType::handle:
        case DataType::contextMenu:
        case DataType::dictionaryReal:
            return StorageKind::real;
        default:
            return StorageKind::pointer;
    }
}

// The code by which the dictionary and the class object system identify a storage kind.
constexpr int typeCodeOf(StorageKind kind) {
    if (kind == StorageKind::integer) return TypeCode::integer;
    return kind == StorageKind::real ? TypeCode::real : TypeCode::pointer;
}

enum Access : uint32_t {
    canSet = 0x1,
    canDefault = 0x2,
    factoryAtCreation = 0x4,
    canReset = 0x8,
    isSaved = 0x10,
    isCopied = 0x20,
    abortsSet = 0x40,
    isObserved = 0x80,
    convertsInternally = 0x100,
    isInspected = 0x200,
    allAccess = 0x3ff,
    readOnlyAccess = 0x380
};
enum Status : int { normal = 0, overridesCommon = 1, obsolete = 2, silentlyObsolete = 4, hidden = 5, earlyWarning = 8 };

}  // namespace qv

struct PropertyRecord {
    // A set-check returns 0 for a value it stored, or qv::valueRefused. Without an object it stores a default
    // into the list, under the name as key.
    using RawGet = PropertyValue(GObject_tag*, const PropertyRecord*);
    using GetConvert = dqArray_tag*(PropertyRecord*, GObject_tag*, DefaultNode* chain, const PropertyValue*,
                                    PropertyEnumTable*);
    using RawSet = void(GObject_tag*, PropertyValue, PropertyRecord*);
    using SetCheck = int(dqArray_tag*, GObject_tag*, PropertyRecord*, DefaultNode* list, const char* name,
                         PropertyEnumTable*);
    using PrintValues = void(int, PropertyRecord*);
    using Equal = bool(PropertyValue, PropertyValue, PropertyRecord*);

    const char* name = nullptr;
    RawGet* rawGet = nullptr;          // null: cannot be read
    GetConvert* getConvert = nullptr;  // null here, in setCheck or in printValues: the data type's
    RawSet* rawSet = nullptr;          // null: read-only. Keeps a copy of pointer values
    SetCheck* setCheck = nullptr;
    PrintValues* printValues = nullptr;
    uint32_t access = qv::allAccess;
    int status = qv::normal;
    const char* warningId = nullptr;  // of an obsolete property; the text's arguments are class and property name
    const char* warningText = nullptr;
    const char* presentName = nullptr;  // of a renamed property, which keeps its defaults under this name
    qv::DataType dataType = qv::DataType::enumeration;
    void (*initialiser)(PropertyRecord*) = nullptr;  // makes a factory value that cannot be a constant; run once
    PropertyValue factory;
    PropertyEnumTable* enumTable = nullptr;
    Equal* equal = nullptr;
    Equal* equalCapped = nullptr;
    void (*release)(PropertyValue, PropertyRecord*, GObject_tag*) = nullptr;  // frees a value that rawGet allocated
    PropertyRecord* modeLink = nullptr;     // the property's Mode, which a set turns to manual
    PropertyRecord* reverseLink = nullptr;  // on a Mode: the property that links to it
    dqArray_tag* (*setInfo)(GObject_tag*, PropertyRecord*) = nullptr;
    std::array<const char*, 3> changedBy = {};  // properties that change this one when they are set; it follows them
    int mapIndex = -1;
    QBPropInfo* dictionaryInfo = nullptr;  // null: stores and fetches bypass the dictionary
    QBPropInfo* wrapped = nullptr;         // in a row made by dictionary_rows.h: the dictionary's property
};

// One row of the fixed table of 36 kinds of value. A record's own function always wins over its type's.
struct PropertyTypeEntry {
    qv::DataType id;
    qv::StorageKind storageKind;
    PropertyRecord::GetConvert* getConvert;
    PropertyRecord::SetCheck* setCheck;
    PropertyRecord::PrintValues* printValues;
    void* (*duplicate)(const void*, PropertyRecord*);  // pointer kinds only, as is free
    void (*free)(void*, PropertyRecord*);
    PropertyRecord::Equal* equal;
    PropertyRecord::Equal* equalCapped;
    PropertyValue (*arrayToValue)(dqArray_tag*, PropertyRecord*);
};
const PropertyTypeEntry& propTypeEntry(qv::DataType type);
void propSetTypeEntry(const PropertyTypeEntry& entry);  // modules fill the rows that they own, while the library loads

inline qv::StorageKind propStorageKind(const PropertyRecord* r) { return qv::storageKindOf(r->dataType); }
PropertyRecord::GetConvert* propGetConvertFcn(const PropertyRecord* r);
PropertyRecord::SetCheck* propSetCheckFcn(const PropertyRecord* r);
PropertyRecord::PrintValues* propPrintValuesFcn(const PropertyRecord* r);
PropertyRecord::Equal* propEqualFcn(const PropertyRecord* r);
bool propValuesEqual(PropertyRecord* r, PropertyValue a, PropertyValue b);
PropertyValue propFactoryValue(const PropertyRecord* r);
PropertyValue propCopyValue(PropertyRecord* r, PropertyValue v);  // numbers as they are, pointers duplicated
void propFreeValue(PropertyRecord* r, PropertyValue v);
PropertyValue propArrayToValue(PropertyRecord* r, dqArray_tag* a);
dqArray_tag* propValueToArray(PropertyRecord* r, PropertyValue v);
void propCopyBetweenObjects(GObject_tag* to, GObject_tag* from, PropertyRecord* r);

namespace qv {
enum class NameKind {
    property,       // "Color"
    defaultValue,   // "DefaultLineColor"
    factoryValue,   // "FactoryLineColor"
    addedProperty,  // one that the object has beyond those of its class
};
}

// What a property name refers to on an object.
struct PropertyRef {
    PropertyRecord* record = nullptr;  // null: all defaults, or all of one class
    qv::NameKind kind = qv::NameKind::property;
    int classId = -1;                 // the class of a default or factory value
    const char* addedName = nullptr;  // an added property may go at any time, so each use looks it up again
};
void propRefFree(PropertyRef* ref);

// Property errors: raised only while they are on. Copying and reading saved figures turn them off.
bool goSetPropertyErrorsEnabled(bool on);  // returns the previous state
bool goPropertyErrorsEnabled();
void propFindFailedError(const char* lead, const char* className, const char* propertyName);
void propFindFailedErrorForClass(const char* lead, int classId, const char* propertyName);
void propValueError(const char* detail);  // explains a refused value inside a set-check
// Before each get and set of the property or its default
void propWarnIfObsolete(const PropertyRecord* r, int classId);

namespace qv {
void refuseSetting(const char* errorId, const char* text);  // returns while errors are off; the setting is then skipped

// Names the property being set, for propValueError. One is in scope around each call of a set-check, so that a nested
// set from a listener does not overwrite it.
class SetErrorContext {
public:
    SetErrorContext(const char* lead, const char* className, const char* propertyName);
    ~SetErrorContext();
    SetErrorContext(const SetErrorContext&) = delete;

    const char* const lead;
    const char* const className;
    const char* const propertyName;

private:
    const SetErrorContext* outer_;
};
class PropertyErrorsOff {
public:
    PropertyErrorsOff() : old_(goSetPropertyErrorsEnabled(false)) {}
    ~PropertyErrorsOff() { goSetPropertyErrorsEnabled(old_); }
    PropertyErrorsOff(const PropertyErrorsOff&) = delete;

private:
    bool old_;
};
}  // namespace qv
