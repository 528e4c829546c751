// Colour tables on windows.
#include <gtest/gtest.h>

#include "tests/platform/window/test_window.h"

namespace {

// There is no palette to change on the screen, so a changed table must repaint, and an unchanged one must
// not.
TEST(WindowColors, ChangedTableRepaintsTheWholeWindow) {
    TestWindow own;
    WinRec* window = own.window;
    static Colortable_tag* table;
    static zkrect clip;
    table = create_ColortablePtr();
    const double grey[] = {0.5, 0.5, 0.5}, brown[] = {0.5, 0.3, 0};
    set_ColortablePtr_colormap_data(table, grey, 1);
    own.methods->expose = [](WinRec* painted) {
        wm_InstallWindowColormap(painted, table);
        wm_RectEnclosingRegion(painted, wm_GetClipRegion(painted), &clip);
    };
    const auto repaint = [&] {
        clip = {};
        wm_CauseExpose(window);
        wm_CommitUpdates(window);
        return clip.right;
    };
    EXPECT_EQ(repaint(), 0);
    wm_InstallWindowColormap(window, table);
    EXPECT_FALSE(wm_IsExposePending(window));
    EXPECT_EQ(repaint(), 0);

    set_ColortablePtr_colormap_data(table, brown, 1);
    EXPECT_EQ(table->installed, 0);
    wm_InstallWindowColormap(window, table);
    EXPECT_TRUE(wm_IsExposePending(window));
    EXPECT_EQ(repaint(), 120);
    EXPECT_EQ(repaint(), 0);

    Color_tag color;
    wm_ColormapIndex2ColorPtr(window, 99, &color);
    EXPECT_EQ(color.pixel, 0x804d00u);
    destroy_ColortablePtr(table);
}

}  // namespace
