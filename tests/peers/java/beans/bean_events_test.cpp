/*
 * Follows events from Java objects to script callbacks. Setting a callback adds a Java listener.
 * An event fired from another thread waits until drawnow runs the callback, which can read the
 * event's data from the matching data property or take it as an argument. The tests change things
 * between firing and running: objects are deleted, indices are reused and callbacks are nested.
 * The last test converts Java arrays and event objects to host values directly.
 */
#include "peers/java/beans/bean_rows.h"
#include "platform/java/array_elements.h"
#include "platform/java/host_values.h"
#include "tests/peers/java/beans/bean_test.h"

namespace {

// A string and a function handle each need one listener, and an empty callback needs none. If Java
// refuses the listener, the property must stay empty, or it would show a callback that can never
// run.
TEST_F(Beans, ListenOnlyWhileACallbackIsSet) {
    for (const auto& [callback, listeners] : {std::pair{"'x = 1;'", 1}, {"@sin", 1}, {"''", 0}}) {
        it.run(std::string("set(b, 'TickCallback', ") + callback + ")");
        EXPECT_EQ(it.number("get(b, 'ListenerCount')"), listeners) << callback;
    }
    EXPECT_EQ(it.errorOf("set(b, 'ChangeCallback__', 'x = 1;')"),
              javaError("java.lang.IllegalStateException: no watchers"));
    EXPECT_EQ(it.value("get(b, 'ChangeCallback__')"), "''");

    // Deleting the wrapper must remove its listener from the Java object. The later get works
    // through a new wrapper of the same object and finds a count of 0.
    it.run("j = jnew('zevratest.Sample'); set(j, 'TickCallback', 'x = 1;'); delete(j);");
    EXPECT_EQ(it.number("get(j, 'ListenerCount')"), 0);
}

TEST_F(Beans, AnEventFromAnotherThreadRunsTheCallbackWithItsData) {
    it.run(
        "d = []; set(b, 'ChangeCallback', 'd = 0;', 'TickCallback', 'd = get(gcbo, ''TickCallbackData'');', 'Fire', "
        "5);");
    // The event is still waiting here, since set does not run callbacks.
    EXPECT_EQ(it.value("d"), "[]");
    it.run("drawnow");
    EXPECT_EQ(it.value("{d.a d.b d.flag d.color d.point d.names d.nothing d.source}"),
              it.value("{5 'text' true [1 0 0] [40000 2] ['ab'; 'cd'] [] b}"));
    EXPECT_EQ(it.value("get(d.box, 'Width')"), "3");
    // The data is there while the callback runs and is gone afterwards.
    EXPECT_EQ(it.value("get(b, 'TickCallbackData')"), "[]");

    it.run("d = []; set(b, 'TickCallback', @(h, e) set(h, 'Tag', get(e, 'Type')), 'Fire', 1); drawnow");
    EXPECT_EQ(it.value("get(b, 'Tag')"), "'zevratest.Sample$Tick'");
}

// The callback for event 1 calls drawnow, which runs event 2 inside it. The inner one appends 2
// first, and the outer one must then still find its own 1, which gives [2 1].
TEST_F(Beans, ANestedEventLeavesTheOuterOneItsData) {
    it.run(
        "seen = []; set(b, 'TickCallback', 'drawnow; d = get(b, ''TickCallbackData''); seen = [seen d.a]; d = [];');"
        "set(b, 'Fire', 1, 'Fire', 2); drawnow");
    EXPECT_EQ(it.value("seen"), "[2 1]");
}

TEST_F(Beans, AWaitingEventDoesNotReachTheNextOwnerOfItsIndex) {
    const int index = bean("b")->index;
    it.run(
        "ran = 0; set(b, 'TickCallback', 'ran = 1;', 'Fire', 1); delete(b);"
        "b = hcreate('sample', 'TickCallback', 'ran = 2;'); drawnow");
    // Without the same index for the new object, the test would prove nothing.
    ASSERT_EQ(bean("b")->index, index);
    EXPECT_EQ(it.value("ran"), "0");
}

// Two events are waiting. The first deletes the object, so the second must be dropped and runs
// stays at 1.
TEST_F(Beans, ACallbackMayDeleteItsObject) {
    it.run("runs = 0; set(b, 'TickCallback', 'runs = runs + 1; delete(b);', 'Fire', 1, 'Fire', 2); drawnow");
    EXPECT_EQ(it.value("[runs ishandle(b)]"), "[1 0]");
}

TEST_F(Beans, ASliderSendsItsChanges) {
    it.run(
        "seen = []; j = jnew('javax.swing.JSlider');"
        "set(j, 'StateChangedCallback', 'seen = [seen get(gcbo, ''Value'')];'); set(j, 'Value', 30); drawnow");
    EXPECT_EQ(it.value("seen"), "30");
}

// Clearing j would normally free the wrapper and its callback at the next drawnow. The placed
// component keeps it alive until c is deleted; h is a plain number and holds nothing.
TEST_F(Beans, APlacedComponentKeepsItsCallbacksWithoutAVariable) {
    it.run(
        "feature('JavaFrames', 1); j = jnew('javax.swing.JSlider'); c = jplace(j); feature('JavaFrames', 0);"
        "ran = 0; set(j, 'StateChangedCallback', 'ran = 1;'); h = double(j); j = []; drawnow;"
        "set(get(c, 'JavaPeer'), 'Value', 3); drawnow");
    EXPECT_EQ(it.value("ran"), "1");
    it.run("delete(c); drawnow; drawnow");
    EXPECT_FALSE(bean("h"));
}

TEST_F(Beans, ArraysAndNestedObjectsAreTakenApart) {
    static java::StaticMethod codeOf("com/tavrin/jqe/bean/ClassInfoServer", "codeOf", "(Ljava/lang/Class;)I");
    static java::Class ticks("zevratest/Sample$Tick");
    static java::Constructor newTick("zevratest/Sample$Tick", "(Ljava/lang/Object;I)V");
    const dqCallFrame frame;
    // Derives the type code from the object's own class and converts with it. The depth sets how
    // far nested objects are taken apart.
    const auto convert = [&](const java::Ref& object, int depth) {
        const int code = codeOf({java::Ref(xzjGetObjectClass(object.get()))}).toInt();
        return javaObjectToStruct(object.get(), BeanTypeCode(code), depth);
    };
    const auto written = [](const dqArray_tag* value) {
        std::string text;
        ioPrintCellArray(value, &text);
        return text;
    };
    // A matrix becomes a Java array of rows, and each row comes back as a column: [1 2; 3 4] gives
    // {[1; 2]; [3; 4]}.
    for (const auto& [value, back] : {std::pair{"{'a' 'bc'}", "{'a'; 'bc'}"}, {"[1 2; 3 4]", "{[1; 2]; [3; 4]}"}})
        EXPECT_EQ(written(convert(java::Ref(javaConvertZevraToClosestJavaObject(it.array(value))), 0)), it.value(back));

    // The null in the middle keeps its row, so the last Tick is still at index 2. Depth 1 also
    // turns the box inside a Tick into a struct.
    const dqArray_tag* structs = convert(java::makeObjectArray(ticks, 3,
                                                               [&](int i) {
                                                                   return i == 1 ? java::Ref() : newTick({"x", i});
                                                               }),
                                         1);
    ASSERT_EQ(dqRows(structs), 3);
    EXPECT_EQ(dqFirstValue(dqFieldAt(structs, 2, "a")), 2);
    EXPECT_EQ(dqFirstValue(dqFieldAt(dqFieldAt(structs, 0, "box"), 0, "height")), 4);
}

}  // namespace
