#include "platform/window/drawing/page_face.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <ranges>

namespace {

bool isSame(const Paint& a, const Paint& b) { return a.rgb == b.rgb && a.mode == b.mode && a.behind == b.behind; }
bool isSame(const Stroke& a, const Stroke& b) { return a.width == b.width && a.type == b.type && a.join == b.join; }

// Above 0 on one side of the line through a and b, below 0 on the other.
int64_t sideOf(Spoint2 a, Spoint2 b, Spoint2 p) {
    return int64_t(b.x - a.x) * (p.y - a.y) - int64_t(b.y - a.y) * (p.x - a.x);
}

// Whether the line through two neighbouring corners of `a` has the two polygons on different sides.
bool isSeparatedByEdge(const std::vector<Spoint2>& a, const std::vector<Spoint2>& b) {
    for (size_t k = 0; k < a.size(); ++k) {
        const auto side = [&](Spoint2 p) { return sideOf(a[k], a[k + 1 < a.size() ? k + 1 : 0], p); };
        const auto [lowA, highA] = std::ranges::minmax(a | std::views::transform(side));
        const auto [lowB, highB] = std::ranges::minmax(b | std::views::transform(side));
        if (highA <= lowB || highB <= lowA) return true;
    }
    return false;
}

}  // namespace

int PageFace::edgeBetween(Spoint2 a, Spoint2 b, int likely) const {
    const auto isEdge = [&](int k) {
        const Spoint2 from = corners_[k], to = corners_[next(k)];
        return (from == a && to == b) || (from == b && to == a);
    };
    if (isEdge(likely)) return likely;
    for (int k = 0; k < int(corners_.size()) && isSmall(); ++k)
        if (isEdge(k)) return k;
    return -1;
}

uint64_t PageFace::edgeKey(int edge) const {
    const auto [low, high] =
        std::minmax({std::bit_cast<uint32_t>(corners_[edge]), std::bit_cast<uint32_t>(corners_[next(edge)])});
    return uint64_t(high) << 32 | low;
}

double PageFace::bandCount() const {
    const auto [low, high] = std::ranges::minmax(shading_->rows);
    return std::isfinite(high - low) ? std::clamp(high - low, 1.0, double(shading_->colors->size())) : 1;
}

bool PageFace::isHalfLike(const PageFace& other) const {
    return other.corners_.size() == 3 && corners_.size() == 3 && other.color_ == color_ && !other.shading_ && !shading_;
}

bool PageFace::join(const PageFace& triangle) {
    for (int k = 0; k < 3; ++k) {
        const Spoint2 a = triangle.corners_[k], b = triangle.corners_[triangle.next(k)],
                      added = triangle.corners_[triangle.next(triangle.next(k))];
        const int edge = edgeBetween(a, b, 0);
        if (edge < 0 || edges_[edge]) continue;
        const int64_t own = sideOf(a, b, corners_[next(next(edge))]), other = sideOf(a, b, added);
        if (own == 0 || other == 0 || (own < 0) == (other < 0)) return false;
        corners_.insert(corners_.begin() + edge + 1, added);
        edges_.insert(edges_.begin() + edge + 1, false);
        return true;
    }
    return false;
}

bool PageFace::takeLine(const PageLine& line) {
    const int n = int(line.points.size());
    if (n < 2 || line.stroke.type != LINE_SOLID) return false;
    if (line_ && !(isSame(line.stroke, line_->stroke) && isSame(line.paint, line_->paint))) return false;
    std::vector<bool> taken = edges_;
    for (int i = 0, edge = 0; i < n - !line.closed; ++i, edge = next(edge)) {
        edge = edgeBetween(line.points[i], line.points[i + 1 < n ? i + 1 : 0], edge);
        if (edge < 0) return false;
        taken[edge] = true;
    }
    edges_ = taken;
    line_ = {line.stroke, line.paint};
    return true;
}

bool PageFace::overlaps(const PageFace& other) const {
    if (!isSmall() || !other.isSmall()) return true;
    return !isSeparatedByEdge(corners_, other.corners_) && !isSeparatedByEdge(other.corners_, corners_);
}

bool PageFace::sharesEdge(const PageFace& other) const {
    return 1 < std::ranges::count_if(corners_, [&](Spoint2 p) { return std::ranges::count(other.corners_, p) > 0; });
}

bool PageFace::isOutlined() const { return std::ranges::find(edges_, false) == edges_.end(); }

std::vector<std::vector<Spoint2>> PageFace::drawnEdges(double reach) const {
    std::vector<std::vector<Spoint2>> lines;
    const auto addJoin = [&](int corner, int beside) {  // the edge between these two has no line
        const Spoint2 at = corners_[corner], to = linesBefore_.empty() ? at : linesBefore_[corner],
                      side = corners_[beside];
        if (to == at) return;
        constexpr double sharpest = 0.1;  // the more this edge runs along the line, the more of it is covered
        const double x = to.x - at.x, y = to.y - at.y, length = std::hypot(x, y),
                     across = std::abs(double(sideOf(at, to, side))) / length,
                     sine = std::max(sharpest, across / std::hypot(side.x - at.x, side.y - at.y));
        const double part = std::min(reach / sine / length, 1.0);
        lines.back().push_back({int16_t(std::lround(at.x + part * x)), int16_t(std::lround(at.y + part * y))});
    };
    // Begins after an edge without a line, so that no run is cut in two.
    int k = next(int(std::ranges::find(edges_, false) - edges_.begin()));
    bool continues = false;
    for (size_t i = 0; i < edges_.size(); ++i, k = next(k)) {
        if (edges_[k] && !continues) {
            lines.emplace_back();
            addJoin(k, previous(k));
            lines.back().push_back(corners_[k]);
        }
        if (edges_[k]) lines.back().push_back(corners_[next(k)]);
        if (edges_[k] && !edges_[next(k)]) addJoin(next(k), next(next(k)));
        continues = edges_[k];
    }
    return lines;
}
