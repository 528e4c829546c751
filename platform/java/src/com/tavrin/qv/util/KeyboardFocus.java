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
import java.util.ArrayDeque;
import java.util.function.Consumer;
import javax.swing.SwingUtilities;
import javax.swing.Timer;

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
    private static final int LONGEST_HOLD_MILLISECONDS = 300;  // a menu opens earlier in any case

    private record Press(Component receiver, char character) {}

    private static boolean isLeading, isCatchingUp;
    private static int holds;
    private static final ArrayDeque<KeyEvent> later = new ArrayDeque<>();  // keys that come meanwhile
    private static Component next;  // has asked for the keyboard, and gets it after the events that wait already

    private Press press;       // the last one, until its character has been typed
    private boolean isGiving;  // to a component; the toolkit then sends the window's own event itself

    @Override
    public boolean dispatchEvent(AWTEvent event) {
        if (event.getID() == MouseEvent.MOUSE_PRESSED) catchUp(true);  // the click may lead away from where they belong
        boolean waits = !isCatchingUp && (holds > 0 || !later.isEmpty());
        if (waits && event instanceof KeyEvent key) return later.add(key);
        if (event.getID() == FocusEvent.FOCUS_GAINED) endWaitFor((Component) event.getSource());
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

    private void lead(Component from, Consumer<Component> step) {
        Window window = SwingUtilities.getWindowAncestor(from);
        isLeading = true;
        Host.moveFocusAtOnce(window, true);
        try {
            step.accept(from);
        } finally {
            Host.moveFocusAtOnce(window, false);
            isLeading = false;
            catchUp(false);
        }
    }

    private static void catchUp(boolean endsHolds) {
        if (isCatchingUp) return;
        isCatchingUp = true;
        while (!later.isEmpty() && (holds == 0 || endsHolds)) {
            KeyEvent key = later.remove();
            EventThread.run(() -> getCurrentKeyboardFocusManager().dispatchEvent(key));
        }
        isCatchingUp = false;
    }

    private static void catchUpLater() {
        EventQueue.invokeLater(() -> catchUp(false));
    }

    /**
     * What is typed waits for something that is about to open or to take the keyboard. Run the result when that is done; the
     * keys go on without it if the interpreter is busy.
     */
    public static Runnable hold() {
        Timer limit = new Timer(LONGEST_HOLD_MILLISECONDS, null);
        Runnable release = () -> {
            if (!limit.isRunning()) return;
            limit.stop();
            --holds;
            catchUpLater();
        };
        limit.addActionListener(over -> release.run());
        limit.start();
        ++holds;
        return release;
    }

    /** Keys that have waited follow when the move is complete. They could move the keyboard again, and so on without end. */
    @Override
    public boolean dispatchKeyEvent(KeyEvent key) {
        if (isLeading) return later.add(key);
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

    /** Whether the keyboard is about to leave the component that has it. */
    public static boolean isLeaving() {
        return next != null;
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

    @Override
    protected void discardKeyEvents(Component receiver) {
        endWaitFor(receiver);
        super.discardKeyEvents(receiver);
    }

    private static void endWaitFor(Component receiver) {
        if (receiver == next) next = null;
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
