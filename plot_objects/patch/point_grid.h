// Points sorted into the cells of a grid, to find those near a triangle without looking at the others.
#pragma once

#include <algorithm>
#include <array>
#include <cmath>
#include <span>
#include <utility>
#include <vector>

#include "platform/core/saturate.h"

namespace qv::patch {

// Keeps its memory from one set of points to the next. A point is named by its index.
class PointGrid {
public:
    struct Place {
        double x, y;
    };

    template <class Point>  // needs x and y
    void fill(std::span<const Point> points) {
        const auto [left, right] = std::ranges::minmax(points, {}, &Point::x);
        const auto [top, bottom] = std::ranges::minmax(points, {}, &Point::y);
        side_ = std::max(1, static_cast<int>(std::sqrt(points.size())));
        x_ = Scale(left.x, right.x, side_);
        y_ = Scale(top.y, bottom.y, side_);

        cells_.assign(static_cast<size_t>(side_) * side_, {});
        for (const Point& p : points) ++cellOf(p).count;
        int first = 0;
        for (Cell& cell : cells_) {
            cell.first = first;
            first += std::exchange(cell.count, 0);
        }
        members_.resize(points.size());
        for (size_t i = 0; i < points.size(); ++i) {
            Cell& cell = cellOf(points[i]);
            members_[cell.first + cell.count++] = static_cast<int>(i);
        }
    }

    template <class Point>
    void remove(int index, const Point& point) {
        Cell& cell = cellOf(point);
        int* const first = &members_[cell.first];
        *std::find(first, first + cell.count, index) = first[cell.count - 1];
        --cell.count;
    }

    // Returns the first point near the triangle for which the function returns true, or -1.
    template <class Function>
    int find(const std::array<Place, 3>& triangle, Function isWanted) const {
        const auto [top, bottom] = std::ranges::minmax(triangle, {}, &Place::y);
        const int lastRow = y_.cell(bottom.y + y_.margin);
        for (int row = y_.cell(top.y - y_.margin); row <= lastRow; ++row) {
            const auto [left, right] = rangeWithin(triangle, y_.edge(row) - y_.margin, y_.edge(row + 1) + y_.margin);
            const Cell* const cells = &cells_[static_cast<size_t>(row) * side_];
            const int lastColumn = x_.cell(right + x_.margin);
            for (int column = x_.cell(left - x_.margin); column <= lastColumn; ++column)
                for (int i = 0; i < cells[column].count; ++i)
                    if (const int index = members_[cells[column].first + i]; isWanted(index)) return index;
        }
        return -1;
    }

private:
    struct Cell {
        int first = 0, count = 0;  // in members_
    };

    // One direction: the places of the edges between cells.
    struct Scale {
        double start = 0, cellsPerUnit = 0, size = 0;
        double margin = 0;  // far more than rounding can move a point
        int last = 0;

        Scale() = default;
        Scale(double from, double to, int cells)
            : start(from),
              cellsPerUnit(to > from ? cells / (to - from) : 0),
              size((to - from) / cells),
              margin(size * 1e-3),
              last(cells - 1) {}
        int cell(double at) const { return std::clamp(saturate<int>((at - start) * cellsPerUnit), 0, last); }
        double edge(int cell) const { return start + cell * size; }
    };

    template <class Point>
    Cell& cellOf(const Point& p) {
        return cells_[static_cast<size_t>(y_.cell(p.y)) * side_ + x_.cell(p.x)];
    }

    struct Range {
        double left, right;
    };
    static Range rangeWithin(const std::array<Place, 3>& triangle, double top, double bottom) {
        Range range = {HUGE_VAL, -HUGE_VAL};
        for (size_t i = 0; i < 3; ++i) {
            const Place &a = triangle[i], &b = triangle[(i + 1) % 3];
            if (std::max(a.y, b.y) < top || std::min(a.y, b.y) > bottom) continue;
            const double slope = a.y == b.y ? 0 : (b.x - a.x) / (b.y - a.y);
            const double x0 = a.y < top || a.y > bottom ? a.x + slope * (std::clamp(a.y, top, bottom) - a.y) : a.x;
            const double x1 = b.y < top || b.y > bottom ? b.x + slope * (std::clamp(b.y, top, bottom) - b.y) : b.x;
            range = {std::min({range.left, x0, x1}), std::max({range.right, x0, x1})};
        }
        return range;
    }

    int side_ = 0;  // cells in each direction
    Scale x_, y_;
    std::vector<Cell> cells_;
    std::vector<int> members_;  // cell by cell
};

}  // namespace qv::patch
