package com.tavrin.qv.peer;

import java.awt.Rectangle;
import java.util.ArrayList;
import java.util.List;

/** The bounds that a frame had or asked for while the window manager's replies are outstanding. */
final class RequestedBounds {
    private final List<Rectangle> all = new ArrayList<>();

    void add(Rectangle bounds) {
        all.add(bounds);
    }

    /**
     * Other bounds were chosen by the user or the window manager. A reply may have the corner of one request and the size
     * of another. The tolerances are for decorations that are not as thick as a request assumed.
     */
    boolean explains(Rectangle bounds, int ofCorner, int ofSize) {
        return all.stream().anyMatch(one -> areNear(one.x, one.y, bounds.x, bounds.y, ofCorner))
            && all.stream().anyMatch(one -> areNear(one.width, one.height, bounds.width, bounds.height, ofSize));
    }

    private static boolean areNear(int x1, int y1, int x2, int y2, int tolerance) {
        return Math.abs(x1 - x2) <= tolerance && Math.abs(y1 - y2) <= tolerance;
    }
}
