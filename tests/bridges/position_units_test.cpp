// Changes of a position's units, and the events that they send. Windows, figures and the conversion are stubs: a
// position in other units is ten times as large.
#include <gtest/gtest.h>

#include "bridges/dictionary_bridge.h"
#include "include/internal/figure_services.h"
#include "include/internal/root_services.h"
#include "tests/bridges/listening.h"

// Static, so the fixture sets it back to true for each test. Without a window the stub gives null,
// and the units then change without events.
static bool hasWindow = true;
// Lend their addresses as a figure and a window; neither is read through the cast pointers.
static int figure, window;

WinRec_tag* gf_window(GObject_tag* f) { return f && hasWindow ? reinterpret_cast<WinRec_tag*>(&window) : nullptr; }
GObject_tag* get_parent_figure(const GObject_tag*) { return reinterpret_cast<GObject_tag*>(&figure); }
GObject_tag* get_root_object() { return nullptr; }
WinRec_tag* get_root_window(GObject_tag*) { return nullptr; }
// Multiplies by ten whatever the units, so the numbers show how many conversions were stored: 1,
// 10, 100, 1000.
void setUnitPosUnits(WinRec_tag*, UnitPos* p, int units, const zkrect*) {
    p->rect = {p->rect.x * 10, p->rect.y * 10, p->rect.width * 10, p->rect.height * 10};
    p->units = units;
}
void setUnitPosUnits0(WinRec_tag* w, UnitPos* p, int units, const zkrect* r) { setUnitPosUnits(w, p, units, r); }
zevraRect* getUnitPosPosition(WinRec_tag*, UnitPos* p, const zkrect*) { return &p->rect; }
zevraRect* getUnitPosPosition0(WinRec_tag*, UnitPos* p, const zkrect*) { return &p->rect; }

namespace {

struct Shapes : QBClass {
    Shapes() : QBClass("shape") { addProperty(new QBPropInfoTemplate("Position", DoubleDataType::getType())); }
};

class PositionUnits : public testing::Test {
protected:
    PositionUnits() {
        hasWindow = true;
        i->setLifeState(1);
        takeNotes();
    }
    // Runs before the members are destroyed, so the object is released while its listeners and
    // position still exist.
    ~PositionUnits() override { qbiReleaseReference(i); }
    void noteTo(QBEventInfo* event, const char* when) {
        // Notes the announced value beside the stored one: "10 while 1" means that the event came
        // before the store.
        auto& listener = *listeners.emplace_back(std::make_unique<FunctionListener>([this, when](QBEvent& e) {
            const auto* told = static_cast<const double*>(static_cast<QBPropertySetEvent&>(e).getNewValue());
            note(when + std::to_string(int(told[0])) + " while " + std::to_string(int(position.rect.x)));
        }));
        i->addListener(i->getProperty("Position"), event, &listener);
    }

    static Shapes& shapes() {
        static auto& only = *new Shapes;
        return only;
    }
    // The object's data is this struct itself, not a copy. It is declared before i, which takes
    // its address.
    RelativeUnitPos position{{1, 2, 3, 4}, UNITS_PIXELS};
    QBInterface* i = new QBInterface(&position, &shapes());
    std::vector<std::unique_ptr<FunctionListener>> listeners;
    const zkrect reference = {};
};

TEST_F(PositionUnits, ChangeWithTheEventsOfASet) {
    noteTo(QBPropInfo::propertyPreSetEvent(), "before ");
    noteTo(QBPropInfo::propertyPostSetEvent(), "after ");
    qbdSetRelativeUnitPosUnits(i, &position, UNITS_POINTS, &reference, "Position", false);
    EXPECT_EQ(takeNotes(), "before 10 while 1, after 10 while 10");
    // The position is in points already, yet it is converted once more, from 10 to 100. With true
    // as the last argument the events are the same.
    qbdSetUnitPosUnits(i, &position, UNITS_POINTS, &reference, "Position", true);
    EXPECT_EQ(takeNotes(), "before 100 while 10, after 100 while 100");
    hasWindow = false;
    qbdSetUnitPosUnits(i, &position, UNITS_INCHES, &reference, "Position", false);
    EXPECT_EQ(takeNotes(), "");
    EXPECT_EQ(position.rect.x, 1000);
}

TEST_F(PositionUnits, StayWhenAListenerDeletesTheObject) {
    FunctionListener end([&](QBEvent&) { qbiDestroy(i); });
    i->addListener(i->getProperty("Position"), QBPropInfo::propertyPreSetEvent(), &end);
    noteTo(QBPropInfo::propertyPostSetEvent(), "after ");
    // The listener destroys the object before the store: x stays 1 and no event follows. A second
    // call on the destroyed object changes nothing either; i still points to valid memory, as the
    // fixture holds its reference.
    qbdSetUnitPosUnits(i, &position, UNITS_POINTS, &reference, "Position", false);
    EXPECT_EQ(takeNotes(), "");
    EXPECT_EQ(position.rect.x, 1);
    qbdSetUnitPosUnits(i, &position, UNITS_POINTS, &reference, "Position", false);
    EXPECT_EQ(position.rect.x, 1);
}

}  // namespace
