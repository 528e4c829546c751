/*
 * Checks that data points, pixels, view angles and colour values map to one another as expected.
 * The mapping tests set fields of a PlainAxes and then run either update(), which also works out
 * limits and ticks, or computeTransform() alone; the mapping is read only after that. In the
 * results, -32768 stands for a value that has no place.
 */
#include "axes/mapping/data_mapping.h"

#include <gtest/gtest.h>

#include <cmath>

#include "tests/axes/plain_axes.h"

TEST(DataMapping, ThereAndBack) {
    for (int projection : {0, 1})
        for (bool log : {false, true}) {
            PlainAxes axes({10, 1000, -50, 50, 1e9, 1e9 + 5});
            axes.look(-37.5, 30);
            axes.data.projection = projection;
            axes.data.scale[0] = log;
            axes.update();
            const Real_point3 pixel = axes.pixel(200, 20, 1e9 + 2);
            // Results are those of the pixel's centre.
            const PixelPlaces back = gs_pixel_to_data(&axes.object, pixel.x, pixel.y, pixel.z);
            EXPECT_EQ(back.count, 1);
            const Real_point3 again = axes.pixel(back.near.x, back.near.y, back.near.z);
            EXPECT_NEAR(again.x, std::trunc(pixel.x) + 0.5, 1e-4);
            EXPECT_NEAR(again.y, std::trunc(pixel.y) + 0.5, 1e-4);
            EXPECT_NEAR(back.near.y, 20, 1) << "projection " << projection;
        }
}

TEST(DataMapping, PickRayPassesThroughTheBox) {
    PlainAxes axes;
    axes.update();
    // NAN as the depth asks for the whole line of sight, so two points come back. Column 290 is
    // midway between 73 and 507, hence x = 0.5; half a pixel of 434 is about 0.0012, which the
    // tolerance allows.
    const PixelPlaces ray = gs_pixel_to_data(&axes.object, 290, 200, NAN);
    EXPECT_EQ(ray.count, 2);
    EXPECT_NEAR(ray.near.x, 0.5, 2e-3);
    EXPECT_NEAR(ray.far.x, ray.near.x, 1e-9);
    EXPECT_GT(ray.near.z, 1);
    EXPECT_LT(ray.far.z, 0);
}

TEST(DataMapping, PointsWithoutAPlace) {
    PlainAxes axes({1, 100, -100, -1, 0, 1});
    // With limits of -100 to -1, the log axis of y takes negative values only, so 10 has no place
    // on it. -10 lies midway in the logarithm and thus midway between 31 and 374.
    axes.data.scale[0] = axes.data.scale[1] = 1;
    axes.update();
    const struct {
        double x, y;
        bool hasPlace;
    } cases[] = {
        {10, -10, true}, {0, -10, false}, {-5, -10, false}, {10, 10, false}, {NAN, -10, false}, {10, -HUGE_VAL, false},
    };
    for (const auto& c : cases) EXPECT_EQ(axes.pixel(c.x, c.y, 0).x != -32768, c.hasPlace) << c.x << " " << c.y;
    EXPECT_NEAR(axes.pixel(10, -10, 0).y, (31 + 374) / 2.0, 0.1);
}

TEST(DataMapping, NormalizedPointsStayWithin16Bits) {
    PlainAxes axes;
    axes.data.direction[0] = 1;
    computeTransform(axes.render.transforms);
    const NormToPixelInfo info = normToPixelInfo(axes.render);
    const struct {
        double x;
        // x runs backwards, so 0 is at the right edge 507 and 1 at the left edge 73. Values far
        // out stop at 32767 or -32767, which leaves -32768 to NAN.
        int pixel;
    } cases[] = {{0, 507}, {1, 73}, {1e9, -32767}, {-1e9, 32767}, {NAN, -32768}};
    for (const auto& c : cases) {
        const double point[3] = {c.x, 0, 0};
        Spoint2 pixel;
        gs_normalized_to_pixel(&pixel, nullptr, point, info);
        EXPECT_EQ(pixel.x, c.pixel) << c.x;
    }
}

TEST(DataMapping, RotationsGiveBackTheirView) {
    for (auto [azimuth, elevation] : {std::pair{-37.5, 30.0}, {200.0 - 360, -20.0}, {0.0, 90.0}, {90.0, 0.0}}) {
        PlainAxes axes;
        axes.look(azimuth, elevation);
        computeTransform(axes.render.transforms);
        double view[2];
        gs_transform_to_view(axes.render.transforms.view.getPointer(), view);
        EXPECT_NEAR(view[0], azimuth, 1e-9);
        EXPECT_NEAR(view[1], elevation, 1e-6);
    }
}

TEST(ColorScale, StaysInTheColormap) {
    // Just below 64, so that truncating it gives the last row, 63, and not one past the end.
    constexpr double last = (1 - 0x1p-52) * 64;
    const struct {
        double c;
        // Scaled values spread 0 to 1 over 64 rows, so 0.5 gives 32. Direct values count rows from
        // 1, so 64 gives 63.
        double scaled, direct;
    } cases[] = {
        {0, 0, 0},  {1, last, 0},           {0.5, 32, 0},          {64, last, 63},
        {-1, 0, 0}, {HUGE_VAL, last, last}, {NAN, -32768, -32768},
    };
    for (const auto& c : cases) {
        EXPECT_EQ((qv::axes::ColorScale{0, 1, 64, true}.rowOf(c.c)), c.scaled) << c.c;
        EXPECT_EQ((qv::axes::ColorScale{0, 1, 64, false}.rowOf(c.c)), c.direct) << c.c;
    }
    EXPECT_EQ((qv::axes::ColorScale{0, 1, 0, true}.rowOf(0.5)), -32768) << "an empty colormap";
    EXPECT_EQ((qv::axes::ColorScale{1, 1, 64, true}.rowOf(1)), -32768) << "no colour limits";
}
