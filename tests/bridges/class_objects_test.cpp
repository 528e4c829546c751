// Wrappers of graphics objects in the class object system.

#include "bridges/class_objects/wrapper.h"
#include "bridges/dictionary_bridge.h"
#include "object_model/object_class.h"
#include "object_model/properties/class_property_map.h"
#include "tests/support/test_host.h"

using namespace vzob;

namespace {

// One object of every class that has wrappers; f is the figure.
const char* const makers[] = {"0",
                              "f",
                              "uimenu(f)",
                              "uicontextmenu('Parent', f)",
                              "uicontrol(f)",
                              "uitable('Parent', f)",
                              "uicontainer('Parent', f)",
                              "uijavacontainer('Parent', f)",
                              "uipanel('Parent', f, 'Title', 't')",
                              "uiflowcontainer('Parent', f)",
                              "uigridcontainer('Parent', f)",
                              "uitoolbar(f)",
                              "uipushtool(uitoolbar(f))",
                              "uisplittool(uitoolbar(f))",
                              "uitogglesplittool(uitoolbar(f))",
                              "uitoggletool(uitoolbar(f))"};

// Gives a test the figure f and its wrapper w. The switch UseQV2 belongs to the host and would
// outlast the test, so the destructor turns it off again. It also deletes f, so a test that
// deletes f itself calls start() afterwards.
struct Wrappers : testing::Test {
    Wrappers() { start(); }
    ~Wrappers() override { it.run("feature('UseQV2', 0); delete(f)"); }
    void start() { it.run("wrap = @(h) feature('QVtoVZO', h); f = figure('Position', [10 10 60 40]); w = wrap(f);"); }
    // Leads from a host expression for a handle to the object behind it, for checks that the host
    // language can't make.
    GObject_tag* object(const char* expression) {
        return static_cast<GObject_tag*>(handle2pointer(it.number(expression)));
    }
    TestHost& it = host();
};

// The class qv2.SceneViewer: it notes what it is given, lists `children`, and makes instances of itself.
std::string viewerLog, whileCreating;
// Null until a test sets it. The array stays with the host, and readers get shared copies.
dqArray_tag* children;

// One object is both a property and the conversion of its type. The constructor registers it for
// qv2.array, and since all instances convert alike, it doesn't matter which of them is asked.
struct ViewerProperty : VZOPropInfo, VZOTypeConversion {
    explicit ViewerProperty(const char* name) : name(name) {
        VZOTypeRepository::addConversion("any", "qv2.array", this);
    }
    const char* getName() const override { return name.c_str(); }
    VZODataTypePtr getDataType() const override { return VZODataTypePtr("qv2.array"); }
    int getSetAccess() const override { return 0; }
    VZOValue getValue(VZOInterface*) override { return {}; }
    // OpenGL arrives as a number in the value itself, the others as an array of wrappers, of which
    // the class of the first is noted. The log thus shows the order of the sets too.
    void setValue(VZOInterface*, VZOValue value) override {
        viewerLog += name == "OpenGL"
                         ? std::to_string(value.i)
                         : omGetArrayElement(static_cast<dqArray_tag*>(value.p), 0)->getClass()->getFullName();
    }
    // The value passed in is ignored. getValue returns an empty one, and the list that a reader
    // sees comes from here.
    VZOValue toGeneral(VZOValue) override { return {.p = dqCreateSharedCopy(children)}; }
    VZOValue toSpecific(VZOValue value) override { return value; }
    std::string name;
};

VZOInterfacePtr newViewer();

struct CreateViewer : VZOMethodBase {
    CreateViewer() : VZOMethodBase("SceneViewer", "createJavaSceneViewer", 0, "", nullptr) {}
    // The script runs before the instance exists, which lets a test change or delete objects in
    // the middle of the creation.
    void invoke(VZOClient*, int&, VZOValue* outputs, int, VZOValue*) override {
        inEvalCmd(whileCreating.c_str(), 0);
        outputs[0].p = qv::wrappers::arrayOf(newViewer());
    }
};

// One type describes both the package and the class, and newViewer() makes an instance for each.
// The name is kept as a pointer, so it must outlive the object, as string literals do.
struct ViewerInfo : VZOClassInfo, VZOPackageInfo {
    explicit ViewerInfo(const char* name) : name(name) {}
    const char* getName() const override { return name; }
    const char* getDescription() const override { return ""; }
    const char* getDetailedDescription() const override { return ""; }
    void build(VZOClassBuilder& builder) override {
        for (const char* property : {"Parent", "OpenGL", "Children"}) builder.addProperty(new ViewerProperty(property));
        builder.addMethod(new CreateViewer);
    }
    const char* name;
};

VZOInterfacePtr newViewer() {
    // The package and its class are registered on the first call and found again later. The
    // package has to come first, because the class is added to it.
    if (!VZOPackage::getPackage("qv2")) {
        VZOPackage::addPackage(new ViewerInfo("qv2"));
        VZOPackage::getPackage("qv2")->addClass(new ViewerInfo("SceneViewer"));
    }
    return vzoiToClass(VZOPackage::findClassByFullName("qv2.SceneViewer"))->newInstance();
}

}  // namespace

TEST_F(Wrappers, ReadWhatHandlesRead) {
    for (const std::string maker : makers) {
        it.run("h = " + maker + "; w = wrap(h);");
        for (const PropertyRecord* record : object("h")->propertyMap->records) {
            const std::string name = std::string("'") + record->name + "'";
            // The call inside the condition also stores byHandle, which the comparison below
            // needs. Properties that can't be read by handle are skipped, as there is nothing to
            // compare with.
            if (name == "'Parent'" || !it.errorOf("byHandle = get(h, " + name + ");").text.empty()) continue;
            const std::string direct = it.value("get(w, " + name + ")");
            if (it.number("count(byHandle)") == 0 && it.number("count(get(w, " + name + "))") == 0)
                continue;  // of any class
            EXPECT_EQ(direct, it.value("byHandle")) << maker << ' ' << name;
        }
    }
}

TEST_F(Wrappers, SurviveWrongValues) {
    // The last entries are variables rather than literals: h is the object itself, f its figure
    // and a an axes.
    const char* const values[] = {
        "[]", "'text'", "{1}", "-7", "NaN", "1e300", "[NaN 1e300 -1 0]", "[3 1]", "ones(2, 3)", "uint8(ones(2, 2, 2))",
        "0",  "h",      "f",   "a"};
    // Leaves out the root, the first maker: deleting f would not take away the values set on it.
    for (const std::string maker : std::span(makers).subspan(1)) {
        for (const std::string value : values) {
            // A new figure with an axes, a line and the object serves one value for all
            // properties, so wrong values pile up within a round but not beyond it.
            it.run("a = axes('Parent', f); line; h = " + maker + "; w = wrap(h); drawnow");
            for (const PropertyRecord* record : object("h")->propertyMap->records)
                it.errorOf(std::string("set(w, '") + record->name + "', " + value + ")");
            // Errors are allowed and ignored. What counts is that reading, drawing and a click get
            // through with whatever was stored.
            it.errorOf("set(f, 'Color', 'r'); all = get(h); pixels(f); post(f, 'click', [30 30]); drawnow");
            it.run("delete(f)");
            start();
        }
    }
}

TEST_F(Wrappers, StoreDirectlyButRefuseWhatIsUnsafe) {
    // Records the events of f. A set through the wrapper stores directly, so no 'set Name' may
    // turn up among them below.
    it.watch("f");
    it.run(
        "set(w, 'Name', 'direct', 'Colormap', single([1 0 0]), 'Color', 'none'); c = wrap(uicontrol(f)); g = figure;");
    EXPECT_EQ(it.value("get(f, {'Name' 'Colormap' 'Color'})"), "{'direct' [1 0 0] 'none'}");
    EXPECT_EQ(std::ranges::count(it.takeEvents(), "set Name"), 0);
    // The value must appear in the message as it is and not be taken for a format.
    EXPECT_EQ(it.errorOf("set(w, 'Visible', '%s')"), (HostError{"ZEVRA:qv:BadProp", "%s"}));
    EXPECT_EQ(it.errorOf("set(w, 'Visible', {})"), (HostError{"ZEVRA:qv:BadProp", "Error converting property value."}));
    // These would store something that the object can't work with, such as a figure as the current
    // axes or a control directly in the root. The texts may differ, so the identifier alone is
    // compared.
    for (const char* script : {"set(w, 'Visible', 'o')", "set(w, 'PointerShapeCData', 1)", "set(c, 'Parent', 0)",
                               "set(w, 'CurrentAxes', g)", "set(c, 'UIContextMenu', f)", "set(w, 'Color', 'no colour')",
                               "set(wrap(uitable('Parent', g)), 'BackgroundColor', ones(3, 3))",
                               "set(c, 'FontSize', -5)", "set(c, 'Position', [NaN 0 1 1])"})
        EXPECT_EQ(it.errorOf(script).identifier, "ZEVRA:qv:BadProp") << script;
    // Names of wrapper properties are matched with their case, so 'name' doesn't find Name.
    EXPECT_EQ(it.errorOf("get(w, 'name')").identifier, "ZEVRA:class:NoProperty");
    EXPECT_EQ(it.errorOf("set(w, 'BeingDeleted', 'on')").identifier, "ZEVRA:class:ReadOnlyProperty");
    // The loop above left a table in g, which has to go first for the count of 1 to mean the
    // control. The new parent must also drop the control from the children of f.
    it.run("delete(get(g, 'Children')); set(c, 'Parent', g)");
    EXPECT_EQ(it.value("{count(get(g, 'Children')) count(get(f, 'Children'))}"), "{1 0}");
    it.run("delete(g)");
}

TEST_F(Wrappers, StoreArraysInTheClassThatIsRead) {
    // The wrapper accepts other numeric classes, but drawing a custom pointer and get both need
    // double, so the arrays must be converted when they are stored.
    it.run("set(w, 'PointerShapeCData', uint8(ones(16, 16)), 'PointerShapeHotSpot', single([2 3]));");
    it.run("set(f, 'Pointer', 'custom'); drawnow");
    EXPECT_EQ(it.value("{class(get(f, 'PointerShapeCData')) get(f, 'PointerShapeHotSpot')}"), "{'double' [2 3]}");
}

TEST_F(Wrappers, AFigureSurvivesTheEndOfUseQV2) {
    // The figure gets its contents after the switch is turned off through its own wrapper, and
    // must then draw with both renderers.
    it.run("g = figure('UseQV2', 'on'); set(wrap(g), 'UseQV2', 'off'); surface([1 2; 3 4]); text(1, 1, 'a');");
    for (const std::string renderer : {"painters", "zbuffer"})
        EXPECT_EQ(it.errorOf("set(g, 'Renderer', '" + renderer + "'); drawnow").text, "") << renderer;
    it.run("delete(g)");
}

TEST_F(Wrappers, ConvertToHandlesOnlyWithTheSwitch) {
    // Without the switch a wrapper doesn't turn into a handle: it gives -1 as a number and an
    // empty parent.
    EXPECT_EQ(it.value("{double(w) get(w, 'Parent')}"), "{-1 []}");
    it.run("feature('UseQV2', 1);");
    EXPECT_EQ(it.value("{double(w) - f class(get(w, 'Parent')) size(get(wrap(0), 'Parent'))}"),
              "{0 'qflvzob.root' [0 0]}");
    // The type is compared without regard to case, so 'FIGURE' matches.
    EXPECT_EQ(it.value("double([isqvhandle(w) isqvhandle(w, 'FIGURE') isqvhandle(w, 'axes')])"), "[1 1 0]");
    // The variable old keeps a wrapper whose figure is gone. Writing to it must neither fail nor
    // reach the new figure that start() makes, so both names are read back empty.
    it.run("old = w; delete(f);");
    start();
    it.run("set(old, 'Name', 'nobody')");
    EXPECT_EQ(it.value("{double(isqvhandle(old)) feature('VZOtoQV', old) get(old, 'Name') get(f, 'Name')}"),
              "{0 -1 '' ''}");
}

TEST_F(Wrappers, LeadToTheirNeighbours) {
    // Asked with the wrapper itself, these give its outermost children, and an empty array while
    // it has none.
    EXPECT_EQ(it.value("size(getChildSiblingLeft(w, w))"), "[0 0]");
    // New children go to the front of the list, so the menu made first is the last one.
    it.run(
        "last = uimenu(f, 'Tag', 'last'); first = uicontrol(f, 'Tag', 'first'); tag = @(way, h) get(feature(way, h), "
        "'Tag'); set(f, 'Tag', 'f');");
    EXPECT_EQ(it.value("{get(getChildSiblingLeft(w, w), 'Tag') get(getChildSiblingRight(w, w), 'Tag')}"),
              "{'first' 'last'}");
    EXPECT_EQ(it.value("{tag('QVVZODown', f) tag('QVVZOLastDown', f) tag('QVVZORight', first) tag('QVVZOLeft', last) "
                       "tag('QVVZOUp', last)}"),
              "{'first' 'last' 'last' 'first' 'f'}");
    // Beyond the end of the row the result is empty and not an error.
    EXPECT_EQ(it.value("size(feature('QVVZOLeft', first))"), "[0 0]");
}

TEST_F(Wrappers, GetOneSceneViewer) {
    // The creating method is called on an existing instance, which the host gets as maker.
    inSetVariable("maker", qv::wrappers::arrayOf(newViewer()));
    it.run("c = uicontrol(f); v = getSceneViewer(w, maker);");
    // The second call finds the viewer of the first. It is a new object and not maker itself, and
    // a control, which can't hold one, gives none.
    EXPECT_EQ(it.value("double([v == getSceneViewer(w, maker) v == maker count(getSceneViewer(wrap(c), maker))])"),
              "[1 0 0]");
    // The parent was set first and OpenGL, as 1, after it. The second call has added nothing. This
    // must be read before the loop below, which makes more viewers and so adds to the log.
    EXPECT_EQ(viewerLog, "qflvzob.figure1");
    // The viewer takes its place in the tree of wrappers, to the right of the control that was
    // there before.
    EXPECT_EQ(getWrapperRight(goGetVZOWrapper(object("c")).get()).get(), omGetArrayElement(it.array("v"), 0).get());
    // Containers give one viewer, apart from the Java container, for which the comparison is false
    // and so 0 is expected.
    for (const std::string container :
         {"uicontainer", "uipanel", "uiflowcontainer", "uigridcontainer", "uijavacontainer"})
        EXPECT_EQ(it.number("count(getSceneViewer(wrap(" + container + "('Parent', f)), maker))"),
                  container != "uijavacontainer")
            << container;
    // The figure vanishes while its viewer is being made. The call must then return nothing
    // instead of attaching the viewer to a deleted figure.
    whileCreating = "delete(p)";
    it.run("p = figure; none = getSceneViewer(wrap(p), maker);");
    EXPECT_EQ(it.value("[count(none) double(ishandle(p))]"), "[0 0]");
}

TEST_F(Wrappers, NotifyOfChangesByHandle) {
    // Static because the listener has no captures and could not reach a local variable.
    static std::string notes;
    // Notes the name of the property and the number of elements in its new value: ones(2, 3) as
    // Colormap gives "Colormap6 ".
    const auto listen = [](VZOInterface*, VZOEventData* event, void*) {
        const auto& change = dynamic_cast<VZOPropertyEventData&>(*event);
        notes += VZOPropInfoPtrHelper::getObject(change.getProperty())->getName() +
                 std::to_string(dqCount(change.getNewValue())) + ' ';
        // With doomed set, the listener deletes the figure from inside its own notification, and
        // the set that caused it has to survive this.
        inEvalCmd("if doomed, delete(g); end", 0);
    };
    it.run("doomed = 0; g = figure('UseQV2', 'on');");
    for (const char* figure : {"f", "g"})
        goGetVZOWrapper(object(figure))->addEventListener(VZOInterface::getPostSetEvent(), listen, nullptr);
    it.run(
        "set([f g], 'Color', 'none', 'Colormap', ones(2, 3), 'Renderer', 'zbuffer'); doomed = 1; set(g, 'Color', 'r')");
    // Both figures have the listener, but Colormap is noted once: f was made without UseQV2. The
    // colour 'r' arrives already converted to its three components.
    EXPECT_EQ(notes, "Colormap6 Renderer1 Color3 ");
}

TEST_F(Wrappers, AnAdapterStandsForTheChildrenOfItsViewer) {
    it.run("feature('UseQV2', 1);");
    GObject_tag* adapter = qv::graphicsObjectOf(qbCallQConstructor(qbdFindQVClass("uivzobadapter"), 0, nullptr));
    adapter->qbi->releaseExternalReference();  // the constructor gave it to us
    // The constructor got no parent and must have taken the current figure. The rest depends on
    // this, so the test stops here if it fails.
    ASSERT_EQ(ggo_parent(adapter), object("f"));
    const VZOInterfacePtr viewer = newViewer();
    // Any address would do as a marker. It is compared at the end and must come through the
    // deletion unchanged.
    viewer->setInstanceData("handle", &viewerLog);
    goSetVZOWrapper(adapter, viewer);
    // The root is an easy child to recognise, since its handle is 0. In the children of f it must
    // appear in place of the adapter.
    children = it.array("wrap(0)");
    it.run("drawnow");
    EXPECT_EQ(it.value("get(f, 'Children')"), "0");
    it.run("delete(f)");
    start();
    // Deleting the figure deletes the viewer through its adapter. The reference held here keeps
    // the object itself alive, so it can still be asked.
    EXPECT_TRUE(viewer->isDeleted());
    EXPECT_EQ(viewer->getInstanceData("handle"), &viewerLog);
}
