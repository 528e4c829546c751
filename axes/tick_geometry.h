// Tick marks and grid lines in pixels, and the measures of axes on screen.
#pragma once

#include <vector>

#include "axes/axis_render_data.h"

namespace qv::axes {

// The places of a tick's eight points.
enum TickPoint {
    tickBase,
    tickTip,
    oppositeBase,
    oppositeTip,
    gridBend,
    gridEnd,
    labelAnchor,
    labelCorner,
    pointsPerTick
};
constexpr int minorTicksPerInterval = 9;

void computeMainAxesIntercepts(AxisRenderData&);

// Places of all tick values along the axis: 0 low limit, 1 high limit; NaN where a log axis has none.
std::vector<double> computeNormalizedTicks(const AxisRenderData&, int axis);
void computeTickGeometry(AxisRenderData&, int axis, const std::vector<double>& normalized, double pixelsPerInch);
void computeMinorTicks(AxisRenderData&, WinRec*, int axis, const std::vector<double>& normalized);

// Pixel length of the cube's sides as seen, relative to the longest.
struct ScreenLengths {
    double longest;
    double relative[3];
};
ScreenLengths axisPixelLengths(const AxisRenderData&);

int sixteenthInch(WinRec*);                                               // in pixels, the unit of small distances
bool isAxisDrawable(const AxisRenderData&, int axis, int sixteenthInch);  // has room for ticks and labels
bool isPointOnAxis(const AxisRenderData&, int axis, Spoint2);             // within the line on which the axis is drawn
// At 0 lies the low end, at 1 the high one, for axes that run forward.
Spoint2 pixelOnAxis(const AxisRenderData&, int axis, double at);

}  // namespace qv::axes
