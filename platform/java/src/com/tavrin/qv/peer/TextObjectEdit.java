package com.tavrin.qv.peer;

import com.tavrin.qv.util.EventThread;
import com.tavrin.qv.util.Fonts;
import com.tavrin.qv.util.Texts;
import java.awt.Color;
import java.awt.Component;
import java.awt.FontMetrics;
import java.awt.KeyboardFocusManager;
import java.awt.Rectangle;
import java.awt.event.FocusEvent;
import java.awt.event.FocusListener;
import java.awt.event.KeyEvent;
import java.util.ArrayList;
import java.util.List;
import javax.swing.BorderFactory;
import javax.swing.JComponent;
import javax.swing.JTextPane;
import javax.swing.SwingConstants;

/**
 * The field that lies over a text of a figure while it is edited. It grows with what is typed, around the text's anchor.
 * Leaving it, Escape, or control and Return ends the edit. The other end is text_edit_view.cpp.
 */
public final class TextObjectEdit extends ComponentPeer {
    private static final int SIDE_MARGIN = 2, BORDER = 1, CARET = 2;  // pixels
    private static final int MIDDLE = 2;  // of the vertical alignments; those before it are at the top

    // All fields belong to the event thread.
    private JTextPane field;
    private Rectangle textBounds = new Rectangle();
    private int alignment = SwingConstants.LEFT, verticalAlignment;
    private final List<KeyEvent> heldKeys = new ArrayList<>();
    private boolean hasEnded;     // the library hides the field only later
    private boolean hasHadFocus;  // since it was shown: the loss of the focus arrives late, perhaps in the next edit

    public TextObjectEdit() {
        super("UicontrolAction");
        change(this::build);
    }

    @Override
    public JComponent getComponent() {
        return field;
    }

    public void addControl(UIComponentParent parent, int index) {
        addComponent(parent, index);
    }

    public void removeControl() {
        removeComponent(null);
    }

    /** What is typed on the canvas from now on waits until the field takes the keyboard. */
    public void holdKeys() {
        EventThread.query(() -> {
            if (field.getParent() instanceof FigureCanvas canvas) canvas.sendKeysTo(heldKeys::add);
            return null;
        }, null);
    }

    public void EXTERNAL_RequestControlFocus() {
        change(() -> takeEarlierInput(() -> {
            if (field.getParent() instanceof FigureCanvas canvas)
                canvas.sendKeysTo(key -> type(key, field));  // until the focus arrives
            typeHeldKeys();
        }));
        requestFocus();
        change(() -> hasHadFocus |= field.isFocusOwner());
    }

    /** What is typed after the key that ends the edit is the figure's. */
    @Override
    protected Component getFocusTarget() {
        return hasEnded && field.getParent() != null ? field.getParent() : field;
    }

    private void typeHeldKeys() {
        heldKeys.forEach(key -> type(key, getFocusTarget()));
        heldKeys.clear();
    }

    private static void type(KeyEvent key, Component target) {
        key.setSource(target);
        KeyboardFocusManager.getCurrentKeyboardFocusManager().redispatchEvent(target, key);
    }

    public void setControlString(String[] lines) {
        change(() -> field.setText(String.join("\n", lines)));
    }

    public String[] getControlString() {
        return EventThread.queryInAnyCase(this::lines, null);
    }

    public void setControlBackgroundColor(Color color) {
        change(() -> field.setBackground(color));
    }

    public void setControlForegroundColor(Color color) {
        change(() -> {
            field.setForeground(color);
            field.setCaretColor(color);
        });
    }

    public void setControlFont(String family, double points, int angle, int weight) {
        change(() -> field.setFont(Fonts.forPane(Fonts.of(family, points, angle, weight))));
    }

    public void setControlTextAlign(int code) {
        change(() -> {
            alignment = AbstractUicontrolPeer.alignmentOf(code);
            Texts.align(field, alignment);
        });
    }

    public void setControlTextVertAlign(int code) {
        change(() -> verticalAlignment = code);
    }

    public void setControlPosition(double left, double lowerEdge, double width, double height) {
        change(() -> {
            textBounds = ChildArea.boundsOf(left, lowerEdge, width, height);
            fit();
        });
    }

    public void EXTERNAL_SetPosition(double left, double lowerEdge, double width, double height) {
        setControlPosition(left, lowerEdge, width, height);
    }

    public void setControlVisible(boolean visible) {
        change(() -> {
            if (visible == field.isVisible()) return;
            hasHadFocus = false;
            hasEnded = !visible;
            if (field.getParent() instanceof FigureCanvas canvas) {
                if (visible) canvas.setComponentZOrder(field, 0);
                canvas.sendKeysTo(null);
                typeHeldKeys();  // the edit has ended before it could take them
                if (field.isFocusOwner()) canvas.requestFocusInWindow();
            }
            field.setVisible(visible);
        });
    }

    @Override
    protected void simulate(PostedInput input) {
        if (input.is("key")) {
            input.typeInto(getFocusTarget());
            return;
        }
        if (!input.is("action")) throw input.unknownKind();
        if (input.hasValue()) {
            field.setText(Texts.postedText(input.value(), new IllegalArgumentException("An edited text takes a text.")));
        }
        end();
    }

    private void build() {
        field = new JTextPane();
        field.setVisible(false);
        field.setBackground(null);  // the figure's, until a text brings its own
        field.setBorder(BorderFactory.createCompoundBorder(BorderFactory.createLineBorder(Color.GRAY, BORDER),
                                                           BorderFactory.createEmptyBorder(0, SIDE_MARGIN, 0, 0)));
        Texts.bind(field, "ESCAPE", this::end);
        Texts.bind(field, "control ENTER", this::end);
        Texts.onChange(field, start -> fit());
        field.addFocusListener(new FocusListener() {
            @Override
            public void focusGained(FocusEvent event) {
                hasHadFocus = true;
                if (field.getParent() instanceof FigureCanvas canvas) canvas.sendKeysTo(null);
            }

            /** A press on the canvas ends the edit in the library, and may start the next one before this arrives. */
            @Override
            public void focusLost(FocusEvent event) {
                if (hasHadFocus && !event.isTemporary() && event.getOppositeComponent() != field.getParent()) end();
            }
        });
    }

    private String[] lines() {
        return field.getText().split("\n", -1);
    }

    private void fit() {
        FontMetrics metrics = field.getFontMetrics(field.getFont());
        String[] lines = lines();
        int width = 0, height = lines.length * metrics.getHeight();
        for (String line : lines) width = Math.max(width, metrics.stringWidth(line));
        int spareWidth = textBounds.width - width, spareHeight = textBounds.height - height;
        int left = alignment == SwingConstants.LEFT ? 0 : alignment == SwingConstants.RIGHT ? spareWidth : spareWidth / 2;
        int top = verticalAlignment < MIDDLE ? 0 : verticalAlignment > MIDDLE ? spareHeight : spareHeight / 2;
        int y = textBounds.y + top - BORDER, rows = height + 2 * BORDER;
        if (field.getParent() != null) y = Math.max(Math.min(y, field.getParent().getHeight() - rows), 0);  // near an edge
        field.setBounds(textBounds.x + left - SIDE_MARGIN - BORDER, y, width + 2 * (SIDE_MARGIN + BORDER) + CARET, rows);
    }

    private void end() {
        if (!field.isVisible()) return;
        fire(new PeerEvent("UicontrolAction").withControlState(null, lines()));
        hasEnded = true;
        if (!(field.getParent() instanceof FigureCanvas canvas)) return;
        canvas.sendKeysTo(null);
        if (field.isFocusOwner()) canvas.requestFocusInWindow();
    }
}
