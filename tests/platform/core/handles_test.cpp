/*
 * Checks the numbers that stand for objects: handles that are not integers for ordinary objects,
 * small integers for figures, and tables that bind any given number. The first two share one
 * global table, so the tests destroy what they create or later ones would find the integers taken.
 */
#include "platform/core/handles.h"

#include <gtest/gtest.h>

#include <cmath>
#include <set>

namespace {

TEST(Handles, AreNeverIntegersAndNeverRepeated) {
    std::set<double> seen;
    int object;
    for (int i = 0; i < 20000; ++i) {
        double handle = new_handle(&object);
        EXPECT_FALSE(is_handle_integer(handle));
        EXPECT_TRUE(seen.insert(handle).second) << handle;
        // Every second handle is destroyed at once, and even so its number must not come back.
        if (i % 2) destroy_handle(handle);
    }
    int i = 0;
    // The set sorts by value, and handles grow as they are created. Position and creation number
    // therefore agree, and the odd ones must be gone.
    for (double handle : seen) {  // in order of creation
        EXPECT_EQ(handle2pointer(handle), i++ % 2 ? nullptr : &object);
        destroy_handle(handle);
    }
    EXPECT_EQ(handle2pointer(*seen.begin()), nullptr);
}

TEST(Handles, FiguresTakeTheSmallestFreeInteger) {
    int root, figure;
    EXPECT_TRUE(assign_figure_handle(&root, 0));
    EXPECT_FALSE(assign_figure_handle(&root, -1));
    EXPECT_EQ(new_figure_handle(&figure), 1);
    // With 1 and 2 taken the next figure gets 3, and once both are free again they are given out
    // in ascending order.
    EXPECT_TRUE(assign_figure_handle(&figure, 2));
    EXPECT_FALSE(assign_figure_handle(&figure, 2));
    EXPECT_EQ(new_figure_handle(&figure), 3);
    destroy_handle(1);
    destroy_handle(2);
    EXPECT_EQ(new_figure_handle(&figure), 1);
    EXPECT_EQ(new_figure_handle(&figure), 2);
    // Negative zero equals zero and finds the root, while NaN equals no key.
    EXPECT_EQ(handle2pointer(-0.0), &root);
    EXPECT_EQ(handle2pointer(NAN), nullptr);
    for (double handle : {0, 1, 2, 3}) destroy_handle(handle);
}

TEST(Handles, PrivateTablesReplaceBindings) {
    HandleTable_tag* table = newHandleTable();
    int first, second;
    EXPECT_TRUE(bind_handle_in_table(table, 1.5, &first));
    // Binding a number again replaces the object instead of failing, unlike assigning a figure
    // handle.
    EXPECT_TRUE(bind_handle_in_table(table, 1.5, &second));
    EXPECT_FALSE(bind_handle_in_table(table, NAN, &second));
    EXPECT_EQ(handle2pointer_in_table(table, 1.5), &second);
    EXPECT_EQ(handle2pointer(1.5), nullptr);
    unbind_handle_in_table(table, 1.5);
    EXPECT_EQ(handle2pointer_in_table(table, 1.5), nullptr);
    destroyHandleTable(table);
}

}  // namespace
