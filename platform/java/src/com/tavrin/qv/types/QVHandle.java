package com.tavrin.qv.types;

/** The handle of a graphics object. */
public final class QVHandle {
    private final double handle;

    public QVHandle(double handle) {
        this.handle = handle;
    }

    public double getHandle() {
        return handle;
    }
}
