// Starting and ending the library, its feature switches and its table of commands.
#pragma once

#include "include/export.h"
#include "platform/core/core.h"

// The 43 commands that the host binds by position; the order stands in gateways/builtin_table.cpp.
struct GatewayTable {
    dqGateway* gateways;
    uint32_t identification[2];
    int count;
};

QV_EXPORT void qvInitialize(int version);  // once; 1 is the graphics version in use
QV_EXPORT int qvGetVersion();
QV_EXPORT int qvGetDefaultVersion();
QV_EXPORT const GatewayTable* QueryXZFcnTable_qv();
QV_EXPORT dqGateway* QueryXZFcns_qv();  // the table's gateways alone
bool qvIsShuttingDown();

namespace qv {
// A command of the table, from the module that has it. Slots that nobody fills raise a clear error.
class GatewaySlot {
public:
    GatewaySlot(int slot, dqGateway gateway);
};
// What a feature switch does, from the module that has it: a function that hears of new values, or a command that
// answers for the switch. The switches themselves stand in feature_switches.cpp.
class SwitchBehaviour {
public:
    SwitchBehaviour(const char* name, void (*changed)(int), dqGateway gateway = nullptr);
};

// The steps of qvInitialize that have files of their own
void registerFeatureSwitches();
void registerShutdownParticipant();
}  // namespace qv
