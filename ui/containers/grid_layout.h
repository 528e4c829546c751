// The grid layout: children in cells that are filled row by row.
#pragma once

#include <optional>
#include <span>
#include <vector>

#include "platform/window/window_types.h"

namespace qv {

struct GridShape {
    int rows, columns;
    bool operator==(const GridShape&) const = default;
};
// A count that is NaN is derived from the number of children. Returns nullopt if a count is below 1 or infinite.
std::optional<GridShape> gridShape(double rows, double columns, int children, bool eliminateEmptySpace);

// Weights that begin with NaN mean equal cells, and fit every count.
bool weightsFit(std::span<const double> weights, int count);

// Returns the cells row by row, relative to the area's top left corner. Children without a cell get empty rectangles.
// Cells are equal if the weights do not fit, if one is negative, or if their sum is 0 or not finite.
std::vector<zkrect> gridLayout(int width, int height, GridShape, double margin, std::span<const double> columnWeights,
                               std::span<const double> rowWeights, int children);

}  // namespace qv
