// Chooses the values of one object that are worth saving. They are set again in restored_properties.cpp.
#include "commands/saved_figure/saved_properties.h"

#include <algorithm>
#include <optional>
#include <string>
#include <vector>

#include "axes/object_transforms.h"
#include "bridges/dictionary_bridge.h"
#include "bridges/saved_handles.h"
#include "commands/saved_figure/format.h"
#include "include/internal/axes_services.h"
#include "include/property_access.h"
#include "object_model/properties/class_property_map.h"
#include "object_model/properties/defaults.h"

using qv::ObjectRef;
using namespace qv::saved_figure;

namespace {

constexpr size_t longestFieldName = 63;

struct NamedValue {
    std::string name;
    dqArray_tag* value;                      // a temporary array
    const PropertyRecord* record = nullptr;  // null for a property that the library did not make
    bool isDefault = false;                  // a new object has it, too
};
using NamedValues = std::vector<NamedValue>;

dqArray_tag* currentValue(QBInterface* object, QBPropInfo* property) {
    QBDataType* type = property->getDataType(object);
    ZevraConversion* conversion = type ? type->getZevraConversion() : nullptr;
    if (!conversion) return nullptr;
    QBDatabaseClient* client = QBDatabaseClient::getInternalClient();
    QBErrorStatus status;
    void* value = object->get(client, property, &status);
    if (status.hasError() || !object->getObject()) return nullptr;
    const auto release = [&](void* held) { property->releaseValue(client, object, held); };
    const std::unique_ptr<void, decltype(release)> held(value, release);
    // The dictionary shows a missing callback as [], and its default as '': they would never be equal.
    PropertyRecord* record = qbdPropInfoRecord(property);
    if (!value && record && record->dataType == qv::DataType::callback) return propValueToArray(record, value);
    return conversion->valueToArray(value);
}

// What the property will start with when the tree is read; null when that is not known.
dqArray_tag* referenceValue(GObject_tag* object, PropertyRecord* record, int depth) {
    // Defaults of a common property refer to the class's own copy of the row, not to the dictionary's.
    if (PropertyRecord * own; qv::classFindProperty(object->classId, record->name, &own) == qv::Match::found)
        record = own;
    int level = 0;
    for (DefaultNode* head = defaultsParentChain(object->defaults); head; head = defaultsParentChain(head), ++level) {
        const DefaultNode* node = defaultsFindNode(head, object->classId, record);
        if (!node) continue;
        if (depth <= level) return nullptr;  // held above the saved tree, so the reader will not have it
        if (dqArray_tag* inherited = propValueToArray(record, node->value)) return inherited;
        break;
    }
    // ApplicationData takes no defaults, so every new object starts with the factory value.
    const bool startsAtFactory = record->access & qv::canDefault || std::string_view(record->name) == "ApplicationData";
    return startsAtFactory ? propValueToArray(record, propFactoryValue(record)) : nullptr;
}

// Whether the defaults within the saved tree, which the object gets when it is made, include such a property.
bool anyDefault(GObject_tag* object, int depth, auto isSuch) {
    DefaultNode* head = defaultsParentChain(object->defaults);
    for (; head && depth > 0; head = defaultsParentChain(head), --depth)
        for (const DefaultNode* node = head->next; node && node->record; node = node->next)
            if (node->classId == object->classId && isSuch(node->record)) return true;
    return false;
}

bool isChangedByDefault(GObject_tag* object, const PropertyRecord* record, int depth) {
    const auto haveSameName = [](const char* a, const char* b) { return a && std::string_view(a) == b; };
    return anyDefault(object, depth, [&](const PropertyRecord* other) {
        return (other->modeLink && haveSameName(other->modeLink->name, record->name)) ||
               std::ranges::any_of(record->changedBy, [&](auto* name) { return haveSameName(name, other->name); });
    });
}

// A group passes its Visible on to its children when it is set.
bool hasOtherVisibleThanItsGroup(const GObject_tag* object) {
    const GObject_tag* parent = ggo_parent(object);
    return parent && qv::axes::isGroup(parent) && parent->visible != object->visible;
}

// Empty for what is not saved. A default may have to be, if other values change it.
std::optional<NamedValue> getSavedPropertyValue(const ObjectRef& object, QBPropInfo* property, int depth) {
    if (!object || !property || !property->isSerializeAccess()) return {};
    static const PropertyRecord* const cameraPositionMode = qbdGetAxesCameraPositionModeRecord();
    PropertyRecord* record = qbdPropInfoRecord(property);
    const std::string_view name = property->getName();
    bool isForced = !record || record == cameraPositionMode;
    // The camera position also holds the direction of view, so it is saved even while its mode is auto.
    if (record && record->modeLink && record->modeLink != cameraPositionMode) {
        if (goGetInt(object.get(), record->modeLink->name) == MODE_AUTO || !object) return {};
        isForced = name != "Dithermap";
    }
    if (object.get()->classId == TEXT_object && get_axis_label_index(object.get()) >= 0) isForced = true;
    if (name == "Visible" && depth > 0 && hasOtherVisibleThanItsGroup(object.get())) isForced = true;

    dqArray_tag* value = currentValue(object.interface(), property);
    if (!value || !object) return {};
    isForced = isForced || isChangedByDefault(object.get(), record, depth);
    const dqArray_tag* reference = isForced ? nullptr : referenceValue(object.get(), record, depth);
    const bool isDefault = reference && dqAreMatricesEqualNanOptional(value, reference, 0);
    if (isDefault && !record->changedBy[0]) return {};
    return NamedValue{std::string(name), value, record, isDefault};
}

void addIfAny(NamedValues& values, std::optional<NamedValue> value) {
    if (value) values.push_back(std::move(*value));
}

// View comes before the camera, which it would overwrite. Of the two positions, the one that is set becomes the active
// one, so only that one is saved. A new axes starts with OuterPosition, so Position is saved even if it is the default.
// So is OuterPosition if Position has a default, with which the axes would start.
void addViewAndPosition(NamedValues& values, const ObjectRef& axes, int depth) {
    const auto valueOf = [&](const char* name) {
        return getSavedPropertyValue(axes, axes ? axes.interface()->getProperty(name) : nullptr, depth);
    };
    addIfAny(values, valueOf("View"));
    const bool isOuter = axes && goGetInt(axes.get(), "ActivePositionProperty") == ACTIVE_OUTER_POSITION;
    std::optional<NamedValue> position = valueOf(isOuter ? "OuterPosition" : "Position");
    const auto isPosition = [](const PropertyRecord* record) { return std::string_view(record->name) == "Position"; };
    if (position && (!isOuter || anyDefault(axes.get(), depth, isPosition))) position->isDefault = false;
    addIfAny(values, std::move(position));
}

bool isViewOrPosition(std::string_view name) {
    return name == "View" || name == "ActivePositionProperty" || name == "OuterPosition" || name == "Position";
}

void addInstanceProperties(NamedValues& values, const ObjectRef& object, int depth) {
    std::vector<std::string> names;  // a listener may remove properties meanwhile
    for (const QBPropInfo* property : object.interface()->getInstanceProperties())
        names.emplace_back(property->getName());
    for (const std::string& name : names)
        if (const auto value = getSavedPropertyValue(
                object, object ? object.interface()->getInstanceProperty(name.c_str()) : nullptr, depth))
            values.push_back({std::string(instancePrefix) + name, value->value});
}

void moveUnitsToTheFront(NamedValues& values) {
    const auto others = std::ranges::stable_partition(
        values, [](const NamedValue& each) { return each.name.find("nits") != std::string::npos; });
    std::reverse(values.begin(), others.begin());
}

// A default is saved only if another saved value would change it, and after that one.
void keepWhatIsNeeded(NamedValues& values) {
    std::vector<const PropertyRecord*> records;
    for (const NamedValue& each : values) records.push_back(each.record);
    NamedValues kept;
    const auto isKept = [&](const char* name) {
        return name && std::ranges::find(kept, name, &NamedValue::name) != kept.end();
    };
    for (size_t place : qv::orderOfSetting(records)) {
        const NamedValue& each = values[place];
        if (!each.isDefault || std::ranges::any_of(each.record->changedBy, isKept)) kept.push_back(each);
    }
    values = std::move(kept);
}

void addOwnDefaults(NamedValues& values, DefaultNode* head) {
    for (DefaultNode* node = head ? head->next : nullptr; node && node->record; node = node->next) {
        if (!(node->record->access & qv::isSaved)) continue;
        const std::string name = std::string(defaultPrefix) + utGetClassName(node->classId) + node->record->name;
        if (dqArray_tag* value = propGetDefaultAsArray(node->classId, node->record, head))
            values.push_back({name.substr(0, longestFieldName), value});
    }
}

}  // namespace

dqArray_tag* getSavedProperties(const ObjectRef& object, int depth) {
    NamedValues values;
    const bool isAxes = object.get()->classId == AXES_object;
    const std::vector<QBPropInfo*> properties = object.interface()->getDatabaseClass()->getProperties();
    if (isAxes) addViewAndPosition(values, object, depth);
    for (QBPropInfo* property : properties) {
        if (isAxes && isViewOrPosition(property->getName())) continue;
        addIfAny(values, getSavedPropertyValue(object, property, depth));
    }
    if (object) addInstanceProperties(values, object, depth);
    moveUnitsToTheFront(values);
    keepWhatIsNeeded(values);
    if (object) addOwnDefaults(values, object.get()->defaults);
    if (values.empty()) return nullptr;

    dqArray_tag* saved = dqMakeStruct(1, 1, 0, nullptr);
    for (const NamedValue& each : values) dqPutInField(saved, 0, each.name.c_str(), each.value);
    return qbdConvertHandlesInArray(saved);
}
