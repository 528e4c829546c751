/*
 * Reads and writes movie frames packed into columns of doubles. newMatrixFrame writes a column and
 * MatrixFrame reads one, and both place singles and bytes through shiftOf, which keeps the two
 * sides in step. Counts and colours are handled as bits, while width and height are ordinary
 * numbers. A matrix must pass checkMovieMatrix before a MatrixFrame is made from it, and isCorrupt
 * must be asked before the colours are used.
 */
#include "commands/movie/movie_matrix.h"

#include <bit>
#include <climits>
#include <cstring>
#include <string>

#include "platform/core/core.h"

namespace qv::movie {
namespace {

// The colours have 384 words, from 4 up to 388: 256 colours of 3 singles each, with two singles in
// a word.
constexpr int widthWord = 0, heightWord = 1, zeroWord = 2, countsWord = 3, firstColorWord = 4, headerWords = 388;

// Words are moved as bits, never as doubles: many of them are NaN patterns.
uint64_t bitsAt(const double* words, size_t index) {
    uint64_t bits;
    std::memcpy(&bits, words + index, sizeof bits);
    return bits;
}

template <class Piece>
constexpr int shiftOf(size_t index) {
    // How far a piece lies above the lowest bit of its word. For bytes, index 0 gives 56, 7 gives
    // 0, and 8 gives 56 again in the next word; for 32-bit pieces, 0 gives 32 and 1 gives 0.
    return 64 - 8 * sizeof(Piece) * (index % (8 / sizeof(Piece)) + 1);
}
template <class Piece>
Piece pieceAt(const double* words, size_t index) {
    // Byte 10 is in word 10 / 8 = 1 and is shifted down by 40; the cast then drops the bits above
    // it.
    return static_cast<Piece>(bitsAt(words, index * sizeof(Piece) / 8) >> shiftOf<Piece>(index));
}
template <class Piece>
void putPiece(double* words, size_t index, Piece piece) {  // into a place that is still zero
    const size_t word = index * sizeof(Piece) / 8;
    // The piece is widened before the shift, since a byte would otherwise be promoted to int,
    // which is too narrow for a shift of up to 56.
    const uint64_t bits = bitsAt(words, word) | uint64_t{piece} << shiftOf<Piece>(index);
    std::memcpy(words + word, &bits, sizeof bits);
}

// Rounds the pixels up to whole words: 3 by 3 pixels take (9 + 7) / 8 = 2 words, 390 in all. The
// product is formed in 64 bits because two large int values would overflow.
int64_t wordsFor(FrameSize size) { return headerWords + (int64_t{size.width} * size.height + 7) / 8; }

}  // namespace

FrameSize checkMovieMatrix(const dqArray_tag* matrix, const char* errorPrefix) {
    const auto require = [&](bool holds, const char* identifier) {
        if (!holds)
            dqErrorMsgIdAndTxt((std::string(errorPrefix) + identifier).c_str(),
                               "Argument must be a valid movie matrix from GETFRAME");
    };
    const double* words = dqHoldsNothing(matrix) ? nullptr : dqReals(matrix);
    require(words && dqRows(matrix) >= headerWords, "BadMatrix1");
    require(bitsAt(words, zeroWord) == 0, "BadMatrix2");
    // Has to come before the casts to int below. A NaN fails too, as its comparisons are false.
    for (int word : {widthWord, heightWord}) require(words[word] >= 0 && words[word] <= INT_MAX, "BadMatrix3");
    const FrameSize size = {static_cast<int>(words[widthWord]), static_cast<int>(words[heightWord])};
    // The height of the matrix must match exactly. It is shared by all columns, though only the
    // size words of the first column are read.
    require(wordsFor(size) == dqRows(matrix), "BadMatrix3");
    return size;
}

MatrixFrame::MatrixFrame(const dqArray_tag* matrix, int column)
    : words_(dqReals(matrix) + size_t(column) * dqRows(matrix)) {}

uint32_t MatrixFrame::spreadCount() const { return pieceAt<uint32_t>(words_ + countsWord, 0); }
uint32_t MatrixFrame::embeddedCount() const { return pieceAt<uint32_t>(words_ + countsWord, 1); }
// Added in 64 bits, as two large 32-bit counts could wrap round to a small sum and pass.
bool MatrixFrame::isCorrupt() const { return uint64_t{spreadCount()} + embeddedCount() > mostColors; }
uint8_t MatrixFrame::pixel(size_t index) const { return pieceAt<uint8_t>(words_ + headerWords, index); }

std::vector<double> MatrixFrame::colormapAfter(std::span<const double> viewerMap) const {
    const size_t rows = viewerMap.size() / 3;
    std::vector<double> map;
    // The result is stored by columns, so each channel gets the viewer's values and then the
    // embedded ones. Two viewer rows and one embedded colour give R R r, G G g, B B b.
    for (size_t channel = 0; channel < 3; ++channel) {
        const auto given = viewerMap.subspan(channel * rows, rows);
        map.insert(map.end(), given.begin(), given.end());
        for (size_t color = 0; color < embeddedCount(); ++color)
            map.push_back(std::bit_cast<float>(pieceAt<uint32_t>(words_ + firstColorWord, 3 * color + channel)));
    }
    return map;
}

std::array<uint32_t, mostColors> MatrixFrame::indexTable(size_t viewerRows) const {
    std::array<uint32_t, mostColors> table = {};
    const uint32_t spread = spreadCount();
    // Spreads the indices evenly over the viewer's rows: with 64 indices and 256 rows, 63 maps to
    // 252, and with 32 rows to 31. When spread is 0 the loop does not run, so nothing is divided
    // by zero.
    for (uint32_t i = 0; i < spread; ++i) table[i] = i * viewerRows / spread;
    for (uint32_t i = 0; i < embeddedCount(); ++i) table[spread + i] = viewerRows + i;
    return table;
}

// Relies on the new matrix being filled with zeros, because word 2 is left alone and putPiece only
// adds bits. The caller must supply width times height pixels and at most 256 colours, or the
// pieces would run into the next part of the column or past its end.
dqArray_tag* newMatrixFrame(FrameSize size, std::span<const uint8_t> pixels, uint32_t spreadCount,
                            std::span<const float> embeddedColors) {
    dqArray_tag* column = dqCreateDoubleMatrix(static_cast<int>(wordsFor(size)), 1, 0);
    double* words = dqEditReals(column);
    words[widthWord] = size.width;
    words[heightWord] = size.height;
    putPiece<uint32_t>(words + countsWord, 0, spreadCount);
    putPiece<uint32_t>(words + countsWord, 1, embeddedColors.size() / 3);
    for (size_t i = 0; i < embeddedColors.size(); ++i)
        putPiece(words + firstColorWord, i, std::bit_cast<uint32_t>(embeddedColors[i]));
    for (size_t i = 0; i < pixels.size(); ++i) putPiece(words + headerWords, i, pixels[i]);
    return column;
}

}  // namespace qv::movie
