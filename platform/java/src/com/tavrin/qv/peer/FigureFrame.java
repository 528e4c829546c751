package com.tavrin.qv.peer;

import com.tavrin.qv.util.EventChannel;
import java.awt.AWTEvent;
import java.awt.Graphics;
import java.awt.Insets;
import java.awt.KeyboardFocusManager;
import java.awt.Rectangle;
import java.awt.event.ComponentEvent;
import java.awt.event.WindowEvent;
import javax.swing.JFrame;
import javax.swing.JRootPane;
import javax.swing.Timer;

/**
 * The window of a figure on a display. A window manager carries out requests late, one by one, and gives the size of its
 * decorations only then. So for a while after a request, the frame does not report what may be an older state.
 *
 * <p>The toolkit takes each notification for the newest state, and one of a resize carries no place. After requests that
 * overlap, its record of the frame can stay wrong, or it sends an older request again. Repeating ours corrects both.
 */
final class FigureFrame extends JFrame {
    private static final int THICKEST_DECORATIONS = 40;  // pixels by which the toolkit's guess may be wrong

    // Time is counted in checks, so that it passes more slowly on a busy machine.
    private static final int CHECK_MILLISECONDS = 50;
    private static final int CHECKS_PER_REQUEST = 20, CHECKS_AFTER_SHOWING = 40, CHECKS_PER_REPETITION = 3;
    private static final int CHECKS_FOR_DECORATIONS = 10, MOST_REPETITIONS = 3;

    static {
        KeyboardFocusManager keyboard = KeyboardFocusManager.getCurrentKeyboardFocusManager();
        keyboard.addKeyEventPostProcessor(new FigureInput.Accelerators());
        keyboard.addKeyEventDispatcher(key -> keyboard.getFocusedWindow() instanceof FigureFrame frame && frame.isHeldOff());
    }

    private final FigurePeer figure;
    private final Timer nextCheck = new Timer(CHECK_MILLISECONDS, due -> check());
    private RequestedBounds requested;  // null when no reply is expected any more
    private int checksLeft, repetitionsLeft, checksUntilRepetition;
    private Insets placedWith;          // the margins around the canvas that the last request counted on
    private boolean hasOwnDecorations;  // false while the insets may still be the toolkit's guess
    private int checksForDecorations;   // for which the first report waits for them
    private boolean painted;            // since it was shown
    private boolean keepsTitleOnScreen;
    private boolean isRestored;         // to bounds of long ago, which the window manager knows, before the requested ones

    FigureFrame(FigurePeer figure, JRootPane pane) {
        this.figure = figure;
        setRootPane(pane);
        setDefaultCloseOperation(DO_NOTHING_ON_CLOSE);
        setFocusTraversalPolicy(new TabOrder());
        enableEvents(AWTEvent.COMPONENT_EVENT_MASK | AWTEvent.WINDOW_EVENT_MASK);
        nextCheck.setRepeats(false);
    }

    /** Until a script places the frame, it is moved down if its title and menus would lie above the screen. */
    void keepTitleOnScreen(boolean on) {
        keepsTitleOnScreen = on;
    }

    /** Asks the window manager for the place that the figure wants. */
    void place() {
        if (requested == null) {
            requested = new RequestedBounds();
            if (placedWith != null) requested.add(getBounds());
        }
        placedWith = margins();
        if (keepsTitleOnScreen) figure.wanted.y += Math.max(0, -wantedBounds().y);
        requested.add(wantedBounds());
        checksLeft = Math.max(checksLeft, painted ? CHECKS_PER_REQUEST : CHECKS_AFTER_SHOWING);
        repetitionsLeft = MOST_REPETITIONS;
        checksUntilRepetition = CHECKS_PER_REPETITION;
        setBounds(wantedBounds());
        validate();
        nextCheck.restart();
        report();
    }

    void setShown(boolean shown) {
        painted = false;
        if (shown) {
            OwnActivations.beforeRaising(this);
            addNotify();  // so that the insets are the toolkit's best guess
            if (!hasOwnDecorations && isWindowManagerRunning()) checksForDecorations = CHECKS_FOR_DECORATIONS;
            place();
        } else {
            OwnActivations.beforeHiding(this);
        }
        setVisible(shown);
        if (shown && getMostRecentFocusOwner() == null) figure.getChildArea().requestFocusInWindow();
    }

    /** A maximised frame would ignore a new place. */
    void leaveMaximized() {
        if ((getExtendedState() & MAXIMIZED_BOTH) == 0) return;
        setExtendedState(getExtendedState() & ~MAXIMIZED_BOTH);
        isRestored = true;
    }

    void raise() {
        OwnActivations.beforeRaising(this);
        if ((getExtendedState() & ICONIFIED) != 0) setExtendedState(getExtendedState() & ~ICONIFIED);
        toFront();
    }

    /** A modal frame is held off only by a dialog, which it then must not cover. */
    void setModality(boolean modal, boolean heldOff) {
        setAlwaysOnTop(modal && !heldOff);
        getGlassPane().setVisible(heldOff);
    }

    void remove() {
        OwnActivations.beforeHiding(this);
        nextCheck.stop();
        dispose();
    }

    /** The glass pane takes the pointer's events, and keys are dropped. */
    private boolean isHeldOff() {
        return getGlassPane().isVisible();
    }

    private Insets margins() {
        Insets decorations = getInsets();
        return new Insets(decorations.top + figure.barHeight(), decorations.left, decorations.bottom, decorations.right);
    }

    private Rectangle wantedBounds() {
        Rectangle wanted = figure.wanted;
        return figure.wantsOuter ? wanted
                                 : new Rectangle(wanted.x - placedWith.left, wanted.y - placedWith.top,
                                                 wanted.width + placedWith.left + placedWith.right,
                                                 wanted.height + placedWith.top + placedWith.bottom);
    }

    /** Once no reply is expected any more, the corner is not the requested one but that which the window manager chose. */
    private Rectangle placeOnScreen() {
        Rectangle place = getBounds();
        boolean isKnown = requested == null && isShowing() && (getExtendedState() & ICONIFIED) == 0;
        if (isKnown) place.setLocation(getLocationOnScreen());
        return place;
    }

    /** The bounds are not the wanted ones, but may be an echo of an older request. */
    private boolean isOutOfDate() {
        if (requested == null || getBounds().equals(wantedBounds())) return false;
        boolean isDecorated = painted && checksForDecorations == 0;
        return isRestored || requested.explains(getBounds(), isDecorated ? 1 : THICKEST_DECORATIONS, THICKEST_DECORATIONS);
    }

    private boolean isWindowManagerRunning() {
        return getToolkit().isFrameStateSupported(MAXIMIZED_BOTH);
    }

    private void check() {
        if (checksForDecorations > 0 && --checksForDecorations == 0) report();
        if (isOutOfDate() && --checksUntilRepetition <= 0) repeatRequest();
        if (--checksLeft > 0) {
            nextCheck.restart();
            return;
        }
        requested = null;
        keepsTitleOnScreen = isRestored = false;
        painted = true;  // also if no part of it is exposed
        checksForDecorations = 0;
        report();
    }

    private void repeatRequest() {
        if (repetitionsLeft-- == 0 || getExtendedState() != NORMAL) {
            checksLeft = 0;  // the window manager insists
            return;
        }
        checksUntilRepetition = CHECKS_PER_REPETITION;
        checksLeft = Math.max(checksLeft, CHECKS_PER_REPETITION + 1);
        setBounds(wantedBounds());
    }

    private void report() {
        if (!isVisible()) return;
        Insets margins = margins();
        boolean isFirstDecoration = !hasOwnDecorations && getExtendedState() == NORMAL;
        if (!margins.equals(placedWith) && (requested != null || isFirstDecoration)) {
            hasOwnDecorations = true;
            checksForDecorations = 0;
            place();
            return;
        }
        if (!painted || checksForDecorations > 0 || isOutOfDate()) return;
        Rectangle outer = placeOnScreen();
        Rectangle inner = new Rectangle(outer.x + margins.left, outer.y + margins.top,
                                        outer.width - margins.left - margins.right,
                                        outer.height - margins.top - margins.bottom);
        if (requested == null || !outer.equals(wantedBounds())) {
            requested = null;
            figure.wanted = inner;
            figure.wantsOuter = false;
        }
        EventChannel.send(EventChannel.Kind.FRAME_GEOMETRY, figure.getNumber(), null, figure.lastRequest, inner.x, inner.y,
                          inner.width, inner.height, outer.x, outer.y, outer.width, outer.height);
    }

    /** Swing may paint before the window manager has put the frame on the screen, so this alone does not prove it. */
    @Override
    public void paint(Graphics graphics) {
        super.paint(graphics);
        if (painted) return;
        painted = true;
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
        int id = event.getID();
        if (id == WindowEvent.WINDOW_CLOSING && !isHeldOff()) figure.input.sendWindowEvent(FigureInput.CLOSE);
        if (id == WindowEvent.WINDOW_DEACTIVATED) figure.input.sendWindowEvent(FigureInput.DEACTIVATE);
        if (id == WindowEvent.WINDOW_ACTIVATED && checksForDecorations > 0) {
            checksForDecorations = 0;  // it is on the screen, so the guess may have been right
            report();
        }
        if (id == WindowEvent.WINDOW_ACTIVATED && !OwnActivations.includes(this)) {
            figure.input.sendWindowEvent(FigureInput.ACTIVATE);
        }
    }
}
