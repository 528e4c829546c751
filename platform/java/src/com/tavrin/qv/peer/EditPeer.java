package com.tavrin.qv.peer;

import com.tavrin.qv.util.Fonts;
import com.tavrin.qv.util.KeyboardFocus;
import com.tavrin.qv.util.Texts;
import java.awt.EventQueue;
import java.awt.Insets;
import java.awt.Window;
import java.awt.event.FocusAdapter;
import java.awt.event.FocusEvent;
import java.awt.event.KeyEvent;
import javax.swing.JComponent;
import javax.swing.JScrollPane;
import javax.swing.JTextField;
import javax.swing.JTextPane;
import javax.swing.KeyStroke;
import javax.swing.SwingUtilities;
import javax.swing.UIManager;
import javax.swing.text.JTextComponent;

/**
 * An edit field; it has several lines when Max - Min > 1. Return confirms the text, with control in a field of several
 * lines, and so does leaving the field after a change.
 */
final class EditPeer extends AbstractUicontrolPeer {
    private static final String LINE_CONFIRMED = "ENTER", SEVERAL_LINES_CONFIRMED = "control ENTER";

    private JTextComponent field;
    private final FieldText text = new FieldText();
    private boolean isShowing;  // a text that the user has not typed
    private boolean isEntered;  // by Tab or the like, and nothing has been confirmed since

    @Override
    void build() {
        if (field != null && field instanceof JTextPane == takesSeveral()) return;
        if (takesSeveral()) {
            field = new JTextPane();
            field.setMargin(new Insets(1, 2, 1, 2));
            Texts.bind(field, SEVERAL_LINES_CONFIRMED, this::confirm);
            JScrollPane pane =
                new JScrollPane(field, JScrollPane.VERTICAL_SCROLLBAR_AS_NEEDED, JScrollPane.HORIZONTAL_SCROLLBAR_NEVER);
            pane.setBorder(UIManager.getBorder("TextPane.scrollBorder"));
            show(pane, field);
        } else {
            field = new JTextField();
            Texts.bind(field, LINE_CONFIRMED, this::confirm);
            show(field, field);
        }
        field.setText(text.shown());
        if (!Texts.of(field).equals(text.shown())) text.edit(0, Texts.of(field));  // a line takes no line ends
        Texts.onChange(field, this::edited);
        field.addFocusListener(new FocusAdapter() {
            /** A click puts the caret where it was, and a window that comes back leaves it there. */
            @Override
            public void focusGained(FocusEvent event) {
                if (KeyboardFocus.isLedByKey(event)) enterByKey();
            }

            @Override
            public void focusLost(FocusEvent event) {
                isEntered = false;
                confirmTyping();
            }
        });
    }

    @Override
    protected void beforeFocusRequest() {
        if (!field.isFocusOwner()) field.setCaretPosition(field.getDocument().getLength());
    }

    /** What is typed then takes the place of a line, as in other forms. */
    private void enterByKey() {
        isEntered = true;
        if (takesSeveral()) {
            field.setCaretPosition(field.getDocument().getLength());
        } else {
            field.selectAll();
        }
    }

    @Override
    JComponent face() {
        return field;
    }

    @Override
    void showLook() {
        super.showLook();
        if (field instanceof JTextPane) field.setFont(Fonts.forPane(font));
        field.setCaretColor(foreground);
        Texts.align(field, alignment);
    }

    @Override
    public void setControlString(String[] texts) {
        PeerEvent cause = PeerEvent.current();
        int taken = PeerEvent.countTaken();
        change(() -> {
            text.set(inField(texts), cause, taken);
            showText();
        });
    }

    @Override
    void showStrings() {
        text.update(inField(strings));
        showText();
    }

    private String inField(String[] lines) {
        return takesSeveral() ? String.join("\n", lines) : lines.length > 0 ? Texts.inOneLine(lines[0]) : "";
    }

    private void showText() {
        String before = Texts.of(field);
        if (!text.shown().equals(before)) {
            boolean isSelected = (isEntered || !before.isEmpty())
                              && field.getSelectionEnd() - field.getSelectionStart() == before.length();
            isShowing = true;
            Texts.show(field, text.shown());
            isShowing = false;
            Texts.align(field, alignment);
            field.setCaretPosition(getsKeyboardOfWindow() ? field.getDocument().getLength() : 0);
            if (isSelected) field.selectAll();
        }
        takeEarlierInput(() -> setTyping(text.isUnconfirmed()));
    }

    /** Also while the user is in another window: when he returns, he types on where he was. */
    private boolean getsKeyboardOfWindow() {
        Window window = SwingUtilities.getWindowAncestor(field);
        return window != null && window.getMostRecentFocusOwner() == field;
    }

    private void edited(int start) {
        if (isShowing) return;
        if (!(EventQueue.getCurrentEvent() instanceof KeyEvent)) followPointer();
        text.edit(start, Texts.of(field));
        setTyping(true);
    }

    /** What is pasted or dropped comes without a key. This event only has a place among the others. */
    private void followPointer() {
        PeerEvent mark = new PeerEvent("UicontrolEdit");
        text.follow(mark);
        fire(mark);
    }

    @Override
    String[] typedStrings() {
        return text.shown().split("\n", -1);
    }

    @Override
    protected void addConfirmedInput(PeerEvent event, KeyEvent key, boolean leadsOn) {
        String confirming = takesSeveral() ? SEVERAL_LINES_CONFIRMED : LINE_CONFIRMED;
        boolean confirms = KeyStroke.getKeyStrokeForEvent(key).equals(KeyStroke.getKeyStroke(confirming));
        if (confirms || (leadsOn && text.isUnconfirmed())) {
            text.send(event.withControlState(null, typedStrings()), false);
        } else {
            text.follow(event);
        }
    }

    @Override
    PeerEvent event(String name) {
        return text.send(super.event(name), true);
    }

    @Override
    void act(PostedInput input) {
        if (input.hasValue()) field.setText(Texts.postedText(input.value(), refusal("a text")));
        confirm();
    }

    @Override
    protected void confirmTyping() {
        if (text.isUnconfirmed()) confirm();
    }

    private void confirm() {
        isEntered = false;
        setTyping(false);
        fireAction();
    }
}
