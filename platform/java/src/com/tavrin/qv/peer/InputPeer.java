package com.tavrin.qv.peer;

import com.tavrin.qv.util.EventThread;
import com.tavrin.qv.util.Look;
import java.awt.Component;
import java.awt.Rectangle;
import java.awt.event.KeyEvent;
import java.awt.event.KeyListener;
import java.awt.event.MouseAdapter;
import java.awt.event.MouseEvent;
import java.util.ArrayList;
import java.util.List;
import javax.swing.JComponent;

/**
 * What controls and tables share: Enable, the tool tip, the event "UicontrolKey" (which the subclass lists among its
 * events), the type of the last press, and the pointer events that belong to the figure. A subclass builds its component
 * on the event thread and hands it to {@link #show}. Protected methods are for the event thread.
 */
public abstract class InputPeer extends ComponentPeer {
    public static final int OFF = 0, ON = 1, INACTIVE = 2;  // Enable; inactive looks enabled, but does not react
    private static final int NORMAL = 1, OPEN = 2, EXTEND = 3, ALT = 4;  // selection types

    // Last, until what was typed is confirmed or replaced. Set by the event thread.
    private static volatile InputPeer typedInto;

    // All fields but the last belong to the event thread.
    private Holder holder;
    private JComponent content, focusTarget, shield;
    private Rectangle place = new Rectangle(), shownPart;  // null: no container cuts off any of it
    private final List<JComponent> parts = new ArrayList<>();
    private boolean takesFocus;
    private int enable = ON;
    private String tooltip;
    private volatile int selectionType = NORMAL;

    protected InputPeer(String... eventNames) {
        super(eventNames);
    }

    @Override
    public final JComponent getComponent() {
        if (holder == null) holder = new Holder();
        return holder;
    }

    public void setEnable(int code) {
        change(() -> applyEnable(code));
    }

    public void setTooltip(String text) {
        change(() -> applyTooltip(text));
    }

    /** Counted from the corner of the place, which is to be set first. */
    public void setShownPart(int x, int y, int width, int height) {
        change(() -> {
            shownPart = new Rectangle(x, y, width, height);
            if (shownPart.equals(new Rectangle(place.getSize()))) shownPart = null;
            setBounds(place);
            getComponent().doLayout();
        });
    }

    /** Of the whole component, also where it is cut off */
    protected final Rectangle wholePlace() {
        return place;
    }

    @Override
    protected final void setBounds(Rectangle bounds) {
        place = bounds;
        Rectangle shown = shownPart != null ? new Rectangle(shownPart) : new Rectangle(bounds.getSize());
        shown.translate(bounds.x, bounds.y);
        super.setBounds(shown);
    }

    public int getControlSelectionType() {
        return selectionType;
    }

    /**
     * Shows a component in place of the previous one. It and all that it holds now follow Enable and the tool tip. The
     * second is the part of it that takes the keys.
     */
    protected final void show(JComponent newContent, JComponent newFocusTarget) {
        if (content != null) ChildArea.detach(content);
        content = newContent;
        focusTarget = newFocusTarget;
        takesFocus = focusTarget.isFocusable();
        parts.clear();
        getComponent().add(content);
        watch(content);
        watchKeys(focusTarget);
        applyEnable(enable);
        applyTooltip(tooltip);
        holder.doLayout();
        holder.revalidate();
        holder.repaint();
    }

    /** For a part that is added after {@link #show}, such as a table's header. */
    protected final void watch(Component part) {
        if (!(part instanceof JComponent component) || parts.contains(component)) return;
        parts.add(Look.plainText(component));
        Pointer pointer = new Pointer(false);
        component.addMouseListener(pointer);
        component.addMouseMotionListener(pointer);
        component.setEnabled(enable != OFF);
        if (tooltip != null) component.setToolTipText(tooltip);
        for (Component child : component.getComponents()) watch(child);
    }

    /**
     * For a further part that can have the keyboard, such as a table's editor. Our listener comes before Swing's, so a key
     * is reported before the action that it causes, and also if they throw.
     */
    protected final void watchKeys(Component part) {
        KeyListener[] others = part.getKeyListeners();
        for (KeyListener other : others) part.removeKeyListener(other);
        part.addKeyListener(new Keys(part));
        part.setFocusTraversalKeysEnabled(false);  // so that Tab arrives
        for (KeyListener other : others) part.addKeyListener(other);
    }

    protected void applyEnable(int code) {
        boolean wasOff = enable == OFF;
        enable = code;
        if (code == OFF || wasOff) parts.forEach(part -> part.setEnabled(code != OFF));
        focusTarget.setFocusable(takesFocus && code == ON);
        if (shield == null && code != ON) addShield();
        if (shield != null) shield.setVisible(code != ON);
    }

    protected final void applyTooltip(String text) {
        tooltip = text == null || text.isEmpty() ? null : text;
        for (JComponent part : parts) part.setToolTipText(tooltip);
        if (shield != null) shield.setToolTipText(tooltip);
    }

    /** Returns false if a user could not work the component now. */
    protected final boolean isReachable() {
        for (Component at = getComponent(); at != null; at = at.getParent()) {
            if (!at.isVisible() && !(at instanceof java.awt.Window)) return false;
        }
        return enable == ON && FigurePeer.of(holder) != null;
    }

    /**
     * Tools, accelerators and presses on the figure may leave the keyboard where it is, but their callbacks expect the
     * String and the Data that the user sees.
     */
    static void confirmTypingBefore(Peer acting) {
        if (typedInto != null && typedInto != acting) typedInto.confirmTyping();
    }

    /** For an action that the library has made up, and when the display is lost. */
    private static void fireTyping() {
        EventThread.queryInAnyCase(() -> {
            takeEarlierInput(() -> confirmTypingBefore(null));
            return null;
        }, null);
    }

    /** For a subclass that can be typed into: true when something was typed that the library does not know yet. */
    protected final void setTyping(boolean on) {
        if (on && !isChanging()) typedInto = this;
        if (!on && typedInto == this) typedInto = null;
    }

    /** Adds what a key that is pressed is about to confirm, so that its callbacks find it in String or in Data. */
    protected void addConfirmedInput(PeerEvent event, KeyEvent key, boolean leadsOn) {}

    /** A key is about to move the keyboard on, from the part that {@link #show} was given. */
    protected void beforeLeading() {}

    /** Fires the event for what was typed, as leaving the component does. */
    protected void confirmTyping() {}

    @Override
    protected void leaveParent() {
        setTyping(false);
        super.leaveParent();
    }

    /** What follows is no part of a click. */
    protected final void forgetLastPress() {
        selectionType = NORMAL;
    }

    /** The height of the content, which starts at the top. */
    protected int contentHeight(int available) {
        return available;
    }

    @Override
    protected Component getFocusTarget() {
        return focusTarget;
    }

    /** Takes "key". A subclass handles its own kinds and leaves the rest to this. */
    @Override
    protected void simulate(PostedInput input) {
        if (!input.is("key")) throw input.unknownKind();
        if (isReachable()) input.typeInto(focusTarget);
    }

    @Override
    protected boolean takeSimulatedInput(PeerEvent input) {
        if (input.getID() != 0) {
            fire(new PeerEvent("UicontrolKey")
                     .withKey(input.getID(), input.getKeyCode(), input.getModifiers(), input.getKeyChar())
                     .finishes(input));
            return true;
        }
        if (input.getSelectionType() != 0) selectionType = input.getSelectionType();
        input.finish();
        return true;
    }

    /** Lies over a component that is off or inactive, and gives its pointer events to the figure. */
    private void addShield() {
        shield = Look.plainText(new JComponent() { });
        Pointer pointer = new Pointer(true);
        shield.addMouseListener(pointer);
        shield.addMouseMotionListener(pointer);
        shield.setToolTipText(tooltip);
        holder.add(shield, 0);
        holder.doLayout();
    }

    private final class Holder extends JComponent {
        @Override
        public void doLayout() {
            Rectangle whole = new Rectangle(getSize());
            // A print has a size of its own, and shows all.
            boolean isCut = shownPart != null && shownPart.getSize().equals(getSize());
            if (isCut) whole.setBounds(-shownPart.x, -shownPart.y, place.width, place.height);
            if (content != null) content.setBounds(whole.x, whole.y, whole.width, contentHeight(whole.height));
            if (shield != null) shield.setBounds(whole);
        }

        @Override
        public boolean isValidateRoot() {
            return true;
        }
    }

    private final class Keys extends KeyReports {
        private final Component part;

        Keys(Component part) {
            this.part = part;
        }

        @Override
        void report(int id, KeyEvent key) {
            PeerEvent event = new PeerEvent("UicontrolKey").withKey(id, key);
            boolean leadsOn = leadsOn(part, key);
            if (id == KeyEvent.KEY_PRESSED) {
                forgetLastPress();
                addConfirmedInput(event, key, leadsOn);
            }
            fire(event);
            if (leadsOn) beforeLeading();
            leadOn(focusTarget, key);
        }
    }

    /** Moves and the right button are the figure's, which has the motion callback and the context menus. */
    private final class Pointer extends MouseAdapter {
        private final boolean passesAll;
        private boolean pressWasPassed;

        Pointer(boolean passesAll) {
            this.passesAll = passesAll;
        }

        @Override
        public void mousePressed(MouseEvent event) {
            selectionType = selectionTypeOf(event);
            pressWasPassed = passesAll || event.getButton() == MouseEvent.BUTTON3;
            // The keyboard leaves an edit field also for a control that cannot take it.
            FigurePeer figure = FigurePeer.of(holder);
            if (figure != null && !focusTarget.isFocusable()) figure.getComponent().requestFocusInWindow();
            mouseDragged(event);
        }

        @Override
        public void mouseReleased(MouseEvent event) {
            mouseDragged(event);
        }

        @Override
        public void mouseDragged(MouseEvent event) {
            if (pressWasPassed) mouseMoved(event);
        }

        @Override
        public void mouseMoved(MouseEvent event) {
            FigurePeer figure = FigurePeer.of(holder);
            if (figure != null) figure.passToFigure(event);
        }
    }

    private static int selectionTypeOf(MouseEvent press) {
        if (press.getClickCount() % 2 == 0) return OPEN;
        if (press.getButton() == MouseEvent.BUTTON3 || press.isControlDown()) return ALT;
        return press.getButton() == MouseEvent.BUTTON2 || press.isShiftDown() ? EXTEND : NORMAL;
    }
}
