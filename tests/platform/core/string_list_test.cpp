/*
 * Checks that a string list built from text rows, a cell matrix or a single text goes back into
 * the form it came from, and that it splits at a delimiter and grows when written beyond its end.
 */
#include "platform/core/string_list.h"

#include <gtest/gtest.h>

#include "platform/core/arrays/arrays.h"
#include "platform/core/exceptions.h"

namespace {

TEST(StringList, ReadsBackInTheFormItWasGiven) {
    dqCallFrame frame;
    const char* rows[] = {"a ", "bcd"};
    dqArray_tag* cell = dqCreateCellMatrix(1, 2);
    dqPutInCell(cell, 0, dqMakeText("x y "));

    NStrings matrix(dqMakeTextRows(2, rows)), cells(cell), single(dqMakeText("pad "));
    // Rows of a text matrix lose their padding, so "a " reads back as "a", while a cell keeps the
    // blanks of "x y ".
    EXPECT_STREQ(matrix.getStringAt(0), "a");
    EXPECT_STREQ(cells.getStringAt(0), "x y ");
    EXPECT_STREQ(cells.getStringAt(1), "");
    EXPECT_STREQ(cells.getStringAt(2), "");
    EXPECT_TRUE(dqAreMatricesEqualNanOptional(matrix.toArray(), dqMakeTextRows(2, rows), 0));
    EXPECT_TRUE(dqAreMatricesEqualNanOptional(single.toArray(), dqMakeText("pad "), 0));
    EXPECT_TRUE(dqIs(cells.toArray(), dqCELL));
    EXPECT_EQ(NStrings(dqMakeText("")).getCount(), 0);
    EXPECT_FALSE(NStrings(dqMakeText("x")).equals(NStrings(matrix.toCellArray())));

    dqPutInCell(cell, 1, dqMakeDouble(1));
    EXPECT_THROW(NStrings{cell}, Tavrin::QException);
    EXPECT_THROW(NStrings{dqMakeDouble(1)}, Tavrin::QException);
}

TEST(StringList, SplitsAtADelimiter) {
    NStrings list;
    list.append("a|b");
    list.append("c|");
    list.applyDelimiter('|');
    ASSERT_EQ(list.getCount(), 4);
    EXPECT_STREQ(list.getStringAt(1), "b");
    EXPECT_STREQ(list.getStringAt(3), "");
    // Writing at index 5 of a list of four makes it six long. The source belongs to the same list,
    // so it must survive that growth.
    list.setStringAt(5, list.getStringAt(1));
    EXPECT_EQ(list.getCount(), 6);
    EXPECT_STREQ(list.getStringAt(5), "b");
}

}  // namespace
