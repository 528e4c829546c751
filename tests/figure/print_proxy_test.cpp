// The values that the print proxy gives to drivers. Whole pages are in tests/host/print_test.cpp.
#include "figure/print/print_proxy.h"

#include "include/axes.h"
#include "tests/support/test_host.h"

namespace {

struct PrintProxy : testing::Test {
    PrintProxy() {
        it.run("f = figure('Position', [1 1 400 200], 'PaperSize', [8 10], 'PaperPosition', [1 2.5 4 5]); a = axes;");
        proxy.setObject(object("f"));
    }
    ~PrintProxy() override { it.run("delete(get(0, 'Children'))"); }
    GObject_tag* object(const char* handle) { return proxy.objectFromHandle(it.number(handle)); }
    TestHost& it = host();
    qv::FigureDocumentProxy proxy;
};

zkrect edges(int left, int top, int right, int bottom) { return {top, left, bottom, right}; }

}  // namespace

TEST_F(PrintProxy, TakesFiguresAndAxesOnly) {
    proxy.setObject(object("a"));
    EXPECT_STREQ(proxy.getClassName(), "Axes");
    EXPECT_EQ(proxy.objectFromWindow(proxy.getWindow()), object("f"));
    EXPECT_THROW(proxy.setObject(object("line")), Tavrin::QException);
    EXPECT_FALSE(hardcopy::PrintableDocumentProxyRegistry::registerPDP(AXES_object, &proxy));
}

TEST_F(PrintProxy, PageGeometryFollowsTheOrientation) {
    const struct {
        const char* orientation;
        zkrect page;
        std::array<int16_t, 2> origin;
    } cases[] = {{"portrait", edges(72, 432, 360, 144), {72, 432}},
                 {"landscape", edges(144, 360, 432, 72), {144, 72}},
                 {"rotated", edges(144, 504, 432, 216), {432, 504}}};
    for (const auto& c : cases) {
        it.run("set(f, 'PaperOrientation', '" + std::string(c.orientation) +
               "', 'PaperSize', [8 8], 'PaperPosition', [1 2 4 4]);");
        bool invert;
        Colortable_tag* colors;
        int orientation;
        double scale = 0, screenScale = 0;
        zkrect pixels, page;
        std::array<int16_t, 2> origin;
        proxy.getPageGeometry(192, true, &invert, &colors, &orientation, &scale, &screenScale, &pixels, &page,
                              origin.data());
        EXPECT_EQ(std::tuple(pixels, page, origin, screenScale),
                  std::tuple(edges(192, 384, 960, 1152), c.page, c.origin, 2))
            << c.orientation;
    }
}

TEST_F(PrintProxy, PlotterLayoutOfAFullPortraitPage) {
    it.run("set(f, 'PaperType', 'usletter', 'PaperPosition', [0 0 8.5 11]);");
    const int papers[][2] = {{1000, 800}, {1100, 700}};
    char written[32] = "";
    hardcopy::PlotterPageLayout layout = {};
    layout.stream = fmemopen(written, sizeof written, "w");
    layout.paperTable = papers;
    proxy.getPlotterPageLayout(&layout);
    EXPECT_EQ(std::tuple(layout.paperIndex, layout.plotRect, layout.clippedPlotRect, layout.clippedSize),
              std::tuple(0, edges(0, 0, 800, 1000), edges(0, 1000, 800, 0), edges(0, 0, 800, 1000)));
    it.run("set(f, 'PaperType', 'a4letter', 'PaperOrientation', 'landscape');");
    proxy.getPlotterPageLayout(&layout);
    fclose(layout.stream);
    EXPECT_EQ(layout.paperIndex, 1);
    EXPECT_STREQ(written, "RO90;IP;IW;\n");
}

TEST_F(PrintProxy, PensAndColormapColorsStayInRange) {
    for (const auto& [colors, pens] : {std::pair(2, 3), {5, 6}, {7, 6}}) {
        it.run("set(a, 'ColorOrder', ones(" + std::to_string(colors) + ", 3))");
        int16_t count;
        Color_tag* made[6] = {};
        proxy.getPenColors(&count, made);
        EXPECT_EQ(count, pens);
        EXPECT_TRUE(!made[0] && made[pens - 1]);
        std::ranges::for_each(made, destroy_ColorPtr);
    }
    const double map[] = {0.1, 0.2, 0.3, 0.4, 0.5, 0.6};
    for (const auto& [length, index, green] : {std::tuple(2, -1, 0.3), {2, 9, 0.4}, {0, 0, 0.0}}) {
        Color_tag* color = proxy.getColormapColor(map, length, index);
        EXPECT_EQ(color->green, green);
        destroy_ColorPtr(color);
    }
}

TEST_F(PrintProxy, TightBoundsClipChildrenToThePlotBoxOfAnInvisibleAxes) {
    it.run("set(a, 'Visible', 'off', 'XLim', [0 1], 'YLim', [0 1]); line([-1 2], [-1 2]); drawnow");
    const zkrect box = *get_axis_smallbounds(object("a"));
    const auto two = [](WinRec*) { return 2.0; };
    zkrect page = edges(10, 500, 0, 0), pixels;
    proxy.getContentBounds(false, two, hardcopy::portrait, &page, &pixels);
    EXPECT_EQ(pixels, edges(box.left, box.top - 8, box.right + 8, box.bottom));
    page = edges(10, 500, 0, 0);
    proxy.getContentBounds(true, two, hardcopy::portrait, &page, &pixels);
    EXPECT_EQ(std::pair(pixels, page), std::pair(edges(0, 0, 400, 200), edges(10, 500, 210, 400)));
}
