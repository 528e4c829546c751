// The older movie format: a double matrix with one column for each frame. The words of a column are
//
//   0, 1      width and height
//   2         zero
//   3         as bits: the number of indices into the viewer's colormap (high half), and of embedded colours (low half)
//   4 to 387  the embedded colours, as pairs of singles
//   388 on    a byte for each pixel, row by row
//
// Within a word, the first single or byte takes the highest bits.
#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <vector>

#include "commands/movie/movie_frame.h"

namespace qv::movie {

struct FrameSize {
    int width, height;
};

// Returns the size of the first frame. Raises the error `errorPrefix` + "BadMatrix1", 2 or 3 for an invalid matrix.
FrameSize checkMovieMatrix(const dqArray_tag* matrix, const char* errorPrefix);

// One column of a checked matrix; borrowed.
class MatrixFrame {
public:
    MatrixFrame(const dqArray_tag* matrix, int column);
    bool isCorrupt() const;  // if so, the other functions must not be called
    // A colormap, column by column: the viewer's, followed by the embedded colours.
    std::vector<double> colormapAfter(std::span<const double> viewerMap) const;
    // For each byte, its row in that colormap, from 0. Bytes that the frame does not define get row 0.
    std::array<uint32_t, mostColors> indexTable(size_t viewerRows) const;
    uint8_t pixel(size_t index) const;

private:
    uint32_t spreadCount() const;
    uint32_t embeddedCount() const;
    const double* words_;
};

// pixels: row by row. embeddedColors: red, green and blue of each in turn.
dqArray_tag* newMatrixFrame(FrameSize, std::span<const uint8_t> pixels, uint32_t spreadCount,
                            std::span<const float> embeddedColors);

}  // namespace qv::movie
