package com.tavrin.qv.peer;

import com.tavrin.qv.util.Look;
import java.awt.EventQueue;
import java.util.function.Consumer;
import javax.swing.JMenu;
import javax.swing.Timer;

/** A menu that opens only after the user's callback has had the chance to fill it. It belongs to the event thread. */
final class Cascade extends JMenu {
    private static final int PATIENCE_MILLISECONDS = 250;  // the interpreter may be busy

    final ItemList items = new ItemList(getPopupMenu());
    private final Consumer<PeerEvent> fire;
    private final Runnable whenDeselected;
    private final Timer patience = new Timer(PATIENCE_MILLISECONDS, ended -> openIfWanted());
    private PeerEvent opening;  // the event of the request to open that still stands, or null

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
            super.setPopupMenuVisible(false);
        } else if (opening == null && isEnabled()) {
            PeerEvent event = opening = new PeerEvent(MenuPeer.MENU_ACTION);
            patience.restart();
            fire.accept(event.whenFinished(() -> finishOpening(event)));
        }
    }

    @Override
    public void setSelected(boolean selected) {
        super.setSelected(selected);
        if (!selected) EventQueue.invokeLater(whenDeselected);
    }

    void openIfWanted() {
        if (opening != null && isShowing() && items.hasVisibleItems()) super.setPopupMenuVisible(true);
    }

    /** A menu in the bar that has nothing to show acts like a button. */
    private void finishOpening(PeerEvent event) {
        if (opening != event) return;
        openIfWanted();
        if (items.hasVisibleItems()) return;
        super.setPopupMenuVisible(false);
        if (isTopLevelMenu()) BarEntryPeer.deselect(this);
    }
}
