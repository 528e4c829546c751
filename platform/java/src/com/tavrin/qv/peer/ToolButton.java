package com.tavrin.qv.peer;

import com.tavrin.qv.util.Look;
import java.awt.Color;
import java.awt.Dimension;
import java.awt.Graphics;
import javax.swing.BorderFactory;
import javax.swing.JButton;
import javax.swing.UIManager;

/** A flat button in a tool bar. It leaves the keyboard to the figure, and shows a frame under the pointer or when down. */
final class ToolButton extends JButton {
    static final int LEAST_SIZE = 24;
    private static final int PADDING = 4;
    private static final Color DOWN = new Color(0xC8D8E8), UNDER_POINTER = new Color(0xE2EAF2);

    private final int leastWidth;

    ToolButton(int leastWidth, Runnable whenClicked) {
        this.leastWidth = leastWidth;
        Look.plainText(this);
        setFocusable(false);
        setRolloverEnabled(true);
        setContentAreaFilled(false);
        setBorder(BorderFactory.createEmptyBorder());
        addActionListener(click -> whenClicked.run());
    }

    @Override
    public Dimension getPreferredSize() {
        if (getIcon() == null) return new Dimension(leastWidth, LEAST_SIZE);
        return new Dimension(Math.max(leastWidth, getIcon().getIconWidth() + 2 * PADDING),
                             Math.max(LEAST_SIZE, getIcon().getIconHeight() + 2 * PADDING));
    }

    @Override
    public Dimension getMinimumSize() {
        return getPreferredSize();
    }

    @Override
    public Dimension getMaximumSize() {
        return getPreferredSize();
    }

    /** A button without a picture always has its frame, or nothing would show where it is. */
    @Override
    protected void paintComponent(Graphics graphics) {
        boolean down = model.isSelected() || (model.isArmed() && model.isPressed());
        boolean underPointer = model.isRollover() && isEnabled();
        if (down || underPointer) {
            graphics.setColor(down ? DOWN : UNDER_POINTER);
            graphics.fillRect(0, 0, getWidth(), getHeight());
        }
        if (down || underPointer || getIcon() == null) {
            graphics.setColor(UIManager.getColor(down ? "controlDkShadow" : "controlShadow"));
            graphics.drawRect(0, 0, getWidth() - 1, getHeight() - 1);
        }
        super.paintComponent(graphics);
    }
}
