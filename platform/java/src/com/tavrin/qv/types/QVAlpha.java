package com.tavrin.qv.types;

/** An opacity from 0 to 1 (style -1), or one of the styles of a style set. */
public final class QVAlpha {
    private final int style, styleSet;
    private final double alpha;

    public QVAlpha(double alpha, int styleSet) {
        this(-1, styleSet, alpha);
    }

    public QVAlpha(int style, int styleSet) {
        this(style, styleSet, 0);
    }

    private QVAlpha(int style, int styleSet, double alpha) {
        this.style = style;
        this.styleSet = styleSet;
        this.alpha = alpha;
    }

    public int getStyle() {
        return style;
    }

    public int getStyleSet() {
        return styleSet;
    }

    public double getAlpha() {
        return alpha;
    }
}
