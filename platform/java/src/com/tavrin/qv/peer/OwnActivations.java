package com.tavrin.qv.peer;

import java.awt.AWTEvent;
import java.awt.Toolkit;
import java.awt.Window;
import java.awt.event.MouseEvent;
import java.util.HashMap;
import java.util.Map;

/**
 * The activations that the library causes by showing, raising or removing frames. They come late, once, twice or never,
 * and would undo a later choice of the current figure if they were taken for the user's. For the event thread.
 */
final class OwnActivations {
    private static final long LONGEST_NANOSECONDS = 2_000_000_000L;

    /** When each window was last raised. Null stands for whichever one the window manager picks. */
    private static final Map<Window, Long> expected = new HashMap<>();

    static {
        Toolkit.getDefaultToolkit().addAWTEventListener(event -> {
            if (event.getID() == MouseEvent.MOUSE_PRESSED) expected.clear();  // the user has taken over
        }, AWTEvent.MOUSE_EVENT_MASK);
    }

    private OwnActivations() {}

    static void beforeRaising(Window window) {
        if (!window.isActive() || anyIsExpected()) expected.put(window, System.nanoTime());
    }

    static void beforeHiding(Window window) {
        if (window.isActive() || includes(window)) expected.put(null, System.nanoTime());
        expected.remove(window);
    }

    static boolean includes(Window window) {
        return anyIsExpected() && (expected.containsKey(window) || expected.containsKey(null));
    }

    private static boolean anyIsExpected() {
        expected.values().removeIf(since -> System.nanoTime() - since > LONGEST_NANOSECONDS);
        return !expected.isEmpty();
    }
}
