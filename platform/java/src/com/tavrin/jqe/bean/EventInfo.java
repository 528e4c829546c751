package com.tavrin.jqe.bean;

import java.beans.EventSetDescriptor;
import java.lang.reflect.Method;

/** One event of a bean class: a method of one of its listener interfaces. */
public final class EventInfo {
    public String eventName;
    /** The type code of the event's data; 0 if it has none. */
    public int eventType;

    final EventSetDescriptor set;
    final Method method;

    EventInfo(EventSetDescriptor set, Method method) {
        this.set = set;
        this.method = method;
        eventName = method.getName();
        eventType = method.getParameterCount() > 0 ? ClassInfoServer.codeOf(method.getParameterTypes()[0]) : 0;
    }
}
