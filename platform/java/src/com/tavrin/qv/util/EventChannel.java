package com.tavrin.qv.util;

import java.util.concurrent.ConcurrentLinkedQueue;

/** The way from any Java thread to the interpreter's event loop. The other end is event_channel.cpp. */
public final class EventChannel {
    /** In the order of MessageKind in event_channel.h. */
    public enum Kind { WARNING, RELEASED, USER_EVENT, PEER_EVENT, FRAME_INPUT, FRAME_GEOMETRY, ECHO }

    private static final class Message {
        final int kind;
        final long target;
        final Object data;
        final int[] numbers;

        Message(int kind, long target, Object data, int[] numbers) {
            this.kind = kind;
            this.target = target;
            this.data = data;
            this.numbers = numbers;
        }
    }

    private static final ConcurrentLinkedQueue<Message> messages = new ConcurrentLinkedQueue<>();

    private EventChannel() {}

    /** Never waits. The data and the numbers must not change afterwards. */
    public static void send(Kind kind, long target, Object data, int... numbers) {
        messages.add(new Message(kind.ordinal(), target, data, numbers));
        wake();
    }

    /** Posts the user event that jqeMapBeanEventTypeToHandle named for this type. */
    public static void sendUserEvent(int type, int argument) {
        send(Kind.USER_EVENT, type, null, argument);
    }

    /** For an exception that no caller waits for. */
    public static void sendWarning(Throwable thrown) {
        send(Kind.WARNING, 0, Host.describe(thrown));
    }

    private static Object take() {
        return messages.poll();
    }

    private static native void wake();
}
