// Contour lines of a grid of heights.
#pragma once

#include <cstddef>
#include <vector>

#include "platform/core/arrays/arrays.h"

namespace gui_objects {

// Two rows. Each line is one column (level; number of points) followed by its points (x; y).
class ContourResult {
public:
    ContourResult();
    ~ContourResult();
    dqArray_tag* release();  // the caller owns the matrix; 0-by-0 double when nothing was traced

private:
    friend class ContourEngine;
    std::vector<double> values_;
};

class ContourEngine {
public:
    ContourEngine(int rows, int columns);
    ~ContourEngine();

    void allocWorkSpace(int size);  // a hint for the first allocation
    // Borrowed. The rows of z are reversed: its row i belongs to y[rows - 1 - i], its column j to x[j].
    void setDataPtrs(const double* x, const double* y, const double* z);
    void plotContours(const double* levels, int count, ContourResult&);

private:
    int rows_, columns_;
    size_t expectedValues_ = 0;
    const double *x_ = nullptr, *y_ = nullptr, *z_ = nullptr;
};

}  // namespace gui_objects
