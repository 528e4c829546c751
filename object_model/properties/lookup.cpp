// What a name means on an object: a property, also abbreviated; a default ("DefaultLineColor") or a factory value
// ("FactoryLineColor") of one class; or all defaults of a class ("DefaultLine") or of every class ("Default").
#include <algorithm>
#include <cstring>
#include <string_view>

#include "object_model/object_class.h"
#include "object_model/properties/class_property_map.h"
#include "object_model/properties/defaults.h"
#include "platform/core/name_case.h"

namespace qv {
namespace {

constexpr std::string_view defaultWord = "default", factoryWord = "factory";
static_assert(defaultWord.size() == factoryWord.size());

// Testing the first letter rejects most names cheaply.
bool isDefaultName(const char* name) { return (*name | 0x20) == 'd' && nameStartsWith(name, defaultWord); }
bool isFactoryName(const char* name) { return (*name | 0x20) == 'f' && nameStartsWith(name, factoryWord); }

// The records whose names begin with the text.
std::span<PropertyRecord* const> abbreviationSearch(std::string_view text, const ClassPropertyMap& map) {
    auto order = [=](const PropertyRecord* record) {
        return compareNames(std::string_view(record->name).substr(0, text.size()), text);
    };
    auto first =
        std::partition_point(map.records.begin(), map.records.end(), [&](auto* record) { return order(record) < 0; });
    auto last = std::partition_point(first, map.records.end(), [&](auto* record) { return order(record) == 0; });
    return {first, last};
}

// True for a pair such as XLim and XLimMode.
bool isWithItsMode(const PropertyRecord* a, const PropertyRecord* b) {
    size_t length = std::strlen(a->name);
    return std::strncmp(b->name, a->name, length) == 0 && std::strcmp(b->name + length, "Mode") == 0;
}

// Returns the only visible match, or the first of a visible pair such as XLim and XLimMode. Otherwise returns null.
PropertyRecord* resolveModeAmbiguity(std::span<PropertyRecord* const> matches) {
    PropertyRecord* visible[2] = {};
    int count = 0;
    for (PropertyRecord* record : matches) {
        if (record->status != normal) continue;
        if (count == 2) return nullptr;
        visible[count++] = record;
    }
    return count == 1 || (count == 2 && isWithItsMode(visible[0], visible[1])) ? visible[0] : nullptr;
}

// What follows a whole class name at the start of the text; null when there is nothing.
const char* propertyPart(const char* text, int classId) {
    std::string_view name = utGetClassName(classId);
    return nameStartsWith(text, name) && text[name.size()] ? text + name.size() : nullptr;
}

const char* leadOf(Match failure) { return failure == Match::ambiguous ? "Ambiguous" : "Invalid"; }

}  // namespace

Match classMapLookup(const ClassPropertyMap& map, const char* name, PropertyRecord** record) {
    if (PropertyRecord* whole = map.names.find(name)) {
        *record = whole;
        return Match::found;
    }
    std::span<PropertyRecord* const> matches = abbreviationSearch(name, map);
    *record = matches.size() == 1 ? matches[0] : resolveModeAmbiguity(matches);
    if (*record) return Match::found;
    return matches.empty() ? Match::none : Match::ambiguous;
}

const ClassPropertyMap* classMapForClass(int classId) {
    const ObjectClass* found = objectClassOf(classId);
    return found ? found->map : nullptr;
}

Match classFindProperty(int classId, const char* name, PropertyRecord** record) {
    *record = nullptr;
    const ClassPropertyMap* map = classMapForClass(classId);
    return map ? classMapLookup(*map, name, record) : Match::none;
}

int classFromPrefix(const char* text) {
    const utEnumTable* classes = utGetQRVClassesEnumStrs();
    for (const utEnumEntry& entry : std::span(classes->entries, static_cast<size_t>(classes->count)))
        if (nameStartsWith(entry.name, text) || nameStartsWith(text, entry.name)) return entry.value;
    return -1;
}

void resolveDefaultName(const char* text, int* classId, PropertyRecord** record) {
    *record = nullptr;
    *classId = -1;
    if (!*text) return;
    *classId = classFromPrefix(text);
    if (*classId == -1)
        dqErrorMsgIdAndTxt("ZEVRA:qv:settings:CannotResolveObjectType",
                           "Can't resolve object type in default property '%s'", text);
    const char* property = propertyPart(text, *classId);
    if (!property) return;
    Match match = classFindProperty(*classId, property, record);
    if (match != Match::found) propFindFailedErrorForClass(leadOf(match), *classId, property);
}

NameKind resolvePropertyName(GObject_tag* object, const char* name, int* classId, PropertyRecord** record) {
    bool isDefault = isDefaultName(name);
    // A bean's own property may begin with one of the two words, as DefaultCapable of a JButton does.
    if ((!isDefault && !isFactoryName(name)) || (object->propertyMap && object->propertyMap->names.find(name))) {
        *classId = -1;
        *record = nullptr;
        Match match = object->propertyMap ? classMapLookup(*object->propertyMap, name, record) : Match::none;
        if (match != Match::found) propFindFailedErrorForClass(leadOf(match), object->classId, name);
        return NameKind::property;
    }
    if (!isDefault && object->classId != ROOT_object)
        dqErrorMsgIdAndTxt("ZEVRA:qv:settings:CanOnlyQueryOnRoot",
                           "Factory properties can only be queried on root object");
    resolveDefaultName(name + defaultWord.size(), classId, record);
    if (!canBeAncestorClass(*classId, object->classId)) {
        *record = nullptr;
        propFindFailedErrorForClass("Invalid default property for", object->classId, name);
    }
    return isDefault ? NameKind::defaultValue : NameKind::factoryValue;
}

AccessorName parseDefaultFactoryPrefix(GObject_tag* object, const char* name) {
    AccessorName result = {Match::none, nullptr, nullptr, isFactoryName(name), -1};
    if (!result.factory && !isDefaultName(name)) {
        if (object->propertyMap) result.match = classMapLookup(*object->propertyMap, name, &result.record);
        return result;
    }
    result.defaultKey = name + defaultWord.size();
    result.classId = classFromPrefix(result.defaultKey);
    if (const char* property = propertyPart(result.defaultKey, result.classId))
        result.match = classFindProperty(result.classId, property, &result.record);
    return result;
}

}  // namespace qv

void propRefFree(PropertyRef* ref) { dqFree(ref); }
