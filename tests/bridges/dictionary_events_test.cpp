// Which events of graphics objects listeners receive, in which order, and what listeners may do meanwhile.
#include "bridges/dictionary_bridge.h"
#include "include/property_access.h"
#include "object_model/properties/engine.h"
#include "tests/bridges/listening.h"
#include "tests/object_model/test_classes.h"

namespace {

double widthOf(GObject_tag* o) { return static_cast<TestData*>(o->privateData)->width; }
std::string text(double number) { return std::to_string(static_cast<int>(number)); }

class DictionaryEvents : public testing::Test {
protected:
    // The log is one static string for the whole program, so it is emptied here: a test starts
    // without notes from creation or an earlier test.
    DictionaryEvents() {
        it.run("b = testbox('Width', 1); i = testitem('Parent', b);");
        box = objectOf("b");
        item = objectOf("i");
        takeNotes();
    }
    // Some tests delete b themselves, hence the guard. This body runs before the members go, so
    // the listeners still exist while the deletion sends its events.
    ~DictionaryEvents() override { it.run("if ishandle(b), delete(b); end"); }

    // The object gets a raw pointer. The vector of unique_ptrs owns the listener, so its address
    // stays valid when the vector grows.
    FunctionListener& on(GObject_tag* o, const char* property, QBEventInfo* event,
                         std::function<void(QBEvent&)> react) {
        FunctionListener& listener = *listeners.emplace_back(std::make_unique<FunctionListener>(std::move(react)));
        o->qbi->addListener(o->qbi->getProperty(property), event, &listener);
        return listener;
    }
    // The interface itself is the source here, where the other overload passes a property. The
    // text is kept as a pointer and has to outlive the listener.
    void on(GObject_tag* o, QBEventInfo* event, const char* what) {
        o->qbi->addListener(
            o->qbi, event,
            listeners.emplace_back(std::make_unique<FunctionListener>([what](QBEvent&) { note(what); })).get());
    }
    void noteSets(GObject_tag* o, const char* property) {
        on(o, property, QBPropInfo::propertyPreSetEvent(), [=](QBEvent&) { note(std::string("before ") + property); });
        on(o, property, QBPropInfo::propertyPostSetEvent(), [=](QBEvent&) { note(std::string("after ") + property); });
    }

    TestHost& it = objectHost();
    GObject_tag *box, *item;
    std::vector<std::unique_ptr<FunctionListener>> listeners;
};
QBEventInfo* before() { return QBPropInfo::propertyPreSetEvent(); }
QBEventInfo* after() { return QBPropInfo::propertyPostSetEvent(); }

TEST_F(DictionaryEvents, ComeAroundTheStore) {
    // The width is 1 at first and getNewValue gives 2, hence "1 becomes 2". The cases build on one
    // another. With 3 and 4 in one command, the first is stored before the second is announced,
    // hence "3 becomes 4". The value -1 is refused before either event.
    on(box, "Width", before(), [&](QBEvent& e) {
        note(text(widthOf(box)) + " becomes " +
             text(*static_cast<double*>(static_cast<QBPropertySetEvent&>(e).getNewValue())));
    });
    on(box, "Width", after(), [&](QBEvent&) { note("is " + text(widthOf(box))); });
    const struct {
        const char *script, *notes;
    } cases[] = {
        {"set(b, 'Width', 2)", "1 becomes 2, is 2"},
        {"set(b, 'Width', 2)", ""},  // it is 2
        {"set(b, 'Width', 3, 'Width', 4)", "2 becomes 3, is 3, 3 becomes 4, is 4"},
        {"set(i, 'Width', 5)", ""},
        {"try, set(b, 'Width', -1), catch, end", ""},
    };
    for (const auto& c : cases) {
        it.run(c.script);
        EXPECT_EQ(takeNotes(), c.notes) << c.script;
    }
}

TEST_F(DictionaryEvents, TurnTheModeToManualInsideTheSet) {
    noteSets(box, "Limits");
    noteSets(box, "LimitsMode");
    // The mode changes in a nested set that runs between the two events of the outer one, so its
    // notes lie inside the pair for Limits.
    it.run("set(b, 'Limits', [2 3])");
    EXPECT_EQ(takeNotes(), "before Limits, before LimitsMode, after LimitsMode, after Limits");
    it.run("set(b, 'LimitsMode', 'auto')");
    takeNotes();
    it.run("set(b, 'Limits', [2 3])");  // the same limits, but the mode has to follow
    EXPECT_EQ(it.value("get(b, 'LimitsMode')"), "'manual'");
}

TEST_F(DictionaryEvents, OfADeletionGoFromTheObjectToItsChildren) {
    // Lets DeleteFcn scripts write to the listeners' log, so one string shows how callbacks and
    // events interleave. The text is copied into the log before it is freed.
    inRegisterFunction("noteText", [](int, dqArray_tag**, int, dqArray_tag** prhs) {
        char* said = dqArrayToString(prhs[0]);
        note(said);
        dqFree(said);
    });
    on(box, QBInterface::objectBeingDestroyedEvent(), "box goes");
    on(box, QBInterface::objectChildRemovedEvent(), "box loses item");
    on(item, QBInterface::objectBeingDestroyedEvent(), "item goes");
    it.run(
        "set(b, 'DeleteFcn', 'noteText(''DeleteFcn of box''); noteText(get(b, ''BeingDeleted''))');"
        "set(i, 'DeleteFcn', 'noteText(''DeleteFcn of item'')'); delete(b)");
    // The item goes through its callback and event after the box has announced its own end, and
    // the box reports the loss last.
    EXPECT_EQ(takeNotes(), "DeleteFcn of box, on, box goes, DeleteFcn of item, item goes, box loses item");
    EXPECT_EQ(it.value("[ishandle(b) ishandle(i)]"), "[false false]");
}

TEST_F(DictionaryEvents, ListenersMayDoWhatTheyLike) {
    it.run("other = testitem('Parent', b);");
    noteSets(item, "Width");
    {  // listeners delete themselves and add others, which the next set notifies
        auto* once = new FunctionListener([&](QBEvent&) {});
        delete once;
        FunctionListener* second = new FunctionListener([](QBEvent&) { note("second"); });
        FunctionListener* first = nullptr;
        // The lambda deletes the listener that runs it, which works because eventFired calls a
        // copy of the function. It adds second while the event is being sent: that round does not
        // reach it, the set to 3 does.
        first = new FunctionListener([&](QBEvent& e) {
            note("first");
            QBInterface* i = e.getSource();
            i->addListener(i->getProperty("Width"), after(), second);
            delete first;
        });
        item->qbi->addListener(item->qbi->getProperty("Width"), after(), first);
        it.run("set(i, 'Width', 2)");
        EXPECT_EQ(takeNotes(), "before Width, after Width, first");
        it.run("set(i, 'Width', 3)");
        EXPECT_EQ(takeNotes(), "before Width, after Width, second");
        delete second;
    }
    // Before the change: nothing is stored, and nobody else is notified of it.
    on(item, "Width", before(), [&](QBEvent&) { it.run("delete(i)"); });
    // Added after the deleting listener, so its silence shows that the round stops once the object
    // is gone. The listener of noteSets came first and is still heard.
    on(item, "Width", before(), [](QBEvent&) { note("too late"); });
    it.run("set(i, 'Width', 4)");
    EXPECT_EQ(takeNotes(), "before Width");
    // After it: the object's parent is deleted with it.
    on(objectOf("other"), "Width", after(), [&](QBEvent&) { it.run("delete(b)"); });
    it.run("set(other, 'Width', 4)");
    EXPECT_EQ(it.value("[ishandle(i) ishandle(other) ishandle(b)]"), "[false false false]");
}

TEST_F(DictionaryEvents, AnErrorEndsTheSet) {
    on(box, "Width", before(), [](QBEvent&) { dqErrorMsgIdAndTxt("My:id", "not %s", "now"); });
    EXPECT_EQ(it.errorOf("set(b, 'Width', 7)"), (HostError{"My:id", "not now"}));
    EXPECT_EQ(it.value("get(b, 'Width')"), "1");
}

// The attachment is the label that begins the note. fromSet tells a real set from an event sent by
// hand.
void noteAttachment(QBInterface* i, void* attachment, void* value, bool fromSet) {
    note(static_cast<const char*>(attachment) + text(*static_cast<double*>(value)) + (fromSet ? "" : " announced") +
         (i->getLifeState() < 2 ? "" : " dying"));
}

TEST_F(DictionaryEvents, ReachTheCallbacksOfAClass) {
    char boxName[] = "box ", itemName[] = "item ";
    it.run("b2 = testbox('Parent', b, 'Width', 1);");
    qbdSetAttachment(box->qbi, boxName);
    qbdSetAttachment(item->qbi, itemName);
    // One listener serves the class, but the callback runs for objects with an attachment: b2 is a
    // testbox too and stays silent until it gets one below.
    QBListener* forClass = qbdNewClassPostSetListener(box->qbi->getDatabaseClass(), "Width", noteAttachment);
    const struct {
        const char *script, *notes;
    } ofClass[] = {
        {"set(b, 'Width', 2)", "box 2"},
        {"set(b2, 'Width', 2)", ""},  // nothing attached
        {"set(i, 'Width', 2)", ""},   // another class
    };
    for (const auto& c : ofClass) {
        it.run(c.script);
        EXPECT_EQ(takeNotes(), c.notes) << c.script;
    }
    qbdSetAttachment(objectOf("b2")->qbi, boxName);
    it.run("set(b, 'Width', 3); set(b2, 'Width', 4)");
    EXPECT_EQ(takeNotes(), "box 3, box 4");
    // The event carries the caller's own number, not the stored width of 3, and the callback
    // learns that no set took place.
    double told = 9;
    qbiSendPropertyPostSetEvent(box->qbi, box->qbi->getProperty("Width"), &told, 1);
    EXPECT_EQ(takeNotes(), "box 9 announced");

    QBListener* nowhere = qbdNewClassPostSetListener(box->qbi->getDatabaseClass(), "Nothing", noteAttachment);
    // A name that matches no property is accepted above, but "Lim" begins both Limits and
    // LimitsMode and is refused.
    EXPECT_THROW(qbdNewClassPostSetListener(box->qbi->getDatabaseClass(), "Lim", noteAttachment), Tavrin::QException);
    for (QBListener* each : {forClass, nowhere}) qbdDeleteListener(each);
    it.run("set(b, 'Width', 5)");
    EXPECT_EQ(takeNotes(), "");
}

void noteChild(QBInterface* child, void* what, void*, bool) {
    note(static_cast<const char*>(what) + std::string(child->getDatabaseClass()->getName()));
}

TEST_F(DictionaryEvents, TellOfChildren) {
    char added[] = "new ", removed[] = "lost ";
    QBListener* listeners[] = {qbdNewChildAddedListener(box->qbi, noteChild, added),
                               qbdNewChildRemovedListener(box->qbi, noteChild, removed)};
    // A change of parent counts as a loss and, on the way back, as an addition. The fixture's item
    // was there before and is not reported.
    it.run("c = testitem('Parent', b); set(c, 'Parent', 0); set(c, 'Parent', b); delete(c)");
    EXPECT_EQ(takeNotes(), "new testitem, lost testitem, new testitem, lost testitem");
    for (QBListener* each : listeners) qbdDeleteListener(each);
}

}  // namespace
