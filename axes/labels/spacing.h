// Keeps the texts around an axes apart, so that each can be read.
#pragma once

#include "axes/axis_render_data.h"

namespace qv::axes {

zkrect tickLabelBox(const AxisRenderData&, int axis, int k);  // of tick k in range; without width when none shows

// Where two axes meet, so can their labels: those of the steeper one move. An axis that is too short for its automatic
// labels shows some of them. To be called once all axes have their labels.
void separateTickLabels(AxisRenderData&, WinRec*, int axis);

// How far a text has to move in a direction until it stands clear of all tick labels and "x 10" factors. Not at all
// when that is too far.
Spoint2 wayFromTickLabels(const AxisRenderData&, const zkrect& text, double dx, double dy);

}  // namespace qv::axes
