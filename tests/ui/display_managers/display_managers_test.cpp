// What display managers are notified of and in which order, and the services that peers share.
#include "include/property_access.h"
#include "tests/ui/containers/container_test.h"
#include "tests/ui/recording_manager.h"
#include "ui/containers/flow_layout.h"
#include "ui/containers/uicontainer.h"
#include "ui/display_managers/cdata_pixels.h"
#include "ui/display_managers/container_display_manager.h"
#include "ui/display_managers/peer_life_cycle.h"

namespace {

// A container manager that writes its calls to the shared record and takes its layout from
// Strategy, so the real layout code runs while the calls are watched.
template <class Strategy>
class RecordingContainer final : public Recording<ContainerDisplayManager> {
public:
    using Recording::Recording;
    // The mark shows when the manager itself is destroyed, which must come after its last
    // unrender.
    ~RecordingContainer() override { recordCall("~"); }

    // Records first and then runs the inherited render, so calls caused by the rendering follow
    // this entry.
    void render(DisplayManager* parent) override {
        recordCall("render");
        Recording::render(parent);
    }
    void unrender(DisplayManager*) override { recordCall("unrender"); }
    // Claims a peer at all times, even after unrender, as no state is kept here.
    bool isRendered() const override { return true; }
    void layoutChanged() override { recordCall("layoutChanged"); }
    std::unique_ptr<ContainerDisplayManagerImpl> createLayoutImpl() override { return std::make_unique<Strategy>(); }
};

class DisplayManagers : public ContainerTest {
protected:
    // Returns only what the script caused, since earlier calls are dropped first.
    std::string callsOf(const std::string& script) {
        takeCalls();
        it.run(script);
        return takeCalls();
    }
    // Makes uipanels use the recording manager while the fixture exists. Other containers are not
    // covered, so the calls in these tests come from panels.
    const qv::DisplayManagerEntry panels{qv::Toolkit::native, &UIPANEL_object,
                                         qv::newManager<RecordingContainer<UIPanelDisplayManagerImpl>>};
};

TEST_F(DisplayManagers, AreToldOfEachChangeOnce) {
    it.run("c = uicontainer(f);");  // so that the hooks of the parent class are registered, too
    // The steps share p and c and depend on their order. A star marks a position change that came
    // from the container instead of the panel itself. Moving c without resizing it tells the panel
    // nothing. In the last step the ResizeFcn deletes the panel in the middle of its own set, and
    // layoutChanged must not follow.
    const std::pair<const char*, const char*> steps[] = {
        {"p = uipanel(f, 'Title', 'a');", "render parentChanged"},
        {"set(p, 'BackgroundColor', 'r')", "backgroundColorChanging backgroundColorChanged"},
        {"set(p, 'Title', 'b', 'BorderType', 'line', 'Visible', 'off')",
         "titleChanged borderTypeChanged visibleChanged"},
        {"set(p, 'FontUnits', 'pixels')", "fontChanged fontChanged"},
        {"set(p, 'Position', [0 0 0.5 1])", "positionChanging positionChanged layoutChanged"},
        {"set(p, 'Parent', c)", "parentChanging unrender render parentChanged"},
        {"set(c, 'Position', [0 0 1 0.5])", "positionChanged* layoutChanged"},
        {"set(c, 'Position', [0 0.5 1 0.5])", ""},
        {"set(p, 'ResizeFcn', 'delete(p)', 'Position', [0 0 1 1])",
         "positionChanging positionChanged unrender unrender ~"},
    };
    for (const auto& [script, calls] : steps) EXPECT_EQ(callsOf(script), calls) << script;
}

// The container c fills a fraction of the figure, the flow container follows c, and the last one
// is fixed at 9 by 9 pixels, so 'p' must not appear in the log. A parent announces its size before
// its child: 'cn'.
TEST_F(DisplayManagers, AnnounceEachNewSizeOnce) {
    it.run(
        "log = ''; c = uicontainer(f, 'ResizeFcn', 'log = [log ''c''];');"
        "uiflowcontainer(c, 'ResizeFcn', 'log = [log ''n''];');"
        "uicontainer(c, 'Units', 'pixels', 'Position', [1 1 9 9], 'ResizeFcn', 'log = [log ''p''];');");
    // A move or a change of units leaves the size alone and runs nothing. Once c is in pixels,
    // resizing the figure no longer reaches it either, until its own Position is set.
    const std::pair<const char*, const char*> steps[] = {
        {"set(f, 'Position', [10 10 400 200])", "'cn'"}, {"set(f, 'Position', [10 10 300 200])", "'cn'"},
        {"set(c, 'Position', [0.1 0 1 1])", "''"},       {"set(c, 'Units', 'pixels')", "''"},
        {"set(f, 'Position', [10 10 400 200])", "''"},   {"set(c, 'Position', [1 1 50 50])", "'cn'"},
    };
    for (const auto& [script, log] : steps) {
        // The log is emptied before the step, and drawnow lets pending resize functions run before
        // it is read.
        it.run(std::string("log = ''; ") + script + "; drawnow");
        EXPECT_EQ(it.value("log"), log) << script;
    }
    it.watch("c");
    // Throws away what was recorded so far, so that only the next resize is counted.
    it.takeEvents();
    it.run("set(c, 'Position', [1 1 60 50])");
    EXPECT_EQ(std::ranges::count(it.takeEvents(), "ResizeEvent"), 1);
}

TEST_F(DisplayManagers, AreNotNeeded) {
    // Registers panels without a manager, in place of the recording one, for the length of this
    // test.
    const qv::DisplayManagerEntry none(qv::Toolkit::native, &UIPANEL_object, nullptr);
    it.run("p = uipanel(f, 'Title', 'a'); set(p, 'Units', 'pixels'); reset(p); a = uicontrol(p); drawnow");
    EXPECT_EQ(getDisplayManager(object("p")), nullptr);
    // Without a manager there is no title object, and -1 stands for the missing handle.
    EXPECT_EQ(it.value("get(p, 'TitleHandle')"), "-1");
    EXPECT_EQ(it.errorOf("set(p, 'TitleHandle', a)").identifier, "ZEVRA:Uipanel:InvalidTitle");
}

TEST_F(DisplayManagers, ReadPropertiesByName) {
    // An enumerated property is read as the number of its enumerator.
    EXPECT_EQ(goGetInt(object("uiflowcontainer('FlowDirection', 'righttoleft')"), "FlowDirection"),
              int(qv::FlowDirection::rightToLeft));
    // A plain container gives 0 for the flow direction instead of an error.
    EXPECT_EQ(goGetInt(object("uicontainer"), "FlowDirection"), 0);
    EXPECT_EQ(goGetDouble(object("uigridcontainer('Margin', 9)"), "Margin"), 9);
}

// Does no drawing and counts as rendered exactly while its object is visible, so a test can choose
// through Visible which controls have a peer.
class RenderedControl final : public DisplayManager {
public:
    using DisplayManager::DisplayManager;
    void render(DisplayManager*) override {}
    void unrender(DisplayManager*) override {}
    bool isRendered() const override { return getObject()->visible; }
    void attachToObject(void*) override {}
};

// Newer children come first and containers are searched in place: first is 0, second inside c is 1
// and last is 2. The invisible control and the axes take no number.
TEST_F(DisplayManagers, CountThePeersBeforeAComponent) {
    it.run(
        "last = uicontrol(f); c = uicontainer(f); second = uicontrol(c); uicontrol(c, 'Visible', 'off'); axes;"
        "first = uicontrol(f); all = findobj(f, 'Type', 'uicontrol');");
    const dqArray_tag* all = it.array("all");
    std::vector<std::pair<GObject_tag*, qv::DisplayManagerPtr>> own;
    for (const double handle : std::span(dqReals(all), dqCount(all))) {
        auto* control = static_cast<qv::UIObject*>(static_cast<GObject_tag*>(handle2pointer(handle)));
        // The manager is swapped directly in the field, and the one taken out is kept in own so
        // that it can be put back at the end.
        own.emplace_back(control, std::exchange(control->displayManager, qv::newManager<RenderedControl>(control)));
    }
    int expected = 0;
    for (const char* control : {"first", "second", "last"}) {
        bool found = false;
        EXPECT_EQ(getUIComponentPeerIndex(object(control), &found), expected++) << control;
        EXPECT_TRUE(found) << control;
    }
    // Gives each control its own manager back before the fixture is torn down.
    for (auto& [control, manager] : own) setDisplayManager(control, std::move(manager));
}

TEST_F(DisplayManagers, TreatContainersAsPeersOnlyWithQV2) {
    const struct {
        std::string useQV2;
        bool hasParentManager;
        int indexOfSecond;
        // The panel starts 100 pixels from the left and its top is 200 - 100 = 100 pixels down.
        // With QV2 the place is relative to it: 110 - 100 = 10 and 170 - 100 = 70. Without, it
        // stays relative to the window.
        std::array<double, 4> position;
    } cases[] = {{"off", false, 0, {110, 170, 30, 20}}, {"on", true, 1, {10, 70, 30, 20}}};
    for (const auto& c : cases) {
        SCOPED_TRACE("UseQV2 " + c.useQV2);
        it.run("g = figure('Position', [1 1 300 200], 'UseQV2', '" + c.useQV2 +
               "'); p = uipanel(g, 'Units', 'pixels', 'Position', [101 1 200 100]);"
               "second = uicontrol(p); first = uipanel(p); drawnow");
        EXPECT_EQ(getParentDisplayManager(object("second")),
                  c.hasParentManager ? getDisplayManager(object("p")) : nullptr);
        bool found = false;
        // The inner panel is newer than the control, so with QV2 it counts as a peer and pushes
        // the index from 0 to 1.
        EXPECT_EQ(getUIComponentPeerIndex(object("second"), &found), c.indexOfSecond);
        zkrect rect = {150, 110, 170, 140};
        std::array<double, 4> position;
        pixelRectToPositionVector(object("second"), &rect, position.data(), true);
        EXPECT_EQ(position, c.position);
        it.run("set(p, 'Visible', 'off')");
        // With QV2 a panel inside a hidden panel may still be rendered; otherwise the hidden
        // parent rules it out.
        EXPECT_EQ(GO_OkToRender(object("first"), CHECK_SILENTLY), c.useQV2 == "on");
    }
}

TEST_F(DisplayManagers, ConvertCData) {
    using Pixels = std::vector<uint32_t>;
    // The array has one row and two pixels: (1, 0.5, 0) and black. The copy called holed has NaN
    // in the red of the second.
    it.run("rgb = zeros(1, 2, 3); rgb(1, 1, 1) = 1; rgb(1, 1, 2) = 0.5; holed = rgb; holed(1, 2, 1) = NaN;");
    // The alpha byte comes first. 0.5 * 255 = 127.5 is cut to 0x7f, and a pixel with a NaN becomes
    // 0, fully transparent.
    EXPECT_EQ(qv::packCData(it.array("holed")), (Pixels{0xffff7f00, 0}));
    // A matrix without colour planes gives greys. Pixels come out row by row, although the array
    // is stored by columns.
    EXPECT_EQ(qv::packCData(it.array("uint8([1 2; 3 4])")), (Pixels{0xff010101, 0xff020202, 0xff030303, 0xff040404}));
    EXPECT_EQ(qv::packCData(it.array("{1}")), Pixels{});

    dqArray_tag *whole = it.array("rgb"), *holed = it.array("holed");
    // Without a NaN the same array comes back, so it must not be freed as a new one; the result
    // for holed is a new array and is owned here.
    EXPECT_EQ(replaceNaNCDataWithFactoryColor(whole), whole);
    const ArrayPtr filled(replaceNaNCDataWithFactoryColor(holed));
    // Stored by columns, index 5 of a 1 by 2 by 3 array is the blue of the second pixel, and index
    // 1 is its red.
    EXPECT_EQ(dqReals(filled.get())[5], dqReals(it.array("get(0, 'FactoryUicontrolBackgroundColor')"))[2]);
    // The replacement went into the new array and left the input as it was.
    EXPECT_TRUE(std::isnan(dqReals(holed)[1]));
}

// The rectangle lists top, left, bottom and right. The result is left 20, bottom edge 110, width
// 220 - 20 = 200 and height 110 - 10 = 100.
TEST(PeerPlaces, AreGivenFromTheBottomLeftCorner) {
    zkrect rect = {10, 20, 110, 220};
    std::array<double, 4> position;
    pixelRectToPositionVector(nullptr, &rect, position.data(), false);
    EXPECT_EQ(position, (std::array<double, 4>{20, 110, 200, 100}));
}

}  // namespace
