package com.tavrin.qv.util;

import java.awt.Color;
import java.awt.FontMetrics;
import java.awt.Graphics;
import java.awt.Graphics2D;
import java.awt.Rectangle;
import javax.swing.AbstractButton;
import javax.swing.BorderFactory;
import javax.swing.ButtonModel;
import javax.swing.JButton;
import javax.swing.JComponent;
import javax.swing.plaf.basic.BasicButtonUI;
import javax.swing.plaf.basic.BasicGraphicsUtils;

/** Push buttons and toggle buttons in shades of their own background colour. */
public final class FlatButton extends BasicButtonUI {
    @Override
    protected void installDefaults(AbstractButton button) {
        super.installDefaults(button);
        button.setBorder(BorderFactory.createEmptyBorder(1, 2, 1, 2));
        button.setRolloverEnabled(true);
    }

    @Override
    public void update(Graphics graphics, JComponent component) {
        ButtonModel model = ((AbstractButton) component).getModel();
        boolean isDown = model.isSelected() || (model.isArmed() && model.isPressed());
        graphics.setColor(Look.shade(component.getBackground(), isDown ? 0.2 : model.isRollover() ? 0.05 : 0));
        graphics.fillRect(0, 0, component.getWidth(), component.getHeight());
        paint(graphics, component);

        boolean isDefault = component instanceof JButton button && button.isDefaultButton();
        graphics.setColor(isDefault || component.isFocusOwner() ? Look.ACCENT : Look.edgeOf(component));
        for (int i = 0; i <= (isDefault ? 1 : 0); ++i) {
            graphics.drawRect(i, i, component.getWidth() - 1 - 2 * i, component.getHeight() - 1 - 2 * i);
        }
    }

    @Override
    protected void paintText(Graphics graphics, AbstractButton button, Rectangle place, String text) {
        FontMetrics metrics = button.getFontMetrics(button.getFont());
        Color ink = button.isEnabled() ? button.getForeground() : Look.shade(button.getBackground(), 0.4);
        graphics.setColor(ink);
        BasicGraphicsUtils.drawString(button, (Graphics2D) graphics, text, place.x, place.y + metrics.getAscent());
    }
}
