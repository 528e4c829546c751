// Graphics objects in the dictionary: as values, made through their classes, deleted in vectors.
#include <bit>

#include "bridges/dictionary_bridge.h"
#include "include/internal/root_services.h"
#include "platform/objects/dictionary.h"
#include "tests/object_model/test_classes.h"

namespace {

// Sets the feature entry's value to 0 and puts the old one back at the end of the scope, also when
// an exception leaves the test early, so later tests find the setting unchanged.
class HandleObjects {  // within its scope, commands return handle objects
public:
    HandleObjects() : value_(svFindFeatureEntry("DoubleHandles")->value), old_(std::exchange(value_, 0)) {}
    ~HandleObjects() { value_ = old_; }

private:
    // Has to be declared before old_, whose initialiser writes through this reference.
    int& value_;
    int old_;
};

std::string describe(const dqArray_tag* a) {
    return std::to_string(dqRows(a)) + "x" + std::to_string(dqGetN(a)) + " " + dqClassNameOf(a);
}

TEST(DictionaryHandles, AreNumbersOrObjects) {
    TestHost& it = objectHost();
    it.run("b = testbox; i = testitem('Parent', b);");
    GObject_tag* box = objectOf("b");
    // 1e9 belongs to no object; it is kept in the arrays and shows up as a null entry when they
    // are turned back into objects.
    double handles[] = {box->handle, 1e9, objectOf("i")->handle};
    const HandleList list = {3, handles}, none = {0, nullptr};
    dqCallFrame frame;
    EXPECT_EQ(describe(objectToHandleArray(nullptr)), "0x0 double");
    EXPECT_EQ(describe(objectToHandleArray(box)), "1x1 double");
    EXPECT_EQ(describe(handleListToArray(&list)), "3x1 double");
    EXPECT_EQ(describe(handleListToArray(&none)), "0x1 double");

    const HandleObjects on;
    dqArray_tag *one = objectToHandleArray(box), *three = handleListToArray(&list);
    EXPECT_EQ(describe(one), "1x1 handle.handle");
    EXPECT_EQ(describe(three), "3x1 handle.handle");
    EXPECT_EQ(describe(handleListToArray(&none)), "0x1 double");
    EXPECT_EQ(MatrixToQBDGObject(one), box);
    // A plain number is not taken for an object here, even when it is a valid handle, and an array
    // of three is an error for the function that returns a single object.
    EXPECT_EQ(MatrixToQBDGObject(dqMakeDouble(box->handle)), nullptr);
    EXPECT_THROW(MatrixToQBDGObject(three), Tavrin::QException);
    GObject_tag** objects = MatrixToQBDGObjectArray(three);
    EXPECT_TRUE(objects[0] == box && !objects[1] && objects[2] == objectOf("i"));
    EXPECT_EQ(it.value("get(get(i, 'Parent'), 'Type')"), "'testbox'");

    // Holds the interface beyond delete(b), so that the calls below ask about a deleted object and
    // not about freed memory. A deleted object and a null pointer both give -1.
    QBInterfaceRef kept(box->qbi);
    EXPECT_EQ(qvConvertQBInterfaceToHandle(kept.get()), box->handle);
    it.run("delete(b)");
    EXPECT_EQ(qvConvertQBInterfaceToHandle(kept.get()), -1);
    EXPECT_EQ(qvConvertQBInterfaceToHandle(nullptr), -1);
    EXPECT_EQ(MatrixToQBDGObject(one), nullptr);
}

TEST(DictionaryHandles, AreMarkedNumbersInSavedValues) {
    TestHost& it = objectHost();
    it.run("b = testbox;");
    const HandleObjects on;
    dqCallFrame frame;
    dqArray_tag* plain = it.array("{1 'a' struct('x', {2 3})}");
    // An array without handle objects comes back as the same pointer, not as a copy.
    EXPECT_EQ(qbdConvertHandlesInArray(plain), plain);

    const char* field = "h";
    // The handle lies two levels deep, in field h of the struct in the second cell, so the
    // conversion has to descend through both containers.
    dqArray_tag *inner = dqMakeStruct(1, 1, 1, &field), *value = dqCreateCellMatrix(1, 2);
    dqPutInField(inner, 0, "h", objectToHandleArray(objectOf("b")));
    dqPutInCell(value, 1, inner);
    const dqArray_tag* saved = dqFieldAt(dqCellAt(qbdConvertHandlesInArray(value), 1), 0, "h");
    ASSERT_TRUE(dqHasImaginary(saved));
    // The real part is the handle's number; b was made before the switch and is therefore a number
    // itself. The imaginary part is the mark, compared bit by bit. The input keeps its handle
    // object.
    EXPECT_EQ(*dqReals(saved), it.number("b"));
    EXPECT_EQ(std::bit_cast<uint64_t>(*dqImags(saved)), 0x7E7868608BF02A05u);
    EXPECT_TRUE(dqIsA(dqFieldAt(dqCellAt(value, 1), 0, "h"), "handle.handle"));
    it.run("delete(b)");
}

TEST(DictionaryDeletion, StopsAtTheRoot) {
    TestHost& it = objectHost();
    it.run("a = testbox; b = testbox; c = testbox('DeleteFcn', 'delete(d)'); d = testbox;");
    // The vector is worked through from the left: a is gone when 0 raises the error, b is not
    // reached, and a is not restored.
    EXPECT_EQ(it.errorOf("delete([a 0 b])"),
              (HostError{"ZEVRA:qv:qbd_interface:CannotDelete", "Root object may not be deleted"}));
    EXPECT_EQ(it.value("[ishandle(a) ishandle(0) ishandle(b)]"), "[false true true]");
    it.run("delete([c d b])");  // d is already deleted when it is reached
    EXPECT_EQ(it.value("[ishandle(b) ishandle(c) ishandle(d)]"), "[false false false]");
    // A number that was no object when the call began is an error, unlike d above, which was still
    // valid then.
    EXPECT_EQ(it.errorOf("delete(1e9)").identifier.substr(0, 5), "ZEVRA");
}

TEST(DictionaryClasses, MakeObjects) {
    TestHost& it = objectHost();
    it.run("b = testbox;");
    // The arguments are the cell's own elements, not copies, so the cell has to live until
    // createObject returns. They alternate between names and values.
    const auto make = [&](const char* name, QBInterface* parent, const std::string& settings) {
        dqArray_tag* cell = it.array(settings);
        std::vector<dqArray_tag*> args;
        for (int k = 0; k < dqCount(cell); ++k) args.push_back(const_cast<dqArray_tag*>(dqCellAt(cell, k)));
        return qbdFindQVClass(name)->createObject(QBDatabaseClient::getExternalClient(), parent, args.data(),
                                                  static_cast<int>(args.size()));
    };
    const int before = get_root_object()->qbi->getChildCount();
    dqCallFrame frame;
    QBInterface* item = make("testitem", objectOf("b")->qbi, "{'Width' 3 'Tag' 'made'}");
    ASSERT_TRUE(item);
    EXPECT_EQ(it.value("{get(findobj(b, 'Tag', 'made'), 'Width') get(get(b, 'Children'), 'Tag')}"), "{3 'made'}");
    qbiReleaseReference(item);

    // The object deletes itself in its CreateFcn, which gives null, while a bad value throws. The
    // count afterwards shows that neither leaves an object under the root.
    EXPECT_EQ(make("testitem", nullptr, "{'CreateFcn' 'delete(gcbo)'}"), nullptr);
    EXPECT_THROW(make("testitem", nullptr, "{'Width' -1}"), Tavrin::QException);
    EXPECT_EQ(get_root_object()->qbi->getChildCount(), before) << "half-made objects stay";
    try {
        make("testplain", nullptr, "{}");
        FAIL();
    } catch (const Tavrin::QException& e) {
        EXPECT_STREQ(e.identifier(), "ZEVRA:qv:qbd_interface:CannotInstantiateClass");
        EXPECT_STREQ(e.what(), "testplain class can not be instantiated");
    }
    it.run("delete(b)");
}

TEST(DictionaryClasses, OverrideWhatAllObjectsHave) {
    objectHost();
    QBClass *common = qbdGetGObjectClass(), *root = qbdFindQVClass("root");
    EXPECT_TRUE(qbdIsGObjectClass(root) && !qbdIsGObjectClass(HandleUtil::getClassOfEventData()) &&
                !qbdIsGObjectClass(nullptr));
    EXPECT_STREQ(root->getFullName(), "root");
    EXPECT_EQ(root->getProperty("Visible"), common->getProperty("Visible"));
    QBPropInfo* width = qbdFindQVClass("testbox")->getProperty("Width");
    EXPECT_EQ(*static_cast<double*>(width->getFactoryDefault()), 1);
    EXPECT_STREQ(qbdPropInfoRecord(width)->name, "Width");
    EXPECT_FALSE(qbdFindQVClass("testbox")->getProperty("Secret")->isVisible());
}

TEST(DictionaryProperties, LendTheirNumbers) {
    TestHost& it = objectHost();
    it.run("b = testbox('Width', 4);");
    QBInterface* i = objectOf("b")->qbi;
    QBPropInfo* width = i->getProperty("Width");
    // Each call lends separate storage, so first still reads 4 after the set to 5. What qbiGet
    // lends goes back through qbiRelease, here in the reverse order.
    auto* first = static_cast<double*>(qbiGet(i, width, 1, nullptr));
    it.run("set(b, 'Width', 5)");
    auto* second = static_cast<double*>(qbiGet(i, width, 1, nullptr));
    EXPECT_EQ(*first, 4);
    EXPECT_EQ(*second, 5);
    qbiRelease(i, width, second, 1);
    qbiRelease(i, width, first, 1);
    it.run("delete(b)");
}

}  // namespace
