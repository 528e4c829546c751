// Automatic limits, which follow from the data and from the limits that the user gave.
#include <algorithm>
#include <cmath>

#include "axes/axis_render_data.h"
#include "bridges/dictionary_bridge.h"
#include "include/internal/axes_services.h"
#include "include/property_access.h"
#include "tests/plot_objects/plot_test.h"

// Scripts change data, scales or modes of one axes, and the tests read the limits that follow,
// either as properties or as the render limits used for drawing. Stale limits are brought up to
// date by drawnow or by a get, so a test changes something first, then forces that update, then
// compares. The constructor makes the x and y limits automatic; a test that needs given limits
// sets them itself. The last fixture hooks a listener into the update, to change or delete the
// axes in the middle of it.
struct DataLimitsTest : PlotTest {
    DataLimitsTest() { it.run("set(a, 'XLimMode', 'auto', 'YLimMode', 'auto')"); }

    // The render limits, in which the data have replaced infinite ends
    std::string drawnX(const char* data, const char* settings) {
        // Cases share one axes, so scale, mode and children of the previous case go first. The
        // settings come after the line because they may name h, and drawnow comes last so that the
        // render limits are current when read.
        it.run(
            "delete(get(a, 'Children')); set(a, 'XScale', 'linear', 'XLimMode', 'auto');"
            "x = " +
            std::string(data) + "; h = line('XData', x, 'YData', 0 * x);" + settings + "; drawnow");
        const double* limits = GetArdRenderLimits(object("a"));
        char text[64];
        // %g prints six significant digits, so 1e12 and 1e12 + 2 both read 1e+12.
        std::snprintf(text, sizeof text, "%g %g", limits[0], limits[1]);
        return text;
    }
};

TEST_F(DataLimitsTest, HoldTheData) {
    // Values that are not finite are skipped, and with no data left the limits are 0 to 1. Equal
    // data get one unit on each side, 5 giving 4 to 6. Where an infinite end finds no data on its
    // side of the given end, it lies one unit away: 10 gives 9, 30 gives 31. A log scale drops
    // values of the wrong sign and rounds out to powers of ten, so 0.5 and 8 give 0.1 to 10; a
    // single 5 gives 0.1 to 100, as if it had first become 0.5 and 50.
    const struct {
        const char *data, *settings, *limits;
    } cases[] = {
        {"[]", "", "0 1"},
        {"[2 20]", "", "2 20"},
        {"[5 5]", "", "4 6"},
        {"[NaN 1 Inf 3]", "", "1 3"},
        {"[2 20]", "set(h, 'Visible', 'off')", "0 1"},
        {"[2 20]", "set(h, 'XLimInclude', 'off')", "0 1"},
        {"[2 20]", "set(a, 'XLim', [-Inf 10])", "2 10"},
        {"[12 20]", "set(a, 'XLim', [-Inf 10])", "9 10"},
        {"[12 20]", "set(a, 'XLim', [30 Inf])", "30 31"},
        {"[]", "set(a, 'XLim', [-Inf Inf])", "0 1"},
        {"[5 5]", "set(a, 'XScale', 'log')", "0.1 100"},
        {"[-3 0.5 8]", "set(a, 'XScale', 'log')", "0.1 10"},
        {"[-300 -2]", "set(a, 'XScale', 'log')", "-1000 -1"},
        {"[]", "set(a, 'XScale', 'log')", "0.1 1"},
        {"[0 1]", "set(a, 'XScale', 'log')", "0.1 10"},  // the factory's data
        {"[1e12 1e12 + 2]", "", "1e+12 1e+12"},
    };
    for (const auto& c : cases) EXPECT_EQ(drawnX(c.data, c.settings), c.limits) << c.data << " " << c.settings;
}

TEST_F(DataLimitsTest, HoldOneColorHoweverLargeItsValue) {
    // Adding one to 1e17 gives the same double again, since its neighbours are 16 away, so the
    // widening has to grow with the value.
    for (const char* value : {"0", "-7", "1e17", "-1e300"}) {
        it.run("delete(get(a, 'Children')); surface(" + std::string(value) +
               " * ones(3, 3)); limits = get(a, 'CLim');");
        EXPECT_EQ(it.value("[limits(1) < " + std::string(value) + " limits(2) > " + value + "]"), "[true true]")
            << value;
    }
}

TEST_F(DataLimitsTest, DoNotFollowTheSizeOfTheAxes) {
    // Automatic limits are rounded outward to a step, for example 101 to 120 in steps of 20. A
    // step chosen by the room for ticks would change with the width and move the limits.
    const struct {
        const char *data, *limits;
    } cases[] = {{"-3:3", "-3 3"}, {"[0 101]", "0 120"}, {"[0.13 9.7]", "0 10"}, {"[-0.02 0.0301]", "-0.02 0.04"}};
    for (const auto& c : cases)
        for (int size = 1; size <= 20; ++size) {
            // Only the width varies, from one twentieth to the whole; the height stays at one
            // twentieth.
            it.run("set(a, 'Position', [0 0 " + std::to_string(size) + " 1] / 20)");
            EXPECT_EQ(drawnX(c.data, ""), c.limits) << "in " << size << " twentieths of the figure";
        }
}

// The points of a circle do not quite reach 1.
TEST_F(DataLimitsTest, AreRoundBeforeTheyFitFixedAspectRatios) {
    it.run(
        "t = 0:0.02:10; line(3 + sin(t), cos(t), 'Parent', a);"
        "set(a, 'DataAspectRatio', [1 1 1], 'PlotBoxAspectRatio', [1 1 1]); drawnow");
    // Both ranges span 2, so the equal aspect ratios need no further widening. Fitting before
    // rounding would leave ends just short of these numbers.
    EXPECT_EQ(it.value("{get(a, 'XLim') get(a, 'YLim')}"), "{[2 4] [-1 1]}");
    // Now x spans 4, and y has to span 4 as well, which widens it about its middle 0 to -2 and 2.
    it.run("line([1 5], [0 0], 'Parent', a); drawnow");
    EXPECT_EQ(it.value("{get(a, 'XLim') get(a, 'YLim')}"), "{[1 5] [-2 2]}");
}

TEST_F(DataLimitsTest, FollowWhatManualLimitsShow) {
    it.run("line('XData', [0 2], 'YData', [3 5]); set(a, 'XLim', [0 1])");
    EXPECT_EQ(it.value("get(a, 'YLim')"), "[3 4]");  // the line leaves the box at 4
    it.run("set(a, 'XLim', [7 8])");
    EXPECT_EQ(it.value("get(a, 'YLim')"), "[0 1]");  // nothing shows
    it.run("set(a, 'XLimMode', 'auto')");
    EXPECT_EQ(it.value("get(a, 'YLim')"), "[3 5]");
    // Only the end at (1, 0.9) lies within x from 1 to 5. One unit on each side gives -0.1 to 1.9,
    // rounded outward in steps of 0.5 to -0.5 and 2.
    it.run("delete(get(a, 'Children')); line('XData', [0 1], 'YData', [0.2 0.9]); set(a, 'XLim', [1 5])");
    EXPECT_EQ(it.value("get(a, 'YLim')"), "[-0.5 2]") << "a single point, at the edge";
    // Three columns centred on 1, 2 and 3 reach from 0.5 to 3.5. The manual z limits leave out z =
    // 0, which must not exclude the image.
    it.run("delete(get(a, 'Children')); image('CData', [1 2 3; 4 5 6]); set(a, 'XLimMode', 'auto', 'ZLim', [1 2])");
    EXPECT_EQ(it.value("get(a, 'XLim')"), "[0.5 3.5]") << "an image has no place in z";
    // Setting XLim makes it manual, so y depends on the part of the patch within x; the z limits
    // of the step before are made automatic again.
    it.run("delete(get(a, 'Children')); set(a, 'XLim', [-1 10], 'ZLimMode', 'auto')");
    it.run("patch('Vertices', [5 5; 6 7; 8 8], 'Faces', [1 2 3; NaN NaN NaN])");
    EXPECT_EQ(it.value("get(a, 'YLim')"), "[5 8]") << "a face without a vertex lies nowhere";
}

TEST_F(DataLimitsTest, FollowAChildThatMovesToAnotherAxes) {
    // The drawnow gives both axes finished limits, so the move has to make those of the old and of
    // the new parent stale.
    it.run("h = line('XData', [3 5]); b = axes; drawnow; set(h, 'Parent', b)");
    EXPECT_EQ(it.value("{get(a, 'XLim') get(b, 'XLim')}"), "{[0 1] [3 5]}");
}

TEST_F(DataLimitsTest, WidenLimitsThatCannotBeToldApart) {
    it.run("set(a, 'XLim', [1 1 + 1e-12])");
    // The pointer is taken before the update and read after it, so the update must write into the
    // same array.
    const double* limits = GetArdRenderLimits(object("a"));
    it.run("drawnow");
    // The given width of 1e-12 has grown 220 times. The tolerance covers rounding, as doubles near
    // 1 are about 2.2e-16 apart.
    EXPECT_NEAR(limits[1] - limits[0], 2.2e-10, 1e-15);
    EXPECT_TRUE(it.takeWarnings().empty());
}

// Old files may hold such limits.
TEST_F(DataLimitsTest, LeaveTheAxesUndrawnWhenTheyAreNone) {
    // Reversed ends, NaN at either end, and a width of 2e308, which overflows a double to
    // infinity.
    for (const Real_point limits :
         {Real_point{3, 1}, Real_point{NAN, 1}, Real_point{0, NAN}, Real_point{-1e308, 1e308}}) {
        // Each round starts from a good picture with red lines and an open box, so that setting
        // Box later is a real change. Warnings so far are dropped to let the count below start at
        // zero.
        it.run("set(a, 'XLim', [0 160], 'XColor', 'r', 'Box', 'off'); drawnow");
        it.takeWarnings();
        AxesData& axes = axesDataOf(object("a"));
        // Plain assignments to the fields tell nobody of the change, hence the explicit
        // recomputation after them.
        axes.limits[0][0] = limits.x;
        axes.limits[0][1] = limits.y;
        recompute_axis_render_data(object("a"));
        it.run("set(a, 'Box', 'on')");
        EXPECT_EQ(picture().count(0xff0000), 0) << limits.x << " to " << limits.y;
        const std::vector<HostError> warnings = it.takeWarnings();
        // An assertion, because the next line reads the first element.
        ASSERT_EQ(warnings.size(), 1u);
        EXPECT_EQ(warnings[0].identifier, "ZEVRA:qv:transform:computeTransform:AxesLimitsTooLarge1");
    }
}

// The painters draw no surfaces with true colours.
TEST_F(DataLimitsTest, HoldWhatTheRendererDraws) {
    // The m by n by 3 colour array makes the surface a true colour one. Its y values 3 to 4 must
    // count only under zbuffer, so a change of renderer has to discard limits already found.
    it.run(
        "set(f, 'Renderer', 'painters'); set(a, 'XLim', [0 5]); line([1 2], [0 1]);"
        "surface([0 1], [3 4], zeros(2, 2), ones(2, 2, 3)); drawnow");
    EXPECT_EQ(it.value("get(a, 'YLim')"), "[0 1]");
    it.run("set(f, 'Renderer', 'zbuffer'); drawnow");
    EXPECT_EQ(it.value("get(a, 'YLim')"), "[0 4]");
    it.takeWarnings();
}

TEST_F(DataLimitsTest, WarnOfNegativeDataOnceForEachPicture) {
    it.run("set(a, 'XScale', 'log', 'YScale', 'log'); drawnow");
    for (const char* renderer : {"painters", "painters", "zbuffer"}) {
        it.takeWarnings();
        // The line is negative in both directions, and each get may ask for limits before drawnow
        // does, yet all of this together may warn only once. With painters twice in a row, the
        // second round shows that a new line warns again without a change of renderer.
        it.run(std::string("set(f, 'Renderer', '") + renderer +
               "'); line([-1 5], [-1 2]); get(a, 'XLim'); get(a, 'Title'); get(a, 'XLabel'); drawnow");
        EXPECT_EQ(it.takeWarnings(),
                  (std::vector<HostError>{{"ZEVRA:Axes:NegativeDataInLogAxis", "Negative data ignored"}}));
    }
}

TEST_F(DataLimitsTest, TellOnceWhenTheyChange) {
    it.run("h = line('XData', [0 9.2], 'YData', [0 0.9]); drawnow");
    it.watch("a");
    // Data up to 9.2 and up to 9.7 both round to 10, so the property keeps its value and no event
    // may come. Changing y must not report XLim either.
    const struct {
        const char* script;
        int times;
    } cases[] = {
        {"set(h, 'XData', [0 9.7])", 0},  // shown from 0 to 10 as before
        {"set(h, 'XData', [0 31])", 1},
        {"set(h, 'YData', [0 3])", 0},
    };
    for (const auto& c : cases) {
        it.takeEvents();
        it.run(std::string(c.script) + "; drawnow");
        const std::vector<std::string> events = it.takeEvents();
        EXPECT_EQ(std::count(events.begin(), events.end(), "set XLim"), c.times) << c.script;
        EXPECT_TRUE(GetARDValid(get_axis_render_data(object("a"))));
    }
}

// Listeners are notified of automatic limits during the update pass.
struct LimitsListenerTest : DataLimitsTest {
    // First settles the limits for data up to 8, then attaches the listener, then changes the data
    // without drawing. The callback thus waits for the update that the caller sets off with
    // drawnow or get.
    void onXLim(qvListenerCallback* callback) {
        it.run("line('XData', [0 8], 'YData', [0 1]); drawnow");
        qbdSetAttachment(object("a")->qbi, this);  // listeners are only called on objects with an attachment
        listener = qbdNewClassPostSetListener(object("a")->qbi->getDatabaseClass(), "XLim", callback);
        it.run("set(get(a, 'Children'), 'XData', [0 20])");
    }
    ~LimitsListenerTest() override { qbdDeleteListener(listener); }
    QBListener* listener = nullptr;
};

TEST_F(LimitsListenerTest, MayChangeTheAxes) {
    // The data would give a y limit of 1, so the 4 read below shows that the value set during the
    // update was not overwritten by it.
    onXLim([](QBInterface* axes, void*, void*, bool) {
        Real_point limits{0, 4};
        goSetPointer(qbdInterfaceToGObject(axes), "YLim", &limits);
    });
    it.run("drawnow");
    // The render limits hold low and high ends in turn, x first, so index 3 is the upper end of y.
    EXPECT_EQ(GetArdRenderLimits(object("a"))[3], 4);
}

TEST_F(LimitsListenerTest, MayDeleteTheAxes) {
    qvListenerCallback* const deleteAxes = [](QBInterface* axes, void*, void*, bool) {
        qbdDestroyObject(qbdInterfaceToGObject(axes));
    };
    onXLim(deleteAxes);
    it.run("drawnow");
    EXPECT_EQ(it.value("get(f, 'Children')"), "[]");
    // onXLim is about to overwrite the pointer, so the first listener has to be deleted now; the
    // destructor deletes only the second.
    qbdDeleteListener(listener);
    // The callback deleted the old axes, so the name a needs a new object before the setup can run
    // again.
    it.run("a = axes");
    onXLim(deleteAxes);
    // Here the update starts inside a property read. Its object disappears before there is a value
    // to return, so the read must end in an error.
    EXPECT_NE(it.errorOf("get(a, 'YLim')"), HostError{});
}
