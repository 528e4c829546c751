package com.tavrin.qv.peer;

import com.tavrin.qv.types.QVColor;
import java.awt.Color;
import java.awt.image.BufferedImage;
import java.util.Arrays;
import java.util.List;
import javax.swing.Icon;
import javax.swing.ImageIcon;

/**
 * The doubles of "initializePeerProperty": for each property a count and that many values. The other end is
 * packed_properties.h.
 */
public final class PackedProperties {
    private final List<String> names;
    private final double[][] values;

    /** The names are those of the properties, in the order in which they were packed. */
    public PackedProperties(double[] packed, String... names) {
        this.names = Arrays.asList(names);
        values = new double[names.length][];
        for (int i = 0, at = 0; i < names.length; ++i) {
            int count = (int) packed[at++];
            values[i] = Arrays.copyOfRange(packed, at, at + count);
            at += count;
        }
    }

    public double[] values(String name) {
        return values[names.indexOf(name)];
    }

    public double number(String name) {
        return values(name)[0];
    }

    public int code(String name) {
        return (int) number(name);
    }

    public boolean isOn(String name) {
        return number(name) != 0;
    }

    /** Null for a colour without values. */
    public Color color(String name) {
        double[] rgb = values(name);
        return rgb.length == 3 ? new QVColor(rgb[0], rgb[1], rgb[2]).toColor() : null;
    }

    /** CData as the library sends it, 0xAARRGGBB row by row. Null without pixels. */
    public static Icon iconOf(int[] pixels, int width, int height) {
        if (pixels == null || width <= 0 || height <= 0) return null;
        BufferedImage image = new BufferedImage(width, height, BufferedImage.TYPE_INT_ARGB);
        image.setRGB(0, 0, width, height, pixels, 0, width);
        return new ImageIcon(image);
    }
}
