#include <gtest/gtest.h>

#include "include/internal/painters_records.h"
#include "platform/core/core.h"
#include "tests/platform/window/small_picture.h"
#include "tests/render/object_stand_in.h"

namespace {

// ---- Clipping: corners as "x,y", '-' after it when the edge to the next is hidden, '*' for a marker ----

struct TestPolygon {
    // The polygon points into these members, so a copy of a TestPolygon would still refer to the
    // arrays of the first.
    std::vector<Spoint2> points;
    std::vector<double> values;
    PaintersFace face{};
    PaintersEdges edges{};
    PaintersPolygon polygon{};

    TestPolygon(std::vector<Spoint2> corners, bool closed = true) : points(std::move(corners)) {
        // Growing by 1 a column and by 100 a row, a value tells its place: 20,3 stands for 320.
        // The list is filled before its address is taken, because growing may move it.
        for (const Spoint2& p : points) values.push_back(p.x + 100 * p.y);
        face.kind = FACE_INTERPOLATED;
        face.values = values.data();
        polygon = {static_cast<int32_t>(points.size()), points.data(), nullptr, &face, &edges, nullptr, closed};
    }
};

std::string describe(const PaintersPolygon& p) {
    std::string text;
    for (int i = 0; i < p.count; ++i) {
        text += (i ? " " : "") + std::to_string(p.vertices[i].x) + "," + std::to_string(p.vertices[i].y);
        if (!p.markerFlags || p.markerFlags[i]) text += '*';
        if (p.edges->visible && !p.edges->visible[i]) text += '-';
    }
    return text;
}

TEST(ClipPolygon, HidesNewEdgesAndMarkers) {
    // The borders belong to the rectangle. With one corner outside, the edge from 10,20 to -10,10
    // leaves halfway at 0,15 and the next returns at 0,5; the new edge between them is hidden and
    // neither crossing gets a marker. Crossings are truncated, so 20,3.33 on the way to 30,5
    // becomes 20,3. An open line keeps its first point even outside.
    const zkrect clip = {0, 0, 20, 20};
    const struct {
        const char* name;
        std::vector<Spoint2> points;
        bool closed;
        const char* result;
    } cases[] = {
        {"inside", {{0, 0}, {20, 0}, {20, 20}}, true, "0,0* 20,0* 20,20*"},
        {"one corner outside", {{10, 0}, {20, 10}, {10, 20}, {-10, 10}}, true, "0,5 10,0* 20,10* 10,20* 0,15-"},
        {"one side outside", {{-10, 5}, {10, 5}, {10, 15}, {-10, 15}}, true, "0,5 10,5* 10,15* 0,15-"},
        {"first and last corner outside", {{-5, 10}, {5, 0}, {10, 10}, {-5, 20}}, true, "0,5 5,0* 10,10* 0,16-"},
        {"around it", {{-10, -10}, {40, -10}, {40, 40}, {-10, 40}}, true, "0,20- 0,0- 20,0- 20,20-"},
        {"outside", {{30, 0}, {40, 0}, {40, 10}}, true, ""},
        {"truncated crossing", {{0, 0}, {30, 5}, {0, 10}}, true, "0,0* 20,3- 20,6 0,10*"},
        {"cut across nearly upright sides", {{5, -40}, {15, -40}, {14, 60}, {6, 60}}, true, "5,20 5,0- 14,0 14,20-"},
        {"line", {{5, 5}, {30, 5}, {30, 15}, {5, 15}}, false, "5,5* 20,5- 20,15 5,15*"},
        {"line that starts outside", {{-10, 5}, {10, 5}}, false, "-10,5* 0,5 10,5*"},
    };
    for (const auto& c : cases) {
        TestPolygon test(c.points, c.closed);
        PaintersPolygon clipped = test.polygon;
        // Clipping puts new values and visibility into these two records, so they are copies and
        // the test's own stay as they were.
        PaintersFace face = test.face;
        PaintersEdges edges = test.edges;
        clipped.face = &face;
        clipped.edges = &edges;
        clipPolygonToRect(&clipped, &test.polygon, nullptr, &clip, nullptr);
        EXPECT_EQ(describe(clipped), c.result) << c.name;
        for (int i = 0; i < clipped.count; ++i)  // the values are linear in the place; crossings are up to a pixel away
            EXPECT_NEAR(face.values[i], clipped.vertices[i].x + 100 * clipped.vertices[i].y, 100) << c.name;
        freeClippedPolygon(&clipped, &test.polygon);
        EXPECT_EQ(clipped.vertices, test.points.data());
    }
}

TEST(ClipPolygon, TakesTextureCoordinatesAlong) {
    const zkrect clip = {0, 0, 20, 20};
    Spoint2 points[] = {{0, -20}, {40, -20}, {0, 20}};
    const PaintersPolygon triangle = {.count = 3, .vertices = points};
    PaintersPolygon clipped = triangle;
    // Two numbers a corner. The sides that reach row 0 do so halfway, so the crossings get the
    // means 2.5,4.5 and 0.5,0.5. The first lies in the rectangle's corner 20,0 and comes twice,
    // which makes four corners. The triangle has neither face nor edges, and clipping must cope
    // with that.
    std::vector<double> uv = {0, 0, 4, 8, 1, 1};
    clipPolygonToRect(&clipped, &triangle, nullptr, &clip, &uv);
    EXPECT_EQ(clipped.count, 4);
    EXPECT_EQ(uv, (std::vector<double>{0.5, 0.5, 2.5, 4.5, 2.5, 4.5, 1, 1}));
    freeClippedPolygon(&clipped, &triangle);
}

// ---- Painting ----

struct Painting {
    SmallPicture picture{12, 9};
    ObjectStandIn object;
    Color_tag black_ = colorOf(black), red_ = colorOf(red), blue_ = colorOf(blue);
    // Top, left, bottom and right: rows 1 to 7, columns 1 to 8.
    zkrect clip = {1, 1, 7, 8};

    Painting() { object.window = picture.window; }
    std::string paint(PaintersPolygon polygon) {
        paintClippedPolygon(&polygon, object.object());
        return picture.text();
    }
    std::string clipAndPaint(PaintersPolygon polygon) {
        clipAndPaintPolygon(&polygon, nullptr, &clip, object.object());
        return picture.text();
    }
};

TEST(PaintPolygon, DrawsFaceAndEdges) {
    Painting p;
    Spoint2 points[] = {{1, 1}, {9, 1}, {9, 7}, {1, 7}};
    PaintersFace face = {.color = &p.red_};
    PaintersEdges edges = {.lineWidth = 1, .color = &p.black_};
    EXPECT_EQ(p.paint({.count = 4, .vertices = points, .face = &face, .edges = &edges}), R"(
............
.#########..
.#rrrrrrr#..
.#rrrrrrr#..
.#rrrrrrr#..
.#rrrrrrr#..
.#rrrrrrr#..
.#########..
............
)");
    p.picture.clear();
    EXPECT_EQ(p.clipAndPaint({.count = 4, .vertices = points, .face = &face, .edges = &edges}), R"(
............
.########...
.#rrrrrr....
.#rrrrrr....
.#rrrrrr....
.#rrrrrr....
.#rrrrrr....
.########...
............
)");

    // An entry belongs to the edge that starts at its corner. The right edge has no colour and the
    // bottom one is hidden, so both are missing; the blue left edge is drawn last and takes the
    // corner it shares with the red one.
    uint8_t visible[] = {1, 1, 0, 1};
    Color_tag* colors[] = {&p.red_, nullptr, &p.black_, &p.blue_};
    edges = {.kind = EDGE_COLORS, .lineWidth = 1, .visible = visible, .colors = colors};
    p.picture.clear();
    EXPECT_EQ(p.paint({.count = 4, .vertices = points, .edges = &edges}), R"(
............
.brrrrrrrr..
.b..........
.b..........
.b..........
.b..........
.b..........
.b..........
............
)");
}

TEST(PaintPolygon, DrawsMarkersWhereTheyAreWanted) {
    Painting p;
    Spoint2 points[] = {{1, 1}, {5, 1}, {9, 7}, {5, 7}};
    uint8_t flags[] = {1, 0, 1, 1};
    // The last marker stays hollow, as noPixel gives it no fill. The second is switched off by its
    // flag, and the third would span columns 8 to 10, beyond the plot box that ends at 8.
    double fillRows[] = {0, 0, 0, noPixel};
    PaintersMarkerColors frame = {.color = &p.black_}, fill = {.values = fillRows};
    PaintersMarkers markers = {
        .size = 3, .lineWidth = 1, .insideAxesOnly = 1, .style = 5, .frame = &frame, .fill = &fill};
    const double map[] = {1, 0, 0};
    Colortable_tag* table = create_ColortablePtr();
    set_ColortablePtr_colormap_data(table, map, 1);
    wm_InstallColortable(p.picture.window, table);
    p.object.plotBox = {.top = 0, .left = 0, .bottom = 9, .right = 8};
    const std::string inside = R"(
###.........
#r#.........
###.........
............
............
............
....###.....
....#.#.....
....###.....
)";
    const PaintersPolygon polygon = {.count = 4, .vertices = points, .markerFlags = flags, .markers = &markers};
    EXPECT_EQ(p.paint(polygon), inside);
    EXPECT_EQ(wm_GetClipRegion(p.picture.window), nullptr);

    p.picture.clear();
    p.object.redrawRequested = true;  // an object that is drawn by itself stays in its own bounds
    // Two columns wide, so the marker at 1,1 loses its right one. The 40 characters are a line
    // break and three lines of 13.
    p.object.bounds = {.top = 0, .left = 0, .bottom = 3, .right = 2};
    EXPECT_EQ(p.paint(polygon).substr(0, 40), "\n##..........\n#r..........\n##..........\n");
    destroy_ColortablePtr(table);
}

TEST(PaintPolygon, ClipsTexturedTrianglesIntoFans) {
    Painting p;
    const double map[] = {1, 0, 0, 0, 0, 1};  // red and blue
    Colortable_tag* table = create_ColortablePtr();
    set_ColortablePtr_colormap_data(table, map, 2);
    int32_t texels[] = {0, 1};
    // Column 4 lies halfway between -3 and 11, where the texture coordinate is 1 and the texel
    // changes from red to blue.
    Spoint2 points[] = {{-3, 0}, {11, 0}, {4, 12}};
    PaintersFace face = {.kind = FACE_TEXTURE,
                         .table = table,
                         .textureRows = 1,
                         .textureColumns = 2,
                         .textureCoordinates = {0, 0, 2, 0, 1, 0},
                         .texture = texels};
    PaintersEdges edges = {.lineWidth = 1, .color = &p.black_};
    EXPECT_EQ(p.clipAndPaint({.count = 3, .vertices = points, .face = &face, .edges = &edges}), R"(
............
.rrrbbbb....
.rrrbbbb....
.rrrbbbb....
.rrrbbbb....
.rrrbbbb#...
.rrrbbb#....
.#....#.....
............
)");
    EXPECT_EQ(face.textureCoordinates[2], 2) << "the caller's record stays as it was";
    destroy_ColortablePtr(table);
}

}  // namespace
