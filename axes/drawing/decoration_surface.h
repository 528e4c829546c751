// Where an axes draws its own lines, faces and texts: the figure's window for the painters, a depth buffer
// for the other renderer. What is drawn is decided once, in decorations.cpp; how it reaches the pixels
// is decided here.
#pragma once

#include <memory>
#include <span>

#include "axes/axis_render_data.h"

struct RenderBuffer;

namespace qv::axes {

// Depths of what lies behind and before everything else.
constexpr double farthestDepth = 2147483647, nearestDepth = 0;

class DecorationSurface {
public:
    virtual ~DecorationSurface() = default;

    enum class Pen {
        outline,   // box edges, axis lines and tick marks: solid, the axes' LineWidth
        grid,      // GridLineStyle, two thirds of the width
        minorGrid  // MinorGridLineStyle
    };
    virtual void useColor(const Color_tag&) = 0;                           // for what follows; kept by the caller
    virtual void drawFace(std::span<const PlotBoxCorner, 4> corners) = 0;  // filled
    virtual void drawLine(Pen, std::span<const PlotBoxCorner> points) = 0;
    // From the left end of the baseline, behind everything else
    virtual void drawText(dqFont&, Spoint2 origin, const char* text) = 0;

    // In which the two differ.
    struct Traits {
        bool hasDepth;              // edges behind others hide themselves, so all are drawn at once
        bool drawsGridOfShortAxes;  // also for axes without room for tick marks
    };
    virtual const Traits& traits() const = 0;
};

std::unique_ptr<DecorationSurface> windowDecorationSurface(GObject_tag* axes);
std::unique_ptr<DecorationSurface> bufferDecorationSurface(GObject_tag* axes, RenderBuffer*);

}  // namespace qv::axes
