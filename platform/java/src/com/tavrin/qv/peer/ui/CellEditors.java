package com.tavrin.qv.peer.ui;

import com.tavrin.qv.util.Look;
import com.tavrin.qv.util.Texts;
import java.awt.Color;
import java.awt.Component;
import java.awt.event.KeyEvent;
import java.util.Arrays;
import java.util.EventObject;
import javax.swing.BorderFactory;
import javax.swing.DefaultCellEditor;
import javax.swing.DefaultListCellRenderer;
import javax.swing.JComboBox;
import javax.swing.JTable;
import javax.swing.JTextField;

/** The editors of a table's cells. Their value is null, which is no edit, when the user has left the cell as it was. */
final class CellEditors {
    private CellEditors() {}

    /** Any character that Control or Alt does not turn into a command. */
    static boolean isLetter(KeyEvent key) {
        char typed = key.getKeyChar();
        return typed != KeyEvent.CHAR_UNDEFINED && !Character.isISOControl(typed) && !key.isControlDown() && !key.isAltDown();
    }

    private abstract static class Editor extends DefaultCellEditor {
        private String before;

        Editor(JTextField field) {
            super(field);
        }

        Editor(JComboBox<Object> list) {
            super(list);
        }

        @Override
        public Component getTableCellEditorComponent(JTable table, Object cell, boolean selected, int row, int column) {
            before = ((CellModel) table.getModel()).editText(row, table.convertColumnIndexToModel(column));
            editorComponent.setFont(table.getFont());
            editorComponent.setForeground(table.getForeground());
            return super.getTableCellEditorComponent(table, before, selected, row, column);
        }

        @Override
        public Object getCellEditorValue() {
            Object value = super.getCellEditorValue();
            return before.equals(value) ? null : value;
        }

        /** Swing would also start an edit for Escape, a function key or an accelerator. */
        @Override
        public boolean isCellEditable(EventObject cause) {
            if (!(cause instanceof KeyEvent key)) return super.isCellEditable(cause);
            char typed = key.getKeyChar();
            boolean erases = typed == KeyEvent.VK_BACK_SPACE || typed == KeyEvent.VK_DELETE;
            return isLetter(key) || (erases && !key.isControlDown() && !key.isAltDown());
        }
    }

    /** The text stays where the cell shows it. What is typed replaces it. */
    static final class Text extends Editor {
        Text() {
            super(new JTextField());
            int inset = CellRenderer.PADDING - 1;
            editorComponent.setBorder(BorderFactory.createCompoundBorder(BorderFactory.createLineBorder(Color.BLACK),
                                                                         BorderFactory.createEmptyBorder(0, inset, 0, inset)));
            // Return is left to the table, which ends the edit and moves down whichever of the two has the keyboard.
            ((JTextField) editorComponent).removeActionListener(delegate);
        }

        @Override
        public Component getTableCellEditorComponent(JTable table, Object cell, boolean selected, int row, int column) {
            JTextField field = (JTextField) super.getTableCellEditorComponent(table, cell, selected, row, column);
            CellModel cells = (CellModel) table.getModel();
            boolean isRight = cells.isRightAligned(row, table.convertColumnIndexToModel(column));
            field.setHorizontalAlignment(isRight ? JTextField.RIGHT : JTextField.LEFT);
            field.selectAll();
            return field;
        }
    }

    static final class Choice extends Editor {
        final Object[] choices;

        Choice(Object[] choices) {
            super(listOf(choices));
            this.choices = choices;
        }

        /** A list refuses a value that is none of its choices, and must then have none selected. */
        private static JComboBox<Object> listOf(Object[] choices) {
            JComboBox<Object> list = new JComboBox<>();
            list.setRenderer(Look.plainText(new DefaultListCellRenderer() {
                @Override
                public void setText(String text) {
                    super.setText(text == null ? null : Texts.inOneLine(text));
                }
            }));
            for (Object choice : choices) list.addItem(choice);
            list.setSelectedIndex(-1);
            return list;
        }
    }

    /** Finds the next choice that begins with a letter, or with those typed at a stretch, as a closed drop-down list does. */
    static final class Search {
        private static final int PAUSE_MILLISECONDS = 1000;  // after it a letter begins anew

        private CellGrid.Cell cell;
        private String typed = "";
        private long time;
        private int found;

        /** Returns null if there is none. */
        Object find(KeyEvent key, CellGrid.Cell where, Object[] choices, Object current) {
            String letter = String.valueOf(key.getKeyChar());
            boolean goesOn = where.equals(cell) && key.getWhen() - time < PAUSE_MILLISECONDS;
            if (!goesOn) found = Arrays.asList(choices).indexOf(current);
            typed = goesOn && !typed.equals(letter) ? typed + letter : letter;
            cell = where;
            time = key.getWhen();
            int first = typed.length() == 1 ? found + 1 : Math.max(found, 0);
            for (int i = first; i < first + choices.length; ++i) {
                found = i % choices.length;
                if (choices[found].toString().regionMatches(true, 0, typed, 0, typed.length())) return choices[found];
            }
            return null;
        }
    }
}
