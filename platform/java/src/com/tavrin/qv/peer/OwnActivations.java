package com.tavrin.qv.peer;

import com.tavrin.qv.util.WaitingKeys;
import java.awt.AWTEvent;
import java.awt.Component;
import java.awt.EventQueue;
import java.awt.KeyboardFocusManager;
import java.awt.Toolkit;
import java.awt.Window;
import java.awt.event.MouseEvent;
import java.util.HashMap;
import java.util.Map;
import javax.swing.SwingUtilities;

/**
 * The activations that the library causes by showing, raising or removing frames. They come late, once, twice or never,
 * and would undo a later choice of the current figure if they were taken for the user's. For the event thread.
 */
final class OwnActivations {
    private static final long LONGEST_NANOSECONDS = 2_000_000_000L;

    private static final class Request {
        final long start = System.nanoTime();
        boolean isCarriedOut;
    }

    /** The last request to raise each window. Null stands for whichever one the window manager picks. */
    private static final Map<Window, Request> expected = new HashMap<>();
    private static Window chosen;  // by the user, since the library last showed, raised or hid one

    static {
        Toolkit.getDefaultToolkit().addAWTEventListener(event -> {
            if (event.getID() == MouseEvent.MOUSE_PRESSED) userPresses(windowOf(event.getSource()));
        }, AWTEvent.MOUSE_EVENT_MASK);
    }

    private OwnActivations() {}

    static void beforeRaising(Window window) {
        chosen = null;
        if (!window.isActive() || anyIsExpected()) expect(window);
    }

    static void beforeHiding(Window window) {
        chosen = null;
        if (window.isActive() || includes(window)) expect(null);
        expected.remove(window);
    }

    /** Call it when the frame has been activated. Returns whether the user did that. */
    static boolean isByUser(FigureFrame frame) {
        if (includes(frame)) {
            returnToChosenLater();
            return false;
        }
        chosen = frame;
        return true;
    }

    /** Call it when the library answers a click on the frame. The user may have gone on to another one since. */
    static void afterClick(FigureFrame frame) {
        if (chosen == null) chosen = frame;
        returnToChosenLater();
    }

    /** A frame that the library had shown or raised before the user chose another may be activated only after that. */
    private static void returnToChosenLater() {
        if (chosen == null) return;
        WindowManager.await(() -> {
            Window active = KeyboardFocusManager.getCurrentKeyboardFocusManager().getActiveWindow();
            boolean isFree = active == null || active instanceof FigureFrame;  // and not with a dialog
            if (isFree && chosen instanceof FigureFrame frame && active != frame && !frame.isHeldOff()) frame.raise();
        });
    }

    private static boolean includes(Window window) {
        return anyIsExpected() && (expected.containsKey(window) || expected.containsKey(null));
    }

    private static void userPresses(Window window) {
        chosen = window;
        if (!anyIsExpected()) return;
        expected.remove(window);
        if (window instanceof FigureFrame frame) frame.reportActivation();  // it may have been taken for the library's
    }

    private static Window windowOf(Object source) {
        return source instanceof Window window ? window : SwingUtilities.getWindowAncestor((Component) source);
    }

    private static void expect(Window window) {
        Request request = new Request();
        expected.put(window, request);
        // Some managers only offer the keyboard, and the toolkit then asks for it.
        Runnable releaseKeys = WaitingKeys.holdForWindow();
        Runnable end = () -> {
            request.isCarriedOut = true;
            releaseKeys.run();
        };
        EventQueue.invokeLater(() -> WindowManager.await(() -> WindowManager.await(end)));
    }

    /** Once the user has chosen a window, any further activation is more likely the next choice than a late answer. */
    private static boolean anyIsExpected() {
        long now = System.nanoTime();
        expected.values().removeIf(
            request -> request.isCarriedOut && (chosen != null || now - request.start > LONGEST_NANOSECONDS));
        return !expected.isEmpty();
    }
}
