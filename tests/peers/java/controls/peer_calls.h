// Notes the calls that the library makes of peers.
#pragma once

#include <string>

#include "tests/support/in_frame.h"

// The names of the methods that contain `part`, each followed by a blank, that were called while the script ran.
inline std::string peerCallsOf(const std::string& script, const char* part = "Control") {
    static std::string names, wanted;
    names.clear();
    wanted = part;
    xzjObserve([](const char* method, const char*) {
        if (std::string_view(method).find(wanted) != std::string_view::npos) names.append(method).append(" ");
    });
    host().run(script);
    xzjObserve(nullptr);
    return names;
}
