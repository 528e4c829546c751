// Destruction of an object. It completes even if a listener or hook throws; the first error is then rethrown.
#include <vector>

#include "platform/objects/dictionary/delivery.h"
#include "platform/objects/dictionary/functions.h"
#include "platform/objects/dictionary/object_tree.h"

bool QBInterface::destroy(QBDatabaseClient* c) {
    if (destroying_ || state_ >= QB_BEING_FREED || (class_ && !class_->isOkToDestroy(c, this))) return false;
    destroying_ = true;
    InterfaceHold hold(this);
    const QBInterfaceRef parent(parent_);
    FirstError error;
    error.guard([&] { beginDestroy(); });
    error.guard([&] {
        QBEvent event(this, objectBeingDestroyedEvent(), false);
        PropertyEvents::deliver(this, event);
    });
    if (state_ < QB_BEING_DELETED) state_ = QB_BEING_DELETED;
    error.guard([&] { deleteChildren(); });
    error.guard([&] {
        ++moves_;
        ObjectTree::unlist(this);
        ObjectTree::sendRemoved(this);
    });
    ObjectTree::unlist(this);  // a listener may have put it back
    state_ = QB_BEING_FREED;
    error.guard([&] {
        if (class_)
            class_->destroyInstance(this);  // the parent can still be read: the record may notify its axes or figure
    });
    retire();
    error.rethrow();
    return true;
}

void QBInterface::beginDestroy() {}

void QBInterface::deleteChildren() {
    FirstError error;
    // Each round also deletes the children that delete callbacks added in the previous one. The limit stops a callback
    // that always adds another object.
    for (int round = 0; round < 10; ++round) {
        std::vector<QBInterfaceRef> children;
        for (QBInterface* i = getFirstDown(); i; i = ObjectTree::next(i))
            if (!i->destroying_) children.emplace_back(i);
        bool anyGone = false;
        for (const QBInterfaceRef& child : children) {
            if (child.get()->getParent() != this) continue;
            error.guard([&] { child.get()->destroy(QBDatabaseClient::getInternalClient()); });
            anyGone |= child.get()->getLifeState() == QB_DESTROYED;
        }
        if (!anyGone) break;
    }
    error.rethrow();
}
