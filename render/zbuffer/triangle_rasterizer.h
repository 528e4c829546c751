// The one triangle rasteriser. A kind of triangle is a surface and a light, which say what the vertices carry:
//
//   struct Surface {
//       // Doubles at each vertex, which cuts interpolate, and how many of them are texture coordinates: 0 or 2
//       static constexpr size_t carried, texels;
//       Triple color(const PixelValues<...>&) const;
//   };
//   struct Light {
//       static constexpr size_t carried;
//       // What to blend, once the vertex is known to be drawn
//       Lanes<carried> atVertex(const Lanes<carried>&) const;
//       uint32_t pixel(const Triple& surface, const Lanes<carried>&, const _TrueColorPixelInfo_tag&) const;
//   };
//
// triangle_slots.cpp holds them. Every value advances by additions alone, whole ones in integers that wrap: last bits
// decide which shade a pixel gets.
#pragma once

#include <algorithm>
#include <cmath>
#include <utility>

#include "include/render_shading.h"
#include "render/zbuffer/buffer_slots.h"
#include "render/zbuffer/interpolants.h"
#include "render/zbuffer/pixel_format.h"
#include "render/zbuffer/triangle_clipper.h"

namespace qv::zbuffer {

template <size_t texelCount, size_t surfaceCount, size_t lightCount>
struct PixelValues {
    std::array<uint32_t, 1 + texelCount> whole;  // depth, then u and v with 12 fraction bits
    Lanes<surfaceCount> surface;
    Lanes<lightCount> light;

    uint32_t depth() const { return whole[0]; }
    uint32_t u() const { return whole[1] >> 12; }
    uint32_t v() const { return whole[2] >> 12; }

    PixelValues& operator+=(const PixelValues& step) {
        for (size_t i = 0; i < whole.size(); ++i) whole[i] += step.whole[i];
        surface += step.surface;
        light += step.light;
        return *this;
    }
    PixelValues rowStep(const PixelValues& end, int rows) const {
        PixelValues step;
        for (size_t i = 0; i < whole.size(); ++i) step.whole[i] = distance(end, i) / rows;
        step.surface = (end.surface - surface) / rows;
        step.light = (end.light - light) / rows;
        return step;
    }
    // The factor lies between 0 and 1.
    PixelValues part(const PixelValues& end, double factor) const {
        PixelValues part;
        for (size_t i = 0; i < whole.size(); ++i) part.whole[i] = static_cast<int32_t>(distance(end, i) * factor);
        part.surface = (end.surface - surface) * factor;
        part.light = (end.light - light) * factor;
        return part;
    }
    int32_t distance(const PixelValues& end, size_t i) const { return static_cast<int32_t>(end.whole[i] - whole[i]); }
};

// The column of the edge on each row from the upper end down to, not including, the lower one. On a flat edge
// it is the last pixel that a walk along the edge visits on the row.
inline void walkEdge(int fromColumn, int toColumn, int rows, int32_t* columns) {
    if (rows == 1) {  // no divisions for the small triangles of a surface
        columns[0] = fromColumn + (toColumn - fromColumn) / 2;
        return;
    }
    const uint32_t length = std::abs(toColumn - fromColumn), row = rows;
    const int direction = toColumn < fromColumn ? -1 : 1;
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

// Sixteen pixels at a time; where all of them are seen, nothing is chosen pixel by pixel. Twice as fast as
// what the compiler makes of a plain loop. Depths in the buffer and on faces end at 0x7fffffff, so they
// compare as signed numbers, which needs fewer instructions.
inline void fillOneColor(uint32_t* pixels, uint32_t* depths, int count, uint32_t depth, uint32_t step, uint32_t color) {
    using Four = uint32_t __attribute__((vector_size(16)));
    using Signed = int32_t __attribute__((vector_size(16)));
    using Halves = uint64_t __attribute__((vector_size(16)));
    using FourInMemory = uint32_t __attribute__((vector_size(16), aligned(4), may_alias));
    const auto isHidden = [](Four z, Four stored) {
        return reinterpret_cast<Signed>(z) > reinterpret_cast<Signed>(stored);
    };

    const Four colors = Four{} + color, stride = Four{} + 4 * step;
    Four z = Four{0, 1, 2, 3} * step + depth;
    for (; count >= 16; count -= 16, pixels += 16, depths += 16) {
        auto* stored = reinterpret_cast<FourInMemory*>(depths);
        auto* shown = reinterpret_cast<FourInMemory*>(pixels);
        const Four z1 = z + stride, z2 = z1 + stride, z3 = z2 + stride;
        const auto hidden = reinterpret_cast<Halves>(isHidden(z, stored[0]) | isHidden(z1, stored[1]) |
                                                     isHidden(z2, stored[2]) | isHidden(z3, stored[3]));
        if ((hidden[0] | hidden[1]) == 0) {
            stored[0] = z, stored[1] = z1, stored[2] = z2, stored[3] = z3;
            shown[0] = shown[1] = shown[2] = shown[3] = colors;
            z = z3 + stride;
            continue;
        }
        for (int i = 0; i < 4; ++i, z += stride) {
            const Signed keep = isHidden(z, stored[i]);
            stored[i] = keep ? static_cast<Four>(stored[i]) : z;
            shown[i] = keep ? static_cast<Four>(shown[i]) : colors;
        }
    }
    depth = z[0];
    for (int x = 0; x < count; ++x, depth += step) {
        if (depth > depths[x]) continue;
        depths[x] = depth;
        pixels[x] = color;
    }
}

template <class Surface, class Light>
class TriangleRasterizer {
public:
    struct Corner {
        const TriVertex& at;
        Lanes<Surface::carried> surface;
        Lanes<Light::carried> light;
    };

    TriangleRasterizer(RenderBuffer& buffer, const Surface& surface, const Light& light)
        : buffer_(buffer), surface_(surface), light_(light), area_(drawingArea(buffer)) {}

    void draw(const Corner& a, const Corner& b, const Corner& c, int cuts = 0) {
        TriangleCut cut;
        const uint8_t inside = TriangleClip(area_, a.at, b.at, c.at, cut);
        if (inside == 7) return rasterize(a, b, c);
        constexpr int mostCuts = 16;  // rounding may put a new vertex outside again, over and over
        if (inside == 0 || cuts == mostCuts) return;

        const Corner* old[] = {&a, &b, &c};
        const auto at = [&](const CutPoint& p) {
            const Corner &from = *old[p.from], &to = *old[p.to];
            return Corner{p.at, between(from.surface, to.surface, p.t), between(from.light, to.light, p.t)};
        };
        const Corner p = at(cut.p), q = at(cut.q);
        const Corner* corners[] = {&a, &b, &c, &p, &q};
        for (const TrianglePiece& piece : piecesOfCut(inside))
            draw(*corners[piece.corners[0]], *corners[piece.corners[1]], *corners[piece.corners[2]], cuts + 1);
    }

private:
    using Values = PixelValues<Surface::texels, Surface::carried - Surface::texels, Light::carried>;
    static constexpr bool isOneColor = Surface::carried + Light::carried == 0;

    struct Vertex {
        TriVertexInt at;
        Values values;
    };

    // One side of the triangle on its way down.
    struct Side {
        Values values, step;

        Side(const Vertex& upper, const Vertex& lower, int firstColumn) : values(upper.values), step{} {
            // Many triangles of a surface have a single row, and need no step.
            const int rows = lower.at.y - upper.at.y;
            if (rows > 1) step = upper.values.rowStep(lower.values, rows);
            if (firstColumn == upper.at.x) return;
            const double way = (firstColumn - upper.at.x) / static_cast<double>(lower.at.x - upper.at.x);
            values += upper.values.part(lower.values, way);
        }
    };

    Vertex vertexOf(const Corner& corner) const {
        // The clipper has left nothing that would not fit, except depths beyond the farthest.
        const auto depth = static_cast<int64_t>(std::min<double>(corner.at.z, UINT32_MAX));
        Vertex vertex{
            {static_cast<int32_t>(corner.at.x), static_cast<int32_t>(corner.at.y), static_cast<uint32_t>(depth)}, {}};
        for (size_t i = 0; i < Surface::texels; ++i)
            vertex.values.whole[1 + i] = truncateToLowBits(corner.surface.value[i] * 4096.0);
        if constexpr (Surface::texels == 0) vertex.values.surface = corner.surface;
        vertex.values.light = light_.atVertex(corner.light);
        return vertex;
    }

    void rasterize(const Corner& a, const Corner& b, const Corner& c) {
        Vertex vertices[] = {vertexOf(a), vertexOf(b), vertexOf(c)};
        Vertex *top = &vertices[0], *middle = &vertices[2], *bottom = &vertices[1];
        if (bottom->at.y < top->at.y) std::swap(top, bottom);
        if (middle->at.y < top->at.y)
            std::swap(top, middle);
        else if (middle->at.y > bottom->at.y)
            std::swap(middle, bottom);
        const int upperRows = middle->at.y - top->at.y, rows = bottom->at.y - top->at.y;
        if (rows == 0) return;

        const double offset = faceOffset(buffer_, top->at, middle->at, bottom->at);
        for (Vertex& vertex : vertices) {
            const double depth = std::min<double>(farthestDepth, std::max(0.0, vertex.at.z + offset));
            vertex.values.whole[0] = static_cast<uint32_t>(static_cast<int32_t>(depth));
        }

        const double slope = (bottom->at.x - top->at.x) / static_cast<double>(rows);
        const bool middleLeft = top->at.x + upperRows * slope > middle->at.x;
        int32_t* bent = middleLeft ? buffer_.leftEdgeRows : buffer_.rightEdgeRows;
        int32_t* straight = middleLeft ? buffer_.rightEdgeRows : buffer_.leftEdgeRows;
        walkEdge(top->at.x, bottom->at.x, rows, straight);
        Side straightSide(*top, *bottom, straight[0]);

        int row = 0;
        const auto fillHalf = [&](const Vertex& upper, const Vertex& lower) {
            const int end = lower.at.y - top->at.y;
            if (row == end) return;
            walkEdge(upper.at.x, lower.at.x, end - row, bent + row);
            Side bentSide(upper, lower, bent[row]);
            const Side &left = middleLeft ? bentSide : straightSide, &right = middleLeft ? straightSide : bentSide;
            for (; row < end; ++row) {
                fillRow(top->at.y + row, buffer_.leftEdgeRows[row], buffer_.rightEdgeRows[row], left.values,
                        right.values);
                bentSide.values += bentSide.step;
                straightSide.values += straightSide.step;
            }
        };
        fillHalf(*top, *middle);
        fillHalf(*middle, *bottom);
    }

    void fillRow(int y, int left, int right, const Values& from, const Values& to) {
        if (right <= left) return;
        const int64_t first = static_cast<int64_t>(y) * buffer_.width + left;
        fillSpan(buffer_.colorBuffer + first, buffer_.depthBuffer + first, right - left, from, to);
    }

    void fillSpan(uint32_t* pixels, uint32_t* depths, int count, Values values, const Values& end) {
        if constexpr (isOneColor) {
            const uint32_t color = pixelAt(values);
            return fillOneColor(pixels, depths, count, values.depth(), values.distance(end, 0) / count, color);
        }
        const Values step = count > 1 ? values.part(end, 1.0 / count) : Values{};
        for (int x = 0; x < count; ++x, values += step) {
            if (values.depth() > depths[x]) continue;
            depths[x] = values.depth();
            pixels[x] = pixelAt(values);
        }
    }

    uint32_t pixelAt(const Values& values) const {
        return light_.pixel(surface_.color(values), values.light, buffer_.pixelInfo);
    }

    RenderBuffer& buffer_;
    const Surface& surface_;
    const Light& light_;
    zkrect area_;
};

}  // namespace qv::zbuffer
