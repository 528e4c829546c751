package com.tavrin.qv.peer;

import java.awt.event.AdjustmentEvent;
import javax.swing.JComponent;
import javax.swing.JScrollBar;
import javax.swing.KeyStroke;
import javax.swing.UIManager;

/** A slider: a scroll bar that lies along the longer side of its rectangle. An upright one has Max at the top. */
final class SliderPeer extends AbstractUicontrolPeer {
    private static final double LARGEST_POSITION = 1 << 30;
    private static final double LARGEST_PAGE = 1e6;  // a thumb that fills its trough whatever the size
    // Towards Max, towards Min, and the action of the bar, which counts along the screen
    private static final String[][] KEYS = {{"UP", "DOWN", "UnitIncrement"},       {"RIGHT", "LEFT", "UnitIncrement"},
                                            {"KP_UP", "KP_DOWN", "UnitIncrement"}, {"KP_RIGHT", "KP_LEFT", "UnitIncrement"},
                                            {"PAGE_UP", "PAGE_DOWN", "BlockIncrement"}};

    private JScrollBar bar;
    // A line step is a whole number of the bar's units, so that steps add up without an error.
    private double lines;
    private int line, last;
    private int reported;  // the bar's value in the last event
    private boolean hasMoved;

    @Override
    void build() {
        if (bar != null) return;
        bar = new JScrollBar(JScrollBar.HORIZONTAL) {
            @Override
            public void setBounds(int x, int y, int width, int height) {
                super.setBounds(x, y, width, height);
                turn(width > height ? HORIZONTAL : VERTICAL);
            }
        };
        bar.setRequestFocusEnabled(true);
        bar.setBorder(UIManager.getBorder("ScrollPane.border"));
        bar.addAdjustmentListener(this::adjusted);
        bindKeys();
        show(bar, bar);
    }

    @Override
    JComponent face() {
        return bar;
    }

    @Override
    void showValue() {
        double pageStep = Math.min(sliderStep[1], LARGEST_PAGE);
        double lineStep = Math.max(sliderStep[0], (1 + pageStep) / (LARGEST_POSITION - 2));
        lines = 1 / lineStep;
        line = Math.max((int) (LARGEST_POSITION / (lines + pageStep / lineStep + 1)), 1);
        last = (int) (lines * line);
        int page = Math.max((int) Math.round(pageStep / lineStep * line), 1);
        bar.setUnitIncrement(line);
        bar.setBlockIncrement(page);
        reported = mirrored(positionOf(value.length > 0 ? value[0] : min));
        bar.setValues(reported, page, 0, last + page);
    }

    @Override
    double[] shownValue() {
        int position = mirrored(bar.getValue());
        if (position >= last) return new double[] {max};
        double at = (max - min) * (position / (double) line) / lines + min;
        if (!Double.isFinite(at)) at = min * (1 - position / (double) last) + max * (position / (double) last);
        return new double[] {Math.max(min, Math.min(at, max))};
    }

    /** Without a value it goes one line step towards Max. */
    @Override
    void act(PostedInput input) {
        double[] wanted = input.numbers();
        if (input.hasValue() && (wanted == null || wanted.length == 0 || Double.isNaN(wanted[0]))) throw refusal("a number");
        int target = mirrored(wanted != null ? positionOf(wanted[0]) : Math.min(mirrored(bar.getValue()) + line, last));
        if (target == bar.getValue()) fireAction();
        bar.setValue(target);
    }

    /** A drag reports each move, and is one action when it ends. */
    private void adjusted(AdjustmentEvent event) {
        if (event.getValue() != reported) {
            reported = event.getValue();
            value = shownValue();
            hasMoved = true;
            if (event.getValueIsAdjusting()) fireUserAction();
        }
        if (!hasMoved || event.getValueIsAdjusting()) return;
        hasMoved = false;
        fireAction();
    }

    private void turn(int orientation) {
        if (bar == null || orientation == bar.getOrientation()) return;
        bar.setOrientation(orientation);
        bindKeys();
        showValue();
    }

    private void bindKeys() {
        boolean upright = bar.getOrientation() == JScrollBar.VERTICAL;
        for (String[] keys : KEYS) {
            bar.getInputMap().put(KeyStroke.getKeyStroke(keys[0]), (upright ? "negative" : "positive") + keys[2]);
            bar.getInputMap().put(KeyStroke.getKeyStroke(keys[1]), (upright ? "positive" : "negative") + keys[2]);
        }
    }

    private int positionOf(double at) {
        double fraction = (at / 2 - min / 2) / (max / 2 - min / 2);  // halves, because max - min may be infinite
        return (int) Math.max(0, Math.min(Math.round(fraction * lines * line), last));
    }

    /** From a position, counted from Min, to the bar's value, and back. */
    private int mirrored(int position) {
        return bar.getOrientation() == JScrollBar.VERTICAL ? last - position : position;
    }
}
