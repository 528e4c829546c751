package com.tavrin.qv.peer.ui;

import com.tavrin.jqe.types.XZArrayRef;
import com.tavrin.qv.GObject;
import java.lang.reflect.Array;
import java.util.Arrays;
import java.util.function.Function;

/**
 * A copy of a table's Data, so that painting never asks the library. It is read on the interpreter thread and belongs to
 * the event thread afterwards. A cell is a Double, a Complex, a Boolean, a String, or null when it is empty.
 */
final class TableData {
    record Complex(double real, double imaginary) {}

    /** An empty array can have any width at no cost, but each column of a table takes memory. */
    private static final int MOST_EMPTY_COLUMNS = 10_000;

    static final TableData NONE = new TableData(0, 0, null, null);

    final int rows, columns;
    private final Object elements;  // column after column: a double[], a boolean[] or an Object[] of cells
    private final double[] imaginary;

    private TableData(int rows, int columns, Object elements, double[] imaginary) {
        this.rows = rows;
        this.columns = columns;
        this.elements = elements;
        this.imaginary = imaginary;
    }

    /** The size is the one that the library announced. It counts only if Data is empty. */
    static TableData read(GObject table, int rows, int columns) {
        TableData empty = new TableData(rows, Math.min(columns, MOST_EMPTY_COLUMNS), null, null);
        if (rows == 0 || columns == 0) return empty;
        return withData(table, empty, data -> {
            Object elements = data.getElements();
            if (elements instanceof Object[] cells) {
                elements = Arrays.stream(cells).map(TableData::cellOf).toArray();
            }
            return new TableData(data.getRows(), data.getColumns(), elements, data.getImaginaryParts());
        });
    }

    /** An edit leaves a real number, so the imaginary part is not read. */
    static Object readCell(GObject table, int row, int column) {
        return withData(table, null, data -> cellOf(data.getElement(column * data.getRows() + row)));
    }

    /** The reference is released at once, or the next edit would have to copy the whole array. */
    private static <T> T withData(GObject table, T without, Function<XZArrayRef, T> read) {
        if (!(table.get("Data") instanceof XZArrayRef data)) return without;
        try {
            return read.apply(data);
        } finally {
            data.releaseNow();
        }
    }

    private static Object cellOf(Object element) {
        if (element instanceof XZArrayRef array) {
            double[] imaginary = array.getImaginaryParts();
            boolean isComplex = imaginary != null && imaginary.length == 1;
            element = isComplex ? new Complex((Double) array.getElement(0), imaginary[0]) : null;
            array.releaseNow();
        }
        return element != null && element.getClass().isArray() ? null : element;
    }

    boolean has(int row, int column) {
        return elements != null && row < rows && column < columns;
    }

    Object get(int row, int column) {
        if (!has(row, column)) return null;
        int index = column * rows + row;
        Object element = Array.get(elements, index);
        return imaginary == null || imaginary[index] == 0 ? element : new Complex((Double) element, imaginary[index]);
    }

    void set(int row, int column, Object cell) {
        if (!has(row, column)) return;
        Array.set(elements, column * rows + row, cell);
        if (imaginary != null) imaginary[column * rows + row] = 0;
    }
}
