// The colours of a line's pixels: a surface supplies the colour, and a light modifies it.
// A kind of line is one combination of both with a pattern (line_rasterizer.h).
#pragma once

#include <algorithm>

#include "render/zbuffer/line_rasterizer.h"
#include "render/zbuffer/surface_colors.h"

namespace qv::zbuffer {

// ---- Where the colour of a pixel comes from ----

struct OneColor {
    Triple rgb;
    Triple color() const { return rgb; }
    void advance() {}
};

struct BlendedColor {
    Gradient<3> rgb;
    Triple color() const { return rgb.value.triple(); }
    void advance() { rgb.advance(); }
};

// The sum of rounded steps may overshoot the row of the far end, so it is limited to that row.
class BlendedRow {
public:
    BlendedRow(const LineWalk& walk, const ColorRows& rows, ColorIndex atA, ColorIndex atB)
        : rows_(rows), row_(walk.gradient<1>({atA}, {atB})) {
        const double nearEnd = walk.cuts.a >= 0 ? between<1>({atA}, {atB}, walk.cuts.a).value[0] : atA;
        bound_ = saturate<int32_t>(walk.reversed ? nearEnd : atB);
    }
    Triple color() const {
        const auto row = saturate<int32_t>(row_.value.value[0]);
        return rows_[row_.step.value[0] > 0 ? std::min(row, bound_) : std::max(row, bound_)];
    }
    void advance() { row_.advance(); }

private:
    ColorRows rows_;
    Gradient<1> row_;
    int32_t bound_;
};

// Whole texels; ends that were cut keep the caller's coordinates.
class BlendedTexel {
public:
    BlendedTexel(const LineWalk& walk, const Texels& texels, const LineTexCoords& coords) : texels_(texels) {
        const TexCoord &from = coords.vertex[walk.reversed], &to = coords.vertex[!walk.reversed];
        u_ = saturate<int32_t>(from.u);
        v_ = saturate<int32_t>(from.v);
        uStep_ = (saturate<int32_t>(to.u) - u_) / walk.length;
        vStep_ = (saturate<int32_t>(to.v) - v_) / walk.length;
    }
    Triple color() const { return texels_(u_, v_); }
    void advance() {
        u_ += uStep_;
        v_ += vStep_;
    }

private:
    Texels texels_;
    int64_t u_, v_, uStep_, vStep_;
};

// ---- Unlit; the lights are in lit_line_slots.cpp ----

struct Unlit {
    Triple lit(const Triple& surface) const { return surface; }
    void advance() {}
};

// ---- Paints, which supply packed pixels to the rasteriser ----

struct PackedColor {
    uint32_t packed;
    uint32_t pixel() const { return packed; }
    void advance() {}
};

template <class Surface, class Light>
struct Paint {
    Surface surface;
    Light light;
    const _TrueColorPixelInfo_tag& format;

    uint32_t pixel() const {
        const Triple color = light.lit(surface.color());
        return packPixelRGB(color.data(), format);
    }
    void advance() {
        surface.advance();
        light.advance();
    }
};
template <class Surface, class Light>
Paint(Surface, Light, const _TrueColorPixelInfo_tag&) -> Paint<Surface, Light>;

inline Triple vertexColor(const TriColorSet& colors, int vertex) {
    return {colors.red[vertex], colors.green[vertex], colors.blue[vertex]};
}

// Also returns false for a line within one pixel. Only drawLineFlat draws such a line, as a point.
inline bool prepareLine(const RenderBuffer& buffer, const TriVertex& a, const TriVertex& b, LineWalk& walk) {
    return prepareWalk(buffer, a, b, walk) && walk.length > 0;
}

inline bool isDrawn(const LineStylePattern& pattern) { return pattern.bits != 0 && pattern.period > 0; }

}  // namespace qv::zbuffer
