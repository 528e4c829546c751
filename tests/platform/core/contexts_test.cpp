/*
 * Checks what becomes of memory, arrays and errors when a context or a gateway call ends.
 * Allocations made in a context are freed if it fails and pass to the surrounding one otherwise,
 * which the tests observe through reference counts and the allocation list. Gateway calls must
 * also protect the caller's arguments, clear unset outputs and turn foreign exceptions into host
 * errors. Each test puts the error mode, hooks or interrupt switch it changed back in order.
 */
#include "platform/core/contexts.h"

#include <gtest/gtest.h>

#include <new>
#include <stdexcept>

#include "platform/core/exceptions.h"
#include "platform/core/pass_memory.h"
#include "platform/core/utilities.h"
#include "tests/platform/core/counted_object.h"

namespace {

TEST(Context, FreesOnErrorAndMergesOtherwise) {
    CountedObject merged, dropped, persistent;
    void* kept = nullptr;
    dqArray_tag* holder = nullptr;
    {
        dqCallFrame frame;
        try {
            dqContext trap(-1);
            // Setting the mode returns the previous one, so this reads the -1 from the constructor
            // without changing it.
            EXPECT_EQ(dqSetErrorMode(-1), -1);
            makeCounted(dropped);
            dqMalloc(10);
            kept = dqMalloc(10);
            // Off the list, the block survives both the context and the frame, and the test frees
            // it at the end. The array below does the same through scope 0.
            dqRemoveFromAllocList(kept);
            holder = makeCounted(persistent);
            dqSetArrayScope(holder, 0);
            dqErrMsg(StandardError::sizesDisagree);
        } catch (const Tavrin::QException&) {
        }
        EXPECT_EQ(dqSetErrorMode(1), 1) << "the error mode came back";
        EXPECT_EQ(dropped.references, 0);
        {
            // This context ends without an error, so its array moves to the frame and lives until
            // the frame ends.
            dqContext inner;
            makeCounted(merged);
        }
        EXPECT_EQ(merged.references, 1);
    }
    EXPECT_EQ(merged.references, 0);
    EXPECT_EQ(persistent.references, 1);
    dqReleaseArray(holder);
    free(kept);
}

TEST(Context, OuterBlocksFreedInsideDoNotShiftTheInnerOnes) {
    dqCallFrame outer;
    void* early = dqMalloc(1);
    void* inner;
    {
        dqContext failing;
        // The block belongs to the outer frame, and freeing it shortens the list before the inner
        // context's part. A context that remembered just a position in the list would now miss the
        // block allocated next.
        dqFree(early);
        inner = dqMalloc(1);
        EXPECT_TRUE(dqIsOnAllocList(inner));
        // Marks the context as failed without throwing, so its end frees what it holds.
        failing.fail();
    }
    EXPECT_FALSE(dqIsOnAllocList(inner));
}

TEST(Blocks, KeepTheirPlaceWhenTheyGrow) {
    dqCallFrame frame;
    // Growing from 8 to 100000 bytes will probably move the block, and the list has to follow the
    // new address. A block that was not listed must stay unlisted.
    void* listed = dqRealloc(dqMalloc(8), 100000);
    EXPECT_TRUE(dqIsOnAllocList(listed));
    void* persistent = dqRealloc(dqMallocEx(8), 100000);
    EXPECT_FALSE(dqIsOnAllocList(persistent));
    dqFree(persistent);
    utFree(dqMalloc(8));  // not freed again by the frame
}

CountedObject garbage;

// Does what a careless command might: leaves an array behind, writes to and turns its argument,
// returns one array twice and never sets the third output.
void turnAndKeep(int, dqArray_tag** plhs, int, dqArray_tag** prhs) {
    makeCounted(garbage);
    dqEditReals(prhs[0])[0] = 1;
    dqReshapeHeader(prhs[0], 3, 1);
    plhs[0] = plhs[1] = prhs[0];
}

TEST(Gateway, GetsArgumentsOfItsOwnAndPassesOutputsOn) {
    dqCallFrame frame;
    double lent[] = {5, 6, 7};
    dqArray_tag* argument = dqCreateDoubleMatrix(0, 0, 0);
    // The argument is borrowed, so a write that went through would show up in lent as well as in
    // the header.
    dqBorrowColumn(argument, lent, 1, 3);
    dqArray_tag* outputs[3];
    // The function works on a header of its own, hence the caller still sees 1 row and the value
    // 5. The doubled output arrives as two arrays, and the unset one as null.
    dqCallGateway(turnAndKeep, 3, outputs, 1, &argument);

    EXPECT_EQ(dqRows(argument), 1);
    EXPECT_EQ(dqReals(argument), lent);
    EXPECT_EQ(lent[0], 5);
    EXPECT_EQ(dqRows(outputs[0]), 3);
    EXPECT_NE(outputs[0], outputs[1]) << "the caller may destroy both";
    EXPECT_EQ(dqReals(outputs[1])[0], 1);
    EXPECT_EQ(outputs[2], nullptr);
    EXPECT_EQ(garbage.references, 0);
}

uint64_t periodInside;

TEST(Gateway, EndsWhatAPassRemembers) {
    EXPECT_EQ(PassMemory::period(), 0u) << "nothing is remembered outside a pass";
    const PassMemory pass(PassMemory::on);
    const uint64_t before = PassMemory::period();
    EXPECT_EQ(PassMemory::period(), before);
    // Inside the command the period is 0, and afterwards a new one begins, so values remembered
    // before the call no longer count.
    dqCallGateway([](int, dqArray_tag**, int, dqArray_tag**) { periodInside = PassMemory::period(); }, 0, nullptr, 0,
                  nullptr);
    EXPECT_EQ(periodInside, 0u) << "a command may change things at any time";
    EXPECT_GT(PassMemory::period(), before);
}

// What a gateway throws, and the identifier under which it arrives.
struct Pointer {
    const char* text;
};
void (*thrower)();

TEST(Gateway, EverythingComesOutAsAHostError) {
    // The translator rethrows the current exception to learn its type, and types it does not know
    // simply pass on. The pointer is copied and deleted first because dqErrorMsgIdAndTxt leaves by
    // throwing.
    dqAddExceptionTranslator([] {
        try {
            throw;
        } catch (Pointer* e) {
            Pointer known = *e;
            delete e;
            dqErrorMsgIdAndTxt("ZEVRA:test:pointer", "%s", known.text);
        }
    });
    // Several texts contain percent signs, which must arrive unchanged: a message used as a format
    // a second time would spoil them.
    const struct {
        void (*throws)();
        const char *identifier, *text;
        int number;
    } cases[] = {
        {[] { dqErrMsg(StandardError::tooManyOutputs); }, "ZEVRA:args:TooManyOutputs", "Too many output arguments.", 3},
        {[] { dqErrMsg(StandardError{5}); }, "ZEVRA:host:Error", "Host error 5", 5},
        {[] { dqErrorMsgIdAndTxt("a:b", "%s", "100%d"); }, "a:b", "100%d", 0},
        {[] { throw std::bad_alloc(); }, "ZEVRA:OutOfMemory", "Out of memory. Type HELP MEMORY for your options", 18},
        {[] { throw std::runtime_error("50%s"); }, "ZEVRA:host:Unexpected", "50%s", 0},
        {[] { throw new Pointer{"known"}; }, "ZEVRA:test:pointer", "known", 0},
        {[] { throw 1; }, "ZEVRA:host:Unexpected", "Unexpected error", 0},
    };
    for (const auto& c : cases) {
        thrower = c.throws;
        dqArray_tag* output;
        try {
            // There is a slot for one output even though 0 are requested. The function fills it
            // before throwing, and the caller must find null there.
            dqCallGateway(
                [](int, dqArray_tag** plhs, int, dqArray_tag**) {
                    plhs[0] = dqMakeDouble(1);
                    thrower();
                },
                0, &output, 0, nullptr);
            ADD_FAILURE() << c.text;
        } catch (const Tavrin::QException& e) {
            EXPECT_STREQ(e.identifier(), c.identifier);
            EXPECT_STREQ(e.what(), c.text);
            EXPECT_EQ(e.number(), c.number);
            EXPECT_STREQ(dqGetLastErrMsg(), c.text);
            EXPECT_STREQ(dqGetLastErrId(), c.identifier);
        }
        EXPECT_EQ(output, nullptr) << c.text;
    }
    // An interrupt keeps its own type, so callers can tell it from an error.
    thrower = [] { throw Tavrin::System::InterruptException(); };
    dqArray_tag* output;
    EXPECT_THROW(dqCallGateway([](int, dqArray_tag**, int, dqArray_tag**) { thrower(); }, 0, &output, 0, nullptr),
                 Tavrin::System::InterruptException);
}

TEST(MacroCleanup, RestoresOnlyWhileAnExceptionPasses) {
    using Tavrin::System::MacroCleanup;
    static WinRec_tag* current;
    // The address serves as a recognizable value that is not null, and nothing reads through it.
    WinRec_tag* const before = reinterpret_cast<WinRec_tag*>(&current);
    utSetWindowStateHooks([] { return current; }, [](WinRec_tag* window) { current = window; });
    auto userCode = [&](bool fails) {
        // This has to come before the guard, which remembers the window and the interrupt switch
        // when it is constructed.
        current = before;
        MacroCleanup guard;
        current = nullptr;
        utSetInterruptEnabled(0);
        if (fails) dqErrMsg(StandardError::tooManyInputs);
    };
    userCode(false);
    EXPECT_EQ(current, nullptr);
    // The returned 0 shows that a normal end restored nothing. The call also switches interrupts
    // on again for the failing run.
    EXPECT_EQ(utSetInterruptEnabled(1), 0);
    EXPECT_THROW(userCode(true), Tavrin::QException);
    EXPECT_EQ(current, before);
    EXPECT_EQ(utIsInterruptEnabled(), 1);
    utSetWindowStateHooks(nullptr, nullptr);
}

}  // namespace
