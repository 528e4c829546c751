package com.tavrin.jqe.bean;

import com.tavrin.qv.util.EventChannel;
import java.util.HashMap;
import java.util.Map;

/**
 * Takes the events of beans to the interpreter. An event waits here under a number, which a user event announces. The
 * other end is peers/java/beans/bean_events.cpp.
 */
public final class ZevraCallbackInterface {
    private static final Map<Integer, CallbackData> waiting = new HashMap<>();  // also guards lastNumber
    private static int lastNumber;

    private ZevraCallbackInterface() {}

    public static void addCallback(ZevraBeanInterface beans, int beanIndex, int event, int userEventType)
        throws Exception {
        BeanInstance instance = beans.instanceAt(beanIndex);
        if (instance.listeners.containsKey(event)) return;
        BeanListener listener = new BeanListener(instance, beans.getEventInfos()[event], event, userEventType);
        beans.onOwnThread(listener::attach);
        instance.listeners.put(event, listener);
    }

    public static void removeCallback(ZevraBeanInterface beans, int beanIndex, int event) {
        BeanListener listener = beans.instanceAt(beanIndex).listeners.remove(event);
        if (listener != null) listener.detach();
    }

    /** Returns the event of that number once, and null from then on. */
    public static CallbackData getCallbackData(int number) {
        synchronized (waiting) {
            return waiting.remove(number);
        }
    }

    static void send(BeanListener listener, Object eventData) {
        synchronized (waiting) {
            if (listener.isDetached()) return;
            waiting.put(++lastNumber, new CallbackData(listener.beanIndex, listener.eventNumber, eventData));
            EventChannel.sendUserEvent(listener.userEventType, lastNumber);
        }
    }

    /** The index is given again, and the next bean must not receive this one's events. */
    static void forget(BeanInstance instance) {
        instance.listeners.values().forEach(BeanListener::detach);
        synchronized (waiting) {
            waiting.values().removeIf(event -> event.beanIndex == instance.index);
        }
    }
}
