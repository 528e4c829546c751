package com.tavrin.qv.util;

import java.awt.event.ActionEvent;
import java.util.function.IntConsumer;
import javax.swing.AbstractAction;
import javax.swing.JComponent;
import javax.swing.JTextField;
import javax.swing.JTextPane;
import javax.swing.KeyStroke;
import javax.swing.SwingConstants;
import javax.swing.event.DocumentEvent;
import javax.swing.event.DocumentListener;
import javax.swing.text.BadLocationException;
import javax.swing.text.DefaultEditorKit;
import javax.swing.text.Document;
import javax.swing.text.JTextComponent;
import javax.swing.text.SimpleAttributeSet;
import javax.swing.text.Style;
import javax.swing.text.StyleConstants;
import javax.swing.text.StyleContext;
import javax.swing.text.StyledDocument;

/** What several components do with their texts. */
public final class Texts {
    private Texts() {}

    /** For a component with a single line, which would join the words on both sides of a line end. */
    public static String inOneLine(String text) {
        return text.indexOf('\n') < 0 && text.indexOf('\r') < 0 ? text : text.replaceAll("\\R", " ");
    }

    /** As getText, which would copy a pane's text in many small pieces. */
    public static String of(JTextComponent field) {
        Document document = field.getDocument();
        Object lineEnd = document.getProperty(DefaultEditorKit.EndOfLineStringProperty);
        if (lineEnd != null && !lineEnd.equals("\n")) return field.getText();
        try {
            return document.getText(0, document.getLength());
        } catch (BadLocationException impossible) {
            throw new AssertionError(impossible);
        }
    }

    /** Keeps the lines before the first change, so that a pane does not lay them out again: a log grows quickly. */
    public static void show(JTextComponent field, String text) {
        String shown = of(field);
        // Anything else than \n at the end of a line is known to the pane's own reader and writer only.
        if (!(field.getDocument() instanceof StyledDocument pane) || shown.indexOf('\r') >= 0 || text.indexOf('\r') >= 0) {
            field.setText(text);
            return;
        }
        int shorter = Math.min(shown.length(), text.length()), start = 0;
        while (start < shorter && shown.charAt(start) == text.charAt(start)) ++start;
        try {
            // Lines after the change cannot stay: Swing would later break them where their words ended before they moved.
            pane.remove(start, shown.length() - start);
            pane.insertString(start, text.substring(start), null);
        } catch (BadLocationException impossible) {
            throw new AssertionError(impossible);
        }
    }

    /** The alignment is LEFT, CENTER or RIGHT of SwingConstants. */
    public static void align(JTextComponent field, int alignment) {
        if (field instanceof JTextField line) line.setHorizontalAlignment(alignment);
        if (field instanceof JTextPane pane) {
            Style style = pane.getStyle(StyleContext.DEFAULT_STYLE);
            int wanted = switch (alignment) {
                case SwingConstants.LEFT -> StyleConstants.ALIGN_LEFT;
                case SwingConstants.RIGHT -> StyleConstants.ALIGN_RIGHT;
                default -> StyleConstants.ALIGN_CENTER;
            };
            // Setting it lays out the whole text again.
            if (StyleConstants.getAlignment(style) != wanted) StyleConstants.setAlignment(style, wanted);
            // The line of an empty text hears nothing of a changed style.
            if (pane.getDocument().getLength() == 0)
                pane.getStyledDocument().setParagraphAttributes(0, 0, SimpleAttributeSet.EMPTY, false);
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

    /** The action gets the place of the first one whenever characters come or go. */
    public static void onChange(JTextComponent field, IntConsumer action) {
        field.getDocument().addDocumentListener(new DocumentListener() {
            @Override
            public void insertUpdate(DocumentEvent event) {
                action.accept(event.getOffset());
            }

            @Override
            public void removeUpdate(DocumentEvent event) {
                action.accept(event.getOffset());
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
