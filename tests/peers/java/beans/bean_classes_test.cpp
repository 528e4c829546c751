/*
 * Exercises the registry behind hregister and hcreate: which names it accepts, what it refuses,
 * and what goes away when a class is cleared. Scripts run against the class and the object b that
 * the fixture sets up, and their values, errors and warnings are compared. A class can be cleared
 * once no objects of it exist, so the scripts delete objects first. Tests that expect warnings
 * must take them, since the fixture fails on leftovers.
 */
#include <malloc.h>

#include "include/java_beans.h"
#include "tests/peers/java/beans/bean_test.h"

namespace {

TEST_F(Beans, HregisterKnowsEveryClass) {
    EXPECT_EQ(it.value("{hregister('line') hregister('sample') hregister('Bean') hregister('nothing')}"),
              it.value("{true true true false}"));
    // Registering a name that is already known returns the id of the existing class.
    EXPECT_EQ(qvRegisterJavaClass("sample"), bean("b")->classId);
    // Clearing an unknown name is silent, which the fixture's TearDown needs after a test that has
    // removed 'sample' itself. The keywords are accepted in either case.
    it.run("hregister('nothing', 'clear'); hregister('java.util.Date', 'Bean'); hregister('java.util.Date', 'CLEAR');");
    EXPECT_EQ(it.value("hregister('java.util.Date')"), "false");
}

// For wrong argument counts, hcreate is expected to fail exactly as hregister does, so those
// expectations are obtained by calling hregister with no arguments and with five.
TEST_F(Beans, CommandsRejectBadArguments) {
    const std::pair<const char*, HostError> cases[] = {
        {"hregister('x', 'pea')", beanError("CannotCreateClass", "Don't know how to create a pea class")},
        {"hregister('sample', 'bean')",
         beanError("ClassAlreadyRegistered", "The class 'sample' is already registered")},
        {"hregister('line', 'clear')",
         beanError("CannotRemoveBuiltinClass", "Can not remove the built-in class 'line'")},
        {"hregister('Bean', 'clear')",
         beanError("CannotRemoveBuiltinClass", "Can not remove the built-in class 'Bean'")},
        {"hregister('sample', 'clear')",
         beanError("CannotRemoveClass", "Can not remove the 'sample' class because 'sample' objects exist")},
        {"hcreate('x')", beanError("ClassNotRegistered", "No Plexiview class 'x' registered - use hregister")},
        {"hcreate('line')", beanError("CannotCreateObject", "Unable to create line object")},
        {"hcreate('Tag', 'a')", it.errorOf("hregister")},
        {"hcreate(1, 2)", it.errorOf("hregister(1, 2, 3, 4, 5)")},
    };
    for (const auto& [script, error] : cases) EXPECT_EQ(it.errorOf(script), error) << script;
}

// The script gets the bean error, while the Java exception that caused it arrives as a warning. A
// name can also be taken without being a registered class, as 'LegendEntry' is: registering it
// fails, yet hregister answers false for it.
TEST_F(Beans, AFailedRegistrationLeavesNothingBehind) {
    EXPECT_EQ(it.errorOf("hregister('x', 'bean', 'no.Such')"),
              beanError("CannotRegisterBean1", "Unable to register bean no.Such"));
    EXPECT_EQ(it.takeWarnings(), std::vector{javaError("java.lang.ClassNotFoundException: no.Such")});
    EXPECT_EQ(it.errorOf("hregister('LegendEntry', 'bean', 'zevratest.Sample')"),
              beanError("CannotRegisterBean2", "'LegendEntry' is already defined."));
    EXPECT_EQ(it.value("[hregister('x') hregister('LegendEntry')]"), it.value("[false false]"));
}

// java.io.File has no constructor without arguments. That does not prevent registration, but it
// makes hcreate fail, with one warning beside the error.
TEST_F(Beans, AClassWithoutAPlainConstructorHasNoObjects) {
    it.run("hregister('file', 'bean', 'java.io.File');");
    EXPECT_EQ(it.errorOf("hcreate('file')"), beanError("CannotCreateObject", "Unable to create file object"));
    EXPECT_EQ(it.takeWarnings().size(), 1u);
    it.run("hregister('file', 'clear');");
}

// An object without a parent still counts, so looking through the tree below the root is not
// enough to decide that a class is free.
TEST_F(Beans, AClassWithAnObjectOutsideTheTreeStays) {
    it.run("set(b, 'Parent', []);");
    EXPECT_EQ(it.errorOf("hregister('sample', 'clear')").identifier, "ZEVRA:qv:bean:CannotRemoveClass");
    // TearDown deletes the root's children, and b is no longer one of them. Left alive, it would
    // keep 'sample' from being cleared.
    it.run("delete(b);");
}

// Default values belong to the registered class, not to its name. After 'sample' is cleared and
// given to java.util.Date, the Tag is empty again and the root lists no default for Sample.
TEST_F(Beans, ANameCanBeGivenToAnotherClass) {
    it.run("set(0, 'DefaultSampleTag', 'old'); t = get(hcreate('sample'), 'Tag');");
    EXPECT_EQ(it.value("t"), "'old'");
    it.run(
        "delete(get(0, 'Children')); hregister('sample', 'clear');"
        "hregister('sample', 'bean', 'java.util.Date'); d = hcreate('sample', 'Time', 5);");
    EXPECT_EQ(it.value("get(d, {'Time' 'Tag' 'Type'})"), "{5 '' 'sample'}");
    EXPECT_EQ(it.printed("get(0, 'Default')").find("Sample"), std::string::npos);
}

// The callback deletes its object, clears the class and then fails. Reporting that error still
// needs the name TickCallback, so the name must outlive the class it came from.
TEST_F(Beans, ACallbackMayRemoveTheClassOfItsObject) {
    it.run("set(b, 'TickCallback', 'delete(b); hregister(''sample'', ''clear''); error(''late'')', 'Fire', 1);");
    EXPECT_NE(it.printed("drawnow").find("TickCallback"), std::string::npos);
    EXPECT_EQ(it.value("hregister('sample')"), "false");
}

TEST_F(Beans, ARemovedClassTakesItsMemoryAlong) {
    // Returns the growth of the allocated bytes. Both readings become double before the
    // subtraction, because an unsigned difference would wrap if memory shrank.
    const auto growthOf = [&](int rounds) {
        const size_t before = mallinfo2().uordblks;
        for (int i = 0; i < rounds; ++i)
            it.run(
                "hregister('date', 'bean', 'java.util.Date'); d = hcreate('date'); delete(d); "
                "hregister('date', 'clear');");
        return double(mallinfo2().uordblks) - double(before);
    };
    // Warms up first, so that allocations made once do not count. The next 100 rounds may then
    // keep less than 2000 bytes per round on average.
    growthOf(10);
    EXPECT_LT(growthOf(100) / 100, 2000);
}

// An event adds a callback and a data property. Repeated names get one more underscore on the
// callback name, and the data name is built from the result: ChangeCallback_ goes with
// ChangeCallback_Data.
TEST_F(Beans, RepeatedEventNamesAreMadeUnique) {
    std::string names;
    for (const BeanPropertyRecord& part : bean("b")->beanClass->parts)
        if (part.name.find("Callback") != std::string::npos) names += part.name + ' ';
    EXPECT_EQ(names,
              "ChangeCallback ChangeCallbackData ChangeCallback_ ChangeCallback_Data TickCallback TickCallbackData "
              "ChangeCallback__ ChangeCallback__Data ");
}

// The Java description of the class is altered at the moment its properties are asked for, to show
// that access and status are taken from there and not from the Java class itself.
TEST_F(Beans, AccessAndStatusComeFromTheDescription) {
    xzjObserve([](const char* method, const char*) {
        static java::StaticMethod alter("zevratest/Tampering", "alter", "(Lcom/tavrin/jqe/bean/ZevraBeanInterface;)V");
        if (method == std::string("getPropInfos"))
            alter({qv::beans::findBeanClass(utGetClassNum("odd"))->beanInterface});
    });
    it.run("hregister('odd', 'bean', 'zevratest.Sample');");
    // Stops observing once the class is registered, so that later calls are not altered.
    xzjObserve(nullptr);
    // The values given at creation are undone by reset: Large returns to the default 9 set on the
    // root, the others to what the Java object starts with, such as 7 for Count.
    it.run(
        "set(0, 'DefaultOddLarge', 9);"
        "o = hcreate('odd', 'Count', 1, 'Level', 2, 'Text', 'x', 'Large', 3, 'Small', 4, 'Tiny', 5); reset(o);");
    EXPECT_EQ(it.value("get(o, {'Count' 'Level' 'Text' 'Large' 'Small' 'Ratio'})"), "{7 0.5 'first' 9 0 0}");
    EXPECT_EQ(it.takeWarnings(), (std::vector<HostError>{{"ZEVRA:Plexiview:GrandfatheredJavaProp",
                                                          "grandfathered java prop needs a message."}}));
    EXPECT_NE(it.errorOf("set(o, 'Flag', 'on')").text.find("read-only"), std::string::npos);
    // The altered description leaves one event, although the same Java class gives 'sample' four
    // callbacks.
    EXPECT_EQ(bean("o")->beanClass->eventCount, 1);
    it.run("delete(o); hregister('odd', 'clear');");
}

}  // namespace
