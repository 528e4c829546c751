// Builds the property maps of the classes: each once, when its class is registered, and for the life of the process.
#include "object_model/properties/class_property_map.h"

#include <algorithm>
#include <cstring>
#include <memory>
#include <tuple>
#include <utility>

#include "object_model/object_class.h"
#include "platform/core/name_case.h"

namespace qv {
namespace {

// Orders by name, ignoring case. Among equal names the row to keep comes first: a class row before a common one, and an
// overriding class row before other class rows.
bool comparePropertyRecordNames(const PropertyRecord* a, const PropertyRecord* b, bool aIsCommon, bool bIsCommon) {
    // Names that differ only in case end up side by side, and the exact comparison then separates
    // them. Rows with identical names therefore always lie next to each other, as the removal of
    // duplicates requires.
    if (int order = compareNames(a->name, b->name)) return order < 0;
    if (int order = std::strcmp(a->name, b->name)) return order < 0;
    // False sorts before true: an overriding class row is (false, false), another class row
    // (false, true), and a common row starts with true.
    return std::tuple(aIsCommon, a->status != overridesCommon) < std::tuple(bIsCommon, b->status != overridesCommon);
}

void checkDataType(const PropertyRecord& row) {
    // A type without an equal function counts as unsupported, which is found here at registration
    // and not at the first set.
    if (!propTypeEntry(row.dataType).equal)
        dqErrorMsgIdAndTxt("ZEVRA:qv:propswch:UnsupportedDataType",
                           "Property '%s' has values of type %d, which are not supported.", row.name,
                           static_cast<int>(row.dataType));
}

}  // namespace

// Returns indexes so arranged that a record follows those named in its changedBy. For A changed by
// C, then B, then C, placing A first places C, which gives 2, 0, 1. Null records keep a place too.
std::vector<size_t> orderOfSetting(std::span<const PropertyRecord* const> records) {
    std::vector<size_t> order;
    std::vector<bool> isPlaced(records.size());
    const auto place = [&](const auto& placeFirst, size_t i) {
        if (isPlaced[i]) return;
        // Marked before the recursion, so two records that name each other do not recurse for
        // ever.
        isPlaced[i] = true;
        for (const char* name : records[i] ? records[i]->changedBy : decltype(PropertyRecord::changedBy)()) {
            if (!name) break;
            for (size_t k = 0; k < records.size(); ++k)
                if (records[k] && std::strcmp(records[k]->name, name) == 0) placeFirst(placeFirst, k);
        }
        order.push_back(i);
    };
    for (size_t i = 0; i < records.size(); ++i) place(place, i);
    return order;
}

// The map points into rows, which must outlive it. The common rows are copied for each map,
// because mapIndex and initialiser are changed per class. The caller receives ownership of the
// map.
ClassPropertyMap* buildClassPropertyMap(std::span<PropertyRecord> rows) {
    auto map = std::make_unique<ClassPropertyMap>();
    std::span<PropertyRecord> common = goGetCommonPropertyList();
    map->common.assign(common.begin(), common.end());

    std::vector<PropertyRecord*>& records = map->records;
    for (PropertyRecord& row : rows) {
        checkDataType(row);
        records.push_back(&row);
    }
    for (PropertyRecord& row : map->common) records.push_back(&row);
    // Rows dropped as duplicates below keep -1, which tells them from rows in the map.
    for (PropertyRecord* record : records) record->mapIndex = -1;
    auto isCommon = [&](const PropertyRecord* record) {
        // Tells the origin by address, which holds because map->common is not resized after the
        // pointers were taken.
        return record >= map->common.data() && record < map->common.data() + map->common.size();
    };
    std::stable_sort(records.begin(), records.end(), [&](const PropertyRecord* a, const PropertyRecord* b) {
        return comparePropertyRecordNames(a, b, isCommon(a), isCommon(b));
    });
    auto haveSameName = [](const PropertyRecord* a, const PropertyRecord* b) {
        return std::strcmp(a->name, b->name) == 0;
    };
    // unique keeps the first of each run of equal names, and the sort has put the row to keep
    // there.
    records.erase(std::unique(records.begin(), records.end(), haveSameName), records.end());

    for (size_t i = 0; i < records.size(); ++i) records[i]->mapIndex = static_cast<int>(i);
    // Runs once the indexes are final. Clearing the field first means a row's initialiser runs
    // only once, and dropped rows are not initialised.
    for (PropertyRecord* record : records)
        if (auto* initialise = std::exchange(record->initialiser, nullptr)) initialise(record);
    // Worked out after the initialisers, which can still change the rows.
    for (size_t place : orderOfSetting(records)) map->asApplied.push_back(records[place]);
    map->names = NameTable(records);
    return map.release();
}

}  // namespace qv
