// WidthLimits and HeightLimits: two properties [min max], in pixels, that an object has while it is a child of a
// uiflowcontainer.
#pragma once

#include "ui/containers/flow_layout.h"

class QBInterface;

void addFlowChildConstraintProperties(QBInterface* child);     // an existing property keeps its value
void removeFlowChildConstraintProperties(QBInterface* child);  // does nothing while the child is being restacked

namespace qv {
FlowLimits flowLimitsOf(QBInterface* child);  // the initial limits if it lacks the properties
}
