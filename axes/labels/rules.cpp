/*
 * Derives from the view angles where the labels of the axes lie. Flat views, the z axis and views
 * along x or y give a fixed side. For a slanted x or y axis labelOffset3D sets the label at a
 * distance from an anchor, which the caller picks by labelEndChoice.
 */
#include "axes/labels/rules.h"

#include <cmath>
#include <cstdlib>
#include <numbers>

namespace qv::axes {

LabelPlace labelPlace(const ViewAngles& v, int axis) {
    if (v.flat) {
        if (isVertical(v, axis)) return LabelPlace::beside;
        return isHorizontal(v, axis) ? LabelPlace::below : LabelPlace::hidden;
    }
    if (axis == DIM_Z) return LabelPlace::besideZ;
    // At azimuth 0 the x axis lies across the screen and gets `below`; y runs into the screen and
    // gets `beside`, unless the elevation is 0 or 180.
    bool alongX = v.azimuth == 0 || v.azimuth == 180, alongY = std::abs(v.azimuth) == 90;
    if (v.elevation == 0 || v.elevation == 180 || (axis == DIM_X ? alongX : alongY)) return LabelPlace::below;
    return (axis == DIM_X ? alongY : alongX) ? LabelPlace::beside : LabelPlace::offset;
}

AxisEnds labelEndChoice(const AxisRenderData& data, const ViewAngles& view) {
    const auto& at = data.mainAxesIntercepts;
    const int follows = tickDirectionDimension(view, DIM_Z), other = 1 - follows;
    AxisEnds ends;
    ends.at[follows] = view.flat ? !at[DIM_Z][follows] : at[DIM_Z][follows];
    ends.at[other] = !at[follows][other];
    ends.at[DIM_Z] = !at[follows][DIM_Z];
    return ends;
}

Real_point3 labelOffset3D(const AxisRenderData& data, const ViewAngles& view, int axis, Spoint2 anchor) {
    // Directions in steps of 30 degrees, clockwise from the right, by quarters of azimuth and elevation.
    static constexpr int directions[4][4][2] = {
        {{4, 1}, {4, 1}, {2, 5}, {2, 5}},
        {{1, 4}, {1, 4}, {5, 2}, {5, 2}},
        {{4, 1}, {4, 1}, {2, 5}, {2, 5}},
        {{1, 5}, {1, 5}, {5, 1}, {5, 1}},
    };
    auto quarter = [](int degrees) { return (degrees < 0 ? degrees + 360 : degrees) / 90; };
    // Azimuth -37 and elevation 30 are in quarters 3 and 0: the x label lies at 30 degrees, to the
    // lower right, and the y label at 150, to the lower left.
    double angle = directions[quarter(view.azimuth)][quarter(view.elevation)][axis] * std::numbers::pi / 6;

    // On an ellipse around the anchor, wider than high.
    const zkrect& place = data.positionRect;
    double diagonal = std::hypot(place.right - place.left, place.bottom - place.top);
    double a = 0.12 * diagonal, b = 0.08 * diagonal, x = std::cos(angle), y = std::sin(angle);
    // Without a size this would divide zero by zero; the label then stays on its anchor.
    double radius = diagonal > 0 ? a * b / std::hypot(y * a, x * b) : 0;
    return {anchor.x + radius * x, anchor.y + radius * y, 0};
}

}  // namespace qv::axes
