// Turns the Java side's description of a class (PropInfo.java, EventInfo.java) into property rows.
#include <algorithm>

#include "peers/java/beans/bean_class.h"
#include "peers/java/beans/bean_interface.h"
#include "peers/java/beans/bean_rows.h"
#include "platform/java/array_elements.h"

namespace qv::beans {
namespace {

// JNI names in two spellings: a class is named with slashes alone, while a field of that class
// type needs the `L...;` form, as in `stringType`.
constexpr char propInfo[] = "com/tavrin/jqe/bean/PropInfo", eventInfo[] = "com/tavrin/jqe/bean/EventInfo";
constexpr char enumPair[] = "com/tavrin/beans/EnumPair", stringType[] = "Ljava/lang/String;";

// `constinit` guarantees that these are set up without running code at load time, so no lookup in
// Java can happen before the program starts its work.
constinit java::Field propertyName(propInfo, "name", stringType), getMethodName(propInfo, "getMethodName", stringType),
    setMethodName(propInfo, "setMethodName", stringType), dataSignature(propInfo, "dataSignature", stringType),
    dataType(propInfo, "dataType", "I"), access(propInfo, "access", "I"), propType(propInfo, "propType", "I"),
    enumProp(propInfo, "enumProp", "Z"), indexedProp(propInfo, "indexedProp", "Z"),
    simpleProp(propInfo, "simpleProp", "Z"), enumStrings(propInfo, "enumStrings", "[Lcom/tavrin/beans/EnumPair;"),
    eventName(eventInfo, "eventName", stringType), eventType(eventInfo, "eventType", "I");

std::string textIn(java::Field& field, xzjObject* object) { return java::textOf(field.objectOf(object).get()); }

// An empty name is allowed: `name[0]` is then the terminating null character, which lies outside
// the range, and the name stays empty.
std::string capitalized(std::string name) {
    if (name[0] >= 'a' && name[0] <= 'z') name[0] += 'A' - 'a';
    return name;
}

// The comparison is exact, including case, so callers pass names that are already capitalized: a
// Java property `visible` finds the common `Visible` only after `capitalized`.
const PropertyRecord* findCommonRecord(std::string_view name) {
    const auto common = goGetCommonPropertyList();
    const auto found = std::ranges::find_if(common, [&](const PropertyRecord& record) { return record.name == name; });
    return found == common.end() ? nullptr : &*found;
}

// The table is indexed by type code, so its order must follow BeanTypeCode from `none` to
// `string`. Other types use the signature from Java: `[I` is an array and stays as it is, while
// `java/awt/Color` becomes `Ljava/awt/Color;`.
std::string signatureOf(BeanTypeCode code, xzjObject* info) {
    constexpr const char* fixed[] = {nullptr, "B", "Z", "C", "S", "I", "J", "F", "D", stringType};
    if (code > BeanTypeCode::none && code <= BeanTypeCode::string) return fixed[size_t(code)];
    const std::string given = textIn(dataSignature, info);
    return given.find('[') != std::string::npos ? given : 'L' + given + ';';
}

void readWords(BeanPropertyRecord& part, xzjObject* info) {
    static java::Method getName(enumPair, "getName", "()Ljava/lang/String;"), getValue(enumPair, "getValue", "()I");
    for (const java::Ref& pair : java::objectsIn(enumStrings.objectOf(info).get()).value_or(std::vector<java::Ref>())) {
        if (!pair) continue;
        // Each entry of `words` points into its text here. A deque leaves earlier strings in place
        // as it grows, so those pointers stay valid.
        const std::string& word = part.wordTexts.emplace_back(java::textOf(getName(pair.get()).object.get()));
        part.words.push_back({word.c_str(), getValue(pair.get()).toInt(), normal, nullptr, nullptr});
    }
    // Set after the loop, because `words` may move its storage with each push.
    part.wordTable = {int(part.words.size()), part.words.data(), nullptr};
}

// For an int property the lookups use `()I` and `(I)V`. A missing method name gives null without
// asking Java, and the setter is looked up only if `flags` has `canSet`, so the access must be
// settled before this call.
void findAccessors(BeanPropertyRecord& part, xzjClass* javaClass, xzjObject* info, uint32_t flags) {
    const std::string signature = signatureOf(part.code, info);
    const auto find = [&](java::Field& nameField, const std::string& methodSignature) {
        const std::string name = textIn(nameField, info);
        return name.empty() ? nullptr : xzjGetMethod(javaClass, name.c_str(), methodSignature.c_str());
    };
    part.getter = find(getMethodName, "()" + signature);
    if (flags & canSet) part.setter = find(setMethodName, '(' + signature + ")V");
}

// The row borrows the text of `part.name`, so `part` must be the element stored in `bean.parts`
// and not a local copy. `parts` is a deque for the same reason: adding more leaves the names where
// they are.
void addRow(BeanClassRecord& bean, PropertyRow row, const BeanPropertyRecord& part) {
    row.record.name = part.name.c_str();
    bean.rows.push_back(row);
}

void addProperty(BeanClassRecord& bean, xzjObject* info) {
    BeanPropertyRecord& part = bean.parts.emplace_back(BeanPropertyRecord{
        .name = capitalized(textIn(propertyName, info)),
        .code = BeanTypeCode(dataType.intOf(info)),
        .position = bean.propertyCount++,
        .isIndexed = indexedProp.boolOf(info),
        .isSimple = simpleProp.boolOf(info),
    });
    PropertyRow row = propertyTemplate(part.code);
    // The template's data type decides about the converter, so this test comes before an
    // enumeration can replace that type.
    if (row.record.dataType == DataType::javaValue) part.converter = converterFor(part.code);
    if (enumProp.boolOf(info)) {
        readWords(part, info);
        row = row.values(part.wordTable);
        // Only int properties become enumerations; one of another type gets the words but keeps
        // its template's data type.
        if (part.code == BeanTypeCode::intValue) row.record.dataType = DataType::enumeration;
    }
    // Java counts the same flags from bit 1.
    row = row.access((uint32_t(access.intOf(info)) >> 1 & allAccess) | isInspected).status(propType.intOf(info));
    // Tests the status that came from Java, so it must precede the check for a common property,
    // which sets another one.
    if (row.record.status == obsolete)
        row = row.warning("ZEVRA:Plexiview:GrandfatheredJavaProp", "grandfathered java prop needs a message.");
    if (findCommonRecord(part.name)) row = row.status(overridesCommon);
    if (part.isSimple) findAccessors(part, bean.javaClass.get(), info, row.record.access);
    addRow(bean, row, part);
}

// Several listener interfaces may have a method of the same name.
std::string uniqueCallbackName(const BeanClassRecord& bean, const std::string& event) {
    // If `MousePressedCallback` is taken, the next candidate is `MousePressedCallback_`, and so
    // on. The search starts behind the properties, so all properties must have been added before
    // the first event.
    std::string name = event + "Callback";
    for (;;) {
        const auto taken = std::find_if(bean.parts.begin() + bean.propertyCount, bean.parts.end(),
                                        [&](auto& part) { return utStrmatchi(part.name.c_str(), name.c_str()); });
        if (taken == bean.parts.end()) return capitalized(name);
        name = taken->name + '_';
    }
}

// Adds two neighbouring parts and rows, first the callback and then its data. Both carry the same
// position, which is how either record leads to the event's slot in an object.
void addEvent(BeanClassRecord& bean, xzjObject* info) {
    BeanPropertyRecord part = {.name = uniqueCallbackName(bean, textIn(eventName, info)),
                               .code = BeanTypeCode(eventType.intOf(info)),
                               .position = bean.eventCount++};
    addRow(bean, callbackTemplate(), bean.parts.emplace_back(part));
    part.name += "Data";
    addRow(bean, eventDataTemplate(), bean.parts.emplace_back(part));
}

// Works on a copy, so the common record itself is unchanged. `name` must be in the common list.
PropertyRow treeRow(const char* name) {
    PropertyRow row = {*findCommonRecord(name)};
    row.record.dictionaryInfo = nullptr;
    return row.status(overridesCommon);
}

}  // namespace

// The order of the steps fixes the row numbers that `callbackRecord` and `eventDataRecord`
// compute. With 3 properties, event 0 has rows 3 and 4, event 1 has rows 5 and 6, and Children and
// Parent follow the last event.
void readDescription(BeanClassRecord& bean) {
    const BeanInterfaceCache& calls = initBeanInterfaceCache();
    const auto properties = java::objectsIn(java::call(calls.getPropInfos, bean.beanInterface.get()).object.get());
    if (!properties)
        dqErrorMsgIdAndTxt("ZEVRA:qv:bean:CannotGetProperties", "Unable to get bean properties for %s",
                           bean.name.c_str());
    for (const java::Ref& info : *properties) addProperty(bean, info.get());

    const auto events = java::objectsIn(java::call(calls.getEventInfos, bean.beanInterface.get()).object.get());
    // A class without a list of events is accepted as having none, whereas a missing list of
    // properties raises an error.
    for (const java::Ref& info : events.value_or(std::vector<java::Ref>())) {
        // The first entry without a name ends the list, even if others follow.
        if (!eventName.objectOf(info.get())) break;
        addEvent(bean, info.get());
    }

    bean.rows.push_back(treeRow("Children"));
    bean.rows.push_back(treeRow("Parent").set(setBeanParent).check(checkBeanParent));
}

}  // namespace qv::beans
