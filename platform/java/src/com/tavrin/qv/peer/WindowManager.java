package com.tavrin.qv.peer;

import com.tavrin.qv.util.EventThread;
import java.awt.Component;
import java.awt.EventQueue;
import java.awt.Frame;
import java.awt.Rectangle;
import java.util.ArrayDeque;
import javax.swing.Timer;

/**
 * Tells where the window manager has put a frame, and when it has come as far as the program. It carries out requests late,
 * but in their order, so this asks it something that it answers in any case. The other end is window_manager.cpp; all of
 * this is for the event thread.
 */
final class WindowManager {
    private static final int CHECK_MILLISECONDS = 10;

    /** What the X server knows; the toolkit can be behind, or miss a move. The client area holds the bars and the canvas. */
    record Place(Rectangle client, Rectangle outer, boolean isOnScreen) {}

    private record Question(int number, Runnable task) {}

    private static final ArrayDeque<Question> open = new ArrayDeque<>();
    private static final Timer nextCheck = new Timer(CHECK_MILLISECONDS, due -> check());

    private WindowManager() {}

    /**
     * Runs the task once the manager has carried out all requests so far, and the toolkit knows the results. The toolkit
     * may have answered them with requests of its own.
     */
    static void await(Runnable task) {
        Component frame = anyFrame();
        open.add(new Question(frame == null ? 0 : ask(frame), task));
        nextCheck.start();
    }

    /** Returns null for a frame without a window. */
    static Place placeOf(FigureFrame frame) {
        int[] numbers = look(frame);
        return numbers == null ? null
                               : new Place(new Rectangle(numbers[0], numbers[1], numbers[2], numbers[3]),
                                           new Rectangle(numbers[4], numbers[5], numbers[6], numbers[7]), numbers[8] != 0);
    }

    /** For any thread: whether the toolkit has handled all events, and no frame waits for the manager. */
    static boolean isQuiet() {
        return EventThread.query(() -> {
            Component frame = anyFrame();
            return open.isEmpty() && (frame == null || isAnswered(frame, 0));
        }, true);
    }

    private static void check() {
        Component frame = anyFrame();
        while (!open.isEmpty() && (frame == null || isAnswered(frame, open.peek().number))) {
            EventQueue.invokeLater(open.poll().task);  // after the events that the toolkit has posted
        }
        if (open.isEmpty()) nextCheck.stop();
    }

    /** One that has a window, and so the toolkit's connection to the server. */
    private static Component anyFrame() {
        for (Frame frame : Frame.getFrames()) {
            if (frame instanceof FigureFrame && frame.isDisplayable()) return frame;
        }
        return null;
    }

    /** Returns the number of the question. */
    private static native int ask(Component frame);

    private static native boolean isAnswered(Component frame, int question);

    private static native int[] look(Component frame);

    /** Whether no window of any program has it. */
    static native boolean isKeyboardFree(Component frame);
}
