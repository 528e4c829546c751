/*
 * Checks products, rotations, inversion and point transforms of 4 by 4 matrices. Elements are
 * stored by columns, while get() takes row and column counted from 1.
 */
#include "platform/geometry/matrix.h"

#include <gtest/gtest.h>

#include <cmath>

using namespace gui_objects;

namespace {

void expectNear(const Point3d& p, double x, double y, double z) {
    EXPECT_NEAR(p.x, x, 1e-12);
    EXPECT_NEAR(p.y, y, 1e-12);
    EXPECT_NEAR(p.z, z, 1e-12);
}

}  // namespace

TEST(Matrix, ProductAppliesTheRightOneFirst) {
    Matrix4x4d m = Matrix4x4d::createTranslation(1, 2, 3) * Matrix4x4d::createScale(2, 2, 2);
    // Scaling comes first: 1 * 2 + 1 = 3 for x. The other order would give 4.
    expectNear(m.transform({1, 1, 1}), 3, 4, 5);
    EXPECT_EQ(m.get(1, 4), 1);
    EXPECT_EQ(m.get(3, 3), 2);
}

TEST(Matrix, RotationIsCounterclockwiseFromTheTip) {
    // The axis has length 5, which must not affect the result.
    expectNear(Matrix4x4d::createRotation(90, 0, 0, 5).transform({1, 0, 0}), 0, 1, 0);
    expectNear(Matrix4x4d::createRotation(120, 1, 1, 1).transform({1, 0, 0}), 0, 1, 0);
    EXPECT_TRUE(Matrix4x4d::createRotation(-720, 0, 1, 0).isIdentity());
    EXPECT_THROW(Matrix4x4d::createRotation(90, 0, 0, 0), InvalidAxisException);
    EXPECT_THROW(Matrix4x4d::createRotation(90, INFINITY, 0, 0), InvalidAxisException);
}

TEST(Matrix, InvertsWhatMixesVerySmallAndVeryLarge) {
    // A test for zero with a fixed threshold could mistake the factor -3e-10 for a singular
    // matrix.
    Matrix4x4d m = Matrix4x4d::createTranslation(300, 200, 1 << 30) * Matrix4x4d::createScale(4e14, -3e-10, 1e7);
    Matrix4x4d inverse = m;
    ASSERT_TRUE(inverse.invert());
    Point3d back = inverse.transform(m.transform({1e-12, 7e11, 0.25}));
    EXPECT_NEAR(back.x, 1e-12, 1e-25);
    EXPECT_NEAR(back.y, 7e11, 1e-2);
    EXPECT_NEAR(back.z, 0.25, 1e-7);
}

TEST(Matrix, LeavesASingularOneAlone) {
    // The second column is twice the first, so no inverse exists. A failed inversion must leave
    // the elements as they were.
    double values[16] = {1, 2, 3, 4, 2, 4, 6, 8, 0, 1, 0, 1, 5, 5, 5, 5};
    Matrix4x4d singular(values);
    EXPECT_FALSE(singular.invert());
    EXPECT_EQ(singular.get(4, 2), 8);
    values[0] = NAN;
    EXPECT_FALSE(Matrix4x4d(values).invert());
}

TEST(Matrix, PointWithoutAPlaceIsNaN) {
    Matrix4x4d perspective;
    // w is now z, so x = 6 at z = 2 gives 3, and z = 0 has no result.
    perspective.getPointer()[11] = 1;
    perspective.getPointer()[15] = 0;
    EXPECT_EQ(perspective.transform({6, 4, 2}).x, 3);
    EXPECT_TRUE(std::isnan(perspective.transform({6, 4, 0}).x));
}
