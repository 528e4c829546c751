package com.tavrin.qv.peer;

/** A peer that other peers lie in: a figure or a container. */
public interface UIComponentParent {
    /** On the event thread. */
    ChildArea getChildArea();
}
