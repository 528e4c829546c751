package com.tavrin.qv.util;

import java.awt.Component;
import java.awt.Window;
import java.lang.reflect.Executable;
import java.lang.reflect.InvocationTargetException;
import java.lang.reflect.Member;

/** Helpers that the bridge calls, and native methods through which Java queries the process. The other end is platform/java/. */
public final class Host {
    private static final Class<?>[] PRIMITIVES = {boolean.class, byte.class, char.class, short.class, int.class,
                                                  long.class, float.class, double.class, void.class};

    /** False in a Java program that has loaded the library: its threads and its windows stay as they are. */
    static final boolean OWNS_MACHINE = Boolean.getBoolean("zevra.machine");

    static {
        if (OWNS_MACHINE) reportUncaught();
    }

    private static void reportUncaught() {
        Thread.setDefaultUncaughtExceptionHandler(new Thread.UncaughtExceptionHandler() {
            @Override
            public void uncaughtException(Thread thread, Throwable thrown) {
                EventChannel.sendWarning(thrown);
            }
        });
    }

    private Host() {}

    /** Always false on other threads than the interpreter's. */
    static native boolean isInterruptPending();

    static native boolean isDisplayLost();

    /** True while a script waits for any key in a figure. */
    public static native boolean isPressAwaited();

    /** Called around the opening of the toolkit's connection, so that the process survives its loss. */
    static native void connectionOpens();

    static native void connectionOpened();

    /** While on, a request for the focus within the window posts no events, but has taken effect when it returns. */
    static native void moveFocusAtOnce(Window window, boolean on);

    private static native Object runForwardedCall(long address);

    /** Finds a class by a name with dots or slashes, a primitive's name or an array's signature. */
    public static Class<?> findClass(String name) throws ClassNotFoundException {
        for (Class<?> primitive : PRIMITIVES) {
            if (primitive.getName().equals(name)) return primitive;
        }
        return Class.forName(name.replace('/', '.'), false, ClassLoader.getSystemClassLoader());
    }

    /** The text of an exception, without the wrappers that only say how the code was reached. */
    public static String describe(Throwable thrown) {
        while (thrown.getCause() != null
               && (thrown instanceof InvocationTargetException || thrown instanceof ExceptionInInitializerError)) {
            thrown = thrown.getCause();
        }
        return thrown.toString();
    }

    /** Returns true for a component's class, which is then initialized by the event thread. */
    static boolean prepareComponentClass(Class<?> type) {
        if (!Component.class.isAssignableFrom(type)) return false;
        ComponentClasses.PREPARED.get(type);
        return true;
    }

    private static final class ComponentClasses extends ClassValue<Class<?>> {
        static final ComponentClasses PREPARED = new ComponentClasses();

        @Override
        protected Class<?> computeValue(Class<?> type) {
            return EventThread.query(() -> Class.forName(type.getName(), true, type.getClassLoader()), type);
        }
    }

    static Object forwardCall(long address) {
        return EventThread.query(() -> runForwardedCall(address), null);
    }

    static Class<?> declaringClass(Member member) {
        return member.getDeclaringClass();
    }

    static Class<?>[] parameterTypes(Executable method) {
        return method.getParameterTypes();
    }
}
