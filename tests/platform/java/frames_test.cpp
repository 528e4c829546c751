/*
 * Drives figure windows through interpreter text and compares the properties, pixels and Java
 * peers that result. Setting a new Position on a drawn figure only posts a resize; a later get or
 * a drag applies it and calls ResizeFcn, which may count the call or delete the figure on the
 * spot. The capture and event tests instead hand makePatch objects to the native functions, so
 * that painting and input pass between the figure and a Java peer. The figure f comes from the
 * fixture, while tests that destroy a figure make their own g.
 */
#include <cmath>

#include "figure/window/ndm_figure.h"
#include "figure/window/resize_proxy.h"
#include "include/internal/text_editing.h"
#include "tests/platform/java/red_patch.h"
#include "tests/support/in_frame.h"

using namespace java;

namespace {

struct Frame : InFrame {};

TEST_F(Frame, KeepsItsKindWhateverTheSwitchSaysLater) {
    // f was made before the switch went to 0 and g while it was 0. The switch is back at 1 when
    // both windows are recreated, so g would gain a peer if recreation consulted it.
    it.run("feature('JavaFrames', 0); g = figure; feature('JavaFrames', 1);");
    xzjObject* peer = QKV_getFigurePeer(windowOf("f"));
    for (const char* figure : {"f", "g"}) figureRecreateWindow(objectOf(figure));
    EXPECT_EQ(QKV_getFigurePeer(windowOf("f")), peer);
    EXPECT_FALSE(QKV_IsJavaFrame(windowOf("g")));
    EXPECT_EQ(it.value("{get(f, 'DockControls') get(g, 'DockControls')}"), "{'on' 'off'}");
    EXPECT_EQ(it.value("class(get(f, 'JavaFrame'))"), "'com.tavrin.qv.peer.FigurePeer'");
    EXPECT_EQ(it.takeWarnings().at(0).identifier, "ZEVRA:Plexiview:ObsoletedProperty:JavaFrame");
}

TEST_F(Frame, DockingTurnsResizeOnAndFixesThePosition) {
    // Both 'off' values stand before 'docked' in the list yet read back as 'on', and the Position
    // after it changes nothing but raises the warning checked below.
    it.run("set(f, 'Resize', 'off', 'DockControls', 'off', 'WindowStyle', 'docked', 'Position', [1 1 50 50]);");
    EXPECT_EQ(it.value("{get(f, 'Resize') get(f, 'DockControls') get(f, 'Position')}"),
              "{'on' 'on' [101 201 400 300]}");
    EXPECT_EQ(it.takeWarnings().at(0).identifier, "ZEVRA:Figure:SetPosition");
}

TEST_F(Frame, PostedResizesAreAppliedInTurnBeforeAGet) {
    it.run("a = axes; n = 0; set(f, 'ResizeFcn', 'n = n + 1;'); drawnow");
    const qv::FigureResizeProxy* proxy = win_get_ResizeProxy(windowOf("f"));
    // This is the rectangle the figure already has, so no resize is posted.
    it.run("set(f, 'Position', [101 201 400 300]);");
    EXPECT_FALSE(proxy->isResizePending());
    // The first two calls change the size and the third only the origin. That is why n ends at 2
    // and not 3 once all have been applied.
    it.run("set(f, 'Position', [1 1 200 100]); set(f, 'Position', [1 1 300 100]); set(f, 'Position', [9 9 300 100]);");
    EXPECT_TRUE(proxy->isResizePending());
    // Reading a plain variable does not apply the posted resizes; the get on the next line does.
    EXPECT_EQ(it.number("n"), 0);
    EXPECT_EQ(it.value("get(f, 'Position')"), "[9 9 300 100]");
    EXPECT_FALSE(proxy->isResizePending());
    EXPECT_EQ(it.number("n"), 2);

    // The exposes that were held meanwhile are not lost.
    it.run("set(f, 'Color', [0 1 0], 'Position', [1 1 50 40]); set(a, 'Visible', 'off'); p = get(a, 'Position');");
    EXPECT_EQ(it.number("n"), 3);
    // With the axes hidden, nothing covers the new colour, so all 50 * 40 = 2000 pixels must be
    // green.
    EXPECT_EQ(it.pixels("f").count(0x00ff00), 50 * 40);
}

TEST_F(Frame, ResizeFcnMayDeleteTheFigureUnderAGet) {
    // The figure vanishes while one of its properties, a child's property, the whole property list
    // or a vector of handles is being read. In the vector case a dies together with g before its
    // own turn.
    for (const char* get : {"get(g, 'Position')", "get(a, 'OuterPosition')", "get(g)", "get([g a], 'Position')"}) {
        // ResizeFcn precedes Position, so the callback is in place when the resize is posted, and
        // no drawnow follows that could apply it before the get.
        it.run("g = figure; a = axes; drawnow; set(g, 'ResizeFcn', 'delete(g)', 'Position', [1 1 200 100]);");
        it.errorOf(std::string("p = ") + get + ";");
        EXPECT_EQ(it.number("ishandle(g)"), 0) << get;
        it.takeWarnings();  // warnings about obsolete properties
    }
}

TEST_F(Frame, ResizeFcnMayDeleteTheFigureUnderADrag) {
    // Each of these commands meets the resize that is still posted and loses its figure to
    // ResizeFcn before it returns.
    for (const char* drag : {"dragrect([1 1 5 5])", "rbbox", "selectmoveresize"}) {
        it.run(
            "g = figure; a = axes; drawnow; set(g, 'CurrentObject', a, 'ResizeFcn', 'delete(g)', 'Position', [1 1 200 "
            "100]);");
        it.run(std::string("p = ") + drag + ";");
        EXPECT_EQ(it.number("ishandle(g)"), 0) << drag;
    }
}

TEST_F(Frame, CapturesShowPeersOverThePicture) {
    it.run("set(f, 'Color', [0 0 1]);");
    const Ref patch = makePatch(), stray = makePatch();
    addPatchTo(patch.get(), {QKV_getFigurePeer(windowOf("f")), 1, 3, 2, 2});
    // Values beyond the integer range, a NaN and a negative extent must neither upset the capture
    // nor paint over the corner compared below.
    addPatchTo(stray.get(), {QKV_getFigurePeer(windowOf("f")), 1e9, double(NAN), 1e300, -5});
    EXPECT_EQ(it.pixels("f").part(0, 0, 4, 4).drawnWith({{0x0000ff, '.'}, {0xff0000, '#'}}),
              "....\n"
              ".##.\n"
              ".##.\n"
              "....\n");

    // One column of the screen: nothing, a bar, the canvas.
    addPatchAsBar(stray.get(), {QKV_getFigurePeer(windowOf("f")), 1});
    zkrect place;
    wm_GetWindowRect(windowOf("f"), &place);
    // The order is top, left, bottom, right, which gives three rows of one pixel: two above the
    // window and its first one.
    const zkrect column = {place.top - 2, place.left, place.top + 1, place.left + 1};
    // Three rows in three colour planes need 9 bytes. The filler 7 would show up in the comparison
    // if a byte were left unwritten.
    std::vector<uint8_t> planes(9, 7);
    GetframeJava(&column, planes.data());
    // The planes follow one another as red, green and blue, so the rows read black, red for the
    // bar and blue for the canvas.
    EXPECT_EQ(planes, (std::vector<uint8_t>{0, 255, 0, 0, 0, 0, 0, 0, 255}));

    const dqCallFrame frame;
    dqArray_tag* image = nullptr;
    QKV_GetPrintImage(patch.get(), 3, 2, &image);
    // Width 3 and height 2 become 2 rows by 3 columns by 3 colours.
    EXPECT_EQ(std::vector(dqDims(image), dqDims(image) + 3), (std::vector{2, 3, 3}));
    EXPECT_EQ(dqFirstValue(image), 255);
    QKV_GetPrintImage(nullptr, 3, 2, &image);
    EXPECT_TRUE(dqHoldsNothing(image));
}

TEST_F(Frame, SimulatedEventGoesToAPeerThatTakesItAndElseToTheFigure) {
    static Method isFinished("com/tavrin/qv/peer/PeerEvent", "isFinished", "()Z");
    const Ref patch = makePatch(), type(xzjGetObjectClass(patch.get()));
    UI_EventRecord key(windowOf("f")), press(windowOf("f"));
    key.initializeKeyDown(jkey_to_ukey('Q'), 'q', 0);
    // The point 9, 299 counts from 0 at the top left. In a figure 300 high it becomes CurrentPoint
    // [10 1], from 9 + 1 and 300 - 299.
    press.initializeButtonDown(1, 9, 299, 0, false);
    const Ref taken(QKV_SimulateWindowEvent(windowOf("f"), patch.get(), &key));
    const Ref left(QKV_SimulateWindowEvent(windowOf("f"), patch.get(), &press));
    // The patch does not take the press, which therefore waits for the figure and is finished only
    // by the drawnow below.
    EXPECT_FALSE(isFinished(left.get()).toBool());
    it.run("drawnow");
    EXPECT_TRUE(isFinished(taken.get()).toBool() && isFinished(left.get()).toBool());
    EXPECT_EQ(xzjGetIntField(patch.get(), xzjGetField(type.get(), "keyCode", "I")), 'Q');
    // CurrentCharacter stays empty because the patch consumed the key, while the press did reach
    // the figure.
    EXPECT_EQ(it.value("{get(f, 'CurrentCharacter') get(f, 'CurrentPoint')}"), "{'' [10 1]}");
}

TEST_F(Frame, EditorFollowsEachDrawAndEndsAtAPress) {
    struct Editor : qv::TextEditor {
        GObject_tag* editedText(GObject_tag*) override { return text; }
        void start(GObject_tag*, const UI_EventRecord*, const UI_EventRecord*) override {}
        void update(GObject_tag*, qv::EditedString) override { ++updates; }
        // Dropping the text makes editedText return null, which both ends the editing and lets the
        // test see that stop was called.
        void stop(GObject_tag*) override { text = nullptr; }
        std::optional<std::string> typedText(GObject_tag*) override { return std::nullopt; }
        GObject_tag* text = nullptr;
        int updates = 0;
    } editor;
    editor.text = objectOf("text(0, 0, 'a')");
    // The global points at a local object, so it is reset before the test returns.
    qv::javaTextEditor = &editor;
    // The first drawnow draws with the editor active, and the second handles the posted click that
    // ends it. The number of draws is not fixed, hence the check for at least one update.
    it.run("drawnow; post(f, 'click', [5 5]); drawnow");
    qv::javaTextEditor = nullptr;
    EXPECT_GE(editor.updates, 1);
    EXPECT_FALSE(editor.text);
}

}  // namespace
