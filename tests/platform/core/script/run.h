// Runs script text and returns what it printed, with the error that ended it.
#pragma once

#include <gtest/gtest.h>

#include <string>

#include "platform/core/core.h"

inline std::string printed(const std::string& script) {
    std::string text;
    utSetConsoleSink(&text);
    try {
        dqCallFrame frame;
        inRunText(script.c_str(), "test");
    } catch (const Tavrin::QException& error) {
        // Lines printed before the error stay in front of it, so the result also shows how far the
        // script came.
        text += "error " + std::string(error.identifier()) + ": " + error.what();
    }
    // The sink points at a local string and must be gone before the function returns. Exceptions
    // of other types would skip this line.
    utSetConsoleSink(nullptr);
    if (text.ends_with('\n')) text.pop_back();
    return text;
}

struct ScriptCase {
    const char* script;
    const char* expected;
};

template <size_t N>
void expectPrinted(const ScriptCase (&cases)[N]) {
    for (const ScriptCase& each : cases) EXPECT_EQ(printed(each.script), each.expected) << "for " << each.script;
}
