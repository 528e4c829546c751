/*
 * Checks the mapping from data to pixels: how limits and directions fill the axes, which limits
 * and cameras leave an axes undrawn with a warning, and how further matrices act on the data. The
 * tests change a PlainAxes, compute its transform again and then compare the pixels of known
 * points. Nested transforms live on a stack in the transform block and have to leave it in reverse
 * order, which scopes take care of.
 */
#include "axes/transform_block.h"

#include <gtest/gtest.h>

#include <cmath>

#include "tests/axes/plain_axes.h"

namespace {

// The fraction is cut off, so a point may lie anywhere within the expected pixel.
void expectPixel(const Real_point3& p, double x, double y) {
    EXPECT_EQ(std::trunc(p.x), x);
    EXPECT_EQ(std::trunc(p.y), y);
}

// Taking the warnings also empties the host's list, so a call returns those since the last one.
// The counts below rely on this.
std::vector<std::string> warnings() {
    std::vector<std::string> identifiers;
    for (const HostError& warning : host().takeWarnings()) identifiers.push_back(warning.identifier);
    return identifiers;
}

// Doubles x, y and z. The last element stays 1, so the result isn't scaled back.
const double doubled[16] = {2, 0, 0, 0, 0, 2, 0, 0, 0, 0, 2, 0, 0, 0, 0, 1};

}  // namespace

TEST(Transform, DataFillThePosition) {
    PlainAxes axes({0, 10, 100, 200, 0, 1});
    computeTransform(axes.render.transforms);
    expectPixel(axes.pixel(0, 100, 0), 73, 374);
    expectPixel(axes.pixel(10, 200, 0), 507, 31);
    EXPECT_NEAR(axes.data.cameraViewAngle, 5.7248, 5e-5);
    // With x reversed, the high limit 10 lands on the left edge, where 0 was before.
    axes.data.direction[0] = 1;
    computeTransform(axes.render.transforms);
    expectPixel(axes.pixel(10, 100, 0), 73, 374);
}

TEST(Transform, WarnsAndLeavesTheAxesUndrawn) {
    host().takeWarnings();  // of other tests
    // Both limits are finite, but their distance of 2e308 is beyond the range of a double.
    PlainAxes tooLarge({-1e308, 1e308, 0, 1, 0, 1});
    tooLarge.update();
    EXPECT_FALSE(tooLarge.render.renderable);
    EXPECT_EQ(warnings(), (std::vector<std::string>{"ZEVRA:qv:transform:computeTransform:AxesLimitsTooLarge1",
                                                    "ZEVRA:qv:transform:computeTransform:AxesLimitsTooLarge2"}));
    for (double high : {0.0, -1.0, std::nan("")}) {  // pairs that came in while property errors were off
        PlainAxes wrong({0, high, 0, 1, 0, 1});
        wrong.update();
        EXPECT_FALSE(wrong.render.renderable);
        EXPECT_EQ(warnings().size(), 2u);
    }

    PlainAxes inTheTarget;
    // With both modes at 0 the points given below are used instead of computed ones, so they stay
    // equal.
    inTheTarget.data.cameraPositionMode = inTheTarget.data.cameraTargetMode = 0;
    inTheTarget.data.cameraPosition = inTheTarget.data.cameraTarget = {1, 2, 3};
    inTheTarget.update();
    EXPECT_FALSE(inTheTarget.render.renderable);
    EXPECT_EQ(warnings(), std::vector<std::string>{"ZEVRA:qv:transform:CameraTargetAndPositionEqual"});
}

TEST(Transform, NestedOnesActOnData) {
    PlainAxes axes({10, 20, 0, 10, 1, 2});
    TransformBlock& block = axes.render.transforms;
    computeTransform(block);
    // The limits don't start at 0, so the tests below fail if the matrix is applied after the
    // limits are subtracted. Doubled once, x = 8 gives 16; doubled twice, x = 4 and y = 2 give 16
    // and 8.
    const Real_point3 expected = axes.pixel(16, 8, 1);
    {
        qv::axes::NestedTransform outer(block, doubled);
        EXPECT_EQ(axes.pixel(8, 4, 1).x, expected.x);
        {
            qv::axes::NestedTransform inner(block, doubled);
            EXPECT_NEAR(axes.pixel(4, 2, 1).y, expected.y, 1e-9);
            // Suspends both matrices at once. It is declared last and therefore ends first, before
            // the inner matrix is taken off.
            qv::axes::WithoutTransforms plain(block);
            EXPECT_EQ(axes.pixel(16, 8, 1).x, expected.x);
        }
        EXPECT_EQ(axes.pixel(8, 4, 1).x, expected.x);
    }
    EXPECT_EQ(axes.pixel(16, 8, 1).x, expected.x);
    EXPECT_TRUE(block.stack.empty());
}

TEST(Transform, StackStartsWithTheFirstMatrix) {
    PlainAxes axes;
    TransformBlock& block = axes.render.transforms;
    // On an empty stack a push and its pop must balance without leaving a matrix behind.
    pushTransform(block);
    popTransform(block);
    EXPECT_EQ(block.stack.size(), 0u);
    multiplyTransform(block, doubled);
    EXPECT_EQ(block.stack.size(), 1u);
    // The push copies the top matrix, so the next multiplication gives 2 * 2 = 4 there and leaves
    // the entry below for the pop.
    pushTransform(block);
    multiplyTransform(block, doubled);
    EXPECT_EQ(block.stack.size(), 2u);
    EXPECT_EQ(block.stack.back().get(1, 1), 4);
}
