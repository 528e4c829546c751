// Finds, gets and sets properties for commands: the checks, special words and warnings on the way to a set-check.
// See value_storage.cpp for how the value is stored.
#include "object_model/properties/engine.h"

#include <algorithm>
#include <memory>
#include <new>
#include <string>
#include <string_view>

#include "bridges/added_properties.h"
#include "include/internal/figure_services.h"
#include "object_model/class_tests.h"
#include "object_model/gateways/gateways.h"
#include "object_model/object_class.h"
#include "object_model/object_deletion.h"
#include "object_model/properties/class_property_map.h"
#include "object_model/properties/defaults.h"
#include "object_model/properties/set_checks.h"
#include "object_model/properties/value_advice.h"
#include "object_model/redraw.h"
#include "object_model/values/owned_values.h"

namespace {

using qv::ListingMode;
using qv::NameKind;

// Conversions of positions and fonts measure against the current window.
void makeWindowCurrent(GObject_tag* object) {
    if (WinRec* window = gf_window(get_parent_figure(object))) set_current_Window(window);
}

bool canBeSet(const PropertyRecord* record) { return record->rawSet && record->access & qv::canSet; }

// The text of a character row; empty for everything else.
std::string_view textOf(const dqArray_tag* value) {
    if (!dqIs(value, dqCHAR) || dqRows(value) != 1) return {};
    return {static_cast<const char*>(dqElements(value)), static_cast<size_t>(dqCount(value))};
}

// Resolves a special word to an inherited default, the factory value or, after a backslash, the word itself. Returns
// null for other values. An object's own defaults apply to its descendants, so the search starts at its parent.
dqArray_tag* valueOfWord(std::string_view word, int classId, PropertyRecord* record, DefaultNode* ownDefaults) {
    if (word == "default" || word == "remove")
        return propGetDefaultAsArray(classId, record, defaultsParentChain(ownDefaults));
    if (word == "factory") return propGetDefaultAsArray(classId, record, nullptr);
    if (word == "\\default" || word == "\\factory" || word == "\\remove")
        return dqMakeText(std::string(word.substr(1)).c_str());
    return nullptr;
}

// Returns the set-check's result. Raises an error if the value is rejected.
int runSetCheck(dqArray_tag* value, GObject_tag* object, int classId, PropertyRecord* record, DefaultNode* list,
                const char* name) {
    const char* className = utGetClassName(classId);
    qv::SetErrorContext context("Bad value for", className, record->name);
    PropertyRecord::SetCheck* check = propSetCheckFcn(record);
    try {
        int refusal = check ? check(value, object, record, list, name, record->enumTable) : qv::valueRefused;
        if (refusal) propFindFailedError(context.lead, className, record->name);
        return refusal;
    } catch (const Tavrin::QException& error) {
        qv::adviseOnValue(error.what(), className, *record);
        throw;
    }
}

constexpr dqArray_tag* nothing = nullptr;

// Runs an operation on an added property as on one of the class. Returns `missing` if it has been removed.
template <class Result, class Operation>
Result withAddedProperty(GObject_tag* object, const PropertyRef* ref, Result missing, Operation operation) {
    const qv::AddedRows row(object, ref->addedName);
    if (!row.records().empty()) {
        PropertyRef direct = {.record = row.records()[0]};
        return operation(&direct);
    }
    propFindFailedErrorForClass("Invalid", object->classId, ref->addedName);
    return missing;
}

void printPossibleValues(int classId, PropertyRecord* record, char quote) {
    if (PropertyRecord::PrintValues* print = propPrintValuesFcn(record)) {
        print(0, record);
        utPrintf("\n");
        return;
    }
    const char* article = classId == IMAGE_object || classId == AXES_object ? "An" : "A";
    utPrintf("%s %s's %c%s%c property does not have a fixed set of property values.\n", article,
             utGetClassName(classId), quote, record->name, quote);
}

}  // namespace

// By record
dqArray_tag* goGetDirect(GObject_tag* object, PropertyRecord* record) {
    if (!record->rawGet) {
        propFindFailedErrorForClass("Read access denied for", object->classId, record->name);
        return nullptr;
    }
    PropertyRecord::GetConvert* convert = propGetConvertFcn(record);
    if (!convert) {
        dqWarningMsgIdAndTxt("ZEVRA:qv:propswch:NoGet_convert_fcnForDataType",
                             "Internal Error: No get_convert_fcn for this data type (should be an assertion)");
        return nullptr;
    }
    makeWindowCurrent(object);
    propWarnIfObsolete(record, object->classId);
    return convert(record, object, nullptr, nullptr, record->enumTable);
}

int goSetDirect(GObject_tag* object, PropertyRef* ref, dqArray_tag* value) {
    PropertyRecord* record = ref->record;
    if (!canBeSet(record)) {
        propFindFailedErrorForClass("Attempt to modify read-only", object->classId, record->name);
        if (!record->rawSet) return qv::valueRefused;  // copies and saved figures may still set what users may not
    }
    if (!value) {
        printPossibleValues(object->classId, record, '"');
        return 0;
    }
    const bool isInMap = record->mapIndex >= 0;  // added properties take no part in default passes
    if (isInMap && object->appliedFlags && object->appliedFlags[record->mapIndex]) return 0;

    ArrayPtr replacement(valueOfWord(textOf(value), object->classId, record, object->defaults));
    makeWindowCurrent(object);
    propWarnIfObsolete(record, object->classId);
    qv::ObjectRef alive(object);
    int refusal =
        runSetCheck(replacement ? replacement.get() : value, object, object->classId, record, nullptr, record->name);
    if (!refusal && isInMap && alive.record() && object->appliedFlags) object->appliedFlags[record->mapIndex] = 1;
    return refusal;
}

int goSetDefault(int classId, PropertyRecord* record, dqArray_tag* value, DefaultNode* list, dqArray_tag** possible) {
    const char* denial = !canBeSet(record)                 ? "Attempt to modify read-only"
                         : record->access & qv::canDefault ? nullptr
                                                           : "Default can not be set for";
    if (denial) {
        propFindFailedErrorForClass(denial, classId, record->name);
        return 1;
    }
    if (!value) {
        if (possible)
            *possible = enumValuesCell(record);
        else
            printPossibleValues(classId, record, '\'');
        return 0;
    }
    std::string key = std::string(utGetClassName(classId)) + (record->presentName ? record->presentName : record->name);
    std::string_view word = textOf(value);
    if (word == "remove") {
        defaultsRemove(key.c_str(), list);
        return 0;
    }
    ArrayPtr replacement(valueOfWord(word, classId, record, list));
    propWarnIfObsolete(record, classId);
    return runSetCheck(replacement ? replacement.get() : value, nullptr, classId, record, list, key.c_str());
}

// View comes first, because it changes the camera. So does NormalMode: while it is auto, new vertices clear the
// normals.
void copyAllProperties(GObject_tag* to, GObject_tag* from) {
    const qv::ClassPropertyMap& map = *from->propertyMap;
    PropertyRecord* const first[] = {map.names.find("View"), map.names.find("NormalMode")};
    qv::ObjectRef source(from), target(to);
    const bool isBean = isBeanOrWrapperObject(from);
    auto copy = [&](PropertyRecord* record) {
        if (!(record->access & qv::isCopied) || !source.record() || !target) return;
        try {
            propCopyBetweenObjects(to, from, record);
        } catch (const Tavrin::QException&) {
            if (!isBean) throw;
        }
    };
    for (PropertyRecord* record : first)
        if (record && record->access & qv::canSet) copy(record);
    // A bean may keep a value within another one that comes later, such as the extent of a range within its maximum, or
    // refuse it until then, such as a place in a text. What it still refuses is left out.
    for (int round = 0; round < (isBean ? 2 : 1); ++round)
        for (PropertyRecord* record : map.asApplied)
            if (std::find(std::begin(first), std::end(first), record) == std::end(first)) copy(record);
}

// Through the object's table
bool goFindProperty(GObject_tag* object, const char* name, PropertyRef** ref) {
    *ref = nullptr;
    if (const char* added = qv::findAddedProperty(object, name)) {
        *ref = new (dqMalloc(sizeof(PropertyRef))) PropertyRef{.kind = NameKind::addedProperty, .addedName = added};
        return true;
    }
    int classId;
    PropertyRecord* record;
    const NameKind kind = qv::resolvePropertyName(object, name, &classId, &record);
    if (kind == NameKind::property && !record) return false;
    *ref = new (dqMalloc(sizeof(PropertyRef))) PropertyRef{record, kind, classId};
    return record != nullptr;
}

dqArray_tag* goGetProperty(GObject_tag* object, PropertyRef* ref) {
    if (!ref) return allPropertiesStruct(object, ListingMode::values);
    if (ref->kind == NameKind::property) return goGetDirect(object, ref->record);
    if (ref->kind == NameKind::addedProperty)
        return withAddedProperty(object, ref, nothing, [&](PropertyRef* r) { return goGetProperty(object, r); });
    bool isDefault = ref->kind == NameKind::defaultValue;
    if (ref->record) return propGetDefaultAsArray(ref->classId, ref->record, isDefault ? object->defaults : nullptr);
    dqArray_tag* all = nullptr;
    if (isDefault)
        listOwnDefaults(object->defaults, ref->classId, &all, ListingMode::values);
    else
        listFactoryValues(ref->classId, &all, ListingMode::values);
    return all;
}

int goSetProperty(GObject_tag* object, PropertyRef* ref, dqArray_tag* value) {
    if (ref && ref->kind == NameKind::factoryValue)
        dqErrorMsgIdAndTxt("ZEVRA:qv:g_object:gobjSet:CannotSetProperty",
                           "Factory properties can only be queried, not set");
    if (ref && ref->kind == NameKind::addedProperty)
        return withAddedProperty(object, ref, qv::valueRefused,
                                 [&](PropertyRef* r) { return goSetProperty(object, r, value); });
    if (!ref || !ref->record) return qv::valueRefused;
    return ref->kind == NameKind::property ? goSetDirect(object, ref, value)
                                           : goSetDefault(ref->classId, ref->record, value, object->defaults, nullptr);
}

int goSetResolvedProperties(GObject_tag* object, PropertyRef** refs, dqArray_tag** values, int count) {
    const qv::ObjectRef target(object);
    Tavrin::System::MacroCleanup cleanup;
    int result = 0;
    for (int i = 0; i < count; ++i) {
        if (!refs[i]) {
            qv::refuseSetting("ZEVRA:set:BadPropertyName", "Invalid property name");
        } else if (GObject_tag* alive = target.record()) {
            if (int refused = HO_SetPropertyValue(alive, refs[i], values[i])) result = refused;
        } else {
            qv::refuseSetting("ZEVRA:set:BadHandle1", "Invalid handle");
        }
    }
    return result;
}

// Inside the set command, an animated object that the settings erased is drawn again at once.
int goSetProperties(GObject_tag* object, PropertyRef** refs, dqArray_tag** values, int count) {
    makeWindowCurrent(object);
    if (!qv::redrawState.insideSet) return goSetResolvedProperties(object, refs, values, count);
    qv::ChangeBatch batch(object);
    int result = goSetResolvedProperties(object, refs, values, count);
    batch.finish();
    return result;
}

dqArray_tag* goSetInfo(GObject_tag* object, PropertyRef* ref) {
    if (!ref) return allPropertiesStruct(object, ListingMode::possibleValues);
    if (ref->kind == NameKind::addedProperty)
        return withAddedProperty(object, ref, nothing, [&](PropertyRef* r) { return goSetInfo(object, r); });
    PropertyRecord* record = ref->record;
    if (record && record->setInfo) return record->setInfo(object, record);
    if (record && !(record->access & qv::canSet)) {
        propFindFailedErrorForClass("Attempt to modify read-only",
                                    ref->kind == NameKind::property ? object->classId : ref->classId, record->name);
        return nullptr;
    }
    if (ref->kind == NameKind::property) return enumValuesCell(record);
    if (ref->kind == NameKind::factoryValue)
        dqErrorMsgIdAndTxt("ZEVRA:qv:g_object:CannotSetProperty", "Factory properties can only be queried, not set");
    dqArray_tag* possible = nullptr;
    if (record)
        goSetDefault(ref->classId, record, nullptr, object->defaults, &possible);
    else
        listOwnDefaults(object->defaults, ref->classId, &possible, ListingMode::possibleValues);
    return possible;
}

constinit const HObjectOps standardObjectOps = {
    .findProperty = goFindProperty,
    .getProperty = goGetProperty,
    .setProperty = goSetProperty,
    .setProperties = goSetProperties,
    .getListing = goGetListing,
    .setListing = goSetListing,
    .setInfo = goSetInfo,
    .reset = goReset,
    .getInternalValue = goGetInternalValue,
    .arrayToInternalValue = goArrayToInternalValue,
    .valuesEqual = goValuesEqual,
    .destroy = goDestroyAndFree,
};
