/*
 * Checks the course of a property set or get: events before it, the store or read, events after
 * it, and what ends it early. Listeners sit on a class or on one object, and both kinds write into
 * the same log as the store does, so the expected texts show the order. Several listeners
 * interfere on purpose, by throwing, setting again, destroying the object or removing listeners
 * and properties. Errors are thrown when no status is passed and collected in it otherwise.
 */
#include "object_fixture.h"

using PropertyEventsTest = Objects;

// Fits property set events with an int value alone, since neither cast is checked.
static int newNumber(QBEvent* e) { return *static_cast<int*>(static_cast<QBPropertySetEvent*>(e)->getNewValue()); }

TEST_F(PropertyEventsTest, SetTellsClassListenersThenThoseOfTheObjectAroundTheStore) {
    Reaction beforeAll([](QBEvent* e) { note("class before " + std::to_string(newNumber(e))); });
    Reaction afterAll([](QBEvent* e) { note("class after " + std::to_string(newNumber(e))); });
    onSet(root.get(), QBPropInfo::propertyPreSetEvent(),
          [](QBEvent* e) { note("object before " + std::to_string(newNumber(e))); });
    onSet(root.get(), QBPropInfo::propertyPostSetEvent(),
          [](QBEvent* e) { note(std::string("object after") + (e->isFromSet() ? " a set" : ", announced")); });
    shapes.addListener(number, QBPropInfo::propertyPreSetEvent(), &beforeAll);
    shapes.addListener(number, QBPropInfo::propertyPostSetEvent(), &afterAll);
    shapes.addListener(number, QBPropInfo::propertyPostSetEvent(), &afterAll);  // a second time changes nothing

    EXPECT_TRUE(set(root.get(), 5));
    EXPECT_EQ(takeTrace(), "class before 5, object before 5, store 5, class after 5, object after a set");

    int value = 6;
    // Announces 6 without storing it: there is no "store" in the log, the record keeps its 5, and
    // isFromSet tells listeners the difference.
    qbiSendPropertyPostSetEvent(root.get(), number, &value, 1);
    EXPECT_EQ(takeTrace(), "class after 6, object after, announced");

    number->abortsSet = true;
    // Compares with the stored 5, not with the 6 that was merely announced, so neither events nor
    // a store follow.
    EXPECT_TRUE(set(root.get(), 5));
    EXPECT_EQ(takeTrace(), "") << "the value is the same";
}

TEST_F(PropertyEventsTest, ClassListenersHearOnlyTheirClassAndItsSubclasses) {
    ShapeClass squares("square", &shapes);
    Object square(qbcCreateObject(&squares, nullptr));
    {
        Reaction heard([](QBEvent*) { note("heard"); });
        // The property is inherited from `shapes`, but the listener is tied to `squares`, so the
        // set of the root, a plain shape, passes it by.
        squares.addListener(number, QBPropInfo::propertyPostSetEvent(), &heard);
        set(root.get(), 1);
        set(square.get(), 2);
        EXPECT_EQ(takeTrace(), "store 1, store 2, heard");
        squares.removeListener(number, QBPropInfo::propertyPostSetEvent(), &heard);
        set(square.get(), 3);
        EXPECT_EQ(takeTrace(), "store 3");
        // Registered again so that the closing brace destroys a listener still in use; its end
        // must take it off the class.
        squares.addListener(number, QBPropInfo::propertyPostSetEvent(), &heard);
    }
    set(square.get(), 4);
    EXPECT_EQ(takeTrace(), "store 4") << "the listener is gone";
    // `square` has no parent to end it, and it must go while its class, a local, still exists.
    qbiDestroy(square.get());
}

TEST_F(PropertyEventsTest, ASetStopsWhereSomethingWentWrong) {
    onSet(root.get(), QBPropInfo::propertyPostSetEvent(), [](QBEvent*) { note("after"); });
    // The store itself fails here, so the listener for the time after it is not called.
    EXPECT_EQ(errorOf([&] { set(root.get(), -1); }), "Numbers cannot be negative.");
    EXPECT_EQ(takeTrace(), "");

    // An error before the store prevents it: 12 is stored, 13 is refused, and the record still
    // holds 12.
    onSet(root.get(), QBPropInfo::propertyPreSetEvent(), [](QBEvent* e) {
        if (newNumber(e) == 13) throw new GenericException("Not that one.");
    });
    set(root.get(), 12);
    EXPECT_EQ(errorOf([&] { set(root.get(), 13); }), "Not that one.");
    EXPECT_EQ(recordOf(root.get())->number, 12);
    takeTrace();

    number->readOnly = true;
    QBErrorStatus errors;
    int value = 1;
    // The 0 marks the call as external, and `readOnly` stops those. With a status passed, the
    // error is kept there and the call returns false instead of throwing.
    EXPECT_FALSE(qbiSet(root.get(), number, &value, 0, &errors));
    EXPECT_STREQ(errors.getLastMessage(), "Property 'Number' is read-only.");
    EXPECT_TRUE(qbiSet(root.get(), number, &value, 1, &errors)) << "library code may, and an old error does not count";
}

TEST_F(PropertyEventsTest, AListenerThatAlwaysSetsItsOwnPropertyEndsWithAnError) {
    // The value swings between 1 and 2 (1 % 2 + 1 = 2, 2 % 2 + 1 = 1), so each set changes it and
    // calls the listener again. The library must break this off before the stack runs out.
    onSet(root.get(), QBPropInfo::propertyPostSetEvent(),
          [this](QBEvent* e) { set(e->getSource(), recordOf(e->getSource())->number % 2 + 1); });
    // Expects an exception thrown by value or reference, not the Exception pointer that errorOf
    // catches.
    EXPECT_THROW(set(root.get(), 1), std::exception) << "programs catch it as they do other errors";
}

TEST_F(PropertyEventsTest, AnObjectDestroyedBeforeTheStoreEndsTheSetQuietly) {
    QBInterface* const child = make("child", root.get());
    onSet(child, QBPropInfo::propertyPreSetEvent(), [](QBEvent* e) { qbiDestroy(e->getSource()); });
    onSet(child, QBPropInfo::propertyPreSetEvent(), [](QBEvent*) { note("never"); });
    // The set ends with false and no error. The log shows neither the second listener nor a store,
    // which would write to a freed record.
    EXPECT_FALSE(set(child, 1));
    EXPECT_EQ(takeTrace(), "free child under root");
    EXPECT_EQ(root->getChildCount(), 0);
}

TEST_F(PropertyEventsTest, ListenersMayRemoveAndAddListenersWhileTheyAreCalled) {
    auto* const event = QBPropInfo::propertyPostSetEvent();
    Reaction late([](QBEvent*) { note("late"); });
    // Made with `new` and kept out of `listeners`, because it deletes itself while it runs. This
    // works since Reaction calls a copy of its function.
    Reaction* first = new Reaction([&](QBEvent*) {
        note("first");
        delete std::exchange(first, nullptr);     // itself
        // `listeners` holds "second" and "third", so this destroys "second" before its turn; the
        // round must skip it and still reach "third".
        listeners.erase(listeners.begin());       // the next one
        root->addListener(number, event, &late);  // not called this time
    });
    root->addListener(number, event, first);
    onSet(root.get(), event, [](QBEvent*) { note("second"); });
    onSet(root.get(), event, [](QBEvent*) { note("third"); });
    set(root.get(), 1);
    EXPECT_EQ(takeTrace(), "store 1, first, third");
    set(root.get(), 2);
    EXPECT_EQ(takeTrace(), "store 2, third, late");
    // A disabled listener stays registered but is not called.
    late.setEnabled(false);
    set(root.get(), 3);
    EXPECT_EQ(takeTrace(), "store 3, third");
}

TEST_F(PropertyEventsTest, AGetInsideItsOwnEventOnlyReads) {
    onSet(root.get(), QBPropInfo::propertyPreGetEvent(), [&](QBEvent* e) {
        // Reads the same property within its own event. This inner get sends no event, or the
        // listener would call itself without end.
        const int old = *static_cast<int*>(qbiGet(e->getSource(), number, 1, nullptr));
        recordOf(e->getSource())->number = old + 1;
    });
    // The value is read after the event, so the raise from 0 to 1 is already in the result, and
    // the next get gives 2.
    EXPECT_EQ(*static_cast<int*>(qbiGet(root.get(), number, 0, nullptr)), 1);
    EXPECT_EQ(*static_cast<int*>(qbiGet(root.get(), number, 0, nullptr)), 2);
}

TEST_F(PropertyEventsTest, EventDataAndListenersAreObjectsWhileTheyLast) {
    Object data;
    onSet(root.get(), QBPropInfo::propertyPostSetEvent(), [&](QBEvent* e) {
        // Keeps a reference beyond the event. The event itself ends with the set, and its
        // interface then counts as destroyed, as checked below.
        data.reset(e->getEventData()->getReference());
        EXPECT_EQ(data->getObject(), e);
        EXPECT_EQ(data->getDatabaseClass(), HandleUtil::getClassOfEventData());
    });
    set(root.get(), 1);
    EXPECT_TRUE(qbiIsDestroyed(data.get()));

    Object listener(listeners[0]->getInterface()->getReference());
    uint8_t off = 0;
    // A listener can be switched off through its interface like an object with properties; the
    // value is a uint8_t.
    EXPECT_TRUE(listener->set(QBDatabaseClient::getExternalClient(), listener->getProperty("enabled"), &off));
    EXPECT_FALSE(listeners[0]->isEnabled());
    // Deletes the listener, but `listener` still holds its interface, so a later set gets a proper
    // error.
    listeners.clear();
    EXPECT_EQ(
        errorOf([&] { listener->set(QBDatabaseClient::getExternalClient(), listener->getProperty("Enabled"), &off); }),
        "The object has been destroyed.");
}

TEST_F(PropertyEventsTest, AnEventInfoCanCountTheListenersOfAnObject) {
    struct Counted : QBEventInfo {
        using QBEventInfo::QBEventInfo;
        void notifyAdd(QBInterface*) override { ++count; }
        void notifyRemove(QBInterface*) override { --count; }
        int count = 0;
    } keyPress("KeyPress");
    onObject(root.get(), &keyPress, [](QBEvent*) { note("key"); });
    // The same listener a second time is not added again, so notifyAdd does not run and the count
    // stays at 1.
    root->addListener(root.get(), &keyPress, listeners[0].get());
    EXPECT_EQ(keyPress.count, 1);
    QBEvent event(root.get(), &keyPress, false);
    keyPress.send(QBDatabaseClient::getInternalClient(), root.get(), event);
    EXPECT_EQ(takeTrace(), "key");
    // Must happen while `keyPress` exists, since the removal calls notifyRemove on it.
    listeners.clear();
    EXPECT_EQ(keyPress.count, 0);
}

TEST_F(PropertyEventsTest, InstancePropertiesKeepTheirOwnValues) {
    const double two = 2;
    // The last argument is the starting value, which the first read gives back.
    auto* const width = new QBPropInfoTemplate("Width", DoubleDataType::getType(), &two);
    root->addInstanceProperty(width);
    const auto read = [&] { return *static_cast<double*>(qbiGet(root.get(), width, 0, nullptr)); };
    EXPECT_EQ(read(), 2);
    double value = 7;
    qbiSet(root.get(), width, &value, 0, nullptr);
    EXPECT_EQ(read(), 7);

    // Names are compared in any case, so NUMBER clashes with the Number of the class. A refused
    // property stays with the caller, hence the unique_ptr; `width`, which was accepted, is not
    // deleted here.
    std::unique_ptr<QBPropInfo> refused(new QBPropInfoTemplate("NUMBER", DoubleDataType::getType()));
    EXPECT_EQ(errorOf([&] { root->addInstanceProperty(refused.get()); }), "'NUMBER' is already defined.");

    // Removed by its own listener: the set in progress still completes.
    Reaction remove([&](QBEvent*) { root->removeInstanceProperty(width); });
    root->addListener(width, QBPropInfo::propertyPreSetEvent(), &remove);
    qbiSet(root.get(), width, &value, 0, nullptr);
    EXPECT_EQ(root->getProperty("Width"), nullptr);
}
