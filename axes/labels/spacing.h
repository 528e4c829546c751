// Keeps the texts around an axes apart, so that each can be read.
#pragma once

#include "axes/axis_render_data.h"

namespace qv::axes {

zkrect tickLabelBox(const AxisRenderData&, int axis, int k);  // of tick k in range; empty if it has no label

// Where the labels of two axes collide at a corner, moves those of the steeper axis. Leaves out automatic labels that
// have no room. Call it after all axes have their labels.
void separateTickLabels(AxisRenderData&, WinRec*, int axis);

// Returns how far a text must move in a direction to clear all tick labels and "x 10" factors; zero if that is too far.
Spoint2 shiftClearOfTickLabels(const AxisRenderData&, const zkrect& text, double dx, double dy);

}  // namespace qv::axes
