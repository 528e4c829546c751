package com.tavrin.qv.util;

import java.awt.Font;
import javax.swing.text.StyleContext;

/** The library's fonts as Java's, whose sizes are pixels. */
public final class Fonts {
    private static final int UPRIGHT = 0, DEMI = 2;  // an angle and a weight of dqFont
    private static final double POINTS_PER_INCH = 72, MOST_PIXELS = 1000;
    private static volatile double pixelsPerInch = 96;

    private Fonts() {}

    /** On the event thread. Other fonts supply the characters that the family lacks. */
    public static Font of(String family, double points, int angle, int weight) {
        double pixels = points * pixelsPerInch / POINTS_PER_INCH;
        int size = (int) Math.round(pixels >= 1 ? Math.min(pixels, MOST_PIXELS) : 1);
        int style = (angle != UPRIGHT ? Font.ITALIC : 0) | (weight >= DEMI ? Font.BOLD : 0);
        Font font = StyleContext.getDefaultStyleContext().getFont(family != null ? family : Font.DIALOG, style, size);
        return font.deriveFont(style);  // no longer a UIResource, which Swing would feel free to replace
    }

    private static void setResolution(double resolution) {
        pixelsPerInch = resolution;
    }
}
