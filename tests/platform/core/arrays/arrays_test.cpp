/*
 * Checks the array functions from outside: sharing is seen by comparing data pointers or counting
 * references, and values are read back as plain vectors. Each fixture test runs inside a call
 * frame, so the bodies release arrays by hand just where the release itself matters. Small helpers
 * build a real matrix, copy its elements out and turn a thrown error into its number.
 */
#include "platform/core/arrays/arrays.h"

#include <gtest/gtest.h>

#include <climits>
#include <cmath>
#include <vector>

#include "platform/core/exceptions.h"
#include "tests/platform/core/counted_object.h"

namespace {

// The values go in column by column, as the elements are stored, and there may be at most rows *
// cols of them because the copy does not look at the room.
dqArray_tag* matrix(int rows, int cols, std::vector<double> values) {
    dqArray_tag* a = dqCreateDoubleMatrix(rows, cols, 0);
    std::copy(values.begin(), values.end(), dqEditReals(a));
    return a;
}

std::vector<double> valuesOf(const dqArray_tag* a) { return {dqReals(a), dqReals(a) + dqCount(a)}; }

// The result 0 stands for no exception, so this suits errors whose number is not zero. Exceptions
// of other types pass through and fail the test.
int errorNumber(auto call) {
    try {
        call();
    } catch (const Tavrin::QException& e) {
        return e.number();
    }
    return 0;
}

class Arrays : public testing::Test {
    dqCallFrame frame;  // frees what a test forgets
};

TEST_F(Arrays, WritingToACopyLeavesTheOthersAlone) {
    dqArray_tag* a = matrix(2, 2, {1, 2, 3, 4});
    dqArray_tag* copy = dqCreateSharedCopy(a);
    EXPECT_EQ(dqReals(copy), dqReals(a)) << "elements are shared until somebody writes";
    // The first write gives the copy elements of its own, and the next line adds an imaginary part
    // to the copy while the original stays real.
    dqEditReals(copy)[0] = 9;
    dqEditImags(copy)[3] = 5;
    EXPECT_EQ(valuesOf(a), (std::vector<double>{1, 2, 3, 4}));
    EXPECT_EQ(valuesOf(copy), (std::vector<double>{9, 2, 3, 4}));
    EXPECT_FALSE(dqHasImaginary(a));
    EXPECT_EQ(dqImags(copy)[3], 5);

    const double* own = dqReals(copy);
    dqEditReals(copy)[1] = 8;
    EXPECT_EQ(dqReals(copy), own) << "an unshared store is written in place";
}

TEST_F(Arrays, CopyOnWriteReachesIntoContainers) {
    dqArray_tag* cell = dqCreateCellMatrix(1, 2);
    dqPutInCell(cell, 0, matrix(1, 2, {1, 2}));
    dqArray_tag* copy = dqCreateSharedCopy(cell);

    // An element is changed by taking it out, editing it and putting it back, since dqCellAt gives
    // read access alone. Both cells still share this element, so the edit from 1 to 7 has to split
    // it first.
    dqArray_tag* element = dqTakeCell(copy, 0);
    dqEditReals(element)[0] = 7;
    dqPutInCell(copy, 0, element);
    EXPECT_EQ(valuesOf(dqCellAt(cell, 0)), (std::vector<double>{1, 2}));
    EXPECT_EQ(valuesOf(dqCellAt(copy, 0)), (std::vector<double>{7, 2}));
    // An element that was never set reads as null, not as an empty array.
    EXPECT_EQ(dqCellAt(cell, 1), nullptr);

    dqArray_tag* deep = dqCreateDeepCopy(cell);
    EXPECT_NE(dqReals(dqCellAt(deep, 0)), dqReals(dqCellAt(cell, 0)));
}

TEST_F(Arrays, AContainerCanBePutIntoItselfAndAnElementInTwoPlaces) {
    dqArray_tag* cell = dqCreateCellMatrix(1, 3);
    dqPutInCell(cell, 0, dqMakeDouble(4));
    // The element already belongs to slot 0, so the cell must not end up owning one array twice.
    // The cast is needed because dqCellAt returns a pointer to const.
    dqPutInCell(cell, 1, const_cast<dqArray_tag*>(dqCellAt(cell, 0)));
    // What goes in is a copy of the cell as it stood before this call. Its own slot 2 is therefore
    // still null, and no cycle arises.
    dqPutInCell(cell, 2, cell);
    EXPECT_EQ(dqFirstValue(dqCellAt(cell, 0)), 4);
    EXPECT_EQ(dqFirstValue(dqCellAt(cell, 1)), 4);
    EXPECT_EQ(dqCellAt(dqCellAt(cell, 2), 2), nullptr) << "the copy was made before";
}

TEST_F(Arrays, BorrowedColumnsAreNeverWrittenAndNeverOutliveTheLoan) {
    std::vector<double> data = {1, 2, 3, 4};
    dqArray_tag* column = dqCreateDoubleMatrix(0, 0, 0);
    // The header now points straight into data, with 2 rows and 1 column, and nothing is copied.
    dqBorrowColumn(column, &data[0], 2, 1);
    EXPECT_EQ(dqReals(column), &data[0]);
    // Both the copy and the cell's element are made during the loan and have to keep 1 and 2 after
    // it ends.
    dqArray_tag* copy = dqCreateSharedCopy(column);
    dqArray_tag* cell = dqCreateCellMatrix(1, 1);
    dqSetCopyInCell(cell, 0, column);

    dqBorrowColumn(column, &data[2], 2, 1);
    EXPECT_EQ(valuesOf(column), (std::vector<double>{3, 4}));
    dqArray_tag* written = dqCreateDoubleMatrix(0, 0, 0);
    dqBorrowColumn(written, &data[0], 2, 1);
    // A write to a borrowed column must go to storage of its own, so the lender's first value
    // stays 1.
    dqEditReals(written)[0] = 9;
    EXPECT_EQ(data[0], 1);

    // Overwriting the lender exposes a copy that still points into it: such a copy would read -1
    // below. The null pointer with size 0 by 0 ends the loan.
    data.assign(4, -1);
    dqBorrowColumn(column, nullptr, 0, 0);
    EXPECT_TRUE(dqHoldsNothing(column));
    EXPECT_EQ(valuesOf(copy), (std::vector<double>{1, 2}));
    EXPECT_EQ(valuesOf(dqCellAt(cell, 0)), (std::vector<double>{1, 2}));
}

TEST_F(Arrays, HeadersCanBeTurnedAndViewedAsEmpty) {
    dqArray_tag* a = matrix(1, 3, {1, 2, 3});
    dqArray_tag* copy = dqCreateSharedCopy(a);
    dqReshapeHeader(a, 3, 1);
    EXPECT_EQ(dqRows(a), 3);
    EXPECT_EQ(dqRows(copy), 1);
    // Viewing the array as 0 by 0 keeps its three elements, so the shape 1 by 3 brings them back.
    // A shape of 2 by 2 would need four and is refused.
    dqReshapeHeader(a, 0, 0);
    EXPECT_TRUE(dqHoldsNothing(a));
    dqReshapeHeader(a, 1, 3);
    EXPECT_EQ(valuesOf(a), (std::vector<double>{1, 2, 3}));
    EXPECT_THROW(dqReshapeHeader(a, 2, 2), Tavrin::QException);
}

TEST_F(Arrays, SizesAreCheckedAndCounted) {
    // 65536 * 65536 is 2^32, which wraps to 0 in 32 bits, so a check made after such a product
    // would pass. The two lines below try a negative size and index 2 in a cell whose last index
    // is 1.
    EXPECT_EQ(errorNumber([] { dqCreateDoubleMatrix(1 << 16, 1 << 16, 0); }), 74);
    EXPECT_EQ(errorNumber([] { dqCreateCellMatrix(-1, 2); }), 74);
    EXPECT_EQ(errorNumber([] { dqPutInCell(dqCreateCellMatrix(1, 2), 2, nullptr); }), 74);

    // A zero extent makes the array empty whatever the others are, although INT_MAX * INT_MAX
    // alone overflows an int.
    const int dims[] = {2, 3, 4, 1}, empty[] = {0, INT_MAX, INT_MAX, INT_MAX};
    dqArray_tag* a = dqMakeNumeric(4, dims, dqINT16, 1);
    EXPECT_EQ(dqDimCount(a), 3) << "ones at the end are no dimensions";
    // All dimensions after the first count as columns, here 3 * 4 = 12, and with the 2 rows that
    // makes 24 elements.
    EXPECT_EQ(dqGetN(a), 12);
    EXPECT_EQ(dqCount(a), 24);
    EXPECT_EQ(dqCount(dqMakeNumeric(4, empty, dqDOUBLE, 0)), 0);
}

TEST_F(Arrays, StructFieldsComeAndGo) {
    const char* names[] = {"a", "b"};
    dqArray_tag* s = dqMakeStruct(1, 2, 2, names);
    dqPutInField(s, 1, "b", dqMakeDouble(5));
    // Writing to an unknown name adds the field to all elements. The fields are now a, b, c, and
    // dropping number 0 moves b to the front.
    dqPutInField(s, 0, "c", dqMakeText("new"));
    dqArray_tag* copy = dqCreateSharedCopy(s);
    dqDropField(s, 0);
    EXPECT_EQ(dqFieldCount(s), 2);
    EXPECT_STREQ(dqFieldNameAt(s, 0), "b");
    EXPECT_EQ(dqFirstValue(dqFieldAt(s, 1, "b")), 5);
    EXPECT_TRUE(dqIs(dqFieldAt(s, 0, "c"), dqCHAR));
    EXPECT_EQ(dqFieldAt(s, 0, "a"), nullptr);
    EXPECT_EQ(dqFindField(copy, "a"), 0);
    EXPECT_EQ(dqFindField(copy, "A"), -1);

    // Taking hands the array to the caller and leaves null behind, while the copy made earlier
    // keeps its 5.
    dqArray_tag* taken = dqTakeField(s, 1, "b");
    EXPECT_EQ(dqFieldAt(s, 1, "b"), nullptr);
    EXPECT_EQ(dqFirstValue(taken), 5);
    EXPECT_EQ(dqFirstValue(dqFieldAt(copy, 1, "b")), 5);
    dqReleaseArray(taken);
}

TEST_F(Arrays, ObjectsAreCountedOnceForEachStore) {
    // These objects end with the body, before the fixture's frame does, so every array that refers
    // to them has to be released here.
    CountedObject object, other;
    dqArray_tag* a = makeCounted(object);
    dqArray_tag* copy = dqCreateSharedCopy(a);
    // A shared copy is a second header on the same store and adds no reference. Unsharing gives it
    // a store of its own, which retains the object once more.
    EXPECT_EQ(object.references, 1);
    dqUnshareShallowEx(copy);
    EXPECT_EQ(object.references, 2);
    dqPutObject(copy, 0, &other);
    EXPECT_EQ(object.references, 1);
    EXPECT_EQ(dqObjectAt(a, 0), &object);
    EXPECT_TRUE(dqIsA(a, "test.counted"));

    dqArray_tag* cell = dqCreateCellMatrix(1, 1);
    // The cell owns the array from here on, so releasing the cell drops the last reference to the
    // object.
    dqPutInCell(cell, 0, a);
    dqReleaseArray(copy);
    EXPECT_EQ(other.references, 0);
    dqReleaseArray(cell);
    EXPECT_EQ(object.references, 0);
}

TEST_F(Arrays, Equality) {
    const char* names[] = {"x", "y"};
    const char* turned[] = {"y", "x"};
    auto cellOf = [](dqArray_tag* value) {
        dqArray_tag* cell = dqCreateCellMatrix(1, 1);
        dqPutInCell(cell, 0, value);
        return cell;
    };
    // The single element 7 lies in row 1 of column 1. The column starts become 0, 0, 1, which
    // matches the full matrix 0, 0, 0, 7.
    dqArray_tag* sparse = dqMakeSparse(2, 2, 1, 0);
    dqSparseParts parts = dqEditSparse(sparse);
    parts.rows[0] = 1;
    parts.columnStarts[2] = 1;
    parts.reals[0] = 7;
    dqArray_tag* complex = dqCreateDoubleMatrix(1, 1, 1);
    dqArray_tag* nan = dqMakeDouble(NAN);

    // One row passes the same NaN array on both sides, so equal pointers must not be taken for
    // equal values.
    const struct {
        const char* what;
        const dqArray_tag *a, *b;
        int nanEqual, expected;
    } cases[] = {
        {"same values", matrix(1, 2, {1, 2}), matrix(1, 2, {1, 2}), 0, 1},
        {"another size", matrix(1, 2, {1, 2}), matrix(2, 1, {1, 2}), 0, 0},
        {"another class", dqMakeDouble(1), dqCreateLogicalScalar(true), 0, 0},
        {"real and complex", dqMakeDouble(0), complex, 0, 0},
        {"NaN equals nothing", nan, nan, 0, 0},
        {"NaN equals NaN", nan, dqMakeDouble(NAN), 1, 1},
        {"NaN in a cell", cellOf(dqMakeDouble(NAN)), cellOf(dqMakeDouble(NAN)), 0, 0},
        {"empty element and []", dqCreateCellMatrix(1, 1), cellOf(dqCreateDoubleMatrix(0, 0, 0)), 0, 1},
        {"order of fields", dqMakeStruct(1, 1, 2, names), dqMakeStruct(1, 1, 2, turned), 0, 1},
        {"names of fields", dqMakeStruct(1, 1, 2, names), dqMakeStruct(1, 1, 1, names), 0, 0},
        {"sparse and full", sparse, matrix(2, 2, {0, 0, 0, 7}), 0, 1},
        {"null", nullptr, nan, 0, 0},
    };
    for (const auto& c : cases) EXPECT_EQ(dqAreMatricesEqualNanOptional(c.a, c.b, c.nanEqual), c.expected) << c.what;
}

TEST_F(Arrays, Conversions) {
    dqArray_tag* full = dqMakeDouble(1);
    EXPECT_EQ(dqMustBeFullDouble(full), full);
    // Characters count as unsigned bytes: 0xC3 becomes 195, where a signed char would give -61.
    EXPECT_EQ(valuesOf(dqMustBeFullDouble(dqMakeText("\xC3!"))), (std::vector<double>{0xC3, '!'}));
    EXPECT_TRUE(dqIs(dqMustBeFullDouble(dqCreateNumericMatrix(0, 0, dqNO_CLASS, 0)), dqDOUBLE));
    // The first function reports an impossible conversion by null, the second by throwing.
    EXPECT_EQ(dqToFullDouble(dqCreateCellMatrix(1, 1)), nullptr);
    EXPECT_THROW(dqMustBeFullDouble(dqCreateCellMatrix(1, 1)), Tavrin::QException);
    // The columns 1 2, 3 4 and 5 6 become rows, so storage order changes to 1 3 5, 2 4 6.
    EXPECT_EQ(valuesOf(dqTranspose(matrix(2, 3, {1, 2, 3, 4, 5, 6}))), (std::vector<double>{1, 3, 5, 2, 4, 6}));
}

TEST_F(Arrays, Text) {
    const char* rows[] = {"ab", nullptr, "c"};
    // Rows are padded with blanks to the longest one, and a null row counts as empty. The string
    // below has line breaks between rows but none at the end, and the caller frees it.
    dqArray_tag* a = dqMakeTextRows(3, rows);
    char* text = dqArrayToString(a);
    EXPECT_STREQ(text, "ab\n  \nc ");
    dqFree(text);
    EXPECT_EQ(dqArrayToString(dqMakeDouble(1)), nullptr);
    EXPECT_EQ(dqRows(dqMakeText("")), 0);

    // There is room for three characters and the terminator. Longer text returns false but still
    // leaves a terminated beginning in the buffer.
    char buffer[4];
    EXPECT_TRUE(dqCopyString(dqMakeText("abc"), buffer, 4));
    EXPECT_FALSE(dqCopyString(dqMakeText("abcd"), buffer, 4));
    EXPECT_STREQ(buffer, "abc");
}

}  // namespace
