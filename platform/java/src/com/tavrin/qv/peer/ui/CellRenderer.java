package com.tavrin.qv.peer.ui;

import com.tavrin.qv.util.Look;
import java.awt.Color;
import java.awt.Component;
import java.awt.Graphics;
import javax.swing.BorderFactory;
import javax.swing.JCheckBox;
import javax.swing.JComponent;
import javax.swing.JTable;
import javax.swing.SwingConstants;
import javax.swing.UIManager;
import javax.swing.border.Border;
import javax.swing.table.DefaultTableCellRenderer;
import javax.swing.table.TableCellRenderer;

/** Paints a cell as a text or a check box, on the colour of its row. */
final class CellRenderer implements TableCellRenderer {
    static final int PADDING = 4;  // pixels on each side of a text
    private static final int LONGEST_TEXT = 1000;  // characters; Swing would measure all that do not fit
    private static final int ARROW_WIDTH = 8;

    Color[] backgrounds = {Color.WHITE};
    boolean striped;

    private final CellModel cells;
    private final JCheckBox box = new JCheckBox();
    private final Border plain = BorderFactory.createEmptyBorder(0, PADDING, 0, PADDING);
    private final Border besideArrow = BorderFactory.createEmptyBorder(0, PADDING, 0, 2 * PADDING + ARROW_WIDTH);
    private boolean hasArrow, hasFocus;
    private final DefaultTableCellRenderer label = Look.plainText(new DefaultTableCellRenderer() {
        @Override
        protected void paintComponent(Graphics graphics) {
            super.paintComponent(graphics);
            paintMarks(graphics, getWidth(), getHeight());
        }
    });

    CellRenderer(CellModel cells) {
        this.cells = cells;
        box.setHorizontalAlignment(SwingConstants.CENTER);
    }

    @Override
    public Component getTableCellRendererComponent(JTable table, Object cell, boolean selected, boolean focused, int row,
                                                   int shownColumn) {
        int column = table.convertColumnIndexToModel(shownColumn);
        JComponent painter = box;
        if (cells.isCheckBox(row, column)) {
            box.setSelected(cells.isChecked(row, column));
        } else {
            painter = label;
            String text = cells.shownText(row, column);
            hasArrow = cells.choices(column) != null && cells.isCellEditable(row, column);
            hasFocus = focused;
            label.setText(text.length() > LONGEST_TEXT ? text.substring(0, LONGEST_TEXT) : text);
            label.setHorizontalAlignment(cells.isRightAligned(row, column) ? SwingConstants.RIGHT : SwingConstants.LEFT);
            label.setBorder(hasArrow ? besideArrow : plain);
            label.setFont(table.getFont());
        }
        painter.setEnabled(table.isEnabled());
        painter.setForeground(selected ? table.getSelectionForeground() : table.getForeground());
        painter.setBackground(selected ? table.getSelectionBackground() : backgrounds[striped ? row % backgrounds.length : 0]);
        return painter;
    }

    private void paintMarks(Graphics graphics, int width, int height) {
        graphics.setColor(UIManager.getColor("controlDkShadow"));
        if (hasFocus) graphics.drawRect(0, 0, width - 1, height - 1);
        if (!hasArrow) return;
        int left = width - PADDING - ARROW_WIDTH, top = height / 2 - ARROW_WIDTH / 4;
        graphics.fillPolygon(new int[] {left, left + ARROW_WIDTH, left + ARROW_WIDTH / 2},
                             new int[] {top, top, top + ARROW_WIDTH / 2}, 3);
    }
}
