#include "ui/containers/grid_layout.h"

#include <cmath>
#include <numeric>

#include "ui/containers/layout_pixels.h"

namespace qv {
namespace {

int quotientRoundedUp(int dividend, int divisor) {
    return static_cast<int>((int64_t{dividend} + divisor - 1) / divisor);
}
bool isCountOrOpen(double value) { return std::isnan(value) || (value >= 1 && std::isfinite(value)); }

// The columns or the rows. Sizes are computed when asked for: there may be far more tracks than children.
class Tracks {
public:
    Tracks(Pixels length, int count, Pixels gap, std::span<const double> weights)
        : shared_(std::max<Pixels>(0, length - (count + Pixels{1}) * gap)),
          count_(count),
          sum_(std::accumulate(weights.begin(), weights.end(), 0.0)) {
        const bool giveProportions =
            std::isfinite(sum_) && sum_ > 0 && std::ranges::none_of(weights, [](double w) { return w < 0; });
        if (std::ssize(weights) == count && giveProportions) weights_ = weights;
    }

    Pixels size(int track) const {
        return weights_.empty() ? shared_ / count_ : wholePixels(double(shared_) * (weights_[size_t(track)] / sum_));
    }

private:
    Pixels shared_;
    int count_;
    double sum_;
    std::span<const double> weights_;
};

}  // namespace

std::optional<GridShape> gridShape(double rows, double columns, int children, bool eliminateEmptySpace) {
    if (children < 1 || !isCountOrOpen(rows) || !isCountOrOpen(columns)) return std::nullopt;
    GridShape shape = {saturate<int>(rows, 0), saturate<int>(columns, 0)};
    if (std::isnan(rows)) {
        if (std::isnan(columns)) shape.columns = std::min(children, 2);
        shape.rows = quotientRoundedUp(children, shape.columns);
    } else if (std::isnan(columns)) {
        shape.columns = quotientRoundedUp(children, shape.rows);
    } else if (eliminateEmptySpace) {
        shape.columns = std::min(shape.columns, children);
        shape.rows = std::min(shape.rows, quotientRoundedUp(children, shape.columns));
    }
    return shape;
}

bool weightsFit(std::span<const double> weights, int count) {
    return std::ssize(weights) == count || (!weights.empty() && std::isnan(weights[0]));
}

std::vector<zkrect> gridLayout(int width, int height, GridShape shape, double margin,
                               std::span<const double> columnWeights, std::span<const double> rowWeights,
                               int children) {
    const Pixels gap = wholePixels(margin);
    const Tracks columns(width, shape.columns, gap, columnWeights), rows(height, shape.rows, gap, rowWeights);
    std::vector<zkrect> cells(static_cast<size_t>(children));
    auto cell = cells.begin();
    Pixels top = gap;
    for (int row = 0; row < shape.rows && cell != cells.end(); ++row) {
        Pixels left = gap;
        for (int column = 0; column < shape.columns && cell != cells.end(); ++column) {
            *cell++ = layoutRect(left, top, columns.size(column), rows.size(row));
            left += columns.size(column) + gap;
        }
        top += rows.size(row) + gap;
    }
    return cells;
}

}  // namespace qv
