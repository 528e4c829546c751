// The steps that all creation commands share, after they have checked their own arguments. The parent is determined
// first, because the class rule and the defaults depend on it. The object is attached to it last, after all other
// settings.
#include "object_model/object_creation.h"

#include <algorithm>
#include <cstring>
#include <optional>
#include <vector>

#include "bridges/dictionary_bridge.h"
#include "include/internal/java_beans.h"
#include "object_model/gateways/gateways.h"
#include "object_model/listeners/callbacks.h"
#include "object_model/object_deletion.h"
#include "object_model/object_ref.h"
#include "object_model/properties/class_property_map.h"
#include "object_model/properties/defaults.h"
#include "object_model/properties/engine.h"
#include "object_model/redraw.h"
#include "object_model/values/conversion.h"

namespace {

class CreationSettings : public qv::PropertySettings {
public:
    using PropertySettings::PropertySettings;

    void moveParentsToTheEnd() {
        std::vector<std::pair<PropertyRef*, dqArray_tag*>> pairs(static_cast<size_t>(count_));
        for (int first = 0; first < objectCount_ * count_; first += count_) {
            for (int i = 0; i < count_; ++i) pairs[static_cast<size_t>(i)] = {refs_[first + i], values_[first + i]};
            std::stable_partition(pairs.begin(), pairs.end(),
                                  [](const auto& pair) { return !names(pair.first, "Parent"); });
            for (int i = 0; i < count_; ++i)
                std::tie(refs_[first + i], values_[first + i]) = pairs[static_cast<size_t>(i)];
        }
    }
    bool namesUnknownProperties() const { return std::count(refs_, refs_ + objectCount_ * count_, nullptr) > 0; }
    // Returns the value of the last Parent pair, or null. Call moveParentsToTheEnd first.
    dqArray_tag* parentOf(int object) const {
        int last = (object + 1) * count_ - 1;
        return count_ > 0 && names(refs_[last], "Parent") ? values_[last] : nullptr;
    }
    // Swaps the first `units` pair with the last `position` pair before it. Returns whether it did.
    bool setUnitsFirst(const char* units, const char* position) {
        PropertyRef** end = refs_ + count_;
        PropertyRef** unitsPair = std::find_if(refs_, end, [&](PropertyRef* ref) { return names(ref, units); });
        if (unitsPair == end) return false;
        for (int at = static_cast<int>(unitsPair - refs_), i = at - 1; i >= 0; --i)
            if (names(refs_[i], position)) {
                std::swap(refs_[i], refs_[at]);
                std::swap(values_[i], values_[at]);
                return true;
            }
        return false;
    }
};

// Null when the settings name no parent.
GObject_tag* namedParent(dqArray_tag* value) {
    if (!value) return nullptr;
    GObject_tag* parent = Matrix_to_GObject(value);
    if (!parent) dqErrorMsgIdAndTxt("ZEVRA:qv:g_object:BadParent", "Invalid parent");
    return parent;
}

// Some parents give properties to their children, such as HeightLimits in a flow container. The new child gets them
// early if its settings name a property that its class does not have.
void addPropertiesFromParent(CreationSettings& settings, GObject_tag** objects, int objectCount,
                             GObject_tag* candidate) {
    settings.moveParentsToTheEnd();
    for (int i = 0; i < objectCount; ++i) {
        const GObject_tag* named = namedParent(settings.parentOf(i));
        const GObject_tag* parent = named ? named : candidate;
        const qv::ObjectClass* parentClass = parent ? qv::objectClassOf(parent->classId) : nullptr;
        if (parentClass && parentClass->descriptor->addChildProperties)
            parentClass->descriptor->addChildProperties(objects[i]->qbi);
    }
}

void applyDefaults(GObject_tag* object, GObject_tag* parent) {
    qv::DefaultPass pass(object, qv::PassMode::creation);
    if (!parent) return goApplyFactoryDefaults(object, qv::PassMode::creation);
    if (!goIsValidChildObject(object, parent))
        dqErrorMsgIdAndTxt("ZEVRA:Plexiview:qvError", "An object of class %s, can not be a child of class %s.",
                           utGetClassName(object->classId), utGetClassName(parent->classId));
    qv::ObjectRef child(object), above(parent);
    defaultsApplyInherited(object, parent->defaults);
    if (child && above) defaultsLinkToParent(object->defaults, parent->defaults);
}

void checkContextMenu(GObject_tag* object) {
    auto* menu = static_cast<GObject_tag*>(handle2pointer(object->uiContextMenu > 0 ? object->uiContextMenu : -1));
    if (menu && get_parent_figure(menu) != get_parent_figure(object))
        dqErrorMsgIdAndTxt("ZEVRA:qv:g_object:MustBeInSameFigure",
                           "An object and its uicontextmenu must be in the same figure");
}

void setParent(GObject_tag* object, double parent) {
    PropertyRef ref;
    qv::classMapLookup(*object->propertyMap, "Parent", &ref.record);
    goSetDirect(object, &ref, dqMakeDouble(parent));
}

// A position is interpreted in the units given in the same call, even if they follow it.
void putUnitsBeforePositions(CreationSettings& settings, int classId) {
    if (classId == FIGURE_object) settings.setUnitsFirst("PaperUnits", "PaperPosition");
    if (classId == UICONTROL_object && settings.setUnitsFirst("Units", "Position"))
        dqWarningMsgIdAndTxt("ZEVRA:Plexiview:UicontrolUnitsAfterPosition",
                             "UICONTROL received a property/value pair for 'Units' after 'Position':\n"
                             "         For backwards compatibility, the position will be interpreted in the\n"
                             "         new units.  In the next ZEVRA release, UICONTROL will interpret\n"
                             "         a 'position' value in the default units and any subsequent 'units'\n"
                             "         property/value pair will cause the initial position to be translated\n"
                             "         into the specified units");
}

}  // namespace

int countLeadingNonPropertyArgs(int count, dqArray_tag** args, int* settings, dqArray_tag*** first) {
    int tailLength = 0;
    countPropertySettings(count, args, &tailLength, first);
    if (settings) *settings = tailLength;
    return count - tailLength;
}

bool goApplyCreationArgs(GObject_tag** objects, int objectCount, int argCount, dqArray_tag** args,
                         qv::DefaultParentFcn* defaultParent, GObject_tag* candidate, AfterDefaults* afterDefaults,
                         void* argument, bool notify) {
    std::optional<CreationSettings> parsed;
    {
        const qv::PropertyErrorsOff lenient;
        parsed.emplace(objects, objectCount, argCount, args);
    }
    if (parsed->namesUnknownProperties()) {
        addPropertiesFromParent(*parsed, objects, objectCount, candidate);
        parsed.emplace(objects, objectCount, argCount, args);  // raises an error for names that are still unknown
    }
    CreationSettings& settings = *parsed;
    settings.moveParentsToTheEnd();
    bool parentNamed = objectCount > 0 && settings.parentOf(0);
    qv::ObjectRef parent(!parentNamed && defaultParent ? defaultParent(candidate) : nullptr);
    // A parent that is being deleted still takes children, and deletes them, too.
    const double parentHandle = parent.record() ? parent.record()->handle : -1;

    std::vector<qv::ObjectRef> alive(objects, objects + objectCount);
    for (int i = 0; i < objectCount; ++i) {
        const qv::ObjectRef& object = alive[static_cast<size_t>(i)];
        const bool takesDefaults = object && !isBeanForJavaObject(object.get());
        if (takesDefaults)
            applyDefaults(object.get(), parentNamed ? namedParent(settings.parentOf(i)) : parent.record());
        if (takesDefaults && object && afterDefaults) afterDefaults(object.get(), argument);
        if (object && notify) qbiActivate(object.interface());
    }
    if (objectCount == 1 && alive[0]) putUnitsBeforePositions(settings, alive[0].get()->classId);
    for (int i = 0; i < objectCount; ++i)
        objects[i] = alive[static_cast<size_t>(i)].record();  // a listener of a default may have deleted it
    settings.applyTo(objects);

    for (const qv::ObjectRef& object : alive) {
        if (object && parentHandle >= 0)
            setParent(object.get(), parentHandle);  // an error when listeners deleted it meanwhile
        if (object && (parentNamed || parentHandle >= 0)) checkContextMenu(object.get());
    }
    return parentNamed;
}

namespace qv {

ObjectRef createObject(const CreationCommand& command, int argCount, dqArray_tag** args, dqArray_tag** handle) {
    UnfinishedObject object(goCreateObject(command.classId));
    AfterDefaults* prepare = nullptr;
    if (command.prepare)
        prepare = [](GObject_tag* made, void* how) { static_cast<const CreationCommand*>(how)->prepare(made); };
    GObject_tag* objects[] = {object.get()};
    const bool parentWasNamed = goApplyCreationArgs(objects, 1, argCount, args, command.defaultParent,
                                                    command.candidate, prepare, const_cast<CreationCommand*>(&command));
    if (command.finish && object.get()) command.finish(object.get(), parentWasNamed);
    if (handle) *handle = objectToHandleArray(object.get());
    if (command.draw == Draw::beforeCreateFcn) redrawAtOnce(object.get());
    if (object.get()) goRunCreateFcn(object.get());
    if (command.draw == Draw::afterCreateFcn) redrawAtOnce(object.get());
    if (handle && command.emptyWhenDeleted && !object.get())
        dqReleaseArray(std::exchange(*handle, objectToHandleArray(nullptr)));
    return object.ref();
}

void runCreationCommand(const CreationCommand& command, int nlhs, dqArray_tag** plhs, int argCount,
                        dqArray_tag** args) {
    createObject(command, argCount, args, nlhs > 0 ? plhs : nullptr);
}

}  // namespace qv
