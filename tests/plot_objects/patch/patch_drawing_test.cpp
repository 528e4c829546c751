// What patches look like in both renderers, and where they are hit.
#include "object_model/object_class.h"
#include "tests/plot_objects/plot_test.h"

namespace {

constexpr uint32_t red = 0xff0000, green = 0x00ff00, blue = 0x0000ff, white = 0xffffff;
constexpr const char* renderers[] = {"painters", "zbuffer"};
// An L with its notch at the upper right, so (60, 50) lies outside. It ends in a comma because
// more settings are appended.
const std::string letterL = "'XData', [10 90 90 40 40 10], 'YData', [10 10 30 30 70 70], ";

}  // namespace

struct PatchDrawing : PlotTest {
    // With three rows in the colormap, the direct colour values 1, 2 and 3 are red, green and
    // blue. h starts empty because draw deletes it before there is a patch.
    PatchDrawing() { it.run("set(f, 'Colormap', [1 0 0; 0 1 0; 0 0 1]); h = [];"); }

    // The data are pixels of the plot box: x from the left, y from the bottom.
    void draw(const std::string& settings) {
        // The settings come last, so a test can override the mapping and the missing edges given
        // here.
        it.run("delete(h); h = patch('CDataMapping', 'direct', 'EdgeColor', 'none', " + settings + ");");
    }
    // The renderer stays set, so later calls of picture() use it too.
    HostPicture with(const std::string& renderer) {
        it.run("set(f, 'Renderer', '" + renderer + "')");
        return picture();
    }
    // The plot box begins at column 20 and its bottom is row 90, with rows counted downwards: (80,
    // 40) is column 100, row 50.
    static uint32_t colorAt(const HostPicture& picture, int x, int y) { return picture.at(20 + x, 90 - y); }
    bool isHit(int x, int y) {
        const zkrect point = {90 - y, 20 + x, 90 - y, 20 + x};
        return GO_ObjectInRect(object("h"), &point);
    }
};

TEST_F(PatchDrawing, AgreesWithinAPixelInBothRenderers) {
    // A rectangle and a triangle that share the side from corner 2 to corner 3. NaN fills up the
    // row of the shorter face.
    const std::string two = "'Vertices', [10 10; 70 10; 70 60; 10 60; 140 35], 'Faces', [1 2 3 4; 2 5 3 NaN], ";
    const struct {
        std::string settings;
        std::vector<uint32_t> colors;
    } cases[] = {
        {letterL + "'FaceColor', 'r', 'EdgeColor', 'w'", {red, white}},
        {letterL + "'ZData', 1:6, 'FaceColor', 'g'", {green}},
        {"'XData', [-900 900 900 -900], 'YData', [20 20 50 50], 'FaceColor', 'b'", {blue}},
        {two + "'FaceColor', 'flat', 'CData', [2 3]", {green, blue}},
        {two + "'FaceColor', 'none', 'EdgeColor', 'flat', 'CData', [1 2 3 1 2]", {red, green, blue}},
        {two + "'FaceColor', 'none', 'Marker', 'square', 'MarkerFaceColor', 'flat', 'CData', [1 2 3 1 2]", {red, blue}},
        {"'XData', [10 90 NaN 10], 'YData', [10 10 70 70], 'EdgeColor', 'g'", {green}},
    };
    for (const auto& c : cases) {
        draw(c.settings);
        const HostPicture painted = with("painters"), buffered = with("zbuffer");
        for (uint32_t color : c.colors) {
            // Makes sure that the colour is there at all, since two pictures without it would
            // agree as well. The strays are then counted in both directions.
            EXPECT_GT(painted.count(color), 20) << c.settings << std::hex << color;
            EXPECT_EQ(strayPixels(painted, buffered, color) + strayPixels(buffered, painted, color), 0)
                << c.settings << std::hex << color;
        }
    }
}

// Corners beyond the range of 16-bit pixels must not turn the sides.
TEST_F(PatchDrawing, KeepsItsSidesHoweverFarItIsZoomed) {
    for (const std::string faces : {"'FaceColor', 'r'", "'FaceColor', 'interp', 'CData', [1 1 1]"}) {
        draw("'XData', [0 160 80], 'YData', [0 79 80], 'EdgeColor', 'w', " + faces);
        for (const std::string half : {"5", "0.1", "0.001", "1e-6"}) {
            // (80, 39.5) is the middle of the side from (0, 0) to (160, 79), so the side keeps
            // halving the picture and 160 * 80 / 2 = 6400 pixels stay red. With w = 0.1 a unit is
            // 800 pixels wide, which puts a corner 80 units away at 64000 pixels.
            it.run("w = " + half + "; set(a, 'XLim', [80 - w 80 + w], 'YLim', [39.5 - w 39.5 + w])");  // on a side
            const HostPicture shown = with("painters");
            EXPECT_NEAR(shown.count(red), 160 * 80 / 2, 300) << faces << ", half a width of " << half;
            EXPECT_EQ(strayPixels(shown, with("zbuffer"), red), 0) << faces << ", half a width of " << half;
        }
        // draw replaces the patch but leaves the limits of the axes, which the next way of filling
        // needs back.
        it.run("set(a, 'XLim', [0 160], 'YLim', [0 80])");
    }
}

TEST_F(PatchDrawing, KeepsItsColorsWhenItIsZoomed) {
    // 256 greys over colour limits from 0 to 1 make the lowest byte of a pixel a measure of the
    // blended value.
    it.run("grey = transpose(0:255) / 255; set(f, 'Colormap', [grey grey grey]); set(a, 'CLim', [0 1])");
    const std::string faces = "'FaceColor', 'interp', 'CDataMapping', 'scaled', 'CData', [0 1 0.5 0.2], ";
    draw(faces + "'XData', [2 159 150 9], 'YData', [0 9 78 60]");
    const auto greyAt = [](const HostPicture& picture, int x, int y) { return int(colorAt(picture, x, y) & 0xff); };
    // The limits below stay centred on (80, 40), so this pixel shows the same spot of the face at
    // each zoom.
    const int middle = greyAt(with("painters"), 80, 40);
    for (const std::string half : {"40", "0.3", "0.1", "1e-5"}) {  // from the second on, corners lie beyond 16 bits
        it.run("w = " + half + "; set(a, 'XLim', [80 - w 80 + w], 'YLim', [40 - w 40 + w])");
        EXPECT_NEAR(greyAt(with("painters"), 80, 40), middle, 2) << "half a width of " << half;
    }
}

TEST_F(PatchDrawing, StaysTheSameWhenItsViewsAreWrittenBack) {
    for (const char* renderer : renderers) {
        draw(
            "'Vertices', [10 10; 150 20; 140 70; 20 60; 80 5], 'Faces', [3 2 1 4; 1 5 2 NaN], 'FaceColor', 'interp',"
            "'FaceVertexCData', [1; 2; 3; 2; 3]");
        const HostPicture before = with(renderer);
        for (const std::string view : {"XData", "YData", "ZData", "CData"}) {
            it.run("set(h, '" + view + "', get(h, '" + view + "'))");
            EXPECT_TRUE(picture().pixels == before.pixels) << view << ", " << renderer;
        }
    }
    // A changed value moves one corner, also away from others that were there.
    it.run("x = get(h, 'XData'); y = get(h, 'YData'); c = get(h, 'CData'); x(2, 1) = 90; set(h, 'XData', x)");
    EXPECT_EQ(it.value("same(get(h, 'XData'), x) + same(get(h, 'YData'), y) + same(get(h, 'CData'), c)"), "3");
    // Row 1 of column 2 is vertex 1, which the first face uses as well. Its colour there must
    // remain, so the two faces can no longer share one value.
    it.run("c(1, 2) = 3; set(h, 'CData', c)");
    EXPECT_EQ(it.value("same(get(h, 'XData'), x) + same(get(h, 'YData'), y) + same(get(h, 'CData'), c)"), "3");
    EXPECT_EQ(it.takeWarnings(), std::vector<HostError>{});
}

TEST_F(PatchDrawing, BlendsVertexColorsWhenThereAreAsManyFacesAsVertices) {
    // Three values could belong to three faces or to three vertices; blending takes them per
    // vertex. They rise from 1 at x = 10 to 3.9 at x = 150: about 1.1 at 15, 2.45 at 80 and 3.49
    // at 130, which cut to whole numbers are red, green and blue.
    draw(
        "'Vertices', [10 10; 150 10; 10 70], 'Faces', [1 2 3; 1 2 3; 1 2 3], 'CData', [1 3.9 1], 'FaceColor', "
        "'interp'");
    for (const char* renderer : renderers) {
        const HostPicture picture = with(renderer);
        EXPECT_EQ((std::array{colorAt(picture, 15, 14), colorAt(picture, 80, 14), colorAt(picture, 130, 14)}),
                  (std::array{red, green, blue}))
            << renderer;
    }
}

TEST_F(PatchDrawing, LeavesOutFacesWithoutAColor) {
    // The first face has NaN as its colour and leaves the background black. In the true colours
    // set later, the second has a red of 2, beyond the range of 0 to 1, and is left out instead.
    draw("'XData', [10 80; 60 130; 10 80], 'YData', [10 10; 10 10; 60 60], 'CData', [NaN 2], 'FaceColor', 'flat'");
    for (const char* renderer : renderers) {
        const HostPicture picture = with(renderer);
        EXPECT_EQ((std::array{colorAt(picture, 20, 20), colorAt(picture, 90, 20)}), (std::array{0u, green}))
            << renderer;
    }
    it.run("set(h, 'FaceVertexCData', [0 0 1; 2 0 0])");
    EXPECT_EQ((std::array{colorAt(picture(), 20, 20), colorAt(picture(), 90, 20)}), (std::array{blue, 0u}));
}

TEST_F(PatchDrawing, SortsItsFacesByDepth) {
    // The face on top, with z from 5 to 6, is listed first, so painting in the order of the list
    // would cover it. Both lie at (20, 20); at (100, 15) there is just the lower one.
    draw(
        "'Vertices', [10 10 5; 90 10 6; 10 70 5; 10 10 1; 150 10 2; 10 70 1], 'Faces', [1 2 3; 4 5 6], 'CData', [1 2], "
        "'FaceColor', 'flat'");
    for (const char* renderer : renderers) {
        const HostPicture picture = with(renderer);
        EXPECT_EQ((std::array{colorAt(picture, 20, 20), colorAt(picture, 100, 15)}), (std::array{red, green}))
            << renderer;
    }
}

TEST_F(PatchDrawing, IsShadedByALight) {
    // With ambient and specular light off, the diffuse part alone counts: a white face under a
    // green light from straight above turns fully green.
    draw(letterL + "'FaceColor', 'w', 'AmbientStrength', 0, 'SpecularStrength', 0, 'DiffuseStrength', 1");
    it.run("set(a, 'DataAspectRatio', [1 1 1]); l = light('Position', [0 0 1], 'Color', 'g');");
    EXPECT_EQ(colorAt(with("zbuffer"), 20, 20), green);
    it.run("set(h, 'FaceLighting', 'gouraud')");
    EXPECT_EQ(colorAt(picture(), 20, 20), green);
    it.run("set(h, 'FaceLighting', 'none')");
    EXPECT_EQ(colorAt(picture(), 20, 20), white);
}

// However many triangles it is cut into.
TEST_F(PatchDrawing, HasOneToneUnderFlatLighting) {
    // The light is local and close to the face, so its direction changes from place to place and
    // triangles shaded one by one would differ.
    it.run(
        "light('Style', 'local', 'Position', [20 10 0.5]); set(a, 'View', [10 80], 'ZLim', [-1 1], 'Visible', 'off'); "
        "k = 1:20;");
    // A star whose 20 corners lie further out and further in by turns, so that it cannot be filled
    // as one convex piece.
    draw(
        "'XData', 80 + (30 + 20 * mod(k, 2)) * cos(k * pi / 10), 'YData', 40 + (15 + 20 * mod(k, 2)) * sin(k * pi / "
        "10), 'FaceColor', 'w', 'FaceLighting', 'flat'");
    const HostPicture picture = with("zbuffer");
    const uint32_t tone = picture.at(100, 50);
    EXPECT_GT(picture.count(tone), 1000);
    int others = 0;
    for (uint32_t pixel : picture.pixels)  // of a white face, all channels are the same
        others += pixel != 0 && pixel != tone && (pixel & 255) == (pixel >> 8 & 255);
    EXPECT_EQ(others, 0);
}

TEST_F(PatchDrawing, MarkersLeaveTheJoinsOfLaterEdgesAlone) {
    it.run("spike = patch([10 90 10], [30 40 50], 'r', 'EdgeColor', 'w', 'LineWidth', 6);");
    // Counted while h is still empty, as the measure for the picture with both patches.
    const int alone = with("painters").count(white);
    draw("'XData', [130 150 150], 'YData', [10 10 30], 'FaceColor', 'b', 'Marker', 'o', 'MarkerEdgeColor', 'g'");
    // The first child is drawn last, so the wide edges of the spike follow the markers, and their
    // sharp joins must look as they did alone.
    it.run("set(a, 'Children', [spike h])");
    EXPECT_EQ(picture().count(white), alone);
}

TEST_F(PatchDrawing, IsHitWhereItIsDrawn) {
    for (const char* renderer : renderers) {
        draw(letterL + "'ZData', 1:6");
        with(renderer);
        EXPECT_TRUE(isHit(20, 60) && isHit(80, 20)) << renderer;
        EXPECT_FALSE(isHit(60, 50)) << renderer;
        // Nothing is drawn between this and the hit test. The side from (90, 30) to (40, 70) of
        // the new face passes x = 60 at a height of 54, so (60, 50) is now inside.
        it.run("set(h, 'Faces', [2 3 5 6])");
        EXPECT_TRUE(isHit(60, 50)) << "the old triangles are gone; " << renderer;
        // Vertex 99 does not exist, so the patch is not hit. Warnings from setting it are dropped
        // first, because the hit test itself must be silent.
        it.run("set(h, 'Faces', [1 2 3 99])");
        it.takeWarnings();
        EXPECT_FALSE(isHit(80, 20)) << renderer;
        EXPECT_TRUE(it.takeWarnings().empty());
    }
    draw("'XData', [20 90 20], 'YData', [20 20 60], 'Marker', 'square', 'MarkerSize', 12");
    with("painters");
    // Outside the triangle, but within the square marker on its corner at (20, 20).
    EXPECT_TRUE(isHit(17, 17));
}

TEST_F(PatchDrawing, SurvivesWildData) {
    const char* const cases[] = {
        "'Vertices', [NaN 0 0; Inf 1 1; 1e300 -1e300 1e300; 5 5 5; 50 9 0], 'Faces', [1 2 3 4; 3 4 5 NaN; NaN 1 1 1]",
        "'Faces', [1 2 1e300; 1 Inf 2]",
        "'XData', [-1e9 1e9 1e9 -1e9], 'YData', [-1e9 1e9 -1e9 1e9]",
        "'Vertices', [10 10; 50 50; NaN NaN], 'CData', [1 2], 'EdgeColor', 'interp', 'FaceColor', 'interp', 'Marker', "
        "'o'",
        "'Vertices', [10 10; NaN NaN; 50 50], 'FaceVertexCData', ones(2, 3), 'EdgeColor', 'flat', 'Marker', 'o'",
        "'Vertices', [], 'Faces', []",
        "'Faces', zeros(0, 3), 'Selected', 'on'",
    };
    // The witness is 50 pixels long and lies a little above z = 0. While it still shows blue, the
    // wild patch has not spoiled the rest of the picture. Manual z limits keep values like 1e300
    // from setting the depth range.
    it.run("witness = line([100 150], [75 75], [1e-3 1e-3], 'Color', 'b'); set(a, 'ZLim', [-1 9]);");
    for (const char* settings : cases)
        for (const char* renderer : renderers) {
            draw("'FaceColor', 'none', 'EdgeColor', 'r', " + std::string(settings));
            EXPECT_GT(with(renderer).count(blue), 40) << settings << renderer;
            it.run("set(h, 'FaceColor', 'g'); drawnow");
            // No result is expected here; filling the face and testing for a hit just have to come
            // back.
            isHit(30, 30);
        }
    it.takeWarnings();
}
