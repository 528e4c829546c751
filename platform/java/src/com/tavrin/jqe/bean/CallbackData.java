package com.tavrin.jqe.bean;

/** An event that waits for the interpreter. */
public final class CallbackData {
    public final int beanIndex, callbackIndex;
    public final Object eventData;

    CallbackData(int beanIndex, int callbackIndex, Object eventData) {
        this.beanIndex = beanIndex;
        this.callbackIndex = callbackIndex;
        this.eventData = eventData;
    }
}
