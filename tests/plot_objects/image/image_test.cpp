// Images: their data and edges, the image command, their pixels in both renderers, and clicks.
#include "include/images.h"
#include "tests/plot_objects/plot_test.h"

namespace {

// Drives images through interpreter commands and compares what comes back: property values, error
// identifiers, or colours read from drawn pixels. The fixture installs a colormap of four rows in
// the order of these constants, so direct indices 1 to 4 show as red, green, blue and white. Its
// quarters() reduces a drawn picture to four letters, which the rendering tests compare with short
// strings. Axes and figure keep their settings within a test, so the loops put back what an
// earlier case changed.
constexpr uint32_t red = 0xff0000, green = 0x00ff00, blue = 0x0000ff, white = 0xffffff;

struct Image : PlotTest {
    Image() { it.run("set(f, 'Colormap', [1 0 0; 0 1 0; 0 0 1; 1 1 1])"); }

    // One letter for each quarter of the plot box, row by row.
    std::string quarters() {
        // Takes the picture once, so that the four samples come from the same drawing.
        const HostPicture all = picture();
        std::string letters;
        // The samples are the centres of the quarters, upper row first. With y pointing up, the
        // upper quarters show the second row of the data, so [1 2; 3 4] reads "bwrg".
        for (int y : {30, 70})
            for (int x : {60, 140})
                letters +=
                    all.part(x, y, 1, 1).drawnWith({{red, 'r'}, {green, 'g'}, {blue, 'b'}, {white, 'w'}, {0, '.'}})[0];
        return letters;
    }
};

TEST(ImageEdges, LieHalfACellBeyondTheOuterCentres) {
    // The cell size is the distance between the positions divided by n - 1: (10 - 1) / 9 = 1 gives
    // 0.5 to 10.5. One position, or two equal ones, means cells of size 1 from there on; none
    // means centres 1 to n. Two positions for a single cell reach out by their full distance: 1 -
    // 2 = -1 and 3 + 2 = 5. The order of the positions does not matter.
    const struct {
        std::vector<double> positions;
        int n;
        double low, high;
    } cases[] = {{{1, 10}, 10, 0.5, 10.5}, {{10, 1}, 10, 0.5, 10.5}, {{5}, 3, 4.5, 7.5}, {{}, 3, 0.5, 3.5},
                 {{2, 2}, 4, 1.5, 5.5},    {{1, 3}, 1, -1, 5},       {{3, 1}, 1, -1, 5}, {{}, 1, 0.5, 1.5}};
    double low, high;
    for (auto c : cases) {
        NReals positions = {static_cast<int>(c.positions.size()), c.positions.data()};
        ComputeImageEdges(&positions, c.n, &low, &high);
        EXPECT_EQ(std::pair(low, high), std::pair(c.low, c.high)) << testing::PrintToString(c.positions);
        // Without cells there are no edges, even where positions are given.
        ComputeImageEdges(&positions, 0, &low, &high);
        EXPECT_TRUE(std::isnan(low) && std::isnan(high));
    }
}

TEST_F(Image, StartsWithAPictureAndItsLimits) {
    it.run("h = image");
    EXPECT_EQ(it.value("{size(get(h, 'CData')) get(h, 'XData') get(h, 'AlphaData') get(h, 'AlphaDataMapping')}"),
              "{[64 64] [1 64] 1 'none'}");
    EXPECT_EQ(object("h")->dataLimits.high(1), 64.5);
    // XData that was set stays as it is, while YData still follows the data: one row gives 1.
    it.run("set(h, 'CData', [1 2 3], 'XData', [4 5])");
    EXPECT_EQ(it.value("{get(h, 'XData') get(h, 'YData')}"), "{[4 5] 1}");
    // An empty matrix makes XData automatic again, so it follows the three columns.
    it.run("set(h, 'XData', [])");
    EXPECT_EQ(it.value("get(h, 'XData')"), "[1 3]");
}

TEST_F(Image, ConvertsItsDataOrKeepsTheOld) {
    it.run("h = image('CData', uint8([200 50]))");
    EXPECT_EQ(it.value("get(a, 'CLim')"), "[50 200]");
    // In turn: a third dimension that is not 3, true colours above 1, and two classes that are not
    // numeric.
    const std::pair<const char*, const char*> refused[] = {{"zeros(2, 3, 2)", "BadSize"},
                                                           {"1.5 + zeros(2, 3, 3)", "ElementOutOfRange"},
                                                           {"{1}", "BadMatrix"},
                                                           {"'text'", "BadMatrix"}};
    for (const auto& [value, error] : refused)
        EXPECT_EQ(it.errorOf(std::string("set(h, 'CData', ") + value + ")").identifier,
                  std::string("ZEVRA:qv:image:") + error);
    EXPECT_ANY_THROW(GO_Set(object("h"), "CData", dqCreateDoubleMatrix(1, 1, 1)));
    EXPECT_NE(it.errorOf("set(h, 'AlphaData', zeros(2, 2, 2))").text.find("Bad value for"), std::string::npos);
    // After all the refusals the image still holds its first data, with their class.
    EXPECT_EQ(it.value("get(h, 'CData')"), it.value("uint8([200 50])"));
    // Unlike uint8, int16 is not kept but converted to double.
    it.run("set(h, 'CData', int16([1 2]))");
    EXPECT_EQ(dqClassOf(it.array("get(h, 'CData')")), dqDOUBLE);
    // NaN and the infinities do not count for the colour limits; the finite values run from -2 to
    // 7.
    it.run("set(h, 'CData', [1 NaN 7 Inf -Inf 3 -2 4 5])");
    EXPECT_EQ(it.value("get(a, 'CLim')"), "[-2 7]");
}

TEST_F(Image, IsTransparentUnlessItsOneAlphaIsFull) {
    // Full means 1 for a double and 255 for a uint8. A matrix counts as transparent even if its
    // elements are all full, and so does scaled alpha.
    const std::pair<const char*, bool> cases[] = {{"1", false},          {"0.5", true},
                                                  {"uint8(255)", false}, {"uint8(1)", true},
                                                  {"[1 1]", true},       {"1, 'AlphaDataMapping', 'scaled'", true}};
    for (const auto& [alpha, isTransparent] : cases)
        EXPECT_EQ(object(std::string("image('AlphaData', ") + alpha + ")")->transparent, isTransparent) << alpha;
}

TEST_F(Image, CommandPreparesTheAxes) {
    // This line shows whether a command has cleared the axes: the two refused calls must leave it
    // alone, the valid one must delete it.
    it.run("old = line;");
    EXPECT_EQ(it.errorOf("image(1, 2)").identifier, "ZEVRA:qv:image:BadArguments");
    EXPECT_EQ(it.errorOf("image(1, 2, 3, 4)").text, "Too many input arguments.");
    EXPECT_EQ(it.value("ishandle(old)"), "true");
    // Three columns centred from 10 to 30 are 10 wide, so the limits are 5 and 35; two rows at 5
    // and 6 give 4.5 and 6.5.
    it.run("h = image([10 30], [5 6], [1 2 3; 4 1 2], 'Parent', a)");
    EXPECT_EQ(it.value("ishandle([old h])"), "[false true]");
    EXPECT_EQ(it.value("get(a, {'XLim', 'YLim', 'XDir', 'YDir', 'Box', 'Layer', 'XLimMode'})"),
              "{[5 35] [4.5 6.5] 'normal' 'reverse' 'on' 'top' 'manual'}");
    // When plots are added, the axes keep their limits and direction, though nine columns alone
    // would need 0.5 to 9.5.
    it.run("set(a, 'NextPlot', 'add', 'YDir', 'normal'); image(zeros(9, 9))");
    EXPECT_EQ(it.value("get(a, {'XLim', 'YDir'})"), "{[5 35] 'normal'}");
    EXPECT_EQ(it.errorOf("image({1})").identifier, "ZEVRA:qv:image:BadMatrix");
    // The failed command leaves no half-made image behind: only those of the two successful calls
    // are found.
    EXPECT_EQ(dqCount(it.array("findobj(a, 'Type', 'image')")), 2);
    // Clearing the axes deletes this line, and its callback then deletes the image that the
    // command has just made. The command must report that instead of returning a dead handle.
    it.run("set(a, 'NextPlot', 'replace'); line('DeleteFcn', 'delete(findobj(a, ''Tag'', ''new''))');");
    EXPECT_EQ(it.errorOf("image(1, 'Parent', a, 'Tag', 'new')").identifier, "ZEVRA:qv:image:ImageDestroyed");
}

TEST_F(Image, ShowsItsCellsInBothRenderers) {
    // Some cases are less plain than others. Integer data count from 0, and 9 is beyond the map
    // and takes its last colour. Scaled data are spread over four colours: 0.3 * 4 = 1.2 falls in
    // the second, and NaN leaves its cell empty. Centres 2e9 apart still meet at 80, the middle of
    // the box. True colours need no colormap. A logarithmic axis or a view turned upside down
    // shows no image at all.
    const std::pair<const char*, const char*> cases[] = {
        {"", "bwrg"},
        {"set(a, 'YDir', 'reverse')", "rgbw"},
        {"set(h, 'XData', [120 40])", "wbgr"},
        {"set(h, 'XData', [120 40]); set(a, 'XDir', 'reverse')", "bwrg"},
        {"set(a, 'XLim', [80 160])", "wwgg"},
        {"set(h, 'XData', [-1e9 1e9] + 80)", "bwrg"},
        {"set(h, 'CData', uint8([0 1; 2 9]))", "bwrg"},
        {"set(h, 'CData', [0 0.3; NaN 1], 'CDataMapping', 'scaled')", ".wrg"},
        {"set(h, 'CData', uint16([10 13; 16 20]), 'CDataMapping', 'scaled')", "bwrg"},
        {"set(h, 'CData', reshape([1 0 0 1, 0 0 1 1, 0 1 0 1], 2, 2, 3)); set(f, 'Colormap', zeros(0, 3))", "bwrg"},
        {"set(h, 'CData', [])", "...."},
        {"set(h, 'XData', [NaN 1e300])", "...."},
        {"set(h, 'XData', [-40 120]); set(a, 'XScale', 'log', 'XLim', [1 160])", "...."},
        {"set(a, 'CameraUpVector', [0 -1 0])", "...."},
        {"set(a, 'CameraUpVector', [0 1 0])", "bwrg"},
    };
    for (const char* renderer : {"painters", "zbuffer"})
        for (const auto& [change, expected] : cases) {
            // Undoes whatever the previous case changed in the figure and axes. The image is drawn
            // once before the change, so the picture also shows that a change reaches an image
            // already on the screen.
            it.run(std::string("set(f, 'Renderer', '") + renderer + "', 'Colormap', [1 0 0; 0 1 0; 0 0 1; 1 1 1]);" +
                   "set(a, 'XScale', 'linear', 'XLim', [0 160], 'XDir', 'normal', 'YDir', 'normal');"
                   "set(a, 'CameraUpVectorMode', 'auto');"
                   "h = image('CData', [1 2; 3 4], 'XData', [40 120], 'YData', [20 60]); drawnow;" +
                   change);
            EXPECT_EQ(quarters(), expected) << renderer << ": " << change;
            it.run("delete(h)");
        }
}

TEST_F(Image, ScalesIntoALongColormap) {
    // The map has more entries than a uint8 has values, and only its last one is red. The largest
    // value, 255, must still reach entry 300.
    it.run(
        "map = zeros(300, 3); map(300, 1) = 1; set(f, 'Colormap', map);"
        "image('CData', uint8([0 255; 0 0]), 'CDataMapping', 'scaled', 'XData', [40 120], 'YData', [20 60]);");
    EXPECT_EQ(quarters(), "...r");
}

TEST_F(Image, ScalingOnlyTheShownCellsChangesNoPixel) {
    // The values are 1 to 4, and limits of 1 to 5 over four colours map each value to its own
    // index: 3 gives (3 - 1) / 4 * 4 = 2, the third colour. Scaled and direct drawing must
    // therefore agree, unless the wrong cells are scaled.
    it.run(
        "c = mod(reshape(1:431 * 517, 431, 517) * 7, 11); c = mod(c, 4) + 1; set(a, 'CLim', [1 5]);"
        "h = image('CData', c);");
    // The image reaches beyond the box, is mirrored both ways, or is far wider than the box, so
    // different parts of the data are shown.
    for (const char* place : {"[-20 170], 'YData', [3 95]", "[150 10], 'YData', [70 -9]", "[-900 2000]"}) {
        it.run(std::string("set(h, 'CDataMapping', 'direct', 'XData', ") + place + ")");
        const HostPicture direct = picture();
        it.run("set(h, 'CDataMapping', 'scaled')");
        // Makes sure that the comparison below is not between two empty pictures.
        EXPECT_GT(direct.count(green), 1000);
        EXPECT_TRUE(picture().pixels == direct.pixels) << place;
    }
}

TEST_F(Image, IsHitWhereItIsDrawn) {
    // The cells are 20 wide, so the image covers 40 to 80 in the data, which is 60 to 100 in the
    // figure: 62 is inside and 56 is outside.
    it.run("h = image('CData', [1 2; 3 4], 'XData', [50 70], 'YData', [30 50]); drawnow");
    EXPECT_EQ(it.value("hittest(f, [62 50]) == h"), "true");
    EXPECT_EQ(it.value("hittest(f, [56 50]) == a"), "true");
    // Three alphas do not match four cells, so the image is not drawn and a warning says why.
    it.run("set(f, 'Renderer', 'painters'); set(h, 'AlphaData', [1 1 1])");
    EXPECT_EQ(picture().count(red), 0);
    EXPECT_EQ(it.takeWarnings().at(0), (HostError{"ZEVRA:qv:image:BadAlphaDataDimensions",
                                                  "Dimensions of AlphaData must be 1x1, or must match CData."}));
    // What is not drawn cannot be hit, so the click goes to the axes; testing the hit does not
    // warn again.
    EXPECT_EQ(it.value("hittest(f, [80 50]) == a"), "true");
    EXPECT_TRUE(it.takeWarnings().empty());
    // The alpha is valid again, but the view is no longer straight from above, and the image is
    // not hit.
    it.run("set(h, 'AlphaData', 1); set(a, 'View', [1 89]); drawnow");
    EXPECT_EQ(it.value("hittest(f, [80 50]) == h"), "false");
}

}  // namespace
