// The interpreter as other parts of the system call it.
#include <signal.h>

#include "tests/platform/core/script/run.h"

namespace {

void raises(int, dqArray_tag**, int, dqArray_tag**) { throw std::runtime_error("from below"); }
// Only marks an interrupt as pending and returns normally; the exception the tests expect is
// raised by the interpreter afterwards.
void interrupts(int, dqArray_tag**, int, dqArray_tag**) { utSetInterruptPending(1); }

std::string seen;
// Logs one call as outputs wanted, "<", inputs given and their classes, so x = notes(1) adds "1<1
// double;". It never sets an output.
void notes(int nlhs, dqArray_tag**, int nrhs, dqArray_tag** prhs) {
    seen += std::to_string(nlhs) + "<" + std::to_string(nrhs);
    for (int i = 0; i < nrhs; ++i) seen += std::string(" ") + dqClassNameOf(prhs[i]);
    seen += ";";
}

std::string noted(const std::function<void()>& f) {
    inRegisterFunction("notes", notes);
    // The log is shared by the tests, so what an earlier one left has to go first.
    seen.clear();
    dqCallFrame frame;
    f();
    return seen;
}

}  // namespace

TEST(Interpreter, TrapsErrorsOfEveryFamilyButNoInterrupt) {
    dqCallFrame frame;
    inRegisterFunction("raises", raises);
    // Starts as a real value, so that the null check below proves that the failed call reset it.
    dqArray_tag* output = dqMakeDouble(1);
    std::string text;
    utSetConsoleSink(&text);
    EXPECT_EQ(inCallFcnWithTrap(1, &output, 0, nullptr, "raises"), 1);
    EXPECT_EQ(output, nullptr);
    EXPECT_STREQ(dqGetLastErrMsg(), "from below");
    EXPECT_EQ(inEvalCmd("x = (", 1), 1);
    EXPECT_STREQ(dqGetLastErrId(), "ZEVRA:SyntaxError");
    EXPECT_EQ(inEvalCmd("x = 1;", 1), 0);
    utSetConsoleSink(nullptr);
    EXPECT_EQ(text, "");

    inRegisterFunction("interrupts", interrupts);
    // An interrupt must pass through the trap that turns other errors into a result of 1, and
    // through a script's own catch as well.
    EXPECT_THROW(inEvalCmd("interrupts", 1), Tavrin::System::InterruptException);
    EXPECT_THROW(inEvalCmd("try, interrupts, catch, end", 1), Tavrin::System::InterruptException);
}

// A statement wants no output, an assignment one, and a bracketed list as many as it has targets.
// The assignments get no value from notes, so they run with errors trapped.
TEST(Interpreter, TellsFunctionsHowManyOutputsAreWanted) {
    EXPECT_EQ(noted([] { inEvalCmd("notes; notes(1); notes a b", 0); }), "0<0;0<1 double;0<2 char char;");
    EXPECT_EQ(noted([] { inEvalCmd("x = notes(1)", 1); }), "1<1 double;");
    EXPECT_EQ(noted([] { inEvalCmd("[x, y] = notes", 1); }), "2<0;");
}

// Text runs as a script and sees only the arguments it writes itself. A handle gets the source and
// the event data, and a cell adds its further elements after those two: {@notes, 'a', {}} passes
// four. Empty values run nothing.
TEST(Interpreter, RunsCallbackValues) {
    struct {
        const char* value;
        const char* calls;
    } cases[] = {
        {"'notes(1)'", "0<1 double;"},
        {"@notes", "0<2 double struct;"},
        {"@(h, e) notes(h)", "0<1 double;"},
        {"{@notes, 'a', {}}", "0<4 double struct char cell;"},
        {"{'notes', 'a'}", "0<3 double struct char;"},
        {"''", ""},
        {"[]", ""},
    };
    for (const auto& each : cases)
        EXPECT_EQ(noted([&] {
                      inEvalCmd((std::string("callbackValue = ") + each.value + ";").c_str(), 0);
                      inRunCallbackValue(inGetVariable("callbackValue"), dqMakeDouble(1),
                                         dqMakeStruct(1, 1, 0, nullptr));
                  }),
                  each.calls)
            << each.value;
}

TEST(Interpreter, QuotedWordsAddNoStatements) {
    // Each word has to arrive as one unchanged argument. Unquoted, "a; notes" would end the
    // command at the semicolon and start a second one.
    for (const char* word : {"plain", "two words", "it's", "a; notes", "a\nnotes", "", "100%s"}) {
        std::string command = "given = 1; takes " + inQuoteWord(word);
        inRegisterFunction("takes", [](int, dqArray_tag**, int nrhs, dqArray_tag** prhs) {
            seen = std::to_string(nrhs) + ":" + (dqHoldsNothing(prhs[0]) ? "" : dqArrayToString(prhs[0]));
        });
        inEvalCmd(command.c_str(), 0);
        EXPECT_EQ(seen, std::string("1:") + word);
    }
}

TEST(Interpreter, QuittingEndsLoopsAndCatchesAlike) {
    inRegisterFunction("quits", [](int, dqArray_tag**, int, dqArray_tag**) { inSetQuitting(true); });
    EXPECT_THROW(inEvalCmd("while true, try, quits; catch, end, end", 1), Tavrin::System::DebuggerQuitException);
    // Clears the flag for the tests that run later in this process.
    inSetQuitting(false);
}

TEST(Interpreter, FunctionHandlesAreValues) {
    dqCallFrame frame;
    dqArray_tag* f = inMakeFunctionHandle("@(x) x * 2");
    EXPECT_STREQ(dqClassNameOf(f), "function handle");
    dqArray_tag *input = dqMakeDouble(4), *output = nullptr;
    inCallFunctionHandle(f, 1, &output, 1, &input);
    EXPECT_EQ(dqFirstValue(output), 8);
    // Handles made separately from the same text are equal, so the comparison goes by content and
    // not by identity.
    EXPECT_TRUE(dqAreMatricesEqualNanOptional(f, inMakeFunctionHandle("@(x) x * 2"), 0));
    EXPECT_FALSE(dqAreMatricesEqualNanOptional(f, inMakeFunctionHandle("@(x) x * 3"), 0));
    // The texts agree here, but f captured k as 1 and g as 2, which makes them differ.
    EXPECT_EQ(printed("k = 1; f = @() k; k = 2; g = @() k; same(f, g)"), "ans = false");
}
