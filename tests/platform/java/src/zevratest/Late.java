package zevratest;

import java.awt.EventQueue;
import java.util.concurrent.TimeUnit;
import java.util.concurrent.locks.LockSupport;

/** Keeps the event thread busy for a while, as the first frame does, and then prints a line. */
public class Late {
    public Late() {
        EventQueue.invokeLater(() -> {
            LockSupport.parkNanos(TimeUnit.SECONDS.toNanos(1));
            System.out.println("late");
        });
    }
}
