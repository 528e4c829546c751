#include "bridges/dictionary_rows.h"

#include <deque>
#include <memory>
#include <string>
#include <unordered_map>

#include "bridges/number_widths.h"
#include "bridges/wrapped_dictionary_class.h"
#include "object_model/properties/engine.h"
#include "object_model/properties/set_checks.h"
#include "object_model/properties/words.h"
#include "object_model/values/equality.h"

namespace qv {
namespace {

// Values, in the widths and by the conversions of their own dictionary types
QBDataType* typeOf(const PropertyRecord* record) { return qbpiGetDataType(record->wrapped); }

// The dictionary's errors say what is wrong with the value, but not for which property.
std::optional<PropertyValue> pointerFromArray(dqArray_tag* array, PropertyRecord* record) {
    try {
        return PropertyValue(qbdtConvertFromZevra(typeOf(record), array));  // null is a valid value
    } catch (Exception* e) {
        const std::unique_ptr<Exception> owned(e);
        std::string reason = e->getTempStaticMessage();
        if (reason.ends_with('.')) reason.pop_back();  // the whole text ends with one
        propValueError(reason.c_str());
        return std::nullopt;
    }
}
template <class Number>
std::optional<Number> numberFromArray(dqArray_tag* array, PropertyRecord* record) {
    const std::optional<PropertyValue> converted = pointerFromArray(array, record);
    if (!converted) return std::nullopt;
    QBDataType* type = typeOf(record);
    Number number;
    loadNumber(converted->p, qbdtGetStorageSize(type), number);
    qbdtDestroy(type, converted->p);
    return number;
}

template <class Number, auto Fetch>
dqArray_tag* numberToArray(PropertyRecord* record, GObject_tag* object, DefaultNode*, const PropertyValue* value,
                           PropertyEnumTable*) {
    int64_t place;
    Number number;
    if (object)
        number = Fetch(record, object);
    else if constexpr (std::is_same_v<Number, int>)
        number = value->asInt();
    else
        number = value->d;
    QBDataType* type = typeOf(record);
    return storeNumber(&place, qbdtGetStorageSize(type), number) ? qbdtConvertToZevra(type, &place) : nullptr;
}
dqArray_tag* pointerToArray(PropertyRecord* record, GObject_tag* object, DefaultNode*, const PropertyValue* value,
                            PropertyEnumTable*) {
    void* stored = object ? propGetPointer(record, object) : value->p;
    dqArray_tag* array = qbdtConvertToZevra(typeOf(record), stored);
    if (object) propReleasePointer(record, object, stored);
    return array ? array : dqCreateDoubleMatrix(0, 0, 0);
}

template <class Number>
bool areEqualNumbers(PropertyValue a, PropertyValue b, PropertyRecord* record) {
    int64_t first, second;
    QBDataType* type = typeOf(record);
    int width = qbdtGetStorageSize(type);
    if constexpr (std::is_same_v<Number, int>) {
        if (!storeNumber(&first, width, a.asInt()) || !storeNumber(&second, width, b.asInt())) return false;
    } else {
        if (!storeNumber(&first, width, a.d) || !storeNumber(&second, width, b.d)) return false;
    }
    return qbdtIsEqual(type, &first, &second);
}

[[maybe_unused]] const bool typesAreSet = [] {
    propSetTypeEntry(
        {DataType::dictionaryInt, StorageKind::integer, numberToArray<int, propGetInt>,
         convertAndStore<numberFromArray<int>>, nullptr, nullptr, nullptr, areEqualNumbers<int>, alwaysUnequal,
         [](dqArray_tag* a, PropertyRecord* r) { return PropertyValue(numberFromArray<int>(a, r).value_or(0)); }});
    propSetTypeEntry(
        {DataType::dictionaryReal, StorageKind::real, numberToArray<double, propGetDouble>,
         convertAndStore<numberFromArray<double>>, nullptr, nullptr, nullptr, areEqualNumbers<double>, alwaysUnequal,
         [](dqArray_tag* a, PropertyRecord* r) { return PropertyValue(numberFromArray<double>(a, r).value_or(0)); }});
    propSetTypeEntry(
        {DataType::dictionaryPointer, StorageKind::pointer, pointerToArray, convertAndStore<pointerFromArray>, nullptr,
         [](const void* v, PropertyRecord* r) { return qbdtCopy(typeOf(r), v); },
         [](void* v, PropertyRecord* r) { qbdtDestroy(typeOf(r), v); },
         [](PropertyValue a, PropertyValue b, PropertyRecord* r) { return qbdtIsEqual(typeOf(r), a.p, b.p); },
         alwaysUnequal,
         [](dqArray_tag* a, PropertyRecord* r) { return pointerFromArray(a, r).value_or(PropertyValue()); }});
    return true;
}();

// Rows: one for each kind of value
using Holder = QBInterface*(const GObject_tag*);  // the dictionary object that has the property

template <Holder holderOf>
constexpr PropertyRow intRow = row<DataType::dictionaryInt>(nullptr)
                                   .get([](GObject_tag* o, const PropertyRecord* r) {
                                       return PropertyValue(goGetQBDIntProp(holderOf(o), r->wrapped, 0));
                                   })
                                   .set([](GObject_tag* o, PropertyValue v, PropertyRecord* r) {
                                       goSetQBDIntProp(holderOf(o), v.asInt(), r->wrapped, 0);
                                   });
template <Holder holderOf>
constexpr PropertyRow realRow = row<DataType::dictionaryReal>(nullptr)
                                    .get([](GObject_tag* o, const PropertyRecord* r) {
                                        return PropertyValue(goGetQBDDoubleProp(holderOf(o), r->wrapped, 0));
                                    })
                                    .set([](GObject_tag* o, PropertyValue v, PropertyRecord* r) {
                                        goSetQBDDoubleProp(holderOf(o), v.d, r->wrapped, 0);
                                    });
template <Holder holderOf>
constexpr PropertyRow pointerRow = row<DataType::dictionaryPointer>(nullptr)
                                       .get([](GObject_tag* o, const PropertyRecord* r) {
                                           return PropertyValue(goGetQBDPointerProp(holderOf(o), r->wrapped, 0));
                                       })
                                       .set([](GObject_tag* o, PropertyValue v, PropertyRecord* r) {
                                           goSetQBDPointerProp(holderOf(o), v.p, r->wrapped, 0);
                                       })
                                       .release([](PropertyValue v, PropertyRecord* r, GObject_tag* o) {
                                           if (o) qbiRelease(holderOf(o), r->wrapped, v.p, 0);
                                       });

template <class Number>
PropertyValue factoryNumber(QBPropInfo* property) {
    Number number;
    loadNumber(qbpiGetFactoryValue(property), qbdtGetStorageSize(qbpiGetDataType(property)), number);
    return number;
}

// The words of an enumeration, for listings. Like the types themselves, the tables are kept for the process.
PropertyEnumTable* wordsOf(QBDataType* type) {
    struct Words : PropertyEnumTable {
        std::deque<std::string> names;
        std::vector<PropertyEnumEntry> list;
    };
    static auto& known = *new std::unordered_map<std::string, Words>;
    EnumerationType* enumeration = type->getEnumerationType();
    const std::unique_ptr<Enumeration> values(enumeration ? type->enumerateValues() : nullptr);
    if (!values) return nullptr;
    Words& words = known[type->getName()];
    if (!words.list.empty()) return &words;
    while (values->hasMoreElements()) {
        const void* value = values->nextElement();
        int number;
        loadNumber(value, qbdtGetStorageSize(type), number);
        words.list.push_back(word(words.names.emplace_back(enumeration->valueToString(value)).c_str(), number));
    }
    words.count = static_cast<int>(words.list.size());
    words.entries = words.list.data();
    return &words;
}

template <Holder holderOf>
PropertyRow rowOf(QBPropInfo* property) {
    constexpr uint32_t access = canSet | canDefault | canReset | isSaved | isCopied | convertsInternally | isInspected;
    QBDataType* type = qbpiGetDataType(property);
    PropertyRow row;
    if (!type || qbdtIsTypeObject(type))
        row = pointerRow<holderOf>.factory(PropertyValue(qbpiGetFactoryValue(property)));
    else if (qbdtIsTypeDouble(type))
        row = realRow<holderOf>.factory(factoryNumber<double>(property));
    else
        row = intRow<holderOf>.factory(factoryNumber<int>(property));
    PropertyRecord& record = row.record;
    record.name = property->getName();
    record.wrapped = property;
    record.access = access;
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
