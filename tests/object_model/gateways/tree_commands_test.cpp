// Commands on whole trees of objects: findobj, copyobj, waitfor, and the data that programs keep on objects.
#include "object_model/listeners/callbacks.h"
#include "tests/object_model/test_classes.h"

namespace {

// A tree of four: top holds b and a, and a holds a1. Since b is made before a, and newer children
// are listed first, searches return a and what is below it ahead of b.
class Tree : public testing::Test {
protected:
    Tree() {
        it.run(
            "top = testbox('Tag', 'top'); b = testitem('Parent', top, 'Tag', 'b'); a = testbox('Parent', top, 'Tag', "
            "'a', 'Width', 7);"
            "a1 = testitem('Parent', a, 'Tag', 'a1');");
    }
    // Deleting top removes everything below it; copies placed elsewhere are up to the test that
    // makes them.
    ~Tree() override { it.run("if ishandle(top), delete(top), end"); }
    void expectErrors(std::initializer_list<std::pair<const char*, HostError>> calls) {
        for (const auto& [script, error] : calls) EXPECT_EQ(it.errorOf(script), error) << script;
    }
    // Initialized before the constructor's body runs, which already uses it.
    TestHost& it = objectHost();
};

}  // namespace

TEST_F(Tree, IsSearched) {
    // Results come parent first, then each branch to its end. 'flat' looks only at the given
    // handles, and without any handle the search starts at the root, so 'FLAT' alone gives 0. The
    // last row counts the root and the four objects of the tree and allows for others.
    const struct {
        const char *expression, *value;
    } cases[] = {
        {"get(findobj(top), 'Tag')", "{'top'; 'a'; 'a1'; 'b'}"},
        {"get(findobj(top, 'flat'), 'Tag')", "'top'"},
        {"get(findobj([a b], 'Tag', 'a1'), 'Tag')", "'a1'"},
        {"findobj('Tag', 'a1') == a1", "true"},
        {"findobj('FLAT')", "0"},
        {"count(findobj(top, 'Tag', 'nobody'))", "0"},
        {"count(findobj(top, 'UserData', []))", "4"},
        {"count(findobj(top, 'CreateFcn', ''))", "4"},
        {"count(findobj(top, 'UserData', 3))", "0"},
        {"count(findobj) >= 5", "true"},
    };
    for (const auto& c : cases) EXPECT_EQ(it.value(c.expression), c.value) << c.expression;
    EXPECT_EQ(it.errorOf("[x y] = findobj(top);").identifier, "ZEVRA:args:TooManyOutputs");
}

TEST_F(Tree, IsCopiedWithAllBelowIt) {
    // The copy takes along the default for new children, which the Width of 9 below proves, but
    // not the child with Serializable off: only a1 is found under it. CreateFcn runs for the copy,
    // with gcbo naming the copy and not the source.
    it.run(
        "set(a, 'DefaultTestitemWidth', 9, 'CreateFcn', 'made = gcbo;', 'LimitsMode', 'auto');"
        "testitem('Parent', a, 'Tag', 'private', 'Serializable', 'off'); to = testbox; new = copyobj([a b], to);");
    EXPECT_EQ(it.value("get(get(to, 'Children'), 'Tag')"), "{'a'; 'b'}");
    EXPECT_EQ(it.value("{get(new, 'Tag') get(new(1), 'Width') get(new(1), 'LimitsMode')}"), "{{'a'; 'b'} 7 'auto'}");
    EXPECT_EQ(it.value("{made == new(1), get(get(new(1), 'Children'), 'Tag')}"), "{true 'a1'}");
    EXPECT_EQ(it.value("get(testitem('Parent', new(1)), 'Width')"), "9");
    // One object and two parents give one copy under each.
    EXPECT_EQ(it.value("get(copyobj(b, [to top]), 'Parent')"), it.value("{to; top}"));
    it.run("delete(to)");
}

TEST_F(Tree, IsCopiedIntoItself) {
    // The target lies inside the source, so the copy must not take in itself while it grows: 4
    // objects become 8.
    it.run("inner = copyobj(top, a);");
    EXPECT_EQ(it.value("get(findobj(inner), 'Tag')"), "{'top'; 'a'; 'a1'; 'b'}");
    EXPECT_EQ(it.value("count(findobj(top))"), "8");
}

TEST_F(Tree, IsCopiedByItsOwnDeleteFunction) {
    // The delete function clears itself first, or the copy would inherit it and copy itself again
    // on its own deletion. a1 must still be there while the function runs.
    it.run("set(a, 'DeleteFcn', 'set(a, ''DeleteFcn'', []), copy = copyobj(a, top);'); delete(a)");
    EXPECT_EQ(it.value("get(findobj(copy), 'Tag')"), "{'a'; 'a1'}");
}

TEST_F(Tree, IsNotCopiedWithBadArguments) {
    EXPECT_EQ(it.value("copyobj([], top)"), "[]");
    // Here the digit after BadHandle names the argument: 1 for the objects, 2 for the parents. The
    // digits in brackets in the last message are positions in the lists, so the root is the second
    // object.
    expectErrors({
        {"copyobj(a)", {"ZEVRA:args:NotEnoughInputs", "Not enough input arguments."}},
        {"copyobj([a b], [a b top])",
         {"ZEVRA:qv:g_object:MatrixDimensionMismatch", "Matrix sizes must match when both arguments are not scalar"}},
        {"copyobj([a 17.5], top)", {"ZEVRA:qv:g_object:BadHandle1", "Invalid handle"}},
        {"copyobj(a, 17.5)", {"ZEVRA:qv:g_object:BadHandle2", "Invalid handle"}},
        {"copyobj([a 0], top)",
         {"ZEVRA:qv:g_object:ObjectCannotBeChild", "Object root[2] can not be a child of parent testbox[1]"}},
    });
    // In [a 17.5] and [a 0] the first object is good, yet no copy of it may remain.
    EXPECT_EQ(it.value("count(findobj(top))"), "4");
}

TEST_F(Tree, IsWaitedFor) {
    // What happens while a command waits: an event runs a script.
    static const char* script;
    // The callback cannot capture anything, so it finds its script through the static variable.
    // The event is registered only once.
    static const int event = svWS_CreateUserEvent([](intptr_t) { host().run(script); });
    // The rows build on each other: the third returns at once because the second left Tag at 'x'.
    // Without a value, waitfor ends when the property is set at all. Once a is deleted,
    // a(ishandle(a)) is empty and the result is [].
    const struct {
        const char *wait, *meanwhile, *result;
    } cases[] = {
        {"waitfor(a, 'UserData', [])", "", "'a'"},
        {"waitfor(a, 'Tag', 'x')", "set(a, 'Tag', 'x')", "'x'"},
        {"waitfor(a, 'Tag', 'x')", "", "'x'"},
        {"waitfor(a, 'Tag')", "set(a, 'Tag', 'y')", "'y'"},
        {"waitfor(a, 'Width', 3)", "delete(a)", "[]"},
        {"waitfor(b)", "delete(b)", "[]"},
        {"waitfor(17.5)", "", "[]"},
    };
    for (const auto& c : cases) {
        script = c.meanwhile;
        // Posted before the wait begins, so that it is handled during the wait. Rows without a
        // script post nothing, and their wait has to end by itself.
        if (*script) svWS_PostUserEvent(event, 0);
        it.run(c.wait);
        EXPECT_EQ(it.value("get(a(ishandle(a)), 'Tag')"), c.result) << c.wait;
    }
    expectErrors({
        {"waitfor(top, 'Nothing')", {"ZEVRA:waitfor:BadProperty1", "Invalid property"}},
        {"waitfor", {"ZEVRA:args:NotEnoughInputs", "Not enough input arguments."}},
        {"x = waitfor(top);", {"ZEVRA:args:TooManyOutputs", "Too many output arguments."}},
    });
    EXPECT_EQ(it.errorOf("waitfor(top, 'Width', {1})").identifier, "ZEVRA:waitfor:ArrayConversionFailed");
}

TEST_F(Tree, LetsCallbacksRunWhileOneWaits) {
    // The callback of a waits for a Tag that only the callback of b sets. Although a is not
    // interruptible, the other callback must get its turn during the wait, or neither would
    // finish.
    it.run(
        "set(b, 'CreateFcn', 'set(a, ''Tag'', ''done'')'); set(a, 'Interruptible', 'off', 'CreateFcn', 'waitfor(a, "
        "''Tag'', ''done''); after = 1;');");
    auto queueCreateFcn = [](GObject_tag* o) {
        goQueueCallback(o, o->createFcn, "CreateFcn", nullptr, nullptr, nullptr, nullptr);
    };
    static GObject_tag* second;
    second = objectOf("b");
    // The event function takes only an integer and captures nothing, so the lambda travels as a
    // function pointer in that integer and the object in a static variable. It is posted before
    // a's callback starts to wait.
    svWS_PostUserEvent(
        svWS_CreateUserEvent([](intptr_t run) { reinterpret_cast<void (*)(GObject_tag*)>(run)(second); }),
        reinterpret_cast<intptr_t>(+queueCreateFcn));
    queueCreateFcn(objectOf("a"));
    EXPECT_EQ(it.value("{after get(a, 'Tag')}"), "{1 'done'}");
}

TEST_F(Tree, IsNoLongerWaitedForAfterAnInterrupt) {
    // The interrupt arrives during the wait and ends it with an error, while the object stays.
    svWS_PostUserEvent(svWS_CreateUserEvent([](intptr_t) { utSetInterruptPending(1); }), 0);
    EXPECT_EQ(it.errorOf("waitfor(a)").text, "Interrupted by the user");
    EXPECT_EQ(it.value("ishandle(a)"), "true");
}

TEST_F(Tree, KeepsDataOfPrograms) {
    // before is a snapshot: setting 'one' to 3 later does not change its [1 2].
    it.run("setappdata(a, 'one', [1 2]); before = getappdata(a); setappdata(a, 'two', 'x'); setappdata(a, 'one', 3);");
    const struct {
        const char *expression, *value;
    } cases[] = {
        {"getappdata(a, 'one')", "3"},
        {"before.one", "[1 2]"},
        {"fields(getappdata(a))", "{'one'; 'two'}"},
        {"getappdata(a, 'missing')", "[]"},
        {"double([isappdata(a, 'one') isappdata(a, 'missing') isappdata(b, 'one')])", "[1 0 0]"},
    };
    for (const auto& c : cases) EXPECT_EQ(it.value(c.expression), c.value) << c.expression;
    // struct('z', {}) has the field z but no elements, so setappdata has to create the element
    // before it can store the 2.
    it.run(
        "rmappdata(a, 'one'); setappdata(b, 'z', 1); set(b, 'ApplicationData', struct('z', {})); setappdata(b, 'z', "
        "2);");
    EXPECT_EQ(it.value("{double(isappdata(a, 'one')) getappdata(b, 'z')}"), "{0 2}");
    // A name of exactly 64 characters is already refused.
    const std::string longName(64, 'n');
    // The joined isappdata script is a temporary string. It lives until this whole statement ends,
    // so the pointer in the list stays valid during the call.
    expectErrors({
        {"rmappdata(a, 'missing')",
         {"ZEVRA:Plexiview:Appdata:InvalidName", "The specified string name does not exist in the appdata"}},
        {"getappdata(a, 5)", {"ZEVRA:Plexiview:Appdata:InvalidName", "Second argument must be a string"}},
        {("isappdata(a, '" + longName + "')").c_str(),
         {"ZEVRA:Plexiview:Appdata:LongName",
          "The length of the specified string name exceeds the maximum limit of 64"}},
        {"setappdata(a, 'x')", {"ZEVRA:args:NotEnoughInputs", "Not enough input arguments."}},
        {"getappdata(a, 'x', 1)", {"ZEVRA:args:TooManyInputs", "Too many input arguments."}},
    });
}
