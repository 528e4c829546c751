package com.tavrin.qv.util;

import java.awt.Dimension;
import java.awt.FontMetrics;
import java.awt.Graphics;
import java.awt.Graphics2D;
import java.awt.Insets;
import javax.swing.JComponent;
import javax.swing.JToolTip;
import javax.swing.plaf.ComponentUI;
import javax.swing.plaf.basic.BasicGraphicsUtils;
import javax.swing.plaf.basic.BasicToolTipUI;

/** Shows the tool tip of a component that {@link Look#plainText} has marked as it is, line by line. */
public final class PlainToolTip extends BasicToolTipUI {
    private static final int MARGIN = 3;

    public static ComponentUI createUI(JComponent tip) {
        // Swing sets the tip's component before its text.
        tip.addPropertyChangeListener("component", change -> {
            if (change.getNewValue() instanceof JComponent owner && isPlain(owner)) Look.plainText(tip);
        });
        return new PlainToolTip();
    }

    @Override
    public Dimension getPreferredSize(JComponent tip) {
        if (!isPlain(tip)) return super.getPreferredSize(tip);
        FontMetrics metrics = tip.getFontMetrics(tip.getFont());
        Insets insets = tip.getInsets();
        String[] lines = linesOf(tip);
        int width = 0;
        for (String line : lines) width = Math.max(width, metrics.stringWidth(line));
        return new Dimension(insets.left + width + 2 * MARGIN + insets.right,
                             insets.top + lines.length * metrics.getHeight() + insets.bottom);
    }

    @Override
    public void paint(Graphics graphics, JComponent tip) {
        if (!isPlain(tip)) {
            super.paint(graphics, tip);
            return;
        }
        FontMetrics metrics = tip.getFontMetrics(tip.getFont());
        Insets insets = tip.getInsets();
        int baseline = insets.top + metrics.getAscent();
        graphics.setColor(tip.getForeground());
        for (String line : linesOf(tip)) {
            BasicGraphicsUtils.drawString(tip, (Graphics2D) graphics, line, insets.left + MARGIN, baseline);
            baseline += metrics.getHeight();
        }
    }

    private static boolean isPlain(JComponent component) {
        return Boolean.TRUE.equals(component.getClientProperty("html.disable"));
    }

    private static String[] linesOf(JComponent tip) {
        String text = ((JToolTip) tip).getTipText();
        return (text != null ? text : "").split("\n");
    }
}
