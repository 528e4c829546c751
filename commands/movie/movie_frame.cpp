/*
 * Defines what counts as a valid movie struct, and makes the empty one that im2frame fills.
 * validateMovieStruct checks the outer shape and then passes the two fields of each frame to
 * checkFrame, which calls checkColormap for indexed images only. The tests run from general to
 * specific, and later ones rely on earlier ones, so their order matters as much as their content.
 * The first failure raises an error and ends the checks.
 */
#include "commands/movie/movie_frame.h"

#include <algorithm>
#include <cmath>
#include <cstring>

#include "commands/full_doubles.h"

namespace qv::movie {
namespace {

// The order counts: newFrameStruct creates the fields in it, and validateMovieStruct insists on
// it.
constexpr const char* fieldNames[] = {"cdata", "colormap"};

void require(bool holds, const char* identifier, const char* text) {
    // The text goes through "%s" so that a percent sign in it would be printed and not read as a
    // format.
    if (!holds) dqErrorMsgIdAndTxt(identifier, "%s", text);
}

void checkColormap(const dqArray_tag* map, const dqArray_tag* cdata) {
    require(!dqHoldsNothing(map), "ZEVRA:movie:ColormapMustBeNonEmpty",
            "Indexed movie frame must have a non-empty colormap");
    require(dqIs(map, dqDOUBLE), "ZEVRA:movie:ColormapMustBeDoubleArray", "Movie colormaps must be double arrays");
    require(dqRows(map) <= mostColors, "ZEVRA:movie:ColormapCannotHaveMoreThan256Colors",
            "Movie colormap can not have more than 256 colors");
    require(dqGetN(map) == 3, "ZEVRA:movie:ColormapMustHave3Columns", "Movie colormaps must have 3 columns");
    const FullDoubles values(map);
    // Comes before the range test so that an infinite value gets its own message.
    require(values.areFinite(), "ZEVRA:movie:ColormapValuesMustBeFinite", "Movie colormap values must be finite");
    require(values.lieWithin(0, 1), "ZEVRA:movie:ColormapValuesOutOfRange",
            "Movie colormap values must be between 0.0 and 1.0 inclusive");
    const auto* indices = static_cast<const uint8_t*>(dqElements(cdata));
    // Bytes count from 0, so the largest must be below the number of rows: with 64 rows, 63 passes
    // and 64 fails. An empty image is let through first, because max_element would return the end
    // pointer, which must not be read.
    require(dqHoldsNothing(cdata) || *std::max_element(indices, indices + dqCount(cdata)) < dqRows(map),
            "ZEVRA:movie:BadColormapIndices",
            "Indexed movie data values must be legal colormap indices:\n"
            "1.0 <= value <= length(colormap) for double-precision movie data, and\n"
            "0 <= value <= length(colormap)-1 for uint8 movie data");
}

void checkFrame(const dqArray_tag* cdata, const dqArray_tag* map) {
    require(cdata, "ZEVRA:movie:UninitializedFrames", "Movie contains uninitialized frames");
    require(dqIs(cdata, dqUINT8), "ZEVRA:movie:CDataTypeMustBeUint8Array", "Movie cdata must be of type uint8 array");
    require(dqDimCount(cdata) <= 3, "ZEVRA:movie:CDataMustHave2Or3Dimensions",
            "Movie cdata must have 2 or 3 dimensions");
    if (isIndexed(cdata)) return checkColormap(map, cdata);
    // The two tests above leave only arrays of three dimensions, so element 2 exists. The colormap
    // of a truecolor frame is not looked at.
    require(dqDims(cdata)[2] == 3, "ZEVRA:movie:BadFrameDimensions",
            "Each movie frame must be an array of size MxN (indexed) or MxNx3 (truecolor)");
}

}  // namespace

dqArray_tag* newFrameStruct() { return dqMakeStruct(1, 1, 2, fieldNames); }
bool isIndexed(const dqArray_tag* cdata) { return dqDimCount(cdata) == 2; }

}  // namespace qv::movie

int validateMovieStruct(const dqArray_tag* movie) {
    using namespace qv::movie;
    require(dqIs(movie, dqSTRUCT), "ZEVRA:movie:ExpectedStructure", "Invalid movie: expected a structure");
    // Must precede the loop over the names, which reads fields 0 and 1.
    require(dqFieldCount(movie) == 2, "ZEVRA:movie:WrongNumberOfFields",
            "Invalid movie structure: wrong number of fields");
    for (int field : {0, 1})
        require(std::strcmp(dqFieldNameAt(movie, field), fieldNames[field]) == 0, "ZEVRA:movie:WrongFieldNamesOrOrder",
                "Invalid movie structure: wrong field names or fields in wrong order");
    // A struct array without elements passes and gives 0, so a caller that needs a frame must
    // check the result.
    for (int i = 0; i < dqCount(movie); ++i) checkFrame(dqFieldAt(movie, i, "cdata"), dqFieldAt(movie, i, "colormap"));
    return dqCount(movie);
}
