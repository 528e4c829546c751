/*
 * Checks a guard that runs a callable when its scope is left, whether normally or while an
 * exception passes through. The handler outside the scope records which error got out.
 */
#include "platform/core/scope_end.h"

#include <gtest/gtest.h>

#include <stdexcept>
#include <string>

namespace {

TEST(AtScopeEnd, CleansUpAndReportsTheFirstError) {
    const struct {
        const char *work, *cleanUp, *reported;  // errors; null for none
    } cases[] = {{nullptr, nullptr, "none"},
                 {"work", nullptr, "work"},
                 {nullptr, "clean-up", "clean-up"},
                 {"work", "clean-up", "work"}};
    for (const auto& c : cases) {
        std::string reported = "none";
        bool isClean = false;
        try {
            const AtScopeEnd end([&] {
                isClean = true;
                // With both errors set, this one is thrown while the first already unwinds the
                // stack, yet "work" must arrive.
                if (c.cleanUp) throw std::runtime_error(c.cleanUp);
            });
            if (c.work) throw std::runtime_error(c.work);
        } catch (const std::exception& error) {
            reported = error.what();
        }
        EXPECT_TRUE(isClean);
        EXPECT_EQ(reported, c.reported);
    }
}

}  // namespace
