/*
 * Checks moves within the object tree: who is told and in what order, which parents are refused,
 * and how siblings are ordered and walked. Children are listed from the newest to the oldest, and
 * childrenOf turns that list into a text for comparison. Moves through qbiSetParent send events,
 * while the sibling functions reorder in silence. Listeners may move the object again or throw in
 * the middle of a move, and the tree must be whole afterwards.
 */
#include "object_fixture.h"

class TreeTest : public Objects {
protected:
    // `b` is made first, so the root lists `a` before it.
    TreeTest() { b = make("b", root.get()), a = make("a", root.get()); }
    void watch(QBInterface* i) {
        onObject(i, QBInterface::objectChildAddedEvent(), [](QBEvent* e) {
            note(nameOf(e->getSource()) + " got " + nameOf(static_cast<QBChildEvent*>(e)->getChild()));
        });
        onObject(i, QBInterface::objectChildRemovedEvent(), [](QBEvent* e) {
            QBInterface* const child = static_cast<QBChildEvent*>(e)->getChild();
            // Shows a state between the two parents: the child still names the old one, but that
            // one no longer lists it.
            note(nameOf(e->getSource()) + " lost " + nameOf(child) + " of " + nameOf(child->getParent()) + ", has " +
                 childrenOf(e->getSource()));
        });
        onObject(i, QBInterface::objectParentChangedEvent(),
                 [](QBEvent* e) { note(nameOf(e->getSource()) + " is under " + nameOf(e->getSource()->getParent())); });
    }
    static std::string childrenOf(QBInterface* i) {
        std::string names;
        qbiToEachSiblingObject(
            i->getFirstDown(), [](QBInterface* child, void* to) { *static_cast<std::string*>(to) += nameOf(child); },
            &names, 0);
        return names.empty() ? "none" : names;
    }
    QBInterface *a, *b;
};

TEST_F(TreeTest, AMoveTellsTheOldParentThenTheNewOneThenTheObject) {
    QBInterface* const moved = make("m", a);
    make("n", a);
    for (QBInterface* i : {a, b, moved}) watch(i);
    qbiSetParent(moved, b);
    EXPECT_EQ(takeTrace(), "a lost m of a, has n, b got m, m is under b");
    // The parent is already `b`, so nothing is announced.
    qbiSetParent(moved, b);
    EXPECT_EQ(takeTrace(), "");
    // Without a parent nothing else would keep the object, so a reference is needed before it is
    // taken out of the tree.
    Object kept(moved->getReference());
    qbiSetParent(moved, nullptr);
    EXPECT_EQ(takeTrace(), "b lost m of b, has none, m is under nothing");
    qbiSetParent(moved, a);
    EXPECT_EQ(childrenOf(a), "mn") << "a new child comes first";
}

TEST_F(TreeTest, ConstructionIsSilentUntilTheObjectIsActivated) {
    watch(root.get());
    // Built by hand instead of through qbcCreateObject, so that it is not activated yet and can be
    // moved in silence.
    Object made(new QBInterface(new Record{"new"}, &shapes));
    qbiSetParent(made.get(), root.get());
    qbiSetParent(made.get(), a);
    qbiSetParent(made.get(), root.get());
    EXPECT_EQ(takeTrace(), "");
    // The first activation announces the object to the parent it has by now; the second does
    // nothing.
    qbiActivate(made.get());
    qbiActivate(made.get());
    EXPECT_EQ(takeTrace(), "root got new");
}

TEST_F(TreeTest, RefusesParentsThatWouldMakeACircleOrAreGoing) {
    QBInterface* const below = make("below", a);
    EXPECT_EQ(errorOf([&] { qbiSetParent(a, a); }), "An object cannot be placed under itself or its descendants.");
    EXPECT_EQ(errorOf([&] { qbiSetParent(a, below); }), "An object cannot be placed under itself or its descendants.");
    // The reference lets the destroyed `b` still be passed as a parent, to be refused.
    Object gone(b->getReference());
    qbiDestroy(b);
    EXPECT_EQ(errorOf([&] { qbiSetParent(a, gone.get()); }), "The parent is being deleted.");
    EXPECT_EQ(childrenOf(root.get()), "a");
}

TEST_F(TreeTest, TheInnermostMoveWins) {
    QBInterface* const c = make("c", root.get());
    QBInterface* const moved = make("m", root.get());
    // Added before `watch`, so it runs first: the object has gone on to `c` before the log says
    // that `a` got it. The outer move then does not announce `a` as the parent.
    onObject(a, QBInterface::objectChildAddedEvent(), [&](QBEvent*) { qbiSetParent(moved, c); });
    for (QBInterface* i : {a, b, c, moved}) watch(i);
    qbiSetParent(moved, a);
    EXPECT_EQ(takeTrace(), "a lost m of a, has none, c got m, m is under c, a got m");
    EXPECT_EQ(moved->getParent(), c);

    // Now the step in comes while the object leaves `c` for `a`. It ends under `b`, and the outer
    // move must not carry on to `a`.
    onObject(c, QBInterface::objectChildRemovedEvent(), [&](QBEvent*) { qbiSetParent(moved, b); });
    qbiSetParent(moved, a);
    EXPECT_EQ(moved->getParent(), b);
    EXPECT_EQ(childrenOf(a) + childrenOf(b) + childrenOf(c), "nonemnone");
}

TEST_F(TreeTest, AnErrorBeforeTheMoveLeavesTheObjectInItsPlace) {
    for (const char* name : {"x", "y", "z"}) make(name, a);
    // The children are z, y, x, so this is the middle one. A failed move must put it back between
    // its siblings, not at the front.
    QBInterface* const y = qbiGetNextSibling(a->getFirstDown());
    onObject(a, QBInterface::objectChildRemovedEvent(), [](QBEvent*) { throw new GenericException("Stay."); });
    EXPECT_EQ(errorOf([&] { qbiSetParent(y, b); }), "Stay.");
    EXPECT_EQ(childrenOf(a), "zyx");
    // The listener would throw again when the fixture's destructor destroys the tree, and an
    // exception leaving a destructor ends the program.
    listeners.clear();
}

TEST_F(TreeTest, SiblingsAreReorderedWithoutEvents) {
    for (const char* name : {"3", "2", "1"}) make(name, a);
    QBInterface* const one = a->getFirstDown();
    QBInterface* const two = qbiGetNextSibling(one);
    QBInterface* const three = a->getLastDown();
    watch(a);
    // The first argument is the fixed place, the second the sibling that moves: 1 goes behind 3,
    // and 123 becomes 231.
    qbiInsertAfterSibling(three, one);
    EXPECT_EQ(childrenOf(a), "231");
    qbiInsertBeforeSibling(two, one);
    qbiInsertBeforeSibling(two, one);
    EXPECT_EQ(childrenOf(a), "123");
    // The head stands for both ends of the list. Before it is the last place, so 123 becomes 231;
    // after it is the first, so 3 moves to the front and gives 321.
    qbiInsertBeforeSibling(a->getChildHead(), one);
    qbiInsertAfterSibling(a->getChildHead(), three);
    EXPECT_EQ(childrenOf(a), "321");
    EXPECT_EQ(qbiGetPreviousSibling(three), nullptr);
    EXPECT_EQ(qbiGetNextSibling(one), nullptr);

    // Leaves the list but keeps its parent. Setting that same parent again puts it back, at the
    // front and without an event.
    qbiRemoveSibling(two);
    EXPECT_EQ(childrenOf(a), "31");
    EXPECT_EQ(two->getParent(), a);
    qbiSetParent(two, a);
    EXPECT_EQ(childrenOf(a), "231");
    EXPECT_EQ(errorOf([&] { qbiInsertAfterSibling(b, one); }), "Siblings must have the same parent.");
    EXPECT_EQ(takeTrace(), "");

    qbiRemoveSibling(three);  // still found when its parent is destroyed
    Object kept(three->getReference());
    qbiDestroy(a);
    EXPECT_EQ(three->getParent(), nullptr);
    qbiDestroy(three);
}

TEST_F(TreeTest, AWalkEndsWhenItsNextObjectHasLeft) {
    for (const char* name : {"3", "2", "1"}) make(name, a);
    struct Walk {
        QBInterface* elsewhere;
        std::string seen;
    } walk{b, ""};
    qbiToEachSiblingObject(
        a->getFirstDown(),
        [](QBInterface* i, void* context) {
            auto& w = *static_cast<Walk*>(context);
            w.seen += nameOf(i);
            // Moves the object the walk would visit next. The walk must stop there, neither going
            // on among the children of `b` nor jumping to "3".
            qbiSetParent(qbiGetNextSibling(i), w.elsewhere);
        },
        &walk, 0);
    EXPECT_EQ(walk.seen, "1");
}
