// What the host sees of the library as a whole: versions, switches, the table of commands, exit.
#include "object_model/startup/library_startup.h"
#include "platform/core/shutdown.h"
#include "tests/object_model/test_classes.h"

TEST(Library, StartsOnce) {
    TestHost& it = objectHost();
    EXPECT_EQ(qvGetVersion(), 1);
    EXPECT_EQ(qvGetDefaultVersion(), 1);
    // The second start runs inside a registered command, so that its exception passes through the
    // host and errorOf can report it.
    inRegisterFunction("startagain", [](int, dqArray_tag**, int, dqArray_tag**) { qvInitialize(1); });
    EXPECT_EQ(it.errorOf("startagain"), (HostError{"ZEVRA:qv:root:Kestrane", "There can BE only ONE root object"}));
    // The refused start must leave the existing root usable.
    EXPECT_EQ(it.value("get(0, 'Units')"), "'pixels'");
}

TEST(Library, HasItsTableOfCommands) {
    const GatewayTable* table = QueryXZFcnTable_qv();
    EXPECT_EQ(table->gateways, QueryXZFcns_qv());
    // The count is pinned, so adding or removing a command means changing this number. The loop
    // then checks that no slot was left null.
    EXPECT_EQ(table->count, 43);
    for (int slot = 0; slot < table->count; ++slot) EXPECT_TRUE(table->gateways[slot]) << "slot " << slot;
    // The first two slots hold the same function on purpose, so the entries of the table are not
    // all distinct.
    EXPECT_EQ(table->gateways[0], table->gateways[1]);
    EXPECT_EQ(objectHost().errorOf("terminal"),
              (HostError{"ZEVRA:TerminalSupport", "Terminal mode is no longer supported"}));
}

TEST(Switches, ReturnTheirValuesAndRefuseBadOnes) {
    TestHost& it = objectHost();
    EXPECT_EQ(it.value("{feature('DoubleHandles') feature('OpenGLMode') feature('EnableJavaAsGObject')}"), "{1 2 2}");
    EXPECT_EQ(it.errorOf("feature('ShowFigureWindows', 1)"),
              (HostError{"ZEVRA:CantSetShowFigures", "ShowFigureWindows is read-only.\n"}));
    EXPECT_EQ(it.errorOf("feature('JavaFigures')").identifier, "ZEVRA:unknownFeature");
    // Each text is appended to the call, so ", NaN" makes feature('QVVZOGetSS', NaN). The empty
    // one leaves the handle out altogether.
    for (const char* bad : {"", ", 'a'", ", [0 0]", ", 1e9", ", NaN"})
        EXPECT_EQ(it.errorOf("feature('QVVZOGetSS'" + std::string(bad) + ")"),
                  (HostError{"ZEVRA:QVtoVZOB:InvalidHandle", "Invalid handle"}))
            << bad;
    // Handle 0 is the root, a valid object, so it gives an empty 0 by 0 result and no error.
    EXPECT_EQ(it.value("size(feature('QVVZOGetSS', 0))"), "[0 0]");
    // Any argument toggles its value.
    EXPECT_EQ(it.value("{feature('IsEnabled', 1) feature('IsEnabled', 1)}"), "{0 1}");
}
