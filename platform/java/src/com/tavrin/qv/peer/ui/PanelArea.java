package com.tavrin.qv.peer.ui;

import java.awt.Color;
import java.awt.FontMetrics;
import java.awt.Graphics;
import java.awt.Graphics2D;
import java.awt.Rectangle;
import java.awt.RenderingHints;
import java.awt.geom.Area;

/** The inside of a panel, with a border and a title on the border's line. */
final class PanelArea extends ContainerArea {
    /** In the order of the library's codes. */
    enum BorderType { NONE, ETCHED_IN, ETCHED_OUT, BEVELED_IN, BEVELED_OUT, LINE }

    private static final int PLACES_IN_A_ROW = 3;  // of a title: left, center, right; first above, then below
    private static final int TITLE_INDENT = 10, TITLE_PADDING = 2;

    BorderType borderType = BorderType.NONE;
    int borderWidth, titlePosition;
    Color highlight = Color.WHITE, shadow = Color.GRAY;
    String[] title = {};

    @Override
    protected void paintBorder(Graphics graphics) {
        FontMetrics metrics = graphics.getFontMetrics();
        Rectangle label = titleBounds(metrics);
        int half = (label.height + 1) / 2;
        Rectangle frame = new Rectangle(0, isTitleAbove() ? half : 0, getWidth(), getHeight() - half);

        Graphics2D beside = (Graphics2D) graphics.create();
        Area withoutTitle = new Area(frame);
        withoutTitle.subtract(new Area(label));
        beside.clip(withoutTitle);
        paintBands(beside, frame);
        beside.dispose();

        ((Graphics2D) graphics).setRenderingHint(RenderingHints.KEY_TEXT_ANTIALIASING, RenderingHints.VALUE_TEXT_ANTIALIAS_ON);
        for (int line = 0; line < title.length; ++line) {
            graphics.drawString(title[line], label.x + TITLE_PADDING, label.y + line * metrics.getHeight() + metrics.getAscent());
        }
    }

    private boolean isTitleAbove() {
        return titlePosition < PLACES_IN_A_ROW;
    }

    private Rectangle titleBounds(FontMetrics metrics) {
        int width = 0;
        for (String line : title) width = Math.max(width, metrics.stringWidth(line));
        if (width == 0) return new Rectangle();
        width += 2 * TITLE_PADDING;
        int height = title.length * metrics.getHeight();
        int left = TITLE_INDENT + (getWidth() - 2 * TITLE_INDENT - width) * (titlePosition % PLACES_IN_A_ROW) / 2;
        return new Rectangle(left, isTitleAbove() ? 0 : getHeight() - height, width, height);
    }

    private void paintBands(Graphics graphics, Rectangle frame) {
        switch (borderType) {
            case ETCHED_IN -> paintBand(graphics, paintBand(graphics, frame, shadow, highlight), highlight, shadow);
            case ETCHED_OUT -> paintBand(graphics, paintBand(graphics, frame, highlight, shadow), shadow, highlight);
            case BEVELED_IN -> paintBand(graphics, frame, shadow, highlight);
            case BEVELED_OUT -> paintBand(graphics, frame, highlight, shadow);
            case LINE -> paintBand(graphics, frame, highlight, highlight);
            default -> { }
        }
    }

    /** Returns what lies inside the band. */
    private Rectangle paintBand(Graphics graphics, Rectangle outer, Color topLeft, Color bottomRight) {
        Rectangle ring = new Rectangle(outer);
        for (int i = 0; i < borderWidth && !ring.isEmpty(); ++i) {
            graphics.setColor(topLeft);
            graphics.fillRect(ring.x, ring.y, ring.width, 1);
            graphics.fillRect(ring.x, ring.y, 1, ring.height);
            graphics.setColor(bottomRight);
            graphics.fillRect(ring.x, ring.y + ring.height - 1, ring.width, 1);
            graphics.fillRect(ring.x + ring.width - 1, ring.y, 1, ring.height);
            ring.grow(-1, -1);
        }
        return ring;
    }
}
