package com.tavrin.qv.peer;

/** A push tool with a drop-down. */
public final class SplitButtonPeer extends AbstractSplitButtonPeer {
    public SplitButtonPeer() {
        super(Kind.PUSH);
    }
}
