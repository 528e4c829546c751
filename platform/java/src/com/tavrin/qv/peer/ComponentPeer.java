package com.tavrin.qv.peer;

import java.awt.Component;
import java.awt.Rectangle;
import java.util.HashMap;
import java.util.Map;

/** A peer with a rectangle in a figure or a container: a container itself, a control or a table. */
public abstract class ComponentPeer extends Peer {
    protected ComponentPeer(String... eventNames) {
        super(eventNames);
    }

    /** The index is that of {@link ChildArea#attach}. Without a parent the peer is not shown. */
    public void addComponent(UIComponentParent parent, int index) {
        change(() -> {
            if (parent != null) {
                parent.getChildArea().attach(getComponent(), index);
            } else {
                leaveParent();
            }
        });
    }

    /** Each lies above those that follow it in the same parent. */
    static void stack(ComponentPeer[] topmostFirst) {
        change(() -> {
            Map<ChildArea, Integer> counts = new HashMap<>();
            for (ComponentPeer peer : topmostFirst) {
                if (peer.getComponent().getParent() instanceof ChildArea area) {
                    area.moveTo(counts.merge(area, 1, Integer::sum) - 1, peer.getComponent());
                }
            }
        });
    }

    public void removeComponent(UIComponentParent parent) {
        change(this::leaveParent);
    }

    public void setPosition(double left, double lowerEdge, double width, double height) {
        change(() -> place(left, lowerEdge, width, height));
    }

    public void setVisible(boolean visible) {
        change(() -> getComponent().setVisible(visible));
    }

    /** Also raises the figure's window. */
    public void requestFocus() {
        change(() -> {
            beforeFocusRequest();
            getFocusTarget().requestFocus();
        });
    }

    /** On the event thread */
    protected void beforeFocusRequest() {}

    /** On the event thread: the component that takes the keys. */
    protected Component getFocusTarget() {
        return getComponent();
    }

    /** On the event thread: left, lower edge, width and height. */
    protected final void place(double... position) {
        setBounds(ChildArea.boundsOf(position[0], position[1], position[2], position[3]));
    }

    protected void setBounds(Rectangle bounds) {
        getComponent().setBounds(bounds);
        if (getComponent().isDisplayable()) {
            getComponent().validate();
        } else {
            PrintImage.layOut(getComponent());  // keys and steps depend on the size of the parts
        }
    }
}
