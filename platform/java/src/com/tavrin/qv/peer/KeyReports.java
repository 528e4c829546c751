package com.tavrin.qv.peer;

import java.awt.AWTKeyStroke;
import java.awt.Component;
import java.awt.KeyboardFocusManager;
import java.awt.event.KeyEvent;
import java.awt.event.KeyListener;

/** Reports presses and releases. A character that was composed of several keys comes without a press, and counts as one. */
abstract class KeyReports implements KeyListener {
    private char pressedCharacter = KeyEvent.CHAR_UNDEFINED;

    /** The id is that of a press or a release. */
    abstract void report(int id, KeyEvent key);

    /** Moves the keyboard on if the key does that, such as Tab. Swing would keep such a key from all listeners. */
    static void leadOn(Component from, KeyEvent key) {
        KeyboardFocusManager keyboard = KeyboardFocusManager.getCurrentKeyboardFocusManager();
        if (leads(from, key, KeyboardFocusManager.FORWARD_TRAVERSAL_KEYS)) keyboard.focusNextComponent(from);
        if (leads(from, key, KeyboardFocusManager.BACKWARD_TRAVERSAL_KEYS)) keyboard.focusPreviousComponent(from);
    }

    static boolean leadsOn(Component from, KeyEvent key) {
        return leads(from, key, KeyboardFocusManager.FORWARD_TRAVERSAL_KEYS)
            || leads(from, key, KeyboardFocusManager.BACKWARD_TRAVERSAL_KEYS);
    }

    private static boolean leads(Component from, KeyEvent key, int direction) {
        return from.getFocusTraversalKeys(direction).contains(AWTKeyStroke.getAWTKeyStrokeForEvent(key));
    }

    @Override
    public void keyPressed(KeyEvent key) {
        pressedCharacter = key.getKeyChar();
        report(KeyEvent.KEY_PRESSED, key);
    }

    @Override
    public void keyTyped(KeyEvent key) {
        if (key.getKeyChar() != pressedCharacter) report(KeyEvent.KEY_PRESSED, key);
        pressedCharacter = KeyEvent.CHAR_UNDEFINED;
    }

    @Override
    public void keyReleased(KeyEvent key) {
        report(KeyEvent.KEY_RELEASED, key);
    }
}
