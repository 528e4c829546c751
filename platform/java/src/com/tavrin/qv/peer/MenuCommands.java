package com.tavrin.qv.peer;

import com.tavrin.qv.util.EventThread;
import java.awt.Window;
import java.awt.event.ComponentAdapter;
import java.awt.event.ComponentEvent;
import javax.swing.JDialog;
import javax.swing.JOptionPane;
import javax.swing.SwingUtilities;
import javax.swing.text.JTextComponent;

/** The commands of uimenufcn in a frame. Those that edit work on the text field that has the frame's keyboard. */
final class MenuCommands {
    private MenuCommands() {}

    static void run(FigurePeer figure, String command) {
        EventThread.post(() -> {
            Window frame = SwingUtilities.getWindowAncestor(figure.getChildArea());
            if (frame == null) return;
            if (command.equals("HelpAbout")) {
                showAboutBox(frame);
            } else if (frame.getMostRecentFocusOwner() instanceof JTextComponent field) {
                edit(field, command);
            }
        });
    }

    private static void edit(JTextComponent field, String command) {
        switch (command) {
            case "EditCut" -> field.cut();
            case "EditCopy" -> field.copy();
            case "EditPaste" -> field.paste();
            case "EditClear" -> {
                if (field.isEditable()) field.replaceSelection("");
            }
            case "EditSelectAll" -> field.selectAll();
            default -> { }
        }
    }

    /** Nothing waits for the dialog. */
    private static void showAboutBox(Window frame) {
        JDialog box = new JOptionPane("Zevra", JOptionPane.INFORMATION_MESSAGE).createDialog(frame, "About Zevra");
        box.addComponentListener(new ComponentAdapter() {
            @Override
            public void componentHidden(ComponentEvent closed) {
                box.dispose();
            }
        });
        box.setModal(false);
        box.setVisible(true);
    }
}
