package com.tavrin.qv.peer.ui;

import com.tavrin.qv.util.Look;
import java.awt.Color;
import java.awt.Component;
import javax.swing.BorderFactory;
import javax.swing.JTable;
import javax.swing.UIManager;
import javax.swing.table.DefaultTableCellRenderer;

/** Paints the name of a row or a column. */
final class HeaderLabel extends DefaultTableCellRenderer {
    static final int MARGINS = 4 * CellRenderer.PADDING;  // pixels that a name needs beside its text

    HeaderLabel() {
        Look.plainText(this);
        setHorizontalAlignment(CENTER);
        setBackground(UIManager.getColor("Panel.background"));
        setBorder(BorderFactory.createMatteBorder(0, 0, 1, 1, Color.LIGHT_GRAY));
    }

    @Override
    public Component getTableCellRendererComponent(JTable table, Object name, boolean selected, boolean focused, int row,
                                                   int column) {
        setText(String.valueOf(name));
        setFont(table.getFont());
        setEnabled(table.isEnabled());
        return this;
    }
}
