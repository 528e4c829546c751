/*
 * Checks commands that scripts use on figures: pixel positions, handle objects, the layout of
 * subplots, copies and saved files, and pictures of hidden figures. The tests have no fixture.
 * They share one host, so each removes its own figures and puts back the root settings it changed,
 * or the next test would start from them. The layout tests store a position after drawnow, when
 * room for labels has been made, and compare it with the position after a further change.
 */
#include "tests/support/scratch_folder.h"
#include "tests/support/test_host.h"

TEST(HostCommands, TestHostShowsWhatScriptsDo) {
    TestHost& it = host();
    it.run("x = {1, 'a'};");
    EXPECT_EQ(it.value("x"), "{1 'a'}");
    EXPECT_EQ(it.number("x{1} + 1"), 2);
    EXPECT_EQ(it.printed("x{2}"), "ans = 'a'\n");
    EXPECT_EQ(it.errorOf("error('A:b', 'c')"), (HostError{"A:b", "c"}));
    it.run("warning('A:b', 'c')");
    // Warnings gather in the host until they are taken, so this also leaves none behind.
    EXPECT_EQ(it.takeWarnings(), (std::vector<HostError>{{"A:b", "c"}}));
}

TEST(HostCommands, PixelPositionsAreThoseInTheFigure) {
    TestHost& it = host();
    it.run("f = figure('Visible', 'off', 'Position', [10 10 200 100]); a = axes('Position', [0.1 0.2 0.5 0.5]);");
    // Pixels count from 1: 0.1 * 200 + 1 = 21 from the left and 0.2 * 100 + 1 = 21 from the
    // bottom, with a size of 0.5 * 200 by 0.5 * 100.
    EXPECT_EQ(it.value("{getpixelposition(a) getpixelposition(f)}"), "{[21 21 100 50] [10 10 200 100]}");
    it.run("delete(f)");
    EXPECT_EQ(it.errorOf("getpixelposition(f)").identifier, "ZEVRA:getpixelposition:BadHandle");
}

TEST(HostCommands, TakeAndReturnHandleObjectsLikeNumbers) {
    TestHost& it = host();
    // Switches handles from numbers to objects for the whole host, so the end of the test has to
    // switch back.
    it.run("feature('DoubleHandles', 0); f = figure('Position', [10 10 200 100]); a = subplot(2, 2, 1);");
    // Asking for the same cell returns the axes already there. The size of a picture gives the
    // height before the width.
    EXPECT_EQ(it.value("{subplot(2, 2, 1) == a size(pixels(f))}"), "{true [100 200 3]}");
    for (const char* object : {"a", "gca", "gcf", "newplot", "get(f, 'CurrentAxes')", "get(a, 'Parent')"})
        EXPECT_EQ(it.value(std::string("class(") + object + ")"), "'handle.handle'") << object;
    // The upper half overlaps the upper left cell, so the new axes replace a: one child remains,
    // and a is no longer a handle.
    it.run("subplot(2, 1, 1); left = count(get(f, 'Children')); delete(f); feature('DoubleHandles', 1)");
    EXPECT_EQ(it.value("{left double(ishandle(a))}"), "{1 0}");
}

TEST(HostCommands, SubplotFindsTheAxesOfACopiedFigure) {
    TestHost& it = host();
    // The copy has to know its own grid, whether or not the source still exists.
    for (const char* source : {"", "delete(f);"}) {
        it.run("f = figure; subplot(1, 2, 1); plot(1:3); subplot(1, 2, 2); plot(1:4); drawnow; g = copyobj(f, 0);" +
               std::string(source) + "set(0, 'CurrentFigure', g); a = subplot(1, 2, 1);");
        // Two lines mean that subplot took the copied axes. New axes in that cell would have cost
        // the plot that was there.
        EXPECT_EQ(it.value("{get(a, 'Parent') == g count(findobj(g, 'Type', 'line'))}"), "{true 2}") << source;
        it.run("delete(get(0, 'Children'))");
    }
}

TEST(HostCommands, SubplotKeepsPlotsLargeBesideLongLabels) {
    TestHost& it = host();
    // The views are 40, 100, 160, 220, 280 and 340 degrees, so the long labels point a different
    // way in each cell.
    it.run(
        "f = figure; for k = 1:6, a(k) = subplot(2, 3, k); plot3(1:3, 1:3, 1:3); set(a(k), 'View', [60 * k - 20 30]);"
        "set(get(a(k), 'XLabel'), 'String', 'a label longer than its axis'); end; drawnow; p = get(a(1), 'Position');");
    EXPECT_GT(it.number("p(3)"), 0.15);
    EXPECT_GT(it.number("p(4)"), 0.25);
    it.run("delete(f)");
}

TEST(HostCommands, SubplotsHavePlacesWhateverTheUnitsOfNewAxes) {
    TestHost& it = host();
    // Cells are fractions of the figure. Taken in the default unit they would give axes less than
    // one pixel wide.
    it.run("set(0, 'DefaultAxesUnits', 'pixels'); f = figure; p = getpixelposition(subplot(1, 2, 1));");
    EXPECT_EQ(it.value("p([3 4]) > 100"), "[true true]");
    it.run("set(0, 'DefaultAxesUnits', 'remove'); delete(f)");
}

// If labels that were left out made room for the plot, they would fit in again.
TEST(HostCommands, SubplotsWithLongLabelsStayWhereTheyAre) {
    TestHost& it = host();
    // Seconds near 1.7e9 in steps of 0.2 need many digits, which makes the tick labels wide.
    it.run("t = 1.7e9 + (0:10) / 5; f = [];");
    for (int i = 0; i < 2; ++i) {
        // The first drawnow settles the layout and the second has nothing new to consider, so any
        // movement after p was taken is an error.
        it.run("f(end + 1) = figure; subplot(2, 3, 3); plot(t, t - t(1)); drawnow; p = get(gca, 'Position'); drawnow");
        EXPECT_EQ(it.value("same(get(gca, 'Position'), p)"), "true") << i;
    }
    it.run("delete(f)");
}

// A smaller box in space has fewer ticks, whose labels would leave room for a larger one.
TEST(HostCommands, SubplotsInSpaceStayWhereTheyAre) {
    TestHost& it = host();
    it.run("f = figure('Position', [10 10 259 375]); a = subplot(4, 1, 4); line((0:10) / 1e6, (0:10) * 12345);");
    it.run("set(a, 'View', [-37 30], 'FontSize', 16); drawnow; p = get(a, 'Position');");
    for (const char* color : {"r", "g"}) {
        // The added point lies within the data, whose ends are 10 / 1e6 = 1e-5 and 10 * 12345 =
        // 123450. It causes a new layout without a reason for another result.
        it.run("line(1e-5, 1e5, 'Color', '" + std::string(color) + "'); drawnow");
        EXPECT_EQ(it.value("same(get(a, 'Position'), p)"), "true") << color;
    }
    it.run("delete(f)");
}

TEST(HostCommands, SubplotsStayAlignedInCopiesAndOpenedFigures) {
    TestHost& it = host();
    const ScratchFolder folder;
    const std::string file = "'" + (folder / "grid.fig") + "'";
    it.run("f = figure; for k = 1:4, subplot(2, 2, k); end, drawnow; print(" + file + ")");
    it.run("figures = [f copyobj(f, 0) openfigure(" + file + ")]; places = cell(1, 3);");
    // The larger font is set after copying and opening, so each figure has to lay out its grid
    // again. This works alike only if the copy and the file kept the grid.
    it.run(
        "for k = 1:3, a = findobj(figures(k), 'Type', 'axes'); set(a, 'FontSize', 30); drawnow; "
        "places{k} = get(a, 'Position'); end");
    EXPECT_EQ(it.value("{same(places{1}, places{2}) same(places{1}, places{3})}"), "{true true}");
    it.run("delete(figures)");
}

TEST(HostCommands, SubplotsFollowTheRoomThatLabelsNeed) {
    TestHost& it = host();
    const ScratchFolder folder;
    const std::string file = "'" + (folder / "grid.fig") + "'";
    it.run("f = figure; a = subplot(1, 2, 1); b = subplot(1, 2, 2); drawnow; wide = get(a, 'Position');");
    // The large labels of b narrow a as well, since the plots of a row stay alike. Deleting b must
    // give a its width back.
    it.run("set(b, 'FontSize', 40); drawnow; narrow = get(a, 'Position'); delete(b); drawnow");
    EXPECT_EQ(it.value("{same(narrow, wide) same(get(a, 'Position'), wide)}"), "{false true}") << "after a deletion";

    it.run("set(a, 'FontSize', 20); drawnow; print(" + file + "); dots = get(0, 'ScreenPixelsPerInch');");
    // The resolution changes between saving and opening, so room measured in pixels at the time of
    // saving no longer fits the labels.
    it.run("set(0, 'ScreenPixelsPerInch', 2 * dots); g = openfigure(" + file + "); drawnow");
    EXPECT_EQ(it.value("same(get(get(g, 'Children'), 'Position'), get(a, 'Position'))"), "true")
        << "opened at another resolution";
    it.run("set(0, 'ScreenPixelsPerInch', dots); delete([f g])");
}

TEST(HostCommands, AHiddenFigureHasItsPicture) {
    TestHost& it = host();
    it.run("f = figure('Visible', 'off'); h = plot(1:3); g = figure; k = plot(1:3);");
    EXPECT_TRUE(it.pixels("f").pixels == it.pixels("g").pixels);
    // Both are changed after their first picture, so the hidden figure has to be drawn anew as
    // well.
    it.run("set([h k], 'YData', [3 0 1], 'Color', 'r')");
    EXPECT_TRUE(it.pixels("f").pixels == it.pixels("g").pixels);
    EXPECT_EQ(it.value("get(f, 'Visible')"), "'off'");
    it.run("delete([f g])");
}

TEST(HostCommands, SurviveExtremeNumbers) {  // only the sanitizers can fail this
    // The limits are finite, but their sum, 2.5e308, is beyond the largest double, and 1e-308 is
    // below the smallest normal one. Scaling and rounding to pixels have to cope with both.
    host().run(
        "f = figure; dragrect([0 -1e10 1 1]); axes('YLim', [1e308 1.5e308]); drawnow;"
        "axes('View', [30 30]); line([0 1], [0 1], [0 1e-308]); drawnow; delete(f)");
}
