/*
 * Checks contour lines by turning the engine's result matrix into text that can be compared at
 * once. The helper lays out the grid, hands the engine its workspace and data, plots the levels
 * and then reads and releases the matrix. Coordinates are column and row numbers, so crossings can
 * be worked out by hand.
 */
#include "platform/geometry/contour.h"

#include <gtest/gtest.h>

#include <cmath>
#include <sstream>

using namespace gui_objects;

namespace {

// z is given as it looks in the picture: its first row belongs to the highest y.
std::string contours(int rows, int columns, std::vector<double> seen, std::vector<double> levels) {
    std::vector<double> x(columns), y(rows), z(rows * columns);
    for (int c = 0; c < columns; ++c) x[c] = c;
    for (int r = 0; r < rows; ++r) y[r] = r;
    // The picture is given row by row, but z is stored column by column. The engine pairs the
    // first row of z with the last y.
    for (int r = 0; r < rows; ++r)
        for (int c = 0; c < columns; ++c) z[r + rows * c] = seen[r * columns + c];
    ContourEngine engine(rows, columns);
    engine.allocWorkSpace(1 << 30);
    engine.setDataPtrs(x.data(), y.data(), z.data());
    ContourResult result;
    engine.plotContours(levels.data(), static_cast<int>(levels.size()), result);
    dqArray_tag* matrix = result.release();
    std::ostringstream text;
    const double* values = dqReals(matrix);
    // Each line starts with a column holding its level and point count, followed by that many
    // columns of x and y. A matrix without rows has no values to read.
    for (int i = 0; i < dqGetN(matrix) && dqRows(matrix);) {
        int count = static_cast<int>(values[2 * i + 1]);
        text << values[2 * i++] << ":";
        for (; count > 0; --count, ++i) text << " " << values[2 * i] << "," << values[2 * i + 1];
        text << "; ";
    }
    dqReleaseArray(matrix);
    return text.str();
}

}  // namespace

TEST(Contours, FollowTheLevels) {
    EXPECT_EQ(contours(2, 3,
                       {0, 1, 2,  //
                        0, 1, 2},
                       {0.5, 1.5, 9}),
              "0.5: 0.5,0 0.5,1; 1.5: 1.5,0 1.5,1; ");
    // Between 0 and the peak of 4, level 1 is crossed a quarter of the way, hence 0.25 and 1.75.
    // In the case above, level 9 lies over all data and adds nothing.
    EXPECT_EQ(contours(3, 3,
                       {0, 0, 0,  //
                        0, 4, 0,  //
                        0, 0, 0},
                       {1}),
              "1: 0.25,1 1,1.75 1.75,1 1,0.25 0.25,1; ")
        << "a loop ends with its first point";
}

TEST(Contours, HighRowsAreUp) {
    EXPECT_EQ(contours(2, 2,
                       {4, 4,  //
                        0, 0},
                       {1}),
              "1: 0,0.25 1,0.25; ");
}

TEST(Contours, MiddleDecidesASaddle) {
    // The mean of the corners is 2. Level 1 lies below it, so the high corners stay connected and
    // the lines cut off the low ones. Level 3 lies above it and cuts off the high ones.
    EXPECT_EQ(contours(2, 2,
                       {4, 0,  //
                        0, 4},
                       {1}),
              "1: 0,0.25 0.25,0; 1: 1,0.75 0.75,1; ");
    EXPECT_EQ(contours(2, 2,
                       {4, 0,  //
                        0, 4},
                       {3}),
              "3: 0,0.75 0.25,1; 3: 1,0.25 0.75,0; ");
}

TEST(Contours, LeaveOutHolesAndFlatData) {
    // The NaN removes the whole right cell, and with it the line at 1.5, although the lower edge
    // alone would cross that level.
    EXPECT_EQ(contours(2, 3,
                       {0, 1, NAN,  //
                        0, 1, 2},
                       {0.5, 1.5}),
              "0.5: 0.5,0 0.5,1; ");
    EXPECT_EQ(contours(2, 2, {3, 3, 3, 3}, {3}), "");
    EXPECT_EQ(contours(3, 3, {5, 5, 5, 5, 3, 5, 5, 5, 5}, {3}), "") << "a pit that just touches the level";
    // A single row has no cells to draw through.
    EXPECT_EQ(contours(1, 3, {0, 1, 2}, {1}), "");
}
