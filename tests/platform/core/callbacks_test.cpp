/*
 * Runs a text callback through the interpreter and checks what surrounds the run: the root's
 * callback object, errors, interrupts and destruction from within. The text calls a registered
 * function, which notes the current object and then performs the action handed to run(). The state
 * is kept at file level because the hooks and actions are plain function pointers and cannot
 * capture.
 */
#include "platform/core/callbacks.h"

#include <gtest/gtest.h>

#include "platform/core/arrays/arrays.h"
#include "platform/core/exceptions.h"
#include "platform/core/script/interpreter.h"
#include "platform/core/utilities.h"

namespace {

dqArray_tag* rootObject;  // the root's callback object
double objectWhileRunning;
QCallback* running;
void (*action)();

class Callbacks : public testing::Test {
protected:
    Callbacks() {
        QCallbackRegisterGetCallbackObjectFcn([] { return rootObject; });
        QCallbackRegisterSetCallbackObjectFcn([](dqArray_tag* object) {
            // The copy is made before the old object is released, so the hook may be given the
            // very object it holds. Being off the array list, the copy outlives the current frame.
            dqArray_tag* old = std::exchange(rootObject, dqCreateSharedCopyNotOnArrayList(object));
            dqReleaseArray(old);
        });
        inRegisterFunction("testaction", [](int, dqArray_tag**, int, dqArray_tag**) {
            objectWhileRunning = dqFirstValue(rootObject);
            action();
        });
        rootObject = dqMakeDouble(1.5);
        // Scope 0 takes the object off the frame's list, so the hook or the destructor must
        // release it.
        dqSetArrayScope(rootObject, 0);
        running = MatrixToQCallback(dqMakeText("testaction;"));
    }
    ~Callbacks() override {
        DestroyQCallback(running);
        dqReleaseArray(std::exchange(rootObject, nullptr));
        inRegisterFunction("testaction", nullptr);
        QCallbackRegisterGetCallbackObjectFcn(nullptr);
        QCallbackRegisterSetCallbackObjectFcn(nullptr);
    }

    // The object passed in is 2.5 and the root's own is 1.5, so the noted value tells which was
    // current. It is reset to 0 first, so an earlier run cannot pass for this one.
    int run(void (*code)()) {
        action = code;
        objectWhileRunning = 0;
        return ExecuteQCallback(running, dqMakeDouble(2.5), nullptr);
    }

private:
    dqCallFrame frame;
};

TEST_F(Callbacks, PutTheOldObjectBackOnEveryPath) {
    EXPECT_EQ(run([] {}), 0);
    EXPECT_EQ(objectWhileRunning, 2.5);
    EXPECT_EQ(dqFirstValue(rootObject), 1.5);

    EXPECT_EQ(run([] { dqErrMsg(StandardError::sizesDisagree); }), 1);
    EXPECT_EQ(dqFirstValue(rootObject), 1.5);
    EXPECT_STREQ(dqGetLastErrId(), "ZEVRA:args:SizesDisagree");
    EXPECT_FALSE(running->wasExceptionCaughtAndSaved());
}

TEST_F(Callbacks, SaveTheirErrorOnDemand) {
    running->setSaveException(true);
    EXPECT_EQ(run([] { dqErrMsg(StandardError::sizesDisagree); }), 1);
    EXPECT_TRUE(running->wasExceptionCaughtAndSaved());
    EXPECT_THROW(std::rethrow_exception(running->takeSavedException()), Tavrin::QException);
    // Taking the exception also removes it, so a second call finds nothing.
    EXPECT_EQ(running->takeSavedException(), nullptr);
}

TEST_F(Callbacks, InterruptsAreConsumed) {
    utClearInterruptHandled();
    // The interrupt has to end the callback even in this mode. Afterwards it is no longer pending
    // but marked as handled, a global flag that the test clears before and after.
    utInterruptMode off(0);  // as in most commands that deliver events
    EXPECT_EQ(run([] { utSetInterruptPending(1); }), 1);
    EXPECT_FALSE(utIsInterruptPending());
    EXPECT_TRUE(utIsInterruptHandled());
    utClearInterruptHandled();
}

TEST_F(Callbacks, MayDestroyThemselves) {
    // The pointer is cleared before the callback goes away, so the destructor does not destroy it
    // a second time.
    EXPECT_EQ(run([] { DestroyQCallback(std::exchange(running, nullptr)); }), 0);
}

TEST_F(Callbacks, AcceptTextFunctionsCellsAndNothing) {
    EXPECT_EQ(MatrixToQCallback(dqMakeDouble(1)), nullptr);
    // An empty matrix gives a callback that does nothing and succeeds, whereas a number gives none
    // at all.
    QCallback* empty = MatrixToQCallback(dqCreateDoubleMatrix(0, 0, 0));
    ASSERT_NE(empty, nullptr);
    EXPECT_FALSE(IsQCallbackExecutable(empty));
    EXPECT_EQ(ExecuteQCallback(empty, nullptr, nullptr), 0);
    EXPECT_EQ(ExecuteQCallback(nullptr, nullptr, nullptr), 0);

    QCallback* copy = CopyQCallback(running);
    EXPECT_TRUE(CompareQCallback(running, copy));
    EXPECT_FALSE(CompareQCallback(running, empty));
    EXPECT_FALSE(CompareQCallback(running, nullptr));
    EXPECT_TRUE(dqIs(QCallbackToMatrix(nullptr), dqCHAR));
    DestroyQCallback(copy);
    DestroyQCallback(empty);
}

}  // namespace
