package com.tavrin.qv.util;

import java.awt.Font;
import javax.swing.JComponent;
import javax.swing.UIDefaults;
import javax.swing.UIManager;
import javax.swing.UnsupportedLookAndFeelException;
import javax.swing.plaf.ColorUIResource;
import javax.swing.plaf.FontUIResource;
import javax.swing.plaf.InsetsUIResource;
import javax.swing.plaf.metal.MetalLookAndFeel;
import javax.swing.plaf.metal.OceanTheme;

/** The look of all components: flat and grey. It takes colours exactly and is the same without a display. */
public final class Look {
    private Look() {}

    /**
     * Swing reads a text that begins with "&lt;html&gt;" as markup and fetches its images, unless it is told not to.
     * This covers the component's tool tip too. Call it before the text is set.
     */
    public static <C extends JComponent> C plainText(C component) {
        component.putClientProperty("html.disable", Boolean.TRUE);
        return component;
    }

    static void install() {
        MetalLookAndFeel.setCurrentTheme(new FlatTheme());
        try {
            UIManager.setLookAndFeel(new MetalLookAndFeel());
        } catch (UnsupportedLookAndFeelException impossible) {
            throw new IllegalStateException(impossible);
        }
    }

    private static final class FlatTheme extends OceanTheme {
        private static final ColorUIResource GREY = new ColorUIResource(0xF0F0F0);
        private static final FontUIResource PLAIN = new FontUIResource(Font.DIALOG, Font.PLAIN, 12);
        private static final String[] SHADED = {"Button", "ToggleButton", "CheckBox", "RadioButton", "CheckBoxMenuItem",
                                                "RadioButtonMenuItem", "MenuBar", "ScrollBar"};

        @Override
        protected ColorUIResource getSecondary3() {
            return GREY;
        }

        @Override
        public FontUIResource getControlTextFont() {
            return PLAIN;
        }

        @Override
        public FontUIResource getMenuTextFont() {
            return PLAIN;
        }

        @Override
        public void addCustomEntriesToTable(UIDefaults table) {
            super.addCustomEntriesToTable(table);
            for (String component : SHADED) table.put(component + ".gradient", null);
            table.put("ToolTipUI", PlainToolTip.class.getName());
            table.put(PlainToolTip.class.getName(), PlainToolTip.class);
            table.put("ToolTip.background", new ColorUIResource(0xFFFFE1));
            table.put("ToolTip.backgroundInactive", table.get("ToolTip.background"));
            // With margins "Button" would not fit into the default size of a control.
            table.put("Button.margin", new InsetsUIResource(0, 0, 0, 0));
            table.put("ToggleButton.margin", new InsetsUIResource(0, 0, 0, 0));
        }
    }
}
