package com.tavrin.qv.util;

import java.awt.event.ActionEvent;
import javax.swing.AbstractAction;
import javax.swing.JComponent;
import javax.swing.JTextField;
import javax.swing.JTextPane;
import javax.swing.KeyStroke;
import javax.swing.SwingConstants;
import javax.swing.event.DocumentEvent;
import javax.swing.event.DocumentListener;
import javax.swing.text.JTextComponent;
import javax.swing.text.StyleConstants;
import javax.swing.text.StyleContext;

/** What several components do with their texts. */
public final class Texts {
    private Texts() {}

    /** For a component with a single line, which would join the words on both sides of a line end. */
    public static String inOneLine(String text) {
        return text.indexOf('\n') < 0 && text.indexOf('\r') < 0 ? text : text.replaceAll("\\R", " ");
    }

    /** The alignment is LEFT, CENTER or RIGHT of SwingConstants. */
    public static void align(JTextComponent field, int alignment) {
        if (field instanceof JTextField line) line.setHorizontalAlignment(alignment);
        if (field instanceof JTextPane pane) {
            StyleConstants.setAlignment(pane.getStyle(StyleContext.DEFAULT_STYLE), switch (alignment) {
                case SwingConstants.LEFT -> StyleConstants.ALIGN_LEFT;
                case SwingConstants.RIGHT -> StyleConstants.ALIGN_RIGHT;
                default -> StyleConstants.ALIGN_CENTER;
            });
        }
    }

    /** The key is written as KeyStroke.getKeyStroke reads it. */
    public static void bind(JComponent field, String key, Runnable action) {
        field.getInputMap().put(KeyStroke.getKeyStroke(key), key);
        field.getActionMap().put(key, new AbstractAction() {
            @Override
            public void actionPerformed(ActionEvent event) {
                action.run();
            }
        });
    }

    /** The action runs whenever characters come or go. */
    public static void onChange(JTextComponent field, Runnable action) {
        field.getDocument().addDocumentListener(new DocumentListener() {
            @Override
            public void insertUpdate(DocumentEvent event) {
                action.run();
            }

            @Override
            public void removeUpdate(DocumentEvent event) {
                action.run();
            }

            @Override
            public void changedUpdate(DocumentEvent event) {}
        });
    }

    /** The value of the command post as a text; [] is an empty one. */
    public static String postedText(Object value, IllegalArgumentException refusal) {
        if (value != null && !(value instanceof String)) throw refusal;
        return value == null ? "" : (String) value;
    }
}
