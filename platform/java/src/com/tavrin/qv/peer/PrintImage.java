package com.tavrin.qv.peer;

import com.tavrin.qv.util.EventThread;
import java.awt.Component;
import java.awt.Container;
import java.awt.Dimension;
import java.awt.Graphics;
import java.awt.image.BufferedImage;
import java.awt.image.DataBufferInt;
import javax.swing.JScrollPane;
import javax.swing.JTable;
import javax.swing.UIManager;

/** Components as pixels, row by row. */
public final class PrintImage {
    private PrintImage() {}

    /** Paints a peer or a component at that size. Returns null for other objects. */
    static int[] of(Object subject, int width, int height) {
        return EventThread.query(() -> {
            Component component = componentOf(subject);
            return component == null ? null : print(component, width, height);
        }, null);
    }

    static Component componentOf(Object subject) {
        if (subject instanceof Peer peer) return peer.getComponent();
        return subject instanceof Component component ? component : null;
    }

    /** On the event thread. The component keeps its size. */
    static int[] print(Component component, int width, int height) {
        BufferedImage image = new BufferedImage(width, height, BufferedImage.TYPE_INT_RGB);
        Graphics graphics = image.createGraphics();
        Dimension before = component.getSize();
        try {
            component.setSize(width, height);
            layOut(component);
            graphics.setColor(component.getBackground() != null ? component.getBackground()
                                                                : UIManager.getColor("Panel.background"));
            graphics.fillRect(0, 0, width, height);
            graphics.setClip(0, 0, width, height);
            component.print(graphics);
        } finally {
            graphics.dispose();
            component.setSize(before);
            layOut(component);
        }
        return ((DataBufferInt) image.getRaster().getDataBuffer()).getData();
    }

    /** On the event thread: does what Swing leaves undone for components that have no window. */
    public static void layOut(Component component) {
        if (component instanceof JScrollPane pane && pane.getColumnHeader() == null
            && pane.getViewport().getView() instanceof JTable table && table.getTableHeader() != null) {
            pane.setColumnHeaderView(table.getTableHeader());
        }
        if (!(component instanceof Container container)) return;
        container.doLayout();
        for (Component child : container.getComponents()) layOut(child);
    }
}
