// Objects of plain dictionary classes in the commands for graphics objects.
#include "bridges/dictionary_bridge.h"
#include "platform/objects/dictionary.h"
#include "tests/bridges/listening.h"
#include "tests/object_model/test_classes.h"

namespace {

// A class that knows nothing of graphics, with properties that differ in access: Serial cannot be
// set from outside, Inner is hidden, Key cannot be read from outside.
class Sensor : public QBClass {
public:
    Sensor() : QBClass("sensor") {
        auto* serial = new QBPropInfoTemplate("Serial", IntDataType::getType());
        serial->setExternalSetAccess(false);
        auto* secret = new QBPropInfoTemplate("Inner", DoubleDataType::getType());
        secret->setVisible(false);
        auto* writeOnly = new QBPropInfoTemplate("Key", DoubleDataType::getType());
        writeOnly->setExternalGetAccess(false);
        for (QBPropInfo* p :
             {static_cast<QBPropInfo*>(serial), static_cast<QBPropInfo*>(secret), static_cast<QBPropInfo*>(writeOnly),
              static_cast<QBPropInfo*>(new QBPropInfoTemplate("Count", IntDataType::getType())),
              static_cast<QBPropInfo*>(new QBPropInfoTemplate("Gain", DoubleDataType::getType())),
              static_cast<QBPropInfo*>(new QBPropInfoTemplate("Data", QBTypeRepository::getType("ZEVRA array")))})
            addProperty(p);
    }
    using QBClass::createInstance;
    // The class passes itself as the data of its objects, so two sensors have the same data
    // pointer and must be told apart by their interfaces.
    QBInterface* createInstance(QBInterface*, dqArray_tag**, int) override { return new QBInterface(this, this); }
};
QBClass& sensors() {
    static auto& c = *new Sensor;
    return c;
}

TEST(WrappedObjects, ReadAndWriteTheDictionaryObject) {
    TestHost& it = objectHost();
    // Creation hands over a reference and QBInterfaceRef holds another. Releasing the first leaves
    // the Ref as the owner, which keeps the pointer valid after the object is deleted.
    QBInterfaceRef sensor(qbcCreateObject(&sensors(), nullptr)), other(qbcCreateObject(&sensors(), nullptr));
    qbiReleaseReference(sensor.get());
    qbiReleaseReference(other.get());
    // The wrapper is made once per object and found again on the next call; objects of one
    // dictionary class share its classId.
    GObject_tag* wrapper = qbdInterfaceToGObject(sensor.get());
    ASSERT_TRUE(wrapper);
    EXPECT_EQ(qbdInterfaceToGObject(sensor.get()), wrapper);
    EXPECT_NE(qbdInterfaceToGObject(other.get()), wrapper);
    EXPECT_EQ(qbdInterfaceToGObject(other.get())->classId, wrapper->classId);

    inSetVariable("s", dqMakeDouble(wrapper->handle));
    it.run("set(s, 'Count', 300, 'Gain', 0.5, 'Data', {1 'a'})");
    EXPECT_EQ(it.value("{get(s, 'Count') get(s, 'Gain') get(s, 'Data') get(s, 'Type')}"), "{300 0.5 {1 'a'} 'sensor'}");
    // Read past the wrapper, which shows that the set reached the dictionary object.
    auto* count = static_cast<int*>(qbiGet(sensor.get(), sensors().getProperty("Count"), 1, nullptr));
    EXPECT_EQ(*count, 300);
    // One refusal for each reason: no outside setting, no outside reading, and a value that is not
    // a number.
    for (const char* refused : {"set(s, 'Serial', 1)", "get(s, 'Key')", "set(s, 'Gain', {1})"})
        EXPECT_NE(it.errorOf(refused), HostError{}) << refused;
    EXPECT_EQ(it.printed("get(s)").find("Inner"), std::string::npos);

    // Deletion works from both sides: deleting the wrapper destroys the dictionary object, and
    // destroying the dictionary object ends the wrapper. The other handle is read first, as its
    // wrapper is gone afterwards.
    it.run("delete(s)");
    EXPECT_TRUE(qbiIsDestroyed(sensor.get()));
    double handle = qbdInterfaceToGObject(other.get())->handle;
    qbiDestroy(other.get());
    EXPECT_EQ(handle2pointer(handle), nullptr);
}

TEST(WrappedObjects, LieInFiguresAxesAndGroupsAndHoldAnyObject) {
    TestHost& it = objectHost();
    QBInterfaceRef sensor(qbcCreateObject(&sensors(), nullptr));
    qbiReleaseReference(sensor.get());
    inSetVariable("s", dqMakeDouble(qbdInterfaceToGObject(sensor.get())->handle));
    it.run("f = figure; a = axes; g = qvgroup; h = line([0 1], [0 1]);");
    // The axes come last, so the sensor lies in them when the line becomes its child. Deleting the
    // figure then takes axes, sensor and line along.
    for (const std::string parent : {"f", "g", "a"}) {
        it.run("set(s, 'Parent', " + parent + "); drawnow");
        EXPECT_EQ(it.value("get(s, 'Parent') == " + parent), "true") << parent;
    }
    EXPECT_NE(it.errorOf("set(s, 'Parent', 0)"), HostError{});
    it.run("set(h, 'Parent', s); set(f, 'Renderer', 'zbuffer'); drawnow; set(f, 'Renderer', 'painters'); drawnow");
    EXPECT_EQ(it.value("get(s, 'Children') == h"), "true");
    EXPECT_EQ(it.takeWarnings(), std::vector<HostError>{});
    it.run("delete(f)");
    EXPECT_TRUE(qbiIsDestroyed(sensor.get()));
    EXPECT_EQ(it.value("ishandle(h)"), "false");
}

TEST(WrappedObjects, AreCopiedAndResetDespiteAReadOnlyProperty) {
    TestHost& it = objectHost();
    QBInterfaceRef sensor(qbcCreateObject(&sensors(), nullptr));
    qbiReleaseReference(sensor.get());
    inSetVariable("s", dqMakeDouble(qbdInterfaceToGObject(sensor.get())->handle));
    // The copy is made before the reset and keeps the 2, while Gain falls back to 0. Serial cannot
    // be set from outside, and neither command may fail on it.
    it.run("f = figure; set(s, 'Parent', f, 'Gain', 2); copy = copyobj(s, f); reset(s)");
    EXPECT_EQ(it.value("[get(copy, 'Gain') get(s, 'Gain')]"), "[2 0]");
    it.run("delete(f)");
}

TEST(WrappedObjects, MayGoWhileTheyAreMade) {
    objectHost();
    QBInterfaceRef sensor(qbcCreateObject(&sensors(), nullptr));
    qbiReleaseReference(sensor.get());
    QBClass* common = qbdGetGObjectClass();
    // Registered on the class, since the wrapper does not exist yet. Setting IncludeRenderer is
    // part of making it, so the listener deletes the wrapper halfway and the caller gets null.
    FunctionListener deletes([](QBEvent& event) { qbdDestroyObject(qv::graphicsObjectOf(event.getSource())); });
    common->addListener(common->getProperty("IncludeRenderer"), QBPropInfo::propertyPostSetEvent(), &deletes);
    EXPECT_EQ(qbdInterfaceToGObject(sensor.get()), nullptr);
}

TEST(WrappedObjects, MayDeriveFromGraphicsClasses) {
    TestHost& it = objectHost();
    static auto& series = *new QBDerivedClass("testseries", qbdFindQVClass("testbox"));
    // A static initialiser runs once in the process, so a repeated run of the test does not add
    // the property to the static class again.
    static const bool added = (series.addProperty(new QBPropInfoTemplate("Gain", DoubleDataType::getType())), true);
    ASSERT_TRUE(added);
    it.run("b = testbox;");
    QBInterfaceRef made(series.createObject(QBDatabaseClient::getExternalClient(), objectOf("b")->qbi));
    qbiReleaseReference(made.get());
    GObject_tag* wrapper = qbdInterfaceToGObject(made.get());
    inSetVariable("s", dqMakeDouble(wrapper->handle));
    it.run("set(s, 'Gain', 3, 'Width', 2)");
    EXPECT_EQ(it.value("{get(s, 'Gain') get(get(b, 'Children'), 'Width') get(s, 'Parent') == b}"), "{3 2 true}");
    it.run("set(get(b, 'Children'), 'Tag', 'first'); copy = copyobj(get(b, 'Children'), b);");
    EXPECT_EQ(it.value("{get(copy, 'Width') get(copy, 'Tag') get(copy, 'Parent') == b count(get(b, 'Children'))}"),
              "{2 'first' true 2}");
    EXPECT_STREQ(objectOf("copy")->qbi->getDatabaseClass()->getName(), "testseries");
    it.run("delete(b)");
    EXPECT_EQ(it.value("ishandle(s)"), "false");
}

TEST(WrappedObjects, OfAGraphicsClassMoveOnlyWhereThatClassMayLie) {
    TestHost& it = objectHost();
    static auto& trace = *new QBDerivedClass("testtrace", qbdFindQVClass("line"));
    it.run("f = figure; a = axes; b = axes;");
    QBInterfaceRef made(trace.createObject(QBDatabaseClient::getExternalClient(), objectOf("a")->qbi));
    qbiReleaseReference(made.get());
    inSetVariable("s", dqMakeDouble(qbdInterfaceToGObject(made.get())->handle));
    // A line may lie in axes but not directly in a figure, and the derived class inherits this
    // rule, unlike the sensor above. The refused move leaves the object in b.
    it.run("set(s, 'Parent', b)");
    EXPECT_NE(it.errorOf("set(s, 'Parent', f)"), HostError{});
    EXPECT_EQ(it.value("[get(s, 'Parent') == b, count(get(b, 'Children')) == 1]"), "[true true]");
    it.run("delete(f)");
}

}  // namespace
