package com.tavrin.qv.types;

/** A point in the plane, or a pair of limits. */
public final class QVPoint {
    private final double x, y;

    public QVPoint(double x, double y) {
        this.x = x;
        this.y = y;
    }

    public double getX() {
        return x;
    }

    public double getY() {
        return y;
    }
}
