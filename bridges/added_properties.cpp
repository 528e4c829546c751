/*
 * Finds the properties of an object that have no record in its graphics class, and makes rows for
 * them so that they can be handled like the others. Both uses start from the same list: the
 * instance properties first, then those of a derived dictionary class. A lookup yields only a
 * lasting name, and AddedRows then searches the list again by that full name. The property may be
 * gone by then, which leaves the rows empty.
 */
#include "bridges/added_properties.h"

#include <algorithm>

#include "bridges/dictionary_rows.h"
#include "object_model/properties/class_property_map.h"
#include "platform/objects/dictionary/names.h"

namespace qv {
namespace {

bool hasDerivedClass(const GObject_tag* object) {
    return object->qbi->getDatabaseClass() != dictionaryClassOf(object->classId);
}

std::vector<QBPropInfo*> addedProperties(const GObject_tag* object) {
    std::vector<QBPropInfo*> added = object->qbi->getInstanceProperties();
    // The derived class also lists properties of the graphics class. Those have a property record
    // and are left out here.
    if (hasDerivedClass(object))
        std::ranges::copy_if(object->qbi->getDatabaseClass()->getProperties(), std::back_inserter(added),
                             [](QBPropInfo* property) { return !qbdPropInfoRecord(property); });
    return added;
}

}  // namespace

const char* findAddedProperty(const GObject_tag* object, const char* name) {
    if (!object->qbi || (object->qbi->getInstanceProperties().empty() && !hasDerivedClass(object))) return nullptr;
    if (!object->propertyMap || object->propertyMap->names.find(name)) return nullptr;
    const std::vector<QBPropInfo*> added = addedProperties(object);
    const auto isWhole = [name](QBPropInfo* property) { return sameName(property->getName(), name); };
    const auto begins = [name](QBPropInfo* property) { return nameStartsWith(property->getName(), name); };
    // A whole name goes before an abbreviation, so a property can be found even if its name also
    // begins a longer one.
    auto found = std::ranges::find_if(added, isWhole);
    if (found == added.end()) {
        PropertyRecord* record;
        // An abbreviation that fits the class's own names, even ambiguously, is not looked up
        // among the added ones.
        if (classMapLookup(*object->propertyMap, name, &record) != Match::none) return nullptr;
        found = std::ranges::find_if(added, begins);
        // With Alpha and Alps added, Alph finds Alpha, but Al fits both and gives null.
        if (found == added.end() || std::any_of(found + 1, added.end(), begins)) return nullptr;
    }
    return internName((*found)->getName());
}

AddedRows::AddedRows(const GObject_tag* object) : AddedRows(object, nullptr) {}

AddedRows::AddedRows(const GObject_tag* object, const char* fullName) : hold_(object->qbi) {
    for (QBPropInfo* property : addedProperties(object))
        if (fullName ? sameName(property->getName(), fullName)
                     : property->isVisible() && property->isExternalGetAccess())
            rows_.push_back(rowOfAddedProperty(property));
    // Taken only once rows_ is complete, since a growing vector would move the records.
    for (PropertyRow& row : rows_) records_.push_back(&row.record);
}

}  // namespace qv
