#include "tests/support/test_host.h"

TEST(HostCommands, TestHostShowsWhatScriptsDo) {
    TestHost& it = host();
    it.run("x = {1, 'a'};");
    EXPECT_EQ(it.value("x"), "{1 'a'}");
    EXPECT_EQ(it.number("x{1} + 1"), 2);
    EXPECT_EQ(it.printed("x{2}"), "ans = 'a'\n");
    EXPECT_EQ(it.errorOf("error('A:b', 'c')"), (HostError{"A:b", "c"}));
    it.run("warning('A:b', 'c')");
    EXPECT_EQ(it.takeWarnings(), (std::vector<HostError>{{"A:b", "c"}}));
}
