package com.tavrin.qv.peer.ui;

import com.tavrin.qv.util.Texts;
import java.util.Arrays;
import java.util.Locale;
import java.util.function.DoubleFunction;
import javax.swing.table.AbstractTableModel;

/** What a table shows: Data with its names and formats. Names beyond Data give empty rows and columns. */
final class CellModel extends AbstractTableModel {
    interface EditListener {
        void cellEdited(int row, int column, Object value);
    }

    /** ColumnName or RowName. */
    record Names(Object[] texts, boolean numbered) {
        static Names of(Object[] texts) {
            if (texts == null) return new Names(new Object[0], false);
            boolean numbered = texts.length == 1 && "numbered".equals(texts[0]);
            boolean none = texts.length == 1 && "".equals(texts[0]);
            Object[] shown = Arrays.stream(texts).map(text -> Texts.inOneLine(String.valueOf(text))).toArray();
            return new Names(numbered || none ? new Object[0] : shown, numbered);
        }

        boolean shown() {
            return numbered || texts.length > 0;
        }

        String at(int index) {
            return numbered ? Integer.toString(index + 1) : index < texts.length ? String.valueOf(texts[index]) : "";
        }
    }

    TableData data = TableData.NONE;
    Names columnNames = Names.of(null), rowNames = Names.of(null);
    boolean[] editable;  // null: no column; one value: all columns
    Object[] formats;    // for each column a name, an Object[] of choices, or null

    private final EditListener listener;

    CellModel(EditListener listener) {
        this.listener = listener;
    }

    @Override
    public int getRowCount() {
        return Math.max(data.rows, rowNames.texts.length);
    }

    @Override
    public int getColumnCount() {
        return Math.max(data.columns, columnNames.texts.length);
    }

    @Override
    public String getColumnName(int column) {
        return columnNames.at(column);
    }

    @Override
    public Object getValueAt(int row, int column) {
        return data.get(row, column);
    }

    @Override
    public boolean isCellEditable(int row, int column) {
        if (editable == null) return false;
        return editable.length == 1 ? editable[0] : column < editable.length && editable[column];
    }

    /** Only reports the edit. The cell changes when the library has accepted it, so a refused one leaves no trace. */
    @Override
    public void setValueAt(Object value, int row, int column) {
        if (value != null) listener.cellEdited(row, column, value);
    }

    /** Null unless the column is a drop-down list. */
    Object[] choices(int column) {
        return formatAt(column) instanceof Object[] choices && choices.length > 0 ? choices : null;
    }

    boolean isCheckBox(int row, int column) {
        String format = formatName(column);
        if (format.equals("logical")) return true;
        return format.isEmpty() && choices(column) == null && data.get(row, column) instanceof Boolean;
    }

    boolean isChecked(int row, int column) {
        Object cell = data.get(row, column);
        if (cell instanceof Double number) return number != 0 && !number.isNaN();
        return cell instanceof Boolean state ? state : cell instanceof String text && text.equalsIgnoreCase("true");
    }

    boolean isRightAligned(int row, int column) {
        String format = formatName(column);
        if (!format.isEmpty()) return !format.equals("char");
        return choices(column) == null && !(data.get(row, column) instanceof String);
    }

    String shownText(int row, int column) {
        String format = formatName(column);
        Object cell = data.get(row, column);
        if (cell instanceof Boolean state && isRightAligned(row, column)) cell = state ? 1.0 : 0.0;
        return Texts.inOneLine(textOf(cell, number -> NumberText.of(number, format)));
    }

    /** With all digits, so that a small change does not round the number. */
    String editText(int row, int column) {
        return textOf(data.get(row, column), NumberText::exact);
    }

    private static String textOf(Object cell, DoubleFunction<String> digits) {
        if (cell instanceof Double number) return digits.apply(number);
        if (cell instanceof TableData.Complex number) {
            String sign = number.imaginary() < 0 ? " - " : " + ";
            return digits.apply(number.real()) + sign + digits.apply(Math.abs(number.imaginary())) + "i";
        }
        return cell == null ? "" : cell.toString();
    }

    private Object formatAt(int column) {
        return formats != null && column < formats.length ? formats[column] : null;
    }

    private String formatName(int column) {
        return formatAt(column) instanceof String name ? name.toLowerCase(Locale.ROOT) : "";
    }
}
