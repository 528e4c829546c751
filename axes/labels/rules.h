// On which side of an axis its label and its "x 10" factor stand. Pure decisions; the texts are placed
// elsewhere.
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

// The end of the x, y and z axis, 0 or 1, at which a factor stands. Labels of slanted axes keep away from it.
struct AxisEnds {
    int at[3];
};
AxisEnds labelEndChoice(const AxisRenderData&, const ViewAngles&);

// Where the label of a slanted x or y axis has its centre.
Real_point3 labelOffset3D(const AxisRenderData&, const ViewAngles&, int axis, Spoint2 anchor);

}  // namespace qv::axes
