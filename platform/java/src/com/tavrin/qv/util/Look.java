package com.tavrin.qv.util;

import java.awt.Color;
import java.awt.Component;
import java.awt.Font;
import java.awt.Graphics;
import java.awt.Graphics2D;
import java.awt.RenderingHints;
import javax.swing.Icon;
import javax.swing.InputMap;
import javax.swing.JComboBox;
import javax.swing.JComponent;
import javax.swing.KeyStroke;
import javax.swing.UIDefaults;
import javax.swing.UIManager;
import javax.swing.UnsupportedLookAndFeelException;
import javax.swing.border.EmptyBorder;
import javax.swing.plaf.ColorUIResource;
import javax.swing.plaf.FontUIResource;
import javax.swing.plaf.InsetsUIResource;
import javax.swing.plaf.UIResource;
import javax.swing.plaf.metal.MetalLookAndFeel;
import javax.swing.plaf.metal.OceanTheme;

/** The look of all components: flat and grey. It takes colours exactly and is the same without a display. */
public final class Look {
    static final Color ACCENT = new Color(0x2A6FC0);

    private Look() {}

    /**
     * Swing reads a text that begins with "&lt;html&gt;" as markup and fetches its images, unless it is told not to.
     * This covers the component's tool tip too. Call it before the text is set.
     */
    public static <C extends JComponent> C plainText(C component) {
        component.putClientProperty("html.disable", Boolean.TRUE);
        return component;
    }

    /** The colour moved by a fraction of the way towards black, or towards white if it is dark. */
    static Color shade(Color color, double depth) {
        int[] rgb = {color.getRed(), color.getGreen(), color.getBlue()};
        int end = 0.3 * rgb[0] + 0.6 * rgb[1] + 0.1 * rgb[2] < 90 ? 255 : 0;
        for (int i = 0; i < rgb.length; ++i) rgb[i] += (int) (depth * (end - rgb[i]));
        return new Color(rgb[0], rgb[1], rgb[2]);
    }

    static Color edgeOf(Component component) {
        return shade(component.getBackground(), component.isEnabled() ? 0.4 : 0.2);
    }

    /** A copy that draws without jags; the caller disposes of it. */
    static Graphics2D smoothPen(Graphics graphics, Color color) {
        Graphics2D pen = (Graphics2D) graphics.create();
        pen.setRenderingHint(RenderingHints.KEY_ANTIALIASING, RenderingHints.VALUE_ANTIALIAS_ON);
        pen.setRenderingHint(RenderingHints.KEY_STROKE_CONTROL, RenderingHints.VALUE_STROKE_PURE);
        pen.setColor(color);
        return pen;
    }

    /** A thin line and a margin at the sides. That of a drop-down list shows when the list has the keyboard. */
    private static final class Edge extends EmptyBorder implements UIResource {
        Edge(int margin) {
            super(1, 1 + margin, 1, 1 + margin);
        }

        @Override
        public void paintBorder(Component component, Graphics graphics, int x, int y, int width, int height) {
            graphics.setColor(component instanceof JComboBox && component.isFocusOwner() ? ACCENT : edgeOf(component));
            graphics.drawRect(x, y, width - 1, height - 1);
        }
    }

    /** The edge of what is typed into: it looks sunken, so that no one takes it for a button of the same colour. */
    private static final class SunkenEdge extends EmptyBorder implements UIResource {
        SunkenEdge(int margin) {
            super(2, 2 + margin, 1, 1 + margin);
        }

        @Override
        public void paintBorder(Component component, Graphics graphics, int x, int y, int width, int height) {
            double depth = component.isEnabled() ? 1 : 0.5;
            graphics.setColor(shade(component.getBackground(), 0.15 * depth));
            graphics.drawRect(x, y, width - 1, height - 1);
            for (int i = 0; i < 2; ++i) {
                graphics.setColor(shade(component.getBackground(), (i == 0 ? 0.65 : 0.4) * depth));
                graphics.fillRect(x + i, y + i, width - 2 * i, 1);
                graphics.fillRect(x + i, y + i, 1, height - 2 * i);
            }
        }
    }

    /** A length in pixels that is meant for a screen of the usual resolution. */
    public static int scaled(int length) {
        return (int) Math.round(length * Fonts.scale());
    }

    /** A picture that is meant for a screen of the usual resolution. */
    public static Icon scaled(Icon picture) {
        return Fonts.scale() == 1 ? picture : new ScaledIcon(picture);
    }

    private record ScaledIcon(Icon picture) implements Icon {
        @Override
        public void paintIcon(Component component, Graphics graphics, int x, int y) {
            Graphics2D pen = (Graphics2D) graphics.create();
            pen.translate(x, y);
            pen.scale(Fonts.scale(), Fonts.scale());
            picture.paintIcon(component, pen, 0, 0);
            pen.dispose();
        }

        @Override
        public int getIconWidth() {
            return scaled(picture.getIconWidth());
        }

        @Override
        public int getIconHeight() {
            return scaled(picture.getIconHeight());
        }
    }

    private static void use(UIDefaults table, String key, Class<?> look) {
        table.put(key, look.getName());
        table.put(look.getName(), look);
    }

    static void install() {
        MetalLookAndFeel.setCurrentTheme(new FlatTheme());
        try {
            UIManager.setLookAndFeel(new MetalLookAndFeel());
        } catch (UnsupportedLookAndFeelException impossible) {
            throw new IllegalStateException(impossible);
        }
        LargeMenus.install();
        // Swing would delete a character with the first, and turn the writing direction with the second.
        for (String field : new String[] {"TextField.focusInputMap", "TextPane.focusInputMap"}) {
            InputMap keys = (InputMap) UIManager.get(field);
            for (String key : new String[] {"ctrl H", "ctrl shift O"}) keys.remove(KeyStroke.getKeyStroke(key));
        }
    }

    private static final class FlatTheme extends OceanTheme {
        private static final ColorUIResource GREY = new ColorUIResource(0xF0F0F0);
        private final FontUIResource plain = new FontUIResource(Font.DIALOG, Font.PLAIN, scaled(12));
        private final FontUIResource small = new FontUIResource(Font.DIALOG, Font.PLAIN, scaled(10));
        private static final String[] SHADED = {"Button", "ToggleButton", "CheckBox", "RadioButton", "CheckBoxMenuItem",
                                                "RadioButtonMenuItem", "MenuBar", "ScrollBar"};

        @Override
        protected ColorUIResource getSecondary3() {
            return GREY;
        }

        @Override
        public FontUIResource getControlTextFont() {
            return plain;
        }

        @Override
        public FontUIResource getMenuTextFont() {
            return plain;
        }

        @Override
        public FontUIResource getSystemTextFont() {
            return plain;
        }

        @Override
        public FontUIResource getUserTextFont() {
            return plain;
        }

        @Override
        public FontUIResource getSubTextFont() {
            return small;
        }

        @Override
        public void addCustomEntriesToTable(UIDefaults table) {
            super.addCustomEntriesToTable(table);
            for (String component : SHADED) table.put(component + ".gradient", null);
            use(table, "ToolTipUI", PlainToolTip.class);
            use(table, "ScrollBarUI", FlatScrollBar.class);
            use(table, "ComboBoxUI", FlatComboBox.class);
            table.put("ComboBox.noActionOnKeyNavigation", true);  // in the open list only Return chooses
            table.put("ScrollBar.background", GREY);
            table.put("CheckBox.icon", scaled(FlatMark.BOX));
            table.put("RadioButton.icon", scaled(FlatMark.CIRCLE));
            table.put("Menu.arrowIcon", scaled(table.getIcon("Menu.arrowIcon")));
            table.put("TextField.border", new SunkenEdge(1));
            table.put("TextPane.scrollBorder", new SunkenEdge(0));
            table.put("ComboBox.border", new Edge(1));
            table.put("ScrollPane.border", new Edge(0));
            for (String field : new String[] {"TextField", "TextPane"}) {
                table.put(field + ".inactiveForeground", table.get("Label.disabledForeground"));
            }
            table.put("ToolTip.background", new ColorUIResource(0xFFFFE1));
            table.put("ToolTip.backgroundInactive", table.get("ToolTip.background"));
            // With margins "Button" would not fit into the default size of a control.
            table.put("Button.margin", new InsetsUIResource(0, 0, 0, 0));
            table.put("ToggleButton.margin", new InsetsUIResource(0, 0, 0, 0));
        }
    }
}
