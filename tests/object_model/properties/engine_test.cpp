// Special words, refusals and the order of things in a set.
#include "object_model/properties/engine.h"

#include "object_model/object_deletion.h"
#include "object_model/properties/defaults.h"
#include "tests/bridges/listening.h"
#include "tests/object_model/test_classes.h"

namespace {

// Runs a script after each set of a property.
class AfterSet : public FunctionListener {
public:
    // The lambda keeps the pointer to the script and not a copy, so the text has to live as long
    // as the listener; a string literal does. The listener registers its own address, so it must
    // stay in place while sets on the object can still reach it.
    AfterSet(GObject_tag* object, const char* property, const char* script)
        : FunctionListener([script](QBEvent&) { host().run(script); }) {
        object->qbi->addListener(object->qbi->getProperty(property), QBPropInfo::propertyPostSetEvent(), this);
    }
};

}  // namespace

TEST(PropertyEngine, KnowsSpecialWords) {
    TestHost& it = objectHost();
    // The default 'above' differs from the factory value 'none', so the outcome shows which of the
    // two a word has fetched.
    it.run("b = testbox; set(b, 'DefaultTestitemLabel', 'above'); i = testitem('Parent', b);");
    // The words count in lower case alone: 'Default' is stored as plain text. A backslash in front
    // of a special word is dropped and the word stored, while '\other' keeps its backslash because
    // 'other' has no special meaning. On an ordinary property 'remove' ends at the default, as
    // 'default' does.
    const struct {
        const char *value, *label;
    } cases[] = {
        {"default", "'above'"},     {"remove", "'above'"},    {"factory", "'none'"},      {"Default", "'Default'"},
        {"\\default", "'default'"}, {"\\remove", "'remove'"}, {"\\factory", "'factory'"}, {"\\other", "'\\other'"},
    };
    for (const auto& c : cases) {
        it.run(std::string("set(i, 'Label', '") + c.value + "')");
        EXPECT_EQ(it.value("get(i, 'Label')"), c.label) << c.value;
    }
    // For a default, 'remove' takes the entry away, so storing that very word as the value needs
    // the backslash.
    it.run("set(b, 'DefaultTestitemLabel', '\\remove')");
    EXPECT_EQ(it.value("get(b, 'DefaultTestitemLabel')"), "'remove'");
    // After the removal neither b nor the root holds a default for Label, and the query ends at
    // the factory value.
    it.run("set(b, 'DefaultTestitemLabel', 'remove')");
    EXPECT_EQ(it.value("get(b, 'DefaultTestitemLabel')"), "'none'");
    it.run("delete(b)");
}

TEST(PropertyEngine, ExplainsWhatCannotBeSet) {
    TestHost& it = objectHost();
    it.run("b = testbox('Tag', 'kept');");
    // An error about a default names the class and property that the default is for:
    // 'DefaultTestboxType' on the root is reported as 'Type' of testbox. Asking for the possible
    // values, as in x = set(b, 'Type'), is refused with the same text as a set. Selected refuses a
    // default both when it is set and when it is queried.
    const struct {
        const char *script, *text;
    } cases[] = {
        {"set(b, 'Type', 'line')", "Attempt to modify read-only testbox property: 'Type'."},
        {"set(0, 'DefaultTestboxType', 'line')", "Attempt to modify read-only testbox property: 'Type'."},
        {"set(0, 'DefaultTestboxSelected', 'on')", "Default can not be set for testbox property: 'Selected'."},
        {"get(0, 'DefaultTestboxSelected')", "Default can not be queried for testbox property: 'Selected'."},
        {"set(0, 'FactoryTestboxWidth', 2)", "Factory properties can only be queried, not set"},
        {"x = set(0, 'FactoryTestboxWidth')", "Factory properties can only be queried, not set"},
        {"x = set(b, 'Type')", "Attempt to modify read-only testbox property: 'Type'."},
        {"set(b, 'ApplicationData', 5)", "Bad value for testbox property: 'ApplicationData'."},
        {"set(b, 'Style', 'wavy')", "Bad value for testbox property: 'Style'."},
        {"set(b, 'Nonsense', 1)", "Invalid testbox property: 'Nonsense'."},
    };
    for (const auto& c : cases) EXPECT_EQ(it.errorOf(c.script).text, c.text) << c.script;
    EXPECT_EQ(it.value("get(b, 'Tag')"), "'kept'");
    it.run("delete(b)");
}

TEST(PropertyEngine, StaysQuietWhileErrorsAreOff) {
    GObject_tag* box = objectOf("testbox");
    // While this object lives, until the end of the test, failures have to show in return values
    // and not as errors of the host.
    qv::PropertyErrorsOff quiet;
    PropertyRef* ref = nullptr;
    EXPECT_FALSE(HO_FindProperty(box, "Nonsense", &ref));
    EXPECT_EQ(ref, nullptr);
    // A read-only property is found like any other; the refusal comes with the set, as the result
    // 2.
    ASSERT_TRUE(HO_FindProperty(box, "Type", &ref));
    EXPECT_EQ(HO_SetPropertyValue(box, ref, dqMakeText("line")), 2);
    // A name that ends after the class stands for no single property, so the lookup answers false,
    // and the set that follows is refused with 2 as well.
    ASSERT_FALSE(HO_FindProperty(box, "DefaultTestitem", &ref));  // all defaults of a class
    EXPECT_EQ(HO_SetPropertyValue(box, ref, dqMakeDouble(1)), 2);
    HO_Delete(box);
}

TEST(PropertyEngine, TurnsTheModeToManual) {
    TestHost& it = objectHost();
    it.run("b = testbox;");
    EXPECT_EQ(it.value("get(b, 'LimitsMode')"), "'auto'");
    {
        // The inner block limits the life of this object. While it exists a set of Limits leaves
        // the mode at 'auto'; the same kind of set after the block turns it to 'manual'.
        qv::DefaultsBeingApplied replay;
        it.run("set(b, 'Limits', [2 3])");
        EXPECT_EQ(it.value("get(b, 'LimitsMode')"), "'auto'");
    }
    // Watching starts after the first set, so the list of events holds just those of the second.
    it.watch("b");
    it.run("set(b, 'Limits', [2 5])");
    EXPECT_EQ(it.value("get(b, {'Limits' 'LimitsMode'})"), "{[2 5] 'manual'}");
    // The mode reports its change before Limits does, so a listener on Limits already finds the
    // mode at 'manual'.
    EXPECT_EQ(it.takeEvents(), (std::vector<std::string>{"set LimitsMode", "set Limits"}));
    it.run("delete(b)");
}

TEST(PropertyEngine, LeavesMarkedPropertiesAloneDuringADefaultPass) {
    GObject_tag* box = objectOf("testbox('Width', 3)");
    PropertyRef* ref = nullptr;
    ASSERT_TRUE(HO_FindProperty(box, "Width", &ref));
    {
        // The first set in the pass stores 4 and marks Width; the second finds the mark and leaves
        // the value alone. Both return 0, so the result does not tell a skipped set from a stored
        // one, and the value has to be read back after the block.
        qv::DefaultPass pass(box, qv::PassMode::everyProperty);
        EXPECT_EQ(HO_SetPropertyValue(box, ref, dqMakeDouble(4)), 0);
        EXPECT_EQ(HO_SetPropertyValue(box, ref, dqMakeDouble(5)), 0);  // set already
    }
    EXPECT_EQ(qv::fetchValue(ref->record, box, qv::Asker::user).d, 4);
    HO_Delete(box);
}

TEST(PropertyEngine, SurvivesDeletionByAListener) {
    TestHost& it = objectHost();
    it.run("b = testbox;");
    // The set of Limits turns the mode first, and the listener on the mode deletes b at that
    // moment. The engine is then still busy with Limits and has Width to come, so it must notice
    // that its object is gone and end with an error instead of going on.
    AfterSet listener(objectOf("b"), "LimitsMode", "delete(b)");
    EXPECT_EQ(it.errorOf("set(b, 'Limits', [2 3], 'Width', 2)").text, "Invalid handle");
    EXPECT_EQ(it.value("ishandle(b)"), "false");
}

TEST(PropertyEngine, ConvertsWithoutArraysWherePropertiesAllowIt) {
    GObject_tag* box = objectOf("testbox('Label', 'abc', 'UserData', {1 'x'}, 'Width', 3)");
    // Each row pairs an array equal to the stored value with one that differs.
    // DefaultTestitemLabel is not set on the box, so its current value is the factory 'none'.
    const struct {
        const char* name;
        dqArray_tag *same, *other;
    } cases[] = {
        {"Label", dqMakeText("abc"), dqMakeText("abd")},
        {"Width", dqMakeDouble(3), dqMakeDouble(4)},
        {"UserData", host().array("{1 'x'}"), dqMakeDouble(1)},
        {"DefaultTestitemLabel", dqMakeText("none"), dqMakeText("abc")},
    };
    for (const auto& c : cases) {
        PropertyRef* ref = nullptr;
        ASSERT_TRUE(HO_FindProperty(box, c.name, &ref));
        void (*release)(PropertyValue, PropertyRecord*, GObject_tag*);
        void (*free)(void*, PropertyRecord*);
        bool failed;
        // The call also hands out the function that gives the value back, so release must wait
        // until both comparisons are done.
        PropertyValue value = HO_GetInternalValue(box, ref, &release, &failed);
        EXPECT_FALSE(failed);
        // The same stored value is compared twice: for Width, 3 against 3 has to be equal and 3
        // against 4 not. The pointer comparison with c.same tells which answer is expected.
        for (dqArray_tag* array : {c.same, c.other}) {
            PropertyValue given = HO_ArrayToInternalValue(box, ref, array, &free, &failed);
            EXPECT_FALSE(failed);
            EXPECT_EQ(HO_ValuesEqual(box, ref, value, given), array == c.same) << c.name;
            // The function is null where the converted value needs no freeing. The local name free
            // hides the C library's function here.
            if (free) free(given.p, ref->record);
        }
        release(value, ref->record, box);
    }
    PropertyRef* width = nullptr;
    ASSERT_TRUE(HO_FindProperty(box, "Width", &width));
    void (*free)(void*, PropertyRecord*);
    // Starting from false makes sure that it is the failed conversion of text to a number that
    // raises the flag.
    bool failed = false;
    HO_ArrayToInternalValue(box, width, dqMakeText("abc"), &free, &failed);
    EXPECT_TRUE(failed);
    HO_Delete(box);
}
