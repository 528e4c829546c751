// Sets the saved values of one object again. They may come from a damaged file, so each one has to pass its check.
#include <string>

#include "bridges/dictionary_bridge.h"
#include "commands/saved_figure/format.h"
#include "commands/saved_figure/saved_properties.h"
#include "include/internal/figure_services.h"
#include "object_model/class_tests.h"
#include "object_model/gateways/gateways.h"
#include "object_model/properties/record.h"
#include "platform/core/name_case.h"

using qv::ObjectRef;
using namespace qv::saved_figure;

namespace {

// Calls set(name, value) for each field while the object lives. An error skips only that value.
template <class Set>
void forEachSavedValue(const ObjectRef& object, const dqArray_tag* properties, Set set) {
    if (dqHoldsNothing(properties)) return;
    for (int k = 0; k < dqFieldCount(properties) && object; ++k) {
        const char* name = dqFieldNameAt(properties, k);
        const dqArray_tag* value = dqFieldAt(properties, 0, name);
        try {
            const dqCallFrame frame;
            const dqContext quiet(-1);
            set(name, value ? dqCreateSharedCopy(value) : dqCreateDoubleMatrix(0, 0, 0));
        } catch (const Tavrin::QException&) {
        } catch (Exception* refusal) {
            delete refusal;
        }
    }
}

void setThroughDictionary(QBInterface* object, QBPropInfo* property, const dqArray_tag* array) {
    QBDataType* type = property->getDataType(object);
    ZevraConversion* conversion = type ? type->getZevraConversion() : nullptr;
    if (!conversion) return;
    const auto release = [type](void* value) { type->releaseValue(value); };
    const std::unique_ptr<void, decltype(release)> value(conversion->arrayToValue(array), release);
    QBErrorStatus ignored;
    object->set(QBDatabaseClient::getInternalClient(), property, value.get(), &ignored);
}

// This bypasses the set command, to which the texts 'default' and 'factory' would mean something else.
void setClassProperty(GObject_tag* object, const char* name, dqArray_tag* value) {
    QBPropInfo* property = object->qbi->getDatabaseClass()->getProperty(name);
    if (!property) return;
    PropertyRecord* record = qbdPropInfoRecord(property);
    if (record && !record->rawSet) return;
    PropertyRecord::SetCheck* checkAndStore = record ? propSetCheckFcn(record) : nullptr;
    if (!checkAndStore) return setThroughDictionary(object->qbi, property, value);
    if (WinRec* window = gf_window(get_parent_figure(object))) set_current_Window(window);
    const qv::SetErrorContext context("Bad value for", utGetClassName(object->classId), record->name);
    checkAndStore(value, object, record, nullptr, record->name, record->enumTable);
}

void setInstanceProperty(QBInterface* object, const char* name, const dqArray_tag* value) {
    static QBDataType* const arrayType = QBTypeRepository::getType("ZEVRA array");
    if (!object->getInstanceProperty(name)) object->addInstanceProperty(new QBPropInfoTemplate(name, arrayType));
    setThroughDictionary(object, object->getInstanceProperty(name), value);
}

}  // namespace

void qv::saved_figure::setByCommand(const ObjectRef& object, const char* name, dqArray_tag* value) {
    GObject_tag* target = object.get();
    dqArray_tag* pair[] = {dqMakeText(name), value};
    PropertySettings(&target, 1, 2, pair).applyTo(&target);
}

void applySavedDefaults(const ObjectRef& object, const dqArray_tag* properties) {
    forEachSavedValue(object, properties, [&](const char* name, dqArray_tag* value) {
        if (nameStartsWith(name, defaultPrefix)) setByCommand(object, name, value);
    });
}

void qv::saved_figure::setSavedValues(const ObjectRef& object, const dqArray_tag* properties) {
    // A list box scrolls to a new Value, so the row at its top is set after all other values. No row is saved if it is
    // the first.
    const bool isFirstRow = object.get()->classId == UICONTROL_object && !dqHoldsNothing(properties) &&
                            dqFindField(properties, "ListboxTop") < 0;
    const double firstRow = isFirstRow ? goGetDouble(object.get(), "ListboxTop") : 0;
    const auto setClassProperties = [&](bool isScrolled) {
        forEachSavedValue(object, properties, [&](std::string_view name, dqArray_tag* value) {
            if (!name.starts_with(instancePrefix) && (name == "ListboxTop") == isScrolled)
                setClassProperty(object.get(), name.data(), value);
        });
    };
    // A bean may keep a value within another one that comes later.
    if (isBeanOrWrapperObject(object.get())) setClassProperties(false);
    setClassProperties(false);
    setClassProperties(true);
    if (isFirstRow && object) goSetDouble(object.get(), "ListboxTop", firstRow);
    forEachSavedValue(object, properties, [&](std::string_view name, dqArray_tag* value) {
        if (name.starts_with(instancePrefix))
            setInstanceProperty(object.interface(), name.data() + instancePrefix.size(), value);
    });
}
