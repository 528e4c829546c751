package com.tavrin.qv.peer;

/** A tool without a drop-down. It may sit in that of a split tool. */
abstract class AbstractPlainToolPeer extends AbstractToolPeer {
    AbstractPlainToolPeer(Kind kind) {
        super(kind, CLICKED);
    }

    public void addToolbutton(AbstractSplitButtonPeer parent) {
        placeIn(parent);
    }

    public void removeToolbutton(AbstractSplitButtonPeer parent) {
        change(this::leaveParent);
    }
}
