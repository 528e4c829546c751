// plot and its relatives, as users call them: which lines come of which data, how they look, where they go.
#include "bridges/dictionary_bridge.h"
#include "tests/support/test_host.h"

namespace {

// Every test runs once with series and once with plain lines.
struct PlotCommand : testing::TestWithParam<bool> {
    // The flag is set in both cases and then taken away for series, so there is always something
    // for rmappdata to remove.
    PlotCommand() {
        it.run("figure('Visible', 'off'); a = axes; setappdata(0, 'UseV6PlotAPI', true);");
        if (makesSeries()) it.run("rmappdata(0, 'UseV6PlotAPI')");
        // Some tests compare the whole list of warnings, so it must not hold any from the set-up.
        it.takeWarnings();
    }
    ~PlotCommand() override {
        it.run("delete(get(0, 'Children'))");
        // The flag belongs to the root, which the deletion of the figures leaves alone.
        if (!makesSeries()) it.run("rmappdata(0, 'UseV6PlotAPI')");
    }
    bool makesSeries() const { return GetParam(); }
    // Properties of the lines that a command returns, or of one
    std::string of(const std::string& command, const std::string& property) {
        // h stays in the host, so a test can read more properties of the same lines without
        // running the command again.
        it.run("h = " + command + ";");
        return it.value("get(h, '" + property + "')");
    }
    TestHost& it = host();
};

constexpr const char *cyan = "[0 1 1]", *magenta = "[1 0 1]", *red = "[1 0 0]";

}  // namespace

// With an empty prefix a test is listed under its plain name, followed by /Series or /Lines.
INSTANTIATE_TEST_SUITE_P(, PlotCommand, testing::Bool(),
                         [](const auto& info) { return info.param ? "Series" : "Lines"; });

TEST_P(PlotCommand, PairsDataIntoLines) {
    it.run("m = [1 2 3; 4 5 6];");
    // A vector is matched with the side of the matrix that has its length. For the 2 by 3 matrix
    // m, [1 2 3] makes lines of the two rows, and [1 2] makes lines of the three columns. A vector
    // against a single number gives one line for each point. A lone complex argument is split into
    // X and Y.
    const struct {
        const char *command, *x, *y;
    } cases[] = {
        {"plot([7 8 9])", "[1 2 3]", "[7 8 9]"},
        {"plot(m)", "{[1 2]; [1 2]; [1 2]}", "{[1 4]; [2 5]; [3 6]}"},
        {"plot([1 2], [5; 6])", "[1 2]", "[5 6]"},
        {"plot([1 2 3], m)", "{[1 2 3]; [1 2 3]}", "{[1 2 3]; [4 5 6]}"},
        {"plot([1 2], m)", "{[1 2]; [1 2]; [1 2]}", "{[1 4]; [2 5]; [3 6]}"},
        {"plot(m, [1; 2])", "{[1 4]; [2 5]; [3 6]}", "{[1 2]; [1 2]; [1 2]}"},
        {"plot([1 2 3], 5)", "{1; 2; 3}", "{5; 5; 5}"},
        {"plot(1, 2, 'o', int8([3 4]), [true false])", "{1; [3 4]}", "{2; [1 0]}"},
        {"plot(complex([1 2], [3 4]))", "[1 2]", "[3 4]"},
        {"plot([], zeros(0, 3))", "[]", "[]"},
        {"plot([])", "[]", "[]"},
        {"line([1 2], [3 4])", "[1 2]", "[3 4]"},
        {"line('XData', [5 6])", "[5 6]", "[0 1]"},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(of(c.command, "XData"), c.x) << c.command;
        EXPECT_EQ(it.value("get(h, 'YData')"), c.y) << c.command;
    }
    // The matrices are turned one by one: the lines are rows of m but columns of its transpose.
    EXPECT_EQ(of("plot3([1 2 3], m, transpose(m))", "ZData"), "{[1 2 3]; [4 5 6]}");
    // The size of m shows that a command which turns its data does not do so to the caller's
    // variable.
    EXPECT_EQ(it.value("{size(plot([], [])) size(m)}"), "{[0 1] [2 3]}");
}

TEST_P(PlotCommand, RefusesWhatItCannotDraw) {
    it.run("f3 = reshape(1:8, 2, 2, 2);");
    const HostError tooFew = {"ZEVRA:args:NotEnoughInputs", "Not enough input arguments."},
                    notPaired = {"ZEVRA:args:GroupDoesNotPair", "The arrays of a data group must have matching sizes."},
                    notNumeric = {"ZEVRA:args:ExpectedNumericData", "Data arguments must be numeric."},
                    notFlat = {"ZEVRA:plot:DataDimensionError", "Data may not have more than 2 dimensions"},
                    noPair = {"ZEVRA:plot:DataPairsMismatch", "Data must be a single matrix Y or a list of pairs X,Y"};
    // Errors are compared with both identifier and text. Where a case asks makesSeries(), the two
    // ways differ in one of them or in both.
    const struct {
        const char* command;
        HostError error;
    } cases[] = {
        {"plot", tooFew},
        {"plot(1:3, 1:3, 1:3)", makesSeries() ? noPair : tooFew},
        {"plot(1:3, 'r', 1:3, 1:3)", tooFew},
        {"plot3(1:3, 1:3)", tooFew},
        {"plot3(1:3, 1:3, 1:3, 1:3, 1:3)", tooFew},
        {"line(1:3)", tooFew},
        {"line(1, 2, 3, 4)", {"ZEVRA:args:TooManyInputs", "Too many input arguments."}},
        {"[x, y] = plot(1:3)", {"ZEVRA:args:TooManyOutputs", "Too many output arguments."}},
        {"plot(1:3, 1:4)", notPaired},
        {"plot(ones(2, 3), ones(3, 2))", notPaired},
        {"plot3(1:3, 1:3, 1)", notPaired},
        {"plot3(1, 2, 'r', 4, 5)", notNumeric},
        {"plot(1, 2, 'r', 3, 'b', 4, 5)", notNumeric},
        {"plot(f3)", notFlat},
        {"plot(1, f3)", makesSeries() ? HostError{"ZEVRA:plot:DataDimesionError", notFlat.text} : notFlat},
        {"plot3(1, 2, f3)", notFlat},
        {"plot({1})", {"ZEVRA:array:NotNumeric", "Value must be numeric"}},
        {"plot('r', 1:3)", {"ZEVRA:plot:InvalidFirstInput", "Invalid first data argument"}},
        {"plot(1:3, 1:3, 'rr')", {"ZEVRA:plot:UnrecognizedLineStyleParameter", "Error in color/linetype argument"}},
        {"plot(1:3, 'Colour', 'r')", {"ZEVRA:qv:propswch:FindObjFailed", "Invalid line property: 'Colour'."}},
        {"line(1:3, 1:3, 'Parent', 1)", {"ZEVRA:qv:propswch:FindObjFailed", "Bad value for line property: 'Parent'."}},
    };
    // The axes begins empty, so a line that was made before the error was found would show up
    // here.
    for (const auto& c : cases) {
        EXPECT_EQ(it.errorOf(c.command), c.error) << c.command;
        EXPECT_EQ(it.value("size(findobj('Type', 'line'))"), "[0 1]") << c.command;
    }
}

TEST_P(PlotCommand, LeavesNoLinesBehindAnError) {
    // The axes is held so that old survives the failing command and can collect what the callbacks
    // report.
    it.run("set(a, 'NextPlot', 'add'); old = plot(1:3); gone = {};");
    EXPECT_EQ(it.errorOf("plot(1:2, [1 2; 3 4], 1:3, 1:3, 'bad', 'DeleteFcn', @(h, e) set(old, 'UserData', [get(old, "
                         "'UserData') sum(get(h, 'YData'))]))")
                  .identifier,
              "ZEVRA:plot:UnrecognizedLineStyleParameter");
    // The columns [1 3] and [2 4] add up to 4 and 6. Their lines exist by the time 'bad' is
    // refused, and their removal in reverse order puts 6 before 4.
    EXPECT_EQ(it.value("[get(a, 'Children') == old get(old, 'UserData')]"), "[1 6 4]") << "the last one went first";
}

TEST_P(PlotCommand, WarnsOfWhatItLeavesOut) {
    it.run("c = complex(1:2, 1); plot(c, 1:2); plot3(1:2, 1:2, c); plot(c);");
    it.run("plot('v6', 1:2)");
    const std::vector<HostError> expected = {
        {"ZEVRA:plot:IgnoreImaginaryXYPart", "Imaginary parts of complex X and/or Y arguments ignored"},
        {"ZEVRA:plot:IgnoreImaginaryXYZPart", "Imaginary parts of complex X, Y, and/or Z arguments ignored"},
        {"ZEVRA:plot:DeprecatedV6Argument",
         "The 'v6' argument to PLOT is deprecated, and will no longer be supported in a future release."}};
    // The list has to match exactly, so plot(c) must not have warned: there the imaginary part is
    // the Y data.
    EXPECT_EQ(it.takeWarnings(), expected);
}

TEST_P(PlotCommand, TakesTheNextColourAndThenTheNextStyle) {
    // Two colours and three styles make six combinations, and the style moves on once the colours
    // are used up. A style may include a marker, as ':o' does.
    it.run("set(a, 'NextPlot', 'add', 'ColorOrder', [1 0 0; 0 0 1], 'LineStyleOrder', '-|--|:o'); y = ones(2, 6);");
    EXPECT_EQ(of("plot(y)", "LineStyle"), "{'-'; '-'; '--'; '--'; ':'; ':'}");
    EXPECT_EQ(it.value("get(h(4:6), 'Marker')"), "{'none'; 'o'; 'o'}");
    EXPECT_EQ(it.value("get(h([1 2 3]), 'Color')"), "{[1 0 0]; [0 0 1]; [1 0 0]}");
    EXPECT_EQ(of("plot(1:2)", "Color"), red) << "the next command begins again";
    EXPECT_EQ(of("plot(y, 'g')", "LineStyle"), "{'-'; '--'; ':'; '-'; '--'; ':'}") << "the colour is given";
    // A marker without a style means no line at all. The colours run on through the three groups
    // and wrap round, yet the last group, which gives no style, gets the first one.
    EXPECT_EQ(of("plot(1, 2, 'x', 1, 2, '--', 1, 2)", "LineStyle"), "{'none'; '--'; '-'}");
    EXPECT_EQ(it.value("get(h, 'Marker')"), "{'x'; 'none'; 'none'}");
    EXPECT_EQ(it.value("get(h, 'Color')"), "{[1 0 0]; [0 0 1]; [1 0 0]}");
}

TEST_P(PlotCommand, AppliesSettingsToEveryLine) {
    EXPECT_EQ(of("plot([1 2; 3 4], 'g', 'LineWidth', 3)", "LineWidth"), "{3; 3}");
    EXPECT_EQ(of("plot(1:2, 1:2, 'm', struct('Tag', 'mine'))", "Color"), magenta) << "not a property named m";
    EXPECT_EQ(it.value("get(h, 'Tag')"), "'mine'");
    // The order of precedence: a default of the axes holds for the width, the ColorOrder beats the
    // default colour, and a property in the command beats both.
    it.run("set(a, 'NextPlot', 'add', 'DefaultLineLineWidth', 7, 'DefaultLineColor', 'g')");
    EXPECT_EQ(of("plot(1:2)", "LineWidth"), "7");
    EXPECT_EQ(it.value("get(h, 'Color')"), cyan) << "the axes' order wins over a default";
    EXPECT_EQ(of("plot(1:2, 'Color', 'r')", "Color"), red);
}

TEST_P(PlotCommand, SetsTheAxesUpUnlessItIsHeld) {
    // The axes is not held here, so each command has to undo the scales and ticks of the one
    // before. The last case shows that plain plot goes back to linear.
    const struct {
        const char *command, *scales, *minorTicks;
    } cases[] = {
        {"loglog(1:3)", "{'log' 'log'}", "{'on' 'on'}"},
        {"semilogx(1:3)", "{'log' 'linear'}", "{'on' 'off'}"},
        {"semilogy(1:3)", "{'linear' 'log'}", "{'off' 'on'}"},
        {"plot(1:3)", "{'linear' 'linear'}", "{'off' 'off'}"},
    };
    for (const auto& c : cases) {
        it.run(c.command);
        EXPECT_EQ(it.value("get(a, {'XScale' 'YScale'})"), c.scales) << c.command;
        EXPECT_EQ(it.value("get(a, {'XMinorTick' 'YMinorTick'})"), c.minorTicks) << c.command;
        EXPECT_EQ(it.value("{get(a, 'Box') get(a, 'View')}"), "{'on' [0 90]}") << c.command;
    }
    it.run("plot3(1:3, 1:3, 1:3)");
    EXPECT_EQ(it.value("get(a, 'View')"), "[322.5 30]");
    // A held axes keeps its scale, box and view. The two commands only add their lines to the one
    // from plot3.
    it.run("set(a, 'NextPlot', 'add', 'Box', 'off'); loglog(1:3); line(1:2, 1:2);");
    EXPECT_EQ(it.value("{get(a, {'XScale' 'Box'}) get(a, 'View') size(get(a, 'Children'))}"),
              "{{'linear' 'off'} [322.5 30] [3 1]}");
    it.run("set(a, 'NextPlot', 'replace'); set(gcf, 'DefaultAxesView', [10 20]); plot3(1:3, 1:3, 1:3)");
    EXPECT_EQ(it.value("get(a, 'View')"), "[10 20]") << "only the view from above gives way";
}

TEST_P(PlotCommand, DrawsIntoTheAxesThatItIsGiven) {
    // The second plot names its parent, so its two lines join the one in a, and b remains the
    // current axes. b is not held, so the last plot clears it, and the line after that makes two.
    it.run(
        "set(a, 'NextPlot', 'add'); plot(1); b = axes; plot(1, 1, 2, 2, 'Parent', a); plot(1); line(1, 2); plot(1); "
        "line(1, 2);");
    EXPECT_EQ(it.value("{size(get(a, 'Children')) size(get(b, 'Children'))}"), "{[3 1] [2 1]}");
    // With all figures gone the next one gets the number 1, by which the nested calls find the new
    // line and its parent.
    it.run("delete(get(0, 'Children')); line(1, 2);");
    EXPECT_EQ(it.value("get(get(get(get(1, 'Children'), 'Children'), 'Parent'), 'Type')"), "'axes'")
        << "made when there is none";
}

TEST_P(PlotCommand, StopsAtAnInterrupt) {
    // A value to recognise later: an interrupted command must not assign its result.
    it.run("h = 'nothing';");
    // The interrupt is requested from the axes' listener for new children, which places it in the
    // middle of the command, after the first line and before the other four.
    const auto interrupt = [](QBInterface*, void*, void*, bool) { utSetInterruptPending(1); };
    QBListener* firstLine = qbdNewChildAddedListener(qvHandleToQBInterface(it.number("a")), interrupt, nullptr);
    // Plain lines get a CreateFcn as well. It must not have run either, or h would be 1 and no
    // longer 'nothing'.
    EXPECT_NE(it.errorOf(makesSeries() ? "h = plot(ones(2, 5));" : "h = plot(ones(2, 5), 'CreateFcn', 'h = 1;');"),
              HostError{});
    // Removed before anything else is added to the axes, since another child would request the
    // next interrupt.
    qbdDeleteListener(firstLine);
    // Series are taken back when the command is interrupted, while the first plain line stays.
    EXPECT_EQ(it.value("{h size(get(a, 'Children'))}"), makesSeries() ? "{'nothing' [0 1]}" : "{'nothing' [1 1]}");
}

// User code runs in the middle of the command, and may do what it likes.
TEST_P(PlotCommand, SurvivesItsCallbacks) {
    // The callback deletes the very line that is being made. Series go on and make the second one,
    // plain lines stop after the first, and both return two handles that are no longer valid.
    it.run("made = []; h = plot([1 2; 3 4], 'CreateFcn', 'made = [made gcbo]; delete(get(a, ''Children''));');");
    EXPECT_EQ(it.value("{size(made) ishandle(h)}"),
              makesSeries() ? "{[1 2] [false; false]}" : "{[1 1] [false; false]}");
    // Drawing into another axes from the callback must not divert the command: both of its lines
    // go to a, and the callbacks add two to b.
    it.run(
        "b = axes; set([a b], 'NextPlot', 'add'); h = plot([1 2; 3 4], 'Parent', a, 'CreateFcn', 'line(1, 2, "
        "''Parent'', b)');");
    EXPECT_EQ(it.value("{size(get(a, 'Children')) size(get(b, 'Children'))}"), "{[2 1] [2 1]}");
    // The plot clears a to replace its contents, which deletes this line, and the line's callback
    // deletes the axes itself. The command then has no parent to draw into and must report that.
    it.run("set(a, 'NextPlot', 'replace'); line(1, 2, 'Parent', a, 'DeleteFcn', 'delete(a)');");
    const HostError noParent = {"ZEVRA:plot:ParentDestroyedDuringCreation", "Parent destroyed during line creation"},
                    noAxes = {"ZEVRA:plot:ParentAxesDestroyedDuringCreation",
                              "Parent axes destroyed during line creation"};
    EXPECT_EQ(it.errorOf("plot(1:2, 'Parent', a)"), makesSeries() ? noParent : noAxes);
}
