// Applies factory values and inherited defaults to an object, at its creation and at a reset.
#include <utility>
#include <vector>

#include "object_model/object_class.h"
#include "object_model/properties/class_property_map.h"
#include "object_model/properties/defaults.h"
#include "object_model/properties/engine.h"
#include "object_model/redraw.h"

namespace {

using qv::PassMode;
using enum qv::PassMode;
using Counts = qv::InheritsOnly::Counts;

const Counts* countsForNextObject = nullptr;

bool takesPart(const PropertyRecord* record, PassMode mode) {
    return mode == creation ? record->access & qv::factoryAtCreation : mode == reset && record->access & qv::canReset;
}

class ApplyingDefaults {
public:
    explicit ApplyingDefaults(GObject_tag* object) : object_(object) { object->applyingDefaults = true; }
    ~ApplyingDefaults() {
        if (GObject_tag* record = object_.record()) record->applyingDefaults = false;
    }
    ApplyingDefaults(const ApplyingDefaults&) = delete;

private:
    qv::ObjectRef object_;
};

// Copies of the defaults in a chain that apply to an object. Listeners may change the chain while they are applied.
class InheritedDefaults {
public:
    InheritedDefaults(const GObject_tag* object, DefaultNode* chain, const Counts* counts) {
        for (DefaultNode* node = chain; node; node = node->next)
            if (node->record && node->classId == object->classId && !object->appliedFlags[node->record->mapIndex] &&
                (!counts || (*counts)(*node)))
                values_.push_back({node->record, propCopyValue(node->record, node->value)});
    }
    ~InheritedDefaults() {
        for (const Value& each : values_) propFreeValue(each.record, each.value);
    }
    InheritedDefaults(const InheritedDefaults&) = delete;

    struct Value {
        PropertyRecord* record;
        PropertyValue value;
    };
    const std::vector<Value>& nearestFirst() const { return values_; }

private:
    std::vector<Value> values_;
};

}  // namespace

void goBeginDefaultPass(GObject_tag* object, PassMode mode) {
    const std::vector<PropertyRecord*>& records = object->propertyMap->records;
    goFreeAppliedFlags(object);
    object->appliedFlags = static_cast<uint8_t*>(utOutOfMemoryCheck(utCalloc(records.size(), 1)));
    if (mode == everyProperty) return;
    for (size_t i = 0; i < records.size(); ++i) object->appliedFlags[i] = !takesPart(records[i], mode);
}

void goApplyFactoryDefaults(GObject_tag* object, PassMode mode) {
    qv::ObjectRef alive(object);
    ApplyingDefaults scope(object);
    for (PropertyRecord* record : object->propertyMap->asApplied) {
        if (!takesPart(record, mode) || !record->rawSet) continue;
        if (object->appliedFlags && object->appliedFlags[record->mapIndex]) continue;
        qv::storeValue(record, object, propFactoryValue(record), qv::Asker::library);
        if (!alive) return;
        if (object->appliedFlags) object->appliedFlags[record->mapIndex] = 1;
    }
}

void goSetPropertyMapAndApplyDefaults(GObject_tag* object, const qv::ClassPropertyMap* map) {
    object->propertyMap = map;
    if (object->objectClass->descriptor->hasQuietStart) {
        for (PropertyRecord* row : map->asApplied)
            if (takesPart(row, creation) && row->rawSet) row->rawSet(object, row->factory, row);
        return;
    }
    const qv::DefaultsBeingApplied keepModes;
    goApplyFactoryDefaults(object, creation);
}

qv::InheritsOnly::InheritsOnly(Counts counts) : counts_(std::move(counts)) { countsForNextObject = &counts_; }
qv::InheritsOnly::~InheritsOnly() { countsForNextObject = nullptr; }

void defaultsApplyInherited(GObject_tag* object, DefaultNode* chain) {
    const Counts* counts = std::exchange(countsForNextObject, nullptr);
    if (!object->appliedFlags) return;
    qv::ObjectRef alive(object);
    InheritedDefaults inherited(object, chain, counts);
    for (const auto& [record, value] : inherited.nearestFirst()) {
        if (object->appliedFlags[record->mapIndex]) continue;
        qv::storeValue(record, object, value, qv::Asker::library);
        if (!alive || !object->appliedFlags) return;
        object->appliedFlags[record->mapIndex] = 1;
    }
}

void goReset(GObject_tag* object) {
    utInterruptState::ThrowUserInterruptIfEnabled();
    {
        utInterruptMode hold(0);
        qv::ObjectRef alive(object);
        {
            qv::RedrawScope erase(true, qv::redrawState.immediateDraw);
            GO_InvalObject(object);
        }
        if (alive) {
            qv::DefaultPass pass(object, reset);
            defaultsClearOwn(object->defaults);
            goApplyFactoryDefaults(object, reset);
        }
        if (alive) {
            qv::DefaultPass pass(object, reset);
            if (DefaultNode* ancestors = defaultsParentChain(object->defaults))
                defaultsApplyInherited(object, ancestors);
        }
        qv::redrawAtOnce(alive.get());
    }
    utInterruptState::ThrowUserInterruptIfEnabled();
}
