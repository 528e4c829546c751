package com.tavrin.qv.peer.ui;

import com.tavrin.qv.peer.ChildArea;
import com.tavrin.qv.peer.ComponentPeer;
import com.tavrin.qv.peer.UIComponentParent;
import java.awt.Color;
import java.awt.Component;

/** A uicontainer, uiflowcontainer or uigridcontainer. It sends no events, and the library places its children. */
public class UIContainerPeer extends ComponentPeer implements UIComponentParent {
    private ChildArea area;  // on the event thread

    ChildArea makeArea() {
        return new ContainerArea();
    }

    @Override
    public final ChildArea getChildArea() {
        if (area == null) area = makeArea();
        return area;
    }

    @Override
    public final Component getComponent() {
        return getChildArea();
    }

    /** Null keeps the parent's. */
    public void setBackgroundColor(Color color) {
        change(() -> getChildArea().setBackground(color));
    }

    /** Has no effect: the positions of the children arrive ready-made. */
    public void setFlowDirection(int direction) {}
}
