// The commands im2frame and frame2im: images to movie frames and back, in both formats.
#include <algorithm>

#include "commands/full_doubles.h"
#include "commands/movie/movie_matrix.h"
#include "figure/figure_data.h"
#include "include/internal/figure_services.h"
#include "include/internal/root_services.h"
#include "object_model/gateways/gateways.h"
#include "object_model/startup/library_startup.h"
#include "object_model/values/owned_values.h"

namespace qv::movie {
namespace {

// Gives the cdata of a struct frame: uint8 data goes through as a shared copy with no range check
// here, and doubles become bytes. The caller's validateMovieStruct later compares the bytes with
// the colormap.
dqArray_tag* bytesOf(const dqArray_tag* image) {
    if (dqIs(image, dqUINT8)) return dqCreateSharedCopy(image);
    if (!dqIs(image, dqDOUBLE))
        dqErrorMsgIdAndTxt("ZEVRA:im2frame:ExpectedMatrixTypeDoubleOrUint8",
                           "Can only make movie frames from image matrices of type double or uint8");
    const FullDoubles values(image);
    const bool indexed = isIndexed(image);
    // The upper bound is the largest double below 257, because fractions are cut off later: 256.9
    // is accepted and becomes byte 255, while 257 would not fit in a byte.
    if (indexed && !values.lieWithin(1, std::nextafter(mostColors + 1.0, 0)))
        dqErrorMsgIdAndTxt("ZEVRA:im2frame:CDataValuesMustBeLegalColormapIndices",
                           "double-precision indexed CData values\n"
                           "must be legal colormap indices: 1.0 <= value <= length(colormap)");
    if (!indexed && !values.lieWithin(0, 1))
        dqErrorMsgIdAndTxt("ZEVRA:im2frame:CDataValuesMustBeBetween0And1",
                           "double-precision truecolor CData values\nmust be in the range 0.0 <= value <= 1.0");
    dqArray_tag* bytes = dqMakeNumeric(dqDimCount(image), dqDims(image), dqUINT8, 0);
    // The cast truncates. Indexed values move from 1-based to 0-based, so 1 gives 0 and 64.7 gives
    // 63. Truecolor values are scaled, so 1.0 gives 255 and 0.5 gives 127.
    std::ranges::transform(values, static_cast<uint8_t*>(dqEditElements(bytes)),
                           [=](double value) { return static_cast<uint8_t>(indexed ? value - 1 : value * 255); });
    return bytes;
}

// Fills both fields first and checks the whole struct afterwards. bytesOf only knows the limit of
// 256, so an index beyond a shorter map is caught here: with a map of 10 rows, the value 11
// becomes byte 10 and validateMovieStruct refuses it.
dqArray_tag* structOfImage(const dqArray_tag* image, const dqArray_tag* map) {
    dqArray_tag* frame = newFrameStruct();
    if (map) dqPutInField(frame, 0, "colormap", dqCreateSharedCopy(map));
    dqPutInField(frame, 0, "cdata", bytesOf(image));
    validateMovieStruct(frame);
    return frame;
}

// Of a longer map than a frame can hold, evenly spaced rows are kept.
std::vector<float> embeddedColorsOf(const dqArray_tag* map) {
    const FullDoubles values(map);
    // With up to 256 rows, count equals rows and i * rows / count is just i. With 300 rows, i =
    // 255 picks row 255 * 300 / 256 = 298, so the last row may be left out.
    const size_t rows = values.size() / 3, count = std::min<size_t>(rows, mostColors);
    std::vector<float> colors;
    // The map is stored by columns, but newMatrixFrame wants red, green and blue of each colour in
    // turn, hence the channel as the inner loop.
    for (size_t i = 0; i < count; ++i)
        for (size_t channel = 0; channel < 3; ++channel)
            colors.push_back(static_cast<float>(values[channel * rows + i * rows / count]));
    return colors;
}

// Builds a frame in the matrix format. With a map, its colours are embedded in the frame and no
// viewer indices are counted. Without one, only the number of indices in use is stored, and
// indexTable later spreads them over the colormap of whoever views the frame.
dqArray_tag* matrixOfImage(const dqArray_tag* image, dqArray_tag* givenMap) {
    if (!dqIs(image, dqDOUBLE) || dqDimCount(image) != 2)
        dqErrorMsgIdAndTxt("ZEVRA:im2frame:ImageMatrixMustBeDoublePrecision2D",
                           "image matrix must be double-precision and 2-D");
    const dqArray_tag* map = givenMap ? checkColormapMatrix(givenMap) : nullptr;
    const size_t entries = map ? dqRows(map) : mostColors;
    const FullDoubles values(image);
    // As in bytesOf, fractions below the next whole number are accepted, so each value truncates
    // to an entry from 1 to entries.
    if (!values.lieWithin(1, std::nextafter(entries + 1.0, 0)))
        dqErrorMsgIdAndTxt("ZEVRA:im2frame:ImageMatrixElementOutsideColormapRange",
                           "Image matrix element is outside of colormap range");

    const size_t height = dqRows(image), width = dqGetN(image);
    std::vector<uint8_t> pixels(values.size());
    size_t used = 0;
    for (size_t i = 0; i < values.size(); ++i) {
        const size_t entry = static_cast<size_t>(values[i]) - 1;
        // The image is stored by columns and the frame by rows. In a 2-by-3 image, i = 3 is row 1,
        // column 1, and goes to 1 * 3 + 1 = 4. Entries of a map longer than 256 are scaled down to
        // match the rows embeddedColorsOf keeps: of 300, entry 299 becomes 299 * 256 / 300 = 255.
        // An empty image skips the loop, so height is not zero in the division.
        pixels[i % height * width + i / height] = entries <= mostColors ? entry : entry * mostColors / entries;
        // One more than the highest entry, not the number of different ones: an image that holds
        // only the value 64 gives 64.
        used = std::max(used, entry + 1);
    }
    const FrameSize size = {dqGetN(image), dqRows(image)};
    return map ? newMatrixFrame(size, pixels, 0, embeddedColorsOf(map)) : newMatrixFrame(size, pixels, used, {});
}

void qvIm2frame(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    runGateway({.minInputs = 1, .maxInputs = 2}, nlhs, nrhs, [&] {
        dqArray_tag* map = nrhs > 1 ? prhs[1] : nullptr;
        plhs[0] = svIsFeatureEnabled("NewMovieFormat") ? structOfImage(prhs[0], map) : matrixOfImage(prhs[0], map);
    });
    // The vectors and other locals of the lambda are destroyed by now, so leaving the function
    // from here skips none of their destructors.
    utLongjmpIfInterruptPending();
}

NumbersPtr checkFrameColormap(const dqArray_tag* map) {
    // A map without rows passes whatever its number of columns. It stands for a viewer with no
    // colours, so that only the embedded ones count.
    if (dqRows(map) > 0 && dqGetN(map) != 3)
        dqErrorMsgIdAndTxt("ZEVRA:frame2im:ColormapMustHave3Columns", "Colormap must have 3 columns");
    const FullDoubles values(map);
    if (!values.lieWithin(0, 1))
        dqErrorMsgIdAndTxt("ZEVRA:frame2im:ColormapElementOutOfRange",
                           "Colormap element out of range.  RGB intensities should be\n"
                           "normalized on the range 0.0 <= intensity <= 1.0.  Scale\n"
                           "the colormap by \"max(max(<colormap>))\" to normalize it");
    // borrowed points into values, which ends with this function, so the duplicate has to be made
    // before the return. The const_cast is needed because NReals takes a pointer to non-const.
    const NReals borrowed = {static_cast<int>(values.size()), const_cast<double*>(values.data())};
    return NumbersPtr(dup_NReals(&borrowed));
}

// The colormap that a matrix frame is shown against: the given one, or that of a figure.
NumbersPtr viewerColormap(dqArray_tag* argument) {
    // The number of elements decides: one element is looked up as an object, and anything else, an
    // empty array included, is read as a colormap. If the lookup yields no object, or one without
    // a parent figure, the current figure is used.
    if (argument && dqCount(argument) != 1) return checkFrameColormap(argument);
    GObject_tag* object = argument ? Matrix_to_GObject(argument) : nullptr;
    GObject_tag* figure = object ? get_parent_figure(object) : nullptr;
    return NumbersPtr(dup_NReals(get_figure_Colormap(figure ? figure : currentFigureForCommand())));
}

// Also refuses a movie of zero frames, so that callers can read frame 0 afterwards.
void requireSingleFrame(int frames) {
    if (frames != 1)
        dqErrorMsgIdAndTxt("ZEVRA:frame2im:ExpectedSingleFrame", "Only a single movie frame can be passed to frame2im");
}

// Hands the fields out as they are, so an indexed image stays uint8 and counts from 0, whereas
// imageOfMatrix returns doubles that count from 1.
void imageOfStruct(int nlhs, dqArray_tag** plhs, const dqArray_tag* frame) {
    requireSingleFrame(validateMovieStruct(frame));
    plhs[0] = dqCreateSharedCopy(dqFieldAt(frame, 0, "cdata"));
    const dqArray_tag* map = dqFieldAt(frame, 0, "colormap");
    if (nlhs > 1) plhs[1] = map ? dqCreateSharedCopy(map) : dqCreateDoubleMatrix(0, 0, 0);
}

void imageOfMatrix(int nlhs, dqArray_tag** plhs, const dqArray_tag* matrix, dqArray_tag* mapArgument) {
    const NumbersPtr viewerMap = viewerColormap(mapArgument);
    const auto [width, height] = checkMovieMatrix(matrix, "ZEVRA:frame2im:qvFrame2imOld:");
    requireSingleFrame(dqGetN(matrix));
    const MatrixFrame frame(matrix, 0);
    // Must come before indexTable, whose 256 entries would be overrun by the counts of a corrupt
    // frame. Such a frame ends the command with a warning, before an output is created.
    if (frame.isCorrupt())
        return dqWarningMsgIdAndTxt("ZEVRA:frame2im:SkippingCorruptedFrame", "Skipping corrupted movie frame #%d", 1);

    const auto table = frame.indexTable(viewerMap->count / 3);
    plhs[0] = dqCreateDoubleMatrix(height, width, 0);
    double* image = dqEditReals(plhs[0]);
    // Undoes the reordering of matrixOfImage, from rows back to columns, and adds 1 to the row.
    // With a viewer map of 64 rows and a frame that has only embedded colours, byte 5 gives 64 + 5
    // + 1 = 70.
    for (size_t i = 0, count = dqCount(plhs[0]); i < count; ++i)
        image[i] = table[frame.pixel(i % height * width + i / height)] + 1;
    if (nlhs < 2) return;
    // Puts the same viewer rows first that indexTable counted, so the indices in the image fit
    // this map: row 70 of the example above is the sixth embedded colour.
    const std::vector<double> map = frame.colormapAfter({viewerMap->data, size_t(viewerMap->count)});
    plhs[1] = dqCreateDoubleMatrix(static_cast<int>(map.size() / 3), 3, 0);
    std::ranges::copy(map, dqEditReals(plhs[1]));
}

void qvFrame2im(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    runGateway({.maxOutputs = 2, .minInputs = 1, .maxInputs = 2}, nlhs, nrhs, [&] {
        if (dqIs(prhs[0], dqSTRUCT)) return imageOfStruct(nlhs, plhs, prhs[0]);
        imageOfMatrix(nlhs, plhs, prhs[0], nrhs > 1 ? prhs[1] : nullptr);
    });
    utLongjmpIfInterruptPending();
}

const GatewaySlot slots[] = {{"im2frame", qvIm2frame}, {"frame2im", qvFrame2im}};

}  // namespace
}  // namespace qv::movie
