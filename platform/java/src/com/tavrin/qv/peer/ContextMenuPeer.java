package com.tavrin.qv.peer;

import com.tavrin.qv.util.EventThread;
import java.awt.Component;
import java.awt.GraphicsEnvironment;
import java.awt.Point;
import javax.swing.JPopupMenu;
import javax.swing.SwingUtilities;

/** A pop-up over a figure. It fires "MenuAction" when it closes, unless the library closed it. */
public final class ContextMenuPeer extends Peer implements BarEntryPeer.PopupHolder {
    // All fields belong to the event thread.
    private final OpeningDrag drag = new OpeningDrag();
    private ItemList items;
    private FigurePeer figure;
    private boolean moving;

    public ContextMenuPeer() {
        super(MenuPeer.MENU_ACTION);
        startFireCallback();
        change(() -> items = new ItemList(new JPopupMenu() {
            @Override
            protected void firePopupMenuWillBecomeInvisible() {
                super.firePopupMenuWillBecomeInvisible();
                drag.stop();
                if (!moving) fireClosed();
            }
        }));
    }

    public void addContextMenu(FigurePeer parent) {
        change(() -> figure = parent);
    }

    public void removeContextMenu(FigurePeer parent) {
        change(this::leaveParent);
    }

    /** Opens at that pixel of the screen. It is not posted as a change, since another menu that it closes must fire. */
    public void showContextMenu(int x, int y) {
        EventThread.post(() -> {
            if (GraphicsEnvironment.isHeadless()) return;
            moving = true;
            items.menu.setVisible(false);
            moving = false;
            if (figure == null || !figure.getChildArea().isShowing() || !items.hasVisibleItems()) {
                fireClosed();
                return;
            }
            figure.input.contextMenuOpens();
            Point point = new Point(x, y);
            SwingUtilities.convertPointFromScreen(point, figure.getChildArea());
            items.menu.show(figure.getChildArea(), point.x, point.y);
            drag.watchFrom(new Point(x, y));
        });
    }

    public void hideContextMenu() {
        change(() -> items.menu.setVisible(false));
    }

    @Override
    public Component getComponent() {
        return items.menu;
    }

    @Override
    public ItemList getItems() {
        return items;
    }

    @Override
    public boolean isWithinReach() {
        return figure != null;
    }

    @Override
    protected void leaveParent() {
        items.menu.setVisible(false);
        figure = null;
    }

    private void fireClosed() {
        fire(new PeerEvent(MenuPeer.MENU_ACTION));
    }
}
