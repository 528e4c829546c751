package com.tavrin.qv.peer;

import com.tavrin.qv.util.WaitingKeys;
import java.awt.Color;
import java.awt.Container;
import java.awt.EventQueue;
import java.awt.event.KeyEvent;
import javax.swing.JMenuItem;

/** A menu. In the bar or with children its component is a {@link Cascade}, otherwise a plain item. */
public final class MenuPeer extends BarEntryPeer implements BarEntryPeer.Holder {
    static final String MENU_ACTION = "MenuAction";
    private static final int IN_BAR = 0;

    private final boolean inBar;
    // These belong to the event thread.
    private JMenuItem item;
    private MenuLabel label = MenuLabel.parse("");
    private String accelerator = "";
    private Color foreground = Color.BLACK;
    private boolean checked;

    /** The place is 0 for the menu bar, and 1 for any other. */
    public MenuPeer(int place) {
        super(MENU_ACTION);
        inBar = place == IN_BAR;
        change(() -> item = inBar ? newCascade() : newItem());
    }

    public void initializePeerProperty(double[] numbers, String[] texts, int[] pixels, int width, int height) {
        PackedProperties packed = new PackedProperties(numbers, "ForegroundColor", "Checked", "Enable", "Separator", "Visible");
        changeLook(() -> {
            foreground = packed.color("ForegroundColor");
            checked = packed.isOn("Checked");
            enabled = packed.isOn("Enable");
            hasSeparator = packed.isOn("Separator");
            visible = packed.isOn("Visible");
            label = MenuLabel.parse(texts[0]);
            accelerator = texts[1];
        });
    }

    public void addMenu(FigurePeer figure) {
        appendTo(figure == null ? null : new MenuBar(figure));
    }

    public void addMenu(MenuPeer parent) {
        appendTo(parent);
    }

    public void addMenu(ContextMenuPeer parent) {
        appendTo(parent);
    }

    public void addMenu(AbstractSplitButtonPeer parent) {
        appendTo(parent);
    }

    public void removeMenu() {
        change(this::leaveParent);
    }

    /** Moves the menu to that place among its siblings, counted from 1. */
    public void setPosition(int position) {
        change(() -> {
            if (holder != null) moveTo(holder, Math.max(position - 1, 0));
        });
    }

    /** Has no effect: only the peer of the context menu needs the figure. */
    public void setParentFigure(FigurePeer figure) {}

    public void setLabel(String text) {
        changeLook(() -> label = MenuLabel.parse(text));
    }

    public void setAccelerator(String text) {
        changeLook(() -> accelerator = text);
    }

    public void setChecked(boolean on) {
        changeLook(() -> checked = on);
    }

    public void setForegroundColor(Color color) {
        changeLook(() -> foreground = color);
    }

    /** The callback has run, and the children have their peers. */
    public void finishMenuAction() {
        change(() -> {
            if (item instanceof Cascade cascade) cascade.openIfWanted();
        });
    }

    @Override
    public JMenuItem getComponent() {
        return item;
    }

    @Override
    public Container getEntryArea() {
        if (!(item instanceof Cascade)) exchangeItem(newCascade());
        return ((Cascade) item).items.menu;
    }

    @Override
    public void entriesChanged() {
        if (item instanceof Cascade cascade) cascade.items.itemsChanged();
        becomeItemIfEmpty();
    }

    @Override
    void activate() {
        if (item instanceof Cascade) {
            fireAction();  // as if it had opened and closed again
        } else {
            click(item);
        }
    }

    @Override
    void updateComponent() {
        label.applyTo(item);
        item.setForeground(foreground);
        if (!inBar) item.setIcon(MenuItems.markOf(checked, null));
        if (!(item instanceof Cascade)) item.setAccelerator(MenuItems.strokeOf(accelerator));
    }

    private void fireAction() {
        PeerEvent action = new PeerEvent(MENU_ACTION);
        boolean isPressed = EventQueue.getCurrentEvent() instanceof KeyEvent;
        fire(isPressed ? action.whenFinished(WaitingKeys.holdForMenuItem()) : action);
    }

    private JMenuItem newItem() {
        return MenuItems.newItem(this::fireAction);
    }

    private Cascade newCascade() {
        return new Cascade(this::fire, this::becomeItemIfEmpty);
    }

    /** Not while it is selected: a callback may well delete all items before it makes new ones. */
    private void becomeItemIfEmpty() {
        if (!inBar && item instanceof Cascade cascade && cascade.getItemCount() == 0 && !cascade.isSelected()) {
            exchangeItem(newItem());
        }
    }

    private void exchangeItem(JMenuItem successor) {
        JMenuItem former = item;
        item = successor;
        replace(former);
    }

    private record MenuBar(FigurePeer figure) implements Holder {
        @Override
        public Container getEntryArea() {
            return figure.getMenuBar();
        }

        @Override
        public void entriesChanged() {
            figure.barsChanged();
        }

        @Override
        public boolean isWithinReach() {
            return true;
        }
    }
}
