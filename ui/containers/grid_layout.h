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
// A NaN follows from the number of children. Empty when a count is below 1 or infinite.
std::optional<GridShape> gridShape(double rows, double columns, int children, bool eliminateEmptySpace);

// Weights that begin with NaN stand for equal cells, and fit every count.
bool weightsFit(std::span<const double> weights, int count);

// The cells from the top left one on, relative to that corner of the area; children without a cell get empty
// rectangles. Weights that do not fit, or give no proportions, count as equal.
std::vector<zkrect> gridLayout(int width, int height, GridShape, double margin, std::span<const double> columnWeights,
                               std::span<const double> rowWeights, int children);

}  // namespace qv
