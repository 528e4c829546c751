// Tables of reactions, and the reactions that many classes share.
#include "object_model/listeners/property_listeners.h"

#include "bridges/dictionary_bridge.h"
#include "tests/object_model/test_classes.h"

using namespace qv;

namespace {

// Checks tables that bind functions to property names, and reactions shared by classes. The first
// test attaches a table to the test item class, sets properties by script and compares what the
// listeners appended to this string, so it is cleared before each step. The second calls the
// shared reactions directly with made-up changes.
std::string seen;
std::string number(PropertyValue v) { return std::to_string(static_cast<int>(v.d)); }

void beforeWidth(const PropertyChange& c) { seen += "before " + number(c.current) + " " + number(c.next) + "; "; }
// A change that does not come from a set would be marked as announced.
void afterWidth(const PropertyChange& c) {
    seen += "after " + number(c.current) + " " + number(c.next) + (c.fromSet ? "; " : " announced; ");
}
void labelChanged(const PropertyChange& c) { seen += std::string(c.record->name) + " " + c.current.as<char>() + "; "; }
void deleteObject(const PropertyChange& c) { qbdDestroyObject(c.object); }

// Secret has two rows on purpose: the first deletes the object, after which the second must not
// run.
constexpr ListenerBinding bindings[] = {
    {"Width", beforeWidth, afterWidth},
    {"Label", nullptr, labelChanged},
    {"Secret", nullptr, deleteObject},
    {"Secret", nullptr, labelChanged},
};

TEST(PropertyListeners, ReactToTheirPropertyInEveryObjectOfTheClass) {
    TestHost& it = objectHost();
    // Being static, this attaches the table once per process, so repeating the test does not make
    // each listener answer twice.
    static const bool attached =
        (attachListeners(objectClassOf(TESTITEM_object)->dictionaryClass, bindings, "Test:Bad"), true);
    ASSERT_TRUE(attached);
    it.run("i = testitem('Width', 2); j = testitem; b = testbox;");
    seen.clear();
    it.run("set(i, 'Width', 3); set([i j], 'Label', 'x'); set(b, 'Width', 9, 'Label', 'y')");
    // The listener before the change sees the old value 2 and the next 3; the one after it sees 3
    // for both. Label answers once each for i and j, while b, of another class, stays silent.
    EXPECT_EQ(seen, "before 2 3; after 3 3; Label x; Label x; ");
    seen.clear();
    it.run("set(i, 'Secret', 1)");
    EXPECT_EQ(seen, "");
    EXPECT_EQ(it.value("ishandle(i)"), "false");
    it.run("delete([j b])");

    constexpr ListenerBinding wrong[] = {{"Nothing", nullptr, afterWidth}};
    try {
        // An unknown property name throws, with the last argument as the identifier.
        attachListeners(objectClassOf(TESTITEM_object)->dictionaryClass, wrong, "ZEVRA:qv:test:BadProperty");
        FAIL();
    } catch (const Tavrin::QException& e) {
        EXPECT_STREQ(e.identifier(), "ZEVRA:qv:test:BadProperty");
    }
}

TEST(PropertyListeners, KeepTransparencyWithSmoothing) {
    objectHost().run("b = testbox;");
    GObject_tag* box = objectOf("b");
    // Calls a reaction as if a set had just happened. KnownValue returns a fixed value in place of
    // the object's real property, so any kind of value can be tried on the same box.
    const auto tell = [&](Reaction& reaction, PropertyValue value) {
        struct KnownValue final : CurrentValue {
            explicit KnownValue(PropertyValue value) : value(value) {}
            PropertyValue get() const override { return value; }
            PropertyValue value;
        };
        reaction({box, KnownValue(value), value, true, nullptr});
        return box->transparent;
    };
    EXPECT_FALSE(tell(lineSmoothingChanged, 0));
    EXPECT_TRUE(tell(lineSmoothingChanged, 1));
    // Outside a figure there is no colour table to allocate colours in.
    Color_tag* color = create_ColorPtrFromRGB(1, 0, 0);
    const ColorSpec spec = {-1, color}, none = {0, nullptr};
    // Each reaction gets a colour and then none, and has to cope with both outside a figure.
    for (Reaction* each : {allocateColor, releaseColor}) tell(*each, color), tell(*each, static_cast<void*>(nullptr));
    for (Reaction* each : {allocateMeshColor, releaseMeshColor}) tell(*each, &spec), tell(*each, &none);
    EXPECT_FALSE(gotten(color));
    destroy_ColorPtr(color);
    objectHost().run("delete(b)");
}

}  // namespace
