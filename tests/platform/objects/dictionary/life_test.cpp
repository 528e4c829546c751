/*
 * Checks how objects end: the order of events and frees, what a destroyed object still answers,
 * and what happens when listeners throw or interfere. Listeners and ShapeClass::destroyInstance
 * write into one shared log, and takeTrace reads and empties it, so an expected text covers what
 * happened since the last call. An object in the tree is kept by its parent until it is destroyed;
 * one outside the tree ends with its last reference. A test that asks an object after its end must
 * hold a reference to it.
 */
#include "object_fixture.h"

class LifeTest : public Objects {
protected:
    void watch(QBInterface* i) {
        onObject(i, QBInterface::objectBeingDestroyedEvent(),
                 [](QBEvent* e) { note("end of " + nameOf(e->getSource())); });
        // The source of this event is the parent; the child comes from the event itself. Its name
        // can still be read, because the record is freed after the parent has been told.
        onObject(i, QBInterface::objectChildRemovedEvent(), [](QBEvent* e) {
            note(nameOf(e->getSource()) + " lost " + nameOf(static_cast<QBChildEvent*>(e)->getChild()));
        });
    }
};

TEST_F(LifeTest, ATreeIsDestroyedFromTheTopAndFreedFromTheLeaves) {
    QBInterface* const axes = make("axes", root.get());
    QBInterface* const text = make("text", axes);
    QBInterface* const line = make("line", axes);
    for (QBInterface* i : {root.get(), axes, text, line}) watch(i);
    EXPECT_TRUE(qbiDestroy(axes));
    // Line goes before text because the newest child comes first. An object announces its end
    // before its children go but is freed after them, and its parent hears of the loss just before
    // the free.
    EXPECT_EQ(takeTrace(),
              "end of axes, end of line, axes lost line, free line under axes, end of text, axes lost text, "
              "free text under axes, root lost axes, free axes under root");
    EXPECT_EQ(root->getChildCount(), 0);
}

TEST_F(LifeTest, AHeldObjectCanStillBeAsked) {
    // The extra reference keeps the interface usable after the object's end, so that the calls
    // below have something to ask.
    Object held(make("held", root.get())->getReference());
    int attachment = 0, another = 0;
    // Keys come from a shared counter, which is raised before use so that two users do not get the
    // same one.
    const int key = ++QBInterface::sNextUniqueAttachmentKey, other = ++QBInterface::sNextUniqueAttachmentKey;
    held->setAttachment(key, &attachment);
    held->setAttachment(other, &another);
    EXPECT_EQ(held->getAttachment(key), &attachment);
    EXPECT_EQ(held->getAttachment(other), &another);
    // A null removes the attachment under this key and leaves the other key alone.
    held->setAttachment(key, nullptr);
    held->setAttachment(other, &attachment);
    EXPECT_EQ(held->getAttachment(key), nullptr);
    EXPECT_EQ(held->getAttachment(other), &attachment);

    EXPECT_TRUE(qbiDestroy(held.get()));
    // A second destroy is harmless and reports false.
    EXPECT_FALSE(qbiDestroy(held.get()));
    EXPECT_TRUE(qbiIsDestroyed(held.get()));
    EXPECT_EQ(held->getObject(), nullptr);
    EXPECT_EQ(held->getParent(), nullptr);
    EXPECT_EQ(held->getAttachment(other), nullptr);
    EXPECT_EQ(errorOf([&] { set(held.get(), 1); }), "The object has been destroyed.");
    EXPECT_EQ(errorOf([&] { qbiGet(held.get(), number, 1, nullptr); }), "The object has been destroyed.");
}

TEST_F(LifeTest, ErrorsDoNotLeaveHalfAnObject) {
    QBInterface* const axes = make("axes", root.get());
    // "1" is made last and so is the first child to go. Its error is the one the caller gets;
    // those of "2" and the root's listener, which follow, are dropped.
    for (const char* name : {"2", "1"})
        onObject(make(name, axes), QBInterface::objectBeingDestroyedEvent(),
                 [](QBEvent* e) { throw new GenericException("Error in " + nameOf(e->getSource())); });
    onObject(root.get(), QBInterface::objectChildRemovedEvent(), [](QBEvent*) { throw std::runtime_error("later"); });
    EXPECT_EQ(errorOf([&] { qbiDestroy(axes); }), "Error in 1");
    EXPECT_EQ(takeTrace(), "free 1 under axes, free 2 under axes, free axes under root");
    EXPECT_EQ(root->getChildCount(), 0);
}

TEST_F(LifeTest, AListenerMayDestroyTheParentOrAddChildren) {
    QBInterface* const axes = make("axes", root.get());
    QBInterface* const line = make("line", axes);
    // The line is already being destroyed when this runs, so the destruction of `axes` must not
    // free it a second time. It is freed last, when its parent is gone. The child added here still
    // goes together with `axes`.
    onObject(line, QBInterface::objectBeingDestroyedEvent(), [&](QBEvent*) {
        make("late", axes);
        qbiDestroy(axes);
    });
    qbiDestroy(line);
    EXPECT_EQ(takeTrace(), "free late under axes, free axes under root, free line under nothing");
}

TEST_F(LifeTest, OutsideTheTreeAnObjectLivesAsLongAsItsReferences) {
    // With `false` the class is not a tree class: the root passed as parent below is ignored, and
    // the object stays without one.
    ShapeClass entries("entry", nullptr, false);
    Object entry(qbcCreateObject(&entries, root.get()));
    recordOf(entry.get())->name = "entry";
    EXPECT_EQ(entry->getParent(), nullptr);
    // The release of the last reference frees the object without this event, which belongs to
    // qbiDestroy.
    onObject(entry.get(), QBInterface::objectBeingDestroyedEvent(), [](QBEvent*) { note("never"); });
    {
        // Takes over as the last reference when `entry` lets go, so the free comes at the closing
        // brace.
        const QBInterfaceRef second(entry.get());
        entry.reset();
        EXPECT_EQ(takeTrace(), "");
    }
    EXPECT_EQ(takeTrace(), "free entry under nothing");
}

TEST_F(LifeTest, ManyObjectsUnderOneParent) {
    // Large enough to show a step that searches all siblings or listeners in each round: that
    // would come to about five billion visits.
    constexpr int count = 100000;
    Reaction shared([](QBEvent*) {});
    for (int k = 0; k < count; ++k) {
        QBInterface* const i = make("", root.get());
        i->addListener(i, QBInterface::objectBeingDestroyedEvent(), &shared);             // one listener, many objects
        onObject(root.get(), QBInterface::objectBeingDestroyedEvent(), [](QBEvent*) {});  // many listeners, one object
    }
    int seen = 0;
    qbiToEachSiblingObject(
        root->getFirstDown(), [](QBInterface*, void* n) { ++*static_cast<int*>(n); }, &seen, 0);
    EXPECT_EQ(seen, count);
    // Takes 100000 listeners off one object, the costly case if removal has to search for them.
    listeners.clear();
    qbiDestroy(root.get());
    takeTrace();
}
