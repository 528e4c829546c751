// Selection handles on each class, and the drags of selectmoveresize.
#include <climits>

#include "include/internal/selection_handles.h"
#include "tests/plot_objects/plot_test.h"

namespace {

TEST(SelectionHandleSet, KnowsItsBounds) {
    SelectionHandles set, distant;
    // An empty set yields an inverted rectangle, its low sides at INT_MAX and its high sides at
    // -INT_MAX, so that a minimum and maximum with any real rectangle gives that rectangle.
    EXPECT_EQ(computeSelectionHandleBounds(&set), (zkrect{INT_MAX, INT_MAX, -INT_MAX, -INT_MAX}));
    addSelectionHandlesForRect(&set, {10, 20, 50, 81}, HANDLES_AT_CORNERS | HANDLES_AT_MIDPOINTS);
    addSelectionHandlePixelPoint(&set, NAN, 0);
    // The fields are top, left, bottom and right. A handle reaches 4 pixels around its point, so
    // 10 becomes 6 and 81 becomes 85, and the NaN point adds nothing.
    EXPECT_EQ(computeSelectionHandleBounds(&set), (zkrect{6, 16, 54, 85}));
    addSelectionHandlePixelPoint(&distant, 1e9, 5);
    setSelectionHandleFrame(&distant, {0, 0, 20, 20});
    // The coordinate 1e9 is held at INT16_MAX before the 4 pixels are added, which keeps the sum
    // from overflowing. The frame includes its last row, hence the bottom at 21.
    EXPECT_EQ(computeSelectionHandleBounds(&distant), (zkrect{0, 0, 21, INT16_MAX + 4}));
}

struct Selection : PlotTest {
    // Takes a new picture and compares it pixel by pixel, so the figure must keep its size between
    // the two.
    int pixelsChangedFrom(const HostPicture& before) {
        const HostPicture now = picture();
        int count = 0;
        for (size_t i = 0; i < now.pixels.size(); ++i) count += now.pixels[i] != before.pixels[i];
        return count;
    }
    // Returns the Type of the result, which stays in r.
    std::string drag(const std::string& from, const std::string& to, const std::string& selection = "normal") {
        // The release is queued before selectmoveresize starts, so the drag finds its end without
        // anyone at the mouse. The argument to is a whole argument list for post and may therefore
        // name another figure.
        it.run("post(f, 'press', " + from + ", '" + selection + "'); drawnow; post(" + to +
               "); r = selectmoveresize; drawnow");
        return it.value("r.Type");
    }
    static std::string releaseAt(const std::string& point) { return "f, 'release', " + point; }
};

TEST_F(Selection, HandlesShowStayAndGoWithoutATrace) {
    // The number is that of the handles. The first line has four vertices but two coincide, which
    // leaves 3. It also ends in the corners of the plot box, so its handles must show beyond the
    // axes.
    const std::pair<const char*, int> cases[] = {
        {"a", 8},
        {"line([0 50 50 160], [0 40 40 80])", 3},
        {"line([20 50], [40 40], 'Parent', qvtransform('Matrix', [2 0 0 0; 0 1 0 0; 0 0 1 0; 0 0 0 1]))", 2},
        {"text(50, 40, 'ab', 'FontSize', 12)", 4},
        {"surface([20 90], [20 60], zeros(2, 2))", 4},
        {"patch([20 90 50], [20 20 60], 'r')", 3},
        {"image('CData', [1 2; 3 4], 'XData', [40 120], 'YData', [20 60])", 4}};
    for (const std::string renderer : {"painters", "zbuffer"})
        for (const auto& [make, count] : cases) {
            SCOPED_TRACE(renderer + ": " + make);
            it.run("set(f, 'Renderer', '" + renderer + "'); h = " + make +
                   "; other = line([140 150], [9 9], 'Color', 'w');");
            const HostPicture plain = picture();
            it.run("set(h, 'Selected', 'on')");
            // A handle is 8 by 8 pixels, and each of its 64 pixels must differ from what was
            // there.
            EXPECT_EQ(pixelsChangedFrom(plain), 64 * count);
            // Redrawing a neighbour must neither lose the handles nor draw them wrongly. The other
            // line returns to its first look each time, so the handles stay the only difference
            // from plain.
            it.run("set(other, 'Visible', 'off'); drawnow; set(other, 'Visible', 'on'); drawnow;");
            it.run("set(other, 'Color', 'g'); drawnow; set(other, 'Color', 'w')");
            EXPECT_EQ(pixelsChangedFrom(plain), 64 * count);
            it.run("set(h, 'Selected', 'off')");
            EXPECT_EQ(pixelsChangedFrom(plain), 0);
            // h may be the axes itself, which the next cases still need, so only its children go.
            it.run("delete(get(a, 'Children'))");
        }
}

TEST_F(Selection, DragsMoveResizeAndCopy) {
    // The axes now spans 21 to 101 by 11 to 71, and the line at half height runs at y = 11 + 30 =
    // 41, where the first press lands.
    it.run("set(a, 'Position', [21 11 80 60]); line([0 160], [40 40]); drawnow");
    EXPECT_EQ(drag("[60 41]", releaseAt("[70 46]")), "'Move'") << "a click on a line takes its axes";
    EXPECT_EQ(it.value("{r.Handles == a get(a, 'Position')}"), "{true [31 16 80 60]}");
    // The press is near the upper left corner at (31, 76). Going 10 left and 10 up moves the left
    // side to 21 and adds 10 to both sizes, while the lower right corner stays.
    EXPECT_EQ(drag("[33 73]", releaseAt("[23 83]")), "'Resize'");
    EXPECT_EQ(it.value("get(a, 'Position')"), "[21 16 90 70]");
    // This is the handle in the middle of the right side, so only the 20 pixels to the left count,
    // 90 - 20 = 70, and the 30 downwards are ignored.
    EXPECT_EQ(drag("[108 50]", releaseAt("[88 20]")), "'Resize'");
    EXPECT_EQ(it.value("get(a, 'Position')"), "[21 16 70 70]");
    EXPECT_EQ(drag("[50 30]", releaseAt("[140 30]"), "alt"), "'Copy'");
    EXPECT_EQ(it.value("{size(r.Handles) get(r.Handles(2), 'Position') get(r.Handles(1), 'Selected')}"),
              "{[1 2] [111 16 70 70] 'off'}");
    it.run("b = r.Handles(2);");
    // The press is on bare figure, which starts a band. The band only crosses the upper part of
    // both axes, and that is enough. The copy was selected and a was not, so toggling leaves just
    // a.
    EXPECT_EQ(drag("[3 97]", releaseAt("[190 40]"), "extend"), "'Select'");
    EXPECT_EQ(it.value("r.Handles == a"), "true") << "the band toggles both";
    EXPECT_EQ(drag("[3 97]", releaseAt("[190 40]")), "'Select'");
    EXPECT_EQ(it.value("size(r.Handles)"), "[2 1]");
    EXPECT_EQ(drag("[140 30]", releaseAt("[140 35]"), "extend"), "'Select'");
    EXPECT_EQ(it.value("r.Handles == a"), "true");
    EXPECT_EQ(drag("[50 30]", releaseAt("[900 30]")), "'Select'") << "released outside";
}

TEST_F(Selection, DragsReachOtherFigures) {
    it.run("g = figure('Position', [400 50 200 100], 'MenuBar', 'none'); drawnow; figure(f);");
    // The target counts in the pixels of g. The pointer lands 5 to the right of where it grabbed,
    // so the copy goes from 21 to 26.
    EXPECT_EQ(drag("[100 50]", "g, 'release', [105 50]"), "'Copy'");
    EXPECT_EQ(it.value("get(r.Handles(2), 'Parent') == g"), "true");
    EXPECT_EQ(it.value("get(r.Handles(2), 'Position')"), "[26 11 160 80]");
    it.run("figure(f);");
    EXPECT_EQ(drag("[90 40]", "g, 'release', [90 40]", "extend"), "'Move'");
    // A move into another figure makes a new axes there and deletes the old one, so a is no longer
    // a handle and r.Handles has to be used.
    EXPECT_EQ(it.value("{ishandle(a) get(r.Handles, 'Parent') == g}"), "{false true}");
}

TEST_F(Selection, ACallbackMayDeleteBothFiguresDuringADrop) {
    // The move deletes a after the drop, which runs this callback and takes both figures away, the
    // new axes included. The result keeps its type but must not list the dead axes.
    it.run("g = figure('Position', [400 50 200 100]); drawnow; figure(f); set(a, 'DeleteFcn', 'delete([f g])');");
    EXPECT_EQ(drag("[90 40]", "g, 'release', [90 40]", "extend"), "'Move'");
    EXPECT_EQ(it.value("{ishandle([f g]) size(r.Handles)}"), "{[false false] [0 1]}");
}

}  // namespace
