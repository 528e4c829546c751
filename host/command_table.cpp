// The library's commands under the names that users know. 43 of them come as a table and are bound by
// position, the others have an entry of their own.
#include "host/host.h"
#include "object_model/startup/library_startup.h"

using dqGatewayFunction = void(int, dqArray_tag**, int, dqArray_tag**);

// Each in its module of the library. One that is not linked is null, and its command is unknown.
#define LIBRARY_COMMAND extern __attribute__((weak)) dqGatewayFunction
LIBRARY_COMMAND qvGet, qvSet, qvFindobj, qvCopyobj, qvFigure, qvAxes, qvText, qvLight, qvRectangle, qvSurface, qvImage,
    qvGroup, qvTransform, qvGetframeNew, qvHcreate, qvHregister, qvConvertUnitsV7, qvSubplotLayout,
    qvSubplotLayoutInvalid;
__attribute__((weak)) void qvInitialize(int version);
__attribute__((weak)) const GatewayTable* QueryXZFcnTable_qv();
__attribute__((weak)) void getSetAppData(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs, int mode);
__attribute__((weak)) void gsPlotFcnSwitch(bool useSeries, int nlhs, dqArray_tag** plhs, int fcn, int nrhs,
                                           dqArray_tag** prhs);
extern "C" __attribute__((weak)) void gsPlotFcn(int nlhs, dqArray_tag** plhs, int fcn, int nrhs, dqArray_tag** prhs);

namespace program {
namespace {

// By position in the library's table.
// clang-format off
constexpr const char* tableNames[] = {
    "contourc", "contourc", "uiopenfile", "uisavefile", "uichoosedir", "capturescreen", "movie",
    "frame2im", "im2frame",
    "uisetcolor", "uisetfont", "terminal", "dragrect", "hittest", "rbbox", "nodynamics",
    "waitforbuttonpress", "drawnow", "selectmoveresize", "dictionaryhandle",
    "uicontainer", "uicontextmenu", "uicontrol", "call_callback", "uiflowcontainer", "uigridcontainer",
    "uijavacontainer", "uimenu", "uimenufcn", "uipanel",
    "uipushtool", "uisplittool", "uitable", "uitogglesplittool", "uitoggletool", "uitoolbar",
    "handle2struct", "struct2handle", "sendcloserequest", "waitfor", "ishandle", "reset", "delete",
};
// clang-format on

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

template <int mode>
void appData(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    getSetAppData(nlhs, plhs, nrhs, prhs, mode);
}
constexpr Command appDataCommands[] = {
    {"getappdata", appData<0>}, {"setappdata", appData<1>}, {"isappdata", appData<2>}, {"rmappdata", appData<3>}};

template <int function>
void plotSwitch(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    gsPlotFcnSwitch(true, nlhs, plhs, function, nrhs, prhs);
}
constexpr Command plotSwitchCommands[] = {{"plot", plotSwitch<550>},
                                          {"loglog", plotSwitch<551>},
                                          {"semilogx", plotSwitch<552>},
                                          {"semilogy", plotSwitch<553>},
                                          {"plot3", plotSwitch<554>}};

template <int function>
void plotDirect(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    gsPlotFcn(nlhs, plhs, function, nrhs, prhs);
}
constexpr Command plotDirectCommands[] = {{"line", plotDirect<515>},
                                          {"patch", plotDirect<518>},
                                          {"fillpoly", plotDirect<555>},
                                          {"fillpoly3", plotDirect<556>}};

}  // namespace

void startLibrary() {
    if (!qvInitialize) return;
    qvInitialize(1);
    const GatewayTable* table = QueryXZFcnTable_qv();
    for (int slot = 0; slot < table->count && slot < int(std::size(tableNames)); ++slot)
        if (table->gateways[slot]) inRegisterFunction(tableNames[slot], table->gateways[slot]);
    registerCommands(libraryCommands);
    if (getSetAppData) registerCommands(appDataCommands);
    if (gsPlotFcnSwitch) registerCommands(plotSwitchCommands);
    if (gsPlotFcn) registerCommands(plotDirectCommands);
}

}  // namespace program
