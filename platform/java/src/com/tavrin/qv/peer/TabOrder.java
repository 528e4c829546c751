package com.tavrin.qv.peer;

import java.awt.Component;
import java.awt.Container;
import javax.swing.LayoutFocusTraversalPolicy;

/** Tab goes round the controls of a frame and passes over its canvas, which would never give the keyboard back. */
final class TabOrder extends LayoutFocusTraversalPolicy {
    @Override
    public Component getComponentAfter(Container root, Component from) {
        Component next = super.getComponentAfter(root, from);
        return next instanceof ChildArea ? super.getComponentAfter(root, next) : next;
    }

    @Override
    public Component getComponentBefore(Container root, Component from) {
        Component previous = super.getComponentBefore(root, from);
        return previous instanceof ChildArea ? super.getComponentBefore(root, previous) : previous;
    }
}
