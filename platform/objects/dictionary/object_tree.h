// The links between nodes. A parent's children form a ring through its anchor. A child removed from the ring keeps its
// parent and moves to a separate chain, so that the parent can still find it when the parent is destroyed.
#pragma once

#include "platform/objects/dictionary/interface.h"

struct ObjectTree {
    static bool isUnder(const QBInterface* i, const QBInterface* ancestor);  // also true for the ancestor itself
    static void join(QBInterface* i, QBInterface* parent);      // first child; the parent takes its reference
    static void leave(QBInterface* i);                          // clears the parent and releases its reference
    static void unlist(QBInterface* i);                         // out of the list, the parent stays
    static void listAfter(QBInterface* i, QBInterface* where);  // another child of its parent, or the anchor
    static void listBefore(QBInterface* i, QBInterface* where);
    static void orphanChildren(QBInterface* parent);
    // Sends child-added and parent-changed; false when the object was moved or destroyed meanwhile.
    static bool announce(QBInterface* i);
    static void sendRemoved(QBInterface* i);                     // when child-added was sent before
    static void move(QBInterface* i, QBInterface* parent);       // with the events of a change
    static void relist(QBInterface* i);                          // makes it the first child again, without events
    static void putBack(QBInterface* i, QBInterface* previous);  // undoes the start of a change of parent
    static const char* refusal(const QBInterface* i, const QBInterface* parent);  // the error text, or null if allowed

    static QBInterface* parentOfList(const QBInterface* i) { return i->listed_ ? i->parent_ : nullptr; }
    static QBInterface* next(const QBInterface* i) { return neighbour(i, i->next_); }
    static QBInterface* previous(const QBInterface* i) { return neighbour(i, i->previous_); }

private:
    static QBInterface* neighbour(const QBInterface* i, QBInterface* other) {
        return i->listed_ && !other->anchor_ ? other : nullptr;
    }
    static QBInterface* anchorOf(QBInterface* parent);
    static void link(QBInterface* i, QBInterface* previous, QBInterface* next);
    static void unlink(QBInterface* i);  // from the ring or from the chain
    static void setAside(QBInterface* i);
};
