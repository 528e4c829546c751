// The numbers by which the host tells gsPlotFcn and gsPlotFcnSwitch (gateways.h) which command is meant.
#pragma once

namespace qv {

enum PlotFunction {
    lowLevelLine = 515,
    lowLevelPatch = 518,
    plainPlot = 550,
    logLogPlot = 551,
    semiLogXPlot = 552,
    semiLogYPlot = 553,
    plot3D = 554,
    filledPolygons = 555,
    filledPolygons3D = 556
};

}  // namespace qv
