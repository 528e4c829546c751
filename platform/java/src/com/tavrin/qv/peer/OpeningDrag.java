package com.tavrin.qv.peer;

import java.awt.AWTEvent;
import java.awt.Point;
import java.awt.Toolkit;
import java.awt.event.AWTEventListener;
import java.awt.event.MouseEvent;
import javax.swing.MenuElement;
import javax.swing.MenuSelectionManager;

/**
 * Lets the press that opened a context menu go on as a drag, whose release chooses an item. Swing would leave both to
 * the component that was pressed. It belongs to the event thread.
 */
final class OpeningDrag implements AWTEventListener {
    private static final int TREMOR = 4;  // pixels; the release of a plain click chooses nothing

    private Point start;
    private boolean dragged;

    void watchFrom(Point onScreen) {
        start = onScreen;
        dragged = false;
        Toolkit.getDefaultToolkit().addAWTEventListener(this, AWTEvent.MOUSE_EVENT_MASK | AWTEvent.MOUSE_MOTION_EVENT_MASK);
    }

    void stop() {
        Toolkit.getDefaultToolkit().removeAWTEventListener(this);
    }

    @Override
    public void eventDispatched(AWTEvent event) {
        if (!(event instanceof MouseEvent pointer) || event.getSource() instanceof MenuElement) return;
        int id = pointer.getID();
        if (id == MouseEvent.MOUSE_PRESSED || id == MouseEvent.MOUSE_RELEASED) stop();
        dragged |= id == MouseEvent.MOUSE_DRAGGED && pointer.getLocationOnScreen().distance(start) > TREMOR;
        if (dragged && (id == MouseEvent.MOUSE_DRAGGED || id == MouseEvent.MOUSE_RELEASED)) {
            MenuSelectionManager.defaultManager().processMouseEvent(pointer);
        }
    }
}
