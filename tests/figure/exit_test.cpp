// Asking to end the program: every figure's CloseRequestFcn runs. A figure that refuses keeps the tests going.
#include "platform/core/shutdown.h"
#include "tests/support/test_host.h"

namespace {

class ExitTest : public testing::Test {
protected:
    ExitTest() { it.run("delete(get(0, 'Children')); refuses = figure('CloseRequestFcn', '1;');"); }
    ~ExitTest() override { it.run("delete(get(0, 'Children'))"); }
    bool mayExit() {
        dqCallFrame frame;
        return ShutdownRegistry::requestExit();
    }
    TestHost& it = host();
};

TEST_F(ExitTest, StopsAtAVisibleFigureThatStays) {
    it.run(
        "closes = figure; fails = figure('CloseRequestFcn', 'error(''no'')'); behind = figure('CloseRequestFcn', '1;', "
        "'Visible', 'off');"
        "hidden = figure('CloseRequestFcn', '1;', 'Visible', 'off'); set(0, 'Children', [hidden; behind; fails; "
        "closes; refuses]);");
    EXPECT_FALSE(mayExit());
    EXPECT_EQ(it.value("ishandle([refuses closes fails behind hidden])"), "[true false false true true]");
    // The one that was asked last is the current figure now; the others keep their order.
    EXPECT_EQ(it.value("get(0, 'Children')"), it.value("[refuses; hidden; behind]"));
}

TEST_F(ExitTest, EndsAWaitThatNothingCanEnd) {
    for (const char* wait : {"waitfor(gcbo)", "waitforbuttonpress"}) {
        it.run("waits = figure('CloseRequestFcn', '" + std::string(wait) + "');");
        EXPECT_FALSE(mayExit());
        EXPECT_EQ(it.value("ishandle([waits refuses])"), "[false true]") << wait;
    }
}

TEST_F(ExitTest, GivesUpOnAFigureThatComesBackEachTime) {
    it.run("set(0, 'DefaultFigureCloseRequestFcn', 'delete(get(0, ''CallbackObject'')); figure;'); figure;");
    EXPECT_FALSE(mayExit());
    it.run("set(0, 'DefaultFigureCloseRequestFcn', 'remove')");
    EXPECT_EQ(it.value("ishandle(refuses)"), "true");
}

TEST_F(ExitTest, GoesOnWhenAFigureDeletesTheOneBeforeIt) {
    it.run(
        "second = figure('Visible', 'off', 'CloseRequestFcn', 'delete(first)');"
        "first = figure('Visible', 'off', 'CloseRequestFcn', '1;');");
    EXPECT_FALSE(mayExit());
    EXPECT_EQ(it.value("get(0, 'Children')"), it.value("[refuses; second]"));
}

TEST_F(ExitTest, DoesNotTakeAnInterruptForAFailure) {
    utSetInterruptPending(1);
    EXPECT_FALSE(mayExit());
    utSetInterruptPending(0);
    utClearInterruptHandled();
    EXPECT_EQ(it.value("ishandle(refuses)"), "true");
}

}  // namespace
