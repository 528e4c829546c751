package com.tavrin.qv.peer;

import com.tavrin.qv.util.ComposedLetters;
import com.tavrin.qv.util.EventChannel;
import com.tavrin.qv.util.Host;
import java.awt.AWTEvent;
import java.awt.Dimension;
import java.awt.EventQueue;
import java.awt.Insets;
import java.awt.KeyboardFocusManager;
import java.awt.Rectangle;
import java.awt.event.ComponentEvent;
import java.awt.event.KeyEvent;
import java.awt.event.WindowEvent;
import java.awt.im.InputContext;
import java.awt.im.InputMethodRequests;
import java.util.ArrayList;
import java.util.HashSet;
import java.util.List;
import java.util.Set;
import javax.swing.JFrame;
import javax.swing.JRootPane;

/**
 * The window of a figure on a display. A window manager carries out requests late, and decorates a frame only when it
 * appears; the toolkit then requests older bounds again. So after a request, the frame reports no other place than the
 * wanted one until the manager has answered, and repeats the request if it was overruled.
 */
final class FigureFrame extends JFrame {
    private static final int ANSWERS_UNTIL_ON_SCREEN = 200;  // some managers show it much later, such as in a tab
    private static final int ANSWERS_UNTIL_DECORATED = 2;    // the second one is to what the toolkit has requested
    private static final int MOST_REPETITIONS = 3;           // then the manager insists
    private static final int THICKEST_DECORATIONS = 40;      // pixels by which the toolkit's guess may be wrong

    static {
        System.loadLibrary("jawt");  // for window_manager.cpp
        KeyboardFocusManager keyboard = KeyboardFocusManager.getCurrentKeyboardFocusManager();
        keyboard.addKeyEventPostProcessor(new FigureInput.Accelerators());
        keyboard.addKeyEventDispatcher(key -> keyboard.getFocusedWindow() instanceof FigureFrame frame && frame.takesKey(key));
    }

    private static final List<FigureFrame> activated = new ArrayList<>();  // the last one is at the end

    private final FigurePeer figure;
    private boolean isAwaited;  // the answer to the last request
    private int questions, answersUntilOnScreen, answersUntilDecorated, repetitionsLeft;
    private Rectangle overruled;  // where the last request that was overruled had put the wanted part, or null
    private final Set<Dimension> requestedSizes = new HashSet<>();  // and the size before them, until the answer
    private boolean keepsTitleOnScreen;
    private ComposedLetters composedLetters;
    private boolean takesPressedKey;  // and what follows: the typed character and the release

    FigureFrame(FigurePeer figure, JRootPane pane) {
        this.figure = figure;
        setRootPane(pane);
        setDefaultCloseOperation(DO_NOTHING_ON_CLOSE);
        setFocusTraversalPolicy(new TabOrder());
        enableEvents(AWTEvent.COMPONENT_EVENT_MASK | AWTEvent.WINDOW_EVENT_MASK);
    }

    @Override
    public InputContext getInputContext() {
        if (composedLetters == null) composedLetters = new ComposedLetters(this, super.getInputContext());
        return composedLetters;
    }

    @Override
    public InputMethodRequests getInputMethodRequests() {
        return ComposedLetters.REQUESTS;
    }

    /** Until a script places it, the frame is moved down if its title would lie above the screen. */
    void keepTitleOnScreen(boolean on) {
        keepsTitleOnScreen = on;
    }

    /** Asks the window manager for the place that the figure wants. */
    void place() {
        if (!isAwaited) requestedSizes.clear();
        requestedSizes.add(getSize());
        isAwaited = true;
        answersUntilOnScreen = ANSWERS_UNTIL_ON_SCREEN;
        repetitionsLeft = MOST_REPETITIONS;
        overruled = null;
        if (keepsTitleOnScreen) figure.wanted.y += Math.max(0, -wantedBounds().y);
        request(wantedBounds());
        report();
    }

    void setShown(boolean shown) {
        if (shown) {
            OwnActivations.beforeRaising(this);
            addNotify();  // so that the insets are the toolkit's best guess
            answersUntilDecorated = ANSWERS_UNTIL_DECORATED;
            place();
        } else {
            OwnActivations.beforeHiding(this);
            if (isActive()) returnKeyboardLater();
        }
        setVisible(shown);
        if (shown && getMostRecentFocusOwner() == null) figure.getChildArea().requestFocusInWindow();
    }

    /** A maximised frame would ignore a new place. */
    void leaveMaximized() {
        if ((getExtendedState() & MAXIMIZED_BOTH) == 0) return;
        setExtendedState(getExtendedState() & ~MAXIMIZED_BOTH);
        answersUntilDecorated = ANSWERS_UNTIL_DECORATED;
    }

    void raise() {
        OwnActivations.beforeRaising(this);
        if (isIconified()) setExtendedState(getExtendedState() & ~ICONIFIED);
        toFront();
    }

    /** The click has given it the keyboard, and the user may have gone on to another window since. */
    void raiseClicked() {
        setAutoRequestFocus(false);
        toFront();
        setAutoRequestFocus(true);
        OwnActivations.afterClick(this);
    }

    /** Makes the figure the current one. */
    void reportActivation() {
        figure.input.sendWindowEvent(FigureInput.ACTIVATE);
    }

    /** A modal frame is held off only by a dialog, which it then must not cover. */
    void setModality(boolean modal, boolean heldOff) {
        boolean isFreed = isHeldOff() && !heldOff;
        setAlwaysOnTop(modal && !heldOff);
        getGlassPane().setVisible(heldOff);
        if (isFreed) returnKeyboardLater();
    }

    void remove() {
        OwnActivations.beforeHiding(this);
        if (isActive()) returnKeyboardLater();
        activated.remove(this);
        dispose();
    }

    /** Some window managers leave the keyboard to no window after a frame or a dialog. Then the frame that had it takes it. */
    private static void returnKeyboardLater() {
        EventQueue.invokeLater(() -> WindowManager.await(() -> WindowManager.await(FigureFrame::returnKeyboard)));
    }

    private static void returnKeyboard() {
        FigureFrame heir = null;
        for (FigureFrame frame : activated)
            if (frame.isShowing() && !frame.isIconified() && !frame.isHeldOff()) heir = frame;
        if (heir != null && WindowManager.isKeyboardFree(heir)) heir.raise();
    }

    /** The glass pane takes the pointer's events, and keys are dropped. */
    boolean isHeldOff() {
        return getGlassPane().isVisible();
    }

    /** The figure gets a key that a script waits for. It would press the button that has started the wait. */
    private boolean takesKey(KeyEvent key) {
        if (isHeldOff()) return true;
        if (key.getID() == KeyEvent.KEY_PRESSED) takesPressedKey = Host.isPressAwaited();
        if (takesPressedKey) figure.input.take(key);
        return takesPressedKey;
    }

    /** The bounds of the frame at the wanted place, as far as the toolkit knows its decorations. */
    private Rectangle wantedBounds() {
        Rectangle wanted = figure.wanted;
        if (figure.wantsOuter) return wanted;
        Insets decorations = getInsets();
        int top = decorations.top + figure.barHeight();
        return new Rectangle(wanted.x - decorations.left, wanted.y - top,
                             wanted.width + decorations.left + decorations.right, wanted.height + top + decorations.bottom);
    }

    /** The server does not know where an iconified frame will appear. */
    private WindowManager.Place currentPlace() {
        WindowManager.Place place = isVisible() ? WindowManager.placeOf(this) : null;
        if (place == null || !isIconified()) return place;
        Rectangle outer = getBounds();
        Insets decorations = getInsets();
        return new WindowManager.Place(new Rectangle(outer.x + decorations.left, outer.y + decorations.top,
                                                     outer.width - decorations.left - decorations.right,
                                                     outer.height - decorations.top - decorations.bottom), outer, true);
    }

    private boolean isIconified() {
        return (getExtendedState() & ICONIFIED) != 0;
    }

    private Rectangle canvasAt(WindowManager.Place place) {
        Rectangle client = place.client();
        return new Rectangle(client.x, client.y + figure.barHeight(), client.width, client.height - figure.barHeight());
    }

    /** What the figure wants a place for: the canvas or the whole frame. */
    private Rectangle wantedPartAt(WindowManager.Place place) {
        return figure.wantsOuter ? place.outer() : canvasAt(place);
    }

    private boolean isAsWanted(WindowManager.Place place) {
        return wantedPartAt(place).equals(figure.wanted) && !(keepsTitleOnScreen && place.outer().y < 0);
    }

    private void request(Rectangle bounds) {
        requestedSizes.add(bounds.getSize());
        setBounds(bounds);
        validate();
        awaitAnswer();
    }

    /** The decorations may be known by now. If that changes nothing, they are thicker than the toolkit believes. */
    private void repeatRequest(WindowManager.Place place) {
        --repetitionsLeft;
        Rectangle actual = wantedPartAt(place), wanted = figure.wanted;
        if (keepsTitleOnScreen) wanted.y = Math.max(wanted.y, actual.y - place.outer().y);
        Rectangle bounds = new Rectangle(wantedBounds());
        if (actual.equals(overruled) && isNear(actual.getSize(), wanted.getSize())) {
            bounds.translate(wanted.x - actual.x, wanted.y - actual.y);
            bounds.setSize(bounds.width + wanted.width - actual.width, bounds.height + wanted.height - actual.height);
        }
        overruled = actual;
        // The toolkit drops a request for what it takes for the present bounds.
        if (bounds.equals(getBounds())) setSize(bounds.width + 1, bounds.height);
        request(bounds);
    }

    /** The toolkit may have requested an older size again, with other decorations. Any other size is the user's choice. */
    private boolean mayBeRequested(Dimension size) {
        return requestedSizes.stream().anyMatch(one -> isNear(one, size));
    }

    private static boolean isNear(Dimension one, Dimension other) {
        return Math.abs(one.width - other.width) <= THICKEST_DECORATIONS
            && Math.abs(one.height - other.height) <= THICKEST_DECORATIONS;
    }

    /** Some managers refuse a request without a notice. The toolkit would go on believing in the requested place. */
    private void acceptRefusal(WindowManager.Place place) {
        Rectangle client = place.client();
        Insets decorations = getInsets();
        setBounds(client.x - decorations.left, client.y - decorations.top,
                  client.width + decorations.left + decorations.right, client.height + decorations.top + decorations.bottom);
        validate();
    }

    private void awaitAnswer() {
        int question = ++questions;
        WindowManager.await(() -> {
            if (question == questions) takeAnswer();
        });
    }

    private void takeAnswer() {
        WindowManager.Place place = currentPlace();
        if (place == null) return;
        if (place.isOnScreen() ? --answersUntilDecorated > 0 : --answersUntilOnScreen > 0) {
            awaitAnswer();
            return;
        }
        boolean isOverruled = !isAsWanted(place) && mayBeRequested(place.outer().getSize());
        if (isAwaited && isOverruled && getExtendedState() == NORMAL && repetitionsLeft > 0) {
            repeatRequest(place);
            return;
        }
        if (isAwaited && place.isOnScreen() && !isAsWanted(place) && !isIconified()) acceptRefusal(place);
        isAwaited &= isIconified();
        report();
    }

    private void report() {
        WindowManager.Place place = currentPlace();
        if (place == null) return;
        if (isAwaited && !(place.isOnScreen() && isAsWanted(place))) return;
        // The user may take over at once. What the toolkit does to a new frame is over after some answers.
        if (answersUntilDecorated <= 0 && !isIconified()) isAwaited = false;
        Rectangle inner = canvasAt(place), outer = place.outer();
        if (!isAwaited) {
            figure.wanted = inner;
            figure.wantsOuter = false;
        }
        EventChannel.send(EventChannel.Kind.FRAME_GEOMETRY, figure.getNumber(), null, figure.lastRequest, inner.x, inner.y,
                          inner.width, inner.height, outer.x, outer.y, outer.width, outer.height);
    }

    @Override
    protected void processComponentEvent(ComponentEvent event) {
        super.processComponentEvent(event);
        report();
        if (!isAwaited) awaitAnswer();  // a move can follow that the toolkit does not notice
    }

    @Override
    protected void processWindowEvent(WindowEvent event) {
        super.processWindowEvent(event);
        int id = event.getID();
        if (id == WindowEvent.WINDOW_CLOSING)
            figure.input.sendWindowEvent(isHeldOff() ? FigureInput.ACTIVATE : FigureInput.CLOSE);
        if (id == WindowEvent.WINDOW_DEICONIFIED && isAwaited) place();
        if (id == WindowEvent.WINDOW_DEACTIVATED) figure.input.sendWindowEvent(FigureInput.DEACTIVATE);
        if (id == WindowEvent.WINDOW_ACTIVATED && !isHeldOff()) {
            activated.remove(this);
            activated.add(this);
        }
        if (id == WindowEvent.WINDOW_ACTIVATED && (isHeldOff() || OwnActivations.isByUser(this))) reportActivation();
    }
}
