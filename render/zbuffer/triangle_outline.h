// Which pixels a triangle covers. That depends on the columns and rows of its corners alone, so for the tiny triangles
// of a dense surface it is looked up.
#pragma once

#include <array>
#include <cstdint>
#include <utility>

namespace qv::zbuffer {

// The column of the edge on each row from the upper end down to, not including, the lower one. On a flat edge
// it is the last pixel that a walk along the edge visits on the row.
constexpr void EdgeWalk(int fromColumn, int toColumn, int rows, int32_t* columns) {
    if (rows == 0) return;
    if (rows == 1) {  // needs no division
        columns[0] = fromColumn + (toColumn - fromColumn) / 2;
        return;
    }
    const int direction = toColumn < fromColumn ? -1 : 1;
    const uint32_t length = direction * (toColumn - fromColumn), row = rows;
    const bool steep = length < row;
    const uint32_t whole = steep ? 0 : length / row, rest = length - whole * row;
    uint32_t fraction = steep ? row - 1 : (whole & 1) * row + rest;  // in halves of a pixel times rows
    int column = fromColumn + direction * static_cast<int>(whole / 2);
    for (int i = 0; i < rows; ++i) {
        columns[i] = column;
        column += direction * static_cast<int>(whole);
        fraction += 2 * rest;
        if (fraction >= 2 * row) {
            fraction -= 2 * row;
            column += direction;
        }
    }
}

struct CornerPixel {
    int32_t x, y;
};
using CornerPixels = std::array<CornerPixel, 3>;

// One side runs straight from the top corner to the bottom one; the other is bent at the middle corner.
struct TriangleOutline {
    uint8_t top = 0, middle = 2, bottom = 1;  // corners, from 0 to 2
    bool isBentOnLeft = false;

    // Writes the columns of both sides for each row from the top one. The right side's column is not covered.
    static constexpr TriangleOutline walk(const CornerPixels& at, int32_t* left, int32_t* right) {
        TriangleOutline o;
        if (at[o.bottom].y < at[o.top].y) std::swap(o.top, o.bottom);
        if (at[o.middle].y < at[o.top].y)
            std::swap(o.top, o.middle);
        else if (at[o.middle].y > at[o.bottom].y)
            std::swap(o.middle, o.bottom);
        const CornerPixel &top = at[o.top], &middle = at[o.middle], &bottom = at[o.bottom];
        const int upperRows = middle.y - top.y, rows = bottom.y - top.y;
        if (rows == 0) return o;

        const double slope = (bottom.x - top.x) / static_cast<double>(rows);
        o.isBentOnLeft = top.x + upperRows * slope > middle.x;
        int32_t *bent = o.isBentOnLeft ? left : right, *straight = o.isBentOnLeft ? right : left;
        EdgeWalk(top.x, bottom.x, rows, straight);
        EdgeWalk(top.x, middle.x, upperRows, bent);
        EdgeWalk(middle.x, bottom.x, rows - upperRows, bent + upperRows);
        return o;
    }
};

// A triangle whose second and third corners lie close to the first. Columns and rows count from the first corner.
struct TinyTriangle {
    static constexpr int reach = 3, offsets = 2 * reach + 1;

    struct Edge {
        uint8_t upper, lower;  // corners
        int8_t firstColumn;    // on the upper corner's row
    };
    struct Span {
        int8_t row, column, count;
        Edge left, right;
    };
    TriangleOutline outline;
    uint8_t spanCount = 0;
    Span spans[2 * reach] = {};  // only those with pixels

    // Returns null for a larger triangle.
    static const TinyTriangle* find(const CornerPixels& at) {
        const auto offset = [](int from, int to) { return static_cast<uint32_t>(to - from + reach); };
        const uint32_t bx = offset(at[0].x, at[1].x), by = offset(at[0].y, at[1].y);
        const uint32_t cx = offset(at[0].x, at[2].x), cy = offset(at[0].y, at[2].y);
        if (bx >= offsets || by >= offsets || cx >= offsets || cy >= offsets) return nullptr;
        return &all[((bx * offsets + by) * offsets + cx) * offsets + cy];
    }

    using Table = std::array<TinyTriangle, offsets * offsets * offsets * offsets>;
    static const Table all;  // made by the compiler
};

}  // namespace qv::zbuffer
