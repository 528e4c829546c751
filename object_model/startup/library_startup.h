// Starting and ending the library, its feature switches and its table of commands.
#pragma once

#include <string_view>

#include "include/library.h"
#include "platform/core/core.h"

bool qvIsShuttingDown();

namespace qv {
// A command of the table, from the module that has it.
class GatewaySlot {
public:
    struct Name {  // one of builtinGatewayNames; any other does not compile
        consteval Name(const char* name) : text(name) {
            for (const char* const* known = builtinGatewayNames; text != *known;) ++known;
        }
        std::string_view text;
    };
    GatewaySlot(Name name, dqGateway gateway);
};
// Adds behaviour to a feature switch from another module: a function that is notified of new values, or a gateway. The
// switches themselves are in feature_switches.cpp.
class SwitchBehaviour {
public:
    SwitchBehaviour(const char* name, void (*changed)(int), dqGateway gateway = nullptr);
};

// The steps of qvInitialize that have files of their own
void registerFeatureSwitches();
void registerShutdownParticipant();
}  // namespace qv
