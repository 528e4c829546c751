/*
 * Tests the order of shutdown with two participants that append each step to one string. A single
 * refusal ends the request before preTerminate is called. Once both agree, preTerminate runs in
 * order of registration and terminate in reverse.
 */
#include "platform/core/shutdown.h"

#include <gtest/gtest.h>

namespace {

std::string calls;

struct Participant : ShutdownObject {
    Participant(const char* name, bool agrees) : ShutdownObject(name), name(name), agrees(agrees) {}
    ~Participant() override { calls += "~" + name + " "; }
    bool okToTerminate() override { return calls += "ok " + name + " ", agrees; }
    void preTerminate() override { calls += "pre " + name + " "; }
    void terminate() override { calls += "end " + name + " "; }
    std::string name;
    bool agrees;
};

TEST(Shutdown, EndsInReverseOrderWhenEverybodyAgrees) {
    // The registry deletes its objects, each right after its terminate, so nothing is freed here.
    auto* second = new Participant("b", false);
    ShutdownRegistry::registerObject(new Participant("a", true));
    ShutdownRegistry::registerObject(second);
    EXPECT_FALSE(ShutdownRegistry::requestExit());
    second->agrees = true;
    EXPECT_TRUE(ShutdownRegistry::requestExit());
    EXPECT_EQ(calls, "ok a ok b ok a ok b pre a pre b end b ~b end a ~a ");
}

}  // namespace
