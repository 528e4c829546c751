package com.tavrin.qv.peer;

import java.awt.Color;
import java.awt.Graphics;
import java.awt.event.KeyEvent;
import java.util.function.Consumer;

/** The area of a figure that shows the library's picture. It avoids Swing's extra work for each picture of an animation. */
final class FigureCanvas extends ChildArea {
    private Color color;
    private Consumer<KeyEvent> keyReceiver;  // null for the figure itself

    FigureCanvas() {
        setOpaque(true);
    }

    /** Unlike setBackground this does not repaint: a picture with the new colour follows. */
    void setFigureColor(Color color) {
        this.color = color;
    }

    /** For a field that is about to take the keyboard. */
    void sendKeysTo(Consumer<KeyEvent> receiver) {
        keyReceiver = receiver;
    }

    @Override
    protected void processKeyEvent(KeyEvent key) {
        if (keyReceiver != null) {
            keyReceiver.accept(key);
        } else {
            super.processKeyEvent(key);
        }
    }

    @Override
    public Color getBackground() {
        return color != null ? color : super.getBackground();
    }

    @Override
    protected void paintComponent(Graphics graphics) {
        FigurePeer figure = FigurePeer.of(this);
        if (figure != null) figure.paintPicture(graphics);
    }

    /** A picture that nothing lies on cannot flicker, so it is not copied through Swing's back buffer. */
    @Override
    public void paintImmediately(int x, int y, int width, int height) {
        if (!isShowing() || getComponentCount() > 0 || hasPopup()) {
            super.paintImmediately(x, y, width, height);
            return;
        }
        Graphics screen = getGraphics();
        try {
            screen.clipRect(x, y, width, height);
            paintComponent(screen);
        } finally {
            screen.dispose();
        }
    }

    private boolean hasPopup() {
        return !getRootPane().getLayeredPane().isOptimizedDrawingEnabled();
    }
}
