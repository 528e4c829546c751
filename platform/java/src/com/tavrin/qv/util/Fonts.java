package com.tavrin.qv.util;

import java.awt.Font;
import java.awt.font.FontRenderContext;
import java.awt.geom.AffineTransform;
import java.util.HashMap;
import java.util.Map;
import javax.swing.text.StyleContext;

/** The library's fonts as Java's, whose sizes are pixels. */
public final class Fonts {
    private static final int UPRIGHT = 0, DEMI = 2;  // an angle and a weight of dqFont
    private static final double POINTS_PER_INCH = 72, USUAL_PIXELS_PER_INCH = 96, MOST_PIXELS = 1000;
    private static volatile double pixelsPerInch = USUAL_PIXELS_PER_INCH;
    private static final Map<Font, Font> lowered = new HashMap<>();

    private Fonts() {}

    /** On the event thread. Other fonts supply the characters that the family lacks. */
    public static Font of(String family, double points, int angle, int weight) {
        double pixels = points * pixelsPerInch / POINTS_PER_INCH;
        int size = (int) Math.round(pixels >= 1 ? Math.min(pixels, MOST_PIXELS) : 1);
        int style = (angle != UPRIGHT ? Font.ITALIC : 0) | (weight >= DEMI ? Font.BOLD : 0);
        Font font = StyleContext.getDefaultStyleContext().getFont(family != null ? family : Font.DIALOG, style, size);
        return lowered.computeIfAbsent(font, Lowered::new);
    }

    /** For a JTextPane, which puts the gap between lines above the letters by itself. */
    public static Font forPane(Font font) {
        return font.deriveFont(new AffineTransform());
    }

    private static int gapOf(Font font) {
        return Math.round(font.getLineMetrics("", new FontRenderContext(null, true, false)).getLeading());
    }

    /** Swing puts the gap between lines below the letters, so those of a font with a wide gap would sit too high. */
    private static final class Lowered extends Font {
        Lowered(Font font) {
            super(font.deriveFont(AffineTransform.getTranslateInstance(0, gapOf(font))));
        }

        @Override
        public boolean hasLayoutAttributes() {
            return false;  // a shift needs no text layout, which is slow
        }
    }

    /** The number of pixels on this screen for each one on a screen of the usual resolution. */
    static double scale() {
        return pixelsPerInch / USUAL_PIXELS_PER_INCH;
    }

    /** Before the toolkit starts, since the look takes its sizes from it. */
    private static void setResolution(double resolution) {
        pixelsPerInch = resolution;
    }
}
