// The commands get, set, ishandle, delete and reset, as scripts use them.
#include "object_model/gateways/gateways.h"
#include "platform/objects/dictionary.h"
#include "tests/object_model/test_classes.h"

namespace {

// Leaves a, b and p alive, while gone keeps the handle of an object that no longer exists, for the
// tests of bad handles. Only a gets a Width; b keeps the factory value 1.
constexpr const char* makeObjects =
    "a = testbox('Tag', 'first', 'Width', 3); b = testitem('Tag', 'second'); p = testplain; gone = testbox; "
    "delete(gone);";
constexpr const char* deleteObjects = "delete([a b p])";

struct BadCall {
    const char* script;
    HostError error;
};
// Compares identifier and message together. A call that raises nothing yields an empty HostError
// and so fails here too.
void expectErrors(TestHost& it, std::initializer_list<BadCall> calls) {
    for (const BadCall& call : calls) EXPECT_EQ(it.errorOf(call.script), call.error) << call.script;
}
const HostError tooManyInputs = {"ZEVRA:args:TooManyInputs", "Too many input arguments."};
const HostError notEnoughInputs = {"ZEVRA:args:NotEnoughInputs", "Not enough input arguments."};
const HostError tooManyOutputs = {"ZEVRA:args:TooManyOutputs", "Too many output arguments."};

}  // namespace

TEST(Get, ShapesItsResultAfterTheArguments) {
    TestHost& it = objectHost();
    it.run(makeObjects);
    // One object with a name as plain text gives the bare value. Several objects, or names in a
    // cell, give a cell with a row for each object and a column for each name: two objects and no
    // names make [2 0]. Names may be shortened and written in any case, as 'wid' shows.
    const struct {
        const char *expression, *value;
    } cases[] = {
        {"get(a, 'Tag')", "'first'"},
        {"get(a, {'Tag'})", "{'first'}"},
        {"get([a b], 'Tag')", "{'first'; 'second'}"},
        {"get([a b], {'Tag', 'Width'})", "{'first' 3; 'second' 1}"},
        {"get(a, 'wid')", "3"},
        {"size(get([a b], {}))", "[2 0]"},
        {"size(get([], 'Tag'))", "[0 0]"},
        {"class(get([], 'Tag'))", "'double'"},
        {"class(get([], {'Tag'}))", "'cell'"},
        {"size(get([a a]))", "[2 1]"},
    };
    for (const auto& c : cases) EXPECT_EQ(it.value(c.expression), c.value) << c.expression;
    // Without names the result is a struct array with one element for each handle. The same handle
    // may occur twice.
    it.run("all = get([a a]);");
    EXPECT_EQ(it.value("{all(2).Width all(1).Tag}"), "{3 'first'}");
    EXPECT_NE(it.printed("get(a)").find("Width"), std::string::npos);
    it.run(deleteObjects);
}

TEST(Get, RefusesBadArguments) {
    TestHost& it = objectHost();
    it.run(makeObjects);
    // The digit after BadHandle is not the position of the bad handle here: a cell gives 1, while
    // a deleted handle gives 2 even when it stands alone. Whether a result is asked for matters as
    // well: get([a b]) without one is refused as a vector, while x = get([a p]) gets as far as
    // comparing the types.
    expectErrors(
        it, {
                {"get", notEnoughInputs},
                {"get(a, 'Tag', 1)", tooManyInputs},
                {"[x y] = get(a);", tooManyOutputs},
                {"get({a}, 'Tag')", {"ZEVRA:get:BadHandle1", "Invalid handle"}},
                {"get(gone, 'Tag')", {"ZEVRA:get:BadHandle2", "Invalid handle"}},
                {"get([a 17.5], 'Tag')", {"ZEVRA:get:BadHandle2", "Invalid handle"}},
                {"get(a, '')", {"ZEVRA:get:BadPropertyName", "Invalid property name"}},
                {"get(a, {'Tag', 5})", {"ZEVRA:get:BadPropertyName", "Invalid property name"}},
                {"get(a, 5)", {"ZEVRA:get:BadPropertyName", "Invalid property name"}},
                {"x = get([a p]);", {"ZEVRA:get:ObjectsMustBeSameType", "Objects must all be of same type"}},
                {"get([a b])",
                 {"ZEVRA:get:VectorNotAllowed", "Vector of handles not permitted for get(H) with no left hand side"}},
                {"get(a, 'Nothing')", {"ZEVRA:qv:propswch:FindObjFailed", "Invalid testbox property: 'Nothing'."}},
            });
    it.run(deleteObjects);
}

TEST(Set, TakesNamesStructsAndCells) {
    TestHost& it = objectHost();
    it.run(makeObjects);
    // The rows run in order on the same two objects, so each expects what the earlier ones left.
    // After {6; 6}, setting only a to 7 gives {7; 6}, and the empty cells then change nothing. In
    // a cell of values, rows stand for objects and columns for names; a single row such as {4,
    // 'r'} serves all objects.
    const struct {
        const char *script, *widths, *tags;
    } cases[] = {
        {"set([a b], 'Width', 5, 'Tag', 'x')", "{5; 5}", "{'x'; 'x'}"},
        {"set([a b], struct('Width', 6, 'Tag', 'y'))", "{6; 6}", "{'y'; 'y'}"},
        {"set(a, 'Width', 7, struct('Tag', 'z'))", "{7; 6}", "{'z'; 'y'}"},
        {"set(a, {}, {})", "{7; 6}", "{'z'; 'y'}"},
        {"set([a b], {'Width', 'Tag'}, {1, 'p'; 2, 'q'})", "{1; 2}", "{'p'; 'q'}"},
        {"set([a b], {'Width', 'Tag'}, {4, 'r'}, 'Count', 1)", "{4; 4}", "{'r'; 'r'}"},
        {"set([], 'Width', 9)", "{4; 4}", "{'r'; 'r'}"},
        {"set(a, struct)", "{4; 4}", "{'r'; 'r'}"},
    };
    for (const auto& c : cases) {
        it.run(c.script);
        EXPECT_EQ(it.value("get([a b], 'Width')"), c.widths) << c.script;
        EXPECT_EQ(it.value("get([a b], 'Tag')"), c.tags) << c.script;
    }
    // A struct that follows a name is that property's value, not a list of further pairs, so Width
    // stays 4.
    it.run("set(a, 'UserData', struct('Width', 99))");
    it.run("kept = get(a, 'UserData');");
    EXPECT_EQ(it.value("{kept.Width get(a, 'Width')}"), "{99 4}");
    it.run(deleteObjects);
}

TEST(Set, RefusesBadArguments) {
    TestHost& it = objectHost();
    it.run(makeObjects);
    constexpr const char* badPairs = "Invalid parameter/value pair arguments";
    // An empty list of handles is refused only when set is asked for information; with a value it
    // does nothing, as the test above shows. The value cells fail on either dimension: three rows
    // for two objects, or one column for two names.
    expectErrors(
        it,
        {
            {"set", notEnoughInputs},
            {"[x y] = set(a);", tooManyOutputs},
            {"set(a, 5)", {"ZEVRA:set:BadPVPair1", badPairs}},
            {"set(a, 'Width', 1, 'Tag')", {"ZEVRA:set:BadPVPair1", badPairs}},
            {"set([a b], 'Width')",
             {"ZEVRA:set:BadHandleType", "Handle must be a scalar when using set to retrieve information"}},
            {"set([], 'Width')",
             {"ZEVRA:set:BadHandleType", "Handle must be a scalar when using set to retrieve information"}},
            {"set([a b])", {"ZEVRA:set:VectorNotAllowed", "Vector of handles not permitted for set(h)"}},
            {"set(a, {'Width', 'Tag'}, {1, 2, 3})",
             {"ZEVRA:set:PVPairSizeMismatch", "Size mismatch in Param Cell / Value Cell pair"}},
            {"set([a b], {'Width', 'Tag'}, {1, 'a'; 2, 'b'; 3, 'c'})",
             {"ZEVRA:set:ValueDimensionMustMatchVectoLength",
              "Value cell array handle dimension must match handle vector length"}},
            {"set([a b], {'Width', 'Tag'}, {1; 2})",
             {"ZEVRA:set:ExpectedMatchingPairs", "Value cell array must have one value for each property specified"}},
            {"set(a, {'Width', []}, {1, 2})",
             {"ZEVRA:set:EmptyCellsNotAllowed", "Empty cells not allowed in cell array of parameter names"}},
            {"set(a, 'Nothing', 1)", {"ZEVRA:qv:propswch:FindObjFailed", "Invalid testbox property: 'Nothing'."}},
            {"set(a, 'Type', 1)",
             {"ZEVRA:qv:propswch:FindObjFailed", "Attempt to modify read-only testbox property: 'Type'."}},
            {"set(a, 'DefaultTestitem', 1)",
             {"ZEVRA:qv:propswch:FindObjFailed", "Invalid testbox property: 'DefaultTestitem'."}},
        });
    EXPECT_NE(it.errorOf("set(gone, 'Width', 1)"), HostError{});
    // Width is still the 3 from makeObjects, so a refused call leaves no part of its work behind:
    // set(a, 'Width', 1, 'Tag') must notice the missing value before it applies the first pair.
    EXPECT_EQ(it.value("get(a, 'Width')"), "3");
    it.run(deleteObjects);
}

TEST(Set, TellsPossibleValues) {
    TestHost& it = objectHost();
    it.run(makeObjects);
    // A name without a value asks for the choices. A property without a fixed set of them prints a
    // sentence instead.
    EXPECT_EQ(it.value("set(a, 'Style')"), "{'solid'; 'dashed'}");
    it.run("all = set(a);");
    EXPECT_EQ(it.value("all.LimitsMode"), "{'auto'; 'manual'}");
    EXPECT_EQ(it.printed("set(a, 'UserData')"),
              "A testbox's \"UserData\" property does not have a fixed set of property values.\n");
    it.run(deleteObjects);
}

TEST(Set, GoesOnAfterAListenerDeletedTheNextObject) {
    TestHost& it = objectHost();
    // The same script runs with property errors on and off. Both times the work on a must be
    // completed; only the report about b differs.
    for (bool errors : {true, false}) {
        it.run(makeObjects);
        struct DeleteSecond : QBListener {
            // Runs in the middle of set, after a has its new Width and before set gets to b.
            bool eventFired(QBEvent*) override {
                host().run("if ishandle(b), delete(b), end");
                return true;
            }
        } listener;
        QBInterface* first = ggo_qbi(objectOf("a"));
        first->addListener(first->getProperty("Width"), QBPropInfo::propertyPostSetEvent(), &listener);
        goSetPropertyErrorsEnabled(errors);
        // The first set changes only Tag and so does not wake the listener. In the second, Width 8
        // on a deletes b, then a still gets its Tag 'last', and only then does set find that the
        // second handle is dead.
        const HostError error = it.errorOf("set([a b p], {'Tag'}, {'new'}); set([a b], 'Width', 8, 'Tag', 'last')");
        // The switch outlasts the call, so it goes back on before anything else runs.
        goSetPropertyErrorsEnabled(true);
        EXPECT_EQ(error, (errors ? HostError{"ZEVRA:set:BadHandle2", "Invalid handle"} : HostError{}));
        EXPECT_EQ(it.value("{get(a, 'Width') get(a, 'Tag') ishandle(b)}"), "{8 'last' false}");
        // The listener lives on the stack of this loop pass, so a, which refers to it, has to go
        // first.
        it.run("delete([a p])");
    }
}

TEST(Set, LeavesOutTheRestOfAnObjectThatDeletesItself) {
    TestHost& it = objectHost();
    it.run(makeObjects);
    struct DeleteSelf : QBListener {
        // Destroys the object whose property is being set. After each value set must look the
        // handle up again, since the object it was working on may be gone before 'Tag' is reached.
        bool eventFired(QBEvent* event) override {
            event->getSource()->destroy(QBDatabaseClient::getExternalClient());
            return true;
        }
    } listener;
    QBInterface* first = ggo_qbi(objectOf("a"));
    first->addListener(first->getProperty("Width"), QBPropInfo::propertyPostSetEvent(), &listener);
    EXPECT_EQ(it.errorOf("set(a, 'Width', 8, 'Tag', 'x')"), (HostError{"ZEVRA:set:BadHandle1", "Invalid handle"}));
    EXPECT_EQ(it.value("ishandle(a)"), "false");
    it.run("delete([b p])");
}

TEST(Ishandle, TestsEachElement) {
    TestHost& it = objectHost();
    it.run(makeObjects);
    // The result has the shape of the input. 0 counts as a handle because it is the root. Text is
    // tested character by character, so 'ab' gives two zeros.
    EXPECT_EQ(it.value("double(ishandle([a gone; 0 17.5]))"), "[1 0; 1 0]");
    EXPECT_EQ(it.value("{class(ishandle([])) size(ishandle([]))}"), "{'logical' [0 0]}");
    EXPECT_EQ(it.value("double(ishandle('ab'))"), "[0 0]");
    expectErrors(it, {{"ishandle", notEnoughInputs}, {"ishandle(a, b)", tooManyInputs}});
    it.run(deleteObjects);
}

TEST(Reset, BringsFactoryValuesBack) {
    TestHost& it = objectHost();
    it.run(makeObjects);
    // An empty list is accepted and does nothing. Width goes from 3 back to 1.
    it.run("reset(a); reset([])");
    EXPECT_EQ(it.value("get(a, 'Width')"), "1");
    expectErrors(it, {
                         {"reset", notEnoughInputs},
                         {"x = reset(a);", tooManyOutputs},
                         {"reset(gone)", {"ZEVRA:qv:dt_conv:Matrix_to_HObject:BadHandle", "Invalid object handle"}},
                     });
    it.run(deleteObjects);
}

TEST(SingleObject, IsReadAndSetByHandle) {
    TestHost& it = objectHost();
    it.run(makeObjects);
    dqCallFrame frame;
    const double a = it.number("a");
    // The set function returns 0 on success and 1 for a bad handle; the get function signals a bad
    // handle with a null pointer. Neither raises a script error here.
    EXPECT_EQ(gsDoQfxSet(a, "Width", dqMakeDouble(12)), 0);
    EXPECT_EQ(dqFirstValue(gsDoQfxGet(a, "Width")), 12);
    EXPECT_EQ(gsDoQfxSet(17.5, "Width", dqMakeDouble(12)), 1);
    EXPECT_EQ(gsDoQfxGet(17.5, "Width"), nullptr);
    EXPECT_NE(GO_Set(objectOf("a"), "DefaultTestitem", dqMakeDouble(1)), 0);
    it.run(deleteObjects);
}

TEST(HandleObjects, ServeLikeNumbers) {
    TestHost& it = objectHost();
    // The feature is off only while the objects are made and searched for. The variables keep
    // their handle objects after it is on again, so the later lines mix both kinds of handle.
    it.run(
        "feature('DoubleHandles', 0); h = testbox('Tag', 'x'); i = testitem('Parent', h); found = findobj(h); "
        "feature('DoubleHandles', 1);");
    EXPECT_EQ(it.value("{class(h) class(found) get(h, 'Tag') double(ishandle(h))}"),
              "{'handle.handle' 'handle.handle' 'x' 1}");
    // waitfor returns at once because reset has just brought Width to 1. Deleting h takes its
    // child i along, so both handles are dead afterwards.
    it.run(
        "set(h, 'Tag', 'y'); set(i, 'Parent', h); setappdata(h, 'a', 1); reset(h); waitfor(h, 'Width', 1); delete(h)");
    EXPECT_EQ(it.value("double([ishandle(h) ishandle(i)])"), "[0 0]");
    EXPECT_NE(it.errorOf("get(h, 'Tag')"), HostError{});
    EXPECT_EQ(it.errorOf("findobj(h)").text, "Invalid handle");
}
