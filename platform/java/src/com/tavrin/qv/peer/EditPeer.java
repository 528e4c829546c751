package com.tavrin.qv.peer;

import com.tavrin.qv.util.Fonts;
import com.tavrin.qv.util.KeyboardFocus;
import com.tavrin.qv.util.Texts;
import java.awt.Insets;
import java.awt.event.FocusAdapter;
import java.awt.event.FocusEvent;
import java.awt.event.KeyEvent;
import javax.swing.JComponent;
import javax.swing.JScrollPane;
import javax.swing.JTextField;
import javax.swing.JTextPane;
import javax.swing.KeyStroke;
import javax.swing.UIManager;
import javax.swing.text.JTextComponent;

/**
 * An edit field; it has several lines when Max - Min > 1. Return confirms the text, with control in a field of several
 * lines, and so does leaving the field after a change.
 */
final class EditPeer extends AbstractUicontrolPeer {
    private static final String LINE_CONFIRMED = "ENTER", SEVERAL_LINES_CONFIRMED = "control ENTER";

    private JTextComponent field;
    private String confirmed = "";
    private final TypedAhead typedAhead = new TypedAhead();
    private String sentWithKey;  // the callbacks of the key that confirmed it may have set another String since

    @Override
    void build() {
        if (field != null && field instanceof JTextPane == takesSeveral()) return;
        String typed = field == null ? "" : Texts.of(field);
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
        field.setText(typed);
        Texts.onChange(field, () -> setTyping(true));
        field.addFocusListener(new FocusAdapter() {
            /** A click puts the caret where it was, and a window that comes back leaves it there. */
            @Override
            public void focusGained(FocusEvent event) {
                if (KeyboardFocus.isLedByKey(event)) enterByKey();
            }

            @Override
            public void focusLost(FocusEvent event) {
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
    void showStrings() {
        String text = field instanceof JTextPane ? String.join("\n", strings) : firstString(), before = Texts.of(field);
        if (!text.equals(before)) {
            Texts.show(field, text);
            Texts.align(field, alignment);
        }
        String shown = Texts.of(field);  // a single line has no line ends
        TypedAhead.Result result = typedAhead.follow(shown, before);
        if (!result.shown().equals(shown)) Texts.show(field, result.shown());
        if (!result.shown().equals(before)) field.setCaretPosition(field.isFocusOwner() ? result.shown().length() : 0);
        confirmed = result.sent();
        sentWithKey = null;
        takeEarlierInput(() -> setTyping(hasTyping()));
    }

    @Override
    String[] typedStrings() {
        return Texts.of(field).split("\n", -1);
    }

    @Override
    String[] unsentStrings() {
        return Texts.of(field).equals(sentWithKey) ? null : typedStrings();
    }

    @Override
    protected void addConfirmedInput(PeerEvent event, KeyEvent key, boolean leadsOn) {
        String confirming = takesSeveral() ? SEVERAL_LINES_CONFIRMED : LINE_CONFIRMED;
        boolean confirms = KeyStroke.getKeyStrokeForEvent(key).equals(KeyStroke.getKeyStroke(confirming));
        if (!confirms && !(hasTyping() && leadsOn)) return;
        sentWithKey = Texts.of(field);
        event.withControlState(null, typedStrings());
        typedAhead.addTo(event, sentWithKey, true);
    }

    @Override
    PeerEvent event(String name) {
        return typedAhead.addTo(super.event(name), Texts.of(field), unsentStrings() != null);
    }

    @Override
    void act(PostedInput input) {
        if (input.hasValue()) field.setText(Texts.postedText(input.value(), refusal("a text")));
        confirm();
    }

    @Override
    boolean hasTyping() {
        return field != null && !Texts.of(field).equals(confirmed);
    }

    @Override
    protected void confirmTyping() {
        if (hasTyping()) confirm();
    }

    private void confirm() {
        confirmed = Texts.of(field);
        strings = typedStrings();
        setTyping(false);
        fireAction();
        sentWithKey = null;
    }
}
