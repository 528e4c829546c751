package com.tavrin.qv.peer.ui;

/** A uijavacontainer. The user's component lies over it, in a FigureChild. */
public final class UIJavaContainerPeer extends UIContainerPeer {
    public void setOpaque(boolean opaque) {
        change(() -> {
            getChildArea().setOpaque(opaque);
            getChildArea().repaint();
        });
    }
}
