package com.tavrin.qv.peer;

import com.tavrin.qv.util.Look;
import com.tavrin.qv.util.Texts;
import java.awt.Point;
import java.awt.event.MouseAdapter;
import java.awt.event.MouseEvent;
import java.util.Arrays;
import javax.swing.JComponent;
import javax.swing.JList;
import javax.swing.JScrollPane;
import javax.swing.JViewport;
import javax.swing.ListSelectionModel;
import javax.swing.SwingUtilities;

/** A list box; it takes several choices when Max - Min > 1. Each click is an action, also on a row that is chosen. */
final class ListBoxPeer extends AbstractUicontrolPeer {
    private JList<String> list;
    private JScrollPane pane;
    private boolean isPressed;

    @Override
    void build() {
        if (list != null) return;
        list = new JList<>();
        Look.plainText((JComponent) list.getCellRenderer());
        list.addListSelectionListener(event -> {
            if (isChanging() || isPressed || event.getValueIsAdjusting()) return;
            if (!Arrays.equals(shownValue(), value)) choose();  // with a key
        });
        list.addMouseListener(new MouseAdapter() {
            @Override
            public void mousePressed(MouseEvent event) {
                isPressed |= SwingUtilities.isLeftMouseButton(event);
            }

            @Override
            public void mouseReleased(MouseEvent event) {
                if (!SwingUtilities.isLeftMouseButton(event)) return;
                isPressed = false;
                if (strings.length > 0) choose();
            }
        });
        pane = new JScrollPane(list) {
            @Override
            public int getHorizontalScrollBarPolicy() {  // in a low list the bar would hide the rows
                return getHeight() < 3 * list.getFixedCellHeight() ? HORIZONTAL_SCROLLBAR_NEVER : HORIZONTAL_SCROLLBAR_AS_NEEDED;
            }
        };
        show(pane, list);
    }

    @Override
    JComponent face() {
        return list;
    }

    @Override
    void showLook() {
        int top = shownListboxTop();
        super.showLook();
        list.setFixedCellHeight(list.getFontMetrics(font).getHeight() + 2);
        showListboxTop(top);
    }

    @Override
    void showStrings() {
        int top = shownListboxTop();
        list.setListData(Arrays.stream(strings).map(Texts::inOneLine).toArray(String[]::new));
        select(rowsOf(value));
        showListboxTop(top);
    }

    /** A new choice is scrolled into view. */
    @Override
    void showValue() {
        int[] before = list.getSelectedIndices();
        select(rowsOf(value));
        if (list.isSelectionEmpty() || Arrays.equals(before, list.getSelectedIndices())) return;
        PrintImage.layOut(pane);
        list.ensureIndexIsVisible(list.getMinSelectionIndex());
    }

    @Override
    void showListboxTop(int top) {
        if (top < 1) return;
        PrintImage.layOut(pane);
        JViewport viewport = pane.getViewport();
        long wanted = (top - 1L) * list.getFixedCellHeight();
        int lowest = Math.max(list.getHeight() - viewport.getHeight(), 0);
        viewport.setViewPosition(new Point(viewport.getViewPosition().x, (int) Math.min(wanted, lowest)));
    }

    /** The first row of which at least half is seen. */
    @Override
    int shownListboxTop() {
        int rowHeight = list.getFixedCellHeight();
        if (rowHeight <= 0 || strings.length == 0) return 0;
        return Math.min((pane.getViewport().getViewPosition().y + rowHeight / 2) / rowHeight + 1, strings.length);
    }

    @Override
    double[] shownValue() {
        return Arrays.stream(list.getSelectedIndices()).mapToDouble(row -> row + 1).toArray();
    }

    @Override
    void act(PostedInput input) {
        int[] rows = postedChoices(input, takesSeveral());
        isPressed = true;
        list.setSelectedIndices(rows);
        isPressed = false;
        choose();
    }

    private void select(int[] rows) {
        list.setSelectionMode(takesSeveral() ? ListSelectionModel.MULTIPLE_INTERVAL_SELECTION
                                             : ListSelectionModel.SINGLE_SELECTION);
        list.setSelectedIndices(rows);
    }

    /** A list of one choice cannot be left without it, which would make its Value invalid. */
    private void choose() {
        if (list.isSelectionEmpty() && !takesSeveral()) {
            list.setSelectedIndices(rowsOf(value));
        } else {
            value = shownValue();
            fireAction();
        }
    }
}
