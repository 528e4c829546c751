package com.tavrin.jqe.bean;

/** The element type of a bean's method list. Scripts cannot call methods, so that list is empty. */
public final class MethodInfo {
    private MethodInfo() {}
}
