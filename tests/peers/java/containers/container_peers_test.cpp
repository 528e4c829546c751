// Containers with Swing panels: those of a figure that uses QV2 and is open in the layout tool.
#include "bridges/class_objects/wrapper.h"
#include "include/internal/ui_containers.h"
#include "object_model/graphics_object.h"
#include "platform/objects/dictionary/basic_types.h"
#include "tests/support/in_frame.h"
#include "tests/support/java_calls.h"

namespace {

// Pixels as 0xRRGGBB, for counting and drawing parts of pictures.
constexpr uint32_t red = 0xff0000, green = 0x00ff00, blue = 0x0000ff, white = 0xffffff;

// The figure g, of 40 by 30 pixels, is such a figure.
struct ContainerPeers : InFrame {
    void SetUp() override {
        InFrame::SetUp();
        it.run("g = figure('UseQV2', 'on', 'Position', [1 1 40 30], 'Color', 'k'); drawnow");
        // Having this property is what makes g count as open in the layout tool. The figure called
        // other in the first test lacks it and gets no panels.
        objectOf("g")->qbi->addInstanceProperty(new QBPropInfoTemplate("__FORGEFigure", IntDataType::getType()));
    }
    void TearDown() override {
        it.run("if ishandle(g), delete(g); end");  // the root does not list it
        InFrame::TearDown();
    }
    // Runs the script and returns the names of the listed Java methods it called, in order. Calls
    // to other methods are left out, so they do not disturb the comparison.
    std::string calls(const std::string& script) {
        return javaCallsOf(
            script, {"addComponent", "removeComponent", "setBackgroundColor", "setPosition", "setVisible",
                     "setHighlightColor", "setShadowColor", "setForegroundColor", "setBorderType", "setBorderWidth",
                     "setFont", "setTitlePosition", "setTitle", "setOpaque"});
    }
    HostPicture picture() {
        it.run("drawnow");
        return it.pixels("g");
    }
    bool hasPeer(const std::string& object) { return javaPeerOf(objectOf(object)); }
};

// The steps build on one another through c, p and j. addComponent comes last, so a panel has its
// properties before it is added. A Java container is sent Opaque but not Visible, so setting both
// gives one call.
TEST_F(ContainerPeers, AreSentTheirProperties) {
    it.run("other = figure('UseQV2', 'on'); drawnow");
    const std::pair<const char*, const char*> steps[] = {
        {"c = uicontainer(g);", "setBackgroundColor setPosition setVisible addComponent"},
        {"set(c, 'BackgroundColor', 'none', 'Visible', 'off')", "setBackgroundColor setVisible"},
        {"delete(c)", "removeComponent"},
        {"p = uipanel(g);",
         "setBackgroundColor setPosition setVisible setHighlightColor setShadowColor setForegroundColor setBorderType "
         "setBorderWidth setFont setTitlePosition setTitle addComponent"},
        {"j = uijavacontainer(g);", "setBackgroundColor setPosition setOpaque addComponent"},
        {"set(j, 'Visible', 'off', 'Opaque', 'on')", "setOpaque"},
        {"set(uipanel(other), 'Title', 'not in the layout tool')", ""},
    };
    for (const auto& [script, expected] : steps) EXPECT_EQ(calls(script), expected) << script;
    EXPECT_EQ(it.value("{get(p, 'JavaFrame') get(uipanel(f), 'JavaFrame')}"), "{'on' 'off'}");
}

// outer covers 10 * 10 = 100 pixels. inner starts in its ninth column and is 20 wide, but clipping
// leaves 2 columns of 3 rows, so 100 - 6 = 94 stay red. The innermost container has no background
// and must not cover anything.
TEST_F(ContainerPeers, NestClipAndMove) {
    it.run(
        "outer = uicontainer(g, 'Units', 'pixels', 'Position', [11 11 10 10], 'BackgroundColor', 'r');"
        "inner = uigridcontainer(outer, 'Units', 'pixels', 'Position', [9 1 20 3], 'BackgroundColor', 'g');"
        "uicontainer(inner, 'BackgroundColor', 'none');");
    EXPECT_EQ(picture().count(red), 94);
    EXPECT_EQ(picture().part(17, 16, 3, 4).drawnWith({{red, 'r'}, {green, 'g'}}), "rrr\nrgg\nrgg\nrgg\n");
    // In g itself inner is no longer clipped and shows 20 * 3 = 60 pixels, while outer is whole
    // again.
    it.run("set(inner, 'Parent', g)");
    EXPECT_EQ(std::pair(picture().count(red), picture().count(green)), std::pair(100, 60));
    // inner now lies over the lower half of outer, hiding 10 * 5 = 50 of its pixels.
    it.run("set(inner, 'Position', [11 11 10 5])");
    EXPECT_EQ(picture().count(red), 50) << "the newer one is in front";
}

// A panel is made when the container can be seen. inner is visible itself but gets none either
// while outer is hidden.
TEST_F(ContainerPeers, ComeWhenTheyAreShown) {
    it.run("outer = uipanel(g, 'Visible', 'off'); inner = uipanel(outer, 'BackgroundColor', 'r'); drawnow");
    EXPECT_FALSE(hasPeer("outer") || hasPeer("inner"));
    it.run("set(outer, 'Visible', 'on')");
    EXPECT_GT(picture().count(red), 0);
}

// The limits exist while the parent is a flow container. After the move to g, reading them must
// fail.
TEST_F(ContainerPeers, GiveLimitsToTheChildrenOfAFlow) {
    it.run("c = uicontainer(uiflowcontainer(g));");
    EXPECT_EQ(it.value("get(c, 'WidthLimits')"), "[2 Inf]");
    it.run("set(c, 'Parent', g)");
    EXPECT_NE(it.errorOf("get(c, 'WidthLimits')").text, "");
}

TEST_F(ContainerPeers, PaintBordersAndTitles) {
    it.run(
        "p = uipanel(g, 'BackgroundColor', 'w', 'HighlightColor', 'g', 'ShadowColor', 'b', 'ForegroundColor', 'r');");
    const std::pair<std::string, const char*> borders[] = {{"none", "..."},       {"etchedin", "sh."},
                                                           {"etchedout", "hs."},  {"beveledin", "s.."},
                                                           {"beveledout", "h.."}, {"line", "h.."}};
    // Looks at three pixels of the left edge, halfway down and away from the corners. Etched
    // borders show two lines there, the others one.
    for (const auto& [type, leftEdge] : borders) {
        it.run("set(p, 'BorderType', '" + type + "')");
        EXPECT_EQ(picture().part(0, 15, 3, 1).drawnWith({{white, '.'}, {green, 'h'}, {blue, 's'}}),
                  leftEdge + std::string("\n"))
            << type;
    }
    it.run("set(g, 'Position', [1 1 300 200]); set(p, 'FontSize', 30, 'Title', 'H', 'TitlePosition', 'rightbottom');");
    // Counts the red pixels of one H. Finding the same number in the lower right part shows that
    // the whole title is there.
    const int once = picture().count(red);
    EXPECT_GT(once, 0);
    EXPECT_EQ(picture().part(200, 130, 100, 70).count(red), once);
    // Two lines of H at the upper left must give twice as many red pixels, even with an enormous
    // border width.
    it.run("set(p, 'Title', ['H' char(10) 'H'], 'TitlePosition', 'lefttop', 'BorderWidth', 1e9);");
    EXPECT_EQ(picture().part(0, 0, 100, 130).count(red), 2 * once);
}

// The two changes and the deletion must give one event in total. The listener holds the address of
// the local count, and the container is deleted before count goes out of scope.
TEST_F(ContainerPeers, NotifyTheirWrapperOfTheirColor) {
    it.run("c = uicontainer(g);");
    int count = 0;
    goGetVZOWrapper(objectOf("c"))
        ->addEventListener(
            vzob::VZOInterface::getPostSetEvent(), [](auto, auto, void* counter) { ++*static_cast<int*>(counter); },
            &count);
    it.run("set(c, 'BackgroundColor', 'r'); set(c, 'BackgroundColor', 'none'); delete(c)");
    EXPECT_EQ(count, 1);
}

// A scene viewer that only notes its Parent.
struct Viewer : vzob::VZOClassInfo, vzob::VZOPackageInfo {
    struct Parent : vzob::VZOPropInfo {
        const char* getName() const override { return "Parent"; }
        vzob::VZODataTypePtr getDataType() const override { return vzob::VZODataTypePtr("any"); }
        int getSetAccess() const override { return 0; }
        vzob::VZOValue getValue(vzob::VZOInterface*) override { return {}; }
        // An empty value means no parent and is noted as null.
        void setValue(vzob::VZOInterface*, vzob::VZOValue value) override {
            parent = value.p ? omGetArrayElement(static_cast<dqArray_tag*>(value.p), 0).get() : nullptr;
        }
    };
    // The same type describes the package and the class, so the full name is viewer.viewer.
    const char* getName() const override { return "viewer"; }
    const char* getDescription() const override { return ""; }
    const char* getDetailedDescription() const override { return ""; }
    void build(vzob::VZOClassBuilder& builder) override { builder.addProperty(new Parent); }
    // Static, because the test has no access to the instance whose property is set.
    static inline vzob::VZOInterface* parent = nullptr;
};

// The viewer is attached while the container is hidden. Showing it sets Parent to the container's
// wrapper, and moving it to f, where containers have no panels, sets Parent to empty.
TEST_F(ContainerPeers, AreTheParentsOfTheirSceneViewers) {
    vzob::VZOPackage::addPackage(new Viewer);
    vzob::VZOPackage::getPackage("viewer")->addClass(new Viewer);
    it.run("c = uicontainer(g, 'Visible', 'off');");
    tmpGOSetSceneViewer(objectOf("c"),
                        vzoiToClass(vzob::VZOPackage::findClassByFullName("viewer.viewer"))->newInstance());
    it.run("set(c, 'Visible', 'on')");
    EXPECT_EQ(Viewer::parent, goGetVZOWrapper(objectOf("c")).get());
    it.run("set(c, 'Parent', f)");
    EXPECT_EQ(Viewer::parent, nullptr);
}

// The ResizeFcn deletes the panel or its whole figure while the new position is being applied,
// with nested children present. The round for p has to come first, because the one for g leaves no
// figure to build in.
TEST_F(ContainerPeers, MayBeDeletedWhileTheyChange) {
    for (const std::string doomed : {"p", "g"}) {
        it.run("p = uipanel(g, 'ResizeFcn', 'delete(" + doomed + ")'); uitable(uipanel(p));");
        it.run("set(p, 'Position', [0 0 0.5 0.5]); drawnow");
        EXPECT_EQ(it.number("ishandle(p)"), 0);
    }
}

}  // namespace
