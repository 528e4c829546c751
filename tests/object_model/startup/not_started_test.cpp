// What a program reads that calls the library before it has started it. No other test may run in this process.
#include <gtest/gtest.h>

#include "include/gateways.h"
#include "platform/core/core.h"

TEST(Library, SaysWhenItHasNotBeenStarted) {
    const struct {
        const char* name;
        dqGateway command;
    } commands[] = {{"figure", qvFigure}, {"axes", qvAxes},   {"text", qvText},       {"get", qvGet},
                    {"set", qvSet},       {"image", qvImage}, {"findobj", qvFindobj}, {"getframe", qvGetframeNew}};
    for (const auto& each : commands) {
        const dqCallFrame frame;
        dqArray_tag* result = nullptr;
        try {
            dqCallGateway(each.command, 1, &result, 0, nullptr);
            ADD_FAILURE() << each.name;
        } catch (const Tavrin::QException& error) {
            EXPECT_STREQ(error.what(), "The graphics library has not been started: call qvInitialize(1) first.")
                << each.name;
        }
    }
}
