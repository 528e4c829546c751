package com.tavrin.qv.peer;

import java.awt.BasicStroke;
import java.awt.Color;
import java.awt.Cursor;
import java.awt.Dimension;
import java.awt.Graphics2D;
import java.awt.Point;
import java.awt.Shape;
import java.awt.Toolkit;
import java.awt.geom.Ellipse2D;
import java.awt.geom.Path2D;
import java.awt.image.BufferedImage;

/** The values of a figure's Pointer as cursors. The numbers are those of PointerShape in windows.h. */
final class Pointers {
    private static final int SIZE = 16, MIDDLE = 8;

    private Pointers() {}

    static Cursor of(int pointer) {
        return switch (pointer) {
            case 1 -> Cursor.getPredefinedCursor(Cursor.TEXT_CURSOR);
            case 2 -> Cursor.getPredefinedCursor(Cursor.CROSSHAIR_CURSOR);
            case 4 -> Cursor.getPredefinedCursor(Cursor.WAIT_CURSOR);
            case 5 -> Cursor.getPredefinedCursor(Cursor.NW_RESIZE_CURSOR);
            case 6 -> Cursor.getPredefinedCursor(Cursor.NE_RESIZE_CURSOR);
            case 7 -> Cursor.getPredefinedCursor(Cursor.SW_RESIZE_CURSOR);
            case 8 -> Cursor.getPredefinedCursor(Cursor.SE_RESIZE_CURSOR);
            case 9 -> outlined(new Ellipse2D.Double(2, 2, 12, 12));
            case 10 -> outlined(cross());
            case 11 -> Cursor.getPredefinedCursor(Cursor.MOVE_CURSOR);
            case 14 -> Cursor.getPredefinedCursor(Cursor.W_RESIZE_CURSOR);
            case 15 -> Cursor.getPredefinedCursor(Cursor.N_RESIZE_CURSOR);
            case 16 -> Cursor.getPredefinedCursor(Cursor.E_RESIZE_CURSOR);
            case 17 -> Cursor.getPredefinedCursor(Cursor.S_RESIZE_CURSOR);
            case 18 -> custom(new int[1], 1, 0, 0);  // the figure draws the full crosshair itself
            case 21 -> Cursor.getPredefinedCursor(Cursor.HAND_CURSOR);
            default -> Cursor.getDefaultCursor();
        };
    }

    /** The pixels are 0xAARRGGBB, row by row. */
    static Cursor custom(int[] pixels, int width, int hotX, int hotY) {
        int height = pixels.length / width;
        Toolkit toolkit = Toolkit.getDefaultToolkit();
        Dimension best = toolkit.getBestCursorSize(width, height);  // an image of another size would be stretched
        BufferedImage image = new BufferedImage(Math.max(width, best.width), Math.max(height, best.height),
                                                BufferedImage.TYPE_INT_ARGB);
        image.setRGB(0, 0, width, height, pixels, 0, width);
        return toolkit.createCustomCursor(image, new Point(hotX, hotY), "pointer");
    }

    private static Shape cross() {
        Path2D lines = new Path2D.Double();
        lines.moveTo(1, MIDDLE);
        lines.lineTo(SIZE - 1, MIDDLE);
        lines.moveTo(MIDDLE, 1);
        lines.lineTo(MIDDLE, SIZE - 1);
        return lines;
    }

    private static Cursor outlined(Shape shape) {
        BufferedImage image = new BufferedImage(SIZE, SIZE, BufferedImage.TYPE_INT_ARGB);
        Graphics2D graphics = image.createGraphics();
        graphics.setStroke(new BasicStroke(4));
        graphics.setColor(Color.WHITE);
        graphics.draw(shape);
        graphics.setStroke(new BasicStroke(2));
        graphics.setColor(Color.BLACK);
        graphics.draw(shape);
        graphics.dispose();
        return custom(image.getRGB(0, 0, SIZE, SIZE, null, 0, SIZE), SIZE, MIDDLE, MIDDLE);
    }
}
