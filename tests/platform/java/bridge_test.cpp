/*
 * Checks the bridge between C++ and a running Java machine: lookups, calls, arrays, text,
 * exceptions, threads, and peers that fire events or hand out properties. The tests call Java
 * methods by name and signature, partly through the plain xzj functions and partly through Method
 * and StaticMethod objects. A Java exception arrives as a C++ exception inside checked() and as a
 * warning of the host elsewhere. The fixture Bridge looks for such warnings after every test, so a
 * test that causes them must take them itself.
 */
#include <signal.h>
#include <unistd.h>

#include "platform/java/event_channel.h"
#include "platform/java/host_values.h"
#include "platform/java/peer_wrappers.h"
#include "platform/objects/dictionary.h"
#include "platform/window/events/events.h"
#include "tests/support/test_host.h"

using namespace java;

namespace {

// The dollar sign is how Java names a nested class, here Panel within Probe.
constexpr char probeClass[] = "zevratest/Probe", panelClass[] = "zevratest/Probe$Panel";
Constructor makeProbe(probeClass, "()V"), makePanel(panelClass, "()V");

struct Bridge : testing::Test {
    // A warning left over from any call fails the test, even where the test itself looks at no
    // warnings.
    void TearDown() override { EXPECT_EQ(it.takeWarnings(), std::vector<HostError>{}); }
    template <class Calls>
    std::string exceptionOf(Calls calls) {
        try {
            // The comma gives the lambda a value to return, so that calls without a result can run
            // under checked() too. The text stays empty if nothing is thrown, which lets a caller
            // tell by it whether there was an exception.
            checked([&] { return calls(), 0; });
        } catch (const Tavrin::QException& error) {
            EXPECT_STREQ(error.identifier(), "ZEVRA:Java:Exception");
            return error.what();
        }
        return "";
    }
    TestHost& it = host();
};

TEST_F(Bridge, PassesEveryKindOfArgument) {
    // The class is named with dots here and with slashes elsewhere; the lookup must take both.
    const Ref probe(xzjFindClass("zevratest.Probe")), text = makeString("text");
    // The letters stand for boolean, byte, char, short, int, long, float and double. The values
    // expose a wrong width: -300 does not fit a byte, 70000 does not fit 16 bits, and 2 to the
    // power of 40 does not fit 32.
    xzjMethod* join = xzjGetStaticMethod(probe.get(), "join", "(ZBCSIJFDLjava/lang/String;)Ljava/lang/String;");
    const Ref joined(xzjCallStaticObjectMethod(probe.get(), join, true, -2, 'c', -300, 70000, int64_t(1) << 40, 1.5,
                                               2.5, text.get()));
    EXPECT_EQ(textOf(joined.get()), "true -2 c -300 70000 1099511627776 1.5 2.5 text");
    EXPECT_EQ(xzjGetStaticIntField(probe.get(), xzjGetStaticField(probe.get(), "ANSWER", "I")), 42);
    EXPECT_EQ(xzjGetIntField(makeProbe().get(), xzjGetField(probe.get(), "count", "I")), 7);
}

// Each lookup fails in its own way: an unknown class, a wrong return type, a malformed signature,
// an instance method sought as a static one, an object that is no class, and primitive types,
// which have no members. The teardown does its part, as an exception turned into a warning would
// fail there.
TEST_F(Bridge, FailedLookupsGiveNullAndNoException) {
    const Ref string(xzjFindClass("java/lang/String")), primitive(xzjFindClass("double")), array(xzjFindClass("[D"));
    ASSERT_TRUE(string && primitive && array);
    EXPECT_FALSE(xzjFindClass("no/such/Class"));
    EXPECT_FALSE(xzjGetMethod(string.get(), "length", "()J"));
    EXPECT_FALSE(xzjGetMethod(string.get(), "length", "nonsense"));
    EXPECT_FALSE(xzjGetStaticMethod(string.get(), "length", "()I"));
    EXPECT_FALSE(xzjGetMethod(makeString("no class").get(), "length", "()I"));
    EXPECT_FALSE(xzjGetField(string.get(), "none", "I"));
    EXPECT_FALSE(xzjGetMethod(primitive.get(), "length", "()I"));
    EXPECT_FALSE(xzjGetField(primitive.get(), "none", "I"));
    // A failed lookup can be passed straight on to a call, which then gives zero.
    EXPECT_EQ(xzjCallIntMethod(string.get(), nullptr), 0);
}

TEST_F(Bridge, WrongTypesNeverReachTheMachine) {
    const Ref strings(xzjFindClass("java/lang/String")), probes(xzjFindClass(probeClass));
    const Ref text = makeString("text"), numbers(xzjCreateIntArray(2, nullptr));
    xzjMethod* concat = xzjGetMethod(strings.get(), "concat", "(Ljava/lang/String;)Ljava/lang/String;");
    // In order: a receiver of the wrong class, an argument of the wrong class, a result of the
    // wrong kind, an instance method called as static, a number for a text, a missing argument, a
    // field of another class, a fill value that does not fit the array, an array of objects with a
    // primitive element type, and a negative length.
    const std::function<void()> misfits[] = {
        [&] { xzjCallObjectMethod(numbers.get(), concat, text.get()); },
        [&] { xzjCallObjectMethod(text.get(), concat, numbers.get()); },
        [&] { xzjCallIntMethod(text.get(), concat, text.get()); },
        [&] { xzjCallStaticObjectMethod(strings.get(), concat, text.get()); },
        [&] { call(concat, text.get(), {1}); },
        [&] { call(concat, text.get()); },
        [&] { xzjGetIntField(text.get(), xzjGetField(probes.get(), "count", "I")); },
        [&] { xzjCreateObjectArray(1, strings.get(), numbers.get()); },
        [&] { xzjCreateObjectArray(1, Ref(xzjFindClass("int")).get(), nullptr); },
        [&] { xzjCreateDoubleArray(-1, nullptr); },
    };
    for (const auto& misfit : misfits) EXPECT_NE(exceptionOf(misfit), "") << "case " << &misfit - misfits;
    // Reading an array or text as the wrong kind gives null or zero and, unlike the cases above,
    // no exception.
    EXPECT_FALSE(xzjGetDoubleArrayElements(numbers.get()));
    EXPECT_FALSE(xzjGetString(numbers.get()));
    EXPECT_FALSE(xzjGetObjectArrayElement(numbers.get(), 0));
    EXPECT_EQ(xzjGetArrayLength(text.get()), 0);
}

TEST_F(Bridge, ExceptionIsAnErrorIfAskedForAndElseAWarning) {
    static StaticMethod parse("java/lang/Integer", "parseInt", "(Ljava/lang/String;)I");
    const std::string text = "java.lang.NumberFormatException: For input string: \"%s\"";
    // The first failure in a block is the one reported, so nothing of "later" appears. The percent
    // sign shows that the message is not taken for a format.
    EXPECT_EQ(exceptionOf([] { parse({"%s"}), parse({"later"}); }), text);
    EXPECT_EQ(parse({"%s"}).toInt(), 0);
    static StaticMethod throwOnEventThread(probeClass, "throwOnEventThread", "()V");
    throwOnEventThread();
    // The exception is thrown on the event thread, so that thread must have finished its work
    // before drawnow can bring the warning out.
    flushEventThread();
    it.run("drawnow");
    EXPECT_EQ(it.takeWarnings(),
              (std::vector<HostError>{{"ZEVRA:Java:Exception", text},
                                      {"ZEVRA:Java:Exception", "java.lang.IllegalStateException: 100%s wrong"}}));
}

TEST_F(Bridge, TextsKeepEveryCharacter) {
    static Method length("java/lang/String", "length", "()I");
    // The length counts UTF-16 units: three characters of one unit and an emoji of two make 5.
    // Bytes that are not valid UTF-8 each become the character of the same number, so a cut off E2
    // 82 turns into U+00E2 and U+0082.
    const struct {
        std::string sent, back;
        int units;
    } cases[] = {
        {"", "", 0},
        {"aé€\U0001F600", "aé€\U0001F600", 5},
        {"a\xFFz\xE2\x82", "aÿzâ\u0082", 5},
        {"\xC0\x80\xED\xA0\x80", "À\u0080í\u00A0\u0080", 5},  // an overlong form and a surrogate
    };
    for (const auto& c : cases) {
        const Ref string = makeString(c.sent);
        EXPECT_EQ(textOf(string.get()), c.back);
        EXPECT_EQ(length(string.get()).toInt(), c.units) << c.back;
    }
}

TEST_F(Bridge, ComponentsAreMadeAndCalledOnTheEventThread) {
    static Method half(panelClass, "halfOnEventThread", "(I)D"), sleep(panelClass, "sleep", "(I)V");
    static Method setName(panelClass, "setName", "(Ljava/lang/String;)V");
    static Method getName(panelClass, "getName", "()Ljava/lang/String;");
    const Ref panel = makePanel(), type(xzjGetObjectClass(panel.get()));
    EXPECT_TRUE(xzjGetBooleanField(panel.get(), xzjGetField(type.get(), "madeOnEventThread", "Z")));
    // A result comes back from the event thread, and so does an exception, as the next check
    // shows.
    EXPECT_EQ(half(panel.get(), {3}).real, 1.5);
    EXPECT_EQ(exceptionOf([&] { sleep(panel.get(), {-1}); }),
              "java.lang.IllegalArgumentException: timeout value is negative");

    // An interrupt ends the waits. The calls are still made, even after their arguments are released on this side.
    kill(getpid(), SIGINT);
    // Keeps the event thread busy for 1.5 seconds, so that the two calls after it have to queue
    // behind it.
    sleep(panel.get(), {1500});
    // The wait has ended before there is a result, which therefore stays 0 instead of 1.5.
    EXPECT_EQ(half(panel.get(), {3}).real, 0);
    setName(panel.get(), {"late"});
    // The interrupt has to be handled and cleared first, or the wait for getName would end early
    // as well. That call queues behind setName and so sees the new name.
    EXPECT_TRUE(utHandlePendingInterrupt());
    utClearInterruptHandled();
    EXPECT_EQ(textOf(getName(panel.get()).object.get()), "late");
}

TEST_F(Bridge, EventOfAnotherThreadWakesTheLoop) {
    static StaticMethod send(probeClass, "sendFromOwnThread", "(II)V");
    // Static, because a lambda that captures nothing can still write to it.
    static intptr_t received;
    jqeMapBeanEventTypeToHandle(5, ws_CreateUserEvent([](intptr_t argument) { received = argument; }));
    send({5, 17});
    // Unrelated events may come first, so the loop handles up to 100 before it gives up.
    for (int i = 0; i < 100 && !received; ++i) ws_ProcessOneEventBlocking();
    EXPECT_EQ(received, 17);
}

// Notes the row of every Java event that reaches it, which tells the pokes apart.
struct RowNotes : QBListener {
    bool eventFired(QBEvent* event) override {
        static Method getRow("com/tavrin/qv/peer/PeerEvent", "getRow", "()I");
        QBInterface* data = event->getEventData();
        rows.push_back(
            getRow(static_cast<xzjObject*>(qbiGet(data, data->getProperty("JavaEvent"), 1, nullptr))).toInt());
        return true;
    }
    std::vector<int> rows;
};

// Four pokes, of which only 2 and 3 may be noted: 1 comes before the start, and 4 is still waiting
// when the interface is released. The call of pokeAsChange adds no row either.
TEST_F(Bridge, PeerFiresBetweenStartAndStopWhileItsInterfaceLives) {
    static Method poke(probeClass, "poke", "(I)Lcom/tavrin/qv/peer/PeerEvent;");
    static Method pokeAsChange(probeClass, "pokeAsChange", "()V"), start(probeClass, "startFireCallback", "()V");
    static Method isFinished("com/tavrin/qv/peer/PeerEvent", "isFinished", "()Z");
    const Ref probe = makeProbe();
    EXPECT_FALSE(xzjWrapper(makeString("no peer").get()));
    QBInterface* wrapper = xzjWrapper(probe.get());
    {
        const dqCallFrame frame;
        // The built-in function handle must find the wrapper that exists already and not make a
        // second one. A copy of the reference is given away, so probe keeps its own.
        const dqArray_tag* handle = it.call("builtin", {dqMakeText("handle"), jObject2qJava(Ref(probe).release())});
        EXPECT_EQ(dqObjectAt(handle, 0), wrapper);
    }
    RowNotes notes;
    wrapper->addListener(wrapper, wrapper->getDatabaseClass()->getEvent("Poked"), &notes);

    poke(probe.get(), {1});
    start(probe.get());
    pokeAsChange(probe.get());
    const Ref second = poke(probe.get(), {2}).object;
    poke(probe.get(), {3});
    // Events wait for the interpreter: this one is finished only once drawnow has run.
    EXPECT_FALSE(isFinished(second.get()).toBool());
    it.run("drawnow");
    EXPECT_TRUE(isFinished(second.get()).toBool());

    const Ref dropped = poke(probe.get(), {4}).object;
    // With the interface gone no listener hears of the fourth event, but it must still become
    // finished, or Java code waiting for it would wait on.
    wrapper->releaseExternalReference();
    it.run("drawnow");
    EXPECT_TRUE(isFinished(dropped.get()).toBool());
    EXPECT_EQ(notes.rows, (std::vector{2, 3}));
}

TEST_F(Bridge, JavaReachesPropertiesOnlyOnTheInterpreterThread) {
    static Method get("com/tavrin/qv/GObject", "get", "(Ljava/lang/String;)Ljava/lang/Object;");
    static Method set("com/tavrin/qv/GObject", "set", "(Ljava/lang/String;Ljava/lang/Object;)V");
    static StaticMethod getOnEventThread(probeClass, "getOnEventThread",
                                         "(Lcom/tavrin/qv/GObject;Ljava/lang/String;)Ljava/lang/Object;");
    static auto& type = *new QBClass("linked");
    type.addProperty(new QBPropInfoTemplate("Next", QBInterfaceType::getType()));
    auto* interface = new QBInterface(&type, &type);
    JavaConversion* conversion = QBInterfaceType::getType()->getJavaConversion();
    const Ref object(conversion->toJava(interface));

    set(object.get(), {"Next", object});
    // The conversion hands back the same interface with a reference of its own, which has to be
    // released below.
    void* next = conversion->toInternal(get(object.get(), {"Next"}).object.get());
    EXPECT_EQ(next, interface);
    qbiReleaseReference(static_cast<QBInterface*>(next));
    EXPECT_NE(exceptionOf([&] { get(object.get(), {"Other"}); }).find("Other"), std::string::npos);
    EXPECT_EQ(exceptionOf([&] {
                  getOnEventThread({object, "Next"});
              }),
              "java.lang.IllegalStateException: Not on the interpreter thread");
    // The Java object outlives the interface and must report the dead handle. The memory behind
    // the pointer is still held by the external reference, which is given up last.
    qbiDestroy(interface);
    EXPECT_EQ(exceptionOf([&] { get(object.get(), {"Next"}); }), "java.lang.IllegalStateException: Invalid handle");
    interface->releaseExternalReference();
}

}  // namespace
