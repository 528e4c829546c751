package com.tavrin.qv.peer;

/** A toggle tool. Its event carries the new state. */
public final class ToolToggleButtonPeer extends AbstractPlainToolPeer {
    public ToolToggleButtonPeer() {
        super(Kind.TOGGLE);
    }
}
