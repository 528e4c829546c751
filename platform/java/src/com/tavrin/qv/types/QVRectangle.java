package com.tavrin.qv.types;

/** A position and a size, in the units of the property that it comes from. */
public final class QVRectangle {
    private final double x, y, width, height;

    public QVRectangle(double x, double y, double width, double height) {
        this.x = x;
        this.y = y;
        this.width = width;
        this.height = height;
    }

    public double getX() {
        return x;
    }

    public double getY() {
        return y;
    }

    public double getWidth() {
        return width;
    }

    public double getHeight() {
        return height;
    }
}
