// WidthLimits and HeightLimits: two properties [min max], in pixels, that an object has while it lies in a
// uiflowcontainer.
#pragma once

#include "ui/containers/flow_layout.h"

class QBInterface;

void addFlowChildConstraintProperties(QBInterface* child);     // one that it has already keeps its value
void removeFlowChildConstraintProperties(QBInterface* child);  // not while it only changes its place among its siblings

namespace qv {
FlowLimits flowLimitsOf(QBInterface* child);  // the initial limits where it has none
}
