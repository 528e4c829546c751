// Movie frames as structs with the fields cdata and colormap. See movie_matrix.h for the older format.
#pragma once

struct dqArray_tag;

// Returns the number of frames. Raises an error for the first check that fails.
int validateMovieStruct(const dqArray_tag* movie);

namespace qv::movie {

constexpr int mostColors = 256;  // of one frame: a pixel is a byte

dqArray_tag* newFrameStruct();  // 1-by-1, both fields empty
bool isIndexed(const dqArray_tag* cdata);

}  // namespace qv::movie
