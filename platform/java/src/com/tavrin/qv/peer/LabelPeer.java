package com.tavrin.qv.peer;

import java.awt.FontMetrics;
import java.awt.Graphics;
import java.awt.Graphics2D;
import java.util.ArrayList;
import java.util.List;
import javax.swing.JComponent;
import javax.swing.JPanel;
import javax.swing.SwingConstants;
import javax.swing.UIManager;
import javax.swing.plaf.basic.BasicGraphicsUtils;

/** Static text. It starts at the top, and a line that is too long is broken at its blanks. */
final class LabelPeer extends AbstractUicontrolPeer {
    private Label label;

    @Override
    void build() {
        if (label != null) return;
        label = new Label();
        label.setFocusable(false);
        show(label, label);
    }

    @Override
    JComponent face() {
        return label;
    }

    @Override
    void showLook() {
        super.showLook();
        label.repaint();
    }

    @Override
    void showStrings() {
        label.repaint();
    }

    private final class Label extends JPanel {
        @Override
        protected void paintComponent(Graphics graphics) {
            super.paintComponent(graphics);
            FontMetrics metrics = getFontMetrics(getFont());
            List<String> lines = new ArrayList<>();
            for (int i = 0; i < strings.length && !fills(lines, metrics); ++i) wrap(strings[i], metrics, lines);
            // Where the room is scarce the margin goes first, and a single line stays in the middle.
            int spare = getHeight() - lines.size() * metrics.getHeight();
            int baseline = Math.min(MARGIN, lines.size() == 1 ? spare / 2 : Math.max(spare / 2, 0)) + metrics.getAscent();
            graphics.setColor(isEnabled() ? getForeground() : UIManager.getColor("Label.disabledForeground"));
            for (String line : lines) {
                int room = getWidth() - metrics.stringWidth(line);
                int left = alignment == SwingConstants.LEFT ? 0 : alignment == SwingConstants.RIGHT ? room : room / 2;
                BasicGraphicsUtils.drawString(this, (Graphics2D) graphics, line, Math.max(left, 0), baseline);
                baseline += metrics.getHeight();
            }
        }

        private boolean fills(List<String> lines, FontMetrics metrics) {
            return lines.size() * metrics.getHeight() > getHeight();
        }

        /** A word that is too long by itself keeps its line. */
        private void wrap(String text, FontMetrics metrics, List<String> lines) {
            int start = 0, end = -1;  // of the line so far
            while (end < text.length() && !fills(lines, metrics)) {
                int blank = text.indexOf(' ', end + 1), next = blank < 0 ? text.length() : blank;
                boolean addsWord = next > end + 1;
                if (addsWord && end > start && metrics.stringWidth(text.substring(start, next)) > getWidth()) {
                    lines.add(text.substring(start, end).stripTrailing());
                    start = end + 1;
                }
                end = next;
            }
            lines.add(text.substring(start, Math.max(start, end)));
        }
    }
}
