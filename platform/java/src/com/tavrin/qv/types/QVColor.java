package com.tavrin.qv.types;

import java.awt.Color;

/** A colour with components from 0 to 1. */
public final class QVColor {
    private final double red, green, blue;

    public QVColor(double red, double green, double blue) {
        this.red = red;
        this.green = green;
        this.blue = blue;
    }

    public double getRed() {
        return red;
    }

    public double getGreen() {
        return green;
    }

    public double getBlue() {
        return blue;
    }

    /** Components outside 0 to 1 are clamped, and NaN counts as 0. */
    public Color toColor() {
        return new Color(clamp(red), clamp(green), clamp(blue));
    }

    private static float clamp(double component) {
        return component > 0 ? (float) Math.min(component, 1) : 0;
    }
}
