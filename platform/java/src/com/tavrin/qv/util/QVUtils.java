package com.tavrin.qv.util;

/** What the graphics library calls at the end of each commit. */
public final class QVUtils {
    private QVUtils() {}

    public static void flushQVPeerQueue() {
        EventThread.flush();
    }
}
