// The placement of labels, and the changes by the user that it preserves.
#include "axes/axis_render_data.h"
#include "axes/labels/spacing.h"
#include "include/internal/plot_services.h"
#include "object_model/values/conversion.h"
#include "platform/window/drawing/rectangles.h"
#include "tests/support/test_host.h"

namespace {

// The order matters: the first three names are indexed by the number of their axis, and the first
// test below compares each label with those that come before it here.
constexpr const char* names[] = {"XLabel", "YLabel", "ZLabel", "Title"};

// Each test starts with a window 400 pixels wide and 300 high, whose axes have a text in all four
// labels. The script variables f, a, x and y live in the host, where the tests read and change
// them. The destructor deletes every figure, so that no test finds the axes of another.
struct LabelPlacementTest : testing::Test {
    LabelPlacementTest() {
        it.run(
            "f = figure('Position', [50 50 400 300]); a = axes; x = get(a, 'XLabel'); y = get(a, 'YLabel');"
            "set([x y get(a, 'ZLabel') get(a, 'Title')], 'String', 'A label'); drawnow");
    }
    ~LabelPlacementTest() override { it.run("delete(get(0, 'Children'))"); }

    GObject_tag* objectOf(const std::string& expression) {
        return static_cast<GObject_tag*>(handle2pointer(it.number(expression)));
    }
    // The argument is a script expression for the handle of a label, not its string. The result is
    // in pixels of the window with y growing downwards, so a smaller top or bottom lies higher.
    zkrect extentOf(const std::string& text) {
        zkrect extent;
        get_text_pixel_extent(objectOf(text), &extent);
        return extent;
    }
    TestHost& it = host();
};

bool meet(const zkrect& a, const zkrect& b) { return guiSectRect(&a, &b); }

}  // namespace

TEST_F(LabelPlacementTest, KeepsClearOfEverythingElse) {
    // Each look is set on top of those before it. The y axis stays at the right from the fourth
    // on, and the last view is flat again but keeps the perspective and the limits of z. Moving or
    // removing an entry therefore changes what the later ones test.
    const char* looks[] = {
        "'XLim', [0 1000]",
        "'XLim', [0 100000], 'YLim', [0 100000]",
        "'XAxisLocation', 'top'",
        "'YAxisLocation', 'right'",
        "'FontSize', 14, 'XAxisLocation', 'bottom', 'YScale', 'log'",
        "'YScale', 'linear', 'FontSize', 10, 'View', [-37.5 30]",
        "'View', [60 20]",
        "'View', [130 45]",
        "'View', [95 30]",
        "'View', [175 60]",
        "'View', [-100 85]",
        "'Projection', 'perspective', 'ZLim', [0 500]",
        "'View', [90 90]",
    };
    // The sides go top, left, bottom, right, so this is 400 wide and 300 high.
    const zkrect window{0, 0, 300, 400};
    for (const char* look : looks) {
        it.run("set(a, " + std::string(look) + "); drawnow");
        const AxisRenderData& data = *get_axis_render_data(objectOf("a"));
        const bool isFlat = axesDataOf(data.axes).dimension == 2;
        EXPECT_EQ(objectOf("get(a, 'ZLabel')")->visible, !isFlat) << look;
        // Collects what a label must not touch. The rectangle of the axes counts only in a flat
        // view; the boxes of the tick labels count in every view.
        std::vector<zkrect> taken;
        if (isFlat) taken.push_back(data.positionRect);
        for (int axis = 0; axis < 3; ++axis)
            for (int k = 0; k < data.numTicksInRange[axis]; ++k) taken.push_back(qv::axes::tickLabelBox(data, axis, k));
        for (const char* name : names) {
            const std::string label = "get(a, '" + std::string(name) + "')";
            // A hidden label is neither tested nor takes room, such as that of z in a flat view.
            if (!objectOf(label)->visible) continue;
            const zkrect place = extentOf(label);
            EXPECT_TRUE(place.left >= 0 && place.top >= 0 && place.right <= window.right + 2 &&
                        place.bottom <= window.bottom + 2)
                << name << " leaves the window: " << look;
            for (const zkrect& other : taken) EXPECT_FALSE(meet(place, other)) << name << ": " << look;
            // A label joins the obstacles only after its own test, so it never meets itself and
            // each pair of labels is compared once.
            taken.push_back(place);
        }
    }
}

// Each view of the four plots of a grid, which have little room
TEST_F(LabelPlacementTest, StaysInTheWindowInEveryView) {
    it.run(
        "delete(a); set(f, 'Position', [50 50 640 480]); for k = 1:4, b(k) = subplot(2, 2, k);"
        "set([get(b(k), 'XLabel') get(b(k), 'YLabel') get(b(k), 'ZLabel') get(b(k), 'Title')], 'String', 'A longer "
        "label');"
        "end; set(b, 'XLim', [0 1e5], 'YLim', [0 1000], 'ZLim', [0 1e-4]);");
    // Twelve azimuths and seven elevations make 84 views, among them the flat ones from above and
    // from below.
    for (int azimuth = -180; azimuth < 180; azimuth += 30)
        for (int elevation : {-90, -60, -30, 0, 30, 60, 90}) {
            const std::string view = "[" + std::to_string(azimuth) + " " + std::to_string(elevation) + "]";
            it.run("set(b, 'View', " + view + "); drawnow");
            // The window is 640 by 480, and two pixels more are allowed at the right and at the
            // bottom, as in the test above.
            const auto isInside = [](const zkrect& place) {
                return place.left >= 0 && place.top >= 0 && place.right <= 642 && place.bottom <= 482;
            };
            for (int k = 1; k <= 4; ++k) {
                const std::string plot = "b(" + std::to_string(k) + ")";
                EXPECT_TRUE(isInside(get_axis_render_data(objectOf(plot))->tickLabelExtents)) << k << view;
                for (const char* name : names) {
                    const std::string label = "get(" + plot + ", '" + name + "')";
                    EXPECT_TRUE(!objectOf(label)->visible || isInside(extentOf(label))) << name << k << view;
                }
            }
        }
}

TEST_F(LabelPlacementTest, FollowsTheAxesInAllUnits) {
    for (const char* units : {"normalized", "pixels", "inches", "data"}) {
        // The units stay from round to round, and each round ends with the axis at the bottom, so
        // going to the top needs a real move in each unit.
        it.run("set(x, 'Units', '" + std::string(units) + "'); set(a, 'XAxisLocation', 'top'); drawnow");
        EXPECT_LT(extentOf("x").bottom, get_axis_render_data(objectOf("a"))->positionRect.top) << units;
        it.run("set(a, 'XAxisLocation', 'bottom'); drawnow");
        EXPECT_GT(extentOf("x").top, get_axis_render_data(objectOf("a"))->positionRect.bottom) << units;
    }
}

TEST_F(LabelPlacementTest, IsAlignedAlikeWithAndWithoutTicks) {
    // Joins both alignments into one string, so that one comparison covers the two labels. It asks
    // for gca because each call of axes below makes a new one the current axes.
    const std::string look =
        "[get(get(gca, 'XLabel'), 'HorizontalAlignment') get(get(gca, 'YLabel'), "
        "'HorizontalAlignment')]";
    for (const std::string view : {"[-37 30]", "[120 10]"}) {
        it.run("axes('View', " + view + "); drawnow");
        const std::string withTicks = it.value(look);
        it.run("axes('View', " + view + ", 'XTick', [], 'YTick', []); drawnow");
        EXPECT_EQ(it.value(look), withTicks) << view;
    }
}

TEST_F(LabelPlacementTest, PutsTheTitleAboveAFactorThatItWouldCover) {
    it.run("set(a, 'YLim', [0 0.001]); drawnow");
    // With the short title this is the height beside the factor of the y axis. A smaller bottom
    // later means that the long title went up.
    const int beside = extentOf("get(a, 'Title')").bottom;
    it.run("set(get(a, 'Title'), 'String', 'A title that is nearly as long as the axes is wide'); drawnow");
    EXPECT_LT(extentOf("get(a, 'Title')").bottom, beside);
}

TEST_F(LabelPlacementTest, KeepsTallAccentsClearOfTickLabels) {
    // The letter carries two accents above a capital, and the large font makes them reach far up
    // from the x label towards the tick labels over it.
    it.run("set(a, 'YAxisLocation', 'right'); set([x y], 'String', 'Ẫ', 'FontSize', 40)");
    it.run("drawnow");
    const AxisRenderData& data = *get_axis_render_data(objectOf("a"));
    for (int axis = 0; axis < 2; ++axis)
        for (int k = 0; k < data.numTicksInRange[axis]; ++k)
            EXPECT_FALSE(meet(extentOf(axis ? "y" : "x"), qv::axes::tickLabelBox(data, axis, k))) << names[axis] << k;
}

TEST_F(LabelPlacementTest, PutsALongLabelBelowTheFactor) {
    // Measured from the lower edge of the axes and read anew in each call, because the axes may
    // move too when a label changes.
    const auto distance = [&] { return extentOf("x").top - get_axis_render_data(objectOf("a"))->positionRect.bottom; };
    // Labels up to 1e5 are written as 0 to 10 with the factor 10^4, which stands at the axis and
    // is what the long label has to avoid.
    it.run("set(a, 'XLim', [0 1e5]); drawnow");
    const int beside = distance();
    it.run("set(x, 'String', 'A label that is nearly as long as the axes is wide'); drawnow");
    EXPECT_GT(distance(), beside);
}

TEST_F(LabelPlacementTest, LeavesAloneWhatTheUserChanged) {
    // The user moves one label and turns the other; then the window, the limits and the colours of
    // the axes change, which gives the placement a reason to touch both.
    it.run(
        "set(x, 'Position', [0.25 0.5 0]); set(y, 'Rotation', 45); drawnow;"
        "set(f, 'Position', [50 50 500 400]); set(a, 'XLim', [0 2], 'XColor', [1 0 0], 'YColor', [1 0 0]); "
        "drawnow");
    // Only what was set by hand stays. The colours were not, so they follow the new red of the
    // axes.
    EXPECT_EQ(it.value("{get(x, 'Position') get(x, 'Color') get(y, 'Rotation') get(y, 'Color')}"),
              "{[0.25 0.5 0] [1 0 0] 45 [1 0 0]}");
    it.run("set(y, 'Color', [0 1 0]); set(a, 'YColor', [0 0 1]); drawnow");
    EXPECT_EQ(it.value("get(y, 'Color')"), "[0 1 0]");
    // The one that was not moved keeps its distance from the axis.
    const zkrect before = extentOf("y");
    // Turning the y label did not count as moving it, so it still makes way for a long tick label.
    // The axes may shift to the right for the same reason, hence the gap is measured from their
    // edge, and the last line checks that the label did not just travel along with them.
    it.run("set(a, 'YLim', [0 0.001], 'YTickLabel', {'a long tick label'}); drawnow");
    EXPECT_GT(get_axis_render_data(objectOf("a"))->positionRect.left - extentOf("y").right, 50);
    EXPECT_LT(extentOf("y").left, before.right);
}

TEST_F(LabelPlacementTest, KnowsInASavedFigureWhatTheUserMoved) {
    // A change of units alone is no move, and a later change of units does not undo one.
    const struct {
        const char* change;
        bool isMoved;
    } cases[] = {
        {"", false},
        {"set(x, 'Units', 'normalized')", false},
        {"set(x, 'Units', 'normalized', 'Position', [0.2 0.5])", true},
        {"set(x, 'Position', [0.2 0.5], 'Units', 'pixels')", true},
    };
    for (const auto& c : cases) {
        it.run("b = axes('Position', [0.1 0.2 0.7 0.7]); x = get(b, 'XLabel'); set(x, 'String', 'X'); drawnow;" +
               std::string(c.change) + "; s = handle2struct(b); delete(b); b = struct2handle(s, f, 'convert');");
        // The large font pushes away a label that is placed automatically, so its position differs
        // between p and q. One that the user moved keeps its numbers in pixels.
        it.run(
            "x = get(b, 'XLabel'); set(x, 'Units', 'pixels'); drawnow; p = get(x, 'Position'); set(b, 'FontSize', 30); "
            "drawnow; q = get(x, 'Position');");
        EXPECT_EQ(it.value("same(p, q)"), c.isMoved ? "true" : "false") << c.change;
        // The figure stays, since struct2handle needs it as the parent in the next case.
        it.run("delete(findobj(f, 'Type', 'axes'))");
    }
}

TEST_F(LabelPlacementTest, NotesWhereItPutThem) {
    QBInterface* label = objectOf("x")->qbi;
    QBPropInfo* note = label->getInstanceProperty("CachedPosition");
    ASSERT_TRUE(note);
    EXPECT_FALSE(note->isVisible());
    // The note is read as the internal client and handed to the script as a variable, where it is
    // compared with the public position in all three coordinates.
    inSetVariable("noted",
                  Matrix_to_Matrix(static_cast<dqArray_tag*>(label->get(QBDatabaseClient::getInternalClient(), note))));
    EXPECT_EQ(it.value("noted == get(x, 'Position')"), "[true true true]");
}
