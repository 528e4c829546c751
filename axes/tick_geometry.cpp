// Tick marks and grid lines: points in the unit cube, mapped to pixels.
#include "axes/tick_geometry.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>

#include "axes/mapping/data_mapping.h"
#include "axes/properties/accessors.h"
#include "axes/screen_orientation.h"
#include "platform/geometry/dataspace.h"
#include "platform/window/window.h"

namespace qv::axes {
namespace {

struct CubePoint {
    double at[3];
};

Spoint2 pixelOf(const CubePoint& point, const NormToPixelInfo& info) {
    Spoint2 pixel;
    gs_normalized_to_pixel(&pixel, nullptr, point.at, info);
    return pixel;
}

Spoint2* newPixels(size_t count) {
    return static_cast<Spoint2*>(utOutOfMemoryCheck(utMalloc(std::max<size_t>(count, 1) * sizeof(Spoint2))));
}

CubePoint interceptsOf(const AxisRenderData& data, int axis) {
    const int* i = data.mainAxesIntercepts[axis];
    return {{double(i[0]), double(i[1]), double(i[2])}};
}

// The eight points of a tick at 0 on its axis.
struct TickShape {
    CubePoint points[pointsPerTick];

    TickShape(const AxisRenderData& data, int axis, double pixelsPerInch) {
        const AxesData& axes = axesDataOf(data.axes);
        const ViewAngles view = ViewAngles::of(data.axes);
        const ScreenLengths lengths = axisPixelLengths(data);
        const int direction = tickDirectionDimension(view, axis), across = thirdDimension(axis, direction);
        const int bend = tickBendDimension(view, axis), other = thirdDimension(axis, bend);
        const CubePoint base = interceptsOf(data, axis);
        const bool high = base.at[direction] != 0;

        constexpr double labelGapInches = 0.04;
        double gap = pixelsPerInch * labelGapInches / lengths.longest / lengths.relative[direction];
        double length = get_axis_ticklength(data.axes) / lengths.relative[direction];
        double labelDistance = gap + (axes.tickDir == TICKS_IN ? 0 : length);
        if (axes.tickDir == TICKS_IN) length = -length;
        double tip = high ? 1 + length : -length;

        std::fill_n(points, int(pointsPerTick), base);
        points[tickTip].at[direction] = tip;
        points[oppositeBase].at[direction] = high ? 0 : 1;
        points[oppositeTip].at[direction] = 1 - tip;
        // The grid line runs along two faces and bends at the edge between them.
        bool bendsLast = axis == DIM_Z || isOnFarSide(view, axis);
        int first = bendsLast ? other : bend;
        points[gridBend].at[first] = 1 - base.at[first];
        points[gridEnd].at[direction] = high ? 0 : 1;
        points[gridEnd].at[across] = 1 - base.at[across];
        points[labelAnchor].at[direction] = high ? 1 + labelDistance : -labelDistance;
        points[labelCorner] = points[labelAnchor];
    }
};

}  // namespace

void computeMainAxesIntercepts(AxisRenderData& data) {
    const ViewAngles view = ViewAngles::of(data.axes);
    const int* direction = axesDataOf(data.axes).direction;
    for (int axis = 0; axis < axisCount; ++axis) {
        Intercepts forward = mainAxisIntercepts(view, axis);
        for (int i = 0; i < axisCount; ++i)
            data.mainAxesIntercepts[axis][i] = forward.at[i] != (direction[i] == DIRECTION_REVERSE);
        const int outwards = tickDirectionDimension(view, axis);
        std::fill_n(data.axisCorner[axis], axisCount, 0);
        data.axisCorner[axis][outwards] = data.mainAxesIntercepts[axis][outwards] ? 1 : -1;
    }
}

std::vector<double> computeNormalizedTicks(const AxisRenderData& data, int axis) {
    const TickList* ticks = data.ticks[axis].get();
    std::vector<double> places(ticks ? ticks->count : 0);
    const bool log = axesDataOf(data.axes).scale[axis] == SCALE_LOG;
    const double* limits = data.renderLimits[axis];
    const gui_objects::Interval range = gui_objects::interval(limits[0], limits[1], log);
    for (size_t i = 0; i < places.size(); ++i) {
        double value = ticks->values[i];
        bool hasPlace = !log || (limits[1] > 0 ? value > 0 : value < 0);
        places[i] = hasPlace ? (gui_objects::interval(value, value, log).low - range.low) / range.length() : NAN;
    }
    return places;
}

void computeTickGeometry(AxisRenderData& data, int axis, const std::vector<double>& normalized, double pixelsPerInch) {
    TickShape shape(data, axis, pixelsPerInch);
    const NormToPixelInfo info = normToPixelInfo(data);
    const size_t count = std::max<int>(data.numTicksInRange[axis], 0);
    Spoint2* pixels = newPixels(count * pointsPerTick);
    for (size_t k = 0; k < count; ++k) {
        Spoint2* tick = pixels + k * pointsPerTick;
        for (int p = 0; p < pointsPerTick; ++p) {
            shape.points[p].at[axis] = normalized[data.offsetToGoodTick[axis] + k];
            tick[p] = seenPixel(data, info, shape.points[p].at);
        }
        // Its grid line may still be seen on the other side of the box.
        if (tick[tickBase].x == noPixel16) tick[labelAnchor] = tick[labelCorner] = tick[tickBase];
    }
    setPixels(data.tickPixels[axis], pixels);
}

ScreenLengths axisPixelLengths(const AxisRenderData& data) {
    const NormToPixelInfo info = normToPixelInfo(data);
    const Spoint2 origin = pixelOf({}, info);
    ScreenLengths lengths{0, {}};
    for (int i = 0; i < axisCount; ++i) {
        CubePoint unit{};
        unit.at[i] = 1;
        Spoint2 end = pixelOf(unit, info);
        double length = std::hypot(end.x - origin.x, end.y - origin.y);
        lengths.relative[i] = length > 0 ? length : 1;
        lengths.longest = std::max(lengths.longest, lengths.relative[i]);
    }
    for (double& length : lengths.relative) length /= lengths.longest;
    return lengths;
}

int sixteenthInch(WinRec* window) { return static_cast<int>(wm_PixelWidthPerIn(window) * 0.0625); }

bool isAxisDrawable(const AxisRenderData& data, int axis, int sixteenthInch) {
    const int count = data.numTicksInRange[axis];
    const Spoint2* ticks = data.tickPixels[axis];
    if (count > 1 && ticks) {
        const Spoint2 &first = ticks[tickBase], &last = ticks[(count - 1) * pointsPerTick + tickBase];
        const bool isSeen = first.x != noPixel16 || last.x != noPixel16;
        if (isSeen && std::abs(first.x - last.x) < sixteenthInch && std::abs(first.y - last.y) < sixteenthInch)
            return false;
    }
    const PlotBoxCorner &low = data.plotBoxCorners[0], &high = data.plotBoxCorners[4 >> axis];
    return sixteenthInch <= std::trunc(std::hypot(high.x - low.x, high.y - low.y));
}

Spoint2 seenPixel(const AxisRenderData& data, const NormToPixelInfo& info, const double* point) {
    Spoint2 pixel;
    double depth;
    gs_normalized_to_pixel(&pixel, &depth, point, info);
    const bool isPerspective = axesDataOf(data.axes).projection == PROJECTION_PERSPECTIVE;
    return isPerspective && depth < gui_objects::nearestDepth ? Spoint2{noPixel16, noPixel16} : pixel;
}

bool isAxisBehindCamera(const AxisRenderData& data, int axis, double at) {
    CubePoint point = interceptsOf(data, axis);
    point.at[axis] = at;
    return seenPixel(data, normToPixelInfo(data), point.at).x == noPixel16;
}

Spoint2 pixelOnAxis(const AxisRenderData& data, int axis, double at) {
    CubePoint point = interceptsOf(data, axis);
    point.at[axis] = at;
    return pixelOf(point, normToPixelInfo(data));
}

bool isPointOnAxis(const AxisRenderData& data, int axis, Spoint2 point) {
    Spoint2 a = pixelOnAxis(data, axis, 0), b = pixelOnAxis(data, axis, 1);
    // Towards an end behind the camera, whose place is mirrored, the axis leaves the screen on the other side.
    const auto leavingFrom = [](Spoint2 seen, Spoint2 mirrored) {
        const auto way = [](int from, int to) {
            return int16_t(from > to ? INT16_MAX : from < to ? -INT16_MAX : from);
        };
        return Spoint2{way(seen.x, mirrored.x), way(seen.y, mirrored.y)};
    };
    if (isAxisBehindCamera(data, axis, 0)) a = leavingFrom(b, a);
    if (isAxisBehindCamera(data, axis, 1)) b = leavingFrom(a, b);
    return point.x >= std::min(a.x, b.x) && point.x <= std::max(a.x, b.x) && point.y >= std::min(a.y, b.y) &&
           point.y <= std::max(a.y, b.y);
}

}  // namespace qv::axes
