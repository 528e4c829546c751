#include "platform/window/drawing/texel_polygons.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "platform/core/saturate.h"

namespace {

struct Corner {
    double x, y, texel[2];  // column, row
};
using Corners = std::vector<Corner>;

// The part of a convex polygon on one side of a line, where `distance` is not negative.
template <class Distance>
Corners partBeyond(const Corners& p, Distance distance) {
    Corners part;
    for (size_t k = 0; k < p.size(); ++k) {
        const Corner &a = p[k], &b = p[k + 1 < p.size() ? k + 1 : 0];
        const double start = distance(a), end = distance(b), t = start / (start - end);
        if (start >= 0) part.push_back(a);
        if ((start >= 0) != (end >= 0))
            part.push_back({std::lerp(a.x, b.x, t),
                            std::lerp(a.y, b.y, t),
                            {std::lerp(a.texel[0], b.texel[0], t), std::lerp(a.texel[1], b.texel[1], t)}});
    }
    return part;
}

// The texels from `first` up to `end` in one direction of the texture. What lies beyond its border has the last texel.
Corners stripOf(const Corners& p, int direction, unsigned first, unsigned end, unsigned count) {
    Corners strip = p;
    if (first > 0) strip = partBeyond(strip, [=](const Corner& c) { return c.texel[direction] - first; });
    if (end < count) strip = partBeyond(strip, [=](const Corner& c) { return end - c.texel[direction]; });
    return strip;
}

std::pair<unsigned, unsigned> texelsIn(const Corners& p, int direction, unsigned count) {
    const auto texel = [&](const Corner& c) { return std::clamp(std::floor(c.texel[direction]), 0.0, count - 1.0); };
    const auto [low, high] = std::ranges::minmax(p, {}, texel);
    return {unsigned(texel(low)), unsigned(texel(high)) + 1};
}

double areaOf(const Spoint2* p) {
    return std::abs(double(p[1].x - p[0].x) * (p[2].y - p[0].y) - double(p[2].x - p[0].x) * (p[1].y - p[0].y)) / 2;
}

}  // namespace

bool drawTexelPolygons(const Spoint2* triangle, const double* uv, unsigned rows, unsigned columns,
                       const TexelColor& colorOf, const DrawTexels& draw) {
    Corners whole;
    for (int k = 0; k < 3; ++k)
        whole.push_back({double(triangle[k].x), double(triangle[k].y), {uv[2 * k], uv[2 * k + 1]}});
    const auto [firstColumn, endColumn] = texelsIn(whole, 0, columns);
    const auto [firstRow, endRow] = texelsIn(whole, 1, rows);
    // As pixels, a triangle takes a few hundred bytes and some for its area; each polygon takes thirty.
    const double texels = double(endColumn - firstColumn) * (endRow - firstRow);
    if (texels > 16 + areaOf(triangle) / 400) return false;

    for (unsigned column = firstColumn; column < endColumn; ++column) {
        const Corners strip = stripOf(whole, 0, column, column + 1, columns);
        for (unsigned row = firstRow, end; row < endRow; row = end) {
            const std::optional<uint32_t> color = colorOf(row, column);
            for (end = row + 1; end < endRow && colorOf(end, column) == color;) ++end;
            std::vector<Spoint2> points;
            for (const Corner& c : stripOf(strip, 1, row, end, rows))
                points.push_back({qv::saturate<int16_t>(std::round(c.x)), qv::saturate<int16_t>(std::round(c.y))});
            if (color && points.size() > 2) draw(*color, points);
        }
    }
    return true;
}
