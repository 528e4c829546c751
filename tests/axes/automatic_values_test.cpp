// Values that an axes computes reach its listeners like those that users set, and the Modes stay as they are.
#include "axes/automatic_values.h"

#include <algorithm>

#include "object_model/object_ref.h"
#include "tests/support/test_host.h"

namespace {

struct AutomaticValuesTest : testing::Test {
    // Reading XTick has the axes computed before a test begins.
    AutomaticValuesTest() { it.run("f = figure; a = axes; get(a, 'XTick');"); }
    ~AutomaticValuesTest() override { it.run("delete(get(0, 'Children'))"); }

    GObject_tag* axes() { return static_cast<GObject_tag*>(handle2pointer(it.number("a"))); }
    // Taking the events also removes them, so each call counts only what has happened since the
    // last one, and events of other properties are lost with it.
    long eventsOf(const char* property) {
        const std::vector<std::string> events = it.takeEvents();
        return std::count(events.begin(), events.end(), "set " + std::string(property));
    }
    TestHost& it = host();
};

// Deletes the object when the property has got a new value.
class DeletingListener : public QBListener {
public:
    // Listens for the event after the set, when the new value is already in place.
    DeletingListener(GObject_tag* object, const char* property) {
        object->qbi->addListener(object->qbi->getProperty(property), QBPropInfo::propertyPostSetEvent(), this);
    }
    // The object is destroyed from inside the notification, while the code that set the property
    // is still running.
    bool eventFired(QBEvent* event) override { return qbiDestroy(event->getSource()); }
};

}  // namespace

TEST_F(AutomaticValuesTest, AreAnnouncedWhenTheyChange) {
    it.watch("a");
    it.takeEvents();
    // The limits are already 0 and 1, so there is nothing to announce. The next call changes the
    // upper one to 2.
    writeback_axis_lim(axes(), 0, 0, 1);
    EXPECT_EQ(eventsOf("XLim"), 0);
    writeback_axis_lim(axes(), 0, 0, 2);
    EXPECT_EQ(eventsOf("XLim"), 1);
    EXPECT_EQ(it.value("get(a, 'XLimMode')"), "'auto'");

    // Sets a known target first and drops its events. The second call then differs only in the
    // third coordinate, which has to be enough.
    writeback_axis_CameraTarget(axes(), {0.5, 0.5, 0.5});
    it.takeEvents();
    writeback_axis_CameraTarget(axes(), {0.5, 0.5, 7});
    EXPECT_EQ(eventsOf("CameraTarget"), 1);
    writeback_axis_ticklabels(axes(), 1, nullptr);
    writeback_axis_ticklabels(axes(), 1, nullptr);
    EXPECT_EQ(eventsOf("YTickLabel"), 2) << "labels are announced each time";
}

TEST_F(AutomaticValuesTest, FillTheirPlaceWhileNothingFixesTheShape) {
    const auto warpAfter = [&](const char* set) {
        it.run("set(a, " + std::string(set) + ")");
        return it.value("get(a, 'WarpToFill')");
    };
    it.watch("a");
    it.takeEvents();
    EXPECT_EQ(warpAfter("'DataAspectRatioMode', 'manual'"), "'off'");
    EXPECT_EQ(eventsOf("WarpToFill"), 1);
    EXPECT_EQ(warpAfter("'DataAspectRatioMode', 'auto'"), "'on'");
    EXPECT_EQ(warpAfter("'CameraViewAngle', 5"), "'off'");
    // With its Mode on manual, WarpToFill keeps 'off' although nothing fixes the shape any longer.
    // Only the return to auto computes it again.
    EXPECT_EQ(warpAfter("'WarpToFillMode', 'manual', 'CameraViewAngleMode', 'auto'"), "'off'");
    EXPECT_EQ(warpAfter("'WarpToFillMode', 'auto'"), "'on'");
}

// The record outlasts the work on it.
TEST_F(AutomaticValuesTest, EndWithTheAxes) {
    const struct {
        const char* property;
        const char* script;
        const char* error;
    } cases[] = {
        {"XTick", "get(a, 'XLim')", "Invalid axes handle"},
        {"TightInset", "get(a, 'XLim')", "Invalid axes handle"},
        {"WarpToFill", "set(a, 'DataAspectRatioMode', 'manual')", ""},
        {"PlotBoxAspectRatio", "set(a, 'AspectRatio', [2 3])", ""},
    };
    for (const auto& c : cases) {
        // Each case needs new axes, as the listener has deleted the previous one.
        it.run("a = axes;");
        const qv::ObjectRef ref(axes());
        const DeletingListener listener(axes(), c.property);
        // The scripts that read a property report the lost axes, while those that set one end
        // without an error.
        EXPECT_EQ(it.errorOf(c.script).text, c.error) << c.property;
        // The reference is still there after the deletion, but no longer leads to a record.
        EXPECT_FALSE(ref.record()) << c.property;
    }
}
