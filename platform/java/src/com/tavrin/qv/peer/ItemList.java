package com.tavrin.qv.peer;

import java.awt.Component;
import java.awt.EventQueue;
import javax.swing.JMenuItem;
import javax.swing.JPopupMenu;

/** The items of a pop-up, which may change while it is open. It belongs to the event thread. */
final class ItemList {
    final JPopupMenu menu;
    private boolean fitPending;

    ItemList(JPopupMenu menu) {
        this.menu = menu;
    }

    boolean hasVisibleItems() {
        for (Component entry : menu.getComponents()) {
            if (entry instanceof JMenuItem && entry.isVisible()) return true;
        }
        return false;
    }

    /** An open pop-up takes its new size, once for a whole run of changes. */
    void itemsChanged() {
        if (!menu.isVisible() || fitPending) return;
        fitPending = true;
        EventQueue.invokeLater(() -> {
            fitPending = false;
            if (!menu.isVisible() || menu.getSize().equals(menu.getPreferredSize())) {
                menu.revalidate();
                menu.repaint();
            } else {
                menu.pack();
            }
        });
    }
}
