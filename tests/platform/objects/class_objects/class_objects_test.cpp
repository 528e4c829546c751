/*
 * Registers a small class "window" in package "test" and checks properties, instance data,
 * conversion to double and events on it. A property value passes from array to double through
 * SizeConversion and then reaches the fixture's member size through the instance data pointer, so
 * the tests can compare size directly. Package, class, data type and conversion are registered
 * once for the suite and shared, so a test that changes one of them or a static flag must restore
 * it.
 */
#include "platform/objects/class_objects.h"

#include <gtest/gtest.h>

#include <string>

#include "platform/core/core.h"

using namespace vzob;

namespace {

// A class "window" in package "test" whose instances hold a double, read and written as property "Size".
struct SizeType : VZODataType {
    const char* getName() const override { return "windowSizeType"; }
    int getTypeCode() const override { return 6; }
    bool isEqual(VZOValue a, VZOValue b) override { return a.d == b.d; }
    int getStorageSize() const override { return sizeof(double); }
    VZOValue copy(VZOValue v) override { return v; }
    // The double lies in the VZOValue itself and there is nothing to free. The count shows that a
    // set releases its converted value.
    void destroy(VZOValue) override { ++destroyed; }
    int destroyed = 0;
} sizeType;

// Maps between the general form, an array pointer in p, and the specific form, a double in d.
// Reading the wrong member of the value would misread its bytes.
struct SizeConversion : VZOTypeConversion {
    VZOValue toGeneral(VZOValue v) override {
        VZOValue array;
        array.p = dqMakeDouble(v.d);
        return array;
    }
    VZOValue toSpecific(VZOValue v) override {
        VZOValue number;
        number.d = dqFirstValue(static_cast<dqArray_tag*>(v.p));
        return number;
    }
} sizeConversion;

// Access 0 lets the public client set the property, and 2 refuses it while still accepting a null
// client. Get and set both go straight through the instance data, which must therefore be set.
struct SizeProperty : VZOPropInfo {
    SizeProperty(const char* name, int access) : name(name), access(access) {}
    const char* getName() const override { return name; }
    VZODataTypePtr getDataType() const override { return VZODataTypePtr("test.windowSizeType"); }
    int getSetAccess() const override { return access; }
    VZOValue getValue(VZOInterface* i) override {
        VZOValue v;
        v.d = *static_cast<double*>(i->getInstanceData("window"));
        return v;
    }
    void setValue(VZOInterface* i, VZOValue v) override { *static_cast<double*>(i->getInstanceData("window")) = v.d; }
    const char* name;
    int access;
};

// Supplies the class's conversion to double, which the array functions find by the method name.
struct DoubleMethod : VZOMethodBase {
    explicit DoubleMethod(VZONameID c)
        : VZOMethodBase(c, "double", 0, "The size.", VZOMethodSignature::createMethodSignature()) {}
    void invoke(VZOClient*, int& nlhs, VZOValue* outputs, int, VZOValue* inputs) override {
        const auto* const size = static_cast<double*>(getObject(inputs[0]));
        // Without instance data, nlhs and outputs stay untouched, and dqToFullDouble then yields
        // null.
        if (!size) return;
        outputs[0].p = dqMakeDouble(*size);
        nlhs = 1;
    }
};

struct Named : VZOPackageInfo {
    const char* getName() const override { return "test"; }
    const char* getDescription() const override { return ""; }
    const char* getDetailedDescription() const override { return ""; }
};

struct WindowInfo : VZOClassInfo {
    const char* getName() const override { return "window"; }
    const char* getDescription() const override { return ""; }
    const char* getDetailedDescription() const override { return ""; }
    // Runs when the class is first used, not when it is added, and the counter lets the tests
    // prove that it runs once.
    void build(VZOClassBuilder& b) override {
        ++built;
        b.addSuperClass("qvsetget", 1, 0);
        b.addProperty(new SizeProperty("Size", 0));
        b.addProperty(new SizeProperty("FixedSize", 2));
        b.addMethod(new DoubleMethod(b.getName()));
    }
    // Static so that a test can make deleteInstance fail for an instance that already exists.
    bool isOkToDelete(int, VZOInterface*) override { return deletable; }
    static inline int built = 0;
    static inline bool deletable = true;
};

class ClassObjectsTest : public testing::Test {
protected:
    static void SetUpTestSuite() {
        VZOPackage::addPackage(new Named);
        VZOPackage::getPackage("test")->addClass(new WindowInfo);
        VZOPackage::getPackage("test")->addDataType(&sizeType);
        // The conversion is found by the pair of type names, and the second must match the name
        // that SizeProperty gives for its data type.
        VZOTypeRepository::addConversion("any", "test.windowSizeType", &sizeConversion);
        EXPECT_EQ(WindowInfo::built, 0) << "built on first use";
    }
    // The body runs after the member initialisers, so window already exists. Members are destroyed
    // in reverse order, which releases window before size and the call frame.
    ClassObjectsTest() { window->setInstanceData("window", &size); }
    dqCallFrame frame;
    double size = 3;
    VZOInterfacePtr window = vzoiToClass(VZOPackage::findClassByFullName("test.window"))->newInstance();
};

}  // namespace

TEST_F(ClassObjectsTest, PropertiesGoThroughTheirConversion) {
    EXPECT_EQ(dqFirstValue(window->getPropertyArray(VZOGetPublicClient(), "Size")), 3);
    const int destroyed = sizeType.destroyed;
    window->setPropertyArray(VZOGetPublicClient(), "Size", dqMakeDouble(5));
    EXPECT_EQ(size, 5);
    // The double made from the array is destroyed exactly once after setValue has received it.
    EXPECT_EQ(sizeType.destroyed, destroyed + 1);
    // An unknown name gives null, whereas a refused or unconvertible property raises an exception.
    EXPECT_EQ(window->getPropertyArray(nullptr, "Colour"), nullptr);
    EXPECT_THROW(window->setPropertyArray(VZOGetPublicClient(), "FixedSize", dqMakeDouble(6)), Tavrin::QException);
    window->setPropertyArray(nullptr, "FixedSize", dqMakeDouble(6));
    EXPECT_EQ(size, 6) << "only the public client is refused";

    VZOTypeRepository::removeConversion("any", "test.windowSizeType");
    // The conversion is looked up at each access, so removing it affects an instance that already
    // exists. It is put back for the other tests.
    EXPECT_THROW(window->getPropertyArray(nullptr, "Size"), Tavrin::QException);
    VZOTypeRepository::addConversion("any", "test.windowSizeType", &sizeConversion);
    EXPECT_EQ(dqFirstValue(window->getPropertyArray(nullptr, "Size")), 6);
    EXPECT_EQ(WindowInfo::built, 1);
}

// The short name, the full name and the superclass names lead to the same pointer. "handle" is not
// named in build and is reached by way of "qvsetget"; an unrelated class gives null.
TEST_F(ClassObjectsTest, DataAreReachedByTheNamesOfTheClassAndItsSuperclasses) {
    const struct {
        const char* name;
        void* data;
    } cases[] = {
        {"window", &size}, {"test.window", &size}, {"qvsetget", &size}, {"handle", &size}, {"figure", nullptr}};
    for (const auto& c : cases) EXPECT_EQ(window->getInstanceData(c.name), c.data) << c.name;
}

TEST_F(ClassObjectsTest, ArraysOfObjectsConvertByTheMethodOfTheirClass) {
    dqArray_tag* const array = omCreateVZOBMatrix(1, 1, "window");
    omSetArrayElement(array, 0, window);
    EXPECT_STREQ(dqClassNameOf(array), "window");
    EXPECT_STREQ(dqSubclassNameOf(array), "");
    EXPECT_EQ(omGetArrayElement(array, 0).get(), window.get());
    // The value 3 comes from DoubleMethod, called on the element that the array holds.
    EXPECT_EQ(dqFirstValue(dqMustBeFullDouble(array)), 3);
    window->setInstanceData("window", nullptr);
    EXPECT_EQ(dqToFullDouble(array), nullptr);
    // An array that holds no objects and an empty object array both give a null pointer instead of
    // an error.
    EXPECT_FALSE(omGetArrayElement(dqMakeDouble(1), 0));
    EXPECT_FALSE(omGetArrayElement(omCreateVZOBEmpty(), 0));
}

TEST_F(ClassObjectsTest, ListenersMayDeleteTheInstanceThatCallsThem) {
    // Lambdas that become plain function pointers cannot capture, so the record has to be static;
    // it is cleared in case the test runs again.
    static std::string heard;
    heard.clear();
    const VZOEventCallback second = [](VZOInterface*, VZOEventData*, void*) { heard += "second "; };
    const VZOEventCallback first = [](VZOInterface* i, VZOEventData*, void* add) {
        heard += "first ";
        // The address of second arrives as the listener's data. Each call of first adds one more
        // listener in the middle of the event.
        i->addEventListener("Resize", reinterpret_cast<VZOEventCallback>(add), i);
        i->deleteInstance(0);
    };
    window->addEventListener("Resize", first, reinterpret_cast<void*>(second));
    window->addEventListener("Resize", second, nullptr);
    window->fireEvent(VZOGetPublicClient(), "Move", nullptr);
    EXPECT_EQ(heard, "");
    // Deletion is refused here, so the event goes on to second after first has asked for it.
    WindowInfo::deletable = false;
    window->fireEvent(VZOGetPublicClient(), "Resize", nullptr);
    EXPECT_EQ(heard, "first second ") << "one added meanwhile waits for the next event";
    WindowInfo::deletable = true;
    heard.clear();
    // Now first succeeds in deleting the instance, and the two second listeners registered by then
    // are not called.
    window->fireEvent(VZOGetPublicClient(), "Resize", nullptr);
    EXPECT_EQ(heard, "first ");
    EXPECT_TRUE(window->isDeleted());
    // The fixture's pointer keeps the deleted instance usable for questions, and its data pointer
    // is still there.
    EXPECT_EQ(window->getInstanceData("window"), &size);
}
