// The one triangle rasteriser. A kind of triangle is a surface and a light, which define the values at its vertices:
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
// They are defined in triangle_slots.cpp. Every value advances by additions alone, and the integers wrap around. Other
// arithmetic would round differently and change the shade of some pixels.
#pragma once

#include <algorithm>
#include <cmath>
#include <span>
#include <utility>

#include "include/render_shading.h"
#include "render/zbuffer/blended_span.h"
#include "render/zbuffer/buffer_slots.h"
#include "render/zbuffer/buffer_values.h"
#include "render/zbuffer/interpolants.h"
#include "render/zbuffer/triangle_clipper.h"
#include "render/zbuffer/triangle_outline.h"

namespace qv::zbuffer {

// Steps are cut off after these bits, so that no sum of them passes the texel at the far end. With much fewer bits, the
// borders of a texel that fills the window would bend.
constexpr int texelFractionBits = 28;

template <size_t texelCount, size_t surfaceCount, size_t lightCount>
struct PixelValues {
    std::array<int64_t, texelCount> texel;  // u and v in fixed point
    Lanes<surfaceCount> surface;
    Lanes<lightCount> light;

    int64_t u() const { return texel[0] >> texelFractionBits; }
    int64_t v() const { return texel[1] >> texelFractionBits; }

    PixelValues& operator+=(const PixelValues& step) {
        for (size_t i = 0; i < texelCount; ++i) texel[i] += step.texel[i];
        surface += step.surface;
        light += step.light;
        return *this;
    }
    PixelValues rowStep(const PixelValues& end, int rows) const {
        PixelValues step;
        for (size_t i = 0; i < texelCount; ++i)
            step.texel[i] = static_cast<int64_t>(static_cast<double>(end.texel[i] - texel[i]) / rows);
        step.surface = (end.surface - surface) / rows;
        step.light = (end.light - light) / rows;
        return step;
    }
    // The factor lies between 0 and 1.
    PixelValues part(const PixelValues& end, double factor) const {
        PixelValues part;
        for (size_t i = 0; i < texelCount; ++i)
            part.texel[i] = static_cast<int64_t>(static_cast<double>(end.texel[i] - texel[i]) * factor);
        part.surface = (end.surface - surface) * factor;
        part.light = (end.light - light) * factor;
        return part;
    }
};

// Sixteen pixels at a time; where all of them are seen, nothing is chosen pixel by pixel. Twice as fast as
// what the compiler makes of a plain loop. Depths in the buffer and on faces end at 0x7fffffff, so they
// compare as signed numbers, which needs fewer instructions.
inline void SpanFlat(uint32_t* pixels, uint32_t* depths, int count, uint32_t depth, uint32_t step, uint32_t color) {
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
        : buffer_(buffer),
          surface_(surface),
          light_(light),
          area_(drawingArea(buffer)),
          evenDepths_(buffer.evenDepths) {}

    // Most triangles of a dense surface are tiny, and every second one covers no pixel. The attributes here and below
    // keep that path short, and each of the others in one piece.
    [[gnu::flatten]] void draw(const Corner& a, const Corner& b, const Corner& c) {
        if (!liesInside(area_, a.at) || !liesInside(area_, b.at) || !liesInside(area_, c.at)) [[unlikely]]
            return drawPieces(a, b, c);
        const TinyTriangle* tiny = TinyTriangle::find({pixelOf(a), pixelOf(b), pixelOf(c)});
        if (!tiny) return fillAnySize(a, b, c);
        if (tiny->spanCount > 0) fillTiny(*tiny, a, b, c);
    }

private:
    using Values = PixelValues<Surface::texels, Surface::carried - Surface::texels, Light::carried>;
    static constexpr bool isOneColor = Surface::carried + Light::carried == 0;
    static constexpr bool isBlendedColor = Surface::carried == 3 && Light::carried == 0;  // red, green and blue, unlit

    struct Vertex {
        CornerPixel at;
        Values values;
    };

    // The values along one side of the triangle, row by row.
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

    // Cuts interpolate depths, which have to be even by then.
    [[gnu::noinline]] void drawPieces(const Corner& a, const Corner& b, const Corner& c) {
        const EvenDepths even = std::exchange(evenDepths_, unchangedDepths);
        drawClipped({even(a.at), a.surface, a.light}, {even(b.at), b.surface, b.light},
                    {even(c.at), c.surface, c.light}, 0);
    }

    [[gnu::noinline]] void drawClipped(const Corner& a, const Corner& b, const Corner& c, int cuts) {
        TriangleCut cut;
        const uint8_t inside = TriangleClip(area_, a.at, b.at, c.at, cut);
        if (inside == allInside) return fillAnySize(a, b, c);
        constexpr int mostCuts = 16;  // rounding may put a new vertex outside again, over and over
        if (inside == noneInside || cuts == mostCuts) return;

        const Corner* old[] = {&a, &b, &c};
        const auto at = [&](const CutPoint& p) {
            const Corner &from = *old[p.from], &to = *old[p.to];
            return Corner{p.at, between(from.surface, to.surface, p.t), between(from.light, to.light, p.t)};
        };
        const Corner p = at(cut.p), q = at(cut.q);
        const Corner* corners[] = {&a, &b, &c, &p, &q};
        for (const TrianglePiece& piece : piecesOfCut(inside))
            drawClipped(*corners[piece.corners[0]], *corners[piece.corners[1]], *corners[piece.corners[2]], cuts + 1);
    }

    // The clipper has left nothing that would not fit an integer, except depths beyond the farthest.
    static CornerPixel pixelOf(const Corner& corner) {
        return {static_cast<int32_t>(corner.at.x), static_cast<int32_t>(corner.at.y)};
    }
    static int64_t fixedTexel(double texel) {
        constexpr double farthest = INT32_MAX;  // no texture reaches there, and products with its size still fit
        return static_cast<int64_t>(std::min(std::max(-farthest, texel), farthest) * (1 << texelFractionBits));
    }
    Vertex vertexOf(const Corner& corner) const {
        Vertex vertex{pixelOf(corner), {}};
        for (size_t i = 0; i < Surface::texels; ++i) vertex.values.texel[i] = fixedTexel(corner.surface.value[i]);
        if constexpr (Surface::texels == 0) vertex.values.surface = corner.surface;
        vertex.values.light = light_.atVertex(corner.light);
        return vertex;
    }

    FaceDepths depthsOf(const Corner& a, const Corner& b, const Corner& c) const {
        return faceDepths(buffer_, evenDepths_(a.at), evenDepths_(b.at), evenDepths_(c.at));
    }

    [[gnu::flatten, gnu::noinline]] void fillAnySize(const Corner& a, const Corner& b, const Corner& c) {
        const CornerPixels at = {pixelOf(a), pixelOf(b), pixelOf(c)};
        int32_t *leftColumns = buffer_.leftEdgeRows, *rightColumns = buffer_.rightEdgeRows;
        const auto outline = TriangleOutline::walk(at, leftColumns, rightColumns);
        if (at[outline.top].y == at[outline.bottom].y) return;

        const FaceDepths depths = depthsOf(a, b, c);
        const Vertex vertices[] = {vertexOf(a), vertexOf(b), vertexOf(c)};
        const Vertex &top = vertices[outline.top], &middle = vertices[outline.middle],
                     &bottom = vertices[outline.bottom];
        const bool isBentOnLeft = outline.isBentOnLeft;
        Side straight(top, bottom, (isBentOnLeft ? rightColumns : leftColumns)[0]);
        int row = 0;
        const auto fillHalf = [&](const Vertex& upper, const Vertex& lower) {
            const int end = lower.at.y - top.at.y;
            if (row == end) return;
            Side bent(upper, lower, (isBentOnLeft ? leftColumns : rightColumns)[row]);
            const Side &left = isBentOnLeft ? bent : straight, &right = isBentOnLeft ? straight : bent;
            for (; row < end; ++row) {
                const int count = rightColumns[row] - leftColumns[row];
                if (count > 0) fillSpan(leftColumns[row], top.at.y + row, count, depths, left.values, right.values);
                bent.values += bent.step;
                straight.values += straight.step;
            }
        };
        fillHalf(top, middle);
        fillHalf(middle, bottom);
    }

    // Gives the same pixels as fillAnySize, but computes only the values that they need.
    [[gnu::flatten, gnu::noinline]] void fillTiny(const TinyTriangle& tiny, const Corner& a, const Corner& b,
                                                  const Corner& c) {
        const FaceDepths depths = depthsOf(a, b, c);
        const Vertex vertices[] = {vertexOf(a), vertexOf(b), vertexOf(c)};
        const CornerPixel& origin = vertices[0].at;
        for (const TinyTriangle::Span& span : std::span(tiny.spans, tiny.spanCount)) {
            const int y = origin.y + span.row;
            const auto valuesOn = [&](const TinyTriangle::Edge& edge) {
                Side side(vertices[edge.upper], vertices[edge.lower], origin.x + edge.firstColumn);
                for (int row = vertices[edge.upper].at.y; row < y; ++row) side.values += side.step;
                return side.values;
            };
            const int x = origin.x + span.column;
            const Values left = valuesOn(span.left);
            if (span.count == 1)
                plot(placeOf(x, y), depths.at(x, y), left);
            else
                fillSpan(x, y, span.count, depths, left, valuesOn(span.right));
        }
    }

    int64_t placeOf(int x, int y) const { return static_cast<int64_t>(y) * buffer_.width + x; }

    void fillSpan(int column, int row, int count, const FaceDepths& face, Values values, const Values& end) {
        const int64_t first = placeOf(column, row);
        uint32_t *pixels = buffer_.colorBuffer + first, *depths = buffer_.depthBuffer + first;
        uint32_t depth = face.at(column, row);
        if constexpr (isOneColor) return SpanFlat(pixels, depths, count, depth, face.perColumn, pixelAt(values));
        const Values step = count > 1 ? values.part(end, 1.0 / count) : Values{};
        if constexpr (isBlendedColor) {
            const int64_t room = placeOf(0, buffer_.height) - first;
            if (count >= BlendedSpan::shortest &&
                fillBlendedSpan({pixels, depths, count, room, depth, face.perColumn, values.surface, step.surface}))
                return;
        }
        for (int x = 0; x < count; ++x, values += step, depth += face.perColumn) plot(first + x, depth, values);
    }

    void plot(int64_t place, uint32_t depth, const Values& values) const {
        if (depth > buffer_.depthBuffer[place]) return;
        buffer_.depthBuffer[place] = depth;
        buffer_.colorBuffer[place] = pixelAt(values);
    }

    uint32_t pixelAt(const Values& values) const {
        return light_.pixel(surface_.color(values), values.light, buffer_.pixelInfo);
    }

    RenderBuffer& buffer_;
    const Surface& surface_;
    const Light& light_;
    zkrect area_;
    EvenDepths evenDepths_;  // still to be applied
};

}  // namespace qv::zbuffer
