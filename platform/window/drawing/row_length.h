// How far apart the rows of a pixel buffer should lie.
#pragma once

// Returns at least the width, in pixels of four bytes: an odd number of cache lines. Rows that lie a power of two apart
// share one set of the cache, so that a steep line would miss at every pixel.
constexpr int rowLengthFor(int width) {
    constexpr int pixelsPerLine = 16;
    return ((width + pixelsPerLine - 1) / pixelsPerLine | 1) * pixelsPerLine;
}
