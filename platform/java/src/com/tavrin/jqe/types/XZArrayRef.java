package com.tavrin.jqe.types;

import com.tavrin.qv.util.HostReference;
import java.lang.reflect.Array;

/** A host array that never changes. Its elements can be read only on the interpreter thread. */
public final class XZArrayRef extends HostReference {
    private final String className;
    private final int rows, columns;

    private XZArrayRef(long number, String className, int rows, int columns) {
        super(number);
        this.className = className;
        this.rows = rows;
        this.columns = columns;
    }

    /** "double", "logical", "cell" and so on. */
    public String getClassName() {
        return className;
    }

    public int getRows() {
        return rows;
    }

    public int getColumns() {
        return columns;
    }

    /**
     * A copy of the elements, column after column: a double[] for numbers and characters, a boolean[] for logicals, an
     * Object[] of the closest Java objects for a cell. Null for other classes.
     */
    public Object getElements() {
        return readElements(getNumber(), 0, rows * columns);
    }

    /** One element, boxed; the index counts column after column from 0. */
    public Object getElement(int index) {
        Object elements = readElements(getNumber(), index, 1);
        return elements == null ? null : Array.get(elements, 0);
    }

    /** A copy of the imaginary parts, column after column. Null unless the array is complex. */
    public double[] getImaginaryParts() {
        return readImaginaryParts(getNumber());
    }

    /** On the interpreter thread: as release, but without waiting for the event loop, which a script may not run for long. */
    public void releaseNow() {
        forget(getNumber());
    }

    private static native void forget(long number);

    private static native Object readElements(long number, int first, int count);

    private static native double[] readImaginaryParts(long number);
}
