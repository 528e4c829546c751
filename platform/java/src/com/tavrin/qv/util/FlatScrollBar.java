package com.tavrin.qv.util;

import java.awt.Dimension;
import java.awt.Graphics;
import java.awt.Graphics2D;
import java.awt.Rectangle;
import javax.swing.JButton;
import javax.swing.JComponent;
import javax.swing.JScrollBar;
import javax.swing.plaf.ComponentUI;
import javax.swing.plaf.basic.BasicScrollBarUI;

/** Scroll bars and sliders in shades of their own background colour, of any thickness. */
public final class FlatScrollBar extends BasicScrollBarUI {
    private static final int SHORTEST_THUMB = 12;

    public static ComponentUI createUI(JComponent bar) {
        return new FlatScrollBar();
    }

    @Override
    protected JButton createDecreaseButton(int direction) {
        return new FlatArrow(scrollbar, this::isUpright, -1);
    }

    @Override
    protected JButton createIncreaseButton(int direction) {
        return new FlatArrow(scrollbar, this::isUpright, 1);
    }

    @Override
    protected void installDefaults() {
        super.installDefaults();
        scrollBarWidth = FlatArrow.length();
    }

    @Override
    protected Dimension getMinimumThumbSize() {
        int length = Look.scaled(SHORTEST_THUMB);
        return new Dimension(length, length);
    }

    @Override
    protected Dimension getMaximumThumbSize() {
        return new Dimension(Short.MAX_VALUE, Short.MAX_VALUE);
    }

    @Override
    protected void paintTrack(Graphics graphics, JComponent bar, Rectangle track) {
        graphics.setColor(Look.shade(bar.getBackground(), 0.06));
        graphics.fillRect(track.x, track.y, track.width, track.height);
    }

    @Override
    protected void paintThumb(Graphics graphics, JComponent bar, Rectangle thumb) {
        double depth = !bar.isEnabled() ? 0.14 : isDragging ? 0.5 : isThumbRollover() ? 0.4 : 0.3;
        Graphics2D pen = Look.smoothPen(graphics, Look.shade(bar.getBackground(), depth));
        pen.fillRoundRect(thumb.x + 2, thumb.y + 2, thumb.width - 4, thumb.height - 4, 5, 5);
        pen.dispose();
    }

    private boolean isUpright() {
        return scrollbar.getOrientation() == JScrollBar.VERTICAL;
    }
}
