/*
 * Checks the colours of a plot group against its polygons and hands them on to patches. The
 * constructor settles once how rows and columns are read, and the two give methods rely on that.
 * The array is borrowed from the group and must outlive the matrix.
 */
#include "commands/plot/plot_patch_colors.h"

#include <algorithm>
#include <utility>

#include "plot_objects/patch/gs_obj_patch.h"

namespace qv::commands {

ColorMatrix::ColorMatrix(const PlotGroup& group)
    : values_(group.colors),
      rows_(dqDims(values_)[0]),
      columns_(dqDims(values_)[1]),
      planes_(dqDimCount(values_) > 2 ? dqDims(values_)[2] : 1) {
    if (dqDimCount(values_) > 3 || (dqDimCount(values_) == 3 && planes_ != 3))
        dqErrorMsgIdAndTxt("ZEVRA:patch:InvalidColorParameter", "C must be [MxN] or [MxNx3]");
    // Empty colours count as 0 by 0. A single colour need not match the data and serves every
    // polygon.
    if (dqHoldsNothing(values_))
        rows_ = columns_ = 0;
    else if (rows_ > 1 || columns_ > 1)
        checkSize(group.data[0].rows, group.objectCount);
}

void ColorMatrix::checkSize(int vertices, int polygons) {
    if (rows_ == 1 && polygons == 1) {
        if (columns_ != vertices)
            dqErrorMsgIdAndTxt("ZEVRA:plot:VectorLengthMismatch", "Vectors must be the same length");
        // A row for one polygon is read as its vertices: 1 by 4 becomes 4 rows and 1 column. The
        // elements lie in the same order either way, so only the counts change.
        std::swap(rows_, columns_);
    } else if (rows_ == 1) {
        if (polygons > 1 && columns_ != polygons)
            dqErrorMsgIdAndTxt("ZEVRA:patch:ColorColumnsError",
                               "Length of C vector must match number of columns of X Y [Z] data");
    } else if (columns_ == 1) {
        if (rows_ != vertices)
            dqErrorMsgIdAndTxt("ZEVRA:patch:ColorLengthError", "Length of C must match number of vertices per patch");
    } else if (rows_ != vertices || columns_ != polygons) {
        dqErrorMsgIdAndTxt("ZEVRA:patch:ColorMatrixSizeError", "Size of C must match sizes of X Y [Z]");
    }
}

void ColorMatrix::setFaceColor(const ObjectRef& patch) const {
    const ColorSpec color = {rows_ > 1 ? plot::COLOR_INTERP : plot::COLOR_FLAT, nullptr};
    set_patch_FaceColor(patch.get(), &color);
}

void ColorMatrix::giveColumnTo(const ObjectRef& patch, int polygon) const {
    setFaceColor(patch);
    // A lone column is shared by all polygons. In a 4 by 3 matrix, polygon 2 starts at element 2 *
    // 4 = 8.
    const double* column = dqReals(values_) + static_cast<size_t>(columns_ > 1 ? polygon : 0) * rows_;
    if (planes_ == 1) {
        const NReals values = {rows_, const_cast<double*>(column)};
        return set_patch_CData_vector(patch.get(), &values);
    }
    const int size[] = {1, rows_, planes_};
    const ArrayPtr colors(dqMakeNumeric(3, size, dqDOUBLE, 0));
    // Planes lie rows_ * columns_ apart in the source but rows_ apart in the copy: for 4 by 3 by
    // 3, plane 1 of polygon 2 is read from 8 + 12 = 20 and written at 4.
    for (size_t plane = 0; plane < 3; ++plane)
        std::copy_n(column + plane * rows_ * columns_, rows_, dqEditReals(colors.get()) + plane * rows_);
    set_patch_CData(patch.get(), colors.get());
}

void ColorMatrix::giveAllTo(const ObjectRef& patch) const {
    setFaceColor(patch);
    set_patch_CData(patch.get(), values_);
}

}  // namespace qv::commands
