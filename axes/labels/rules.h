// Decides on which side of an axis its label and its "x 10" factor lie. See placement.cpp for the texts themselves.
#pragma once

#include "axes/axis_render_data.h"
#include "axes/screen_orientation.h"

namespace qv::axes {

enum class LabelPlace {
    below,    // the axis lies across the screen
    beside,   // it runs up the screen, or into it
    offset,   // a slanted x or y axis: at a distance from its middle
    besideZ,  // the z axis of a 3-D view
    hidden    // seen end-on
};
LabelPlace labelPlace(const ViewAngles&, int axis);

// The end of each axis, 0 or 1, that carries its factor. The label of a slanted axis lies towards the other end.
struct AxisEnds {
    int at[axisCount];
};
AxisEnds labelEndChoice(const AxisRenderData&, const ViewAngles&);

// Returns the centre of the label of a slanted x or y axis.
Real_point3 labelOffset3D(const AxisRenderData&, const ViewAngles&, int axis, Spoint2 anchor);

}  // namespace qv::axes
