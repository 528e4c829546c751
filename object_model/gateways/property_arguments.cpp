// The settings in the arguments of set and of the creation commands. Each item is a name and its value, a struct whose
// fields are settings, or a cell of names and a cell with their values: one row for all objects, or one for each.
#include <cstring>
#include <vector>

#include "object_model/gateways/gateways.h"
#include "object_model/properties/value_advice.h"

namespace {

bool isText(const dqArray_tag* a) { return dqIs(a, dqCHAR); }

int settingsInCells(const dqArray_tag* names, const dqArray_tag* values) {
    if (dqCount(names) == dqCount(values)) return dqCount(names);
    if (dqCount(names) != dqGetN(values))
        dqErrorMsgIdAndTxt("ZEVRA:set:PVPairSizeMismatch", "Size mismatch in Param Cell / Value Cell pair");
    return dqGetN(values);
}

struct Setting {
    std::string name;
    const dqArray_tag* value;           // null reads as []
    const dqArray_tag* rows = nullptr;  // a cell with a row for each object, instead of the value
    int column = 0;

    dqArray_tag* valueFor(int object) const {
        const dqArray_tag* own = rows ? dqCellAt(rows, column * dqRows(rows) + object) : value;
        return own ? const_cast<dqArray_tag*>(own) : dqCreateDoubleMatrix(0, 0, 0);
    }
};

void addFields(std::vector<Setting>& settings, const dqArray_tag* values) {
    for (int i = 0; i < dqCount(values); ++i)
        for (int k = 0; k < dqFieldCount(values); ++k) {
            const char* name = dqFieldNameAt(values, k);
            settings.push_back({name, dqFieldAt(values, i, name)});
        }
}

void addCells(std::vector<Setting>& settings, const dqArray_tag* names, const dqArray_tag* values, int objectCount) {
    if (!dqIs(values, dqCELL)) dqErrorMsgIdAndTxt("ZEVRA:set:BadPVPair4", "Invalid parameter/value pair arguments");
    if (dqHoldsNothing(names) && dqHoldsNothing(values)) return;
    const int rows = dqRows(values);
    if (rows != objectCount && rows != 1)
        dqErrorMsgIdAndTxt("ZEVRA:set:ValueDimensionMustMatchVectoLength",
                           "Value cell array handle dimension must match handle vector length");
    if (dqGetN(values) != dqCount(names))
        dqErrorMsgIdAndTxt("ZEVRA:set:ExpectedMatchingPairs",
                           "Value cell array must have one value for each property specified");
    for (int k = 0; k < dqCount(names); ++k) {
        if (!isText(dqCellAt(names, k)))
            dqErrorMsgIdAndTxt("ZEVRA:set:EmptyCellsNotAllowed",
                               "Empty cells not allowed in cell array of parameter names");
        settings.push_back({qv::textOf(dqCellAt(names, k)), dqCellAt(values, k), rows > 1 ? values : nullptr, k});
    }
}

std::vector<Setting> readSettings(int objectCount, int argCount, dqArray_tag** args) {
    std::vector<Setting> settings;
    settings.reserve(argCount / 2);
    for (int i = 0; i < argCount; ++i) {
        if (dqIs(args[i], dqSTRUCT)) {
            addFields(settings, args[i]);
            continue;
        }
        if (!isText(args[i]) && !dqIs(args[i], dqCELL))
            dqErrorMsgIdAndTxt("ZEVRA:set:BadPVPair2", "Invalid parameter/value pair arguments");
        if (i + 1 == argCount) dqErrorMsgIdAndTxt("ZEVRA:set:BadPVPair3", "Bad param/value pairs");
        if (isText(args[i]))
            settings.push_back({qv::textOf(args[i]), args[i + 1]});
        else
            addCells(settings, args[i], args[i + 1], objectCount);
        ++i;
    }
    return settings;
}

PropertyRef* resolve(GObject_tag* object, const std::string& name) {
    qv::FoundProperty found(object, name.c_str());
    if (found.isProperty()) return found.release();
    propFindFailedError("Invalid", utGetClassName(object->classId), name.c_str());
    return nullptr;
}

[[noreturn]] void refuseSettings(const GObject_tag* object, int argCount, dqArray_tag* const* args) {
    try {
        dqErrorMsgIdAndTxt("ZEVRA:set:BadPVPair1", "Invalid parameter/value pair arguments");
    } catch (...) {
        if (object) qv::adviseOnMissingValue(object->classId, argCount, args);
        throw;
    }
}

}  // namespace

// Scans backwards, because a creation command may have other arguments in front of the settings.
int countPropertySettings(int n, dqArray_tag** args, int* tailLength, dqArray_tag*** tail) {
    int count = 0, i = n - 1;
    while (i >= 0) {
        if (i > 0 && dqIs(args[i - 1], dqCELL) && dqIs(args[i], dqCELL)) {
            count += settingsInCells(args[i - 1], args[i]);
            i -= 2;
        } else if (dqIs(args[i], dqSTRUCT)) {
            // After an odd number of texts the struct is the value of the last one.
            int texts = 0;
            while (texts < i && isText(args[i - 1 - texts])) ++texts;
            count += texts % 2 ? (texts + 1) / 2 : texts / 2 + dqCount(args[i]) * dqFieldCount(args[i]);
            i -= texts + 1;
        } else if (i > 0 && isText(args[i - 1])) {
            ++count;
            i -= 2;
        } else {
            break;
        }
    }
    if (tailLength) *tailLength = n - i - 1;
    if (tail) *tail = args + i + 1;
    return count;
}

int parsePropertyValueArgs(GObject_tag** objects, int objectCount, dqArray_tag** args, int argCount,
                           PropertyRef*** refs, dqArray_tag*** values) {
    int tailLength = 0;
    countPropertySettings(argCount, args, &tailLength, nullptr);
    if (tailLength != argCount) refuseSettings(objectCount > 0 ? objects[0] : nullptr, argCount, args);

    const std::vector<Setting> settings = readSettings(objectCount, argCount, args);
    const size_t count = settings.size(), entries = count * static_cast<size_t>(objectCount);
    *refs = static_cast<PropertyRef**>(dqCalloc(entries, sizeof(PropertyRef*)));
    *values = static_cast<dqArray_tag**>(dqCalloc(entries, sizeof(dqArray_tag*)));
    for (size_t i = 0; i < count; ++i)
        for (int j = 0; j < objectCount; ++j) {
            const size_t entry = i + static_cast<size_t>(j) * count;
            (*refs)[entry] = resolve(objects[j], settings[i].name);
            if ((*refs)[entry]) (*values)[entry] = settings[i].valueFor(j);
        }
    return static_cast<int>(count);
}

namespace qv {

PropertySettings::~PropertySettings() {
    for (int i = 0; i < entries_; ++i)
        if (refs_[i]) propRefFree(refs_[i]);
    dqFree(refs_);
    dqFree(values_);
}

bool PropertySettings::names(const PropertyRef* ref, const char* property) {
    return ref && ref->kind == NameKind::property && ref->record && std::strcmp(ref->record->name, property) == 0;
}

}  // namespace qv
