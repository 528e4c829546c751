package com.tavrin.qv;

import com.tavrin.qv.util.HostReference;

/**
 * A graphics object. Its properties can be reached only on the interpreter thread, during a call from the library;
 * elsewhere, and once the object is deleted, both methods throw an IllegalStateException.
 */
public final class GObject extends HostReference {
    private GObject(long number) {
        super(number);
    }

    public Object get(String property) {
        return getProperty(getNumber(), property);
    }

    public void set(String property, Object value) {
        setProperty(getNumber(), property, value);
    }

    private static native Object getProperty(long number, String property);

    private static native void setProperty(long number, String property, Object value);
}
