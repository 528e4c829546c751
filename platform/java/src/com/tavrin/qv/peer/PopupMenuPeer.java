package com.tavrin.qv.peer;

import com.tavrin.qv.util.Look;
import com.tavrin.qv.util.Texts;
import java.util.Arrays;
import javax.swing.DefaultComboBoxModel;
import javax.swing.JComboBox;
import javax.swing.JComponent;

/** The style 'popupmenu': a drop-down list, which is only as high as its font needs. */
final class PopupMenuPeer extends AbstractUicontrolPeer {
    private static final int MOST_ROWS = 20;  // of the open list; more are scrolled

    /** Equal only to itself: the box finds its choice with equals, and two strings may be the same. */
    private static final class Choice {
        private final String text;

        Choice(String text) {
            this.text = Texts.inOneLine(text);
        }

        @Override
        public String toString() {
            return text.isEmpty() ? " " : text;  // an empty row would have no height
        }
    }

    private JComboBox<Choice> box;
    private boolean isBrowsing;  // what the box shows is no choice yet

    @Override
    void build() {
        if (box != null) return;
        box = new JComboBox<>() {
            /** In the open list a letter only finds a row, as the arrow keys do. */
            @Override
            public boolean selectWithKeyChar(char letter) {
                isBrowsing = isPopupVisible();
                boolean isFound = super.selectWithKeyChar(letter);
                isBrowsing = false;
                return isFound;
            }

            @Override
            public void firePopupMenuWillBecomeInvisible() {
                super.firePopupMenuWillBecomeInvisible();
                isBrowsing = true;
                showValue();  // what was found by a letter and not chosen
                isBrowsing = false;
            }
        };
        Look.plainText((JComponent) box.getRenderer());
        box.setMaximumRowCount(MOST_ROWS);
        box.addActionListener(event -> {
            if (box.getSelectedIndex() < 0 || isChanging() || isBrowsing) return;
            value = shownValue();
            fireAction();
        });
        show(box, box);
    }

    @Override
    JComponent face() {
        return box;
    }

    @Override
    protected int contentHeight(int available) {
        return font == null ? available : Math.min(available, box.getFontMetrics(font).getHeight() + 2 * MARGIN + 2);
    }

    @Override
    void showStrings() {
        box.setModel(new DefaultComboBoxModel<>(Arrays.stream(strings).map(Choice::new).toArray(Choice[]::new)));
        showValue();
    }

    @Override
    void showValue() {
        int[] rows = rowsOf(value);
        box.setSelectedIndex(rows.length > 0 ? rows[0] : -1);
    }

    @Override
    double[] shownValue() {
        return new double[] {box.getSelectedIndex() + 1};
    }

    @Override
    void act(PostedInput input) {
        box.setSelectedIndex(postedChoices(input, false)[0]);
    }
}
