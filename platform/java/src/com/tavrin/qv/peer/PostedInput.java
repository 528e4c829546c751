package com.tavrin.qv.peer;

import java.awt.Component;
import java.awt.HeadlessException;
import java.awt.KeyboardFocusManager;
import java.awt.event.KeyEvent;
import java.util.Arrays;

/**
 * What the command post asks of a peer; see {@link Peer#simulate}. The other end is posted_peer_input.cpp.
 *
 * @param kind "action", "key", "edit" or "select"
 * @param value a String, String[], Boolean, Double, double[] or double[][]; null for [] and without a value
 * @param cells of "edit" and "select": row and column of each cell, from 1 and unchecked
 * @param modifiers a mask of the kind that KeyEvent.getModifiers returns
 * @param keyChar 0 for a key without a character
 */
public record PostedInput(String kind, boolean hasValue, Object value, double[][] cells, int keyCode, int modifiers,
                          char keyChar) {
    public boolean is(String name) {
        return kind.equals(name);
    }

    public IllegalArgumentException unknownKind() {
        return new IllegalArgumentException("This object takes no input '" + kind + "'.");
    }

    /** The value as numbers, or null if it holds none. */
    public double[] numbers() {
        if (value == null) return hasValue ? new double[0] : null;
        if (value instanceof Double number) return new double[] {number};
        if (value instanceof Boolean on) return new double[] {on ? 1 : 0};
        if (value instanceof double[][] rows) return Arrays.stream(rows).flatMapToDouble(Arrays::stream).toArray();
        return value instanceof double[] numbers ? numbers : null;
    }

    /** Presses and releases the key in a component, which need not have the focus. */
    public void typeInto(Component target) {
        char character = keyChar == 0 ? KeyEvent.CHAR_UNDEFINED : keyChar == '\r' ? '\n' : keyChar;
        send(target, KeyEvent.KEY_PRESSED, keyCode, character);
        boolean isCommand = (modifiers & ~SHIFT_MASK) != 0;
        if (keyChar != 0 && !isCommand) send(target, KeyEvent.KEY_TYPED, KeyEvent.VK_UNDEFINED, character);
        send(target, KeyEvent.KEY_RELEASED, keyCode, character);
    }

    private static final int SHIFT_MASK = 1;

    private void send(Component target, int id, int code, char character) {
        KeyEvent event = new KeyEvent(target, id, System.currentTimeMillis(), modifiers, code, character);
        try {
            KeyboardFocusManager.getCurrentKeyboardFocusManager().redispatchEvent(target, event);
        } catch (HeadlessException needsDisplay) {
            // Lists cannot search for a typed character without a display. The key has been reported by now.
        }
    }
}
