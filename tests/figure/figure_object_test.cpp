// Figures being made, shown again and deleted, as the command figure does it.
#include "figure/figure_data.h"
#include "include/internal/root_services.h"
#include "tests/support/test_host.h"

namespace {

GObject_tag* objectWithHandle(double handle) { return static_cast<GObject_tag*>(handle2pointer(handle)); }

struct FigureTest : testing::Test {
    ~FigureTest() override { it.run("delete(get(0, 'Children'))"); }
    TestHost& it = host();
};

}  // namespace

TEST_F(FigureTest, TakesTheLowestFreeNumber) {
    it.run("a = figure; b = figure('Name', 'second'); c = figure(7); delete(a); d = figure;");
    EXPECT_EQ(it.value("[b c d]"), "[2 7 1]");
    EXPECT_EQ(it.value("get(0, 'CurrentFigure')"), "1");
    EXPECT_EQ(it.value("get(0, 'Children')"), "[1; 7; 2]");
    EXPECT_EQ(it.value("get(b, 'Name')"), "'second'");
    EXPECT_EQ(it.value("get(c, 'IntegerHandle')"), "'on'");
}

TEST_F(FigureTest, ShowsTheOneThatExists) {
    it.run("a = figure('Visible', 'off'); b = figure('Visible', 'off');");
    EXPECT_EQ(it.value("{get(0, 'CurrentFigure') get(b, 'Visible')}"), "{2 'off'}");
    it.run("c = figure(a);");
    EXPECT_EQ(it.value("{c get(0, 'CurrentFigure') get(a, 'Visible') get(b, 'Visible')}"), "{1 1 'on' 'off'}");
}

TEST_F(FigureTest, RefusesOtherArguments) {
    const HostError badHandle = {
        "ZEVRA:Figure:IntegerHandle",
        "Single input must be an existing figure handle or a scalar integer from 1 to 2147483647"};
    for (const char* value : {"0.5", "[1 2]", "'abc'", "Inf", "NaN", "-1", "[]", "1e10", "{1}"})
        EXPECT_EQ(it.errorOf("figure(" + std::string(value) + ")"), badHandle) << value;
    EXPECT_EQ(it.errorOf("figure(0)"),
              (HostError{"ZEVRA:Figure:HandleInUse", "Requested figure handle in use by another object"}));
    EXPECT_EQ(it.errorOf("figure(3, 'Name', 'x')").text, "Too many input arguments.");
    EXPECT_EQ(it.errorOf("[a, b] = figure").text, "Too many output arguments.");
    EXPECT_NE(it.errorOf("figure('Colormap', 'x')"), HostError{});
    EXPECT_EQ(it.value("get(0, 'Children')"), "[]") << "a figure that could not be finished stays";
}

TEST_F(FigureTest, RunsItsCallbacksWhenItComesAndGoes) {
    it.run(
        "seen = {}; f = figure('Name', 'a', 'CreateFcn', 'seen = [seen {''+'' gcbo}];', 'DeleteFcn', 'seen = "
        "[seen {get(gcbo, ''Name'')}];');"
        "delete(f)");
    EXPECT_EQ(it.value("seen"), "{'+' 1 'a'}");
    it.run("f = figure('CreateFcn', 'delete(gcbo)');");
    EXPECT_EQ(it.value("f"), "[]");
    it.run("figure('CreateFcn', 'delete(gcbo)')");
    EXPECT_EQ(it.value("get(0, 'Children')"), "[]");
}

TEST_F(FigureTest, LeavesNothingBehind) {
    it.run("f = figure;");
    const qv::ObjectRef figure(objectWithHandle(1));
    ASSERT_TRUE(figure);
    it.run("delete(f)");
    EXPECT_FALSE(figure.record());
    EXPECT_EQ(objectWithHandle(1), nullptr);
    EXPECT_EQ(it.value("ishandle(f)"), "false");
    EXPECT_EQ(it.value("get(0, 'CurrentFigure')"), "[]");
    EXPECT_NE(it.errorOf("get(f, 'Name')"), HostError{});
}

TEST_F(FigureTest, HasNoDefaultButton) {
    it.run("f = figure;");
    GObject_tag* figure = objectWithHandle(1);
    const auto errorOf = [](auto&& call) -> std::string {
        try {
            call();
        } catch (const Tavrin::QException& error) {
            return error.what();
        }
        return "";
    };
    EXPECT_EQ(errorOf([&] { figureSetDefaultButton(figure, nullptr); }),
              "setDefaultButton must be called on a figure containing a valid uicontrol");
    EXPECT_EQ(errorOf([&] { figureSetDefaultButton(figure, figure); }),
              "setDefaultButton is not supported on this platform");
}
