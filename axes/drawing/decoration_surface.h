// The target of an axes' decorations: the figure's window for the painters, or a depth buffer. decorations.cpp decides
// what is drawn, and a surface turns it into pixels.
#pragma once

#include <memory>
#include <span>

#include "axes/axis_render_data.h"

struct RenderBuffer;

namespace qv::axes {

// The depths behind and in front of everything else.
constexpr double backDepth = 2147483647, frontDepth = 0;

class DecorationSurface {
public:
    virtual ~DecorationSurface() = default;

    enum class Pen {
        outline,   // box edges, axis lines and tick marks: solid, the axes' LineWidth
        grid,      // GridLineStyle, two thirds of the width
        minorGrid  // MinorGridLineStyle
    };
    virtual void useColor(const Color_tag&) = 0;  // for the following calls; the caller keeps it alive
    virtual void drawFace(std::span<const Real_point3> outline) = 0;  // filled, and convex
    virtual void drawLine(Pen, std::span<const PlotBoxCorner> points) = 0;
    // The origin is the left end of the baseline. Texts lie behind everything else.
    virtual void drawText(dqFont&, Spoint2 origin, const char* text) = 0;

    // The differences between the two surfaces.
    struct Traits {
        bool hasDepth;              // the depth test hides far edges, so all are drawn in one pass
        bool drawsGridOfShortAxes;  // also for axes without room for tick marks
    };
    virtual const Traits& traits() const = 0;
};

std::unique_ptr<DecorationSurface> windowDecorationSurface(GObject_tag* axes);
std::unique_ptr<DecorationSurface> bufferDecorationSurface(GObject_tag* axes, RenderBuffer*);

}  // namespace qv::axes
