package com.tavrin.qv.peer;

import com.tavrin.qv.util.FlatButton;
import com.tavrin.qv.util.Look;
import java.awt.event.MouseAdapter;
import java.awt.event.MouseEvent;
import java.util.function.Supplier;
import javax.swing.AbstractButton;
import javax.swing.BorderFactory;
import javax.swing.JButton;
import javax.swing.JCheckBox;
import javax.swing.JComponent;
import javax.swing.JRadioButton;
import javax.swing.SwingConstants;
import javax.swing.SwingUtilities;

/** Push buttons, toggle buttons, radio buttons and check boxes. They show their first string. */
final class ButtonPeer extends AbstractUicontrolPeer {
    private final Supplier<AbstractButton> maker;
    private AbstractButton button;
    private boolean isPressed;  // by the pointer, and the click is not over

    ButtonPeer(Supplier<AbstractButton> maker) {
        this.maker = maker;
    }

    @Override
    void build() {
        if (button != null) return;
        button = Look.plainText(maker.get());
        if (hasMark()) {
            button.setBorder(BorderFactory.createEmptyBorder(0, 1, 0, 0));
        } else {
            button.setUI(new FlatButton());
            button.setHorizontalTextPosition(SwingConstants.CENTER);  // the text lies over the picture
        }
        button.addActionListener(event -> {
            isPressed = false;
            value = new double[] {button.isSelected() ? max : min};
            fireAction();
        });
        button.addMouseListener(new LostPress());
        show(button, button);
    }

    @Override
    JComponent face() {
        return button;
    }

    /** The text of a radio button or a check box always starts at its mark. */
    @Override
    void showLook() {
        super.showLook();
        button.setHorizontalAlignment(hasMark() ? SwingConstants.LEFT : alignment);
        button.setIcon(icon);
    }

    @Override
    void showStrings() {
        button.setText(firstString());
    }

    @Override
    void showValue() {
        if (!isPushButton()) button.setSelected(value.length > 0 && value[0] == max && max != min);
    }

    @Override
    double[] shownValue() {
        return new double[] {isPushButton() || button.isSelected() ? 1 : 0};
    }

    /** Without a value a toggle changes over. One that has the value already is left alone. */
    @Override
    void act(PostedInput input) {
        if (input.hasValue() && !isPushButton()) {
            double[] wanted = input.numbers();
            if (wanted == null || wanted.length == 0 || (wanted[0] != min && wanted[0] != max)) {
                throw refusal("its Min or its Max");
            }
            if ((wanted[0] == max) == button.isSelected()) return;
        }
        button.doClick(0);
    }

    /**
     * A press confirms what was typed before, which may open a modal figure. Swing then forgets the press, because the
     * button loses the keyboard and the pointer.
     */
    private final class LostPress extends MouseAdapter {
        @Override
        public void mousePressed(MouseEvent event) {
            isPressed = SwingUtilities.isLeftMouseButton(event);
        }

        /** Comes after Swing's own listener. */
        @Override
        public void mouseReleased(MouseEvent event) {
            if (isPressed && button.contains(event.getPoint())) button.doClick(0);
            isPressed = false;
        }
    }

    private boolean isPushButton() {
        return button instanceof JButton;
    }

    private boolean hasMark() {
        return button instanceof JCheckBox || button instanceof JRadioButton;
    }
}
