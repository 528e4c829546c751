package com.tavrin.qv.peer;

import com.tavrin.qv.util.EventThread;
import com.tavrin.qv.util.Look;
import java.awt.Window;
import java.awt.event.ComponentAdapter;
import java.awt.event.ComponentEvent;
import javax.swing.JDialog;
import javax.swing.JLabel;
import javax.swing.JOptionPane;
import javax.swing.SwingUtilities;
import javax.swing.text.JTextComponent;

/** The commands of uimenufcn in a frame. Those that edit work on the text field that has the frame's keyboard. */
final class MenuCommands {
    private static final String SHORT_LINE = "(.{1,60})(\\s+|$)";

    private MenuCommands() {}

    static void run(FigurePeer figure, String command) {
        EventThread.post(() -> {
            Window frame = SwingUtilities.getWindowAncestor(figure.getChildArea());
            if (frame == null) return;
            if (command.equals("HelpAbout")) {
                showBox(frame, "About Zevra", "Zevra");
            } else if (frame.getMostRecentFocusOwner() instanceof JTextComponent field) {
                edit(field, command);
            }
        });
    }

    static void showMessage(FigurePeer figure, String text) {
        EventThread.post(() -> {
            Window frame = SwingUtilities.getWindowAncestor(figure.getChildArea());
            if (frame != null) showBox(frame, "Zevra", text);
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
    private static void showBox(Window frame, String title, String text) {
        Object[] lines = text.lines().flatMap(line -> line.replaceAll(SHORT_LINE, "$1\n").lines()).map(line -> {
            JLabel label = Look.plainText(new JLabel());
            label.setText(line);
            return label;
        }).toArray();
        JDialog box = new JOptionPane(lines, JOptionPane.INFORMATION_MESSAGE).createDialog(frame, title);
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
