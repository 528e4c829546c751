package com.tavrin.qv.util;

import java.awt.EventQueue;
import java.awt.GraphicsEnvironment;
import java.awt.KeyboardFocusManager;
import java.awt.Toolkit;
import java.util.ArrayDeque;
import java.util.concurrent.Callable;
import java.util.concurrent.CountDownLatch;
import java.util.concurrent.ExecutionException;
import java.util.concurrent.FutureTask;
import java.util.concurrent.TimeUnit;
import java.util.concurrent.TimeoutException;
import javax.swing.RepaintManager;

/**
 * The way from the interpreter to Swing: one list of tasks, which the event thread works off in order. The interpreter
 * may wait for the event thread; the event thread never waits for the interpreter.
 */
public final class EventThread {
    private static final long SLICE_MILLISECONDS = 50, PATIENCE_MILLISECONDS = 500;

    private static final ArrayDeque<Runnable> tasks = new ArrayDeque<>();  // also guards the next three
    private static boolean started, scheduled, unflushed;
    private static volatile boolean toolkitLoaded, failed;
    private static final CountDownLatch connected = new CountDownLatch(1);  // or failed

    private EventThread() {}

    /** Runs the task later. What it throws becomes a warning. */
    public static void post(Runnable task) {
        if (isUnreachable()) return;
        boolean first;
        synchronized (tasks) {
            tasks.add(task);
            unflushed = true;
            if (scheduled) return;
            scheduled = true;
            first = !started;
            started = true;
        }
        if (first) {
            startToolkit();
        } else {
            EventQueue.invokeLater(EventThread::work);
        }
    }

    /**
     * Runs the task after all that were posted and returns its result, or throws what it throws. Returns the fallback
     * if an interrupt or the loss of the display ends the wait.
     */
    public static <T> T query(Callable<T> task, T fallback) {
        FutureTask<T> answer = new FutureTask<>(task);
        if (isCurrent()) {
            answer.run();
        } else {
            post(answer);
        }
        while (answer.isDone() || !isUnreachable()) {
            try {
                return answer.get(SLICE_MILLISECONDS, TimeUnit.MILLISECONDS);
            } catch (TimeoutException | InterruptedException stillRunning) {
                if (Host.isInterruptPending()) break;
            } catch (ExecutionException thrown) {
                throw EventThread.<RuntimeException>rethrow(thrown.getCause());
            }
        }
        return fallback;
    }

    /**
     * As query, but also after the loss of the display, for what the user has typed. The loss stops the event thread for
     * good, maybe with a lock that the task needs; then it is given up.
     */
    public static <T> T queryInAnyCase(Callable<T> task, T fallback) {
        if (!isUnreachable()) return query(task, fallback);
        FutureTask<T> answer = new FutureTask<>(task);
        Thread substitute = new Thread(answer);
        substitute.setDaemon(true);
        substitute.start();
        try {
            return answer.get(PATIENCE_MILLISECONDS, TimeUnit.MILLISECONDS);
        } catch (TimeoutException | InterruptedException | ExecutionException unreadable) {
            return fallback;
        }
    }

    /** Starts the toolkit. Returns false if it is refused a connection to the display. */
    private static boolean connectToolkit() {
        post(() -> {});
        try {
            while (!connected.await(SLICE_MILLISECONDS, TimeUnit.MILLISECONDS) && !Host.isDisplayLost()) {
                if (Host.isInterruptPending()) break;
            }
        } catch (InterruptedException isNoFailure) {
        }
        return !failed;
    }

    /** Waits until what was posted has been carried out and painted. */
    public static void flush() {
        synchronized (tasks) {
            if (!unflushed) return;
        }
        query(EventThread::paintNow, null);
        synchronized (tasks) {
            unflushed = !tasks.isEmpty();
        }
    }

    private static Void paintNow() {
        if (GraphicsEnvironment.isHeadless()) return null;
        RepaintManager manager = RepaintManager.currentManager(null);
        manager.validateInvalidComponents();
        manager.paintDirtyRegions();
        Toolkit.getDefaultToolkit().sync();
        return null;
    }

    private static boolean isCurrent() {
        return toolkitLoaded && EventQueue.isDispatchThread();
    }

    private static boolean isUnreachable() {
        return failed || Host.isDisplayLost();
    }

    /** The toolkit takes long to load, and the interpreter has a figure to draw meanwhile. */
    private static void startToolkit() {
        threadNamedAfterProgram(() -> {
            try {
                connect();
                connected.countDown();
                Toolkit.getDefaultToolkit();
                EventQueue.invokeLater(() -> {
                    if (Host.OWNS_MACHINE) {
                        KeyboardFocusManager.setCurrentKeyboardFocusManager(new KeyboardFocus());  // before Swing uses it
                        run(Look::install);
                    }
                    work();
                });
            } catch (RuntimeException | Error thrown) {
                failed = true;
                connected.countDown();
                throw thrown;
            }
        }).start();
    }

    private static void connect() {
        Host.connectionOpens();
        try {
            GraphicsEnvironment.getLocalGraphicsEnvironment();
        } finally {
            Host.connectionOpened();
        }
    }

    private static Thread threadNamedAfterProgram(Runnable task) {
        try {
            return (Thread) Class.forName("Zevra").getConstructor(Runnable.class).newInstance(task);
        } catch (ReflectiveOperationException impossible) {
            throw new IllegalStateException(impossible);
        }
    }

    /** Tasks that arrive meanwhile are left to the next turn, so that painting and input get theirs. */
    private static void work() {
        toolkitLoaded = true;
        int count;
        synchronized (tasks) {
            scheduled = false;
            count = tasks.size();
        }
        for (; count > 0; --count) {
            Runnable task;
            synchronized (tasks) {
                task = tasks.poll();
            }
            if (task == null) return;  // a task opened a modal dialog, whose loop took the rest
            run(task);
        }
    }

    /** An error of the task ends as a warning. */
    static void run(Runnable task) {
        try {
            task.run();
        } catch (RuntimeException | Error thrown) {
            EventChannel.sendWarning(thrown);
        }
    }

    @SuppressWarnings("unchecked")
    private static <E extends Throwable> E rethrow(Throwable thrown) throws E {
        throw (E) thrown;
    }
}
