// Tick marks and grid lines in pixels, and the measures of axes on screen.
#pragma once

#include <vector>

#include "axes/axis_render_data.h"
#include "axes/mapping/data_mapping.h"

namespace qv::axes {

// The indices of a tick's eight points.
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

// Returns the position of each tick along the axis, from 0 at the low limit to 1 at the high one. A value that a log
// axis cannot show gives NaN.
std::vector<double> computeNormalizedTicks(const AxisRenderData&, int axis);
void computeTickGeometry(AxisRenderData&, int axis, const std::vector<double>& normalized, double pixelsPerInch);
void computeMinorTicks(AxisRenderData&, WinRec*, int axis, const std::vector<double>& normalized);

// The lengths of the plot box's sides on screen: the longest in pixels, and each relative to it.
struct ScreenLengths {
    double longest;
    double relative[3];
};
ScreenLengths axisPixelLengths(const AxisRenderData&);

// A point of the unit cube on the screen; noPixel16 if it lies behind the camera.
Spoint2 seenPixel(const AxisRenderData&, const NormToPixelInfo&, const double* point);

int sixteenthInch(WinRec*);                                               // in pixels, the unit of small distances
bool isAxisDrawable(const AxisRenderData&, int axis, int sixteenthInch);  // has room for ticks and labels
bool isPointOnAxis(const AxisRenderData&, int axis, Spoint2);             // within the line on which the axis is drawn
// `at` runs from 0 at the low limit to 1 at the high one.
Spoint2 pixelOnAxis(const AxisRenderData&, int axis, double at);
bool isAxisBehindCamera(const AxisRenderData&, int axis, double at);

}  // namespace qv::axes
