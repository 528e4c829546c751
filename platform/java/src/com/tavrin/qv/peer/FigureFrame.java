package com.tavrin.qv.peer;

import com.tavrin.qv.util.EventChannel;
import java.awt.AWTEvent;
import java.awt.Graphics;
import java.awt.Insets;
import java.awt.KeyboardFocusManager;
import java.awt.Point;
import java.awt.Rectangle;
import java.awt.event.ComponentEvent;
import java.awt.event.MouseAdapter;
import java.awt.event.WindowEvent;
import java.util.ArrayList;
import java.util.List;
import javax.swing.JFrame;
import javax.swing.JRootPane;
import javax.swing.Timer;

/**
 * The window of a figure on a display. A window manager answers requests late, one by one, and tells the size of its
 * decorations only then. So for a while after a request, the frame reports its place only if it is the wanted one.
 */
final class FigureFrame extends JFrame {
    private static final int PATIENCE_MILLISECONDS = 500;
    private static final List<FigureFrame> frames = new ArrayList<>();
    private static long lastRestacking;  // when the library last showed, raised or removed a frame

    static {
        KeyboardFocusManager keyboard = KeyboardFocusManager.getCurrentKeyboardFocusManager();
        keyboard.addKeyEventPostProcessor(new FigureInput.Accelerators());
        keyboard.addKeyEventDispatcher(key -> keyboard.getFocusedWindow() instanceof FigureFrame frame && frame.isHeldOff());
    }

    private final FigurePeer figure;
    private final Timer patience = new Timer(PATIENCE_MILLISECONDS, ended -> settle());
    private Insets placedWith;  // the margins around the canvas that the last request counted on
    private Point requestedLocation, guessedLocation;
    private int repetitionsLeft = 3;
    private boolean onScreen, modal;

    FigureFrame(FigurePeer figure, JRootPane pane) {
        this.figure = figure;
        setRootPane(pane);
        MouseAdapter swallow = new MouseAdapter() {};
        getGlassPane().addMouseListener(swallow);
        getGlassPane().addMouseMotionListener(swallow);
        getGlassPane().addMouseWheelListener(swallow);
        setDefaultCloseOperation(DO_NOTHING_ON_CLOSE);
        enableEvents(AWTEvent.COMPONENT_EVENT_MASK | AWTEvent.WINDOW_EVENT_MASK);
        patience.setRepeats(false);
        frames.add(this);
    }

    /** Asks the window manager for the place that the figure wants. */
    void place() {
        placedWith = margins();
        Rectangle wanted = figure.wanted;
        setBounds(figure.wantsOuter ? wanted
                                    : new Rectangle(wanted.x - placedWith.left, wanted.y - placedWith.top,
                                                    wanted.width + placedWith.left + placedWith.right,
                                                    wanted.height + placedWith.top + placedWith.bottom));
        requestedLocation = getLocation();
        validate();
        patience.restart();
        report();
    }

    void setShown(boolean shown) {
        lastRestacking = System.nanoTime();
        onScreen = false;
        if (shown) {
            addNotify();  // so that the insets are the toolkit's best guess
            place();
        }
        setVisible(shown);
        if (shown && getMostRecentFocusOwner() == null) figure.getChildArea().requestFocusInWindow();
        updateModality();
    }

    void raise() {
        lastRestacking = System.nanoTime();
        if ((getExtendedState() & ICONIFIED) != 0) setExtendedState(getExtendedState() & ~ICONIFIED);
        toFront();
    }

    void setModal(boolean on) {
        modal = on;
        setAlwaysOnTop(on);
        updateModality();
    }

    void remove() {
        lastRestacking = System.nanoTime();
        patience.stop();
        frames.remove(this);
        dispose();
        updateModality();
    }

    private static void updateModality() {
        boolean anyModal = false;
        for (FigureFrame frame : frames) anyModal |= frame.modal && frame.isVisible();
        for (FigureFrame frame : frames) frame.getGlassPane().setVisible(anyModal && !frame.modal);
    }

    /** A modal frame is shown. The glass pane then takes the pointer's events, and keys are dropped. */
    private boolean isHeldOff() {
        return getGlassPane().isVisible();
    }

    private Insets margins() {
        Insets decorations = getInsets();
        return new Insets(decorations.top + figure.barHeight(), decorations.left, decorations.bottom, decorations.right);
    }

    private void settle() {
        onScreen = isVisible();  // also if no part of it was ever exposed
        report();
    }

    private void report() {
        if (!isVisible()) return;
        Insets margins = margins();
        boolean isFirstDecoration = guessedLocation == null && getExtendedState() == NORMAL;
        if (!margins.equals(placedWith) && (patience.isRunning() || isFirstDecoration)) {
            if (guessedLocation == null) guessedLocation = requestedLocation;
            place();
            return;
        }
        Rectangle outer = getBounds();
        // The location that rested on the toolkit's guess of the decorations can outlast the request that corrects it,
        // on the screen or only in the toolkit's notes.
        if (outer.getLocation().equals(guessedLocation) && !guessedLocation.equals(requestedLocation)) {
            outer.setLocation(requestedLocation);
            if (repetitionsLeft-- > 0) setLocation(requestedLocation);
        }
        Rectangle inner = new Rectangle(outer.x + margins.left, outer.y + margins.top,
                                        outer.width - margins.left - margins.right,
                                        outer.height - margins.top - margins.bottom);
        if (!onScreen || (patience.isRunning() && !figure.wanted.equals(figure.wantsOuter ? outer : inner))) return;
        if (!patience.isRunning()) {
            figure.wanted = inner;
            figure.wantsOuter = false;
        }
        EventChannel.send(EventChannel.Kind.FRAME_GEOMETRY, figure.getNumber(), null, figure.lastRequest, inner.x, inner.y,
                          inner.width, inner.height, outer.x, outer.y, outer.width, outer.height);
    }

    /** The first expose shows that the window manager has put the frame on the screen. */
    @Override
    public void paint(Graphics graphics) {
        super.paint(graphics);
        if (onScreen) return;
        onScreen = true;
        patience.restart();
        report();
    }

    @Override
    protected void processComponentEvent(ComponentEvent event) {
        super.processComponentEvent(event);
        report();
    }

    @Override
    protected void processWindowEvent(WindowEvent event) {
        super.processWindowEvent(event);
        // An activation that the library has caused arrives late, and would undo a later choice of the current figure.
        boolean byUser = System.nanoTime() - lastRestacking > PATIENCE_MILLISECONDS * 1_000_000L && onScreen;
        int id = event.getID();
        if (id == WindowEvent.WINDOW_CLOSING && !isHeldOff()) figure.input.sendWindowEvent(FigureInput.CLOSE);
        if (id == WindowEvent.WINDOW_DEACTIVATED) figure.input.sendWindowEvent(FigureInput.DEACTIVATE);
        if (id == WindowEvent.WINDOW_ACTIVATED && byUser && !isHeldOff()) {
            figure.input.sendWindowEvent(FigureInput.ACTIVATE);
        }
    }
}
