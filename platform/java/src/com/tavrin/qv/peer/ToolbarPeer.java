package com.tavrin.qv.peer;

import java.awt.Container;
import java.awt.Dimension;
import java.awt.Graphics;
import javax.swing.BorderFactory;
import javax.swing.JComponent;
import javax.swing.JToolBar;
import javax.swing.UIManager;

/** A row of tools above a figure's canvas. */
public final class ToolbarPeer extends Peer implements BarEntryPeer.Holder {
    private static final int MARGIN = 2;

    // These belong to the event thread.
    private JToolBar bar;
    private FigurePeer figure;

    public ToolbarPeer() {
        change(this::build);
    }

    public void addToolbar(FigurePeer parent) {
        change(() -> {
            leaveParent();
            figure = parent;
            if (figure != null) figure.getToolBarArea().add(bar);
            entriesChanged();
        });
    }

    public void removeToolbar() {
        change(this::leaveParent);
    }

    public void setToolbarVisible(boolean on) {
        change(() -> {
            bar.setVisible(on);
            entriesChanged();
        });
    }

    @Override
    public JToolBar getComponent() {
        return bar;
    }

    @Override
    public Container getEntryArea() {
        return bar;
    }

    @Override
    public void entriesChanged() {
        // Without a window Swing never notices that the sizes which the layouts remember are stale.
        bar.invalidate();
        if (figure != null) figure.barsChanged();
    }

    @Override
    public boolean isWithinReach() {
        return figure != null && bar.isVisible();
    }

    @Override
    protected void leaveParent() {
        if (figure == null) return;
        figure.getToolBarArea().remove(bar);
        figure.barsChanged();
        figure = null;
    }

    static JComponent newSeparator() {
        return new JComponent() {
            private static final int BREADTH = 9;

            {
                setPreferredSize(new Dimension(BREADTH, 0));
                setMinimumSize(new Dimension(BREADTH, 0));
                setMaximumSize(new Dimension(BREADTH, Short.MAX_VALUE));
            }

            @Override
            protected void paintComponent(Graphics graphics) {
                graphics.setColor(UIManager.getColor("controlShadow"));
                graphics.fillRect(BREADTH / 2, MARGIN, 1, getHeight() - 2 * MARGIN);
            }
        };
    }

    private void build() {
        bar = new JToolBar() {
            /** An empty bar is as high as one with tools, so the window keeps its size when they come. */
            @Override
            public Dimension getPreferredSize() {
                Dimension size = super.getPreferredSize();
                return new Dimension(size.width, Math.max(size.height, ToolButton.LEAST_SIZE + 2 * MARGIN + 1));
            }

            @Override
            public Dimension getMaximumSize() {
                return new Dimension(Short.MAX_VALUE, getPreferredSize().height);
            }
        };
        bar.setFloatable(false);
        bar.setBorder(BorderFactory.createCompoundBorder(
            BorderFactory.createMatteBorder(0, 0, 1, 0, UIManager.getColor("controlShadow")),
            BorderFactory.createEmptyBorder(MARGIN, MARGIN, MARGIN, MARGIN)));
    }
}
