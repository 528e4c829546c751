// Property values by name, handle and client id, without host arrays.
#include "include/property_access.h"

#include <functional>

#include "include/library_exception.h"
#include "object_model/object_deletion.h"
#include "tests/object_model/test_classes.h"

// Reads and writes object properties from C++ through each family of access functions and checks
// that they agree. Functions starting with go take the object, those with h its handle; pmo and pm
// do the same with a client's own ids, which a property map ties to names. Other tests cover
// conversion, defaults and unknown names. Failures show only as neutral results, since these
// functions report no error to the caller.
TEST(PropertyAccessors, ReachTheSameValueInEveryWay) {
    GObject_tag* box = objectOf("testbox");
    static PropertyMap_tag* const map = newPropertyMap("testbox");  // clients keep theirs for good
    addPropertyToPropertyMap(map, "Width", 7);
    addPropertyToPropertyMap(map, "Label", 3);
    // Copied now, because the handle is still used after the object has been deleted.
    double h = box->handle;

    const struct {
        double value;
        // Names may differ in case or be shortened, as width and Wid show. Lists of names end with
        // nullptr and lists of ids with -1, since the functions cannot tell how many arguments
        // they got.
        std::function<void(double)> set;
    } setters[] = {
        {2, [&](double v) { goSetDouble(box, "width", v); }},
        {3, [&](double v) { hSetDouble(h, "Wid", v); }},
        {4, [&](double v) { pmoSetDouble(box, map, 7, v); }},
        {5, [&](double v) { pmSetDouble(h, map, 7, v); }},
        {6, [&](double v) { goSet(box, "Width", v, "Label", "x", nullptr); }},
        {7, [&](double v) { hSet(h, "Label", "y", "Width", v, nullptr); }},
        {8, [&](double v) { pmoSet(box, map, 7, v, 3, "z", -1); }},
        {9, [&](double v) { pmSet(h, map, 3, "last", 7, v, -1); }},
    };
    for (const auto& s : setters) {
        s.set(s.value);
        EXPECT_EQ(goGetDouble(box, "Width"), s.value);
        EXPECT_EQ(hGetDouble(h, "Width"), s.value);
        EXPECT_EQ(pmoGetDouble(box, map, 7), s.value);
        EXPECT_EQ(pmGetDouble(h, map, 7), s.value);
    }
    void* label = pmGetPointer(h, map, 3);
    EXPECT_STREQ(static_cast<char*>(label), "last");
    // A pointer that was fetched is given back under the same id.
    pmReleasePointer(h, map, 3, label);

    EXPECT_EQ(pmoGetHandle(box, map, 5), -1.0);  // an id that the map does not have
    EXPECT_EQ(pmoGetDouble(box, map, 5), 0.0);
    EXPECT_EQ(pmoGetInt(box, map, -3), 0);
    HO_Delete(box);
    // On a dead handle, setting does nothing and reading gives 0, or -1 where a handle is asked
    // for.
    hSetDouble(h, "Width", 1);
    EXPECT_EQ(hGetDouble(h, "Width"), 0.0);
    EXPECT_EQ(pmGetHandle(h, map, 7), -1.0);
}

TEST(PropertyAccessors, ConvertNumbersAndLeavePointersAlone) {
    GObject_tag* box = objectOf("testbox('Width', 2.5, 'Count', 7, 'Label', 'abc')");
    // The fraction is cut off, so 2.5 reads as 2.
    EXPECT_EQ(goGetInt(box, "Width"), 2);
    EXPECT_EQ(goGetDouble(box, "Count"), 7.0);
    goSetInt(box, "Width", 4);
    // Too large for an int, so the value stops at the largest one.
    goSetDouble(box, "Count", 1e10);
    EXPECT_EQ(goGetDouble(box, "Width"), 4.0);
    EXPECT_EQ(goGetInt(box, "Count"), INT32_MAX);

    // A number for a text and a pointer for a number are both ignored, so Label is still abc
    // below.
    goSetInt(box, "Label", 5);
    goSetPointer(box, "Count", box);
    EXPECT_EQ(goGetInt(box, "Label"), 0);
    EXPECT_EQ(goGetPointer(box, "Count"), nullptr);
    void* label = goGetPointer(box, "Label");
    EXPECT_STREQ(static_cast<char*>(label), "abc");
    // The copy belongs to the caller and is freed, while the fetched label is released.
    void* copy = goCopyPointer(box, "Label", label);
    EXPECT_STREQ(static_cast<char*>(copy), "abc");
    goFreePointer(box, "Label", copy);
    goReleasePointer(box, "Label", label);
    HO_Delete(box);
}

TEST(PropertyAccessors, SeeAndSetDefaults) {
    GObject_tag* box = objectOf("testbox");
    EXPECT_EQ(goGetDouble(box, "DefaultTestitemWidth"), 1.0);  // the factory value
    goSetDouble(box, "DefaultTestitemWidth", 3);
    EXPECT_EQ(goGetDouble(box, "DefaultTestitemWidth"), 3.0);
    EXPECT_EQ(goGetDouble(box, "FactoryTestitemWidth"), 1.0);
    // Factory values cannot be changed: this has no effect, and the value is still 1 below.
    goSetDouble(box, "FactoryTestitemWidth", 5);
    goSetPointer(box, "DefaultTestitemLabel", utStrdup("mine"));  // taken over
    EXPECT_STREQ(static_cast<char*>(goGetPointer(box, "DefaultTestitemLabel")), "mine");
    EXPECT_EQ(goGetDouble(box, "FactoryTestitemWidth"), 1.0);
    EXPECT_EQ(goGetDouble(box, "DefaultNonsenseWidth"), 0.0);
    HO_Delete(box);
}

TEST(PropertyAccessors, StopAtAnUnknownName) {
    GObject_tag* box = objectOf("testbox('Width', 2)");
    // Pairs are applied in order until a name is unknown. Count has its 5 by then, but Width is
    // never reached and keeps 2.
    goSet(box, "Count", 5, "Nonsense", 1.0, "Width", 9.0, nullptr);
    EXPECT_EQ(goGetInt(box, "Count"), 5);
    EXPECT_EQ(goGetDouble(box, "Width"), 2.0);
    HO_Delete(box);
}

TEST(LibraryException, CarriesAMessage) {
    TestHost& it = objectHost();
    // The exception is thrown as a pointer. Its code 2 supplies the message that the script error
    // carries.
    inRegisterFunction("failing", [](int, dqArray_tag**, int, dqArray_tag**) { throw new qv::CQVException(2); });
    EXPECT_EQ(it.errorOf("failing"), (HostError{"ZEVRA:Plexiview:qvError", "Invalid graphics object handle"}));
    EXPECT_STREQ(qv::CQVException().what(), "");
}
