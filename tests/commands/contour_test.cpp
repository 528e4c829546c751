/*
 * Checks contourc by running scripts in the test host and comparing values or error identifiers. A
 * result has two rows: for each line a column with its level and number of points, then that many
 * columns of x and y. The last test needs a real signal and a second thread.
 */
#include <signal.h>
#include <unistd.h>

#include <thread>

#include "tests/commands/command_test.h"

using Contourc = CommandTest;

TEST_F(Contourc, ChoosesLevelsAndTracesThem) {
    it.run(
        "z = [0 0; 8 8]; automatic = contourc(z); lowest = contourc(z, [0 0]); huge = contourc([-1 -1; 1 1] * 1e308, "
        "3);");
    // Level 2 between rows of 0 and 8 crosses at 1 + 2/8 = 1.25, which gives "2 1 2; 2 1.25 1.25".
    // In huge the range of 2e308 overflows a double, yet the lines lie at the quarters.
    expectValues({
        {"contourc(z, 3)", "[2 1 2 4 1 2 6 1 2; 2 1.25 1.25 2 1.5 1.5 2 1.75 1.75]"},
        {"contourc([10 20], [0; 4], int8(z), [6 2], 'r')", "[6 10 20 2 10 20; 2 3 3 2 1 1]"},
        {"contourc([z [Inf; NaN]], 1)", "[4 1 2; 2 1.5 1.5]"},
        {"automatic(1, 1:3:end)", "[1 2 3 4 5 6 7]"},
        {"round(lowest(1, [1 4]) * 1e7)", "[8 8]"},
        {"huge(2, 2:3:end)", "[1.25 1.5 1.75]"},
        {"[size(contourc(z, 0.7)) size(contourc({}, [])) size(contourc([NaN NaN]))]", "[0 0 0 0 0 0]"},
    });
}

TEST_F(Contourc, JoinsLinesOverManyRows) {
    // Level 1 is crossed once in each of the 50 rows, and one joined line holds the points: 1 +
    // ... + 50 = 1275.
    it.run("c = contourc([zeros(50, 1) 2 * ones(50, 1)], 1);");
    expectValues({{"c(:, 1)", "[1; 50]"}, {"sum(c(2, 2:end))", "1275"}});
}

TEST_F(Contourc, RefusesBadArguments) {
    expectErrors("ZEVRA:", {
                               {"contourc(1:3, 1:3, ones(2, 2))", "countourc:LengthOfXandYMustMatchColsAndRowsInZ"},
                               {"contourc(1:3, 1:2, ones(2, 2))", "countourc:LengthOfXMustMatchColsInZ"},
                               {"contourc(1:2, 1:3, ones(2, 2))", "countourc:LengthOfYMustMatchRowsInZ"},
                               {"contourc(ones(2, 2), -1)", "countourc:LevelsMustBeNonNegative"},
                               {"contourc(ones(2, 2), [1 Inf])", "countourc:LevelsMustBeFinite"},
                               {"contourc(ones(2, 2, 2))", "countourc:MustHave2Dimensions"},
                               {"contourc(NaN * ones(3, 3))", "countourc:MatrixContainsNoFiniteValues"},
                               {"contourc(ones(2, 2), 1e300)", "OutOfMemory"},
                               {"contourc(1, 'a', 'b')", "args:UnknownOption"},
                               {"contourc('a')", "args:NotEnoughInputs"},
                           });
}

TEST_F(Contourc, EndsAtAnInterruptAndWithoutMemory) {
    EXPECT_EQ(it.errorOf("contourc([1 2; 3 4], 1e9)").identifier, "ZEVRA:OutOfMemory");
    std::thread user([] {
        usleep(50'000);
        raise(SIGINT);
    });
    // raise signals the helper thread itself, so the running command has to notice an interrupt
    // that arrives elsewhere. The 2e7 levels keep it busy beyond the 50 ms, while 1e9 fail for
    // memory.
    EXPECT_EQ(it.errorOf("contourc([1 2; 3 4], 2e7);").text, "Interrupted by the user");
    user.join();
}
