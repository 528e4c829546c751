package com.tavrin.qv.types;

/** A colour (style -1), or one of the styles of a style set, such as "flat". */
public final class QVMeshColor {
    private final int style, styleSet;
    private final double red, green, blue;

    public QVMeshColor(double red, double green, double blue, int styleSet) {
        this(-1, styleSet, red, green, blue);
    }

    public QVMeshColor(int style, int styleSet) {
        this(style, styleSet, 0, 0, 0);
    }

    private QVMeshColor(int style, int styleSet, double red, double green, double blue) {
        this.style = style;
        this.styleSet = styleSet;
        this.red = red;
        this.green = green;
        this.blue = blue;
    }

    public int getStyle() {
        return style;
    }

    public int getStyleSet() {
        return styleSet;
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
}
