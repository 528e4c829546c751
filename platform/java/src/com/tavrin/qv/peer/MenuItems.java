package com.tavrin.qv.peer;

import com.tavrin.qv.util.Look;
import java.awt.BasicStroke;
import java.awt.Component;
import java.awt.Graphics;
import java.awt.Graphics2D;
import java.awt.RenderingHints;
import java.awt.event.InputEvent;
import java.awt.event.KeyEvent;
import javax.swing.Icon;
import javax.swing.JMenuItem;
import javax.swing.KeyStroke;
import javax.swing.UIManager;

/** The parts of a plain menu item. */
final class MenuItems {
    private MenuItems() {}

    /**
     * The item only shows its accelerator. The figure receives the key and finds the menu, because it also knows those
     * that have no peer yet, and those with children.
     */
    static JMenuItem newItem(Runnable whenChosen) {
        JMenuItem item = Look.plainText(new JMenuItem() {
            @Override
            protected boolean processKeyBinding(KeyStroke stroke, KeyEvent event, int condition, boolean pressed) {
                return !stroke.equals(getAccelerator()) && super.processKeyBinding(stroke, event, condition, pressed);
            }
        });
        item.addActionListener(chosen -> whenChosen.run());
        return item;
    }

    /** Control with the first character; null for none. */
    static KeyStroke strokeOf(String accelerator) {
        if (accelerator.isEmpty() || accelerator.charAt(0) <= ' ' || accelerator.charAt(0) > '~') return null;
        char key = accelerator.charAt(0);
        return Character.isLetterOrDigit(key) ? KeyStroke.getKeyStroke(KeyEvent.getExtendedKeyCodeForChar(key), InputEvent.CTRL_DOWN_MASK)
                                              : KeyStroke.getKeyStroke(Character.valueOf(key), InputEvent.CTRL_DOWN_MASK);
    }

    /** Room for a check mark, then the picture if there is one. Swing's own mark would draw a box on every item. */
    static Icon markOf(boolean checked, Icon picture) {
        return new Mark(checked, picture);
    }

    private record Mark(boolean checked, Icon picture) implements Icon {
        private static final int GAP = 3;
        private static final Icon CHECK = Look.scaled(new Check());
        private static final int SIZE = CHECK.getIconWidth();

        @Override
        public void paintIcon(Component item, Graphics graphics, int x, int y) {
            if (picture != null) picture.paintIcon(item, graphics, x + SIZE + GAP, y);
            if (checked) CHECK.paintIcon(item, graphics, x, y + (getIconHeight() - SIZE) / 2);
        }

        @Override
        public int getIconWidth() {
            return picture == null ? SIZE : SIZE + GAP + picture.getIconWidth();
        }

        @Override
        public int getIconHeight() {
            return picture == null ? SIZE : Math.max(SIZE, picture.getIconHeight());
        }
    }

    private static final class Check implements Icon {
        private static final int SIZE = 12;

        @Override
        public void paintIcon(Component item, Graphics graphics, int x, int y) {
            Graphics2D pen = (Graphics2D) graphics.create(x, y, SIZE, SIZE);
            pen.setRenderingHint(RenderingHints.KEY_ANTIALIASING, RenderingHints.VALUE_ANTIALIAS_ON);
            pen.setColor(item.isEnabled() ? item.getForeground() : UIManager.getColor("MenuItem.disabledForeground"));
            pen.setStroke(new BasicStroke(2, BasicStroke.CAP_ROUND, BasicStroke.JOIN_ROUND));
            pen.drawPolyline(new int[] {1, 4, 10}, new int[] {6, 9, 2}, 3);
            pen.dispose();
        }

        @Override
        public int getIconWidth() {
            return SIZE;
        }

        @Override
        public int getIconHeight() {
            return SIZE;
        }
    }
}
