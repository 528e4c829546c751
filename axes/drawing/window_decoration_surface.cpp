// Draws the decorations of an axes into the window of its figure.
#include "axes/drawing/decoration_surface.h"
#include "include/internal/figure_services.h"
#include "platform/core/saturate.h"

namespace qv::axes {
namespace {

Spoint2 pixelOf(const PlotBoxCorner& p) { return {saturate<int16_t>(p.x), saturate<int16_t>(p.y)}; }

class WindowSurface : public DecorationSurface {
public:
    explicit WindowSurface(GObject_tag* axes) : axes_(axesDataOf(axes)), window_(gf_window(get_parent_figure(axes))) {
        wm_SetTextAlignment(window_, H_LEFT, V_BASELINE);
        wm_SetTextRotation(window_, 0);
    }
    ~WindowSurface() override { use(Pen::outline); }

    void useColor(const Color_tag& color) override { wm_SetFGColorPtr(window_, &color); }

    void drawFace(std::span<const PlotBoxCorner, 4> corners) override {
        use(Pen::outline);
        Spoint2 points[5];
        for (int i = 0; i < 5; ++i) points[i] = pixelOf(corners[i % 4]);
        const Polygon2 face{points, 4}, outline{points, 5};
        wm_PaintPoly(window_, &face);
        wm_PolyLine(window_, &outline);  // fills leave out the last row and column
    }

    void drawLine(Pen pen, std::span<const PlotBoxCorner> points) override {
        use(pen);
        const Spoint2 start = pixelOf(points[0]);
        wm_MoveTo(window_, start.x, start.y);
        for (const PlotBoxCorner& point : points.subspan(1)) {
            const Spoint2 p = pixelOf(point);
            wm_LineTo(window_, p.x, p.y);
        }
    }

    void drawText(dqFont& font, Spoint2 origin, const char* text) override {
        wm_SetWindowFont(window_, &font);
        wm_MoveTo(window_, origin.x, origin.y);
        wm_DrawString(window_, text);
    }

    const Traits& traits() const override {
        static constexpr Traits own{.hasDepth = false, .drawsGridOfShortAxes = true};
        return own;
    }

private:
    void use(Pen pen) {
        const int type = pen == Pen::outline ? LINE_SOLID
                         : pen == Pen::grid  ? axes_.gridLineStyle
                                             : axes_.minorGridLineStyle;
        wm_SetLineType(window_, type);
        wm_SetLineWidth(window_, pen == Pen::outline ? axes_.lineWidth : 2 * axes_.lineWidth / 3);
    }

    const AxesData& axes_;
    WinRec* window_;
};

}  // namespace

std::unique_ptr<DecorationSurface> windowDecorationSurface(GObject_tag* axes) {
    return std::make_unique<WindowSurface>(axes);
}

}  // namespace qv::axes
