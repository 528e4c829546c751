package com.tavrin.qv.peer;

import java.awt.Component;
import java.awt.Container;
import java.util.Comparator;
import javax.swing.LayoutFocusTraversalPolicy;
import javax.swing.SwingUtilities;

/**
 * Tab goes round the controls of a frame in the order of their creation, as in a native window. It passes over the canvas,
 * which would never give the keyboard back. The parts of a Swing component follow each other as they lie.
 */
final class TabOrder extends LayoutFocusTraversalPolicy {
    TabOrder() {
        Comparator<? super Component> asTheyLie = getComparator();
        setComparator((first, second) -> {
            Container shared = first.getParent();
            while (shared != null && !SwingUtilities.isDescendingFrom(second, shared)) shared = shared.getParent();
            boolean areControls = shared instanceof ChildArea && second != shared;
            int order = areControls ? indexIn(shared, second) - indexIn(shared, first) : 0;  // the newest one is on top
            return order != 0 ? order : asTheyLie.compare(first, second);
        });
    }

    private static int indexIn(Container area, Component inside) {
        while (inside.getParent() != area) inside = inside.getParent();
        return area.getComponentZOrder(inside);
    }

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
