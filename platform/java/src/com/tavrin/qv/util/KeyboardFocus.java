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
import java.awt.event.KeyEvent;
import java.awt.event.MouseEvent;
import java.awt.event.WindowEvent;
import java.util.function.Consumer;
import javax.swing.SwingUtilities;

/**
 * Gives the keyboard to a component of the window that has just been activated. The toolkit would first ask the X server to
 * activate that window once more. The request has no time and can wait in a buffer, so it would take the keyboard from a
 * window that the user has clicked meanwhile.
 * <p>
 * At a Tab it moves the keyboard within the window at once. The toolkit would do so after all events that wait already, and
 * what was typed and clicked hastily could go to the wrong component.
 * <p>
 * A key is pressed and then typed. If the press moves the keyboard, as that of a menu item does, its character is not typed
 * at the new place.
 */
public final class KeyboardFocus extends DefaultKeyboardFocusManager {
    private record Press(Component receiver, char character) {}

    private static boolean isLeading;
    private static long lastInput;  // when the user made it
    private static Component next;  // has asked for the keyboard, and gets it after the events that wait already

    private Press press;       // the last one, until its character has been typed
    private boolean isGiving;  // to a component; the toolkit then sends the window's own event itself

    KeyboardFocus() {
        addKeyEventDispatcher(WaitingKeys::take);
    }

    @Override
    public boolean dispatchEvent(AWTEvent event) {
        if (event instanceof InputEvent input) lastInput = Math.max(lastInput, input.getWhen());
        if (event.getID() == MouseEvent.MOUSE_PRESSED) WaitingKeys.end();  // the click may lead away from where they belong
        if (event.getID() == WindowEvent.WINDOW_LOST_FOCUS) WaitingKeys.leaveFor(((WindowEvent) event).getOppositeWindow());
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
    public void focusNextComponent(Component from) {
        lead(from, super::focusNextComponent);
    }

    @Override
    public void focusPreviousComponent(Component from) {
        lead(from, super::focusPreviousComponent);
    }

    /** Keys follow when the move is complete. They could move the keyboard again, and so on without end. */
    private void lead(Component from, Consumer<Component> step) {
        Window window = SwingUtilities.getWindowAncestor(from);
        Runnable releaseKeys = WaitingKeys.hold();
        isLeading = true;
        Host.moveFocusAtOnce(window, true);
        try {
            step.accept(from);
        } finally {
            Host.moveFocusAtOnce(window, false);
            isLeading = false;
            releaseKeys.run();
        }
    }

    @Override
    public boolean dispatchKeyEvent(KeyEvent key) {
        Press former = press;
        if (key.getID() == KeyEvent.KEY_PRESSED) press = new Press(key.getComponent(), key.getKeyChar());
        if (key.getID() != KeyEvent.KEY_TYPED) return super.dispatchKeyEvent(key);
        press = null;  // what is composed of several keys, or comes from an input method, is only typed
        boolean hasMoved = former != null && former.character == key.getKeyChar() && former.receiver != key.getComponent();
        if (!hasMoved) return super.dispatchKeyEvent(key);
        key.consume();
        processKeyEvent(key.getComponent(), key);  // else the toolkit, if it waits for this one to drop it, drops the next
        return true;
    }

    /** Whether a component gets the keyboard because of Tab or the like. The event does not tell if it is sent at once. */
    public static boolean isLedByKey(FocusEvent gained) {
        return switch (gained.getCause()) {
            case TRAVERSAL, TRAVERSAL_FORWARD, TRAVERSAL_BACKWARD -> true;
            default -> isLeading;
        };
    }

    /** The time for a letter that follows now. The toolkit compares it to see which keys wait for the keyboard to move. */
    static long timeAfterInput() {
        return lastInput + 1;
    }

    /** Whether the keyboard is about to leave the component that has it. */
    public static boolean isLeaving() {
        return next != null;
    }

    @Override
    protected void setGlobalFocusOwner(Component owner) {
        super.setGlobalFocusOwner(owner);
        endWaitFor(owner);
    }

    @Override
    protected void enqueueKeyEvents(long after, Component receiver) {
        next = receiver;
        super.enqueueKeyEvents(sinceInput(after), receiver);
    }

    @Override
    protected void dequeueKeyEvents(long after, Component receiver) {
        endWaitFor(receiver);
        super.dequeueKeyEvents(sinceInput(after), receiver);
    }

    /** The component has been removed before it got the keyboard. */
    @Override
    protected void discardKeyEvents(Component receiver) {
        super.discardKeyEvents(receiver);
        endWaitFor(receiver);
    }

    private static void endWaitFor(Component receiver) {
        if (receiver != next) return;
        next = null;
        WaitingKeys.goOnLater();
    }

    /**
     * What is typed after a click or an Escape is meant for the component that it leads to, and what is typed before it for
     * the previous one. The toolkit counts from another event, such as the newest one or the last key that was handled.
     */
    private static long sinceInput(long time) {
        boolean isGiven = time >= 0;
        return isGiven && EventQueue.getCurrentEvent() instanceof InputEvent input ? input.getWhen() - 1 : time;
    }
}
