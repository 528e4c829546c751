// Making objects: what they start with, where they go, and what is left after an error.
#include "bridges/dictionary_bridge.h"
#include "object_model/object_ref.h"
#include "object_model/redraw.h"
#include "tests/bridges/listening.h"
#include "tests/object_model/test_classes.h"

// Checks how objects come into being: their first values, the parent they end up under, and what
// remains when creation fails or a callback steps in. Most tests make objects by script and
// compare values as the host prints them. The later ones look at class ids and nesting rules and
// walk a tree of finished objects. Each test deletes what it made, because the host and its root
// object are shared.
TEST(Creation, StartsWithFactoryValues) {
    TestHost& it = objectHost();
    it.run("b = testbox;");
    const struct {
        const char *property, *value;
    } cases[] = {
        {"Visible", "'on'"},
        {"Clipping", "'on'"},
        {"SelectionHighlight", "'on'"},
        {"HitTest", "'on'"},
        {"Interruptible", "'on'"},
        {"Serializable", "'on'"},
        {"HandleVisibility", "'on'"},
        {"BusyAction", "'queue'"},
        {"Selected", "'off'"},
        {"BeingDeleted", "'off'"},
        {"Type", "'testbox'"},
        {"Parent", "0"},
        {"UIContextMenu", "[]"},
        {"XLimInclude", "'on'"},
        {"Tag", "''"},
        {"UserData", "[]"},
        {"Width", "1"},
        {"Label", "'none'"},
        {"LimitsMode", "'auto'"},
    };
    for (const auto& c : cases) EXPECT_EQ(it.value("get(b, '" + std::string(c.property) + "')"), c.value) << c.property;
    GObject_tag* box = objectOf("b");
    // NaN marks limits that no data has set yet.
    EXPECT_TRUE(std::isnan(box->dataLimits.low(0)) && std::isnan(box->logDataLimits.high(4)));
    // In the object itself, no context menu is -1, where a script sees [].
    EXPECT_EQ(ggo_UIContextMenu(box), -1);
    it.run("delete(b)");
}

TEST(Creation, SettingsCountWhereverTheParentStands) {
    TestHost& it = objectHost();
    // Width is not given, so it comes from the default on the parent, 7. The given Label wins over
    // the default there.
    it.run(
        "b = testbox; set(b, 'DefaultTestitemWidth', 7, 'DefaultTestitemLabel', 'inherited');"
        "i = testitem('Parent', b, 'Label', 'given');");
    EXPECT_EQ(it.value("{get(i, 'Width') get(i, 'Label')}"), "{7 'given'}");
    EXPECT_EQ(it.value("get(i, 'Parent') == b"), "true");
    EXPECT_EQ(it.value("get(b, 'Children') == i"), "true");
    it.run("delete(b)");
    EXPECT_EQ(it.value("ishandle(i)"), "false");
}

TEST(Creation, LeavesNothingBehindAfterAnError) {
    TestHost& it = objectHost();
    it.run("b = testbox; dead = testbox; delete(dead);");
    // Taken after dead was deleted, so that any object left behind by a failed creation shows up
    // as a difference.
    const std::string before = it.value("get(0, 'Children')");
    const struct {
        const char* script;
        HostError error;
    } cases[] = {
        {"testbox('Nothing', 1)", {"ZEVRA:qv:propswch:FindObjFailed", "Invalid testbox property: 'Nothing'."}},
        {"testbox('Width')", {"ZEVRA:set:BadPVPair1", "Invalid parameter/value pair arguments"}},
        {"testbox('Parent', b, 'Width', -1)",
         {"ZEVRA:qv:set_chck:ExpectedFinitePositive", "Value must be finite and greater than zero"}},
        {"testbox('Parent', dead)", {"ZEVRA:qv:dt_conv:Matrix_to_HObject:BadHandle", "Invalid object handle"}},
    };
    for (const auto& c : cases) EXPECT_EQ(it.errorOf(c.script), c.error) << c.script;
    EXPECT_EQ(it.value("get(0, 'Children')"), before);
    // One of the cases names b as parent before its bad Width, so a half-made child would be found
    // here.
    EXPECT_EQ(it.value("get(b, 'Children')"), "[]");
    it.run("delete(b)");
}

TEST(Creation, FailsWhenAListenerDeletesTheParentItWasGoingTo) {
    TestHost& it = objectHost();
    // The line below names no parent and is to go into these axes.
    it.run("f = figure; a = axes;");
    QBClass* lines = qbdFindQVClass("line");
    // Destroys the axes as soon as LineWidth is set on the new line, before the line has been put
    // into them. Creation then has to fail with an invalid handle rather than use the parent that
    // is gone.
    FunctionListener deletesAxes([](QBEvent&) { qbdDestroyObject(objectOf("a")); });
    lines->addListener(lines->getProperty("LineWidth"), QBPropInfo::propertyPostSetEvent(), &deletesAxes);
    EXPECT_EQ(it.errorOf("line('LineWidth', 3)"),
              (HostError{"ZEVRA:qv:dt_conv:Matrix_to_HObject:BadHandle", "Invalid object handle"}));
    // The listener is a local object while the class lives on, so it must be taken off before the
    // test returns.
    lines->removeListener(lines->getProperty("LineWidth"), QBPropInfo::propertyPostSetEvent(), &deletesAxes);
    it.run("delete(f)");
}

TEST(Creation, GoesOnWhenCreateFcnDeletesTheObject) {
    TestHost& it = objectHost();
    // Creation still succeeds and returns a handle, but that handle is already dead.
    it.run("h = testbox('CreateFcn', 'delete(get(0, ''CallbackObject''))');");
    EXPECT_EQ(it.value("ishandle(h)"), "false");
}

TEST(Creation, ClassesGoWhereTheyBelong) {
    objectHost();
    const struct {
        int child, parent;
        bool allowed;
    } cases[] = {
        {FIGURE_object, ROOT_object, true},
        {AXES_object, ROOT_object, false},
        {AXES_object, FIGURE_object, true},
        {LINE_object, FIGURE_object, false},
        {LIGHT_object, AXES_object, true},
        {LIGHT_object, GROUP_object, false},
        {TRANSFORM_object, GROUP_object, true},
        {UIMENU_object, UICONTEXTMENU_object, true},
        {UIPANEL_object, FIGURE_object, true},
        {UIPANEL_object, UIPANEL_object, true},
        {LINE_object, UIPANEL_object, false},
        {UITOGGLETOOL_object, UITOOLBAR_object, true},
        {UISPLITTOOL_object, UISPLITTOOL_object, false},
        {LINE_object, LINE_object, false},
    };
    // The child comes first in the call, then the parent. The rule can depend on the pair: a
    // uipanel may hold another uipanel, but not a line.
    for (const auto& c : cases)
        EXPECT_EQ(goIsValidChildClass(c.child, c.parent), c.allowed)
            << utGetClassName(c.child) << " in " << utGetClassName(c.parent);
}

TEST(Classes, HaveIdsInTheirOrder) {
    objectHost();
    const int ids[] = {HObject_class,        GObject_class, FIGURE_object,       UIMENU_object,
                       AXES_object,          GROUP_object,  LINE_object,         TRANSFORM_object,
                       UICONTEXTMENU_object, ROOT_object,   UIVZOBADAPTER_object};
    // As the ids ascend, a first one that is not negative means that none is.
    EXPECT_TRUE(std::is_sorted(std::begin(ids), std::end(ids)) && ids[0] >= 0);
    EXPECT_FALSE(IsClassGraphicalComponent(AXES_object));
    EXPECT_TRUE(IsClassGraphicalComponent(GROUP_object));
    EXPECT_TRUE(IsClassGraphicalComponent(TRANSFORM_object));
    EXPECT_FALSE(IsClassGraphicalComponent(UICONTEXTMENU_object));
    EXPECT_TRUE(IsBuiltinGraphicsClass(UIGRIDCONTAINER_object));
    EXPECT_FALSE(IsBuiltinGraphicsClass(UIVZOBADAPTER_object));
}

TEST(Classes, WarnAboutMissingMethods) {
    TestHost& it = objectHost();
    it.run("b = testbox;");
    // Discards earlier warnings, so that only those of the next call are compared.
    it.takeWarnings();
    EXPECT_EQ(GO_GetTransformedData(objectOf("b"), 0, nullptr), nullptr);
    const std::vector<HostError> expected = {
        {"ZEVRA:qv:g_object:TransformFcnNotSet", "Transform fcn not set for testbox object"}};
    EXPECT_EQ(it.takeWarnings(), expected);
    it.run("delete(b)");
}

TEST(ObjectTree, VisitsEachNodeBeforeItsOwnAndSurvivesDeletions) {
    TestHost& it = objectHost();
    // a is made after b and therefore stands before it among the children of top.
    it.run(
        "top = testbox('Tag', 'top'); b = testbox('Parent', top, 'Tag', 'b'); a = testbox('Parent', top, 'Tag', 'a');"
        "testitem('Parent', a, 'Tag', 'a1'); testitem('Parent', b, 'Tag', 'b1');");
    std::string visited;
    auto note = [](GObject_tag* object, void* text, void*) {
        *static_cast<std::string*>(text) += object->tag + std::string(" ");
    };
    to_all_in_family_tree(objectOf("top"), note, &visited, nullptr);
    // The walk leaves out top itself and finishes the branch of a before it goes to b.
    EXPECT_EQ(visited, "a a1 b b1 ");

    visited.clear();
    auto deleteSecond = [](GObject_tag* object, void* text, void*) {
        *static_cast<std::string*>(text) += object->tag + std::string(" ");
        // Runs at each visit. b goes at the first one, so the check is needed when the walk
        // reaches a1.
        host().run("if ishandle(b), delete(b), end");
    };
    to_all_in_family_tree(objectOf("top"), deleteSecond, &visited, nullptr);
    // b was still to come when it was deleted together with b1, and the walk must reach neither.
    EXPECT_EQ(visited, "a a1 ");
    EXPECT_EQ(goGetRootAncestor(objectOf("a")), objectOf("0"));
    it.run("delete(top)");
}
