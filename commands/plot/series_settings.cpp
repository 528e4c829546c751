/*
 * Sorts the settings of a series command into pairs for the constructor and special values that
 * are set afterwards. SeriesPairList first looks up the special properties in the class, because
 * each setting is then matched against them. applySpecialSettings later works out the share of one
 * series in each value kept back. If a special property is given twice, the last value counts.
 */
#include "commands/plot/series_settings.h"

#include <algorithm>

#include "object_model/gateways/gateways.h"
#include "object_model/values/owned_values.h"
#include "platform/objects/dictionary/handle_values.h"

namespace qv::commands {

namespace {

using Special = SeriesPairList::Special;
constexpr const char* specialNames[Special::specialCount] = {"Parent",      "DisplayName", "XDataSource", "YDataSource",
                                                             "ZDataSource", "XDataMode",   "XDataJitter"};

// Returns nothing for an ambiguous name, and null for an unknown one.
std::optional<QBPropInfo*> propertyOf(QBClass* seriesClass, const char* name) {
    try {
        return seriesClass->getProperty(name);
    } catch (Exception* e) {
        delete e;
        return std::nullopt;
    }
}

// Returns whether the setting is kept back from the constructor.
bool seriesMatchSpecialProperty(const char* name, dqArray_tag* value, SeriesPairList& list) {
    // Properties are compared, not texts, so any spelling that the class resolves will match. An
    // ambiguous or unknown name is not special and goes on to the constructor.
    QBPropInfo* property = propertyOf(list.seriesClass, name).value_or(nullptr);
    const auto slot = std::ranges::find(list.specialInfos, property) - list.specialInfos.begin();
    // A null property has to be excluded, since it would match the slot of a special property that
    // the class lacks.
    if (!property || slot == Special::specialCount) return false;
    list.specialValues[slot] = value;
    // Parent is noted for the command and is passed to the constructor as well.
    return slot != Special::parent;
}

void addFields(dqArray_tag* settings, SeriesPairList& list) {
    for (int i = 0; i < dqFieldCount(settings); ++i) {
        const char* name = dqFieldNameAt(settings, i);
        // Only the first element of the struct is read. A field without a value becomes an empty
        // matrix.
        const dqArray_tag* stored = dqFieldAt(settings, 0, name);
        dqArray_tag* value = stored ? dqCreateSharedCopy(stored) : dqCreateDoubleMatrix(0, 0, 0);
        if (!seriesMatchSpecialProperty(name, value, list))
            list.pairs.insert(list.pairs.end(), {dqMakeText(name), value});
    }
}

// Returns a new array with the text that names one column of the data: "x(:,2)" for "x".
dqArray_tag* nameOfColumn(dqArray_tag* name, int column) {
    const ArrayPtr number(dqMakeDouble(column + 1)), kind(dqMakeText("expression"));
    dqArray_tag *arguments[] = {name, number.get(), kind.get()}, *result = nullptr;
    inCallFcn(1, &result, 3, arguments, "getcolumn");
    return result;
}

// Returns a new array, or null if this series gets no value.
dqArray_tag* valueFor(int slot, dqArray_tag* given, const SeriesPlace& place) {
    // Cells are dealt out over the whole command, not per group: with two names, a third series
    // gets none.
    if (slot == Special::displayName && dqIs(given, dqCELL))
        return place.index < dqCount(given) ? dqCreateSharedCopy(dqCellAt(given, place.index)) : nullptr;
    if (!place.isOneOfMany || slot > Special::zDataSource) return dqCreateSharedCopy(given);
    // The order of the enum has to follow that of columns: yDataSource - xDataSource is 1, the
    // place of Y.
    return nameOfColumn(given, slot == Special::displayName ? place.index : place.columns[slot - Special::xDataSource]);
}

}  // namespace

SeriesPairList::SeriesPairList(QBClass* seriesClass, dqArray_tag* leadingParent, std::span<dqArray_tag*> settings)
    : seriesClass(seriesClass) {
    // This is set first, so that a Parent among the settings replaces it.
    specialValues[parent] = leadingParent;
    for (int slot = 0; slot < specialCount; ++slot) {
        const auto property = propertyOf(seriesClass, specialNames[slot]);
        if (!property) propFindFailedError("Ambiguous", seriesClass->getName(), specialNames[slot]);
        specialInfos[slot] = property.value_or(nullptr);
    }
    for (size_t i = 0; i < settings.size(); ++i) {
        dqArray_tag* setting = settings[i];
        // A name uses up two arguments and a struct one. A name at the end without a value falls
        // through to the error.
        if (dqIs(setting, dqCHAR) && i + 1 < settings.size()) {
            dqArray_tag* value = settings[++i];
            if (!seriesMatchSpecialProperty(qv::textOf(setting).c_str(), value, *this))
                pairs.insert(pairs.end(), {setting, value});
        } else if (dqIs(setting, dqSTRUCT) && !dqHoldsNothing(setting)) {
            addFields(setting, *this);
        } else {
            dqErrorMsgIdAndTxt("ZEVRA:plot:IllegalPropValuePair", "Illegal parameter-value pair");
        }
    }
}

void applySpecialSettings(const ObjectRef& series, const SeriesPairList& list, const SeriesPlace& place) {
    for (int slot = Special::displayName; slot < Special::specialCount; ++slot) {
        if (!list.specialValues[slot]) continue;
        const ArrayPtr value(valueFor(slot, list.specialValues[slot], place));
        // Setting an earlier property can delete the series.
        if (!value || !series) continue;
        try {
            setFromArray(series.interface(), list.specialInfos[slot], value.get(),
                         QBDatabaseClient::getInternalClient());
        } catch (Exception* e) {
            delete e;
            dqErrorMsgIdAndTxt("ZEVRA:plot:InvalidPropertyValue", "Invalid property value.");
        }
    }
}

}  // namespace qv::commands
