// The values that axes properties accept and return, and the side effects of a set.
#include "axes/axes_object.h"
#include "axes/properties/accessors.h"
#include "object_model/properties/set_checks.h"
#include "tests/support/test_host.h"

namespace {

// A test gets a new figure f and axes a as host variables. The destructor deletes all children of
// the root, so further figures that a test opens are gone before the next test starts.
struct AxesPropertiesTest : testing::Test {
    AxesPropertiesTest() { it.run("f = figure; a = axes;"); }
    ~AxesPropertiesTest() override { it.run("delete(get(0, 'Children'))"); }

    // The set and the read are two separate host commands, so the expression sees the side effects
    // of a finished set. The text goes into the command as host source: it brings its own quotes
    // and may hold several name and value pairs.
    std::string after(const std::string& set, const std::string& expression) {
        it.run("set(a, " + set + ")");
        return it.value(expression);
    }
    TestHost& it = host();
};

}  // namespace

TEST_F(AxesPropertiesTest, HaveTheirFactoryValues) {
    // A row holds names separated by spaces and the cell array that their values should print as,
    // in the same order.
    const struct {
        const char* names;
        const char* values;
    } cases[] = {
        {"Position OuterPosition LooseInset", "{[0.13 0.11 0.775 0.815] [0 0 1 1] [0.13 0.11 0.095 0.075]}"},
        {"XLim YLim ZLim CLim ALim", "{[0 1] [0 1] [0 1] [0 1] [0 1]}"},
        {"XLimMode CLimMode XTickMode ZTickLabelMode TickDirMode WarpToFillMode",
         "{'auto' 'auto' 'auto' 'auto' 'auto' 'auto'}"},
        {"Color AmbientLightColor XColor", "{'none' [1 1 1] [1 1 1]}"},
        {"ColorOrder", "{[0 1 1; 1 0 1; 1 1 0; 1 0 0; 0 1 0; 0 0 1]}"},
        {"LineStyleOrder LineWidth GridLineStyle Layer", "{'-' 0.5 ':' 'bottom'}"},
        {"Box XGrid XMinorTick NextPlot Projection DrawMode", "{'off' 'off' 'off' 'replace' 'orthographic' 'normal'}"},
        {"TickLength TickDir XScale YDir XAxisLocation YAxisLocation",
         "{[0.01 0.025] 'in' 'linear' 'normal' 'bottom' 'left'}"},
        {"FontName FontSize FontUnits FontAngle FontWeight", "{'Helvetica' 10 'points' 'normal' 'normal'}"},
        {"DataAspectRatio PlotBoxAspectRatio View WarpToFill Units", "{[1 1 1] [1 1 1] [0 90] 'on' 'normalized'}"},
    };
    for (const auto& c : cases) {
        std::string values;
        // The stream still counts as good after the last name and turns false only when a read
        // fails. The last pass therefore finds no name, and the inner test keeps it from asking
        // for an empty property.
        for (std::istringstream names(c.names); names;) {
            std::string name;
            if (names >> name) values += (values.empty() ? "" : " ") + it.value("get(a, '" + name + "')");
        }
        // Braces around the joined values give the notation of the table: for XLimMode and
        // CLimMode that is {'auto' 'auto'}.
        EXPECT_EQ("{" + values + "}", c.values) << c.names;
    }
}

TEST_F(AxesPropertiesTest, RefuseWhatTheyCannotBe) {
    // For properties whose refusal names the property and gives no further reason.
    const auto badValue = [](const std::string& name) {
        return HostError{"ZEVRA:qv:propswch:FindObjFailed", "Bad value for axes property: '" + name + "'."};
    };
    // Equal, falling and NaN pairs share this error, so [1 1] is refused just as [2 1] is.
    const HostError badLimits = {"ZEVRA:qv:propswch:PropertyError",
                                 "Bad value for axes property: 'XLim'\nValues must be increasing and non-NaN."};
    // The character matrix given to Xform is 4x4 and still gets the message about dimensions, so
    // the check covers the class of the value as well as its size.
    const struct {
        const char* set;
        HostError error;
    } cases[] = {
        {"'XLim', [1 1]", badLimits},
        {"'XLim', [2 1]", badLimits},
        {"'XLim', [NaN 1]", badLimits},
        {"'XTick', [1 3 2]",
         {"ZEVRA:qv:set_chck:ExpectedMonotonicallyIncreasing", "Values must be monotonically increasing"}},
        {"'View', 'a'", {"ZEVRA:qv:axes:ExpectedNumeric", "View [azimuth elevation] must be numeric"}},
        {"'View', [1 2 3]",
         {"ZEVRA:qv:axes:ExpectedTwoElementVector", "View [azimuth elevation] must be a two element vector"}},
        {"'View', [0 Inf]", {"ZEVRA:args:ExpectedFinite", "Values must be finite."}},
        {"'Xform', zeros(3)", {"ZEVRA:qv:axes:BadMatrixDimensions", "A 4x4 matrix is required for the XForm property"}},
        {"'Xform', ['abcd'; 'abcd'; 'abcd'; 'abcd']",
         {"ZEVRA:qv:axes:BadMatrixDimensions", "A 4x4 matrix is required for the XForm property"}},
        {"'DataAspectRatio', 'abc'", {"ZEVRA:qv:axes:ParamMustBeNumeric", "DataAspectRatio must be numeric"}},
        {"'PlotBoxAspectRatio', [1 1]",
         {"ZEVRA:qv:axes:ParamMustBe3ElementNumericVector", "PlotBoxAspectRatio must be a 3 element numeric vector"}},
        {"'DataAspectRatio', [1 0 1]",
         {"ZEVRA:qv:axes:ParamMustBePositiveFinite", "DataAspectRatio values must be finite and greater than zero"}},
        {"'CameraUpVector', [1 2]",
         {"ZEVRA:qv:axes:Expected3ElementNumericVector", "3 element numeric vector required"}},
        {"'ColorOrder', zeros(0, 3)", {"ZEVRA:qv:axes:BadColorOrder", "ColorOrder must contain at least one color"}},
        {"'LineStyleOrder', 'r'", badValue("LineStyleOrder")},
        {"'LineStyleOrder', '-|q'", badValue("LineStyleOrder")},
        {"'AspectRatio', [0 1]", badValue("AspectRatio")},
        {"'LineWidth', 0", {"ZEVRA:qv:set_chck:ExpectedFinitePositive", "Value must be finite and greater than zero"}},
    };
    // The printed list of all properties must be the same after the refused sets. This catches a
    // set that reports its error but has already stored a part or turned a mode to manual.
    const std::string before = it.value("get(a)");
    for (const auto& c : cases) EXPECT_EQ(it.errorOf("set(a, " + std::string(c.set) + ")"), c.error) << c.set;
    EXPECT_EQ(it.value("get(a)"), before);
    // The value 1 doesn't matter here, since the set is refused because of the name. Only the text
    // of the error is compared, not its identifier.
    for (const char* name : {"CurrentPoint", "RenderLimits", "TightInset", "x_ViewTransform", "x_RenderScale"})
        EXPECT_EQ(it.errorOf("set(a, '" + std::string(name) + "', 1)").text,
                  "Attempt to modify read-only axes property: '" + std::string(name) + "'.");
}

TEST_F(AxesPropertiesTest, TurnTheirModeToManual) {
    // XLim gets [0 1], which is also its factory value: giving a value turns the mode to manual
    // even if the value stays the same.
    const struct {
        const char* name;
        const char* value;
    } cases[] = {{"XLim", "[0 1]"},
                 {"ALim", "[0 2]"},
                 {"YTick", "[0.1 0.2]"},
                 {"ZTickLabel", "'a'"},
                 {"CameraPosition", "[1 2 3]"},
                 {"CameraViewAngle", "5"},
                 {"TickDir", "'out'"},
                 {"DataAspectRatio", "[1 2 3]"},
                 {"WarpToFill", "'off'"}};
    for (const auto& c : cases) {
        const std::string mode = "get(a, '" + std::string(c.name) + "Mode')";
        // The rows share one axes, so this also shows that no earlier row has touched this mode.
        // Setting CameraPosition, for example, must leave CameraViewAngleMode at 'auto' for the
        // row after it.
        EXPECT_EQ(it.value(mode), "'auto'") << mode;
        EXPECT_EQ(after("'" + std::string(c.name) + "', " + c.value, mode), "'manual'") << mode;
    }
    EXPECT_EQ(it.value("get(a, 'YTick')"), "[0.1 0.2]");
    // Back in automatic mode the two ticks given above must be replaced. The size has to exceed [0
    // 2] in both elements, which means at least one row and more than two columns.
    EXPECT_EQ(after("'YTickMode', 'auto'", "size(get(a, 'YTick')) > [0 2]"), "[true true]");
    // The loop left both camera modes at 'manual'. A new View takes the camera position back to
    // automatic, but leaves the view angle as it was given.
    EXPECT_EQ(after("'View', [45 30]", "{get(a, 'CameraPositionMode') get(a, 'CameraViewAngleMode')}"),
              "{'auto' 'manual'}");
}

TEST_F(AxesPropertiesTest, KeepWhatTheyComputeWhenItTurnsManual) {
    // Nothing is drawn between adding the line and turning the modes, so the limits must be
    // brought up to date before they are fixed. Otherwise XLim would stay at [0 1] instead of [0
    // 20].
    it.run("line('Parent', a, 'XData', [0 20], 'YData', [0 1]); set(a, 'XLimMode', 'manual', 'YTickMode', 'manual')");
    EXPECT_EQ(it.value("{get(a, 'XLim') count(get(a, 'YTick')) > 1}"), "{[0 20] true}");
}

TEST_F(AxesPropertiesTest, HaveTheViewOfTheirCamera) {
    // The new camera position shares x and z, both 0.5, with the middle of the unit box and lies
    // in front of it along y. View must follow the camera to azimuth 0 and elevation 0 and forget
    // the [30 30] set before.
    it.run("set(a, 'View', [30 30]); drawnow; set(a, 'CameraPosition', [0.5 -9 0.5])");
    EXPECT_EQ(it.value("get(a, 'View')"), "[0 0]");
    // The pairs of one set act in their order: the position turns its mode to manual, and the View
    // after it turns it back.
    EXPECT_EQ(after("'CameraPosition', [1 2 3], 'View', [0 0]", "get(a, {'View' 'CameraPositionMode'})"),
              "{[0 0] 'auto'}");
}

TEST_F(AxesPropertiesTest, AreTheSameInACopy) {
    // The two 'off' values follow the log scale and the grid that they belong to. The copy has to
    // end up with them too, in whatever order it takes over the properties.
    it.run(
        "set(a, 'XScale', 'log', 'XMinorTick', 'off', 'YScale', 'log', 'YGrid', 'on', 'YMinorGrid', 'off');"
        "b = copyobj(a, get(a, 'Parent'));");
    EXPECT_EQ(it.value("get(b, {'XScale' 'XMinorTick' 'YGrid' 'YMinorGrid'})"), "{'log' 'off' 'on' 'off'}");
}

TEST_F(AxesPropertiesTest, SizeTheExponentsWithTheFont) {
    // The expected sizes fit two thirds of the font size, with a lower bound for small fonts: 12
    // gives 8 and 30 gives 20, but 7 gives 6 rather than 4.67, and 5 stays 5.
    for (const auto& [size, exponent] : {std::pair{12, 8.0}, {5, 5.0}, {30, 20.0}, {7, 6.0}}) {
        it.run("set(a, 'FontSize', " + std::to_string(size) + ")");
        EXPECT_EQ(it.number("get(a, 'ExpFontSize')"), exponent) << size;
    }
    // The loop ended with a font size of 7, for which the exponents have 6. The 3 given here
    // doesn't show in what is read.
    it.run("set(a, 'ExpFontSize', 3)");
    EXPECT_EQ(it.number("get(a, 'ExpFontSize')"), 6);
    // The size comes before the units, so 12 is taken as points and then converted to a fraction
    // of the axes. Going back to points must return 12, apart from rounding.
    it.run("set(a, 'FontSize', 12, 'FontUnits', 'normalized')");
    EXPECT_LT(it.number("get(a, 'FontSize')"), 0.1);
    it.run("set(a, 'FontUnits', 'points')");
    EXPECT_NEAR(it.number("get(a, 'FontSize')"), 12, 1e-9);
    // Half an inch is 36 points. Two thirds of that are 24 points, or a third of an inch, so the
    // lower bound for small fonts must be applied in points and not to the bare number.
    it.run("set(a, 'FontUnits', 'inches'); set(a, 'FontSize', 0.5)");
    EXPECT_NEAR(it.number("get(a, 'ExpFontSize')"), 1 / 3.0, 1e-9);
}

TEST_F(AxesPropertiesTest, KeepTheFontSizeThatNormalizedUnitsConvert) {
    // Here the units are normalized from creation on, without a size being given. The factory size
    // of 10 points has to be what is converted, for axes and text alike.
    for (const std::string make : {"axes('FontUnits', 'normalized')", "text(0, 0, 'x', 'FontUnits', 'normalized')"}) {
        it.run("h = " + make + "; drawnow; set(h, 'FontUnits', 'points')");
        EXPECT_NEAR(it.number("get(h, 'FontSize')"), 10, 1e-9) << make;
    }
}

TEST_F(AxesPropertiesTest, KeepTheirOlderNames) {
    // Drops the warnings collected so far, so that the comparison below sees those of the next set
    // alone.
    it.takeWarnings();
    it.run("set(a, 'XTickLabels', 'a|b', 'YMinorTicks', 'on')");
    const std::vector<HostError> warnings = {
        {"ZEVRA:Plexiview:RenamedProperty:XTickLabels",
         "axes XTickLabels has been renamed XTickLabel for consistency with all other\nmode/value property pairs, "
         "whose root names are singular, not plural."},
        {"ZEVRA:Plexiview:RenamedProperty:YMinorTicks",
         "axes YMinorTicks has been renamed YMinorTick for consistency\nwith other axes properties, whose names are "
         "singular, not plural."}};
    EXPECT_EQ(it.takeWarnings(), warnings);
    // A set by the older name has the same side effects as one by the newer name: the labels' mode
    // is manual now.
    EXPECT_EQ(it.value("{get(a, 'XTickLabelMode') get(a, 'YMinorTick')}"), "{'manual' 'on'}");
    // A bar separates labels in a string, so 'a|b' is read back as a column of two.
    EXPECT_EQ(it.value("get(a, 'XTickLabel')"), "{'a'; 'b'}");

    // Defaults accept the older name as well. The value is stored once and can be read under both
    // names, and the new axes takes it up.
    it.run("set(f, 'DefaultAxesZMinorTicks', 'on'); b = axes;");
    EXPECT_EQ(it.value("{get(b, 'ZMinorTick') get(f, 'DefaultAxesZMinorTick') get(f, 'DefaultAxesZMinorTicks')}"),
              "{'on' 'on' 'on'}");
    // The word 'remove' deletes the default instead of becoming its value, and the older name must
    // reach the same entry as the newer one.
    it.run("set(f, 'DefaultAxesZMinorTicks', 'remove')");
    EXPECT_EQ(it.value("get(f, 'DefaultAxesZMinorTick')"), "'off'");
}

TEST_F(AxesPropertiesTest, FixTheRatioThatIsGiven) {
    // The first element is the ratio of the plot box and the second that of the data, and NaN
    // marks the one that isn't given. [2 NaN] becomes the box ratio [2 1 1].
    it.run("set(a, 'AspectRatio', [2 NaN])");
    EXPECT_EQ(it.value("{get(a, 'PlotBoxAspectRatio') get(a, 'PlotBoxAspectRatioMode') get(a, 'DataAspectRatioMode')}"),
              "{[2 1 1] 'manual' 'auto'}");
    // The same axes still has its manual box ratio from above. Giving the data ratio must also
    // return the box to automatic, so that one of the two is fixed and not both.
    it.run("set(a, 'AspectRatio', [NaN 3])");
    EXPECT_EQ(it.value("{get(a, 'DataAspectRatio') get(a, 'PlotBoxAspectRatioMode') get(a, 'DataAspectRatioMode')}"),
              "{[1 3 1] 'auto' 'manual'}");
}

TEST_F(AxesPropertiesTest, ShowTheUpVectorAsIfNoAxisWereReversed) {
    EXPECT_EQ(after("'XDir', 'reverse', 'CameraUpVector', [1 2 0]", "get(a, 'CameraUpVector')"), "[1 2 0]");
    // The stored vector has x negated because XDir is reversed, while a get undoes this and shows
    // the 1 that was set. Code that reads the object directly must expect the stored sign.
    EXPECT_EQ(get_axis_CameraUpVector(static_cast<GObject_tag*>(handle2pointer(it.number("a"))))->x, -1);
}

TEST_F(AxesPropertiesTest, ReadAndWriteLists) {
    // Cells and bars both separate styles, so two cells make three entries. The colour letter of
    // 'r--' is accepted but not kept.
    EXPECT_EQ(after("'LineStyleOrder', {'r--' 'o|-.'}", "get(a, 'LineStyleOrder')"), "{'r--'; 'o'; '-.'}");
    const LineStyleList& styles = *get_axis_linestyleorder(static_cast<GObject_tag*>(handle2pointer(it.number("a"))));
    // Styles and markers are parallel lists, where one index describes one entry. A marker alone,
    // like 'o', has LINE_NONE at its place, and a line alone has MARKER_NONE.
    EXPECT_EQ(styles.styles, (std::vector<int>{LINE_DASH, LINE_NONE, LINE_DASHDOT}));
    EXPECT_EQ(styles.markers, (std::vector<int>{MARKER_NONE, MARKER_CIRCLE, MARKER_NONE}));
    EXPECT_EQ(after("'ColorOrder', [1 0 0; 0 0.5 1]", "get(a, 'ColorOrder')"), "[1 0 0; 0 0.5 1]");
    EXPECT_EQ(it.value("size(get(a, 'x_RenderTransform'))"), "[4 4]");
    EXPECT_EQ(it.value("size(get(a, 'x_RenderOffset'))"), "[3 1]");
}
