// Objects that are deleted, moved and put in another order, with callbacks that interfere.
#include "object_model/object_deletion.h"
#include "platform/objects/dictionary.h"
#include "tests/object_model/test_classes.h"

namespace {

// top with three children in the order a, b, c, and c1 below c.
class Family : public testing::Test {
protected:
    // The children are made in the order c, b, a because each new one goes to the front. c1 has
    // the tag d, so that seen shows it as a single letter. Every DeleteFcn appends the tag of its
    // own object, which makes seen a record of who was told and when.
    Family() {
        it.run(
            "seen = ''; top = testbox('Tag', 'top'); c = testbox('Parent', top, 'Tag', 'c'); b = testbox('Parent', "
            "top, 'Tag', 'b');"
            "a = testbox('Parent', top, 'Tag', 'a'); c1 = testbox('Parent', c, 'Tag', 'd');"
            "set([top a b c c1], 'DeleteFcn', 'seen = [seen get(gcbo, ''Tag'')];');");
    }
    ~Family() override { it.run("for h = [top a b c c1], if ishandle(h), delete(h), end, end"); }
    // One flag each for top, a, b, c and c1, in that order: [1 0 0 1 1] means that a and b are
    // gone.
    std::string alive() { return it.value("double(ishandle([top a b c c1]))"); }
    std::string order() { return it.value("get(get(top, 'Children'), 'Tag')"); }

    TestHost& it = objectHost();
};

}  // namespace

TEST_F(Family, GoesFromTheTopDownEachTellingOnce) {
    it.run("delete(top)");
    // An object is told before its children, and these in their order, with c1 right after its
    // parent c.
    EXPECT_EQ(it.value("seen"), "'topabcd'");
    EXPECT_EQ(alive(), "[0 0 0 0 0]");
}

TEST_F(Family, SurvivesWhatDeleteFunctionsDelete) {
    const struct {
        const char *script, *alive;
    } cases[] = {
        {"set(a, 'DeleteFcn', 'delete(b)'); delete(a)", "[1 0 0 1 1]"},  // a sibling
        {"set(c, 'DeleteFcn', 'delete(c)'); delete(c)", "[1 0 0 0 0]"},  // itself
    };
    // The second case goes on with what the first has left, so a and b are already dead there.
    // Deleting c again from its own DeleteFcn does no harm, and c1 goes with it.
    for (const auto& c : cases) {
        it.run(c.script);
        EXPECT_EQ(alive(), c.alive) << c.script;
    }
}

TEST_F(Family, SurvivesADeleteFunctionThatDeletesTheParent) {
    // When its function runs, b is already marked as being deleted, which writes on. Deleting top
    // then tells top, a, c and c1, but not b a second time.
    it.run("set(b, 'DeleteFcn', 'seen = [seen get(b, ''BeingDeleted'')]; delete(top)'); delete(b)");
    EXPECT_EQ(alive(), "[0 0 0 0 0]");
    EXPECT_EQ(it.value("seen"), "'ontopacd'");
}

TEST_F(Family, SurvivesADeleteFunctionThatDeletesTheRestOfTheVector) {
    // By the time delete comes to b and c, their handles are dead, and it has to pass over them
    // without an error.
    it.run("set(a, 'DeleteFcn', 'delete([b c])'); delete([a b c])");
    EXPECT_EQ(alive(), "[1 0 0 0 0]");
}

TEST_F(Family, EndsAlthoughADeleteFunctionMakesNewChildren) {
    it.takeWarnings();
    // Each new child carries the same DeleteFcn and would make yet another when it is deleted.
    // Only a limit ends this: the remaining DeleteFcns are removed, with a warning.
    it.run("again = 'testbox(''Parent'', top, ''DeleteFcn'', again);'; set(a, 'DeleteFcn', again); delete(top)");
    EXPECT_EQ(alive(), "[0 0 0 0 0]");
    const std::vector<HostError> expected = {{"ZEVRA:qv:g_object:TooManyObjectsCreatedWhileDeletingChildren",
                                              "Too many objects created while deleting testbox children;\nremoving "
                                              "DeleteFcn of all descendants to prevent infinite loop"}};
    EXPECT_EQ(it.takeWarnings(), expected);
}

TEST_F(Family, RefusesToLoseItsRoot) {
    EXPECT_EQ(it.errorOf("delete(0)"),
              (HostError{"ZEVRA:qv:qbd_interface:CannotDelete", "Root object may not be deleted"}));
    EXPECT_EQ(it.errorOf("x = delete(a);").identifier, "ZEVRA:args:TooManyOutputs");
    EXPECT_EQ(it.errorOf("delete").identifier, "ZEVRA:args:NotEnoughInputs");
}

TEST_F(Family, TakesANewOrder) {
    const struct {
        const char *children, *order;
    } cases[] = {
        {"flipud(get(top, 'Children'))", "{'c'; 'b'; 'a'}"},
        {"[b c a]", "{'b'; 'c'; 'a'}"},
        {"[a b a c b]", "{'a'; 'b'; 'c'}"},  // named twice: the first place counts
    };
    // Each order starts from the one before. In [a b a c b] the second a and the second b are
    // ignored, which leaves a, b, c.
    for (const auto& c : cases) {
        it.run("set(top, 'Children', " + std::string(c.children) + ")");
        EXPECT_EQ(order(), c.order) << c.children;
    }
    const HostError notItself = {"ZEVRA:qv:g_object:BadChildren",
                                 "Children may only be set to a permutation of itself"};
    // A missing child, a grandchild in place of a child, a number that is no handle and a cell
    // array all get the same refusal.
    for (const char* children : {"[a b]", "[a b c1]", "[a b 17.5]", "{a b c}"})
        EXPECT_EQ(it.errorOf("set(top, 'Children', " + std::string(children) + ")"), notItself) << children;
}

TEST_F(Family, ShowsOnlyVisibleChildren) {
    it.run("set(b, 'HandleVisibility', 'off')");
    EXPECT_EQ(order(), "{'a'; 'c'}");
    // The hidden b need not be named, so two handles are a complete order here. Once visible
    // again, b stands in front of them.
    it.run("set(top, 'Children', [c a])");
    it.run("set(b, 'HandleVisibility', 'on')");
    EXPECT_EQ(order(), "{'b'; 'c'; 'a'}");
    // With 'callback', b is listed only while a callback runs. The DeleteFcn of a sees b, c and a
    // itself, which is still in the list, hence 3. Afterwards only c is left to see.
    it.run(
        "set(b, 'HandleVisibility', 'callback'); set(a, 'DeleteFcn', 'during = get(top, ''Children'');'); delete(a)");
    EXPECT_EQ(it.value("{count(during) count(get(top, 'Children'))}"), "{3 1}");
}

TEST_F(Family, MovesToOtherParentsButNeverIntoItself) {
    it.run("set(top, 'DefaultTestitemWidth', 5); set(c1, 'Parent', a)");
    EXPECT_EQ(it.value("{get(c1, 'Parent') == a, count(get(c, 'Children'))}"), "{true 0}");
    // Away from top, a and c1 have no default above them, so a new item gets the factory width 1.
    // Back under top it finds the 5 again, because defaults are looked up through the current
    // parents.
    it.run("set(a, 'Parent', 0)");
    EXPECT_EQ(it.value("get(testitem('Parent', c1), 'Width')"), "1");
    it.run("set(a, 'Parent', top)");
    EXPECT_EQ(it.value("get(testitem('Parent', c1), 'Width')"), "5");

    const HostError refused = {"ZEVRA:qv:propswch:FindObjFailed", "Bad value for testbox property: 'Parent'."};
    // a below itself, or below its own descendant c1, would close the tree into a ring.
    EXPECT_EQ(it.errorOf("set(a, 'Parent', a)"), refused);
    EXPECT_EQ(it.errorOf("set(a, 'Parent', c1)"), refused);
    EXPECT_EQ(it.errorOf("set(a, 'Parent', 17.5)").identifier, "ZEVRA:qv:dt_conv:Matrix_to_HObject:BadHandle");
    EXPECT_EQ(it.errorOf("set(a, 'UIContextMenu', b)"),
              (HostError{"ZEVRA:qv:g_object:BadHandleType", "Handle must be a uicontextmenu"}));
}

TEST_F(Family, GoesWithAParentThatAListenerDeletesDuringTheMove) {
    struct DeleteParent : QBListener {
        bool eventFired(QBEvent* event) override {
            // The source is the new parent c, which is destroyed while a is still being moved into
            // it. As a already counts as its child, a goes too, along with c1, and only top and b
            // remain.
            event->getSource()->destroy(QBDatabaseClient::getExternalClient());
            return true;
        }
    } listener;
    QBInterface* newParent = ggo_qbi(objectOf("c"));
    newParent->addListener(newParent, QBInterface::objectChildAddedEvent(), &listener);
    it.run("set(a, 'Parent', c)");
    EXPECT_EQ(alive(), "[1 0 1 0 0]");
}
