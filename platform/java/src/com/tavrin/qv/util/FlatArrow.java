package com.tavrin.qv.util;

import java.awt.Dimension;
import java.awt.Graphics;
import java.awt.Graphics2D;
import java.util.function.BooleanSupplier;
import javax.swing.JButton;
import javax.swing.JComponent;

/** An arrow button of a scroll bar or a drop-down list, in shades of its owner's background colour. */
final class FlatArrow extends JButton {
    private static final int LENGTH = 15;

    private final JComponent owner;
    private final BooleanSupplier isUpright;
    private final int sign;

    /** A sign of -1 points up or to the left. */
    FlatArrow(JComponent owner, BooleanSupplier isUpright, int sign) {
        this.owner = owner;
        this.isUpright = isUpright;
        this.sign = sign;
        setBorder(null);
        setPreferredSize(new Dimension(length(), length()));
    }

    /** A drop-down list would make it focusable together with itself. */
    @Override
    public boolean isFocusable() {
        return false;
    }

    static int length() {
        return Look.scaled(LENGTH);
    }

    @Override
    protected void paintComponent(Graphics graphics) {
        graphics.setColor(Look.shade(owner.getBackground(), getModel().isPressed() ? 0.2 : 0));
        graphics.fillRect(0, 0, getWidth(), getHeight());
        Graphics2D pen = Look.smoothPen(graphics, Look.shade(owner.getBackground(), owner.isEnabled() ? 0.7 : 0.25));
        pen.translate(getWidth() / 2.0, getHeight() / 2.0);
        pen.scale(Fonts.scale(), Fonts.scale());
        int[] along = {-2 * sign, -2 * sign, 3 * sign}, across = {-4, 4, 0};
        pen.fillPolygon(isUpright.getAsBoolean() ? across : along, isUpright.getAsBoolean() ? along : across, along.length);
        pen.dispose();
    }
}
