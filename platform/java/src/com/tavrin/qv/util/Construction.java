package com.tavrin.qv.util;

import java.awt.Component;
import java.lang.reflect.Array;
import java.lang.reflect.Constructor;
import java.util.Arrays;
import java.util.Comparator;
import java.util.List;

/** The command jnew: calls the public constructor that the values fit best. */
public final class Construction {
    /** What a number may be passed as, the best first. */
    private static final List<Class<?>> NUMBER_TYPES =
        List.of(double.class, int.class, long.class, float.class, short.class, byte.class, Double.class, Integer.class,
                Long.class, Float.class, Short.class, Byte.class);
    private static final int SUPERCLASS_COST = 20, OBJECT_COST = 30, ONE_ELEMENT_COST = 40;

    /** A value in the form that a parameter takes. The cost grows with the distance from its own form. */
    private record Fit(Object value, int cost) {}

    private Construction() {}

    public static Object create(String className, Object[] values) throws ReflectiveOperationException {
        Class<?> type = Host.findClass(className);
        Constructor<?>[] constructors = type.getConstructors();
        Arrays.sort(constructors, Comparator.comparing(Constructor::toString));  // their own order varies
        Constructor<?> best = null;
        Fit bestFit = null;
        for (Constructor<?> constructor : constructors) {
            Fit fit = fitAll(values, constructor.getParameterTypes());
            if (fit != null && (bestFit == null || fit.cost < bestFit.cost)) {
                best = constructor;
                bestFit = fit;
            }
        }
        if (best == null) {
            throw new NoSuchMethodException("No public constructor of " + type.getName() + " takes these values.");
        }
        Constructor<?> chosen = best;
        Object[] arguments = (Object[]) bestFit.value;
        if (!Component.class.isAssignableFrom(type)) return chosen.newInstance(arguments);
        return EventThread.query(() -> chosen.newInstance(arguments), null);
    }

    private static Fit fitAll(Object[] values, Class<?>[] types) {
        if (values.length != types.length) return null;
        Object[] arguments = new Object[values.length];
        int cost = 0;
        for (int i = 0; i < values.length; ++i) {
            Fit fit = fit(values[i], types[i]);
            if (fit == null) return null;
            arguments[i] = fit.value;
            cost += fit.cost;
        }
        return new Fit(arguments, cost);
    }

    /** Returns null if the value cannot be passed as that type. */
    private static Fit fit(Object value, Class<?> type) {
        if (value == null) return type.isPrimitive() ? null : new Fit(null, 0);
        if (value instanceof Double number && NUMBER_TYPES.contains(type)) return fitNumber(number, type);
        if (value.getClass() == type || (value instanceof Boolean && type == boolean.class)) return new Fit(value, 0);
        if (type.isInstance(value)) return new Fit(value, type == Object.class ? OBJECT_COST : SUPERCLASS_COST);
        if (value instanceof String text && text.length() == 1 && type == char.class) return new Fit(text.charAt(0), 1);
        if (!type.isArray()) return null;
        if (value.getClass().isArray()) return fitElements(value, type.getComponentType(), SUPERCLASS_COST);
        return value instanceof Double ? fitElements(new Object[] {value}, type.getComponentType(), ONE_ELEMENT_COST)
                                       : null;
    }

    private static Fit fitNumber(double number, Class<?> type) {
        Number converted = number;
        if (type == int.class || type == Integer.class) converted = Integer.valueOf((int) number);
        if (type == long.class || type == Long.class) converted = Long.valueOf((long) number);
        if (type == short.class || type == Short.class) converted = Short.valueOf((short) number);
        if (type == byte.class || type == Byte.class) converted = Byte.valueOf((byte) number);
        if (!(converted instanceof Double) && converted.doubleValue() != number) return null;
        if (type == float.class || type == Float.class) converted = Float.valueOf((float) number);
        return new Fit(converted, NUMBER_TYPES.indexOf(type));
    }

    private static Fit fitElements(Object array, Class<?> elementType, int cost) {
        Object converted = Array.newInstance(elementType, Array.getLength(array));
        int worst = 0;
        for (int i = 0; i < Array.getLength(array); ++i) {
            Fit fit = fit(Array.get(array, i), elementType);
            if (fit == null) return null;
            Array.set(converted, i, fit.value);
            worst = Math.max(worst, fit.cost);
        }
        return new Fit(converted, cost + worst);
    }
}
