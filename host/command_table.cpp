// The library's commands under the names that users know. Those of its gateway table are bound by position, and the
// others are exported functions.
#include "host/host.h"
#include "include/gateways.h"
#include "include/library.h"
#include "include/plot_functions.h"

namespace program {
namespace {

// The name on the left is what scripts call, and it need not resemble the function: getframe runs
// qvGetframeNew, and qvconvertunits runs qvConvertUnitsV7.
const Command libraryCommands[] = {
    {"get", qvGet},
    {"set", qvSet},
    {"findobj", qvFindobj},
    {"copyobj", qvCopyobj},
    {"figure", qvFigure},
    {"axes", qvAxes},
    {"text", qvText},
    {"light", qvLight},
    {"rectangle", qvRectangle},
    {"surface", qvSurface},
    {"image", qvImage},
    {"qvgroup", qvGroup},
    {"qvtransform", qvTransform},
    {"getframe", qvGetframeNew},
    {"hcreate", qvHcreate},
    {"hregister", qvHregister},
    {"qvconvertunits", qvConvertUnitsV7},
    {"qvsubplotlayout", qvSubplotLayout},
    {"qvsubplotlayoutinvalid", qvSubplotLayoutInvalid},
};

// A command is a plain function without room for an extra argument, so the mode is a template
// argument. Each mode thus yields a function of its own, and isappdata reaches getSetAppData with
// isAppData.
template <int mode>
void appData(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    getSetAppData(nlhs, plhs, nrhs, prhs, mode);
}
constexpr Command appDataCommands[] = {{"getappdata", appData<getAppData>},
                                       {"setappdata", appData<setAppData>},
                                       {"isappdata", appData<isAppData>},
                                       {"rmappdata", appData<removeAppData>}};

// Again one function for each kind of plot. These commands go through gsPlotFcnSwitch, whereas
// those in the next table call gsPlotFcn directly.
template <qv::PlotFunction function>
void plotSwitch(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    gsPlotFcnSwitch(true, nlhs, plhs, function, nrhs, prhs);
}
constexpr Command plotSwitchCommands[] = {{"plot", plotSwitch<qv::plainPlot>},
                                          {"loglog", plotSwitch<qv::logLogPlot>},
                                          {"semilogx", plotSwitch<qv::semiLogXPlot>},
                                          {"semilogy", plotSwitch<qv::semiLogYPlot>},
                                          {"plot3", plotSwitch<qv::plot3D>}};

template <qv::PlotFunction function>
void plotDirect(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    gsPlotFcn(nlhs, plhs, function, nrhs, prhs);
}
constexpr Command plotDirectCommands[] = {{"line", plotDirect<qv::lowLevelLine>},
                                          {"patch", plotDirect<qv::lowLevelPatch>},
                                          {"fillpoly", plotDirect<qv::filledPolygons>},
                                          {"fillpoly3", plotDirect<qv::filledPolygons3D>}};

}  // namespace

// Initializes the library before its gateway table is queried, then registers the gateways and
// after them the four tables above.
void startLibrary() {
    qvInitialize(1);
    const GatewayTable* table = QueryXZFcnTable_qv();
    // Names and gateways are matched by their index alone. builtinGatewayNames must therefore keep
    // the order of the library's table and have at least `count` entries. A name inserted at index
    // 5 would bind itself and all later names to the wrong functions, without any error here.
    for (int slot = 0; slot < table->count; ++slot)
        inRegisterFunction(builtinGatewayNames[slot], table->gateways[slot]);
    registerCommands(libraryCommands);
    registerCommands(appDataCommands);
    registerCommands(plotSwitchCommands);
    registerCommands(plotDirectCommands);
}

}  // namespace program
