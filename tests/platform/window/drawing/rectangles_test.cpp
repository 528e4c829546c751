// Rectangles, regions and hit tests.
#include <gtest/gtest.h>

#include <random>

#include "tests/platform/window/small_picture.h"

namespace {

TEST(Rectangles, AClickIsOnePixel) {
    // The order is top, left, bottom, right, and bottom and right lie outside. A probe without
    // width and height counts as the pixel at its corner.
    const zkrect r = {10, 20, 30, 40};
    const struct {
        zkrect probe;
        bool meets;
    } cases[] = {
        {{10, 20, 10, 20}, true},                            // its first pixel
        {{29, 39, 29, 39}, true},                            // its last
        {{30, 39, 30, 39}, false}, {{0, 0, 10, 20}, false},  // touches the corner from outside
        {{0, 0, 11, 21}, true},
    };
    for (const auto& c : cases) {
        zkrect common;
        EXPECT_EQ(guiSectRect(&r, &c.probe, &common), c.meets) << c.probe.top << ' ' << c.probe.left;
        EXPECT_EQ(guiSectRect(&c.probe, &r), c.meets);
        // common starts without a value, so the call has to set it in all cases. Its right edge is
        // 0 for a miss and also for a click that meets; a real overlap ends at 21.
        EXPECT_EQ(common.right, c.probe.top == 0 && c.meets ? 21 : 0);
    }
}

TEST(HitTests, PolygonsAndMarkers) {
    // The second argument is the tolerance in pixels. {4, 5} lies about 0.7 from the slanted side
    // and passes with 1, while {2, 8} is more than 4 away.
    Spoint2 points[] = {{0, 0}, {10, 0}, {10, 10}};
    const Polygon2 triangle = {points, 3}, segment = {points, 2}, point = {points, 1};
    EXPECT_TRUE(geoPtInPolygon({8, 4}, 0, &triangle));
    EXPECT_FALSE(geoPtInPolygon({2, 8}, 1, &triangle));
    EXPECT_TRUE(geoPtInPolygon({4, 5}, 1, &triangle));
    EXPECT_TRUE(geoPtInPolygon({5, 2}, 2, &segment));
    EXPECT_FALSE(geoPtInPolygon({5, 3}, 2, &segment));
    EXPECT_TRUE(geoPtInPolygon({1, 1}, 2, &point));

    SmallPicture picture(1, 1);  // one pixel per point: reach is (6 + 1) / 2 + 1
    // The reach is 4 in x and y separately, so the corner at 4, -4 still counts, though it is
    // farther away than 5, 0.
    EXPECT_TRUE(geoIsPtInMarkerTerritory(picture.window, {0, 0}, MARKER_PLUS, 6, 1, {4, -4}));
    EXPECT_FALSE(geoIsPtInMarkerTerritory(picture.window, {0, 0}, MARKER_PLUS, 6, 1, {5, 0}));
    EXPECT_FALSE(geoIsPtInMarkerTerritory(picture.window, {0, 0}, MARKER_NONE, 6, 1, {0, 0}));
}

// Against a plain grid of pixels
TEST(Regions, UniteAndIntersect) {
    std::mt19937 random(11);
    constexpr int size = 16;
    using Grid = std::vector<bool>;
    const auto randomRegion = [&](ClipRegion& region, Grid& grid) {
        // Up to five rectangles; with none the region stays empty. Heights and widths may be 0 but
        // do not pass the grid: from top 15 the height is 0 or 1.
        for (int n = int(random() % 6); n > 0; --n) {
            const int top = int(random() % size), left = int(random() % size);
            const zkrect r = {top, left, top + int(random() % (size - top + 1)),
                              left + int(random() % (size - left + 1))};
            region.add(r);
            for (int y = r.top; y < r.bottom; ++y)
                for (int x = r.left; x < r.right; ++x) grid[y * size + x] = true;
        }
    };
    // Paints the stored rectangles back into a grid, which also shows whether two of them share a
    // pixel.
    const auto gridOf = [](const ClipRegion& region) {
        Grid grid(size * size);
        for (const zkrect& r : region.rectangles())
            for (int y = r.top; y < r.bottom; ++y)
                for (int x = r.left; x < r.right; ++x) {
                    EXPECT_FALSE(grid[y * size + x]) << "rectangles overlap";
                    grid[y * size + x] = true;
                }
        return grid;
    };
    for (int round = 0; round < 300; ++round) {
        ClipRegion a, b;
        Grid inA(size * size), inB(size * size);
        randomRegion(a, inA);
        randomRegion(b, inB);
        ASSERT_EQ(gridOf(a), inA);
        // The calls write their result into the second region, so each gets a copy of b, and a is
        // used twice.
        ClipRegion both = b, either = b;
        wm_IntersectRegions(nullptr, &a, &both);
        wm_UnionRegions(nullptr, &a, &either);
        Grid inBoth, inEither;
        for (int i = 0; i < size * size; ++i) inBoth.push_back(inA[i] && inB[i]), inEither.push_back(inA[i] || inB[i]);
        ASSERT_EQ(gridOf(both), inBoth);
        ASSERT_EQ(gridOf(either), inEither);
        // A region without pixels must also say that it is empty, not merely hold rectangles
        // without area.
        ASSERT_EQ(both.empty(), std::find(inBoth.begin(), inBoth.end(), true) == inBoth.end());
    }
}

}  // namespace
