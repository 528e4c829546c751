// Parents, children and siblings, and the events of a change.
#include <array>
#include <utility>

#include "platform/objects/dictionary/delivery.h"
#include "platform/objects/dictionary/functions.h"
#include "platform/objects/dictionary/object_tree.h"

// The table is created on the first call and not freed, so the pointers handed out below stay
// valid until the program ends. The accessors pick by position, so the order of the entries must
// match their indices.
static std::array<QBEventInfo, 4>& objectEvents() {
    static auto* infos =
        new std::array<QBEventInfo, 4>{QBEventInfo("ObjectBeingDestroyed"), QBEventInfo("ObjectChildAdded"),
                                       QBEventInfo("ObjectChildRemoved"), QBEventInfo("ObjectParentChanged")};
    return *infos;
}

QBEventInfo* QBInterface::objectBeingDestroyedEvent() { return &objectEvents()[0]; }
QBEventInfo* QBInterface::objectChildAddedEvent() { return &objectEvents()[1]; }
QBEventInfo* QBInterface::objectChildRemovedEvent() { return &objectEvents()[2]; }
QBEventInfo* QBInterface::objectParentChangedEvent() { return &objectEvents()[3]; }

// Children form a ring that closes in the anchor, so the sibling after the anchor is the first
// child and the one before it is the last.
QBInterface* QBInterface::getFirstDown() const { return head_ ? qbiGetNextSibling(head_) : nullptr; }
QBInterface* QBInterface::getLastDown() const { return head_ ? qbiGetPreviousSibling(head_) : nullptr; }

// An object counts as under itself: the walk starts at i, not at its parent. A null i gives false.
bool ObjectTree::isUnder(const QBInterface* i, const QBInterface* ancestor) {
    while (i && i != ancestor) i = i->parent_;
    return i;
}

// Created with the first child. An empty ring is the anchor linked to itself, so link and unlink
// need no case for the first or last child.
QBInterface* ObjectTree::anchorOf(QBInterface* parent) {
    if (!parent->head_) {
        auto* anchor = new QBInterface(nullptr, nullptr);
        anchor->anchor_ = anchor->listed_ = true;
        anchor->parent_ = parent;
        anchor->next_ = anchor->previous_ = anchor;
        parent->head_ = anchor;
    }
    return parent->head_;
}

// Takes i out of whichever chain holds it: the ring if it is listed, else the chain of children
// set aside. parent_ stays set, so the caller must then link i, set it aside or clear the parent.
// childCount_ counts listed children, so the other branch leaves it alone.
void ObjectTree::unlink(QBInterface* i) {
    if (i->listed_) {
        i->previous_->next_ = i->next_;
        i->next_->previous_ = i->previous_;
        --i->parent_->childCount_;
        i->listed_ = false;
    } else {
        (i->previous_ ? i->previous_->next_ : i->parent_->head_->head_) = i->next_;
        if (i->next_) i->next_->previous_ = i->previous_;
    }
    i->next_ = i->previous_ = nullptr;
}

// Expects i with null links, as unlink leaves it. The first entry is recognized by its null
// previous_.
void ObjectTree::setAside(QBInterface* i) {  // the chain begins in the anchor, which has no children of its own
    QBInterface*& first = i->parent_->head_->head_;
    i->next_ = first;
    if (first) first->previous_ = i;
    first = i;
}

// The object disappears from the ring but keeps its parent and the reference the parent holds.
void ObjectTree::unlist(QBInterface* i) {
    if (!i->listed_ || i->anchor_) return;
    unlink(i);
    setAside(i);
}

void ObjectTree::link(QBInterface* i, QBInterface* previous, QBInterface* next) {
    i->previous_ = previous;
    i->next_ = next;
    previous->next_ = next->previous_ = i;
    i->listed_ = true;
    ++i->parent_->childCount_;
}

// where->next_ is read after unlink: if i already followed where, it would otherwise become its
// own neighbour. i and where must differ.
void ObjectTree::listAfter(QBInterface* i, QBInterface* where) {
    unlink(i);
    link(i, where, where->next_);
}

void ObjectTree::listBefore(QBInterface* i, QBInterface* where) {
    unlink(i);
    link(i, where->previous_, where);
}

// Adds i as the first child: joining A and then B gives the order B, A.
void ObjectTree::join(QBInterface* i, QBInterface* parent) {
    QBInterface* const anchor = anchorOf(parent);
    // The new parent's reference is taken before leave gives back the old one, which might have
    // been the last.
    i->getReference();
    leave(i);
    i->parent_ = parent;
    // listAfter begins with unlink, so i must already be in a chain of the new parent.
    setAside(i);
    listAfter(i, anchor);
}

void ObjectTree::leave(QBInterface* i) {
    if (!i->parent_ || i->anchor_) return;
    unlink(i);
    i->parent_ = nullptr;
    ++QBInterface::sTreeChanges;
    // Comes last, since it may end the life of i.
    i->releaseExternalReference();
}

void ObjectTree::orphanChildren(QBInterface* parent) {
    QBInterface* const anchor = parent->head_;
    // The head_ of an anchor is its chain of set-aside objects, not another anchor, so the loops
    // below must not run on it.
    if (!anchor || parent->anchor_) return;
    while (anchor->next_ != anchor) leave(anchor->next_);
    while (anchor->head_) leave(anchor->head_);
}

// Returns the reason why i may not go under parent, or null if it may. Having no parent is
// accepted in whatever state i is.
const char* ObjectTree::refusal(const QBInterface* i, const QBInterface* parent) {
    if (!parent) return nullptr;
    if (i->state_ >= QB_BEING_FREED) return "The object has been destroyed.";
    if (isUnder(parent, i)) return "An object cannot be placed under itself or its descendants.";
    if (parent->state_ >= QB_BEING_FREED) return "The parent is being deleted.";
    return nullptr;
}

// Tells the parent and then the object. Returns false as soon as a listener has moved or destroyed
// i, so that no outdated parent change is sent.
bool ObjectTree::announce(QBInterface* i) {
    const int move = i->moves_;
    const auto isStill = [&] { return i->moves_ == move && i->state_ < QB_BEING_FREED; };
    if (QBInterface* const parent = i->parent_) {
        // Set before delivery, so that a listener that takes the object away again still causes a
        // removal event.
        i->announced_ = true;
        QBChildEvent added(parent, QBInterface::objectChildAddedEvent(), i);
        PropertyEvents::deliver(parent, added);
        if (!isStill()) return false;
    }
    QBEvent changed(i, QBInterface::objectParentChangedEvent(), false);
    PropertyEvents::deliver(i, changed);
    return isStill();
}

void ObjectTree::sendRemoved(QBInterface* i) {
    // The flag is cleared before delivery: a nested call from a listener sends nothing, and
    // neither does an object that was never announced.
    if (!i->parent_ || !std::exchange(i->announced_, false)) return;
    QBChildEvent removed(i->parent_, QBInterface::objectChildRemovedEvent(), i);
    PropertyEvents::deliver(i->parent_, removed);
}

namespace {

// Detaches i from its parent. If a listener throws, the object stays where it was.
void takeAway(QBInterface* i) {
    // Held and looked up before unlisting, because a listener may destroy the sibling that marks
    // the old place.
    QBInterfaceRef previous(qbiGetPreviousSibling(i));
    QBInterface* const parent = i->getParent();
    ObjectTree::unlist(i);
    try {
        ObjectTree::sendRemoved(i);
    } catch (...) {
        // If a listener has already given the object another parent, that place is kept.
        if (i->getParent() == parent) ObjectTree::putBack(i, previous.get());
        throw;
    }
}

}  // namespace

void ObjectTree::putBack(QBInterface* i, QBInterface* previous) {
    // The former neighbour may be null, set aside or under another parent by now; the object then
    // becomes the first child.
    const bool isThere = previous && previous->listed_ && previous->parent_ == i->parent_;
    if (!i->listed_) listAfter(i, isThere ? previous : i->parent_->head_);
    i->announced_ = true;
}

void ObjectTree::move(QBInterface* i, QBInterface* parent) {
    // Each move takes a new number. If a listener starts another move, the numbers differ
    // afterwards and the outer move gives up.
    const int move = ++i->moves_;
    if (i->state_ == QB_UNDER_CONSTRUCTION) {  // no listener knows of it yet
        parent ? join(i, parent) : leave(i);
        return;
    }
    if (i->parent_) takeAway(i);
    if (i->moves_ != move || i->state_ >= QB_BEING_FREED) return;  // a listener moved or destroyed it
    const char* const late = refusal(i, parent);                   // the new parent may have been deleted meanwhile
    // If the new parent has become unusable, the object ends up without a parent. That change is
    // still announced before the error is thrown.
    parent && !late ? join(i, parent) : leave(i);
    announce(i);
    if (late) throw new GenericException(late);
}

// Serves a set-aside object that is given the parent it already has. It becomes the first child
// without an event, and the new move number stops a move under way.
void ObjectTree::relist(QBInterface* i) {
    if (i->listed_) return;
    ++i->moves_;
    listAfter(i, i->parent_->head_);
}

void qbiSetParent(QBInterface* i, QBInterface* parent) {
    if (const char* refusal = ObjectTree::refusal(i, parent)) throw new GenericException(refusal);
    InterfaceHold hold(i);
    // Both parents are held because listeners may release them during the move.
    QBInterfaceRef oldParent(i->getParent()), newParent(parent);
    if (parent != i->getParent())
        ObjectTree::move(i, parent);
    else if (parent)
        ObjectTree::relist(i);
}

// Makes up for the silent join during construction: the parent hears of the child now. Later calls
// do nothing.
void qbiActivate(QBInterface* i) {
    if (i->getLifeState() != QB_UNDER_CONSTRUCTION) return;
    InterfaceHold hold(i);
    QBInterfaceRef parent(i->getParent());
    i->setLifeState(QB_COMPLETE);
    if (parent.get()) ObjectTree::announce(i);
}

QBInterface* qbiGetNextSibling(QBInterface* i) { return i ? ObjectTree::next(i) : nullptr; }
QBInterface* qbiGetPreviousSibling(QBInterface* i) { return i ? ObjectTree::previous(i) : nullptr; }
void qbiRemoveSibling(QBInterface* i) { ObjectTree::unlist(i); }

// Returns false for an object beside itself, which needs no change and would break the ring in
// listAfter or listBefore.
static bool canStandBeside(QBInterface* where, QBInterface* i) {
    if (!i->getParent() || ObjectTree::parentOfList(where) != i->getParent())
        throw new GenericException("Siblings must have the same parent.");
    return where != i;
}

void qbiInsertAfterSibling(QBInterface* where, QBInterface* i) {
    if (canStandBeside(where, i)) ObjectTree::listAfter(i, where);
}

void qbiInsertBeforeSibling(QBInterface* where, QBInterface* i) {
    if (canStandBeside(where, i)) ObjectTree::listBefore(i, where);
}

void qbiToEachSiblingObject(QBInterface* first, void (*f)(QBInterface*, void*), void* context, int) {
    if (!first) return;
    const QBInterfaceRef parent(first->getParent());
    for (QBInterfaceRef i(first), next;; i = next) {
        // Picked and held before the call, so f may remove or destroy i. An object that f inserts
        // directly after i is not visited.
        next = QBInterfaceRef(qbiGetNextSibling(i.get()));
        f(i.get(), context);
        // Ends the walk too if f has moved the next object to another parent.
        if (!next.get() || ObjectTree::parentOfList(next.get()) != parent.get()) return;
    }
}
