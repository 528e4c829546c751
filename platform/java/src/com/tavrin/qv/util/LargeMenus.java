package com.tavrin.qv.util;

import java.awt.Component;
import java.awt.MouseInfo;
import java.awt.Point;
import java.awt.Rectangle;
import java.util.Arrays;
import javax.swing.JMenuItem;
import javax.swing.JPopupMenu;
import javax.swing.JWindow;
import javax.swing.MenuElement;
import javax.swing.MenuSelectionManager;
import javax.swing.SwingUtilities;
import javax.swing.Timer;

/**
 * A menu does not scroll. One that is larger than the screen moves as a whole, so that the item under the pointer, or the
 * one that the keyboard has reached, is on the screen with its neighbours.
 */
final class LargeMenus {
    private static final int PAUSE_MILLISECONDS = 40;  // so that one can read what passes a pointer at the edge

    private final MenuSelectionManager selection = MenuSelectionManager.defaultManager();
    private final Timer pause = new Timer(PAUSE_MILLISECONDS, over -> showNeighbours());

    private LargeMenus() {
        pause.setRepeats(false);
        pause.setCoalesce(false);  // a handler that takes longer than the pause would swallow the next one
        selection.addChangeListener(change -> pause.start());
    }

    static void install() {
        new LargeMenus();
    }

    private void showNeighbours() {
        MenuElement[] path = selection.getSelectedPath();
        int last = path.length - 1;
        while (last >= 0 && !(path[last] instanceof JMenuItem)) --last;  // the item may have a menu of its own open
        if (last < 0 || !(path[last].getComponent().getParent() instanceof JPopupMenu menu) || !menu.isShowing()) return;
        Component item = path[last].getComponent();
        int distance = distanceToMove(item, menu);
        // Only a menu that lies within its figure has no window of its own.
        if (distance == 0 || !(SwingUtilities.getWindowAncestor(menu) instanceof JWindow window)) return;
        boolean isPointedAt = itemAtPointer(menu) == item;
        window.setLocation(window.getX(), window.getY() + distance);
        if (!isPointedAt || !(itemAtPointer(menu) instanceof JMenuItem next)) return;
        MenuElement[] nextPath = Arrays.copyOf(path, last + 1);
        nextPath[last] = next;
        selection.setSelectedPath(nextPath);
    }

    /** The edge of the menu may leave the screen: a pointer at the end of the screen has to be on an item. */
    private static int distanceToMove(Component item, JPopupMenu menu) {
        Rectangle screen = menu.getGraphicsConfiguration().getBounds();
        int menuTop = menu.getLocationOnScreen().y - screen.y, top = menuTop + item.getY(), height = item.getHeight();
        int start = Math.max(top - height, menuTop + menu.getInsets().top);
        int end = Math.min(top + 2 * height, menuTop + menu.getHeight() - menu.getInsets().bottom);
        return start < 0 ? -start : Math.min(screen.height - end, 0);
    }

    private static Component itemAtPointer(JPopupMenu menu) {
        Point pointer = MouseInfo.getPointerInfo().getLocation();
        SwingUtilities.convertPointFromScreen(pointer, menu);
        return menu.getComponentAt(pointer);
    }
}
