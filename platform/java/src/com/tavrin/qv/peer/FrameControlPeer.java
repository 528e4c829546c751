package com.tavrin.qv.peer;

import javax.swing.BorderFactory;
import javax.swing.JComponent;
import javax.swing.JPanel;

/** The style 'frame': a filled rectangle with a line of the foreground colour around it. */
final class FrameControlPeer extends AbstractUicontrolPeer {
    private JPanel panel;

    @Override
    void build() {
        if (panel != null) return;
        panel = new JPanel(null);
        panel.setFocusable(false);
        show(panel, panel);
    }

    @Override
    JComponent face() {
        return panel;
    }

    @Override
    void showLook() {
        super.showLook();
        if (foreground != null) panel.setBorder(BorderFactory.createLineBorder(foreground));
    }
}
