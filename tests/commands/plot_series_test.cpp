// What series have beyond plain lines. What the two have in common is in plot_test.cpp.
#include "tests/support/test_host.h"

// Checks what plot's series keep besides the data and look of a line: where values came from, the
// names of their sources and whether X is counted automatically. The tests make series with plot,
// then change, copy or delete them and read the properties back through the host. Several let
// callbacks run in the middle of a command. Defaults of the root outlive the figures that the
// destructor deletes, so a test that sets one has to remove it.
struct PlotSeries : testing::Test {
    PlotSeries() { it.run("f = figure('Visible', 'off'); a = axes; m = [1 2 3; 4 5 6];"); }
    ~PlotSeries() override { it.run("delete(get(0, 'Children'))"); }
    TestHost& it = host();
};

TEST_F(PlotSeries, KnowWhereTheirDataAndLookCameFrom) {
    // One DisplayName is numbered over all lines of the command, and the first keeps the bare
    // name. A list goes line by line, and lines beyond its end get no name. A source names the
    // column that a line came from, so the three lines that share one X vector all have 't(:,1)'.
    // The CodeGen modes turn to 0 when the command gives the value itself.
    const struct {
        const char *command, *property, *expected;
    } cases[] = {
        {"plot(1:2)", "XDataMode", "'auto'"},
        {"plot(1:2, 1:2)", "XDataMode", "'manual'"},
        {"plot(complex(1:2, 1))", "XDataMode", "'manual'"},
        {"plot(1:2, 'DisplayName', 'y')", "DisplayName", "'y'"},
        {"plot(1, 1, 1:2, m, 'displayn', 'y')", "DisplayName", "{'y'; 'y(:,2)'; 'y(:,3)'; 'y(:,4)'}"},
        {"plot(m, 'DisplayName', {'p' 'q'})", "DisplayName", "{'p'; 'q'; ''}"},
        {"plot(m, struct('YDataSource', 'm'))", "YDataSource", "{'m(:,1)'; 'm(:,2)'; 'm(:,3)'}"},
        {"plot(1:2, m, 'XDataSource', 't')", "XDataSource", "{'t(:,1)'; 't(:,1)'; 't(:,1)'}"},
        {"plot(1, 1, 1, 1, 'r')", "CodeGenColorMode", "{1; 0}"},
        {"plot(1, 1, 'Color', 'k')", "CodeGenColorMode", "0"},
        {"plot(1, 1, 1, 1, 'o')", "CodeGenLineStyleMode", "{1; 0}"},
        {"plot(1, 1, 'Marker', 'o')", "CodeGenMarkerMode", "0"},
    };
    for (const auto& c : cases) {
        it.run("h = " + std::string(c.command) + ";");
        EXPECT_EQ(it.value("get(h, '" + std::string(c.property) + "')"), c.expected) << c.command;
    }
}

TEST_F(PlotSeries, CountTheirXDataWhileItsModeIsAuto) {
    // While the mode is auto, a YData of another length makes XData count again from 1. Giving
    // XData later makes it manual, whichever of the two comes first in the set. XData among plot's
    // own settings leaves the mode at auto, and [7 8] stays because the new YData has the same
    // length.
    const struct {
        const char *script, *expected;
    } cases[] = {
        {"h = plot([5 6]); set(h, 'YData', [5 6 7]);", "{[1 2 3] 'auto'}"},
        {"h = plot([5 6], 'EraseMode', 'xor'); drawnow; set(h, 'YData', 5);", "{1 'auto'}"},
        {"h = plot([5 6]); set(h, 'XData', [7 8 9], 'YData', [5 6 7]);", "{[7 8 9] 'manual'}"},
        {"h = plot([5 6]); set(h, 'YData', [5 6 7], 'XData', [7 8 9]);", "{[7 8 9] 'manual'}"},
        {"h = plot([7 8], [5 6]); set(h, 'XDataMode', 'auto');", "{[1 2] 'auto'}"},
        {"h = plot([5 6], 'XData', [7 8]); set(h, 'YData', [1 2]);", "{[7 8] 'auto'}"},
        {"h = struct2handle(handle2struct(plot([5 6 7])), a); set(h, 'YData', 1:4);", "{[1 2 3 4] 'auto'}"},
        {"h = copyobj(plot([5 6 7]), a); set(h, 'YData', 1:4);", "{[1 2 3 4] 'auto'}"},
        {"h = copyobj(plot([7 8], [5 6]), a);", "{[7 8] 'manual'}"},
    };
    // The warnings so far are thrown away, so that those found in the loop belong to its cases.
    it.run("set(f, 'Visible', 'on')"), it.takeWarnings();
    for (const auto& c : cases) {
        // Drawn before the checks, so that a warning from the drawing counts against the case too.
        it.run(c.script), it.run("drawnow");
        EXPECT_EQ(it.value("get(h, {'XData' 'XDataMode'})"), c.expected) << c.script;
        EXPECT_TRUE(it.takeWarnings().empty()) << c.script;
    }
}

TEST_F(PlotSeries, ListTheirOwnPropertiesAndThenThoseOfLines) {
    // The plain line has the same data because get prints values, and its listing must match the
    // end of the series' listing to the letter.
    it.run("h = plot(1:3); plain = line(1:3, 1:3);");
    EXPECT_EQ(it.printed("set(h);"),
              "\tXDataSource\n\tYDataSource\n\tZDataSource\n\tXDataMode: [ {manual} | auto ]\n"
              "\tXDataJitter\n\n" +
                  it.printed("set(plain);"));
    EXPECT_TRUE(it.printed("get(h);").ends_with(it.printed("get(plain);")));
}

TEST_F(PlotSeries, KeepTheirSourcesInACopy) {
    it.run("h = copyobj(plot(1:2, 'YDataSource', 'y'), a);");
    EXPECT_EQ(it.value("get(h, {'XDataSource' 'YDataSource' 'CodeGenColorMode'})"), "{[] 'y' 1}");
}

TEST_F(PlotSeries, RunTheCreateFcnOfACopyOnceAndWithItsData) {
    // The default is set after h was made, so h has no CreateFcn of its own, and copies of it must
    // not pick up the default.
    it.run("h = plot(5:7); set(0, 'DefaultLineCreateFcn', 'show(get(gcbo, ''YData''))');");
    EXPECT_EQ(it.printed("copyobj(h, a); copyobj(a, f);"), "");
    it.run("set(h, 'CreateFcn', get(0, 'DefaultLineCreateFcn'));");
    // The two commands print one line between them, and the function already finds the copied
    // YData.
    EXPECT_EQ(it.printed("copyobj(h, a); copyobj(a, f);"), "ans = [5 6 7]\n");
    it.run("set(0, 'DefaultLineCreateFcn', 'remove')");
}

TEST_F(PlotSeries, TakeALeadingAxesAsTheirParent) {
    // A leading axes becomes the parent, but a leading figure handle is taken as data: plot(f, 7)
    // draws a point at x = f in the current axes b.
    it.run("b = axes; h = plot(a, 1:2); k = plot(f, 7);");
    EXPECT_EQ(it.value("[(get(h, 'Parent') == a) (get(k, 'Parent') == b) (get(k, 'XData') == f)]"), "[true true true]");
    EXPECT_EQ(it.value("{size(plot(a, [], [])) ishandle(h)}"), "{[0 1] true}") << "no data, so the axes is not cleared";
}

TEST_F(PlotSeries, ContinueTheOrdersOfAHeldAxes) {
    it.run(
        "set(a, 'NextPlot', 'add', 'ColorOrder', [1 0 0; 0 1 0; 0 0 1], 'LineStyleOrder', '-|:'); plot(1, 1, 2, 2);");
    // Two of the three colours are used up, so the third is next.
    EXPECT_EQ(it.number("getappdata(a, 'PlotColorIndex')"), 3);
    // With this flag the next command goes on from the stored index. Its first line takes the
    // third colour, and its second wraps round to the first colour and moves on to the second line
    // style.
    it.run("setappdata(a, 'PlotHoldStyle', true); h = plot(1, 1, 2, 2);");
    EXPECT_EQ(it.value("get(h, {'Color' 'LineStyle'})"), "{[0 0 1] '-'; [1 0 0] ':'}");
    // An index that is not finite, far too large, missing or no number at all leads back to the
    // first colour.
    for (const char* index : {"NaN", "-Inf", "1e300", "[]", "{}"}) {
        it.run("setappdata(a, 'PlotColorIndex', " + std::string(index) + "); h = plot(1);");
        EXPECT_EQ(it.value("get(h, 'Color')"), "[1 0 0]") << index;
    }
}

TEST_F(PlotSeries, LeaveNothingBehindAnError) {
    const struct {
        const char *command, *id;
    } cases[] = {
        {"plot(a)", "args:NotEnoughInputs"},
        {"plot(m, {'Tag'}, {'x'})", "plot:IllegalPropValuePair"},
        {"plot(m, 'XDataMode', 'sometimes')", "plot:InvalidPropertyValue"},
        {"plot(m, 'DisplayName', {'p' {}})", "plot:InvalidPropertyValue"},
        {"plot(m, 'Parent', [])", "qv:propswch:FindObjFailed"},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(it.errorOf(c.command).identifier, "ZEVRA:" + std::string(c.id)) << c.command;
        EXPECT_EQ(it.value("size(findobj('Type', 'line'))"), "[0 1]") << c.command;
    }
}

TEST_F(PlotSeries, GoOnAfterOneIsDeletedButNotAfterTheirParent) {
    // The callback deletes the second line as it is made. Its place in the result becomes -1, and
    // the third line still gets its own column [3 6] and its own name.
    it.run("n = 0; h = plot(m, 'DisplayName', {'p' 'q' 'r'}, 'CreateFcn', 'n = n + 1; if n == 2, delete(gcbo); end');");
    EXPECT_EQ(it.value("{h(2) get(h(3), {'YData' 'DisplayName'})}"), "{-1 {[3 6] 'r'}}");
    // Without a parent no more lines can be made, and a single -1 is returned for the three.
    it.run("h = plot(m, 'CreateFcn', 'delete(f)');");
    EXPECT_EQ(it.value("h"), "-1");
}

TEST_F(PlotSeries, AreAnnouncedToAPlotManager) {
    // Static because the registered function is a plain pointer and cannot capture a local
    // variable.
    static std::vector<int> announced;
    announced.clear();
    struct Spy {
        static void lineseries(int, dqArray_tag**, int, dqArray_tag** prhs) { announced.push_back(dqCount(prhs[1])); }
    };
    inRegisterFunction("lineseries", Spy::lineseries);  // the class exists already, and events do nothing
    // Only the second plot finds a manager, and it makes one announcement with all three handles.
    it.run("plot(m); setappdata(f, 'PlotManager', 1); plot(m);");
    EXPECT_EQ(announced, std::vector{3});
}
