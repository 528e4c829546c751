package com.tavrin.qv.peer;

import javax.swing.AbstractButton;
import javax.swing.Icon;
import javax.swing.JComponent;

/**
 * What the four tools share. In a tool bar a tool is a button. In the drop-down of a split tool it is a menu item, with
 * its tool tip as the label.
 */
abstract class AbstractToolPeer extends BarEntryPeer {
    static final String CLICKED = "ToolbuttonClicked";

    enum Kind { PUSH, TOGGLE }

    private final Kind kind;
    // These belong to the event thread.
    AbstractButton button;
    private Icon icon;
    private String tooltip = "";
    private boolean state;

    AbstractToolPeer(Kind kind, String... eventNames) {
        super(eventNames);
        this.kind = kind;
        change(() -> button = newButton());
    }

    public void initializePeerProperty(double[] numbers, String[] texts, int[] pixels, int width, int height) {
        PackedProperties packed = kind == Kind.TOGGLE
            ? new PackedProperties(numbers, "Enable", "Separator", "State", "Visible")
            : new PackedProperties(numbers, "Enable", "Separator", "Visible");
        changeLook(() -> {
            enabled = packed.isOn("Enable");
            hasSeparator = packed.isOn("Separator");
            state = kind == Kind.TOGGLE && packed.isOn("State");
            visible = packed.isOn("Visible");
            tooltip = texts[0];
            icon = PackedProperties.iconOf(pixels, width, height);
        });
    }

    public void addToolbutton(ToolbarPeer toolbar) {
        placeIn(toolbar);
    }

    public void removeToolbutton(ToolbarPeer toolbar) {
        change(this::leaveParent);
    }

    public void setCData(int[] pixels, int width, int height) {
        changeLook(() -> icon = PackedProperties.iconOf(pixels, width, height));
    }

    public void setTooltipString(String text) {
        changeLook(() -> tooltip = text);
    }

    /** Only toggle tools are sent one. */
    public void setState(boolean on) {
        changeLook(() -> state = on);
    }

    @Override
    public JComponent getComponent() {
        return button;
    }

    /** Appends the tool, with the kind of component that suits the holder. */
    final void placeIn(Holder newHolder) {
        change(() -> {
            moveTo(null, LAST);
            boolean inBar = newHolder == null || newHolder instanceof ToolbarPeer;
            if (inBar != (button instanceof ToolButton)) button = inBar ? newButton() : MenuItems.newItem(this::clicked);
            moveTo(newHolder, LAST);
        });
    }

    @Override
    void activate() {
        click(button);
    }

    @Override
    void updateComponent() {
        button.setEnabled(enabled);
        if (button instanceof ToolButton) {
            button.setIcon(icon);
            button.setSelected(state);
            button.setToolTipText(tooltip.isEmpty() ? null : tooltip);
        } else {
            button.setIcon(MenuItems.markOf(state, icon));
            button.setText(tooltip);
        }
    }

    private ToolButton newButton() {
        return new ToolButton(ToolButton.LEAST_SIZE, this::clicked);
    }

    private void clicked() {
        state = kind == Kind.TOGGLE && !state;
        updateComponent();
        fire(new PeerEvent(CLICKED).withState(state));
    }
}
