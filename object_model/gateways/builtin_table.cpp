// The table of commands that the host binds by position. Modules register their commands with a GatewaySlot.
#include <array>

#include "object_model/gateways/gateways.h"
#include "object_model/startup/library_startup.h"

namespace {

constexpr int slotCount = std::size(builtinGatewayNames);

void terminalGateway(int, dqArray_tag**, int, dqArray_tag**) {
    dqErrorMsgIdAndTxt("ZEVRA:TerminalSupport", "Terminal mode is no longer supported");
}

std::array<dqGateway, slotCount>& gateways() {
    static constinit std::array<dqGateway, slotCount> all{};  // modules fill it while the library loads
    return all;
}

const qv::GatewaySlot slots[] = {
    {"terminal", terminalGateway}, {"ishandle", qvIshandle}, {"reset", resetBuiltin}, {"delete", deleteBuiltin}};

}  // namespace

qv::GatewaySlot::GatewaySlot(Name name, dqGateway gateway) {
    for (int slot = 0; slot < slotCount; ++slot)
        if (name.text == builtinGatewayNames[slot]) gateways()[slot] = gateway;
}

dqGateway* QueryXZFcns_qv() { return gateways().data(); }

const GatewayTable* QueryXZFcnTable_qv() {
    static const GatewayTable table = {gateways().data(), {0x51560001, 1}, slotCount};
    return &table;
}
