package com.tavrin.jqe.bean;

import java.util.HashMap;
import java.util.Map;

/** A Java object that a graphics object stands for. */
final class BeanInstance {
    final Object bean;
    final int index;
    /** It was made for its graphics object, and did not exist before. */
    final boolean isOwned;
    /** By the number of the event. */
    final Map<Integer, BeanListener> listeners = new HashMap<>();

    BeanInstance(Object bean, int index, boolean isOwned) {
        this.bean = bean;
        this.index = index;
        this.isOwned = isOwned;
    }
}
