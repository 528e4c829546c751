// What the tests of commands share: a small figure, and tables of scripts with their values or errors.
#pragma once

#include "tests/support/test_host.h"

struct CommandTest : testing::Test {
    struct Case {
        const char *script, *expected;
    };
    CommandTest() { it.run("f = figure('Position', [100 100 60 40], 'Color', 'b');"), it.takeWarnings(); }
    ~CommandTest() override { it.run("delete(get(0, 'Children'))"); }

    void expectValues(std::initializer_list<Case> cases) {
        for (const Case& each : cases) EXPECT_EQ(it.value(each.script), each.expected) << each.script;
    }
    void expectErrors(const std::string& prefix, std::initializer_list<Case> cases) {
        for (const Case& each : cases)
            EXPECT_EQ(it.errorOf(each.script).identifier, prefix + each.expected) << each.script;
    }
    TestHost& it = host();
};
