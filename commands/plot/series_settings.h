// The property settings of a plot command that makes series. Most go to the constructor of every series. The special
// ones are kept back, because the command reads them itself or gives each series a different value.
#pragma once

#include <array>
#include <span>
#include <vector>

#include "object_model/object_ref.h"

namespace qv::commands {

// The arrays are borrowed from the caller or are temporary arrays of the command.
struct SeriesPairList {
    enum Special { parent, displayName, xDataSource, yDataSource, zDataSource, xDataMode, xDataJitter, specialCount };

    // Raises an error for anything but name/value pairs and structs.
    SeriesPairList(QBClass* seriesClass, dqArray_tag* leadingParent, std::span<dqArray_tag*> settings);

    QBClass* seriesClass;
    std::vector<dqArray_tag*> pairs;  // name, value, name, value and so on
    std::array<QBPropInfo*, specialCount> specialInfos = {};
    std::array<dqArray_tag*, specialCount> specialValues = {};  // null: not given
};

// The position of a series in its command.
struct SeriesPlace {
    int index;                   // among all series of the command
    std::array<int, 3> columns;  // of X, Y and Z, from 0
    bool isOneOfMany;            // in its group
};
void applySpecialSettings(const ObjectRef& series, const SeriesPairList&, const SeriesPlace&);

}  // namespace qv::commands
