// How a plot command leaves an axes that it has cleared for its lines: view, box and scales.
#pragma once

#include "object_model/object_ref.h"

namespace qv::commands {

enum PlotFunction {
    lowLevelLine = 515,
    lowLevelPatch = 518,
    plainPlot = 550,
    logLogPlot,
    semiLogXPlot,
    semiLogYPlot,
    plot3D,
    filledPolygons,
    filledPolygons3D
};

void setUpAxes(const ObjectRef& axes, int plotFunction);

}  // namespace qv::commands
