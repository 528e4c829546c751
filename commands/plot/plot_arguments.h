// The data of a plot command: groups of X, Y and, in three dimensions, Z, each with an optional line spec.
#pragma once

#include <span>
#include <vector>

#include "include/value_types.h"

namespace qv::commands {

// A matrix in somebody else's array. Views are turned until they fit each other; the arrays themselves stay as they
// are, since user code that runs during the command sees them.
struct DataView {
    const double* values = nullptr;
    int rows = 0, columns = 0;
};

struct PlotGroup {
    std::vector<DataView> data;       // X, Y and perhaps Z, with equally many rows
    dqArray_tag* lineSpec = nullptr;  // text; null without one
    int objectCount = 0;

    // What one object takes along an axis: a column of its own, or the only one, which all share.
    NReals dataOf(int object, size_t axis) const;
};

struct PlotArguments {
    std::span<dqArray_tag*> data, settings;
};
enum class TrailingWord { isSetting, mayBeLineSpec };
PlotArguments splitPlotArguments(int count, dqArray_tag** arguments, TrailingWord);

enum class MissingX { isAnError, isCounted };  // whether Y may stand alone
std::vector<PlotGroup> readPlotGroups(std::span<dqArray_tag*> data, size_t dimensions, MissingX);

}  // namespace qv::commands
