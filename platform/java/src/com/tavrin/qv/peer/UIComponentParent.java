package com.tavrin.qv.peer;

/** A peer that other peers lie in: a figure or a container. */
public interface UIComponentParent {
    /** On the event thread. */
    ChildArea getChildArea();

    /** The second peer takes the place of the first, also if that is in no parent yet. */
    default void replaceUIcontrol(AbstractUicontrolPeer old, AbstractUicontrolPeer successor) {
        Peer.change(() -> {
            int index = getChildArea().getComponentZOrder(old.getComponent());
            old.leaveParent();
            if (successor != null) getChildArea().attach(successor.getComponent(), index);
        });
    }
}
