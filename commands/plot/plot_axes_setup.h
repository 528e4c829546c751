// How a plot command leaves an axes that it has cleared for its lines: view, box and scales.
#pragma once

#include "include/plot_functions.h"
#include "object_model/object_ref.h"

namespace qv::commands {

enum NextPlot { nextPlotAdd = 1, nextPlotReplace = 2 };

void setUpAxes(const ObjectRef& axes, int plotFunction);

}  // namespace qv::commands
