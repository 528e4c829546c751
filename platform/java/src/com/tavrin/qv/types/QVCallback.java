package com.tavrin.qv.types;

import com.tavrin.jqe.types.XZArrayRef;

/** A callback: the text that describes it, and the value that it runs. */
public final class QVCallback {
    private final String text;
    private final XZArrayRef callbackObject;

    public QVCallback(String text, XZArrayRef callbackObject) {
        this.text = text;
        this.callbackObject = callbackObject;
    }

    public String getText() {
        return text;
    }

    public XZArrayRef getCallbackObject() {
        return callbackObject;
    }
}
