package com.tavrin.qv.peer;

import java.awt.Component;
import java.awt.Container;
import java.awt.Rectangle;
import javax.swing.JComponent;

/**
 * The inside of a figure or a container. It has no layout and clips its children. While it has no mouse listener of its
 * own, Swing passes the pointer's events on to the figure's canvas.
 */
public class ChildArea extends JComponent {
    private static final int FARTHEST = 1 << 20;  // sums of such coordinates cannot overflow

    /** Marks a child that lies over all peers. The indices of the peers do not count it. */
    interface Overlay {}

    /** The bounds for a Position: left, lower edge, width and height in pixels of the parent, y down. */
    public static Rectangle boundsOf(double left, double lowerEdge, double width, double height) {
        int rows = Math.max(0, pixels(height));
        return new Rectangle(pixels(left), pixels(lowerEdge) - rows, Math.max(0, pixels(width)), rows);
    }

    private static int pixels(double value) {
        return (int) Math.max(-FARTHEST, Math.min(FARTHEST, Math.round(value)));
    }

    /** The index counts the children that are there, the topmost first; -1 appends. A child that is there moves. */
    public void attach(Component child, int index) {
        detach(child);
        int place = child instanceof Overlay ? 0 : overlayCount() + index;
        add(child, place > getComponentCount() || index < 0 ? -1 : place);
        child.validate();
        child.repaint();
    }

    /** For a child that is there. It keeps the keyboard. */
    final void moveTo(int index, Component child) {
        int place = overlayCount() + index;
        if (getComponent(place) == child) return;
        setComponentZOrder(child, place);
        child.repaint();
    }

    private int overlayCount() {
        int overlays = 0;
        while (overlays < getComponentCount() && getComponent(overlays) instanceof Overlay) ++overlays;
        return overlays;
    }

    /** Takes a component out of wherever it is. */
    public static void detach(Component child) {
        Container parent = child.getParent();
        if (parent == null) return;
        Rectangle place = child.getBounds();
        parent.remove(child);
        parent.repaint(place.x, place.y, place.width, place.height);
    }

    @Override
    public boolean isOptimizedDrawingEnabled() {
        return false;  // children may overlap
    }

    @Override
    public boolean isValidateRoot() {
        return true;  // no child changes its size
    }
}
