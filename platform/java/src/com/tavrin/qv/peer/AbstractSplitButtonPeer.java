package com.tavrin.qv.peer;

import com.tavrin.qv.util.EventThread;
import com.tavrin.qv.util.Look;
import java.awt.Component;
import java.awt.EventQueue;
import java.awt.Graphics;
import java.awt.event.KeyEvent;
import java.awt.event.MouseAdapter;
import java.awt.event.MouseEvent;
import javax.swing.Box;
import javax.swing.Icon;
import javax.swing.JComponent;
import javax.swing.JPopupMenu;
import javax.swing.UIManager;

/** A tool with a narrow arrow beside it. The arrow fires "MenuAction", and the library then calls {@link #showMenu}. */
public abstract class AbstractSplitButtonPeer extends AbstractToolPeer implements BarEntryPeer.PopupHolder {
    // These belong to the event thread.
    private Box box;
    private ToolButton arrow;
    private ItemList items;
    private boolean justClosed, pressClosedMenu;

    AbstractSplitButtonPeer(Kind kind) {
        super(kind, CLICKED, MenuPeer.MENU_ACTION);
        change(this::build);
    }

    /** It is not posted as a change, since a context menu that it closes must fire. */
    public void showMenu() {
        EventThread.post(() -> {
            if (box.isShowing()) items.menu.show(box, 0, box.getHeight());
        });
    }

    @Override
    public JComponent getComponent() {
        return box;
    }

    @Override
    public ItemList getItems() {
        return items;
    }

    @Override
    void pressKey(int keyCode) {
        if (keyCode == KeyEvent.VK_DOWN) {
            fireMenuAction();
        } else {
            super.pressKey(keyCode);
        }
    }

    @Override
    void updateComponent() {
        super.updateComponent();
        arrow.setEnabled(enabled);
        arrow.setToolTipText(button.getToolTipText());
        box.invalidate();
        if (!enabled || !visible) items.menu.setVisible(false);
    }

    @Override
    protected void leaveParent() {
        items.menu.setVisible(false);
        super.leaveParent();
    }

    private void fireMenuAction() {
        fire(new PeerEvent(MenuPeer.MENU_ACTION));
    }

    private void build() {
        // Any press outside closes a pop-up before the component under it is told. Such a press on the arrow must not
        // open it again.
        items = new ItemList(new JPopupMenu() {
            @Override
            protected void firePopupMenuWillBecomeInvisible() {
                super.firePopupMenuWillBecomeInvisible();
                justClosed = true;
                EventQueue.invokeLater(() -> justClosed = false);
            }
        });
        arrow = new ToolButton(0, () -> {
            if (!pressClosedMenu) fireMenuAction();
        });
        arrow.addMouseListener(new MouseAdapter() {
            @Override
            public void mousePressed(MouseEvent press) {
                pressClosedMenu = justClosed;
            }
        });
        arrow.setIcon(Look.scaled(new Arrow()));
        box = Box.createHorizontalBox();
        box.add(button);
        box.add(arrow);
    }

    private static final class Arrow implements Icon {
        private static final int ROWS = 3;

        @Override
        public void paintIcon(Component button, Graphics graphics, int x, int y) {
            graphics.setColor(UIManager.getColor(button.isEnabled() ? "controlText" : "controlShadow"));
            for (int row = 0; row < ROWS; ++row) graphics.fillRect(x + row, y + row, getIconWidth() - 2 * row, 1);
        }

        @Override
        public int getIconWidth() {
            return 2 * ROWS - 1;
        }

        @Override
        public int getIconHeight() {
            return ROWS;
        }
    }
}
