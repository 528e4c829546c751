package com.tavrin.qv.peer;

import com.tavrin.qv.util.Fonts;
import com.tavrin.qv.util.Texts;
import java.awt.Insets;
import java.awt.event.FocusAdapter;
import java.awt.event.FocusEvent;
import javax.swing.JComponent;
import javax.swing.JScrollPane;
import javax.swing.JTextField;
import javax.swing.JTextPane;
import javax.swing.UIManager;
import javax.swing.text.JTextComponent;

/**
 * An edit field; it has several lines when Max - Min > 1. Return confirms the text, with control in a field of several
 * lines, and so does leaving the field after a change.
 */
final class EditPeer extends AbstractUicontrolPeer {
    private JTextComponent field;
    private String confirmed = "";

    @Override
    void build() {
        if (field != null && field instanceof JTextPane == takesSeveral()) return;
        String typed = field == null ? "" : Texts.of(field);
        if (takesSeveral()) {
            field = new JTextPane();
            field.setMargin(new Insets(1, 2, 1, 2));
            Texts.bind(field, "control ENTER", this::confirm);
            JScrollPane pane =
                new JScrollPane(field, JScrollPane.VERTICAL_SCROLLBAR_AS_NEEDED, JScrollPane.HORIZONTAL_SCROLLBAR_NEVER);
            pane.setBorder(UIManager.getBorder("TextPane.scrollBorder"));
            show(pane, field);
        } else {
            field = new JTextField();
            Texts.bind(field, "ENTER", this::confirm);
            show(field, field);
        }
        field.setText(typed);
        Texts.onChange(field, () -> setTyping(true));
        field.addFocusListener(new FocusAdapter() {
            @Override
            public void focusLost(FocusEvent event) {
                confirmTyping();
            }
        });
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
        String text = field instanceof JTextPane ? String.join("\n", strings) : firstString();
        if (!text.equals(Texts.of(field))) {
            Texts.show(field, text);
            Texts.align(field, alignment);
            field.setCaretPosition(field.isFocusOwner() ? field.getDocument().getLength() : 0);
        }
        confirmed = Texts.of(field);
        setTyping(false);
    }

    @Override
    String[] typedStrings() {
        return Texts.of(field).split("\n", -1);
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
    }
}
