// Rules that depend only on the view angles: the edges of the plot box that carry the axes, the directions of tick
// marks and grid lines, and the side of the labels.
#pragma once

struct GObject_tag;

namespace qv::axes {

// The view in whole degrees from -179 to 180, with the axis locations.
struct ViewAngles {
    int azimuth, elevation;
    bool flat;              // a 2-D view
    bool xOnTop, yOnRight;  // only in a flat view

    static ViewAngles of(const GObject_tag* axes);
};
ViewAngles viewAngles(double azimuth, double elevation, bool flat, bool xOnTop = false, bool yOnRight = false);

bool isVertical(const ViewAngles&, int axis);  // on screen; both false in a 3-D view
bool isHorizontal(const ViewAngles&, int axis);
bool isOnFarSide(const ViewAngles&, int axis);  // top or right in a flat view

// The edge of the unit cube on which an axis is drawn: 0 or 1 in each dimension, if no axis is reversed.
struct Intercepts {
    bool at[3];
};
Intercepts mainAxisIntercepts(const ViewAngles&, int axis);

constexpr int thirdDimension(int one, int another) { return 3 - one - another; }
int tickDirectionDimension(const ViewAngles&, int axis);
int tickBendDimension(const ViewAngles&, int axis);  // into which a grid line bends

}  // namespace qv::axes

bool axis_is_vertical_on_screen(GObject_tag* axes, int axis);
bool axis_is_horizontal_on_screen(GObject_tag* axes, int axis);
