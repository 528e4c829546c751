/*
 * Fills the table of tiny triangles at compile time; the edge columns come from the same walk that
 * larger triangles use, so both cover the same pixels.
 */
#include "render/zbuffer/triangle_outline.h"

namespace qv::zbuffer {
namespace {

constexpr TinyTriangle tinyTriangle(const CornerPixels& at) {
    // Corners at rows -3 and 3 span six rows, as the bottom one is left out.
    int32_t left[2 * TinyTriangle::reach] = {}, right[2 * TinyTriangle::reach] = {};
    TinyTriangle tiny{TriangleOutline::walk(at, left, right)};
    const uint8_t top = tiny.outline.top, middle = tiny.outline.middle, bottom = tiny.outline.bottom;
    for (int y = at[top].y; y < at[bottom].y; ++y) {
        const auto edge = [&](const int32_t* columns, bool isBent) -> TinyTriangle::Edge {
            const bool isUpperHalf = y < at[middle].y;
            const uint8_t upper = isBent && !isUpperHalf ? middle : top,
                          lower = isBent && isUpperHalf ? middle : bottom;
            // A bent side changes corners at the middle row, so its first column is read on the
            // edge's own upper row, not on y.
            return {upper, lower, int8_t(columns[at[upper].y - at[top].y])};
        };
        const int column = left[y - at[top].y], count = right[y - at[top].y] - column;
        // Corners (0,0), (3,0), (0,3) give spans of 3, 2 and 1 pixels.
        if (count > 0)
            tiny.spans[tiny.spanCount++] = {int8_t(y), int8_t(column), int8_t(count),
                                            edge(left, tiny.outline.isBentOnLeft),
                                            edge(right, !tiny.outline.isBentOnLeft)};
    }
    return tiny;
}

}  // namespace

constinit const TinyTriangle::Table TinyTriangle::all = [] {
    Table table;
    auto next = table.begin();
    // The nesting must match the index in find(), where bx weighs most and cy least.
    for (int bx = -reach; bx <= reach; ++bx)
        for (int by = -reach; by <= reach; ++by)
            for (int cx = -reach; cx <= reach; ++cx)
                for (int cy = -reach; cy <= reach; ++cy) *next++ = tinyTriangle({{{0, 0}, {bx, by}, {cx, cy}}});
    return table;
}();

}  // namespace qv::zbuffer
