// Draws the decorations of an axes into the depth buffer.
#include "axes/axes_data.h"
#include "axes/drawing/decoration_surface.h"
#include "include/internal/figure_services.h"
#include "include/internal/render_services.h"
#include "platform/core/saturate.h"

namespace qv::axes {
namespace {

TriVertex vertexOf(const PlotBoxCorner& p) { return {p.x, p.y, p.depth}; }

class BufferSurface : public DecorationSurface {
public:
    BufferSurface(GObject_tag* axes, RenderBuffer* buffer)
        : axes_(axes), window_(gf_window(get_parent_figure(axes))), buffer_(buffer) {
        RenderBufferSetClipRect(buffer, nullptr);
        wm_SetTextAlignment(window_, H_LEFT, V_BASELINE);
        wm_SetTextRotation(window_, 0);
        const double pixels = axesDataOf(axes).lineWidth * wm_PixelsPerPoint(window_);
        outlineWidth_ = saturate<int16_t>(pixels);
        gridWidth_ = saturate<int16_t>(pixels * 2 / 3);
    }

    void useColor(const Color_tag& color) override { color_ = &color; }

    void drawFace(std::span<const PlotBoxCorner, 4> corners) override {
        const TriVertex v[4] = {vertexOf(corners[0]), vertexOf(corners[1]), vertexOf(corners[2]), vertexOf(corners[3])};
        buffer_->drawTriangleFlat(buffer_, &v[0], &v[1], &v[2], &color_->red);
        buffer_->drawTriangleFlat(buffer_, &v[0], &v[2], &v[3], &color_->red);
        for (int i = 0; i < 4; ++i)  // fills leave out the last row and column
            buffer_->drawLineFlat(buffer_, &v[i], &v[(i + 1) % 4], &color_->red, outlineWidth_);
    }

    void drawLine(Pen pen, std::span<const PlotBoxCorner> points) override {
        const int style = pen == Pen::grid        ? axesDataOf(axes_).gridLineStyle
                          : pen == Pen::minorGrid ? axesDataOf(axes_).minorGridLineStyle
                                                  : LINE_SOLID;
        if (style == LINE_NONE) return;
        buffer_->resetLineStyle(buffer_);  // aligns the dots of neighbouring lines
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
        const TriVertex place{double(origin.x), double(origin.y), backDepth};
        buffer_->drawTextBitmap(buffer_, &place, bitmap, &color_->red);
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
