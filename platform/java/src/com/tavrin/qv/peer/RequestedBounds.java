package com.tavrin.qv.peer;

import java.awt.Rectangle;

/** The range of the bounds that a frame had or asked for while the window manager's replies are outstanding. */
final class RequestedBounds {
    private static final int THICKEST_DECORATIONS = 40;  // pixels by which the toolkit's guess may be wrong

    // Sets of points: the top left corners, and the sizes. A negative extent is the empty set.
    private final Rectangle corners = new Rectangle(0, 0, -1, -1), sizes = new Rectangle(0, 0, -1, -1);

    void add(Rectangle bounds) {
        corners.add(around(bounds.x, bounds.y));
        sizes.add(around(bounds.width, bounds.height));
    }

    /** Other bounds were chosen by the user or the window manager. */
    boolean explains(Rectangle bounds) {
        return corners.contains(bounds.x, bounds.y) && sizes.contains(bounds.width, bounds.height);
    }

    private static Rectangle around(int x, int y) {
        Rectangle point = new Rectangle(x, y, 1, 1);
        point.grow(THICKEST_DECORATIONS, THICKEST_DECORATIONS);
        return point;
    }
}
