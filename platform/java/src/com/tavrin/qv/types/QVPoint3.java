package com.tavrin.qv.types;

/** A point in space. */
public final class QVPoint3 {
    private final double x, y, z;

    public QVPoint3(double x, double y, double z) {
        this.x = x;
        this.y = y;
        this.z = z;
    }

    public double getX() {
        return x;
    }

    public double getY() {
        return y;
    }

    public double getZ() {
        return z;
    }
}
