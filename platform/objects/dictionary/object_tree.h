// The links between nodes. A parent's children form a ring through its anchor; a child taken out of the list keeps
// its parent and waits on a chain beside the ring, so that the parent still finds it when it goes.
#pragma once

#include "platform/objects/dictionary/interface.h"

struct ObjectTree {
    static bool isUnder(const QBInterface* i, const QBInterface* ancestor);  // also true for the ancestor itself
    static void join(QBInterface* i, QBInterface* parent);      // first child; the parent takes its reference
    static void leave(QBInterface* i);                          // no parent any more; its reference is released
    static void unlist(QBInterface* i);                         // out of the list, the parent stays
    static void listAfter(QBInterface* i, QBInterface* where);  // another child of its parent, or the anchor
    static void listBefore(QBInterface* i, QBInterface* where);
    static void orphanChildren(QBInterface* parent);
    // Sends child-added and parent-changed; false when the object was moved or destroyed meanwhile.
    static bool announce(QBInterface* i);
    static void sendRemoved(QBInterface* i);                     // when child-added was sent before
    static void move(QBInterface* i, QBInterface* parent);       // with the events of a change
    static void relist(QBInterface* i);                          // back in front of its siblings, silently
    static void putBack(QBInterface* i, QBInterface* previous);  // where a change of parent began
    static const char* refusal(const QBInterface* i, const QBInterface* parent);  // null when i may go under parent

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
