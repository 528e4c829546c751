package com.tavrin.qv.util;

import java.awt.AWTEvent;
import java.awt.Component;
import java.awt.DefaultKeyboardFocusManager;
import java.awt.Dialog;
import java.awt.EventQueue;
import java.awt.Frame;
import java.awt.Window;
import java.awt.event.FocusEvent;
import java.awt.event.InputEvent;
import java.awt.event.WindowEvent;

/**
 * Gives the keyboard to a component of the window that has just been activated. The toolkit would first ask the X server to
 * activate that window once more. The request has no time and can wait in a buffer, so it would take the keyboard from a
 * window that the user has clicked meanwhile.
 */
final class KeyboardFocus extends DefaultKeyboardFocusManager {
    private boolean isGiving;  // to a component; the toolkit then sends the window's own event itself

    @Override
    public boolean dispatchEvent(AWTEvent event) {
        boolean isActivation = event.getID() == WindowEvent.WINDOW_GAINED_FOCUS
                            && (event.getSource() instanceof Frame || event.getSource() instanceof Dialog);
        if (!isActivation || isGiving || event.getSource() == getGlobalFocusedWindow()) return super.dispatchEvent(event);
        Component receiver = ((Window) event.getSource()).getMostRecentFocusOwner();
        if (receiver == null) return super.dispatchEvent(event);
        isGiving = true;
        try {
            return super.dispatchEvent(
                new FocusEvent(receiver, FocusEvent.FOCUS_GAINED, false, null, FocusEvent.Cause.ACTIVATION));
        } finally {
            isGiving = false;
        }
    }

    @Override
    protected void enqueueKeyEvents(long after, Component receiver) {
        super.enqueueKeyEvents(sinceInput(after), receiver);
    }

    @Override
    protected void dequeueKeyEvents(long after, Component receiver) {
        super.dequeueKeyEvents(sinceInput(after), receiver);
    }

    /**
     * What is typed after a Tab or a click is meant for the component that it leads to. The toolkit counts from the newest
     * event of any kind instead, and leaves the keys before it, or of the same millisecond, to the previous component.
     */
    private static long sinceInput(long time) {
        return EventQueue.getCurrentEvent() instanceof InputEvent input ? Math.min(time, input.getWhen() - 1) : time;
    }
}
