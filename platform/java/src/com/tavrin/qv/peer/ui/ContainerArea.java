package com.tavrin.qv.peer.ui;

import com.tavrin.qv.peer.ChildArea;
import java.awt.Color;
import java.awt.Graphics;

/**
 * The inside of a container. Only figures that host code draws have such containers, so the library's picture has nothing
 * to show in them. Without a colour it takes its parent's.
 */
class ContainerArea extends ChildArea {
    ContainerArea() {
        setOpaque(true);
    }

    @Override
    protected void paintComponent(Graphics graphics) {
        if (!isOpaque()) return;
        Color before = graphics.getColor();  // a title is drawn in it
        graphics.setColor(getBackground());
        graphics.fillRect(0, 0, getWidth(), getHeight());
        graphics.setColor(before);
    }
}
