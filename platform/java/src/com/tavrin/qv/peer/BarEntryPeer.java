package com.tavrin.qv.peer;

import java.awt.Container;
import java.awt.event.KeyEvent;
import java.util.Arrays;
import javax.swing.AbstractButton;
import javax.swing.JComponent;
import javax.swing.JMenuBar;
import javax.swing.JPopupMenu;
import javax.swing.JToolBar;
import javax.swing.MenuElement;
import javax.swing.MenuSelectionManager;

/** A menu or a tool: one entry of a bar or a pop-up, with a separator before it. */
abstract class BarEntryPeer extends Peer {
    /** What holds entries. All methods belong to the event thread. */
    interface Holder {
        Container getEntryArea();

        /** Called after an entry came, went or changed. */
        void entriesChanged();

        /** Whether a user could get at the entries. */
        boolean isWithinReach();
    }

    /** A holder whose entries are the items of a pop-up. */
    interface PopupHolder extends Holder {
        ItemList getItems();

        @Override
        default Container getEntryArea() {
            return getItems().menu;
        }

        @Override
        default void entriesChanged() {
            getItems().itemsChanged();
        }
    }

    static final int LAST = -1;

    // All fields belong to the event thread.
    boolean enabled = true, visible = true, hasSeparator;
    Holder holder;  // null while the entry is nowhere

    private JComponent separator;

    BarEntryPeer(String... eventNames) {
        super(eventNames);
    }

    @Override
    public abstract JComponent getComponent();

    /** Brings the component up to date with the fields. */
    abstract void updateComponent();

    /** Does what a click does. */
    abstract void activate();

    void pressKey(int keyCode) {
        if (keyCode == KeyEvent.VK_SPACE || keyCode == KeyEvent.VK_ENTER) activate();
    }

    public void setEnable(boolean on) {
        changeLook(() -> enabled = on);
    }

    public void setVisible(boolean on) {
        changeLook(() -> visible = on);
    }

    public void setSeparator(boolean on) {
        changeLook(() -> hasSeparator = on);
    }

    public boolean isWithinReach() {
        return enabled && visible && holder != null && holder.isWithinReach();
    }

    @Override
    protected void simulate(PostedInput input) {
        if (!input.is("action") && !input.is("key")) throw input.unknownKind();
        if (input.hasValue()) throw new IllegalArgumentException("A menu or tool takes no value.");
        if (!isWithinReach()) return;
        if (input.is("key")) {
            pressKey(input.keyCode());
        } else {
            activate();
        }
    }

    @Override
    protected void leaveParent() {
        moveTo(null, LAST);
    }

    /** Posts a change of the fields, and shows the result. */
    final void changeLook(Runnable changeFields) {
        change(() -> {
            changeFields.run();
            refresh();
        });
    }

    final void refresh() {
        JComponent component = getComponent();
        if (!enabled || !visible) deselect(component);
        component.setEnabled(enabled);
        component.setVisible(visible);
        updateComponent();
        updateSeparator();
        if (holder != null) holder.entriesChanged();
    }

    final void appendTo(Holder newHolder) {
        change(() -> moveTo(newHolder, LAST));
    }

    /** The place counts the other entries from 0, or is LAST. A null holder only removes the entry. */
    final void moveTo(Holder newHolder, int place) {
        Holder former = holder;
        holder = null;
        if (former != null) {
            deselect(getComponent());
            updateSeparator();
            former.getEntryArea().remove(getComponent());
            if (former != newHolder) former.entriesChanged();
        }
        holder = newHolder;
        if (holder == null) return;
        Container area = holder.getEntryArea();
        area.add(getComponent(), place == LAST ? LAST : indexOfPlace(area, place));
        refresh();
    }

    /** Puts the present component in the place of the one that the entry had before. */
    final void replace(JComponent former) {
        if (holder != null) {
            deselect(former);
            Container area = holder.getEntryArea();
            int index = area.getComponentZOrder(former);
            area.remove(index);
            area.add(getComponent(), index);
        }
        refresh();
    }

    /** Closes the menus, as any click does, and skips the pause in which a button looks pressed. */
    static void click(AbstractButton button) {
        MenuSelectionManager.defaultManager().clearSelectedPath();
        button.doClick(0);
    }

    /** Closes the menus that hang on a component, and leaves those above it open. */
    static void deselect(JComponent component) {
        MenuSelectionManager selection = MenuSelectionManager.defaultManager();
        MenuElement[] path = selection.getSelectedPath();
        for (int i = 0; i < path.length; ++i) {
            if (path[i] != component) continue;
            int kept = i > 0 && path[i - 1] instanceof JMenuBar ? 0 : i;
            selection.setSelectedPath(Arrays.copyOf(path, kept));
        }
    }

    private static int indexOfPlace(Container area, int place) {
        int index = 0;
        for (int passed = 0; passed < place && index < area.getComponentCount(); ++index) {
            if (area.getComponent(index) instanceof AbstractButton) ++passed;
        }
        return index;
    }

    /** A menu bar shows no separators. */
    private void updateSeparator() {
        Container area = holder == null ? null : holder.getEntryArea();
        boolean wanted = hasSeparator && visible && area != null && !(area instanceof JMenuBar);
        if (wanted == (separator != null)) return;
        if (wanted) {
            separator = area instanceof JToolBar ? ToolbarPeer.newSeparator() : new JPopupMenu.Separator();
            area.add(separator, area.getComponentZOrder(getComponent()));
        } else {
            separator.getParent().remove(separator);
            separator = null;
        }
    }
}
