// What get and set show without a property name: listings on the console, and the same as structs.
#include <algorithm>
#include <cmath>
#include <memory>
#include <string>
#include <vector>

#include "bridges/added_properties.h"
#include "include/internal/root_services.h"
#include "object_model/object_class.h"
#include "object_model/properties/class_property_map.h"
#include "object_model/properties/defaults.h"
#include "object_model/properties/engine.h"
#include "platform/core/name_case.h"

namespace {

using qv::ListingMode;
using enum qv::ListingMode;

void printTextRows(const dqArray_tag* text) {
    auto* characters = static_cast<const char*>(dqElements(text));
    int rows = dqRows(text), columns = dqGetN(text);
    for (int row = 0; row < rows; ++row) {
        std::string line;
        for (int column = 0; column < columns; ++column) line += characters[row + column * rows];
        utPrintf("%s%s", rows > 1 ? "\n\t\t" : "", line.empty() ? "''" : line.c_str());
    }
}
void printNumber(double value) {
    if (std::isfinite(value))
        utPrintf("%g", value);
    else
        utPrintf("%s", std::isnan(value) ? "NaN" : value > 0 ? "Inf" : "-Inf");
}
void printSize(const dqArray_tag* array) {
    utPrintf("[ (%d", dqRows(array));
    for (int i = 1; i < dqDimCount(array); ++i) utPrintf(" by %d", dqDims(array)[i]);
    utPrintf(") %s array]", dqClassNameOf(array));
}

bool isHidden(const PropertyRecord* record) { return record->status >= qv::obsolete && rootHidesUndocumented(); }
// Returns the class's own row if it overrides the inherited one.
PropertyRecord* recordInUse(const GObject_tag* object, PropertyRecord* record) {
    PropertyRecord* own = object->propertyMap ? object->propertyMap->names.find(record->name) : nullptr;
    return own ? own : record;
}

// One property that cannot be read must not hide the others: the getters of beans may throw.
dqArray_tag* valueForListing(GObject_tag* object, PropertyRecord* record) {
    const qv::ObjectRef alive(object);
    try {
        return goGetDirect(object, record);
    } catch (const Tavrin::QException& error) {
        if (!alive.record()) throw;
        dqWarningMsgIdAndTxt(error.identifier(), "%s: %s", record->name, error.what());
        return dqCreateDoubleMatrix(0, 0, 0);
    }
}

void printProperty(GObject_tag* object, PropertyRecord* record, ListingMode mode) {
    if (mode == values) {
        utPrintf(" = ");
        if (dqArray_tag* value = valueForListing(object, record)) printValueBrief(value);
    } else if (PropertyRecord::PrintValues* print = propPrintValuesFcn(record)) {
        utPrintf(": ");
        print(0, record);
    }
}

// Reads run listeners, which may delete the object.
void raiseIfDeleted(const GObject_tag* object, const qv::ObjectRef& alive) {
    if (object && !alive.record())
        dqErrorMsgIdAndTxt("ZEVRA:qv:settings:CannotContinuePrinting",
                           "Unable to continue printing properties of object which has been deleted");
}

template <class Row>
std::vector<PropertyRecord*> pointersTo(std::span<Row> rows) {
    std::vector<PropertyRecord*> records;
    for (Row& row : rows) records.push_back(const_cast<PropertyRecord*>(&row));
    return records;
}
void printAllProperties(GObject_tag* object, ListingMode mode) {
    if (!object->objectClass) return;
    qv::ObjectRef alive(object);
    if (const qv::AddedRows added(object); !added.records().empty())
        printPropertyListing(added.records().data(), static_cast<int>(added.records().size()), mode, object);
    for (const qv::ObjectClass* listed = object->objectClass; listed && alive.record(); listed = listed->superClass) {
        std::vector<PropertyRecord*> rows = pointersTo(std::span(listed->rows));
        printPropertyListing(rows.data(), static_cast<int>(rows.size()), mode, object);
    }
    if (alive.record()) goPrintCommonProperties(object, mode);
}

// Defaults or factory values, printed one per line or collected in a struct.
class DefaultListing {
public:
    DefaultListing(bool collects, ListingMode mode) : collects_(collects), mode_(mode) {}

    // The class name that follows "default" or "factory" begins with a capital.
    void add(std::string name, PropertyRecord* record, int classId, DefaultNode* chain) {
        constexpr size_t classAt = std::string_view("default").size();
        if (name.size() > classAt) name[classAt] = capitalLetter(name[classAt]);
        if (!collects_) return print(name.c_str(), record, classId, chain);
        if (!fields_) fields_ = dqMakeStruct(1, 1, 0, nullptr);
        dqPutInField(fields_, 0, name.c_str(),
                     mode_ == values ? propGetDefaultAsArray(classId, record, chain) : enumValuesCell(record));
    }
    dqArray_tag* result() const { return fields_ ? fields_ : dqMakeStruct(0, 0, 0, nullptr); }

private:
    void print(const char* name, PropertyRecord* record, int classId, DefaultNode* chain) const {
        utPrintf("\t%s : ", name);
        if (mode_ == possibleValues) {
            if (PropertyRecord::PrintValues* print = propPrintValuesFcn(record)) print(0, record);
        } else if (dqArray_tag* value = propGetDefaultAsArray(classId, record, chain)) {
            printValueBrief(value);
        }
        utPrintf("\n");
    }

    bool collects_;
    ListingMode mode_;
    dqArray_tag* fields_ = nullptr;
};

void listClassFactoryValues(DefaultListing& listing, int classId) {
    const qv::ClassPropertyMap* map = qv::classMapForClass(classId);
    if (!map) return;
    std::string prefix = std::string("factory") + utGetClassName(classId);
    for (PropertyRecord* record : map->records)
        if (record->access & qv::canDefault && !isHidden(record))
            listing.add(prefix + record->name, record, classId, nullptr);
}

}  // namespace

void printValueBrief(const dqArray_tag* value) {
    constexpr int mostTextRows = 10, nameColumns = 21, numbersPer80Columns = 6;
    bool isFlat = dqDimCount(value) == 2;
    int width = ioGetNumWindowColumns();
    if (isFlat && dqIs(value, dqCHAR) && dqRows(value) <= mostTextRows && dqGetN(value) <= width - nameColumns)
        return printTextRows(value);
    if (isFlat && dqIs(value, dqDOUBLE) && !dqHasImaginary(value) && !dqHasSparseStore(value) && dqRows(value) <= 1 &&
        dqGetN(value) <= width * numbersPer80Columns / 80) {
        utPrintf("[");
        for (int i = 0; i < dqCount(value); ++i) {
            if (i > 0) utPrintf(" ");
            printNumber(dqReals(value)[i]);
        }
        utPrintf("]");
        return;
    }
    printSize(value);
}

void printPropertyListing(PropertyRecord* const* records, int count, ListingMode mode, GObject_tag* object) {
    qv::ObjectRef alive(object);
    ioResetStopPrinting();
    for (PropertyRecord* record : std::span(records, static_cast<size_t>(count))) {
        if (record->status == qv::overridesCommon || isHidden(record)) continue;
        if (mode == possibleValues && !(record->access & qv::canSet)) continue;
        if (ioStopPrinting()) break;
        raiseIfDeleted(object, alive);
        utPrintf("\t%s", record->name);
        if (object) printProperty(object, recordInUse(object, record), mode);
        utPrintf("\n");
    }
    utPrintf("\n");
}
void goPrintCommonProperties(GObject_tag* object, ListingMode mode) {
    std::vector<PropertyRecord*> common = pointersTo(qv::commonRows(*object->objectClass));
    printPropertyListing(common.data(), static_cast<int>(common.size()), mode, object);
}
void goGetListing(GObject_tag* object) { printAllProperties(object, values); }
void goSetListing(GObject_tag* object) { printAllProperties(object, possibleValues); }

dqArray_tag* allPropertiesStruct(GObject_tag* object, ListingMode mode) {
    qv::ObjectRef alive(object);
    dqArray_tag* all = dqMakeStruct(1, 1, 0, nullptr);
    const qv::AddedRows added(object);
    std::vector<PropertyRecord*> records = object->propertyMap->records;
    records.insert(records.end(), added.records().begin(), added.records().end());
    if (!added.records().empty())
        std::ranges::sort(records, [](auto* a, auto* b) { return compareNames(a->name, b->name) < 0; });
    for (PropertyRecord* record : records) {
        if (isHidden(record) || (mode == possibleValues && !(record->access & qv::canSet))) continue;
        dqPutInField(all, 0, record->name, mode == values ? valueForListing(object, record) : enumValuesCell(record));
        raiseIfDeleted(object, alive);
    }
    return all;
}

dqArray_tag* enumValuesCell(PropertyRecord* record) {
    std::vector<const char*> names;
    if (const PropertyEnumTable* table = record->enumTable) {
        bool hideUndocumented = rootHidesUndocumented();
        for (const PropertyEnumEntry& entry : std::span(table->entries, static_cast<size_t>(table->count)))
            if (entry.status == qv::normal || !hideUndocumented) names.push_back(entry.name);
    }
    dqArray_tag* cell = dqCreateCellMatrix(static_cast<int>(names.size()), names.empty() ? 0 : 1);
    for (size_t i = 0; i < names.size(); ++i) dqPutInCell(cell, static_cast<int>(i), dqMakeText(names[i]));
    return cell;
}

void listOwnDefaults(DefaultNode* head, int classId, dqArray_tag** out, ListingMode mode) {
    DefaultListing listing(out != nullptr, mode);
    for (DefaultNode* node = head->next; node && node->record; node = node->next)
        if (classId == -1 || node->classId == classId)
            listing.add(std::string("default") + node->key, node->record, node->classId, node);
    if (out) *out = listing.result();
}

void listFactoryValues(int classId, dqArray_tag** out, ListingMode mode) {
    DefaultListing listing(out != nullptr, mode);
    const utEnumTable* classes = utGetQRVClassesEnumStrs();
    for (const utEnumEntry& entry : std::span(classes->entries, static_cast<size_t>(classes->count)))
        if (classId == -1 ? IsBuiltinGraphicsClass(entry.value) : entry.value == classId)
            listClassFactoryValues(listing, entry.value);
    if (out) *out = listing.result();
}

void printSetHelp(GObject_tag* object, const char* name) {
    PropertyRef* ref = nullptr;
    if (name) HO_FindProperty(object, name, &ref);
    if (!ref) return HO_SetListing(object);
    std::unique_ptr<PropertyRef, qv::Releaser<propRefFree>> owner(ref);
    if (ref->kind == qv::NameKind::defaultValue)
        return listOwnDefaults(object->defaults, ref->classId, nullptr, possibleValues);
    if (ref->kind == qv::NameKind::factoryValue)
        dqErrorMsgIdAndTxt("ZEVRA:qv:g_object:gobjPrintHelp:CannotSetProperty",
                           "Factory properties can only be queried, not set");
    HO_SetPropertyValue(object, ref, nullptr);
}
