// The decorations of an axes: the faces and edges of the plot box, grid lines, tick marks and their labels. The update
// pass has placed them; this file decides which are drawn, for both renderers.
#pragma once

#include "axes/drawing/decoration_surface.h"

namespace qv::axes {

void drawPlotBoxFaces(AxisRenderData&, DecorationSurface&);  // those behind the data, in the axes' Color

enum class DecorationLayer {
    behind,      // all of them, before the children are drawn
    background,  // only what stays behind the children even when Layer is "top"
    inFront      // the rest
};
void drawAxisDecorations(const AxisRenderData&, DecorationSurface&, DecorationLayer);

enum class BoxPass {
    back,  // the grid, the farther edges of the box and the axis lines; a part of drawAxisDecorations
    front  // the nearer edges, which the painters draw after the children of a 3-D view
};
void drawBoxAndGridLines(const AxisRenderData&, DecorationSurface&, BoxPass);

}  // namespace qv::axes
