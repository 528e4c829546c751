// Draws the decorations of an axes into the window of its figure.
#include "axes/drawing/decoration_surface.h"
#include "include/internal/figure_services.h"
#include "platform/window/drawing/far_points.h"

namespace qv::axes {
namespace {

Real_point3 pixelOf(const PlotBoxCorner& p) { return {p.x, p.y, 0}; }

class WindowSurface : public DecorationSurface {
public:
    explicit WindowSurface(GObject_tag* axes) : axes_(axesDataOf(axes)), window_(gf_window(get_parent_figure(axes))) {
        // drawText() sets neither alignment nor rotation. It relies on these for its origin, the
        // left end of the baseline.
        wm_SetTextAlignment(window_, H_LEFT, V_BASELINE);
        wm_SetTextRotation(window_, 0);
    }
    // Leaves a solid line of full width in the window, whichever pen came last. This reads axes_,
    // so the records must outlive the surface.
    ~WindowSurface() override { use(Pen::outline); }

    void useColor(const Color_tag& color) override { wm_SetFGColorPtr(window_, &color); }

    // The outline is open and must not be empty: its first corner is repeated to close the edge,
    // so 4 corners give a line through 5 points. The outline pen is chosen first, or the edge
    // could get the dashes of a grid line drawn before.
    void drawFace(std::span<const Real_point3> outline) override {
        use(Pen::outline);
        std::vector<Spoint2> shown = drawnPolygon(outline);
        const Polygon2 face{shown.data(), int(shown.size())};
        wm_PaintPoly(window_, &face);
        std::vector<Real_point3> closed(outline.begin(), outline.end());
        closed.push_back(outline[0]);
        wm_PolyLineRP3(window_, closed.data(), int(closed.size()));  // fills leave out the last row and column
    }

    void drawLine(Pen pen, std::span<const PlotBoxCorner> points) override {
        use(pen);
        // A run of n points gives n - 1 separate lines, a single point none.
        for (size_t i = 1; i < points.size(); ++i) {  // each begins its dashes anew
            const Real_point3 ends[] = {pixelOf(points[i - 1]), pixelOf(points[i])};
            wm_PolyLineRP3(window_, ends, 2);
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
    // Sets style and width together, so nothing of the previous pen remains. Both grid pens have
    // two thirds of the outline's width: 3 gives 2.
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
