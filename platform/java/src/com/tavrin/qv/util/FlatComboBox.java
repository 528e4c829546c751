package com.tavrin.qv.util;

import java.awt.Component;
import java.awt.Graphics;
import java.awt.Rectangle;
import javax.swing.JButton;
import javax.swing.JComponent;
import javax.swing.plaf.ComponentUI;
import javax.swing.plaf.basic.BasicComboBoxUI;
import javax.swing.plaf.basic.BasicComboPopup;
import javax.swing.plaf.basic.ComboPopup;

/** A drop-down list with a narrow arrow. It keeps its colours while it has the keyboard; its border shows that. */
public final class FlatComboBox extends BasicComboBoxUI {
    public static ComponentUI createUI(JComponent box) {
        return new FlatComboBox();
    }

    @Override
    protected void installDefaults() {
        super.installDefaults();
        squareButton = false;
    }

    @Override
    protected JButton createArrowButton() {
        return new FlatArrow(comboBox, () -> true, 1);
    }

    /** The open list has the colours that the box has by then. */
    @Override
    protected ComboPopup createPopup() {
        return new BasicComboPopup(comboBox) {
            @Override
            public void show() {
                list.setForeground(comboBox.getForeground());
                list.setBackground(comboBox.getBackground());
                super.show();
            }
        };
    }

    @Override
    public void paintCurrentValue(Graphics graphics, Rectangle place, boolean hasFocus) {
        Component row = comboBox.getRenderer().getListCellRendererComponent(listBox, comboBox.getSelectedItem(), -1, false, false);
        row.setFont(comboBox.getFont());
        row.setBackground(comboBox.getBackground());
        row.setForeground(comboBox.isEnabled() ? comboBox.getForeground() : Look.shade(comboBox.getBackground(), 0.4));
        currentValuePane.paintComponent(graphics, row, comboBox, place.x, place.y, place.width, place.height, true);
    }
}
