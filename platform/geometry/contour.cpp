// Contour lines by marching squares: each cell of the grid gives up to two segments, which are joined into
// lines through the grid edges that they share.
#include "platform/geometry/contour.h"

#include <algorithm>
#include <cmath>
#include <cstdint>

#include "platform/core/utilities.h"

namespace gui_objects {
namespace {

using Edge = uint32_t;  // a host array has fewer than 2^31 elements, with two edges each
constexpr Edge none = UINT32_MAX;

// The next edges of the line that crosses an edge, one for each adjacent cell.
struct Links {
    Edge next[2] = {none, none};
    bool isCrossed() const { return next[0] != none; }
    bool isEnd() const { return next[0] != none && next[1] == none; }
    void add(Edge edge) { next[next[0] == none ? 0 : 1] = edge; }
};

// The height range is kept for strips of this many rows, so that a level skips the strips that it does not cross.
constexpr int stripRows = 16;
struct Range {
    double low = INFINITY, high = -INFINITY;
};

class Grid {
public:
    Grid(int rows, int columns, const double* x, const double* y, const double* z)
        : rows_(rows), columns_(columns), x_(x), y_(y), z_(z), links_(2 * static_cast<size_t>(rows) * columns) {
        measureStrips();
    }

    void trace(double level, std::vector<double>& out) {
        findSegments(level);
        // Open lines first, each from one of its ends. What remains are loops.
        const auto followIf = [&](bool (Links::*starts)() const) {
            for (Edge edge : crossed_) {
                if (!(links_[edge].*starts)()) continue;
                utLongjmpIfInterruptPending();
                follow(edge, level, out);
            }
        };
        followIf(&Links::isEnd);
        followIf(&Links::isCrossed);
        crossed_.clear();
    }

private:
    size_t node(int row, int column) const { return row + static_cast<size_t>(rows_) * column; }
    // Edge 2n leads from node n to the next row, 2n + 1 to the next column.
    Edge down(int row, int column) const { return static_cast<Edge>(2 * node(row, column)); }
    Edge across(int row, int column) const { return static_cast<Edge>(2 * node(row, column) + 1); }

    int endOfStrip(int firstRow) const { return std::min(firstRow, rows_ - 1 - stripRows) + stripRows; }

    void measureStrips() {
        for (int column = 0; column < columns_; ++column)
            for (int first = 0; first + 1 < rows_; first = endOfStrip(first)) {
                Range& range = strips_.emplace_back();
                for (int row = first; row <= endOfStrip(first); ++row) {
                    range.low = std::min(range.low, z_[node(row, column)]);
                    range.high = std::max(range.high, z_[node(row, column)]);
                }
            }
    }

    void findSegments(double level) {
        const Range *left = strips_.data(), *right = left + strips_.size() / columns_;
        for (int column = 0; column + 1 < columns_; ++column) {
            utLongjmpIfInterruptPending();
            for (int first = 0; first + 1 < rows_; first = endOfStrip(first), ++left, ++right) {
                if (std::min(left->low, right->low) > level || std::max(left->high, right->high) <= level) continue;
                for (int row = first; row < endOfStrip(first); ++row) findSegmentsOfCell(row, column, level);
            }
        }
    }

    void findSegmentsOfCell(int row, int column, double level) {
        // Around the cell; edge i lies between the corners i and i + 1.
        const double corner[4] = {z_[node(row, column)], z_[node(row + 1, column)], z_[node(row + 1, column + 1)],
                                  z_[node(row, column + 1)]};
        int above = 0;
        for (int i = 0; i < 4; ++i) above |= (corner[i] > level) << i;
        if (above == 0 || above == 15) return;
        if (!std::all_of(corner, corner + 4, [](double v) { return std::isfinite(v); })) return;

        const Edge edges[4] = {down(row, column), across(row + 1, column), down(row, column + 1), across(row, column)};
        if (above == 5 || above == 10) {  // a saddle: the centre's height decides which corners are joined
            double middle = corner[0] / 4 + corner[1] / 4 + corner[2] / 4 + corner[3] / 4;
            bool joinsFirst = (middle > level) == (above == 5);  // corner 0 with corner 2
            connect(edges[0], edges[joinsFirst ? 1 : 3]);
            connect(edges[2], edges[joinsFirst ? 3 : 1]);
            return;
        }
        Edge ends[2];
        int count = 0;
        for (int i = 0; i < 4; ++i)
            if ((above >> i & 1) != (above >> (i + 1) % 4 & 1)) ends[count++] = edges[i];
        connect(ends[0], ends[1]);
    }

    void connect(Edge a, Edge b) {
        for (Edge edge : {a, b})
            if (!links_[edge].isCrossed()) crossed_.push_back(edge);
        links_[a].add(b);
        links_[b].add(a);
    }

    struct Place {
        double x, y;
        bool operator==(const Place&) const = default;
    };

    Place crossing(Edge edge, double level) const {
        size_t from = edge / 2, to = from + (edge % 2 ? rows_ : 1);
        double part = (level / 2 - z_[from] / 2) / (z_[to] / 2 - z_[from] / 2);  // halves cannot overflow
        auto between = [&](double a, double b) { return a + (b - a) * part; };
        int row = from % rows_, column = from / rows_, toRow = to % rows_, toColumn = to / rows_;
        return {between(x_[column], x_[toColumn]), between(y_[rows_ - 1 - row], y_[rows_ - 1 - toRow])};
    }

    // Appends the line through an edge and removes its links.
    void follow(Edge edge, double level, std::vector<double>& out) {
        const size_t header = out.size();
        const Edge start = edge;
        out.insert(out.end(), {level, 0});
        size_t count = 0;
        Place last{};
        auto append = [&](Edge at) {
            Place place = crossing(at, level);
            if (count > 0 && place == last) return;  // the line touches a grid point
            out.insert(out.end(), {place.x, place.y});
            last = place;
            ++count;
        };
        append(edge);
        while (true) {
            Edge next = links_[edge].next[0];
            links_[edge] = {};
            if (next == none) break;
            if (next == start) {  // a loop ends with its first point
                append(next);
                break;
            }
            // Remove the link back to this edge, so that the link onwards comes first.
            Links& links = links_[next];
            if (links.next[0] == edge) links.next[0] = links.next[1];
            links.next[1] = none;
            edge = next;
            append(edge);
        }
        if (count < 2)
            out.resize(header);
        else
            out[header + 1] = static_cast<double>(count);
    }

    int rows_, columns_;
    const double *x_, *y_, *z_;
    std::vector<Links> links_;
    std::vector<Range> strips_;  // column by column
    std::vector<Edge> crossed_;  // in the order of the cells
};

}  // namespace

ContourResult::ContourResult() = default;
ContourResult::~ContourResult() = default;

dqArray_tag* ContourResult::release() {
    size_t columns = values_.size() / 2;
    if (columns > INT32_MAX) dqErrMsg(StandardError::integerOutOfRange);
    dqArray_tag* matrix = dqCreateDoubleMatrix(columns ? 2 : 0, static_cast<int>(columns), 0);
    if (columns) std::copy(values_.begin(), values_.end(), dqEditReals(matrix));
    values_ = {};
    return matrix;
}

ContourEngine::ContourEngine(int rows, int columns) : rows_(rows), columns_(columns) {}
ContourEngine::~ContourEngine() = default;

void ContourEngine::allocWorkSpace(int size) {
    // `size` is only the caller's guess. A grid rarely gives more than a few values for each point.
    size_t most = 4 * static_cast<size_t>(std::max(rows_, 0)) * std::max(columns_, 0);
    expectedValues_ = std::min<size_t>(std::max(size, 0), most);
}

void ContourEngine::setDataPtrs(const double* x, const double* y, const double* z) {
    x_ = x;
    y_ = y;
    z_ = z;
}

void ContourEngine::plotContours(const double* levels, int count, ContourResult& result) {
    if (rows_ < 2 || columns_ < 2 || !x_ || !y_ || !z_) return;
    result.values_.reserve(result.values_.size() + expectedValues_);
    Grid grid(rows_, columns_, x_, y_, z_);
    for (int i = 0; i < count; ++i) grid.trace(levels[i], result.values_);
}

}  // namespace gui_objects
