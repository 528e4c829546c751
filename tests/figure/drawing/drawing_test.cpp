// What is in a figure's window after a draw.
#include <functional>
#include <numeric>

#include "figure/figure_data.h"
#include "tests/figure/input_test.h"

struct FigureDrawing : InputTest {
    // Without an axes there is nothing to choose a renderer for.
    FigureDrawing() { it.run("axes('Units', 'pixels', 'Position', [150 10 40 20]); drawnow"); }
};

TEST_F(FigureDrawing, EveryRendererErasesToTheColour) {
    const auto isRed = [&] {
        return it.pixels("f").part(0, 0, 100, 100).count(0xff0000) == 100 * 100;
    };  // left of the axes
    for (const char* renderer : {"painters", "zbuffer", "None"}) {
        it.run("set(f, 'Renderer', '" + std::string(renderer) +
               "', 'Color', [0 0 1]); drawnow; set(f, 'Color', [1 0 0]); drawnow");
        EXPECT_TRUE(isRed()) << renderer;
    }
    it.run("set(f, 'Renderer', 'painters', 'Color', 'none'); drawnow");
    EXPECT_TRUE(isRed()) << "nothing erases it";
}

TEST_F(FigureDrawing, OnlyWhatWasInvalidatedIsRepainted) {
    WinRec* window = gf_window(figure());
    const Color_tag red = {1, 0, 0, 0, 0, 0};
    const zkrect all = {0, 0, 100, 200}, part = {10, 20, 30, 60};
    wm_SetFGColorPtr(window, &red);
    wm_PaintRect(window, &all);
    figureInvalidateRect(figure(), &part);
    wm_CauseExpose(window);
    it.run("drawnow");
    const HostPicture picture = it.pixels("f");
    EXPECT_EQ(picture.count(0xff0000), 200 * 100 - 40 * 20);
    EXPECT_EQ(picture.part(20, 10, 40, 20).count(0), 40 * 20);
    EXPECT_EQ(gf_InvalidRegion(figure()), nullptr);
}

TEST_F(FigureDrawing, AllIsRepaintedWhenMoreThanTheInvalidatedIsOld) {
    const zkrect part = {0, 0, 5, 5};
    const HostPicture before = it.pixels("f");
    it.run("p = get(f, 'Position'); set(f, 'Position', [p(1:3) 20]); set(f, 'Position', p)");
    figureInvalidateRect(figure(), &part);
    EXPECT_TRUE(it.pixels("f").pixels == before.pixels) << "made smaller and larger again";
    it.run("set(f, 'Visible', 'off', 'Color', [1 0 0])");
    figureInvalidateRect(figure(), &part);
    it.run("set(f, 'Visible', 'on')");
    EXPECT_EQ(it.pixels("f").part(0, 0, 100, 100).count(0xff0000), 100 * 100) << "coloured while it was hidden";
}

TEST_F(FigureDrawing, TheNextMakesUpForOneThatFailed) {
    it.run("a = axes; axes; l = line([0 1], [0 1], 'Parent', a); m = line([0 1], [0 1], 'Parent', a); drawnow");
    {
        FunctionListener fails([](QBEvent&) { dqErrorMsgIdAndTxt("test:no", "no"); });
        QBInterface* line = ggo_qbi(static_cast<GObject_tag*>(handle2pointer(it.number("l"))));
        line->addListener(line->getProperty("PixelBounds"), QBPropInfo::propertyPostSetEvent(), &fails);
        EXPECT_EQ(it.errorOf("set(f, 'Position', [50 50 300 200]); drawnow").text, "no");
    }
    it.run("set(m, 'Color', 'r'); drawnow");
    const HostPicture after = it.pixels("f");
    it.run("set(f, 'Color', 'b'); drawnow; set(f, 'Color', 'k'); drawnow");
    EXPECT_TRUE(after.pixels == it.pixels("f").pixels);
}

TEST_F(FigureDrawing, TheFullCrosshairLeavesNoTrace) {
    const HostPicture before = it.pixels("f");
    const auto changedPixels = [&] {
        const HostPicture now = it.pixels("f");
        return std::inner_product(now.pixels.begin(), now.pixels.end(), before.pixels.begin(), 0, std::plus<>(),
                                  std::not_equal_to<>());
    };
    const int lines = 200 - 5 + 100 - 5;  // from edge to edge, but for the gap around the point
    it.run("set(f, 'Pointer', 'fullcrosshair'); drawnow; post(f, 'motion', [50 60]); drawnow");
    EXPECT_EQ(changedPixels(), lines);
    EXPECT_EQ(it.pixels("f").at(49, 10), 0xffffffu);
    it.run("set(f, 'Color', [0 0 1]); drawnow; set(f, 'Color', [0 0 0]); drawnow; post(f, 'motion', [70 20]); drawnow");
    EXPECT_EQ(changedPixels(), lines) << "drawn over and moved";
    it.run("set(f, 'Pointer', 'arrow'); drawnow");
    EXPECT_EQ(changedPixels(), 0);
}

TEST_F(FigureDrawing, NothingIsDrawnForFiguresThatOthersDraw) {
    it.run("feature('UseQV2', 1); g = figure('Color', [1 0 0]); feature('UseQV2', 0); drawnow");
    WinRec* window = gf_window(static_cast<GObject_tag*>(handle2pointer(it.number("g"))));
    const Color_tag blue = {0, 0, 1, 0, 0, 0};
    const zkrect all = {0, 0, 100, 100};
    wm_SetFGColorPtr(window, &blue);
    EXPECT_EQ(wm_PaintRect(window, &all), 1);
    EXPECT_EQ(wm_StringWidth(window, "text"), 0);
    EXPECT_EQ(wm_ReadPixel(window, 5, 5), 0xff0000u);
}
