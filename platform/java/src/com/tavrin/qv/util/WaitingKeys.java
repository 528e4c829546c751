package com.tavrin.qv.util;

import java.awt.EventQueue;
import java.awt.Frame;
import java.awt.KeyboardFocusManager;
import java.awt.Window;
import java.awt.event.KeyEvent;
import java.util.ArrayDeque;
import java.util.HashSet;
import java.util.Set;
import javax.swing.Timer;
import javax.swing.text.JTextComponent;

/**
 * What is typed after a key whose action may open something or move the keyboard is meant for where that leads. So keys wait
 * while an action holds them, and until the keyboard has arrived. A click, leaving the window or the time limit ends the wait.
 * For the event thread.
 */
public final class WaitingKeys {
    // The interpreter may be busy. An edit field should soon show what is typed. Other components have no use for it.
    private static final int LONGEST_IN_FIELD_MILLISECONDS = 300, LONGEST_MILLISECONDS = 2000;

    private static final ArrayDeque<KeyEvent> keys = new ArrayDeque<>();
    private static final Set<Runnable> actions = new HashSet<>(), windows = new HashSet<>();  // each goes when it runs
    private static boolean isItemChosen;
    private static boolean isWindowComing;  // or going, because of the actions
    private static long lastAction;         // its start, in milliseconds
    private static final Timer limit =
        new Timer(LONGEST_IN_FIELD_MILLISECONDS, over -> EventQueue.invokeLater(WaitingKeys::endIfLate));
    private static KeyEvent released;  // the one that goes on now

    static {
        limit.setRepeats(false);
    }

    private WaitingKeys() {}

    /** For tests, since a busy machine takes longer. Returns the limit before. */
    static int setLimit(int milliseconds) {
        int usual = limit.getInitialDelay();
        limit.setInitialDelay(milliseconds);
        return usual;
    }

    /** An action holds what is typed from now on. Run the result when it is over. */
    public static Runnable hold() {
        if (!isHeld()) isWindowComing = isItemChosen = false;
        lastAction = System.currentTimeMillis();
        limit.restart();
        return addTo(actions);
    }

    /** The same for a chosen menu item, which often opens a dialog. Keys wait longer for that, also those in a field. */
    public static Runnable holdForMenuItem() {
        Runnable release = hold();
        isItemChosen = true;
        return release;
    }

    /** A window is shown, raised or hidden. If an action does that, it goes on until the result runs. */
    public static Runnable holdForWindow() {
        if (!isHeld()) return () -> {};
        isWindowComing = true;
        return addTo(windows);
    }

    /** For any thread: a callback waits for the user, so the actions have led to where he types. */
    public static void releaseActions() {
        EventThread.post(() -> {
            actions.clear();
            goOnLater();
        });
    }

    private static Runnable addTo(Set<Runnable> holders) {
        Runnable release = new Runnable() {
            @Override
            public void run() {
                if (holders.remove(this)) goOnLater();
            }
        };
        holders.add(release);
        return release;
    }

    private static boolean isHeld() {
        return !actions.isEmpty() || !windows.isEmpty();
    }

    /** Returns true for a key that waits. */
    static boolean take(KeyEvent key) {
        return key != released && (isHeld() || !keys.isEmpty()) && keys.add(key);
    }

    /** After the events that the toolkit has posted. */
    static void goOnLater() {
        if (!keys.isEmpty()) EventQueue.invokeLater(WaitingKeys::goOn);
    }

    private static void goOn() {
        while (!keys.isEmpty() && !isHeld() && !KeyboardFocus.isLeaving()) release();
    }

    /** Comes after the answers of the interpreter that wait already. They may have led to the next action. */
    private static void endIfLate() {
        if (limit.isRunning()) return;
        boolean isInField = KeyboardFocusManager.getCurrentKeyboardFocusManager().getFocusOwner() instanceof JTextComponent;
        if ((isWindowComing || isItemChosen || !isInField) && System.currentTimeMillis() - lastAction < LONGEST_MILLISECONDS) {
            limit.restart();
        } else {
            letGo();
            goOn();
        }
    }

    /** A window loses the keyboard to another, or to another program for null. A menu or a dialog belongs to the action. */
    static void leaveFor(Window next) {
        boolean isByUser = (next == null || next instanceof Frame) && !isWindowComing;
        if (isByUser) end();
    }

    /** The keys belong to where the keyboard still is. */
    static void end() {
        letGo();
        while (!keys.isEmpty()) release();
    }

    private static void letGo() {
        actions.clear();
        windows.clear();
    }

    private static void release() {
        released = keys.remove();
        EventThread.run(() -> KeyboardFocusManager.getCurrentKeyboardFocusManager().dispatchEvent(released));
        released = null;
    }
}
