package com.tavrin.qv.peer;

import com.tavrin.qv.util.EventThread;
import java.awt.event.ComponentAdapter;
import java.awt.event.ComponentEvent;
import javax.swing.JDialog;
import javax.swing.JOptionPane;

/** Names the program in a dialog over a figure. Nothing waits for it. */
final class AboutBox {
    private AboutBox() {}

    static void show(FigurePeer figure) {
        EventThread.post(() -> {
            if (!figure.getChildArea().isShowing()) return;
            JDialog box = new JOptionPane("Zevra", JOptionPane.INFORMATION_MESSAGE)
                              .createDialog(figure.getChildArea(), "About Zevra");
            box.addComponentListener(new ComponentAdapter() {
                @Override
                public void componentHidden(ComponentEvent closed) {
                    box.dispose();
                }
            });
            box.setModal(false);
            box.setVisible(true);
        });
    }
}
