package com.tavrin.qv.util;

import java.lang.ref.Cleaner;

/** Names something that the interpreter keeps until this object is released or collected. */
public abstract class HostReference {
    private static final class Collector {
        static final Cleaner CLEANER = Cleaner.create();
    }

    private final long number;
    private final Cleaner.Cleanable cleanable;

    protected HostReference(long number) {
        this.number = number;
        cleanable = Collector.CLEANER.register(this, () -> EventChannel.send(EventChannel.Kind.RELEASED, number, null));
    }

    protected final long getNumber() {
        return number;
    }

    /** Lets go of something large without waiting for the collector. The reference is of no use afterwards. */
    public final void release() {
        cleanable.clean();
    }
}
