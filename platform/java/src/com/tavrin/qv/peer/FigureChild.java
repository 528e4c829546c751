package com.tavrin.qv.peer;

import com.tavrin.qv.util.EventThread;
import java.awt.Component;
import java.awt.event.ComponentAdapter;
import java.awt.event.ComponentEvent;
import java.awt.event.ComponentListener;
import java.util.Arrays;
import javax.swing.JComponent;

/**
 * Holds a user's component on the canvas of a figure, over the peers. The methods are for the interpreter thread,
 * and post nothing unless something changes. It is hidden at first.
 */
public final class FigureChild {
    private final Component component;
    private Holder holder;  // on the event thread
    private double[] position;
    private boolean visible;

    public FigureChild(FigurePeer figure, Component component) {
        this.component = component;
        EventThread.post(() -> holder = new Holder(figure.getChildArea(), component));
    }

    public Component getFigureComponent() {
        return component;
    }

    public boolean isVisible() {
        return visible;
    }

    /** The component's own visibility is left to its user. */
    public void setVisible(boolean on) {
        if (visible == on) return;
        visible = on;
        EventThread.post(() -> holder.setVisible(on));
    }

    /** Left, bottom, width and height in pixels from the figure's lower left corner, which is (1, 1). */
    public void setPixelPosition(double[] pixels) {
        if (Arrays.equals(position, pixels)) return;
        double[] copy = position = Arrays.copyOf(pixels, 4);
        EventThread.post(() -> holder.moveTo(copy));
    }

    public void remove() {
        visible = false;
        EventThread.post(() -> holder.leave());
    }

    /** It is empty once the component has been placed somewhere else. */
    private static final class Holder extends JComponent implements ChildArea.Overlay {
        private final ChildArea canvas;
        private final ComponentListener follower = new ComponentAdapter() {
            @Override
            public void componentResized(ComponentEvent event) {
                moveTo(position);
            }
        };
        private double[] position = new double[4];

        Holder(ChildArea canvas, Component component) {
            this.canvas = canvas;
            setVisible(false);
            canvas.attach(this, 0);
            canvas.addComponentListener(follower);
            ChildArea.detach(component);
            add(component);
        }

        void moveTo(double[] pixels) {
            position = pixels;
            doLayout();
            validate();
        }

        void leave() {
            canvas.removeComponentListener(follower);
            ChildArea.detach(this);
            removeAll();
        }

        /** Also places the holder itself: Swing counts from the top, so its place depends on the canvas's height. */
        @Override
        public void doLayout() {
            setBounds(ChildArea.boundsOf(position[0] - 1, canvas.getHeight() - position[1] + 1, position[2], position[3]));
            for (Component child : getComponents()) child.setBounds(0, 0, getWidth(), getHeight());
        }
    }
}
