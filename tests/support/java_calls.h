// Records the calls of Java methods, for tests of what a peer is sent and in which order.
#pragma once

#include <set>
#include <string>

#include "platform/java/bridge.h"
#include "tests/support/test_host.h"

// Runs the script and returns those of its calls whose names are among the given ones, separated by blanks.
inline std::string javaCallsOf(const std::string& script, const std::set<std::string>& names) {
    static std::vector<std::string> seen;
    seen.clear();
    xzjObserve([](const char* method, const char*) { seen.push_back(method); });
    host().run(script);
    xzjObserve(nullptr);
    std::string calls;
    for (const std::string& method : seen)
        if (names.contains(method)) calls += (calls.empty() ? "" : " ") + method;
    return calls;
}
