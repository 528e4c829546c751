package com.tavrin.qv.peer;

/** A toggle tool with a drop-down. */
public final class ToggleSplitButtonPeer extends AbstractSplitButtonPeer {
    public ToggleSplitButtonPeer() {
        super(Kind.TOGGLE);
    }
}
