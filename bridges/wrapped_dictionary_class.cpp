#include "bridges/wrapped_dictionary_class.h"

#include <cstring>
#include <unordered_map>
#include <vector>

#include "bridges/number_widths.h"
#include "include/property_access.h"
#include "object_model/class_tests.h"
#include "object_model/properties/engine.h"
#include "object_model/properties/set_checks.h"
#include "object_model/startup/class_catalogue.h"
#include "object_model/values/equality.h"
#include "object_model/values/owned_values.h"

namespace qv {
namespace {

// Values of wrapped properties, in the widths and by the conversions of their own dictionary types
QBDataType* typeOf(const PropertyRecord* record) { return qbpiGetDataType(record->wrapped); }

template <class Number>
Number fromArray(dqArray_tag* array, PropertyRecord* record) {
    QBDataType* type = typeOf(record);
    void* converted = qbdtConvertFromZevra(type, array);
    Number number;
    loadNumber(converted, qbdtGetStorageSize(type), number);
    qbdtDestroy(type, converted);
    return number;
}
std::optional<PropertyValue> pointerFromArray(dqArray_tag* array, PropertyRecord* record) {
    return PropertyValue(qbdtConvertFromZevra(typeOf(record), array));  // null is a valid value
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
    if (!object) return qbdtConvertToZevra(typeOf(record), value->p);
    void* fetched = propGetPointer(record, object);
    dqArray_tag* array = qbdtConvertToZevra(typeOf(record), fetched);
    propReleasePointer(record, object, fetched);
    return array;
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
    propSetTypeEntry({DataType::dictionaryInt, StorageKind::integer, numberToArray<int, propGetInt>,
                      convertAndStore<fromArray<int>>, nullptr, nullptr, nullptr, areEqualNumbers<int>, alwaysUnequal,
                      [](dqArray_tag* a, PropertyRecord* r) { return PropertyValue(fromArray<int>(a, r)); }});
    propSetTypeEntry({DataType::dictionaryReal, StorageKind::real, numberToArray<double, propGetDouble>,
                      convertAndStore<fromArray<double>>, nullptr, nullptr, nullptr, areEqualNumbers<double>,
                      alwaysUnequal,
                      [](dqArray_tag* a, PropertyRecord* r) { return PropertyValue(fromArray<double>(a, r)); }});
    propSetTypeEntry(
        {DataType::dictionaryPointer, StorageKind::pointer, pointerToArray, convertAndStore<pointerFromArray>, nullptr,
         [](const void* v, PropertyRecord* r) { return qbdtCopy(typeOf(r), v); },
         [](void* v, PropertyRecord* r) { qbdtDestroy(typeOf(r), v); },
         [](PropertyValue a, PropertyValue b, PropertyRecord* r) { return qbdtIsEqual(typeOf(r), a.p, b.p); },
         alwaysUnequal, [](dqArray_tag* a, PropertyRecord* r) { return *pointerFromArray(a, r); }});
    return true;
}();

// Rows: one for each kind of value
constexpr uint32_t wrappedAccess =
    canSet | canDefault | canReset | isSaved | isCopied | convertsInternally | isInspected;

constexpr PropertyRow intRow = row<DataType::dictionaryInt>(nullptr)
                                   .get([](GObject_tag* o, const PropertyRecord* r) {
                                       return PropertyValue(goGetQBDIntProp(wrappedObject(o), r->wrapped, 0));
                                   })
                                   .set([](GObject_tag* o, PropertyValue v, PropertyRecord* r) {
                                       goSetQBDIntProp(wrappedObject(o), v.asInt(), r->wrapped, 0);
                                   });
constexpr PropertyRow realRow = row<DataType::dictionaryReal>(nullptr)
                                    .get([](GObject_tag* o, const PropertyRecord* r) {
                                        return PropertyValue(goGetQBDDoubleProp(wrappedObject(o), r->wrapped, 0));
                                    })
                                    .set([](GObject_tag* o, PropertyValue v, PropertyRecord* r) {
                                        goSetQBDDoubleProp(wrappedObject(o), v.d, r->wrapped, 0);
                                    });
constexpr PropertyRow pointerRow = row<DataType::dictionaryPointer>(nullptr)
                                       .get([](GObject_tag* o, const PropertyRecord* r) {
                                           return PropertyValue(goGetQBDPointerProp(wrappedObject(o), r->wrapped, 0));
                                       })
                                       .set([](GObject_tag* o, PropertyValue v, PropertyRecord* r) {
                                           goSetQBDPointerProp(wrappedObject(o), v.p, r->wrapped, 0);
                                       })
                                       .release([](PropertyValue v, PropertyRecord* r, GObject_tag* o) {
                                           if (o) qbiRelease(wrappedObject(o), r->wrapped, v.p, 0);
                                       });

template <class Number>
PropertyValue factoryNumber(QBPropInfo* property) {
    Number number;
    loadNumber(qbpiGetFactoryValue(property), qbdtGetStorageSize(qbpiGetDataType(property)), number);
    return number;
}

PropertyRow rowFor(QBPropInfo* property) {
    QBDataType* type = qbpiGetDataType(property);
    PropertyRow row;
    if (!type || qbdtIsTypeObject(type))
        row = pointerRow.factory(PropertyValue(qbpiGetFactoryValue(property)));
    else if (qbdtIsTypeDouble(type))
        row = realRow.factory(factoryNumber<double>(property));
    else
        row = intRow.factory(factoryNumber<int>(property));
    PropertyRecord& record = row.record;
    record.name = property->getName();
    record.wrapped = property;
    record.access = wrappedAccess;
    // The dictionary would refuse to reset or copy a read-only property, and that error would end the whole command.
    if (!property->isExternalSetAccess()) record.access &= ~(canSet | canReset | isCopied);
    if (!property->isSerializeAccess()) record.access &= ~isSaved;
    if (!property->isVisible()) record.status = hidden;
    return row;
}

// An object of a class derived from a graphics class has its own place in the tree.
GObject_tag* graphicsObjectBehind(const GObject_tag* wrapper) {
    return static_cast<GObject_tag*>(wrappedObject(wrapper)->getObject());
}

PropertyRow treeRow(const char* name, uint32_t access) {
    PropertyRow row;
    for (const PropertyRecord& common : goGetCommonPropertyList())
        if (std::strcmp(common.name, name) == 0) row.record = common;
    row.record.dictionaryInfo = nullptr;
    row.record.access = access;
    return row.status(overridesCommon);
}
PropertyRow childrenRow(bool isGraphics) {
    PropertyRow row = treeRow("Children", canSet | isInspected);
    if (!isGraphics) return row;
    return row
        .get([](GObject_tag* o, const PropertyRecord*) {
            return PropertyValue(goGetPointer(graphicsObjectBehind(o), "Children"));
        })
        .set([](GObject_tag* o, PropertyValue v, PropertyRecord*) {
            goSetPointer(graphicsObjectBehind(o), "Children", v.p);
        })
        .release([](PropertyValue v, PropertyRecord*, GObject_tag* o) {
            if (o) goReleasePointer(graphicsObjectBehind(o), "Children", v.p);
        });
}
PropertyRow parentRow(bool isGraphics) {
    PropertyRow row = treeRow("Parent", canSet | abortsSet | isObserved | convertsInternally | isInspected);
    if (!isGraphics) return row;
    return row
        .get([](GObject_tag* o, const PropertyRecord*) {
            return PropertyValue(goGetDouble(graphicsObjectBehind(o), "Parent"));
        })
        .set([](GObject_tag* o, PropertyValue v, PropertyRecord*) {
            // With the set-check: the class behind the wrapper has its own rule for parents.
            const ArrayPtr parent(dqMakeDouble(v.d));
            GO_Set(graphicsObjectBehind(o), "Parent", parent.get());
        });
}

std::vector<PropertyRow> rowsFor(QBClass* wrapped) {
    std::vector<PropertyRow> rows;
    for (QBPropInfo* property : wrapped->getProperties())
        if (qbpiGetExternalGetAccess(property) && !utStrmatchi(property->getName(), "Children") &&
            !utStrmatchi(property->getName(), "Parent"))
            rows.push_back(rowFor(property));
    bool isGraphics = qbdIsGObjectClass(wrapped);
    rows.push_back(childrenRow(isGraphics));
    rows.push_back(parentRow(isGraphics));
    return rows;
}

// A wrapper is inside a rectangle if one of its visible children is.
bool dictionaryWrapperObjectInRect(GObject_tag* wrapper, const zkrect* rect) {
    for (GObject_tag* child = firstChild(wrapper); child; child = nextSibling(child))
        if (child->visible && GO_ObjectInRect(child, rect)) return true;
    return false;
}

GObject_tag* wrapperDefaultParent(GObject_tag*) { return nullptr; }

struct WrapperClass {  // never freed
    explicit WrapperClass(QBClass* wrapped) : wrapped(wrapped), rows(rowsFor(wrapped)) {}
    QBClass* wrapped;
    std::vector<PropertyRow> rows;
    int id = -1;
    ClassDescriptor descriptor = {
        .name = wrapped->getName(),
        .id = &id,
        .rows = rows,
        .privateRecord = privateRecordOf<WrappedObject>(),
        .methods = {.transform = [](GObject_tag*, int, DepthSortEntry*) -> TransformedData* { return nullptr; },
                    .destroy = destroyDictionaryObjectWrapper,
                    .objectInRect = dictionaryWrapperObjectInRect,
                    .okToRender = [](GObject_tag*, int) { return false; }},
        .defaultParent = wrapperDefaultParent,
        .initialise = createDictionaryObjectWrapper,
    };
};

std::unordered_map<int, std::unique_ptr<WrapperClass>>& wrapperClasses() {
    static auto& classes = *new std::unordered_map<int, std::unique_ptr<WrapperClass>>;
    return classes;
}

}  // namespace

const ObjectClass* wrapperClassOf(QBClass* wrapped) {
    static const int base = utRegisterObjectClass("qbd", GObject_class, nullptr);
    int known = utGetClassNum(wrapped->getName());
    if (known != -1) {
        auto found = wrapperClasses().find(known);
        return found != wrapperClasses().end() && found->second->wrapped == wrapped ? objectClassOf(known) : nullptr;
    }
    auto made = std::make_unique<WrapperClass>(wrapped);
    WrapperClass& wrapper = *made;
    wrapper.id = utRegisterObjectClass(wrapped->getName(), base, nullptr);
    wrapperClasses()[wrapper.id] = std::move(made);
    return &buildObjectClass(wrapper.descriptor, GObject_class);
}

QBClass* wrappedClassOf(const GObject_tag* wrapper) { return wrapperClasses().at(wrapper->classId)->wrapped; }
bool isWrapper(const GObject_tag* object) { return wrapperClasses().contains(object->classId); }

}  // namespace qv

bool isBeanOrWrapperClass(int classId) {
    return utInstanceOf(Bean_class, classId) || qv::wrapperClasses().contains(classId);
}
