package com.tavrin.qv.peer.ui;

import java.awt.Component;
import java.awt.Dimension;
import java.awt.FontMetrics;
import java.awt.Graphics;
import java.awt.Rectangle;
import javax.swing.CellRendererPane;
import javax.swing.JComponent;
import javax.swing.JTable;

/** The names of a table's rows, in the look of the names of its columns. */
final class RowHeader extends JComponent {
    private static final int NARROWEST = 30, WIDEST = 300;

    private final JTable table;
    private final CellModel cells;
    private final HeaderLabel label = new HeaderLabel();
    private final CellRendererPane painter = new CellRendererPane();
    private int width;

    RowHeader(JTable table, CellModel cells) {
        this.table = table;
        this.cells = cells;
        add(painter);
    }

    /** After a change of the names, of their number or of the font. */
    void measure() {
        FontMetrics metrics = getFontMetrics(table.getFont());
        int widest = cells.rowNames.numbered() ? metrics.stringWidth(Integer.toString(cells.getRowCount())) : 0;
        for (Object name : cells.rowNames.texts()) widest = Math.max(widest, metrics.stringWidth(String.valueOf(name)));
        width = Math.max(NARROWEST, Math.min(WIDEST, widest + HeaderLabel.MARGINS));
    }

    @Override
    public Dimension getPreferredSize() {
        return new Dimension(width, cells.getRowCount() * table.getRowHeight());
    }

    @Override
    protected void paintComponent(Graphics graphics) {
        Rectangle clip = graphics.getClipBounds();
        int height = table.getRowHeight();
        int end = Math.min(cells.getRowCount(), (clip.y + clip.height) / height + 1);
        for (int row = Math.max(0, clip.y / height); row < end; ++row) {
            Component name = label.getTableCellRendererComponent(table, cells.rowNames.at(row), false, false, row, 0);
            painter.paintComponent(graphics, name, this, 0, row * height, getWidth(), height);
        }
        painter.removeAll();
    }
}
