// The data of a plot command: groups of X, Y and, in three dimensions, Z, each with an optional line spec.
// A group of polygons ends with its colours instead.
#pragma once

#include <span>
#include <vector>

#include "include/value_types.h"

namespace qv::commands {

// A matrix in a borrowed array. Only the views are reshaped to fit each other: user code that runs during the command
// can see the arrays themselves.
struct DataView {
    const double* values = nullptr;
    int rows = 0, columns = 0;

    dqArray_tag* copy() const;
};

struct PlotGroup {
    std::vector<DataView> data;       // X, Y and perhaps Z, with equally many rows
    dqArray_tag* lineSpec = nullptr;  // text, or for polygons an RGB triple; null without one
    dqArray_tag* colors = nullptr;    // full doubles, for polygons without a line spec
    int objectCount = 0;
    bool hasCountedX = false;  // only Y was given, and X is 1, 2, 3 and so on

    // The data of one object along an axis: its own column, or the single column that all objects share.
    int columnOf(int object, size_t axis) const { return data[axis].columns > 1 ? object : 0; }
    NReals dataOf(int object, size_t axis) const;
    dqArray_tag* copyOfColumn(int object, size_t axis) const;
};

struct PlotArguments {
    std::span<dqArray_tag*> data, settings;
};
enum class TrailingWord { isSetting, mayBeLineSpec };
PlotArguments splitPlotArguments(int count, dqArray_tag** arguments, TrailingWord);

enum class MissingX { isAnError, isCounted };  // whether Y may be given without X
enum class Makes { lines, series, patches, onePatch };
inline bool arePatches(Makes makes) { return makes == Makes::patches || makes == Makes::onePatch; }
struct GroupForm {
    size_t dimensions;
    MissingX missingX;
    Makes makes;
};
std::vector<PlotGroup> readPlotGroups(std::span<dqArray_tag*> data, const GroupForm&);

}  // namespace qv::commands
