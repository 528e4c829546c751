package com.tavrin.qv.peer;

import javax.swing.JButton;
import javax.swing.JCheckBox;
import javax.swing.JRadioButton;
import javax.swing.JToggleButton;

/** Makes the peer for a control's Style. */
public final class UicontrolBuilder {
    /** In the order of UicontrolStyle in control_display_manager.h. */
    private enum Style { PUSHBUTTON, SLIDER, RADIOBUTTON, CHECKBOX, EDIT, TEXT, FRAME, POPUPMENU, LISTBOX, TOGGLEBUTTON }

    private UicontrolBuilder() {}

    public static AbstractUicontrolPeer createControl(int style) {
        return switch (Style.values()[style]) {
            case PUSHBUTTON -> new ButtonPeer(JButton::new);
            case TOGGLEBUTTON -> new ButtonPeer(JToggleButton::new);
            case RADIOBUTTON -> new ButtonPeer(JRadioButton::new);
            case CHECKBOX -> new ButtonPeer(JCheckBox::new);
            case SLIDER -> new SliderPeer();
            case EDIT -> new EditPeer();
            case TEXT -> new LabelPeer();
            case FRAME -> new FrameControlPeer();
            case POPUPMENU -> new PopupMenuPeer();
            case LISTBOX -> new ListBoxPeer();
        };
    }
}
