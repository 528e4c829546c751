package com.tavrin.qv.peer;

import com.tavrin.qv.util.EventChannel;
import com.tavrin.qv.util.EventThread;
import java.awt.BorderLayout;
import java.awt.Color;
import java.awt.Component;
import java.awt.Frame;
import java.awt.Graphics;
import java.awt.GraphicsEnvironment;
import java.awt.Rectangle;
import java.awt.event.MouseAdapter;
import java.awt.event.MouseEvent;
import java.awt.image.BufferedImage;
import java.awt.image.DataBufferInt;
import java.awt.image.DirectColorModel;
import java.awt.image.Raster;
import javax.swing.BoxLayout;
import javax.swing.JButton;
import javax.swing.JComponent;
import javax.swing.JMenuBar;
import javax.swing.JPanel;
import javax.swing.JRootPane;

/**
 * A figure: a menu bar, tool bars, and a canvas that shows the library's picture and has the other peers as children.
 * With a display they sit in a frame, which is made when the figure is first shown. The other end is frame_peer.cpp.
 *
 * <p>The public methods are for other peers, on the event thread. The private ones are called by the library.
 */
public final class FigurePeer extends Peer implements UIComponentParent {
    // All fields belong to the event thread.
    FigureInput input;
    Rectangle wanted = new Rectangle();  // on the screen: the canvas, or with wantsOuter the whole frame
    boolean wantsOuter;
    int lastRequest;

    private JRootPane pane;
    private FigureCanvas canvas;
    private JPanel toolBars;
    private FigureFrame frame;
    private BufferedImage picture;
    private String title = "";
    private boolean resizable = true, modal, heldOff;
    private int barHeight;

    private FigurePeer() {
        change(this::build);
    }

    /** The figure that a component lies in, or null. */
    public static FigurePeer of(Component component) {
        for (; component != null; component = component.getParent()) {
            if (component instanceof JRootPane root && root.getClientProperty(FigurePeer.class) != null) {
                return (FigurePeer) root.getClientProperty(FigurePeer.class);
            }
        }
        return null;
    }

    @Override
    public ChildArea getChildArea() {
        return canvas;
    }

    @Override
    public Component getComponent() {
        return canvas;
    }

    /** Call {@link #barsChanged} after adding, removing, showing or hiding a menu. */
    public JMenuBar getMenuBar() {
        if (pane.getJMenuBar() == null) pane.setJMenuBar(new JMenuBar());
        return pane.getJMenuBar();
    }

    /** Its children stand one below the other, as wide as the figure. Call {@link #barsChanged} after a change. */
    public JComponent getToolBarArea() {
        if (toolBars == null) {
            toolBars = new JPanel();
            toolBars.setLayout(new BoxLayout(toolBars, BoxLayout.Y_AXIS));
            pane.getContentPane().add(toolBars, BorderLayout.NORTH);
        }
        return toolBars;
    }

    /** Makes room for the bars, so that the canvas stays as it is. A bar without a visible child takes none. */
    public void barsChanged() {
        int before = barHeight;
        barHeight = fitBar(pane.getJMenuBar()) + fitBar(toolBars);
        if (barHeight != before) place();
        pane.revalidate();
        pane.repaint();
    }

    /** Makes a pointer event on a child an event of the figure, at the same place. */
    public void passToFigure(MouseEvent event) {
        input.sendPointerEvent(event);
    }

    /** On the canvas */
    void paintPicture(Graphics graphics) {
        if (picture == null || picture.getWidth() < canvas.getWidth() || picture.getHeight() < canvas.getHeight()) {
            graphics.setColor(canvas.getBackground());
            graphics.fillRect(0, 0, canvas.getWidth(), canvas.getHeight());
        }
        if (picture != null) graphics.drawImage(picture, 0, 0, null);
    }

    int barHeight() {
        return barHeight;
    }

    private void build() {
        pane = new JRootPane();
        pane.putClientProperty(FigurePeer.class, this);
        // Shown while the figure is held off. The window manager has raised it at the press, and what blocks it comes back.
        MouseAdapter swallow = new MouseAdapter() {
            @Override
            public void mousePressed(MouseEvent event) {
                input.sendWindowEvent(FigureInput.ACTIVATE);
            }
        };
        pane.getGlassPane().addMouseListener(swallow);
        pane.getGlassPane().addMouseMotionListener(swallow);
        pane.getGlassPane().addMouseWheelListener(swallow);
        canvas = new FigureCanvas();
        pane.getContentPane().add(canvas, BorderLayout.CENTER);
        input = new FigureInput(getNumber(), canvas);
    }

    private static int fitBar(JComponent bar) {
        if (bar == null) return 0;
        boolean hasVisibleChild = false;
        for (Component child : bar.getComponents()) {
            hasVisibleChild |= child.isVisible();
            if (child instanceof JComponent row) row.setAlignmentX(Component.LEFT_ALIGNMENT);
        }
        bar.setVisible(hasVisibleChild);
        bar.invalidate();
        return hasVisibleChild ? bar.getPreferredSize().height : 0;
    }

    private void place() {
        if (frame != null && frame.isVisible()) {
            frame.place();
        } else {
            pane.setSize(wanted.width, wanted.height + barHeight);
            PrintImage.layOut(pane);
        }
    }

    private void setBounds(int x, int y, int width, int height, boolean outer, int request) {
        change(() -> {
            wanted = new Rectangle(x, y, width, height);
            wantsOuter = outer;
            lastRequest = request;
            if (frame != null) {
                frame.leaveMaximized();
                frame.keepTitleOnScreen(false);
            }
            place();
        });
    }

    private void setVisible(boolean visible, int request) {
        change(() -> {
            lastRequest = request;
            if (frame == null && visible && !GraphicsEnvironment.isHeadless()) {
                makeFrame();
                frame.keepTitleOnScreen(true);
            }
            if (frame != null) frame.setShown(visible);
        });
    }

    private void makeFrame() {
        frame = new FigureFrame(this, pane);
        frame.setTitle(title);
        frame.setResizable(resizable);
        frame.setModality(modal, heldOff);
    }

    private void toFront() {
        change(() -> {
            if (frame != null) frame.raise();
        });
    }

    private void raiseClicked() {
        change(() -> {
            if (frame != null) frame.raiseClicked();
        });
    }

    private void setTitle(String text) {
        change(() -> {
            title = text;
            if (frame != null) frame.setTitle(text);
        });
    }

    /**
     * A window has other decorations then. Window managers lose or misplace one that changes them while it shows, or that
     * comes back at once, so the figure gets a new window.
     */
    private void setResizable(boolean on) {
        change(() -> {
            if (resizable == on) return;
            resizable = on;
            if (frame == null) return;
            FigureFrame former = frame;
            boolean shown = former.isVisible();
            Component focused = former.getMostRecentFocusOwner();
            former.remove();
            makeFrame();
            frame.setExtendedState(former.getExtendedState() & Frame.ICONIFIED);
            if (shown) frame.setShown(true);
            if (focused != null) focused.requestFocusInWindow();
        });
    }

    private void setModal(boolean on) {
        change(() -> {
            modal = on;
            if (frame != null) frame.setModality(modal, heldOff);
        });
    }

    private void setHeldOff(boolean on) {
        change(() -> {
            heldOff = on;
            if (frame != null) frame.setModality(modal, heldOff);
        });
    }

    private void setBackground(int rgb) {
        change(() -> canvas.setFigureColor(new Color(rgb)));
    }

    private void setPointer(int pointer) {
        change(() -> {
            if (!GraphicsEnvironment.isHeadless()) canvas.setCursor(Pointers.of(pointer));
        });
    }

    private void setCustomPointer(int[] pixels, int width, int hotX, int hotY) {
        change(() -> {
            if (!GraphicsEnvironment.isHeadless()) canvas.setCursor(Pointers.custom(pixels, width, hotX, hotY));
        });
    }

    private void setKeepsTab(boolean on) {
        change(() -> input.keepsTab = on);
    }

    private void setDefaultButton(Peer peer) {
        change(() -> pane.setDefaultButton(
            peer instanceof InputPeer control && control.getFocusTarget() instanceof JButton button ? button : null));
    }

    /** The library goes on writing into the array, 0x00RRGGBB row by row, and calls {@link #repaint} for each change. */
    private void setPicture(int[] pixels, int width, int height) {
        change(() -> {
            DirectColorModel colors = new DirectColorModel(24, 0xff0000, 0xff00, 0xff);
            picture = new BufferedImage(colors, Raster.createPackedRaster(new DataBufferInt(pixels, pixels.length), width,
                                                                          height, width, colors.getMasks(), null),
                                        false, null);
            canvas.repaint();
        });
    }

    private void repaint(int x, int y, int width, int height) {
        EventThread.post(() -> canvas.repaint(x, y, width, height));
    }

    private boolean hasChildren() {
        return EventThread.query(() -> canvas.getComponentCount() > 0, false);
    }

    private boolean contains(Object subject) {
        return EventThread.query(() -> of(PrintImage.componentOf(subject)) == this, false);
    }

    /** The size is the canvas's; bars add rows above it. */
    private int[] print(int width, int height, boolean withBars) {
        return EventThread.query(() -> withBars ? PrintImage.print(pane, width, height + barHeight)
                                                : PrintImage.print(canvas, width, height), null);
    }

    private void dispose() {
        change(() -> {
            if (frame != null) frame.remove();
            frame = null;
            picture = null;
        });
    }

    private static void echo(int number) {
        EventThread.post(() -> EventChannel.send(EventChannel.Kind.ECHO, number, null));
    }
}
