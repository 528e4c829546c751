// What figure properties accept, refuse and return.
#include "figure/figure_data.h"
#include "include/property_access.h"
#include "object_model/object_creation.h"
#include "tests/support/test_host.h"

namespace {

// Every test starts from a figure created without any properties, which is what lets the factory
// values be checked. The tests then set values by script and compare the text of what is read back
// or of the error raised. The last one also goes through the C++ accessors, to compare them with
// the property. All figures are deleted afterwards, including those a test adds.
struct FigurePropertiesTest : testing::Test {
    FigurePropertiesTest() { it.run("f = figure;"); }
    ~FigurePropertiesTest() override { it.run("delete(get(0, 'Children'))"); }
    GObject_tag* figure() { return static_cast<GObject_tag*>(handle2pointer(it.number("f"))); }
    TestHost& it = host();
};

// Creates axes directly from the class id, without running a script command. The defaultParent
// callback hands back the object it receives, so it does not go looking for another figure.
GObject_tag* axesIn(GObject_tag* figure) {
    return qv::createObject({.classId = AXES_object,
                             .defaultParent = [](GObject_tag* parent) { return parent; },
                             .candidate = figure},
                            0, nullptr)
        .get();
}

}  // namespace

TEST_F(FigurePropertiesTest, StartWithTheirFactoryValues) {
    const struct {
        const char *property, *value;
    } cases[] = {
        {"Color", "[0 0 0]"},
        {"CloseRequestFcn", "'closereq'"},
        {"NextPlot", "'add'"},
        {"MenuBar", "'figure'"},
        {"ToolBar", "'auto'"},
        {"Renderer", "'None'"},
        {"RendererMode", "'auto'"},
        {"SelectionType", "'normal'"},
        {"Pointer", "'arrow'"},
        {"PointerShapeHotSpot", "[1 1]"},
        {"MinColormap", "64"},
        {"Units", "'pixels'"},
        {"PaperUnits", "'inches'"},
        {"PaperPosition", "[0.25 2.5 8 6]"},
        {"PaperPositionMode", "'manual'"},
        {"PaperSize", "[8.5 11]"},
        {"PaperType", "'usletter'"},
        {"CurrentCharacter", "''"},
        {"CurrentKey", "''"},
        {"CurrentModifier", "{}"},
        {"CurrentObject", "[]"},
        {"CurrentAxes", "[]"},
        {"JavaFrame", "[]"},
        {"PrintTemplate", "[]"},
        {"WindowStyle", "'normal'"},
        {"XVisualMode", "'auto'"},
    };
    // The comparison is on printed text, so the type matters as well as the value: '' , {} and []
    // are three different empties.
    for (const auto& c : cases) EXPECT_EQ(it.value("get(f, '" + std::string(c.property) + "')"), c.value) << c.property;

    // The dither colours are fractions such as 1/3, 1/2 and 1/6; times 42 they become the whole
    // numbers 14, 21 and 7.
    it.run("c = get(f, 'Colormap'); d = get(f, 'Dithermap') * 42; a = get(f, 'Alphamap');");
    // Sampled rows of the colour map, times 32 to make them whole: the second row listed is entry
    // 11, with green at 30/32.
    EXPECT_EQ(it.value("[c(1, :); c(11, :); c(12, :); c(23, :); c(33, :); c(44, :); c(64, :)] * 32"),
              "[32 0 0; 32 30 0; 31 32 0; 0 32 2; 0 32 32; 1 0 32; 32 0 3]");
    // The sampled rows lie at the places where the pattern changes. Subtracting the expected table
    // must leave eleven rows of zeros.
    EXPECT_EQ(it.value("d([1 9 10 24 25 38 39 50 56 57 64], :) - [14 14 0; 42 42 0; 0 14 21; 42 42 21; 0 14 "
                       "42; 42 28 42; 7 0 0; 0 42 0; 0 0 42; 0 0 0; 42 42 42]"),
              it.value("zeros(11, 3)"));
    // The alpha map has 64 entries and runs from 0 to 1.
    EXPECT_EQ(it.value("{size(c) size(d) size(a) a([1 64])}"), "{[64 3] [64 3] [1 64] [0 1]}");
}

TEST_F(FigurePropertiesTest, KeepWhatTheyAccept) {
    const struct {
        const char *property, *value, *read;
    } cases[] = {
        {"Color", "'w'", "[1 1 1]"},
        {"Color", "'none'", "'none'"},
        {"Colormap", "single([0 0.5 1])", "[0 0.5 1]"},
        {"Colormap", "zeros(0, 0)", "zeros(0, 3)"},
        {"Alphamap", "[0 1]", "[0 1]"},
        {"Pointer", "'fullcross'", "'fullcrosshair'"},
        {"PointerShapeHotSpot", "[16 16]", "[16 16]"},
        {"CurrentCharacter", "'b'", "'b'"},
        {"WaitStatus", "{1 'a'}", "{1 'a'}"},
        {"ExportTemplate", "struct('a', 1)", "struct('a', 1)"},
        {"XVisual", "get(f, 'XVisual')", "get(f, 'XVisual')"},
        {"XDisplay", "get(f, 'XDisplay')", "get(f, 'XDisplay')"},
        {"IntegerHandle", "'yes'", "'on'"},
        {"Name", "''", "''"},
        {"ResizeFcn", "{'a' 1}", "{'a' 1}"},
        {"SelectionType", "'alt'", "'alt'"},
    };
    // The third column is evaluated too, so it can be an expression. It differs from the second
    // where a value is normalised: 'w' becomes [1 1 1], 'fullcross' is completed to
    // 'fullcrosshair', 'yes' turns into 'on', and an empty map gets three columns. The XVisual and
    // XDisplay rows put back what the figure reports itself, as valid names depend on the display.
    for (const auto& c : cases) {
        const std::string name = "'" + std::string(c.property) + "'";
        it.run("set(f, " + name + ", " + c.value + ")");
        EXPECT_EQ(it.value("get(f, " + name + ")"), it.value(c.read)) << c.property << " " << c.value;
    }
    // The shape uses the three values 1, 2 and NaN together; the table of bad values below shows
    // that 0 is refused.
    it.run("p = ones(16); p(1) = NaN; p(2) = 2; set(f, 'PointerShapeCData', p)");
    EXPECT_EQ(it.value("get(f, 'PointerShapeCData')"), it.value("p"));
    // Choosing a renderer by name also takes the choice away from the automatic mode.
    it.run("set(f, 'Renderer', 'zbuffer')");
    EXPECT_EQ(it.value("get(f, 'RendererMode')"), "'manual'");
    it.takeWarnings();
}

TEST_F(FigurePropertiesTest, SayWhatIsWrong) {
    const struct {
        const char *property, *value;
        HostError error;
    } cases[] = {
        {"Colormap", "'x'", {"ZEVRA:Figure:Colormap", "Colormap must be an array of type double, float or sparse"}},
        {"Colormap",
         "ones(3, 4)",
         {"ZEVRA:Figure:Colormap", "Colormap must be an M-by-3 array of RGB color intensities"}},
        {"Colormap", "[0 0 1.5]", {"ZEVRA:Figure:Colormap", "All colormap intensities must be between 0 and 1"}},
        {"Colormap", "[0 0 NaN]", {"ZEVRA:Figure:Colormap", "All colormap intensities must be between 0 and 1"}},
        {"CurrentAxes", "1e9", {"ZEVRA:Figure:CurrentAxes", "Argument specified must be a valid axes handle"}},
        {"CurrentAxes",
         "f",
         {"ZEVRA:Figure:CurrentAxes", "figure handle passed to 'CurrentAxes' property - valid axes handle required"}},
        {"PointerShapeCData", "ones(4)", {"ZEVRA:Figure:SetPointerShapeCData", "PointerShapeCData must be 16-by-16"}},
        {"PointerShapeHotSpot",
         "[1; 1]",
         {"ZEVRA:Figure:SetPointerShapeHotSpot", "PointerShapeHotSpot must be 1-by-2"}},
        {"PointerShapeHotSpot", "'ab'", {"ZEVRA:qv:set_chck:ExpectedNumeric", "Value must be numeric"}},
        {"WindowStyle",
         "'docked'",
         {"ZEVRA:Figure:SetWindowStyle", "Cannot set WindowStyle to 'docked' on a non-Java figure."}},
        {"PaperSize", "[0 4]", {"ZEVRA:Figure:SetPaperSize", "Width and height must be > 0"}},
        {"PaperSize", "[4 NaN]", {"ZEVRA:Figure:SetPaperSize", "Width and height must be > 0"}},
    };
    // Identifier and message are both compared here. Several rows differ only in the kind of
    // mistake: 1e9 is no handle at all, while f is a valid handle of the wrong class. NaN must
    // fail the range checks as well, although it is neither below nor above a limit.
    for (const auto& c : cases)
        EXPECT_EQ(it.errorOf("set(f, '" + std::string(c.property) + "', " + c.value + ")"), c.error)
            << c.property << " " << c.value;

    // These values share one general message that names the property. The hot spot must lie within
    // 1 to 16, so 0 and 17 are the nearest values outside, and 98 is refused although it is the
    // code of the character 'b'.
    const struct {
        const char *property, *value;
    } badValues[] = {
        {"PointerShapeCData", "zeros(16)"},
        {"PointerShapeHotSpot", "[0 1]"},
        {"PointerShapeHotSpot", "[1 17]"},
        {"PointerShapeHotSpot", "[1 NaN]"},
        {"CurrentCharacter", "'ab'"},
        {"CurrentCharacter", "98"},
        {"XVisual", "'none'"},
        {"XDisplay", "'nowhere:7'"},
        {"PrintTemplate", "1"},
        {"MinColormap", "-1"},
        {"Units", "'miles'"},
    };
    for (const auto& c : badValues)
        EXPECT_EQ(it.errorOf("set(f, '" + std::string(c.property) + "', " + c.value + ")").text,
                  "Bad value for figure property: '" + std::string(c.property) + "'.")
            << c.value;
    // An empty HostError means that no error was raised, so any error will do for the read-only
    // properties.
    for (const char* readOnly : {"CurrentKey", "CurrentModifier", "FixedColors", "JavaFrame"})
        EXPECT_NE(it.errorOf("set(f, '" + std::string(readOnly) + "', 0)"), HostError{}) << readOnly;
    it.takeWarnings();
}

TEST_F(FigurePropertiesTest, StayAsTheyAreWhenDockingIsNotMeantToBe) {
    // In standalone mode a request to dock is ignored, whereas the table above expects an error
    // for it. The flag is reset before the check because the run mode is shared with the tests
    // that follow.
    svGetRunMode().standalone = true;
    it.run("set(f, 'WindowStyle', 'docked')");
    svGetRunMode().standalone = false;
    EXPECT_EQ(it.value("get(f, 'WindowStyle')"), "'normal'");
}

TEST_F(FigurePropertiesTest, CurrentAxesIsTheFirstOneUntilAnotherIsChosen) {
    GObject_tag *first = axesIn(figure()), *second = axesIn(figure());
    // A null pointer withdraws the choice of current axes. The figure then falls back to the first
    // of its children, which is the one created last, here second.
    set_figure_CurrentAxesNotify(figure(), nullptr);
    EXPECT_EQ(goGetHandle(figure(), "CurrentAxes"), second->handle);
    goSetHandle(figure(), "CurrentAxes", first->handle);
    EXPECT_EQ(get_figure_CurrentAxis(figure()), first);
    it.run("other = figure;");
    // The handle goes into the workspace as a double, since printing it into the script could lose
    // digits.
    dqArray_tag* handle = dqMakeDouble(first->handle);
    inSetVariable("a", handle);
    EXPECT_EQ(it.errorOf("set(other, 'CurrentAxes', a)"),
              (HostError{"ZEVRA:Figure:CurrentAxes", "Axes must be an existing child of figure"}));
    // Deleting the chosen axes must not leave a dangling choice; the remaining ones take over.
    it.run("delete(a)");
    EXPECT_EQ(get_figure_CurrentAxis(figure()), second);

    GObject_tag* other = static_cast<GObject_tag*>(handle2pointer(it.number("other")));
    // Asking a figure without axes for its current ones creates them, as a child of that figure,
    // and the property then reports the same object.
    GObject_tag* made = get_figure_CurrentAxis(other);
    ASSERT_TRUE(made);
    EXPECT_EQ(ggo_parent(made), other);
    EXPECT_EQ(goGetHandle(other, "CurrentAxes"), made->handle);
    it.run("set(other, 'UseQV2', 'on', 'CurrentAxes', other)");  // accepts any handle
    // The property was just given the handle of the figure itself, so the accessor must not hand
    // that on: its callers get an object of the axes class in any case.
    EXPECT_EQ(get_figure_CurrentAxis(other)->classId, AXES_object);
}
