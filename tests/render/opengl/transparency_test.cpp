// Blended colours, against arithmetic.
#include <cmath>

#include "tests/render/opengl/opengl_fixture.h"

namespace {

using Transparency = OpenGLFigure;

std::array<double, 3> blackOverWhite(double alpha) { return {1 - alpha, 1 - alpha, 1 - alpha}; }

// The panes cross at the middle column. On the left blue is nearer, with z 0.5 against -0.5: red
// over white gives 1, 0.5, 0.5, and half blue over that gives 0.5, 0.25, 0.75. On the right the
// roles change, so no order of whole panes fits both sides.
TEST_F(Transparency, CrossingFacesAreOrderedForEachPixel) {
    const HostPicture picture = drawn("pane([-1 1; -1 1] / 2, 'r', 0.5); pane([1 -1; 1 -1] / 2, 'b', 0.5)");
    EXPECT_TRUE(isNear(picture.at(20, 50), {0.5, 0.25, 0.75})) << "blue over red";
    EXPECT_TRUE(isNear(picture.at(80, 50), {0.75, 0.25, 0.5})) << "red over blue";
    // The walk follows a diagonal of the pane, where two triangles of a square can meet. A pixel
    // drawn by both or by neither would differ. It ends at 40, before the crossing.
    for (int i = 10; i < 40; ++i) EXPECT_EQ(picture.at(i, 100 - i), picture.at(20, 50)) << "no seam between triangles";
}

// A larger z is nearer. At equal z the later pane lies on top, even where it is opaque and hides
// the earlier one completely. An opaque pane also hides a nearer-listed but deeper one, and alpha
// 0 leaves the white background unchanged.
TEST_F(Transparency, DepthDecidesAndThenTheOrderOfTheChildren) {
    const struct {
        const char* panes;
        std::array<double, 3> color;
    } cases[] = {
        {"pane(0, 'r', 0.5); pane(0, 'b', 0.5)", {0.5, 0.25, 0.75}},
        {"pane(0, 'r', 1); pane(0, 'b', 0.5)", {0.5, 0, 0.5}},
        {"pane(0, 'b', 0.5); pane(0, 'r', 1)", {1, 0, 0}},
        {"pane(0.5, 'b', 0.5); pane(0, 'r', 1)", {0.5, 0, 0.5}},
        {"pane(0.5, 'r', 1); pane(0, 'b', 0.5)", {1, 0, 0}},
        {"pane(0, 'r', 0)", {1, 1, 1}},
    };
    for (const auto& c : cases)
        EXPECT_TRUE(isNear(drawn("delete(get(a, 'Children'));" + std::string(c.panes)).at(50, 50), c.color)) << c.panes;
}

// The red pane is at 0.9 and the blue one at -0.9, yet blue ends up on top: depths are compared
// within an axes, not between two of them.
TEST_F(Transparency, ALaterAxesLiesOverAnEarlierOne) {
    EXPECT_TRUE(isNear(drawn("pane(0.9, 'r', 0.5); axes('Position', [0 0 1 1], 'Visible', 'off', 'ZLim', [-1 1]);"
                             "pane(-0.9, 'b', 0.5)")
                           .at(50, 50),
                       {0.5, 0.25, 0.75}));
}

TEST_F(Transparency, NoLayerIsDropped) {
    // The upper third alone has more fragments than the lists can hold at once.
    const HostPicture picture = drawn(
        "set(f, 'Position', [10 10 600 600]); pane(0, 'k', 0.01);"
        "for k = 1:99, set(pane(sin(k), 'k', 0.01), 'YData', [0.6 1]); end");
    // One pane covers the whole picture and 99 more its upper part. Each lets 0.99 of the light
    // through, so about 0.366 of the white is left after all 100, whatever their order.
    EXPECT_TRUE(isNear(picture.at(5, 5), blackOverWhite(1 - std::pow(0.99, 100))));
    EXPECT_EQ(picture.part(2, 2, 596, 230).count(picture.at(5, 5)), 596 * 230);
    // Here just the first pane lies over the background: 255 * 0.99 is 252.45, which is stored as
    // 252, or fc.
    EXPECT_EQ(picture.part(2, 250, 596, 345).count(0xfcfcfc), 596 * 345);
}

// Without mapping, values are clamped to 0 to 1. Direct ones are cut to an index, so 2.9 picks
// entry 2, and those out of range take the nearest end. Scaled ones spread ALim over the map: 16
// in 10 to 20 is 0.6 of four entries, which falls in the third. NaN is transparent, and an empty
// map makes the surface opaque.
TEST_F(Transparency, AlphaDataAreMapped) {
    it.run("s = pane(0, 'k', 'flat'); set(a, 'ALim', [10 20])");
    const struct {
        const char *mapping, *value;
        double alpha;
        const char* map = "[0.2 0.4 0.6 0.8]";
    } cases[] = {
        {"none", "0.3", 0.3},   {"none", "7", 1},      {"none", "-1", 0},      {"none", "NaN", 0},
        {"direct", "2.9", 0.4}, {"direct", "-5", 0.2}, {"direct", "Inf", 0.8}, {"direct", "NaN", 0},
        {"scaled", "10", 0.2},  {"scaled", "16", 0.6}, {"scaled", "20", 0.8},  {"scaled", "16", 1, "[]"},
    };
    for (const auto& c : cases) {
        const std::string script = std::string("set(f, 'Alphamap', ") + c.map + "); set(s, 'AlphaDataMapping', '" +
                                   c.mapping + "', 'AlphaData', " + c.value + ")";
        EXPECT_TRUE(isNear(drawn(script).at(50, 50), blackOverWhite(c.alpha))) << script;
    }
}

// The first picture is drawn just so that the later settings have something to renew. With ALim 0
// to 1 the value 1 picks the last entry, 0.6; with 0 to 9 it falls into the first half of the map,
// 0.2.
TEST_F(Transparency, TheAlphamapAndALimRedraw) {
    drawn("set(pane(0, 'k', 'flat'), 'AlphaData', 1); set(a, 'ALim', [0 1]); set(f, 'Alphamap', [0.2 0.8])");
    EXPECT_TRUE(isNear(drawn("set(f, 'Alphamap', [0.2 0.6])").at(50, 50), blackOverWhite(0.6)));
    EXPECT_TRUE(isNear(drawn("set(a, 'ALim', [0 9])").at(50, 50), blackOverWhite(0.2)));
}

TEST_F(Transparency, AlphaVariesOverASurface) {
    HostPicture picture =
        drawn("s = pane(0, 'k', 'interp'); set(s, 'AlphaDataMapping', 'none', 'AlphaData', [0 1; 0 1])");
    // Alpha runs from 0 at the left border to 1 at the right, so column 20 of 100 has 0.2.
    for (int x : {20, 50, 80}) EXPECT_TRUE(isNear(picture.at(x, 50), blackOverWhite(x / 100.0), 4)) << x;

    // The six values become cells, three across and two up, with the first row at the bottom. The
    // pixel at 50, 75 is therefore in the cell of 0.4, and the one at 85, 25 in that of NaN, which
    // shows nothing.
    picture = drawn(
        "set(s, 'CData', zeros(2, 3, 3), 'FaceColor', 'texturemap', 'FaceAlpha', 'texturemap',"
        "       'AlphaData', [0.2 0.4 0.6; 0.8 1 NaN])");
    EXPECT_TRUE(isNear(picture.at(50, 75), blackOverWhite(0.4)));
    EXPECT_TRUE(isNear(picture.at(15, 25), blackOverWhite(0.8)));
    EXPECT_TRUE(isNear(picture.at(85, 25), blackOverWhite(0)));
    // A single number for FaceAlpha takes the place of AlphaData, so even the NaN cell is drawn.
    EXPECT_TRUE(isNear(drawn("set(s, 'FaceAlpha', 0.3)").at(85, 25), blackOverWhite(0.3)));
}

TEST_F(Transparency, APatchPicksItsAlphasAsItPicksItsColors) {
    // Two squares side by side, with vertices 2 and 5 in the middle
    it.run(
        "p = patch('Vertices', [0 0.1; 0.5 0.1; 1 0.1; 0 0.9; 0.5 0.9; 1 0.9], 'Faces', [1 2 5 4; 2 3 6 5],"
        "          'FaceColor', 'k', 'EdgeColor', 'none', 'AlphaDataMapping', 'none');");
    // Flat data may hold one value for all, one per face or one per vertex. Per vertex, a face
    // takes that of its first corner: vertex 1 on the left, vertex 2 on the right. Interpolated,
    // the middle of the left square lies between 0 and 0.4, hence 0.2.
    const struct {
        const char *mode, *data;
        double left, right;
    } cases[] = {
        {"0.3", "0.9", 0.3, 0.3},
        {"'flat'", "0.9", 0.9, 0.9},
        {"'flat'", "[0.2; 0.7]", 0.2, 0.7},
        {"'flat'", "[0.1; 0.6; 1; 1; 1; 1]", 0.1, 0.6},
        {"'interp'", "[0; 0.4; 1; 0; 0.4; 1]", 0.2, 0.7},
    };
    for (const auto& c : cases) {
        const std::string script =
            std::string("set(p, 'FaceVertexAlphaData', ") + c.data + ", 'FaceAlpha', " + c.mode + ")";
        const HostPicture picture = drawn(script);
        EXPECT_TRUE(isNear(picture.at(25, 50), blackOverWhite(c.left), 3)) << script;
        EXPECT_TRUE(isNear(picture.at(75, 50), blackOverWhite(c.right), 3)) << script;
    }
    // A flat edge takes the alpha of the vertex where it starts: the lower edge from vertex 1 to 2
    // gets 0.2, the one from 2 to 3 gets 0.6.
    const HostPicture edges = drawn(
        "set(p, 'FaceColor', 'none', 'EdgeColor', 'k', 'LineWidth', 4, 'EdgeAlpha', 'flat',"
        "       'FaceVertexAlphaData', [0.2; 0.6; 1; 1; 1; 1])");
    EXPECT_TRUE(isNear(edges.at(25, 90), blackOverWhite(0.2)));
    EXPECT_TRUE(isNear(edges.at(75, 90), blackOverWhite(0.6)));
}

TEST_F(Transparency, APatchCoversEachPixelOnce) {
    it.run(
        "p = patch('Vertices', [-0.1 -0.1; 0.43 -0.1; 1.1 -0.1; -0.1 1.1; 0.71 1.1; 1.1 1.1], 'Faces', [1 3 6 4],"
        "          'FaceColor', 'k', 'FaceAlpha', 0.4, 'EdgeColor', 'none');");
    // Both lists cover the whole axes, in one piece or in three with slanted borders; NaN fills up
    // the shorter rows. One layer of 0.4 leaves 153, or 99 in hexadecimal. A pixel covered twice
    // would be darker, and a gap would be white.
    for (const char* faces : {"[1 3 6 4]", "[1 2 5 4; 2 3 6 NaN; 2 6 5 NaN]"})
        EXPECT_EQ(drawn(std::string("set(p, 'Faces', ") + faces + ")").part(1, 1, 98, 98).count(0x999999), 98 * 98)
            << faces;
}

// Turns the view by 3 degrees for each combination of outline, colouring and lighting, so that the
// borders inside the face fall on other pixels each time.
TEST_F(Transparency, ATiltedConcaveFaceCoversEachPixelOnce) {
    it.run("set(f, 'Position', [10 10 300 300]); set(a, 'XLim', [-2 2], 'YLim', [-2 2]); k = 0:47; azimuth = 0;");
    const char* const outlines[] = {
        "r = 1.6 + 0.4 * (mod(k, 4) < 2)",  // a gear
        "r = 1 + mod(k, 2)",                // a star
        "r = 1 + mod(7 * k, 11) / 11",
    };
    for (const std::string outline : outlines)
        for (const std::string faces : {"'b'", "1 + 0 * k, 'FaceColor', 'interp'"})
            for (const std::string lighting : {"none", "flat", "gouraud", "phong"}) {
                const std::string scene =
                    "delete(get(a, 'Children')); light('Position', [0 0 1]);"
                    "azimuth = azimuth + 3; set(a, 'View', [azimuth 40]);" +
                    outline + "; p = patch(r * cos(k * pi / 24), r * sin(k * pi / 24), " + faces +
                    ", 'EdgeColor', 'none', 'FaceLighting', '" + lighting + "')";
                // Declarators are initialized from left to right, so the opaque picture is taken
                // before the same patch is made half transparent.
                const HostPicture whole = drawn(scene + "; set(f, 'Renderer', 'OpenGL')"),
                                  half = drawn("set(p, 'FaceAlpha', 0.5)");
                int wrong = 0;
                // A pixel covered once by the half transparent face is the mean of the opaque
                // colour and white, which makes this sum 0, and rounding stays within 3. A second
                // layer over a channel of 0 would leave about 64 instead of 128, an error of some
                // 127.
                for (size_t i = 0; i < whole.pixels.size(); ++i)
                    for (int c = 0; c < 3; ++c)
                        wrong += std::abs(channelOf(whole.pixels[i], c) + 255 - 2 * channelOf(half.pixels[i], c)) > 3;
                EXPECT_EQ(wrong, 0) << scene;
            }
}

TEST_F(Transparency, AnImageFadesOverWhatLiesBelow) {
    it.run(
        "set(f, 'Colormap', [0 0 0; 0 0 0], 'Alphamap', [0.2 0.4 0.6 0.8]); set(a, 'CLim', [0 1]);"
        "h = image('XData', [0.25 0.75], 'YData', [0.25 0.75], 'CData', zeros(2, 2, 3));");
    // The settings add up from case to case: the one with NaN still uses the direct alphas before
    // it, hence 0.6 at the upper left. The first data row is the lowest. As uint8, unmapped alphas
    // are divided by 255, so 51 means 0.2, while direct ones count from 0, so 1 picks the second
    // entry, 0.4.
    const struct {
        const char* settings;
        double lowerRight, upperLeft;
    } cases[] = {
        {"'AlphaData', 0.3", 0.3, 0.3},
        {"'AlphaData', [0 0.25; 0.75 1]", 0.25, 0.75},
        {"'AlphaData', uint8([0 51; 204 0])", 0.2, 0.8},
        {"'AlphaData', uint8([0 1; 2 3]), 'AlphaDataMapping', 'direct'", 0.4, 0.6},
        {"'CData', [1 NaN; 1 1], 'CDataMapping', 'scaled'", 0, 0.6},
        // More cells than pixels, and the first ones outside the axes
        {"'CData', ones(400, 400), 'XData', [-1 1], 'YData', [0 1], 'AlphaDataMapping', 'none',"
         "'AlphaData', [zeros(200, 300), 0.1 + zeros(200, 100); 0.7 + zeros(200, 300), ones(200, 100)]",
         0.1, 0.7},
    };
    for (const auto& c : cases) {
        const HostPicture picture = drawn(std::string("set(h, ") + c.settings + ")");
        EXPECT_TRUE(isNear(picture.at(75, 75), blackOverWhite(c.lowerRight))) << c.settings;
        EXPECT_TRUE(isNear(picture.at(25, 25), blackOverWhite(c.upperLeft))) << c.settings;
    }
    // The first image still has 0.7 at this pixel and leaves 0.3 of the white. A white image of
    // 0.5 above it gives 0.5 + 0.15, or 0.65.
    const HostPicture both = drawn("image('XData', [0 1], 'YData', [0 1], 'CData', ones(2, 2, 3), 'AlphaData', 0.5)");
    EXPECT_TRUE(isNear(both.at(25, 25), blackOverWhite(0.35), 1.5));
}

TEST_F(Transparency, JointsAreNoDarkerThanEdgesAndMarkersStayOpaque) {
    HostPicture picture = drawn(
        "s = surface([0.2 0.5 0.8], [0.2 0.5 0.8], zeros(3, 3), 'FaceColor', 'none', 'EdgeColor', 'k',"
        "            'EdgeAlpha', 0.4, 'LineWidth', 3)");
    EXPECT_GT(picture.count(0x999999), 1000);
    // Besides the background there is exactly one grey, so where edges cross or pieces join, the
    // line is blended once.
    EXPECT_EQ(picture.count(0x999999) + picture.count(0xffffff), 100 * 100);
    picture = drawn("set(s, 'Marker', 's', 'MarkerSize', 12, 'MarkerFaceColor', 'r', 'MarkerEdgeColor', 'none')");
    // The pixel lies beside the edges but within the marker at the middle vertex. Pure red shows
    // that EdgeAlpha does not apply to the marker.
    EXPECT_EQ(picture.at(55, 55), 0xff0000u);
}

TEST_F(Transparency, SmoothLinesKeepTheirWeight) {
    const HostPicture picture = drawn("line([0 0.5 1], [0.4 0.5 0.6], 'Color', 'k', 'LineSmoothing', 'on')");
    EXPECT_LT(picture.count(0), 50) << "most pixels are grey";
    for (int x = 5; x < 95; ++x) {
        double ink = 0;
        // Adds up the darkness of a column. A line one pixel wide may be spread over several grey
        // pixels, such as 0.3 and 0.7, but the sum stays near 1. The range includes the joint at
        // column 50 and leaves out the ends of the line.
        for (int y = 0; y < 100; ++y) ink += 1 - channelOf(picture.at(x, y), 0) / 255.0;
        EXPECT_NEAR(ink, 1, 0.1) << "column " << x;
    }
}

}  // namespace
