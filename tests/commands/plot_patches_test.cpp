// patch, fillpoly and fillpoly3: which patches come of which data and colours.
#include "tests/support/test_host.h"

// Runs the patch commands on small shapes and checks the patches that result, the errors and the
// state of the axes. The fixture's x and y describe two squares with one column for each, so a
// colour argument can be seen to go to a patch, a face or a vertex. The commands that plot clear
// and set up the axes, whereas patch only adds to it. Variables such as h stay in the host between
// steps.
struct PlotPatches : testing::Test {
    PlotPatches() { it.run("figure('Visible', 'off'); a = axes; x = [0 2; 1 3; 1 3; 0 2]; y = [0; 0; 1; 1];"); }
    ~PlotPatches() override { it.run("delete(get(0, 'Children'))"); }
    TestHost& it = host();
};

TEST_F(PlotPatches, TakeTheirColorsFromTheLastArgument) {
    // One number for each column colours the patches flat, and one for each of the four vertices
    // is interpolated. A colour goes with its own group: 7 serves both columns of x, and 'b' the
    // single patch after it. The 1 by 2 by 3 array is read along its third dimension, which gives
    // [1 0 0] and [0 1 1].
    const struct {
        const char *command, *faceColor, *colors;
    } cases[] = {
        {"fillpoly(x, y, 'r--')", "{[1 0 0]; [1 0 0]}", "{[]; []}"},
        {"fillpoly(x, y, ':')", "{[0 1 1]; [1 0 1]}", "{[]; []}"},
        {"fillpoly(ones(4, 3), y, [0 1 0])", "{[0 1 0]; [0 1 0]; [0 1 0]}", "{[]; []; []}"},
        {"fillpoly(x, y, [5 6])", "{'flat'; 'flat'}", "{5; 6}"},
        {"fillpoly(x, y, 7, y, y, 'b')", "{'flat'; 'flat'; [0 0 1]}", "{7; 7; []}"},
        {"fillpoly(y, y, 1:4)", "'interp'", "[1; 2; 3; 4]"},
        {"fillpoly3(x, y, y, x)", "{'interp'; 'interp'}", "{[0; 1; 1; 0]; [2; 3; 3; 2]}"},
        {"fillpoly(x, y, reshape([1 0 0 1 0 1], 1, 2, 3))", "{'flat'; 'flat'}", "{[1 0 0]; [0 1 1]}"},
        {"patch(x, [y y], [5 6])", "'flat'", "[5; 6]"},
        {"patch(x, [y y], x, 'g', 'FaceColor', 'b')", "[0 0 1]", "[]"},
    };
    for (const auto& c : cases) {
        it.run("h = " + std::string(c.command) + ";");
        EXPECT_EQ(it.value("get(h, 'FaceColor')"), c.faceColor) << c.command;
        EXPECT_EQ(it.value("get(h, 'FaceVertexCData')"), c.colors) << c.command;
    }
    // h is still the patch of the last case: two columns make two faces of one patch, and its
    // third argument became the ZData.
    EXPECT_EQ(it.value("get(h, {'Faces' 'ZData'})"), "{[1 2 3 4; 5 6 7 8] [0 2; 1 3; 1 3; 0 2]}");
}

TEST_F(PlotPatches, LeaveNothingBehindAnError) {
    const struct {
        const char *command, *id;
    } cases[] = {
        {"patch(x, x)", "args:NotEnoughInputs"},
        {"patch(x, x, x, x, x)", "args:TooManyInputs"},
        {"fillpoly(x, y, 1, x, y)", "args:NotEnoughInputs"},
        {"fillpoly(x, y, 'rr')", "plot:UnrecognizedLineStyleParameter"},
        {"fillpoly(x, y, reshape(1:16, 4, 2, 2))", "patch:InvalidColorParameter"},
        {"fillpoly(y, y, 1:5)", "plot:VectorLengthMismatch"},
        {"fillpoly(x, y, 1, x, y, 1:4)", "patch:ColorColumnsError"},
        {"fillpoly(x, y, [1; 2])", "patch:ColorLengthError"},
        {"fillpoly(x, y, ones(2, 4))", "patch:ColorMatrixSizeError"},
    };
    // One case has a valid first group and a wrong colour in the second. No patch of the first
    // group may be left either.
    for (const auto& c : cases) {
        EXPECT_EQ(it.errorOf(c.command).identifier, "ZEVRA:" + std::string(c.id)) << c.command;
        EXPECT_EQ(it.value("size(findobj('Type', 'patch'))"), "[0 1]") << c.command;
    }
    EXPECT_EQ(it.errorOf("patch(y, y, 1, 'Parent', gcf)").text, "Bad value for patch property: 'Parent'.");
}

TEST_F(PlotPatches, SetTheAxesUpExceptAtTheLowLevel) {
    // Although it has Z data, patch leaves the view from above and the box as they are, and the
    // second patch joins the first. fillpoly then replaces both.
    it.run("patch(y, y, y, 1); patch;");
    EXPECT_EQ(it.value("{get(a, {'Box' 'View'}) size(get(a, 'Children'))}"), "{{'off' [0 90]} [2 1]}");
    it.run("fillpoly(y, y, 1);");
    EXPECT_EQ(it.value("{get(a, {'Box' 'View'}) size(get(a, 'Children'))}"), "{{'on' [0 90]} [1 1]}");
    it.run("fillpoly3(y, y, y, 1);");
    EXPECT_EQ(it.value("get(a, 'View')"), "[322.5 30]");
}
