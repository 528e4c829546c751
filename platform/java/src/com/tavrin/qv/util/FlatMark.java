package com.tavrin.qv.util;

import java.awt.BasicStroke;
import java.awt.Color;
import java.awt.Component;
import java.awt.Graphics;
import java.awt.Graphics2D;
import java.awt.Shape;
import java.awt.geom.Ellipse2D;
import java.awt.geom.RoundRectangle2D;
import javax.swing.AbstractButton;
import javax.swing.Icon;

/** The box of a check box and the circle of a radio button. They can be read on any background. */
enum FlatMark implements Icon {
    BOX(new RoundRectangle2D.Double(0.5, 0.5, 12, 12, 3, 3)),
    CIRCLE(new Ellipse2D.Double(0.5, 0.5, 12, 12));

    private static final int SIZE = 13;
    private final Shape outline;

    FlatMark(Shape outline) {
        this.outline = outline;
    }

    @Override
    public void paintIcon(Component component, Graphics graphics, int x, int y) {
        boolean isOn = component instanceof AbstractButton button && button.isSelected();
        Color line = !component.isEnabled() ? Color.LIGHT_GRAY : isOn ? Look.ACCENT : Color.GRAY;
        Graphics2D pen = Look.smoothPen(graphics, isOn ? line : Color.WHITE);
        pen.translate(x, y);
        pen.fill(outline);
        pen.setColor(line);
        pen.draw(outline);
        pen.setColor(Color.WHITE);
        pen.setStroke(new BasicStroke(1.8f, BasicStroke.CAP_ROUND, BasicStroke.JOIN_ROUND));
        if (isOn && this == BOX) pen.drawPolyline(new int[] {3, 5, 10}, new int[] {7, 9, 4}, 3);
        if (isOn && this == CIRCLE) pen.fill(new Ellipse2D.Double(4, 4, 5, 5));
        pen.dispose();
    }

    @Override
    public int getIconWidth() {
        return SIZE;
    }

    @Override
    public int getIconHeight() {
        return SIZE;
    }
}
