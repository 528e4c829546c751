/*
 * Checks the triangle slots: which pixels are filled, what depth they get, how colours, table
 * rows, texels and light run across a face, and what clipping does. Many cases draw through
 * FirstRow or LitRow, whose triangle has its top edge on row 0, so that one line of text shows the
 * values from the first vertex to the second. Faster paths and clipped pieces are compared with
 * slower or uncut drawing of the same triangle. Random cases use fixed seeds, so a failing number
 * can be found again.
 */
#include <gtest/gtest.h>

#include <cmath>
#include <functional>
#include <random>

#include "include/internal/render_services.h"
#include "render/zbuffer/triangle_rasterizer.h"
#include "tests/render/test_buffer.h"

namespace {

using Corners = TriVertex[3];

void drawFlat(const TestBuffer& buffer, const Corners& t, RgbPointer color = red) {
    buffer->drawTriangleFlat(buffer, &t[0], &t[1], &t[2], color);
}

void withoutOffset(const TestBuffer& buffer) {
    // With factor and bias at 0 the stored depth is that of the plane itself, so cases can reckon
    // where two faces cross.
    buffer->setFaceOffsetFactor(buffer, 0);
    buffer->setFaceOffsetBias(buffer, 0);
}

TEST(TriangleFlat, FillsFromItsTopRowToAboveItsBottomRow) {
    // Rows and columns are cut to whole numbers first. The top row and left end are filled, the
    // bottom row and right end are not, so neighbours share no pixels. That is why a triangle
    // within row 1 shows nothing, while one from y = 1.9 to 2.2 fills row 1 alone. A corner that
    // is NaN or infinite, even in depth only, drops the whole triangle.
    const struct {
        const char* name;
        Corners corners;
        std::string picture;
    } cases[] = {
        {"top left", {{0, 0, 10}, {5, 0, 10}, {0, 5, 10}}, rows({"RRRRR.", "RRRR..", "RRR...", "RR....", "R....."})},
        {"bottom right",
         {{5, 0, 10}, {5, 5, 10}, {0, 5, 10}},
         rows({"......", "....R.", "...RR.", "..RRR.", ".RRRR."})},
        {"middle vertex on the left",
         {{4, 0, 10}, {0, 2, 10}, {4, 4, 10}},
         rows({"...R..", ".RRR..", ".RRR..", "...R..", "......"})},
        {"middle vertex on the right",
         {{1, 0, 10}, {5, 2, 10}, {1, 4, 10}},
         rows({".R....", ".RRR..", ".RRR..", ".R....", "......"})},
        {"middle vertex on the long edge",
         {{0, 0, 10}, {2, 2, 10}, {4, 4, 10}},
         rows({"......", "......", "......", "......", "......"})},
        {"within one row",
         {{0, 1.2, 10}, {5, 1.9, 10}, {2, 1, 10}},
         rows({"......", "......", "......", "......", "......"})},
        {"over a row's end",
         {{0, 1.9, 10}, {5, 2.0, 10}, {2, 2.2, 10}},
         rows({"......", ".R....", "......", "......", "......"})},
        {"along the borders",
         {{0, 0, 10}, {6, 0, 10}, {6, 5, 10}},
         rows({"RRRRRR", ".RRRRR", "...RRR", "....RR", ".....R"})},
        {"along the other borders",
         {{0, 0, 10}, {0, 5, 10}, {6, 5, 10}},
         rows({"......", "R.....", "RRR...", "RRRR..", "RRRRR."})},
        {"right through",
         {{-50, -50, 10}, {60, -50, 10}, {3, 90, 10}},
         rows({"RRRRRR", "RRRRRR", "RRRRRR", "RRRRRR", "RRRRRR"})},
        {"across a corner",
         {{4, -3, 10}, {9, 2, 10}, {4, 2, 10}},
         rows({"....RR", "....RR", "......", "......", "......"})},
        {"with a steep edge through the right border",
         {{5.9, 2, 10}, {6.1, 4, 10}, {1, 4, 10}},
         rows({"......", "......", "....R.", "..RRRR", "......"})},
        {"two vertices in one place",
         {{1, 1, 10}, {1, 1, 9}, {5, 5, 10}},
         rows({"......", "......", "......", "......", "......"})},
        {"outside", {{7, 0, 10}, {9, 0, 10}, {7, 5, 10}}, rows({"......", "......", "......", "......", "......"})},
        {"NaN", {{0, 0, 10}, {5, NAN, 10}, {0, 5, 10}}, rows({"......", "......", "......", "......", "......"})},
        {"infinite depth",
         {{0, 0, 10}, {5, 0, INFINITY}, {0, 5, 10}},
         rows({"......", "......", "......", "......", "......"})},
    };
    for (const auto& c : cases) {
        const TestBuffer buffer(6, 5);
        drawFlat(buffer, c.corners);
        EXPECT_EQ(buffer.picture(), c.picture) << c.name;
    }
}

// The definition, pixel by pixel.
std::vector<int> edgeByWalking(int from, int to, int rows) {
    const int columns = std::abs(to - from), side = (to > from) - (to < from);
    std::vector<int> entries;
    int x = from;
    if (columns < rows) {
        // Steep edge: one entry a row, and x moves by at most one column between rows. The sign of
        // d decides whether it moves. From 0 to 2 in 4 rows, d starts at 0 and the entries are 0 0
        // 1 1.
        for (int i = 0, d = 2 * columns - rows; i < rows; ++i) {
            entries.push_back(x);
            if (d > 0) x += side;
            d += d > 0 ? 2 * columns - 2 * rows : 2 * columns;
        }
    } else {
        // Flat edge: the walk goes column by column and notes x just before it steps to the next
        // row, which happens as often as there are rows. From 0 to 5 in 2 rows, d starts at -1 and
        // the entries are 1 and 3.
        for (int i = 0, d = 2 * rows - columns; i < columns; ++i) {
            if (d > 0) entries.push_back(x);
            d += d > 0 ? 2 * rows - 2 * columns : 2 * rows;
            x += side;
        }
    }
    return entries;
}

TEST(TriangleEdge, IsTheLastPixelOnEachRowOfAWalk) {
    for (int rows = 1; rows < 30; ++rows)
        for (int to = 0; to < 100; ++to) {
            // EdgeWalk writes one entry a row and is not told the length of the array, so it needs
            // room for all rows beforehand. Targets on both sides of 50 cover both directions.
            std::vector<int> entries(rows);
            qv::zbuffer::EdgeWalk(50, to, rows, entries.data());
            ASSERT_EQ(entries, edgeByWalking(50, to, rows)) << to << " in " << rows << " rows";
        }
}

TEST(TriangleDepth, IsPushedBackTheMoreTheSteeperTheFace) {
    // A face parallel to the screen is pushed back by 1677. A slope adds to that whichever way it
    // runs, so even the face that comes nearer ends up deeper than 2677. Depths that would pass
    // the far end are held at 0x7fffffff.
    const struct {
        const char* name;
        Corners corners;
        uint32_t depth;  // of the pixel at the top left
    } cases[] = {
        {"parallel to the screen", {{0, 0, 1000}, {4, 0, 1000}, {0, 4, 1000}}, 2677},
        {"falling away by 10 a column", {{0, 0, 1000}, {4, 0, 1040}, {0, 4, 1000}}, 2696},
        {"coming nearer by 10 a row", {{0, 0, 1000}, {4, 0, 1000}, {0, 4, 960}}, 2688},
        {"at the far end", {{0, 0, 2147483647}, {4, 0, 2147483647}, {0, 4, 2147483647}}, 0x7fffffff},
        {"beyond the far end", {{0, 0, 4e9}, {4, 0, 4e9}, {0, 4, 4e9}}, 0x7fffffff},
    };
    for (const auto& c : cases) {
        const TestBuffer buffer(4, 4);
        drawFlat(buffer, c.corners);
        EXPECT_EQ(buffer.depth(0, 0), c.depth) << c.name;
        // The buffer is cleared to the farthest depth, so this holds only because a pixel at equal
        // depth is drawn.
        EXPECT_EQ(buffer.pixel(0, 0), 0xff0000u) << c.name;
    }
}

TEST(TriangleDepth, DecidesWhatIsSeen) {
    const TestBuffer buffer(42, 42);  // wide enough for whole blocks of pixels, some of them hidden in part
    withoutOffset(buffer);
    const auto row = [&](double left, double right, double z, double zRight, RgbPointer color) {
        // A right triangle whose top edge covers row 0 from left to just before right. The depth
        // runs from z to zRight along that row and stays at z down the left side.
        const Corners t = {{left, 0, z}, {right, 0, zRight}, {left, right - left, z}};
        drawFlat(buffer, t, color);
    };
    row(0, 40, 500, 500, red);
    row(3, 12, 500, 500, green);  // the later one of equals
    row(0, 40, 501, 501, blue);
    EXPECT_EQ(buffer.picture().substr(0, 40), "RRRGGGGGGGGGRRRRRRRRRRRRRRRRRRRRRRRRRRRR");
    // The depth grows by 1 a column and reaches 500 at column 20. Equal depths are drawn, so 21
    // pixels turn blue before the older ones hide the rest.
    row(0, 40, 480, 520, blue);  // passes through the others
    EXPECT_EQ(buffer.picture().substr(0, 40), "BBBBBBBBBBBBBBBBBBBBBRRRRRRRRRRRRRRRRRRR");
}

TEST(TriangleDepth, IsTheSameForAllFacesInAPlane) {
    std::mt19937 random(1);
    const auto number = [&](double limit) { return random() % 100000 * limit / 100000; };
    const double half[] = {0.5, 0.5, 0.5};
    const TriColorSet colors{half, half, half, 1, 3};
    for (int i = 0; i < 100; ++i) {
        // Slopes of up to 45000 a pixel in both directions. Over 100 pixels that moves the depth
        // by at most about 9 million from 1e9, far from both limits, so no value is held there.
        const double across = number(90000) - 45000, down = number(90000) - 45000;
        const auto corner = [&](double x, double y) { return TriVertex{x, y, 1e9 + across * x + down * y}; };
        const TriVertex large[] = {corner(0, 0), corner(99, 3.4), corner(2.7, 99)};
        const double x = 10 + number(20), y = 10 + number(20);
        // The small triangle lies wholly inside the large one and in the same plane. Drawn later,
        // it must win on every pixel it covers, which works only if both get the same depth there
        // although they start from different corners.
        const TriVertex small[] = {corner(x, y), corner(x + 9.6, y + number(9)), corner(x + number(9), y + 9.6)};
        const TestBuffer buffer(100, 100), alone(100, 100);
        drawFlat(buffer, large);
        for (const TestBuffer* each : {&buffer, &alone})
            (*each)->drawTriangleInterp(*each, &small[0], &small[1], &small[2], &colors);
        int lost = 0;
        // The buffer drawn alone tells which pixels the small triangle covers. Counting on along
        // row 0 past its end reaches the later rows, because the pixels lie in one block.
        for (int place = 0; place < 100 * 100; ++place)
            lost += alone.pixel(place, 0) != 0 && buffer.pixel(place, 0) != alone.pixel(place, 0);
        EXPECT_EQ(lost, 0) << i;
    }
}

// ---- Colours ----

// The first row of a triangle, from its first vertex to its second.
struct FirstRow {
    static constexpr int width = 5;
    Corners corners = {{0, 0, 10}, {width, 0, 10}, {0, width, 10}};
    // One column and row more than the triangle needs, so that its corners at 5 lie inside the
    // border and nothing is cut.
    TestBuffer buffer{width + 1, width + 1};

    std::string pixels() const {
        std::string text;
        for (int x = 0; x < width; ++x) {
            char one[16];
            std::snprintf(one, sizeof one, "%s%06x", x ? " " : "", buffer.pixel(x, 0));
            text += one;
        }
        return text;
    }
};

TEST(TriangleInterp, BlendsAndLimitsTheColorsOfItsVertices) {
    const FirstRow row;
    const auto& [a, b, c] = row.corners;
    // Values are blended first and limited at the pixel. Green runs from -0.5 to 2 in steps of
    // 0.5, so the row reads 00 00 7f ff ff; limiting the vertices first would give 33 in the
    // second pixel.
    const double reds[] = {1, 0, 1}, greens[] = {-0.5, 2, -0.5}, blues[] = {0.25, 0.25, 0.25};
    const TriColorSet colors{reds, greens, blues, 1, 3};
    row.buffer->drawTriangleInterp(row.buffer, &a, &b, &c, &colors);
    EXPECT_EQ(row.pixels(), "ff003f cc003f 997f3f 66ff3f 33ff3f");
}

TEST(TriangleFlat, PacksItsColorAsItIs) {
    const FirstRow row;
    // A flat color is not limited: 1.2 * 255 = 306 leaves 32, and -127 leaves 81 in its low 8
    // bits.
    const double color[] = {1.2, 1, -0.5};
    drawFlat(row.buffer, row.corners, color);
    EXPECT_EQ(row.buffer.pixel(0, 0), 0x32ff81u);
}

TEST(TriangleInterpIndex, LooksEachPixelUp) {
    // The row number is blended as it is and limited only for the lookup. From -3 to 9 the steps
    // are 2.4, giving -3, -0.6, 1.8, 4.2 and 6.6: twice the first row, then row 1, then twice the
    // last. NaN and an empty table give black.
    const struct {
        double a, b;
        const char* pixels;
    } cases[] = {
        {0, 2.5, "ff0000 ff0000 00ff00 00ff00 0000ff"},
        {-3, 9, "ff0000 ff0000 00ff00 ffffff ffffff"},
        {2.7, 2.7, "0000ff 0000ff 0000ff 0000ff 0000ff"},
        {NAN, 1, "000000 000000 000000 000000 000000"},
    };
    for (const auto& c : cases) {
        const FirstRow row;
        const auto& [p, q, r] = row.corners;
        row.buffer->drawTriangleInterpIndex(row.buffer, &p, &q, &r, c.a, c.b, c.a);
        EXPECT_EQ(row.pixels(), c.pixels) << c.a << " to " << c.b;
    }
    FirstRow row;
    const auto& [p, q, r] = row.corners;
    row.buffer.colors.length = 0;
    row.buffer->drawTriangleInterpIndex(row.buffer, &p, &q, &r, 0, 0, 0);
    EXPECT_EQ(row.pixels(), "000000 000000 000000 000000 000000");
}

TEST(TriangleTexture, CountsOnIntoTheNextRun) {
    // Two runs of three texels: 0 to 5 in units of 1/5 red.
    const double plane[] = {0, 0.2, 0.4, 0.6, 0.8, 1}, nothing[6] = {};
    const TriTexture texture{plane, nothing, nothing, 2, 3};
    // The texel is u plus 3 * v, so a u past the end of a run goes on in the next. From 0 to 5 the
    // pixels read texels 0 to 4, and 3 and 4 belong to the second run. A place beyond the last
    // texel takes the last, full red.
    const struct {
        TexCoord from, to;
        const char* pixels;
    } cases[] = {
        {{0, 0}, {2.5, 0}, "000000 000000 330000 330000 660000"},
        {{0, 1}, {2.5, 1}, "990000 990000 cc0000 cc0000 ff0000"},
        {{0, 0}, {5, 0}, "000000 330000 660000 990000 cc0000"},
        {{9, 9}, {9, 9}, "ff0000 ff0000 ff0000 ff0000 ff0000"},
        {{NAN, 0}, {1, 0}, "000000 000000 000000 000000 000000"},
    };
    for (const auto& c : cases) {
        const FirstRow row;
        const auto& [p, q, r] = row.corners;
        const TriTexCoords coords{{c.from, c.to, c.from}};
        row.buffer->drawTriangleTexture(row.buffer, &p, &q, &r, &coords, &texture);
        EXPECT_EQ(row.pixels(), c.pixels) << c.from.u << ", " << c.from.v;
    }
}

TEST(TriangleTexture, KeepsTheBorderOfALargeTexelStraight) {
    const double columns[] = {0, 1}, nothing[] = {0, 0};
    const TriTexture texture{columns, nothing, nothing, 1, 2};
    const TestBuffer buffer(400, 300);
    const TriVertex corners[] = {{0, 0, 9}, {400, 0, 9}, {400, 300, 9}, {0, 300, 9}};
    // u runs from 0.9 to 1.1 over 400 columns, only 0.0005 a column, and passes 1 at column 200.
    // Small errors added up over 300 rows would bend that border, or break it where the two
    // triangles meet; one column on either side is allowed.
    const TexCoord left = {0.9, 0.4}, right = {1.1, 0.4};
    const TriTexCoords above = {{left, right, right}}, below = {{left, right, left}};
    buffer->drawTriangleTexture(buffer, &corners[0], &corners[1], &corners[2], &above, &texture);
    buffer->drawTriangleTexture(buffer, &corners[0], &corners[2], &corners[3], &below, &texture);
    for (int y = 0; y < 300; ++y) {
        EXPECT_EQ(buffer.pixel(198, y), 0u) << y;
        EXPECT_EQ(buffer.pixel(202, y), 0xff0000u) << y;
    }
}

// ---- Lit triangles ----

// White light from above onto normals that point up at the left and down at the right; the face normal is up.
struct LitRow : FirstRow {
    // The light, view, color set and texture below point to members of this same object, so a copy
    // of a LitRow would still refer to the original.
    Color_tag white{};
    RenderLight light{{0, 0, 1}, &white, 0};
    RenderMaterial material{0, RenderMaterial::reverselit, 0.25, 0.5, 0, 1, 10};
    RenderViewInfo view{&white, {0, 0, 1}, 0};
    RenderLightList lights{&light, 1};
    LitPrimitiveGeometry geometry{{}, {{0, 0, 1}, {1, 0, 0}, {0, 0, 1}}, {0, 0, 1}};
    double half[3] = {0.5, 0.5, 0.5};
    TriColorSet colors{half, half, half, 1, 3};
    TriTexCoords coords{};
    TriTexture texture{half, half, half, 1, 3};

    explicit LitRow(int mode) {
        white.red = white.green = white.blue = 1;
        material.lightingMode = mode;
        // Four rows of three channels, all at one half, so that the table gives the same grey as
        // the other kinds and one expectation serves all four.
        std::fill_n(buffer.colors.channels, 12, 0.5);
    }
    std::string draw(int kind) {
        const auto& [a, b, c] = corners;
        RenderBuffer* r = buffer;
        switch (kind) {
            case 0:
                r->drawLitTriangleFlat(r, &a, &b, &c, half, &geometry, &material, &view, &lights);
                break;
            case 1:
                r->drawLitTriangleInterp(r, &a, &b, &c, &colors, &geometry, &material, &view, &lights);
                break;
            case 2:
                r->drawLitTriangleInterpIndex(r, &a, &b, &c, 0, 1, 2, &geometry, &material, &view, &lights);
                break;
            case 3:
                r->drawLitTriangleTexture(r, &a, &b, &c, &coords, &texture, &geometry, &material, &view, &lights);
                break;
        }
        return pixels();
    }
};

TEST(LitTriangles, AllKindsFollowTheLightingMode) {
    // Mode 0 leaves the color at 0.5, which is 7f. Mode 1 lights it once by the face normal: (0.25
    // + 0.5) * 0.5 = 0.375, which is 5f. Mode 2 lights the vertices and blends the results, in
    // even steps. Mode 3 blends the normals and makes them unit length at each pixel: at the
    // second, 0.8 / 0.825 = 0.97 gives 5d.
    const char* expected[] = {
        "7f7f7f 7f7f7f 7f7f7f 7f7f7f 7f7f7f",
        "5f5f5f 5f5f5f 5f5f5f 5f5f5f 5f5f5f",
        "5f5f5f 525252 464646 393939 2c2c2c",
        "5f5f5f 5d5d5d 545454 434343 2f2f2f",
    };
    for (int mode = 0; mode < 4; ++mode)
        for (int kind = 0; kind < 4; ++kind) EXPECT_EQ(LitRow(mode).draw(kind), expected[mode]) << mode << ", " << kind;
}

TEST(LitTriangles, FollowTheNormalFromPixelToPixel) {
    LitRow row(RenderMaterial::phong);
    // The normals are blended with the lengths they have: 2 and -3 cancel out at column 2, where
    // only the ambient part, 0.25 * 0.5, is left. Beyond it the normal points down, yet the light
    // stays the same because the material is lit from both sides.
    row.geometry.normals[0] = row.geometry.normals[2] = {0, 0, 2};
    row.geometry.normals[1] = {0, 0, -3};
    EXPECT_EQ(row.draw(0), "5f5f5f 5f5f5f 1f1f1f 5f5f5f 5f5f5f") << "no direction in the middle";

    row.buffer.clear();
    row.material.specularStrength = 1;
    // The normals lean 45 degrees outwards at both ends, where the highlight vanishes. They are
    // nearest to upright at columns 2 and 3, so lighting only the vertices would miss it.
    row.geometry.normals[0] = row.geometry.normals[2] = {-1, 0, 1};
    row.geometry.normals[1] = {1, 0, 1};
    EXPECT_EQ(row.draw(0), "4c4c4c 565656 d0d0d0 d0d0d0 565656") << "highlight with no vertex near it";
}

TEST(LitTriangles, HighlightsTakeTheColorOfTheLightOrOfTheSurface) {
    // The surface is red at one half and lit to 0.375. The highlight adds 0.625 times a mix of
    // light and surface color. With reflectance 1 it is white: red reaches 1 and the others 0.625,
    // or 9f. With 0 it is 0.625 * 0.5 of red alone, together 0.6875 or af.
    const struct {
        double reflectance;
        uint32_t pixel;
    } cases[] = {{1, 0xff9f9f}, {0, 0xaf0000}, {0.5, 0xd74f4f}};
    for (const auto& c : cases) {
        LitRow row(RenderMaterial::flat);
        row.material.specularStrength = 0.625;
        row.material.specularColorReflectance = c.reflectance;
        const double nothing[3] = {};
        row.texture.green = row.texture.blue = nothing;
        row.draw(3);
        EXPECT_EQ(row.buffer.pixel(0, 0), c.pixel) << c.reflectance;
    }
}

// ---- Short cuts, against the general code ----

bool holdTheSame(const TestBuffer& a, const TestBuffer& b) {
    // Takes the size from a for both, so the two buffers must be equally large.
    const int count = a->width * a->height;
    return std::equal(a->colorBuffer, a->colorBuffer + count, b->colorBuffer) &&
           std::equal(a->depthBuffer, a->depthBuffer + count, b->depthBuffer);
}

// A triangle with a corner exactly on the right border is not cut, but it is not looked up either.
TEST(TinyTriangles, LookLikeThoseOfAnySize) {
    const double reds[] = {0.1, 0.9, 0.4}, greens[] = {1, 0.3, 0}, blues[] = {0.55, 0, 0.8};
    const TriColorSet colors{reds, greens, blues, 1, 3};
    const TestBuffer lookedUp(10, 10), walked(10, 10);
    constexpr int places = 9;  // a little beyond the table
    for (int b = 0; b < places * places; ++b)
        for (int c = 0; c < places * places; ++c) {
            const auto corner = [](int place, double z) {
                return TriVertex{place % places * 1., place / places + 0.5, z};
            };
            const Corners t = {{4, 4, 5e8}, corner(b, 123456789), corner(c, 987654321)};
            // Puts the right border on the rightmost corner, which forces the general way without
            // losing a pixel, as the right end of a row is not filled anyway. The first corner is
            // at 4, so the rectangle is never empty.
            const zkrect touching = {0, 0, 10, static_cast<int>(std::max({t[0].x, t[1].x, t[2].x}))};
            RenderBufferSetClipRect(walked, &touching);
            for (const TestBuffer* buffer : {&lookedUp, &walked}) {
                buffer->clear();
                (*buffer)->drawTriangleInterp(*buffer, &t[0], &t[1], &t[2], &colors);
            }
            ASSERT_TRUE(holdTheSame(lookedUp, walked)) << "corners " << b << " and " << c;
        }
}

// Lit pixel by pixel with nothing but full ambient light, blended colours stay as they are and take the general loop.
TEST(BlendedSpans, LookLikeThoseOfTheGeneralLoop) {
    std::mt19937 random(3);
    const auto upTo = [&](double most) { return std::uniform_real_distribution<double>(0, most)(random); };
    // Corners reach 10 pixels over every side, so many triangles are cut. Depths stay between 10
    // and about 2e9, behind the near plane and before the far end.
    const auto corner = [&] { return TriVertex{upTo(90) - 10, upTo(40) - 10, 10 + upTo(2e9)}; };
    LitRow lit(RenderMaterial::phong);
    lit.material.ambientStrength = 1;
    lit.lights.count = 0;
    const TestBuffer blended(70, 20), general(70, 20);
    for (int i = 0; i < 2000; ++i) {
        if (i % 4 == 0) blended.clear(), general.clear();  // the others hide each other in part
        double channels[9];
        for (double& channel : channels) {
            // Values at, just past and well past the limits are mixed with ordinary ones, since a
            // short cut may treat a span that needs no limiting differently.
            const double choices[] = {0, 1, 0.2, -0.001, 1.001, i % 3 ? 1 : 1.3, upTo(1), upTo(1), upTo(1)};
            channel = choices[random() % std::size(choices)];
        }
        const TriColorSet colors{channels, channels + 3, channels + 6, 1, 3};
        const Corners t = {corner(), corner(), corner()};
        blended->drawTriangleInterp(blended, &t[0], &t[1], &t[2], &colors);
        general->drawLitTriangleInterp(general, &t[0], &t[1], &t[2], &colors, &lit.geometry, &lit.material, &lit.view,
                                       &lit.lights);
        ASSERT_TRUE(holdTheSame(blended, general)) << "triangle " << i;
    }
}

// ---- Clipping ----

// Values must stay with their vertex through cuts and sorting, so a piece has the same pixels as the whole triangle.
TEST(ClippedTriangles, LookLikeTheWholeOne) {
    std::mt19937 random(7);
    // At least one pixel away from the border of the 40 by 40 buffer, so the whole triangle is
    // never cut there.
    const auto place = [&] { return std::uniform_real_distribution<double>(1, 39)(random); };
    const double plane[] = {0, 0.1, 0.2, 0.3, 0.4, 0.5, 0.6, 0.7, 0.8, 0.9};
    const TriTexture texture{plane, plane, plane, 1, 10};
    const zkrect inner = {10, 12, 28, 30};
    for (int i = 0; i < 400; ++i) {
        const Corners t = {
            {place(), place(), place() * 1e6}, {place(), place(), place() * 1e6}, {place(), place(), place() * 1e6}};
        // A linear function of the place in all kinds.
        const auto shade = [&](int v) { return (t[v].x + t[v].y) / 80; };
        const double shades[] = {shade(0), shade(1), shade(2)};
        const TriColorSet colors{shades, shades, shades, 1, 3};
        const TriTexCoords coords{{{shades[0] * 10, 0}, {shades[1] * 10, 0}, {shades[2] * 10, 0}}};
        LitRow lit(2 + i % 2);
        for (int v = 0; v < 3; ++v) lit.geometry.normals[v] = {shade(v), 0, 1};

        TestBuffer whole(40, 40), clipped(40, 40);
        RenderBufferSetClipRect(clipped, &inner);
        for (int channel = 0; channel < 12; ++channel)
            whole.colors.channels[channel] = clipped.colors.channels[channel] = channel % 4 / 4.0;
        for (const TestBuffer* buffer : {&whole, &clipped}) {
            RenderBuffer* b = *buffer;
            const auto lights = [&](auto slot, auto... color) {
                slot(b, &t[0], &t[1], &t[2], color..., &lit.geometry, &lit.material, &lit.view, &lit.lights);
            };
            // i % 2 picks the lighting mode and i / 2 % 5 the kind, so both lit kinds meet both
            // modes within 10 rounds.
            switch (i / 2 % 5) {
                case 0:
                    b->drawTriangleInterp(b, &t[0], &t[1], &t[2], &colors);
                    break;
                case 1:
                    b->drawTriangleTexture(b, &t[0], &t[1], &t[2], &coords, &texture);
                    break;
                case 2:
                    b->drawTriangleInterpIndex(b, &t[0], &t[1], &t[2], shades[0] * 4, shades[1] * 4, shades[2] * 4);
                    break;
                case 3:
                    lights(b->drawLitTriangleTexture, &coords, &texture);
                    break;
                case 4:
                    lights(b->drawLitTriangleInterpIndex, shades[0] * 4, shades[1] * 4, shades[2] * 4);
                    break;
            }
        }
        int seen = 0, different = 0;
        for (int y = 0; y < 40; ++y)
            for (int x = 0; x < 40; ++x) {
                const bool inside = x >= inner.left && x < inner.right && y >= inner.top && y < inner.bottom;
                // Judged by depth, not color, because black is a possible color here; drawn depths
                // stay far below the cleared one.
                const bool drawn = clipped.depth(x, y) != 0x7fffffff;
                ASSERT_TRUE(inside || !drawn) << x << ", " << y;
                // Cutting can move an edge by a pixel, so pixels that only one of the two has are
                // not compared.
                if (!drawn || whole.depth(x, y) == 0x7fffffff) continue;
                ++seen;
                // A pixel at the border of two texels or rows may fall to either.
                different += std::abs(int(whole.pixel(x, y) & 255) - int(clipped.pixel(x, y) & 255)) > 12;
            }
        // A quarter of the shared pixels may differ by more than 12 steps. The extra 2 is for
        // slivers: with 3 pixels seen, 2 may differ.
        EXPECT_LE(different, seen / 4 + 2) << "triangle " << i;
    }
}

TEST(TriangleClip, AcceptsCutsOrDropsTheWhole) {
    const zkrect area = {0, 0, 100, 100};
    // The result has a bit for each vertex inside: 4 for the first, 2 for the second, 1 for the
    // third. 7 takes the triangle as it is and 0 drops it. Otherwise p and q are the cut points,
    // in order round the triangle from its first vertex. With the third outside, p is on the edge
    // from second to third and q on the one from third to first. Depth is cut along: halfway from
    // 10 to 50 gives 30.
    const struct {
        const char* name;
        Corners t;
        int inside;
        TriVertex p, q;
        int projection = 0;
    } cases[] = {
        {"inside", {{0, 0, 5}, {99.9, 0, 5}, {0, 100, 2147483647}}, 7, {}, {}},
        {"on the right border", {{0, 0, 5}, {100, 0, 5}, {0, 100, 5}}, 7, {}, {}},
        {"beyond the farthest depth", {{0, 0, 5}, {10, 0, 3e9}, {0, 100, 5}}, 7, {}, {}},
        {"in front of the near plane, but inside", {{0, 0, 0}, {10, 0, 4}, {0, 100, 1}}, 7, {}, {}},
        {"the same across the left border", {{-1, 0, 0}, {10, 0, 4}, {0, 100, 1}}, 0, {}, {}},
        {"right: third vertex outside", {{0, 0, 10}, {0, 50, 10}, {200, 0, 10}}, 6, {100, 25, 10}, {100, 0, 10}},
        {"left: second vertex outside", {{20, 0, 10}, {-20, 40, 50}, {20, 80, 10}}, 5, {0, 20, 30}, {0, 60, 30}},
        {"top: only the first vertex inside", {{0, 10, 10}, {10, -10, 10}, {20, -30, 10}}, 4, {5, 0, 10}, {5, 0, 10}},
        {"bottom: only the third vertex inside",
         {{0, 120, 10}, {10, 140, 10}, {20, 80, 10}},
         1,
         {50. / 3, 100, 10},
         {10, 100, 10}},
        {"near plane", {{0, 0, -10}, {40, 0, 20}, {0, 40, 20}}, 3, {20, 0, 5}, {0, 20, 5}},
        {"near plane in perspective", {{10, 0, -10}, {40, 0, 20}, {0, 40, 20}}, 3, {350, 0, 5}, {-50, 400, 5}, 1},
    };
    for (const auto& c : cases) {
        // The projection is a global setting, so it goes back to 0 right after the call, before
        // any check or later test can see it.
        set_drawing_projection(c.projection);
        qv::zbuffer::TriangleCut cut{};
        EXPECT_EQ(qv::zbuffer::TriangleClip(area, c.t[0], c.t[1], c.t[2], cut), c.inside) << c.name;
        set_drawing_projection(0);
        // Nothing was cut, so p and q have no expected values.
        if (c.inside == 0 || c.inside == 7) continue;
        for (const auto& [found, expected] : {std::pair(cut.p.at, c.p), std::pair(cut.q.at, c.q)}) {
            EXPECT_NEAR(found.x, expected.x, 1e-9) << c.name;
            EXPECT_NEAR(found.y, expected.y, 1e-9) << c.name;
            EXPECT_NEAR(found.z, expected.z, 1e-9) << c.name;
        }
    }
}

TEST(TriangleClip, LeavesNoHoleAlongASharedEdge) {
    constexpr int size = 12;
    // Two triangles share the edge from start to end but name its ends in opposite order, and
    // together they cover the buffer. Their cuts must put the edge on the same columns, or a dot
    // remains between them. The three ends lie just past the right border, far beyond the corner
    // and below the bottom, so the edge leaves the buffer in different places.
    for (const TriVertex& end : {TriVertex{13, 10, 10}, TriVertex{28, 20, 10}, TriVertex{8, 16, 10}}) {
        const TestBuffer buffer(size, size);
        const TriVertex start{-20, -20, 10};
        drawFlat(buffer, {start, end, {-200, 300, 10}});
        drawFlat(buffer, {end, start, {300, -200, 10}});
        std::string full;
        for (int row = 0; row < size; ++row) full += std::string(size, 'R') + "\n";
        EXPECT_EQ(buffer.picture(), full) << "edge to " << end.x << ", " << end.y;
    }
}

}  // namespace
