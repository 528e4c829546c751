package com.tavrin.qv.peer;

import com.tavrin.qv.util.Look;
import com.tavrin.qv.util.WaitingKeys;
import java.awt.AWTEvent;
import java.awt.EventQueue;
import java.awt.event.KeyEvent;
import java.awt.event.MouseEvent;
import java.util.function.Consumer;
import javax.swing.JMenu;
import javax.swing.MenuElement;
import javax.swing.MenuSelectionManager;
import javax.swing.Timer;

/** A menu that opens only after the user's callback has had the chance to fill it. It belongs to the event thread. */
final class Cascade extends JMenu {
    private static final int PATIENCE_MILLISECONDS = 250;  // the interpreter may be busy

    final ItemList items = new ItemList(getPopupMenu());
    private final Consumer<PeerEvent> fire;
    private final Runnable whenDeselected;
    private final Timer patience = new Timer(PATIENCE_MILLISECONDS, ended -> openIfWanted());
    private PeerEvent opening;  // the event of the request to open that still stands, or null
    private Runnable releaseKeys = () -> {};  // they choose among the items

    Cascade(Consumer<PeerEvent> fire, Runnable whenDeselected) {
        this.fire = fire;
        this.whenDeselected = whenDeselected;
        Look.plainText(this);
        patience.setRepeats(false);
    }

    @Override
    public void setPopupMenuVisible(boolean visible) {
        if (!visible) {
            opening = null;
            patience.stop();
            releaseKeys.run();
            super.setPopupMenuVisible(false);
            return;
        }
        // The items come only as the menu opens, so the library has to say whether there are any.
        boolean isPassed = isButton() && isOnlyPassed();
        if (!isEnabled() || (opening != null && (isPassed || !opening.getState()))) return;
        PeerEvent event = opening = new PeerEvent(MenuPeer.MENU_ACTION).withState(isPassed);
        patience.restart();
        releaseKeys.run();
        releaseKeys = WaitingKeys.hold();
        fire.accept(event.whenFinished(() -> finishOpening(event)));
    }

    @Override
    public void setSelected(boolean selected) {
        super.setSelected(selected);
        if (!selected) EventQueue.invokeLater(whenDeselected);
    }

    /** Swing sees an open menu here, although there is nothing to open, and leaves Return to its items. */
    @Override
    public void processKeyEvent(KeyEvent key, MenuElement[] path, MenuSelectionManager manager) {
        if (isButton() && isSelected() && key.getID() == KeyEvent.KEY_PRESSED && key.getKeyCode() == KeyEvent.VK_ENTER) {
            key.consume();
            setPopupMenuVisible(true);
        } else {
            super.processKeyEvent(key, path, manager);
        }
    }

    void openIfWanted() {
        if (opening == null || !isShowing() || !items.hasVisibleItems()) return;
        super.setPopupMenuVisible(true);
        releaseKeys.run();
    }

    /** A menu in the bar that has nothing to show acts like a button. */
    private boolean isButton() {
        return isTopLevelMenu() && !items.hasVisibleItems();
    }

    /** While another menu is open, the pointer and the arrow keys select each menu that they pass. */
    private static boolean isOnlyPassed() {
        AWTEvent cause = EventQueue.getCurrentEvent();
        if (cause instanceof MouseEvent pointer) return pointer.getID() != MouseEvent.MOUSE_PRESSED;
        return cause instanceof KeyEvent key
            && switch (key.getKeyCode()) {
                   case KeyEvent.VK_LEFT, KeyEvent.VK_RIGHT, KeyEvent.VK_KP_LEFT, KeyEvent.VK_KP_RIGHT -> true;
                   default -> false;
               };
    }

    private void finishOpening(PeerEvent event) {
        if (opening != event) return;
        openIfWanted();
        releaseKeys.run();
        if (items.hasVisibleItems()) return;
        opening = null;
        if (event.getState()) return;  // it stays selected, and the next menu that is passed opens
        super.setPopupMenuVisible(false);
        if (isTopLevelMenu()) BarEntryPeer.deselect(this);
    }
}
