// The orientation of the axes on screen. The rules match the automatic camera: at an elevation beyond 90 degrees the
// box is upside down.
#include "axes/screen_orientation.h"

#include <cmath>
#include <cstdlib>

#include "axes/axes_data.h"

namespace qv::axes {
namespace {

bool axis_x_on_top(const AxesData& axes) { return axes.xAxisLocation == X_AXIS_TOP; }
bool axis_y_on_right(const AxesData& axes) { return axes.yAxisLocation == Y_AXIS_RIGHT; }

int wholeDegrees(double angle) {
    double degrees = std::fmod(std::floor(angle), 360);
    if (!std::isfinite(degrees)) return 0;
    if (degrees <= -180) degrees += 360;
    if (degrees >= 181) degrees -= 360;
    return static_cast<int>(degrees);
}

// Whether the tick marks of the z axis point along x rather than y.
bool zAxisFollowsX(const ViewAngles& view) {
    int az = view.azimuth, el = view.elevation;
    return (((az >= 0 && az <= 89) || az == 180) && el >= 0) || (az >= -89 && az <= 0 && el <= 0) ||
           (az < -90 && el > 0) || (az > 90 && el < 0);
}

bool highX2D(const ViewAngles& v) {
    return v.azimuth == 180 || (v.elevation == -90 && v.azimuth == -90) || (v.elevation == 90 && v.azimuth == 90);
}

bool highY2D(const ViewAngles& v) {
    return v.azimuth == -90 || (v.azimuth == 180 && v.elevation == 90) || (v.azimuth == 0 && v.elevation == -90);
}

Intercepts intercepts3D(const ViewAngles& v, int axis) {
    int az = v.azimuth, el = v.elevation;
    bool highZ = std::abs(el) > 89;
    switch (axis) {
        case DIM_X:
            return {{false, el < 0 ? az >= -89 && az <= 90 : az < -90 || az > 89, highZ}};
        case DIM_Y:
            return {{el >= 0 ? az >= 0 && az <= 179 : az <= 0, false, highZ}};
        default:
            return {{std::abs(az) >= 91 || (az == -90 && el < 0) || (az == 90 && el > 0),
                     az < 0 || (az == 0 && el < 0) || (az == 180 && el > 0), false}};
    }
}

}  // namespace

ViewAngles viewAngles(double azimuth, double elevation, bool flat, bool xOnTop, bool yOnRight) {
    return {wholeDegrees(azimuth), wholeDegrees(elevation), flat, flat && xOnTop, flat && yOnRight};
}

ViewAngles ViewAngles::of(const GObject_tag* axes) {
    const AxesData& data = axesDataOf(axes);
    return viewAngles(data.view[0], data.view[1], data.dimension == 2, axis_x_on_top(data), axis_y_on_right(data));
}

bool isVertical(const ViewAngles& v, int axis) {
    if (!v.flat) return false;
    bool alongZ = std::abs(v.elevation) == 90, quarterTurn = std::abs(v.azimuth) == 90;
    if (axis == DIM_Z) return v.elevation == 0 || std::abs(v.elevation) == 180;
    return alongZ && quarterTurn == (axis == DIM_X);
}

bool isHorizontal(const ViewAngles& v, int axis) {
    return v.flat && axis != DIM_Z && (std::abs(v.azimuth) == 90) == (axis == DIM_Y);
}

bool isOnFarSide(const ViewAngles& v, int axis) { return (axis == DIM_X && v.xOnTop) || (axis == DIM_Y && v.yOnRight); }

Intercepts mainAxisIntercepts(const ViewAngles& v, int axis) {
    if (!v.flat) return intercepts3D(v, axis);
    Intercepts i{{highX2D(v), highY2D(v), v.elevation == 180}};
    if (isOnFarSide(v, axis)) {
        i.at[1 - axis] = !i.at[1 - axis];
        i.at[DIM_Z] = !i.at[DIM_Z];
    }
    return i;
}

int tickDirectionDimension(const ViewAngles& v, int axis) {
    if (axis != DIM_Z) return std::abs(v.elevation) <= 5 || std::abs(v.elevation) >= 175 ? DIM_Z : 1 - axis;
    bool quarterTurns = v.azimuth % 90 == 0;
    if (zAxisFollowsX(v)) return v.xOnTop && !quarterTurns ? DIM_Y : DIM_X;
    return v.yOnRight && !quarterTurns ? DIM_X : DIM_Y;
}

int tickBendDimension(const ViewAngles& v, int axis) {
    int el = v.elevation;
    bool flipped = (el >= 91 && el <= 179) || (el >= -89 && el <= -1);
    if (axis == DIM_Z) return zAxisFollowsX(v) == flipped ? DIM_Y : DIM_X;
    int bend = el == 180 ? DIM_Z : 1 - axis;
    return flipped ? thirdDimension(axis, bend) : bend;
}

}  // namespace qv::axes

bool axis_is_vertical_on_screen(GObject_tag* axes, int axis) {
    return qv::axes::isVertical(qv::axes::ViewAngles::of(axes), axis);
}
bool axis_is_horizontal_on_screen(GObject_tag* axes, int axis) {
    return qv::axes::isHorizontal(qv::axes::ViewAngles::of(axes), axis);
}
