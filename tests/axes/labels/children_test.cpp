// Creation, replacement and deletion of XLabel, YLabel, ZLabel and Title.
#include <cstdio>

#include "axes/axes_events.h"
#include "axes/axis_render_data.h"
#include "include/internal/axes_services.h"
#include "object_model/object_ref.h"
#include "tests/support/test_host.h"

namespace {

// Records each event as a script sees it: "LabelAdded XLabel".
class LabelListener : public QBListener {
public:
    // Registers in the constructor, so a test creates the listener after its setup and sees only
    // the events that follow.
    explicit LabelListener(GObject_tag* axes) { axes->qbi->addListener(axes->qbi, getAxisLabelEventInfo(), this); }
    bool eventFired(QBEvent* event) override {
        QBInterface* data = event->getEventData();
        // Events are appended to one string, so a single comparison checks their number and their
        // order.
        seen += read(data, "Action") + " " + read(data, "Property") + "; ";
        // Handle is read as a plain object pointer. It is kept only for comparison with a living
        // text and must not be followed after that text is deleted.
        lastText =
            static_cast<QBInterface*>(data->get(QBDatabaseClient::getExternalClient(), data->getProperty("Handle")));
        return true;
    }
    // Returns the text and leaves it empty, so each expectation covers just the events since the
    // last call. The pointer to the last text stays.
    std::string take() { return std::exchange(seen, {}); }

    std::string seen;
    QBInterface* lastText = nullptr;

private:
    // Works only for properties of an enumerated type: it turns the stored number into its name
    // through the type's own table.
    static std::string read(QBInterface* data, const char* name) {
        QBPropInfo* property = data->getProperty(name);
        return property->getDataType(data)->getEnumerationType()->valueToString(
            data->get(QBDatabaseClient::getExternalClient(), property));
    }
};

struct AxisLabelsTest : testing::Test {
    AxisLabelsTest() { it.run("f = figure('Position', [50 50 400 300]); a = axes;"); }
    // The default sits on the root and would outlive the figures, running its callback for texts
    // of later tests, so it is removed as well.
    ~AxisLabelsTest() override { it.run("set(0, 'DefaultTextCreateFcn', 'remove'); delete(get(0, 'Children'))"); }

    GObject_tag* objectOf(const std::string& expression) {
        return static_cast<GObject_tag*>(handle2pointer(it.number(expression)));
    }
    TestHost& it = host();
};

}  // namespace

TEST_F(AxisLabelsTest, AreMadeWhenTheyAreAskedFor) {
    LabelListener listener(objectOf("a"));
    it.run("x = get(a, 'XLabel');");
    EXPECT_EQ(listener.take(), "LabelAdded XLabel; ");
    // The event must carry the very object that get returned.
    EXPECT_EQ(listener.lastText, objectOf("x")->qbi);
    EXPECT_EQ(it.value("[get(a, 'XLabel') == x get(x, 'Parent') == a]"), "[true true]");
    EXPECT_EQ(it.value("get(x, {'HandleVisibility' 'HorizontalAlignment' 'Clipping'})"), "{'off' 'center' 'off'}");
    // XLabel was read a second time above, and that found the existing text instead of making
    // another.
    EXPECT_EQ(listener.take(), "");
    // Labels hide their handles, so the root has to show hidden ones while the children are
    // listed. The listing itself makes the three labels that were still absent.
    it.run("set(0, 'ShowHiddenHandles', 'on'); c = get(a, 'Children'); set(0, 'ShowHiddenHandles', 'off')");
    EXPECT_EQ(it.value("size(c)"), "[4 1]") << "who lists the children finds all labels";
    EXPECT_EQ(listener.take(), "LabelAdded YLabel; LabelAdded ZLabel; LabelAdded Title; ");
}

TEST_F(AxisLabelsTest, AreTextsOfTheirAxes) {
    it.run("x = get(a, 'XLabel'); t = text('Parent', a); b = axes; u = text('Parent', b);");
    LabelListener listener(objectOf("a"));
    // The replaced text x is deleted, and t takes over its hidden handle. Only the addition is
    // reported, with no removal for x.
    it.run("set(a, 'XLabel', t)");
    EXPECT_EQ(it.value("{ishandle(x) get(a, 'XLabel') == t get(t, 'HandleVisibility')}"), "{false true 'off'}");
    EXPECT_EQ(listener.take(), "LabelAdded XLabel; ");
    // A text can be only one label at a time, so t first leaves XLabel and then becomes YLabel.
    // Asking for XLabel afterwards yields a new text.
    it.run("set(a, 'YLabel', t)");
    EXPECT_EQ(listener.take(), "LabelRemoved XLabel; LabelAdded YLabel; ");
    EXPECT_EQ(it.value("[get(a, 'XLabel') == t get(a, 'YLabel') == t]"), "[false true]");

    // The same error covers a text that belongs to other axes and an object that is no text at
    // all.
    const HostError notItsChild = {"ZEVRA:qv:axes:MustBeChild", "XLabel must be an existing text child of axes"};
    EXPECT_EQ(it.errorOf("set(a, 'XLabel', u)"), notItsChild);
    EXPECT_EQ(it.errorOf("set(a, 'XLabel', f)"), notItsChild);
}

TEST_F(AxisLabelsTest, GoWhenTheirTextGoes) {
    it.run("x = get(a, 'XLabel'); t = get(a, 'Title'); b = axes;");
    LabelListener listener(objectOf("a"));
    it.run("delete(x)");
    EXPECT_EQ(listener.take(), "LabelRemoved XLabel; ");
    // Under another parent the title is an ordinary text again, with a visible handle. The old
    // axes make new labels when asked.
    it.run("set(t, 'Parent', b)");
    EXPECT_EQ(listener.take(), "LabelRemoved Title; ");
    EXPECT_EQ(it.value("{get(t, 'HandleVisibility') get(a, 'Title') == t ishandle(get(a, 'XLabel'))}"),
              "{'on' false true}");
    // Deletes the axes while the listener, still in scope, is registered with them.
    it.run("delete(a)");
}

// Their CreateFcn finds them in place, and may even delete them.
TEST_F(AxisLabelsTest, SurviveTheirCreateFcn) {
    // The callback asks for XLabel while that label is being made. It must get the object under
    // construction; creating another one would raise n above 1.
    it.run(
        "n = 0; set(0, 'DefaultTextCreateFcn', 'n = n + 1; same = get(get(gcbo, ''Parent''), ''XLabel'') == gcbo;'); x "
        "= get(a, 'XLabel');");
    EXPECT_EQ(it.value("[n same]"), "[1 1]");
    it.run("set(0, 'DefaultTextCreateFcn', 'delete(gcbo)'); y = get(a, 'YLabel');");
    // Deleting the half-made YLabel must leave the place of the x label, index 0, untouched.
    EXPECT_EQ(get_axis_label_index(objectOf("x")), 0);
    EXPECT_EQ(it.value("y"), "[]");
    // This callback deletes the axes whose property is being read, so the read has to cope with
    // losing its own object.
    it.run("set(0, 'DefaultTextCreateFcn', 'delete(get(gcbo, ''Parent''))'); get(a, 'ZLabel');");
    EXPECT_EQ(it.value("ishandle(a)"), "false");
}

TEST_F(AxisLabelsTest, AloneCountForTheLayout) {
    // Reading XTick brings the render data up to date, which the first check needs: a change to an
    // ordinary text leaves them valid, one to a label does not.
    it.run("t = text('Parent', a); x = get(a, 'XLabel'); get(a, 'XTick');");
    axis_child_data_changed(objectOf("t"));
    EXPECT_TRUE(GetARDValid(get_axis_render_data(objectOf("a"))));
    axis_child_data_changed(objectOf("x"));
    EXPECT_FALSE(GetARDValid(get_axis_render_data(objectOf("a"))));
}

TEST_F(AxisLabelsTest, AreCopiedWithTheirAxes) {
    it.run("set(get(a, 'YLabel'), 'Color', [1 0 0]); b = copyobj(a, f); x = get(b, 'XLabel');");
    EXPECT_EQ(it.value("{get(x, 'Parent') == b get(x, 'HandleVisibility') get(get(b, 'YLabel'), 'Color')}"),
              "{true 'off' [1 0 0]}");
    // Sets both axis colours after copying. The x label follows its axis, while the y label keeps
    // the red that was set by hand, so the copy must carry that distinction along.
    it.run("set([a b], 'XColor', [0 1 0], 'YColor', [0 1 0])");
    EXPECT_EQ(it.value("{get(x, 'Color') get(get(b, 'YLabel'), 'Color')}"), "{[0 1 0] [1 0 0]}");

    // Each label gets something set by hand, and drawnow then lays out the copies. The layout may
    // not replace the copied position, rotation or alignment.
    it.run(
        "set(get(a, 'Title'), 'Position', [0.2 0.5 0]); set(get(a, 'XLabel'), 'Visible', 'off');"
        "set(get(a, 'YLabel'), 'Rotation', 0, 'HorizontalAlignment', 'right'); b = copyobj(a, f); drawnow");
    EXPECT_EQ(it.value("{get(get(b, 'Title'), 'Position') get(get(b, 'XLabel'), 'Visible')}"), "{[0.2 0.5 0] 'off'}");
    EXPECT_EQ(it.value("get(get(b, 'YLabel'), {'Rotation' 'HorizontalAlignment' 'VerticalAlignment'})"),
              "{0 'right' 'bottom'}");
}

TEST_F(AxisLabelsTest, AreWrittenAsCode) {
    GObject_tag* label = objectOf("get(a, 'Title')");
    char code[80] = "";
    // The stream is buffered, so the text reaches the array for certain only when the file is
    // closed; the comparison has to come after that.
    FILE* file = fmemopen(code, sizeof code, "w");
    // The name h7 stands for the text in the written code, which reaches the axes through its
    // Parent and so needs no second name.
    label->writeCallback(label, "h7", file);
    std::fclose(file);
    EXPECT_STREQ(code, "set(get(h7,'Parent'),'Title',h7);\n");
}
