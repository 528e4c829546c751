package com.tavrin.qv.peer;

import com.tavrin.qv.types.QVRectangle;
import com.tavrin.qv.util.EventThread;
import com.tavrin.qv.util.Fonts;
import com.tavrin.qv.util.WaitingKeys;
import java.awt.Color;
import java.awt.EventQueue;
import java.awt.Font;
import java.awt.FontMetrics;
import java.awt.Rectangle;
import java.awt.event.KeyEvent;
import java.util.Arrays;
import javax.swing.Icon;
import javax.swing.JComponent;
import javax.swing.JLabel;
import javax.swing.SwingConstants;

/**
 * A control. This class keeps the properties as the library sent them, and a subclass for each style shows them. Values
 * that do not suit the style may arrive for a moment, and must do no harm. The other end is control_display_manager.cpp.
 *
 * <p>Public methods are called by the library; all others, and all fields, belong to the event thread.
 */
public abstract class AbstractUicontrolPeer extends InputPeer {
    static final int MARGIN = 3;  // pixels around the text in an Extent
    private static final int[] ALIGNMENTS = {SwingConstants.LEFT, SwingConstants.CENTER, SwingConstants.RIGHT};

    String[] strings = {};
    double[] value = {};
    double max = 1, min;
    double[] sliderStep = {0.01, 0.1};
    Color background, foreground;
    Font font;
    int alignment = SwingConstants.CENTER;
    Icon icon;
    private PeerEvent last;  // it brings a value, which counts more than one that the library set before it took the event

    AbstractUicontrolPeer() {
        super("UicontrolAction", "UicontrolUserAction", "UicontrolKey");
    }

    /** Makes the component and passes it to {@link #show}, unless the present one still suits the values. */
    abstract void build();

    /** The component that has the font and the colours. */
    abstract JComponent face();

    void showLook() {
        face().setBackground(background);
        face().setForeground(foreground);
        face().setFont(font);
    }

    void showStrings() {}

    /** Also Max, Min and SliderStep. */
    void showValue() {}

    void showListboxTop(int top) {}

    int shownListboxTop() {
        return 0;
    }

    double[] shownValue() {
        return null;
    }

    /** Null for a style whose strings the user cannot change. */
    String[] typedStrings() {
        return null;
    }

    /** Does what post(control, 'action') asks for. */
    void act(PostedInput input) {}

    final String firstString() {
        return strings.length > 0 ? strings[0] : "";
    }

    final boolean takesSeveral() {
        return !(max - min <= 1);
    }

    final void fireUserAction() {
        fire(event("UicontrolUserAction"));
    }

    final void fireAction() {
        fireUserAction();
        PeerEvent action = event("UicontrolAction");
        boolean isPressed = EventQueue.getCurrentEvent() instanceof KeyEvent key
                         && (key.getKeyCode() == KeyEvent.VK_ENTER || key.getKeyCode() == KeyEvent.VK_SPACE);
        fire(isPressed ? action.whenFinished(WaitingKeys.hold()) : action);
    }

    static IllegalArgumentException refusal(String expected) {
        return new IllegalArgumentException("This control takes " + expected + ".");
    }

    /** The posted numbers of strings, from 0; without any, those of the Value. */
    final int[] postedChoices(PostedInput input, boolean several) {
        double[] numbers = input.hasValue() ? input.numbers() : value;
        int[] rows = numbers == null ? null : rowsOf(numbers);
        if (rows == null || rows.length != numbers.length || (!several && rows.length != 1)) {
            throw refusal(several ? "the numbers of its strings" : "the number of one of its strings");
        }
        return rows;
    }

    /** Those of the numbers that name a string, counted from 0. */
    final int[] rowsOf(double[] numbers) {
        return Arrays.stream(numbers).filter(n -> n >= 1 && n <= strings.length && n == Math.floor(n))
            .mapToInt(n -> (int) n - 1).toArray();
    }

    @Override
    protected final void simulate(PostedInput input) {
        if (!input.is("action")) {
            super.simulate(input);
        } else if (isReachable()) {
            forgetLastPress();
            act(input);
        }
    }

    public void initializePeerProperty(double[] numbers, String[] texts, int[] pixels, int width, int height) {
        int taken = PeerEvent.countTaken();
        change(() -> {
            PackedProperties packed = new PackedProperties(
                numbers, "Position", "Visible", "Enable", "BackgroundColor", "ForegroundColor", "SliderStep",
                "HorizontalAlignment", "ListboxTop", "FontSize", "FontAngle", "FontWeight", "Max", "Min", "Value");
            background = packed.color("BackgroundColor");
            foreground = packed.color("ForegroundColor");
            sliderStep = packed.values("SliderStep");
            alignment = alignmentOf(packed.code("HorizontalAlignment"));
            font = Fonts.of(texts[0], packed.number("FontSize"), packed.code("FontAngle"), packed.code("FontWeight"));
            max = packed.number("Max");
            min = packed.number("Min");
            setValue(packed.values("Value"), taken);
            strings = Arrays.copyOfRange(texts, 2, texts.length);
            icon = PackedProperties.iconOf(pixels, width, height);

            build();
            showLook();
            showStrings();
            place(packed.values("Position"));
            showValue();
            showListboxTop(packed.code("ListboxTop"));
            applyEnable(packed.code("Enable"));
            applyTooltip(texts[1]);
            getComponent().setVisible(packed.isOn("Visible"));
        });
    }

    public void addControl(UIComponentParent parent, int index) {
        addComponent(parent, index);
    }

    public void removeControl() {
        removeComponent(null);
    }

    public void setControlPosition(double left, double lowerEdge, double width, double height) {
        setPosition(left, lowerEdge, width, height);
    }

    public void setControlEnable(int code) {
        setEnable(code);
    }

    public void setControlVisible(boolean visible) {
        setVisible(visible);
    }

    public void setControlTooltip(String text) {
        setTooltip(text);
    }

    public void setControlCData(int[] pixels, int width, int height) {
        changeLook(() -> icon = PackedProperties.iconOf(pixels, width, height));
    }

    public void setControlBackgroundColor(Color color) {
        changeLook(() -> background = color);
    }

    public void setControlForegroundColor(Color color) {
        changeLook(() -> foreground = color);
    }

    public void setControlFont(String family, double points, int angle, int weight) {
        changeLook(() -> font = Fonts.of(family, points, angle, weight));
    }

    public void setControlTextAlign(int code) {
        changeLook(() -> alignment = alignmentOf(code));
    }

    public void setControlString(String[] texts) {
        change(() -> {
            strings = texts;
            showStrings();
        });
    }

    public void setControlValue(double[] newValue, double newMax, double newMin) {
        int taken = PeerEvent.countTaken();
        change(() -> {
            setValue(newValue, taken);
            max = newMax;
            min = newMin;
            showValue();
        });
    }

    public void setControlSliderStep(double[] step) {
        change(() -> {
            sliderStep = step;
            showValue();
        });
    }

    public void setControlListboxTop(int top) {
        change(() -> showListboxTop(top));
    }

    public int getControlListboxTop() {
        return EventThread.query(this::shownListboxTop, 0);
    }

    public double[] getControlValue() {
        return EventThread.query(this::shownValue, null);
    }

    public String[] getControlString() {
        return EventThread.query(() -> typedStrings() != null ? typedStrings() : strings, null);
    }

    public QVRectangle getComponentBounds() {
        return EventThread.query(() -> {
            Rectangle place = wholePlace();
            return new QVRectangle(place.x, place.y, place.width, contentHeight(place.height));
        }, null);
    }

    public QVRectangle getControlExtent(boolean severalLines, String[] texts) {
        return EventThread.query(() -> extentOf(font, severalLines, texts), null);
    }

    public static QVRectangle getExtent(String family, double points, int angle, int weight, boolean severalLines,
                                        String[] texts) {
        return EventThread.query(() -> extentOf(Fonts.of(family, points, angle, weight), severalLines, texts), null);
    }

    /** One of SwingConstants for a code of HorizontalAlignment. */
    static int alignmentOf(int code) {
        return ALIGNMENTS[code];
    }

    private static QVRectangle extentOf(Font font, boolean severalLines, String[] texts) {
        FontMetrics metrics = new JLabel().getFontMetrics(font);
        int lines = severalLines ? texts.length : Math.min(texts.length, 1), width = 0;
        for (int i = 0; i < lines; ++i) width = Math.max(width, metrics.stringWidth(texts[i]));
        return new QVRectangle(0, 0, width + 2.0 * MARGIN, (double) lines * metrics.getHeight() + 2 * MARGIN);
    }

    private void changeLook(Runnable assignment) {
        change(() -> {
            assignment.run();
            if (face() == null) return;  // measuring the control for its first update may send a font
            showLook();
            getComponent().doLayout();
        });
    }

    private void setValue(double[] newValue, int taken) {
        if (last == null || last.isAmongFirst(taken)) value = newValue;
    }

    PeerEvent event(String name) {
        last = new PeerEvent(name).withControlState(shownValue(), typedStrings()).withSelectionType(getControlSelectionType());
        return last;
    }
}
