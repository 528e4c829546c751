package com.tavrin.qv.peer;

/** A push tool. */
public final class ToolPushButtonPeer extends AbstractPlainToolPeer {
    public ToolPushButtonPeer() {
        super(Kind.PUSH);
    }
}
