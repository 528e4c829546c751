// The table of commands that the host binds by position. Modules put theirs in with a GatewaySlot.
//
//  0, 1 contour matrix        13 hittest                 26 uijavacontainer      39 waitfor
//  2 open file dialog         14 rbbox                   27 uimenu               40 ishandle
//  3 save file dialog         15 no dynamics             28 uimenufcn            41 reset
//  4 folder dialog            16 waitforbuttonpress      29 uipanel              42 delete
//  5 capture screen           17 drawnow                 30 uipushtool
//  6 play movie               18 select, move, resize    31 uisplittool
//  7 frame to image           19 handle of a             32 uitable
//  8 image to frame              dictionary object       33 uitogglesplittool
//  9 colour dialog            20 uicontainer             34 uitoggletool
// 10 font dialog              21 uicontextmenu           35 uitoolbar
// 11 terminal                 22 uicontrol               36 handle2struct
// 12 dragrect                 23 call a uicontrol's      37 struct2handle
//                                callback                38 close request
//                             24 uiflowcontainer
//                             25 uigridcontainer
#include <array>

#include "object_model/gateways/gateways.h"
#include "object_model/startup/library_startup.h"

namespace {

constexpr int slotCount = 43;

void notAvailable(int, dqArray_tag**, int, dqArray_tag**) {
    dqErrorMsgIdAndTxt("ZEVRA:qv:NotAvailable", "This command is not available yet.");
}
void terminalGateway(int, dqArray_tag**, int, dqArray_tag**) {
    dqErrorMsgIdAndTxt("ZEVRA:TerminalSupport", "Terminal mode is no longer supported");
}

// Made on first use: modules fill it while the library loads.
std::array<dqGateway, slotCount>& gateways() {
    static std::array<dqGateway, slotCount> all = [] {
        std::array<dqGateway, slotCount> made;
        made.fill(notAvailable);
        made[11] = terminalGateway;
        made[40] = qvIshandle;
        made[41] = resetBuiltin;
        made[42] = deleteBuiltin;
        return made;
    }();
    return all;
}

}  // namespace

qv::GatewaySlot::GatewaySlot(int slot, dqGateway gateway) { gateways().at(static_cast<size_t>(slot)) = gateway; }

dqGateway* QueryXZFcns_qv() { return gateways().data(); }

const GatewayTable* QueryXZFcnTable_qv() {
    static const GatewayTable table = {gateways().data(), {0x51560001, 1}, slotCount};
    return &table;
}
