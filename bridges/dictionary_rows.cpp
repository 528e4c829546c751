/*
 * Builds rows for properties whose values the dictionary keeps and converts. rowOf fills a record
 * from the property's attributes and gives it raw functions that call goGetQBDProp and
 * goSetQBDProp. The conversion, copy and comparison functions are registered for three shared data
 * types when the program starts, and they find the real type through the record's wrapped
 * property, so that field must be set before they are used. The two public functions differ only
 * in how they get from a graphics object to its dictionary object.
 */
#include "bridges/dictionary_rows.h"

#include <deque>
#include <memory>
#include <string>
#include <unordered_map>

#include "bridges/dictionary_values.h"
#include "bridges/wrapped_dictionary_class.h"
#include "object_model/properties/set_checks.h"
#include "object_model/properties/words.h"
#include "object_model/values/equality.h"

namespace qv {
namespace {

// Values, in the widths and by the conversions of their own dictionary types
QBDataType* typeOf(const PropertyRecord* record) { return qbpiGetDataType(record->wrapped); }
ValueForm formOf(const PropertyRecord* record) { return ValueForm(typeOf(record)); }

// The dictionary's errors say what is wrong with the value, but not for which property.
std::optional<PropertyValue> valueFromArray(dqArray_tag* array, PropertyRecord* record) {
    QBDataType* type = typeOf(record);
    try {
        // Failures arrive as an Exception thrown by pointer, which the handler below has to free.
        void* converted = qbdtConvertFromZevra(type, array);  // null is a valid value
        const ValueForm form(type);
        const PropertyValue value = form.read(converted);
        // A number was copied out of the converted buffer, so the buffer can go. A pointer is
        // itself the result and now belongs to the caller.
        if (form.isNumber()) qbdtDestroy(type, converted);
        return value;
    } catch (Exception* e) {
        const std::unique_ptr<Exception> owned(e);
        // A copy, because the last character may be removed: "Bad value." is passed on as "Bad
        // value".
        std::string reason = e->getTempStaticMessage();
        if (reason.ends_with('.')) reason.pop_back();  // the whole text ends with one
        propValueError(reason.c_str());
        return std::nullopt;
    }
}

// The copy in `stored` is needed because pass() rewrites a number in place, for example a double
// as a 4-byte float. A pointer value without an array becomes an empty matrix, whereas a number
// that cannot be converted gives null.
dqArray_tag* valueToArray(PropertyRecord* record, GObject_tag* object, DefaultNode*, const PropertyValue* value,
                          PropertyEnumTable*) {
    const FetchedValue fetched(record, object, value);
    PropertyValue stored = fetched.get();
    const ValueForm form = formOf(record);
    dqArray_tag* array = form.isSupported() ? qbdtConvertToZevra(typeOf(record), form.pass(stored)) : nullptr;
    return array || form.isNumber() ? array : dqCreateDoubleMatrix(0, 0, 0);
}

// Both values are parameters by value, so pass() can narrow or widen them without touching the
// caller's. Numbers of an unsupported width compare as unequal.
bool areEqual(PropertyValue a, PropertyValue b, PropertyRecord* record) {
    const ValueForm form = formOf(record);
    return form.isSupported() && qbdtIsEqual(typeOf(record), form.pass(a), form.pass(b));
}

void* copyPointer(const void* value, PropertyRecord* record) { return qbdtCopy(typeOf(record), value); }
void freePointer(void* value, PropertyRecord* record) { qbdtDestroy(typeOf(record), value); }

// The constant exists for its initialiser, which registers the three types during static
// initialisation.
[[maybe_unused]] const bool typesAreSet = [] {
    // This entry returns a plain value, so a failed conversion, which valueFromArray has already
    // reported, becomes a default PropertyValue.
    const auto toValue = [](dqArray_tag* a, PropertyRecord* r) {
        return valueFromArray(a, r).value_or(PropertyValue());
    };
    for (DataType id : {DataType::dictionaryInt, DataType::dictionaryReal, DataType::dictionaryPointer}) {
        // Numbers lie inside the PropertyValue itself, so only the pointer type gets functions to
        // copy and free.
        const bool isPointer = storageKindOf(id) == StorageKind::pointer;
        propSetTypeEntry({id, storageKindOf(id), valueToArray, convertAndStore<valueFromArray>, nullptr,
                          isPointer ? copyPointer : nullptr, isPointer ? freePointer : nullptr, areEqual, alwaysUnequal,
                          toValue});
    }
    return true;
}();

// The words of an enumeration, for listings. Like the types themselves, the tables are kept for the process.
PropertyEnumTable* wordsOf(QBDataType* type) {
    // The entries are made from c_str() pointers. A deque leaves its strings in place when it
    // grows, while a vector would move them and invalidate those pointers.
    struct Words : PropertyEnumTable {
        std::deque<std::string> names;
        std::vector<PropertyEnumEntry> list;
    };
    // Keyed by type name, so properties of one type share a table. Later insertions do not move
    // the elements of the map, and the returned addresses stay valid.
    static auto& known = *new std::unordered_map<std::string, Words>;
    EnumerationType* enumeration = type->getEnumerationType();
    const std::unique_ptr<Enumeration> values(enumeration ? type->enumerateValues() : nullptr);
    // Plain integer types end here and get no table.
    if (!values) return nullptr;
    Words& words = known[type->getName()];
    if (!words.list.empty()) return &words;
    while (values->hasMoreElements()) {
        const void* value = values->nextElement();
        const int number = ValueForm(type).read(value).asInt();
        words.list.push_back(word(words.names.emplace_back(enumeration->valueToString(value)).c_str(), number));
    }
    // Set after the loop, because push_back may move the list's storage.
    words.count = static_cast<int>(words.list.size());
    words.entries = words.list.data();
    return &words;
}

using Holder = QBInterface*(const GObject_tag*);  // the dictionary object that has the property

// With the holder as a template argument, the lambdas below need no captures.
template <Holder holderOf>
PropertyRow rowOf(QBPropInfo* property) {
    // The widest access that a row can get. The end of the function takes away what the property
    // does not allow.
    constexpr uint32_t access = canSet | canDefault | canReset | isSaved | isCopied | convertsInternally | isInspected;
    QBDataType* type = qbpiGetDataType(property);
    const ValueForm form(type);
    PropertyRow row;
    PropertyRecord& record = row.record;
    record.rawGet = [](GObject_tag* o, const PropertyRecord* r) {
        return goGetQBDProp(holderOf(o), r->wrapped, formOf(r), Asker::user);
    };
    record.rawSet = [](GObject_tag* o, PropertyValue v, PropertyRecord* r) {
        goSetQBDProp(holderOf(o), r->wrapped, formOf(r), v, Asker::user);
    };
    if (form.isNumber()) {
        record.dataType = form.kind == StorageKind::real ? DataType::dictionaryReal : DataType::dictionaryInt;
    } else {
        record.dataType = DataType::dictionaryPointer;
        // A pointer from goGetQBDProp has to be given back through the object it came from, so
        // nothing is released without one. Numbers need no such function, as goGetQBDProp releases
        // them itself.
        record.release = [](PropertyValue v, PropertyRecord* r, GObject_tag* o) {
            if (o) qbiRelease(holderOf(o), r->wrapped, v.p, 0);
        };
    }
    record.factory = form.read(qbpiGetFactoryValue(property));
    record.name = property->getName();
    record.wrapped = property;
    record.access = access;
    // Enumerations are stored as integers, so the table is looked up after the data type is known.
    if (record.dataType == DataType::dictionaryInt) record.enumTable = wordsOf(type);
    if (record.enumTable) record.printValues = printEnumValues;
    if (!qbpiGetExternalGetAccess(property)) record.rawGet = nullptr;
    // The dictionary would refuse to reset or copy a read-only property, and that error would end the whole command.
    if (!property->isExternalSetAccess()) record.access &= ~(canSet | canReset | isCopied);
    if (!property->isSerializeAccess()) record.access &= ~isSaved;
    if (!property->isVisible()) record.status = hidden;
    return row;
}

}  // namespace

PropertyRow rowOfWrappedProperty(QBPropInfo* property) { return rowOf<wrappedObject>(property); }
PropertyRow rowOfAddedProperty(QBPropInfo* property) { return rowOf<ggo_qbi>(property); }

}  // namespace qv
