// What an axes draws of itself: the faces and edges of the plot box, grid lines, tick marks and their labels.
// Everything was placed by the update pass; here it is decided what shows, for both renderers.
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

void drawFrontBoxEdges(const AxisRenderData&, DecorationSurface&);  // of a 3-D view, after its children

}  // namespace qv::axes
