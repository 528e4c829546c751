// Axes being made, made current and deleted, as the command axes does it.
#include "axes/properties/accessors.h"
#include "object_model/object_ref.h"
#include "tests/support/test_host.h"

namespace {

// Scripts run in the host make, select and delete axes, and the tests compare what the script sees
// afterwards, or call the accessors on the object behind a handle. Figures are addressed by fixed
// numbers such as 1, so the destructor deletes all children of the root after each test and
// numbering can begin again. A test that left figures behind would shift the handles of the next
// one.
struct AxesTest : testing::Test {
    ~AxesTest() override { it.run("delete(get(0, 'Children'))"); }
    TestHost& it = host();
};

GObject_tag* objectOf(const std::string& expression) {
    return static_cast<GObject_tag*>(handle2pointer(host().number(expression)));
}

}  // namespace

TEST_F(AxesTest, AreMadeInTheCurrentFigure) {
    // The callback asks the parent for its current axes while the creation still runs, so seen
    // equals a only if the axes became current before CreateFcn was called.
    it.run("seen = 0; a = axes('CreateFcn', 'seen = get(get(gcbo, ''Parent''), ''CurrentAxes'');');");
    EXPECT_EQ(it.value("{get(0, 'Children') seen == a get(a, 'Type')}"), "{1 true 'axes'}");
    // Making c in figure 1 leaves figure 2 current: the last bare axes lands in f and takes the
    // place of b as its current axes.
    it.run("f = figure; b = axes; c = axes('Parent', 1); axes");
    EXPECT_EQ(it.value("{get(b, 'Parent') get(c, 'Parent') get(1, 'CurrentAxes') == c get(f, 'CurrentAxes') == b}"),
              "{2 1 true false}");
}

TEST_F(AxesTest, BecomeCurrentAgain) {
    // Before axes(a) the order of children was b, then a, as b was made later. The call also moves
    // a to the front.
    it.run("a = axes; b = axes; figure; axes(a)");
    EXPECT_EQ(it.value("[get(0, 'CurrentFigure') get(1, 'CurrentAxes') == a all(get(1, 'Children') == [a; b])]"),
              "[1 1 1]");
    it.run("l = figure;");
    const struct {
        const char* call;
        HostError error;
    } cases[] = {
        {"axes(l)", {"ZEVRA:qv:axes:BadAxesHandle", "Invalid axes handle"}},
        {"x = axes(a)", {"ZEVRA:args:TooManyOutputs", "Too many output arguments."}},
        {"[x, y] = axes", {"ZEVRA:args:TooManyOutputs", "Too many output arguments."}},
        {"axes(a, b)", {"ZEVRA:args:TooManyInputs", "Too many input arguments."}},
        {"axes(a, 'Box', 'on')", {"ZEVRA:args:TooManyInputs", "Too many input arguments."}},
    };
    for (const auto& c : cases) EXPECT_EQ(it.errorOf(c.call), c.error) << c.call;
    EXPECT_NE(it.errorOf("axes('Box', 'perhaps')"), HostError{});
    EXPECT_EQ(it.value("size(get(1, 'Children'))"), "[2 1]") << "an axes that could not be finished stays";
}

TEST_F(AxesTest, BeginWithTheirOuterPositionInCharge) {
    it.run("a = axes; b = axes('Position', [0.2 0.2 0.5 0.5]); c = copyobj(a, 1); d = copyobj(b, 1);");
    EXPECT_EQ(it.value("get([a b c d], 'ActivePositionProperty')"),
              "{'outerposition'; 'position'; 'outerposition'; 'position'}");
}

TEST_F(AxesTest, MeasureTicksForTheirView) {
    it.run("a = axes('TickLength', [0.1 0.3]);");
    GObject_tag* axes = objectOf("a");
    const struct {
        const char* view;
        // A view is flat when both angles are multiples of 90. The expected values fit fractions
        // being dropped: 90.9 counts as 90, 89.9 as 89. And 1e18 leaves 10 when divided by 90.
        int dimension;
    } cases[] = {{"[0 90]", 2},   {"[90 0]", 2},   {"[-90 180]", 2}, {"[45 30]", 3},
                 {"[89.9 0]", 3}, {"[90.9 0]", 2}, {"[1e18 0]", 3}};
    for (const auto& c : cases) {
        it.run("set(a, 'View', " + std::string(c.view) + ")");
        EXPECT_EQ(get_axis_dimension(axes), c.dimension) << c.view;
        EXPECT_EQ(get_axis_ticklength(axes), c.dimension == 2 ? 0.1 : 0.3);
    }
}

TEST_F(AxesTest, GoWithAllTheyOwn) {
    it.run(
        "f = figure('Visible', 'off'); a = axes('Parent', f, 'Color', 'r', 'Xform', [1 0 0 0; 0 1 0 0; 0 0 1 0; 0 0 0 "
        "1], 'XTick', 1:3, 'XTickLabel', 'a|b');");
    // Taken before the deletion, because the handle can no longer be looked up afterwards.
    const qv::ObjectRef axes(objectOf("a"));
    it.run("delete(a)");
    EXPECT_FALSE(axes.record());
}
