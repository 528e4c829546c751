package com.tavrin.jqe.bean;

import com.tavrin.jqe.types.XZArrayRef;
import java.awt.Color;
import java.awt.Point;
import java.awt.Rectangle;
import java.beans.IntrospectionException;
import java.lang.reflect.Array;
import java.util.ArrayList;
import java.util.HashMap;
import java.util.List;
import java.util.Map;

/** Numbers classes with type codes and describes them. For the interpreter thread only. */
public final class ClassInfoServer {
    /** The first sixteen are BeanTypeCode in java_value.h; other classes follow as they are met. */
    private static final List<Class<?>> classes = new ArrayList<>(List.of(
        void.class, byte.class, boolean.class, char.class, short.class, int.class, long.class, float.class,
        double.class, String.class, Color.class, Point.class, Rectangle.class, double[].class, double[][].class,
        String[].class));
    private static final Map<Class<?>, ClassInfo> descriptions = new HashMap<>();

    private ClassInfoServer() {}

    public static int codeOf(Class<?> type) {
        if (!classes.contains(type)) classes.add(type);
        return classes.indexOf(type);
    }

    /** Whether the interpreter has values of its own for all that a property of this type may hold. */
    static boolean isValue(Class<?> type) {
        return codeOf(type) <= codeOf(String[].class) || type == Boolean.class || type == Character.class
            || Number.class.isAssignableFrom(type) || type.isArray() && type.getComponentType().isPrimitive();
    }

    /** Returns null for an unknown code. */
    public static String getClassName(int code) {
        return isKnown(code) ? classes.get(code).getName() : null;
    }

    public static boolean isClassArray(int code) {
        return isKnown(code) && classes.get(code).isArray();
    }

    /** Returns null for an unknown code and for a primitive type. */
    public static ClassInfo getClassInfo(int code) throws IntrospectionException {
        if (!isKnown(code) || classes.get(code).isPrimitive()) return null;
        Class<?> type = classes.get(code);
        if (!descriptions.containsKey(type)) descriptions.put(type, new ClassInfo(type));
        return descriptions.get(type);
    }

    /**
     * Turns a number or a single character into the box type with that code, such as Integer, and numbers, a text or null
     * into an array type such as int[]. A number stops at the ends of its type. Leaves all else as it is.
     */
    static Object boxed(Object value, int code) {
        return isKnown(code) ? boxed(value, classes.get(code)) : value;
    }

    private static Object boxed(Object value, Class<?> type) {
        if (type.isArray() && !type.isInstance(value)) return arrayOf(value, type.getComponentType());
        if (value instanceof String text && type == Character.class && text.length() == 1) return text.charAt(0);
        if (!(value instanceof Double number)) return value;
        if (type == Integer.class || type == int.class) return number.intValue();
        if (type == Long.class || type == long.class) return number.longValue();
        if (type == Float.class || type == float.class) return number.floatValue();
        if (type == Short.class || type == short.class) return (short) within(Short.MIN_VALUE, number, Short.MAX_VALUE);
        if (type == Byte.class || type == byte.class) return (byte) within(Byte.MIN_VALUE, number, Byte.MAX_VALUE);
        return type == Boolean.class || type == boolean.class ? (Object) (number != 0) : number;
    }

    /** What does not fit is left to the setter to refuse. */
    private static Object arrayOf(Object value, Class<?> elementType) {
        if (value instanceof XZArrayRef array) return array.getElements();  // several logical values
        if (value instanceof String text && elementType == char.class) return text.toCharArray();
        boolean isEmpty = value == null || value.getClass().isArray() && Array.getLength(value) == 0;
        if (isEmpty) return Array.newInstance(elementType, 0);
        boolean isSingle = value instanceof Double || value instanceof Boolean && elementType == boolean.class;
        boolean fits = (isSingle || value instanceof double[]) && !elementType.isArray() && elementType != char.class;
        if (!fits) return value;
        Object array = Array.newInstance(elementType, isSingle ? 1 : Array.getLength(value));
        for (int i = 0; i < Array.getLength(array); ++i) {
            Object element = boxed(isSingle ? value : Array.get(value, i), elementType);
            if (!elementType.isPrimitive() && !elementType.isInstance(element)) return value;
            Array.set(array, i, element);
        }
        return array;
    }

    private static double within(double least, double number, double most) {
        return Math.max(least, Math.min(number, most));
    }

    private static boolean isKnown(int code) {
        return code > 0 && code < classes.size();
    }
}
