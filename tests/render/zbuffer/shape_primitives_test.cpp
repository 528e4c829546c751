/*
 * Checks the slots that draw points, circles, rings, polygon masks, text bitmaps and images, above
 * all where shapes leave the buffer or carry NaN, infinite or huge numbers. Small helpers draw one
 * shape into a fresh buffer and return its picture in letters, so that cases can compare whole
 * pictures. Rings are also compared with a slow second implementation, ringByOctants. Images are
 * painted by windowStandIn, which records the cells it was asked for and is reset before each
 * image.
 */
#include <gtest/gtest.h>

#include <cmath>

#include "include/internal/render_services.h"
#include "tests/render/test_buffer.h"
#include "tests/render/window_stand_in.h"

namespace {

constexpr double infinite = INFINITY;

TEST(DrawPoint, LeavesOutWhatLiesOutside) {
    const TestBuffer buffer(4, 3);
    // Only the first two points are inside, in pixels (0, 0) and (3, 2). -0.1 would become 0 if it
    // were cut to an integer first, so the border test has to look at the original number.
    for (const TriVertex& point : std::initializer_list<TriVertex>{{0.9, 0.9, 0},
                                                                   {3.99, 2.99, 0},
                                                                   {4, 1, 0},
                                                                   {-0.1, 1, 0},
                                                                   {1, 3, 0},
                                                                   {1, -0.1, 0},
                                                                   {NAN, 1, 0},
                                                                   {1, NAN, 0},
                                                                   {1, 1, NAN}})
        buffer->drawPoint(buffer, &point, red);
    EXPECT_EQ(buffer.picture(), rows({"R...", "....", "...R"}));
}

TEST(DrawPoint, IsHiddenOnlyByNearerOnes) {
    const TestBuffer buffer(1, 1);
    // A larger depth is farther away. The point at 101 loses to 100, while a later one at the same
    // depth wins, and points store their depth without any push back.
    const TriVertex at{0, 0, 100}, behind{0, 0, 101};
    buffer->drawPoint(buffer, &at, red);
    buffer->drawPoint(buffer, &behind, blue);
    EXPECT_EQ(buffer.picture(), "R\n");
    buffer->drawPointInterp(buffer, &at, green);
    EXPECT_EQ(buffer.picture(), "G\n");
    EXPECT_EQ(buffer.depth(0, 0), 100u);
}

std::string circle(int size, TriVertex centre, double radius, int width) {
    const TestBuffer buffer(size, size);
    buffer->drawCircle(buffer, &centre, radius, red, static_cast<int16_t>(width));
    return buffer.picture();
}

TEST(DrawCircle, DrawsOutlines) {
    EXPECT_EQ(circle(3, {1, 1, 0}, 0.5, 1), rows({"...", ".R.", "..."}));
    EXPECT_EQ(circle(13, {6, 6, 0}, 5, 1), rows({
                                               ".............",
                                               "....RRRRR....",
                                               "...R.....R...",
                                               "..R.......R..",
                                               ".R.........R.",
                                               ".R.........R.",
                                               ".R.........R.",
                                               ".R.........R.",
                                               ".R.........R.",
                                               "..R.......R..",
                                               "...R.....R...",
                                               "....RRRRR....",
                                               ".............",
                                           }));
    EXPECT_EQ(circle(5, {0, 0, 0}, 3, 1), rows({"...R.", "...R.", "..R..", "RR...", "....."})) << "cut off";
}

std::string ring(int size, TriVertex centre, double outer, double inner) {
    const TestBuffer buffer(size, size);
    buffer->fillRing(buffer, &centre, outer, inner, red);
    return buffer.picture();
}

TEST(DrawCircle, WideOutlinesAreRings) {
    // Radius 5 with width 3 has to match a ring from 3.5 to 5.5. The second check uses a ring
    // without a hole, to show that the hole is really there.
    EXPECT_EQ(circle(15, {7, 7, 0}, 5, 3), ring(15, {7, 7, 0}, 5.5, 3.5));
    EXPECT_NE(circle(15, {7, 7, 0}, 5, 3), ring(15, {7, 7, 0}, 5.5, -1));
}

// The definition, in which a ring is drawn from its centre outwards in eight directions at once.
std::string ringByOctants(int size, int cx, int cy, double outer, double inner) {
    std::string picture = rows({});
    for (int y = 0; y < size; ++y) picture += std::string(size, '.') + '\n';
    // Square of the hole's radius. A negative inner radius means no hole. One beyond the outer
    // radius is limited to it, so hole and reach become equal in a row and just the two end pixels
    // remain.
    const double q = inner < 0 ? 0 : inner > outer ? outer * outer : inner * inner;
    const auto half = [](double square, int i) {
        // Half the width of a circle's row at distance i from its centre, rounded: for radius 5
        // and i = 3 the root of 25 - 9 is 4. Rows beyond the circle give 0.
        const double rest = square - i * i;
        return rest > 0 ? static_cast<int>(std::sqrt(rest) + 0.5) : 0;
    };
    const auto plotRow = [&](int y, int reach, int hole) {
        if (y < 0 || y >= size) return;
        for (int u = -reach; u <= reach; ++u)
            if (std::abs(u) >= hole && cx + u >= 0 && cx + u < size) picture[y * (size + 1) + cx + u] = 'R';
    };
    // The octants meet at 45 degrees, at the radius times 0.7071. Radius 5 gives n = 3, and the
    // loop runs one step further, to 4, to close the diagonal. The second plotRow swaps the roles
    // of i and a, which mirrors the octant.
    const int n = static_cast<int>(outer * 0.70710678118655);
    for (int i = 0; i <= n + 1; ++i) {
        const int a = half(outer * outer, i);
        for (int side : {-1, 1}) {
            plotRow(cy + side * i, a, half(q, i));
            plotRow(cy + side * a, i, half(q, a));
        }
    }
    return picture;
}

TEST(FillRing, MatchesItsOctants) {
    int count = 0;
    // The inner radii cover no hole, one that rounds away, thin and thick rings and one beyond the
    // outer radius. The centres lie inside, near the left border and beyond either side. Only
    // positive centres get a fraction, since -3.4 would be cut to -3 but rounded down to -4.
    for (double outer = 1; outer < 14; outer += 0.15)
        for (double inner : {-1.0, 0.0, 0.4, outer / 3, outer - 2, outer - 0.3, outer + 5})
            for (int cx : {15, 3, -4, 33}) {
                ASSERT_EQ(ring(30, {cx + 0.6 * (cx > 0), 14.2, 0}, outer, inner),
                          ringByOctants(30, cx, 14, outer, inner))
                    << outer << ", " << inner << " at " << cx;
                ++count;
            }
    // 87 outer radii * 7 inner ones * 4 centres make 2436 rounds; the limit notices a loop that
    // ends early.
    EXPECT_GT(count, 2000);
}

TEST(FillRing, CostsNoMoreThanWhatIsSeen) {
    const std::string nothing = rows({"..", ".."}), all = rows({"RR", "RR"});
    // With a radius of 1e9 a walk over all its rows would hardly end, so the work must be limited
    // to the visible ones. From a centre at -1e9, 5 more reaches past column 1 and 5 less stays
    // left of the buffer.
    EXPECT_EQ(ring(2, {1, 1, 0}, 1e9, -1), all);
    EXPECT_EQ(ring(2, {-1e9, 1, 0}, 1e9 + 5, -1), all);
    EXPECT_EQ(ring(2, {-1e9, 1, 0}, 1e9 - 5, -1), nothing);
    EXPECT_EQ(circle(2, {-1e12, 1, 0}, 1e12, 1), rows({"R.", "R."}));
    // Width 1 and width 3 are both tried, because wide outlines are drawn as rings.
    for (double radius : {std::nan(""), infinite, -infinite}) {
        EXPECT_EQ(circle(2, {1, 1, 0}, radius, 1), nothing) << radius;
        EXPECT_EQ(circle(2, {1, 1, 0}, radius, 3), nothing) << radius;
    }
    EXPECT_EQ(ring(2, {1, 1, 0}, 1, NAN), nothing);
    EXPECT_EQ(ring(2, {NAN, 1, 0}, 1, 0), nothing);
}

TEST(FillPolygonMask, IsClippedAndPushedBack) {
    const uint8_t mask[] = {1, 1, 0, 1, 0, 1, 1, 1, 1, 0, 1, 0};
    const TestBuffer buffer(4, 3);
    // The bounds of a mask include their bottom row and right column, so 0 to 2 and 0 to 3 hold
    // its 3 rows of 4. The clip rectangle excludes them: it leaves rows 0 and 1 and columns 1 and
    // 2.
    const zkrect bounds{0, 0, 2, 3}, clip{0, 1, 2, 3};
    buffer->fillPolygonMask(buffer, &bounds, 1000, mask, red);
    EXPECT_EQ(buffer.picture(), rows({"RR.R", ".RRR", "R.R."}));
    EXPECT_EQ(buffer.depth(0, 0), 2677u);

    buffer.clear();
    RenderBufferSetClipRect(buffer, &clip);
    // Pushing back from the farthest depth would pass the limit, so the depth stays at 0x7fffffff.
    // The pixels still appear, since equal depths are drawn.
    buffer->fillPolygonMask(buffer, &bounds, 2147483647.0, mask, red);
    EXPECT_EQ(buffer.picture(), rows({".R..", ".RR.", "...."}));
    EXPECT_EQ(buffer.depth(1, 0), 0x7fffffffu);

    buffer.clear();
    // The last rectangle ends at INT32_MAX, where adding 1 to get an exclusive end would overflow.
    for (const zkrect& outside : {zkrect{5, 0, 7, 3}, zkrect{0, -9, 2, -6}, zkrect{INT32_MAX - 2, 0, INT32_MAX, 3}})
        buffer->fillPolygonMask(buffer, &outside, 0, mask, red);
    buffer->fillPolygonMask(buffer, &bounds, NAN, mask, red);
    buffer->fillPolygonMask(buffer, &bounds, 0, nullptr, red);
    EXPECT_EQ(buffer.picture(), rows({"....", "....", "...."}));
}

TEST(DrawTextBitmap, PutsItsAnchorOnThePoint) {
    // Anchor column 1 and row 2, then 3 by 3 pixels. For the middle, pixel (1, 2) minus the anchor
    // puts the top left at (0, 0). For the corner, (3, 3) gives (2, 1), and what sticks out at the
    // right is cut off.
    Bump_tag letter{1, 2, 3, 3, {1, 1, 1, 0, 1, 0, 0, 1, 0}};
    const TestBuffer buffer(4, 4);
    const TriVertex middle{1.5, 2.5, 50}, corner{3, 3.9, 50}, outside{9, 9, 50}, nowhere{NAN, 1, 1};
    buffer->drawTextBitmap(buffer, &middle, &letter, red);
    EXPECT_EQ(buffer.picture(), rows({"RRR.", ".R..", ".R..", "...."}));
    EXPECT_EQ(buffer.depth(1, 1), 50u);  // without the offset of faces
    buffer->drawTextBitmapIndex(buffer, &corner, &letter, 2);
    for (const TriVertex* unseen : {&outside, &nowhere}) buffer->drawTextBitmap(buffer, unseen, &letter, red);
    buffer->drawTextBitmap(buffer, &middle, nullptr, red);
    EXPECT_EQ(buffer.picture(), rows({"RRR.", ".RBB", ".R.B", "...B"}));
}

TEST(DrawImage, StaysInsideTheBuffer) {
    const Real_rect cells{10, 20, 18, 28};
    // What is cut from the target must be cut from the cells in proportion. Over the left top, 2
    // of 4 columns are lost, so 4 of the 8 cells go and left moves from 10 to 14; 1 of 4 rows is
    // lost, so top moves from 20 to 22. With rows upwards the same loss comes off the other end,
    // 28 to 26.
    const struct {
        const char* name;
        Spoint2 from, to;
        int flipX, flipY;
        const char* picture;
        Real_rect cells;
    } cases[] = {
        {"inside", {1, 1}, {3, 2}, 0, 0, "....\n.##.\n....\n", cells},
        {"over the left top", {-2, -1}, {2, 3}, 0, 1, "##..\n##..\n##..\n", {14, 22, 18, 28}},
        {"rows upwards", {-2, -1}, {2, 3}, 0, 0, "##..\n##..\n##..\n", {14, 20, 18, 26}},
        {"columns from the right", {0, 0}, {8, 3}, 1, 1, "####\n####\n####\n", {14, 20, 18, 28}},
        {"beside", {4, 0}, {9, 3}, 0, 0, "....\n....\n....\n", {}},
        {"nothing", {2, 1}, {2, 3}, 0, 0, "....\n....\n....\n", {}},
    };
    for (const auto& c : cases) {
        const TestBuffer buffer(4, 3);
        windowStandIn = {};
        const Spoint2 corners[4] = {c.from, {}, c.to, {}};
        buffer->drawImageTrueColor(buffer, corners, 30, 30, nullptr, 0, &cells, c.flipX, c.flipY);
        EXPECT_EQ(buffer.picture(), c.picture) << c.name;
        // The depth is still the cleared one, so an image hides nothing that is drawn later.
        EXPECT_EQ(buffer.depth(1, 1), 0x7fffffffu) << c.name;
        const Real_rect& shown = windowStandIn.imageCells;
        EXPECT_TRUE(shown.left == c.cells.left && shown.top == c.cells.top && shown.right == c.cells.right &&
                    shown.bottom == c.cells.bottom)
            << c.name << ": " << shown.left << ' ' << shown.top << ' ' << shown.right << ' ' << shown.bottom;
    }
}

}  // namespace
