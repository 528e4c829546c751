// Which internal values count as the same.
#include "object_model/values/equality.h"

#include <gtest/gtest.h>

#include <cmath>
#include <vector>

namespace {

// The comparison functions take untyped pointers, so the compiler cannot tell whether T suits the
// one passed. The template only ensures that both values have the same type.
template <class T>
bool same(PropertyRecord::Equal* equal, const T& a, const T& b) {
    return equal(&a, &b, nullptr);
}

}  // namespace

TEST(ValueEquality, OfNumbers) {
    // 2^-52 is the smallest step above 1, which counts as nearly equal; 2^-50 is four such steps
    // and does not. NaN differs even from itself in both forms.
    const struct {
        double a, b;
        bool same, nearly;
    } cases[] = {
        {0, 0, true, true},
        {1, 1 + std::ldexp(1, -52), false, true},
        {1, 1 + std::ldexp(1, -50), false, false},
        {NAN, NAN, false, false},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(Real_isEqual(c.a, c.b, nullptr), c.same) << c.a << " and " << c.b;
        EXPECT_EQ(Real_isNearlyEqual(c.a, c.b, nullptr), c.nearly) << c.a << " and " << c.b;
    }
}

TEST(ValueEquality, OfRecordsHoldingNaN) {
    // A rectangle with NaN equals its copy, although plain numbers and colours holding NaN do not.
    EXPECT_TRUE(same(zevraRect_isEqual, zevraRect{NAN, 1, 2, 3}, zevraRect{NAN, 1, 2, 3}));
    EXPECT_FALSE(same(Color_isEqual, Color_tag{NAN, 0, 0, 0, 0, 0}, Color_tag{NAN, 0, 0, 0, 0, 0}));
    EXPECT_TRUE(
        same(Color_isEqual, Color_tag{1, 0, 0, 0, 0, 7}, Color_tag{1, 0, 0, 1, 2, 8}));  // only the colour counts
}

TEST(ValueEquality, OfNullPointers) {
    const void* none = nullptr;
    // Serves only as some address that is not null. It is no colour, list or array, so the
    // functions must answer from the null on the other side without reading it.
    Real_point point = {0, 0};
    for (PropertyRecord::Equal* equal :
         {Real_point_isEqual, Color_isEqual, NReals_isEqual, Matrix_isEqual, NStrings_isEqual}) {
        EXPECT_TRUE(equal(none, none, nullptr));
        EXPECT_FALSE(equal(none, &point, nullptr));
        EXPECT_FALSE(equal(&point, none, nullptr));
    }
    // For text, null and empty count as the same, unlike null and a value above.
    EXPECT_TRUE(string_isEqual(none, "", nullptr));
}

TEST(ValueEquality, CappedFormsRefuseLongValues) {
    // One below the cap and the cap itself. From 32000 values on, the capped forms answer false
    // even for a value compared with itself, so their false does not prove a difference.
    for (int count : {31999, 32000}) {
        std::vector<double> data(static_cast<size_t>(count));
        NReals reals = {count, data.data()};
        EXPECT_TRUE(same(NReals_isEqual, reals, reals));
        EXPECT_EQ(same(NReals_isEqualCapped, reals, reals), count < 32000) << count;
        dqArray_tag* array = dqCreateDoubleMatrix(1, count, 0);
        EXPECT_EQ(Matrix_isEqualCapped(array, array, nullptr), count < 32000) << count;
        // No dqCallFrame is open in this test, so the array is released by hand.
        dqReleaseArray(array);
    }
    // Lists of strings have a much lower cap: 63 are still compared and 64 are refused.
    for (int count : {63, 64}) {
        NStrings strings(count);
        EXPECT_TRUE(same(NStrings_isEqual, strings, strings));
        EXPECT_EQ(same(NStrings_isEqualCapped, strings, strings), count == 63) << count;
    }
}

TEST(ValueEquality, OfCellsLooksAtTheClassesInside) {
    dqArray_tag* cells[3];
    // Cells 0 and 1 have the same size and an empty first element, but one holds numbers and the
    // other text. Cell 2 holds the same empty matrix as cell 0 and differs in size, 1 by 1 instead
    // of 1 by 2.
    for (int i = 0; i < 3; ++i) {
        cells[i] = dqCreateCellMatrix(1, i == 2 ? 1 : 2);
        dqPutInCell(cells[i], 0, i == 1 ? dqMakeText("") : dqCreateDoubleMatrix(0, 0, 0));
    }
    EXPECT_TRUE(CellMatrix_isEqual(cells[0], cells[0], nullptr));
    EXPECT_FALSE(CellMatrix_isEqual(cells[0], cells[1], nullptr));
    EXPECT_FALSE(CellMatrix_isEqual(cells[0], cells[2], nullptr));
    for (dqArray_tag* cell : cells) dqReleaseArray(cell);
}
