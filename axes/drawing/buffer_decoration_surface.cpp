// Draws the decorations of an axes into the depth buffer.
#include <vector>

#include "axes/axes_data.h"
#include "axes/drawing/decoration_surface.h"
#include "include/internal/figure_services.h"
#include "include/internal/render_services.h"
#include "platform/core/saturate.h"

namespace qv::axes {
namespace {

// Draws the faces, lines and texts of the decorations through the function pointers of a render
// buffer. The surface keeps only a pointer to the current color, so useColor must come before the
// first drawing call, and the color must outlive the calls that use it. Faces and lines carry the
// depth of their own points. Texts take a detour: the window turns the string into a bitmap, which
// then goes into the buffer at a fixed depth.
TriVertex vertexOf(const PlotBoxCorner& p) { return {p.x, p.y, p.depth}; }

class BufferSurface : public DecorationSurface {
public:
    BufferSurface(GObject_tag* axes, RenderBuffer* buffer)
        : axes_(axes), window_(gf_window(get_parent_figure(axes))), buffer_(buffer) {
        RenderBufferSetClipRect(buffer, nullptr);
        // drawText sets only the font, so alignment and rotation are settled here for all texts.
        wm_SetTextAlignment(window_, H_LEFT, V_BASELINE);
        wm_SetTextRotation(window_, 0);
        const double pixels = axesDataOf(axes).lineWidth * wm_PixelsPerPoint(window_);
        outlineWidth_ = saturate<int16_t>(pixels);
        // Grid lines get two thirds of the outline width: 3 pixels become 2.
        gridWidth_ = saturate<int16_t>(pixels * 2 / 3);
    }

    void useColor(const Color_tag& color) override { color_ = &color; }

    void drawFace(std::span<const Real_point3> outline) override {
        std::vector<TriVertex> v;
        for (const Real_point3& p : outline) v.push_back({p.x, p.y, p.z});
        // A fan around the first point: four points give the triangles 0, 1, 2 and 0, 2, 3. This
        // fills convex outlines correctly; fewer than three points fill nothing.
        for (size_t i = 2; i < v.size(); ++i) buffer_->drawTriangleFlat(buffer_, &v[0], &v[i - 1], &v[i], &color_->red);
        for (size_t i = 0; i < v.size(); ++i)  // fills leave out the last row and column
            buffer_->drawLineFlat(buffer_, &v[i], &v[(i + 1) % v.size()], &color_->red, outlineWidth_);
    }

    void drawLine(Pen pen, std::span<const PlotBoxCorner> points) override {
        const int style = pen == Pen::grid        ? axesDataOf(axes_).gridLineStyle
                          : pen == Pen::minorGrid ? axesDataOf(axes_).minorGridLineStyle
                                                  : LINE_SOLID;
        if (style == LINE_NONE) return;
        // Once for each call, not for each segment, so the pattern is not restarted here at the
        // inner points of a line.
        buffer_->resetLineStyle(buffer_);  // aligns the dots of neighbouring lines
        // Starting at 1 makes an empty or single-point list draw nothing.
        for (size_t i = 1; i < points.size(); ++i) {
            const TriVertex a = vertexOf(points[i - 1]), b = vertexOf(points[i]);
            if (pen == Pen::outline)
                buffer_->drawLineFlat(buffer_, &a, &b, &color_->red, outlineWidth_);
            else
                buffer_->drawLineStyled(buffer_, &a, &b, &lineStylePatterns[style], &color_->red, nullptr, gridWidth_);
        }
    }

    void drawText(dqFont& font, Spoint2 origin, const char* text) override {
        wm_SetWindowFont(window_, &font);
        Bump_tag* bitmap = wm_DrawStringIntoBitmap(window_, text, 0);
        if (!bitmap) return;
        // The origin has no depth of its own, so every text gets backDepth.
        const TriVertex place{double(origin.x), double(origin.y), backDepth};
        buffer_->drawTextBitmap(buffer_, &place, bitmap, &color_->red);
        // The bitmap belongs to this call and is needed only until it has been drawn.
        DestroyBump(bitmap);
    }

    const Traits& traits() const override {
        static constexpr Traits own{.hasDepth = true, .drawsGridOfShortAxes = false};
        return own;
    }

private:
    GObject_tag* axes_;
    WinRec* window_;
    RenderBuffer* buffer_;
    const Color_tag* color_ = nullptr;
    int16_t outlineWidth_, gridWidth_;
};

}  // namespace

std::unique_ptr<DecorationSurface> bufferDecorationSurface(GObject_tag* axes, RenderBuffer* buffer) {
    return std::make_unique<BufferSurface>(axes, buffer);
}

}  // namespace qv::axes
