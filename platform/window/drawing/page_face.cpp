/*
 * Works out how a polygon on a page fits together with what follows it: two triangles may become
 * one face, lines along its edges may be taken over, and other faces may overlap or adjoin it. The
 * marks in edges_ run parallel to corners_, so whatever inserts a corner must insert a mark too.
 * drawnEdges() finally turns the marked edges back into lines.
 */
#include "platform/window/drawing/page_face.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <ranges>

#include "platform/core/saturate.h"
#include "platform/window/drawing/color_bands.h"
#include "platform/window/drawing/pixel_canvas.h"

namespace {

bool isSame(const Paint& a, const Paint& b) { return a.rgb == b.rgb && a.mode == b.mode && a.behind == b.behind; }
bool isSame(const Stroke& a, const Stroke& b) { return a.width == b.width && a.type == b.type && a.join == b.join; }

// Above 0 on one side of the line through a and b, below 0 on the other.
int64_t sideOf(Spoint2 a, Spoint2 b, Spoint2 p) {
    // Coordinates differ by up to 65535, and the product of two such differences does not fit into
    // 32 bits.
    return int64_t(b.x - a.x) * (p.y - a.y) - int64_t(b.y - a.y) * (p.x - a.x);
}

// Whether the line through two neighbouring corners of `a` has the two polygons on different sides.
bool isSeparatedByEdge(const std::vector<Spoint2>& a, const std::vector<Spoint2>& b) {
    for (size_t k = 0; k < a.size(); ++k) {
        const auto side = [&](Spoint2 p) { return sideOf(a[k], a[k + 1 < a.size() ? k + 1 : 0], p); };
        const auto [lowA, highA] = std::ranges::minmax(a | std::views::transform(side));
        const auto [lowB, highB] = std::ranges::minmax(b | std::views::transform(side));
        // Merely touching counts as separated, hence <=. If no edge of a separates the two, one of
        // b still may, so overlaps() asks both ways.
        if (highA <= lowB || highB <= lowA) return true;
    }
    return false;
}

}  // namespace

zkrect PageFace::box() const { return pixelBox(corners_.data(), int(corners_.size())); }

int PageFace::edgeBetween(Spoint2 a, Spoint2 b, int likely) const {
    const auto isEdge = [&](int k) {
        const Spoint2 from = corners_[k], to = corners_[next(k)];
        return (from == a && to == b) || (from == b && to == a);
    };
    // The only test for a face of more than four corners, so callers pass the edge they expect
    // next.
    if (isEdge(likely)) return likely;
    for (int k = 0; k < int(corners_.size()) && isSmall(); ++k)
        if (isEdge(k)) return k;
    return -1;
}

bool PageFace::isFlat() const {
    const zkrect around = box();
    return around.right - around.left == 1 || around.bottom - around.top == 1;
}

std::vector<uint64_t> PageFace::edgeKeys() const {
    constexpr size_t mostCorners = 6;                          // of the faces of a mesh; countries on a map have more
    if (corners_.size() > mostCorners || isFlat()) return {};  // the sides of a flat one have an edge in common
    double area = 0;
    std::vector<uint64_t> keys;
    for (int k = 0; k < int(corners_.size()); ++k) {
        const Spoint2 a = corners_[k], b = corners_[next(k)];
        // Adds up to twice the signed area, whose sign tells which way the face turns. Neighbours
        // that turn the same way run along their common edge in opposite directions, which makes
        // their keys the reverse of each other.
        area += double(a.x) * b.y - double(b.x) * a.y;
        if (!(a == b)) keys.push_back(uint64_t(std::bit_cast<uint32_t>(a)) << 32 | std::bit_cast<uint32_t>(b));
    }
    if (area < 0) std::ranges::transform(keys, keys.begin(), reversed);  // as if all faces turned the same way
    return keys;
}

double PageFace::polygonCount() const {
    if (!shading_) return 1;
    if (!hasColorBands(corners_, shading_->rows.data())) return HUGE_VAL;
    const auto [low, high] = std::ranges::minmax(shading_->rows);
    // Rows from 2 to 7.5 count as 5.5 polygons, within 1 and the number of colours.
    return std::clamp(high - low, 1.0, double(shading_->colors->size()));
}

bool PageFace::isHalfLike(const PageFace& other) const {
    return other.corners_.size() == 3 && corners_.size() == 3 && other.color_ == color_ && !other.shading_ && !shading_;
}

bool PageFace::join(const PageFace& triangle) {
    for (int k = 0; k < 3; ++k) {
        const Spoint2 a = triangle.corners_[k], b = triangle.corners_[triangle.next(k)],
                      added = triangle.corners_[triangle.next(triangle.next(k))];
        const int edge = edgeBetween(a, b, 0);
        // The common edge is no edge of the joined face, so a line on it would be lost.
        if (edge < 0 || edges_[edge]) continue;
        const int64_t own = sideOf(a, b, corners_[next(next(edge))]), other = sideOf(a, b, added);
        if (own == 0 || other == 0 || (own < 0) == (other < 0)) return false;
        // With the corners A, B, C and the common edge A B, a new corner D gives A, D, B, C. The
        // mark of A B, which is false, now stands for A D, and the inserted one for D B.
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
    // Marks a copy, so that a line that leaves the edges halfway changes nothing.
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
    // Begins after an edge without a line, so that no run is cut in two.
    int k = next(int(std::ranges::find(edges_, false) - edges_.begin()));
    bool continues = false;
    for (size_t i = 0; i < edges_.size(); ++i, k = next(k)) {
        // If every edge has a line, the start is corner 0 and one run goes around back to it. For
        // a triangle with lines on edges 0 and 2, the start is 2 and the run is 2, 0, 1.
        if (edges_[k] && !continues) lines.push_back({corners_[k]});
        if (edges_[k]) lines.back().push_back(corners_[next(k)]);
        continues = edges_[k];
    }
    const auto lengthen = [&](Spoint2& end, Spoint2 from) {
        // The length counts as at least 1, so equal points do not cause a division by 0. With
        // reach 2, an end at (10, 0) coming from (0, 0) moves to (12, 0).
        const double x = end.x - from.x, y = end.y - from.y, part = reach / std::max(std::hypot(x, y), 1.0);
        end = {qv::saturate<int16_t>(std::round(end.x + part * x)),
               qv::saturate<int16_t>(std::round(end.y + part * y))};
    };
    for (std::vector<Spoint2>& line : lines) {
        lengthen(line.front(), line[1]);
        lengthen(line.back(), line[line.size() - 2]);
    }
    return lines;
}
