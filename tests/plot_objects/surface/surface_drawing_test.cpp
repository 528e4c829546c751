// What surfaces look like, in the painters' window and in the depth buffer.
#include "object_model/redraw.h"
#include "platform/window/screens.h"
#include "plot_objects/surface/surface_grid.h"
#include "tests/plot_objects/plot_test.h"

namespace {

constexpr uint32_t red = 0xff0000, green = 0x00ff00, blue = 0x0000ff, white = 0xffffff, black = 0;

}  // namespace

struct SurfaceDrawing : PlotTest {
    // With direct mapping, the data values 1, 2 and 3 then mean red, green and blue.
    SurfaceDrawing() { it.run("set(f, 'Colormap', [1 0 0; 0 1 0; 0 0 1]);"); }

    // Data in pixels of the plot box: x from the left, y from the bottom
    void draw(const std::string& arguments) {
        // Replaces the previous surface, so h is the only surface in a. The settings are added
        // after the arguments, which must therefore end in complete property pairs or in plain
        // data.
        it.run("delete(findobj(a, 'Type', 'surface')); h = surface(" + arguments +
               ", 'CDataMapping', 'direct', 'Parent', a);");
    }
    HostPicture with(const char* renderer) {
        it.run("set(f, 'Renderer', '" + std::string(renderer) + "')");
        return picture();
    }
    // The lower left part of the plot box as text, one letter per pixel. Data (x, y) is at column
    // 20 + x and row 90 - y of the picture, so the first letter of the last line is data (1, 1).
    std::string corner(const char* renderer, int width, int height) {
        return with(renderer)
            .part(21, 90 - height, width, height)
            .drawnWith({{red, 'r'}, {green, 'g'}, {blue, 'b'}, {white, '#'}, {black, '.'}});
    }
};

// The sides lie between two pixels, the far ones nearer to the next.
TEST_F(SurfaceDrawing, HasItsLastEdgeWhereItsFacesEnd) {
    it.run("set(a, 'ZLim', [-20 20])");
    // The far sides at 7.6 and 5.6 round to 8 and 6, giving eight columns and six rows. The red
    // has to reach right up to the white edge, without a black gap or a red pixel beyond it. Z
    // rises from 0 to 9 within ZLim, so the face is tilted in depth.
    draw("[1 7.6], [1 5.6], [0 0; 9 9], 'FaceColor', 'r', 'EdgeColor', [1 1 1]");
    EXPECT_EQ(corner("zbuffer", 9, 7),
              ".........\n"
              "########.\n"
              "#rrrrrr#.\n"
              "#rrrrrr#.\n"
              "#rrrrrr#.\n"
              "#rrrrrr#.\n"
              "########.\n");
}

// The painters draw each edge by itself, and both faces beside it do.
TEST_F(SurfaceDrawing, HasDashedEdgesHoweverFineItsMeshIs) {
    for (const std::string step : {"1", "3", "20"}) {
        draw("0:" + step + ":160, [20 60], zeros(2, count(0:" + step +
             ":160)), 'FaceColor', 'none', 'EdgeColor', 'g', 'MeshStyle', 'row', 'LineStyle', '--'");
        // Ten of every fourteen pixels are drawn along two rows of 160, about 228 in all. If the
        // pattern began anew at every vertex, mesh edges of 1 or 3 pixels would lie wholly within
        // a dash and the rows would be solid, near 320.
        EXPECT_NEAR(with("painters").count(green), 2 * 160 * 10 / 14, 10) << "edges of " << step << " pixels";
    }
}

// Also a patch, which draws its edges in the same way.
TEST_F(SurfaceDrawing, HasNoEdgesWithoutALineStyle) {
    for (const char* edges : {"'g'", "'flat'", "'interp'"}) {
        const std::string look = ", 'FaceColor', 'none', 'LineStyle', 'none', 'EdgeColor', " + std::string(edges);
        draw("[1 9], [1 9], zeros(2, 2), [1 2; 3 1]" + look);
        // draw() removes surfaces only, so the patch of the previous pass has to be deleted here.
        // With no faces on either object, any pixel that is not black must come from an edge.
        it.run("delete(findobj(a, 'Type', 'patch')); patch([1 9 5], [1 1 9], [1; 2; 3], 'Parent', a" + look + ")");
        for (const char* renderer : {"painters", "zbuffer"})
            EXPECT_EQ(with(renderer).part(21, 80, 10, 10).count(black), 100) << edges << " with " << renderer;
    }
}

TEST_F(SurfaceDrawing, HasTheSamePixelsInBothRenderers) {
    // Three by three vertices with two by two colours: one colour per face. Row 1 of the data is
    // the lowest, so red and green are at the bottom, blue and red above. Each face covers 4 by 4
    // pixels, from its lower left vertex up to but not including the next one.
    const std::string colored = "[1 5 9], [1 5 9], zeros(3, 3), [1 2; 3 1], ";
    // In the wireframe, an inner edge takes the colour of the face to its right or above it, and
    // the outermost edges on the right and at the top take that of the last face. In the case with
    // edges in rows only, the column at data x 9 stays empty above and below them.
    const struct {
        std::string arguments;
        const char* picture;
    } cases[] = {
        {colored + "'EdgeColor', 'none'",
         "..........\n"
         "bbbbrrrr..\n"
         "bbbbrrrr..\n"
         "bbbbrrrr..\n"
         "bbbbrrrr..\n"
         "rrrrgggg..\n"
         "rrrrgggg..\n"
         "rrrrgggg..\n"
         "rrrrgggg..\n"
         "..........\n"},
        {colored + "'EdgeColor', 'flat', 'FaceColor', 'none'",
         "..........\n"
         "bbbbrrrrr.\n"
         "b...r...r.\n"
         "b...r...r.\n"
         "b...r...r.\n"
         "bbbbrrrrr.\n"
         "r...g...g.\n"
         "r...g...g.\n"
         "r...g...g.\n"
         "rrrrggggg.\n"},
        {colored + "'EdgeColor', [1 1 1], 'MeshStyle', 'row'",
         "..........\n"
         "#########.\n"
         "bbbbrrrr..\n"
         "bbbbrrrr..\n"
         "bbbbrrrr..\n"
         "#########.\n"
         "rrrrgggg..\n"
         "rrrrgggg..\n"
         "rrrrgggg..\n"
         "#########.\n"},
        {colored + "'EdgeColor', [1 1 1], 'MeshStyle', 'column'",
         "..........\n"
         "#bbb#rrr#.\n"
         "#bbb#rrr#.\n"
         "#bbb#rrr#.\n"
         "#bbb#rrr#.\n"
         "#rrr#ggg#.\n"
         "#rrr#ggg#.\n"
         "#rrr#ggg#.\n"
         "#rrr#ggg#.\n"
         "#...#...#.\n"},
        // A missing corner takes its face away, and the neighbours close the hole.
        {"[1 4 7 10], [1 4 7 10], [0 0 0 0; 0 0 0 0; 0 0 0 0; 0 0 0 NaN], [1 2 3; 3 1 2; 2 2 2], 'EdgeColor', [1 1 1]",
         "#######...\n"
         "#gg#gg#...\n"
         "#gg#gg#...\n"
         "##########\n"
         "#bb#rr#gg#\n"
         "#bb#rr#gg#\n"
         "##########\n"
         "#rr#gg#bb#\n"
         "#rr#gg#bb#\n"
         "##########\n"},
    };
    for (const auto& c : cases) {
        draw(c.arguments);
        for (const char* renderer : {"painters", "zbuffer"})
            EXPECT_EQ(corner(renderer, 10, 10), c.picture) << renderer << ": " << c.arguments;
    }
}

// The border of the axes cuts cells whose sides are nearly parallel to it.
TEST_F(SurfaceDrawing, ShowsTheSameWhenOnlyAPartIsShown) {
    for (const char* faces : {"'interp'", "'texturemap'"}) {
        // The sides lean by one pixel over the whole height, and the colours are spread over the
        // faces. Cutting such cells must not shift the colours that remain.
        draw("[0 81 159; 1 80 160], [0 1 0; 79 80 78], zeros(2, 3), [1 2 3; 3 1 2], 'FaceColor', " +
             std::string(faces));
        const HostPicture part = with("painters").part(50, 30, 100, 40);
        // Position and limits shrink together, so that every data unit keeps its pixel: x 30 is
        // still at 20 + 30 = 50, and y 60 still at row 90 - 60 = 30. The part cut from the full
        // picture can then be compared exactly.
        it.run("set(a, 'Position', [51 31 100 40], 'XLim', [30 130], 'YLim', [20 60])");
        EXPECT_EQ(picture().part(50, 30, 100, 40).pixels, part.pixels) << faces;
        // The next pass takes its full picture first and needs the whole window again.
        it.run("set(a, 'Position', [21 11 160 80], 'XLim', [0 160], 'YLim', [0 80])");
    }
}

TEST_F(SurfaceDrawing, IsAtTheSamePlaceInThreeDimensions) {
    it.run("set(a, 'View', [-30 40], 'ZLim', [0 1]);");
    const std::string hill = "[10 50 90 150], [5 30 75], [0 0.2 0.1 0; 0.1 0.9 0.6 0.1; 0 0.3 0.2 0], ";
    for (const char* look : {"'FaceColor', [0 1 0], 'EdgeColor', [1 0 0]",
                             "'FaceColor', 'none', 'EdgeColor', 'none', 'Marker', 'o', 'MarkerFaceColor', [1 0 0]",
                             "'FaceColor', 'none', 'EdgeColor', [1 0 0], 'LineWidth', 2"}) {
        draw(hill + "ones(3, 4), " + look);
        const HostPicture window = with("painters"), buffer = with("zbuffer");
        // Two empty pictures would agree as well, so there must be something to compare.
        EXPECT_GT(window.count(red), 30) << look;
        // The renderers may differ by one pixel in place, which strayPixels allows. Both
        // directions are needed, since each call only finds what the second picture lacks.
        for (uint32_t color : {red, green}) {
            EXPECT_EQ(strayPixels(window, buffer, color), 0) << look << " in the window only";
            EXPECT_EQ(strayPixels(buffer, window, color), 0) << look << " in the buffer only";
        }
    }
}

TEST_F(SurfaceDrawing, IsLitAlikeWhereverItsColorsComeFrom) {
    // The surface lies flat and the light shines straight down on it, so every point is lit
    // equally. C is red given as true colour, while ones(3, 3) picks the red first row of the
    // colormap.
    it.run("light('Position', [0 0 1], 'Parent', a); C = zeros(3, 3, 3); C(:, :, 1) = 1;");
    const char* const faces[] = {"ones(3, 3), 'FaceColor', 'flat'",
                                 "ones(3, 3), 'FaceColor', 'interp'",
                                 "ones(3, 3), 'FaceColor', 'texturemap'",
                                 "ones(3, 3), 'FaceColor', [1 0 0]",
                                 "C, 'FaceColor', 'flat'",
                                 "C, 'FaceColor', 'interp'",
                                 "C, 'FaceColor', 'texturemap'",
                                 "uint8(C * 255), 'FaceColor', 'texturemap'"};
    const char* const edges[] = {"ones(3, 3), 'EdgeColor', 'flat'", "ones(3, 3), 'EdgeColor', 'interp'",
                                 "ones(3, 3), 'EdgeColor', [1 0 0]", "C, 'EdgeColor', 'flat'",
                                 "C, 'EdgeColor', 'interp'"};
    // Without specular light there is no highlight, and the expected colour is the plain sum of
    // the ambient and diffuse parts.
    const std::string flat = "[1 5 9], [1 5 9], zeros(3, 3), ", dull = ", 'SpecularStrength', 0, ";
    for (const char* mode : {"none", "flat", "gouraud", "phong"}) {
        // 0.9 * 255 is 229.5, and 0xe5 is 229.
        const uint32_t color = std::string(mode) == "none" ? red : 0xe50000;  // 0.3 of ambient and 0.6 of diffuse light
        // The beginning of the property name is missing on purpose: 'Face or 'Edge is put in front
        // below.
        const std::string lit = std::string("Lighting', '") + mode + "'";
        for (const char* face : faces) {
            draw(flat + face + dull + "'EdgeColor', 'none', 'Face" + lit);
            // The faces cover 8 by 8 pixels, from 1 up to but not including 9.
            EXPECT_EQ(with("zbuffer").count(color), 64) << mode << " " << face;
        }
        for (const char* edge : edges) {
            draw(flat + edge + dull + "'FaceColor', 'none', 'Edge" + lit);
            // Three rows and three columns of 9 pixels make 54, less the 9 crossings counted
            // twice.
            EXPECT_EQ(with("zbuffer").count(color), 45) << mode << " " << edge;
        }
    }
}

TEST_F(SurfaceDrawing, HasMarkersInTheColorsOfItsData) {
    // One pixel per point makes the markers 8 pixels wide on any screen, well clear of each other,
    // so that the pixel at each vertex has the colour of its own marker.
    ws_SetScreenPixelsPerPoint(1);
    it.run("C = zeros(2, 2, 3); C(1, 1, 1) = 1; C(2, 1, 2) = 1; C(1, 2, 3) = 1; C(2, 2, :) = 1;");
    const std::string look =
        ", 'FaceColor', 'none', 'EdgeColor', 'none', 'Marker', 'square', 'MarkerSize', 8, 'MarkerFaceColor', 'flat', "
        "'MarkerEdgeColor', 'none'";
    const auto expectMarkers = [&](const char* renderer, const std::vector<uint32_t>& colors) {
        const HostPicture picture = with(renderer);
        // Data (20, 20) is at column 20 + 20 = 40 and row 90 - 20 = 70. The order is that of the
        // elements in memory, down the columns, so colors must be listed in the same way and hold
        // at most four.
        const int places[][2] = {
            {40, 70}, {40, 50}, {80, 70}, {80, 50}};  // first column from the bottom, then the second
        for (size_t i = 0; i < colors.size(); ++i)
            EXPECT_EQ(picture.at(places[i][0], places[i][1]), colors[i]) << renderer << " " << i;
    };
    for (const char* data : {"C", "uint8(C * 255)"}) {
        draw("[20 60], [20 40], zeros(2, 2), " + std::string(data) + look);
        expectMarkers("zbuffer", {red, green, blue, white});
    }
    // Read down the columns, the indices are 1, 2, 3, 1, hence red, green, blue, red.
    draw("[20 60], [20 40], zeros(2, 2), [1 3; 2 1]" + look);
    for (const char* renderer : {"painters", "zbuffer"}) expectMarkers(renderer, {red, green, blue, red});
}

TEST_F(SurfaceDrawing, LeavesNothingBehindWhenItIsInverted) {
    draw("[20 60 90], [20 40 70], zeros(3, 3), 'FaceColor', 'none', 'EdgeColor', [1 1 1], 'Visible', 'off'");
    const HostPicture before = with("painters");
    it.run("set(h, 'EraseMode', 'xor', 'Visible', 'on')");
    // Three rows of 71 pixels and three columns of 51, less 9 crossings, make 357. An inner edge
    // drawn once for each of its two faces would invert itself away and leave only the outline,
    // about 240, which is below the limit.
    EXPECT_GT(picture().count(white), before.count(white) + 300) << "every edge once";
    // An inverted surface is removed by drawing it again just as it was. Every change of marker,
    // width or data must therefore take away the old shape with its old settings before the new
    // ones count, or pixels stay behind.
    it.run("set(h, 'Marker', '.'); set(h, 'LineWidth', 3); set(h, 'XData', [30 50 120]); set(h, 'Visible', 'off')");
    EXPECT_EQ(picture().pixels, before.pixels);
}

// True colours must not be read as rows of the colormap.
TEST_F(SurfaceDrawing, HasNoFacesInTrueColorsWhereAPainterDrawsIt) {
    const HostPicture before = with("zbuffer");
    // The xor mode has the surface drawn the painters' way even though the renderer is zbuffer.
    // With no edges either, the picture must stay as it was.
    draw("[20 60 90], [20 40 70], zeros(3, 3), 'CData', ones(3, 3, 3), 'EdgeColor', 'none', 'EraseMode', 'xor'");
    EXPECT_EQ(picture().pixels, before.pixels);
}

TEST_F(SurfaceDrawing, MakesRoomForMarkersAndWideEdges) {
    ws_SetScreenPixelsPerPoint(1);
    const struct {
        const char* look;
        int margin;
    } cases[] = {{"'LineWidth', 1", 0}, {"'Marker', 'o'", 7}, {"'Marker', 'o', 'LineWidth', 2", 10}};
    for (const auto& c : cases) {
        draw("[10 60], [20 40], zeros(2, 2), " + std::string(c.look));
        // The bounds are read after drawing, so that they belong to the new surface.
        picture();
        EXPECT_EQ(get_surface_BoundsMargin(object("h")), c.margin) << c.look;
        // Data x 10 and 60 are the columns 30 and 80. The right bound lies one past the last
        // pixel, hence the extra 1.
        EXPECT_EQ(object("h")->bounds.left, 30 - c.margin) << c.look;
        EXPECT_EQ(object("h")->bounds.right, 80 + c.margin + 1) << c.look;
    }
}

TEST_F(SurfaceDrawing, IsRepaintedToItsLastPixel) {
    // The axes has white pixels of its own, which are counted before there is a surface.
    const int inAxes = with("zbuffer").count(white);
    // The far sides at fractions round upwards, to the pixel that bounds cut off too early would
    // miss. If the repaint missed it, a white pixel would survive the change to green and raise
    // the count.
    draw("[10.3 60.7], [20.3 40.7], zeros(2, 2), 'FaceColor', 'none', 'EdgeColor', [1 1 1]");
    EXPECT_GT(picture().count(white), inAxes);
    it.run("set(h, 'EdgeColor', [0 1 0])");
    EXPECT_EQ(picture().count(white), inAxes);
}

TEST_F(SurfaceDrawing, HandsOutItsTriangles) {
    // Two cells of two triangles each. The second cell runs from x 60 to 60 and has no width.
    draw("[10 60 60], [20 40], zeros(2, 3)");
    picture();
    // There must be room for every triangle of the surface, here four. The 7 is the caller's own
    // number for the object and comes back in each entry.
    DepthSortEntry entries[4] = {};
    const qv::TransformedPtr points(GO_GetTransformedData(object("h"), 7, entries));
    // The piece numbers come as 0, 3, 2, 5 and are not positions in the array, so an outline has
    // to be asked for by subobject. In a triangle without width two corners coincide, which leaves
    // an outline of 2 points.
    const struct {
        int piece, count;
        double key;
    } cases[] = {{0, 3, 80}, {3, 3, 80}, {2, 2, 80}, {5, 2, 80}};  // the last two have no width
    for (int i = 0; i < 4; ++i) {
        EXPECT_EQ(entries[i].objectIndex, 7);
        EXPECT_EQ(entries[i].subobject, cases[i].piece);
        EXPECT_EQ(std::lround(entries[i].sortKey), cases[i].key);
        // The caller owns the outline and has to free it in each round, while points must live
        // until the last outline is made.
        DepthSortPolygon* outline = GO_GetSubobjPoly(object("h"), cases[i].piece, points.get());
        EXPECT_EQ(outline->count, cases[i].count) << i;
        freeDepthSortPolygon(outline);
    }
}

TEST_F(SurfaceDrawing, IsHitOnItsFaces) {
    // The vertices are at the columns 30, 80 and 130 and the rows 70, 40 and 20. The NaN belongs
    // to the upper right vertex and opens a hole between columns 80 and 130, rows 20 and 40.
    draw("[10 60 110], [20 50 70], [0 0 0; 0 0 0; 0 0 NaN]");
    picture();
    const auto isHit = [&](int left, int top, int right, int bottom) {
        // The fields of zkrect go top, left, bottom, right, unlike the parameters here. Equal
        // corners make the rectangle a click on one point.
        const zkrect rect = {top, left, bottom, right};
        return GO_ObjectInRect(object("h"), &rect);
    };
    EXPECT_TRUE(isHit(50, 60, 50, 60));
    EXPECT_FALSE(isHit(110, 25, 110, 25)) << "in the hole";
    EXPECT_FALSE(isHit(20, 60, 20, 60));
    EXPECT_TRUE(isHit(20, 10, 40, 90)) << "a rectangle meets its bounds";

    it.run("set(a, 'ZLim', [0 1]); set(h, 'ZData', zeros(3, 3)); drawnow");
    EXPECT_TRUE(isHit(50, 60, 50, 60));
    // Kept before the second hit, which stores its own depth in the same field. A smaller depth is
    // nearer, so raising Z from 0 to 1 must lower it.
    const double low = object("h")->hitDepth;
    it.run("set(h, 'ZData', ones(3, 3)); drawnow");
    EXPECT_TRUE(isHit(50, 60, 50, 60));
    EXPECT_LT(object("h")->hitDepth, low) << "nearer";
}
