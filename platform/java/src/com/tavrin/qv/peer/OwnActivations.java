package com.tavrin.qv.peer;

import java.awt.AWTEvent;
import java.awt.EventQueue;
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

    private static final class Request {
        final long start = System.nanoTime();
        boolean isCarriedOut;
    }

    /** The last request to raise each window. Null stands for whichever one the window manager picks. */
    private static final Map<Window, Request> expected = new HashMap<>();

    static {
        Toolkit.getDefaultToolkit().addAWTEventListener(event -> {
            if (event.getID() == MouseEvent.MOUSE_PRESSED) expected.clear();  // the user has taken over
        }, AWTEvent.MOUSE_EVENT_MASK);
    }

    private OwnActivations() {}

    static void beforeRaising(Window window) {
        if (!window.isActive() || anyIsExpected()) expect(window);
    }

    static void beforeHiding(Window window) {
        if (window.isActive() || includes(window)) expect(null);
        expected.remove(window);
    }

    static boolean includes(Window window) {
        return anyIsExpected() && (expected.containsKey(window) || expected.containsKey(null));
    }

    private static void expect(Window window) {
        Request request = new Request();
        expected.put(window, request);
        // Some managers only offer the keyboard, and the toolkit then asks for it.
        Runnable end = () -> request.isCarriedOut = true;
        EventQueue.invokeLater(() -> WindowManager.await(() -> WindowManager.await(end)));
    }

    private static boolean anyIsExpected() {
        long now = System.nanoTime();
        expected.values().removeIf(request -> request.isCarriedOut && now - request.start > LONGEST_NANOSECONDS);
        return !expected.isEmpty();
    }
}
